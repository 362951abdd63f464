#pragma once

#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// Something larger than the area that it is seen through. Who derives from it says how it moves.
class ScrollableViewBase : public VistrelSprite {
public:
    /// The area, in this sprite's coordinates. It hides nothing: for that, set the clip rectangle.
    explicit ScrollableViewBase(Rectangle scrollArea) : scrollArea(scrollArea) {}
    void postConstruct() override { addChild(content); }

    void addContent(const Ref<DisplayObject>& child) { content->addChild(child); }

    bool horizontalScrollLocked = false;
    bool verticalScrollLocked = false;

protected:
    const Rectangle scrollArea;
    const Ref<VistrelSprite> content = make<VistrelSprite>();
};

/// One that a finger drags about: it never leaves the area's edge behind.
class PanContainer final : public ScrollableViewBase {
public:
    using ScrollableViewBase::ScrollableViewBase;
    void postConstruct() override;

    /// What is dragged.
    VistrelSprite& container() const { return *content; }
    /// Moves it by a share of its own size.
    void move(double ratio, bool horizontally);

private:
    void onTouch(TouchEvent& event);
    void moveBy(Point distance);

    bool _active = false;
};

} // namespace zumo
