#include "slots/reports/PlayReports.h"

#include "runtime/mvc/Context.h"
#include "slots/reports/Reports.h"

namespace zumo {

void PlayReports::postConstruct() {
    listen(ApplicationEvent::INIT_ANALYTICS_AND_ADS, &PlayReports::startServices);
    listen(UserModelUpdatedEvent::USER_MODEL_INITIALIZED, &PlayReports::onPlayer);
}

void PlayReports::startServices() {
    _analytics->initService();
    _partners->initService();
    _web->start();
}

void PlayReports::onPlayer() {
    if (_player->newUser) _partners->attribute("Start Up", _device->ids().openUdid);
}

void installReports(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<VerticaAnalytics>();
    injector.mapSingleton<PartnerServices>();
    injector.mapSingleton<WebAnalytics>();
    injector.mapSingleton<PlayReports>();
    injector.get<PlayReports>(); // hears from the first moment on
}

} // namespace zumo
