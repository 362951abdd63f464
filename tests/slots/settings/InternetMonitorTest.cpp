/*
 * Starts the monitor against a local server for three pairs of addresses and checks whether the
 * event for a missing connection arrives. Each case builds its own loop, context and injector, so
 * no singleton or listener carries over from the case before.
 */
#include "slots/settings/InternetMonitor.h"

#include "runtime/mvc/Context.h"
#include "slots/core/ApplicationEvent.h"
#include "tests/runtime/Pump.h"
#include "tests/runtime/net/LocalServer.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

TEST(InternetMonitorTest, AsksTheAddressThatItHasAndWithoutAnyNobody) {
    // Whatever is asked, the handler returns an empty string, which the first two cases expect to
    // count as a lost connection.
    LocalHttpServer lost([](const std::string&) { return std::string(); });
    struct Case {
        std::string told, builtIn;
        bool seemsLost;
    };
    const Case cases[] = {{lost.url("/"), "", true}, {"", lost.url("/"), true}, {"", "", false}};
    for (auto& example : cases) {
        SCOPED_TRACE(example.told + " " + example.builtIn);
        Loop loop;
        Turn turn;
        auto context = make<Context>();
        context->startup();
        auto& injector = context->injector();
        injector.mapSingleton<ZumoGameEnvironment>();
        injector.mapSingleton<StartupParams>();
        injector.mapSingleton<SlotsInternetMonitor>();
        injector.get<ZumoGameEnvironment>()->deployment = Value::record({{"internet_ping_url", example.builtIn}});
        injector.get<StartupParams>()->set("internet_ping_url", example.told);
        bool isLost = false;
        // Listens before the service starts, so that an early event is not missed.
        context->bus().addListener(ApplicationEvent::INTERNET_NOT_AVAILABLE, context.get(),
                                   [&](Event&) { isLost = true; });
        injector.get<SlotsInternetMonitor>()->initService();
        // Ends as soon as the event arrives. The case without addresses has to use up all 60
        // turns, at least 0.3 seconds of sleep, before silence counts as the result.
        for (int seconds = 0; seconds < 60 && !isLost; ++seconds) {
            loop.turn(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        EXPECT_EQ(isLost, example.seemsLost);
    }
}

} // namespace
} // namespace zumo
