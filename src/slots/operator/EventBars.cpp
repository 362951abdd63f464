#include "slots/operator/EventBars.h"

namespace zumo {

void EventBars::postConstruct() { listen(SpecialEventsEvent::MACHINE_DATA, &EventBars::onMachine); }

void EventBars::onMachine(SpecialEventsEvent& event) {
    const MachineSide::Names games{std::string(MachineSide::BONUS_GAME)};
    const MachineSide::Names gamesAndRounds{std::string(MachineSide::BONUS_GAME), std::string(MachineSide::ROUND)};
    show(_challenges, event.data(), SpecialEvent::CHALLENGE_EVENT_KEY, gamesAndRounds);
    show(_hearts, event.data(), SpecialEvent::PUZZLE_EVENT_KEY, gamesAndRounds);
    show(_clovers, event.data(), SpecialEvent::PATRICK_EVENT_KEY, games);
}

template<class View>
void EventBars::show(Weak<View>& bar, const Value& events, std::string_view type, MachineSide::Names makesWayFor) {
    auto event = SpecialEvent::in(events, type);
    if (!event) return;
    if (auto* there = bar.get()) return there->initStatusBar(event->data);
    // A machine without its art for them is a machine all the same.
    log::guarded("EventBars", [&] {
        auto made = make<View>(*_config, *_clock, *event);
        _side->addBar(made, std::move(makesWayFor));
        bar = made;
    });
}

} // namespace zumo
