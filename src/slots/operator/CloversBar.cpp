/*
 * Slides one of three panels into view beside the machine and the one before it out past the left
 * edge. The end of the room's loading brings the task, clovers that were earned bring the won
 * panel, and a timer leads from either back to the counter. _shown names the panel that is in view
 * or on its way there; the slides, the placing of a rig that loads late and the waiting of a
 * message go by it.
 */
#include "slots/operator/CloversBar.h"

#include "runtime/motion/Tween.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/operator/Layout.h"

namespace zumo {

namespace {
namespace R = SlotViewConfigRoomKeys;
}

StPatricksEventView::StPatricksEventView(const ConfigManager& config, Clock& clock, const SpecialEvent& event)
    : _art(config, event), _clock(&clock), _record(event.data) {}

void StPatricksEventView::postConstruct() {
    auto row = SlotViewConfig::row(R::ST_PATRICKS_EVENT_UI_VALUES);
    setX(row[0]);
    constexpr const char* rigs[] = {"intro_anim_param", "meter_anim_param", "complete_anim_param"};
    for (auto panel : {task, counter, won}) {
        _panels[panel] = add<VistrelSprite>();
        _rigs[panel] = _art.rig(rigs[panel]);
        _panels[panel]->addChild(_rigs[panel]);
        _rigs[panel]->setLoop(panel == task);
        // How far it must go to be out of sight is known when its pictures are there.
        _panels[panel]->setVisible(false);
        // _shown is read when the rig is ready, not when the loop runs, so a panel that was called
        // for in the meantime is not thrown out of sight.
        _rigs[panel]->whenReady([this, panel] {
            _panels[panel]->setVisible(true);
            if (_shown != panel) _panels[panel]->setX(hiddenX(panel));
        });
    }
    _rigs[task]->play();
    _rigs[counter]->replaceTextures(fmt::to_string(whole(_record["clovers"])));
    _text = _panels[task]->add<TextField>(
        row[3], row[4], "", TextStyle{.font = "HelveticaCondensedBold", .size = row[5], .color = 0xFFFFFF});
    _text->setPosition(row[1], row[2]);
    _text->setAutoFit(true);
}

// A panel's x counts from the bar, so the bar's own x comes off too: 200 wide in a bar at 6 gives
// -206, which puts its right edge at 0 outside the bar.
double StPatricksEventView::hiddenX(Panel panel) const { return -(_panels[panel]->width() + x()); }

double StPatricksEventView::secondsOf(const Value& record) {
    // A time that is missing, zero or negative becomes five seconds.
    auto seconds = number(record["seconds_to_display"], 0);
    return seconds > 0 ? seconds : 5;
}

void StPatricksEventView::showActiveChallengeMessage() {
    constexpr int active = 2;
    std::string words = " No Active Challenge For You";
    for (auto& challenge : _record["challenges"].items())
        if (whole(challenge["status"]) == active) {
            words = text(challenge["text"]);
            break;
        }
    _text->setText(words);
    showFor(secondsOf(_record), task);
}

void StPatricksEventView::showMessage(const Value& completed) {
    if (_shown == task) {
        // Asks again after the message's own time, not after what the task has left, and repeats
        // that while the task is in view. The record is captured by value because the reference
        // ends with the call.
        _clock->after(secondsOf(completed), this, [this, completed] { showMessage(completed); });
        return;
    }
    _rigs[counter]->replaceTextures(fmt::to_string(whole(completed["clovers"])));
    _rigs[won]->replaceTextures(fmt::to_string(whole(completed["earned_clovers"])));
    showFor(secondsOf(completed), won);
}

void StPatricksEventView::showFor(double seconds, Panel panel) {
    // A return left over from an earlier call would cut this panel short.
    if (_back) _back->cancel();
    show(panel);
    _back = _clock->after(seconds, this, [this] { show(counter); });
}

void StPatricksEventView::show(Panel panel) {
    auto before = std::exchange(_shown, panel);
    if (before == panel) return;
    // The old panel leaves in the first half second and the new one arrives in the next. showFor()
    // counts from the start of this, so five seconds leave about four at rest.
    constexpr double slide = 0.5;
    animate(*_clock, this, _panels[before], slide).x(hiddenX(before));
    animate(*_clock, this, _panels[panel], slide).delay(slide).x(0).onEnd([this, panel] {
        _rigs[panel]->stop();
        _rigs[panel]->play();
    });
}

void StPatricksEventMediator::onRegister() {
    listen(ConfigManagerEvent::ROOM_LOAD_COMPLETE, [this](Event&) { view().showActiveChallengeMessage(); });
    listen(SpecialEventsEvent::CLOVERS_EARNED, &StPatricksEventMediator::onEarned);
}

void StPatricksEventMediator::onEarned(SpecialEventsEvent& event) {
    view().showMessage(event.data());
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_COLLECT_SPL_BONUS,
                                    Value::record({{"message_type", "STPRK_WIN"},
                                                   {"level", event.data()["challenge_id"]},
                                                   {"coin_balance", player->coins()}}));
}

} // namespace zumo
