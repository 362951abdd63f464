#include "slots/bonus/BonusConsole.h"

#include "slots/bonus/Layout.h"
#include "slots/core/Formats.h"

namespace zumo {

namespace Room = SlotViewConfigRoomKeys;

void BonusFreeSpinConsole::init(const Ref<Texture>& background) {
    if (background) add<Image>(background)->setPosition(SlotViewConfig::point(Room::BONUS_SPIN_MEDIATOR_BG));
    auto row = SlotViewConfig::row(Room::BONUS_SPIN_MEDIATOR);
    for (std::size_t i = 0; i < textCount; ++i) {
        auto place = row.subspan(5 * i, 5);
        auto field = add<TextField>(place[2], place[3], "0");
        field->setFont("FuturaCondensedExtraBold");
        field->setFontSize(place[4]);
        field->setColor(0xFFFFFF);
        field->setAutoFit(true);
        field->centerPivot();
        field->setPosition(place[0], place[1]);
        _texts[i] = field;
    }
    auto place = SlotViewConfig::row(Room::BONUS_SPIN_MEDIATOR_LABEL);
    auto label = add<TextField>(place[2], place[3] * 1.4, spins.multiplier ? "ALL WINS TIMES" : "LAST SPIN");
    label->setFont("FuturaCondensedExtraBold");
    label->setFontSize(place[3]);
    label->setColor(0xFFD84A);
    label->centerPivot();
    label->setPosition(place[0], place[1]);
}

void BonusFreeSpinConsoleMediator::onRegister() {
    auto& console = view();
    auto background = room->pictures("bonus_spin_bg");
    console.init(background.empty() ? nullptr : background[0]);
    console.text(BonusFreeSpinConsole::pendingFreeSpinCount).setText(fmt::to_string(console.spins.pending));
    if (console.spins.multiplier)
        console.text(BonusFreeSpinConsole::aside).setText(fmt::format("x{}", console.spins.multiplier));
    _before = console.spins.earnings;
    _counter->init(console, console.text(BonusFreeSpinConsole::totalBonusWin), _before);
    listen(BonusFreeSpinWinEvent::UPDATE, &BonusFreeSpinConsoleMediator::updateBonusData);
}

void BonusFreeSpinConsoleMediator::updateBonusData(BonusFreeSpinWinEvent& event) {
    // Where symbols fall several times in one spin, only the last fall counts it off.
    if (event.canUpdateFreeSpinCount)
        view().text(BonusFreeSpinConsole::pendingFreeSpinCount).setText(fmt::to_string(event.freeSpinCount));
    if (!view().spins.multiplier)
        view().text(BonusFreeSpinConsole::aside).setText(formatUint(event.bonusWin - _before));
    if (event.canUpdateFreeSpinCount) _before = event.bonusWin;
    _counter->show(event.bonusWin);
}

} // namespace zumo
