#pragma once

#include "runtime/vector/Clip.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// Moves like a part of a timeline clip that nobody sees: what is added to it follows the path drawn there.
class VistrelSyncAnimator final : public VistrelSprite {
public:
    /// `part` is the name of the clip's child to follow.
    explicit VistrelSyncAnimator(Ref<vec::Clip> clip, bool loop = false, std::string_view part = "mc",
                                 double framesPerSecond = 24);
    void postConstruct() override;

    void play() { _playing = true; }
    /// Without looping it stops by itself at the last frame.
    void stop() { _playing = false; }
    bool playing() const { return _playing; }
    void gotoAndPlay(int frame);
    void gotoAndStop(int frame);
    int currentFrame() const { return _clip->currentFrame(); }
    int totalFrames() const { return _clip->totalFrames(); }

    /// The clip's rotation is followed only on demand.
    void syncRotation(bool follow) { _followRotation = follow; }

private:
    void onFrame(FrameEvent& event);
    void follow();

    Ref<vec::Clip> _clip;
    vec::DisplayObject* _part; ///< lives as long as the clip
    double _frameTime;
    double _due = 0;
    bool _loop;
    bool _followRotation = false;
    bool _playing = true;
};

} // namespace zumo
