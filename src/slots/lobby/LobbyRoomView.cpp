/*
 * Shows one machine's tile and takes the player into that machine. A tile starts with a loading
 * placeholder; when the mediator has loaded the picture, the view fades it in with either a lock
 * or a play button, and unloadIcon() goes back to the placeholder. A tap on the button, or beside
 * it on the tile, ends in onChosen(), which announces the chosen room. A tap on a locked tile
 * makes it shrink briefly and plays a sound.
 */
#include "slots/lobby/LobbyRoomView.h"

#include "runtime/motion/Tween.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/lobby/Layout.h"
#include "slots/player/FreePlaysEvent.h"
#include "slots/toolkit/AnimationsPool.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;

/// x, y, size, width and height of the tile's text.
void addText(Sprite& to, const std::string& text) {
    auto row = SlotViewConfig::row(G::LOBBY_ROOM_TEXTS);
    if (row.size() < 5) return;
    auto field = to.add<TextField>(row[3], row[4], text,
                                   TextStyle{.font = "Futura", .size = row[2], .color = 0xFFFFFF, .bold = true});
    field->setPosition(row[0], row[1]);
    field->setAutoFit(true);
}
} // namespace

// Comes before the other methods, which use both pointers unchecked. The tile does not own config
// and clock, so they have to outlive it.
void LobbyRoomView::init(const ConfigManager& config, Clock& clock) {
    _config = &config;
    _clock = &clock;
    setY(SlotViewConfig::value(G::LOBBY_ROOM_Y_POS));
    showLoading();
}

void LobbyRoomView::showLoading() {
    if (_loading) _loading->cleanUp();
    _loading = make<VistrelSprite>();
    // Index 0 keeps the placeholder behind the picture, which can then fade in over it.
    addChildAt(_loading, 0);
    auto texture = _config->animationsPool->getTexture(defaultIcon());
    // Without the default icon the placeholder stays an empty sprite, as the wheel is placed by
    // the icon's width.
    if (!texture) return;
    _loading->add<Image>(texture)->setAlpha(0.75);
    if (auto wheel = _config->getAnimation("loader_anim")) {
        wheel->setLoop(true);
        wheel->centerPivot();
        wheel->setPosition(std::floor(texture->width() / 2), SlotViewConfig::value(G::LOBBY_ICON_LOADING_ANIM_POS));
        wheel->setScale(0.3);
        _loading->addChild(wheel);
    }
    if (auto plate = _config->getLobbyAnimation("room_locked")) {
        auto place = SlotViewConfig::point(G::LOBBY_ROOM_LOCKED_POS);
        plate->setPosition(place.x, place.y);
        _loading->addChild(plate);
    }
    addText(*_loading, "LOADING...");
}

void LobbyRoomView::addLock(Sprite& to) {
    auto unlockLevel = whole(room["unlock_level"]);
    auto place = SlotViewConfig::point(G::LOBBY_ROOM_LOCKED_POS);
    // Level 12 gives a plate with UNLOCK AT LEVEL 12, and 0 gives COMING SOON. With -1 there is no
    // plate or text, just the padlock.
    if (unlockLevel != -1) {
        if (auto plate = _config->getLobbyAnimation("room_locked")) {
            plate->setPosition(place.x, place.y);
            to.addChild(plate);
        }
        if (unlockLevel >= 0) addText(to, unlockLevel ? fmt::format("UNLOCK AT LEVEL {}", unlockLevel) : "COMING SOON");
    }
    if (auto padlock = _config->animationsPool->getTexture("lobby_icon_lock_0001")) {
        auto image = to.add<Image>(padlock);
        // The padlock stands above the plate's place, whether or not a plate is there. With the
        // place at 354, a padlock 80 high and a scale of 2, y is 354 - 80 - 30 = 244.
        double gap = 15 * SlotViewConfig::value(G::SPRITER_SCALE);
        image->setPosition((_picture->width() - padlock->width()) / 2, place.y - padlock->height() - gap);
    }
}

void LobbyRoomView::showPicture(const Ref<Texture>& picture) {
    // A load can end after the icon was unloaded or the tile cleaned up, and a second picture must
    // not cover the first.
    if (!_wantsPicture || _picture || cleaned()) return;
    _picture = add<VistrelSprite>();
    _picture->add<Image>(picture);
    if (auto band = ribbon.empty() ? nullptr : _config->getAnimation(ribbon)) {
        // The ribbon's middle lies a tenth of the way down: on a picture 300 high, a band of 40
        // starts at 30 - 20 = 10.
        band->setPosition((_picture->width() - band->width()) / 2, _picture->height() * 0.1 - band->height() / 2);
        _picture->addChild(band);
    }
    adorn(*_picture);
    if (locked)
        addLock(*_picture);
    else
        showButton();
    _picture->setAlpha(0);
    // The placeholder stays until the fade is over, or the lobby would show through the half-clear
    // picture.
    animate(*_clock, this, _picture, 0.25, ease::linear).alpha(1).onEnd([this] {
        if (auto loading = std::exchange(_loading, nullptr)) loading->cleanUp();
    });
}

Ref<Animation> LobbyRoomView::playButton() const {
    auto button = _config->getLobbyAnimation("btn_play");
    auto place = SlotViewConfig::point(G::LOBBY_ROOM_PLAY_BTN);
    if (button) button->setPosition(place.x, place.y);
    return button;
}

void LobbyRoomView::showButton() {
    // The former button goes first, so calling this again does not stack two; on a locked tile it
    // just removes the button. The new one goes into the picture if there is one, and so fades and
    // leaves with it.
    if (auto last = std::exchange(_playBtn, nullptr)) last->cleanUp();
    if (locked) return;
    _playBtn = playButton();
    if (!_playBtn) return;
    _playBtn->addListener(Button::TRIGGERED, this, [this](Event&) { dispatchNativeEvent(CHOSEN); });
    (_picture ? *_picture : *this).addChild(_playBtn);
}

void LobbyRoomView::unloadIcon() {
    // Makes showPicture() refuse a picture that is still on its way. The button goes before the
    // picture because it may be its child.
    _wantsPicture = false;
    if (auto button = std::exchange(_playBtn, nullptr)) button->cleanUp();
    if (auto picture = std::exchange(_picture, nullptr)) picture->cleanUp();
    showLoading();
}

void LobbyRoomView::forgetPress() {
    if (_playBtn) _playBtn->forgetPress();
}

bool LobbyRoomView::isTapBesideButton(const TouchEvent& event) const {
    auto* button = _playBtn ? dynamic_cast<const Button*>(&_playBtn->display()) : nullptr;
    // A tap on the button itself is left out, since the button reports that one. Without an
    // enabled button the answer is no.
    return button && button->enabled() && !event.on(*button) && boundsIn(root()).contains(event.touch.at);
}

bool LobbyRoomView::squeeze() {
    // Besides holding back a repeated sound, this protects the tile's place: a squeeze begun
    // halfway through another would take the shifted x and y as home.
    if (_squeeze && _squeeze->running()) return false;
    constexpr double small = 0.95, half = 0.15;
    auto bounds = localBounds();
    // Half of what is lost in size, so the tile shrinks towards its middle. A tile 200 wide
    // becomes 190 and moves right by 5.
    double dx = (1 - small) * bounds.width / 2, dy = (1 - small) * bounds.height / 2;
    _squeeze = make<Timeline>(this);
    _squeeze->then(tween(this, half).scale(small).x(x() + dx).y(y() + dy));
    // x() and y() are read here, before the timeline starts, and so give the place to return to.
    _squeeze->then(tween(this, half).scale(1).x(x()).y(y()));
    _squeeze->start(*_clock);
    return true;
}

void LobbyRoomMediator::onRegister() {
    listenToView(SlotGameEvent::LOAD_REMOTE_RESOURCE, &LobbyRoomMediator::onLoad);
    listenToView(LobbyRoomView::CHOSEN, &LobbyRoomMediator::onChosen);
    listen(LobbySwipeEvent::LOBBY_SWIPE, &LobbyRoomMediator::onSwipe);
    listeners().listen(view(), TouchEvent::TOUCH, &LobbyRoomMediator::onTouch);
}

void LobbyRoomMediator::onLoad() {
    // Before the request, so that a picture delivered at once is not turned away.
    view().expectPicture();
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, text(view().room["lobby_image_id"]),
                             AssetLoaded(this, &LobbyRoomMediator::onPicture),
                             Callback<>(this, &LobbyRoomMediator::onNoPicture));
}

void LobbyRoomMediator::show(Ref<Texture> picture) {
    // Falls back to the default icon when the load brought nothing. If that is missing as well,
    // the placeholder stays.
    if (!picture) picture = config->animationsPool->getTexture(view().defaultIcon());
    if (picture) view().showPicture(picture);
}

void LobbyRoomMediator::onTouch(TouchEvent& event) {
    if (!event.on(view(), TouchPhase::ended) || _swiping) return;
    if (view().isTapBesideButton(event)) return onChosen();
    // The order matters: squeeze() runs just for locked tiles, and its false while still running
    // also keeps the sound from starting again.
    if (!view().locked || !view().squeeze()) return;
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, config->getParam("snd_locked_room"),
                             SoundOptions{.key = "locked_room_buzzer", .volume = 0.8, .interruptible = false});
}

void LobbyRoomMediator::onChosen() {
    // Entering takes the whole lobby away, this tile included.
    const Value room = view().room;
    // The free plays taken along are reported before the click on the room is sent, which is what
    // leads out of the lobby.
    if (auto freePlays = taken->count(); freePlays > 0)
        dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                               make<AMFCallVO>("Inventory.setFreespinCount", make<AMFFreePlayDataVO>(freePlays)));
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::SELECT, SoundOptions{.key = "gameselect"});
    dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, text(room["id"]));
    dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, "MACHINE_ENTER",
                             Value::record({{"machineName", config->getMessageByID(text(room["name_id"]))},
                                            {"coinsBalance", player->coins()}}));
}

} // namespace zumo
