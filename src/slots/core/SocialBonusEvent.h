#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// What happens in a round that all players of a room play together.
class SocialBonusEvent final : public SlotGameEvent {
public:
    // Before the play. The seconds until it begins are the data of ROUND_START_TIME.
    static constexpr EventType SOCIAL_ROUND_SHOW_TRIGGER_POPUP{
        "SocialBonusEvent.social_round_show_trigger_popup"}; ///< contract
    static constexpr EventType CLOSE_TRIGGER_POPUP{"SocialBonusEvent.close_trigger_popup"};
    /// The panels come, and the social bar makes way for them.
    static constexpr EventType SHOW_SOCIAL_UI{"SocialBonusEvent.show_social_ui"};
    static constexpr EventType ROUND_START_TIME{"SocialBonusEvent.round_start_time"};
    static constexpr EventType CLOSE_COUNTDOWN_POPUP{"SocialBonusEvent.close_countdown_popup"};

    // Play
    static constexpr EventType ROUND_STARTS_NOW{"SocialBonusEvent.round_starts_now"};
    static constexpr EventType ROUND_TIME_REMAINING{"SocialBonusEvent.round_time_remaining"};
    static constexpr EventType TEAM_STATUS{"SocialBonusEvent.team_status"};
    static constexpr EventType CLAMS_STATUS{"SocialBonusEvent.clams_status"};
    static constexpr EventType MY_TEAM_TOP_PLAYERS{"SocialBonusEvent.my_team_top_players"};
    static constexpr EventType ROUND_ENDS{"SocialBonusEvent.round_ends"};

    /// He has seen the result, or will not see it any more: the room is as always.
    static constexpr EventType SOCIAL_RESULT_POPUP_CLOSED{"SocialBonusEvent.popupResultClosed"};
    /// The room is left: whatever still shows something of the round goes.
    static constexpr EventType DISCONNECT{"SlotsSFSEvent.disconnect_social_round"};

    using SlotGameEvent::SlotGameEvent;
};

/// He takes part, or no longer.
class InRoundEvent final : public SlotGameEvent {
public:
    static constexpr EventType IS_PLAYER_IN_SOCIAL_ROUND{"SocialBonusEvent.isPlayerInSocialRound"};

    InRoundEvent(EventType type, bool isIn) : SlotGameEvent(type), isIn(isIn) {}
    const bool isIn;
};

} // namespace zumo
