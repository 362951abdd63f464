/*
 * Repeats a spin by dispatching the next one from the end of the last, while two listeners note
 * how many are left and whether the server has called one the last.
 */
#include "slots/spin/FreeSpinLoop.h"

#include "slots/spin/SpinActions.h"

namespace zumo {

void FreeSpinLoop::play(int machineId, Ref<RoomSpinVO> settings, const FreeSpinsVO& spins, Callback<FlowEnd> ended) {
    _machineId = machineId;
    _settings = std::move(settings);
    _ended = std::move(ended);
    _pending = spins.pending;
    _untilTold = spins.untilTold;
    _isTold = false;
    listen(BonusFreeSpinWinEvent::UPDATE, &FreeSpinLoop::onShown);
    listen(ActionGetSpinData::SPIN_RESPONSE, &FreeSpinLoop::onAnswer);
    spin();
}

void FreeSpinLoop::spin() {
    dispatch<SlotMachinSpinEvent>(SlotMachinSpinEvent::SPIN, _machineId, _settings,
                                  Callback<FlowEnd>(this, &FreeSpinLoop::onEnd));
}

void FreeSpinLoop::onEnd(FlowEnd end) {
    // Only one of the two rules applies: the server's word, or the count, where 1 spins again and
    // 0 ends.
    const bool more = _untilTold ? !_isTold : _pending > 0;
    if (end == FlowEnd::completed && more) return spin();
    // Cleared before the callback, so that a new play() from there does not listen twice.
    listeners().clear();
    _ended(end);
}

} // namespace zumo
