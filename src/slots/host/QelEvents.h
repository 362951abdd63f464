#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// What the publisher's host wants to know of the game. Said with or without one: where nobody is, nobody hears it.
class QelGameEvent final : public GameEvent {
public:
    /// Carries one of the three below.
    static constexpr EventType QEL_GAME_EVENT{"QelGameEvent.Qel_Game_Event"};
    static constexpr EventType BET_PLACED{"QelGameEvent.BetPlaced"};
    static constexpr EventType SPIN_WON{"QelGameEvent.SpinWon"};
    static constexpr EventType QEL_EXIT_GAME{"QelGameEvent.QelExitGame"};

    /// The host's player has other tokens now.
    static constexpr EventType UPDATE_TOKENS{"QelGameEvent.UpdateTokens"};
    /// Asks for the host's store; `coins` are what he needs, if that is known.
    static constexpr EventType OPEN_QEL_STORE{"QelGameEvent.OpenQelStore"};

    QelGameEvent(EventType type, EventType what, std::int64_t coins = 0) : GameEvent(type), what(what), coins(coins) {}
    explicit QelGameEvent(EventType type, std::int64_t coins = 0) : QelGameEvent(type, type, coins) {}
    const EventType what;
    const std::int64_t coins;
};

/// The same of what it only counts.
class QelAnalyticsEvent final : public GameEvent {
public:
    static constexpr EventType QEL_ANALYTICS_EVENT{"QelAnalyticsEvent.Qel_Analytics_Event"};
    static constexpr EventType BET_UP{"QelAnalyticsEvent.BET_UP"};
    static constexpr EventType BET_DOWN{"QelAnalyticsEvent.BET_DOWN"};

    QelAnalyticsEvent(EventType type, EventType what, std::int64_t bet) : GameEvent(type), what(what), bet(bet) {}
    const EventType what;
    const std::int64_t bet; ///< on a line
};

} // namespace zumo
