#pragma once

#include "slots/core/FacebookEvent.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/friends/BuddyPictures.h"
#include "slots/player/TakenFreePlays.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Popup.h"
#include "slots/toolkit/MovieclipButton.h"

namespace zumo {

/// The free plays that the player has, as the server lists them: [{room_id, freespin_count}].
class PopupFreeGameParamVO final : public PopupParamVO {
public:
    explicit PopupFreeGameParamVO(Value list = Value::list()) : freeGameArray(std::move(list)) {}
    const Value freeGameArray;
};

/// Which of them, and how many? Then he enters their machine, or picks one in the lobby.
class PopupFreeGame final : public PopupOf<PopupFreeGameParamVO> {
public:
    using PopupOf::PopupOf;
};

/// A number that the player changes with two buttons. It runs ever faster while he holds one.
class CountPicker final : public Object {
public:
    /// `changed` is told with every step which way it went.
    CountPicker(vec::Clip& art, Clock& clock, std::function<void(int by)> changed);

    /// From 1 to this. It begins with all of them, or with as many as are played in a minute or so.
    void setMost(std::int64_t most);
    std::int64_t count() const { return _count; }

private:
    void hold(int direction);
    void letGo();
    void repeat();
    void step(std::int64_t by);
    void showButtons();

    vec::Clip* _art;
    Clock* _clock;
    std::function<void(int)> _changed;
    Ref<MovieclipButton> _minus, _plus;
    std::int64_t _count = 1, _most = 1;
    int _direction = 0; ///< of the button that is held
    double _heldFor = 0;
    Ref<Timer> _repeating;
};

class PopupFreeGameMediator final : public SlotsPopupMediator<PopupFreeGame> {
    void open() override { loadArt(config->getParam("free_game_swf"), "free_game"); }
    void onArt() override;

    void show(std::size_t entry);
    void turn(int by);
    void play();
    void leave();
    void playSound(const char* id, const char* key);
    const Value& entry() const { return view().param().freeGameArray[_entry]; }

    std::size_t _entry = 0;
    Ref<CountPicker> _count;
    Ref<MovieclipButton> _left, _right;
    Ref<ImageHolderVO> _icon;
    Inject<ConfigManager> config;
    Inject<TakenFreePlays> freePlays;
    Inject<BuddyLoadAsset> pictures;
    Inject<Clock> clock;
};

/// What the free plays have won; or what the player gets all the same.
class PopupFreeGameEndParamVO final : public PopupParamVO {
public:
    std::int64_t win = 0;
    bool consolation = false;
};

class PopupFreeGameEnd final : public PopupOf<PopupFreeGameEndParamVO> {
public:
    using PopupOf::PopupOf;
};

class PopupFreeGameEndMediator final : public SlotsPopupMediator<PopupFreeGameEnd> {
    void open() override;
    void onArt() override;
    void share();

    Inject<ConfigManager> config;
    Inject<SlotsPlayer> player;
};

} // namespace zumo
