/*
 * Checks which log messages reach the server and in what form, using a local HTTP server that
 * collects request bodies. Messages go from the log to the handler, which announces them on the
 * dispatcher and posts the grave ones during later turns of the loop. Time passes only as far as
 * the test turns that loop.
 */
#include "slots/core/LogsHandler.h"
#include "tests/runtime/Pump.h"
#include "tests/runtime/net/LocalServer.h"

#include <gmock/gmock.h>

namespace zumo {
namespace {

TEST(LogsHandlerTest, SendsEachGraveMessageOnceInFiveSeconds) {
    std::mutex mutex;
    std::vector<std::string> arrived;
    LocalHttpServer server([&](const std::string& request) {
        std::lock_guard lock(mutex);
        arrived.push_back(request.substr(request.find("\r\n\r\n") + 4));
        return LocalHttpServer::response("");
    });
    Loop loop;
    Turn turn;
    auto http = make<HttpClient>();
    auto logs = make<LogsHandler>(http);
    auto context = make<EventDispatcher>();
    std::string told;
    context->addListener(LoggingEvent::SEND_LOGS_TO_SERVER, context.get(), [&](Event& event) {
        told += dynamic_cast<LoggingEvent&>(event).message + " ";
        // Logging from inside the listener must not lead back into it; otherwise told would grow
        // without end.
        log::error("Analytics", "an error about an error");
    });
    logs->speakTo(*context);
    logs->serverLogUrl = server.url("/amf_log.php");
    logs->messageKey = "0123456789";

    auto logAll = [&](std::initializer_list<const char*> errors) {
        for (auto* error : errors) log::error("Reel", "{}", error);
        // Turned once before waiting, since a wait begun with nothing running or waiting would be
        // over immediately.
        loop.turn(0);
        pumpUntil(loop, [&] { return http->running() + http->waiting() == 0; });
        std::lock_guard lock(mutex);
        return std::exchange(arrived, {}).size();
    };
    log::warn("Reel", "slow");
    // Three errors but two requests, because the second "a" falls within the five seconds. The
    // listener hears repeats and the warning all the same.
    EXPECT_EQ(logAll({"a", "b", "a"}), 2u);
    EXPECT_EQ(told, "slow a b a ");
    EXPECT_EQ(logAll({"a"}), 0u);
    // 50 turns of 0.1 make up the five seconds, after which "a" may be sent again.
    for (int i = 0; i < 50; ++i) loop.turn(0.1);
    logs->errorLevel = log::Level::fatal;
    EXPECT_EQ(logAll({"a"}), 0u);
    logs->errorLevel = log::Level::error;
    logs->userId = "77";
    log::error("Reel", "a");
    loop.turn(0);
    pumpUntil(loop, [&] { return http->running() == 0; });
    // Exactly one request: the "a" held back at level fatal was neither sent nor counted as sent.
    // The body is form-encoded, so %22first%22%3A%22a%22 reads "first":"a".
    EXPECT_THAT(arrived, testing::ElementsAre(testing::AllOf(
                             testing::HasSubstr("user_id=77&"), testing::HasSubstr("&log_level=3&"),
                             testing::HasSubstr("%22first%22%3A%22a%22"), testing::HasSubstr("&messageEncrypt="))));
}

} // namespace
} // namespace zumo
