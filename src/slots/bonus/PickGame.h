#pragma once

#include "runtime/display/TextField.h"
#include "slots/bonus/BonusGame.h"

namespace zumo {

/// A game with a place of its own, somebody who lives there, and lines that stand above.
class BonusPlace : public BonusGame {
public:
    void say(const std::vector<std::string>& lines);
    /// Takes away all that was built: the room behind it shows.
    void clear();

protected:
    void buildPlace(const Ref<Texture>& place, const SlotRoom& room, const std::vector<std::string>& lines,
                    Clock& clock);
    /// The pictures that the settings name so; there is at least one.
    std::vector<Ref<Texture>> looks(const SlotRoom& room, const char* asset) const;

    Ref<Sprite> _screen;
    Ref<Clock> _clock;

private:
    std::vector<Ref<TextField>> _lines;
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

    /// `lines` stand above, the first one largest.
    void build(const Ref<Texture>& place, const SlotRoom& room, std::size_t count,
               const std::vector<std::string>& lines, Clock& clock);
    /// The things grow, and can be picked from now on.
    void offer();
    void reveal(std::size_t picked, const PickFace& prize, const std::vector<PickFace>& others);
    /// Says that every way pays, above the reels as well.
    void showWays(const Ref<Texture>& badge, bool aboveReels);

private:
    struct Thing {
        Ref<Sprite> all;
        Ref<Image> picture;
        double size;
    };
    void open(Thing& thing, const PickFace& face, bool isPrize);

    std::vector<Ref<Texture>> _looks;
    std::vector<Thing> _things;
    Ref<Image> _ways;
    bool _picked = false;
};

class PickEvent final : public GameEvent {
public:
    PickEvent(EventType type, std::size_t thing) : GameEvent(type), thing(thing) {}
    const std::size_t thing;
};

/// Picks that bring coins at once, or free spins of a special kind. Machines differ in words, sounds and art; theirs
/// stand in a table.
class BonusPickGameMediator : public BonusGameMediator {
protected:
    /// So many free spins are about to begin, in which every way pays.
    virtual void tellFreeSpins(int) {}

private:
    void showIntro() override;
    void onIntroComplete() override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;

    BonusPickGame& screen() const { return static_cast<BonusPickGame&>(view()); }
    void onPlace(const Ref<Texture>& place);
    void onPick(PickEvent& event);
    PickFace face(const Value& value) const;
    void goOn();
};

/// Of these spins the server of classic rooms wants to hear.
class ClassicPickGameMediator final : public BonusPickGameMediator {
    void tellFreeSpins(int pending) override;
};

void installPickGames(BonusGames& games, Manners& manners);

} // namespace zumo
