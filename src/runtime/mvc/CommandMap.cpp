/*
 * Turns events into commands: a mapping registers a listener on the bus, and when an event of a
 * fitting class arrives, answer() has the injector make the command, hands it the event and
 * performs it. A command that has to outlast perform() enters the map's list with detain() and
 * leaves it with release().
 */
#include "runtime/mvc/CommandMap.h"

#include "runtime/core/Log.h"

#include <algorithm>

namespace zumo {

void Command::detain() {
    auto* map = _map.get();
    if (map && std::ranges::none_of(map->_detained, [this](auto& other) { return other == this; }))
        map->_detained.emplace_back(this);
}

void Command::release() {
    if (auto* map = _map.get()) std::erase_if(map->_detained, [this](auto& other) { return other == this; });
}

void CommandMap::map(EventType type, const Class& command, const Class& eventClass, bool oneShot) {
    // The one-shot flag is not compared: mapping the same three again leaves the first flag in
    // force.
    if (has(type, command, eventClass)) return;
    auto mapping = make<Mapping>(type, command, eventClass, oneShot);
    _mappings.push_back(mapping);
    // The mapping owns its listener: dropping it is enough to unmap.
    _bus->addListener(type, mapping.get(), [this, mapping = mapping.get()](Event& event) { answer(*mapping, event); });
}

void CommandMap::unmap(EventType type, const Class& command, const Class& eventClass) {
    std::erase_if(_mappings, [&](auto& mapping) {
        return mapping->type == type && mapping->command == command && mapping->eventClass == eventClass;
    });
}

bool CommandMap::has(EventType type, const Class& command, const Class& eventClass) const {
    return std::ranges::any_of(_mappings, [&](auto& mapping) {
        return mapping->type == type && mapping->command == command && mapping->eventClass == eventClass;
    });
}

void CommandMap::unmapAll() { _mappings.clear(); }

void CommandMap::answer(Mapping& mapping, Event& event) {
    if (!mapping.eventClass.isBaseOf(event)) return;
    // Erasing the mapping below could drop the last reference to it while its command is still
    // needed.
    Ref<Mapping> keep(&mapping);
    // Before the run, so that a command sending the same event does not set itself off again.
    if (mapping.oneShot) std::erase(_mappings, keep);
    run(mapping.command, event);
}

void CommandMap::run(const Class& commandClass, Event& event) {
    auto command = cast<Command>(_injector->make(commandClass));
    if (!command) throw std::logic_error(std::string(commandClass.name()) + " is not a command");
    // Both are set before perform(), since detain() does nothing without the map.
    command->_event = Ref<Event>(&event);
    command->_map = Weak<CommandMap>(this);
    command->perform();
}

} // namespace zumo
