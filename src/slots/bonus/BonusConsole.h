#pragma once

#include "slots/bonus/FreeSpins.h"
#include "slots/room/SpinEvents.h"
#include "slots/room/WinCounter.h"

namespace zumo {

/// Takes the place of the room's console while free spins last: spins that are left, what they have won in all, and
/// between them the last spin's win or what wins are multiplied by.
class BonusFreeSpinConsole final : public VistrelSprite {
public:
    enum Text { aside, totalBonusWin, pendingFreeSpinCount, textCount };

    explicit BonusFreeSpinConsole(FreeSpinsVO spins) : spins(std::move(spins)) {}
    void init(const Ref<Texture>& background);
    TextField& text(Text text) const { return *_texts[text]; }

    const FreeSpinsVO spins;

private:
    std::array<Ref<TextField>, textCount> _texts;
};

class BonusFreeSpinConsoleMediator final : public SlotsMediator<BonusFreeSpinConsole> {
public:
    void onRegister() override;

private:
    void updateBonusData(BonusFreeSpinWinEvent& event);
    Inject<SlotRoom> room;
    Inject<WinCounter> _counter;
    std::int64_t _before = 0; ///< won by the spins before this one
};

} // namespace zumo
