#include "slots/room/Paytable.h"

#include "runtime/motion/Tween.h"
#include "runtime/vector/Shape.h"
#include "runtime/vector/TextField.h"
#include "slots/core/Formats.h"
#include "slots/room/RoomEvents.h"

namespace zumo {

namespace {
constexpr double shortestDrag = 15;
constexpr std::string_view payField = "txt_sym"; ///< "txt_sym_12_3": what three of symbol 12 pay
} // namespace

void PayTableMediators::onRegister() {
    SlotsPopupMediator::onRegister();
    _art = gameUI->paytableClip();
    _strip = _art ? _art->childNamed<vec::Sprite>("scroll_mc") : nullptr;
    if (!_strip) return view().close();

    _pageWidth = SlotViewConfig::value(SlotViewConfigGlobalKeys::PAYTABLE_SWIPE_DATA);
    _pages = std::max(1, static_cast<int>(std::ceil(_strip->width() / _pageWidth - 0.01)));
    // The other pages lie beside the screen, where a wide window still shows something.
    _art->setMask(make<vec::Shape>(SlotViewConfig::rectangle(SlotViewConfigGlobalKeys::PAYTABLE_MASK_RECT)));
    fill();
    bind("leftBtn", &PayTableMediators::previous);
    bind("rightBtn", &PayTableMediators::next);
    bind("backBtn", &PayTableMediators::back);
    listeners().listen(*_strip, vec::MouseEvent::PRESS, &PayTableMediators::onPress);
    listeners().listen(*_strip, vec::MouseEvent::RELEASE, &PayTableMediators::onRelease);
    _strip->setX(0);
    showPage();
    view().addView(_art);
}

void PayTableMediators::onRemove() {
    // The art stays with the room and is shown again.
    if (_art) _art->removeFromParent();
    SlotsPopupMediator::onRemove();
}

void PayTableMediators::fill() {
    auto& pays = room->document()["paytable"];
    _strip->forEachBelow([&](vec::DisplayObject& part) {
        auto* field = dynamic_cast<vec::TextField*>(&part);
        std::string_view name = part.name();
        if (!field || !name.starts_with(payField)) return;
        auto symbolAt = payField.size() + 1, countAt = name.rfind('_') + 1;
        if (countAt <= symbolAt || countAt >= name.size()) return;
        Value symbol(name.substr(symbolAt, countAt - 1 - symbolAt)), count(name.substr(countAt));
        for (auto& pay : entriesOf(pays))
            if (looselyEqual(pay["symbol_id"], symbol) && looselyEqual(pay["symbol_count"], count))
                field->setText(formatUint(whole(pay["multiplier"])));
    });
}

void PayTableMediators::bind(std::string_view name, void (PayTableMediators::*pressed)()) {
    if (auto* button = _art->find(name)) listeners().listen(*button, vec::MouseEvent::CLICK, pressed);
}

void PayTableMediators::turnTo(int page) {
    if (page < 0 || page >= _pages || (_turn && _turn->running())) return;
    _page = page;
    _turn = animate(*clock, this, Ref<vec::Sprite>(_strip), 0.5).x(-page * _pageWidth);
    showPage();
}

void PayTableMediators::showPage() {
    if (auto* left = _art->find("leftBtn")) left->setVisible(_page > 0);
    if (auto* right = _art->find("rightBtn")) right->setVisible(_page + 1 < _pages);
    if (auto* number = _art->find<vec::TextField>("page_tf")) number->setText(fmt::format("{}/{}", _page + 1, _pages));
}

void PayTableMediators::onRelease(vec::MouseEvent& event) {
    double moved = event.at.x - _pressedAt;
    if (std::abs(moved) > shortestDrag) turnTo(moved < 0 ? _page + 1 : _page - 1);
}

void PayTableMediators::back() {
    dispatch<RoomEvent>(RoomEvent::PAYSHELP_CLICK_SOUND);
    view().close();
}

} // namespace zumo
