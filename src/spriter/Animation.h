#pragma once

#include "runtime/core/Callback.h"
#include "runtime/display/DisplayObject.h"
#include "spriter/Rig.h"

namespace zumo {
class SpriterMC;
}

namespace zumo::spriter {

/// One picture of a rig as it is drawn now, in the coordinates of its animation.
struct DrawnObject {
    int timeline; ///< which of the animation's timelines it belongs to
    int file;
    double alpha;
    Matrix matrix; ///< from the picture's corner
};

/// Plays one animation of a rig, for the clip that it belongs to. Keeps its place while the clip shows another.
class Animation final : public DisplayObject {
public:
    /// `scale` moves the pictures apart; it does not make them larger.
    Animation(SpriterMC& clip, const AnimationData& data, double scale);

    const AnimationData& data() const { return _data; }

    void play();
    void pause() { _playing = false; }
    /// Back to the beginning.
    void stop();
    bool isPlaying() const { return _playing; }
    /// Whether a run that does not loop has come to its end since this was made.
    bool isComplete() const { return _complete; }

    bool loop() const { return _loop; }
    void setLoop(bool loop) { _loop = loop; }
    /// Below 0 it runs backwards.
    double playbackSpeed() const { return _speed; }
    void setPlaybackSpeed(double speed) { _speed = speed; }

    /// In milliseconds. Setting it shows nothing by itself.
    int currentTime() const { return _time; }
    void setCurrentTime(int time) { _time = time; }
    /// Which main key is in force. Setting it goes there and shows it; calls for that frame are not made.
    int currentFrame() const { return _frame; }
    void setCurrentFrame(int frame);
    int numFrames() const { return static_cast<int>(_data.mainKeys.size()); }
    /// Milliseconds until the next main key, in the direction of play.
    int getFrameDuration(int frame) const;

    /// Calls when playing brings this main key into force. One call for each frame and owner: a later one replaces it.
    void addFrameCallback(int frame, const Object* owner, Callback<> call);
    void removeFrameCallback(int frame, const Object* owner);
    /// Calls whenever the object of this timeline is drawn anew, so that other things can move with it.
    void addObjAnimCallback(int timeline, const Object* owner, Callback<const DrawnObject&> call);
    void removeObjAnimCallback(int timeline, const Object* owner);

    /// Moves on. Nothing is drawn anew in the step that ends a run.
    void advance(double seconds);
    /// Poses everything for the current time.
    void updateVisuals();
    const std::vector<DrawnObject>& drawn() const { return _drawn; }

    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;
    DisplayObject* hitTest(Point local) override;

protected:
    std::optional<Rectangle> ownBounds() const override;

private:
    template<class C>
    struct Cue {
        int at;
        Weak<const Object> owner;
        C call;
    };
    bool backwards() const { return _speed < 0; }
    int lastFrame() const { return backwards() ? 0 : numFrames() - 1; }
    int frameInForce() const;
    Transform poseOf(const MainKey::Reference& reference) const;
    Rectangle boxOf(const DrawnObject& object) const;
    void end();

    SpriterMC& _clip;
    const AnimationData& _data;
    double _scale;
    double _speed = 1;
    double _behind = 0; ///< milliseconds too short to have moved anything yet
    int _time = 0;
    int _frame = 0;
    bool _loop;
    bool _playing = false;
    bool _complete = false;
    std::vector<Transform> _bones; ///< of the current main key, as they stand now
    std::vector<DrawnObject> _drawn;
    std::vector<Cue<Callback<>>> _frameCalls;
    std::vector<Cue<Callback<const DrawnObject&>>> _objectCalls;
};

} // namespace zumo::spriter
