#pragma once

#include "runtime/net/SocketObject.h"
#include "slots/core/GameEvent.h"

namespace zumo {

/// Sends something to the socket server's game, in the player's room. Dropped while there is no connection.
class SFSExtRequestEvent final : public SlotGameEvent {
public:
    static constexpr EventType MAKE_SFS_EXT_CALL{"SFSExtRequestEvent.make_sfs_ext_call"};

    SFSExtRequestEvent(EventType type, std::string command, Value object = Value::record(), SocketTypes types = {})
        : SlotGameEvent(type, std::move(object)), command(std::move(command)), types(std::move(types)) {}
    const std::string command;
    const SocketTypes types; ///< where a number is a long, however small it is
};

/// Word from there, for whoever knows the command. What it says is in data().
class SFSExtResponseEvent final : public SlotGameEvent {
public:
    static constexpr EventType SFS_EXT_RESPONSE{"SFSExtResponseEvent.SFSExtResp"};
    /// The reels are to stop here, before the spin's answer is in. Data: the "positions".
    static constexpr EventType STOP_POSITIONS{"SlotsMachineEvent.cascade_stop_position_fetched"};

    SFSExtResponseEvent(EventType type, std::string command, Value object)
        : SlotGameEvent(type, std::move(object)), command(std::move(command)) {}
    const std::string command;
};

} // namespace zumo
