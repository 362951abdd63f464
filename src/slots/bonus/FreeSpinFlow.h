#pragma once

#include "slots/actions/Flows.h"
#include "slots/room/SlotRoom.h"
#include "slots/spin/FreeSpinLoop.h"

namespace zumo {

/// What the steps of free spins work on.
struct ActionVOFreeSpin final : ActionVO {
    FreeSpinsVO spins;
    const Ref<RoomSpinVO> settings = make<RoomSpinVO>();
    bool hasConsole = false;
    FlowEnd end = FlowEnd::failed; ///< of the last spin
};

/// Free spins on the room's own machine, in steps that a manner may do another way: their console comes, they are
/// played, it goes.
class FreeSpinFlow final : public FreeSpins {
public:
    void play(FreeSpinsVO spins, Callback<FlowEnd> ended) override;
    void tidyUp() override;

private:
    Ref<ActionVOFreeSpin> _run;
    Inject<SlotRoom> room;
    Inject<Flows> flows;
};

class ActionAddFreeSpinConsole final : public Action {
    void execute() override;
};

class ActionFreeSpinLoop final : public Action {
    void execute() override;
    Inject<FreeSpinLoop> loop;
    Inject<SlotRoom> room;
};

class ActionRemoveFreeSpinConsole final : public Action {
    void execute() override;
};

} // namespace zumo
