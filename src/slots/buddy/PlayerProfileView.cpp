#include "slots/buddy/PlayerProfileView.h"

#include "slots/core/Formats.h"
#include "slots/toolkit/MovieclipButton.h"

namespace zumo {

PlayerProfileView::PlayerProfileView(vec::Sprite& art, BuddyLoadAsset& pictures)
    : _art(&art),
      _pictures(&pictures),
      _face(make<ImageHolderVO>(art.find<vec::Sprite>("holder"))),
      _gift(make<ImageHolderVO>(art.find<vec::Sprite>("giftIconHolder"))) {}

void PlayerProfileView::setProfileGameData(const PlayerProfileVO& player) {
    const std::pair<const char*, std::string> fields[] = {
        {"fieldFrndCode", player.friendCode},
        {"fieldLevel", formatUint(whole(player.level))},
        {"fieldTitle", player.levelTitle},
        {"fieldCoins", formatUint(player.coins)},
        {"fieldTotFrnds", formatUint(player.totalFriends)},
        {"fieldLifeCoins", formatUint(player.lifetimeCoinsWon)},
        {"fieldBEP", formatUint(player.lifetimeBonusGamesPlayed)},
    };
    for (auto& [name, text] : fields) writeOn(*_art, name, text);
    _face->show(player.imageUrl, *_pictures);
}

} // namespace zumo
