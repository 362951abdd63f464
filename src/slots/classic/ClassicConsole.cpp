/*
 * Takes the usual console table, swaps its win display for one that empties late, and puts a part
 * in front that silences win sounds at any press. A spin of the room's own machine starts a timer
 * of 1.5 seconds; the timer, the spin button or new coins empty the display, whichever comes
 * first.
 */
#include "slots/classic/ClassicConsole.h"

#include "slots/core/SoundEvents.h"

namespace zumo {

Console::Table ClassicConsole::ofClassicRoom() {
    auto table = ofRoom();
    std::ranges::replace(table.parts, &classOf<ConsoleWin>(), &classOf<ClassicWin>());
    table.parts.insert(table.parts.begin(), &classOf<ClassicClicks>());
    return table;
}

void ClassicWin::start() {
    listen(SlotMachineEvent::START_SPIN, &ClassicWin::onSpin);
    // Before the new win is shown, which counts up from nothing.
    listen(UpdateCoinsEvent::UPDATE_COINS, &ClassicWin::clearIfLeft);
    ConsoleWin::start();
}

void ClassicWin::onButton(Console::Button button, ConsoleButtonEvent::Press) {
    if (button == Console::spinStop) clearIfLeft();
}

void ClassicWin::onSpin(SlotMachineEvent& event) {
    if (!isOwn(event.machineId)) return;
    // A timer still running from the spin before must not empty the display early.
    keep();
    _clearing = _clock->after(1.5, this, &ClassicWin::clear);
}

void ClassicWin::keep() {
    // Null afterwards, because a timer that is set means that the display still has to be emptied.
    if (auto clearing = std::exchange(_clearing, nullptr)) clearing->cancel();
}

void ClassicWin::clearIfLeft() {
    if (_clearing) clear();
}

void ClassicWin::clear() {
    keep();
    show(0);
}

void ClassicClicks::onButton(Console::Button, ConsoleButtonEvent::Press) {
    for (auto* channel : {"win1", "win2", "win3"}) dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, channel);
    _music->resume();
}

} // namespace zumo
