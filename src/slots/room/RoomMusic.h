#pragma once

#include "slots/core/SlotsActor.h"

namespace zumo {

/// The loop that plays in a room. It falls silent for win sounds and comes back a little softer.
class RoomMusic final : public SlotsActor {
public:
    static constexpr std::string_view CHANNEL = "room_bg_sound";

    /// Only in rooms that play music, and have some.
    void play(bool on);
    /// Silent until resume(), or until the player spins.
    void pause();
    void resume() { comeBack(0.8); }
    void onSpinClick() { comeBack(0.72); }

    double maxVolume = 1; ///< machines that lower their music while spinning set their own

private:
    void comeBack(double volume);
    bool _paused = false;
};

} // namespace zumo
