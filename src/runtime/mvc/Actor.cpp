/*
 * Keeps each dispatcher once, so that clear() can remove the owner's listeners from those still
 * alive.
 */
#include "runtime/mvc/Actor.h"

#include <algorithm>

namespace zumo {

void EventMap::remember(EventDispatcher& dispatcher) {
    // Dead entries go first, or they would pile up.
    std::erase_if(_dispatchers, [](auto& known) { return !known; });
    if (std::ranges::none_of(_dispatchers, [&](auto& known) { return known == &dispatcher; }))
        _dispatchers.emplace_back(&dispatcher);
}

void EventMap::clear() {
    for (auto& dispatcher : _dispatchers)
        if (auto* known = dispatcher.get()) known->removeListeners(_owner);
    _dispatchers.clear();
}

} // namespace zumo
