#pragma once

#include "slots/bonus/BonusGame.h"
#include "slots/bonus/FreeSpins.h"

namespace zumo {

/// What lies in a thing that can be picked.
struct PickFace {
    Ref<Texture> picture;
    std::string text;
};

/// Some things that float about, one of which the player picks. Which one it is does not matter: the server has drawn
/// what will be in it.
class BonusPickGame final : public BonusGame {
public:
    /// Carries a PickEvent, on the own channel.
    static constexpr EventType PICKED{"BonusPickGame.onSelect"};

    /// `lines` stand above, the first one largest.
    void build(const Ref<Texture>& place, const Ref<Texture>& thing, std::size_t count,
               const std::vector<std::string>& lines, Clock& clock);
    /// The things grow, and can be picked from now on.
    void offer();
    void reveal(std::size_t picked, const PickFace& prize, const std::vector<PickFace>& others);
    void say(const std::vector<std::string>& lines);
    void clear();

private:
    void open(Sprite& thing, const PickFace& face, bool isPrize);

    Ref<Sprite> _screen;
    std::vector<Ref<TextField>> _lines;
    std::vector<Ref<Sprite>> _things;
    Ref<Clock> _clock;
    bool _picked = false;
};

class PickEvent final : public GameEvent {
public:
    PickEvent(EventType type, std::size_t thing) : GameEvent(type), thing(thing) {}
    const std::size_t thing;
};

/// Picks that bring coins at once, or free spins of a special kind. Machines differ in words, sounds and art; theirs
/// stand in a table.
class BonusPickGameMediator final : public BonusGameMediator {
    void showIntro() override;
    void onIntroComplete() override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;

    BonusPickGame& screen() const { return static_cast<BonusPickGame&>(view()); }
    void onPlace(const Ref<Texture>& place);
    void onPick(PickEvent& event);
    PickFace face(const Value& value) const;
    void playFreeSpins();
    void onBonusFreeSpinCompleted(FlowEnd end);

    Inject<FreeSpins> _freeSpins;
    bool _allWays = false; ///< the room pays all ways because of this game
};

void installPickGames(BonusGames& games);

} // namespace zumo
