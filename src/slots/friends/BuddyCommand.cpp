#include "slots/friends/BuddyCommand.h"

#include "slots/settings/ConfigManager.h"

namespace zumo {

Ref<Friend> friendOf(const Value& row, EventDispatcher& bus) {
    auto player = make<Friend>();
    bus.dispatch<SetPlayerDataEvent>(SetPlayerDataEvent::FRIEND, player, row, CallPlace());
    return player;
}

Friends friendsOf(const Value& rows, EventDispatcher& bus) {
    Friends friends;
    for (auto& row : entriesOf(rows)) friends.push_back(friendOf(row, bus));
    return friends;
}

void BuddyCommand::tell(const char* api, Parameters parameters, AMFCallVO::Answer success, AMFCallVO::Answer failure) {
    dispatch<AMFCallEvent>(
        ApplicationEvent::MAKE_AMF_CALL,
        make<AMFCallVO>(api, make<BuddyCallVO>(std::move(parameters)), std::move(success), std::move(failure)));
}

void BuddyCommand::onFailed(const Value&) { dispatch<BSSet<EventType>>(BSSetDataEvent::FAILED, event().type(), false); }

} // namespace zumo
