#pragma once

#include "runtime/mvc/CommandMap.h"
#include "runtime/mvc/MediatorMap.h"
#include "slots/core/SlotsActor.h"

namespace zumo {

/// What one machine brings besides the engine's own classes. In place only while its room is open.
struct MachineExtension {
    const Class* roomModel = nullptr;    ///< a RoomModel
    const Class* roomView = nullptr;     ///< a RoomView
    const Class* machineModel = nullptr; ///< a SlotMainMachineModel

    struct ViewMediator {
        const Class* view;
        const Class* mediator;
    };
    std::vector<ViewMediator> mediators;

    struct EventCommand {
        EventType type;
        const Class* command;
        const Class* eventClass;
    };
    std::vector<EventCommand> commands;
};

/// The machines that bring classes of their own, by the key that their rooms name them with ("ext_rg_9").
///
/// Each machine's folder adds its line at start-up:
///
///     context.injector().get<SlotRoomExtendedVersions>()->add("ext_rg_9", {.roomModel =
///     &classOf<Ext_RG_9_RoomModel>()});
class SlotRoomExtendedVersions final : public SlotsActor {
public:
    void add(std::string key, MachineExtension extension) { _extensions.insert_or_assign(std::move(key), extension); }

    /// Puts a machine's classes in place, and takes away those of the machine before. Unknown keys bring nothing.
    const MachineExtension& install(const std::string& key);
    void uninstall();
    /// The one in place.
    const MachineExtension& current() const { return _installed; }

private:
    Inject<MediatorMap> _mediators;
    Inject<CommandMap> _commands;
    std::map<std::string, MachineExtension> _extensions;
    MachineExtension _installed;
};

} // namespace zumo
