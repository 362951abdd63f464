#pragma once

#include "slots/actions/ActionList.h"
#include "slots/core/SlotsActor.h"
#include "slots/room/BonusEvents.h"

namespace zumo {

class SlotRoom;

/// The order of a room's flows. Machines change the lists that they are given, in their room models.
class SpinSteps : public Object {
public:
    /// Once the room's view is there, until the player may spin.
    virtual ActionList opening() const = 0;
    /// From the click until the reels stand and the answer is understood.
    virtual ActionList spin(const SpinVO& spin) const = 0;
    /// Everything that the spin came to.
    virtual ActionList result(const SpinVO& spin) const = 0;
    /// The end of it, for bonus games that an earlier visit left behind.
    virtual ActionList resumed() const = 0;
    virtual ActionList levelUp() const = 0;
    /// From the win that leads to a bonus game, if there was one, to the end of the game.
    virtual ActionList bonus(const Ref<BonusTrigger>& bonus) const = 0;
};

/// How the winning lines are gone through, one by one.
struct LineCycle {
    int first = 0;        ///< they begin with this one; those before it come last
    bool bestOnly = true; ///< while spins follow by themselves; else the one that they begin with
    bool hasSymbolSounds = true;
};

/// What the bar under the reels says in another way.
struct MessageStyle {
    std::string_view cheer = "!"; ///< after "Congratulations on Big Win"
    bool calls = false;           ///< a bonus game is announced in capitals
    bool namesAllPays = true;     ///< also those of wins on no line
};

/// How a room is played. Machines, rules and bonus games know nothing of it.
///
/// A new one begins as a copy of the newer engine's and says what is different:
///
///     Manner contest = manners->newer;
///     contest.calls = &classOf<ContestCalls>();
///     contest.swaps[&classOf<ActionEnableGamble>()] = &classOf<ActionDoNothing>();
struct Manner {
    Ref<SpinSteps> steps;
    /// Single steps that are done another way, or not at all, in whatever flow of the room they stand.
    ActionSwaps swaps;
    const Class* calls;               ///< a MachineCalls
    const Class* purse;               ///< a RoomPurse
    const Class* console;             ///< what lies under the machine
    const Class* freeSpins = nullptr; ///< a FreeSpins
    const Class* side = nullptr;      ///< what stands beside the machine, whichever it is: a leaderboard
    const Class* round = nullptr;     ///< a RoundMachine, where all players now and then play together
    const Class* finds;               ///< a Finds
    LineCycle lineCycle;
    MessageStyle messages;
    bool reelsHaveClocks = false; ///< each stops by its own; otherwise one after the other
    /// The key of the machine's own classes; none: the room's line in the game settings says it.
    std::function<std::string(const SlotRoom&)> machineKey;

    Manner();
};

/// The manners that there are. Each feature that has one adds it when it is installed.
class Manners final : public SlotsActor {
public:
    using Claim = std::function<bool(const SlotRoom&)>;

    /// For the rooms that it claims just when they open. What was added last is asked first.
    void add(Claim claim, Manner manner) { _claims.emplace(_claims.begin(), std::move(claim), std::move(manner)); }
    const Manner& of(const SlotRoom& room) const;

    /// For every room that nobody claims: the newer engine's, or that of the rooms which are played as they were before
    /// it. Machines that do something in another way there add their swaps.
    Manner newer, classic;
    /// What features add to the opening of every room, when the machine stands there.
    ActionList opened;

private:
    std::vector<std::pair<Claim, Manner>> _claims;
};

} // namespace zumo
