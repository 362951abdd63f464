/*
 * Takes the experience of a spin to the player and, once it passes his level's limit, fetches the
 * new level, shows it and pays its bonus. A nested flow does this, and its steps share one
 * LevelUpVO: the server step fills it in and sets `reached`, without which the popup step does
 * nothing. The order matters, because the experience has to be sent before the level's data
 * changes its limits, and the bonus is known only from the answer.
 */
#include "slots/spin/LevelUp.h"

#include "slots/core/Formats.h"
#include "slots/core/Plaque.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/room/RoomCalls.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"
#include "slots/store/StoreEvents.h"

namespace zumo {

void ActionXPLevelUpdate::execute() {
    if (!spin().win.xp) return actionCompleted();
    auto steps = room->model().getXPLevelUpUpdateActionList();
    auto levelUp = make<LevelUpVO>(Ref<SpinVO>(&spin()));
    if (!room->model().isHideLevelUpPopup)
        return run(
            steps, [this](FlowEnd) { actionCompleted(); }, levelUp);
    // Without a dialog the spin need not wait for the server.
    flows->run(&room->model(), {.steps = steps, .data = levelUp});
    actionCompleted();
}

void ActionUpdateXPWon::execute() {
    dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_XP, *levelUp().spin->win.xp);
    actionCompleted();
}

void ActionCheckLevelUp::execute() {
    // The limit itself still belongs to the old level: with maxXP 1000, 1000 asks nothing and 1001
    // asks the server.
    if (*levelUp().spin->win.xp <= player->vo().maxXP) return actionCompleted();
    auto call = make<AMFDataInRoomVO>();
    call->room_id = room->id();
    // Takes the level's data if the refusal has it, but leaves `reached` false: no popup, and no
    // bonus from here.
    auto failed = [this](const ServerAnswer& answer) {
        // The server may have raised him before, in an answer that was lost.
        if (answer.has("current_level")) guard([&] { takeLevel(answer); });
        actionCompleted();
    };
    auto answered = [this](const ServerAnswer& answer) { guard([&] { onLevelUp(answer); }); };
    dispatch<AMFCallEvent>(
        ApplicationEvent::MAKE_AMF_CALL,
        make<AMFCallVO>("UserLevel.levelUp", call, AMFCallVO::Answer(this, answered), AMFCallVO::Answer(this, failed)));
}

void ActionCheckLevelUp::onLevelUp(const ServerAnswer& answer) {
    auto& levelUp = this->levelUp();
    auto& console = *room->model().roomSpinVO->console;
    levelUp.reached = true;
    levelUp.level = static_cast<int>(whole(answer["current_level"]));
    levelUp.bonus = whole(answer["level_up_bonus"]);
    levelUp.call = answer.call;
    // A max_bet of 500 on a console of 25 lines is told as 12500.
    levelUp.maxTotalBet = whole(answer["max_bet"]) * console.maxLines;
    // Compared before takeLevel() replaces the console's denominations, so that it is measured
    // against the bets the player had.
    levelUp.maxBetIsNew = whole(answer["max_bet"]) != console.maxBet();

    takeLevel(answer);
    dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_XP, player->vo().minXP);
    dispatch<LevelUpEvent>(LevelUpEvent::REACHED, levelUp.level, levelUp.bonus);
    if (looselyEqual(answer["store_change_required"], 1)) {
        dispatch<StoreEvent>(StoreEvent::UPDATE_STORE_MODEL);
        dispatch<AdminPopupEvent>(AdminPopupEvent::LOAD_ADMIN_POPUP, AdminPopupEvent::LEVEL_UP);
    }
    actionCompleted();
}

void ActionCheckLevelUp::takeLevel(const ServerAnswer& answer) {
    // An answer without denominations leaves the console's bets as they are; the level and its
    // limits are sent on either way.
    if (auto& denominations = answer["denominations"]; !denominations.empty()) {
        auto& steps = room->model().roomSpinVO->console->denominations;
        steps.clear();
        for (auto& bet : denominations.items()) steps.push_back(whole(bet));
        dispatch<ConsoleEvent>(ConsoleEvent::CHANGE_BET_DENOMINATION);
    }
    dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_GAME_DATA,
                                   Value::record({{"bets", answer["denominations"]},
                                                  {"level", answer["current_level"]},
                                                  {"minXP", answer["current_level_min_xp"]},
                                                  {"maxXP", answer["current_level_max_xp"]}}));
}

void ActionShowLevelUpPopup::execute() {
    auto& levelUp = this->levelUp();
    if (!levelUp.reached) return actionCompleted();
    // Publishers speak to their players of levels themselves, where the room is all that they show of the game.
    bool isHosts = player->host.tellsLevels && room->manner().isHostsOwn;
    // The bonus is paid without a popup, and the step does not announce the rooms.
    if (isHosts || room->model().isHideLevelUpPopup) {
        creditBonus();
        return actionCompleted();
    }
    auto texts = Value::record({{"txt_lvl", levelUp.level}, {"txt_coins", formatUint(levelUp.bonus)}});
    if (levelUp.maxBetIsNew) texts.set("txt_maxBet", formatUint(levelUp.maxTotalBet));
    auto plaque = make<PlaqueParamVO>("level_up", texts);
    if (!levelUp.maxBetIsNew) plaque->hidden = {"txt_3", "txt_maxBet"};
    plaque->isBlockable = plaque->showClose = true;
    plaque->isInterruptable = false;
    // Where popups have to wait, the spin does not wait with them.
    bool waits = popups && popups->isBlocking();
    // onClosed() pays, so it must have one way in. A popup that has to wait gets no callback, and
    // the step goes on by itself below; otherwise closing the popup goes on, or the last line does
    // if nobody took the event.
    if (!waits) {
        plaque->closed = {this, [this](const std::string&) { guard([this] { onClosed(); }); }};
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::LEVEL_UP, SoundOptions{.key = "levelup"});
    }
    bool shown = dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque);
    if (waits || !shown) onClosed();
}

void ActionShowLevelUpPopup::onClosed() {
    // Set before the coins go out, so that an abort from then on no longer closes the popup.
    _isPaid = true;
    creditBonus();
    if (auto sound = room->sound("coin_loop"); !sound.empty())
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound, SoundOptions{.key = "coinTally"});
    after(1, [this] {
        // Listens before it announces, as the answer may come while the event is still being
        // dispatched. If nobody takes the event there is nothing to wait for.
        listen(RoomEvent::UNLOCK_ROOM_COMPLETE, &ActionShowLevelUpPopup::actionCompleted);
        if (!announceRooms()) actionCompleted();
    });
}

bool ActionShowLevelUpPopup::announceRooms() {
    // Keeps abortExecution() from announcing the same rooms a second time.
    _hasAnnounced = true;
    return dispatch<UserModelUpdatedEvent>(UserModelUpdatedEvent::LEVEL_UPDATED);
}

/// He is taken out of the room: he gets the bonus all the same, and hears of the rooms in the lobby.
void ActionShowLevelUpPopup::abortExecution() {
    if (!_isPaid && popups) popups->closePopup("level_up");
    if (!_hasAnnounced) announceRooms();
}

} // namespace zumo
