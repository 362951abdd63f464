#pragma once

#include "slots/bonus/BonusGame.h"
#include "spriter/SpriterMC.h"

namespace zumo {

/// A place on the map, with something under it. Gone once it was tapped.
class PlaceButton final : public VistrelInteractiveObject {
public:
    /// On the own channel of the map, with a PlaceEvent.
    static constexpr EventType CLICK{"Tile.click"};
};

class PlaceEvent final : public GameEvent {
public:
    PlaceEvent(EventType type, Ref<PlaceButton> place) : GameEvent(type), place(std::move(place)) {}
    const Ref<PlaceButton> place;
};

/// A map full of places, three counters below it, and perhaps two doors before it.
class BonusMapGame final : public BonusGame {
public:
    /// The stars that fly out of places and counters.
    static constexpr const char* STARS = "stars";
    enum Counter { turns, coins, freeSpins, counterCount };

    void build(const Ref<Texture>& background, const AnimationsPool& pictures, Clock& clock);
    std::size_t placesLeft() const { return _placesLeft; }

    bool hasDoors() const { return !_doors.empty(); }
    /// Slides the doors aside, or shuts them; a map without doors does neither. Calls when that is done.
    void moveDoors(bool open, std::function<void()> done);
    /// Shows what lay there, in letters that stay.
    void reveal(PlaceButton& place, const std::string& message, Color color);
    void showCount(Counter counter, std::int64_t number, bool withStars);
    void hideStars();

private:
    Ref<SpriterAnimation> addStars(double size);
    static void shine(SpriterAnimation& stars, Point where);

    struct Door {
        Ref<Sprite> leaf;
        double closed, open; ///< where it stands
    };
    Ref<Sprite> _places;
    std::vector<Door> _doors;
    std::array<Ref<TextField>, counterCount> _counters;
    Ref<SpriterAnimation> _pickStars, _counterStars;
    Ref<Clock> _clock;
    std::size_t _placesLeft = 0;
};

/// The player taps places, and each shows the next prize that the server has drawn, whichever it is: coins, more picks
/// or free spins. These are played when the map is done. Maps differ in words, sounds and art; theirs stand in a table.
class BonusMapGameMediator : public BonusGameMediator {
protected:
    /// Tells the server what was found on the map.
    virtual void tellPicks();
    virtual std::string written(std::int64_t number) const;
    /// The game's sound of a name that rooms have for it.
    virtual std::string soundOf(std::string_view name) const;

private:
    void init() override;
    void showIntro() override;
    void onIntroComplete() override;
    void summaryPopupCallback() override;
    void gameStartCallListener(const Value& answer) override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;

    BonusMapGame& screen() const { return static_cast<BonusMapGame&>(view()); }
    void onBackground(const Ref<Texture>& background);
    void onPlaceSelect(PlaceEvent& event);
    /// Whether the game was cut off after its map. Some servers say so, else its free spins tell.
    bool isMapDone() const;
    std::string wordsOf(std::string_view name) const;
    void onPicksOver();
    void tellSpins();
    void tellCoins(std::int64_t won);
    void goOn();
    void onFreeSpinsOver() override;

    bool _reported = false; ///< the server knows that the map is done
    bool _wonSpins = false;
    std::int64_t _turnsLeft = 0, _coins = 0, _spins = 0;
    Value _picked = Value::list();
};

class ClassicMapGameMediator final : public BonusMapGameMediator {
    void tellPicks() override;
    std::string written(std::int64_t number) const override;
    std::string soundOf(std::string_view name) const override;
};

void installMapGames(BonusGames& games, Manners& manners);

} // namespace zumo
