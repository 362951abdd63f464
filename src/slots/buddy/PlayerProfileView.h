#pragma once

#include "slots/core/SlotsPlayer.h"
#include "slots/friends/BuddyPictures.h"

namespace zumo {

/// The panel that all profiles share: a player's figures, his picture, and the gift that he shows.
class PlayerProfileView final : public Object {
public:
    PlayerProfileView(vec::Sprite& art, BuddyLoadAsset& pictures);

    /// What is not known yet stays blank.
    void setProfileGameData(const PlayerProfileVO& player, bool isComplete = true);
    void setGiftIcon(const std::string& assetId) { _gift->show(assetId, *_pictures); }

private:
    Ref<vec::Sprite> _art;
    Ref<BuddyLoadAsset> _pictures;
    Ref<ImageHolderVO> _face, _gift;
};

} // namespace zumo
