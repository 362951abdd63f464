/*
 * Keeps a connection to a game server on a thread of its own and turns what arrives into events on
 * the loop's thread. `connect` makes a `Line`, whose thread connects, then carries bytes both ways
 * and posts `opened`, `heard` and `lost` to the client. The client counts as connected only after
 * the server has answered the handshake that `opened` sends; until then `send` drops messages.
 * `disconnect` cuts the client off from the line at once, while the thread finishes by itself and
 * may still send what was queued.
 */
#include "runtime/net/SocketClient.h"

#include "runtime/core/Digest.h"
#include "runtime/core/Log.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>
#include <mutex>
#include <thread>

namespace zumo {

namespace {
// Owns a descriptor and closes it at the end; -1 stands for none. It moves but does not copy, so a
// number is not closed twice.
class Descriptor {
public:
    explicit Descriptor(int number = -1) : _number(number) {}
    Descriptor(Descriptor&& other) noexcept : _number(std::exchange(other._number, -1)) {}
    Descriptor& operator=(Descriptor&& other) noexcept {
        // The old number passes to the temporary on the right, which closes it. That is how a new
        // attempt in `connect` gets rid of the socket before it.
        std::swap(_number, other._number);
        return *this;
    }
    ~Descriptor() {
        if (_number >= 0) ::close(_number);
    }
    operator int() const { return _number; }

private:
    int _number;
};

constexpr int longestFarewell = 1000; ///< milliseconds

/// The threads of all lines. A client does not wait for its own, but the program does at its end, so that the last
/// words are sent.
class LineThreads final {
public:
    // Waits up to a second for each line in turn, so several that hang add up.
    ~LineThreads() {
        for (auto& line : _lines)
            if (line.ended.wait_for(std::chrono::milliseconds(longestFarewell)) == std::future_status::ready)
                line.thread.join();
            else
                line.thread.detach(); // it still looks up a name
    }
    void run(std::function<void()> work) {
        // Threads that have ended are joined here, as nobody else does it before the program ends.
        // A join at this point does not block for long, because the promise is the last thing a
        // thread sets.
        std::erase_if(_lines, [](Running& line) {
            if (line.ended.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
            line.thread.join();
            return true;
        });
        std::promise<void> end;
        // Taken before the promise moves into the thread.
        auto ended = end.get_future();
        auto run = [work = std::move(work), end = std::move(end)]() mutable {
            std::exchange(work, {})(); // and lets go of the line, which closes it
            // Set only after the line was let go, so whoever waits for it also waits for the
            // socket to close, unless a posted call still holds the line.
            end.set_value();
        };
        _lines.push_back({std::move(ended), std::thread(std::move(run))});
    }

private:
    struct Running {
        std::future<void> ended;
        std::thread thread;
    };
    std::vector<Running> _lines;
};
} // namespace

/// One connection on a thread of its own. The thread holds the line, not the client: looking up a name cannot be
/// interrupted, and nobody waits for it.
class SocketClient::Line : public std::enable_shared_from_this<Line> {
public:
    Line(SocketClient& client, SocketAddress address)
        : client(&client), _loop(&Loop::current()), _address(std::move(address)) {}

    SocketClient* client; ///< looked at on the loop's thread only

    // Separate from the constructor, because `shared_from_this` works only once a shared pointer
    // holds the line. The thread's copy keeps the line alive after the client has let go.
    void open() {
        static LineThreads threads;
        threads.run([self = shared_from_this()] { self->work(); });
    }
    void send(Value::Bytes bytes) {
        {
            std::lock_guard lock(_mutex);
            _outgoing.insert(_outgoing.end(), bytes.begin(), bytes.end());
        }
        wake();
    }
    /// From here on the thread says nothing more to the loop, which may end before it does.
    void close() {
        // Calls that are already posted look at this and do nothing; clearing `_loop` stops new
        // ones and tells the thread to end.
        client = nullptr;
        {
            std::lock_guard lock(_mutex);
            _loop = nullptr;
        }
        wake();
    }

private:
    // The count stays until it is read, so a wake-up that comes before the thread waits is not
    // lost.
    void wake() { eventfd_write(_wake, 1); }

    template<class Call>
    void post(Call call) {
        // Held while posting: `close` cannot return in the middle of it, and the loop may be gone
        // soon after.
        std::lock_guard lock(_mutex);
        if (!_loop) return;
        _loop->post([self = shared_from_this(), call = std::move(call)]() mutable {
            // Asked again on the loop's thread, since the client may have left after the call was
            // posted.
            if (self->client) call(*self->client);
        });
    }
    bool isClosed() {
        std::lock_guard lock(_mutex);
        return !_loop;
    }

    // Reports `opened` once. Only a line that stood reports `lost` as well, so a failed attempt is
    // told once. An exception while talking becomes the reason for the loss.
    void work() {
        auto problem = connect();
        post([problem](SocketClient& client) { client.opened(problem); });
        if (!problem.empty()) return;
        std::string reason;
        try {
            reason = talk();
        } catch (const std::exception& e) {
            reason = e.what();
        }
        post([reason](SocketClient& client) { client.lost(reason); });
    }

    /// Empty when the line stands.
    std::string connect() {
        addrinfo hints{};
        hints.ai_socktype = SOCK_STREAM;
        addrinfo* found = nullptr;
        if (int error = getaddrinfo(_address.host.c_str(), std::to_string(_address.port).c_str(), &hints, &found))
            return gai_strerror(error);
        // Frees the list on each of the ways out below.
        std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> addresses(found, freeaddrinfo);
        std::string problem = "no address";
        for (auto* address = found; address; address = address->ai_next) {
            _socket = Descriptor(::socket(address->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
            // The text of an earlier address's failure stays as the problem to report.
            if (_socket < 0) continue;
            int error = ::connect(_socket, address->ai_addr, address->ai_addrlen) == 0 ? 0 : errno;
            // The socket does not block, so an attempt is usually still in progress here. The wait
            // also ends on `_wake`, which is not emptied: before the line stands it is `close`
            // that raises it, and the next round then gives up.
            while (error == EINPROGRESS) {
                if (isClosed()) return "given up";
                pollfd ready[] = {{_socket, POLLOUT, 0}, {_wake, POLLIN, 0}};
                poll(ready, 2, -1);
                if (!ready[0].revents) continue;
                socklen_t size = sizeof error;
                // Readiness alone does not tell how it ended. This fetches the result: 0 for a
                // connection, otherwise the error, and both leave the loop.
                getsockopt(_socket, SOL_SOCKET, SO_ERROR, &error, &size);
            }
            if (error == 0) {
                int yes = 1;
                // Small messages go out at once instead of being gathered into larger packets.
                setsockopt(_socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
                return {};
            }
            // When all addresses fail, the last error is the one reported.
            problem = std::generic_category().message(error);
        }
        return problem;
    }

    /// Carries messages both ways until one side ends it; tells why it ended.
    std::string talk() {
        socket::Stream incoming;
        std::vector<std::uint8_t> buffer(64 << 10);
        Value::Bytes toSend;
        std::size_t sent = 0;
        for (;;) {
            bool closing = false;
            {
                std::lock_guard lock(_mutex);
                // Read under the same lock that takes the queue, so what was queued before `close`
                // is still sent.
                closing = !_loop;
                // New bytes are taken only when the last batch has gone out completely, which
                // keeps messages whole and in order.
                if (sent == toSend.size()) {
                    toSend = std::exchange(_outgoing, {});
                    sent = 0;
                }
            }
            if (closing && sent == toSend.size()) return {};
            const bool more = sent < toSend.size();
            // Room for sending is asked for only when there is something to send; a socket is
            // nearly always writable, and the loop would spin.
            pollfd ready[] = {{_socket, static_cast<short>(POLLIN | (more ? POLLOUT : 0)), 0}, {_wake, POLLIN, 0}};
            // Zero means that time ran out, which happens only while closing: the server took
            // nothing for a second, and the rest is given up.
            if (poll(ready, 2, closing ? longestFarewell : -1) == 0) return {};
            if (ready[1].revents) {
                eventfd_t count;
                // Resets the count; otherwise each further `poll` would return at once.
                eventfd_read(_wake, &count);
            }
            if (more && (ready[0].revents & POLLOUT)) {
                // A dead connection gives an error here instead of a signal that ends the program.
                // Of 1000 bytes perhaps 400 are taken; the other 600 follow in the next rounds.
                auto count = ::send(_socket, toSend.data() + sent, toSend.size() - sent, MSG_NOSIGNAL);
                if (count > 0) sent += static_cast<std::size_t>(count);
                if (count < 0 && errno != EAGAIN) return std::generic_category().message(errno);
            }
            if (ready[0].revents & (POLLIN | POLLHUP | POLLERR)) {
                auto count = ::recv(_socket, buffer.data(), buffer.size(), 0);
                if (count == 0) return "the server closed the connection";
                if (count < 0 && errno != EAGAIN) return std::generic_category().message(errno);
                if (count < 0) continue;
                // A piece may hold part of a message or several, so it is added to what came
                // before and all complete messages are taken out.
                incoming.feed(ByteView(buffer).first(static_cast<std::size_t>(count)));
                while (auto message = incoming.next())
                    post([message = std::move(*message)](SocketClient& client) { client.heard(message); });
            }
        }
    }

    // Guards `_loop` and `_outgoing`, which both threads use.
    std::mutex _mutex;
    Loop* _loop;
    Value::Bytes _outgoing;
    SocketAddress _address;
    Descriptor _wake{eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)};
    // Used on the line's thread and closed when the last holder lets go of the line.
    Descriptor _socket;
};

SocketClient::~SocketClient() { disconnect(); }

void SocketClient::connect(SocketAddress address) {
    disconnect();
    _address = std::move(address);
    _line = std::make_shared<Line>(*this, _address);
    _line->open();
}

// Ends the session without telling an event, and may be called when there is none. The line is
// told to close before it is released, since its thread holds it further.
void SocketClient::disconnect() {
    if (_line) _line->close();
    _line.reset();
    _connected = false;
    _user.clear();
    _userId = -1;
    _room.reset();
}

// Needs the token from the server's handshake, so it makes sense only after a successful
// CONNECTION event. Before that `send` drops the request, and no event follows.
void SocketClient::login(const std::string& user, const std::string& password, const std::string& zone) {
    // The password itself never travels, only a digest made for this connection.
    ask(socket::Action::login, Value::record({{"zn", zone.empty() ? _address.zone : zone},
                                              {"un", user},
                                              {"pw", password.empty() ? "" : md5Hex(_token + password)}}));
}
void SocketClient::logout() {
    if (!_user.empty()) ask(socket::Action::logout, Value::record());
}
void SocketClient::leaveRoom() {
    if (_room) ask(socket::Action::leaveRoom, Value::record({{"r", _room->id}}));
}

void SocketClient::callExtension(std::string_view command, const Value& object, int room, SocketTypes types) {
    send(socket::extensionMessage(command, object, room, std::move(types)));
}

void SocketClient::ask(socket::Action action, Value parameters) {
    send({socket::Controller::system, action, std::move(parameters)});
}
void SocketClient::send(const socket::Message& message) {
    // `opened` writes to the line directly, because its greeting goes out before this holds.
    if (_connected) _line->send(socket::writeMessage(message));
}

void SocketClient::tell(EventType type, const std::function<void(SocketEvent&)>& fill) {
    auto event = make<SocketEvent>(type);
    if (fill) fill(*event);
    dispatch(*event);
}

void SocketClient::opened(std::string problem) {
    if (!problem.empty()) {
        // Before the event, so that a listener may call `connect` at once without its new line
        // being closed here.
        disconnect();
        return tell(SocketEvent::CONNECTION, [&](SocketEvent& event) {
            event.success = false;
            event.text = problem;
        });
    }
    // The connection counts once the server has greeted back.
    Value greeting = Value::record({{"api", "1.7.0"}, {"cl", "SlotsZumo"}, {"bin", true}});
    _line->send(socket::writeMessage({socket::Controller::system, socket::Action::handshake, greeting}));
}

void SocketClient::lost(std::string reason) {
    // Kept, because `disconnect` clears it. It decides the event: a loss after the handshake is
    // CONNECTION_LOST, one before it a CONNECTION that failed.
    bool wasConnected = _connected;
    disconnect();
    if (wasConnected) {
        log::warn("SocketClient", "connection lost: {}", reason);
        tell(SocketEvent::CONNECTION_LOST, [&](SocketEvent& event) { event.text = reason; });
    } else {
        tell(SocketEvent::CONNECTION, [&](SocketEvent& event) {
            event.success = false;
            event.text = reason;
        });
    }
}

void SocketClient::heard(const socket::Message& message) {
    if (message.controller == socket::Controller::extension) {
        tell(SocketEvent::EXTENSION_RESPONSE, [&](SocketEvent& event) {
            event.command = message.parameters["c"].asText();
            event.object = straightened(message.parameters["p"]);
            event.object.seal();
        });
    } else {
        heardSystem(message);
    }
}

void SocketClient::heardSystem(const socket::Message& message) {
    auto& parameters = message.parameters;
    // A refusal is recognised by its code alone; `withReason` puts it into the event.
    const bool failed = parameters.has("ec");
    auto withReason = [&](SocketEvent& event) {
        event.success = !failed;
        if (failed) event.text = fmt::format("the server refused with code {}", parameters["ec"].asInteger());
    };
    switch (message.action) {
    case socket::Action::handshake:
        if (failed) {
            // The message belongs to the call that is running, not to the line, so `parameters`
            // may still be read below.
            disconnect();
        } else {
            // Set before the event is told, so that a listener can log in straight from it.
            _connected = true;
            _token = parameters["tk"].asText();
        }
        return tell(SocketEvent::CONNECTION, withReason);
    case socket::Action::login:
        if (!failed) {
            _user = parameters["un"].asText();
            _userId = parameters["id"].asInteger();
        }
        return tell(failed ? SocketEvent::LOGIN_ERROR : SocketEvent::LOGIN, withReason);
    case socket::Action::logout:
        _user.clear();
        _room.reset();
        return;
    case socket::Action::joinRoom:
        // A refused join leaves the present room as it was.
        if (!failed) _room = socket::readRoom(parameters["r"]);
        return tell(failed ? SocketEvent::ROOM_JOIN_ERROR : SocketEvent::ROOM_JOIN, withReason);
    case socket::Action::userLeftRoom:
        // Others who leave do not count, nor does word of an earlier room: someone now in room 7
        // stays there when the notice for room 5 arrives.
        if (_room && parameters["u"].asInteger() == _userId && parameters["r"].asInteger() == _room->id) _room.reset();
        return;
    case socket::Action::message:
        // Messages of other kinds are passed over without an event.
        if (parameters["t"].asInteger() == static_cast<int>(socket::MessageKind::administrator))
            tell(SocketEvent::ADMIN_MESSAGE, [&](SocketEvent& event) { event.text = parameters["m"].asText(); });
        return;
    // This closes the line, so when the connection then breaks, the thread's own report no longer
    // reaches the client and the loss is told once.
    case socket::Action::disconnection: return lost("the server ended the session");
    default: return;
    }
}

} // namespace zumo
