#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// The life of a room, from its loading to its clean-up.
class SlotRoomEvent : public SlotGameEvent {
public:
    static constexpr EventType ROOM_LOADING_LOGO_LOAD_COMPLETE{"SlotRoomEvent.roomLoadingLogoLoadComplete"};
    /// Something that the room cannot do without is not to be had.
    static constexpr EventType ROOM_LOADING_FAILED{"SlotRoomEvent.roomLoadingFailed"};
    static constexpr EventType ROOM_START_UI_INIT{"SlotRoomEvent.startUiInit"};
    static constexpr EventType ROOM_UI_INIT{"SlotRoomEvent.roomUiInit"};
    static constexpr EventType START_LOGIC_MODULE{"SlotRoomEvent.startLogicModule"};
    static constexpr EventType STOP_LOGIC_MODULE{"SlotRoomEvent.stopLogicModule"};
    static constexpr EventType CLEAN_ROOM_COMPLETED{"SlotRoomEvent.cleanRoomCompleted"};
    static constexpr EventType PRE_CACHE_NEXT_ROOM{"SlotRoomEvent.preCacheNextRoom"}; ///< contract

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

    /// `part`: how much of the way from one stage to another is done, from 0 to 1.
    RoomLoadEvent(EventType type, Stage stage, Stage next = started, double part = 0)
        : GameEvent(type), stage(stage), next(next), part(part) {}
    const Stage stage, next;
    const double part;
    /// In per cent, for a bar.
    double progress() const {
        constexpr double percent[] = {0, 10, 20, 35, 40, 63, 70, 100};
        return percent[stage] + part * (percent[next] - percent[stage]);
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
    /// Data: the server's answer to its loading, for those who read more in it than the engine.
    static constexpr EventType STATE_LOADED{"SlotMachineEvent.stateLoaded"};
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

    explicit RoomScreenEvent(EventType type, bool isSent = false) : SlotGameEvent(type), isSent(isSent) {}
    const bool isSent; ///< he has no choice: nobody asks him whether he wants to leave
};

/// What is said in a room of the newer engine.
class RoomEvent : public GameEvent {
public:
    /// Takes the room view off the stage.
    static constexpr EventType REMOVE{"RoomEvent.remove"};
    /// Carries a RoomSwitchEvent: input on or off.
    static constexpr EventType ENABLE_INTERACTION{"RoomEvent.enableInteraction"};
    /// Carries a RoomSwitchEvent.
    static constexpr EventType PLAY_AMBIENT_BG_SOUND{"RoomEvent.playAmbientBGSound"};
    static constexpr EventType SPIN_CLICK_SOUND{"RoomEvent.spinClickSound"};
    static constexpr EventType PAYSHELP_CLICK_SOUND{"RoomEvent.payshelpClickSound"};
    /// The rooms that a new level opens have been announced.
    static constexpr EventType UNLOCK_ROOM_COMPLETE{"RoomEvent.unlockRoomComplete"};
    static constexpr EventType BACK_TO_LOBBY{"RoomEvent.backToLobby"};
    /// The room steps back for its bonus games, and comes forward again.
    static constexpr EventType BEFORE_BONUS_START{"RoomEvent.beforeBonusStart"};
    static constexpr EventType AFTER_BONUS_END{"RoomEvent.afterBonusEnd"};

    using GameEvent::GameEvent;
};

class RoomSwitchEvent final : public RoomEvent {
public:
    RoomSwitchEvent(EventType type, bool on) : RoomEvent(type), on(on) {}
    const bool on;
};

/// A flow of the room could not go on. One answer for all of them: the reels stop, the room is the player's again and
/// he is told; a room that could not even be opened leads back to the lobby.
class RoomFailureEvent final : public RoomEvent {
public:
    static constexpr EventType FAILED{"RoomEvent.failed"};
    static constexpr int wholeRoom = -1;
    static constexpr int gamesWait = -2; ///< nothing is broken, but he has bonus games to play first
    static constexpr int tooLate = -3;   ///< nor here: a contest has not waited for him, and he has been paid back

    RoomFailureEvent(EventType type, int machineId) : RoomEvent(type), machineId(machineId) {}
    const int machineId; ///< the machine that was spinning, or one of these
};

} // namespace zumo
