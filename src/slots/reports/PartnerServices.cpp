/*
 * Starts partner services from a table and passes game events on to them through device
 * extensions. onInit() walks the table once, calls the rows whose switches allow it and remembers
 * their services; only then does it listen for logs and cross promotions. Later calls go through
 * tell(), which drops them if the service doesn't run. For two services the start-up switch
 * decides that, for the others whether a row was started.
 */
#include "slots/reports/PartnerServices.h"

#include "runtime/device/NativeExtension.h"
#include "slots/promotions/SalesAndMessagesEvent.h"

namespace zumo {

namespace {
struct Start {
    std::string_view service;
    const char* flag;  ///< the start-up parameter that switches it on
    const char* pings; ///< without this one it starts on new installations only; "" for always
    const char* function;
    std::initializer_list<const char*> parameters; ///< a number stands for itself
};
using P = PartnerServices;
// Rows run from top to bottom, and a service may have several: "create" has to stand before
// "reportGameOpen" to be called first. Each row is judged by its own switches.
const Start starts[] = {
    {P::ATTRIBUTION, "enable_kochava", "enable_kochava_session_pings", "setKochavaSDKAppID", {"kochava_id"}},
    {P::AD_NETWORK,
     "enable_chartbooost",
     "enable_chartbooost_session_pings",
     "start",
     {"chartboost_id", "chartboost_signature"}},
    {P::CROSS_PROMOTION, "enable_playhaven", "", "create", {"playhaven_token", "playhaven_secret"}},
    {P::CROSS_PROMOTION, "enable_playhaven", "enable_playhaven_session_pings", "reportGameOpen", {}},
    {P::WEB_TRACKER, "enable_google_analytics", "", "startTracker", {"m_ga_property_id", "5"}},
    {P::WEB_TRACKER, "enable_google_analytics", "", "setSampleRate", {"m_ga_sample_rate"}},
    {P::OFFER_WALL, "enable_tapjoy", "enable_tapjoy_session_pings", "connect", {"tapjoy_id", "tapjoy_secret"}},
    {P::EVENT_TRACKER, "enable_flurry_analytics", "enable_flurry_session_pings", "startSession", {"flurry_key"}},
};
/// These take events also where they were not started: the switch alone counts.
constexpr std::string_view alwaysListening[] = {P::ATTRIBUTION, P::OFFER_WALL};

void call(std::string_view service, std::string_view function, const std::vector<Value>& arguments) {
    log::guarded("PartnerServices", [&] { make<NativeExtension>(std::string(service))->call(function, arguments); });
}
} // namespace

void PartnerServices::onInit() {
    for (auto& start : starts) {
        // With the offer wall switched on but its pings off, only a new installation calls
        // "connect". An older one skips the row, yet runs() still lets its events through.
        bool pings = !*start.pings || _store->isNewInstall() || _parameters->isOn(start.pings);
        if (!pings || !_parameters->isOn(start.flag)) continue;
        _started.insert(start.service);
        call(start.service, start.function, valuesOf(start.parameters));
    }
    listen(LoggingEvent::SEND_LOGS_TO_SERVER, &PartnerServices::onLog);
    listen(SalesAndMessagesEvent::CROSS_PROMOTION, &PartnerServices::onCrossPromotion);
}

std::vector<Value> PartnerServices::valuesOf(std::initializer_list<const char*> parameters) const {
    std::vector<Value> values;
    for (std::string name : parameters)
        values.emplace_back(name.front() >= '0' && name.front() <= '9' ? name : _parameters->text(name));
    return values;
}

bool PartnerServices::runs(std::string_view service) const {
    if (std::ranges::count(alwaysListening, service) == 0) return _started.contains(service);
    // The first row of the service supplies the switch. The result of the search is used
    // unchecked, so each service in alwaysListening needs a row in the table.
    return _parameters->isOn(std::ranges::find(starts, service, &Start::service)->flag);
}

void PartnerServices::tell(std::string_view service, std::string_view function, const std::vector<Value>& arguments) {
    if (runs(service)) call(service, function, arguments);
}

void PartnerServices::attribute(const std::string& title, const Value& value) {
    tell(ATTRIBUTION, "kochavaTrackEvent", {_parameters->text("kochava_id"), title, text(value)});
}

void PartnerServices::reachedOffer(std::string_view kind, const Value& value) {
    // The comparison is for equality, not for a threshold: an action listed for 10 is reported at
    // 10 and not at 11. Several actions with the same value are all reported.
    for (auto& action : (*_parameters)["tapjoy_action_params"][kind].items())
        if (looselyEqual(action["value"], value)) tell(OFFER_WALL, "actionComplete", {action["action_id"]});
}

void PartnerServices::onLog(LoggingEvent& event) {
    auto level = static_cast<int>(event.level);
    // The parameter is the highest level still sent: with 2, levels 0 to 2 pass and 3 is dropped.
    if (_parameters->isOn("enable_flurry_logs") && level <= _parameters->whole("flurry_log_level"))
        tell(EVENT_TRACKER, "logEvent", {"FRONTEND_LOGS", std::to_string(level), event.message, ""});
}

} // namespace zumo
