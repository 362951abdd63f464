#pragma once

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/player/User.h"
#include "slots/reports/PartnerServices.h"

namespace zumo {

/// Tells the web analytics what players do, by category, action and label, and the event tracker the same.
class WebAnalytics final : public SlotsActor {
public:
    void start();

    struct Tracked {
        std::string category, action, label;
        std::int64_t value = 0;
    };
    /// What is told of a tracking name, "MACHINE_SPIN"; nothing for names that nobody follows.
    static std::optional<Tracked> trackedOf(std::string_view name, const Value& data);

private:
    void onTracking(AnalyticsEvent& event);
    void track(const Tracked& event);
    void trackLogin();
    void trackPurchase(const Value& purchase);

    Inject<PartnerServices> _services;
    Inject<StartupParams> _parameters;
    Inject<User> _player;
};

} // namespace zumo
