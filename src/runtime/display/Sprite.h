#pragma once

#include "runtime/display/DisplayObject.h"

#include <string_view>
#include <vector>

namespace zumo {

/// Holds other objects, the first at the back, and may show only what lies inside a rectangle.
///
/// Adding an object that has a parent moves it; a move within one stage is not a removal, so its mediator stays.
class Sprite : public DisplayObject {
public:
    ~Sprite() override;

    const std::vector<Ref<DisplayObject>>& children() const { return _children; }

    virtual void addChild(const Ref<DisplayObject>& child);
    /// An index past the end means on top.
    void addChildAt(const Ref<DisplayObject>& child, std::size_t index);
    /// Makes an object and adds it on top: `auto title = add<TextField>(300, 40, "Paytable")`.
    template<class T, class... Args>
    Ref<T> add(Args&&... args) {
        auto child = make<T>(std::forward<Args>(args)...);
        addChild(child);
        return child;
    }
    /// Nothing happens when it is not a child.
    void removeChild(DisplayObject* child);
    void removeChildren();

    /// The first child of this name, or nothing.
    DisplayObject* childNamed(std::string_view name) const;
    template<class T>
    T* childNamed(std::string_view name) const {
        return dynamic_cast<T*>(childNamed(name));
    }
    /// -1 when it is not a child.
    int indexOf(const DisplayObject* child) const;
    void setChildIndex(DisplayObject* child, std::size_t index);
    bool contains(const DisplayObject& descendant) const { return descendant.isWithin(*this); }

    /// Only what lies in this rectangle, in the sprite's own coordinates, is seen and touched. An empty one hides all.
    const std::optional<Rectangle>& clipRect() const { return _clipRect; }
    void setClipRect(std::optional<Rectangle> rectangle) { _clipRect = rectangle; }

    /// A group is touched as one: nothing inside it is a target of its own.
    bool touchGroup() const { return _touchGroup; }
    void setTouchGroup(bool group) { _touchGroup = group; }

    DisplayObject* hitTest(Point local) override;
    void cleanUp() override;
    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;

protected:
    std::optional<Rectangle> ownBounds() const override { return std::nullopt; }
    void addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const override;

private:
    friend class DisplayObject;
    friend class Stage;
    void detach(DisplayObject& child);

    std::vector<Ref<DisplayObject>> _children;
    std::optional<Rectangle> _clipRect;
    bool _touchGroup = false;
};

} // namespace zumo
