#pragma once

#include "runtime/core/Callback.h"
#include "runtime/display/Geometry.h"
#include "slots/core/GameEvent.h"

namespace zumo {

/// Between the first screen and whoever brings the game up behind it.
class PreloaderEvent final : public GameEvent {
public:
    static constexpr EventType LOADED{"PreloaderEvent.loaded"}; ///< contract
    static constexpr EventType FACEBOOK_LOGIN{"PreloaderEvent.facebookLogin"};
    static constexpr EventType GUEST_LOGIN{"PreloaderEvent.guestLogin"};
    static constexpr EventType FACEBOOK_MERGE_OKAY{"PreloaderEvent.facebookMergeOkay"};
    static constexpr EventType FACEBOOK_MERGE_CANCEL{"PreloaderEvent.facebookMergeCancel"};
    static constexpr EventType SHOW_LOADING_ANIMATION{"PreloaderEvent.showLoadingAnimation"};
    static constexpr EventType SHOW_LOADING_BAR{"PreloaderEvent.showLoadingBar"};
    static constexpr EventType SHOW_LOGIN_BUTTONS{"PreloaderEvent.showLoginButtons"};
    /// Data: `no_internet`, or `app_maintenance` or `app_update` with `title_text`, `body_text`, `button_text`.
    static constexpr EventType SHOW_MESSAGE_BOX{"PreloaderEvent.showMessageBox"};
    /// Carries a MergePromptEvent.
    static constexpr EventType SHOW_MERGE_PROMPT{"PreloaderEvent.showMergePrompt"};
    static constexpr EventType COMPLETE{"PreloaderEvent.complete"};

    using GameEvent::GameEvent;
};

/// Asks whether the guest's account shall be merged into the social one.
class MergePromptEvent final : public GameEvent {
public:
    MergePromptEvent(EventType type, Callback<bool> answered) : GameEvent(type), answered(std::move(answered)) {}
    const Callback<bool> answered; ///< told whether the player agreed
};

/// Asks for a login. `answered` is told whether the server let the player in.
class UserLoginEvent final : public SlotGameEvent {
public:
    static constexpr EventType MAKE_GUEST_LOGIN{"UserLoginEvent.makeGuestLogin"};
    static constexpr EventType MAKE_FB_LOGIN{"UserLoginEvent.makeFbLogin"};
    static constexpr EventType MAKE_QEL_LOGIN{"UserLoginEvent.makeQelLogin"}; ///< whom the publisher's host names

    UserLoginEvent(EventType type, Callback<bool> answered, bool linkAccount)
        : SlotGameEvent(type), answered(std::move(answered)), linkAccount(linkAccount) {}
    const Callback<bool> answered;
    const bool linkAccount; ///< also link the device's guest account
};

/// Which screen is up, and what lies over it.
class GameUIEvent : public SlotGameEvent {
public:
    static constexpr EventType SHOW_LOBBY{"GameUIEvent.showLobby"};
    static constexpr EventType SHOW_ROOM{"GameUIEvent.showRoom"};
    static constexpr EventType LEAVE_ROOM{"GameUIEvent.leaveRoom"};
    /// The room's view is there, still hidden.
    static constexpr EventType INIT_ROOM_VIEW{"GameUIEvent.initRoomView"};
    static constexpr EventType SHOW_WAITING_SCREEN{"GameUIEvent.showWaitingScreen"};
    static constexpr EventType CLEAR_WAITING_SCREEN{"GameUIEvent.clearWaitingScreen"};

    explicit GameUIEvent(EventType type, std::string roomId = {}) : SlotGameEvent(type), roomId(std::move(roomId)) {}
    const std::string roomId; ///< of the room that is shown or left
};

/// Takes the player into a machine from wherever he is, also out of another.
class JoinRoomEvent final : public GameEvent {
public:
    static constexpr EventType JOIN{"JoinRoomEvent.join"};

    JoinRoomEvent(EventType type, std::string id, int sfsRoomId = -1)
        : GameEvent(type), id(std::move(id)), sfsRoomId(sfsRoomId) {}
    const std::string id;
    const int sfsRoomId; ///< where a friend plays, at the socket server; -1: any room of the machine
};

/// Asks the top bar to let the player do things, or not.
class HUDUpdateEvent final : public SlotGameEvent {
public:
    /// 1: all buttons but the first can be pressed; 0: none of them.
    static constexpr EventType SET_STATE{"HUDUpdateEvent.setstate"};
    static constexpr EventType ENABLE_BACK_TO_LOBBY{"HUDUpdateEvent.enable_back_to_lobby"};
    static constexpr EventType ENABLE_FREE_GAME{"HUDUpdateEvent.enable_free_game"};

    HUDUpdateEvent(EventType type, std::int64_t newValue) : SlotGameEvent(type), newValue(newValue) {}
    const std::int64_t newValue;
};

/// Lets coins fly from somewhere, in the units of the layout, to the balance in the top bar.
class FlyCoinsEvent final : public SlotGameEvent {
public:
    static constexpr EventType FLY{"FlyCoinsEvent.fly"};

    FlyCoinsEvent(EventType type, Point from, int count = 10) : SlotGameEvent(type), from(from), count(count) {}
    const Point from;
    const int count;
};

/// Celebrates a win over the whole screen. Dispatched as SlotGameEvent::PLAY_ANIM.
class PlayAnimEvent final : public SlotGameEvent {
public:
    static constexpr std::string_view BIG_WIN = "BIG_WIN";
    static constexpr std::string_view MEGA_WIN = "MEGA_WIN";

    PlayAnimEvent(EventType type, std::string_view animation, std::int64_t newValue, Callback<> ended)
        : SlotGameEvent(type), animation(animation), newValue(newValue), ended(std::move(ended)) {}
    const std::string animation;
    const std::int64_t newValue; ///< what the counter runs up to, from 0
    const Callback<> ended;      ///< called once, when the celebration is over or cannot be shown
};

/// Settings and the art that they ask for have arrived.
class ConfigManagerEvent final : public SlotGameEvent {
public:
    static constexpr EventType MAIN_CONFIG_FILE_LOADED{"ConfigManagerEvent.mainConfigFileLoaded"}; ///< contract
    static constexpr EventType MAIN_CONFIG_LOAD_COMPLETE{"ConfigManagerEvent.mainConfigLoadComplete"};
    /// Data: the room's id.
    static constexpr EventType ROOM_CONFIG_FILE_LOAD{"ConfigManagerEvent.roomConfigFileLoad"};
    static constexpr EventType ROOM_CONFIG_LOAD_COMPLETE{"ConfigManagerEvent.roomConfigLoadComplete"}; ///< contract
    /// The room is built and can be shown.
    static constexpr EventType ROOM_LOAD_COMPLETE{"ConfigManagerEvent.roomLoadComplete"};

    using SlotGameEvent::SlotGameEvent;
};

} // namespace zumo
