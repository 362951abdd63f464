#pragma once

#include "slots/app/LoginHandler.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/GameLoop.h"
#include "slots/core/GameState.h"
#include "slots/core/SlotsCommand.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/popups/PopupManager.h"
#include "slots/room/WayOut.h"
#include "slots/server/ServerConnection.h"
#include "slots/server/SmartFoxConnector.h"

namespace zumo {

/// What the device and the player do to the application as a whole: leave it and come back, press the back key, start
/// it anew.
class ApplicationLife final : public SlotsActor {
public:
    static constexpr std::int64_t LONGEST_ABSENCE = 300'000; ///< milliseconds; whoever is away for longer starts anew

    void postConstruct() override;

private:
    void onActivate();
    void onDeactivate();
    void onInvoke(InvokedEvent& event);
    void onBackKey();
    void askToLeave();
    void onLeaveAnswered(const std::string& button);
    void onRedirectToStore();
    void onRestart(ApplicationEvent& event);
    void onPushPayload(ApplicationEvent& event);
    void sendPushPayload();

    std::optional<std::int64_t> _leftAt; ///< milliseconds since 1970
    std::string _pushPayload;            ///< what opened the application

    Inject<GameState> _state;
    Inject<SlotsPlayer> _player;
    Inject<GameLoop> _gameLoop;
    Inject<LoginHandler> _login;
    Inject<WayOut> _wayOut;
    Inject<PopupManager> _popups;
    Inject<StartupParams> _parameters;
    Inject<ServerConnection> _connection;
    Inject<SmartFoxConnector> _socket;
    Inject<VistrelSprite> _stage{"vistrelStage"};
};

/// Ends what is under way and lets itself be ended. RELEASED_ALL_ALIVE_COMMANDS follows when nothing is left.
class KillAllLiveCommands final : public SlotsCommand {
    void execute() override { dispatch<SlotGameEvent>(SlotGameEvent::RELEASE_ALL_ALIVE_COMMANDS); }
};

} // namespace zumo
