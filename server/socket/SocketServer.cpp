#include "server/socket/SocketServer.h"

#include "server/core/Listen.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>

#include <deque>

namespace zumo::server {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;
using socket::Action;
using socket::Controller;

namespace {
constexpr int mostUsers = 50;
constexpr std::size_t largestMessage = 1 << 20;
constexpr int noSuchUser = 2, noSuchRoom = 19; // as the client library numbers its errors
} // namespace

/// One client. Lives as long as something is read from it or written to it.
class SocketServer::Connection : public std::enable_shared_from_this<Connection> {
public:
    explicit Connection(tcp::socket line) : line(std::move(line)) {}

    tcp::socket line;
    std::string player; ///< empty before the login
    int room = 0;

    void say(const socket::Message& message) {
        _outgoing.push_back(socket::writeMessage(message));
        if (_outgoing.size() == 1) writeNext();
    }
    void say(Action action, Value parameters) { say({Controller::system, action, std::move(parameters)}); }

private:
    void writeNext() {
        asio::async_write(line, asio::buffer(_outgoing.front()),
                          [self = shared_from_this()](error_code error, std::size_t) {
                              self->_outgoing.pop_front();
                              if (!error && !self->_outgoing.empty()) self->writeNext();
                          });
    }
    std::deque<Value::Bytes> _outgoing;
};

SocketServer::SocketServer(asio::io_context& loop, Services& services, Gateway& gateway)
    : _services(services), _gateway(gateway) {
    for (auto port : {services.options.socketPort, std::uint16_t(0)}) _acceptors.push_back(listenOn(loop, port));
    for (auto& acceptor : _acceptors) asio::co_spawn(loop, accept(acceptor), asio::detached);
}
SocketServer::~SocketServer() = default;

std::vector<std::uint16_t> SocketServer::ports() const {
    std::vector<std::uint16_t> ports;
    for (auto& acceptor : _acceptors) ports.push_back(acceptor.local_endpoint().port());
    return ports;
}

asio::awaitable<void> SocketServer::accept(Acceptor& acceptor) {
    for (;;) {
        error_code error;
        auto line = co_await acceptor.async_accept(asio::redirect_error(asio::use_awaitable, error));
        if (error == asio::error::operation_aborted) co_return;
        if (error) continue;
        line.set_option(tcp::no_delay(true), error);
        auto connection = std::make_shared<Connection>(std::move(line));
        asio::co_spawn(acceptor.get_executor(), serve(std::move(connection)), asio::detached);
    }
}

asio::awaitable<void> SocketServer::serve(std::shared_ptr<Connection> connection) {
    _connections.push_back(connection.get());
    socket::Stream stream(largestMessage);
    std::array<std::uint8_t, 16 << 10> buffer;
    for (;;) {
        error_code error;
        auto count = co_await connection->line.async_read_some(asio::buffer(buffer),
                                                               asio::redirect_error(asio::use_awaitable, error));
        if (error) break;
        try {
            stream.feed(ByteView(buffer).first(count));
            while (auto message = stream.next()) answer(*connection, *message);
        } catch (const std::exception& e) {
            _services.journal.write(_services.milliseconds(), "socket", "", {}, e.what());
            break;
        }
    }
    std::erase(_connections, connection.get());
    error_code ignored;
    connection->line.close(ignored);
}

void SocketServer::answer(Connection& connection, const socket::Message& message) {
    auto& parameters = message.parameters;
    if (message.controller == Controller::extension) {
        if (!connection.player.empty()) answerExtension(connection, parameters["c"].asText(), parameters["p"]);
        return;
    }
    switch (message.action) {
    case Action::handshake:
        return connection.say(Action::handshake, Value::record({{"tk", ""}, {"ct", 1 << 20}, {"ms", largestMessage}}));
    case Action::login: return logIn(connection, parameters);
    case Action::logout:
        leaveRoom(connection);
        connection.player.clear();
        return connection.say(Action::logout, Value::record());
    case Action::leaveRoom: return leaveRoom(connection);
    default: return;
    }
}

void SocketServer::logIn(Connection& connection, const Value& request) {
    auto player = request["un"].asText();
    if (!_gateway.isLoggedIn(player)) return connection.say(Action::login, Value::record({{"ec", noSuchUser}}));
    connection.player = player;
    connection.say(Action::login, Value::record({{"id", whole(player)},
                                                 {"un", player},
                                                 {"zn", request["zn"]},
                                                 {"rs", 0},
                                                 {"pi", 0},
                                                 {"rl", Value::list()}}));
}

void SocketServer::leaveRoom(Connection& connection) {
    if (connection.room == 0) return;
    connection.say(Action::userLeftRoom, Value::record({{"u", whole(connection.player)}, {"r", connection.room}}));
    connection.room = 0;
}

void SocketServer::answerExtension(Connection& connection, const std::string& command, const Value& object) {
    if (command == "SFS_PHP_Response") return answerRemoteCalls(connection, object); // writes to the log by itself
    if (command == "JoinAnyRoom" || command == "JoinSpecificRoom") joinRoom(connection, object);
    // All else is news about the player that nobody waits for.
    _services.journal.write(_services.milliseconds(), "socket", command, object, nullptr);
}

void SocketServer::joinRoom(Connection& connection, const Value& request) {
    auto group = text(request["groupid"]);
    auto room = static_cast<int>(std::ranges::find(_groups, group) - _groups.begin()) + 1;
    auto wanted = whole(request["roomid"]);
    if (group.empty() || (wanted > 0 && wanted != room))
        return connection.say(Action::joinRoom, Value::record({{"ec", noSuchRoom}}));
    if (room > static_cast<int>(_groups.size())) _groups.push_back(group);
    leaveRoom(connection);
    connection.room = room;
    auto users = static_cast<int>(std::ranges::count(_connections, room, &Connection::room));
    auto facts = socket::writeRoom({room, group + "_1", group}, users, mostUsers);
    connection.say(Action::joinRoom, Value::record({{"r", facts}, {"ul", Value::list()}}));
    connection.say(socket::extensionMessage("JoinRoomStatus", Value::record({{"roomid", room}})));
}

/// The same batch as over HTTP, only that parameters and answer are JSON texts.
void SocketServer::answerRemoteCalls(Connection& connection, const Value& request) {
    auto requests = Value::list();
    for (auto& call : request["requests"].items())
        requests.push(Value::list({call[0], parseJson(call[1].asText(), "parameters of " + text(call[0]))}));
    auto batch = Value::record({{"meta", request["meta"]}, {"requests", requests}});
    if (text(batch["meta"]["user_id"]) != connection.player) throw DataError("in the name of another player");
    auto reply = _gateway.answer(batch, "socket");
    if (truthy(reply.staged["drop"])) return;
    auto message =
        socket::extensionMessage("SFS_PHP_Response_Data", Value::record({{"response", toJson(reply.answer)}}));
    auto timer = std::make_shared<asio::steady_timer>(connection.line.get_executor(),
                                                      std::chrono::milliseconds(whole(reply.staged["delay"])));
    timer->async_wait([timer, message, connection = connection.shared_from_this()](error_code error) {
        if (!error) connection->say(message);
    });
}

void SocketServer::tellAll(std::string_view command, const Value& object) {
    for (auto* connection : _connections)
        if (!connection->player.empty()) connection->say(socket::extensionMessage(command, object));
}

void SocketServer::tellAllAsAdministrator(const Value& message) {
    for (auto* connection : _connections)
        connection->say(Action::message, Value::record({{"t", static_cast<int>(socket::MessageKind::administrator)},
                                                        {"m", toJson(message)}}));
}

void SocketServer::hangUp() {
    error_code ignored;
    for (auto* connection : _connections) connection->line.close(ignored);
}

} // namespace zumo::server
