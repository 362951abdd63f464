#pragma once

#include "slots/room/FreeSpins.h"
#include "slots/room/SpinEvents.h"

namespace zumo {

/// Spins a machine until none of its free spins is left, or one could not be played. Whoever plays free spins has one:
/// `Inject<FreeSpinLoop>`.
class FreeSpinLoop final : public SlotsActor {
public:
    void play(int machineId, Ref<RoomSpinVO> settings, const FreeSpinsVO& spins, Callback<FlowEnd> ended);

private:
    void spin();
    void onShown(BonusFreeSpinWinEvent& event) { _pending = event.freeSpinCount; }
    void onAnswer(GameEvent& event) { _isTold = truthy(event.data()["free_spin_end"]); }
    void onEnd(FlowEnd end);

    int _machineId = -1;
    Ref<RoomSpinVO> _settings;
    Callback<FlowEnd> _ended;
    int _pending = 0;
    bool _untilTold = false;
    bool _isTold = false; ///< that the last spin was the last
};

} // namespace zumo
