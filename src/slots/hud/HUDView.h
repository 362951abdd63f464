#pragma once

#include "slots/core/GameState.h"
#include "slots/core/HUDEvent.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SocialBonusEvent.h"
#include "slots/hud/FreeCoins.h"
#include "slots/hud/HUDSales.h"
#include "slots/shell/Screens.h"
#include "slots/shell/ViewPort.h"
#include "slots/sound/Options.h"
#include "slots/toolkit/LayerdTextField.h"

namespace zumo {

/// The player's balance. Counts up from the last one it was given; a tap leads to where there is more.
class HUDCoinsBar final : public HUDCompBase {
public:
    void createComps(const ConfigManager& config, Clock& clock) override;
    void cashUpdate(std::int64_t coins);
    void setEnabled(bool enabled) override { _bar->setEnabled(enabled); }

private:
    void show(double coins);
    Clock* _clock = nullptr;
    Ref<VistrelInteractiveObject> _bar;
    Ref<TextField> _amount;
    Ref<Motion> _count;
    std::optional<std::int64_t> _last;
};

/// The level, over a bar that shows how far the next one is.
class HUDLevelBar final : public HUDCompBase {
public:
    void createComps(const ConfigManager& config, Clock& clock) override;
    void xpUpdate(const SlotsPlayerDataVO& player);

private:
    Clock* _clock = nullptr;
    Ref<VistrelProgressBar> _fill;
    Ref<TextField> _level;
};

/// A button of the bar that only says that it was pressed.
class HUDButton final : public HUDCompBase {
public:
    HUDButton(std::string_view animation, const LayoutRow& place, EventType says)
        : _animation(animation), _place(place), _says(says) {}
    void createComps(const ConfigManager& config, Clock& clock) override;

private:
    std::string_view _animation;
    const LayoutRow& _place;
    EventType _says;
};

/// Switches the sounds of who has no settings: a player in the publisher's host. It works also while the rest is off.
class HUDSounds final : public HUDCompBase {
public:
    explicit HUDSounds(bool on) : _on(on) {}
    void createComps(const ConfigManager& config, Clock& clock) override;
    void setEnabled(bool) override {}
    void setState(bool on);

private:
    void onTap();

    bool _on;
    Ref<Animation> _faceOff, _faceOn;
};

class HUDView final : public TopBar {
public:
    void init(const ConfigManager& config, Clock& clock, const SlotsPlayer& player, bool isSoundOn);
    void setBackToLobbyEnabled(bool enabled) override;
    bool backToLobbyEnabled() const { return _backEnabled; }
    /// Everything but the way back.
    void setState(bool enabled);

    Ref<HUDButton> backToLobby;
    Ref<HUDLevelBar> levelBar;                              ///< nothing in the publisher's host
    Ref<HUDNonPayersCollectBonus> nonPayersCollectBonusBtn; ///< nothing for who is not offered videos
    Ref<HUDCoinsBar> coinsBar;
    Ref<HUDSales> sales;
    std::vector<Ref<HUDCompBase>> componentList;

private:
    void addPlayersOwn(const SlotsPlayerDataVO& player);
    template<class T, class... Args>
    Ref<T> component(Args&&... args) {
        auto made = add<T>(std::forward<Args>(args)...);
        componentList.push_back(made);
        return made;
    }
    bool _backEnabled = false;
};

class HUDMediator final : public SlotsMediator<HUDView> {
public:
    void onRegister() override;

private:
    void onHudEvent(HUDEvent& event);
    void onCoins() { view().coinsBar->cashUpdate(player->coins()); }
    void onXp() {
        if (view().levelBar) view().levelBar->xpUpdate(player->vo());
    }
    void onGameData() {
        onCoins();
        onXp();
    }
    void onState(HUDUpdateEvent& event) { view().setState(event.newValue == 1); }
    void onBackToLobby(HUDUpdateEvent& event) { view().setBackToLobbyEnabled(event.newValue == 1); }
    void leaveRoom();
    void onSocialRound(InRoundEvent& event);
    void onFlyCoins(FlyCoinsEvent& event);
    void askForBonusValue();
    void onBonusValue(const Value& answer);
    void onNoBonusValue(const Value&);
    void onLobby() { showSale(true); }
    void onRoom() { showSale(false); }
    void showSale(bool shown) {
        if (auto& sales = view().sales) sales->setVisible(shown);
    }

    Inject<User> player;
    Inject<ConfigManager> config;
    Inject<GameState> state;
    Inject<Options> options;
    Inject<Clock> clock;
    Inject<ViewPort> viewPort;
    Weak<NonPayersBonusPopup> _freeCoins;
};

} // namespace zumo
