#pragma once

#include "slots/core/GameState.h"
#include "slots/player/User.h"
#include "slots/room/BonusEvents.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/ViewPort.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

/// Plays the free plays that the player has brought into the room, or has left there, one after the other by itself. It
/// is the last step of the room's opening. What cannot be played stays in his inventory.
class ActionStartFreePlays final : public Action {
    void execute() override;

    void tell(std::string_view messageId, bool areActive = true);
    void announceSpin();
    void spin();
    void onAnswer(SpinAnsweredEvent& event);
    void onBonusGameEnd(BonusGameCloseEvent& event);
    void onSpinEnded(FlowEnd end);
    /// What the server says of them: {freespin_remaining, bet_per_line, inventory_freespin_count,
    /// freeplay_winnings, freeplay_consolation}.
    void update(const Value& inventory);
    /// Classic rooms ask what the player has left before they tell him what he has won.
    void countAgain();
    void showSummary();
    void finish();

    Ref<RoomSpinVO> _settings = make<RoomSpinVO>();
    Ref<SpinVO> _played; ///< the latest
    std::int64_t _totalWin = 0;
    std::int64_t _consolation = 0;
    CallPlace _consoled; ///< calls from here on tell a balance that holds it
    Ref<VistrelSprite> _message;

    Inject<SlotRoom> room;
    Inject<GameState> gameState;
    Inject<User> player;
    Inject<ConfigManager> config;
    Inject<ViewPort> viewPort;
    Inject<Clock> clock{"room"};
};

} // namespace zumo
