#pragma once

#include "runtime/core/Clock.h"
#include "runtime/display/TextField.h"
#include "runtime/vector/Clip.h"
#include "slots/rounds/RoundArt.h"
#include "slots/rounds/RoundEvents.h"
#include "slots/shell/SlotViewConfig.h"
#include "slots/toolkit/DigitalNumberSprite.h"

namespace zumo {

/// A bar that waits beyond an edge of the screen until it is wanted.
class SideBarBase : public VistrelSprite {
public:
    SideBarBase(Clock& clock, const LayoutRow& hidden, const LayoutRow& shown);
    void show() { slideTo(_shown); }
    void hide() { slideTo(_hidden); }

private:
    void slideTo(Point place);

    Clock& _clock;
    Point _hidden, _shown;
};

/// One of the best, with his face and what he has collected.
class LeftBarPlayer final : public PlayerTile {
public:
    explicit LeftBarPlayer(const RoundArt& art);
    /// Hidden without one.
    void setData(const TopPlayer* player);
};

/// The best five.
class LeftBar final : public SideBarBase {
public:
    static constexpr std::size_t MAX_PLAYERS = 5;

    explicit LeftBar(Clock& clock);
    void init(const RoundArt& art);
    /// Each has the place of his rank. The others are hidden.
    void setPlayers(const std::vector<TopPlayer>& players);

private:
    std::vector<Ref<LeftBarPlayer>> _players;
};

/// How full a clam is.
class RightBarClamsProgress final : public VistrelSprite {
public:
    /// `place` tells which picture is the filling, and how much of it is seen when all is full.
    void init(const AnimationModel& art, const Value& place);
    void setMaxVal(std::int64_t most);
    void setCurrentValue(std::int64_t value);
    std::int64_t maxVal() const { return _most; }
    std::int64_t currentValue() const { return _value; }

private:
    Ref<VistrelSprite> _fill;
    Rectangle _full{};
    std::int64_t _most = 100, _value = 0;
};

/// A clam to be filled, and what lies in it.
class RightBarClams final : public VistrelSprite {
public:
    void init(const RoundArt& art, const Value& place);
    void setActive(bool isOpen);
    void setWinnings(std::int64_t coins);
    RightBarClamsProgress& progress() const { return *_progress; }
    /// What the server says of it: Status, SymbolsRequired, and, once it goes on, Jackpot and SymbolsCollected.
    void update(const Value& clam);
    void reset();

    Ref<vec::Clip> stars; ///< that play when somebody puts something in; they have a layer of their own

private:
    Ref<Animation> _ground;
    int _openFrame = 0, _closedFrame = 0;
    Ref<RightBarClamsProgress> _progress;
    Ref<TextField> _winnings;
    Ref<Quad> _shade;
};

/// Three clams, Bronze first, and the time that is left to fill them.
class RightBar final : public SideBarBase {
public:
    explicit RightBar(Clock& clock);
    /// `settings` are the round's own: `right_slots` and the clock's art.
    void init(const RoundArt& art, const Value& settings);
    const std::vector<Ref<RightBarClams>>& clams() const { return _clams; }
    /// "Bronze", "Silver" or "Gold"; nothing for any other name.
    RightBarClams* clam(std::string_view name) const;
    void setTime(std::int64_t seconds);
    void reset();

private:
    std::vector<Ref<RightBarClams>> _clams;
    Ref<DigitalNumberSprite> _minutes, _seconds;
};

} // namespace zumo
