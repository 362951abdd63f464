#pragma once

#include "runtime/display/TextField.h"
#include "slots/bonus/BonusGame.h"
#include "slots/room/MachineSide.h"
#include "spriter/SpriterMC.h"

namespace zumo {

/// A game with a place of its own, somebody who lives there, and lines that stand above.
class BonusPlace : public BonusGame {
public:
    void say(const std::vector<std::string>& lines);
    /// Takes away all that was built: the room behind it shows.
    void clear();

protected:
    /// Without a picture of the place it is played before the room.
    void buildPlace(const Ref<Texture>& place, const SlotRoom& room, const std::vector<std::string>& lines,
                    Clock& clock);

    Ref<Sprite> _screen;
    Ref<Clock> _clock;

private:
    std::vector<Ref<TextField>> _lines;
};

class BonusPlaceMediator : public BonusGameMediator {
protected:
    /// Settings name the place's picture, which is one of the room's or a file of its own. Some games have none.
    void loadPlace(std::function<void(const Ref<Texture>&)> take);
};

/// Something that can be opened: a rig that does it by itself, or a picture of each of its states.
class BonusThing final : public Sprite {
public:
    /// Closed, open, and what then lies over all that is in it; the last two may be missing.
    explicit BonusThing(std::vector<Ref<Texture>> looks);
    explicit BonusThing(const std::string& rig);

    /// The one that was picked makes more of it.
    void open(bool isPicked);
    /// Puts something into it, in a box around its middle.
    void put(const Ref<DisplayObject>& content, const LayoutRow& box);
    /// There is nothing left of it but what is in it.
    void burst(Clock& clock);

private:
    std::vector<Ref<Texture>> _looks;
    Ref<Image> _picture;
    Ref<SpriterAnimation> _rig;
};

/// What lies in a thing that can be picked.
struct PickFace {
    Ref<Texture> picture;
    std::string text;
};

/// Some things that lie about, one of which the player picks. Which one it is does not matter: the server has drawn
/// what will be in it.
class BonusPickGame final : public BonusPlace {
public:
    /// Carries a PickEvent, on the own channel.
    static constexpr EventType PICKED{"BonusPickGame.onSelect"};
    /// The rig of its things, where they have one.
    static constexpr const char* THING = "bonus_pick_thing";

    /// `lines` stand above, the first one largest. `box` is where a thing shows what is in it.
    void build(const Ref<Texture>& place, const SlotRoom& room, std::size_t count,
               const std::vector<std::string>& lines, const LayoutRow& box, Clock& clock);
    /// The things grow, and can be picked from now on.
    void offer();
    void reveal(std::size_t picked, const PickFace& prize, const std::vector<PickFace>& others);
    /// What was in the picked one, alone in the place.
    void showPrize(const Ref<Texture>& prize, const std::vector<std::string>& lines);
    /// Says that every way pays, beside the reels as well.
    void showWays(const Ref<DisplayObject>& badge, const LayoutRow& place);

private:
    struct Thing {
        Ref<BonusThing> all;
        double size;
    };
    Ref<BonusThing> thingAt(const SlotRoom& room, std::size_t place) const;
    void open(Thing& thing, const PickFace& face, bool isPrize);

    const LayoutRow* _box = nullptr;
    std::vector<Thing> _things;
    Ref<DisplayObject> _ways;
    bool _picked = false;
};

class PickEvent final : public GameEvent {
public:
    PickEvent(EventType type, std::size_t thing) : GameEvent(type), thing(thing) {}
    const std::size_t thing;
};

/// Picks that bring coins at once, or free spins of a special kind. Machines differ in words, sounds and art; theirs
/// stand in a table.
class BonusPickGameMediator : public BonusPlaceMediator {
protected:
    /// So many free spins are about to begin, in which every way pays.
    virtual void tellFreeSpins(int) {}

private:
    void showIntro() override;
    void onIntroComplete() override;
    void gameEndCallListener(const Value& answer) override;
    std::int64_t summaryStays() const override;
    void tidyUp() override;

    BonusPickGame& screen() const { return static_cast<BonusPickGame&>(view()); }
    void onPlace(const Ref<Texture>& place);
    void onPick(PickEvent& event);
    PickFace face(const Value& value) const;
    /// Says that every way pays; nothing where there is no picture of that.
    Ref<DisplayObject> badge(bool aboveReels) const;
    /// What stands above, with the number of free spins where that is wanted.
    std::vector<std::string> lines() const;
    void showPrize();
    void goOn();

    Inject<MachineSide> side;
};

/// Of these spins the server of classic rooms wants to hear.
class ClassicPickGameMediator final : public BonusPickGameMediator {
    void tellFreeSpins(int pending) override;
};

void installPickGames(BonusGames& games, Manners& manners);

} // namespace zumo
