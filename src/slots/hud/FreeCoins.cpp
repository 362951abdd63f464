/*
 * Offers free coins in two ways, by the timed bonus and by a video. The button in the top bar
 * holds the state of the countdown, and the window shares that button by reference and reads it on
 * its timer. The views build themselves when their mediators register, and report presses as
 * HUDEvents. The window's mediator turns a press into a request and keeps the window busy until
 * the answer has played out. A paid video puts a second popup over the window, which credits the
 * coins and frees the window when it goes.
 */
#include "slots/hud/FreeCoins.h"

#include "runtime/display/Image.h"
#include "slots/core/Formats.h"
#include "slots/core/Plaque.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/hud/Layout.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;

// Checks the length for its callers, which then read by index; the highest they take is 17. A
// shorter row throws before anything is read.
std::span<const double> popupRow() {
    auto row = SlotViewConfig::row(G::HUD_NON_PAYERS_COLLECT_BONUS_POPUP);
    if (row.size() < 21) throw std::logic_error("the layout has no row for the free coins");
    return row;
}

TextStyle yellow(double size) { return {.font = "Helvetica", .size = size, .color = 0xFFFF00, .bold = true}; }

/// Darkens and blocks everything below.
void addShade(VistrelSprite& popup, double alpha) {
    const auto screen = SlotViewConfig::screen();
    auto shade = popup.add<Quad>(screen.width, screen.height, 0);
    shade->setPosition(screen.x, screen.y);
    shade->setAlpha(alpha);
}

/// What stands out of its ground, as the close button does, leaves it in the middle.
void popIn(VistrelSprite& popup, const Ref<VistrelSprite>& window, const DisplayObject& ground, Clock& clock) {
    // The pivot in the middle lets the window grow from its centre. The size is read before the
    // scale becomes 0, because the reward popup passes one object as both window and ground.
    auto area = SlotViewConfig::board();
    window->setPivotX(ground.width() / 2);
    window->setPivotY(ground.height() / 2);
    window->setPosition(std::floor(area.x / 2), std::floor(area.y / 2));
    window->setScale(0);
    animate(clock, &popup, window, 1, ease::elasticOut).scale(1);
}
} // namespace

void HUDNonPayersCollectBonus::createComps(const ConfigManager& config, Clock&) {
    auto place = SlotViewConfig::point(G::HUD_NON_PAYERS_COLLECT_BONUS_BTN);
    btn = addArt(config, "hud_collect_bonus_non_payers", place.x, place.y);
    if (btn) btn->addListener(Button::TRIGGERED, this, [this](Event&) { say(HUDEvent::NON_PLAYER_COLLECT_BONUS); });
    // The badge sits astride the button's right edge. With the button at 100 and 80 wide, a badge
    // of 20 goes to 170, so its middle is at 180. It takes no touches, so it does not cover the
    // button for the finger.
    _badge = addArt(config, "free_notifcation_badge", place.x, 0);
    if (_badge && btn) _badge->setX(place.x + btn->width() - _badge->width() / 2);
    if (_badge) _badge->setTouchable(false);
    offer(false);
}

// While the social bonus is active a request to enable ends as a disable.
void HUDNonPayersCollectBonus::setEnabled(bool enabled) { HUDBonus::setEnabled(enabled && !_isSocialBonusActive); }

// The flag has to change first, since setEnabled reads it.
void HUDNonPayersCollectBonus::setSocialBonusActive(bool active) {
    _isSocialBonusActive = active;
    setEnabled(!active);
}

// The state is kept even without a badge picture, because the open window reads it to choose
// between countdown and collect button.
void HUDNonPayersCollectBonus::offer(bool ready) {
    isBonusReady = ready;
    if (_badge) _badge->setVisible(ready);
}

NonPayersBonusPopup::NonPayersBonusPopup(Ref<HUDNonPayersCollectBonus> countdown, std::int64_t bonus,
                                         std::int64_t reward)
    : _countdown(std::move(countdown)), _bonus(bonus), _reward(reward) {}

// A missing picture throws here, as build goes on to use what is returned without a check. The
// press goes out under HUD_EVENTS with `says` as its action, by which the mediator tells the
// buttons apart.
Ref<Animation> NonPayersBonusPopup::button(const ConfigManager& config, std::string_view art, double x, double y,
                                           EventType says) {
    auto button = config.getAnimation(art);
    if (!button) throw std::runtime_error(fmt::format("there is no picture \"{}\"", art));
    button->setPosition(x, y);
    _window->addChild(button);
    button->addListener(Button::TRIGGERED, this,
                        [this, says](Event&) { dispatchNativeEvent<HUDEvent>(HUDEvent::HUD_EVENTS, says); });
    return button;
}

// Puts the amount under a button that already has its final place. A button at y 60 with height
// 100 and a gap row[4] of 8 gives a box at 168. Without the box or coin picture the amount is left
// out and the window still works.
void NonPayersBonusPopup::addValue(const ConfigManager& config, const DisplayObject& above, std::int64_t coins) {
    auto row = popupRow();
    auto box = config.getAnimation("free_container"), coin = config.getAnimation("free_coin_small");
    if (!box || !coin) return;
    box->setPosition(above.x(), above.y() + above.height() + row[4]);
    _window->addChild(box);
    coin->setPosition(box->x() + row[4], box->y() + box->height() / 2 - row[5]);
    _window->addChild(coin);
    auto text = _window->add<TextField>(box->width(), box->height(), formatUint(coins), yellow(row[6]));
    text->setPosition(box->x(), box->y());
    text->setTouchable(false);
}

void NonPayersBonusPopup::build(const ConfigManager& config, Clock& clock) {
    _clock = &clock;
    auto row = popupRow();
    addShade(*this, 0.2);
    _window = add<VistrelSprite>();
    auto ground = config.getAnimation("free_coin_window");
    if (!ground) throw std::runtime_error("there is no window for the free coins");
    _window->addChild(ground);
    // The video button starts at x 0 because its own width is needed to align it from the right.
    // On a ground of 600 with a margin of 30, a button of 200 moves to 370 and ends at 570. This
    // must come before addValue, which copies its x.
    _video = button(config, "watch_and_earn_icon", 0, row[3], HUDEvent::TRIGGER_ADS);
    _video->setX(ground->width() - row[2] - _video->width());
    _timer = button(config, "free_coin_icon", row[2], row[3], HUDEvent::TRIGGER_COLLECT_BONUS);
    addValue(config, *_video, _reward);
    addValue(config, *_timer, _bonus);
    const double x = row[3] + row[7], y = row[2] + row[8];
    // Collect button and countdown share one place; update shows one of the two.
    _collect = button(config, "free_coin_collect", x, y, HUDEvent::TRIGGER_COLLECT_BONUS);
    _time = _window->add<TextField>(row[9], row[10], "", yellow(row[6]));
    _time->setPosition(x, y);
    _close = button(config, "btn_free_popup_close", ground->width(), 0, HUDEvent::NON_PLAYER_COLLECT_BONUS_CLOSE);
    // Centres the close button on the upper right corner, half of it outside the ground. This is
    // why popIn gets the ground and not the whole window.
    _close->setPosition(ground->width() - _close->width() / 2, -_close->height() / 2);
    popIn(*this, _window, *ground, clock);
    update();
}

// Runs on the timer and after a change of the busy state. It does nothing before build has made
// the buttons or once closing has begun. The timer icon stays visible during the wait, so it must
// also be disabled then; the collect button is hidden instead.
void NonPayersBonusPopup::update() {
    if (_isClosing || !_collect) return;
    bool ready = _countdown->isBonusReady;
    _collect->setVisible(ready);
    _time->setVisible(!ready);
    _time->setText(_countdown->timerTime);
    _timer->setEnabled(ready && !_isBusy);
    for (auto& button : {_collect, _video, _close}) button->setEnabled(!_isBusy);
}

void NonPayersBonusPopup::setBusy(bool busy) {
    _isBusy = busy;
    // Applied at once, so the buttons do not stay open to a second press until the next tick.
    update();
}

Point NonPayersBonusPopup::placeOfBonus() const { return _timer->boundsIn(*parent()).center(); }

// Needs the clock from build. Just the window shrinks; the shade stays until the end, when the
// whole popup is removed.
void NonPayersBonusPopup::close() {
    if (std::exchange(_isClosing, true)) return;
    animate(*_clock, this, _window, 0.35).scale(0).onEnd([this] {
        removeFromParent();
        cleanUp();
    });
}

void NonPayersBonusPopupMediator::onRegister() {
    state->setAdPopupOpen(true); // the back key stays where it is
    // Presses and answers have the same event type. Those of the view go to onPressed, those of
    // the game to onBonus.
    listenToView(HUDEvent::HUD_EVENTS, &NonPayersBonusPopupMediator::onPressed);
    listen(HUDEvent::HUD_EVENTS, &NonPayersBonusPopupMediator::onBonus);
    listen(AdColonyEvent::WATCH_ADS_STATUS, &NonPayersBonusPopupMediator::onVideo);
    view().build(*config, *clock);
    // Ticks call update on the view, so they start after build.
    registerToTimer();
}

void NonPayersBonusPopupMediator::onRemove() {
    state->setAdPopupOpen(false);
    SlotsMediatorBase::onRemove();
}

void NonPayersBonusPopupMediator::onPressed(HUDEvent& event) {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "click"});
    if (event.hudEventType == HUDEvent::NON_PLAYER_COLLECT_BONUS_CLOSE) return view().close();
    // Busy is set before the requests go out, so that an answer arriving during the dispatch can
    // free the window again. Closing has returned above and needs no answer.
    view().setBusy(true);
    if (event.hudEventType == HUDEvent::TRIGGER_COLLECT_BONUS) {
        // Has to be set before the dispatch, since onBonus drops answers while it is false.
        _isCollecting = true;
        dispatch<UserModelEvent>(UserModelEvent::COLLECT_BONUS);
    }
    if (event.hudEventType == HUDEvent::TRIGGER_ADS) {
        dispatch<SoundChangeEvent>(SoundChangeEvent::MUTE);
        dispatch<AdColonyEvent>(AdColonyEvent::ADCOLONY_EVENT);
    }
}

// Frees the window when the reward popup is gone or a collect has ended. The exchange accepts one
// answer for a press and ignores those to a collect begun elsewhere. A failure frees at once;
// after a success the window stays busy for 1.8 while the coins fly.
void NonPayersBonusPopupMediator::onBonus(HUDEvent& event) {
    if (event.hudEventType == HUDEvent::ON_CLOSE_REWARD_POPUP) return free();
    bool succeeded = event.hudEventType == HUDEvent::TRIGGER_COLLECT_BONUS_SUCCEEDED;
    if (!succeeded && event.hudEventType != HUDEvent::TRIGGER_COLLECT_BONUS_FAILED) return;
    if (!std::exchange(_isCollecting, false)) return;
    if (!succeeded) return free();
    dispatch<FlyCoinsEvent>(FlyCoinsEvent::FLY, view().placeOfBonus());
    clock->after(1.8, this, &NonPayersBonusPopupMediator::free);
}

// The sound muted for the video comes back just when the player has it switched on in his options.
// With a reward the window stays busy, and ON_CLOSE_REWARD_POPUP frees it later. Without one it is
// freed here and a plaque shows the error.
void NonPayersBonusPopupMediator::onVideo(WatchAdsStatusEvent& event) {
    if (options->isOn(OptionsEvent::GAME_SOUNDS)) dispatch<SoundChangeEvent>(SoundChangeEvent::UNMUTE);
    if (event.rewardValue > 0) {
        view().parent()->addChild(make<NonPayerRewardPopup>(event.rewardValue));
        return;
    }
    free();
    auto sorry = PlaqueParamVO::message(event.errorType, event.errorMessage);
    sorry->showClose = true;
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, sorry, true);
}

void NonPayerRewardPopup::build(const ConfigManager& config, Clock& clock) {
    auto row = popupRow();
    addShade(*this, 0.1);
    auto window = add<VistrelSprite>();
    if (auto ground = config.getAnimation("free_coin_collect_window")) window->addChild(ground);
    auto text = window->add<TextField>(row[13], row[14], formatUint(reward), yellow(row[17]));
    text->setPosition(row[15], row[16]);
    popIn(*this, window, *window, clock);
    // Stands for 4, then shrinks for 0.35 and removes itself.
    clock.after(4, this, [this, window, &clock] {
        animate(clock, this, window, 0.35).scale(0).onEnd([this] {
            removeFromParent();
            cleanUp();
        });
    });
}

void NonPayerRewardPopupMediator::onRegister() {
    view().build(*config, *clock);
    // Pays while the window is still springing open, which takes 1.
    clock->after(0.75, this, &NonPayerRewardPopupMediator::pay);
}

void NonPayerRewardPopupMediator::onRemove() {
    // Pays now if the popup goes before its 0.75 are over; otherwise the guard in pay makes this
    // do nothing. The event after it frees the window below.
    pay();
    dispatch<HUDEvent>(HUDEvent::HUD_EVENTS, HUDEvent::ON_CLOSE_REWARD_POPUP);
    SlotsMediatorBase::onRemove();
}

void NonPayerRewardPopupMediator::pay() {
    // Both the clock and onRemove come here, and the coins must be credited once.
    if (std::exchange(_isPaid, true)) return;
    dispatch<CoinsEvent>(CoinsEvent::CREDIT, view().call, view().reward);
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::COINS, SoundOptions{.key = "collectBonus"});
    auto area = SlotViewConfig::board();
    dispatch<FlyCoinsEvent>(FlyCoinsEvent::FLY, area * 0.5);
}

} // namespace zumo
