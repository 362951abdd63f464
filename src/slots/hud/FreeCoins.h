#pragma once

#include "slots/core/GameState.h"
#include "slots/hud/HUDCollectBonus.h"
#include "slots/promotions/RewardedVideos.h"
#include "slots/sound/Options.h"

namespace zumo {

/// In place of the timed bonus, for players who are offered videos: a button with a badge when the bonus is ready. What
/// it opens has both, the bonus and the video.
class HUDNonPayersCollectBonus final : public HUDBonus {
public:
    void createComps(const ConfigManager& config, Clock& clock) override;
    void showWait(const std::string& time, double) override { timerTime = time; }
    void offer(bool ready) override;
    void setEnabled(bool enabled) override;
    /// Off while he plays with all others in the room, whoever switches it on.
    void setSocialBonusActive(bool active);

    bool isBonusReady = false;
    std::string timerTime;

private:
    Ref<Animation> _badge;
    bool _isSocialBonusActive = false;
};

/// The window with the two ways to free coins.
class NonPayersBonusPopup final : public VistrelSprite {
public:
    /// `bonus` is what the timed bonus holds, `reward` what a video pays.
    NonPayersBonusPopup(Ref<HUDNonPayersCollectBonus> countdown, std::int64_t bonus, std::int64_t reward);

    void build(const ConfigManager& config, Clock& clock);
    /// Follows the countdown of the top bar.
    void update();
    /// Shrinks away. Twice does no harm.
    void close();

    /// Out of play: while coins are collected or a video runs, the player stays.
    void setBusy(bool busy);
    Point placeOfBonus() const;

private:
    Ref<Animation> button(const ConfigManager& config, std::string_view art, double x, double y, EventType says);
    void addValue(const ConfigManager& config, const DisplayObject& below, std::int64_t coins);

    Ref<HUDNonPayersCollectBonus> _countdown;
    std::int64_t _bonus, _reward;
    Ref<VistrelSprite> _window;
    Ref<Animation> _close, _video, _timer, _collect;
    Ref<TextField> _time;
    Clock* _clock = nullptr;
    bool _isBusy = false, _isClosing = false;
};

class NonPayersBonusPopupMediator final : public SlotsMediator<NonPayersBonusPopup> {
public:
    void onRegister() override;
    void onRemove() override;

private:
    void onPressed(HUDEvent& event);
    void onBonus(HUDEvent& event);
    void onVideo(WatchAdsStatusEvent& event);
    void timerListener(GameLoopEvent&) override { view().update(); }
    void free() { view().setBusy(false); }

    bool _isCollecting = false;
    Inject<ConfigManager> config;
    Inject<GameState> state;
    Inject<Options> options;
    Inject<Clock> clock;
};

/// Shows what a video has paid, and takes itself away.
class NonPayerRewardPopup final : public VistrelSprite {
public:
    explicit NonPayerRewardPopup(std::int64_t reward) : reward(reward) {}
    void build(const ConfigManager& config, Clock& clock);
    const std::int64_t reward;
    /// The server had credited it when this was made: calls from here on tell a balance that holds it.
    const CallPlace call = CallPlace::next();
};

class NonPayerRewardPopupMediator final : public SlotsMediator<NonPayerRewardPopup> {
public:
    void onRegister() override;
    void onRemove() override;

private:
    void pay();

    bool _isPaid = false;
    Inject<ConfigManager> config;
    Inject<Clock> clock;
};

} // namespace zumo
