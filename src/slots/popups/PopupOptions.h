#pragma once

#include "runtime/vector/TextField.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/core/StartupParams.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Popup.h"
#include "slots/sound/Options.h"

namespace zumo {

/// The settings dialog: a switch for each thing that the player may want quiet, and what he tells support when he
/// calls.
class PopupOptions final : public SlotsPopup {
public:
    PopupOptions() { id = "options"; }
};

class PopupOptionsMediator final : public SlotsPopupMediator<PopupOptions> {
    void open() override { loadArt(_config->getParam("popup_options_swf"), "options"); }
    void onArt() override;
    void bindSwitches();
    void showLinks();
    void onLink(vec::LinkEvent& event);
    void askToSwitchAccounts();
    void onSwitchAnswered(const std::string& button);

    Inject<ConfigManager> _config;
    Inject<Options> _options;
    Inject<SlotsPlayer> _player;
    Inject<StartupParams> _parameters;
    Inject<ZumoGameEnvironment> _environment;
};

} // namespace zumo
