#include "slots/popups/PopupPlaques.h"

#include "runtime/display/Texture.h"
#include "runtime/vector/Shape.h"
#include "runtime/vector/Stage.h"
#include "runtime/vector/TextField.h"

namespace zumo {

namespace {
/// Buttons wear their text in a field of this name.
constexpr std::string_view labelName = "label_tf";

void setText(vec::DisplayObject& part, const std::string& text) {
    if (auto* field = dynamic_cast<vec::TextField*>(&part)) return field->setText(text);
    if (auto* button = dynamic_cast<vec::Sprite*>(&part))
        button->forEachBelow([&](vec::DisplayObject& child) {
            if (child.name() == labelName) setText(child, text);
        });
}
} // namespace

PopupPlaquesView::PopupPlaquesView(const Ref<PlaqueParamVO>& plaque) : SlotsPopup(plaque) {
    id = plaque->type;
    isBlockable = plaque->isBlockable;
    isInterruptable = plaque->isInterruptable;
}

void PopupPlaquesView::answer(const std::string& button) {
    if (std::exchange(_answered, true)) return;
    auto closed = plaque().closed;
    close();
    closed(button);
}

void PopupPlaquesView::cleanUp() {
    // The art is needed again: it leaves whole.
    if (art) {
        art->removeFromParent();
        art->forEachBelow([this](vec::DisplayObject& part) { part.removeListeners(this); });
        if (auto* icon = art->find<vec::Sprite>("iconPlaceHolder")) icon->removeChildren();
    }
    SlotsPopup::cleanUp();
}

void PopupPlaquesMediator::onRegister() {
    SlotsPopupMediator::onRegister();
    auto& plaque = view().plaque();
    auto& art = view().art;
    art = plaques->getPlaqueByName(plaque.type);
    if (!art) art = builtinArt->create(BuiltinArt::GENERIC_POPUP);
    fill();
    bindButtons();
    if (plaque.seconds > 0) {
        _left = plaque.seconds * 1000;
        registerToTimer();
    }
    if (!plaque.iconAssetId.empty())
        dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, plaque.iconAssetId,
                                 AssetLoaded(this, &PopupPlaquesMediator::showIcon));
    view().addView(art);
}

void PopupPlaquesMediator::fill() {
    auto& plaque = view().plaque();
    auto& art = *view().art;
    for (auto& child : art.children()) child->setVisible(true);
    for (auto& [name, value] : plaque.data().members())
        if (auto* part = art.find(name)) setText(*part, text(value));
    for (auto& name : plaque.hidden)
        if (auto* part = art.find(name)) part->setVisible(false);
    if (auto* close = art.find("close_btn")) close->setVisible(plaque.showClose);
    // Nobody can be told yet: no box to tick, and of the two buttons the one that only goes on.
    if (auto* share = art.find("share_check")) share->setVisible(false);
    if (auto* action = art.find<vec::Clip>("action_mc")) action->gotoAndStop(1);
}

void PopupPlaquesMediator::bindButtons() {
    auto* popup = &view();
    view().art->forEachBelow([&](vec::DisplayObject& part) {
        if (part.name().ends_with("_btn") || part.name().starts_with("btn_"))
            part.addListener(vec::MouseEvent::CLICK, popup,
                             [popup, name = part.name()](Event&) { popup->answer(name); });
    });
}

void PopupPlaquesMediator::showIcon(const AssetContent& content) {
    auto* place = view().art->find<vec::Sprite>("iconPlaceHolder");
    auto picture = content.as<Texture>();
    if (!place || !picture) return;
    place->removeChildren();
    auto icon = place->add<vec::Image>(picture);
    icon->setPosition(-icon->width() / 2, -icon->height() / 2);
}

void PopupPlaquesMediator::timerListener(GameLoopEvent& event) {
    _left -= event.passedTime;
    if (_left > 0) return;
    unregisterFromTimer();
    view().answer("");
}

} // namespace zumo
