/*
 * Puts together the action lists that a classic room runs when it opens, after a spin, after a
 * bonus game and when a game is resumed, and defines the actions that only these rooms need.
 * Opening copies the room's line of the table into the model and adds its views. After a spin the
 * list depends on whether it was a free spin, won a bonus, was celebrated, or finds owed games
 * waiting. The actions share the spin and its result, so what one clears is gone for those that
 * follow.
 */
#include "slots/classic/ClassicSteps.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/classic/ClassicRooms.h"
#include "slots/classic/Glows.h"
#include "slots/classic/OwnReels.h"
#include "slots/classic/Pips.h"
#include "slots/room/Layout.h"
#include "slots/room/MessageBar.h"
#include "slots/room/RoomInit.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomView.h"
#include "slots/spin/BonusActions.h"
#include "slots/spin/LevelUp.h"
#include "slots/spin/SpecialEventActions.h"
#include "slots/spin/WinActions.h"

namespace zumo {

ActionList ClassicSteps::opening() const {
    return NewerSteps::opening().addAfter<ActionAddComponents, ActionFurnishClassicRoom>();
}

void ActionFurnishClassicRoom::execute() {
    auto& line = classicRoomOf(*room);
    // A name that differs from the line's view was not found in the table. ".SlotRoomView" is the
    // usual plain name and is no error.
    if (auto name = text(room->document()["room_class"]); name != line.view && name != ".SlotRoomView")
        log::error("ClassicRooms", "Error in getting SlotRoomView class by dynamic className - {}", name);
    // Needs the pictures as well as the switch: without free spin tiles the room keeps its usual
    // ones.
    room->model().changesTiles = line.changesTiles && !room->pictures(room->manner().freeSpinTile).empty();
    room->model().music = line.loop;
    room->model().bonusSymbolsAreHeard = line.bonusSymbolSounds;
    auto& art = *room->art();
    art.scatterColor = 0xFF0000;
    art.scattersSparkle = false;
    art.bonusesGlow = true;
    std::vector<Ref<Sprite>> views;
    // Where newer rooms have one, it is there already.
    if (!SlotViewConfig::enabled(SlotViewConfigRoomKeys::FLAG_ROOM_MSG_BAR_ENABLED))
        views.push_back(make<MessageBar>());
    if (line.hasPips) views.push_back(make<Pips>());
    if (line.hasGlows) views.push_back(make<Glows>());
    dispatch<RoomViewEvent>(RoomViewEvent::ADD_VIEWS, views);
    actionCompleted();
}

void ActionTrackSpin::execute() {
    auto& settings = *spin().settings;
    auto machine = config->getMessageByID(text(room->entry()["name_id"]));
    // The name grows with the occasion: a free spin of game 12 in round 7 is told as the machine's
    // name followed by "_SOCIAL_7_BONUS_12".
    if (auto& round = room->model().socialRound) machine += "_SOCIAL_" + round->gameId;
    if (!settings.bonusGameId.empty()) machine += "_BONUS_" + settings.bonusGameId;
    const auto tell = [&](std::string_view what, const char* key, std::int64_t number) {
        dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS,
                                 fmt::format("MACHINE_{}{}", gameState->isAutoSpin() ? "AUTO_" : "", what),
                                 Value::record({{"machineName", machine}, {key, number}}));
    };
    // Bet and lines are told for each spin, a win only if there is one. In auto spin "BET" goes
    // out as "MACHINE_AUTO_BET".
    tell("BET", "totalCoinsBet", settings.console->totalBet);
    tell("SPIN", "numOfLinesBet", settings.console->currentLines);
    if (!result().wins.empty()) tell("WIN", "totalCoinsWon", spin().win.totalWin);
    actionCompleted();
}

ActionList ClassicSteps::bonus(const Ref<BonusTrigger>& bonus) const {
    return NewerSteps::bonus(bonus).add<ActionReloadAfterBonus>();
}

ActionList ClassicSteps::resumed() const {
    return NewerSteps::resumed()
        .addAfter<ActionUpdateCoinsWon, ActionTellWin>()
        .addAfter<ActionPlayWinAnimation, ActionEndCheer>();
}

void ClassicPlayBonusGames::execute() {
    listen(SlotMachineEvent::START_SPIN, &ClassicPlayBonusGames::onSpin);
    listen(BonusGameCloseEvent::CLOSE, &ClassicPlayBonusGames::onGameOver, -1); // when the spin has got its win
    ActionPlayBonusGames::execute();
}

void ClassicPlayBonusGames::onGameOver(BonusGameCloseEvent& event) {
    // Replays are not counted. Of three games the first two raise the count to 1 and 2 and are
    // told here; the third makes it 3 and returns.
    if (present(event.replay) || ++_over == spin().bonusWins.size()) return; // the last is told with the spin
    const auto won = spin().win.totalWin;
    dispatch<UpdateCoinsEvent>(UpdateCoinsEvent::UPDATE_COINS, spin().machineId, won);
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{.gamePays = won});
}

void ActionEndCheer::execute() {
    const bool isCelebrated = spin().win.size != WinVO::Size::none;
    if (isCelebrated)
        dispatch<MessageEvent>(MessageEvent::MESSAGE,
                               MessageParts{.message = MessageVO{}, .gamePays = spin().win.totalWin});
    // Without a bonus the message and the lines are left for the steps that follow.
    if (!spin().bonusWins.empty()) {
        spin().answer.erase("scroll_message"); // it called the player to the game
        if (!isCelebrated) result().lineWins.clear();
    }
    actionCompleted();
}

ActionList ClassicSteps::result(const SpinVO& spin) const {
    const bool hasBonus = !spin.bonusWins.empty();
    // Read while the list is built. A bonus of this spin goes first, and owed games then wait for
    // a later one.
    const bool areOwed = !hasBonus && _owed->any() && !spin.settings->isInventoryFreeSpin;
    const auto counted = [areOwed](ActionUpdateCoinsWon& action) { action.pause = areOwed ? 1 : 0; };
    const auto ofAnyKind = [](ActionShowSpaghetti& action) { action.countsAll = true; };

    auto steps = ActionList::of<ActionTrackSpin, ActionCheckPuzzleEvent, ActionMachineShow>();
    // A spin within free spins touches no balance and starts no games, owed games or auto spin; it
    // only adds to the win of its round.
    if (!spin.settings->bonusGameId.empty())
        return steps.add<ActionXPLevelUpdate>().add<ActionShowSpaghetti>(ofAnyKind).add(
            ActionList::of<ActionUpdateBonusFreeSpinWin, ActionCheckChallengeEvent, ActionPlayWinLineAnimation>());

    const bool isQuickPay = hasBonus && spin.bonusWins.front()->symbolType == "QUICKPAY";
    const bool isCelebrated = spin.win.size != WinVO::Size::none;
    // This joins the list in one place at most: early after a plain spin, at the end after a bonus
    // or a celebrated win. With owed games it is left out altogether.
    const auto free = spin.settings->isInventoryFreeSpin ? ActionList() : unlocking();
    if (hasBonus) {
        steps.add<ActionXPLevelUpdate>();
        // Its prize comes on top of what the spin has paid.
        if (isQuickPay)
            steps.add(ActionList::of<ActionUpdateBalance, ActionPlayGradedWinSound>())
                .add<ActionUpdateCoinsWon>(counted);
        steps.add<ActionShowSpaghetti>(ofAnyKind).add<ActionPlayBonusGames>();
        // Quick pay has updated the balance before its game, so it must not come twice. The coins
        // won are counted again all the same, now with the prize.
        if (!isQuickPay) steps.add<ActionUpdateBalance>();
        steps.add<ActionUpdateCoinsWon>(counted).add<ActionTellWin>();
    } else {
        steps.add(ActionList::of<ActionUpdateBalance, ActionXPLevelUpdate>());
        // Nothing holds the player up after a plain spin, so this comes before the win is sounded
        // and counted.
        if (!isCelebrated && !areOwed) steps.add(free);
        steps.add<ActionPlayGradedWinSound>().add<ActionUpdateCoinsWon>(counted).add<ActionTellWin>();
        steps.add<ActionShowSpaghetti>(ofAnyKind);
    }
    // The end of the cheer must follow the win animation, and come before the lines are played,
    // since it may clear them.
    steps.add<ActionPlayWinAnimation>([](ActionPlayWinAnimation& action) { action.restsInRounds = true; });
    steps.add<ActionEndCheer>();
    if (areOwed)
        steps.add<ActionPlayOwedGames>();
    else if (hasBonus || isCelebrated)
        steps.add(free);
    steps.add(ActionList::of<ActionCheckChallengeEvent, ActionPlayWinLineAnimation, ActionAdminPopupFiveInARow>());
    // Spins from the inventory do not set off the next auto spin.
    if (!spin.settings->isInventoryFreeSpin) steps.add<ActionTriggerAutoSpin>();
    return steps;
}

} // namespace zumo
