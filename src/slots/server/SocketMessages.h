#pragma once

#include "slots/core/GameState.h"
#include "slots/core/ScreenEvents.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/server/SocketEvents.h"

namespace zumo {

/// What is said over the socket without being asked for: that the player is still there, that he won big; and from the
/// other side, words to the machines' social games and those of the operators.
class SocketMessages final : public SlotsActor {
public:
    void postConstruct() override;

private:
    void onTick(GameLoopEvent& tick);
    void onWin(PlayAnimEvent& win);
    void onRequest(SFSExtRequestEvent& request) { _socket->send(request.command, request.data(), request.types); }
    void onProfile() { _socket->sendProfile(); }
    void onResponse(SocketEvent& response);
    void handOn(const std::string& command, const Value& object);
    void onDeactivated() { _muted = true; }
    void onActivated();
    void onAdministrator(SocketEvent& message);
    void onLoadingOver();
    void showAdministrator(const Value& message);
    void follow(const std::string& action);

    Inject<SmartFoxConnector> _socket;
    Inject<GameState> _state;
    Inject<ZumoGameEnvironment> _environment;

    double _lastKeepAlive = 0;
    bool _muted = false;
    std::vector<std::pair<std::string, Value>> _held; ///< what must not be missed in the background
    std::vector<Value> _administrators;               ///< until the room has loaded
};

} // namespace zumo
