#pragma once

#include "runtime/vector/DisplayObject.h"

namespace zumo::vec {

/// Holds other objects, the first at the back.
class Sprite : public DisplayObject {
public:
    ~Sprite() override;

    const std::vector<Ref<DisplayObject>>& children() const { return _children; }

    /// On top. An object that has a parent moves here.
    void addChild(const Ref<DisplayObject>& child) { addChildAt(child, _children.size()); }
    /// An index past the end means on top.
    void addChildAt(const Ref<DisplayObject>& child, std::size_t index);
    /// Makes an object and adds it on top.
    template<class T, class... Args>
    Ref<T> add(Args&&... args) {
        auto child = make<T>(std::forward<Args>(args)...);
        addChild(child);
        return child;
    }
    void removeChild(DisplayObject* child);
    void removeChildren();
    /// -1 when it is not a child.
    int indexOf(const DisplayObject* child) const;
    void setChildIndex(DisplayObject* child, std::size_t index);

    /// The child of this name, or nothing.
    template<class T = DisplayObject>
    T* childNamed(std::string_view name) const {
        return dynamic_cast<T*>(findChild(name));
    }
    /// The first object of this name anywhere below, depth first. Parts that nobody named are not searched.
    template<class T = DisplayObject>
    T* find(std::string_view name) const {
        return dynamic_cast<T*>(findBelow(name));
    }
    /// Calls for everything below, parents first.
    template<class F>
    void forEachBelow(F call) const {
        for (auto& child : std::vector(_children)) {
            call(*child);
            if (auto* sprite = dynamic_cast<Sprite*>(child.get())) sprite->forEachBelow(call);
        }
    }

    /// Whether the pointer tells the children apart. If not, all of them are this sprite.
    bool mouseChildren() const { return _mouseChildren; }
    void setMouseChildren(bool children) { _mouseChildren = children; }
    /// Whether the pointer becomes a hand over it.
    bool buttonMode() const { return _buttonMode; }
    void setButtonMode(bool button) { _buttonMode = button; }

    bool covers(Point local) const override;
    void cleanUp() override;

protected:
    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;
    void paint(cairo_t* cairo) const override;
    void addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const override;
    DisplayObject* hitTest(Point local) override;
    std::optional<Rectangle> plainRectangle() const override;
    bool wantsHand() const override { return _buttonMode; }
    /// A child belongs to the timeline's current frame, or does not.
    static void switchFrame(DisplayObject& child, bool in) { child.setInFrame(in); }
    /// A child has come, or come back.
    virtual void childAdded(DisplayObject&) {}

private:
    DisplayObject* findChild(std::string_view name) const;
    DisplayObject* findBelow(std::string_view name) const;

    std::vector<Ref<DisplayObject>> _children;
    bool _mouseChildren = true;
    bool _buttonMode = false;
};

} // namespace zumo::vec
