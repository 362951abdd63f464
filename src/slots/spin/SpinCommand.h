#pragma once

#include "slots/actions/Flows.h"
#include "slots/core/SlotsCommand.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/room/RoomEvents.h"
#include "slots/room/SlotRoom.h"

namespace zumo {

/// Spins a machine: first until its reels stand, then through everything that the spin came to.
class SpinActionQueueExecuteCommand final : public SlotsCommand {
    void execute() override;

    void onReelsStand(FlowEnd end);
    void onResultShown(FlowEnd end);
    void onAbort(ActionExecutionAbortEvent& event);
    /// Whether another wish of the player ends this spin.
    bool yieldsTo(const ActionExecutionAbortEvent& event) const;
    void fail();
    void finish();
    /// They come with the answers until the first ones have, and again after each special event.
    void showOperatorsNews();

    Inject<SlotRoom> room;
    Inject<GameState> gameState;
    Inject<Flows> flows;
    Inject<SlotsPlayer> player;
    Ref<SpinVO> _spin;
    bool _aborted = false;
};

} // namespace zumo
