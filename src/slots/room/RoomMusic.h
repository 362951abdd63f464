#pragma once

#include "slots/room/SlotRoom.h"
#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

/// The music of a room. It falls silent for the sounds of wins, and comes back a little softer.
class RoomMusic final : public SlotsActor {
public:
    void postConstruct() override;

    /// Only in rooms that have some.
    void play(bool on);
    /// Silent for the sound of a win, until resume(), or until the player spins.
    void pause(bool isCelebrated);
    void resume() { comeBack(0.8); }
    void onSpinClick() { comeBack(0.72); }
    /// Some of it is soft while something happens on the reels.
    void makeWay();

private:
    const AmbientLoop& loop() const;
    void fade(double volume, double seconds);
    void comeBack(double most);

    Inject<SlotRoom> _room;
    Inject<Clock> _clock{"room"};
    double _level = 1; ///< what it plays at when no win is heard
    bool _paused = false;
    Ref<Timer> _idle;
};

} // namespace zumo
