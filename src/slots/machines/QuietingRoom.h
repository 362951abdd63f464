#pragma once

#include "slots/room/RoomView.h"

namespace zumo {

/// Keeps the music of its room out of the way of the reels: it sinks when a spin starts, and rises again when none has
/// started for a while.
///
/// A machine derives from it for a room view of its own.
class QuietingRoomMediator : public RoomMediator {
public:
    void onRegister() override;

protected:
    struct Levels {
        double full, quiet;
        double idleSeconds;
    };
    explicit QuietingRoomMediator(Levels levels) : _levels(levels) {}

private:
    void onSpin();
    void fade(double volume, double seconds);

    const Levels _levels;
    Ref<Timer> _idle;
    Inject<Clock> _clock{"room"};
};

} // namespace zumo
