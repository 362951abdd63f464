/*
 * Drives the tracks of one target: begin() first takes shared properties from older tweens, then
 * captures the starting values, and show() turns time into an eased share for the tracks not lost.
 * A tween that has lost all its tracks is spent, which can stop the whole it belongs to.
 */
#include "runtime/motion/Tween.h"

namespace zumo {

std::uint32_t mixColors(std::uint32_t from, std::uint32_t to, double share) {
    // Easing can leave 0 to 1, which would push a channel out of its byte. Halfway from 0 to 0xFF
    // is 127.5, rounded to 0x80.
    share = std::clamp(share, 0.0, 1.0);
    std::uint32_t mixed = 0;
    for (int shift = 0; shift < 32; shift += 8)
        mixed |= std::uint32_t{mix<std::uint8_t>(from >> shift & 0xFF, to >> shift & 0xFF, share)} << shift;
    return mixed;
}

Tween::Tween(Object* owner, Object* target, double seconds, Ease ease)
    : Motion(owner), _target(target), _seconds(std::max(seconds, 0.0)), _ease(ease) {}

void Tween::begin() {
    if (!_target) return;
    for (auto* motion : all()) {
        auto* other = dynamic_cast<Tween*>(motion);
        if (other && other != this && other->_target.watches(_target.get())) takeOverFrom(*other);
    }
    for (auto& track : _tracks) track->capture();
}

void Tween::takeOverFrom(Tween& older) {
    // The steps of one timeline take turns at a property.
    if (!older.hasBegun() || older.spent() || &older.root() == &root()) return;
    bool took = false;
    for (auto& track : _tracks)
        for (auto& theirs : older._tracks)
            if (track->key != detail::MethodKey{} && track->key == theirs->key) took = theirs->lost = true;
    if (!took || !std::ranges::all_of(older._tracks, &Track::lost)) return;
    older._spent = true;
    older.stopWhenSpent();
}

void Tween::show(double time) {
    double share = _seconds > 0 ? _ease(std::min(time / _seconds, 1.0)) : 1;
    for (std::size_t i = 0; i < _tracks.size(); ++i)
        if (_target && !_tracks[i]->lost) _tracks[i]->show(share);
}

void Tween::rewind() {
    Motion::rewind();
    // Before capture() a property track's start equals its goal, so showing 0 would jump straight
    // there.
    if (hasBegun()) show(0);
}

void Tween::letGo(const Object* target) {
    if (!_target.watches(target)) return;
    for (auto& track : _tracks) track->lost = true;
    _spent = true;
    stopWhenSpent();
}

} // namespace zumo
