#pragma once

#include "slots/core/LocalSettingsStore.h"
#include "slots/core/LogsHandler.h"
#include "slots/core/StartupParams.h"

#include <set>

namespace zumo {

/// The services of other firms: attribution, offers, ads, trackers. Each is an extension of the device; a table says
/// which starts when and with what. What they are told then is one call each.
class PartnerServices final : public SlotsService {
public:
    static constexpr std::string_view ATTRIBUTION = "com.varnock.KochavaSDKExt";
    static constexpr std::string_view AD_NETWORK = "adNetwork";
    static constexpr std::string_view CROSS_PROMOTION = "crossPromotion";
    static constexpr std::string_view WEB_TRACKER = "webTracker";
    static constexpr std::string_view OFFER_WALL = "offerWall";
    static constexpr std::string_view EVENT_TRACKER = "com.varnock.Flurry";

    /// Reaches a service that runs, and nobody otherwise.
    void tell(std::string_view service, std::string_view function, const std::vector<Value>& arguments);
    bool runs(std::string_view service) const;

    /// An event that the attribution service follows players by.
    void attribute(const std::string& title, const Value& value);
    /// The offer wall pays for what `tapjoy_action_params` lists: levels, purchases, spins.
    void reachedOffer(std::string_view kind, const Value& value);

private:
    void onInit() override;
    void onLog(LoggingEvent& event);
    void onCrossPromotion(GameEvent& event) { tell(CROSS_PROMOTION, "sendContentRequest", {event.data(), true}); }
    std::vector<Value> valuesOf(std::initializer_list<const char*> parameters) const;

    std::set<std::string_view> _started;
    Inject<StartupParams> _parameters;
    Inject<LocalSettingsStore> _store;
};

} // namespace zumo
