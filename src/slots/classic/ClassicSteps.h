#pragma once

#include "slots/classic/OwedGames.h"
#include "slots/core/GameState.h"
#include "slots/room/SlotRoom.h"
#include "slots/settings/ConfigManager.h"
#include "slots/spin/BonusActions.h"
#include "slots/spin/NewerSteps.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

/// The order of classic rooms: the player has his coins, and the reels, before his win is shown. Bonus games come after
/// the lines.
class ClassicSteps final : public NewerSteps {
public:
    explicit ClassicSteps(Ref<OwedGames> owed) : _owed(std::move(owed)) {}

private:
    ActionList opening() const override;
    ActionList result(const SpinVO& spin) const override;
    ActionList resumed() const override;
    ActionList bonus(const Ref<BonusTrigger>& bonus) const override;

    const Ref<OwedGames> _owed;
};

/// Tells the web analytics of the spin.
class ActionTrackSpin final : public SpinAction {
    void execute() override;
    Inject<ConfigManager> config;
    Inject<GameState> gameState;
};

/// Free spins that turn the room's own reels leave nothing of the lines that won before them. Of several games each is
/// counted as soon as it is over.
class ClassicPlayBonusGames final : public ActionPlayBonusGames {
    void execute() override;
    void onSpin() { result().lineWins.clear(); }
    void onGameOver(BonusGameCloseEvent& event);

    std::size_t _over = 0;
};

/// The bar congratulates no longer, but says what the game pays. After a bonus game only a win that was celebrated goes
/// through its lines.
class ActionEndCheer final : public SpinAction {
    void execute() override;
};

/// Gives the room what its line in the table says.
class ActionFurnishClassicRoom final : public Action {
    void execute() override;
    Inject<SlotRoom> room;
};

} // namespace zumo
