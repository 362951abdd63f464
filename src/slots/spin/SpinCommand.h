#pragma once

#include "slots/actions/Flows.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SlotsCommand.h"
#include "slots/room/RoomPurse.h"
#include "slots/room/SlotRoom.h"
#include "slots/room/SpinEnd.h"
#include "slots/room/SpinVO.h"

namespace zumo {

/// Spins a machine: first until its reels stand, then through everything that the spin came to. Whatever happens, the
/// player is left with his coins, and whoever asked hears how it ended.
class SpinActionQueueExecuteCommand final : public RoomCommand {
    void execute() override;

    void onReelsStand(FlowEnd end);
    void onAbort(ActionExecutionAbortEvent& event);
    /// Whether another wish of the player ends this spin.
    bool yieldsTo(const ActionExecutionAbortEvent& event) const;
    void finish(FlowEnd end);
    /// The server's word on the balance counts also when nobody waited for the win.
    void settleCoins();
    void cleanUp() override;

    Inject<SlotRoom> room;
    Inject<Flows> flows;
    Inject<RoomPurse> purse;
    Inject<SpinEnd> spinEnd;
    Ref<SpinVO> _spin;
    bool _aborted = false;
    FlowEnd _end = FlowEnd::failed;
};

} // namespace zumo
