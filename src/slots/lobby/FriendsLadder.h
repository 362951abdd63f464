#pragma once

#include "runtime/display/TextField.h"
#include "slots/core/StartupParams.h"
#include "slots/friends/BuddyEvents.h"
#include "slots/friends/BuddyPictures.h"
#include "slots/lobby/RowSwipe.h"
#include "slots/settings/ConfigManager.h"
#include "slots/toolkit/Animation.h"

namespace zumo {

/// A friend in the row: picture, name and level, and the gift that he shows. Shows others as time goes by.
class LobbyFriendItem final : public VistrelSprite {
public:
    /// Tapped. On the own channel.
    static constexpr EventType CHOSEN{"LobbyFriendItem.chosen"};

    void postConstruct() override;

    void updateItem(const Ref<Friend>& player, const ConfigManager& config);
    const Ref<Friend>& player() const { return _player; }
    /// The asset of the gift's icon that is wanted now, or "".
    const std::string& giftIcon() const { return _giftIcon; }
    void showGift(const Ref<Texture>& icon);
    void showPicture(const Ref<Texture>& picture);
    /// The address of a picture that is not shown yet, once.
    std::string takeWantedPicture() { return std::exchange(_wantedPicture, {}); }
    /// The finger has moved on.
    void forgetPress();

private:
    void showGround(const ConfigManager& config);

    Ref<Friend> _player;
    std::string _art, _picture, _wantedPicture, _giftIcon;
    // From the back to the front
    Ref<VistrelSprite> _ground, _pictureLayer, _giftLayer;
    Ref<TextField> _name, _level;
    Ref<Animation> _button;
};

/// The friends along the bottom of the lobby, in a row that follows the finger.
class LobbyFriendsLadder final : public VistrelSprite {
public:
    void postConstruct() override;

    /// Draws what lies behind the row.
    void init(const ConfigManager& config);
    /// Shows these, on the tiles that are there already as far as they go.
    void show(const Friends& friends, const ConfigManager& config);

    Ref<VistrelSprite> row;
    std::vector<Ref<LobbyFriendItem>> items; ///< hidden when there are more tiles than friends
    std::size_t shown = 0;

private:
    Ref<VistrelSprite> _ground;
};

/// Asks for the friends now and again, and opens the profile of whoever is tapped.
class LobbyFriendsLadderMediator final : public SlotsMediator<LobbyFriendsLadder> {
public:
    void onRegister() override;

private:
    void ask();
    void onFriends(FriendsLadderEvent& event);
    void onChosen(const LobbyFriendItem& item);
    void onSwipe();
    void onReleased();
    void onFrame();
    void loadGift(LobbyFriendItem& item);
    void loadPicture(LobbyFriendItem& item);
    void timerListener(GameLoopEvent& event) override;

    Ref<RowSwipe> _swipe;
    double _remaining = 0; ///< milliseconds until the next question
    Inject<ConfigManager> config;
    Inject<BuddyLoadAsset> pictures;
    Inject<StartupParams> parameters;
    Inject<Clock> clock;
};

/// Keeps the friends below the screen until their button is tapped. While they are up, nothing else can be used; a tap
/// beside them puts them away.
class FriendsDrawer final : public VistrelSprite {
public:
    void postConstruct() override;

    Ref<Quad> shade;
    Ref<VistrelSprite> drawer;
};

class FriendsDrawerMediator final : public SlotsMediator<FriendsDrawer> {
public:
    void onRegister() override;

private:
    void toggle();
    void onShade(TouchEvent& event);

    bool _isOpen = false;
    Inject<ConfigManager> config;
    Inject<Clock> clock;
};

} // namespace zumo
