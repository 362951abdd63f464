#pragma once

#include "slots/core/GameEvent.h"

#include <optional>

namespace zumo {

/// What an answer of the server says of a seasonal event: an entry of its `special_data`.
struct SpecialEvent {
    static constexpr std::string_view CHALLENGE_EVENT_KEY = "challenge";
    static constexpr std::string_view PUZZLE_EVENT_KEY = "puzzle_data";
    static constexpr std::string_view PATRICK_EVENT_KEY = "stpatricks_data";

    Value data;             ///< a copy: whoever shows it may change it
    std::string asset_data; ///< the parameter that names its art

    /// The first of this type, if any.
    static std::optional<SpecialEvent> in(const Value& specialData, std::string_view type);
};

class SpecialEventsEvent : public GameEvent {
public:
    /// A machine was loaded, and these events are on. Data: the list, maybe none.
    static constexpr EventType MACHINE_DATA{"SpecialEventsEvent.machineData"};
    /// Data: the record of the popup that a button of the lobby is to open.
    static constexpr EventType ADD_LOBBY_BTN{"SpecialEventsEvent.addLobbyButton"};
    static constexpr EventType REMOVE_LOBBY_BTN{"SpecialEventsEvent.removeLobbyButton"};
    /// Data: {display_message, coins, challenge_id, is_all_challenge_completed, challenges}.
    static constexpr EventType CHALLENGE_COMPLETED{"SpecialEventsEvent.challengeCompleted"};
    /// The player has won hearts. Data: {hearts_count, hearts_earned, text, seconds_to_display}.
    static constexpr EventType UPDATE_COUNTER{"Valentine2014Event.updateCounter"};
    /// Follows UPDATE_COUNTER when that has been shown.
    static constexpr EventType ANIMATION_COMPLETE{"Valentine2014Event.animtionComplete"};
    /// A task has brought clovers. Data: {clovers, earned_clovers, challenge_id, seconds_to_display}.
    static constexpr EventType CLOVERS_EARNED{"StPatricksEvent.showMessage"};

    using GameEvent::GameEvent;
};

} // namespace zumo
