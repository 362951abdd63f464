#pragma once

#include "slots/core/PopupRequests.h"

namespace zumo {

/// With PopupEvent::BLOCK_POPUPS and UN_BLOCK_POPUPS: blockable popups wait while anybody blocks them. Who does says so
/// by name, and nobody lets them through for another. It ends with the room.
class PopupGateEvent final : public PopupEvent {
public:
    PopupGateEvent(EventType type, std::string_view holder) : PopupEvent(type), holder(holder) {}
    const std::string holder;
};

} // namespace zumo
