#pragma once

#include "slots/actions/ActionList.h"
#include "slots/core/GameState.h"
#include "slots/room/RoomCalls.h"
#include "slots/room/RoomMusic.h"
#include "slots/room/SlotRoom.h"

namespace zumo {

/// The steps that open a room of the newer engine, once its view is there.
ActionList roomInitActions();

struct RoomInitVO final : ActionVO {
    Value answer; ///< the server's, to the loading of the main machine
};

/// Puts background, machines and console into the room.
class ActionAddComponents final : public Action {
    void execute() override;
    Inject<SlotRoom> room;
};

/// Loads a machine's state from the server: strips, lines, where the reels stood at the last visit.
class ActionInitMachineState : public Action {
public:
    void execute() override;

    int machineId = -1;
    Ref<AMFDataInRoomVO> call; ///< bonus games send a record with more in it

protected:
    /// The machine is configured and shown.
    virtual void onMachineReady(const ServerAnswer&) { actionCompleted(); }

    Inject<SlotRoom> room;

private:
    void machineDataListener(const ServerAnswer& answer);
    void addMachineView(const SlotMachineModel& machine);
};

/// The same for the machine that the console spins, which gets its bets here too.
class ActionInitMainMachine final : public ActionInitMachineState {
    void execute() override;
    void onMachineReady(const ServerAnswer& answer) override;
    Inject<GameState> gameState;
};

class ActionRoomInitComplete final : public Action {
    void execute() override;
};

class ActionPlayRoomAmbientSound final : public Action {
    void execute() override;
    Inject<RoomMusic> music;
};

} // namespace zumo
