#pragma once

#include "slots/actions/ActionList.h"
#include "slots/player/TakenFreePlays.h"
#include "slots/reels/SlotMachineView.h"
#include "slots/room/MachineCalls.h"
#include "slots/room/MachineSide.h"
#include "slots/room/RoomMusic.h"

namespace zumo {

/// What the steps of a room's opening work on.
struct RoomInitVO final : ActionVO {
    Value answer;               ///< the server's, to the loading of the main machine
    bool endsFreePlays = false; ///< a bonus game that he has gone on with tells what they have come to
};

/// Puts background, machines and console into the room, and beside them what its manner brings.
class ActionAddComponents final : public Action {
    void execute() override;
    Inject<SlotRoom> room;
    Inject<MachineSide> side;
};

/// Asks the server for a machine's state: strips, lines, where the reels stood at the last visit.
class ActionLoadMachine : public Action {
public:
    void execute() override;

    int machineId = -1;        ///< -1: the room's own machine
    Ref<AMFDataInRoomVO> call; ///< bonus games send a record with more in it

protected:
    virtual void onLoaded(SlotMachineModel& machine, const ServerAnswer& answer) = 0;
    /// What may be staked, and what the player has.
    void takeBets(const ServerAnswer& answer);

    Inject<SlotRoom> room;

private:
    Inject<MachineCalls> calls;
};

/// Builds a machine from its state, and shows it.
class ActionInitMachineState : public ActionLoadMachine {
public:
    std::function<void(const Ref<SlotMachineView>&)> place; ///< takes the view; without it, the room does

protected:
    void onLoaded(SlotMachineModel& machine, const ServerAnswer& answer) override;
    virtual void onMachineReady(const ServerAnswer&) { actionCompleted(); }

private:
    Ref<SlotMachineView> createView(const SlotMachineModel& machine) const;
};

/// Takes balance, bets, strips and waiting bonus games as the server has them now. The player's bet stays, and the
/// reels keep what they show: new strips turn from the next spin on.
class ActionReloadMachine final : public ActionLoadMachine {
public:
    bool changesAtOnce = false; ///< the strips; the reels still show what they show

private:
    void onLoaded(SlotMachineModel& machine, const ServerAnswer& answer) override;
};

/// The same for the machine that the console spins, which gets its bets here too.
class ActionInitMainMachine : public ActionInitMachineState {
protected:
    void execute() override;

private:
    void onMachineReady(const ServerAnswer& answer) override;
    /// Those that a spin is staked on.
    unsigned countLines() const;
    Inject<TakenFreePlays> freePlays;
};

class ActionRoomInitComplete final : public Action {
    void execute() override;
};

class ActionPlayRoomAmbientSound final : public Action {
    void execute() override;
    Inject<RoomMusic> music;
};

} // namespace zumo
