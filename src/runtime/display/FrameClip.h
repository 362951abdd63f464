#pragma once

#include "runtime/core/Clock.h"
#include "runtime/display/Image.h"

namespace zumo {

/// A film of textures. It moves while it is on a clock; frames count from 0.
class FrameClip : public Image, public Animated {
public:
    /// Each time the last frame has been shown for its whole time, looping or not.
    static constexpr EventType COMPLETE{"complete"};

    /// Throws std::invalid_argument without a single texture.
    explicit FrameClip(std::vector<Ref<Texture>> textures, double framesPerSecond = 24);

    virtual void play() { _playing = true; }
    virtual void pause() { _playing = false; }
    /// Back to the first frame.
    virtual void stop();
    bool playing() const { return _playing; }

    bool loop() const { return _loop; }
    void setLoop(bool loop) { _loop = loop; }
    double framesPerSecond() const { return _fps; }

    int currentFrame() const { return _frame; }
    /// Throws std::out_of_range.
    void setCurrentFrame(int frame);
    const std::vector<Ref<Texture>>& frames() const { return _frames; }
    /// One must stay: removing the last one throws std::logic_error.
    void removeFrame(int frame);

    void advanceTime(double seconds) override;

private:
    std::vector<Ref<Texture>> _frames;
    double _fps;
    double _shown = 0; ///< seconds that the current frame has been shown
    int _frame = 0;
    bool _playing = true;
    bool _loop = true;
};

} // namespace zumo
