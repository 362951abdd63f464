#pragma once

#include "slots/core/GameEvent.h"
#include "slots/core/RemoteCall.h"
#include "slots/room/SpinVO.h"

namespace zumo {

/// What starts a bonus game: a win of the spin just made, or what an earlier visit left behind.
struct BonusTrigger final : Object {
    explicit BonusTrigger(Ref<BonusWinVO> win);
    /// Goes on from the server's record of it.
    explicit BonusTrigger(Value record);

    const Ref<BonusWinVO> win; ///< nothing when it is resumed
    const std::string bonusGameId;
    const Value initData;             ///< the server's record of the waiting game, or null
    std::int64_t currentWinnings = 0; ///< when the game begins: another one before it may have added to them
};

/// Asks for a bonus game. Whatever becomes of it, a BonusGameCloseEvent follows, once.
class BonusGameCreateEvent final : public GameEvent {
public:
    static constexpr EventType CREATE{"BonusGameEvent.create"};

    BonusGameCreateEvent(EventType type, Ref<BonusTrigger> trigger) : GameEvent(type), trigger(std::move(trigger)) {}
    const Ref<BonusTrigger> trigger;
};

class BonusGameCloseEvent final : public GameEvent {
public:
    static constexpr EventType CLOSE{"BonusGameEvent.bonusGameClose"};

    explicit BonusGameCloseEvent(EventType type, std::optional<ServerAnswer> answer = {}, Value replay = {})
        : GameEvent(type), answer(std::move(answer)), replay(std::move(replay)) {}
    const std::optional<ServerAnswer> answer; ///< to the game's end; nothing when it was cut off
    const Value replay;                       ///< the server's record of the game that the player has bought again
};

/// Bonus games that take the player elsewhere tell the room's scenery when to change. One that is cut off only closes.
class SceneryEvent final : public GameEvent {
public:
    static constexpr EventType ENTERED_BONUS_GAME{"SceneryEvent.entered.bonus.game"};
    static constexpr EventType LEFT_BONUS_GAME{"SceneryEvent.left.bonus.game"};

    using GameEvent::GameEvent;
};

} // namespace zumo
