/*
 * Sends sound events for the room's looped music, addressed by the loop's key, and remembers in
 * _level how loud it is to be when no win hushes it. play() begins at the loop's own volume,
 * makeWay() softens it on a spin and sets a timer to raise it again, and pause() mutes it without
 * touching _level, so that comeBack() can return to that.
 */
#include "slots/room/RoomMusic.h"

#include "slots/core/RoomEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/room/RoomModel.h"

namespace zumo {

void RoomMusic::postConstruct() { listen(SlotMachineEvent::START_SPIN, &RoomMusic::makeWay); }

const AmbientLoop& RoomMusic::loop() const {
    static const AmbientLoop none{.sound = ""};
    return _room->isOpen() ? _room->model().music : none;
}

void RoomMusic::play(bool on) {
    auto& loop = this->loop();
    auto sound = _room->sound(loop.sound);
    // A name that the room does not resolve but that begins with S_ is played as it stands.
    if (sound.empty() && loop.sound.starts_with("S_")) sound = loop.sound;
    if (sound.empty()) return;
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_ALL_SOUND, "", true);
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, loop.key);
    _paused = false;
    _level = loop.volume;
    if (on)
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound,
                                 SoundOptions{.key = loop.key, .loops = -1, .volume = _level, .isBackground = true});
}

void RoomMusic::makeWay() {
    auto& loop = this->loop();
    if (!loop.quiet) return;
    fade(*loop.quiet, 2);
    // Each spin starts the wait anew, so the music rises only idleSeconds after the last one.
    if (_idle) _idle->cancel();
    _idle = _clock->after(loop.idleSeconds, this, [this] { fade(this->loop().volume, 5); });
}

void RoomMusic::fade(double volume, double seconds) {
    _level = volume;
    if (!_paused)
        dispatch<SoundChangeEvent>(SoundChangeEvent::SMOOTH_CHANGE_VOLUME, loop().key, false, volume, seconds);
}

void RoomMusic::pause(bool isCelebrated) {
    using Yields = AmbientLoop::Yields;
    const auto yields = loop().yields;
    if (yields == Yields::never || (yields == Yields::toCelebrated && !isCelebrated)) return;
    _paused = true;
    dispatch<SoundChangeEvent>(SoundChangeEvent::REMOVE_SMOOTH_CHANGE_VOLUME, loop().key, true);
    dispatch<SoundChangeEvent>(SoundChangeEvent::CHANGE_VOLUME, loop().key, true, 0);
}

void RoomMusic::comeBack(double most) {
    // A second call finds _paused false and changes nothing. With most at 0.8, a _level of 0.5
    // comes back at 0.5, and a _level of 1 at 0.8.
    if (!std::exchange(_paused, false)) return;
    // What yields so seldom is glad to be heard again.
    const auto volume = loop().yields == AmbientLoop::Yields::toCelebrated ? 0.9 : std::min(most, _level);
    dispatch<SoundChangeEvent>(SoundChangeEvent::CHANGE_VOLUME, loop().key, true, volume);
}

} // namespace zumo
