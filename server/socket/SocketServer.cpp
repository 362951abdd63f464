/*
 * Each client gets a coroutine that reads bytes, cuts them into messages and answers them in order
 * until the line fails or a message throws. A client shakes hands, logs in with a digest over his
 * connection's token, and only then do his extension messages count. These go to Messages or, as
 * batches of remote calls, to the Gateway. Closing a socket only makes its pending read fail; the
 * coroutine then takes the connection off the lists. All limits on silence and number work by
 * closing sockets in this way.
 */
#include "server/socket/SocketServer.h"

#include "runtime/core/Digest.h"
#include "server/core/Bounds.h"
#include "server/core/Journal.h"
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
constexpr std::size_t largestMessage = 1 << 20, mostUnread = 4 << 20; // bytes
constexpr int noSuchUser = 2, wrongPassword = 3, noSuchRoom = 19;     // as the client library numbers its errors

using Clock = std::chrono::steady_clock;
// The time to log in, counted from the connection's start. Nothing that a stranger says prolongs
// it.
constexpr std::chrono::seconds longestGreeting(10);
/// A game in the background says nothing, and starts anew after five minutes.
constexpr std::chrono::minutes longestSilence(6);
} // namespace

/// One client. Lives as long as something is read from it or written to it.
class SocketServer::Connection : public Online::Line, public std::enable_shared_from_this<Connection> {
public:
    explicit Connection(tcp::socket line) : line(std::move(line)) {}

    tcp::socket line;
    /// Goes into the digest that proves a password, so that the digest is good for one connection only.
    const std::string token = newToken();
    Clock::time_point closesAt = Clock::now() + longestGreeting;

    // The new message counts before the check, so a client that does not read is cut off once more
    // than 4 MiB wait for him. Only the first message in an empty queue starts a write; the rest
    // follow from writeNext().
    void send(Online::Bytes message) override {
        _unread += message->size();
        if (_unread > mostUnread) return close();
        _outgoing.push_back(std::move(message));
        if (_outgoing.size() == 1) writeNext();
    }
    // Ends the pending read and write with an error, which is how serve() learns of it. It may be
    // called again on a closed line.
    void close() override {
        error_code ignored;
        line.close(ignored);
    }
    void say(const socket::Message& message) {
        send(std::make_shared<const Value::Bytes>(socket::writeMessage(message)));
    }
    void say(Action action, Value parameters) { say({Controller::system, action, std::move(parameters)}); }

private:
    // One write at a time, as two on the same socket could mix their bytes. The message stays at
    // the front until it is written because the buffer only points into it, and the handler holds
    // the connection for as long.
    void writeNext() {
        asio::async_write(line, asio::buffer(*_outgoing.front()),
                          [self = shared_from_this()](error_code error, std::size_t) {
                              if (error) return self->close();
                              self->_unread -= self->_outgoing.front()->size();
                              self->_outgoing.pop_front();
                              if (!self->_outgoing.empty()) self->writeNext();
                          });
    }
    std::deque<Online::Bytes> _outgoing;
    // Bytes in the queue, including the message that is being written.
    std::size_t _unread = 0;
};

SocketServer::SocketServer(asio::io_context& loop, Services& services, Gateway& gateway, Messages& messages)
    : _services(services), _gateway(gateway), _messages(messages) {
    // Port 0 lets the system choose a free one; ports() tells which. All acceptors are in the list
    // before the first coroutine starts to use one.
    for (auto port : {services.options.socketPort, std::uint16_t(0)}) _acceptors.push_back(listenOn(loop, port));
    auto makeRoom = [this] {
        makeRoomForStrangers();
        return true;
    };
    auto take = [this, &loop](tcp::socket line) {
        asio::co_spawn(loop, serve(std::make_shared<Connection>(std::move(line))), asio::detached);
    };
    for (auto& acceptor : _acceptors) asio::co_spawn(loop, acceptAll(acceptor, makeRoom, take), asio::detached);
}
SocketServer::~SocketServer() = default;

std::vector<std::uint16_t> SocketServer::ports() const {
    std::vector<std::uint16_t> ports;
    for (auto& acceptor : _acceptors) ports.push_back(acceptor.local_endpoint().port());
    return ports;
}

void SocketServer::makeRoomForStrangers() {
    // A closed connection stays in the list until its coroutine ends. Without the check for an
    // open line it would be counted, and closed again in place of another.
    auto isStranger = [](Connection* one) { return one->player.empty() && one->line.is_open(); };
    if (std::ranges::count_if(_connections, isStranger) >= mostStrangers)
        (*std::ranges::find_if(_connections, isStranger))->close(); // he had the most time to log in
}

void SocketServer::makeRoomForPlayer() {
    if (_services.online.count() < mostPlayers) return;
    // Each message of a player sets his time to the same span from now, so the earliest time
    // belongs to the one who has been silent longest. Strangers sort last, as closing one frees no
    // player's place.
    auto saidLast = [](Connection* one) { return one->player.empty() ? Clock::time_point::max() : one->closesAt; };
    auto* silent = *std::ranges::min_element(_connections, {}, saidLast);
    // Done here and not left to serve(), which notices the closed line only later: the place must
    // be free before the new player arrives.
    _services.online.leave(*silent);
    silent->close();
}

void SocketServer::closeTheSilent() {
    // close() leaves the list as it is, so the loop may go on; the entries go when their
    // coroutines end.
    for (auto* connection : _connections)
        if (Clock::now() > connection->closesAt) connection->close();
}

// The coroutine owns its connection through the parameter. The list has bare pointers, so the
// entry must be removed before the coroutine returns, whatever ended the loop.
asio::awaitable<void> SocketServer::serve(std::shared_ptr<Connection> connection) {
    _connections.push_back(connection.get());
    socket::Stream stream(largestMessage, false);
    std::array<std::uint8_t, 16 << 10> buffer;
    for (;;) {
        error_code error;
        auto count = co_await connection->line.async_read_some(asio::buffer(buffer),
                                                               asio::redirect_error(asio::use_awaitable, error));
        if (error) break;
        try {
            // One read may bring part of a message or several. The stream keeps the rest, and all
            // that are complete are answered before the next read.
            stream.feed(ByteView(buffer).first(count));
            while (auto message = stream.next()) answer(*connection, *message);
        } catch (const std::exception& e) {
            _services.journal.write(_services.milliseconds(), "socket", "", {}, e.what());
            break;
        }
    }
    std::erase(_connections, connection.get());
    _services.online.leave(*connection);
    connection->close();
}

void SocketServer::answer(Connection& connection, const socket::Message& message) {
    auto& parameters = message.parameters;
    // Strangers are left out, or one could hold his place by talking without ever logging in.
    if (!connection.player.empty()) connection.closesAt = Clock::now() + longestSilence;
    if (message.controller == Controller::extension) {
        if (!connection.player.empty()) answerExtension(connection, parameters["c"].asText(), parameters["p"]);
        return;
    }
    switch (message.action) {
    case Action::handshake:
        return connection.say(Action::handshake,
                              Value::record({{"tk", connection.token}, {"ct", 1 << 20}, {"ms", largestMessage}}));
    case Action::login: return logIn(connection, parameters);
    case Action::logout:
        // The room goes first: its farewell needs the player's number and the room's, and leaving
        // Online clears both.
        leaveRoom(connection);
        _services.online.leave(connection);
        return connection.say(Action::logout, Value::record());
    case Action::leaveRoom: return leaveRoom(connection);
    default: return;
    }
}

/// The password is the session that the gateway gave him.
void SocketServer::logIn(Connection& connection, const Value& request) {
    // A refusal leaves the line open, so he may try again until his time is up.
    auto refuse = [&](int why) { connection.say(Action::login, Value::record({{"ec", why}})); };
    const PlayerId id(request["un"].asText());
    auto player = _services.players.find(id);
    if (!player || player->session.empty()) return refuse(noSuchUser);
    // He sends the digest of this connection's token followed by his session, never the session
    // itself. The token reaches him with the handshake, so that has to come before.
    if (request["pw"].asText() != md5Hex(connection.token + player->session)) return refuse(wrongPassword);
    // Who is online already needs no new place, since arrive() ends his old line.
    if (!_services.online.has(id)) makeRoomForPlayer();
    _services.online.arrive(connection, id);
    connection.closesAt = Clock::now() + longestSilence;
    connection.say(
        Action::login,
        Value::record(
            {{"id", whole(id)}, {"un", id}, {"zn", request["zn"]}, {"rs", 0}, {"pi", 0}, {"rl", Value::list()}}));
}

// He stays online, only without a room, and still hears what is told to him alone or to all.
void SocketServer::leaveRoom(Connection& connection) {
    if (connection.room.id < 0) return;
    connection.say(Action::userLeftRoom, Value::record({{"u", whole(connection.player)}, {"r", connection.room.id}}));
    connection.room = {};
}

void SocketServer::answerExtension(Connection& connection, const std::string& command, const Value& object) {
    if (command == "SFS_PHP_Response") return answerRemoteCalls(connection, object); // writes to the log by itself
    checkBounds(object);
    _services.journal.write(_services.milliseconds(), "socket", command, object, nullptr);
    auto reply = _messages.hear(connection.player, command, object);
    // The room comes before the words, because enterRoom() may write its number into them. A reply
    // without a group skips the room.
    if (reply && (reply->group.empty() || enterRoom(connection, *reply))) {
        auto& news = reply->news;
        if (!news.command.empty()) connection.say(_services.speech.message(news));
    } else if (object.has("groupid")) { // he wanted to go somewhere
        // Reached when the message was refused, had no listener, or named a room he cannot enter.
        // A message that names no group gets no answer then.
        connection.say(Action::joinRoom, Value::record({{"ec", noSuchRoom}}));
    }
}

bool SocketServer::enterRoom(Connection& connection, Reply& reply) {
    // Copied first, since entering overwrites it. When there is no way in, nothing is said and he
    // stays where he was.
    auto before = connection.room;
    auto room = _services.online.enter(connection, reply.group, reply.room);
    if (!room) return false;
    if (before.id >= 0)
        connection.say(Action::userLeftRoom, Value::record({{"u", whole(connection.player)}, {"r", before.id}}));
    // Counted after he has entered, so he is among them.
    auto users = static_cast<int>(_services.online.playersIn(room->id).size());
    auto facts = socket::writeRoom(*room, users, Online::mostInRoom);
    connection.say(Action::joinRoom, Value::record({{"r", facts}, {"ul", Value::list()}}));
    connection.say(_services.speech.message({"JoinRoomStatus", Value::record({{"roomid", room->id}})}));
    // Filled in only where the handler has left a field for it.
    if (reply.news.object.has("sfs_room_id")) reply.news.object.set("sfs_room_id", room->id);
    return true;
}

/// The same batch as over HTTP, only that parameters and answer are JSON texts.
void SocketServer::answerRemoteCalls(Connection& connection, const Value& request) {
    auto requests = Value::list();
    for (auto& call : request["requests"].items())
        requests.push(Value::list({call[0], parseJson(call[1].asText(), "parameters of " + text(call[0]))}));
    auto batch = Value::record({{"meta", request["meta"]}, {"requests", requests}});
    // The batch names its player itself, and that must be the one logged in here. Otherwise the
    // error travels up to serve(), which logs it and ends the connection.
    if (PlayerId(batch["meta"]["user_id"]) != connection.player) throw DataError("in the name of another player");
    auto reply = _gateway.answer(batch, "socket");
    // The calls have run by now; only their answer is withheld.
    if (truthy(reply.staged["drop"])) return;
    auto message = std::make_shared<const Value::Bytes>(socket::writeMessage(
        _services.speech.message({"SFS_PHP_Response_Data", Value::record({{"response", toJson(reply.answer)}})})));
    // Its own handler holds the timer, which would otherwise be destroyed at the end of this
    // method and cancel the wait. Even with a delay of 0 the answer is sent later from the loop,
    // not from within this call.
    auto timer = std::make_shared<asio::steady_timer>(connection.line.get_executor(),
                                                      std::chrono::milliseconds(whole(reply.staged["delay"])));
    timer->async_wait([timer, message, connection = connection.shared_from_this()](error_code error) {
        if (!error) connection->send(message);
    });
}

// Goes to every connection, also those that have not logged in, and straight to the lines: a Hold
// in Online does not keep it back.
void SocketServer::tellAllAsAdministrator(const Value& message) {
    for (auto* connection : _connections)
        connection->say(Action::message, Value::record({{"t", static_cast<int>(socket::MessageKind::administrator)},
                                                        {"m", toJson(message)}}));
}

// Only closes the sockets. Each connection leaves the lists when its coroutine runs again, so the
// loop must still turn for that.
void SocketServer::hangUp() {
    for (auto* connection : _connections) connection->close();
}

} // namespace zumo::server
