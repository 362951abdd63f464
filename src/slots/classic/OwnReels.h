#pragma once

#include "slots/classic/OwedGames.h"
#include "slots/room/SlotRoom.h"
#include "slots/spin/BonusActions.h"
#include "slots/spin/FreeSpinLoop.h"

namespace zumo {

/// Free spins on the room's own reels. They get other strips for a while, and a strip of numbers takes the console's
/// place.
class OwnReels final : public FreeSpins {
public:
    void play(FreeSpinsVO spins, Callback<FlowEnd> ended) override;
    bool countSpinBefore() const override;
    void tidyUp() override;

private:
    void load();
    void onLoaded(FlowEnd end);
    void showStrip();
    void spin();

    FreeSpinsVO _spins;
    Callback<FlowEnd> _ended;
    const Ref<RoomSpinVO> _settings = make<RoomSpinVO>();
    Value _usualStrips; ///< missing while the machine has them
    bool _isStripThere = false, _hasBackground = false;
    Inject<FreeSpinLoop> loop;
    Inject<SlotRoom> room;
    Inject<Flows> flows;
    Inject<Clock> clock{"room"};
};

/// After a bonus game the machine is as the server has it: balance, strips, meters. When that cannot be had, the player
/// goes on with what he has.
class ActionReloadAfterBonus final : public Action {
    void execute() override;
    void onLoaded(SlotMachineEvent& event) { _owed->note(event.data()["bonus_pending_data"]); }
    Inject<OwedGames> _owed;
};

} // namespace zumo
