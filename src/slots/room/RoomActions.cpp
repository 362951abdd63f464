#include "slots/room/RoomActions.h"

#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/room/SpinVO.h"

namespace zumo {

void ActionDisableInteraction::execute() {
    dispatch<RoomSwitchEvent>(RoomEvent::ENABLE_INTERACTION, false);
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::SET_STATE, 0);
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::ENABLE_BACK_TO_LOBBY, 0);
    auto off = Value::record({{"value", false}});
    dispatch<GameUIEvent>(GameUIEvent::ENABLE_ADD_FRIEND, off);
    dispatch<GameUIEvent>(GameUIEvent::ENABLE_PROFILE_CLICK, off);
    gameState->canExitGame = false;
    actionCompleted();
}

void ActionEnableInteraction::execute() {
    auto* spin = dataIf<SpinVO>();
    bool autoSpin = spin && spin->settings->console->isAutoSpinActive;
    if (!autoSpin || spin->win.totalWin > 0) {
        dispatch<RoomSwitchEvent>(RoomEvent::ENABLE_INTERACTION, true);
        dispatch<HUDUpdateEvent>(HUDUpdateEvent::SET_STATE, 1);
        dispatch<HUDUpdateEvent>(HUDUpdateEvent::ENABLE_BACK_TO_LOBBY, 1);
        gameState->canExitGame = true;
    }
    if (!autoSpin) {
        auto on = Value::record({{"value", true}});
        dispatch<GameUIEvent>(GameUIEvent::ENABLE_ADD_FRIEND, on);
        dispatch<GameUIEvent>(GameUIEvent::ENABLE_PROFILE_CLICK, on);
    }
    actionCompleted();
}

} // namespace zumo
