#pragma once

#include "runtime/net/SocketObject.h"

/// The talk between the game and the socket server, in the one form that both sides share. Every message is a typed
/// object in a packet that tells its length.
namespace zumo::socket {

/// Whom a message is for: the server itself, or the game's own part of it.
enum class Controller : std::uint8_t { system = 0, extension = 1 };

/// Requests and their answers have the same number; from 1000 on the server speaks unasked.
enum class Action : std::int16_t {
    handshake = 0,
    login = 1,
    logout = 2,
    joinRoom = 4,
    message = 7,
    callExtension = 13,
    leaveRoom = 14,
    userLeftRoom = 1004,
    disconnection = 1005,
};

/// The kind of an Action::message, under "t".
enum class MessageKind : std::uint8_t { everyone = 0, personal = 1, moderator = 2, administrator = 3 };

struct Message {
    Controller controller = Controller::system;
    Action action{};
    Value parameters = Value::record();
    SocketTypes types{}; ///< for writing; of an extension's message they are for the object in it
};

/// A request to the game's extension, or word from it. Without a room it is for the whole zone.
Message extensionMessage(std::string_view command, const Value& object, int room = -1, SocketTypes types = {});

struct Room {
    int id = -1;
    std::string name{};
    std::string group{};
};
/// Rooms travel as a list of facts by their place.
Value writeRoom(const Room& room, int users, int mostUsers);
Room readRoom(const Value& facts);

/// Throws a DataError when a value cannot be sent.
Value::Bytes writeMessage(const Message& message);

/// Cuts what arrives into messages. Only servers pack theirs.
class Stream {
public:
    explicit Stream(std::size_t largestMessage = 4 << 20, bool mayBePacked = true)
        : _largest(largestMessage), _mayBePacked(mayBePacked) {}

    void feed(ByteView bytes) { _bytes.insert(_bytes.end(), bytes.begin(), bytes.end()); }
    /// The next whole message, if it is there. After a DataError the connection is of no more use.
    std::optional<Message> next();

private:
    std::size_t _largest;
    bool _mayBePacked;
    Value::Bytes _bytes;
    std::size_t _read = 0;
};

} // namespace zumo::socket
