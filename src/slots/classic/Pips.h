#pragma once

#include "slots/room/SlotRoom.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// The numbers of the lines, each at the side of the reels where its line begins. Not to be seen while wins count on
/// all ways.
class Pips final : public VistrelSprite {};

class PipsMediator final : public SlotsMediator<Pips> {
    void onRegister() override;
    void show();

    Inject<SlotRoom> room;
};

} // namespace zumo
