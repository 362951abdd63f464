#pragma once

#include "runtime/net/HttpClient.h"
#include "slots/core/SlotsActor.h"
#include "slots/core/StartupParams.h"

namespace zumo {

/// Watches whether the internet can be reached while the game is in the foreground. When it stays away,
/// INTERNET_NOT_AVAILABLE is dispatched, once; whoever hears that lets the player restart the game.
class SlotsInternetMonitor final : public SlotsService {
public:
    void cleanUp() override;

private:
    void onInit() override;
    void start();
    void stop();
    void look();
    void probe();
    /// The server's, or the one that came with the program. Without either nobody knows whether the internet is there.
    std::string address() const;
    void answered(const HttpResponse& response);

    Inject<StartupParams> _parameters;
    Inject<ZumoGameEnvironment> _environment;
    const Ref<HttpClient> _http = make<HttpClient>();
    Ref<Timer> _next;
    int _retries = 0;
    bool _isAvailable = true; ///< so it seems until something is known
    bool _isLossTold = false;
};

} // namespace zumo
