#pragma once

#include "runtime/net/SocketClient.h"
#include "slots/core/StartupParams.h"
#include "slots/player/User.h"
#include "slots/settings/DeviceManager.h"

namespace zumo {

/// Keeps the player present at the socket server: connected, logged in, and in the room of the machine that he plays.
///
/// Whoever wants him in a room says so; everything that must come before, and another try when no answer comes, happens
/// by itself. The game never waits for it: without a socket server it goes on all the same.
class SmartFoxConnector final : public SlotsService {
public:
    static constexpr int MAX_RETRY_COUNT = 3;

    /// `configs` is {sfs_config, sfs_config_backup}: the second is for when the first cannot be reached.
    void connect(const Value& configs);

    /// Any room of the group, or one in particular. Ends in one of the callbacks; a later join takes the place of an
    /// earlier one.
    void joinSFSRoom(const std::string& groupId, int roomId = -1, Callback<> joined = {}, Callback<> failed = {});

    bool isConnected() const { return _client->isConnected(); }
    bool hasJoined() const { return isConnected() && _client->lastJoinedRoom(); }
    /// To the game's part of the server: in the player's room, or to all of it when he is in none.
    void send(std::string_view command, const Value& object = Value::record());

    SocketClient& client() const { return *_client; }
    void cleanUp() override;

private:
    struct Join {
        Value object;
        Callback<> joined;
        Callback<> failed;
    };

    void onInit() override;
    /// The next step towards where the player should be.
    void advance();
    void tryAgain(std::string_view why);
    void giveUp();

    void onConnection(SocketEvent& event);
    void onLogin();
    void onRefused(SocketEvent& event) { tryAgain(event.text); }
    void onRoomJoined();
    void onRoomRefused() { giveUp(); }
    void onLost(SocketEvent& event);

    Value profile() const;
    SocketAddress address() const;

    Inject<User> _player;
    Inject<DeviceManager> _device;
    Inject<StartupParams> _parameters;
    Inject<ZumoGameEnvironment> _environment;

    const Ref<SocketClient> _client = make<SocketClient>();
    Value _configs;
    bool _isBackup = false;
    std::optional<Join> _join;
    Ref<Timer> _timeout;
    int _failures = 0;
};

} // namespace zumo
