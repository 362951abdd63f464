#pragma once

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/reports/PartnerServices.h"
#include "slots/reports/VerticaAnalytics.h"
#include "slots/reports/WebAnalytics.h"
#include "slots/spin/LevelUp.h"
#include "slots/store/StoreEvents.h"
#include "slots/tournament/SlotTournament.h"

namespace zumo {

/// Turns what happens in the game into reports, so that who plays it out need not write any.
class PlayReports final : public SlotsActor {
public:
    void postConstruct() override;

private:
    void startServices();
    void onPlayer();
    void onSpin(SpinAnsweredEvent& event);
    void onLevel(LevelUpEvent& event);
    void onPurchase(InAppPurchaseEvent& event);

    Inject<VerticaAnalytics> _analytics;
    Inject<PartnerServices> _partners;
    Inject<WebAnalytics> _web;
    Inject<DeviceManager> _device;
    Inject<User> _player;
    Inject<SlotRoom> _room;
    Inject<SlotTournament> _contest;
};

} // namespace zumo
