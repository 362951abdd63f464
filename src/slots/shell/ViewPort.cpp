/*
 * Builds the two display trees, classic and GPU, with their layers, and owns the preloader and the
 * lock on touches.
 */
#include "slots/shell/ViewPort.h"

#include "runtime/vector/Shape.h"
#include "slots/shell/Layout.h"
#include "slots/shell/Preloader.h"

namespace zumo {

ViewPort::ViewPort() = default;
// Defined here, where PreloaderView is a complete type; the header only declares it.
ViewPort::~ViewPort() = default;

void ViewPort::postConstruct() {
    auto [width, height] = SlotViewConfig::board();

    // Art may reach a little beyond the layout, into the bars at the edges of a longer or higher screen.
    auto visible = make<vec::Shape>(Rectangle{-0.3 * width, -0.3 * height, 1.6 * width, 1.6 * height});
    // All classic game art goes under this masked sprite. The mask reaches 30 percent past the
    // board on each side: from -384 to 1664 for a width of 1280.
    auto masked = _nativeStage->add<vec::Sprite>();
    _nativeStage->addChild(visible);
    masked->setMask(visible);
    nativeGameContainer = masked->add<vec::Sprite>();
    flashDisplaysContainer = nativeGameContainer->add<vec::Sprite>();
    waitingScreenFlashContainer = nativeGameContainer->add<vec::Sprite>();

    _contents = _vistrelStage->add<VistrelSprite>();
    // The order of creation is the order of stacking, so a new layer must be listed at its height.
    for (auto* layer :
         {&vistrelGameContainer, &hudContainer, &popupContainer, &animationsContainer, &loadingAnimationsContainer,
          &bonusGamesContainer, &loadingScreenContainer, &gambleGamesContainer, &debugContainer})
        *layer = _contents->add<VistrelSprite>();
}

void ViewPort::lockTouches(std::string_view holder) {
    _touches.hold(holder);
    _contents->setTouchable(false);
}

void ViewPort::unlockTouches(std::string_view holder) {
    _touches.release(holder);
    // Touches return only when the last holder has let go.
    _contents->setTouchable(!_touches.isHeld());
}

void ViewPort::showPreloader() {
    hidePreloader();
    _preloader = make<PreloaderView>();
    _contents->addChildAt(_preloader, 0);
}

void ViewPort::hidePreloader() {
    // The member is emptied before cleanUp, so a call back into here finds nothing to do.
    if (auto preloader = std::exchange(_preloader, nullptr)) preloader->cleanUp();
}

} // namespace zumo
