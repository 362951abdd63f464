#pragma once

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/reports/PartnerServices.h"
#include "slots/reports/VerticaAnalytics.h"
#include "slots/reports/WebAnalytics.h"

namespace zumo {

/// Turns what happens in the game into reports, so that who plays it out need not write any.
class PlayReports final : public SlotsActor {
public:
    void postConstruct() override;

private:
    void startServices();
    void onPlayer();

    Inject<VerticaAnalytics> _analytics;
    Inject<PartnerServices> _partners;
    Inject<WebAnalytics> _web;
    Inject<DeviceManager> _device;
    Inject<User> _player;
};

} // namespace zumo
