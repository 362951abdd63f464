/*
 * Keeps a stack of screens inside one popup, the last of them on top. Screens are built from the
 * table of kinds, pushed, and taken off one by one; closing the last closes the popup. A cover
 * lies over them while an answer is awaited. The mediator brings the drawing first, and the first
 * screen is made from the popup's own parameter once it is there.
 */
#include "slots/buddy/BuddyPopup.h"

#include "slots/buddy/BSMediatorsMap.h"

namespace zumo {

BSContainerView::BSContainerView(BuddyPopup& popup, const BSContainer& kind, Ref<BuddyPopupParamVO> data,
                                 Ref<vec::Clip> art)
    : popup(popup), kind(kind), data(std::move(data)), container(std::move(art)) {
    flashContent()->addChild(container);
}

void BuddyPopup::initModels(Ref<vec::Art> art, const Ref<vec::Clip>& inactive) {
    _art = std::move(art);
    _inactive = inactive;
    _inactive->setLooping(false);
    enableContainer(true);
    // Without its first screen the popup would be empty, so this is an error and not a quiet
    // refusal as for later ones.
    if (!initViewContainer(Ref(&param()))) throw std::logic_error("there is no screen " + param().type);
}

// Gives false, with the stack unchanged, for an unknown type, a missing drawing or a popup already
// closed.
bool BuddyPopup::initViewContainer(const Ref<BuddyPopupParamVO>& data) {
    auto* kind = bsContainerOf(data->type);
    auto art = kind && kind->create && _art ? _art->create(kind->art) : nullptr;
    if (!art || closed()) return false;
    auto view = kind->create(*this, *kind, data, art);
    // On the stack before it is added, so that what its mediator pushes lands above it.
    _containers.push_back(view);
    arrange();
    addChild(view); // its mediator begins, and may push more
    // Added again to lie above the new screen.
    if (_inactive->parent()) flashContent()->addChild(_inactive);
    return true;
}

void BuddyPopup::closeContainer() {
    // closePopup() sends LEAVE itself, so the last screen hears it once.
    if (_containers.size() <= 1) return closePopup();
    _containers.back()->dispatchNativeEvent(BSContainerView::LEAVE);
    removeContainerAtTop();
}

void BuddyPopup::removeContainerAtTop() {
    if (_containers.empty()) return;
    Turn turn;
    // This reference keeps the screen alive past pop_back, until it has cleaned up.
    auto view = _containers.back();
    _containers.pop_back();
    view->cleanUp();
    enableContainer(true); // nobody is left to wait for what it asked
    arrange();
}

void BuddyPopup::closePopup() {
    // Goes over a copy, as a listener may change the stack meanwhile.
    for (auto& view : std::vector(_containers)) view->dispatchNativeEvent(BSContainerView::LEAVE);
    close();
}

void BuddyPopup::interrupt() {
    auto back = make<GameEvent>(BSContainerView::BACK);
    // The top screen may use the step back for itself by preventing the default, as the profile
    // does during typing.
    if (!_containers.empty()) _containers.back()->nativeDispatcher().dispatch(*back);
    if (!back->defaultPrevented()) closeContainer();
}

void BuddyPopup::enableContainer(bool enabled) {
    if (!_inactive) return;
    _inactive->setVisible(!enabled);
    enabled ? _inactive->gotoAndStop(1) : _inactive->gotoAndPlay(1);
}

/// Only dialogs let see what lies below.
void BuddyPopup::arrange() {
    // Goes from the top down: with a profile, an inbox and a dialog above them, the dialog and the
    // inbox are seen and the profile is not.
    bool seen = true;
    for (std::size_t i = _containers.size(); i-- > 0;) {
        _containers[i]->setVisible(seen);
        seen = seen && _containers[i]->kind.isDialog;
    }
}

void BuddyPopup::cleanUp() {
    _containers.clear();
    _inactive = nullptr;
    PopupOf::cleanUp();
}

void BuddyPopupMediator::open() {
    // Once loaded, the drawing is kept in the shared BuddyArt, and later popups open without
    // loading.
    if (drawn->screens) return useArt(drawn->screens->create("disableBtn"));
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, config->getParam("popup_buddy_swf"),
                             AssetLoaded(this, &BuddyPopupMediator::onLoaded),
                             Callback<>(this, [this] { useArt(nullptr); }));
}

void BuddyPopupMediator::onLoaded(const AssetContent& content) {
    drawn->screens = cast<vec::Art>(content.art);
    useArt(drawn->screens ? drawn->screens->create("disableBtn") : nullptr);
}

} // namespace zumo
