#pragma once

#include "runtime/core/Callback.h"
#include "slots/actions/Flows.h"
#include "slots/core/RoomEvents.h"
#include "slots/room/SpinVO.h"

namespace zumo {

/// From the console to the room, and back when a spin is over.
class SpinEvent final : public GameEvent {
public:
    static constexpr EventType CLICK{"SpinEvent.click"};
    /// The spin is over: go on by yourself, or give the room back to the player.
    static constexpr EventType TRIGGER_AUTO_SPIN{"SpinEvent.triigerAutoSpin"};

    explicit SpinEvent(EventType type, Ref<RoomSpinVO> spin = {}) : GameEvent(type), spin(std::move(spin)) {}
    const Ref<RoomSpinVO> spin;
};

/// Spins a machine.
class SlotMachinSpinEvent final : public GameEvent {
public:
    static constexpr EventType SPIN{"SlotMachinSpinEvent.spin"};

    SlotMachinSpinEvent(EventType type, int machineId, Ref<RoomSpinVO> settings, ActionSwaps swaps = {},
                        Callback<FlowEnd> ended = {})
        : GameEvent(type),
          machineId(machineId),
          settings(std::move(settings)),
          swaps(std::move(swaps)),
          ended(std::move(ended)) {}
    const int machineId;
    const Ref<RoomSpinVO> settings;
    const ActionSwaps swaps;       ///< steps that this spin does another way
    const Callback<FlowEnd> ended; ///< called once; only a completed spin may be followed by the next
};

/// Wins on their way to the machine and the console.
class WinEvent final : public GameEvent {
public:
    static constexpr EventType PLAY_LINE_WIN{"WinEvent.playLineWin"};
    static constexpr EventType STOP_LINE_WIN{"WinEvent.stopLineWin"};
    /// All winning lines at once.
    static constexpr EventType SHOW_SPAGHETTI{"WinEvent.showSpaghetti"};
    static constexpr EventType HIDE_SPAGHETTI{"WinEvent.hideSpaghetti"};

    WinEvent(EventType type, int machineId, std::vector<Ref<WinLineVO>> lines = {})
        : GameEvent(type), machineId(machineId), lines(std::move(lines)) {}
    const int machineId;
    const std::vector<Ref<WinLineVO>> lines;
};

/// Tells the console what was won, in all, by the spin that it shows.
class UpdateCoinsEvent final : public GameEvent {
public:
    static constexpr EventType UPDATE_COINS{"WinEvent.updateCoins"};

    UpdateCoinsEvent(EventType type, std::int64_t totalWin) : GameEvent(type), totalWin(totalWin) {}
    const std::int64_t totalWin;
};

class ConsoleEvent : public GameEvent {
public:
    /// The machine is there: take bets and lines from the console's record.
    static constexpr EventType INITIALIZE{"ConsoleEvent.initialize"};
    static constexpr EventType DISABLE_AUTO_SPIN{"ConsoleEvent.disableAutoSpin"};
    /// A new level brings new bets, which are in the console's record.
    static constexpr EventType CHANGE_BET_DENOMINATION{"ConsoleEvent.changeBetDenomination"};

    using GameEvent::GameEvent;
};

} // namespace zumo
