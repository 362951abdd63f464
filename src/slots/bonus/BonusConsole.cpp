/*
 * Shows the figures of running free spins. The console is laid out from the FreeSpinsVO it is
 * given, and its numbers part fills the texts from the same record in start(), then follows the
 * win events and, if asked, the start of each spin. The part keeps its own tallies between events,
 * because an event tells the running win and not what one spin has added.
 */
#include "slots/bonus/BonusConsole.h"

#include "runtime/motion/Tween.h"
#include "slots/bonus/Layout.h"
#include "slots/core/Formats.h"
#include "slots/settings/ConfigManager.h"

namespace zumo {

namespace {
const char* meaningOf(const FreeSpinsVO& spins) {
    return spins.multiplier ? "ALL WINS" : spins.total ? "TOTAL FREE SPINS" : "LAST SPIN";
}
} // namespace

// The base is built before the member, so the parameter is still whole when the layout reads it;
// only then is it moved.
BonusFreeSpinConsole::BonusFreeSpinConsole(FreeSpinsVO spins)
    : Console({.backgrounds = spins.multiplier ? std::vector{"bonus_spin_bg", "bonus_multiplier_bg"}
                                               : std::vector{"bonus_spin_bg"},
               .backgroundPlaces = SlotViewConfigRoomKeys::BONUS_SPIN_MEDIATOR_BG,
               .buttons = {},
               .texts =
                   {{aside}, {totalBonusWin}, {pendingFreeSpinCount}, {meaningOfAside, 0xFFD84A, {}, meaningOf(spins)}},
               .textPlaces = SlotViewConfigRoomKeys::BONUS_SPIN_MEDIATOR,
               .parts = {&classOf<BonusFreeSpinNumbers>()}}),
      spins(std::move(spins)) {}

void BonusFreeSpinNumbers::start() {
    view().setText(BonusFreeSpinConsole::pendingFreeSpinCount, fmt::to_string(spins().pending));
    if (spins().multiplier) view().setText(BonusFreeSpinConsole::aside, fmt::format("x{}", spins().multiplier));
    if (spins().total) view().setText(BonusFreeSpinConsole::aside, fmt::to_string(spins().total));
    // Spins already played when the console opens: of 10 in total with 6 pending, 4.
    _played = spins().total - spins().pending;
    _before = spins().earnings;
    _counter->init(view(), view().text(BonusFreeSpinConsole::totalBonusWin), spins().wonBefore + _before);
    listen(BonusFreeSpinWinEvent::UPDATE, &BonusFreeSpinNumbers::updateBonusData);
    _left = spins().pending;
    _leftColor = view().text(BonusFreeSpinConsole::pendingFreeSpinCount).color();
    if (spins().countsAhead) listen(SlotMachineEvent::START_SPIN, &BonusFreeSpinNumbers::onSpin);
}

// Counts the spin off as it starts; the win event that follows sets the count it brings, gains
// included.
void BonusFreeSpinNumbers::onSpin() { showLeft(_left - 1); }

void BonusFreeSpinNumbers::showLeft(int left) {
    _left = left;
    auto& text = view().text(BonusFreeSpinConsole::pendingFreeSpinCount);
    const auto show = [text = &text](double number) { text->setText(fmt::to_string(std::llround(number))); };
    if (!spins().gainsCountUp) return show(left);
    // The next spin may begin while it still counts: it goes on from there.
    stopMotionsOf(&text);
    // Read from the text itself, since a stopped count may stand between two values. If 4 was
    // rising to 14 and stopped at 9, the next spin asks for 13 and the count runs from 9 to 13.
    const auto shown = whole(Value(text.text()));
    if (left > shown) {
        animate(*_clock, this, &text, 2, ease::linear).number(static_cast<double>(shown), left, show);
        return pulseNumber(text, _leftColor, *this, *_clock);
    }
    // A pulse that was stopped halfway may have left its size and colour behind.
    text.setScale(1);
    text.setColor(_leftColor);
    show(left);
}

void BonusFreeSpinNumbers::updateBonusData(BonusFreeSpinWinEvent& event) {
    // Where symbols fall several times in one spin, only the last fall counts it off.
    if (event.canUpdateFreeSpinCount) showLeft(event.freeSpinCount);
    // Played and remaining spins add up to the total: after the first of 10, 1 + 9 = 10; had it
    // won 5 more, 1 + 14 = 15.
    if (spins().total) {
        // A free spin may win some more.
        if (event.canUpdateFreeSpinCount)
            view().setText(BonusFreeSpinConsole::aside, fmt::to_string(++_played + event.freeSpinCount));
    } else if (!spins().multiplier) {
        view().setText(BonusFreeSpinConsole::aside, formatUint(event.bonusWin - _before));
    }
    // Moves on only with a spin's last fall, and after the text above has used it. From 500, falls
    // that bring the win to 600 and 650 show 100 and 150; the next spin is measured from 650.
    if (event.canUpdateFreeSpinCount) _before = event.bonusWin;
    _counter->show(spins().wonBefore + event.bonusWin);
}

} // namespace zumo
