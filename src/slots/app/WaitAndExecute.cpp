/*
 * Keeps a list of callbacks, each with the events it still lacks. Arriving events are struck off
 * in heard(), and onTick() calls those that lack nothing more.
 */
#include "slots/app/WaitAndExecute.h"

#include "slots/core/ApplicationEvent.h"

namespace zumo {

void WaitAndExecuteManager::postConstruct() {
    listen(GameLoopEvent::TIMER, &WaitAndExecuteManager::onTick);
    listen(ApplicationEvent::GAME_RESTARTED, &WaitAndExecuteManager::onRestart);
}

void WaitAndExecuteManager::add(const std::vector<EventType>& events, Callback<> then) {
    // After everybody else: what they do about the event is part of what is being waited for.
    for (auto event : events) listen(event, &WaitAndExecuteManager::heard, -1);
    _waits.push_back({events, std::move(then)});
}

// One event serves all waits at once, and it removes each entry of its type, so an event listed
// twice in a wait need come only once.
void WaitAndExecuteManager::heard(Event& event) {
    for (auto& wait : _waits) std::erase(wait.missing, event.type());
}

void WaitAndExecuteManager::onTick() {
    // The finished waits move to a list of their own before the first call, because a callback may
    // add new waits or cause a restart that clears _waits. The successor is taken before the
    // splice, which moves the node to the other list.
    std::list<Wait> ready;
    for (auto wait = _waits.begin(); wait != _waits.end();) {
        auto next = std::next(wait);
        if (wait->missing.empty()) ready.splice(ready.end(), _waits, wait);
        wait = next;
    }
    for (auto& wait : ready) log::guarded("WaitAndExecuteManager", [&] { wait.then(); });
}

} // namespace zumo
