/*
 * Lays the rules of a contest over an ordinary slot room: calls carry the player's entry, the
 * console shows time, score and credits, and play stops when the contest is over. The parts share
 * one injected SlotTournament and otherwise speak through events. A click on spin holds the
 * standings back; the credits action takes over the server's figures and lets them go on.
 * TournamentEnding clears the room and asks for the closing popup, and PlayTournamentAgainCommand
 * puts a fresh machine in for another entry.
 */
#include "slots/tournament/TournamentRoom.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/Formats.h"
#include "slots/room/Layout.h"
#include "slots/room/MessageBar.h"
#include "slots/room/RoomActions.h"
#include "slots/tournament/Layout.h"
#include "slots/tournament/PopupTournament.h"

namespace zumo {

namespace {
namespace Room = SlotViewConfigRoomKeys;
} // namespace

// The inherited call is built in full, but only its record is kept and sent under the contest's
// own name. The spin below does the same.
MachineCalls::Call TournamentCalls::load(Ref<AMFDataInRoomVO> record) const {
    return {"Tournament.machineLoad", MachineCalls::load(std::move(record)).record};
}

MachineCalls::Call TournamentCalls::spin(const SpinVO& spin) const {
    return {"Tournament.machineSpin", MachineCalls::spin(spin).record};
}

// The entry's ids are read at each signing, so a call made after a new entry names the new one.
void TournamentCalls::sign(AMFDataInRoomVO& record) const {
    MachineCalls::sign(record);
    auto& entry = tournament->phpVO();
    record.tournament_instance_id = entry.instanceID;
    record.user_tournament_id = entry.userTournamentID;
    record.tournament_sfs_room_id = entry.sfsRoomID;
}

void ActionUpdateTournamentCredits::execute() {
    auto& answer = spin().answer;
    if (auto credits = whole(answer["pending_credits"]); credits != 0) tournament->setCredits(credits);
    const auto later = stillToWin();
    // The console shows what has counted already. Bonus games have brought their own, and one that an earlier visit
    // left behind was won by a spin that counted then.
    const auto won = whole(answer["totalWin"]) - later - room->model().roomSpinVO->console->win;
    // The server's score is preferred to the sum made here, less what a bonus game is still to
    // bring. Without it, a totalWin of 500 with 200 still to come and 100 already on the console
    // leaves 200 to add: 1000 becomes 1200.
    tournament->setScore(present(answer["score"]) ? whole(answer["score"]) - later : tournament->console().score + won);
    dispatch<TournamentEvent>(TournamentEvent::STOP_LEADER_BOARD_UPDATES, false);
    actionCompleted();
}

void ActionInitTournamentMachine::execute() {
    ActionInitMainMachine::execute();
    dispatch<VerticaAnalyticsEvent>(
        VerticaAnalyticsEvent::SOCIALGAME_START,
        Value::record({{"social_game_id", tournament->phpVO().instanceID}, {"machine_id", room->id()}}));
}

void ActionPlayTournamentBonusGame::execute() {
    // A bonus game that is left out must still report itself done, or the flow would wait for it.
    if (tournament->isTournamentCompleted()) return actionCompleted();
    ActionPlayBonusGame::execute();
}

TournamentConsole::TournamentConsole()
    : Console({.backgrounds = {"tournament_bar"},
               .backgroundPlaces = Room::BOTTOM_CONTROLS_BGS,
               .buttons = {{spin, "room_btns_spin"},
                           {autoSpin, "room_btns_spin", 3},
                           {help, "room_btns_help", 0, "Pays help"},
                           {spinStop, "room_btns_spinStop"}},
               .texts = {{time, 0xFFFFFF, {}, ""}, {win, 0xFFFFFF, 0xFFFF00}, {score}, {credits}},
               .textPlaces = Room::TOURNAMENT_CONSOLE_TEXTS,
               // The bets are there to set the one that the contest has.
               .parts = {&classOf<ConsoleBets>(), &classOf<ConsoleWin>(), &classOf<TournamentNumbers>(),
                         &classOf<ConsoleSpin>(), &classOf<ConsoleHelp>(), &classOf<TournamentEnding>()}}) {}

void TournamentNumbers::start() {
    auto assets = config->getRecord("tournament_inGame_assetsConfig");
    if (auto ground = room->picture(text(assets["assetIds"]["console_white"]))) {
        auto place = SlotViewConfig::point(Room::TOURNAMENT_CONSOLE);
        auto image = make<Image>(ground);
        image->setPosition(place.x, place.y);
        // In the new layout the ground goes in above the lowest child, otherwise beneath all of
        // them.
        view().addChildAt(image, SlotViewConfig::enabled(Room::FLAG_NEW_LAYOUT) ? 1 : 0);
    }
    listen(GameLoopEvent::TIMER, &TournamentNumbers::showTime);
    listen(TournamentEvent::FIGURES_UPDATE, &TournamentNumbers::showFigures);
    listen(SpinEvent::CLICK, &TournamentNumbers::onSpin);
    // Both are shown once by hand, since the listeners above answer only to later events.
    showTime();
    showFigures();
}

void TournamentNumbers::showTime() { view().setText(TournamentConsole::time, tournament->timeLeft()); }

void TournamentNumbers::showFigures() {
    auto& figures = tournament->console();
    view().setText(TournamentConsole::score, formatUint(figures.score));
    // Credits below 0 are shown as 0, and both count as used up. Auto spin is only switched off
    // here: credits that come back allow spins again but do not restart it.
    view().setText(TournamentConsole::credits, fmt::to_string(std::max<std::int64_t>(figures.pendingCredits, 0)));
    const bool isOver = figures.pendingCredits <= 0;
    view().setSpinsOver(isOver);
    if (isOver) view().setAutoSpin(false);
}

// ActionUpdateTournamentCredits lifts this hold after the spin, or TournamentEnding::end if the
// contest ends first.
void TournamentNumbers::onSpin() { dispatch<TournamentEvent>(TournamentEvent::STOP_LEADER_BOARD_UPDATES, true); }

void TournamentEnding::start() {
    listen(TournamentEvent::TOURNAMENT_COMPLETE, &TournamentEnding::onComplete);
    // The contest may be over before this part listens, and an event sent earlier would be missed.
    if (tournament->isTournamentCompleted()) onComplete();
}

void TournamentEnding::onComplete() {
    view().setAutoSpin(false);
    // With 40 seconds left the running spin may finish first; with 0 or less end() runs at once,
    // even in the middle of it. Auto spin is off by now, so no further spin follows from it.
    if (tournament->completeVO().timeleft > 0) return spinEnd->whenOver({this, &TournamentEnding::end});
    end();
}

void TournamentEnding::end() {
    spinEnd->lock();
    // Bonus games close first: what waits for the end of their popups must not begin to play.
    dispatch<ActionExecutionAbortEvent>(ActionExecutionAbortEvent::ABORT, ActionAbortionReason::TOURNAMENT_COMPLETE);
    popups->closeAllPopups();
    dispatch<RoomEvent>(RoomEvent::AFTER_BONUS_END);
    dispatch<RoomSwitchEvent>(RoomEvent::PLAY_AMBIENT_BG_SOUND, true);
    // A spin that was cut short may not get as far as its credits action, so the hold from its
    // click is lifted here.
    dispatch<TournamentEvent>(TournamentEvent::STOP_LEADER_BOARD_UPDATES, false);
    // The final score replaces the one added up during play, so that console and popup show the
    // same number.
    tournament->setScore(tournament->completeVO().score);
    auto& complete = tournament->completeVO();
    dispatch<PopupRequest<PopupTournamentEnd>>(
        PopupCreateEvent::CREATE,
        make<PopupTournamentParamVO>(Value::record({{"roomID", room->id()},
                                                    {"score", complete.score},
                                                    {"rank", complete.rank},
                                                    {"prize", complete.prize},
                                                    {"goes_on", complete.timeleft > 0}})),
        true);
}

void ActionRemoveMachine::execute() {
    dispatch<SlotMachineEvent>(SlotMachineEvent::REMOVE_ROOM_MACHINE, machineId);
    actionCompleted();
}

void PlayTournamentAgainCommand::execute() {
    // Leaves before expectAnswer, so that nothing is waited for when the room is closed. Beyond
    // that call the command must reach answerArrived, which onEnd sees to.
    if (!room->isOpen()) return;
    expectAnswer();
    // Must be read before createRoomMachines, because mainMachineId names the new machine
    // afterwards.
    const int old = room->machines().mainMachineId();
    room->createRoomMachines();
    dispatch<UpdateCoinsEvent>(UpdateCoinsEvent::UPDATE_COINS, room->machines().mainMachineId(), 0);
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageEvent::reset);
    auto steps = ActionList::of<ActionDisableInteraction, ActionInitMainMachine>();
    // The id is captured by value, as the step may run after this method has returned.
    steps.add<ActionRemoveMachine>([old](ActionRemoveMachine& action) { action.machineId = old; });
    // Only the way back to the lobby stops this flow. An abort for TOURNAMENT_COMPLETE, as
    // TournamentEnding sends it, leaves it running.
    flows->run(this, {.steps = steps.add<ActionEnableInteraction>(),
                      .data = make<RoomInitVO>(),
                      .obeys = [](auto& abort) { return abort.reason == ActionAbortionReason::BACK_TO_LOBBY; },
                      .ended = [this](FlowEnd end) { onEnd(end); }});
}

void PlayTournamentAgainCommand::onEnd(FlowEnd end) {
    // A failure counts for the whole room, not just for the machine. The answer is reported for
    // every kind of end.
    if (end == FlowEnd::failed) dispatch<RoomFailureEvent>(RoomFailureEvent::FAILED, RoomFailureEvent::wholeRoom);
    answerArrived();
}

} // namespace zumo
