#pragma once

#include "runtime/core/Event.h"
#include "runtime/display/Geometry.h"

#include <string>

namespace zumo {

class Batch;
class Sprite;
class Stage;

/// Sent once a frame to whoever listens for it and is on a stage.
class FrameEvent final : public Event {
public:
    FrameEvent(EventType type, double seconds) : Event(type), seconds(seconds) {}
    double seconds; ///< since the last frame
};

/// Anything that can be shown: a node of the display tree.
///
/// Positions are in the parent's coordinates, y pointing down; rotation is clockwise, in radians, about the pivot.
/// The setters are virtual, so a view may carry something along or answer to being hidden.
///
/// Events that bubble go on to the parents that the object had when the dispatch began.
class DisplayObject : public EventDispatcher {
public:
    static constexpr EventType ADDED_TO_STAGE{"addedToStage"};
    static constexpr EventType REMOVED_FROM_STAGE{"removedFromStage"};
    static constexpr EventType ENTER_FRAME{"enterFrame"}; ///< a FrameEvent

    double x() const { return _x; }
    double y() const { return _y; }
    double pivotX() const { return _pivotX; }
    double pivotY() const { return _pivotY; }
    double scaleX() const { return _scaleX; }
    double scaleY() const { return _scaleY; }
    double rotation() const { return _rotation; }
    double alpha() const { return _alpha; }
    bool visible() const { return _visible; }
    virtual void setX(double x);
    virtual void setY(double y);
    virtual void setPivotX(double x);
    virtual void setPivotY(double y);
    virtual void setScaleX(double scale);
    virtual void setScaleY(double scale);
    virtual void setRotation(double radians);
    virtual void setAlpha(double alpha); ///< 0 to 1; a fully transparent object still takes touches
    virtual void setVisible(bool visible);

    Point position() const { return {_x, _y}; }
    void setPosition(double x, double y);
    void setPosition(Point position) { setPosition(position.x, position.y); }
    void setPivot(double x, double y);
    /// Puts the pivot into the middle of what is drawn now, without moving it on the screen.
    void centerPivot();
    double scale() const { return _scaleX; }
    void setScale(double both);

    /// The size as the parent sees it. Setting it changes the scale. Hidden children count.
    double width() const;
    double height() const;
    virtual void setWidth(double width);
    virtual void setHeight(double height);

    /// Whether touches reach this object and everything in it.
    bool touchable() const { return _touchable; }
    virtual void setTouchable(bool touchable) { _touchable = touchable; }
    /// Whether the pointer becomes a hand over it.
    bool handCursor() const { return _handCursor; }
    void setHandCursor(bool hand) { _handCursor = hand; }

    const std::string& name() const { return _name; }
    void setName(std::string name) { _name = std::move(name); }

    Sprite* parent() const { return _parent; }
    /// The topmost object above this one, or this one.
    DisplayObject& root() const;
    /// The stage that this object is on, or nothing.
    Stage* stage() const;
    bool isWithin(const DisplayObject& ancestor) const; ///< true for the object itself
    void removeFromParent();

    /// The box around everything drawn, in the coordinates of another object of the same tree. An object that draws
    /// nothing has an empty box at its own place.
    Rectangle boundsIn(const DisplayObject& space) const;
    /// The same in its own coordinates.
    Rectangle localBounds() const;
    /// From here to another object of the same tree.
    Matrix matrixTo(const DisplayObject& space) const;
    /// Between these coordinates and the root's, which are those of the stage.
    Point toGlobal(Point local) const;
    Point toLocal(Point global) const;

    /// The topmost object at this point of its own coordinates that takes touches, or nothing.
    virtual DisplayObject* hitTest(Point local);

    /// Lets go, in the order the game needs: listeners, children, the place in the tree. The object stays whole until
    /// the turn ends. Calling it again does no harm. Overrides call the base.
    virtual void cleanUp();
    /// Whether cleanUp() has run: late answers have nothing to do here any more.
    bool cleaned() const { return _cleaned; }

    bool dispatch(Event& event) override;
    using EventDispatcher::dispatch;

    /// Adds what there is to see. `toScreen` already holds the object's own transformation, `alpha` its own alpha.
    virtual void draw(Batch& batch, const Matrix& toScreen, double alpha) = 0;
    /// From its own coordinates to the parent's.
    const Matrix& matrix() const {
        if (_changed != Changed::nothing) updateMatrix();
        return _matrix;
    }

protected:
    DisplayObject() = default;

    /// What it draws by itself, in its own coordinates; nothing for an object without a picture.
    virtual std::optional<Rectangle> ownBounds() const = 0;
    /// Grows `box` by everything drawn here and below, mapped by `matrix`.
    virtual void addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const;

    /// Entered or left a stage; the mediator has been made or removed by then.
    virtual void onAddedToStage() {}
    virtual void onRemovedFromStage() {}
    void onListenerAdded(EventType type) override;

private:
    friend class Sprite;
    friend class Stage;
    enum class Changed : std::uint8_t { nothing, place, everything };
    void updateMatrix() const;
    void moved() {
        if (_changed == Changed::nothing) _changed = Changed::place;
    }
    Rectangle outerBounds() const;

    Sprite* _parent = nullptr;
    mutable Matrix _matrix;
    double _x = 0, _y = 0;
    double _pivotX = 0, _pivotY = 0;
    double _scaleX = 1, _scaleY = 1;
    double _rotation = 0;
    double _alpha = 1;
    mutable Changed _changed = Changed::nothing; ///< since _matrix was made
    bool _visible = true;
    bool _touchable = true;
    bool _handCursor = false;
    bool _cleaned = false;
    bool _hearsFrames = false;
    Stage* _announcedOn = nullptr; ///< the stage whose observers know of it
    std::string _name;
};

} // namespace zumo
