/*
 * Checks the HTTP client and the remoting client on top of it against small servers in the same
 * process. Requests do their work on another thread, but answers reach the test through the loop,
 * so tests pump it until a callback has run. Timeouts and retries follow the loop's clock, which
 * the tests turn forward, while the servers answer in real time; several tests therefore mix short
 * real waits with large turns. Each callback is tied to an owner and goes silent with it.
 */
#include "runtime/net/Amf.h"
#include "runtime/net/RemotingClient.h"
#include "tests/runtime/Pump.h"
#include "tests/runtime/net/LocalServer.h"

#include <gmock/gmock.h>

#include <atomic>

namespace zumo {
namespace {

using testing::HasSubstr;
using Problem = HttpResponse::Problem;

struct HttpTest : testing::Test {
    Loop loop;
    Turn turn;
    Ref<Object> owner = make<Object>();
    Ref<HttpClient> client = make<HttpClient>();

    // Sends one request and pumps the loop until its answer is there. The answer must not come
    // from inside send, as callers would not be ready for it. If none comes, an empty response
    // lets the test go on and fail at its own checks.
    HttpResponse fetch(HttpRequest request) {
        std::optional<HttpResponse> got;
        client->send(std::move(request), owner.get(), [&](HttpResponse& response) { got = std::move(response); });
        EXPECT_FALSE(got) << "answered inside the call that asked";
        pumpUntil(loop, [&] { return got.has_value(); });
        return got.value_or(HttpResponse{});
    }
};

TEST_F(HttpTest, RequestsArriveAsTheyWereMeant) {
    // The server sends the request's own text back as the body, so the checks below read what
    // really went over the wire.
    LocalHttpServer server([](const std::string& request) { return LocalHttpServer::response(request); });

    // The address already has a query, so the new field is joined with an ampersand. Zoë is sent
    // as UTF-8 bytes, and a space becomes %20 instead of a plus.
    auto response = fetch(HttpRequest::get(server.url("/a.php?x=1"), {{"name", "Zoë & Co // 5%"}}));
    EXPECT_TRUE(response.ok());
    EXPECT_THAT(response.body, HasSubstr("GET /a.php?x=1&name=Zo%C3%AB%20%26%20Co%20%2F%2F%205%25 HTTP/1.1\r\n"));

    response = fetch(HttpRequest::form(server.url(), {{"device", "Maker // X"}, {"build", "22"}}));
    EXPECT_THAT(response.body, HasSubstr("POST / HTTP"));
    EXPECT_THAT(response.body, HasSubstr("\r\n\r\ndevice=Maker%20%2F%2F%20X&build=22"));

    auto request = HttpRequest::json(server.url(), Value::record({{"a", 1}}), "application/json;v=1");
    request.headers.push_back({"x-game", "zumo"});
    // A line break in a value would begin a header of its own. The last check demands that nothing
    // of this header's second line is sent, not even as part of the value.
    request.headers.push_back({"x-name", "a\r\nx-injected: 1"});
    response = fetch(std::move(request));
    EXPECT_THAT(response.body, HasSubstr("Content-Type: application/json;v=1\r\n"));
    EXPECT_THAT(response.body, HasSubstr("x-game: zumo\r\n"));
    EXPECT_THAT(response.body, HasSubstr("\r\n\r\n{\"a\":1}"));
    EXPECT_THAT(response.body, testing::Not(HasSubstr("x-injected")));
}

TEST_F(HttpTest, EveryFailureIsTold) {
    LocalHttpServer server([](const std::string& request) {
        // An error status still counts as an answer: status and body arrive, and only ok() is
        // false.
        if (request.starts_with("GET /missing")) return LocalHttpServer::response("gone", "404 Not Found");
        if (request.starts_with("GET /away"))
            return std::string("HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n");
        // Promises 100 bytes and ends after 3, which must not pass for a complete answer.
        if (request.starts_with("GET /short")) return std::string("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nabc");
        return LocalHttpServer::response(std::string(5000, 'x'));
    });
    auto response = fetch(HttpRequest::get(server.url("/missing")));
    EXPECT_EQ(response.status, 404);
    EXPECT_EQ(response.body, "gone");
    EXPECT_FALSE(response.ok());

    EXPECT_EQ(fetch(HttpRequest::get("file:///etc/hostname")).problem, Problem::refused);
    EXPECT_EQ(fetch(HttpRequest::get("")).problem, Problem::refused);
    EXPECT_EQ(fetch(HttpRequest::get("http://127.0.0.1:1/")).problem, Problem::unreached);
    EXPECT_EQ(fetch(HttpRequest::get(server.url("/away"))).problem, Problem::failed);
    EXPECT_EQ(fetch(HttpRequest::get(server.url("/short"))).problem, Problem::failed);
    auto large = HttpRequest::get(server.url());
    // One byte less than the server sends. The client must give up and hand over no part of the
    // body.
    large.largest = 4999;
    response = fetch(std::move(large));
    EXPECT_THAT(response.error, HasSubstr("larger than 4999 bytes"));
    EXPECT_EQ(response.body, "");
}

TEST_F(HttpTest, TimeOutsFollowTheLoopsClockAndEndsComeOnce) {
    LocalServer silent([](LocalServer::Connection& connection) {
        // Reads until the client closes the connection and never answers, so nothing but time,
        // cancelling or a lost owner can end a request.
        while (!connection.read().empty()) {
        }
    });
    int ends = 0;
    auto request = HttpRequest::get(silent.url());
    request.timeout = 15;
    client->send(request, owner.get(), [&](HttpResponse& response) {
        ++ends;
        EXPECT_EQ(response.problem, Problem::timedOut);
    });
    // Adding 100 makes a wrong call from the cancelled or the orphaned request stand out from the
    // one end that is expected.
    int cancelled = client->send(request, owner.get(), [&](HttpResponse&) { ends += 100; });
    auto gone = make<Object>();
    client->send(request, gone.get(), [&](HttpResponse&) { ends += 100; });
    gone = nullptr;

    // 14.9 s are within the limit of 15; the 0.2 s after it pass the limit.
    loop.turn(14.9);
    EXPECT_EQ(ends, 0);
    client->cancel(cancelled);
    loop.turn(0.2);
    EXPECT_EQ(ends, 1);
    loop.turn(100);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(client->running() + client->waiting(), 0u);
}

TEST_F(HttpTest, AFileMayTakeItsTimeAsLongAsItComes) {
    // The number of body bytes the server may have sent so far. The test raises it while the
    // server's thread reads it, hence the atomic.
    std::atomic<int> allowed = 0;
    LocalServer slow([&](LocalServer::Connection& connection) {
        connection.read();
        connection.write("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n");
        for (int sent = 0; sent < 100; std::this_thread::sleep_for(std::chrono::milliseconds(1)))
            for (; sent < allowed; ++sent) connection.write("x");
    });
    auto request = HttpRequest::get(slow.url());
    request.timeout = 60;
    std::vector<std::string> ended;
    auto end = [&](std::string name) {
        return [&ended, name](HttpResponse& response) {
            EXPECT_EQ(response.problem, Problem::timedOut);
            ended.push_back(name);
        };
    };
    double part = 0;
    // This request has a progress callback and the next one has none; that is the difference
    // between a file and a call here. For the call the 60 s count from the start, for the file
    // they begin anew as long as enough arrives.
    client->send(request, owner.get(), end("file"), [&](double now) { part = now; });
    client->send(request, owner.get(), end("call"));
    for (int percent : {5, 10, 15}) {
        // Three turns make 150 s. The call passes its limit in the second one, while the file gets
        // five more bytes after each turn and lives on.
        loop.turn(50);
        allowed = percent;
        // The new bytes must have arrived before the clock jumps again, or the file would seem to
        // stand still.
        pumpUntil(loop, [&] { return part * 100 >= percent; });
    }
    EXPECT_THAT(ended, testing::ElementsAre("call"));

    // Only four more bytes come during the next 61 s, which is too little to keep the file alive.
    allowed = 19; // one that only drips
    for (int i = 0; i < 61; ++i) loop.wait(0.001), loop.turn(1);
    EXPECT_THAT(ended, testing::ElementsAre("call", "file"));
    // The server's loop ends when 100 bytes are sent, so its thread could not finish without this.
    allowed = 100;
}

TEST_F(HttpTest, WaitsForAServerThatStartsAnewButSendsNothingTwice) {
    std::atomic<int> asked = 0;
    std::string elsewhere;
    auto answer = [&](const std::string&) {
        ++asked;
        // With an address in elsewhere, the server passes the request on with a 307, which asks
        // the client to send the same form again to the new place.
        return elsewhere.empty() ? LocalHttpServer::response("ok")
                                 : "HTTP/1.1 307 Away\r\nLocation: " + elsewhere + "\r\nContent-Length: 0\r\n\r\n";
    };
    int port = 0;
    const int kept = LocalServer::boundTo(port); // or another test's server would answer
    auto request = HttpRequest::form(fmt::format("http://127.0.0.1:{}/", port), {{"bet", "5"}});
    // Allows 5 s on the loop's clock for a server that cannot be reached yet.
    request.patience = 5;

    std::unique_ptr<LocalHttpServer> server;
    std::vector<HttpResponse> ends;
    auto send = [&] {
        client->send(request, owner.get(), [&](HttpResponse& response) { ends.push_back(response); });
        // Each try needs its time on the other thread.
        for (int i = 0; i < 20; ++i) loop.wait(0.02), loop.turn(0.1);
    };
    send();
    EXPECT_TRUE(ends.empty());
    server = std::make_unique<LocalHttpServer>(answer, port);
    pumpUntil(loop, [&] { return loop.turn(0.1), !ends.empty(); });
    EXPECT_TRUE(ends.at(0).ok());
    // Several tries were made before the server was up, but the bet must have reached it once.
    EXPECT_EQ(asked, 1);

    // The first server has had it; the second is not there.
    elsewhere = "http://127.0.0.1:1/";
    send();
    // Not unreached: a server has already taken the bet, so trying again could place it twice. The
    // count of 2 confirms that the first server was not asked again.
    EXPECT_EQ(ends.at(1).problem, Problem::failed);
    EXPECT_EQ(asked, 2);

    server = nullptr;
    send();
    // With no server at all the client keeps trying; these turns use up the rest of the patience,
    // and then the request ends as unreached.
    pumpUntil(loop, [&] { return loop.turn(0.1), ends.size() > 2; });
    EXPECT_EQ(ends.at(2).problem, Problem::unreached);
    ::close(kept);
}

TEST_F(HttpTest, TenAtOnceInOrderAndPaused) {
    std::atomic<int> open = 0, most = 0;
    LocalHttpServer server([&](const std::string&) {
        most = std::max(most.load(), ++open);
        // Holding each request for a moment makes them overlap, so that a client going beyond its
        // limit would be noticed.
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        --open;
        return LocalHttpServer::response("ok");
    });
    int answered = 0;
    client->pause(true);
    for (int i = 0; i < 30; ++i)
        client->send(HttpRequest::get(server.url()), owner.get(), [&](HttpResponse& r) { answered += r.ok(); });
    // Even a turn of the loop must not start anything while the client is paused.
    loop.turn(0);
    EXPECT_EQ(client->running(), 0u);
    client->pause(false);
    // Lifting the pause starts as many requests as allowed at once, without waiting for a turn;
    // the others follow as places become free.
    EXPECT_EQ(client->running(), HttpClient::mostAtOnce);
    pumpUntil(loop, [&] { return answered == 30; });
    EXPECT_LE(most, 10);
}

TEST_F(HttpTest, ACallHasOneOutcome) {
    using Kind = RemotingOutcome::Kind;
    LocalHttpServer server([](const std::string& request) {
        // The packet begins after the blank line that ends the headers, hence the 4 for its two
        // line breaks.
        auto call = amf::readPacket(bytesOf(request).subspan(request.find("\r\n\r\n") + 4)).messages.at(0);
        auto answer = [&](const char* how, Value value) {
            // The answer goes to the name that the call gave for it, with /onResult or /onStatus
            // added, and this ending decides between result and fault.
            auto bytes = amf::writePacket({amf::Version::three, {}, {{call.response + how, "null", value}}});
            // The size is passed along because a packet contains zero bytes, at which a plain C
            // string would end.
            return LocalHttpServer::response({reinterpret_cast<char*>(bytes.data()), bytes.size()});
        };
        if (call.target == "Game.spin") return answer("/onResult", call.body[0]);
        if (call.target == "Game.fail") return answer("/onStatus", Value::record({{"code", "Server.Error"}}));
        if (call.target == "Game.page") return LocalHttpServer::response("<html>Welcome to the hotel</html>");
        return LocalHttpServer::response("", "500 Oops");
    });
    auto remoting = make<RemotingClient>(server.url("/gateway?build=22"));
    auto call = [&](const char* method) {
        std::optional<RemotingOutcome> got;
        remoting->call(method, Value::list({Value::record({{"coins", 250}})}), owner.get(),
                       [&](RemotingOutcome& outcome) { got = outcome; });
        // Turning the clock as well lets waits inside the client come to an end.
        pumpUntil(loop, [&] { return loop.turn(0.1), got.has_value(); });
        return got.value_or(RemotingOutcome{Kind::io});
    };
    auto outcome = call("Game.spin");
    EXPECT_EQ(outcome.kind, Kind::result);
    EXPECT_EQ(outcome.value["coins"], Value(250));
    outcome = call("Game.fail");
    EXPECT_EQ(outcome.kind, Kind::fault);
    EXPECT_EQ(outcome.value["code"].asText(), "Server.Error");
    // A page with status 200 is no packet, so it counts as a status problem, just like the 500 of
    // the next call.
    EXPECT_EQ(call("Game.page").kind, Kind::status);
    EXPECT_EQ(call("Game.crash").kind, Kind::status);
    remoting->connectTo("http://127.0.0.1:1/");
    EXPECT_EQ(call("Game.spin").kind, Kind::io);
    // An address that is not HTTP is turned down as a security matter, in contrast to the
    // unreachable server before it, which gives io.
    remoting->connectTo("ftp://127.0.0.1/");
    EXPECT_EQ(call("Game.spin").kind, Kind::security);
}

} // namespace
} // namespace zumo
