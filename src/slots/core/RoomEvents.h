#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// The life of a room, from its loading to its clean-up.
class SlotRoomEvent : public SlotGameEvent {
public:
    static constexpr EventType ROOM_LOADING_LOGO_LOAD_COMPLETE{"SlotRoomEvent.roomLoadingLogoLoadComplete"};
    static constexpr EventType ROOM_START_UI_INIT{"SlotRoomEvent.startUiInit"};
    static constexpr EventType ROOM_UI_INIT{"SlotRoomEvent.roomUiInit"};
    static constexpr EventType START_LOGIC_MODULE{"SlotRoomEvent.startLogicModule"};
    static constexpr EventType STOP_LOGIC_MODULE{"SlotRoomEvent.stopLogicModule"};
    static constexpr EventType CLEAN_ROOM_COMPLETED{"SlotRoomEvent.cleanRoomCompleted"};
    static constexpr EventType PRE_CACHE_NEXT_ROOM{"SlotRoomEvent.preCacheNextRoom"};

    using SlotGameEvent::SlotGameEvent;
};

/// How far the loading of a room has come. Whoever begins a stage says so; the loading screen listens.
class RoomLoadEvent final : public GameEvent {
public:
    static constexpr EventType ROOM_LOADING_STAGE{"LoadAssetEventQObject.Stage"};
    enum Stage {
        started,
        screenShown,
        logoLoaded,
        prefetching,
        consoleReady,
        socialBarReady,
        symbolsLoading,
        machineReady
    };

    RoomLoadEvent(EventType type, Stage stage) : GameEvent(type), stage(stage) {}
    const Stage stage;
    /// In per cent, for a bar.
    int progress() const {
        constexpr int percent[] = {0, 10, 20, 35, 40, 63, 70, 100};
        return percent[stage];
    }
};

/// Something that concerns one machine. A room can hold several: who belongs to another must look away.
///
/// What a type has to say beyond its machine stands in a subclass in the folder of whoever says it; data() is for what
/// the server sent.
class SlotMachineEvent : public SlotRoomEvent {
public:
    static constexpr EventType START_SPIN{"SlotMachineEvent.startSpin"};
    static constexpr EventType STOP_SPIN{"SlotMachineEvent.stopSpin"};
    static constexpr EventType FORCE_STOP{"SlotMachineEvent.forceStop"};
    static constexpr EventType SPIN_ANIMATION_COMPLETE{"SlotMachineEvent.spinAnimationComplete"};
    static constexpr EventType MODEL_UPDATED{"SlotMachineEvent.modelUpdated"};
    /// Takes the machine's view out of the room.
    static constexpr EventType REMOVE_ROOM_MACHINE{"RoomEvent.removeRoomMachine"};

    SlotMachineEvent(EventType type, int machineId, Value data = {})
        : SlotRoomEvent(type, std::move(data)), machineId(machineId) {}
    const int machineId;
};

/// What the room's screen is asked for, whichever engine it runs.
class RoomScreenEvent final : public SlotGameEvent {
public:
    static constexpr EventType LOBBY_CLICK{"RoomScreenEvent.lobbyClick"};

    using SlotGameEvent::SlotGameEvent;
};

} // namespace zumo
