/*
 * Builds the bar at the top of the screen and turns taps on it into requests to the rest of the
 * game. HUDView::init picks the components by the player's host and the layout, then builds each
 * one and sends it INIT. Components only say a HUDEvent; HUDMediator hears them all in onHudEvent
 * and decides what follows. In the other direction the mediator listens for changes of the
 * player's model and the screens and hands them to the components. Leaving a machine takes two
 * steps, with touches locked in between.
 */
#include "slots/hud/HUDView.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/Formats.h"
#include "slots/core/LobbyScreenEvent.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/hud/HUDFreeGame.h"
#include "slots/hud/HUDFriends.h"
#include "slots/hud/Layout.h"
#include "slots/popups/PopupOptions.h"
#include "slots/settings/OptionsEvent.h"
#include "slots/toolkit/AnimationsPool.h"
#include "slots/toolkit/FlyingCoins.h"
#include "slots/toolkit/TextLine.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;
constexpr double hostScale = 0.7; // of the buttons that a publisher's player has beside the store's
// Names the touch lock that onHudEvent sets and leaveRoom releases; both must use the same key.
constexpr auto lobbyButton = "lobby button";
} // namespace

void HUDCoinsBar::createComps(const ConfigManager& config, Clock& clock) {
    _clock = &clock;
    auto place = SlotViewConfig::point(G::HUD_CASH_BTN);
    // The art and the number become children of this object, so a tap on either counts as a tap on
    // the bar. It is made even if the art is missing.
    _bar = add<VistrelInteractiveObject>();
    _bar->addListener(VistrelInteractiveObject::TRIGGERED, this, [this](Event&) { say(HUDEvent::COINS_BUY_CLICKED); });
    if (auto art = config.getAnimation("hud_cash")) {
        art->setPosition(place.x, place.y);
        _bar->addChild(art);
    }
    auto row = SlotViewConfig::row(G::HUD_CASH_BTN_TEXT);
    if (row.size() < 5) throw std::logic_error("the layout has no row for the balance");
    bool newer = SlotViewConfig::enabled(G::FLAG_HUD_NEWLAYOUT);
    // The line is raised by 0.3 of its height: one 40 high stands 12 above the place in the row.
    _amount = addLine(*_bar, {{row[0], row[1] - 0.3 * row[4], row[3], row[4]},
                              {.font = "FuturaCondensedBold", .size = row[2], .color = newer ? 0xFFFFFFu : 0xFFFF00u}});
}

void HUDCoinsBar::show(double coins) { _amount->setText(formatUint(std::llround(coins))); }

// Counts up only when the balance grows: from 1000 to 1500 it runs through the numbers between,
// while the first balance, an equal one or a lower one is shown at once. _last takes the new
// balance immediately, so if a further change stops the count at 1200, the next one starts from
// 1500.
void HUDCoinsBar::cashUpdate(std::int64_t coins) {
    // A count still running would go on writing its own numbers over the new balance.
    if (auto count = std::exchange(_count, nullptr)) count->stop();
    auto from = std::exchange(_last, coins);
    if (!from || *from >= coins) return show(static_cast<double>(coins));
    _count =
        animate(*_clock, this, 1).number(static_cast<double>(*from), static_cast<double>(coins), [this](double now) {
            show(now);
        });
}

void HUDLevelBar::createComps(const ConfigManager& config, Clock& clock) {
    _clock = &clock;
    auto bar = SlotViewConfig::row(G::HUD_LEVEL_BAR), text = SlotViewConfig::row(G::HUD_LEVEL_BAR_TEXT);
    if (bar.size() < 4 || text.size() < 5) throw std::logic_error("the layout has no row for the level");
    addArt(config, "hud_level_bg", bar[0], bar[1]);
    if (auto fill = config.getAnimation("hud_level_fill")) {
        _fill = add<VistrelProgressBar>(fill->getTexture());
        _fill->setPosition(bar[2], bar[3]);
        // Starts empty; the first xpUpdate lets it grow to the player's share.
        _fill->setRatioH(0);
    }
    // The newer bar has the word beside the number.
    bool newer = SlotViewConfig::enabled(G::FLAG_HUD_NEWLAYOUT);
    if (newer && bar.size() >= 6) addArt(config, "hud_level_word", bar[4], bar[5]);
    _level = add<TextField>(text[2], text[3], "",
                            TextStyle{.font = fontName(Font::FUTURACONDENSEDEXTRABOLD),
                                      .size = text[4],
                                      .color = 0xFFFFFF,
                                      .align = newer ? Align::start : Align::center,
                                      .outlineWidth = 2,
                                      .outlineColor = 0});
    _level->setPosition(text[0], text[1]);
}

void HUDLevelBar::xpUpdate(const SlotsPlayerDataVO& player) {
    _level->setText((SlotViewConfig::enabled(G::FLAG_HUD_NEWLAYOUT) ? "" : "LEVEL ") + player.level);
    // With 300 of 1200 points the bar goes to 0.25. A maximum of 0 gives 0 instead of a division
    // by zero, and the clamp below keeps points beyond the maximum from overfilling it.
    double share = player.maxXP > 0 ? static_cast<double>(player.xp) / static_cast<double>(player.maxXP) : 0;
    if (_fill)
        animate(*_clock, this, _fill, 0.2, ease::linear)
            .property(&VistrelProgressBar::ratioH, &VistrelProgressBar::setRatioH, std::clamp(share, 0.0, 1.0));
}

// _place is a reference, read only now, so the row given to the constructor must live at least
// until this call.
void HUDButton::createComps(const ConfigManager& config, Clock&) {
    auto place = SlotViewConfig::point(_place);
    btn = addArt(config, _animation, place.x, place.y);
    if (btn) btn->addListener(Button::TRIGGERED, this, [this](Event&) { say(_says); });
}

namespace {
// An empty row means that this layout has no room for the component, which is then not created.
bool hasPlace(const LayoutRow& row) { return !SlotViewConfig::row(row).empty(); }

/// The bar goes from edge to edge, and is as high as what stands in it wants.
void addGround(Sprite& bar, const ConfigManager& config) {
    auto ground = config.getAnimation("hud_top_bg");
    if (!ground) return;
    bar.addChild(ground);
    const auto screen = SlotViewConfig::screen();
    if (const double higher = SlotViewConfig::value(G::HUD_TOP_BG); higher > 0)
        ground->setHeight(ground->height() + higher);
    // A negative left edge means that the screen is wider than the layout. At -100 the ground is
    // stretched to the full width and begins at -100.
    if (screen.x < 0) ground->setWidth(screen.width);
    ground->setX(screen.x);
}
} // namespace

// Both faces lie at the same place and share one handler; setState shows just one of them, so the
// one tapped is the one that tells the present state.
void HUDSounds::createComps(const ConfigManager& config, Clock&) {
    auto place = SlotViewConfig::point(G::HUD_SOUNDS_BTN);
    _faceOff = addArt(config, "hud_sound_off", place.x, place.y);
    _faceOn = addArt(config, "hud_sound_on", place.x, place.y);
    for (auto& face : {_faceOff, _faceOn}) {
        if (!face) continue;
        face->setScale(hostScale);
        face->addListener(Button::TRIGGERED, this, &HUDSounds::onTap);
    }
    setState(_on);
}

void HUDSounds::setState(bool on) {
    _on = on;
    if (_faceOff) _faceOff->setVisible(!on);
    if (_faceOn) _faceOn->setVisible(on);
}

// The event names the face that was tapped, not the new state. If the sound was on, the face
// changes to off and SOUNDS_ON_CLICKED is said, which the mediator turns into switching the option
// off.
void HUDSounds::onTap() {
    bool wasOn = _on;
    setState(!wasOn);
    say(wasOn ? HUDEvent::SOUNDS_ON_CLICKED : HUDEvent::SOUNDS_OFF_CLICKED);
}

void HUDView::addPlayersOwn(const SlotsPlayerDataVO& player) {
    levelBar = component<HUDLevelBar>();
    component<HUDProfile>(player.imageUrl);
    component<HUDEmail>();
    component<HUDButton>("hud_settings", G::HUD_SETTINGS_BTN, HUDEvent::SETTINGS_CLICKED);
    // The second test turns away a value that counts as true and yet compares equal to 0. Whoever
    // fails either test, or has no place for the button in the layout, gets the ordinary bonus
    // button, and nonPayersCollectBonusBtn stays null.
    auto videos = player.ads["is_eligible_for_ads"];
    if (truthy(videos) && !looselyEqual(videos, 0) && hasPlace(G::HUD_NON_PAYERS_COLLECT_BONUS_BTN))
        nonPayersCollectBonusBtn = component<HUDNonPayersCollectBonus>();
    else
        component<HUDCollectBonus>();
    component<HUDButton>("hud_buy", G::HUD_BUY_BTN, HUDEvent::COINS_BUY_CLICKED);
}

// Components are first only created and listed, and built in the loop afterwards. The order of
// creation is also the order in which they are added to the bar, after the ground.
void HUDView::init(const ConfigManager& config, Clock& clock, const SlotsPlayer& player, bool isSoundOn) {
    addGround(*this, config);
    backToLobby = component<HUDButton>("hud_lobby", G::HUD_LOBBY_BTN, HUDEvent::BACK_LOBBY_CLICKED);
    if (player.host.showsPlayer) {
        backToLobby->setScale(hostScale);
        component<HUDButton>("hud_buy_qel", G::HUD_BUY_BTN, HUDEvent::COINS_BUY_CLICKED);
        component<HUDSounds>(isSoundOn);
    } else {
        addPlayersOwn(player.vo());
    }
    coinsBar = component<HUDCoinsBar>();
    if (hasPlace(G::HUD_SALES_BTN)) sales = component<HUDSales>();
    if (hasPlace(G::HUD_FREE_GAME_BTN)) component<HUDFreeGame>();
    // INIT follows each component's own createComps, so its mediator may use its view's parts at
    // that point, but not those of components further down the list.
    for (auto& component : componentList) {
        component->createComps(config, clock);
        component->dispatchNativeEvent(SlotGameEvent::INIT);
    }
    // The small way back stays in the middle of the bar.
    if (player.host.showsPlayer) backToLobby->setY((1 - hostScale) * backToLobby->boundsIn(*backToLobby).center().y);
    // The state may have been set before there was a button, when it could only be remembered; it
    // is applied now that the button is built.
    setBackToLobbyEnabled(_backEnabled);
}

void HUDView::setBackToLobbyEnabled(bool enabled) {
    _backEnabled = enabled;
    if (backToLobby) backToLobby->setEnabled(enabled);
}

// The way back has its own switch, setBackToLobbyEnabled, and is passed over here so that turning
// the bar off does not shut the player in a machine.
void HUDView::setState(bool enabled) {
    for (auto& component : componentList)
        if (!(component == backToLobby)) component->setEnabled(enabled);
}

void HUDMediator::onRegister() {
    // Must come first: it fills componentList, which the loop below goes through to listen to each
    // component. What a component says during init is therefore not heard here.
    view().init(*config, *clock, *player, options->isOn(OptionsEvent::GAME_SOUNDS));
    for (auto& component : view().componentList)
        listeners().listen(component->nativeDispatcher(), HUDEvent::HUD_EVENTS, &HUDMediator::onHudEvent);
    listen(UserModelUpdatedEvent::COINS_UPDATED, &HUDMediator::onCoins);
    listen(UserModelUpdatedEvent::XP_UPDATED, &HUDMediator::onXp);
    listen(UserModelUpdatedEvent::GAME_DATA_UPDATED, &HUDMediator::onGameData);
    listen(UserModelUpdatedEvent::LEVEL_UPDATED, &HUDMediator::onXp);
    listen(HUDUpdateEvent::SET_STATE, &HUDMediator::onState);
    listen(HUDUpdateEvent::ENABLE_BACK_TO_LOBBY, &HUDMediator::onBackToLobby);
    listen(InRoundEvent::IS_PLAYER_IN_SOCIAL_ROUND, &HUDMediator::onSocialRound);
    listen(FlyCoinsEvent::FLY, &HUDMediator::onFlyCoins);
    listen(GameUIEvent::SHOW_LOBBY, &HUDMediator::onLobby);
    listen(GameUIEvent::SHOW_ROOM, &HUDMediator::onRoom);
    // Nothing has changed yet that would send an event, so the present values are fetched once.
    // This first balance appears without counting up.
    onCoins();
    onXp();
}

// Each step tests the type for itself, and an event that no step knows just makes the click sound.
// Coins and the buy button say the same type, so both open the store here.
void HUDMediator::onHudEvent(HUDEvent& event) {
    // During automatic spins the tap on the profile is dropped altogether, before the sound.
    if (event.hudEventType == HUDEvent::PROFILE_CLICKED && state->isAutoSpin()) return;
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "click"});
    if (event.hudEventType == HUDEvent::TRIGGER_COLLECT_BONUS) dispatch<UserModelEvent>(UserModelEvent::COLLECT_BONUS);
    if (event.hudEventType == HUDEvent::SETTINGS_CLICKED) {
        dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, "HUD_CLICK_SETTINGS");
        dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Setting button");
        dispatch<PopupRequest<PopupOptions>>(PopupCreateEvent::CREATE, make<PopupParamVO>(), true);
    }
    // Profile and inbox differ only in these values: the event, the name for tracking, the name
    // for the popup statistics and the screen to open.
    const std::tuple<EventType, const char*, const char*, std::string_view> screens[] = {
        {HUDEvent::PROFILE_CLICKED, "HUD_CLICK_PROFILE", "Profile button", BuddyPopupParamVO::USER_PROFILE},
        {HUDEvent::EMAIL_CLICKED, "HUD_CLICK_INBOX", "Inbox button", BuddyPopupParamVO::USER_INBOX},
    };
    for (auto& [clicked, tracking, button, screen] : screens) {
        if (event.hudEventType != clicked) continue;
        dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, tracking);
        dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, button);
        dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, make<BuddyPopupParamVO>(screen));
    }
    if (event.hudEventType == HUDEvent::COINS_BUY_CLICKED) {
        dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, "HUD_CLICK_BUY_COINS");
        dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Buy button");
        dispatch<StorePopupOpenEvent>(StorePopupOpenEvent::OPEN);
    }
    if (event.hudEventType == HUDEvent::SPECIAL_SALE_CLICKED) {
        dispatch<StorePopupOpenEvent>(StorePopupOpenEvent::OPEN);
        dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Sale button");
    }
    // The option gets the opposite of the tapped face: SOUNDS_OFF_CLICKED sends true,
    // SOUNDS_ON_CLICKED sends false.
    for (auto clicked : {HUDEvent::SOUNDS_ON_CLICKED, HUDEvent::SOUNDS_OFF_CLICKED})
        if (event.hudEventType == clicked)
            dispatch<OptionSwitchEvent>(OptionsEvent::GAME_SOUNDS, clicked == HUDEvent::SOUNDS_OFF_CLICKED);
    if (event.hudEventType == HUDEvent::NON_PLAYER_COLLECT_BONUS && !state->isAutoSpin()) askForBonusValue();
    if (event.hudEventType != HUDEvent::BACK_LOBBY_CLICKED) return;
    if (state->isInLobby())
        return static_cast<void>(dispatch<LobbyScreenEvent>(LobbyScreenEvent::BACK_TO_TOURNAMENT_MODE_LOBBY));
    // A moment for the sound, and for the button to come up again. Nothing that he stakes in it would be shown, though
    // the end of a spin may give him the console back.
    state->setAutoSpin(false);
    // Holds for the half second until leaveRoom, which has to release it on every path.
    viewPort->lockTouches(lobbyButton);
    dispatch<RoomSwitchEvent>(RoomEvent::ENABLE_INTERACTION, false);
    clock->after(0.5, this, &HUDMediator::leaveRoom);
}

// The coins fly to the left end of the coins bar, to the middle of a square as high as the bar.
// With the bar at 100, 10 and 40 high that is 120, 30, and each coin is 32 in size. The interval
// shares 1.5 among them: ten coins start 0.15 apart.
void HUDMediator::onFlyCoins(FlyCoinsEvent& event) {
    auto bar = view().coinsBar->boundsIn(*viewPort->hudContainer);
    FlyingCoins{.picture = config->animationsPool->getTexture("coin_0001"),
                .from = event.from,
                .to = {bar.x + bar.height / 2, bar.y + bar.height / 2},
                .count = event.count,
                .interval = 1.5 / event.count,
                .size = bar.height * 0.8}
        .start(*viewPort->flashDisplaysContainer, *clock);
}

void HUDMediator::onSocialRound(InRoundEvent& event) {
    // The button exists only for a player who is offered videos, so it is tested before use.
    if (auto& button = view().nonPayersCollectBonusBtn) button->setSocialBonusActive(event.isIn);
}

// Does nothing while the popup from an earlier answer is still alive. Otherwise the button is off
// and the waiting screen up until the answer; both ways of answering must undo this, which
// onNoBonusValue does.
void HUDMediator::askForBonusValue() {
    if (_freeCoins) return;
    dispatch<GameUIEvent>(GameUIEvent::SHOW_WAITING_SCREEN);
    view().nonPayersCollectBonusBtn->setEnabled(false);
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("Bonus.getBonusValue", make<AMFDataVO>(),
                                           AMFCallVO::Answer(this, &HUDMediator::onBonusValue),
                                           AMFCallVO::Answer(this, &HUDMediator::onNoBonusValue)));
}

void HUDMediator::onBonusValue(const Value& answer) {
    // Despite its name this is also the tidying up after a good answer: it enables the button and
    // clears the waiting screen.
    onNoBonusValue(answer);
    if (_freeCoins) return;
    auto popup = make<NonPayersBonusPopup>(view().nonPayersCollectBonusBtn, whole(answer["user_bonus_value"]),
                                           whole(player->vo().ads["reward"]));
    // Kept as a weak reference, which does not hold the popup. Once the popup is gone the
    // reference is empty, and the bonus can be asked for again.
    _freeCoins = popup;
    viewPort->hudContainer->addChild(popup);
}

void HUDMediator::onNoBonusValue(const Value&) {
    view().nonPayersCollectBonusBtn->setEnabled(true);
    dispatch<GameUIEvent>(GameUIEvent::CLEAR_WAITING_SCREEN);
}

void HUDMediator::leaveRoom() {
    // Comes before the test for the lobby, so that the early return does not leave the screen
    // locked.
    viewPort->unlockTouches(lobbyButton);
    if (state->isInLobby()) return; // he has pressed it twice
    dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Back to lobby");
    dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
}

} // namespace zumo
