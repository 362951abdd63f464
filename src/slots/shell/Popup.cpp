#include "slots/shell/Popup.h"

#include "runtime/display/Image.h"
#include "runtime/vector/Shape.h"

namespace zumo {

void SlotsPopup::show() {
    if (!_containerReady || !_assetsReady) return;
    setAlpha(1);
    onAppear();
}

void SlotsPopup::onAppear() { dispatchNativeEvent(APPEAR); }

void SlotsPopup::close() { dispatchNativeEvent<PopupClosedEvent>(PopupEvent::POPUP_CLOSE, *this); }

void SlotsPopup::addView(const Ref<vec::DisplayObject>& art) {
    flashContent()->addChild(art);
    setAssetsReady();
}

void SlotsPopup::setAssetsReady() {
    _assetsReady = true;
    show();
}

void SlotsPopup::init(double width, double height) {
    _displayWidth = width;
    _displayHeight = height;
    const Rectangle around{-0.3 * width, -0.3 * height, 1.6 * width, 1.6 * height};
    _shade = make<Quad>(around.width, around.height, 0);
    _shade->setPosition(around.x, around.y);
    _shade->setAlpha(0.25);
    VistrelSprite::addChildAt(_shade, 0);

    auto catcher = make<vec::Sprite>();
    catcher->add<vec::Shape>(around, 0, 0);
    _nativeShade = catcher;
    flashContent()->addChildAt(_nativeShade, 0);
    setShadowVisible(_shadowVisible);
}

void SlotsPopup::setShadowVisible(bool visible) {
    _shadowVisible = visible;
    if (_shade) _shade->setVisible(visible);
    if (_nativeShade) _nativeShade->setVisible(visible);
}

void SlotsPopup::cleanUp() {
    _shade = nullptr;
    _nativeShade = nullptr;
    VistrelFlashSprite::cleanUp();
}

} // namespace zumo
