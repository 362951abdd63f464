#pragma once

#include "runtime/core/Event.h"
#include "runtime/core/Value.h"

namespace zumo {

/// Base of everything that is said on the context's channel.
///
/// Subclasses carry what they have to say as typed, public fields. data() is for records that come from a server or a
/// settings file and are passed on as they are. An event that was heard may be kept and dispatched again: it keeps its
/// class and its fields.
class GameEvent : public Event {
public:
    explicit GameEvent(EventType type, Value data = {}, bool bubbles = false)
        : Event(type, bubbles), _data(std::move(data)) {}

    const Value& data() const { return _data; }

private:
    Value _data;
};

/// Base of the slots game's own events, and the few that belong to no feature.
class SlotGameEvent : public GameEvent {
public:
    /// A view has built itself; said on its own channel to its mediator.
    static constexpr EventType INIT{"SlotGameEvent.init"};
    static constexpr EventType PLAY_ANIM{"SlotGameEvent.playAnim"};
    static constexpr EventType LOAD_REMOTE_RESOURCE{"SlotGameEvent.loadRemoteResource"};

    /// Waiting until nothing of it is under way, before a room is left: listen for RELEASED, then dispatch KILL.
    static constexpr EventType KILL_ALL_ALIVE_COMMANDS{"SlotGameEvent.killAllAliveCommands"};
    /// Asks those commands to end that agreed to be interrupted.
    static constexpr EventType RELEASE_ALL_ALIVE_COMMANDS{"SlotGameEvent.releaseAllAliveCommands"};
    /// No command of the room is alive.
    static constexpr EventType RELEASED_ALL_ALIVE_COMMANDS{"SlotGameEvent.releasedAllAliveCommands"};

    using GameEvent::GameEvent;
};

/// The 50 ms tick that countdowns, time-outs and queues of the game count.
class GameLoopEvent final : public GameEvent {
public:
    static constexpr EventType TIMER{"GameLoopEvent.timer"};

    explicit GameLoopEvent(EventType type, double time = 0, double passedTime = 0)
        : GameEvent(type), time(time), passedTime(passedTime) {}

    const double time;       ///< client time in milliseconds
    const double passedTime; ///< milliseconds since the tick before
};

} // namespace zumo
