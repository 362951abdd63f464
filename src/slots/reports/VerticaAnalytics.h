#pragma once

#include "runtime/net/HttpClient.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/StartupParams.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/player/User.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/settings/DeviceManager.h"

namespace zumo {

/// The game's own analytics: fills a record from the player, the build, the device and the event, and sends what the
/// server wants of it to two collectors. `vertica_params` names the fields for each code, in their order; a code that
/// it does not name stays here.
class VerticaAnalytics final : public SlotsService {
public:
    struct Report {
        Value values;  ///< for the event store: a list in the order of the fields
        Value members; ///< for the other collector: what has a value, by name
    };
    /// What is sent of a record. A field that it does not have is left out, one that says nothing is null.
    static Report arranged(const Value& fields, const Value& record);

private:
    void onInit() override;
    /// By which the collectors tell this session from others. Test players have a negative one.
    std::int64_t sessionID() const;
    void checkActive();
    void onEventFire(VerticaAnalyticsEvent& event);
    void onClick(VerticaForPopupsEvent& event);
    Value prepareVO(const Value& eventData) const;
    /// This deployment's own setting where the server sends null.
    std::string storeParameter(const char* name) const;
    void pingVertica(EventType code, const Value& values);
    void pingQEL(EventType code, const Value& members, const Value& record);

    std::int64_t _sessionStart = 0; ///< milliseconds since 1970
    Value _fields = Value::record();
    Ref<HttpClient> _http = make<HttpClient>();
    Inject<StartupParams> _parameters;
    Inject<ZumoGameEnvironment> _environment;
    Inject<DeviceManager> _device;
    Inject<User> _player;
    Inject<SmartFoxConnector> _socket;
};

} // namespace zumo
