#pragma once

#include "slots/player/TakenFreePlays.h"
#include "slots/player/User.h"
#include "slots/room/BonusEvents.h"
#include "slots/room/LeaveRoom.h"
#include "slots/room/SpinEnd.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/ViewPort.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

/// Plays the free plays that the player has brought into the room, or has left there, one after the other by itself. It
/// is the last step of the room's opening. What cannot be played stays in his inventory, and so does what is left when
/// he leaves, which he may between any two of them.
class ActionStartFreePlays : public Action {
protected:
    /// All have been played.
    virtual void sumUp();

    Inject<User> player;

private:
    void execute() override;
    bool shouldAbortForThisReason(ActionAbortionReason why) const override {
        return why == ActionAbortionReason::BACK_TO_LOBBY;
    }
    void abortExecution() override;

    void tell(const std::string& message, bool areActive = true);
    /// What he has not taken along, in words; "" when nothing is left.
    std::string others() const;
    void announceSpin();
    void spin();
    void onAnswer(SpinAnsweredEvent& event);
    void onBonusGame() { spinEnd->letLeave(false); }
    void onBonusGameEnd(BonusGameCloseEvent& event);
    void onLeaving(LeavingEvent& event);
    void onSpinEnded(FlowEnd end);
    void goOn();
    void onReelsStand();
    std::int64_t leftAfter(const SpinVO& spin) const;
    /// What the server says of them: {freespin_remaining, bet_per_line, inventory_freespin_count,
    /// freeplay_consolation}. What it does not tell stays as it is, and so many are left.
    void update(const Value& inventory, std::int64_t left);
    void showSummary();
    void showLoss(const Callback<const std::string&>& closed);
    void finish();
    /// From now on the player pays for himself.
    void settle();

    Ref<RoomSpinVO> _settings = make<RoomSpinVO>();
    Ref<SpinVO> _played;      ///< the latest
    std::int64_t _before = 0; ///< so many there were before it
    std::int64_t _totalWin = 0;
    bool _isTotalKnown = true; ///< and not only what they have won since he came back
    std::int64_t _consolation = 0;
    CallPlace _consoled; ///< calls from here on tell a balance that holds it
    Ref<VistrelSprite> _message;
    bool _isSpinning = false;
    Callback<bool> _leave; ///< he wants to, as soon as the reels stand

    Inject<SlotRoom> room;
    Inject<TakenFreePlays> freePlays;
    Inject<ConfigManager> config;
    Inject<ViewPort> viewPort;
    Inject<SpinEnd> spinEnd;
    Inject<Clock> clock{"room"};
};

/// Classic rooms ask what the player has left before they tell him what he has won.
class ClassicFreePlays final : public ActionStartFreePlays {
    void sumUp() override;
};

} // namespace zumo
