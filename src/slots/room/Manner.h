#pragma once

#include "runtime/core/ClassOf.h"
#include "slots/actions/ActionList.h"
#include "slots/core/SlotsActor.h"
#include "slots/room/BonusEvents.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

class Console;
class Finds;
class FreeSpins;
class MachineCalls;
class RoomPurse;
class RoundMachine;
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
struct Manner {
    Manner();

    Ref<SpinSteps> steps;
    ClassOf<MachineCalls> calls;
    ClassOf<RoomPurse> purse;
    ClassOf<Console> console;
    ClassOf<Finds> finds;
    std::optional<ClassOf<FreeSpins>> freeSpins;
    std::optional<ClassOf<VistrelSprite>> side; ///< what stands beside the machine, whichever it is: a leaderboard
    bool sideStays = false;                     ///< in sight, whatever the machine shows
    std::optional<ClassOf<RoundMachine>> round; ///< where all players now and then play together
    LineCycle lineCycle;
    MessageStyle messages;
    bool reelsHaveClocks = false; ///< each stops by its own; otherwise one after the other
    bool clicks = true;           ///< the spin button is heard, not only the reels
    /// Its settings do: bonus games that are otherwise known by their ids, and rounds that are otherwise the race.
    bool namesGames = false;
    /// The lines are those that the room lists, in their order, whatever the server says. One that lists none has so
    /// many.
    std::optional<unsigned> ownLines{};
    /// The room parameters that name what lies behind the symbols in free spins.
    std::string_view freeSpinTile = "machine_bns_bg_tile", freeSpinBorder = "machine_bns_border";
    bool isHostsOwn = false; ///< all of the game that a publisher's host shows: he speaks to his players himself
    /// The key of the machine's own classes; none: the room's line in the game settings says it.
    std::function<std::string(const SlotRoom&)> machineKey;

    /// Has one class stand in for another: a step, in whatever flow of the room it is listed, or a mediator or model.
    template<class Usual, class Other>
    void replace() {
        static_assert(std::derived_from<Other, Usual> ||
                      (std::derived_from<Usual, Action> && std::derived_from<Other, Action>));
        swaps[&classOf<Usual>()] = &classOf<Other>();
    }
    ActionSwaps swaps;
};

/// The manners that there are. Each is a function that changes the newer engine's, called whenever such a room opens:
///
///     manners->add(isContest, [](Manner& contest) {
///         contest.calls = ClassOf<ContestCalls>();
///         contest.replace<ActionEnableGamble, ActionDoNothing>();
///     });
class Manners final : public SlotsActor {
public:
    using Claim = std::function<bool(const SlotRoom&)>;
    using Change = std::function<void(Manner&)>;

    /// For the rooms that are claimed when they open. Several may change what is different in one kind of room.
    void add(Claim claim, Change change) { _changes.emplace_back(std::move(claim), std::move(change)); }
    /// For those that are played as they were before the newer engine.
    void inClassicRooms(Change change);
    Manner of(const SlotRoom& room) const;

    /// The newer engine's.
    Manner newer;
    /// What features add to the opening of every room, when the machine stands there.
    ActionList opened;

private:
    std::vector<std::pair<Claim, Change>> _changes;
};

} // namespace zumo
