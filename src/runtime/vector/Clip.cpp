/*
 * Runs a timeline by placing the registered parts again whenever the frame is set. Frame changes
 * pass through showFrame, which clamps the number and hands each part to place; that switches the
 * part on or off and blends its keys onto the pose it had in addPart. Playing is a matter of
 * _playing, _playUntil and _due, which enterFrame turns into at most one step per call. Parts are
 * held weakly, and place skips one that is gone or has another parent.
 */
#include "runtime/vector/Clip.h"

#include "runtime/core/Log.h"
#include "runtime/display/DisplayObject.h"
#include "runtime/motion/Tween.h"

namespace zumo::vec {

bool Clip::Part::in(int frame) const {
    return frames.empty() ||
           std::ranges::any_of(frames, [&](auto& range) { return frame >= range.first && frame <= range.second; });
}

void Clip::setTimeline(int frames, std::vector<std::pair<std::string, int>> labels) {
    _frames = std::max(frames, 1);
    _labels = std::move(labels);
    // playToNextLabel searches by frame and needs this order; stable sorting lets the first given
    // of two labels on one frame win in currentLabel.
    std::ranges::stable_sort(_labels, {}, &std::pair<std::string, int>::second);
    showFrame(_frame);
}

void Clip::addPart(const Ref<DisplayObject>& child, Frames frames, std::vector<Key> keys) {
    // Keys are relative to this pose, so the child must be in its resting place before the call.
    // The keys must come sorted by frame, as place searches them by halving.
    Key rest{1, child->x(), child->y(), child->rotation(), child->scaleX(), child->scaleY(), child->alpha(), nullptr};
    _parts.push_back({child, std::move(frames), std::move(keys), rest});
    place(_parts.back(), true);
}

void Clip::childAdded(DisplayObject& child) {
    for (auto& part : _parts)
        if (part.object == &child) place(part, false);
}

void Clip::place(Part& part, bool arriving) {
    auto* object = part.object.get();
    if (!object || object->parent() != this) return;
    bool in = part.in(_frame);
    switchFrame(*object, in);
    if (!in) return;
    if (auto* clip = dynamic_cast<Clip*>(object); clip && arriving && clip->_autoPlay) clip->gotoAndPlay(1);
    if (part.keys.empty()) return;

    // With keys at 1 and 11, frame 6 lies between them and the ease gets 5 / 10 = 0.5. Before the
    // first key or from the last one on, both ends are the same key and its values hold.
    auto next = std::ranges::upper_bound(part.keys, _frame, {}, &Key::frame);
    const Key& to = next == part.keys.end() ? part.keys.back() : *next;
    const Key& from = next == part.keys.begin() ? to : *(next - 1);
    double share = to.frame > from.frame ? to.ease(double(_frame - from.frame) / (to.frame - from.frame)) : 1;
    auto between = [&](double Key::*value) { return mix(from.*value, to.*value, share); };
    object->setPosition(part.rest.x + between(&Key::x), part.rest.y + between(&Key::y));
    object->setRotation(part.rest.rotation + between(&Key::rotation));
    object->setScaleX(part.rest.scaleX * between(&Key::scaleX));
    object->setScaleY(part.rest.scaleY * between(&Key::scaleY));
    object->setAlpha(part.rest.alpha * std::clamp(between(&Key::alpha), 0.0, 1.0));
}

void Clip::showFrame(int frame) {
    int before = std::exchange(_frame, std::clamp(frame, 1, _frames));
    // A part shown in both the old and the new frame does not count as arriving, so an
    // auto-playing clip in it runs on instead of starting over.
    for (std::size_t i = 0; i < _parts.size(); ++i) place(_parts[i], !_parts[i].in(before));
}

std::string_view Clip::currentLabel() const {
    auto label = std::ranges::find(_labels, _frame, &std::pair<std::string, int>::second);
    return label == _labels.end() ? std::string_view() : label->first;
}

int Clip::frameNamed(std::string_view name) const {
    // Labels are sorted by frame, so the earliest frame wins when a name occurs twice.
    auto label = std::ranges::find(_labels, name, &std::pair<std::string, int>::first);
    return label == _labels.end() ? 0 : label->second;
}

void Clip::gotoAndStop(int frame) {
    stop();
    showFrame(frame);
}

void Clip::gotoAndPlay(int frame) {
    showFrame(frame);
    play();
}

void Clip::gotoAndStop(std::string_view label) {
    if (int frame = frameNamed(label))
        gotoAndStop(frame);
    else
        log::warn("Clip", "{} has no frame \"{}\"", name(), label);
}

void Clip::gotoAndPlay(std::string_view label) {
    if (int frame = frameNamed(label))
        gotoAndPlay(frame);
    else
        log::warn("Clip", "{} has no frame \"{}\"", name(), label);
}

void Clip::play() {
    _playing = _frames > 1;
    _playUntil = 0;
    _due = 0;
}

void Clip::stop() {
    _playing = false;
    _playUntil = 0;
}

void Clip::playTo(int frame) {
    play();
    // This has to follow play(), which clears the target.
    _playUntil = std::clamp(frame, 1, _frames);
}

void Clip::playToNextLabel() {
    if (_labels.empty()) return play();
    auto next = std::ranges::upper_bound(_labels, _frame, {}, &std::pair<std::string, int>::second);
    // With labels at 5 and 12, frame 5 leads to 12, and frame 12 goes round to 5.
    playTo(next == _labels.end() ? _labels.front().second : next->second);
}

void Clip::setAutoPlay(bool autoPlay) {
    _autoPlay = autoPlay;
    if (autoPlay) play();
}

void Clip::enterFrame(FrameEvent& event) {
    if (_playing) {
        // A long pause leaves at most two frames owed: 0.1 s at 30 frames a second would be 3, is
        // cut to 2, and one is left after this step.
        _due = std::min(_due + event.seconds * _frameRate, 2.0);
        if (_due > 0.999) {
            _due -= 1;
            // A pending target carries even a clip that does not loop past its end.
            if (_frame < _frames || _looping || _playUntil) showFrame(_frame < _frames ? _frame + 1 : 1);
            bool last = _frame == _frames;
            if (_frame == _playUntil || (last && !_looping && !_playUntil)) stop();
            // Sent after stop(), so a listener can start the clip again without being undone.
            if (last) EventDispatcher::dispatch(COMPLETE);
        }
    }
    Sprite::enterFrame(event);
}

void Clip::setEnabled(bool enabled) {
    _enabled = enabled;
    setMouseEnabled(enabled);
    pointed(false, false);
}

void Clip::pointed(bool over, bool down) {
    if (!buttonMode()) return;
    // The first look that has a frame wins: a pressed button without "down" shows "over" if the
    // pointer is on it, otherwise "up".
    for (std::string_view look : {!_enabled ? "disabled" : "", down ? "down" : "", over ? "over" : "", "up"})
        if (int frame = look.empty() ? 0 : frameNamed(look)) return gotoAndStop(frame);
}

bool Clip::covers(Point local) const {
    int hit = buttonMode() ? frameNamed("hit") : 0;
    if (!hit) return Sprite::covers(local);
    return std::ranges::any_of(_parts, [&](const Part& part) {
        auto* object = part.object.get();
        // Parts without frames of their own are left out, as they would count as part of "hit"
        // too.
        auto back = object && !part.frames.empty() && part.in(hit) ? object->matrix().inverse() : std::nullopt;
        return back && object->covers(*back * local);
    });
}

void playThrough(Clip* clip, int from, Object* owner, const std::function<void()>& ended) {
    const auto finish = [ended] {
        if (ended) ended();
    };
    // In these cases the callback runs before playThrough returns.
    if (!clip || clip->totalFrames() < 2 || !clip->inCurrentFrames()) return finish();
    clip->setLooping(false);
    clip->removeListeners(Clip::COMPLETE, owner);
    clip->addListener(Clip::COMPLETE, owner, [clip, owner, finish](Event&) {
        // Removed before the callback, which may call playThrough again with the same owner;
        // afterwards, this would remove the new listener.
        clip->removeListeners(Clip::COMPLETE, owner);
        finish();
    });
    clip->gotoAndPlay(from);
}

} // namespace zumo::vec
