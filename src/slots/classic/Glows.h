#pragma once

#include "slots/core/RoomEvents.h"
#include "slots/room/BonusEvents.h"
#include "slots/room/SlotRoom.h"
#include "slots/room/SpinEvents.h"
#include "slots/spin/SpinActions.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// Light around single symbols: those that count in a round of all players, and scattered ones that have won a bonus
/// game. It stays over the spins, until the round or the game is over.
class Glows final : public VistrelSprite {};

class GlowsMediator final : public SlotsMediator<Glows> {
    void onRegister() override;
    void onAnswer(SpinAnsweredEvent& event);
    void onWin(WinEvent& event);
    void showGlow(int reel, int row);
    void disposeGlow() { view().removeChildren(); }

    Inject<SlotRoom> room;
    Inject<Clock> clock{"room"};
};

} // namespace zumo
