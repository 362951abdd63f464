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

    // The classic engine's
    static constexpr EventType REEL_SPIN{"SlotRoomEvent.reelSpin"};
    static constexpr EventType REEL_CASCADE{"SlotRoomEvent.reelCascade"};
    static constexpr EventType FREE_SPIN_START{"SlotRoomEvent.freeSpinStart"};
    static constexpr EventType FREE_SPIN_COMPLETE{"SlotRoomEvent.freeSpinComplete"};

    using SlotGameEvent::SlotGameEvent;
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
    static constexpr EventType SET_STOP_POSITIONS{"SlotMachineEvent.setStopPositions"};
    static constexpr EventType SPIN_ANIMATION_COMPLETE{"SlotMachineEvent.spinAnimationComplete"};
    static constexpr EventType SKIP_SPIN_STOP{"SlotMachineEvent.skipSpinStop"};
    static constexpr EventType MODEL_UPDATED{"SlotMachineEvent.modelUpdated"};
    /// Takes the machine's view out of the room.
    static constexpr EventType REMOVE_ROOM_MACHINE{"RoomEvent.removeRoomMachine"};

    static constexpr EventType GET_SYMBOLS_VO{"SlotMachineEvent.getSymbolsVO"};
    static constexpr EventType SET_VIEW_VISIBILITY{"SlotMachineEvent.setViewVisiblity"};
    static constexpr EventType ADD_TILE_TO_UPPER_LAYER{"SlotMachineEvent.addTileToUpperLayer"};
    static constexpr EventType REMOVE_TILES_FROM_UPPER_LAYER{"SlotMachineEvent.removeTilesFromUpperLayer"};
    static constexpr EventType REPLACE_REEL_SYMBOLS{"SlotMachineEvent.replaceReelSymbols"};
    static constexpr EventType REPLACE_REEL_SYMBOLS_TEMP{"SlotMachineEvent.replaceReelSymbolsTemp"};
    static constexpr EventType REEL_SYMBOLS_UPDATE{"SlotMachineEvent.reelSymbolsUpdate"};

    static constexpr EventType SET_SYMBOL_WIN_MULTIPLIER_BY_TYPE{"SlotMachineEvent.setSymbolWinMultiplierByType"};
    static constexpr EventType SET_MYSTRY_SYMBOLS{"SlotMachineEvent.setMystrySymbols"};
    static constexpr EventType MYSTRY_SYMBOLS_REVEALED{"SlotMachineEvent.MystrySymbolsRevealed"};
    static constexpr EventType SET_WILDCONVERSION_SYMBOLS{"SlotMachineEvent.setWildConversionSymbols"};
    static constexpr EventType WILDCONVERSION_COMPLETE{"SlotMachineEvent.WildConversionComplete"};
    static constexpr EventType COLUMN_EXPANSION{"SlotMachineEvent.columnExpansion"};
    static constexpr EventType COLUMN_EXPAND_CHECK_DONE{"SlotMachineEvent.columnExpandCheckDone"};
    static constexpr EventType SET_SYMBOL_REPLACEMENT{"SlotMachineEvent.setSymbolReplacement"};
    static constexpr EventType SHOW_ESCALATE_WINNING{"SlotMachineEvent.showEscalateWinning"};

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

/// The room's pay table, which is art of its own.
class PayTableEvent : public GameEvent {
public:
    static constexpr EventType LOAD_PAYTABLE_SWF{"PayTableEvent.loadPaytableswf"};
    static constexpr EventType LOAD_PAYTABLE_SWF_COMPLETE{"PayTableEvent.loadPaytableswfComplete"};
    static constexpr EventType GET_PAYTABLE_SWF{"PayTableEvent.getPaytableswf"};
    static constexpr EventType RECEIVE_PAYTABLE_SWF{"PayTableEvent.receivePaytableswf"};

    using GameEvent::GameEvent;
};

} // namespace zumo
