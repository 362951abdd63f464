/*
 * Runs a room from its start to the way back to the lobby. A start hooks up the clicks and then,
 * through the room clock, builds the machines and runs the opening flow. A lobby click becomes a
 * question, the answer aborts the flows, and leave follows once the living commands are released
 * or the clock has run out. _isAsked and _leaving keep the question and the leaving from running
 * twice. Failures of the whole room take the same way out, those of a single machine give the
 * controls back.
 */
#include "slots/room/LogicModuleRoom.h"

#include "slots/core/ApplicationEvent.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SlotsCommand.h"
#include "slots/host/QelEvents.h"
#include "slots/room/LeaveRoom.h"
#include "slots/room/RoomActions.h"
#include "slots/room/RoomInit.h"
#include "slots/room/RoomModel.h"

namespace zumo {

using Reason = ActionAbortionReason;

void LogicModuleRoom::postConstruct() {
    listen(SlotRoomEvent::START_LOGIC_MODULE, &LogicModuleRoom::start);
    listen(SlotRoomEvent::STOP_LOGIC_MODULE, &LogicModuleRoom::stop);
    listen(RoomFailureEvent::FAILED, &LogicModuleRoom::recover);
}

void LogicModuleRoom::start() {
    if (!room->isOpen()) return;
    // The same object serves one start after another: a _leaving left over from the last visit
    // would block the lobby button and recover.
    _leaving = _isAsked = false;
    listen(SpinEvent::CLICK, &LogicModuleRoom::onSpinClick);
    listen(RoomScreenEvent::LOBBY_CLICK, &LogicModuleRoom::onLobbyClick);
    listen(ApplicationEvent::GAME_RESTARTED, &LogicModuleRoom::onRestart);
    // The room's view is just being added to the stage: the rest waits until it is.
    clock->after(0, this, &LogicModuleRoom::openRoom);
}

void LogicModuleRoom::openRoom() {
    // If the machines can't be built the opening flow never runs, and the failure is told as if
    // the flow itself had failed.
    if (!log::guarded("LogicModuleRoom", [this] { room->createRoomMachines(); })) return onRoomInit(FlowEnd::failed);
    // Only an abort for going back to the lobby ends the opening; the abort of a spin click has
    // another reason and leaves it running.
    flows->run(this, {.steps = room->model().getRoomInitActionList(),
                      .data = make<RoomInitVO>(),
                      .obeys = [](auto& abort) { return abort.reason == Reason::BACK_TO_LOBBY; },
                      .ended = [this](FlowEnd end) { onRoomInit(end); }});
}

void LogicModuleRoom::stop() {
    unlisten(SpinEvent::CLICK, &LogicModuleRoom::onSpinClick);
    unlisten(RoomScreenEvent::LOBBY_CLICK, &LogicModuleRoom::onLobbyClick);
    unlisten(ApplicationEvent::GAME_RESTARTED, &LogicModuleRoom::onRestart);
}

void LogicModuleRoom::onRoomInit(FlowEnd end) {
    if (end == FlowEnd::failed) dispatch<RoomFailureEvent>(RoomFailureEvent::FAILED, RoomFailureEvent::wholeRoom);
}

void LogicModuleRoom::onSpinClick(SpinEvent& event) {
    // The abort goes out before the spin is announced; the other way round it could hit the flow
    // which that spin has just begun.
    abortFlows(Reason::SPIN_CLICK, event.spin);
    dispatch<SlotMachinSpinEvent>(SlotMachinSpinEvent::SPIN, event.machineId, event.spin);
}

void LogicModuleRoom::onLobbyClick(RoomScreenEvent& event) {
    // A player who is sent out isn't asked. Otherwise further clicks are dropped while a question
    // is open or the leaving has begun.
    if (event.isSent) return leaveRoom();
    if (_leaving || std::exchange(_isAsked, true)) return;
    auto leaving = make<LeavingEvent>(Callback<bool>(this, &LogicModuleRoom::onAnswer)); // which may come at once
    dispatch(*leaving);
    // When nobody held the event nobody will answer, so he leaves at once. An answer given during
    // the dispatch isn't doubled here, as the event stays held.
    if (!leaving->isHeld()) onAnswer(true);
}

void LogicModuleRoom::onAnswer(bool leaves) {
    // Takes one answer for each question; a second one, or one that comes after leaveRoom has
    // cleared the flag, does nothing.
    if (!std::exchange(_isAsked, false)) return;
    // Out of a room that is all of the game to its players a publisher's host takes them itself.
    const bool isHosts = player->host.endsGame && room->manner().isHostsOwn;
    if (leaves && !isHosts) return leaveRoom();
    // Here a yes only tells the host. The room then goes on as after a no, down to the STAYS
    // event.
    if (leaves) dispatch<QelGameEvent>(QelGameEvent::QEL_GAME_EVENT, QelGameEvent::QEL_EXIT_GAME);
    // The button in the top bar has taken the room from him.
    if (!spinEnd->isRoomTaken()) dispatch<RoomSwitchEvent>(RoomEvent::ENABLE_INTERACTION, true);
    dispatch<RoomEvent>(LeavingEvent::STAYS);
}

void LogicModuleRoom::leaveRoom() {
    _isAsked = false;
    if (std::exchange(_leaving, true)) return;
    abortFlows(Reason::BACK_TO_LOBBY);
    // What is under way may finish; what never does must not keep the player.
    listen(SlotGameEvent::RELEASED_ALL_ALIVE_COMMANDS, &LogicModuleRoom::leave);
    clock->after(5, this, &LogicModuleRoom::leave);
    // Comes last, since the release may be announced while this dispatch still runs, and leave
    // must be listening by then.
    dispatch<SlotGameEvent>(SlotGameEvent::KILL_ALL_ALIVE_COMMANDS);
}

void LogicModuleRoom::leave() {
    // Whichever comes first, the release or the clock, calls off the other, so that leave runs
    // once.
    unlisten(SlotGameEvent::RELEASED_ALL_ALIVE_COMMANDS, &LogicModuleRoom::leave);
    clock->cancel(this);
    // When the clock came first, room commands may still be detained; they are let go and the
    // flows abandoned before the room is asked to close.
    for (auto& command : injector().get<CommandMap>()->detainedOf<RoomCommand>()) command->release();
    flows->abandonAll();
    dispatch<RoomEvent>(RoomEvent::BACK_TO_LOBBY);
}

void LogicModuleRoom::onRestart() { abortFlows(Reason::BACK_TO_LOBBY); }

void LogicModuleRoom::recover(RoomFailureEvent& event) {
    if (_leaving) return;
    // A negative id is a reason and not a machine. It needs an entry in the map, because at()
    // throws for an unknown one.
    if (event.machineId < 0) {
        static const std::map<int, const char*> reasons{
            {RoomFailureEvent::wholeRoom, "This machine is not available right now. Please try another one."},
            {RoomFailureEvent::gamesWait,
             "Bonus games are waiting for you in this machine. Enter it again to play them."},
            {RoomFailureEvent::tooLate,
             "This tournament could not wait for you any longer. You have your coins back."}};
        std::string reason = reasons.at(event.machineId);
        // Somebody else has led him here, too early.
        const auto opensAt = whole(room->entry()["unlock_level"]);
        // With an unlock_level of 20 a player of level 12 reads "This machine opens at level 20.";
        // one of level 20 gets the usual text.
        if (event.machineId == RoomFailureEvent::wholeRoom && opensAt > player->level())
            reason = fmt::format("This machine opens at level {}.", opensAt);
        dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::serverWarningFirst, reason);
        return leaveRoom();
    }
    dispatch<SlotMachineEvent>(SlotMachineEvent::STOP_SPIN, event.machineId);
    // Automatic spins end here, or the next one would follow a spin that has just failed.
    dispatch<ConsoleEvent>(ConsoleEvent::DISABLE_AUTO_SPIN);
    flows->run<ActionEnableInteraction>(this);
    dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::serverWarningFirst,
                         "Something went wrong with this spin. Please try again.");
}

void LogicModuleRoom::abortFlows(Reason reason, Ref<Object> spins) {
    dispatch<ActionExecutionAbortEvent>(ActionExecutionAbortEvent::ABORT, reason, std::move(spins));
}

} // namespace zumo
