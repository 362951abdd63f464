/*
 * Takes events of one type away from the other listeners and dispatches them again in order of
 * arrival. The front of the list stays there while it is worked on, and the trigger removes it and
 * passes the next. The manager owns the queues.
 */
#include "slots/core/EventQueue.h"

#include "slots/core/ApplicationEvent.h"

namespace zumo {

namespace {
constexpr int beforeEveryone = 5000;
// Heard last, so the other listeners finish with the trigger before the next event starts.
constexpr int afterEveryone = -1;
} // namespace

EventQObject::EventQObject(EventType event, EventType trigger) : event(event), trigger(trigger) {
    listen(event, &EventQObject::onEvent, beforeEveryone);
    listen(trigger, &EventQObject::onTrigger, afterEveryone);
}

void EventQObject::onEvent(Event& arrived) {
    // A queue hears its own dispatch, too; without this check the event would be queued again and
    // stopped.
    if (&arrived == _passing) return;
    _pending.emplace_back(&arrived);
    arrived.stopImmediatePropagation();
    if (_pending.size() == 1) pass(_pending.front());
}

void EventQObject::onTrigger() {
    if (_pending.empty()) return;
    _pending.pop_front();
    if (!_pending.empty()) pass(_pending.front());
}

void EventQObject::pass(Ref<Event> next) {
    // Listeners may fire the trigger during the dispatch, which nests another pass; the outer
    // event is put back afterwards.
    auto* outer = std::exchange(_passing, next.get());
    dispatch(*next);
    _passing = outer;
}

void EventQObject::cleanUp() {
    if (cleaned()) return;
    SlotsActor::cleanUp();
    auto waiting = std::exchange(_pending, {});
    // The first has already been passed on.
    if (!waiting.empty()) waiting.pop_front();
    for (auto& next : waiting) dispatch(*next);
}

void EventQManager::onInit() { listen(ApplicationEvent::GAME_RESTARTED, &EventQManager::cleanUp); }

void EventQManager::registerQueue(EventType event, EventType trigger) {
    _queues.push_back(injector().make<EventQObject>(event, trigger));
}

void EventQManager::deRegister(EventType event) {
    auto newest = std::find_if(_queues.rbegin(), _queues.rend(), [&](auto& queue) { return queue->event == event; });
    if (newest == _queues.rend()) return;
    auto queue = *newest;
    // A reverse iterator's base lies one element further on, hence the step.
    _queues.erase(std::next(newest).base());
    queue->cleanUp();
}

void EventQManager::cleanUp() {
    for (auto& queue : std::exchange(_queues, {})) queue->cleanUp();
    SlotsService::cleanUp();
}

} // namespace zumo
