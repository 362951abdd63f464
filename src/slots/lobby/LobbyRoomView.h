#pragma once

#include "runtime/motion/Timeline.h"
#include "slots/core/LobbyScreenEvent.h"
#include "slots/player/TakenFreePlays.h"
#include "slots/player/User.h"
#include "slots/settings/ConfigManager.h"
#include "slots/toolkit/Animation.h"

namespace zumo {

/// A machine in the lobby. Holds its picture only while it is near the screen; until then, and until the picture has
/// come, it shows a common one.
class LobbyRoomView : public VistrelSprite {
public:
    /// Said on its own channel when an open machine is chosen.
    static constexpr EventType CHOSEN{"LobbyScreenEvent.lobbyRoomViewClick"};

    /// `room`: its entry in the settings.
    LobbyRoomView(Value room, bool locked) : room(std::move(room)), locked(locked) {}

    void init(const ConfigManager& config, Clock& clock);
    /// Whether its picture has neither been asked for nor shown.
    bool canInitIconLoading() const { return !_wantsPicture; }
    void unloadIcon();
    /// The common one.
    virtual const char* defaultIcon() const { return "room_icon_default_0001"; }
    /// Marks it as asked for.
    void expectPicture() { _wantsPicture = true; }
    void showPicture(const Ref<Texture>& picture);
    bool showsPicture() const { return _picture != nullptr; }
    /// The finger on the play button goes on to move the row: it presses nothing.
    void forgetPress();
    /// Whoever taps the picture of an open machine means its button.
    bool isTapBesideButton(const TouchEvent& event) const;
    /// A locked machine shrinks under the finger and springs back. False while it still does so.
    bool squeeze();

    const Value room;
    const bool locked;
    std::string ribbon; ///< the animation that lies over its picture, if any

protected:
    /// What an open one is chosen with, in its place; nothing when it cannot be.
    virtual Ref<Animation> playButton() const;
    /// What else lies on the picture.
    virtual void adorn(Sprite&) {}
    /// Takes the button anew, also while the picture is on its way.
    void showButton();
    const ConfigManager& config() const { return *_config; }

private:
    void showLoading();
    void addLock(Sprite& to);

    const ConfigManager* _config = nullptr;
    Clock* _clock = nullptr;
    Ref<VistrelSprite> _loading;
    Ref<VistrelSprite> _picture;
    Ref<Animation> _playBtn;
    Ref<Timeline> _squeeze;
    bool _wantsPicture = false;
};

class LobbyRoomMediator : public SlotsMediator<LobbyRoomView> {
public:
    void onRegister() override;

protected:
    virtual void onChosen();

    Inject<ConfigManager> config;

private:
    void onLoad();
    void onPicture(const AssetContent& content) { show(content.as<Texture>()); }
    void onNoPicture() { show(nullptr); }
    /// Without a picture of its own the machine keeps the common one: it can be played all the same.
    void show(Ref<Texture> picture);
    void onSwipe(LobbySwipeEvent& event) { _swiping = event.on; }
    void onTouch(TouchEvent& event);

    bool _swiping = false;
    Inject<Clock> clock;
    Inject<User> player;
    Inject<TakenFreePlays> taken;
};

} // namespace zumo
