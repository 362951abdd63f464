#pragma once

#include "runtime/mvc/CommandMap.h"
#include "runtime/mvc/MediatorMap.h"
#include "slots/core/SlotsActor.h"

namespace zumo {

class RoomModel;
class RoomView;
class SlotMainMachineModel;

/// The loop that plays in a room.
struct AmbientLoop {
    static constexpr std::string_view CHANNEL = "room_bg_sound";

    /// Which wins silence it.
    enum class Yields { toAll, toCelebrated, never };

    std::string sound = "bg_loop"; ///< as the room calls it, or its id; a room without it has no music
    std::string key{CHANNEL};
    double volume = 1;
    std::optional<double> quiet{}; ///< from the start of a spin on, when it is to keep out of the way of the reels,
    double idleSeconds = 0;        ///< until none has started for so long
    bool reelsAreHeard = false;    ///< these have loops of their own
    int reelLoops = 5;             ///< so many
    Yields yields = Yields::toAll;
    bool leadsToGames = false; ///< plays on until a bonus game opens, not only until one is won
};

/// Seconds between a reel's stop and the next one's, and the same after the stop button.
struct StopGaps {
    double normal, forced;
};

/// What one machine brings besides the engine's own classes. In place only while its room is open.
///
///     MachineExtension().roomModel<Ext_RG_9_RoomModel>().mediator<Ext_RG_9_ReelWheel, Ext_RG_9_ReelWheelMediator>()
class MachineExtension {
public:
    template<class M>
    MachineExtension& roomModel() {
        static_assert(std::is_base_of_v<RoomModel, M>);
        _roomModel = &classOf<M>();
        return *this;
    }
    template<class V>
    MachineExtension& roomView() {
        static_assert(std::is_base_of_v<RoomView, V>);
        _roomView = &classOf<V>();
        return *this;
    }
    template<class M>
    MachineExtension& machineModel() {
        static_assert(std::is_base_of_v<SlotMainMachineModel, M>);
        _machineModel = &classOf<M>();
        return *this;
    }
    /// Mediators are found by the exact class of their view: also one that a machine only derives needs its line.
    template<class V, class M>
    MachineExtension& mediator() {
        static_assert(std::is_base_of_v<Mediator, M>);
        _mediators.push_back({&classOf<V>(), &classOf<M>()});
        return *this;
    }
    MachineExtension& music(AmbientLoop loop) {
        _music = std::move(loop);
        return *this;
    }
    /// In place of what the room's "spin_speed" says.
    MachineExtension& stopGaps(StopGaps gaps) {
        _stopGaps = gaps;
        return *this;
    }
    /// Nothing sparkles about its wins.
    MachineExtension& calmWins() {
        _winsSparkle = false;
        return *this;
    }
    /// Symbols that win a bonus game do so without a box of light.
    MachineExtension& plainBonuses() {
        _bonusesGlow = false;
        return *this;
    }
    /// Its spins are told as those of a high roller.
    MachineExtension& highRoller() {
        _isHighRoller = true;
        return *this;
    }
    template<class C, class E = Event>
    MachineExtension& command(EventType type) {
        static_assert(std::is_base_of_v<Command, C>);
        _commands.push_back({type, &classOf<C>(), &classOf<E>()});
        return *this;
    }

    // The machine's own, or nothing
    const Class* roomModelClass() const { return _roomModel; }
    const Class* roomViewClass() const { return _roomView; }
    const Class* machineModelClass() const { return _machineModel; }
    const AmbientLoop& music() const { return _music; }
    const std::optional<StopGaps>& stopGaps() const { return _stopGaps; }
    bool isHighRoller() const { return _isHighRoller; }
    bool winsSparkle() const { return _winsSparkle; }
    bool bonusesGlow() const { return _bonusesGlow; }

private:
    friend class SlotRoomExtendedVersions;
    struct ViewMediator {
        const Class* view;
        const Class* mediator;
    };
    struct EventCommand {
        EventType type;
        const Class* command;
        const Class* eventClass;
    };
    const Class* _roomModel = nullptr;
    const Class* _roomView = nullptr;
    const Class* _machineModel = nullptr;
    AmbientLoop _music;
    std::optional<StopGaps> _stopGaps;
    bool _isHighRoller = false;
    bool _winsSparkle = true, _bonusesGlow = true;
    std::vector<ViewMediator> _mediators;
    std::vector<EventCommand> _commands;
};

/// The machines that bring classes of their own, by the key that their rooms name them with ("ext_rg_9"). Each family
/// of machines adds its lines at start-up.
class SlotRoomExtendedVersions final : public SlotsActor {
public:
    void add(std::string key, MachineExtension extension) { _extensions.insert_or_assign(std::move(key), extension); }

    /// Puts a machine's classes in place, and takes away those of the machine before. Unknown keys bring no classes:
    /// the room is played by the engine's own, where reels are heard and no music.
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
