#pragma once

#include "runtime/net/SocketClient.h"
#include "slots/core/StartupParams.h"
#include "slots/player/User.h"
#include "slots/settings/DeviceManager.h"

#include <deque>

namespace zumo {

/// Which room the player wants to be in, as the socket server is asked for it.
struct SFSJoinObject {
    /// Any room of the group, or one in particular. Each wish has a number; when it is sent again the server knows it
    /// by that, and what costs coins costs them once.
    explicit SFSJoinObject(const std::string& groupId, int roomId = -1);

    Value fields; ///< others may be added
    SocketTypes types{{"roomid", SocketType::integer}};
    std::string endsWith{}; ///< the message without which he is not in, before or after the room; "" when there is none
};

/// Keeps the player present at the socket server: connected, logged in, and in the room of the machine that he plays.
///
/// Whoever wants him in a room says so; everything that must come before, and another try when no answer comes, happens
/// by itself. The game never waits for it: without a socket server it goes on all the same.
class SmartFoxConnector final : public SlotsService {
public:
    static constexpr int MAX_RETRY_COUNT = 3;
    /// Before he comes back to a room whose line broke, in seconds.
    static constexpr double FIRST_PAUSE = 2, LONGEST_PAUSE = 60;

    /// Joins are made one after another, so that the player ends where he was wanted last, and each ends in one of its
    /// callbacks. `joined` hears the message that ended it; one that ends in the room has none.
    void joinSFSRoom(SFSJoinObject room, Callback<const Value&> joined, Callback<> failed);
    void joinSFSRoom(const std::string& groupId, int roomId = -1, Callback<> joined = {}, Callback<> failed = {});

    bool isConnected() const { return _client->isConnected(); }
    bool hasJoined() const { return isConnected() && _client->lastJoinedRoom(); }
    /// Of the socket room; 0 when he is in none.
    int roomId() const { return hasJoined() ? _client->lastJoinedRoom()->id : 0; }
    /// To the game's part of the server: in the player's room, or to all of it when he is in none.
    void send(std::string_view command, const Value& object = Value::record(), SocketTypes types = {});
    /// Tells the others in his room who he is. Once more after he has changed it.
    void sendProfile(Value more = Value::record());
    /// By which the collectors know what he does just now.
    void setAnalyticsSession(std::string id) { _analyticsSession = std::move(id); }

    /// Takes a batch of remote calls to the game server. Ends in one of the callbacks, unless the answer never comes:
    /// how long that may take, the caller decides.
    void makeSFS_PHP_Call(const Value& batch, Callback<const Value&> answered, Callback<> failed);
    /// What the player does in this room counts only when it goes through the socket. Until the room is left.
    bool isSFSRequired = false;
    /// For every answer, in seconds.
    double retryTimeout() const;

    SocketClient& client() const { return *_client; }
    void cleanUp() override;

private:
    struct Join {
        SFSJoinObject room;
        Callback<const Value&> joined;
        Callback<> failed;
        Value answer{}; ///< missing until the message has come that the join ends with
        bool isInRoom = false;
    };
    struct RemoteCall {
        std::string sequence; ///< by which its answer is known
        Callback<const Value&> answered;
        Callback<> failed;
    };

    void onInit() override;
    void findServers();
    void onServers(const Value& configs);
    /// The next step towards where the player should be.
    void advance();
    void tryAgain(std::string_view why);
    void giveUp();
    /// Back to the room that he was in, after a pause that grows from one try to the next.
    void comeBack();
    /// Its place in the queue is free for the next by the time that its caller hears of it.
    Join takeJoin();
    void endJoin();
    void onTerms(const Value& answer);
    void onRemoteAnswer(const std::string& text);
    void failRemoteCalls();

    void onConnection(SocketEvent& event);
    void onLogin();
    void onRefused(SocketEvent& event) { tryAgain(event.text); }
    void onRoomJoined();
    void onRoomRefused();
    void onLost(SocketEvent& event);
    void onExtension(SocketEvent& event);
    void onRoomLeft() { isSFSRequired = false; }

    Value profile() const;
    SocketAddress address() const;

    Inject<User> _player;
    Inject<DeviceManager> _device;
    Inject<StartupParams> _parameters;
    std::string _analyticsSession = "0";
    Inject<ZumoGameEnvironment> _environment;

    const Ref<SocketClient> _client = make<SocketClient>();
    Value _configs; ///< {sfs_config, sfs_config_backup}: the second is for when the first cannot be reached
    bool _isBackup = false;
    std::deque<Join> _joins; ///< the first is under way
    bool _isBusy = false;    ///< an answer is on its way that leads on
    std::vector<RemoteCall> _remoteCalls;
    Ref<Timer> _timeout;
    int _failures = 0;

    std::string _place; ///< the group that he has asked for, and is in or was when the line broke
    double _pause = FIRST_PAUSE;
    Ref<Timer> _return;
};

} // namespace zumo
