/*
 * Brings the player step by step to the room he is wanted in: server addresses, connection, login,
 * then the first join in the queue. advance() looks at how far the link has come and asks for the
 * next step; the event that answers it calls advance() again, and a timer hands a silent step to
 * tryAgain(). Ended joins leave the queue through takeJoin() or, all at once, through giveUp().
 * Batches for the game server share the line, but are matched to their answers by sequence number
 * and have no timer here.
 */
#include "slots/server/SmartFoxConnector.h"

#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"
#include "slots/core/RoomEvents.h"
#include "slots/server/InRoomCall.h"

namespace zumo {

namespace {

// Seconds to wait for an answer when the startup parameters give no positive number.
constexpr double usualTimeout = 10;

/// The socket server takes only texts: of each call its name and its parameters as JSON.
Value asTexts(const Value& batch) {
    auto meta = Value::record();
    for (auto& [key, value] : batch["meta"].members()) meta.set(key, text(value));
    auto requests = Value::list();
    // Each request becomes a pair of name and JSON text; empty parameters go as {}, so that the
    // text still parses as an object.
    for (auto& request : batch["requests"].items())
        requests.push(Value::list({request[0], request[1].empty() ? "{}" : toJson(request[1])}));
    return Value::record({{"meta", meta}, {"requests", requests}});
}

} // namespace

// A roomId of -1 asks for any room of the group. The name chosen here is also the command under
// which advance() sends the fields. The token is drawn once, so a join that is sent again from the
// queue bears the same one.
SFSJoinObject::SFSJoinObject(const std::string& groupId, int roomId)
    : fields(Value::record({{"groupid", groupId},
                            {"roomid", roomId},
                            {"extnName", roomId == -1 ? "JoinAnyRoom" : "JoinSpecificRoom"},
                            {"message_number", newToken()}})) {}

void SmartFoxConnector::onInit() {
    _client->addListener(SocketEvent::CONNECTION, this, &SmartFoxConnector::onConnection);
    _client->addListener(SocketEvent::CONNECTION_LOST, this, &SmartFoxConnector::onLost);
    _client->addListener(SocketEvent::LOGIN, this, &SmartFoxConnector::onLogin);
    _client->addListener(SocketEvent::LOGIN_ERROR, this, &SmartFoxConnector::onRefused);
    _client->addListener(SocketEvent::ROOM_JOIN, this, &SmartFoxConnector::onRoomJoined);
    _client->addListener(SocketEvent::ROOM_JOIN_ERROR, this, &SmartFoxConnector::onRoomRefused);
    _client->addListener(SocketEvent::EXTENSION_RESPONSE, this, &SmartFoxConnector::onExtension);
    listen(SlotRoomEvent::CLEAN_ROOM_COMPLETED, &SmartFoxConnector::onRoomLeft);
    advance();
}

// Waiting joins and remote calls are dropped without hearing of it. The listeners go before the
// line is closed, so that the closing cannot reach onLost() and start a return to the room.
void SmartFoxConnector::cleanUp() {
    if (_timeout) _timeout->cancel();
    if (_return) _return->cancel();
    _place.clear();
    _joins.clear();
    _remoteCalls.clear();
    _configs = {};
    _isBusy = false;
    _client->removeAllListeners();
    _client->leaveRoom();
    _client->logout();
    _client->disconnect();
    SlotsService::cleanUp();
}

// advance() leaves before it sets its timer here: the remote call brings its own success or
// failure. Until then _isBusy stays set, and new joins just wait in the queue.
void SmartFoxConnector::findServers() {
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("Room.getConfigForRoom", make<AMFDataSFSVO>(),
                                           AMFCallVO::Answer(this, &SmartFoxConnector::onServers),
                                           AMFCallVO::Answer(this, &SmartFoxConnector::giveUp)));
}

void SmartFoxConnector::onServers(const Value& configs) {
    if (!initialised()) return;
    _configs = configs;
    // Addresses without a host count as none. They are emptied again because advance() asks for
    // new ones only while _configs is missing.
    if (address().host.empty()) {
        _configs = {};
        return giveUp();
    }
    _player->serverIp = address().host;
    advance();
}

// The backup is used only when it is wanted and was given. Without one, switching _isBackup leads
// to the first server again.
SocketAddress SmartFoxConnector::address() const {
    auto& backup = _configs["sfs_config_backup"];
    auto& config = _isBackup && present(backup) ? backup : _configs["sfs_config"];
    return {text(config["ip"]), static_cast<int>(whole(config["port"])), text(config["zone"])};
}

double SmartFoxConnector::retryTimeout() const {
    auto seconds = _parameters->whole("retry_timeout_in_secs");
    return seconds > 0 ? static_cast<double>(seconds) : usualTimeout;
}

// While a step is under way its answer leads on to this join by itself; starting another step
// would cancel the timer of the first.
void SmartFoxConnector::joinSFSRoom(SFSJoinObject room, Callback<const Value&> joined, Callback<> failed) {
    _joins.push_back({std::move(room), std::move(joined), std::move(failed)});
    if (!_isBusy) advance();
}

void SmartFoxConnector::joinSFSRoom(const std::string& groupId, int roomId, Callback<> joined, Callback<> failed) {
    joinSFSRoom(SFSJoinObject(groupId, roomId), {this, [joined](const Value&) { joined(); }}, std::move(failed));
}

// Derives the step from the present state and not from a stored one, so it can be called after a
// success, a failure or a new wish alike. It asks for one thing at a time and stops the timer of
// the step before.
void SmartFoxConnector::advance() {
    if (_timeout) _timeout->cancel();
    if (!initialised()) return; // the game is still starting
    _isBusy = true;
    if (!present(_configs)) return findServers();
    if (!isConnected()) {
        _client->connect(address());
    } else if (_client->currentUser().empty()) {
        _client->login(_player->id(), _player->sessionHash);
    } else if (!_joins.empty()) {
        auto& join = _joins.front();
        // The join may be sent a second time over a new connection, where an earlier entry no
        // longer counts.
        join.isInRoom = false;
        if (_client->lastJoinedRoom()) _client->leaveRoom();
        _client->callExtension(text(join.room.fields["extnName"]), join.room.fields, -1, join.room.types);
    } else {
        // Nothing is left to ask for, so no timer is set, and the next joinSFSRoom() has to start
        // advance() itself.
        _isBusy = false; // he is where he should be
        _failures = 0;
        return;
    }
    _timeout = Loop::current().realClock().after(retryTimeout(), this, [this] { tryAgain("no answer"); });
}

void SmartFoxConnector::tryAgain(std::string_view why) {
    log::warn("SmartFoxConnector", "{}", why);
    // Must be asked before disconnect(). A refused login or a silent room keeps the same server,
    // for there the connection did stand.
    if (!isConnected()) _isBackup = !_isBackup; // the other server may do better
    _client->disconnect();
    failRemoteCalls();
    // Who has been let in has paid. Nobody may ask for that once more: he can go on where he is.
    if (!_joins.empty() && !_joins.front().answer.isMissing()) {
        // takeJoin() has already called advance() for whatever comes next, so this path must not
        // do it again.
        takeJoin().failed();
        return comeBack();
    }
    // Failures to connect, to log in and to join add up until a join ends or the queue is done.
    // With a limit of 3, the first two lead to another try and the third gives up.
    if (++_failures == MAX_RETRY_COUNT) return giveUp();
    advance();
}

/// Until somebody wants him in a room again.
void SmartFoxConnector::giveUp() {
    if (_timeout) _timeout->cancel();
    _isBusy = false;
    _failures = 0;
    // The queue is emptied before the callbacks run: a caller who asks for a room again from his
    // callback gets a new try, and is not failed in this same loop.
    for (auto& join : std::exchange(_joins, {})) join.failed();
    comeBack();
}

void SmartFoxConnector::comeBack() {
    // A tournament does not wait: who loses its room has left it.
    if (_place.empty() || isSFSRequired || !initialised()) return;
    // A new loss replaces the return that was planned, so that there are never two.
    if (_return) _return->cancel();
    _return = Loop::current().realClock().after(_pause, this, [this] {
        if (!hasJoined() && _joins.empty()) joinSFSRoom(_place);
    });
    // Takes effect from the next return on: the pauses run 2, 4, 8, 16, 32 and then 60 seconds,
    // since 64 is over the limit. onRoomJoined() sets them back to 2.
    _pause = std::min(2 * _pause, LONGEST_PAUSE);
}

SmartFoxConnector::Join SmartFoxConnector::takeJoin() {
    auto join = std::move(_joins.front());
    _joins.pop_front();
    _failures = 0;
    advance();
    return join;
}

void SmartFoxConnector::onConnection(SocketEvent& event) {
    if (event.success)
        advance();
    else
        tryAgain(event.text);
}

void SmartFoxConnector::onLogin() {
    // Goes straight to the client, for sendProfile() keeps silent until he is in a room.
    _client->callExtension("UserLogin", profile());
    advance();
}

void SmartFoxConnector::onRoomJoined() {
    auto& room = *_client->lastJoinedRoom();
    _player->sfsRoomId = fmt::to_string(room.id);
    _pause = FIRST_PAUSE;
    sendProfile(Value::record({{"Vertica_Session_Id", _analyticsSession}}));
    // A room can be reported when no join waits for it; then there is nobody to tell.
    if (_joins.empty()) return;
    auto& join = _joins.front();
    join.isInRoom = true;
    // The room's own group may bear another name. Where one enters on terms, nobody comes back by himself.
    _place = join.room.endsWith.empty() ? text(join.room.fields["groupid"]) : "";
    // Without terms the room itself ends the join; with them, it ends here only if they came
    // first. Otherwise onTerms() ends it, and the timer of advance() still runs for them.
    if (join.room.endsWith.empty() || !join.answer.isMissing()) endJoin();
}

void SmartFoxConnector::endJoin() {
    auto join = takeJoin();
    join.joined(join.answer);
}

// Unlike a refused login this is not tried again: the join fails, and the next in the queue has
// its turn.
void SmartFoxConnector::onRoomRefused() {
    if (!_joins.empty()) takeJoin().failed();
}

// With a join waiting, the line is built anew at once and the loss counts as a failure. Otherwise
// he returns after the pause.
void SmartFoxConnector::onLost(SocketEvent& event) {
    if (!_joins.empty()) return tryAgain(event.text);
    failRemoteCalls();
    comeBack();
}

void SmartFoxConnector::send(std::string_view command, const Value& object, SocketTypes types) {
    auto& room = _client->lastJoinedRoom();
    if (isConnected()) _client->callExtension(command, object, room ? room->id : -1, std::move(types));
}

void SmartFoxConnector::makeSFS_PHP_Call(const Value& batch, Callback<const Value&> answered, Callback<> failed) {
    const auto sequence = text(batch["meta"]["api_seq"]);
    // The callbacks of the earlier try go unheard, and an answer to either try reaches the new
    // ones.
    std::erase_if(_remoteCalls, [&](auto& call) { return call.sequence == sequence; }); // it is sent again
    _remoteCalls.push_back({sequence, std::move(answered), std::move(failed)});
    _client->callExtension("SFS_PHP_Response", asTexts(batch));
}

void SmartFoxConnector::failRemoteCalls() {
    for (auto& call : std::exchange(_remoteCalls, {})) call.failed();
}

void SmartFoxConnector::onExtension(SocketEvent& event) {
    if (event.command == "SFS_PHP_Response_Data")
        onRemoteAnswer(text(event.object["response"]));
    else if (!_joins.empty() && _joins.front().room.endsWith == event.command)
        onTerms(event.object);
}

/// They may come before the room does.
void SmartFoxConnector::onTerms(const Value& answer) {
    auto& join = _joins.front();
    join.answer = answer;
    // An answer without this field counts as consent. A refusal does not wait for the room, and it
    // too arrives through `joined`, so the caller has to read the answer.
    const bool isRefused = answer.has("roomJoinSuccess") && !truthy(answer["roomJoinSuccess"]);
    if (join.isInRoom || isRefused) endJoin();
}

void SmartFoxConnector::onRemoteAnswer(const std::string& said) {
    Value answer;
    if (!log::guarded("SmartFoxConnector", [&] { answer = parseJson(said, "SFS_PHP_Response_Data"); }))
        return failRemoteCalls(); // nobody knows whose it was
    auto call = std::ranges::find(_remoteCalls, text(answer["meta"]["api_seq"]), &RemoteCall::sequence);
    if (call == _remoteCalls.end()) return log::warn("SmartFoxConnector", "an answer that nobody waits for");
    // Taken out before it is called: the callback may send the next batch, which changes the
    // vector and would leave `call` dangling.
    auto answered = std::move(call->answered);
    _remoteCalls.erase(call);
    answered(answer);
}

// What the caller adds replaces facts of the same name, except the two version numbers, which are
// set last.
void SmartFoxConnector::sendProfile(Value more) {
    if (!hasJoined()) return;
    auto facts = profile();
    for (auto& [key, value] : more.members()) facts.set(key, value);
    facts.set("version_major", whole(_environment->versionMajor));
    facts.set("version_minor", whole(_environment->versionMinor));
    send("UserParam", facts);
}

Value SmartFoxConnector::profile() const {
    bool isSocial = _player->isFacebookUser();
    auto& vo = _player->vo();
    return Value::record({{"Name", vo.name.empty() ? "unknown" : vo.name},
                          {"IsFacebookLogin", isSocial},
                          {"ID", isSocial ? vo.id : _device->ids().openUdid},
                          {"Device_Name", _environment->platform},
                          {"pic", vo.imageUrl}});
}

} // namespace zumo
