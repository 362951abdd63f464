/*
 * Sends events and log messages to a running server over HTTP and checks which it accepts. A
 * client first asks for the startup parameters, since they hold the name and password that events
 * must carry; log messages are signed instead.
 */
#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"
#include "runtime/net/HttpClient.h"
#include "server/GameServer.h"
#include "tests/Paths.h"
#include "tests/server/Client.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

TEST(ReportsServerTest, TakesReportsAndLogsOfItsOwnClientsOnly) {
    GameServer server({.content = tests::pack, .logKey = "0123456789", .test = true});
    server.start();
    Client client(server.port());
    auto parameters = parseJson(client.send("/slots/app/api/startup.php", "build=22").body);
    auto event = [&](const std::string& password, const std::string& values) {
        return client
            .send(HttpRequest::get("/reports/events", {{"User", text(parameters["vertica_user"])},
                                                       {"Password", password},
                                                       {"Procedure", "SZ_APLDSC"},
                                                       {"Parameters", values}})
                      .url)
            .status;
    };
    auto password = text(parameters["vertica_pass"]);
    constexpr auto values = "[7,1,null,null,null,3,4,5]";
    // A wrong password gives 403, while too few values or a broken list give 400.
    EXPECT_EQ(event("guess", values), 403);
    EXPECT_EQ(event(password, "[7]"), 400);
    EXPECT_EQ(event(password, "7]"), 400);
    EXPECT_EQ(event(password, values), 200);
    auto kept = client.send("/test/reports").body;
    // Only the accepted event is kept, its last value, 5, as coin_balance, and the password is not
    // stored with it.
    EXPECT_EQ(parseJson(kept).size(), 1u);
    EXPECT_EQ(parseJson(kept)[0]["data"]["coin_balance"], Value(5));
    EXPECT_EQ(kept.find(password), kept.npos);

    auto log = [&](const std::string& signature) {
        return client.send("/slots/app/api/amf_log.php", "message=Oops&messageEncrypt=" + signature).status;
    };
    // The signature is the MD5 of logKey followed by the message; hashing the message alone is
    // refused.
    EXPECT_EQ(log(md5Hex("0123456789Oops")), 200);
    EXPECT_EQ(log(md5Hex("Oops")), 403);
}

} // namespace
} // namespace zumo::server
