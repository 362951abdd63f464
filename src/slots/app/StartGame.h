#pragma once

#include "runtime/net/HttpClient.h"
#include "slots/app/LoginHandler.h"
#include "slots/core/GameState.h"
#include "slots/core/LogsHandler.h"
#include "slots/core/SlotsCommand.h"
#include "slots/core/StartupParams.h"
#include "slots/host/QELDataModel.h"
#include "slots/server/ServerConnection.h"
#include "slots/settings/DeviceManager.h"
#include "slots/shell/ViewPort.h"

namespace zumo {

/// Where the client's log goes, and how grave an entry must be: the server decides.
void followParameters(LogsHandler& logs, const StartupParams& parameters);

/// Fetches the start-up parameters. A server that does not answer is asked four times, from the second on at its backup
/// address.
class StartupParamsLoader final : public SlotsActor {
public:
    void load(Callback<const Value&> done, Callback<> failed);

private:
    void attempt();
    void answered(const HttpResponse& response);
    std::string address() const;

    Inject<ZumoGameEnvironment> _environment;
    Inject<SlotsPlayer> _player;
    Ref<HttpClient> _http = make<HttpClient>();
    Callback<const Value&> _done;
    Callback<> _failed;
    int _retries = 0;
};

/// Brings up what the first screen needs, and lets the player choose his login, unless the servers keep the game
/// closed.
class StartGameCommand final : public SlotsCommand {
    void execute() override;
    void onParameters(const Value& parameters);
    void onNoServer();
    bool passesGates();
    void reportInstallation();

    Ref<StartupParamsLoader> loader = injector().make<StartupParamsLoader>();
    Inject<GameState> state;
    Inject<StartupParams> parameters;
    Inject<ZumoGameEnvironment> environment;
    Inject<DeviceManager> device;
    Inject<ServerConnection> connection;
    Inject<LoginHandler> login;
    Inject<LocalSettingsStore> settings;
    Inject<LogsHandler> logs;
    Inject<SlotsPlayer> player;
    Inject<QELDataModel> host;
    Inject<ViewPort> viewPort;
};

/// The servers cannot be reached: the first screen says so after a restart, the game in a dialog.
class HandleInternetLostCommand final : public SlotsCommand {
    void execute() override;

    Inject<GameState> state;
    Inject<ServerConnection> connection;
};

} // namespace zumo
