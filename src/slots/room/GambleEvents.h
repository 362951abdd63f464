#pragma once

#include "slots/actions/Action.h"
#include "slots/core/GameEvent.h"
#include "slots/core/RemoteCall.h"

#include <optional>

namespace zumo {

/// A win that may be gambled on cards. Without winnings there is none.
struct GambleTriggerVO final : ActionVO {
    explicit GambleTriggerVO(std::int64_t winnings = 0) : winnings(winnings) {}
    const std::int64_t winnings;
};

/// From a win to the cards.
class GambleEvent final : public GameEvent {
public:
    /// Offers a win to the player, or takes the last offer back.
    static constexpr EventType ALLOW_GAMBLE{"GambleEvent.allowGamble"};
    /// He takes the offer.
    static constexpr EventType CLICK{"GambleEvent.click"};
    /// Opens the game. Whatever becomes of it, a GambleEndEvent follows, once.
    static constexpr EventType CREATE{"GambleEvent.create"};

    GambleEvent(EventType type, Ref<GambleTriggerVO> trigger) : GameEvent(type), trigger(std::move(trigger)) {}
    const Ref<GambleTriggerVO> trigger;
};

/// What a card has made of the stake.
class GambleMessageEvent final : public GameEvent {
public:
    static constexpr EventType GAMBLE_MESSAGES{"GambleEvent.gambleMessages"};

    GambleMessageEvent(EventType type, std::string text, std::int64_t totalWins)
        : GameEvent(type), text(std::move(text)), totalWins(totalWins) {}
    const std::string text; ///< nothing when the card was the wrong one
    const std::int64_t totalWins;
};

class GambleEndEvent final : public GameEvent {
public:
    static constexpr EventType GAME_END{"GambleEvent.gameEnd"};

    explicit GambleEndEvent(EventType type, std::optional<ServerAnswer> answer = {})
        : GameEvent(type), answer(std::move(answer)) {}
    const std::optional<ServerAnswer> answer; ///< with the "total_winnings"; nothing when the game was cut off
};

} // namespace zumo
