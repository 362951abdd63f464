#pragma once

#include "runtime/core/Loop.h"
#include "runtime/net/SocketProtocol.h"

namespace zumo {

/// Something that the socket server said, or that happened to the connection.
class SocketEvent final : public Event {
public:
    static constexpr EventType CONNECTION{"connection"};          ///< an attempt ended; see `success`
    static constexpr EventType CONNECTION_LOST{"connectionLost"}; ///< not after disconnect()
    static constexpr EventType LOGIN{"login"};
    static constexpr EventType LOGIN_ERROR{"loginError"};
    static constexpr EventType ROOM_JOIN{"roomJoin"};
    static constexpr EventType ROOM_JOIN_ERROR{"roomJoinError"};
    static constexpr EventType EXTENSION_RESPONSE{"extensionResponse"}; ///< `command` and `object`
    static constexpr EventType ADMIN_MESSAGE{"adminMessage"};           ///< its text in `text`

    using Event::Event;

    bool success = true;
    std::string command{};
    Value object{};
    std::string text{}; ///< a message, or why something failed
};

struct SocketAddress {
    std::string host{};
    int port = 0;
    std::string zone{};
};

/// The game's end of the connection to the socket server: one zone, one user, one room at a time.
///
/// Answers are dispatched as SocketEvents on the loop's thread, never inside the call that asked. Nothing here has a
/// time-out of its own; whoever waits decides how long.
class SocketClient final : public EventDispatcher {
public:
    SocketClient() = default;
    ~SocketClient() override;

    /// Ends a connection or an attempt that is there already, without an event.
    void connect(SocketAddress address);
    bool isConnected() const { return _connected; }
    /// Sends what was asked before, then closes. Nothing more is heard of this connection.
    void disconnect();

    /// An empty zone is the one that connect() was given.
    void login(const std::string& user, const std::string& password = {}, const std::string& zone = {});
    void logout();
    /// Empty while nobody is logged in.
    const std::string& currentUser() const { return _user; }

    const std::optional<socket::Room>& lastJoinedRoom() const { return _room; }
    void leaveRoom();

    /// To the game's extension in the zone, or in one room. Dropped while not connected.
    /// Throws a DataError when the object cannot be sent.
    void callExtension(std::string_view command, const Value& object = {}, int room = -1, SocketTypes types = {});

private:
    class Line;
    void ask(socket::Action action, Value parameters);
    void send(const socket::Message& message);
    void opened(std::string problem);
    void heard(const socket::Message& message);
    void heardSystem(const socket::Message& message);
    void lost(std::string reason);
    void tell(EventType type, const std::function<void(SocketEvent&)>& fill = {});

    std::shared_ptr<Line> _line;
    SocketAddress _address;
    std::string _token;
    std::string _user;
    std::int64_t _userId = -1;
    std::optional<socket::Room> _room;
    bool _connected = false;
};

} // namespace zumo
