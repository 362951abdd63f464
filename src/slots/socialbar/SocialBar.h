#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

class Context;

/// What rounds that all players of a room play together ask of the bar.
class SocialEvent final : public GameEvent {
public:
    /// The bar makes way for their panels.
    static constexpr EventType SHOW_SOCIAL_UI{"SocialEvent.show_social_ui"};
    /// The round is over and its result has been seen.
    static constexpr EventType POPUP_RESULT_CLOSED{"SocialEvent.popupResultClosed"};

    using GameEvent::GameEvent;
};

/// Who else plays here. To be installed before manners that begin as copies of the newer engine's.
void installSocialBar(Context& context);

} // namespace zumo
