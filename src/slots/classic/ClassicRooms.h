#pragma once

#include "slots/room/SlotRoom.h"
#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

/// What the strip of free spins counts beside the spins that are left and their win.
enum class FreeSpinStrip { common, multiplier, meter, lastWin };

/// One classic room. Settings name it ("room_class"); it borrows the classes of a newer machine.
struct ClassicRoom {
    std::string_view view;    ///< ".showdogz.SlotRoomViewSHD"
    std::string_view plays{}; ///< "ext_shd_11"; "" for a plain one
    /// The sound is an id here. Without one the reels have loops of their own.
    AmbientLoop loop{.sound = "", .reelsAreHeard = true};
    FreeSpinStrip strip = FreeSpinStrip::common;
    bool hasPips = true;
    bool hidesSocialBar = true;    ///< in free spins
    bool changesTiles = false;     ///< in free spins
    bool bonusSymbolSounds = true; ///< when a bonus is won
    bool hasGlows = false;
    bool cascades = false; ///< symbols fall instead of turning
    /// Seconds from the beginning of free spins until the console is out of sight, and until their strip is there.
    double consoleLeaves = 1, stripComes = 1;
};

/// The line of the room that is open. One that the table does not know is plain.
const ClassicRoom& classicRoomOf(const SlotRoom& room);

} // namespace zumo
