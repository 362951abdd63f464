/*
 * Turns the keys of a rig's animation into placed pictures, frame by frame. advance() moves the
 * time and updateVisuals() does the rest: it finds the main key in force, makes the calls for a
 * new frame, poses the bones, then the pictures that hang on them, and keeps the result in _drawn.
 * Drawing, bounds and hit tests only read that list, so they show the last update and not a time
 * set since. The sign of the speed decides which neighbouring key a pose moves towards.
 */
#include "spriter/Animation.h"

#include "runtime/display/Batch.h"
#include "spriter/SpriterMC.h"

#include <numbers>

namespace zumo::spriter {

// Clip and data are held by reference and must outlive the animation. The loop flag is a copy, so
// setLoop leaves the rig as it is.
Animation::Animation(SpriterMC& clip, const AnimationData& data, double scale)
    : _clip(clip), _data(data), _scale(scale), _loop(data.loop) {
    setName(data.name);
}

void Animation::play() {
    if (_data.mainKeys.empty()) return;
    // A run that stands at its end starts over. Backwards the end is frame 0, so a fresh animation
    // with a speed below 0 jumps to its last key here and runs down from there.
    if (!_loop && _frame == lastFrame()) {
        _frame = backwards() ? numFrames() - 1 : 0;
        _time = static_cast<int>(_data.mainKeys[_frame].time);
    }
    _playing = true;
}

// The pictures stay as they were last posed until the next updateVisuals.
void Animation::stop() {
    _playing = false;
    _frame = 0;
    _time = 0;
}

void Animation::setCurrentFrame(int frame) {
    if (_data.mainKeys.empty()) return;
    // With _frame set beforehand, updateVisuals finds no change and makes no frame calls. This
    // holds as long as no two main keys share a time.
    _frame = std::clamp(frame, 0, numFrames() - 1);
    _time = static_cast<int>(_data.mainKeys[_frame].time);
    updateVisuals();
}

// With keys at 0, 300 and 800 and a length of 800, frame 1 lasts 500 forwards and 300 backwards.
// The frame at which a run ends, 2 forwards or 0 backwards, lasts 0.
int Animation::getFrameDuration(int frame) const {
    if (frame < 0 || frame >= numFrames()) return 0;
    auto time = [&](int index) { return static_cast<int>(_data.mainKeys[index].time); };
    if (backwards()) return frame > 0 ? time(frame) - time(frame - 1) : time(frame);
    return (frame + 1 < numFrames() ? time(frame + 1) : static_cast<int>(_data.totalTime)) - time(frame);
}

namespace {
template<class Cues, class Cue>
void setCue(Cues& cues, Cue cue, const Object* owner) {
    // A replaced cue keeps its place in the order of calls.
    for (auto& known : cues)
        if (known.at == cue.at && known.owner.watches(owner)) return void(known = std::move(cue));
    cues.push_back(std::move(cue));
}
template<class Cues>
void removeCue(Cues& cues, int at, const Object* owner) {
    std::erase_if(cues, [&](auto& cue) { return cue.at == at && cue.owner.watches(owner); });
}
/// The calls themselves may add and remove cues.
template<class Cues, class... A>
void callCues(const Cues& cues, int at, A&&... outcome) {
    // As these are copies, a cue that an earlier call removes is still called in this round, and
    // one that is added waits for the next.
    std::vector<typename Cues::value_type> due;
    for (auto& cue : cues)
        if (cue.at == at) due.push_back(cue);
    for (auto& cue : due) cue.call(outcome...);
}
} // namespace

void Animation::addFrameCallback(int frame, const Object* owner, Callback<> call) {
    setCue(_frameCalls, Cue<Callback<>>{frame, Weak<const Object>(owner), std::move(call)}, owner);
}
void Animation::removeFrameCallback(int frame, const Object* owner) { removeCue(_frameCalls, frame, owner); }
void Animation::addObjAnimCallback(int timeline, const Object* owner, Callback<const DrawnObject&> call) {
    setCue(_objectCalls, Cue<Callback<const DrawnObject&>>{timeline, Weak<const Object>(owner), std::move(call)},
           owner);
}
void Animation::removeObjAnimCallback(int timeline, const Object* owner) { removeCue(_objectCalls, timeline, owner); }

void Animation::advance(double seconds) {
    if (!_playing || _speed == 0) return;
    _behind += seconds * 1000 * std::abs(_speed);
    // Whole milliseconds only; what a step has beyond them is let go, unless it would never get anywhere.
    if (_behind < 1) return;
    // From 100, a step of 16.7 leads to 116 forwards and to 83 backwards. At a speed so low that a
    // step brings 0.3, the fourth step is the first to move.
    double to = std::trunc(backwards() ? _time - _behind : _time + _behind);
    _behind = 0;

    double total = _data.totalTime;
    if (!_loop) {
        if (backwards() ? to <= 0 : to >= total) return end();
    } else if (total <= 0) {
        // A loop without length stands still at 0; the remainder of a division by 0 would be no
        // number.
        to = 0;
    } else if (backwards()) {
        // With a length of 1000, -30 becomes 970 and 0 becomes 1000. The limit below catches a
        // time that was set beyond the length.
        if (to <= 0) to = total + std::fmod(to, total);
        to = std::min(to, total);
    } else if (to > total) {
        // 1030 becomes 30, but exactly 1000 stays, so that a key at the very end can still come
        // into force.
        to = std::fmod(to, total);
    }
    _time = static_cast<int>(to);
    updateVisuals();
}

// play() refuses an animation without keys, so there is a key to stand on. COMPLETE is sent last:
// a listener sees the finished state and may call play() again without having it undone.
void Animation::end() {
    _frame = lastFrame();
    _time = static_cast<int>(_data.mainKeys[_frame].time);
    _playing = false;
    _complete = true;
    _clip.dispatch(SpriterMC::COMPLETE);
}

// Forwards this is the last key at or before the time, backwards the first at or after it. With
// keys at 0, 300 and 800, time 400 gives frame 1 forwards and 2 backwards. Times outside the keys
// get the nearest one.
int Animation::frameInForce() const {
    auto& keys = _data.mainKeys;
    if (backwards()) {
        auto found = std::ranges::find_if(keys, [&](auto& key) { return static_cast<int>(key.time) >= _time; });
        return found == keys.end() ? numFrames() - 1 : static_cast<int>(found - keys.begin());
    }
    auto after = std::ranges::find_if(keys, [&](auto& key) { return static_cast<int>(key.time) > _time; });
    return after == keys.begin() ? 0 : static_cast<int>(after - keys.begin()) - 1;
}

Transform Animation::poseOf(const MainKey::Reference& reference) const {
    auto& keys = _data.timelines[reference.timeline].keys;
    auto& key = keys[reference.key];
    Transform pose = key.pose;
    auto goTo = [&](const Key& next, int spin) {
        // Backwards both differences are negative and the share is still positive: from 800
        // towards 300, time 400 gives -400 / -500 = 0.8.
        double way = static_cast<double>(next.time) - key.time;
        if (way != 0) pose.transformLerp(next.pose, (_time - static_cast<double>(key.time)) / way, spin);
    };
    if (backwards()) {
        // Movement and spin are stored with the earlier of two keys, so backwards they come from
        // the previous one, with the spin turned round.
        if (reference.key > 0 && keys[reference.key - 1].moves)
            goTo(keys[reference.key - 1], -keys[reference.key - 1].spin);
    } else if (key.moves) {
        // The next key exists, because the reader marks a key as moving only when another follows
        // it.
        goTo(keys[reference.key + 1], key.spin);
    }
    // The parent must already be in _bones. Bones refer only to earlier ones, so a single pass in
    // order is enough.
    if (reference.parent >= 0) pose.applyParentTransform(_bones[reference.parent]);
    return pose;
}

void Animation::updateVisuals() {
    if (_data.mainKeys.empty()) return;
    Turn turn;
    if (int frame = frameInForce(); frame != _frame) {
        _frame = frame;
        callCues(_frameCalls, frame);
    }

    // _frame is read again here, since a frame call may have moved the animation elsewhere.
    auto& key = _data.mainKeys[_frame];
    _bones.clear();
    for (auto& bone : key.bones) _bones.push_back(poseOf(bone));
    _drawn.clear();
    for (auto& object : key.objects) {
        auto& source = _data.timelines[object.timeline].keys[object.key];
        auto& texture = *_clip.textures()[source.file];
        Transform pose = poseOf(object);
        // In the rig y points up and on the screen down, so angle and y change their sign. The
        // scale of the animation goes into the position alone.
        double angle = -pose.angle * std::numbers::pi / 180;
        double sine = std::sin(angle), cosine = std::cos(angle);
        Matrix matrix{cosine * pose.scaleX, sine * pose.scaleX, -sine * pose.scaleY,
                      cosine * pose.scaleY, pose.x * _scale,    -pose.y * _scale};
        // Pivots are shares of the picture, counted from its lower left corner: (0, 1) is the
        // upper left, from which the matrix starts. Taking the pivot off afterwards puts that
        // point on the pose.
        double pivotX = source.pivotX * texture.width(), pivotY = (1 - source.pivotY) * texture.height();
        matrix.tx -= matrix.a * pivotX + matrix.c * pivotY;
        matrix.ty -= matrix.b * pivotX + matrix.d * pivotY;
        _drawn.push_back({object.timeline, source.file, source.alpha, matrix});
    }
    // The calls go over a copy, as one of them may pose the animation anew and so clear _drawn.
    if (!_objectCalls.empty())
        for (auto drawn = _drawn; auto& object : drawn) callCues(_objectCalls, object.timeline, object);
}

Rectangle Animation::boxOf(const DrawnObject& object) const {
    auto& texture = *_clip.textures()[object.file];
    return {0, 0, texture.width(), texture.height()};
}

void Animation::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    for (auto& object : _drawn)
        if (object.alpha > 0)
            batch.add(*_clip.textures()[object.file], toScreen * object.matrix, boxOf(object),
                      packColor(0xFFFFFF, alpha * object.alpha));
}

// Empty until something has been posed, which differs from a box of size 0.
std::optional<Rectangle> Animation::ownBounds() const {
    std::optional<Rectangle> box;
    for (auto& object : _drawn) {
        auto own = object.matrix.boxOf(boxOf(object));
        box = box ? box->united(own) : own;
    }
    return box;
}

DisplayObject* Animation::hitTest(Point local) {
    if (!visible() || !touchable()) return nullptr;
    for (auto& object : _drawn) {
        // The point is taken back into the picture's own coordinates, so turned pictures are hit
        // exactly along their edges. A picture scaled to 0 has no way back and is passed over.
        auto back = object.matrix.inverse();
        if (back && boxOf(object).contains(*back * local)) return this;
    }
    return nullptr;
}

} // namespace zumo::spriter
