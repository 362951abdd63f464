#pragma once

#include "runtime/net/RemotingClient.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/core/StartupParams.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/settings/ConfigManager.h"

#include <deque>

namespace zumo {

/// The one road to the game server. Features dispatch an AMFCallEvent; the calls go out one at a time, in the order in
/// which they were asked for: each tells the server the session that the answer before it has named.
///
/// Every call has one outcome: its success callback hears the server's answer, or its failure callback hears why there
/// is none, as {err: code}. Only a restart ends calls without a word, and leaving a room those of its spins and bonus
/// games. A call that is sent again keeps its number, so that the server plays it once.
///
/// There are two roads: over HTTP and, for tournaments and machines whose settings say so, through the socket server.
/// What fails there is sent again over HTTP, and so is everything after it; but not in a tournament, which ends.
class ServerConnection final : public SlotsService {
public:
    static constexpr int MAX_RETRY = 3;
    static constexpr double RESPONSE_TIMEOUT_TIME = 15; ///< seconds
    static constexpr double PATIENCE = 10;              ///< until the player hears that it takes longer

    void addAmfCall(Ref<AMFCallVO> call);

    /// The internet was lost: every call fails, and the next goes over a new connection.
    void reInit();
    /// Forgets all calls. For a restart.
    void cleanUp() override;

private:
    void onInit() override;
    void onCall(AMFCallEvent& event) { addAmfCall(event.call); }
    void onLeaveRoom();

    void connect();
    void sendNext();
    void send(bool isRetry);
    bool isForSocket(const AMFCallVO& call) const;
    Value meta(bool isRetry) const;

    void onBatchComplete(const Value& received);
    void onBatchFailure(std::string_view why);
    void onRoomJoined() { _sfsFail = false; }
    void onSocketMessage(SocketEvent& message);
    void onLineLost();
    void endContest(std::string_view why);
    void deliver(const Value& answer);
    void payAbsent(const AMFCallVO& call, const Value& answer);
    void failAll(std::int64_t code);
    Ref<AMFCallVO> takeCurrent();
    void setSlow(bool isSlow);

    Inject<SlotsPlayer> _player;
    Inject<StartupParams> _parameters;
    Inject<ZumoGameEnvironment> _environment;
    Inject<ConfigManager> _settings;
    Inject<SmartFoxConnector> _socket;

    Ref<RemotingClient> _connection;
    std::deque<Ref<AMFCallVO>> _queue;
    Ref<AMFCallVO> _current; ///< on its way, or waiting to be sent again
    Ref<Timer> _timeout;
    Ref<Timer> _patience;        ///< with the current call
    bool _isSlow = false;        ///< and he knows
    unsigned _transactionId = 0; ///< of the current call, however often it is sent
    unsigned _attempt = 0;       ///< every try has a number of its own
    int _retryCount = 0;
    bool _isSfsCall = false; ///< the last try went through the socket
    CallPlace _left;         ///< the calls of rooms before this one are nobody's any more
    bool _sfsFail = false;   ///< once is enough: until he joins another room, machines spin over HTTP
    Value _sessionHash = ""; ///< told to the server as it told them last
    Value _sessionTime = "";
};

} // namespace zumo
