#pragma once

#include "runtime/core/Callback.h"
#include "slots/actions/Flows.h"
#include "slots/core/SlotsActor.h"
#include "slots/reels/SlotMachineModel.h"

namespace zumo {

/// The free spins of a bonus game, as its pending record tells them.
struct FreeSpinsVO {
    FreeSpinsVO() = default;
    FreeSpinsVO(std::string bonusGameId, const Value& record);

    std::string bonusGameId;
    Value record;    ///< the server's
    int pending = 0; ///< still to be played
    std::int64_t earnings = 0;
    std::int64_t wonBefore = 0;                   ///< by the spin that led to them, where their total counts it in
    int multiplier = 0;                           ///< shown beside them; 0: none
    int total = 0;                                ///< all of the bonus, shown in place of the last spin's win; 0: not
    std::string background = "bonus_room_bg_ids"; ///< the room parameter that names it; "": the room keeps its own
    Value picture; ///< of the game's settings, which goes first in classic rooms: RoomBackGroundVO tells its forms
    /// They go on until an answer says `free_spin_end`, whatever the count.
    bool untilTold = false;

    /// A machine that the game changes for its spins, before the first of them.
    std::function<void(SlotMainMachineModel&)> prepare{};
    double pause = 0;          ///< seconds in which the machine only stands there, before the first of them
    bool countsAhead = false;  ///< those that are left become fewer when one begins, not when it has been shown
    bool gainsCountUp = false; ///< more of them do not just stand there, but count up
};

/// What the classic engine says of free spins on a room's own reels.
namespace freeSpins {
inline constexpr EventType BEGIN{"RoomScreenEvent.bonusSpinStart"};
inline constexpr EventType END{"RoomScreenEvent.bonusSpinComplete"};
/// Whoever plays here need not be seen meanwhile.
inline constexpr EventType START{"SlotRoomEvent.freeSpinStart"};
inline constexpr EventType COMPLETE{"SlotRoomEvent.freeSpinComplete"};
} // namespace freeSpins

/// Plays the free spins of bonus games, in whatever way the room does that. A game asks the injector for one.
///
///     freeSpins->play({vo().id, initData()}, Callback<FlowEnd>(this, ended));
class FreeSpins : public SlotsActor {
public:
    /// `ended` is called once: when the last one has been shown, or when one could not be played.
    virtual void play(FreeSpinsVO spins, Callback<FlowEnd> ended) = 0;
    /// Whether their total on the screen holds the win of the spin before them as well.
    virtual bool countSpinBefore() const { return false; }
    /// Leaves the room as it was before them. Also in their midst, and when there were none.
    virtual void tidyUp() = 0;
};

} // namespace zumo
