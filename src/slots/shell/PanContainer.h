#pragma once

#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// A window onto something larger, which a finger drags about: it never leaves the window's edge behind.
class PanContainer final : public VistrelSprite {
public:
    /// The window, in this sprite's coordinates. It hides nothing: for that, set the clip rectangle.
    explicit PanContainer(Rectangle contentArea) : _contentArea(contentArea) {}
    void postConstruct() override;

    /// What is dragged. Add to it.
    VistrelSprite& container() const { return *_content; }
    /// Moves it by a share of its own size.
    void move(double ratio, bool horizontally);

    bool horizontalLock = false; ///< drags change nothing sideways
    bool verticalLock = false;

private:
    void onTouch(TouchEvent& event);
    void moveBy(Point distance);

    const Rectangle _contentArea;
    const Ref<VistrelSprite> _content = make<VistrelSprite>();
    bool _active = false;
};

} // namespace zumo
