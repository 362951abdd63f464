#pragma once

#include "runtime/vector/Sprite.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// A sprite that lives in both display trees: its place, size and visibility hold for its classic half too.
/// What the player works in a dialog is in the classic half; the GPU half brings the mediator.
class VistrelFlashSprite : public VistrelSprite {
public:
    const Ref<vec::Sprite>& flashContent() const { return _flashContent; }

    void setX(double x) override;
    void setY(double y) override;
    void setScaleX(double scale) override;
    void setScaleY(double scale) override;
    void setAlpha(double alpha) override;
    void setVisible(bool visible) override;

    /// The classic half of a child moves into the classic half of this one.
    void addChild(const Ref<DisplayObject>& child) override;
    void cleanUp() override;

private:
    Ref<vec::Sprite> _flashContent = make<vec::Sprite>();
};

} // namespace zumo
