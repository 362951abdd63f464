#pragma once

#include "slots/core/ScreenEvents.h"
#include "slots/core/SlotsActor.h"
#include "slots/player/FreePlaysEvent.h"

namespace zumo {

/// The free plays that the player takes with him into a machine, and plays there before he pays for a spin again. Back
/// in the lobby he has none with him.
class TakenFreePlays final : public SlotsActor {
public:
    void postConstruct() override { listen(GameUIEvent::SHOW_LOBBY, &TakenFreePlays::drop); }

    std::int64_t count() const { return _count; }
    bool areForAnyMachine() const { return _areForAnyMachine; }

    void take(std::int64_t count, bool forAnyMachine) {
        _count = count;
        _areForAnyMachine = forAnyMachine;
    }
    /// The machine has played some.
    void setLeft(std::int64_t count) {
        _count = std::max<std::int64_t>(count, 0);
        dispatch<FreePlaysEvent>(FreePlaysEvent::COUNT_CHANGED);
    }
    void drop() { _count = 0; }

private:
    std::int64_t _count = 0;
    bool _areForAnyMachine = true;
};

} // namespace zumo
