#pragma once

#include "slots/app/AssetsCacheManager.h"
#include "slots/app/LoginHandler.h"
#include "slots/assets/SlotsAssetLoader.h"
#include "slots/core/EventQueue.h"
#include "slots/core/GameLoop.h"
#include "slots/core/GameState.h"
#include "slots/core/LogsHandler.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/SlotsCommand.h"
#include "slots/popups/PopupPlaques.h"
#include "slots/settings/InternetMonitor.h"
#include "slots/shell/ViewPort.h"

namespace zumo {

/// Loads the game while the first screen covers the display: settings, then the account, then art and player side by
/// side. What the game cannot do without ends the start with a message and a way to try again.
class InitializeApplicationCommand final : public SlotsCommand {
    void execute() override;
    void startServices();

    void onSettings();
    void login(bool linkAccount);
    void onLogin(bool accepted);
    void onReplacements(const Value& replacements);
    void onNoReplacements(const Value&);
    void onCommonArt();
    void onDialogArt(const AssetContent& content);
    void onNoDialogArt();
    void onPlayer(const ServerAnswer& data);
    void onStartupFlags(const Value& flags);
    void onFailure();
    void onCallFailed(const Value&);
    void onUnimportant(const Value&) {}

    /// The game goes on when both are there, the art and the player.
    void partLoaded();
    void call(const char* api, AMFCallVO::Answer success, AMFCallVO::Answer failure);

    int _partsMissing = 2;

    Inject<ConfigManager> settings;
    Inject<SlotsPlayer> player;
    Inject<GameState> state;
    Inject<GameLoop> gameLoop;
    Inject<StartupParams> parameters;
    Inject<LoginHandler> loginHandler;
    Inject<LogsHandler> logs;
    Inject<GamePlaquesData> plaques;
    Inject<ViewPort> viewPort;
};

} // namespace zumo
