#include "slots/server/SmartFoxConnector.h"

namespace zumo {

void SmartFoxConnector::onInit() {
    _client->addListener(SocketEvent::CONNECTION, this, &SmartFoxConnector::onConnection);
    _client->addListener(SocketEvent::CONNECTION_LOST, this, &SmartFoxConnector::onLost);
    _client->addListener(SocketEvent::LOGIN, this, &SmartFoxConnector::onLogin);
    _client->addListener(SocketEvent::LOGIN_ERROR, this, &SmartFoxConnector::onRefused);
    _client->addListener(SocketEvent::ROOM_JOIN, this, &SmartFoxConnector::onRoomJoined);
    _client->addListener(SocketEvent::ROOM_JOIN_ERROR, this, &SmartFoxConnector::onRoomRefused);
}

void SmartFoxConnector::cleanUp() {
    if (_timeout) _timeout->cancel();
    _join.reset();
    _client->removeAllListeners();
    _client->leaveRoom();
    _client->logout();
    _client->disconnect();
    SlotsService::cleanUp();
}

void SmartFoxConnector::connect(const Value& configs) {
    _configs = configs;
    _player->serverIp = address().host;
    initService();
    advance();
}

SocketAddress SmartFoxConnector::address() const {
    auto& backup = _configs["sfs_config_backup"];
    auto& config = _isBackup && present(backup) ? backup : _configs["sfs_config"];
    return {text(config["ip"]), static_cast<int>(whole(config["port"])), text(config["zone"])};
}

void SmartFoxConnector::joinSFSRoom(const std::string& groupId, int roomId, Callback<> joined, Callback<> failed) {
    auto replaced =
        std::exchange(_join, Join{Value::record({{"groupid", groupId},
                                                 {"roomid", roomId},
                                                 {"extnName", roomId == -1 ? "JoinAnyRoom" : "JoinSpecificRoom"}}),
                                  std::move(joined), std::move(failed)});
    if (replaced) replaced->failed();
    _failures = 0;
    advance();
}

void SmartFoxConnector::advance() {
    if (_timeout) _timeout->cancel();
    if (!initialised()) return; // the server's address is on its way
    if (address().host.empty()) return giveUp();
    if (!isConnected()) {
        _client->connect(address());
    } else if (_client->currentUser().empty()) {
        _client->login(_player->id());
    } else if (_join) {
        if (_client->lastJoinedRoom()) _client->leaveRoom();
        _client->callExtension(text(_join->object["extnName"]), _join->object);
    } else {
        _failures = 0; // he is where he should be
        return;
    }
    auto seconds = _parameters->whole("retry_timeout_in_secs");
    _timeout = Loop::current().realClock().after(seconds > 0 ? static_cast<double>(seconds) : 10, this,
                                                 [this] { tryAgain("no answer"); });
}

void SmartFoxConnector::tryAgain(std::string_view why) {
    log::warn("SmartFoxConnector", "{}", why);
    if (!isConnected()) _isBackup = !_isBackup; // the other server may do better
    if (++_failures == MAX_RETRY_COUNT) return giveUp();
    _client->disconnect();
    advance();
}

void SmartFoxConnector::giveUp() {
    if (_timeout) _timeout->cancel();
    _failures = 0;
    if (auto join = std::exchange(_join, {})) join->failed();
}

void SmartFoxConnector::onConnection(SocketEvent& event) {
    if (event.success)
        advance();
    else
        tryAgain(event.text);
}

void SmartFoxConnector::onLogin() {
    _client->callExtension("UserLogin", profile());
    advance();
}

void SmartFoxConnector::onRoomJoined() {
    if (_timeout) _timeout->cancel();
    _failures = 0;
    _player->sfsRoomId = fmt::to_string(_client->lastJoinedRoom()->id);
    auto parameters = profile();
    parameters.set("Vertica_Session_Id", "0");
    parameters.set("version_major", whole(_environment->versionMajor));
    parameters.set("version_minor", whole(_environment->versionMinor));
    send("UserParam", parameters);
    if (auto join = std::exchange(_join, {})) join->joined();
}

void SmartFoxConnector::onLost(SocketEvent& event) {
    if (_join) tryAgain(event.text); // else the next room will do
}

void SmartFoxConnector::send(std::string_view command, const Value& object) {
    auto& room = _client->lastJoinedRoom();
    if (isConnected()) _client->callExtension(command, object, room ? room->id : -1);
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
