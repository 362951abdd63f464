/*
 * One list of lines holds who is online and, in each line, his room; rooms exist only as what
 * these lines say. Words are turned into bytes at once, then sent or, under a Hold, queued until
 * release(). The socket server changes the list through arrive(), enter() and leave(), and the
 * list does not own its lines, so each must leave before it dies.
 */
#include "server/socket/Online.h"

#include "server/protocol/Speech.h"

#include <fmt/format.h>

#include <algorithm>

namespace zumo::server {

Online::Line* Online::lineOf(const PlayerId& player) const {
    auto line = std::ranges::find(_lines, player, &Line::player);
    return line == _lines.end() ? nullptr : *line;
}

std::optional<socket::Room> Online::roomOf(const PlayerId& player) const {
    auto* line = lineOf(player);
    if (!line || line->room.id < 0) return {};
    return line->room;
}

std::vector<PlayerId> Online::playersIn(int room) const {
    std::vector<PlayerId> players;
    for (auto* line : _lines)
        if (line->room.id == room && room >= 0) players.push_back(line->player);
    return players;
}

std::vector<socket::Room> Online::rooms() const {
    std::vector<socket::Room> rooms;
    for (auto* line : _lines)
        if (line->room.id >= 0 && !std::ranges::count(rooms, line->room.id, &socket::Room::id))
            rooms.push_back(line->room);
    return rooms;
}

void Online::tellPlayer(const PlayerId& player, const News& news) {
    tell([player](const Line& line) { return line.player == player; }, news);
}
void Online::tellRoom(int room, const News& news) {
    tell([room](const Line& line) { return line.room.id == room && room >= 0; }, news);
}
void Online::tellAll(const News& news) {
    tell([](const Line&) { return true; }, news);
}

void Online::tell(Whom whom, const News& news) {
    // Written now: what cannot be sent must fail while the call can still be undone.
    auto message = socket::writeMessage(_speech.message(news));
    // Who hears it is decided when this step runs: under a Hold, one who enters the room before
    // the release hears it too. The loop walks the list itself, so send() must not add or remove
    // lines.
    whenTold([this, whom = std::move(whom), bytes = std::make_shared<const Value::Bytes>(std::move(message))] {
        for (auto* line : _lines)
            if (whom(*line)) line->send(bytes);
    });
}

void Online::whenTold(std::function<void()> step) {
    if (_isHeld)
        _waiting.push_back(std::move(step));
    else
        step();
}

void Online::Hold::release(bool send) {
    // Lifted first, so that a step which has more to tell does it at once. The queue is emptied
    // before the steps run, which leaves nothing for the destructor to forget after a release.
    _online._isHeld = false;
    for (auto& step : std::exchange(_online._waiting, {}))
        if (send) step();
}

void Online::arrive(Line& line, PlayerId player) {
    // Comes before the search, so that a line which logs in again under the same name is not taken
    // for its own predecessor and closed.
    leave(line);
    if (auto* old = lineOf(player)) {
        leave(*old);
        old->close();
    }
    line.player = std::move(player);
    _lines.push_back(&line);
}

void Online::leave(Line& line) {
    std::erase(_lines, &line);
    line.player = {};
    line.room = {};
}

std::optional<socket::Room> Online::enter(Line& line, const std::string& group, int wanted) {
    // Looks for somebody else whose room fits, since a room is known only by those in it. A room
    // with 49 players has place, one with 50 has not.
    auto hasPlace = [&](const Line* other) {
        auto& room = other->room;
        return other != &line && room.id >= 0 && room.group == group && (wanted < 0 || room.id == wanted) &&
               playersIn(room.id).size() < mostInRoom;
    };
    auto other = std::ranges::find_if(_lines, hasPlace);
    if (other != _lines.end()) {
        line.room = (*other)->room;
    } else {
        if (wanted >= 0) return {};
        // Counts up and never back, so a number means one room for as long as the server runs. The
        // seventh room, of group "lobby", is called "lobby_7".
        ++_lastRoom;
        line.room = {_lastRoom, fmt::format("{}_{}", group, _lastRoom), group};
    }
    // Who comes last stands last.
    if (std::erase(_lines, &line) > 0) _lines.push_back(&line);
    return line.room;
}

} // namespace zumo::server
