#pragma once

#include "slots/room/SecondMachine.h"
#include "slots/spin/FreeSpinLoop.h"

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

    FreeSpinsVO _spins;
    Callback<FlowEnd> _ended;
    Inject<SecondMachine> machine;
    Inject<FreeSpinLoop> loop;
    bool _isThere = false;
    bool _inPlace = false;
    Inject<SlotRoom> room;
    Inject<Clock> clock{"room"};
};

} // namespace zumo
