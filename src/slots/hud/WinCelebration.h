#pragma once

#include "runtime/motion/Tween.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SlotsCommand.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/SlotViewConfig.h"
#include "slots/toolkit/Animation.h"

namespace zumo {

/// A win that takes the whole screen for some seconds: its title drops in and throbs among sparkles, light turns, a
/// counter runs up to the win, and coins fly. Nobody can cut it short but who leaves the room.
class WinCelebration : public VistrelSprite {
public:
    /// `ended` is told once, however it ends.
    WinCelebration(std::int64_t win, Callback<> ended) : _win(win), _ended(std::move(ended)) {}

    void start(const ConfigManager& config, Clock& clock);
    void cleanUp() override;
    /// What the operator's messages know this moment as.
    virtual std::string_view trigger() const = 0;

protected:
    struct Look {
        std::string_view title;
        const LayoutRow& sparkles;     ///< places, within their group
        const LayoutRow& sparkleGroup; ///< its place within the title
        std::size_t sparkleCount;
        double turn;    ///< of the light, in radians for 4 seconds
        double leaving; ///< seconds that the title takes to swell and fade
    };
    virtual Look look() const = 0;
    /// Puts title, counter, light and coins where they belong, the one at the back first.
    virtual void arrange() = 0;
    /// The title drops in; open() when it stands.
    virtual void dropTitle() = 0;
    virtual void throwCoins() = 0;

    void place(const Ref<VistrelSprite>& part, std::span<const double> row, std::size_t at);
    /// The title's picture with its middle at the title's place, at rest or about to drop in.
    Ref<VistrelSprite> addTitle();
    Ref<VistrelSprite> addFallingTitle();
    void open();
    /// A coin that turns from a random side, or nothing without its pictures.
    Ref<VistrelMovieClip> makeCoin() const;

    static constexpr double titleScale = 2;
    Ref<VistrelSprite> title = make<VistrelSprite>(), counter = make<VistrelSprite>(), light = make<VistrelSprite>(),
                       coins = make<VistrelSprite>();
    Clock* clock = nullptr;

private:
    std::vector<Ref<Texture>> pictures(std::string_view name) const;
    void addSparkles();
    void count();
    void shine();
    void close();

    const ConfigManager* _config = nullptr;
    std::int64_t _win;
    Callback<> _ended;
};

/// Fifty coins are thrown up from below the title and fall.
class AnimBigWin final : public WinCelebration {
public:
    using WinCelebration::WinCelebration;
    std::string_view trigger() const override { return PlayAnimEvent::BIG_WIN; }

private:
    Look look() const override;
    void arrange() override;
    void dropTitle() override;
    void throwCoins() override;
    void throwCoin();
    void moveCoins(FrameEvent& event);

    struct Flying {
        Ref<VistrelMovieClip> coin;
        double speedX, speedY; ///< units a second
    };
    std::vector<Flying> _flying;
    int _thrown = 0;
};

/// Coins burst from the middle towards the player, ring after ring.
class AnimMegaWin final : public WinCelebration {
public:
    using WinCelebration::WinCelebration;
    std::string_view trigger() const override { return PlayAnimEvent::MEGA_WIN; }

private:
    Look look() const override;
    void arrange() override;
    void dropTitle() override;
    void throwCoins() override;
    void throwRing();
};

class WinCelebrationMediator final : public SlotsMediator<WinCelebration> {
public:
    void onRegister() override { view().start(*_config, *_clock); }
    void onRemove() override;

private:
    Inject<ConfigManager> _config;
    Inject<Clock> _clock;
};

/// Puts a celebration over everything, at the wish of whoever paid the win.
class PlayAnimCommand final : public SlotsCommand {
public:
    void execute() override;
};

} // namespace zumo
