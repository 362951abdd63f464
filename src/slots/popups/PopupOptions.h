#pragma once

#include "runtime/vector/Clip.h"
#include "slots/core/Assets.h"
#include "slots/core/GameState.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/player/User.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Popup.h"

namespace zumo {

/// The settings dialog: a switch for each thing that the player may want quiet, and what he tells support when he
/// calls.
class PopupOptions final : public SlotsPopup {
public:
    PopupOptions() { id = "options"; }
};

class PopupOptionsMediator final : public SlotsPopupMediator<PopupOptions> {
public:
    void onRegister() override;

private:
    void onArt(const AssetContent& content);
    void onNoArt() { view().close(); }
    void bindSwitches(const vec::Clip& art);
    void askToSwitchAccounts();

    Inject<ConfigManager> _config;
    Inject<GameState> _state;
    Inject<User> _player;
    Inject<ZumoGameEnvironment> _environment;
};

} // namespace zumo
