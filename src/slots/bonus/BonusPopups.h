#pragma once

#include "slots/bonus/BonusReplay.h"
#include "slots/core/FacebookEvent.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/room/SlotRoom.h"
#include "slots/shell/Popup.h"

namespace zumo {

/// Where a bonus game's art wants its figures: text fields by their names, and what to write there, by the names that
/// the popup's record gives them. Rooms name a filler in their settings.
struct BonusFiller {
    std::vector<std::pair<std::string, std::string>> texts;
    /// An intro's second frame is for contests, where nobody asks what is staked; otherwise for a single free spin.
    bool knowsContests = false;
};

/// What comes before or after a bonus game: a part of a file of timeline art, with figures in it.
class BonusPopupVO final : public PopupParamVO {
public:
    std::string assetId;
    std::string part;
    BonusFiller filler;
    Value figures; ///< numbers are written as amounts, texts as they are

    /// Seconds after which a summary goes by itself; 0: it waits for the player.
    std::int64_t leavesAfter = 0;
    Value bonus{};        ///< the server's record of the game, which says whether it can be bought again
    Callback<> collected; ///< the player has seen what he has won, though he does not leave yet
    Value replay{};       ///< of the game that the player has bought here
    Ref<ShareVO> story;   ///< for his friends
};

inline constexpr auto bonusPopupId = "bonus game";

/// How a bonus game is played, and what can be won.
class PopupBonusGameIntro final : public PopupOf<BonusPopupVO> {
public:
    PopupBonusGameIntro() {
        id = bonusPopupId;
        isInterruptable = false;
    }
};

/// What has been won.
class PopupBonusGameSummary final : public PopupOf<BonusPopupVO> {
public:
    PopupBonusGameSummary() {
        id = bonusPopupId;
        isInterruptable = false;
    }
};

class PopupBonusGameIntroMediator final : public SlotsPopupMediator<PopupBonusGameIntro> {
    void open() override;
    void onArt() override;
    Inject<SlotRoom> room;
};

class PopupBonusGameSummaryMediator final : public SlotsPopupMediator<PopupBonusGameSummary> {
    void open() override;
    void onArt() override;
    void onRemove() override;
    /// Who has won, and has friends to tell, may tick a box for that.
    void offerSharing();
    void tellFriends();
    void leave();
    void offerReplay();
    void playAgain();
    void onReplay(const Value& bonus);
    Ref<BonusReplay> _replay;
    bool _shares = false;
    Inject<SlotsPlayer> player;
    Inject<Clock> clock;
};

} // namespace zumo
