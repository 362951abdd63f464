/*
 * Counts a time down and hands its text to the owner's callback. The button keeps the length and
 * the format; its mediator counts, beginning at registration and at each restart, and reports back
 * through showTime() and onTimeExpires().
 */
#include "slots/toolkit/TimerButton.h"

#include "slots/core/Formats.h"

namespace zumo {

void TimerButton::restartTimer(std::int64_t seconds) {
    _seconds = seconds;
    _isOver = false;
    dispatchNativeEvent(RESTART);
}

void TimerButton::showTime(double milliseconds) {
    auto time = static_cast<std::int64_t>(milliseconds);
    // 75,000 ms gives 15: the two short formats leave out whole minutes.
    auto seconds = time / 1000 % 60;
    switch (_format) {
    case HOURS: return _show(getTimeString(time, true));
    case MINUTES: return _show(getTimeString(time));
    case SECONDS: return _show(fmt::format("{:02}", seconds));
    case COUNT_DOWN: return _show(std::to_string(seconds));
    }
}

void TimerButton::onTimeExpires() {
    _isOver = true;
    showTime(0);
    dispatch<Event>(TIME_EXPIRES);
}

void TimerButtonMediator::onRegister() {
    listenToView(TimerButton::RESTART, &TimerButtonMediator::start);
    start();
}

void TimerButtonMediator::start() {
    _remaining = static_cast<double>(view().expiryTime()) * 1000;
    // No second equals -1, so the first tick of a countdown shows its time.
    _shownSecond = -1;
    registerToTimer();
}

void TimerButtonMediator::timerListener(GameLoopEvent& event) {
    _remaining -= event.passedTime; // in the background, too: the first tick after it tells all of that
    if (_remaining <= 0) {
        // Must come before the report: a listener may call restartTimer(), which registers again.
        unregisterFromTimer();
        return view().onTimeExpires();
    }
    auto second = static_cast<std::int64_t>(_remaining / 1000);
    if (std::exchange(_shownSecond, second) != second) view().showTime(_remaining);
}

} // namespace zumo
