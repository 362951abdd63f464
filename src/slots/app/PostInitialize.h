#pragma once

#include "slots/app/LoginHandler.h"
#include "slots/core/GameState.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/SlotsCommand.h"
#include "slots/player/User.h"
#include "slots/popups/PopupManager.h"
#include "slots/reminders/NativeApiFeatures.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/settings/ConfigManager.h"
#include "slots/settings/DeviceManager.h"
#include "slots/shell/GameUI.h"
#include "slots/sound/Options.h"

namespace zumo {

/// The game is loaded and the player known: opens the lobby, tells the servers where he plays, and shows what they have
/// to say to him.
class PostInitializeCommand final : public SlotsCommand {
    void execute() override;
    void showLobby();
    void thankForConnecting();
    void showOperatorsNews(const std::string& = {});
    void tellServers();
    void call(const char* api, Ref<AMFDataVOBase> params, AMFCallVO::Answer success = {});
    void suggestUpdate();
    void showLoginMessage();
    void onUpdateAnswered(const std::string& button);
    void onFeedAccepted(const ServerAnswer& answer);
    void onRefused(const Value&) {}

    Inject<GameState> state;
    Inject<LoginHandler> login;
    Inject<User> player;
    Inject<StartupParams> parameters;
    Inject<ZumoGameEnvironment> environment;
    Inject<DeviceManager> device;
    Inject<Options> options;
    Inject<PopupManager> popups;
    Inject<ViewPort> viewPort;
    Inject<GameUI> gameUI;
    Inject<ConfigManager> settings;
    Inject<SmartFoxConnector> socket;
    Inject<NativeApiFeatures> reminders;
};

} // namespace zumo
