#pragma once

#include "slots/room/FreeSpins.h"
#include "slots/room/SecondMachine.h"
#include "slots/room/SpinEvents.h"

namespace zumo {

/// Free spins on a second machine, which takes the place of the room's own while they last: with strips, a background
/// and a console of its own.
class BonusMachine final : public FreeSpins {
public:
    void play(FreeSpinsVO spins, Callback<FlowEnd> ended) override;
    void tidyUp() override;

private:
    void createBonusMachine();
    void onBonusMachineCreationComplete(FlowEnd end);
    void spinBonusMachine();
    void onSpinEnded(FlowEnd end);
    void updateFreeSpinCount(BonusFreeSpinWinEvent& event) { _spins.pending = event.freeSpinCount; }
    void onAnswer(GameEvent& event) { _told = truthy(event.data()["free_spin_end"]); }

    FreeSpinsVO _spins;
    Callback<FlowEnd> _ended;
    Inject<SecondMachine> _machine;
    bool _isThere = false;
    bool _inPlace = false;
    bool _told = false; ///< that the last spin was the last
    Inject<SlotRoom> room;
    Inject<Clock> clock{"room"};
};

} // namespace zumo
