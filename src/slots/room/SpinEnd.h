#pragma once

#include "runtime/core/Callback.h"
#include "slots/room/WayOut.h"

namespace zumo {

/// Takes the room from the player when a spin begins, and gives it back when everything that came of it is over, bonus
/// games and all. Whatever has to wait for that asks here:
///
///     _spinEnd->whenOver({this, &Contest::showResult});
class SpinEnd final : public SlotsActor {
public:
    void postConstruct() override;

    void lock();
    /// While spins follow by themselves, the player gets the room only after a win. It is the turn of those who wait in
    /// any case.
    void unlock(bool isAutoSpin = false, bool hasWon = true);

    bool isSpinning() const { return _isSpinning; }
    /// At once when nothing spins. Who has left the room by then is not called.
    void whenOver(Callback<> call);

private:
    void onRoomLeft();

    bool _isSpinning = false;
    std::vector<Callback<>> _waiting;
    Inject<WayOut> _wayOut;
};

} // namespace zumo
