/*
 * Keeps a list of listeners for each event type, sorted by priority, and calls them when an event
 * arrives. Adding and removing both go through removeWhere, which first copies a list that a
 * dispatch is walking, so that the walk goes on over the old one. Both lists share the listener
 * objects, so the removed flag still reaches the running dispatch. dispatch opens a round on the
 * event, and deliver makes the calls.
 */
#include "runtime/core/Event.h"

#include "runtime/core/Log.h"

#include <algorithm>
#include <mutex>
#include <set>

namespace zumo {

EventType EventType::named(std::string_view text) {
    static std::mutex mutex;
    static std::set<std::string, std::less<>> texts;
    std::lock_guard lock(mutex);
    auto found = texts.find(text);
    // EventType holds only a view of the text. The elements of a set stay where they are when it
    // grows, so the view remains valid.
    if (found == texts.end()) found = texts.emplace(text).first;
    return EventType(*found, 0);
}

const EventDispatcher::Entry* EventDispatcher::find(EventType type) const {
    if (!_entries) return nullptr;
    for (auto& entry : *_entries)
        if (entry.type == type) return &entry;
    return nullptr;
}

template<class Test>
void EventDispatcher::removeWhere(Entry& entry, Test test) {
    auto unwanted = [&](const std::shared_ptr<detail::Listener>& listener) {
        // A listener whose owner is gone is dropped whatever the test says, so the tests see only
        // listeners with a living owner.
        if (listener->owner && !test(*listener)) return false;
        listener->removed = true;
        return true;
    };
    if (entry.listeners.use_count() > 1) entry.listeners = std::make_shared<detail::Listeners>(*entry.listeners);
    std::erase_if(*entry.listeners, unwanted);
}

void EventDispatcher::add(EventType type, Object& owner, detail::MethodKey method, int priority,
                          std::function<void(Event&)> call) {
    if (!_entries) _entries = std::make_unique<std::vector<Entry>>();
    auto entry = std::ranges::find(*_entries, type, &Entry::type);
    if (entry == _entries->end())
        entry = _entries->insert(_entries->end(), {type, std::make_shared<detail::Listeners>()});

    // Also drops the listeners whose owners are gone, so that a long-lived dispatcher does not collect them.
    removeWhere(*entry, [](const detail::Listener&) { return false; });
    // A function object has the zero key and is added each time; a method that is already known
    // keeps its first priority.
    bool known = method != detail::MethodKey{} && std::ranges::any_of(*entry->listeners, [&](auto& listener) {
                     return listener->method == method && listener->owner.watches(&owner);
                 });
    if (known) return;

    // Finds the first listener of lower priority: with 5, 0, 0 in the list, a new 5 goes second
    // and a new 0 goes last.
    auto place = std::ranges::find_if(*entry->listeners, [&](auto& other) { return other->priority < priority; });
    entry->listeners->insert(place, std::make_shared<detail::Listener>(
                                        detail::Listener{Weak<Object>(&owner), method, std::move(call), priority}));
    onListenerAdded(type);
}

void EventDispatcher::remove(EventType type, const Object* owner, detail::MethodKey method) {
    if (auto* entry = const_cast<Entry*>(find(type)))
        removeWhere(*entry, [&](auto& listener) { return listener.method == method && listener.owner.watches(owner); });
}

void EventDispatcher::removeListeners(EventType type, const Object* owner) {
    if (auto* entry = const_cast<Entry*>(find(type)))
        removeWhere(*entry, [&](auto& listener) { return listener.owner.watches(owner); });
}

void EventDispatcher::removeListeners(const Object* owner) {
    if (!_entries) return;
    for (auto& entry : *_entries) removeWhere(entry, [&](auto& listener) { return listener.owner.watches(owner); });
}

void EventDispatcher::removeAllListeners() {
    if (!_entries) return;
    for (auto& entry : *_entries) removeWhere(entry, [](auto&) { return true; });
}

bool EventDispatcher::hasListener(EventType type) const {
    auto* entry = find(type);
    return entry && std::ranges::any_of(*entry->listeners, [](auto& listener) { return bool(listener->owner); });
}

bool EventDispatcher::dispatch(Event& event) {
    Round round(event);
    return deliver(event, *this);
}

bool EventDispatcher::deliver(Event& event, Object& target) {
    auto* entry = find(event.type());
    if (!entry || entry->listeners->empty()) return false;

    Turn turn;
    Ref<Object> keepSelf(this);
    // This second share makes removeWhere copy the list instead of changing it. From here on entry
    // is left alone, since a listener that adds a new type may move the entries.
    auto listeners = entry->listeners;
    event._round.target = &target;
    event._round.currentTarget = this;
    bool heard = false;
    for (auto& listener : *listeners) {
        if (listener->removed || !listener->owner) continue;
        // Counts even when the listener's method wants another event class and the event passes it
        // by.
        heard = true;
        log::outermost(event.type().text(), [&] { listener->call(event); });
        if (event._round.stoppedNow) break;
    }
    return heard;
}

} // namespace zumo
