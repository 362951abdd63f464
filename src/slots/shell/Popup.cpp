/*
 * Carries a popup from its place in the queue to its end. The mediator sizes it and lets it fetch
 * art; the art is filled, then added, and the popup appears once its container is ready too.
 * Failures on this way go through fail(), which closes the popup.
 */
#include "slots/shell/Popup.h"

#include "runtime/display/Image.h"
#include "runtime/vector/Shape.h"
#include "slots/core/ApplicationEvent.h"

namespace zumo {

void SlotsPopup::show() {
    if (!_containerReady || !_assetsReady || _closed) return;
    setAlpha(1);
    onAppear();
}

void SlotsPopup::onAppear() { dispatchNativeEvent(APPEAR); }

void SlotsPopup::close(const std::string& answer) {
    // The flag is set before anything is told, so a listener that calls close() again does no
    // harm.
    if (std::exchange(_closed, true)) return;
    Turn turn;
    // Copied before the event goes out, because its listeners clean the popup up.
    auto told = _param ? _param->closed : Callback<const std::string&>();
    dispatchNativeEvent<PopupClosedEvent>(PopupEvent::POPUP_CLOSE, *this);
    // Several may be closed in a row: one that is told and fails does not keep the others open.
    log::guarded(className(*this), [&] { told(answer); });
}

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
    // Reaches 30% past each side: 1280 x 800 gives a shade of 2048 x 1280 starting at -384, -240.
    const Rectangle around{-0.3 * width, -0.3 * height, 1.6 * width, 1.6 * height};
    _shade = make<Quad>(around.width, around.height, 0);
    _shade->setPosition(around.x, around.y);
    _shade->setAlpha(0.25);
    VistrelSprite::addChildAt(_shade, 0);

    auto catcher = make<vec::Sprite>();
    // With alpha 0 it is unseen but still takes the clicks. isOverAnother is read here only, so
    // set it before init().
    catcher->add<vec::Shape>(around, 0, isOverAnother ? 0.5 : 0);
    _nativeShade = catcher;
    flashContent()->addChildAt(_nativeShade, 0);
    // Applies a wish that was made before the shades existed.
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

void PopupMediator::onRegister() {
    auto size = SlotViewConfig::board();
    popup().init(size.x, size.y);
    listeners().listen(popup().nativeDispatcher(), SlotsPopup::APPEAR, &PopupMediator::popupAppearListener);
    // Before the queue cleans the popup up, and this mediator with it.
    listeners().listen(popup().nativeDispatcher(), PopupEvent::POPUP_CLOSE, &PopupMediator::popupCloseListener, 1);
    if (!log::guarded(className(*this), [this] { open(); })) fail();
}

void PopupMediator::loadArt(const std::string& assetId, std::string part) {
    auto loaded = [this, part = std::move(part)](const AssetContent& content) {
        auto file = content.as<vec::Clip>();
        // An empty part means the whole file. A part that is not found gives null, which useArt()
        // treats as a failure.
        useArt(file && !part.empty() ? Ref(file->childNamed<vec::Clip>(part)) : file);
    };
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, assetId, AssetLoaded(this, loaded),
                             Callback<>(this, &PopupMediator::fail));
}

void PopupMediator::useArt(const Ref<vec::Clip>& art) {
    // The art may arrive after the popup was closed; it is then dropped without a message.
    if (popup().closed()) return;
    _art = art;
    // onArt() comes before addView(), which may show the popup at once. _art is set earlier still,
    // since write() and bind() search it.
    if (!art || !log::guarded(className(*this), [this] { onArt(); })) return fail();
    popup().addView(art);
}

void PopupMediator::fail() {
    // In this order: a message that fails itself is not told again.
    dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::serverWarningFirst,
                         "This is not available right now. Please try again later.");
    popup().close();
}

void PopupMediator::bind(std::string_view button, const std::function<void()>& pressed) {
    if (auto* found = _art->find(button))
        listeners().listen(*found, vec::MouseEvent::CLICK, [pressed](Event&) { pressed(); });
}

} // namespace zumo
