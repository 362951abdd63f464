#pragma once

#include "slots/bonus/BonusGame.h"
#include "slots/machines/spotlight/Sounds.h"
#include "slots/settings/ConfigManager.h"
#include "slots/toolkit/DigitalNumberSprite.h"
#include "spriter/SpriterMC.h"

// CCC: Saucer Variety Show
namespace zumo {

/// A flying saucer with a number on it.
class AlienShip final : public VistrelSprite {
public:
    /// `size` from 0, the smallest.
    AlienShip(const Ref<Texture>& picture, std::string shipValue, std::size_t size);
    const std::string shipValue;
};

/// A shooting gallery: rows of saucers fly past, one way and the other. What each shot wins is known before; it waits
/// for a saucer that bears this number. The player decides when he fires.
class BonusGameCCC final : public BonusGame {
public:
    // On the own channel, in the order in which a shot goes on.
    static constexpr EventType ON_FIRE_CLICK{"BonusGameCCC.onFireClick"}; ///< it has found its ship
    static constexpr EventType ON_SHIP_DESTROY{"BonusGameCCC.onShipDestroy"};
    static constexpr EventType PLAY_COIN_SOUND{"BonusGameCCC.playCoinSound"};
    static constexpr EventType ON_BONUS_RESULTS{"BonusGameCCC.onBonusResuts"};
    static constexpr EventType BONUS_END{"BonusGameCCC.bonusEnd"};

    // Its rigs
    static constexpr const char *METER = "meterAnim", *EXPLOSION = "shipAnim";
    static constexpr const char* LASERS[] = {"topLaser", "middleLaser", "bottomLaser"};

    void initGameScreen(const Ref<Texture>& background, const AnimationsPool& pictures, Clock& clock);
    /// The sum of what was hit, in bets per line.
    std::int64_t alienScore() const { return _score; }

private:
    struct Row {
        Ref<Sprite> sprite;
        std::vector<Ref<AlienShip>> ships;
        double length = 0; ///< of the whole band, after which it begins anew
    };
    void addAlienShips(const AnimationsPool& pictures);
    Ref<SpriterAnimation> addRig(const char* name, Point place);
    Ref<TextField> addText(const LayoutRow& place, std::string text, Color color);
    void moveAlienShips(double seconds);
    bool isTarget(const AlienShip& ship) const;
    void triggerFire();
    void setFireOpen(bool open);
    void hit(std::size_t row, AlienShip& ship);
    void alienShipDestroyed();
    void removeAlienScore();

    const Value& targets() const { return vo().trigger->initData["picks"]; }
    std::size_t shotsLeft() const { return targets().size() - _shot; }

    std::array<Row, 3> _rows;
    std::array<Ref<SpriterAnimation>, 3> _lasers;
    Ref<SpriterAnimation> _gun, _explosion;
    Ref<Animation> _fire;
    Ref<TextField> _shotsLeft, _scoreText, _info;
    Ref<AnimationModel> _digits;
    Ref<DigitalNumberSprite> _hitValue;
    Ref<Clock> _clock;
    std::size_t _shot = 0; ///< the one that is fired next, or on its way
    std::int64_t _score = 0;
    bool _laserFired = false; ///< a shot waits for its ship
    bool _over = false;
};

class BonusGameCCCMediator final : public BonusGameMediator {
    void init() override;
    void showIntro() override;
    void onIntroComplete() override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override { stopSound("bonus_bg_loop"); }

    BonusGameCCC& screen() const { return static_cast<BonusGameCCC&>(view()); }
    void onResults() { playSound(sound::SAUCERS_END, "bonus_results"); }
    void onEnd();

    Ref<Texture> _background;
};

} // namespace zumo
