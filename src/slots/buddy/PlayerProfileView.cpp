/*
 * Writes a player's figures into the fields of the panel and shows his picture in a holder that is
 * made once and used again.
 */
#include "slots/buddy/PlayerProfileView.h"

#include "slots/core/Formats.h"
#include "slots/toolkit/MovieclipButton.h"

namespace zumo {

PlayerProfileView::PlayerProfileView(vec::Sprite& art, BuddyLoadAsset& pictures)
    : _art(&art),
      _pictures(&pictures),
      _face(make<ImageHolderVO>(art.find<vec::Sprite>("holder"))),
      _gift(make<ImageHolderVO>(art.find<vec::Sprite>("giftIconHolder"))) {}

void PlayerProfileView::setProfileGameData(const PlayerProfileVO& player, bool isComplete) {
    // Incomplete data blanks the coins, the friends and the two lifetime figures by writing an
    // empty text, so nothing written there before stays; code, level, title and picture are shown
    // either way.
    auto figure = [&](std::int64_t number) { return isComplete ? formatUint(number) : ""; };
    const std::pair<const char*, std::string> fields[] = {
        {"fieldFrndCode", player.friendCode},
        {"fieldLevel", formatUint(whole(player.level))},
        {"fieldTitle", player.levelTitle},
        {"fieldCoins", figure(player.coins)},
        {"fieldTotFrnds", figure(player.totalFriends)},
        {"fieldLifeCoins", figure(player.lifetimeCoinsWon)},
        {"fieldBEP", figure(player.lifetimeBonusGamesPlayed)},
    };
    for (auto& [name, text] : fields) writeOn(*_art, name, text);
    _face->show(player.imageUrl, *_pictures);
}

} // namespace zumo
