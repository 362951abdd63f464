/*
 * Plays the bonus games that a spin has won, or that an earlier visit left pending, and carries
 * what they paid back into the spin or into the answer that opened the room. Both ways in turn
 * wins or records into triggers and run one nested flow around them: a start step, the steps that
 * the room gives for each game, and an end step. Within a game, the win may be celebrated first;
 * then the game is created and its step waits for the close event. The steps share the spin and
 * the trigger, so a later game or step sees what an earlier one has added.
 */
#include "slots/spin/BonusActions.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/room/MessageBar.h"
#include "slots/room/RoomActions.h"
#include "slots/room/RoomInit.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"
#include "slots/spin/SpecialEventActions.h"
#include "slots/spin/WinActions.h"

namespace zumo {

// Keeps the win itself. Later steps test `win` to tell a game of this spin from one that comes out
// of a record.
BonusTrigger::BonusTrigger(Ref<BonusWinVO> win, std::int64_t currentWinnings)
    : win(win), bonusGameId(win->bonusGameId), initData(win->bonusInitData), currentWinnings(currentWinnings) {}

// The whole record serves as the game's initial data. `win` stays empty, so NewerSteps::bonus
// leaves out the celebration, which needs one.
BonusTrigger::BonusTrigger(Value record)
    : bonusGameId(text(record["bonus_game_id"])), initData(record), currentWinnings(whole(record["current_win"])) {}

namespace {
// All games share one start and one end: two games give start, first game, second game, end. The
// room's music therefore does not come back between them.
ActionList play(const RoomModel& room, const std::vector<Ref<BonusTrigger>>& games) {
    auto steps = ActionList::of<ActionBeforeBonusStart>();
    for (auto& game : games) steps.add(room.getBonusActionList(game));
    return steps.add<ActionAfterBonusEnd>();
}

/// By the game itself, as the answer to its end tells.
std::int64_t wonIn(const Value& answer) { return whole(answer["bonusActualWins"]) + whole(answer["jackpotWins"]); }
} // namespace

void ActionPlayBonusGames::execute() {
    if (spin().bonusWins.empty()) return actionCompleted();
    std::vector<Ref<BonusTrigger>> games;
    // The total is only what stands before the first game; ActionPlayBonusGame reads it afresh
    // when its turn comes.
    for (auto& win : spin().bonusWins) games.push_back(make<BonusTrigger>(win, spin().win.totalWin));
    run(play(room->model(), games), [this](FlowEnd) { actionCompleted(); });
}

void ActionCheckBonusResume::execute() {
    std::vector<Ref<BonusTrigger>> games;
    for (auto& record : data<RoomInitVO>().answer["bonus_pending_data"].items())
        games.push_back(make<BonusTrigger>(record));
    if (games.empty()) return actionCompleted();
    // ActionPlayBonusGame, inside the nested flow, listens to the same event. It adds the answer
    // to the spin, while this step looks after the free plays in the opening answer.
    listen(BonusGameCloseEvent::CLOSE, &ActionCheckBonusResume::onBonusGameEnd);
    // No spin led here, yet the nested steps work on one. Its answer starts as an empty record, so
    // that takeOver() has something to write the score and the special data into.
    auto spin = make<SpinVO>(room->machines().mainMachineId(), room->model().roomSpinVO);
    spin->answer = Value::record();
    run(
        ActionList::of<ActionDisableInteraction>().add(play(room->model(), games)).add(room->manner().steps->resumed()),
        [this](FlowEnd) { actionCompleted(); }, spin);
}

void ActionCheckBonusResume::onBonusGameEnd(BonusGameCloseEvent& event) {
    // One that was won with free plays goes into their account, which a later step goes on with.
    const auto told = event.answer ? (*event.answer)["inventory"] : Value();
    // An answer without an inventory record leaves the opening answer untouched.
    if (!told.isRecord()) return;
    auto& opening = data<RoomInitVO>();
    auto& inventory = opening.answer.edit("inventory");
    if (!inventory.isRecord()) inventory = Value::record();
    // Keys that the game tells replace those of the opening; keys that only the opening has stay.
    for (auto& [key, value] : told.members()) inventory.set(key, value);
    // Not every server tells what all of them have won.
    const bool isSummedUp = present(told["freeplay_winnings"]);
    // Worked out here when the answer gives the spins but no sum: bonusActualWins 300 and
    // jackpotWins 200 make freeplay_winnings 500, in place of whatever stood there.
    if (!isSummedUp && present(told["freespin_remaining"])) inventory.set("freeplay_winnings", wonIn(*event.answer));
    // A sum that the server gave counts even when it is 0. Without one, the winnings in the merged
    // inventory and the consolation must come to more than 0: 0 and 50 set the flag, 0 and 0 leave
    // it as it was.
    if (isSummedUp || whole(inventory["freeplay_winnings"]) + whole(told["freeplay_consolation"]) > 0)
        opening.endsFreePlays = true;
}

void ActionBeforeBonusStart::execute() {
    dispatch<RoomEvent>(RoomEvent::BEFORE_BONUS_START);
    if (!room->model().music.leadsToGames) dispatch<RoomSwitchEvent>(RoomEvent::PLAY_AMBIENT_BG_SOUND, false);
    actionCompleted();
}

void ActionAfterBonusEnd::execute() {
    dispatch<RoomEvent>(RoomEvent::AFTER_BONUS_END);
    // Sent whether or not the start step has switched the ambient sound off, so rooms whose music
    // leads to the games get it too.
    dispatch<RoomSwitchEvent>(RoomEvent::PLAY_AMBIENT_BG_SOUND, true);
    actionCompleted();
}

// Needs `bonus->win`, so it belongs only in flows of games that this spin has won. The message and
// the sound come first, because playBonusSymbolAnimation() ends the step.
void ActionTriggerBonus::execute() {
    tell();
    auto symbol = room->symbols().byId.find(bonus->win->symbolId);
    const bool isHeard = room->model().bonusSymbolsAreHeard;
    if (isHeard && symbol != room->symbols().byId.end() && symbol->second->type == "BONUS") {
        auto& own = symbol->second->soundId;
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, own.empty() ? room->sound("win_2") : own,
                                 SoundOptions{.key = own.empty() ? "win2" : "bonus"});
    }
    playBonusSymbolAnimation();
}

void ActionTriggerBonus::tell() {
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageEvent::resetFreePlaysMessage);
    auto message = scrollMessage(spin().answer, bonus->bonusGameId);
    if (!message) return;
    // Changes the message's own text in place. The characters pass as unsigned because
    // std::toupper is undefined for negative values other than EOF.
    if (room->manner().messages.calls)
        std::ranges::transform(message->text, message->text.begin(), [](unsigned char c) { return std::toupper(c); });
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{.message = message});
}

void ActionTriggerBonus::playBonusSymbolAnimation() {
    dispatch<WinEvent>(WinEvent::PLAY_LINE_WIN, spin().machineId, std::vector<Ref<WinLineVO>>{bonus->win});
    // The timer alone ends the step, and the line is stopped before the next step can begin.
    after(celebrates, [this] {
        dispatch<WinEvent>(WinEvent::STOP_LINE_WIN, spin().machineId);
        actionCompleted();
    });
}

void ActionPlayBonusGame::execute() {
    // Registered once for the first game and all that follow it: the private play() only creates a
    // game and adds no listener.
    listen(BonusGameCloseEvent::CLOSE, &ActionPlayBonusGame::onBonusGameEnd);
    // An earlier game of the same flow may have added to the spin since the trigger was made. A
    // trigger from a record keeps the winnings that the record gave.
    if (bonus->win) bonus->currentWinnings = spin().win.totalWin;
    play(bonus);
}

void ActionPlayBonusGame::play(Ref<BonusTrigger> trigger) {
    dispatch<VerticaAnalyticsEvent>(
        VerticaAnalyticsEvent::BONUS_ENTER,
        Value::record({{"bonus_game_id", trigger->bonusGameId}, {"machine_id", room->id()}}));
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_BG_LOOP);
    dispatch<BonusGameCreateEvent>(BonusGameCreateEvent::CREATE, trigger);
}

void ActionPlayBonusGame::onBonusGameEnd(BonusGameCloseEvent& event) {
    dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "BONUS_END", true);
    if (event.answer) takeOver(*event.answer);
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{MessageVO{}, 0, MessageLinePaysVO{}});
    // The answer is taken over before this, so each game in a chain is added by itself. The step
    // stays open until a game closes without a replay.
    if (present(event.replay)) return play(make<BonusTrigger>(event.replay));
    actionCompleted();
}

void ActionPlayBonusGame::takeOver(const Value& answer) {
    const auto won = wonIn(answer);
    spin().win.addBonus(answer);
    if (present(answer["score"])) spin().answer.set("score", answer["score"]);
    // What the spin itself has to tell is still to come.
    if (auto& more = answer["special_data"]; !more.empty()) {
        // Works on a copy of the spin's list and appends to it: two entries of the spin and one of
        // the game make three, the spin's first. In NewerSteps, ActionCheckChallengeEvent comes
        // after the games and reads the joined list.
        auto news = spin().answer["special_data"].items();
        news.insert(news.end(), more.items().begin(), more.items().end());
        spin().answer.set("special_data", Value::list(std::move(news)));
    }
    dispatch<VerticaAnalyticsEvent>(
        VerticaAnalyticsEvent::BONUS_END,
        Value::record({{"bonus_game_id", bonus->bonusGameId},
                       {"coin_balance", player->coins()},
                       {"coins_gained", won},
                       {"xp", player->vo().xp},
                       {"xps_gained", whole(answer["bet_per_line"]) * whole(answer["lines"])},
                       {"machine_id", room->id()}}));
}

void ActionUpdateBonusFreeSpinWin::execute() {
    auto& settings = *spin().settings;
    auto& pending = spin().win.bonusPendingData.items();
    // Both ids have to match, as the same game may be pending more than once.
    auto record = std::ranges::find_if(pending, [&](auto& entry) {
        return text(entry["bonus_game_id"]) == settings.bonusGameId && text(entry["pending_id"]) == settings.pendingId;
    });
    // A game that the server does not list any more has no spins left. What this one has won is not in its record.
    const Value bonus = record == pending.end() ? Value() : *record;
    // The record's figure wins unless `addsUp` is set. Otherwise the spin is added to what was
    // kept: 400 so far and 150 now make 550.
    const auto earnings =
        bonus.isRecord() && !addsUp ? whole(bonus["feature_earnings"]) : settings.earnings + spin().win.totalWin;
    // Without a record the count is 0, which ends a FreeSpinLoop that goes by the count. Wins on
    // boards still to be shown are held back: of 550 with 100 to come, 450 is told, and never less
    // than 0.
    dispatch<BonusFreeSpinWinEvent>(BonusFreeSpinWinEvent::UPDATE,
                                    static_cast<int>(whole(bonus["feature_pending_count"])),
                                    std::max<std::int64_t>(earnings - stillToWin(), 0), !board);
    // Kept only when the step speaks for the whole spin. Storing at each board as well would add
    // the same total again and again.
    if (!board) settings.earnings = earnings;
    if (!board && spin().win.totalWin != 0)
        dispatch<MessageEvent>(MessageEvent::MESSAGE,
                               MessageParts{scrollMessage(spin().answer), 0, MessageLinePaysVO{}});
    actionCompleted();
}

} // namespace zumo
