/*
 * Tells a context how to build a room: it maps the room's clock, its services, the commands that
 * events start, and the mediator that belongs to each view. Nothing is shown yet. Only the logic
 * module is fetched here, and the rest follows from the events and views of a room.
 */
#include "slots/room/Room.h"

#include "runtime/core/Loop.h"
#include "runtime/mvc/Context.h"
#include "slots/room/ConsoleParts.h"
#include "slots/room/LeaveRoom.h"
#include "slots/room/LogicModuleRoom.h"
#include "slots/room/MachineMediators.h"
#include "slots/room/MachineSide.h"
#include "slots/room/MessageBar.h"
#include "slots/room/Paytable.h"
#include "slots/room/RoomMusic.h"
#include "slots/room/SecondMachine.h"
#include "slots/room/SpinEnd.h"

namespace zumo {

void installRoom(Context& context) {
    auto& injector = context.injector();
    // Everything that moves or waits in a room runs on its clock, so that leaving ends it all and nothing else.
    auto clock = make<Clock>();
    // The frame clock drives the room's clock; unless it is added here, tweens and delays of the
    // room would never advance.
    Loop::current().frameClock().add(clock.get());
    injector.mapValue<Clock>(clock, "room");
    injector.mapSingleton<SlotRoomExtendedVersions>();
    injector.mapSingleton<SlotRoom>();
    injector.mapSingleton<WayOut>();
    injector.mapSingleton<SpinEnd>();
    injector.mapSingleton<RoomMusic>();
    injector.mapSingleton<MachineSide>();
    // These two are mapped as classes, not as singletons, so whoever asks for one gets its own and
    // shares no state with others.
    injector.mapClass<WinCounter>();
    injector.mapClass<SecondMachine>();
    injector.mapSingleton<LogicModuleRoom>();
    // This stands after the mappings above, since creating the module also resolves what it
    // injects.
    injector.get<LogicModuleRoom>(); // it listens for the first room

    auto& commands = context.commands();
    commands.map<SaveMachineStateCommand>(SaveMachineStateCommand::SAVE_MACHINE_STATE);
    commands.map<RoomToLobbyCommand>(RoomEvent::BACK_TO_LOBBY);

    auto& mediators = context.mediators();
    // RoomModel::createComponents makes plain views; it is through these pairs that they get the
    // mediators that listen for them.
    mediators.map<RoomView, RoomMediator>();
    mediators.map<PopupPaytable, PayTableMediators>();
    mediators.map<RoomBackground, RoomBackgroundMediator>();
    mediators.map<MachineContainer, MachineContainerMediator>();
    mediators.map<ConsoleContainer, ConsoleContainerMediator>();
    mediators.map<Console, ConsoleMediator>();
    mediators.map<MessageBar, MessageBarMediator>();
    mediators.map<SlotMachineView, SlotMachineMediator>();
    mediators.map<SlotMainMachineView, SlotMainMachineMediator>();
}

} // namespace zumo
