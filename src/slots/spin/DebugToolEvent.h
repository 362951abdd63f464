#pragma once

#include "slots/core/GameEvent.h"
#include "slots/server/InRoomCall.h"

namespace zumo {

/// Between a spin and the developers' panel that chooses what it comes to.
class DebugToolEvent final : public GameEvent {
public:
    /// The request is about to go out. Who wants something of the spin writes it there.
    static constexpr EventType GET_DATA{"DebugToolEvent.getData"};
    /// Shows the panel, or hides it.
    static constexpr EventType TOGGLE_VIEW_VISIBILITY{"DebugToolEvent.toggleViewVisibility"}; ///< contract

    explicit DebugToolEvent(EventType type, int machineId = -1, Ref<AMFDataInRoomVO> request = {})
        : GameEvent(type), machineId(machineId), request(std::move(request)) {}
    const int machineId;
    const Ref<AMFDataInRoomVO> request;
};

} // namespace zumo
