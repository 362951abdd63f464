#pragma once

#include "slots/core/RemoteCall.h"

namespace zumo {

/// Spins that the player owns and does not pay for. How many he has is known to User, how many he has taken with him
/// to TakenFreePlays.
class FreePlaysEvent final : public GameEvent {
public:
    /// Lets him choose. Data: the server's list of them.
    static constexpr EventType CHOOSE{"FreePlaysEvent.choose"};
    /// The machine has fewer of those that he has taken with him.
    static constexpr EventType COUNT_CHANGED{"HUDUpdateEvent.setFreeGameCountText"};
    /// A machine plays them. Data: their bet on a line, and nothing when they are over.
    static constexpr EventType UPDATE{"FreePlaysEvent.update"};

    using GameEvent::GameEvent;
};

/// He was given some.
class FreePlaysGivenEvent final : public GameEvent {
public:
    static constexpr EventType FREE_PLAY_UPDATE{"FreePlaysEvent.freePlayUpdate"};

    FreePlaysGivenEvent(EventType type, bool choosesNow) : GameEvent(type), choosesNow(choosesNow) {}
    const bool choosesNow; ///< he shall choose among all that he has
};

/// A word about them for the bar under the reels.
class FreePlaysMessageEvent final : public GameEvent {
public:
    static constexpr EventType MESSAGE{"FreePlaysEvent.message"};

    FreePlaysMessageEvent(EventType type, std::string message, bool areActive)
        : GameEvent(type), message(std::move(message)), areActive(areActive) {}
    const std::string message;
    const bool areActive; ///< more of them follow
};

/// Parameters of "Inventory.setFreespinCount": the player takes so many into the next machine.
class AMFFreePlayDataVO final : public AMFDataVO {
public:
    explicit AMFFreePlayDataVO(std::int64_t count) : freeplay_selected(count) {}
    std::int64_t freeplay_selected;

    void fields(Fields& f) override {
        AMFDataVO::fields(f);
        f("freeplay_selected", freeplay_selected);
    }
};

} // namespace zumo
