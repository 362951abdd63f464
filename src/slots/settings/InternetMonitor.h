#pragma once

#include "runtime/net/HttpClient.h"
#include "slots/core/SlotsActor.h"
#include "slots/core/StartupParams.h"

namespace zumo {

/// Watches whether the internet can be reached while the game is in the foreground. When it stays away,
/// INTERNET_NOT_AVAILABLE is dispatched, once; whoever hears that restarts the game.
class SlotsInternetMonitor final : public SlotsService {
public:
    /// The latest answer; false before the first.
    bool isNetAvailable() const { return _isAvailable; }
    void cleanUp() override;

private:
    void onInit() override;
    void start();
    void stop();
    void probe();
    void answered(const HttpResponse& response);

    Inject<StartupParams> _parameters;
    Inject<ZumoGameEnvironment> _environment;
    Ref<HttpClient> _http;
    Ref<Timer> _next;
    bool _isAvailable = false;
    int _retries = 0;
};

} // namespace zumo
