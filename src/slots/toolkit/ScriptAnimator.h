#pragma once

#include "runtime/core/Callback.h"
#include "runtime/core/Value.h"
#include "runtime/vector/Sprite.h"

namespace zumo {

/// Moves a sprite of the classic tree and its children by a script: where each is in every frame, how large, how
/// turned, how visible, and how it glows.
///
/// The script is {"1": {x, y, sX, sY, a, r, fl: [{type: "glow", ...}], ch: [the same for each child]}, "2": ...}.
class ScriptAnimator final : public vec::Sprite {
public:
    /// The last frame is there. Said again in every frame until it is stopped.
    static constexpr EventType LOOP_COMPLETE{"ScriptAnimator.loopComplete"}; ///< contract

    /// `step` frames of the script go by for each that is shown. Without `moveSprite` only the children move, and the
    /// sprite may be anywhere. Throws DataError when a frame is missing.
    ScriptAnimator(Ref<vec::Sprite> sprite, const Value& script, int totalFrames, double step = 1,
                   bool moveSprite = true);
    void postConstruct() override;

    void play() { _playing = true; }
    void stop() { _playing = false; }
    void gotoAndPlay(int frame);
    void gotoAndStop(int frame);
    /// Plays from the first frame so many times, then stops and tells.
    void playTimes(int times, Callback<> done);

    /// From 1. A number beyond the end begins anew.
    int currentFrame() const { return _frame; }
    int totalFrames() const { return static_cast<int>(_frames.size()); }
    const std::string& currentFrameLabel() const { return _frames[_frame - 1].label; }

    void cleanUp() override;

private:
    struct Pose {
        explicit Pose(const Value& entry);
        void apply(vec::DisplayObject& object) const;
        std::optional<double> x, y, scaleX, scaleY;
        double alpha, rotation;
        std::vector<vec::Filter> filters;
    };
    struct Frame {
        Pose sprite;
        std::vector<Pose> children;
        std::string label;
    };
    void onEnterFrame();
    void setFrame(int frame);
    void render();

    Ref<vec::Sprite> _sprite;
    std::vector<Frame> _frames;
    double _step;
    int _frame = 1;
    int _timesLeft = 0;
    Callback<> _done;
    bool _moveSprite;
    bool _playing = false;
};

} // namespace zumo
