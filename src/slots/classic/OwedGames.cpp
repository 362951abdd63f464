/*
 * Keeps the server's records of bonus games still to be played and counts how often each has
 * broken off. The beginning of a game notes its name, and a close without an answer is counted
 * against that name. Leaving the room forgets records and counts alike.
 */
#include "slots/classic/OwedGames.h"

#include "slots/room/RoomInit.h"
#include "slots/spin/BonusActions.h"

namespace zumo {

namespace {
// Both ids are needed to tell two games of the same kind apart: 12 and 345 give "12 345".
std::string nameOf(const Value& record) {
    return fmt::format("{} {}", text(record["bonus_game_id"]), text(record["pending_id"]));
}
} // namespace

void OwedGames::postConstruct() {
    listen(BonusGameCreateEvent::CREATE,
           [this](Event& event) { _running = nameOf(dynamic_cast<BonusGameCreateEvent&>(event).trigger->initData); });
    listen(BonusGameCloseEvent::CLOSE, &OwedGames::onClosed);
    listen(SlotRoomEvent::STOP_LOGIC_MODULE, [this](Event&) {
        _records = Value::list();
        _brokenOff.clear();
    });
}

void OwedGames::onClosed(BonusGameCloseEvent& event) {
    if (!event.answer) ++_brokenOff[_running];
}

Value OwedGames::playable(const Value& pending) const {
    constexpr int patience = 2;
    auto left = Value::list();
    // A game that has broken off once is still offered; after the second time it is left out.
    for (auto& record : pending.items())
        if (auto broken = _brokenOff.find(nameOf(record)); broken == _brokenOff.end() || broken->second < patience)
            left.push(record);
    return left;
}

void ActionPlayOwedGames::execute() {
    // As if he had just come and found them here.
    auto found = make<RoomInitVO>();
    // Taking the records empties the list, so the next spin does not find the same games again.
    found->answer = Value::record({{"bonus_pending_data", _games->take()}});
    run(
        ActionList::of<ActionCheckBonusResume>(),
        [this](FlowEnd) {
            result().lineWins.clear();
            actionCompleted();
        },
        found);
}

} // namespace zumo
