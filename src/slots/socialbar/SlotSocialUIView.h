#pragma once

#include "runtime/input/Gesture.h"
#include "runtime/motion/Motion.h"
#include "slots/core/GameState.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/core/StartupParams.h"
#include "slots/room/FreeSpins.h"
#include "slots/room/MachineSide.h"
#include "slots/room/SpinEnd.h"
#include "slots/server/SocketEvents.h"
#include "slots/socialbar/FriendProfile.h"
#include "spriter/SpriterMC.h"

#include <deque>

namespace zumo {

/// The players of the room, beside the machine: a list that follows the finger, above it stars for those who win big.
/// Cards tell of gifts. At first only its tab is seen.
class SlotSocialUIView final : public VistrelSprite {
public:
    // On the own channel
    static constexpr EventType SOCIALBAR_BUTTON_CLICKED{"SocialEvent.socialbarButtonClicked"}; ///< it opens or closes
    static constexpr EventType ADD_FRIEND_CLICKED{"SlotSocialUIView.addFriendClicked"};
    static constexpr EventType PROFILE_CLICKED{"SlotSocialUIView.profileClicked"}; ///< a SlotGameEvent; data: the id

    /// `me` is what the player at this device is called.
    void init(const SocialBarSources& sources, Clock& clock, const std::string& me);

    /// Shows these players, who have arrived in this order.
    void update(const Value& players);
    void showStarAnim(std::string_view id);
    /// Now, or after the cards that are still to be read.
    void showGift(const Value& message);
    /// Lets it fade away for a while, or come back.
    void show(bool shown);

    bool isOpen() const { return _isOpen; }
    void toggleBarVisibility();
    void enableProfileClick(bool enabled);
    void enableAddFriendBtn(bool enabled) { _addFriend->setEnabled(enabled); }

private:
    void addTile();
    void arrange();
    void onPan();
    double lowest() const;
    void playGift();
    Ref<Motion> fold(double scale);

    std::optional<SocialBarSources> _sources;
    Clock* _clock = nullptr;
    std::string _me;

    Ref<VistrelSprite> _container; ///< all but the tab
    Ref<Animation> _ground, _addFriend, _tab;
    Ref<VistrelSprite> _listLayer, _list, _tileLayer, _starLayer;
    Ref<PanGesture> _pan;
    Ref<SpriterAnimation> _star; ///< keeps the rig for those that are shown
    std::vector<Ref<FriendProfile>> _tiles;
    std::size_t _withStars = 4; ///< only so many of them
    std::deque<Value> _gifts;   ///< the first is on show
    bool _isOpen = false;
    bool _isFaded = false;
    bool _canTap = false;
};

/// Brings the bar what the server says of the room, and opens the screens for friends.
class SlotSocialUIMediator final : public SlotsMediator<SlotSocialUIView> {
    void onRegister() override;
    void onMessage(SFSExtResponseEvent& message);
    /// The server knows what his spin wins before the reels do, so his own wins wait for its end.
    void showPlayers(bool isSpinOver);
    void onSpinOver();
    void onSeeOthers(SeeOthersEvent& event) {
        view().enableAddFriendBtn(event.on);
        view().enableProfileClick(event.on);
    }
    void onTab();
    void hide(std::string_view holder);
    void comeBack(std::string_view holder);
    void makeWay();
    void onProfile(SlotGameEvent& event);

    Value _players;                      ///< as the server has told them
    std::vector<std::string> _roomUsers; ///< all others, the last first
    Value _ownWins = 0;                  ///< that he has seen on his reels
    bool _isWaiting = false;             ///< for the end of a spin
    NamedLock _hidden;
    Inject<Clock> clock;
    Inject<ConfigManager> config;
    Inject<GiftItems> gifts;
    Inject<BuddyLoadAsset> pictures;
    Inject<StartupParams> parameters;
    Inject<GameState> state;
    Inject<SlotsPlayer> player;
    Inject<MachineSide> side;
    Inject<SpinEnd> spinEnd;
};

} // namespace zumo
