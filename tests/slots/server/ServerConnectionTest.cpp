/*
 * Runs a ServerConnection against a local HTTP server that speaks AMF and checks how calls are
 * sent, answered, repeated and given up. A test scripts the gateway's replies, connects,
 * dispatches calls on the context's bus and pumps the loop until enough lines stand in heard.
 * Answers and errors go into that one list, so comparing it checks their order too. The script
 * runs on another thread than the test, which is why the flags and counters that steer it are
 * atomic and the kept batches lie behind a mutex.
 */
#include "slots/server/ServerConnection.h"

#include "runtime/mvc/Context.h"
#include "runtime/net/Amf.h"
#include "slots/core/InternetEvent.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/server/InRoomCall.h"
#include "tests/runtime/Pump.h"
#include "tests/runtime/net/LocalServer.h"

#include <gmock/gmock.h>

namespace zumo {
namespace {

using testing::ElementsAre;

/// Answers batches as a test wants it and keeps what it was sent.
class Gateway {
public:
    /// Makes the reply to a batch; a missing one closes the line without a word.
    using Script = std::function<Value(const Value& batch)>;
    explicit Gateway(Script script) : _script(std::move(script)) {}

    std::string url() const { return _server.url("/gateway.php"); }
    // Gives a copy made under the lock, since the server's thread may add a batch while the test
    // still reads.
    std::vector<Value> batches() {
        std::lock_guard lock(_mutex);
        return _batches;
    }

    // Echoes the batch's api_seq, by which the connection knows its answer, and builds the session
    // hash from it: the reply to api_seq 1 carries "hash 1". A later batch thus shows which reply
    // its session came from. Without an error the key is left out altogether.
    static Value reply(const Value& batch, Value answer, Value error = {}) {
        auto reply = Value::record({{"meta", Value::record({{"api_seq", batch["meta"]["api_seq"]},
                                                            {"session_hash", "hash " + text(batch["meta"]["api_seq"])},
                                                            {"session_time", "9"}})},
                                    {"response", Value::list({std::move(answer)})}});
        if (!error.isMissing()) reply.set("error", std::move(error));
        return reply;
    }

private:
    // Cuts off the HTTP head at the empty line and takes the first body of the first AMF message
    // as the batch. The batch is kept before the script runs, so tries that get no reply are
    // counted as well.
    std::string answer(const std::string& request) {
        auto batch = amf::readPacket(bytesOf(std::string_view(request).substr(request.find("\r\n\r\n") + 4)))
                         .messages[0]
                         .body[0];
        {
            // Held for the push alone: a script may block for long, and batches() must not wait
            // for it.
            std::lock_guard lock(_mutex);
            _batches.push_back(batch);
        }
        auto reply = _script(batch);
        if (reply.isMissing()) return "";
        auto packet = amf::writePacket({amf::Version::three, {}, {{"/1/onResult", "", reply}}});
        // The length is passed along because an AMF packet may contain zero bytes, at which a
        // plain C string would end.
        return LocalHttpServer::response({reinterpret_cast<const char*>(packet.data()), packet.size()});
    }

    Script _script;
    std::mutex _mutex;
    std::vector<Value> _batches;
    // Declared last, so that the script, the mutex and the batches its handler uses are built
    // before it and destroyed after it.
    LocalHttpServer _server{[this](const std::string& request) { return answer(request); }};
};

struct ServerConnectionTest : testing::Test {
    Loop loop;
    Turn turn;
    Ref<Context> context = make<Context>();
    Ref<ServerConnection> connection;
    std::vector<std::string> heard; ///< "Service.method + answer", "Service.method - answer", "error code"

    // Maps what the connection needs and puts the gateway's address into StartupParams before the
    // connection is fetched and its service begun. A test calls this once, before its first call.
    void connect(const std::string& url) {
        context->startup();
        auto& injector = context->injector();
        injector.mapSingleton<ZumoGameEnvironment>();
        injector.mapSingleton<StartupParams>();
        injector.mapSingleton<SlotsPlayer>();
        injector.mapSingleton<SmartFoxConnector>();
        injector.mapSingleton<ServerConnection>();
        injector.get<StartupParams>()->set("amf_gateway_url", url);
        // Listens before the service starts, so that an error from the very beginning is heard
        // too.
        context->bus().addListener(ApplicationEvent::HANDLE_ERROR, context.get(), [this](Event& event) {
            heard.push_back(fmt::format("error {}", dynamic_cast<ErrorEvent&>(event).code));
        });
        connection = injector.get<ServerConnection>();
        connection->initService();
    }
    // Without params the call goes out with an empty list in their place. The outcome is noted
    // later, from the loop, never before this returns.
    void call(const std::string& api, Ref<AMFDataVOBase> params = {}) {
        // The name is captured by value because the answer comes after call() has ended; the view
        // in how points to a literal, which lasts.
        auto note = [this, api](std::string_view how) {
            return AMFCallVO::Answer(context.get(), [this, api, how](const Value& answer) {
                heard.push_back(fmt::format("{} {} {}", api, how, toJson(answer)));
            });
        };
        context->bus().dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                                              make<AMFCallVO>(api, params, note("+"), note("-")));
    }
    // The number is the total length of heard, not what is to be added. More lines than asked for
    // end the wait as well, so the tests compare the contents afterwards.
    void waitFor(std::size_t news) {
        pumpUntil(loop, [&] { return heard.size() >= news; });
    }
};

TEST_F(ServerConnectionTest, SendsOneCallAfterAnotherAndEchoesTheSession) {
    // Hands back the user_id that arrived, so the answer shows what was really sent. B.b has no
    // parameters, hence nothing under that key and null as its answer.
    Gateway gateway([](const Value& batch) { return Gateway::reply(batch, batch["requests"][0][1]["user_id"]); });
    connect(gateway.url());
    auto params = make<AMFDataVO>();
    // What the caller writes here doesn't reach the server: the connection puts another id in its
    // place. The params are compared below as they stand after sending, with the replaced id.
    params->user_id = "somebody else";
    call("A.a", params);
    call("B.b");
    EXPECT_EQ(gateway.batches().size(), 0u) << "a call never ends within the dispatch";
    waitFor(2);
    EXPECT_THAT(heard, ElementsAre(R"(A.a + "")", "B.b + null"));

    // Two calls made at once still become two batches, the second sent after the first reply,
    // whose hash it carries.
    auto first = gateway.batches()[0], second = gateway.batches()[1];
    EXPECT_EQ(first["requests"], Value::list({Value::list({"A.a", params->toAssociativeArray()})}));
    EXPECT_EQ(second["requests"], Value::list({Value::list({"B.b", Value::list()})}));
    EXPECT_EQ(text(first["meta"]["api_seq"]), "1");
    EXPECT_EQ(text(first["meta"]["session_hash"]), "");
    EXPECT_EQ(text(second["meta"]["api_seq"]), "2");
    EXPECT_EQ(text(second["meta"]["session_hash"]), "hash 1");
    EXPECT_EQ(whole(second["meta"]["is_retry"]), 0);
    EXPECT_EQ(text(second["meta"]["build"]), "22");
}

TEST_F(ServerConnectionTest, EveryAnswerEndsItsCallOnce) {
    struct Case {
        Value answer, error;
        std::vector<std::string> heard;
    };
    auto error = [](Value code) { return Value::record({{"code", std::move(code)}, {"message", "No."}}); };
    // Without an error, err decides: 0 and "0" succeed, 2 and null fail, and a null answer
    // succeeds. With an error its code is announced first. The negative -503 is announced as 503
    // and the answer 7 still goes through; 450 and the text "601" fail the call with their number.
    // Code 0 is announced as 0 but fails the call with 403, and -1e300, which fits no integer,
    // becomes 9999.
    const Case cases[] = {
        {Value::record({{"err", 0}}), {}, {R"(A.a + {"err":0})"}},
        {Value::record({{"err", "0"}}), {}, {R"(A.a + {"err":"0"})"}},
        {nullptr, {}, {"A.a + null"}},
        {Value::record({{"err", 2}}), {}, {R"(A.a - {"err":2})"}},
        {Value::record({{"err", nullptr}}), {}, {R"(A.a - {"err":null})"}},
        {7, error(-503), {"error 503", "A.a + 7"}},
        {7, error("601"), {"error 601", R"(A.a - {"err":601})"}},
        {7, error(450), {"error 450", R"(A.a - {"err":450})"}},
        {7, error(0), {"error 0", R"(A.a - {"err":403})"}},
        {7, error(-1e300), {"error 9999", R"(A.a - {"err":9999})"}},
    };
    // Read on the server's thread and raised here once the call has ended, so a batch meets the
    // example it belongs to.
    std::atomic<int> next = 0;
    Gateway gateway([&](const Value& batch) { return Gateway::reply(batch, cases[next].answer, cases[next].error); });
    connect(gateway.url());
    for (auto& example : cases) {
        // waitFor counts from the start of the list, so every example begins with an empty one.
        heard.clear();
        call("A.a");
        waitFor(example.heard.size());
        EXPECT_EQ(heard, example.heard);
        ++next;
    }
}

TEST_F(ServerConnectionTest, NobodyChangesAnAnswerForTheOthersWhoHaveIt) {
    Gateway gateway([](const Value& batch) { return Gateway::reply(batch, parseJson(R"({"win": {"coins": 5}})")); });
    connect(gateway.url());
    Value kept;
    auto answered = [&](const Value& answer) {
        kept = answer;
        // Taken out of the answer as a value of its own; setting coins in it must leave both the
        // answer and the kept copy at 5.
        Value win = answer["win"];
        win.set("coins", 0);
    };
    context->bus().dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                                          make<AMFCallVO>("A.a", nullptr, AMFCallVO::Answer(context.get(), answered)));
    // This callback writes nothing into heard, so the wait is for the kept answer itself.
    pumpUntil(loop, [&] { return present(kept); });
    EXPECT_EQ(whole(kept["win"]["coins"]), 5);
}

TEST_F(ServerConnectionTest, AForeignAnswerCostsNobodyHisOwn) {
    Gateway gateway([](const Value& batch) {
        auto reply = Gateway::reply(batch, "mine");
        // The first try gets a reply numbered 99, which belongs to no call here; the repeated one
        // gets its own number.
        if (looselyEqual(batch["meta"]["is_retry"], 0)) reply.edit("meta").set("api_seq", 99);
        return reply;
    });
    int foreign = 0;
    // A foreign answer leaves no trace in heard, so the log tells when it has arrived and been
    // dropped.
    int sink = log::addSink([&](const log::Entry& entry) { foreign += entry.text.ends_with("the answer to 99"); });
    connect(gateway.url());
    call("A.a");
    call("B.b");
    // The clock moves only while nothing is under way: a slow machine must not look like a server that is gone.
    for (int calls = 1; calls <= 2; ++calls) {
        pumpUntil(loop, [&] { return foreign == calls; });
        // The calls before this one are answered, this one not yet: the foreign reply must not end
        // it.
        EXPECT_EQ(heard.size(), calls - 1u);
        loop.turn(ServerConnection::RESPONSE_TIMEOUT_TIME);
        waitFor(calls);
    }
    // The sink refers to a local counter and has to go before that does. It stands before the
    // ASSERT, which may leave the test early.
    log::removeSink(sink);
    EXPECT_THAT(heard, ElementsAre(R"(A.a + "mine")", R"(B.b + "mine")"));
    auto batches = gateway.batches();
    ASSERT_EQ(batches.size(), 4u);
    // The order is A.a, A.a again, B.b, B.b again. The repeated batch keeps its api_seq and
    // differs in is_retry, by which a server can tell it from a new call.
    auto again = batches[1];
    EXPECT_EQ(text(again["requests"][0][0]), "A.a");
    EXPECT_EQ(text(again["meta"]["api_seq"]), "1");
    EXPECT_EQ(whole(again["meta"]["is_retry"]), 1);
}

TEST_F(ServerConnectionTest, WhoWaitsLongIsToldAsLongAsHeWaits) {
    std::atomic<bool> isAwake = false;
    // Holds the reply back on the server's thread while the test moves the clock.
    Gateway gateway([&](const Value& batch) {
        while (!isAwake) std::this_thread::yield();
        return Gateway::reply(batch, 1);
    });
    connect(gateway.url());
    context->bus().addListener(InternetEvent::SLOW, context.get(), [this](Event& event) {
        heard.push_back(dynamic_cast<InternetEvent&>(event).isAvailable ? "over" : "slow");
    });
    call("A.a");
    // One step short of PATIENCE nothing is said; the next step brings the notice.
    loop.turn(ServerConnection::PATIENCE - 1);
    EXPECT_TRUE(heard.empty());
    loop.turn(1);
    EXPECT_THAT(heard, ElementsAre("slow"));
    // Releases the script. The checks above are EXPECTs, which don't leave the test, so this line
    // is reached even when one fails.
    isAwake = true;
    waitFor(3);
    EXPECT_THAT(heard, ElementsAre("slow", "over", "A.a + 1"));
}

TEST_F(ServerConnectionTest, GivesUpAfterFourTriesAndTellsEverybodyOnce) {
    std::atomic<bool> isUp = false;
    // While the server is down the script returns a missing value, and the line closes without a
    // reply.
    Gateway gateway([&](const Value& batch) { return isUp ? Gateway::reply(batch, 1) : Value(); });
    connect(gateway.url());
    call("A.a");
    call("B.b");
    waitFor(3);
    // One error for both calls, then a failure for either. B.b is refused along with A.a instead
    // of going through tries of its own.
    EXPECT_THAT(heard, ElementsAre("error 401", R"(A.a - {"err":401})", R"(B.b - {"err":401})"));
    EXPECT_EQ(gateway.batches().size(), 4u);
    // Giving up is not final: a call made afterwards is sent as usual.
    isUp = true;
    call("C.c");
    waitFor(4);
    EXPECT_EQ(heard.back(), "C.c + 1");
}

TEST_F(ServerConnectionTest, ATournamentWithoutItsSocketEndsAndLetsThePlayerOut) {
    Gateway gateway([](const Value& batch) { return Gateway::reply(batch, 1); });
    connect(gateway.url());
    // Requires the socket, though no room was joined through it. The tournament call fails with
    // 300 and takes the waiting A.a with it, yet leaving the room must still work.
    context->injector().get<SmartFoxConnector>()->isSFSRequired = true;
    call("Tournament.machineSpin");
    call("A.a");
    waitFor(3);
    EXPECT_THAT(heard, ElementsAre("error 300", R"(Tournament.machineSpin - {"err":300})", R"(A.a - {"err":300})"));
    call("Game.leaveRoom");
    waitFor(4);
    EXPECT_EQ(heard.back(), "Game.leaveRoom + 1");
}

TEST_F(ServerConnectionTest, WhoHasLeftARoomHearsOnlyWhatHeHasWonThere) {
    struct SpinVO final : AMFDataInRoomVO {
        explicit SpinVO(std::int64_t contest = 0) { user_tournament_id = contest; }
        void fields(Fields& f) override {
            AMFDataInRoomVO::fields(f);
            f("bonus_game_id", game);
        }
        std::string game;
    };
    Gateway gateway([](const Value& batch) {
        return Gateway::reply(batch,
                              text(batch["requests"][0][0]) == "Game.machineSpin"
                                  ? Value::record({{"coins", 500}})
                                  : Value::record({{"totalWin", 90}, {"bonusActualWins", 30}, {"jackpotWins", 20}}));
    });
    connect(gateway.url());
    context->bus().addListener(UserModelUpdateEvent::UPDATE_USER_MODEL, context.get(), [this](Event& event) {
        auto& coins = dynamic_cast<CoinsEvent&>(event);
        // A credit is noted with a plus, another kind of update with an equals sign.
        heard.push_back((coins.updateEventType == CoinsEvent::CREDIT ? "+" : "=") + text(coins.data()));
    });
    call("Game.machineSpin", make<SpinVO>());
    call("BonusGame.gameEnd", make<SpinVO>());
    call("BonusGame.gameEnd", make<SpinVO>(7));
    call("Game.leaveRoom", make<AMFDataVO>());
    // Sent before the loop has run, so the player is gone before the first of the four answers
    // arrives.
    context->bus().dispatch<GameUIEvent>(GameUIEvent::LEAVE_ROOM);
    waitFor(3);
    ASSERT_EQ(heard.size(), 3u);
    // The spin's answer sets the balance to 500. The bonus game adds 30 + 20 = 50 from its actual
    // and jackpot wins, not the 90 of totalWin. The one with contest 7 changes no balance, and the
    // callbacks of these three calls stay silent.
    EXPECT_EQ(heard[0] + " " + heard[1], "=500 +50");
    EXPECT_TRUE(heard[2].starts_with("Game.leaveRoom"));
    // All four calls reach the server although the player has left; it is their answers that are
    // treated differently.
    EXPECT_EQ(gateway.batches().size(), 4u);
}

} // namespace
} // namespace zumo
