#pragma once

#include "runtime/motion/Ease.h"
#include "runtime/vector/Sprite.h"

namespace zumo::vec {

/// A sprite with a timeline: frames from 1, some of them with names, in which its parts come, go and move.
///
/// All parts live as long as the clip, frames only switch them on and off: a part is there in the same call that goes
/// to its frame, and can be given its text before. A clip runs only on a stage, one frame for a displayed one at the
/// most.
class Clip : public Sprite {
public:
    /// The last frame has been reached by playing.
    static constexpr EventType COMPLETE{"complete"};

    int currentFrame() const { return _frame; }
    int totalFrames() const { return _frames; }
    /// The name of the current frame, or nothing.
    std::string_view currentLabel() const;
    /// 0 when no frame has this name.
    int frameNamed(std::string_view label) const;

    /// Numbers beyond the end mean the last frame; an unknown name is logged and changes nothing.
    void gotoAndStop(int frame);
    void gotoAndStop(std::string_view label);
    void gotoAndPlay(int frame);
    void gotoAndPlay(std::string_view label);
    void play();
    void stop();
    /// Plays on, past the end if need be, until this frame is there.
    void playTo(int frame);
    /// The same until the next frame that has a name.
    void playToNextLabel();
    bool playing() const { return _playing; }

    /// Whether playing goes on from frame 1 after the last. On at first.
    void setLooping(bool looping) { _looping = looping; }
    void setFrameRate(double framesPerSecond) { _frameRate = framesPerSecond; }

    /// For a button: shows its frames "up", "over", "down" and "disabled" by itself, those that it has. What lies in a
    /// frame "hit" is never seen, but is what can be touched.
    void setEnabled(bool enabled);
    bool enabled() const { return _enabled; }

    /// Where a part is at a frame, compared with the place where it was when it was added.
    struct Key {
        int frame = 1;
        double x = 0, y = 0, rotation = 0;
        double scaleX = 1, scaleY = 1, alpha = 1;
        Ease ease = ease::linear; ///< on the way here from the key before
    };
    using Frames = std::vector<std::pair<int, int>>; ///< from, to

    /// What the timeline knows of a child. No frames mean all of them.
    void addPart(const Ref<DisplayObject>& child, Frames frames, std::vector<Key> keys = {});
    void setTimeline(int frames, std::vector<std::pair<std::string, int>> labels);
    /// Runs from its first frame whenever it is switched on.
    void setAutoPlay(bool autoPlay);

    bool covers(Point local) const override;

protected:
    void childAdded(DisplayObject& child) override;
    void enterFrame(FrameEvent& event) override;
    void pointed(bool over, bool down) override;

private:
    struct Part {
        Weak<DisplayObject> object;
        Frames frames;
        std::vector<Key> keys;
        Key rest; ///< where it was when it was added
        bool in(int frame) const;
    };
    void showFrame(int frame);
    void place(Part& part, bool arriving);

    std::vector<Part> _parts;
    std::vector<std::pair<std::string, int>> _labels; ///< by frame
    int _frames = 1;
    int _frame = 1;
    int _playUntil = 0; ///< a frame, or 0 to play on
    double _frameRate = 30;
    double _due = 0; ///< frames that time owes
    bool _playing = false;
    bool _looping = true;
    bool _autoPlay = false;
    bool _enabled = true;
};

/// Plays from this frame to the last, then calls, once. What never gets there counts as played: no clip at all, one of
/// a single frame, and a part of a frame that is not shown.
void playThrough(Clip* clip, int from, Object* owner, const std::function<void()>& ended = {});

} // namespace zumo::vec
