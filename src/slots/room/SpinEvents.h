#pragma once

#include "runtime/core/Callback.h"
#include "runtime/display/Sprite.h"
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

    SpinEvent(EventType type, int machineId, Ref<RoomSpinVO> spin = {})
        : GameEvent(type), machineId(machineId), spin(std::move(spin)) {}
    const int machineId;
    const Ref<RoomSpinVO> spin;
};

/// Spins a machine.
class SlotMachinSpinEvent final : public GameEvent {
public:
    static constexpr EventType SPIN{"SlotMachinSpinEvent.spin"};

    SlotMachinSpinEvent(EventType type, int machineId, Ref<RoomSpinVO> settings, Callback<FlowEnd> ended = {})
        : GameEvent(type), machineId(machineId), settings(std::move(settings)), ended(std::move(ended)) {}
    const int machineId;
    const Ref<RoomSpinVO> settings;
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

/// Tells a machine's console what was won, in all, by the spin that it shows.
class UpdateCoinsEvent final : public GameEvent {
public:
    static constexpr EventType UPDATE_COINS{"WinEvent.updateCoins"};
    /// The same of a round that all have played together.
    static constexpr EventType UPDATE_SOCIAL_BONUS_WIN{"WinEvent.updateSocialBonusWin"};

    UpdateCoinsEvent(EventType type, int machineId, std::int64_t totalWin)
        : GameEvent(type), machineId(machineId), totalWin(totalWin) {}
    const int machineId;
    const std::int64_t totalWin;
};

/// Tells the console of free spins how they stand after one of them, or after one fall of its symbols.
class BonusFreeSpinWinEvent final : public GameEvent {
public:
    static constexpr EventType UPDATE{"WinEvent.updateBonusFreeSpinWin"};

    BonusFreeSpinWinEvent(EventType type, int freeSpinCount, std::int64_t bonusWin, bool canUpdateFreeSpinCount = true)
        : GameEvent(type),
          freeSpinCount(freeSpinCount),
          bonusWin(bonusWin),
          canUpdateFreeSpinCount(canUpdateFreeSpinCount) {}
    const int freeSpinCount;           ///< still to be played
    const std::int64_t bonusWin;       ///< by all of them so far
    const bool canUpdateFreeSpinCount; ///< false while the spin is still going on
};

/// Another machine takes the place of this one for a while, or gives it back.
class MachineVisibilityEvent final : public SlotMachineEvent {
public:
    static constexpr EventType SET_VIEW_VISIBILITY{"SlotMachineEvent.setViewVisiblity"};

    MachineVisibilityEvent(EventType type, int machineId, bool visible)
        : SlotMachineEvent(type, machineId), visible(visible) {}
    const bool visible;
};

class ConsoleEvent : public GameEvent {
public:
    /// The machine is there: take bets and lines from the console's record.
    static constexpr EventType INITIALIZE{"ConsoleEvent.initialize"};
    static constexpr EventType DISABLE_AUTO_SPIN{"ConsoleEvent.disableAutoSpin"};
    /// Spins follow by themselves again, from now on.
    static constexpr EventType GO_ON{"ConsoleEvent.goOn"};
    static constexpr EventType DISABLE_FORCE_SPIN_STOP{"ConsoleEvent.disableForceSpinStop"};
    /// A new level brings new bets, which are in the console's record.
    static constexpr EventType CHANGE_BET_DENOMINATION{"ConsoleEvent.changeBetDenomination"};
    /// Carries a ConsoleChangeEvent: another console covers the one that shows.
    static constexpr EventType CHANGE{"ConsoleEvent.change"};
    /// Takes the topmost away again. The room's own stays.
    static constexpr EventType REMOVE{"ConsoleEvent.remove"};
    /// Carries a ConsoleSlideEvent: the room's own goes out of sight, or comes back.
    static constexpr EventType SLIDE{"ConsoleEvent.slide"};

    using GameEvent::GameEvent;
};

class ConsoleChangeEvent final : public ConsoleEvent {
public:
    ConsoleChangeEvent(EventType type, Ref<Sprite> console) : ConsoleEvent(type), console(std::move(console)) {}
    const Ref<Sprite> console;
};

class ConsoleSlideEvent final : public ConsoleEvent {
public:
    ConsoleSlideEvent(EventType type, bool away, double seconds) : ConsoleEvent(type), away(away), seconds(seconds) {}
    const bool away;
    const double seconds;
};

} // namespace zumo
