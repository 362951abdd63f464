/*
 * Counts down to the next free coins and then offers them. The mediator takes the remaining time
 * from the player's data, lowers it on the timer and drives the view through showWait and offer. A
 * press hides the button and asks for the bonus. New player data restarts the count, while a
 * failure offers the button again.
 */
#include "slots/hud/HUDCollectBonus.h"

#include "slots/core/Formats.h"
#include "slots/core/PlayerEvents.h"
#include "slots/hud/Layout.h"
#include "slots/toolkit/Animation.h"

namespace zumo {

Ref<Animation> HUDCompBase::addArt(const ConfigManager& config, std::string_view name, double x, double y) {
    auto art = config.getAnimation(name);
    if (!art) return nullptr;
    art->setPosition(x, y);
    addChild(art);
    return art;
}

void HUDCollectBonus::createComps(const ConfigManager& config, Clock& clock) {
    _clock = &clock;
    auto row = SlotViewConfig::row(SlotViewConfigGlobalKeys::HUD_COLLECT_BONUS_BTN);
    if (row.size() < 18) throw std::logic_error("the layout has no row for the timed bonus");
    addArt(config, "hud_bonus_bg", row[0], row[1]);
    if (auto fill = config.getAnimation("hud_bonus_fill")) {
        _bar = add<VistrelProgressBar>(fill->getTexture());
        _bar->setPosition(row[0] + row[4], row[1] + row[5]);
        _bar->setRatioH(0);
    }
    TextStyle style{.font = "Helvetica", .size = row[8], .color = 0xFFFFFF};
    auto label = add<TextField>(row[6], row[7], "Bonus in:", style);
    label->setPosition(row[14], row[15]);
    style.size = row[11];
    style.bold = true;
    _time = add<TextField>(row[12], row[13], "", style);
    _time->setPosition(row[16], row[17]);

    _glow = addArt(config, "hud_bonus_glow", row[2], row[3]);
    btn = addArt(config, "hud_collect_bonus", row[0], row[1]);
    if (btn) btn->addListener(Button::TRIGGERED, this, &HUDCollectBonus::onCollect);
    offer(false);
}

void HUDCollectBonus::showWait(const std::string& time, double share) {
    _time->setText(time);
    // The motion lasts about as long as one shown second, so with linear steps the bar moves on
    // steadily.
    if (_bar)
        _filling = animate(*_clock, this, _bar, 1, ease::linear)
                       .property(&VistrelProgressBar::ratioH, &VistrelProgressBar::setRatioH, share);
}

void HUDCollectBonus::offer(bool ready) {
    if (btn) btn->setVisible(ready);
    if (_glow) _glow->setVisible(ready);
    // The old pulse repeats forever and must be stopped, or it would go on changing the glow
    // beside a new one.
    if (auto pulse = std::exchange(_pulse, nullptr)) pulse->stop();
    if (!ready || !_glow) return;
    _glow->setAlpha(1);
    _pulse = animate(*_clock, this, _glow, 0.6, ease::sineInOut).alpha(0.3).repeat(Motion::forever).yoyo();
}

void HUDCollectBonus::onCollect() {
    // Hidden before the request, so a second tap cannot ask again. The filling is stopped before
    // the bar is emptied, or it would fill it once more.
    offer(false);
    _time->setText("");
    if (auto filling = std::exchange(_filling, nullptr)) filling->stop();
    if (_bar) _bar->setRatioH(0);
    say(HUDEvent::TRIGGER_COLLECT_BONUS);
}

void HUDCollectBonusMediator::onRegister() {
    listen(UserModelUpdatedEvent::LAST_BONUS_COLLECTED_UPDATED, &HUDCollectBonusMediator::onPlayerData);
    listen(HUDEvent::HUD_EVENTS, &HUDCollectBonusMediator::onFailed);
    onPlayerData();
}

void HUDCollectBonusMediator::onPlayerData() {
    view().offer(false);
    _remaining = player->vo().login_bonus_ttl * 1000;
    // No real second is -1, so the first tick of the wait draws.
    _shownSecond = -1;
    registerToTimer();
}

void HUDCollectBonusMediator::onFailed(HUDEvent& event) {
    // Nothing was paid: the player may try again.
    if (event.hudEventType == HUDEvent::TRIGGER_COLLECT_BONUS_FAILED) view().offer(true);
}

void HUDCollectBonusMediator::timerListener(GameLoopEvent& event) {
    _remaining -= event.passedTime;
    if (_remaining <= 0) {
        // Leaves the timer, so that the offer is made once.
        unregisterFromTimer();
        view().showWait(getTimeString(0, true), 1);
        view().offer(true);
        return;
    }
    auto second = static_cast<std::int64_t>(_remaining / 1000);
    // Redraws when the whole second changes, not on each tick. With an interval of 3600 seconds
    // and 900 left, the share is 0.75. The minimum of 1 keeps a missing interval from dividing by
    // zero.
    if (std::exchange(_shownSecond, second) == second) return;
    double whole = std::max(player->vo().login_bonus_interval * 1000, 1.0);
    view().showWait(getTimeString(second * 1000, true), 1 - _remaining / whole);
}

} // namespace zumo
