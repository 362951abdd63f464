/*
 * Shows the friends along the lobby's lower edge as a row of tiles that follows a swipe, inside a
 * drawer that may slide out of sight. On registering, and again after a set time, the ladder's
 * mediator sends a request for the friends; the answer arrives as an event, fills the tiles and
 * starts the loading of gifts and pictures. Tiles are reused by position, so a late image is
 * compared with what its tile wants now before it is shown. The drawer's mediator handles button,
 * dusk and slide, and takes no part in the list.
 */
#include "slots/lobby/FriendsLadder.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/lobby/Layout.h"
#include "slots/toolkit/AnimationsPool.h"
#include "slots/toolkit/TextLine.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;

// Throws when the row is too short, so callers may index up to length - 1 without a check of their
// own.
std::span<const double> rowOf(const LayoutRow& key, std::size_t length) {
    auto row = SlotViewConfig::row(key);
    if (row.size() < length) throw std::logic_error("the layout has no row for the friends in the lobby");
    return row;
}

RowSwipe::Measures measures() {
    auto row = rowOf(G::LOBBY_FRIENDS_LADDER_SWIPE_PAN, 7);
    // The numbers 20, 107, 20 and 160 give a margin of 20, a step of 107 + 20 = 127 and a throw
    // factor of 80. The third tile thus starts at 20 + 2 * 127 = 274.
    return {.margin = row[0], .tile = row[1], .step = row[1] + row[2], .throwFactor = row[6] / 2, .farthestGlide = 9};
}

const char* artOf(const FriendVO& player) {
    // Being offline outweighs the rest, and an app friend who is also a Facebook user gets
    // frnd_online.
    if (!player.isOnline) return "frnd_offline";
    return player.isAppFriend ? "frnd_online" : player.isFacebookUser ? "frnd_playing" : "friends_stranger";
}

constexpr Color dusk = 0x333333;
constexpr double duskAlpha = 0.75, slideTime = 0.2;
/// How far the drawer slides; place, width and height of the dusk over the lobby.
std::span<const double> drawerRow() { return rowOf(G::LOBBY_BOTTOM_UI_HIDE_HEIGHT, 5); }
/// On the screens where the friends are always to be seen they need no button.
bool hidesFriends() { return SlotViewConfig::enabled(G::FLAG_HUD_FRIENDSLADDER_HIEDABLE); }
/// At the lower edge of the screen, while they are up.
double restY() {
    // If the place is at 640 and the screen reaches 30 below the board's height, the drawer rests
    // at 670.
    return SlotViewConfig::point(G::LOBBY_BOTTOM_UI_POS).y + SlotViewConfig::screen().bottom() -
           SlotViewConfig::board().y;
}
} // namespace

void LobbyFriendItem::postConstruct() {
    _ground = add<VistrelSprite>();
    // Touches have to fall through picture and gift to the button in the ground below.
    for (auto* layer : {&_pictureLayer, &_giftLayer}) {
        *layer = add<VistrelSprite>();
        (*layer)->setTouchable(false);
    }
}

void LobbyFriendItem::updateItem(const Ref<Friend>& player, const ConfigManager& config) {
    _player = player;
    auto& vo = player->friendVO();
    showGround(config);
    auto row = rowOf(G::LOBBY_FRIEND_ITEM, 11);
    // Made once, at the first update, and so above the layers. Both fields are 107 - 14 = 93 wide.
    if (!_name) {
        const TextStyle style{.font = "Helvetica", .size = row[2], .color = 0xFFFFFF};
        for (auto [field, y] : {std::pair(&_name, row[3]), std::pair(&_level, row[4])}) {
            *field = addLine(*this, {{row[3], y, measures().tile - row[0], row[1]}, style});
            (*field)->setTouchable(false);
        }
    }
    _name->setText(vo.name);
    _level->setText(vo.isOnline ? "Level " + vo.level : "Offline");
    // A new address brings the default icon until the real picture is loaded; an unchanged one
    // leaves the picture alone. The test for an empty layer covers a first friend without an
    // address, where both strings are equal.
    if (auto& url = player->vo().imageUrl; std::exchange(_picture, url) != url || _pictureLayer->children().empty()) {
        _wantedPicture = url;
        showPicture(config.animationsPool->getTexture("profile_default_icon_0001"));
    }
    if (std::exchange(_giftIcon, vo.giftIconURL) != vo.giftIconURL) showGift(nullptr);
}

void LobbyFriendItem::showGround(const ConfigManager& config) {
    auto* art = artOf(_player->friendVO());
    // The same art keeps its button, so a refreshed list does not replace it under a finger.
    if (std::exchange(_art, art) == art) return;
    _ground->removeChildren();
    _button = config.getLobbyAnimation(art);
    if (!_button) return;
    _button->addListener(Button::TRIGGERED, this, [this](Event&) { dispatchNativeEvent(CHOSEN); });
    _ground->addChild(_button);
}

void LobbyFriendItem::showPicture(const Ref<Texture>& picture) {
    _pictureLayer->removeChildren();
    if (!picture) return;
    auto row = rowOf(G::LOBBY_FRIEND_ITEM, 11);
    auto image = _pictureLayer->add<Image>(picture);
    image->setPosition(row[5], row[6]);
    image->setWidth(row[7]);
    image->setHeight(row[7]);
}

void LobbyFriendItem::showGift(const Ref<Texture>& icon) {
    _giftLayer->removeChildren();
    if (!icon) return;
    auto row = rowOf(G::LOBBY_FRIEND_ITEM, 11);
    auto image = _giftLayer->add<Image>(icon);
    image->setPosition(row[8], row[9]);
    image->setWidth(row[10]);
    image->setHeight(row[10]);
}

void LobbyFriendItem::forgetPress() {
    if (_button) _button->forgetPress();
}

void LobbyFriendsLadder::postConstruct() {
    _ground = add<VistrelSprite>();
    _ground->setTouchable(false);
    auto area = rowOf(G::LOBBY_FRIENDS_LIST, 7);
    // This clear quad lies behind the tiles, so that a finger landing in a gap still touches the
    // ladder.
    auto touched = add<Quad>(area[2], area[3]);
    touched->setPosition(area[0], area[1]);
    touched->setAlpha(0);
    row = add<VistrelSprite>();
    row->setY(area[6]);
}

void LobbyFriendsLadder::init(const ConfigManager& config) {
    auto layout = rowOf(G::LOBBY_FRIENDS_LADDER, 13);
    const auto screen = SlotViewConfig::screen();
    _ground->setX(screen.x);
    _ground->setScaleX(screen.width / SlotViewConfig::board().x);
    // Two copies, as a display object has but one parent. Flipped around its origin, the mirrored
    // half needs twice the width as x: with art 640 wide it sits at 1280 and covers 640 to 1280.
    auto body = config.getLobbyAnimation("fl_2_bg"), mirrored = config.getLobbyAnimation("fl_2_bg");
    if (body && mirrored) {
        mirrored->setScaleX(-1);
        mirrored->setX(2 * body->width());
        _ground->addChild(body);
        _ground->addChild(mirrored);
    }
    // Neighbours overlap by layout[12]. With art 130 wide and an overlap of 2 they start at 0, 128
    // and so on up to 1152, ten in all. The art must be wider than the overlap, or x would not
    // advance.
    for (double x = layout[9]; x < layout[3];) {
        auto tile = config.getLobbyAnimation("fl_tile_bg");
        if (!tile) break;
        tile->setPosition(x, layout[11] - tile->height());
        x += tile->width() - layout[12];
        _ground->addChild(tile);
    }
    if (auto heading = config.getLobbyAnimation("fl_heading_bg")) {
        heading->setY(layout[11] - heading->height());
        _ground->addChild(heading);
    }
}

void LobbyFriendsLadder::show(const Friends& friends, const ConfigManager& config) {
    auto [margin, tile, step, dragFactor, throwFactor, farthest] = measures();
    // Tiles are added but not taken away: after 8 friends, a list of 5 leaves tiles 5 to 7 hidden
    // for later use.
    while (items.size() < friends.size()) {
        auto item = row->add<LobbyFriendItem>();
        item->setX(margin + static_cast<double>(items.size()) * step);
        items.push_back(item);
    }
    shown = friends.size();
    for (std::size_t i = 0; i < items.size(); ++i) {
        items[i]->setVisible(i < shown);
        if (i < shown) log::guarded("LobbyFriendsLadder", [&] { items[i]->updateItem(friends[i], config); });
    }
}

void LobbyFriendsLadderMediator::onRegister() {
    view().init(*config);
    _swipe = make<RowSwipe>(view(), view().row, *clock, measures());
    listeners().listen(*_swipe, RowSwipe::BEGAN, &LobbyFriendsLadderMediator::onSwipe);
    listeners().listen(*_swipe, RowSwipe::RELEASED, &LobbyFriendsLadderMediator::onReleased);
    listeners().listen(view(), DisplayObject::ENTER_FRAME, &LobbyFriendsLadderMediator::onFrame);
    listen(FriendsLadderEvent::FRIENDS_LIST, &LobbyFriendsLadderMediator::onFriends);
    registerToTimer();
    // Comes last, when the swipe and the listeners that an answer needs are in place.
    ask();
}

void LobbyFriendsLadderMediator::ask() {
    // The countdown restarts with the question, not with the answer, so a lost answer does not end
    // the asking.
    _remaining = 1000 * parameters->seconds("ladder_refresh_interval", 60);
    dispatch<FriendsLadderEvent>(FriendsLadderEvent::GET_FRIENDS_LIST);
}

void LobbyFriendsLadderMediator::timerListener(GameLoopEvent& event) {
    _remaining -= event.passedTime;
    if (_remaining <= 0) ask();
}

void LobbyFriendsLadderMediator::onFriends(FriendsLadderEvent& event) {
    // Tiles from this index on are new and get their listener below; older ones have theirs. Going
    // from 3 tiles to 5 friends, these are 3 and 4. The captured reference outlasts growth of the
    // vector, which holds Refs and not the tiles themselves.
    auto before = view().items.size();
    view().show(event.friends, *config);
    _swipe->setCount(view().shown);
    for (std::size_t i = 0; i < view().items.size(); ++i) {
        auto& item = *view().items[i];
        if (i >= before)
            listeners().listen(item.nativeDispatcher(), LobbyFriendItem::CHOSEN,
                               [this, &item](Event&) { onChosen(item); });
        if (i >= view().shown) continue;
        loadGift(item);
        loadPicture(item);
    }
}

void LobbyFriendsLadderMediator::loadPicture(LobbyFriendItem& item) {
    auto url = item.takeWantedPicture();
    // The tile may have passed to another friend, or the friend to another picture, before the
    // load ends; then the result is dropped.
    pictures->load(url, {&item, [&item, url](const Ref<Texture>& picture) {
                             if (item.player()->vo().imageUrl == url) item.showPicture(picture);
                         }});
}

void LobbyFriendsLadderMediator::loadGift(LobbyFriendItem& item) {
    auto icon = item.giftIcon();
    if (icon.empty()) return;
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, icon, AssetLoaded(&item, [&item, icon](const AssetContent& loaded) {
                                 if (item.giftIcon() == icon) item.showGift(loaded.as<Texture>());
                             }));
}

void LobbyFriendsLadderMediator::onChosen(const LobbyFriendItem& item) {
    // A tap on a row in motion does not open a profile.
    if (_swipe->moving()) return;
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "click"});
    dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW,
                              make<BuddyPopupParamVO>(BuddyPopupParamVO::OTHERS_PROFILE, item.player()));
    dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "User profile in Friends ladder");
    dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, "LOBBY_CLICK_FRIEND_PROFILE");
}

void LobbyFriendsLadderMediator::onSwipe() {
    for (auto& item : view().items) item->forgetPress();
}

void LobbyFriendsLadderMediator::onReleased() {
    dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS,
                             _swipe->velocity() < 0 ? "HUD_CLICK_BROWSE_LADDER_LEFT" : "HUD_CLICK_BROWSE_LADDER_RIGHT");
}

/// Only what can be seen is drawn.
void LobbyFriendsLadderMediator::onFrame() {
    const double screen = SlotViewConfig::board().x;
    for (std::size_t i = 0; i < view().shown; ++i) {
        auto& item = *view().items[i];
        double x = view().row->x() + item.x();
        // On a board 1280 wide with the row at 0, tile 9 at 1163 is visible and tile 10 at 1290 is
        // not. Tiles past shown are left out of the loop and stay hidden.
        bool isNear = x > -screen && x < screen;
        if (item.visible() != isNear) item.setVisible(isNear);
    }
}

void FriendsDrawer::postConstruct() {
    auto row = drawerRow();
    // Added before the drawer and thus behind it, so a tap on a friend does not reach the dusk.
    shade = add<Quad>(row[3], row[2] + row[4], dusk);
    shade->setX(row[1]);
    shade->setVisible(false);
    drawer = add<VistrelSprite>();
    drawer->setPosition(SlotViewConfig::point(G::LOBBY_BOTTOM_UI_POS).x, restY() + (hidesFriends() ? row[0] : 0));
    drawer->add<LobbyFriendsLadder>();
}

void FriendsDrawerMediator::onRegister() {
    auto button = hidesFriends() ? config->getAnimation("lobby_fl_btn") : nullptr;
    // Without a button nothing is listened to, and the drawer stays where postConstruct put it.
    if (!button) return;
    button->setY(SlotViewConfig::value(G::LOBBY_FRIENDS_BUTTON));
    button->addListener(Button::TRIGGERED, this, [this](Event&) { toggle(); });
    view().drawer->addChild(button);
    listeners().listen(*view().shade, TouchEvent::TOUCH, &FriendsDrawerMediator::onShade);
}

void FriendsDrawerMediator::onShade(TouchEvent& event) {
    // The dusk is still visible while it fades out; without the test of _isOpen a tap in that time
    // would open the drawer again.
    if (_isOpen && event.on(*view().shade, TouchPhase::ended)) toggle();
}

void FriendsDrawerMediator::toggle() {
    _isOpen = !_isOpen;
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "click"});
    view().parent()->addChild(Ref(&view())); // above what came later
    auto& shade = view().shade;
    shade->setVisible(true);
    shade->setAlpha(_isOpen ? 0 : duskAlpha);
    animate(*clock, this, shade, slideTime).alpha(_isOpen ? duskAlpha : 0).onEnd([this] {
        // Reads _isOpen at the end of the fade, not at its start, so the latest tap decides
        // whether the dusk stays.
        view().shade->setVisible(_isOpen);
    });
    double y = restY();
    animate(*clock, this, view().drawer, slideTime).y(_isOpen ? y : y + drawerRow()[0]);
}

} // namespace zumo
