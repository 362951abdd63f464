#pragma once

#include "runtime/net/SocketClient.h"
#include "server/GameServer.h"
#include "tests/runtime/Pump.h"
#include "tests/server/Client.h"

#include <algorithm>

namespace zumo::server {

/// A player who also hears what the server says through the socket.
class OnlineClient : public Client {
public:
    OnlineClient(const GameServer& server, std::string device) : Client(server.port()), _device(std::move(device)) {
        _line->addListener(SocketEvent::EXTENSION_RESPONSE, _line.get(), [this](Event& event) {
            auto& said = dynamic_cast<SocketEvent&>(event);
            _heard.emplace_back(said.command, said.object);
        });
        _line->addListener(SocketEvent::ROOM_JOIN_ERROR, _line.get(),
                           [this](Event&) { _heard.emplace_back("no", Value()); });
        goOnline(server);
    }

    /// The line ends before its loop, whichever of several players goes first.
    ~OnlineClient() {
        _line = nullptr;
        Turn::sweep();
    }

    /// Again, where the server has been away.
    void goOnline(const GameServer& server) {
        connectTo(server.port());
        login(_device);
        _line->connect({"127.0.0.1", server.socketPort(), ""});
        pumpUntil(_loop, [&] { return _line->isConnected(); });
        _line->login(player, session);
        pumpUntil(_loop, [&] { return !_line->currentUser().empty(); });
    }
    void say(const char* command, const Value& object) const { _line->callExtension(command, object); }
    /// What the server says under this name next; what it has said before that is forgotten.
    Value hear(std::string_view command) {
        Value said;
        pumpUntil(_loop, [&] {
            auto it = std::ranges::find(_heard, command, [](auto& one) { return std::string_view(one.first); });
            if (it == _heard.end()) return false;
            said = it->second.isMissing() ? Value(true) : it->second;
            _heard.erase(_heard.begin(), it + 1);
            return true;
        });
        return said;
    }

private:
    std::string _device;
    std::vector<std::pair<std::string, Value>> _heard;
    Loop _loop;
    Turn _turn;
    Ref<SocketClient> _line = make<SocketClient>();
};

} // namespace zumo::server
