#include "slots/settings/InternetMonitor.h"

#include "slots/core/ApplicationEvent.h"

namespace zumo {

void SlotsInternetMonitor::onInit() {
    listen(ApplicationEvent::ACTIVATED, &SlotsInternetMonitor::start);
    listen(ApplicationEvent::DEACTIVATED, &SlotsInternetMonitor::stop);
    listen(ApplicationEvent::GAME_RESTARTED, &SlotsInternetMonitor::cleanUp);
    start();
}

void SlotsInternetMonitor::cleanUp() {
    stop();
    SlotsService::cleanUp();
}

void SlotsInternetMonitor::start() {
    stop();
    if (!_parameters->text("internet_ping_url").empty()) probe();
}

void SlotsInternetMonitor::stop() {
    if (_next) _next->cancel();
    _http->cancelAll();
    _retries = 0;
}

void SlotsInternetMonitor::probe() {
    _http->send(HttpRequest::get(_parameters->text("internet_ping_url")), this,
                [this](HttpResponse& response) { answered(response); });
}

void SlotsInternetMonitor::answered(const HttpResponse& response) {
    constexpr int reached[] = {200, 202, 204, 205, 206};
    bool isAvailable = std::ranges::find(reached, response.status) != std::end(reached);
    if (isAvailable) {
        _retries = 0;
    } else if (++_retries > _environment->internetMonitorMaxRetry) {
        cleanUp();
        dispatch<ApplicationEvent>(ApplicationEvent::INTERNET_NOT_AVAILABLE);
        return;
    }
    double pause = isAvailable ? _environment->internetMonitorTimerDelay : _environment->internetMonitorRetryDelay;
    _next = Loop::current().realClock().after(pause / 1000, this, &SlotsInternetMonitor::probe);
}

} // namespace zumo
