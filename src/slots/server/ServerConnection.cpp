#include "slots/server/ServerConnection.h"

#include "runtime/core/Json.h"
#include "slots/core/InternetEvent.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/server/InRoomCall.h"
#include "slots/server/SocketEvents.h"

namespace zumo {

namespace {

constexpr std::string_view source = "ServerConnection";

constexpr std::string_view isGone = "Server Connection Not Available"; ///< the line to the socket server
constexpr double largestCode = 9999;
constexpr int uncaught = static_cast<int>(ErrorCode::uncaught);

Value failure(std::int64_t code) { return Value::record({{"err", code}}); }

/// Anything under "err" but a 0, in whatever form, says that the call was refused.
bool refused(const Value& answer) { return answer.has("err") && !looselyEqual(answer["err"], 0); }

/// Spins and bonus games concern nobody once their room is left.
bool endsWithRoom(const AMFCallVO& call) {
    return call.params && call.params->toAssociativeArray().has("bonus_game_id");
}

} // namespace

void ServerConnection::onInit() {
    listen(ApplicationEvent::MAKE_AMF_CALL, &ServerConnection::onCall);
    listen(GameUIEvent::LEAVE_ROOM, &ServerConnection::onLeaveRoom);
    listeners().listen(_socket->client(), SocketEvent::ROOM_JOIN, &ServerConnection::onRoomJoined);
    listeners().listen(_socket->client(), SocketEvent::CONNECTION_LOST, &ServerConnection::onLineLost);
    listeners().listen(_socket->client(), SocketEvent::EXTENSION_RESPONSE, &ServerConnection::onSocketMessage);
    connect();
}

void ServerConnection::connect() {
    if (_connection) _connection->close();
    _connection =
        make<RemotingClient>(fmt::format("{}?device={}&build={}&user_id={}", _parameters->text("amf_gateway_url"),
                                         percentEncoded(_environment->buildTarget),
                                         percentEncoded(_environment->versionMajor), percentEncoded(_player->id())));
}

void ServerConnection::reInit() {
    connect();
    failAll(static_cast<int>(ErrorCode::internetNotAvailable));
}

void ServerConnection::cleanUp() {
    _queue.clear();
    takeCurrent();
    if (_connection) _connection->close();
    SlotsService::cleanUp();
}

void ServerConnection::onLeaveRoom() {
    _left = CallPlace::next();
    if (_current && endsWithRoom(*_current)) _current->clearCallBacks();
    for (auto& call : _queue)
        if (endsWithRoom(*call)) call->clearCallBacks();
}

void ServerConnection::addAmfCall(Ref<AMFCallVO> call) {
    if (!initialised()) return log::warn(source, "{} is not sent: there is no connection", call->api);
    if (auto params = cast<AMFDataVO>(call->params)) params->user_id = _player->id();
    _queue.push_back(std::move(call));
    sendNext();
}

void ServerConnection::sendNext() {
    if (_current || _queue.empty()) return;
    _current = std::move(_queue.front());
    _queue.pop_front();
    _patience = Loop::current().realClock().after(PATIENCE, this, [this] { setSlow(true); });
    send(false);
}

bool ServerConnection::isForSocket(const AMFCallVO& call) const {
    if (_socket->isSFSRequired) return true;
    if (_sfsFail || !_socket->hasJoined() || (call.api != "Game.machineSpin" && call.api != "Game.spin")) return false;
    auto room = text(call.callData()[1]["room_id"]);
    return looselyEqual(_settings->getRoom(room)["is_spin_through_sfs"], 1);
}

void ServerConnection::send(bool isRetry) {
    if (!isRetry) ++_transactionId;
    _isSfsCall = isForSocket(*_current);
    log::debug(source, "{} {} {}", _transactionId, _current->api, isRetry ? "again" : "");
    // That an earlier try has failed is no news. And after a long sleep of the device, what seems to be a time-out may
    // be an answer that waits for its turn.
    auto missed = [this, attempt = ++_attempt](std::string why) {
        Loop::current().later(this, [this, attempt, why = std::move(why)] {
            if (attempt == _attempt) onBatchFailure(why);
        });
    };
    if (_timeout) _timeout->cancel();
    const double patience = _isSfsCall ? _socket->retryTimeout() : RESPONSE_TIMEOUT_TIME;
    _timeout = Loop::current().realClock().after(patience, this, [missed] { missed("no answer"); });
    try {
        auto batch = Value::record({{"meta", meta(isRetry)}, {"requests", Value::list({_current->callData()})}});
        if (_isSfsCall && !_socket->hasJoined()) return missed("there is no connection to the socket server");
        if (_isSfsCall)
            return _socket->makeSFS_PHP_Call(batch, {this, &ServerConnection::onBatchComplete},
                                             {this, [missed] { missed("the socket server is gone"); }});
        _connection->call("BatchService.action", Value::list({batch}), this, [this, missed](RemotingOutcome& outcome) {
            if (outcome.kind == RemotingOutcome::Kind::result)
                onBatchComplete(outcome.value);
            else
                missed(outcome.text);
        });
    } catch (const DataError& error) {
        log::error(source, "{} cannot be sent: {}", _current->api, error.what());
        deliver(failure(uncaught));
    }
}

Value ServerConnection::meta(bool isRetry) const {
    auto& session = _player->fbSession;
    return Value::record({
        {"api_seq", fmt::to_string(_transactionId)},
        {"build", _environment->versionMajor},
        {"build_minor", _environment->versionMinor},
        {"ts", static_cast<double>(Loop::current().wallMilliseconds()) / 1000},
        {"fb_access_token", session ? session->accessToken : ""},
        {"fb_user_id", session ? session->uid : ""},
        {"resolution", _environment->platform},
        {"device", _environment->buildTarget},
        {"session_hash", _sessionHash},
        {"session_time", _sessionTime},
        {"user_id", _player->id()},
        {"device_version", _environment->deviceVersion},
        {"is_retry", isRetry ? 1 : 0},
    });
}

void ServerConnection::onBatchComplete(const Value& received) {
    const auto reply = straightened(received);
    auto& meta = reply["meta"];
    auto& error = reply["error"];
    if (!present(meta) || (!present(reply["response"]) && !present(error)))
        return log::error(source, "an answer that is none");
    _sessionHash = present(meta["session_hash"]) ? meta["session_hash"] : Value(nullptr);
    _sessionTime = present(meta["session_time"]) ? meta["session_time"] : Value(nullptr);
    if (auto session = text(_sessionHash); !session.empty()) _player->sessionHash = session;
    // The call that waits goes on waiting: its own answer may still come, or it is sent again.
    if (!_current || !looselyEqual(meta["api_seq"], _transactionId))
        return log::warn(source, "waiting for {}, got the answer to {}", _transactionId, text(meta["api_seq"]));

    auto answer = reply["response"].empty() ? failure(uncaught) : reply["response"][0];
    if (present(error["code"])) {
        log::error(source, "{}: error {}", _current->api, text(error["code"]));
        const double said = std::abs(number(error["code"], uncaught));
        const int code = static_cast<int>(std::min(said, largestCode));
        dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, code, text(error["message"]));
        // With the codes from 500 to 599 the answers themselves still count.
        if (code < 500 || code > 599) answer = failure(code == 0 ? uncaught : code);
    }
    answer.seal();
    deliver(answer);
}

void ServerConnection::setSlow(bool isSlow) {
    if (std::exchange(_isSlow, isSlow) != isSlow) dispatch<InternetEvent>(InternetEvent::SLOW, !isSlow);
}

Ref<AMFCallVO> ServerConnection::takeCurrent() {
    if (_timeout) _timeout->cancel();
    if (_patience) _patience->cancel();
    setSlow(false);
    ++_attempt;
    _retryCount = 0;
    return std::exchange(_current, nullptr);
}

void ServerConnection::deliver(const Value& answer) {
    auto call = takeCurrent();
    if (!call) return; // a restart came in between
    sendNext();        // first, so that calls made by the callback queue behind those that were there before it
    if (call->place() < _left && endsWithRoom(*call)) payAbsent(*call, answer);
    log::guarded(call->api, [&] { refused(answer) ? call->failure(answer) : call->success(answer); });
}

/// What a spin or a bonus game has paid is his, though nobody is there to show it. In a contest games bring no coins.
void ServerConnection::payAbsent(const AMFCallVO& call, const Value& answer) {
    if (call.api == "BonusGame.gameEnd") {
        const auto* room = dynamic_cast<const AMFDataInRoomVO*>(call.params.get());
        const auto won = room && room->user_tournament_id == 0 ? wonInBonus(answer) : 0;
        if (won > 0) dispatch<CoinsEvent>(CoinsEvent::CREDIT, call.place(), won);
    } else if (call.api != "BonusGame.gameStart" && present(answer["coins"])) {
        dispatch<CoinsEvent>(CoinsEvent::BALANCE, call.place(), whole(answer["coins"]));
    }
}

void ServerConnection::onBatchFailure(std::string_view why) {
    log::warn(source, "{}: {}", _current->api, why);
    if (_isSfsCall && _socket->isSFSRequired)
        return endContest(_socket->hasJoined() ? "Server No Response - Time Out" : isGone);
    if (_isSfsCall) _sfsFail = true;
    if (++_retryCount <= MAX_RETRY) return send(true);
    log::error(source, "{} is given up", _current->api);
    dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::remoteCallRetriesFailed);
    failAll(static_cast<int>(ErrorCode::remoteCallRetriesFailed));
}

/// Where the reels of the spin under way are to stop. Once it is answered they are nobody's.
void ServerConnection::onSocketMessage(SocketEvent& message) {
    if (message.command == "Machine_StopPositions" && _current && _isSfsCall)
        dispatch<GameEvent>(SFSExtResponseEvent::STOP_POSITIONS, message.object);
}

/// Who sits still in a tournament makes no call, and would look at dead standings.
void ServerConnection::onLineLost() {
    if (_socket->isSFSRequired) endContest(isGone);
}

/// The message leads the player out of his tournament, and the way out goes over HTTP.
void ServerConnection::endContest(std::string_view why) {
    _socket->isSFSRequired = false;
    dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::socketServerNotAvailable, std::string(why));
    failAll(static_cast<int>(ErrorCode::socketServerNotAvailable));
}

void ServerConnection::failAll(std::int64_t code) {
    auto calls = std::exchange(_queue, {});
    if (auto current = takeCurrent()) calls.push_front(std::move(current));
    for (auto& call : calls) log::guarded(call->api, [&] { call->failure(failure(code)); });
}

} // namespace zumo
