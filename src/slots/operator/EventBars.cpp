#include "slots/operator/EventBars.h"

namespace zumo {

void EventBars::postConstruct() { listen(SpecialEventsEvent::MACHINE_DATA, &EventBars::onMachine); }

void EventBars::onMachine(SpecialEventsEvent& event) {
    show(_challenges, event.data(), SpecialEvent::CHALLENGE_EVENT_KEY);
    show(_hearts, event.data(), SpecialEvent::PUZZLE_EVENT_KEY);
    show(_clovers, event.data(), SpecialEvent::PATRICK_EVENT_KEY);
}

template<class View>
void EventBars::show(Weak<View>& bar, const Value& events, std::string_view type) {
    auto event = SpecialEvent::in(events, type);
    if (!event) return;
    if (auto* there = bar.get()) return there->initStatusBar(event->data);
    // A machine without its art for them is a machine all the same.
    log::guarded("EventBars", [&] {
        auto made = make<View>(*_config, *_clock, *event);
        _side->addBar(made, {std::string(MachineSide::BONUS_GAME), std::string(MachineSide::ROUND)});
        bar = made;
    });
}

void ShowTaskCommand::execute() {
    constexpr double glance = 2; // seconds, half of them until the message is there
    expectAnswer();
    clock->after(glance, this, [this] { answerArrived(); });
}

} // namespace zumo
