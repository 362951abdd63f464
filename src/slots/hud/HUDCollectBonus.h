#pragma once

#include "runtime/display/TextField.h"
#include "runtime/motion/Tween.h"
#include "slots/core/HUDEvent.h"
#include "slots/player/User.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/SlotViewConfig.h"
#include "slots/toolkit/Animation.h"

namespace zumo {

/// A part of the top bar.
class HUDCompBase : public VistrelSprite {
public:
    virtual void createComps(const ConfigManager& config, Clock& clock) = 0;
    virtual void setEnabled(bool enabled) {
        if (btn) btn->setEnabled(enabled);
    }

protected:
    /// Adds a picture or button of the settings at a place; nothing when the settings do not have it.
    Ref<Animation> addArt(const ConfigManager& config, std::string_view name, double x, double y);
    /// Tells the bar that this was pressed.
    void say(EventType action) { dispatchNativeEvent<HUDEvent>(HUDEvent::HUD_EVENTS, action); }

    Ref<Animation> btn;
};

/// The free coins that come again and again, as the top bar shows them.
class HUDBonus : public HUDCompBase {
public:
    /// `share`: how much of the wait is over.
    virtual void showWait(const std::string& time, double share) = 0;
    virtual void offer(bool ready) = 0;
};

/// A countdown, then a button to collect them.
class HUDCollectBonus final : public HUDBonus {
public:
    void createComps(const ConfigManager& config, Clock& clock) override;
    /// Can be collected also while the rest of the bar is off.
    void setEnabled(bool) override {}

    void showWait(const std::string& time, double share) override;
    void offer(bool ready) override;

private:
    void onCollect();

    Clock* _clock = nullptr;
    Ref<VistrelProgressBar> _bar;
    Ref<TextField> _time;
    Ref<Animation> _glow;
    Ref<Motion> _filling;
    Ref<Motion> _pulse;
};

/// Counts for any HUDBonus.
class HUDCollectBonusMediator final : public SlotsMediator<HUDBonus> {
public:
    void onRegister() override;

private:
    void onPlayerData();
    void onFailed(HUDEvent& event);
    void timerListener(GameLoopEvent& event) override;

    double _remaining = 0; ///< milliseconds
    std::int64_t _shownSecond = -1;
    Inject<User> player;
};

} // namespace zumo
