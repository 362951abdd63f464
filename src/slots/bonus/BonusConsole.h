#pragma once

#include "slots/room/ConsoleParts.h"
#include "slots/room/FreeSpins.h"

namespace zumo {

/// Takes the place of the room's console while free spins last: spins that are left, what they have won in all, and
/// between them the last spin's win or what wins are multiplied by.
class BonusFreeSpinConsole final : public Console {
public:
    enum Text { aside, totalBonusWin, pendingFreeSpinCount, meaningOfAside };

    explicit BonusFreeSpinConsole(FreeSpinsVO spins);
    const FreeSpinsVO spins;
};

class BonusFreeSpinNumbers final : public ConsolePart {
    void start() override;
    void onSpin();
    void updateBonusData(BonusFreeSpinWinEvent& event);
    void showLeft(int left);
    const FreeSpinsVO& spins() const { return dynamic_cast<BonusFreeSpinConsole&>(view()).spins; }

    Inject<WinCounter> _counter;
    Inject<Clock> _clock{"room"};
    std::int64_t _before = 0; ///< won by the spins before this one
    int _played = 0;
    int _left = 0;
    Color _leftColor = 0;
};

} // namespace zumo
