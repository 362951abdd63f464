/*
 * Puts one machine's mediators and commands into the shared maps while its room is open and takes
 * them out again. What install() really mapped is kept in _installed, so uninstall() removes just
 * that and leaves the mappings of others alone.
 */
#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

const MachineExtension& SlotRoomExtendedVersions::install(const std::string& key) {
    // Must come before the has() checks below, or classes of the machine before would count as
    // somebody else's and be left out.
    uninstall();
    auto found = _extensions.find(key);
    if (found == _extensions.end()) return _installed.music({.sound = "", .reelsAreHeard = true});
    // What others have mapped already stays theirs, also afterwards.
    auto extension = found->second;
    // Filters a copy; the registered extension stays whole for the next install.
    std::erase_if(extension._mediators, [this](auto& pair) { return _mediators->has(*pair.view); });
    std::erase_if(extension._commands,
                  [this](auto& entry) { return _commands->has(entry.type, *entry.command, *entry.eventClass); });
    for (auto& pair : extension._mediators) _mediators->map(*pair.view, *pair.mediator);
    for (auto& entry : extension._commands) _commands->map(entry.type, *entry.command, *entry.eventClass);
    _installed = std::move(extension);
    return _installed;
}

void SlotRoomExtendedVersions::uninstall() {
    for (auto& pair : _installed._mediators) _mediators->unmap(*pair.view);
    for (auto& entry : _installed._commands) _commands->unmap(entry.type, *entry.command, *entry.eventClass);
    _installed = {};
}

} // namespace zumo
