#pragma once

#include "slots/core/GameState.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/StartupParams.h"
#include "slots/friends/BuddyEvents.h"
#include "slots/friends/BuddyPictures.h"
#include "slots/hud/HUDBadge.h"
#include "slots/hud/HUDCollectBonus.h"
#include "slots/toolkit/VistrelButton.h"

namespace zumo {

/// The player's face, and in its corner the gift that he shows. A tap opens his profile.
class HUDProfile final : public HUDCompBase {
public:
    explicit HUDProfile(std::string pictureUrl) : _pictureUrl(std::move(pictureUrl)) {}
    void createComps(const ConfigManager& config, Clock& clock) override;
    void setEnabled(bool enabled) override { _tap->setEnabled(enabled); }
    void loadPicture(BuddyLoadAsset& pictures) {
        if (_picture) _picture->show(_pictureUrl, pictures);
    }
    /// Nothing takes it away.
    void showGift(const Ref<Texture>& icon);

private:
    std::string _pictureUrl;
    Ref<PictureHolder> _picture; ///< nothing for who has none
    Ref<Image> _gift;
    Ref<VistrelButton> _tap;
};

/// Takes the gift away when its time is over. One more of its kind may have come since, and lengthened that.
class HUDProfileMediator final : public SlotsMediator<HUDProfile> {
public:
    void onRegister() override;

private:
    void onInit();
    void onGift();
    void timerListener(GameLoopEvent& event) override;
    void onGifts(const Value& rows);

    std::int64_t _ends = 0; ///< by the clock on the wall, in milliseconds
    std::string _icon;      ///< the asset that is shown, or on its way
    Inject<User> player;
    Inject<BuddyLoadAsset> pictures;
};

/// The way to the inbox, with the number of those who wait for an answer.
class HUDEmail final : public HUDCompBase {
public:
    void createComps(const ConfigManager& config, Clock& clock) override;
    void setNotificationCount(std::int64_t count) { _badge->show(count); }

private:
    Ref<HUDBadge> _badge;
};

/// Asks for the number again and again, but not while the player is looking at his inbox.
class HUDEmailMediator final : public SlotsMediator<HUDEmail> {
public:
    void onRegister() override;

private:
    void ask();
    void onCount() { view().setNotificationCount(player->vo().emailNotificationCount); }
    void onPause(BSGet<bool>& event);
    void timerListener(GameLoopEvent& event) override;

    double _remaining = 0; ///< milliseconds
    Inject<User> player;
    Inject<StartupParams> parameters;
};

} // namespace zumo
