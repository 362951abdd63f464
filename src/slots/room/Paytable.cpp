/*
 * Shows the pay table as one wide strip of pages that slides behind a mask. onArt measures the
 * strip, writes in the machine's pays and connects buttons and drags. Both ways of leafing end in
 * turnTo, which checks the page and moves the strip, and showPage then brings arrows and page
 * number in line with _page.
 */
#include "slots/room/Paytable.h"

#include "runtime/motion/Tween.h"
#include "runtime/vector/Shape.h"
#include "runtime/vector/TextField.h"
#include "slots/core/Formats.h"
#include "slots/core/RoomEvents.h"
#include "slots/room/Layout.h"

namespace zumo {

namespace {
constexpr double shortestDrag = 15;
constexpr std::string_view payField = "txt_sym"; ///< "txt_sym_12_3": what three of symbol 12 pay
} // namespace

void PayTableMediators::onArt() {
    _strip = art().find<vec::Sprite>("scroll_mc");
    if (!_strip) throw std::logic_error("a pay table without pages");
    // As it is measured where the strip moves.
    _pageWidth = SlotViewConfig::value(SlotViewConfigGlobalKeys::PAYTABLE_SWIPE_DATA) / _strip->parent()->scaleX();
    // The small allowance keeps a slight overhang from making an empty page: a strip of 2005 with
    // pages of 1000 gives 1.995, so 2 pages. There is always at least one.
    _pages = std::max(1, static_cast<int>(std::ceil(_strip->width() / _pageWidth - 0.01)));
    // The other pages lie beside the screen, where a wide window still shows something.
    art().setMask(make<vec::Shape>(SlotViewConfig::rectangle(SlotViewConfigGlobalKeys::PAYTABLE_MASK_RECT)));
    fill();
    bind("leftBtn", &PayTableMediators::previous);
    bind("rightBtn", &PayTableMediators::next);
    bind("backBtn", &PayTableMediators::back);
    listeners().listen(*_strip, vec::MouseEvent::PRESS, &PayTableMediators::onPress);
    listeners().listen(*_strip, vec::MouseEvent::RELEASE, &PayTableMediators::onRelease);
    showPage();
}

void PayTableMediators::fill() {
    auto& pays = room->document()["paytable"];
    _strip->forEachBelow([&](vec::DisplayObject& part) {
        auto* field = dynamic_cast<vec::TextField*>(&part);
        std::string_view name = part.name();
        if (!field || !name.starts_with(payField)) return;
        // In "txt_sym_12_3" the symbol starts at 8 and the count at 11, which cuts out "12" and
        // "3".
        auto symbolAt = payField.size() + 1, countAt = name.rfind('_') + 1;
        // Names without both parts are passed over: in "txt_sym_12" the last underscore is the one
        // before the symbol.
        if (countAt <= symbolAt || countAt >= name.size()) return;
        Value symbol(name.substr(symbolAt, countAt - 1 - symbolAt)), count(name.substr(countAt));
        // The name yields strings, so the comparison is a loose one. A field that no entry matches
        // keeps the text of the art.
        for (auto& pay : entriesOf(pays))
            if (looselyEqual(pay["symbol_id"], symbol) && looselyEqual(pay["symbol_count"], count))
                field->setText(formatUint(whole(pay["multiplier"])));
    });
}

void PayTableMediators::turnTo(int page) {
    // A turn that still runs blocks the next, so quick taps don't pile up; a page beyond either
    // end is ignored.
    if (page < 0 || page >= _pages || (_turn && _turn->running())) return;
    _page = page;
    // The strip moves left as pages go up: page 2 of width 1000 puts it at -2000. The arrows
    // change at once, while it is still moving.
    _turn = animate(*clock, this, Ref<vec::Sprite>(_strip), 0.5).x(-page * _pageWidth);
    showPage();
}

void PayTableMediators::showPage() {
    if (auto* left = art().find("leftBtn")) left->setVisible(_page > 0);
    if (auto* right = art().find("rightBtn")) right->setVisible(_page + 1 < _pages);
    write("page_tf", fmt::format("{}/{}", _page + 1, _pages));
}

void PayTableMediators::onRelease(vec::MouseEvent& event) {
    double moved = event.at.x - _pressedAt;
    // Up to 15 either way counts as a tap. A drag to the left brings the next page.
    if (std::abs(moved) > shortestDrag) turnTo(moved < 0 ? _page + 1 : _page - 1);
}

void PayTableMediators::back() {
    dispatch<RoomEvent>(RoomEvent::PAYSHELP_CLICK_SOUND);
    view().close();
}

} // namespace zumo
