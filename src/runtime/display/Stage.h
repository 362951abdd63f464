#pragma once

#include "runtime/core/TreeObserver.h"
#include "runtime/display/Sprite.h"
#include "runtime/display/Touch.h"

namespace zumo {

/// The root of a display tree: measured in design units, whatever the size of the window.
class Stage final : public Sprite {
public:
    Stage(double width, double height);
    ~Stage() override;

    double stageWidth() const { return _size.width; }
    double stageHeight() const { return _size.height; }
    void setStageSize(double width, double height) { _size = {0, 0, width, height}; }

    /// Tells the observer of every object that enters or leaves from now on, for as long as the observer lives.
    template<class T>
    void addObserver(T* observer) {
        _observers.push_back({Weak<Object>(observer), observer});
    }
    void removeObserver(const Object* observer);

    /// Sends FrameEvents.
    void advance(double seconds);

    /// The pointer's doings, in stage coordinates. A press begins a touch; until the release all that follows goes to
    /// the object pressed, wherever the pointer is.
    void press(Point at, std::uint64_t milliseconds);
    void move(Point at, std::uint64_t milliseconds);
    void release(Point at, std::uint64_t milliseconds);
    /// The pointer is elsewhere, for example over something that lies above the stage.
    void leave(std::uint64_t milliseconds);
    /// Ends a touch without a release. It triggers nothing.
    void cancelTouch(std::uint64_t milliseconds);
    /// Whether the object under the pointer asks for the hand.
    bool wantsHandCursor() const;

    /// Where nothing else is touched, the stage itself is. Nothing outside it.
    DisplayObject* hitTest(Point local) override;

private:
    friend class DisplayObject;
    friend class Sprite;
    struct Observer {
        Weak<Object> owner;
        TreeObserver* observer;
    };
    using Chain = std::vector<Weak<DisplayObject>>;
    /// Parents that nobody knows of yet, then the object, then all below it.
    void enter(DisplayObject& object);
    void enterOne(DisplayObject& object);
    void enterBelow(DisplayObject& object);
    void leave(DisplayObject& object);
    static void forget(DisplayObject& object);
    template<class F>
    void tellObservers(F call);
    void listenToFrames(DisplayObject& object);
    static Chain chainOf(DisplayObject* object);
    void end(TouchPhase how, Point at, std::uint64_t milliseconds);
    void send(const Chain& chain, DisplayObject* target, bool left = false);
    void hover(Point at, std::uint64_t milliseconds);

    Rectangle _size;
    std::vector<Observer> _observers;
    std::vector<Weak<DisplayObject>> _frameListeners;
    Ref<FrameEvent> _frameEvent;
    Touch _touch;
    Chain _touched; ///< the target of the touch and its parents as they were at the press; empty without a touch
    Chain _hovered;
};

} // namespace zumo
