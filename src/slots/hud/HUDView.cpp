#include "slots/hud/HUDView.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/Formats.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/hud/HUDFriends.h"
#include "slots/hud/Layout.h"
#include "slots/popups/PopupOptions.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;
}

void HUDCoinsBar::createComps(const ConfigManager& config, Clock& clock) {
    _clock = &clock;
    auto place = SlotViewConfig::point(G::HUD_CASH_BTN);
    addArt(config, "hud_cash", place.x, place.y);
    auto row = SlotViewConfig::row(G::HUD_CASH_BTN_TEXT);
    if (row.size() < 5) throw std::logic_error("the layout has no row for the balance");
    bool newer = SlotViewConfig::enabled(G::FLAG_HUD_NEWLAYOUT);
    _amount = add<TextField>(
        row[3], row[4], "",
        TextStyle{.font = "FuturaCondensedBold", .size = row[2], .color = newer ? 0xFFFFFFu : 0xFFFF00u});
    _amount->setPosition(row[0], row[1] - 0.3 * row[4]);
    _amount->setAutoFit(true);
    _amount->setWrap(false);
}

void HUDCoinsBar::show(double coins) { _amount->setText(formatUint(std::llround(coins))); }

void HUDCoinsBar::cashUpdate(std::int64_t coins) {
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
        _fill->setRatioH(0);
    }
    // The newer bar has the word in its art, and the number follows it.
    bool newer = SlotViewConfig::enabled(G::FLAG_HUD_NEWLAYOUT);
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
    double share = player.maxXP > 0 ? static_cast<double>(player.xp) / static_cast<double>(player.maxXP) : 0;
    if (_fill)
        animate(*_clock, this, _fill, 0.2, ease::linear)
            .property(&VistrelProgressBar::ratioH, &VistrelProgressBar::setRatioH, std::clamp(share, 0.0, 1.0));
}

void HUDButton::createComps(const ConfigManager& config, Clock&) {
    auto place = SlotViewConfig::point(_place);
    btn = addArt(config, _animation, place.x, place.y);
    if (btn) btn->addListener(Button::TRIGGERED, this, [this](Event&) { say(_says); });
}

void HUDView::init(const ConfigManager& config, Clock& clock, const SlotsPlayerDataVO& player) {
    if (auto ground = config.getAnimation("hud_top_bg")) addChild(ground);
    backToLobby = component<HUDButton>("hud_lobby", G::HUD_LOBBY_BTN, HUDEvent::BACK_LOBBY_CLICKED);
    levelBar = component<HUDLevelBar>();
    component<HUDProfile>(player.imageUrl);
    component<HUDEmail>();
    component<HUDButton>("hud_settings", G::HUD_SETTINGS_BTN, HUDEvent::SETTINGS_CLICKED);
    collectBonus = component<HUDCollectBonus>();
    coinsBar = component<HUDCoinsBar>();
    for (auto& component : componentList) {
        component->createComps(config, clock);
        component->dispatchNativeEvent(SlotGameEvent::INIT);
    }
    setBackToLobbyEnabled(_backEnabled);
}

void HUDView::setBackToLobbyEnabled(bool enabled) {
    _backEnabled = enabled;
    if (backToLobby) backToLobby->setEnabled(enabled);
}

void HUDView::setState(bool enabled) {
    for (auto& component : componentList)
        if (!(component == backToLobby)) component->setEnabled(enabled);
}

void HUDMediator::onRegister() {
    view().init(*config, *clock, player->vo());
    for (auto& component : view().componentList)
        listeners().listen(component->nativeDispatcher(), HUDEvent::HUD_EVENTS, &HUDMediator::onHudEvent);
    listen(UserModelUpdatedEvent::COINS_UPDATED, &HUDMediator::onCoins);
    listen(UserModelUpdatedEvent::XP_UPDATED, &HUDMediator::onXp);
    listen(UserModelUpdatedEvent::GAME_DATA_UPDATED, &HUDMediator::onGameData);
    listen(UserModelUpdatedEvent::LEVEL_UPDATED, &HUDMediator::onXp);
    listen(HUDUpdateEvent::SET_STATE, &HUDMediator::onState);
    listen(HUDUpdateEvent::ENABLE_BACK_TO_LOBBY, &HUDMediator::onBackToLobby);
    onCoins();
    onXp();
}

void HUDMediator::onHudEvent(HUDEvent& event) {
    if (event.hudEventType == HUDEvent::PROFILE_CLICKED && state->isAutoSpin) return;
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, "S_16", SoundOptions{.key = "click"});
    if (event.hudEventType == HUDEvent::TRIGGER_COLLECT_BONUS) dispatch<UserModelEvent>(UserModelEvent::COLLECT_BONUS);
    if (event.hudEventType == HUDEvent::SETTINGS_CLICKED) {
        dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, "HUD_CLICK_SETTINGS");
        dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Setting button");
        dispatch<PopupRequest<PopupOptions>>(PopupCreateEvent::CREATE, make<PopupParamVO>(), true);
    }
    const std::tuple<EventType, const char*, std::string_view> screens[] = {
        {HUDEvent::PROFILE_CLICKED, "HUD_CLICK_PROFILE", BuddyPopupParamVO::USER_PROFILE},
        {HUDEvent::EMAIL_CLICKED, "HUD_CLICK_INBOX", BuddyPopupParamVO::USER_INBOX},
    };
    for (auto& [clicked, tracking, screen] : screens) {
        if (event.hudEventType != clicked) continue;
        dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, tracking);
        dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, make<BuddyPopupParamVO>(screen));
    }
    // A moment for the sound, and for the button to come up again.
    if (event.hudEventType == HUDEvent::BACK_LOBBY_CLICKED && !state->isInLobby)
        clock->after(0.5, this, &HUDMediator::leaveRoom);
}

void HUDMediator::leaveRoom() {
    // Who has pressed spin in that moment plays on.
    if (!view().backToLobbyEnabled()) return;
    dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Back to lobby");
    dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
}

} // namespace zumo
