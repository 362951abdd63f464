/*
 * Probes one address again and again and turns the answers into events. Each answer sets the timer
 * for the next probe, so the loop keeps itself going until stop() breaks it. Activation starts it
 * afresh, deactivation ends it, and NO_ANSWER brings the next probe forward.
 */
#include "slots/settings/InternetMonitor.h"

#include "slots/core/ApplicationEvent.h"
#include "slots/core/InternetEvent.h"

namespace zumo {

void SlotsInternetMonitor::onInit() {
    listen(ApplicationEvent::ACTIVATED, &SlotsInternetMonitor::start);
    listen(ApplicationEvent::DEACTIVATED, &SlotsInternetMonitor::stop);
    listen(InternetEvent::NO_ANSWER, &SlotsInternetMonitor::look);
    listen(ApplicationEvent::GAME_RESTARTED, &SlotsInternetMonitor::cleanUp);
    start();
}

void SlotsInternetMonitor::cleanUp() {
    stop();
    SlotsService::cleanUp();
}

void SlotsInternetMonitor::start() {
    // Ends a loop that already runs; otherwise a second activation would leave two of them side by
    // side.
    stop();
    probe();
}

std::string SlotsInternetMonitor::address() const {
    constexpr auto key = "internet_ping_url";
    const auto told = _parameters->text(key);
    return told.empty() ? text(_environment->deployment[key]) : told;
}

void SlotsInternetMonitor::stop() {
    // Emptying _next also tells look() that there is no waiting probe to bring forward.
    if (auto next = std::exchange(_next, nullptr)) next->cancel();
    _http->cancelAll();
    _retries = 0;
}

void SlotsInternetMonitor::look() {
    // When it seems to be gone already, the usual watch goes on: it counts.
    if (!_next || _http->running() > 0 || !_isAvailable) return;
    // The answer to this probe sets a new timer, so the old one must not fire as well.
    _next->cancel();
    probe();
}

void SlotsInternetMonitor::probe() {
    if (auto url = address(); !url.empty())
        _http->send(HttpRequest::get(url), this, [this](HttpResponse& response) { answered(response); });
}

void SlotsInternetMonitor::answered(const HttpResponse& response) {
    constexpr int reached[] = {200, 202, 204, 205, 206};
    bool isAvailable = std::ranges::find(reached, response.status) != std::end(reached);
    double pause = isAvailable ? _environment->internetMonitorTimerDelay : _environment->internetMonitorRetryDelay;
    _next = Loop::current().realClock().after(pause / 1000, this, &SlotsInternetMonitor::probe);
    // Counts failures in a row. With a maximum of 3, the loss is told at the fourth; one good
    // answer sets the count back to 0.
    _retries = isAvailable ? 0 : _retries + 1;
    if (std::exchange(_isAvailable, isAvailable) != isAvailable)
        dispatch<InternetEvent>(InternetEvent::CHANGED, isAvailable);
    // Goes on looking after that: what waits for the internet goes on by itself when it is back.
    if (_retries > _environment->internetMonitorMaxRetry && !std::exchange(_isLossTold, true))
        dispatch<ApplicationEvent>(ApplicationEvent::INTERNET_NOT_AVAILABLE);
}

} // namespace zumo
