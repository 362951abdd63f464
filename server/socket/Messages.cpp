/*
 * A named message from the socket is led to its handler, and the reply is stored under player,
 * message and number in the same change as what the handler did. A repeat therefore finds either
 * both or neither. hear() looks for a stored reply first and calls the handler only when there is
 * none. Refusals and other errors end here: they are logged and the caller gets nothing.
 */
#include "server/socket/Messages.h"

#include "server/core/Change.h"
#include "server/core/Journal.h"
#include "server/core/Say.h"

namespace zumo::server {

namespace {
constexpr std::size_t longestNumber = 64;
constexpr int repliesKept = 20;

// Must stay in step with readReply(): a field that is missing in one of them is lost when a reply
// is given again.
Value written(const Reply& reply) {
    auto types = Value::record();
    for (auto& [name, type] : reply.news.types) types.set(name, static_cast<int>(type));
    return Value::record({{"group", reply.group},
                          {"room", reply.room},
                          {"command", reply.news.command},
                          {"object", reply.news.object},
                          {"types", types}});
}
Reply readReply(const Value& written) {
    Reply reply{text(written["group"]),
                static_cast<int>(whole(written["room"])),
                {text(written["command"]), written["object"].clone()}};
    for (auto& [name, type] : written["types"].members())
        reply.news.types.emplace_back(name, static_cast<SocketType>(whole(type)));
    return reply;
}
} // namespace

Messages::Messages(Services& services, StagedAnswers& staged, const Features& features)
    : _services(services), _staged(staged) {
    // The table keeps pointers into the lists, so these must outlive it. Of two messages with one
    // name the first stays.
    for (auto& messages : features)
        for (auto& message : messages) _messages.emplace(message.name, &message);
    _services.database.run("CREATE TABLE IF NOT EXISTS replies (player TEXT, message TEXT, number TEXT, at INTEGER, "
                           "reply TEXT NOT NULL, PRIMARY KEY (player, message, number)) WITHOUT ROWID");
}

std::optional<Reply> Messages::hear(const PlayerId& id, const std::string& name, const Value& object) {
    auto message = _messages.find(name);
    if (message == _messages.end()) return {};
    const auto staged = _staged.takeNamed(name);
    try {
        auto player = _services.players.find(id);
        if (!player) return {};
        const auto& number = object["message_number"];
        if (text(number).size() > longestNumber) throw Refusal(Refusal::badRequest, "no message has such a number");
        auto reply = givenBefore(id, name, number);
        if (!reply) {
            // Everything up to keep() stands or falls together. An exception from the handler
            // leaves this block without keep(), and then no reply is remembered, so the same
            // number may be tried again.
            Change change(_services);
            const Players::Answering his(_services.players, *player);
            const auto before = *player;
            Call call{_services, object, *player, staged};
            reply = message->second->hear(call);
            if (*player != before) _services.players.save(*player);
            remember(id, name, number, *reply);
            change.keep();
        }
        // The work is done and kept by now; only the reply is withheld. An empty Reply is not the
        // same as nothing, which would count as a refusal.
        return truthy(staged["drop"]) ? Reply{} : reply;
    } catch (const Refusal& refusal) {
        // The change is already gone when this is written, so the entry is no part of it.
        _services.journal.write(_services.milliseconds(), "socket", name, object, refusal.what());
    } catch (const std::exception& e) {
        say(fmt::format("{}: {}", name, e.what()));
    }
    return {};
}

std::optional<Reply> Messages::givenBefore(const PlayerId& player, const std::string& name, const Value& number) const {
    // Without a number a message cannot be recognised, and each one is heard anew.
    if (text(number).empty()) return {};
    auto rows = _services.database.run("SELECT reply FROM replies WHERE player = ? AND message = ? AND number = ?",
                                       {player, name, text(number)});
    if (rows.empty()) return {};
    return readReply(parseJson(rows.front()["reply"].asText(), "stored reply"));
}

void Messages::remember(const PlayerId& player, const std::string& name, const Value& number, const Reply& reply) {
    if (text(number).empty()) return;
    // Makes place before the new reply comes: with distinct numbers the 19 latest stay, and the
    // new one makes 20. A repeat older than that is heard as a new message.
    _services.database.run("DELETE FROM replies WHERE player = ? AND number NOT IN "
                           "(SELECT number FROM replies WHERE player = ? ORDER BY at DESC LIMIT ?)",
                           {player, player, repliesKept - 1});
    _services.database.run("INSERT INTO replies (player, message, number, at, reply) VALUES (?, ?, ?, ?, ?)",
                           {player, name, text(number), _services.seconds(), toJson(written(reply))});
}

namespace {
Reply joinRoom(Call& call) {
    constexpr std::size_t longestGroup = 64;
    auto group = text(call.request["groupid"]);
    if (group.empty() || group.size() > longestGroup) throw Refusal(Refusal::badRequest, "there is no such group");
    const auto wanted = whole(call.request["roomid"]);
    // Rooms are numbered from 1, so 0 and below mean any room of the group.
    return {.group = group, .room = wanted > 0 ? static_cast<int>(wanted) : -1};
}
} // namespace

std::span<const Message> roomMessages() {
    static constexpr Message messages[] = {{"JoinAnyRoom", joinRoom}, {"JoinSpecificRoom", joinRoom}};
    return messages;
}

} // namespace zumo::server
