/*
 * Checks how a SmartFoxConnector gets into a room over a socket and what it does when the server
 * keeps silent, throws it out or breaks off halfway. SocketHost plays the server and fails at a
 * chosen step. The fixture asks for room 7 in its constructor, before any server is known; start
 * then supplies the addresses and begins the service, which carries out the waiting join.
 * Callbacks leave a word in heard, for which the tests pump the loop.
 */
#include "slots/server/SmartFoxConnector.h"

#include "runtime/mvc/Context.h"
#include "slots/core/RemoteCall.h"
#include "tests/runtime/Pump.h"
#include "tests/runtime/net/LocalServer.h"
#include "tests/slots/MemorySettings.h"

#include <gmock/gmock.h>

#include <atomic>

namespace zumo {
namespace {

using socket::Action;
using testing::ElementsAre;

/// A socket server that lets everybody in, up to the step at which it fails him. Its rooms are called otherwise than
/// their groups.
struct SocketHost {
    // The step at which the host stops playing along. With toAnswer it keeps the line open and
    // says nothing; the later ones make it drop the line.
    enum class Fails { never, toAnswer, atTheDoorOfTheRoom, onceInTheRoom, onceHeHasPaid };
    explicit SocketHost(Fails fails) : fails(fails) {}

    // Serves one connection until the client closes it or answer() says to drop it. The stream
    // gathers the bytes, since a read may end in the middle of a message or bring several.
    void serve(LocalServer::Connection& connection) {
        ++visits;
        socket::Stream stream;
        for (auto bytes = connection.read(); !bytes.empty(); bytes = connection.read()) {
            stream.feed(bytesOf(bytes));
            while (auto message = stream.next())
                if (fails != Fails::toAnswer && !answer(connection, *message)) return;
        }
    }
    // Returns false when the line is to be dropped. Messages it has no answer for are passed over
    // and keep the line open.
    bool answer(LocalServer::Connection& connection, const socket::Message& message) {
        auto say = [&](Action action, Value parameters) {
            connection.write(socket::writeMessage({socket::Controller::system, action, std::move(parameters)}));
        };
        if (message.action == Action::handshake) say(Action::handshake, Value::record({{"tk", ""}}));
        if (message.action == Action::login) say(Action::login, Value::record({{"id", 5}, {"un", "77"}}));
        if (message.parameters["c"].asText() == "JoinAnyRoom") {
            // Noted before the host may fail, so that refused attempts are counted too.
            groups.push_back(text(message.parameters["p"]["groupid"]));
            if (fails == Fails::atTheDoorOfTheRoom) return false;
            say(Action::joinRoom, Value::record({{"r", socket::writeRoom({31, "7_1", "machines"}, 1, 50)}}));
            // Breaks the line on the first visit alone, so whoever comes back may stay.
            return fails != Fails::onceInTheRoom || visits > 1;
        }
        if (message.parameters["c"].asText() == "JoinTournamentRoom") {
            numbers.push_back(text(message.parameters["p"]["message_number"]));
            // Loses the very first paid join of this host; the second and later ones are answered.
            // onceHeHasPaid is exempt, since there the terms must arrive.
            if (numbers.size() == 1 && fails != Fails::onceHeHasPaid) return false; // the answer is lost
            auto enter = [&] {
                say(Action::joinRoom, Value::record({{"r", socket::writeRoom({32, "9_1", "contests"}, 1, 50)}}));
            };
            // The room and the terms come as two messages, in either order. With terms first and
            // onceHeHasPaid, the line drops between them: the terms have arrived, the room never
            // does.
            if (!saysTermsFirst) enter();
            connection.write(socket::writeMessage(
                socket::extensionMessage("TournamentRoomJoined", Value::record({{"instance_id", 4}}))));
            if (fails == Fails::onceHeHasPaid) return false;
            if (saysTermsFirst) enter();
        }
        return true;
    }
    Value config() const { return Value::record({{"ip", "127.0.0.1"}, {"port", server.port()}, {"zone", "Slots"}}); }

    const Fails fails;
    bool saysTermsFirst = false;
    std::vector<std::string> groups;  ///< that were asked for
    std::vector<std::string> numbers; ///< of the joins that cost something
    std::atomic<int> visits = 0;
    // Last, because serve() uses the members above; they have to exist before a connection comes
    // and outlive the server.
    LocalServer server{[this](LocalServer::Connection& connection) { serve(connection); }};
};

struct SmartFoxConnectorTest : testing::Test {
    Loop loop;
    Turn turn;
    Ref<Context> context = make<Context>();
    Ref<SmartFoxConnector> connector;
    std::vector<std::string> heard;

    // Joins at once, before initService, so every test also shows that a join can wait for its
    // server.
    SmartFoxConnectorTest() {
        context->startup();
        auto& injector = context->injector();
        injector.mapValue<LocalSettingsStore>(make<MemorySettings>());
        injector.mapSingleton<ZumoGameEnvironment>();
        injector.mapSingleton<StartupParams>();
        injector.mapSingleton<DeviceManager>();
        injector.mapSingleton<User>();
        injector.mapSingleton<SmartFoxConnector>();
        connector = injector.get<SmartFoxConnector>();
        auto note = [this](const char* word) {
            return Callback<>(context.get(), [=, this] { heard.push_back(word); });
        };
        connector->joinSFSRoom("7", -1, note("in"), note("out"));
    }
    // Answers the request for the configuration straight from the dispatch. The listener has to be
    // there before initService, or the request would find nobody. It keeps its own copy of configs
    // because it outlives this function.
    void start(const Value& configs) {
        context->bus().addListener(ApplicationEvent::MAKE_AMF_CALL, context.get(), [configs](Event& event) {
            dynamic_cast<AMFCallEvent&>(event).call->success(configs);
        });
        connector->initService();
    }
};

TEST_F(SmartFoxConnectorTest, AServerThatDoesNotAnswerHasASubstitute) {
    SocketHost silent(SocketHost::Fails::toAnswer), backup(SocketHost::Fails::never);
    start(Value::record({{"sfs_config", silent.config()}, {"sfs_config_backup", backup.config()}}));
    pumpUntil(loop, [&] { return silent.visits == 1; });
    // The clock moves only after the silent host was visited, so the time counts against a
    // connection that stands but gets no answer.
    loop.turn(10);
    pumpUntil(loop, [&] { return !heard.empty(); });
    EXPECT_THAT(heard, ElementsAre("in"));
}

TEST_F(SmartFoxConnectorTest, WhoIsThrownOutAtEveryDoorGivesUp) {
    SocketHost host(SocketHost::Fails::atTheDoorOfTheRoom);
    start(Value::record({{"sfs_config", host.config()}}));
    pumpUntil(loop, [&] { return !heard.empty(); });
    EXPECT_THAT(heard, ElementsAre("out"));
    // The first attempt counts as one of the allowed number, and "out" is said once, at the end,
    // not after each visit.
    EXPECT_EQ(host.visits, SmartFoxConnector::MAX_RETRY_COUNT);
}

TEST_F(SmartFoxConnectorTest, WhoseLineBreaksComesBackByHimself) {
    SocketHost host(SocketHost::Fails::onceInTheRoom);
    start(Value::record({{"sfs_config", host.config()}}));
    // Being let in comes first, the broken line after it; the pause before the return is counted
    // from there.
    pumpUntil(loop, [&] { return !heard.empty() && !connector->isConnected(); });
    loop.turn(SmartFoxConnector::FIRST_PAUSE);
    pumpUntil(loop, [&] { return connector->hasJoined(); });
    EXPECT_EQ(host.visits, 2);
    // He asks again for the group "7", not for "7_1" or "machines", the names the host gave the
    // room he was in.
    EXPECT_THAT(host.groups, ElementsAre("7", "7"));
}

struct ContestJoinTest : SmartFoxConnectorTest {
    Value joined;
    bool wasInRoom = false;
    // Asks for group 9 by an extension call of its own. The join is complete when the message
    // named in endsWith has come and the room has been entered.
    void join() {
        SFSJoinObject contest("9");
        contest.fields.set("extnName", "JoinTournamentRoom");
        contest.endsWith = "TournamentRoomJoined";
        auto onJoined = [this](const Value& answer) {
            joined = answer;
            // Taken at the moment of the callback, since a check after the wait could not tell
            // whether the room was there in time.
            wasInRoom = connector->hasJoined() && connector->roomId() == 32;
        };
        connector->joinSFSRoom(contest, {context.get(), onJoined},
                               {context.get(), [this] { heard.push_back("refused"); }});
    }
};

TEST_F(ContestJoinTest, KeepsItsNumberWhenItIsSentAgainAndEndsWithRoomAndTermsInAnyOrder) {
    SocketHost host(SocketHost::Fails::never);
    start(Value::record({{"sfs_config", host.config()}}));
    for (bool termsFirst : {false, true}) {
        host.saysTermsFirst = termsFirst;
        // Back to missing, or the second round's wait would end at once with the first round's
        // answer.
        joined = {};
        join();
        pumpUntil(loop, [&] { return !joined.isMissing(); });
        EXPECT_EQ(whole(joined["instance_id"]), 4);
        EXPECT_TRUE(wasInRoom) << "what he does there goes through the room";
    }
    // The first round sends its join twice because the host loses one, the second round once:
    // three in all. The repeated join keeps its number, by which a server can see that it is the
    // same; a new join gets a new one.
    ASSERT_EQ(host.numbers.size(), 3u);
    EXPECT_EQ(host.numbers[0], host.numbers[1]);
    EXPECT_NE(host.numbers[1], host.numbers[2]);
    EXPECT_NE(host.numbers[0], "");
}

TEST_F(ContestJoinTest, IsNeverPaidTwiceWhenTheRoomDoesNotCome) {
    SocketHost host(SocketHost::Fails::onceHeHasPaid);
    host.saysTermsFirst = true;
    start(Value::record({{"sfs_config", host.config()}}));
    join();
    pumpUntil(loop, [&] { return heard.size() == 2; });
    // "in" comes from the fixture's own join of room 7, "refused" from the contest.
    EXPECT_THAT(heard, ElementsAre("in", "refused"));
    EXPECT_TRUE(joined.isMissing());
    // Once the terms have come the join counts as paid, so it is reported as refused rather than
    // sent a second time.
    EXPECT_EQ(host.numbers.size(), 1u);
}

} // namespace
} // namespace zumo
