/*
 * Takes a spin from the start of the reels to results that the later steps can show. The request
 * goes out while the reels turn, and its answer, or stop positions that come before it, tells them
 * where to stop. `spin().reels` goes from turning over stopping to standing and is shared by the
 * steps, so that the reels are told to stop once and an early standstill is not waited for again.
 * Last, the raw answer is read into wins, bonus wins and one result per board.
 */
#include "slots/spin/SpinActions.h"

#include "slots/core/RoomEvents.h"
#include "slots/host/QelEvents.h"
#include "slots/room/MessageBar.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"
#include "slots/server/SocketEvents.h"
#include "slots/spin/DebugToolEvent.h"

namespace zumo {

// Throws instead of returning null, so callers use the result unchecked.
Ref<SlotMachineModel> SpinAction::machine() const {
    auto machine = room->machines().get(spin().machineId);
    if (!machine) throw std::logic_error("the machine is gone");
    return machine;
}

// Sums the boards after the one being shown: at board 0 of three, with 50 and 70 to come, it gives
// 120. Without a board the count starts past the end and gives 0.
std::int64_t SpinAction::stillToWin() const {
    std::int64_t coins = 0;
    for (auto next = board.value_or(spin().results.size()) + 1; next < spin().results.size(); ++next)
        coins += spin().results[next]->totalWin;
    return coins;
}

void ActionSpinStart::execute() {
    machine()->forgetWins();
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{MessageVO{"Good Luck!"}, 0, MessageLinePaysVO{}});
    dispatch<SlotMachineEvent>(SlotMachineEvent::START_SPIN, spin().machineId);
    actionCompleted();
}

void ActionResetComponents::execute() {
    dispatch<UpdateCoinsEvent>(UpdateCoinsEvent::UPDATE_COINS, spin().machineId, 0);
    actionCompleted();
}

void ActionGetSpinData::execute() {
    // Both listeners stand before the request is sent, so that nothing is missed while the answer
    // is on its way.
    listen(SFSExtResponseEvent::STOP_POSITIONS, &ActionGetSpinData::onEarlyStops);
    listen(SlotMachineEvent::SPIN_ANIMATION_COMPLETE, &ActionGetSpinData::onReelsStand);
    auto answered = [this](const Value& answer) { guard([&] { onAnswer(answer); }); };
    auto refused = [this](const Value& answer) {
        guard([&] {
            // They are played when he comes to the machine.
            if (present(answer["bonus_games_wait"]))
                dispatch<RoomFailureEvent>(RoomFailureEvent::FAILED, RoomFailureEvent::gamesWait);
            actionFailed("spin refused: " + text(answer["err"]));
        });
    };
    auto call = calls->spin(spin());
    if (environment->debug) dispatch<DebugToolEvent>(DebugToolEvent::GET_DATA, spin().machineId, call.record);
    spin().call = calls->send(call, {this, answered}, {this, refused});
}

void ActionGetSpinData::onEarlyStops(GameEvent& event) {
    // Positions that come after the reels were told to stop, or already stand, are ignored.
    if (spin().reels != SpinVO::Reels::turning) return;
    if (machine()->getSpinVO().haveClocks) return; // such reels stop on what the answer says to lie there
    spin().reels = SpinVO::Reels::stopping;
    machine()->updateStopPositions(event.data()["positions"]);
    dispatch<SlotMachineEvent>(SlotMachineEvent::STOP_SPIN, spin().machineId);
}

void ActionGetSpinData::onReelsStand(SlotMachineEvent& event) {
    // Only noted, as the answer may still be out. ActionSpinStop sees it and completes at once.
    if (event.machineId == spin().machineId) spin().reels = SpinVO::Reels::standing;
}

void ActionGetSpinData::onAnswer(const Value& answer) {
    if (!answer.isRecord()) throw std::runtime_error("an answer that says nothing");
    spin().answer = answer;
    auto machine = this->machine();
    machine->isBonusPending = !answer["bonus_pending_data"].empty();
    if (present(answer["machine_id"])) machine->serverId = text(answer["machine_id"]);
    if (looselyEqual(answer["replace_reel_data"], 1)) machine->newStrips = answer["reels"];
    // After early stops the reels already have their positions, and the answer must not move them.
    if (spin().reels == SpinVO::Reels::turning) {
        machine->updateStopPositions(answer["stops"]);
        machine->showBoard(answer["board"]);
    }
    for (auto& [id, multiplier] : membersOf(answer["feature_data"]["win_multiplier"]))
        machine->setWinMultiplier(id, static_cast<int>(whole(multiplier)));
    if (answer["wins"].isList() && purse->holdsCoins())
        dispatch<QelGameEvent>(QelGameEvent::QEL_GAME_EVENT, QelGameEvent::SPIN_WON, whole(answer["totalWin"]));
    // Sent before the step completes: FreeSpinLoop learns from it whether this was the last spin,
    // and must know that when the spin ends.
    dispatch<SpinAnsweredEvent>(SPIN_RESPONSE, Ref<SpinVO>(&spin()));
    actionCompleted();
}

void ActionSpinStop::execute() {
    if (spin().reels == SpinVO::Reels::standing) return actionCompleted();
    listen(SlotMachineEvent::SPIN_ANIMATION_COMPLETE, &ActionSpinStop::onReelsStand);
    // In the stopping state onEarlyStops() has sent the stop already, and only the standstill is
    // awaited.
    if (spin().reels == SpinVO::Reels::turning)
        dispatch<SlotMachineEvent>(SlotMachineEvent::STOP_SPIN, spin().machineId);
}

void ActionSpinStop::onReelsStand(SlotMachineEvent& event) {
    // Other machines in the room send the same event.
    if (event.machineId != spin().machineId) return;
    spin().reels = SpinVO::Reels::standing;
    actionCompleted();
}

void ActionProcessSpinData::execute() {
    auto& spin = this->spin();
    spin.win = WinVO(spin.answer);
    for (auto& entry : spin.answer["wins"].items())
        if (WinLineVO(entry).triggersBonus())
            spin.bonusWins.push_back(make<BonusWinVO>(entry, spin.answer["bonus_pending_data"]));
    for (auto& board : boards()) spin.results.push_back(read(board));
    // During free spins the next bonus is shown with the lines; otherwise it has a show of its own.
    if (spin.settings->isFreeSpin && !spin.results.empty()) {
        // Bonus wins go before the lines of the first board, in the order in which they were won.
        auto& lines = spin.results[0]->lineWins;
        lines.insert(lines.begin(), spin.bonusWins.begin(), spin.bonusWins.end());
    }
    actionCompleted();
}

Ref<SpinResultVO> ActionProcessSpinData::read(const Value& board) const {
    auto result = make<SpinResultVO>();
    result->totalWin = whole(board["totalWin"]);
    for (auto& entry : board["wins"].items()) {
        auto win = make<WinLineVO>(entry);
        if (room->model().paysAllWays() && win->mode == WinMode::line) win->mode = WinMode::lineAllWay;
        result->wins.push_back(win);
        // `wins` holds every entry, `lineWins` only those that lead to no bonus: three entries
        // with one bonus among them give 3 and 2.
        if (!win->triggersBonus()) result->lineWins.push_back(win);
    }
    return result;
}

} // namespace zumo
