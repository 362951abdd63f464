#include "slots/room/SpinEnd.h"

#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"

namespace zumo {

void SpinEnd::postConstruct() { listen(SlotRoomEvent::STOP_LOGIC_MODULE, &SpinEnd::onRoomLeft); }

void SpinEnd::lock() {
    _isSpinning = true;
    dispatch<RoomSwitchEvent>(RoomEvent::ENABLE_INTERACTION, false);
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::SET_STATE, 0);
    _wayOut->close("spin");
    auto off = Value::record({{"value", false}});
    dispatch<GameUIEvent>(GameUIEvent::ENABLE_ADD_FRIEND, off);
    dispatch<GameUIEvent>(GameUIEvent::ENABLE_PROFILE_CLICK, off);
}

void SpinEnd::unlock(bool isAutoSpin, bool hasWon) {
    if (!isAutoSpin || hasWon) {
        dispatch<RoomSwitchEvent>(RoomEvent::ENABLE_INTERACTION, true);
        dispatch<HUDUpdateEvent>(HUDUpdateEvent::SET_STATE, 1);
        _wayOut->open("spin");
    }
    if (!isAutoSpin) {
        auto on = Value::record({{"value", true}});
        dispatch<GameUIEvent>(GameUIEvent::ENABLE_ADD_FRIEND, on);
        dispatch<GameUIEvent>(GameUIEvent::ENABLE_PROFILE_CLICK, on);
    }
    _isSpinning = false;
    for (auto& call : std::exchange(_waiting, {})) whenOver(call);
}

void SpinEnd::whenOver(Callback<> call) {
    if (_isSpinning)
        _waiting.push_back(std::move(call));
    else
        log::guarded("SpinEnd", [&] { call(); });
}

void SpinEnd::onRoomLeft() {
    _isSpinning = false;
    _waiting.clear();
}

} // namespace zumo
