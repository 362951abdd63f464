#pragma once

#include "slots/room/SecondMachine.h"
#include "slots/room/SpinEnd.h"

namespace zumo {

/// How the player gets to the reels of a round and back to his own. Each manner of playing has its way (Manner::round);
/// what else is different there stands in the table.
class RoundMachine : public SlotsActor {
public:
    struct Ways {
        std::string_view musicKey; ///< under which the round's music plays
        bool hasBuiltinArt;        ///< for the popups before the play; else the room has some
        bool waitsForWins;         ///< who has won much, or a bonus, with his last spin does not take part
        bool reportsAtOnce;        ///< a spin as soon as it is answered, not when its coins are counted
        bool leavesAtOnce;         ///< he is out of the round when it ends, not when he has read the result
        bool goesOn;               ///< spins that followed by themselves do so again afterwards
        bool offersGamble;         ///< on his share
    };
    virtual const Ways& ways() const = 0;

    /// With the room, long before any round.
    virtual void open(const std::string& socialGameId) = 0;
    /// Otherwise he cannot take part.
    virtual bool isReady() const = 0;
    /// He is let in; the play begins; it is over.
    virtual void comeIn() {}
    virtual void start() {}
    virtual void end() {}
};

/// A machine of its own for all rounds, in the place of the room's, which stands there afterwards as he left it.
class SecondRoundMachine final : public RoundMachine {
public:
    void postConstruct() override;
    const Ways& ways() const override;
    void open(const std::string& socialGameId) override;
    bool isReady() const override { return _isReady; }
    void comeIn() override { change(true); }
    void end() override { change(false); }

private:
    void onLoaded(FlowEnd end);
    void change(bool toRound);
    void swap();

    bool _isReady = false;
    bool _isWanted = false;       ///< and not the room's own
    bool _isBonusRunning = false; ///< which is played to its end
    Inject<SecondMachine> _machine;
    Inject<SlotRoom> _room;
    Inject<SpinEnd> _spinEnd;
};

/// The room's own machine, loaded anew when the play starts and when it ends.
class ReloadedRoundMachine final : public RoundMachine {
public:
    const Ways& ways() const override;
    void open(const std::string&) override {}
    bool isReady() const override { return true; }
    void start() override { change(); }
    void end() override { change(); }

private:
    void change();
    void reload();

    Inject<Flows> _flows;
    Inject<SpinEnd> _spinEnd;
};

} // namespace zumo
