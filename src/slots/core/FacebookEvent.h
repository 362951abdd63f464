#pragma once

#include "slots/core/GameEvent.h"
#include "slots/core/VOBase.h"

namespace zumo {

/// What a player tells his friends about. Each story reads what it needs.
class ShareVO final : public VOBase {
public:
    std::string id;     ///< of the bonus game or the social round, for their pictures
    std::string title;  ///< of the game that was won, or of the reward
    std::string roomId; ///< the machine
    std::int64_t winnings = 0;

    // Of rewards, which the operators think up
    std::string imageUrl;   ///< below the content server's address
    std::string imageTitle; ///< numbers of messages
    std::string imageDesc;
};

/// Asks for something in the social network. Who may not share, or has no account there, is left in peace.
class FacebookEvent final : public GameEvent {
public:
    // Stories for the player's friends. They go out without a further question: whoever asks has asked him.
    static constexpr EventType POST_FEED_BONUS_REQUEST{"FacebookEvent.postFeedBonusRequest"};
    static constexpr EventType POST_FEED_LEVEL_UP_REQUEST{"FacebookEvent.postFeedLevelUpRequest"};
    static constexpr EventType POST_FEED_UNLOCK_LEVEL_REQUEST{"FacebookEvent.postFeedUnlockLevelRequest"};
    static constexpr EventType POST_FEED_FREE_GAME_REQUEST{"FacebookEvent.postFeedFreeGameRequest"};
    static constexpr EventType POST_FEED_REWARD_POPUP_REQUEST{"FacebookEvent.postFeedRewardPopupRequest"};
    static constexpr EventType POST_FEED_TOURNAMENT_REQUEST{"FacebookEvent.postFeedTournamentRequest"};

    /// Shows the game's page there.
    static constexpr EventType LIKE{"FacebookEvent.like"};
    /// Which of his friends there play, too: SlotsPlayer::fbFriends.
    static constexpr EventType GET_FRIENDS{"FacebookEvent.getFriends"};

    explicit FacebookEvent(EventType type, Ref<ShareVO> share = make<ShareVO>())
        : GameEvent(type), share(std::move(share)) {}
    const Ref<ShareVO> share;
};

} // namespace zumo
