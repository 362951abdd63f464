#pragma once

#include "runtime/core/Callback.h"
#include "slots/room/WayOut.h"

namespace zumo {

/// Whether the player may turn to the others who play here: between spins.
class SeeOthersEvent final : public GameEvent {
public:
    static constexpr EventType ENABLE{"GameUIEvent.enableProfileClick"};

    SeeOthersEvent(EventType type, bool on) : GameEvent(type), on(on) {}
    const bool on;
};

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

    /// Opens or closes the way out while spins follow one another without giving him the room. Who opens it lets the
    /// spin that is under way end first (LeavingEvent).
    void letLeave(bool mayLeave);

    /// Keeps the room from him between spins, too. He gets it back when nobody holds it any more.
    void hold(std::string_view holder);
    void release(std::string_view holder);

    bool isSpinning() const { return _isSpinning; }
    bool isRoomTaken() const { return _isSpinning || _held.isHeld(); }
    /// At once when nothing spins. Who has left the room by then is not called.
    void whenOver(Callback<> call);

private:
    void onRoomLeft();
    void takeRoom();
    void giveRoom();

    bool _isSpinning = false;
    NamedLock _held;
    std::vector<Callback<>> _waiting;
    Inject<WayOut> _wayOut;
};

} // namespace zumo
