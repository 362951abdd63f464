#include "slots/popups/PopupPlaques.h"

#include "runtime/display/Texture.h"
#include "runtime/vector/Shape.h"

namespace zumo {

PopupPlaquesView::PopupPlaquesView(const Ref<PlaqueParamVO>& plaque) : PopupOf(plaque) {
    id = plaque->type;
    isBlockable = plaque->isBlockable;
    isInterruptable = plaque->isInterruptable;
}

void PopupPlaquesView::interrupt() {
    if (param().closed) close("INTERRUPT");
}

void PopupPlaquesMediator::open() {
    auto& plaque = view().param();
    auto art = plaques->getPlaqueByName(plaque.type);
    useArt(art ? art : builtinArt->create(BuiltinArt::GENERIC_POPUP));
    if (plaque.seconds > 0) {
        _left = plaque.seconds * 1000;
        registerToTimer();
    }
    if (!plaque.iconAssetId.empty())
        dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, plaque.iconAssetId,
                                 AssetLoaded(this, &PopupPlaquesMediator::showIcon));
}

void PopupPlaquesMediator::onArt() {
    auto& plaque = view().param();
    for (auto& [name, value] : plaque.data().members()) write(name, text(value));
    for (auto& name : plaque.hidden)
        if (auto* part = art().find(name)) part->setVisible(false);
    if (auto* close = art().find("close_btn")) close->setVisible(plaque.showClose);
    // Nobody can be told yet: no box to tick, and of the two buttons the one that only goes on.
    if (auto* share = art().find("share_check")) share->setVisible(false);
    if (auto* action = art().find<vec::Clip>("action_mc")) action->gotoAndStop(1);
    art().forEachBelow([this](vec::DisplayObject& part) {
        auto& name = part.name();
        if (name.ends_with("_btn") || name.starts_with("btn_"))
            listeners().listen(part, vec::MouseEvent::CLICK, [this, name](Event&) { view().close(name); });
    });
}

void PopupPlaquesMediator::showIcon(const AssetContent& content) {
    auto* place = art().find<vec::Sprite>("iconPlaceHolder");
    auto picture = content.as<Texture>();
    if (!place || !picture) return;
    auto icon = place->add<vec::Image>(picture);
    icon->setPosition(-icon->width() / 2, -icon->height() / 2);
}

void PopupPlaquesMediator::timerListener(GameLoopEvent& event) {
    _left -= event.passedTime;
    if (_left <= 0) view().close();
}

} // namespace zumo
