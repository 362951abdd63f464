#pragma once

#include "slots/core/SlotsActor.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// A countdown that shows its time wherever its owner wants it, and tells when it is over. It runs while it is on the
/// stage.
class TimerButton final : public VistrelSprite {
public:
    /// On the tree and without a bubble: the time is over.
    static constexpr EventType TIME_EXPIRES{"TIMER_BUTTON_EVENTS.timeExpires"};
    static constexpr EventType RESTART{"TIMER_BUTTON_EVENTS.restart"}; ///< to its mediator

    enum Format { HOURS, MINUTES, SECONDS, COUNT_DOWN }; ///< "01:02:03", "02:03", "03", "3"
    using Show = std::function<void(const std::string&)>;

    TimerButton(Show show, std::int64_t seconds, Format format = HOURS)
        : _show(std::move(show)), _seconds(seconds), _format(format) {}

    void restartTimer(std::int64_t seconds);
    std::int64_t expiryTime() const { return _seconds; }
    bool isTimeExpires() const { return _isOver; }

private:
    friend class TimerButtonMediator;
    void showTime(double milliseconds);
    void onTimeExpires();

    Show _show;
    std::int64_t _seconds;
    Format _format;
    bool _isOver = false;
};

class TimerButtonMediator final : public SlotsMediator<TimerButton> {
public:
    void onRegister() override;

private:
    void start();
    void timerListener(GameLoopEvent& event) override;

    double _remaining = 0; ///< milliseconds
    std::int64_t _shownSecond = -1;
};

} // namespace zumo
