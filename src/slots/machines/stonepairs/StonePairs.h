#pragma once

#include "slots/bonus/BonusGame.h"
#include "slots/settings/ConfigManager.h"
#include "spriter/SpriterMC.h"

// TOT: Three Flags Mountain
namespace zumo {

/// A stone with a picture on its back. Its owner turns it; a tap only says so.
class Tile final : public VistrelInteractiveObject {
public:
    /// On the own channel of the game, with a TileEvent.
    static constexpr EventType CLICK{"Tile.click"};

    /// Where it lies among the server's `positions`.
    struct Place {
        std::size_t x, y;
    };
    Tile(std::string symbol, double reward, Place place) : symbol(std::move(symbol)), reward(reward), place(place) {}
    void build(const Ref<Texture>& cover, const Ref<Texture>& face, const Ref<Texture>& glow, Point glowAt,
               Clock& clock);

    void reveal() { turn(true); }
    void unReveal() { turn(false); }
    bool shown() const { return _shown; }
    /// Stays open for good.
    void glow();
    /// Fades in and out until it is stopped.
    void showHint();
    void stopHint();

    const std::string symbol;
    const double reward; ///< for a pair, in units of the server's
    const Place place;

private:
    void turn(bool open);

    Ref<Sprite> _cover, _face;
    Ref<Image> _glow;
    Ref<Clock> _clock;
    bool _shown = false;
};

class TileEvent final : public GameEvent {
public:
    TileEvent(EventType type, Ref<Tile> tile) : GameEvent(type), tile(std::move(tile)) {}
    const Ref<Tile> tile;
};

/// Stones on a mountain, a clock and a counter.
class BonusGameTOTMatchTwo final : public BonusGame {
public:
    static constexpr EventType PLAY_COIN_SOUND{"BonusGameTOTMatchTwo.playCoinSound"};
    static constexpr const char* STARS = "tot_bonus_match_glow";

    void build(const Ref<Texture>& background, const AnimationsPool& pictures, std::int64_t milliseconds,
               std::int64_t won, Clock& clock);
    std::size_t pairs() const { return _tiles.size() / 2; }
    /// By which the settings tell this level from others.
    std::string levelKey() const;

    void updateTimer(double milliseconds) override;
    /// What has been won by now; the difference flies to the counter.
    void showWinnings(std::int64_t total);
    bool isGaining() const { return _gain->visible(); }
    /// Two stones that belong together fade in and out.
    void showHint();
    void stopHint(Tile& touched);
    /// It tells that the clock waits for the first tap.
    void hideStartPanel();
    void showGameEnd();

private:
    Ref<TextField> addText(const LayoutRow& row, std::string text);
    Ref<TextField> addText(const Rectangle& box, double size, std::string text, Color color = 0xFFFFFF);
    Ref<TextField> addOverStones(std::string text, Color color = 0xFFFFFF);
    void addTiles(const AnimationsPool& pictures);
    void shine(Point where);

    std::vector<Ref<Tile>> _tiles;
    std::vector<Tile*> _hinted;
    Ref<TextField> _timer, _counter, _gain, _message;
    Ref<Animation> _startPanel;
    Ref<SpriterAnimation> _stars;
    Ref<Clock> _clock;
    std::int64_t _won = 0, _second = -1;
};

/// The one game that is played out here: stones are turned two at a time, and equal ones stay open and pay. The clock
/// runs from the first tap. In the end the server hears which pairs were found, and pays them.
class BonusGameTOTMatchTwoMediator final : public BonusGameMediator {
    void init() override;
    void showIntro() override;
    void onIntroComplete() override;
    void onTimeOver() override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;

    BonusGameTOTMatchTwo& screen() const { return static_cast<BonusGameTOTMatchTwo&>(view()); }
    const Value& level() const { return vo().data["levels"][screen().levelKey()]; }
    /// What the bonus symbols themselves won.
    std::int64_t scatterWin() const;
    void onBackground(const Ref<Texture>& background);
    void tileClickListener(TileEvent& event);
    void freezeOpenTiles();
    void unRevealOpenTiles();

    std::vector<Ref<Tile>> _open, _matched;
    Ref<Timer> _mismatch; ///< turns two back that do not belong together
    double _winnings = 0;
    bool _started = false;
};

void installStonePairs(BonusGames& games);

} // namespace zumo
