/*
 * Shows the players of the room in a bar that slides out of a clipped window, and feeds it from
 * the server's messages. The mediator keeps the last list as it was told, writes the player's own
 * wins into a copy and hands that to the view, which fills one tile for each entry. Big wins put a
 * star beside a tile; gifts wait in a queue and are shown as cards one after another. Taps come
 * back as events, on which the mediator asks for the screens. init() must come first, since the
 * other methods use what it builds.
 */
#include "slots/socialbar/SlotSocialUIView.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SocialBonusEvent.h"
#include "slots/friends/BuddyEvents.h"
#include "slots/player/FreePlaysEvent.h"
#include "slots/room/FreeSpins.h"
#include "slots/socialbar/Layout.h"
#include "slots/toolkit/AnimationsPool.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;
// The rig made in init() and the instances in showStarAnim() find each other by this name.
constexpr const char* starRig = "ScStarAnim9898";
constexpr double flipTime = 0.5, readingTime = 1, fadeTime = 0.5, slideTime = 0.3;

// onRegister() makes sure that the row is not empty before anything reads it by index.
std::span<const double> layout() { return SlotViewConfig::row(G::SLOT_SOCIAL_UI_VIEW); }

/// Where something of this width stands in the bar.
double placed(double ground, double width) {
    // With a ground of 200, a width of 100 and 0.5, this gives (200 - 100) * 0.5 = 50: as much
    // room on the left as on the right.
    return (ground - width) * SlotViewConfig::value(SlotViewConfigRoomKeys::SOCIAL_VAULE);
}
} // namespace

// Builds from the outside in: the window clips the container, which slides and folds; the list
// layer can be hidden behind a card; the area clips the list, which scrolls.
void SlotSocialUIView::init(const SocialBarSources& sources, Clock& clock, const std::string& me) {
    _sources.emplace(sources);
    _clock = &clock;
    _me = me;
    auto& config = sources.config;
    auto row = layout();
    auto file = config.getAsset(config.getParam("star_anim"));
    _star = SpriterMCFactory::createSpriterMC(starRig, file ? file->remoteUrl : "",
                                              {.atlas = config.animationsPool->getAtlasPool("star")},
                                              SlotViewConfig::value(G::SPRITER_SCALE));

    _ground = sources.art("social_bar_bg");
    const double width = _ground->width(), height = _ground->height();
    // Sticks out by a tenth on both sides, which leaves room for the stars: a ground of 200 gives
    // x = -20 and a width of 240. The window below has the same overhang, or it would cut this off
    // again.
    const Rectangle listArea{-0.1 * width, row[3], 1.2 * width, height - row[4]};
    auto window = add<VistrelSprite>(); // out of which it slides when it is closed
    window->setClipRect(Rectangle{row[5] + listArea.x, row[6], listArea.width, height});
    _container = window->add<VistrelSprite>();
    // One height below its open place, thus just out of the window. This agrees with _isOpen,
    // which starts as false.
    _container->setPosition(row[5], row[6] + height);
    _container->addChild(_ground);

    _listLayer = _container->add<VistrelSprite>();
    _addFriend = sources.art("btn_invite");
    _addFriend->setPosition(placed(width, _addFriend->width()), row[2]);
    _addFriend->addListener(Button::TRIGGERED, this, [this](Event&) { dispatchNativeEvent(ADD_FRIEND_CLICKED); });
    _listLayer->addChild(_addFriend);
    auto area = _listLayer->add<VistrelSprite>();
    area->setClipRect(listArea);
    // Not seen, but gives the finger something to touch in the gaps between the players.
    auto touched = area->add<Quad>(listArea.width, listArea.height);
    touched->setPosition(listArea.x, listArea.y);
    touched->setAlpha(0);
    _list = area->add<VistrelSprite>();
    _list->setY(listArea.y);
    _tileLayer = _list->add<VistrelSprite>();
    // In the list as well, so that stars scroll with the players and can use the coordinates of
    // the tiles. Without touches, since they lie over the tiles.
    _starLayer = _list->add<VistrelSprite>();
    _starLayer->setTouchable(false);
    _pan = make<PanGesture>(area.get());
    _pan->direction = Gesture::Direction::vertical;
    _pan->addListener(Gesture::STATE, this, &SlotSocialUIView::onPan);

    _tab = sources.art("btn_social_bar");
    _tab->setPosition(row[16], row[17]);
    _tab->addListener(Button::TRIGGERED, this, [this](Event&) {
        // Toggles before it tells, so that whoever hears the event finds the new state in
        // isOpen().
        toggleBarVisibility();
        dispatchNativeEvent(SOCIALBAR_BUTTON_CLICKED);
    });
    // Not in the window, so it neither slides nor gets clipped and can open the bar again.
    addChild(_tab);
}

void SlotSocialUIView::update(const Value& players) {
    const auto count = players.size();
    // Stays so for good, also when others come later.
    if (count < _tiles.size()) _withStars = static_cast<std::size_t>(layout()[11]);
    // A tile belongs to a place in the list, not to a person: entry i fills tile i. So the surplus
    // goes from the end, even if the first player has left.
    while (_tiles.size() > count) {
        _tiles.back()->cleanUp();
        _tiles.pop_back();
    }
    while (_tiles.size() < count) addTile();
    for (std::size_t i = 0; i < count; ++i) _tiles[i]->update(players[i]);
    arrange();
}

void SlotSocialUIView::addTile() {
    auto tile = _tileLayer->add<FriendProfile>(*_sources);
    tile->setX(placed(_ground->width(), tile->width()));
    // New tiles take over what enableProfileClick() was told last.
    tile->setEnabled(_canTap);
    tile->addListener(VistrelInteractiveObject::TRIGGERED, this, [this, tile = tile.get()](Event&) {
        if (_pan->state() == Gesture::State::possible) // else the finger has moved the list
            dispatchNativeEvent<SlotGameEvent>(PROFILE_CLICKED, Value(tile->id()));
    });
    _tiles.push_back(tile);
}

/// Photos stand above drawn faces. The order of arrival stays what it is.
void SlotSocialUIView::arrange() {
    // Runs on through both passes. If only the second of three has a photo, tiles of 100 with a
    // gap of 6 give him 0, the first 106 and the third 212. _tiles itself is not sorted, as
    // update() and showStarAnim() count on its order.
    double y = 0;
    for (bool isPhoto : {true, false})
        for (auto& tile : _tiles) {
            if (tile->isPhoto() != isPhoto) continue;
            tile->setY(y);
            y += tile->height() + layout()[10];
        }
    // A shorter list may end above the bottom of the area; this pulls it down again. Under a
    // finger it is left alone, and onPan() brings it back within its ends on release.
    if (!_pan->touching()) _list->setY(std::max(_list->y(), lowest()));
}

/// Where the list stands when its end is seen.
double SlotSocialUIView::lowest() const {
    auto row = layout();
    if (_tiles.empty()) return row[3];
    // No gap follows the last tile. Five tiles of 100 with gaps of 6 are 524 long; if 380 can be
    // seen, the result is 20 + 380 - 524 = -124. Three tiles (312) fit, and the list stays at 20.
    const double length = static_cast<double>(_tiles.size()) * (_tiles[0]->height() + row[10]) - row[10];
    return row[3] + std::min(0.0, _ground->height() - row[4] - length);
}

void SlotSocialUIView::onPan() {
    using State = Gesture::State;
    const auto state = _pan->state();
    if (state != State::began && state != State::changed && state != State::ended) return;
    auto row = layout();
    // The factors grow with the layout as all numbers do, and so does the speed: once is enough.
    const double speed = _pan->velocity().y, unit = SlotViewConfig::unit();
    // At unit 1, a speed of -1 and a factor of 25 lead from y = 20 to -5.
    const double dragged = _list->y() + speed * row[14] / unit;
    if (state != State::ended) {
        animate(*_clock, this, _list, 0.1, ease::cubicOut).y(dragged); // also beyond its ends
        return;
    }
    // Swings on in the direction of the finger, but not past the ends: -5 - 160 = -165 becomes
    // -124 if that is the lowest place. lowest() is never above row[3], as clamp() requires.
    const double target = std::clamp(dragged + speed * row[15] / unit, lowest(), row[3]);
    // A faster finger gets a longer glide: speed 1 takes 0.7 seconds, 0.2 is raised to 0.3, and 2
    // is cut to 1.2.
    animate(*_clock, this, _list, std::clamp(0.7 * std::abs(speed) / unit, 0.3, 1.2), ease::cubicOut).y(target);
}

void SlotSocialUIView::showStarAnim(std::string_view id) {
    // No star while a card is shown or waiting, or while the bar is faded out. It is dropped, not
    // kept for later.
    if (!_gifts.empty() || _isFaded) return;
    // Counts by arrival, not by the place on the screen, where photos come first.
    auto end = _tiles.begin() + static_cast<std::ptrdiff_t>(std::min(_withStars, _tiles.size()));
    auto winner = std::find_if(_tiles.begin(), end, [&](auto& tile) { return tile->id() == id; });
    if (winner == end) return;
    auto star = SpriterMCFactory::generateInstance(starRig, SlotViewConfig::value(G::SPRITER_SCALE));
    _starLayer->addChild(star);
    star->addListener(SpriterMC::COMPLETE, this, [star = star.get()](Event&) { star->cleanUp(); });
    // The size of the star is needed to place it, so this waits until it is ready. The tile is
    // held by a Ref, since it may be removed in the meantime.
    star->whenReady([star = star.get(), tile = *winner] {
        auto row = layout();
        // Left of the tile and overlapping it by row[12]. For a tile at y = 106, a star 100 high
        // and an offset of 40, y is 106 - 60 + 40 = 86.
        star->setPosition(tile->x() - star->width() + row[12], tile->y() - 0.6 * star->height() + row[13]);
        star->setLoop(false);
        star->play();
    });
}

void SlotSocialUIView::showGift(const Value& message) {
    _gifts.push_back(message);
    // With more than one in the queue a card is already on show, and its end starts the next.
    if (_gifts.size() == 1) playGift();
}

/// The bar turns over, shows the card, and turns back.
void SlotSocialUIView::playGift() {
    if (_isOpen) _tab->setVisible(false);
    auto card = make<SocialBar_Gift>(*_sources, _gifts.front(), _me);
    auto notice = make<Timeline>(this);
    // Four folds of 0.5 seconds and one second to read: 3 seconds for each card.
    notice->then(fold(0));
    // List and card change places while the bar is folded to a line, so the exchange is not seen.
    notice->call([this, card] {
        _container->addChild(card);
        card->setPosition(placed(_ground->width(), card->width()), (_ground->height() - card->height()) / 2);
        _listLayer->setVisible(false);
    });
    notice->then(fold(1)).wait(readingTime).then(fold(0));
    notice->call([this, card] {
        card->cleanUp();
        _listLayer->setVisible(true);
        // The bar may have been faded out since the card began; then the tab stays hidden.
        _tab->setVisible(!_isFaded);
    });
    notice->then(fold(1));
    notice->call([this] {
        // Removed only now, so that the queue is not empty, and no star appears, until the bar has
        // turned back.
        _gifts.pop_front();
        if (!_gifts.empty()) playGift();
    });
    notice->start(*_clock);
}

/// About its middle: to a line, or back.
Ref<Motion> SlotSocialUIView::fold(double scale) {
    // Scaling works from the left edge, so x moves along to keep the middle in place: 200 wide at
    // x = 10, it folds to a line at 10 + 200 / 2 = 110.
    return tween(this, _container, flipTime).scaleX(scale).x(layout()[5] + (1 - scale) * _ground->width() / 2);
}

void SlotSocialUIView::show(bool shown) {
    // Set at once, not after the fade: showStarAnim() and the end of a card ask for it meanwhile.
    _isFaded = !shown;
    if (!shown) _tab->setVisible(false);
    animate(*_clock, this, _container, fadeTime).alpha(shown ? 1 : 0).onEnd([this, shown] {
        _container->setVisible(shown);
        if (shown) _tab->setVisible(true);
    });
}

void SlotSocialUIView::toggleBarVisibility() {
    _isOpen = !_isOpen;
    const double top = layout()[6];
    animate(*_clock, this, _container, slideTime).y(_isOpen ? top : top + _ground->height());
}

void SlotSocialUIView::enableProfileClick(bool enabled) {
    _canTap = enabled;
    for (auto& tile : _tiles) tile->setEnabled(enabled);
}

void SlotSocialUIMediator::onRegister() {
    // Told before the check below, so that it is also sent when there is no bar.
    dispatch<RoomLoadEvent>(RoomLoadEvent::ROOM_LOADING_STAGE, RoomLoadEvent::socialBarReady);
    if (parameters->whole("enable_social_bar") == 0 || layout().empty() || player->host.showsPlayer)
        return view().setVisible(false);
    // Before the listeners, whose handlers use what init() builds.
    view().init({*config, *gifts, *pictures}, *clock, player->vo().name);
    listen(SFSExtResponseEvent::SFS_EXT_RESPONSE, &SlotSocialUIMediator::onMessage);
    // "round" and "free spins" hide the bar independently; it comes back when neither holds it any
    // more.
    listen(SocialBonusEvent::SHOW_SOCIAL_UI, [this](Event&) { hide("round"); });
    listen(SocialBonusEvent::SOCIAL_RESULT_POPUP_CLOSED, [this](Event&) { comeBack("round"); });
    // They are one long spin to the room, and yet end one after another.
    listen(FreePlaysEvent::UPDATE, [this](Event&) { showPlayers(true); });
    listen(freeSpins::START, &SlotSocialUIMediator::makeWay);
    listen(freeSpins::COMPLETE, [this](Event&) { comeBack("free spins"); });
    listen(SeeOthersEvent::ENABLE, &SlotSocialUIMediator::onSeeOthers);
    listenToView(SlotSocialUIView::SOCIALBAR_BUTTON_CLICKED, &SlotSocialUIMediator::onTab);
    listenToView(SlotSocialUIView::PROFILE_CLICKED, &SlotSocialUIMediator::onProfile);
    listenToView(SlotSocialUIView::ADD_FRIEND_CLICKED, [this](Event&) {
        dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, make<BuddyPopupParamVO>(BuddyPopupParamVO::ADD_BUDDIES));
    });
}

void SlotSocialUIMediator::onMessage(SFSExtResponseEvent& message) {
    if (state->isInLobby() || state->isEnteringRoom()) return;
    auto& told = message.data();
    if (message.command == "SocialBar") {
        _players = told["PlayerList"];
        _roomUsers.clear();
        for (auto& one : _players.items())
            if (auto id = text(one["ID"]); id != player->id()) _roomUsers.insert(_roomUsers.begin(), id);
        // During a spin the others' wins are shown at once, but his own stay as he last saw them.
        showPlayers(!spinEnd->isSpinning());
        // However many lists arrive in one spin, only the first asks to be called at its end.
        if (spinEnd->isSpinning() && !std::exchange(_isWaiting, true))
            spinEnd->whenOver({this, &SlotSocialUIMediator::onSpinOver});
    } else if (message.command == "Winnings") {
        if (auto type = text(told["WinType"]); type == "BigWin" || type == "MegaWin")
            view().showStarAnim(text(told["userID"]));
    } else if (message.command == "SocialBar_Gift") {
        view().showGift(told);
    }
}

void SlotSocialUIMediator::showPlayers(bool isSpinOver) {
    // Changes a copy, so that _players keeps what the server said. If it tells 500 during a spin
    // and he has seen 300, 300 is shown; at the end of the spin 500 is taken from _players.
    auto players = _players.clone();
    for (auto one : players.items()) {
        if (text(one["ID"]) != player->id()) continue;
        if (isSpinOver) _ownWins = one["Wins"];
        one.set("Wins", _ownWins);
    }
    view().update(players);
}

void SlotSocialUIMediator::onSpinOver() {
    _isWaiting = false;
    showPlayers(true);
}

void SlotSocialUIMediator::hide(std::string_view holder) {
    _hidden.hold(holder);
    view().show(false);
}

void SlotSocialUIMediator::comeBack(std::string_view holder) {
    _hidden.release(holder);
    if (!_hidden.isHeld()) view().show(true);
}

/// It is closed when it comes back.
void SlotSocialUIMediator::makeWay() {
    hide("free spins");
    if (!view().isOpen()) return;
    view().toggleBarVisibility();
    // Closing it from here sends no SOCIALBAR_BUTTON_CLICKED, so onTab() does not run and the side
    // is told directly.
    side->showBars(MachineSide::SOCIAL_BAR);
}

void SlotSocialUIMediator::onTab() {
    // The view has already toggled: open means opened by this tap.
    if (view().isOpen())
        side->hideBars(MachineSide::SOCIAL_BAR);
    else
        side->showBars(MachineSide::SOCIAL_BAR);
    dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Friends icon");
}

void SlotSocialUIMediator::onProfile(SlotGameEvent& event) {
    auto id = text(event.data());
    auto screen = id == player->id() ? make<BuddyPopupParamVO>(BuddyPopupParamVO::USER_PROFILE)
                                     : make<BuddyPopupParamVO>(BuddyPopupParamVO::OTHERS_PROFILE,
                                                               Friend::createFriendByID(id), _roomUsers);
    dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, screen);
    dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Friend tab social bar");
}

} // namespace zumo
