#pragma once

#include "runtime/core/Event.h"
#include "runtime/display/Bitmap.h"
#include "runtime/vector/Filter.h"

namespace zumo {
class Batch;
class FrameEvent;
} // namespace zumo

/// The classic display tree: timeline clips, drawn shapes and live texts, shown above the GPU tree.
namespace zumo::vec {

class Picture;
struct PaintedBox;
class Sprite;
class Stage;

/// Anything that the classic tree can show.
///
/// Positions are in the parent's coordinates, y pointing down; rotation is clockwise, in degrees from -180 to 180.
/// Drawn things are painted once at the size they are shown, and again when they change.
class DisplayObject : public EventDispatcher {
public:
    /// A FrameEvent, sent once a frame to everything on a stage.
    static constexpr EventType ENTER_FRAME{"enterFrame"};

    ~DisplayObject() override;

    double x() const { return _x; }
    double y() const { return _y; }
    double scaleX() const { return _scaleX; }
    double scaleY() const { return _scaleY; }
    double rotation() const { return _rotation; }
    double alpha() const { return _alpha; }
    bool visible() const { return _visible; }
    void setX(double x);
    void setY(double y);
    void setScaleX(double scale);
    void setScaleY(double scale);
    void setRotation(double degrees);
    void setAlpha(double alpha); ///< a fully transparent object still takes the pointer
    void setVisible(bool visible);

    Point position() const { return {_x, _y}; }
    void setPosition(double x, double y);
    void setScale(double both);
    /// From the object's own coordinates to the parent's. Setting it may also slant the object.
    Matrix matrix() const;
    void setMatrix(const Matrix& matrix);

    /// The size as the parent sees it. Setting it changes the scale. Hidden children count; those of other frames do
    /// not.
    virtual double width() const;
    virtual double height() const;
    virtual void setWidth(double width);
    virtual void setHeight(double height);
    /// The box around everything drawn: in its own coordinates, or in those of another object of the same tree.
    Rectangle localBounds() const;
    Rectangle boundsIn(const DisplayObject& space) const;

    const std::string& name() const { return _name; }
    void setName(std::string name) { _name = std::move(name); }
    Sprite* parent() const { return _parent; }
    bool isWithin(const DisplayObject& ancestor) const; ///< true for the object itself
    /// Whether the timelines that it lies in have it in their current frames.
    bool inCurrentFrames() const;
    Stage* stage() const;
    void removeFromParent();

    Point toGlobal(Point local) const;
    Point toLocal(Point global) const;

    /// Whether the pointer's events come to this object. Without them, what lies below is reached.
    bool mouseEnabled() const { return _mouseEnabled; }
    void setMouseEnabled(bool enabled) { _mouseEnabled = enabled; }
    /// Whether the drawing covers this point of the object's own coordinates, seen or not.
    virtual bool covers(Point local) const = 0;

    /// Only what the mask covers is seen and touched. The mask itself is no longer drawn; it may move, and be anywhere
    /// in the tree or in none, where it counts as lying in this object. It is the mask of one object at a time.
    void setMask(const Ref<DisplayObject>& mask);
    DisplayObject* mask() const { return _mask.get(); }
    void setFilters(std::vector<Filter> filters);
    const std::vector<Filter>& filters() const { return _filters; }
    /// Keeps one picture of everything inside, for art that seldom changes.
    void setCached(bool cached) { _cached = cached; }

    /// A picture of a region in the object's own coordinates, with `density` pixels for a unit. Empty for an empty
    /// region.
    Bitmap snapshot(const Rectangle& region, double density = 1) const;

    /// Removes the listeners and the children and leaves the parent. Calling it again does no harm.
    virtual void cleanUp();

    bool dispatch(Event& event) override;
    using EventDispatcher::dispatch;

protected:
    friend class Sprite;
    friend class Stage;

    DisplayObject();

    /// What there is to see, without the object's own place, alpha, mask and filters.
    virtual void draw(Batch& batch, const Matrix& toScreen, double alpha);
    /// The same with Cairo, in the object's own coordinates.
    virtual void paint(cairo_t* cairo) const = 0;
    /// Grows `box` by everything drawn here and below, mapped by `matrix`.
    virtual void addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const = 0;
    /// Where there are colours to be painted.
    virtual Rectangle inkBounds() const { return localBounds(); }
    /// The deepest object at this point that takes the pointer, or nothing.
    virtual DisplayObject* hitTest(Point local);
    /// Whether it only gives its parent a shape, and is never touched itself.
    virtual bool isDrawing() const { return false; }
    /// The rectangle that it fills evenly, when it does nothing else: such a mask costs nothing.
    virtual std::optional<Rectangle> plainRectangle() const { return std::nullopt; }
    /// At so many pixels for a unit. Overridden by what can share pictures.
    virtual Ref<Picture> makePicture(double densityX, double densityY) const;

    /// One frame has passed.
    virtual void enterFrame(FrameEvent& event);
    /// Whether the pointer becomes a hand over it.
    virtual bool wantsHand() const { return false; }
    /// The pointer has come, gone, pressed or let go: buttons look different then.
    virtual void pointed(bool over, bool down);

    /// The drawing is no longer what it was.
    void changed();
    void drawPicture(Batch& batch, const Matrix& toScreen, double alpha);

    /// Before anything of a frame is shown.
    static void beginFrame();
    void show(Batch& batch, const Matrix& parentToScreen, double alpha);
    /// Paints it at its place in the parent, with all that belongs to it.
    void paintInto(cairo_t* cairo) const;
    bool seen() const { return _visible && _inFrame && !_masked; }
    bool maskCovers(Point local) const;
    /// Switched by the timeline that the object is a part of.
    void setInFrame(bool inFrame);
    bool inFrame() const { return _inFrame; }

private:
    void moved();
    void changeMasked();
    Rectangle paintedBounds() const;
    PaintedBox paintBox(const Rectangle& box, double densityX, double densityY) const;
    void paintMasked(cairo_t* cairo) const;
    void paintFiltered(cairo_t* cairo) const;
    Matrix toRoot() const;
    Matrix maskMatrix() const;
    std::optional<Rectangle> maskRectangle() const;

    Sprite* _parent = nullptr;
    double _x = 0, _y = 0;
    double _scaleX = 1, _scaleY = 1;
    double _rotation = 0;
    double _slant = 0; ///< how much further the y axis is turned than the x axis
    double _alpha = 1;
    bool _visible = true;
    bool _inFrame = true;
    bool _mouseEnabled = true;
    bool _cached = false;
    std::string _name;
    Ref<DisplayObject> _mask;
    DisplayObject* _masked = nullptr; ///< what this is the mask of
    std::vector<Filter> _filters;

    std::uint32_t _version = 1; ///< counts the changes of the drawing here and below
    struct Shown;
    std::unique_ptr<Shown> _shown; ///< the picture of the last frame, for what is shown as one
};

} // namespace zumo::vec
