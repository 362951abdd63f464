/*
 * Turns the server's rows into Friend records and reports failed requests.
 */
#include "slots/friends/BuddyCommand.h"

#include "slots/settings/ConfigManager.h"

namespace zumo {

Ref<Friend> friendOf(const Value& row, EventDispatcher& bus) {
    auto player = make<Friend>();
    // The new record is still empty here; the row travels with it in the event for a handler to
    // fill it in.
    bus.dispatch<SetPlayerDataEvent>(SetPlayerDataEvent::FRIEND, player, row, CallPlace());
    return player;
}

Friends friendsOf(const Value& rows, EventDispatcher& bus) {
    Friends friends;
    for (auto& row : entriesOf(rows)) friends.push_back(friendOf(row, bus));
    return friends;
}

// Names the request by its event type, with `res` false.
void BuddyCommand::onFailed(const Value&) { dispatch<BSSet<EventType>>(BSSetDataEvent::FAILED, event().type(), false); }

} // namespace zumo
