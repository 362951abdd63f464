/*
 * Tracks whether a spin or a named holder keeps the room from the player, and switches the room,
 * the top bar, the way out and the look at other players to match. lock() and unlock() frame a
 * spin; calls given to whenOver() in between are queued and run by unlock().
 */
#include "slots/room/SpinEnd.h"

#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"

namespace zumo {

void SpinEnd::postConstruct() { listen(SlotRoomEvent::STOP_LOGIC_MODULE, &SpinEnd::onRoomLeft); }

void SpinEnd::lock() {
    _isSpinning = true;
    takeRoom();
}

void SpinEnd::takeRoom() {
    dispatch<RoomSwitchEvent>(RoomEvent::ENABLE_INTERACTION, false);
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::SET_STATE, 0);
    _wayOut->close("spin");
    dispatch<SeeOthersEvent>(SeeOthersEvent::ENABLE, false);
}

void SpinEnd::giveRoom() {
    dispatch<RoomSwitchEvent>(RoomEvent::ENABLE_INTERACTION, true);
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::SET_STATE, 1);
    _wayOut->open("spin");
}

// Uses the same name "spin" as takeRoom(), so the next lock() closes again what was opened here.
void SpinEnd::letLeave(bool mayLeave) { mayLeave ? _wayOut->open("spin") : _wayOut->close("spin"); }

void SpinEnd::unlock(bool isAutoSpin, bool hasWon) {
    // An automatic spin with a win gives the room back, but the other players stay out of reach
    // until an unlock that is not automatic.
    if (!_held.isHeld() && (!isAutoSpin || hasWon)) giveRoom();
    if (!_held.isHeld() && !isAutoSpin) dispatch<SeeOthersEvent>(SeeOthersEvent::ENABLE, true);
    _isSpinning = false;
    // The flag is cleared first, or whenOver() would queue everything again. If one of these calls
    // starts a new spin, those after it go back into the emptied list and wait for that one.
    for (auto& call : std::exchange(_waiting, {})) whenOver(call);
}

void SpinEnd::whenOver(Callback<> call) {
    if (_isSpinning)
        _waiting.push_back(std::move(call));
    else
        log::guarded("SpinEnd", [&] { call(); });
}

void SpinEnd::hold(std::string_view holder) {
    _held.hold(holder);
    takeRoom();
}

void SpinEnd::release(std::string_view holder) {
    if (!_held.isHeld()) return;
    _held.release(holder);
    // During a spin the room stays taken; the spin's own unlock() gives it back.
    if (!_held.isHeld() && !_isSpinning) unlock();
}

void SpinEnd::onRoomLeft() {
    _held.releaseAll();
    _isSpinning = false;
    _waiting.clear();
}

} // namespace zumo
