#include "slots/spin/SpecialEventActions.h"

#include "slots/core/PlayerEvents.h"
#include "slots/promotions/SpecialEvents.h"

namespace zumo {

namespace {
/// Where symbols fall, a spin may tell how all tasks stand. Otherwise it tells of one that is done.
bool tellsState(const Value& event) {
    auto& data = event["data"];
    return data.isList() || (data.has("challenges") && !data.has("challenge_id"));
}
} // namespace

void ActionCheckPuzzleEvent::execute() {
    auto hearts = SpecialEvent::in(spin().answer["special_data"], SpecialEvent::PUZZLE_EVENT_KEY);
    if (!hearts) return actionCompleted();
    listen(SpecialEventsEvent::ANIMATION_COMPLETE, &ActionCheckPuzzleEvent::actionCompleted);
    // Nobody there to show them, or nobody who tells of it: the player need not wait for that.
    if (!dispatch<SpecialEventsEvent>(SpecialEventsEvent::UPDATE_COUNTER, hearts->data)) return actionCompleted();
    after(3, [this] { actionCompleted(); });
}

void ActionCheckChallengeEvent::execute() {
    auto news = Value::list(), states = Value::list();
    for (auto& event : spin().answer["special_data"].items()) (tellsState(event) ? states : news).push(event);
    if (!states.empty()) dispatch<SpecialEventsEvent>(SpecialEventsEvent::MACHINE_DATA, states);
    std::int64_t coins = 0;
    for (auto& event : news.items()) coins += whole(event["data"]["coins"]);
    if (coins > 0) {
        // The spin's own balance does not hold them yet, that of the next spin does. A bonus game that was resumed has
        // no spin.
        auto& win = spin().win;
        dispatch<CoinsEvent>(win.coins ? CoinsEvent::BALANCE : CoinsEvent::CREDIT, spin().call,
                             win.coins.value_or(0) + coins);
        spin().coinsUpdated = true;
    }
    if (auto challenge = SpecialEvent::in(news, SpecialEvent::CHALLENGE_EVENT_KEY))
        dispatch<SpecialEventsEvent>(SpecialEventsEvent::CHALLENGE_COMPLETED, challenge->data);
    else if (auto clovers = SpecialEvent::in(news, SpecialEvent::PATRICK_EVENT_KEY))
        dispatch<SpecialEventsEvent>(SpecialEventsEvent::CLOVERS_EARNED, clovers->data);
    actionCompleted();
}

} // namespace zumo
