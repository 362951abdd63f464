#pragma once

#include "runtime/net/SocketProtocol.h"
#include "server/player/PlayerId.h"

#include <functional>
#include <memory>
#include <optional>

namespace zumo::server {

class Speech;

/// Something that the server says unasked: a command that the client knows, and what there is to say.
struct News {
    std::string command;
    Value object = Value::record();
    SocketTypes types{}; ///< where a number is a long, however small it is: {{"score", SocketType::longInteger}}
};

/// The players who are online, the room that each is in, and words to them.
///
///     call.services.online.tellPlayer(friendId, {"FriendOnline", Value::record({{"id", call.player.id}})});
///
/// What a call says goes out when its changes are kept, and never when they are not. Who is not online hears nothing:
/// what must not be missed also belongs in an answer.
class Online {
public:
    explicit Online(const Speech& speech) : _speech(speech) {}

    bool has(const PlayerId& player) const { return lineOf(player) != nullptr; }
    /// A room's group is that of the machine, lobby or tournament. Nothing when he is in none.
    std::optional<socket::Room> roomOf(const PlayerId& player) const;
    /// In the order in which they came.
    std::vector<PlayerId> playersIn(int room) const;
    /// Those that somebody is in.
    std::vector<socket::Room> rooms() const;

    /// These throw a DataError when the news cannot be sent.
    void tellPlayer(const PlayerId& player, const News& news);
    void tellRoom(int room, const News& news);
    void tellAll(const News& news);
    /// What the server remembers by itself belongs to its words: this happens when they go out, and never when they do
    /// not.
    void whenTold(std::function<void()> step);

    /// While it lives, all words wait. They go out with release() and are forgotten without.
    class Hold {
    public:
        explicit Hold(Online& online) : _online(online) { _online._isHeld = true; }
        ~Hold() { release(false); }
        void release(bool send = true);

    private:
        Online& _online;
    };

    /// A message as it travels, shared by all who get it.
    using Bytes = std::shared_ptr<const Value::Bytes>;

    /// A player's end of this, for the socket server.
    class Line {
    public:
        virtual ~Line() = default;
        virtual void send(Bytes message) = 0;
        virtual void close() = 0;

        PlayerId player; ///< empty while nobody has logged in
        socket::Room room{};
    };
    static constexpr int mostInRoom = 50;

    /// A player is there once: his new line ends the old one.
    void arrive(Line& line, PlayerId player);
    void leave(Line& line);
    /// Into a certain room of the group or, with none wanted, to where others are. Rooms are there as long as somebody
    /// is in them. Nothing when he cannot get in; then he stays where he was.
    std::optional<socket::Room> enter(Line& line, const std::string& group, int wanted = -1);
    int count() const { return static_cast<int>(_lines.size()); }

private:
    using Whom = std::function<bool(const Line&)>;
    void tell(Whom whom, const News& news);
    Line* lineOf(const PlayerId& player) const;

    const Speech& _speech;
    std::vector<Line*> _lines;
    std::vector<std::function<void()>> _waiting;
    bool _isHeld = false;
    int _lastRoom = 0;
};

} // namespace zumo::server
