#pragma once

#include "server/core/Call.h"
#include "server/core/StagedAnswers.h"

namespace zumo::server {

/// What comes of a player's message: he may be led into a room, and then hear a word.
struct Reply {
    std::string group{}; ///< of the room; "" leaves him where he is
    int room = -1;       ///< that one, or any of the group
    News news{};         ///< for him alone; without a command nothing is said. Its `sfs_room_id`, if any, is filled in
};

/// An entry of the table of messages. The handler works like that of a remote call, and a Refusal undoes all of it.
struct Message {
    std::string_view name;
    Reply (*hear)(Call&);
};

/// Brings what players say through the socket to the features that listen.
///
/// A message may bear a `message_number`. When it comes again with the same, even after a restart of the server, its
/// feature does not hear it: the player gets the reply that he missed.
class Messages {
public:
    using Features = std::vector<std::span<const Message>>;
    Messages(Services& services, StagedAnswers& staged, const Features& features);

    /// Nothing when it was refused, or when nobody listens.
    std::optional<Reply> hear(const PlayerId& player, const std::string& name, const Value& object);

private:
    std::optional<Reply> givenBefore(const PlayerId& player, const std::string& name, const Value& number) const;
    void remember(const PlayerId& player, const std::string& name, const Value& number, const Reply& reply);

    Services& _services;
    StagedAnswers& _staged;
    std::map<std::string, const Message*, std::less<>> _messages;
};

// The messages, one list a feature. A new feature adds its list here and in GameServer.cpp.
std::span<const Message> roomMessages();
std::span<const Message> tournamentMessages();
std::span<const Message> socialBarMessages();
std::span<const Message> roundMessages();

} // namespace zumo::server
