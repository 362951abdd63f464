/*
 * Keeps a meter of hearts with a message box below it, and plays an animation in the middle of the
 * screen when hearts are won. The mediator hands a new count to playValentineAnim(), which works
 * through timers and ends in endAnim(), where the meter changes and the completion goes out. The
 * view reports sounds, flight and completion as its own events, and the mediator turns them into
 * events for the game or into flying pictures.
 */
#include "slots/operator/HeartsBar.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/core/SoundEvents.h"
#include "slots/operator/Layout.h"
#include "slots/operator/Sounds.h"
#include "slots/toolkit/FlyingCoins.h"

namespace zumo {

namespace {
namespace R = SlotViewConfigRoomKeys;
constexpr double showTime = 2.2; ///< the machine waits for it, but not for long

TextStyle letters(double size) { return {.font = "HelveticaCondensedBold", .size = size, .color = 0xFFFFFF}; }
} // namespace

ValentineEventView::ValentineEventView(const ConfigManager& config, Clock& clock, const SpecialEvent& event)
    : _art(config, event), _clock(&clock), _first(event.data) {}

void ValentineEventView::postConstruct() {
    auto row = SlotViewConfig::row(R::VALENTINE_EVENT_UI_VALUES);
    setX(row[0]);

    _messageBox = add<VistrelSprite>();
    auto ground = _art.picture("message_bar_param");
    _messageBox->addChild(ground);
    _message = _messageBox->add<TextField>(ground->width() * 0.88, ground->height() * 0.8, "", letters(row[6]));
    _message->setPosition(ground->width() * 0.06, ground->height() * 0.08);
    _message->setAutoFit(true);

    _meter = add<VistrelSprite>();
    _meter->addChild(_art.picture("counter_param"));
    _count = _meter->add<TextField>(row[4], row[5], "0", letters(row[6]));
    _count->setPosition(row[2], row[3]);
    _count->setAutoFit(true);
    // The box waits just beyond the left edge and right under the meter. Both sizes come from the
    // pictures, so these must have been added first.
    _messageBox->setPosition(-_messageBox->width() - x(), _meter->height());

    _anim = _art.rig("anim_param");
    _anim->setLoop(false);
    _anim->setVisible(false);
    addChild(_anim);
    auto large = letters(row[11]);
    large.outlineWidth = row[11] / 14;
    large.outlineColor = 0x7A0028;
    _earned = add<TextField>(row[9], row[10], "", large);
    _earned->centerPivot();
    _earned->setVisible(false);
    // Comes last because it writes into the fields made above.
    initStatusBar(_first);
}

void ValentineEventView::initStatusBar(const Value& hearts) {
    // A count of zero or none leaves the number as it stands, and an empty text leaves the box
    // where it is.
    if (auto count = whole(hearts["hearts_count"]); count > 0) _count->setText(formatUint(count));
    if (auto message = text(hearts["text"]); !message.empty())
        showMessage(message, number(hearts["seconds_to_display"], 0));
}

void ValentineEventView::showMessage(const std::string& message, double seconds) {
    _message->setText(message);
    if (_leave) _leave->cancel();
    animate(*_clock, this, _messageBox, 1).x(0);
    // At least one second, which is what the way in takes; otherwise the box would turn back
    // before it had arrived.
    _leave = _clock->after(std::max(seconds, 1.0), this,
                           [this] { animate(*_clock, this, _messageBox, 1).x(-_messageBox->width() - x()); });
}

void ValentineEventView::playValentineAnim(const Value& hearts) {
    // The end of an earlier win would hide this one halfway.
    if (_end) _end->cancel();
    // With nothing won or no animation to play, the end comes at once, so that whoever waits for
    // ANIM_COMPLETED still gets it.
    if (whole(hearts["hearts_count"]) <= 0 || _anim->getAnimationNames().empty()) return endAnim(hearts);
    auto row = SlotViewConfig::row(R::VALENTINE_EVENT_UI_VALUES);
    auto screen = SlotViewConfig::board();
    _anim->setPosition(screen.x / 2 - x(), screen.y / 2 - y());
    _anim->setVisible(true);
    _anim->stop();
    _anim->play();
    _earned->setText(formatUint(whole(hearts["hearts_earned"])));
    // The row gives the upper left corner on the screen, but the pivot is in the centre and the
    // place counts from the bar: 540 + 200 / 2 - 6 = 634 across for a bar at 6.
    _earned->setPosition(row[7] + row[9] / 2 - x(), row[8] + row[10] / 2 - y());
    _earned->setVisible(true);
    _earned->setAlpha(0);
    animate(*_clock, this, _earned, 0.7).alpha(1);
    // A sound comes at 0.3 seconds, the number is fully there at 0.7, the hearts fly at 1.5, and
    // at 2.2 the second sound and the end follow.
    _clock->after(0.3, this, [this] { dispatchNativeEvent(PLAY_HEARTS_UP); });
    _clock->after(1.5, this, [this] {
        _earned->setVisible(false);
        dispatchNativeEvent(HEARTS_FLY);
    });
    _end = _clock->after(showTime, this, [this, hearts] {
        dispatchNativeEvent(PLAY_HEARTS_UP);
        endAnim(hearts);
    });
}

void ValentineEventView::endAnim(const Value& hearts) {
    _anim->setVisible(false);
    _anim->stop();
    _earned->setVisible(false);
    // The meter takes the new count here, after the hearts have set out for it.
    initStatusBar(hearts);
    dispatchNativeEvent(ANIM_COMPLETED);
}

Rectangle ValentineEventView::heart() const {
    // A square as high as the meter, at the bar's origin: a height of 60 puts the centre that the
    // hearts fly to at 30, 30.
    auto side = _meter->height();
    return {0, 0, side, side};
}

void ValentineEventMediator::onRegister() {
    listen(SpecialEventsEvent::UPDATE_COUNTER, &ValentineEventMediator::onHearts);
    listenToView(ValentineEventView::ANIM_COMPLETED,
                 [this](Event&) { dispatch<SpecialEventsEvent>(SpecialEventsEvent::ANIMATION_COMPLETE); });
    listenToView(ValentineEventView::PLAY_HEARTS_UP, [this](Event&) {
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::HEARTS_WON, SoundOptions{.key = "playheartsupsound"});
    });
    listenToView(ValentineEventView::HEARTS_FLY, &ValentineEventMediator::flyHearts);
}

void ValentineEventMediator::onHearts(SpecialEventsEvent& event) { view().playValentineAnim(event.data()); }

/// Into the meter, one after the other.
void ValentineEventMediator::flyHearts() {
    // A hidden bar has no meter in view for them to fly to.
    if (!view().visible()) return;
    auto screen = SlotViewConfig::board();
    auto meter = view().heart();
    FlyingCoins{.picture = view().flyingHeart(),
                .from = {screen.x / 2, screen.y / 2},
                .to = {view().x() + meter.center().x, view().y() + meter.center().y},
                .count = 5,
                .interval = 0.04,
                .size = meter.height}
        .start(*viewPort->flashDisplaysContainer, *clock);
}

} // namespace zumo
