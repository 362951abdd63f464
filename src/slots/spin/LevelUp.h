#pragma once

#include "slots/actions/Flows.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/popups/PopupManager.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

/// Gives the player the experience of the spin, and a new level when that is due.
class ActionXPLevelUpdate final : public SpinAction {
    void execute() override;
    Inject<Flows> flows;
};

struct LevelUpVO final : ActionVO {
    explicit LevelUpVO(Ref<SpinVO> spin) : spin(std::move(spin)) {}
    const Ref<SpinVO> spin;
    bool reached = false;
    int level = 0;
    std::int64_t bonus = 0;
    CallPlace call;               ///< that brought it
    std::int64_t maxTotalBet = 0; ///< as the console says it: on all lines of this machine
    bool maxBetIsNew = false;
};

/// The player has reached a level.
class LevelUpEvent final : public GameEvent {
public:
    static constexpr EventType REACHED{"LevelUpEvent.reached"};

    LevelUpEvent(EventType type, int level, std::int64_t bonus) : GameEvent(type), level(level), bonus(bonus) {}
    const int level;
    const std::int64_t bonus; ///< in coins
};

class LevelUpAction : public Action {
protected:
    LevelUpVO& levelUp() const { return data<LevelUpVO>(); }
    Inject<SlotsPlayer> player;
    Inject<SlotRoom> room;
};

class ActionUpdateXPWon final : public LevelUpAction {
    void execute() override;
};

/// Asks the server for the new level.
class ActionCheckLevelUp final : public LevelUpAction {
    void execute() override;
    void onLevelUp(const ServerAnswer& answer);
    void takeLevel(const ServerAnswer& answer);
};

/// Congratulates, pays the bonus, and announces the machines that the level opens.
class ActionShowLevelUpPopup final : public LevelUpAction {
    void execute() override;
    bool shouldAbortForThisReason(ActionAbortionReason why) const override {
        return why == ActionAbortionReason::BACK_TO_LOBBY;
    }
    void abortExecution() override;
    void onClosed();
    bool announceRooms();
    void creditBonus() { dispatch<CoinsEvent>(CoinsEvent::CREDIT, levelUp().call, levelUp().bonus); }
    Inject<PopupManager> popups;
    bool _isPaid = false, _hasAnnounced = false;
};

} // namespace zumo
