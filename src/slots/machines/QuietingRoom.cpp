/*
 * Fades the music down over 2 seconds at each spin, and back up over 5 once idleSeconds have
 * passed without another.
 */
#include "slots/machines/QuietingRoom.h"

#include "slots/core/SoundEvents.h"

namespace zumo {

void QuietingRoomMediator::onRegister() {
    music->maxVolume = _levels.full; // before the room begins to play
    RoomMediator::onRegister();
    listen(SlotMachineEvent::START_SPIN, &QuietingRoomMediator::onSpin);
}

void QuietingRoomMediator::onSpin() {
    fade(_levels.quiet, 2);
    // Otherwise the timer of an earlier spin would raise the music too soon after this one.
    if (_idle) _idle->cancel();
    _idle = _clock->after(_levels.idleSeconds, this, [this] { fade(_levels.full, 5); });
}

void QuietingRoomMediator::fade(double volume, double seconds) {
    dispatch<SoundChangeEvent>(SoundChangeEvent::SMOOTH_CHANGE_VOLUME, std::string(RoomMusic::CHANNEL), false, volume,
                               seconds);
}

} // namespace zumo
