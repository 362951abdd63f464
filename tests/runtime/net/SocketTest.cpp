/*
 * Plays a socket server against the real client over a loopback connection, and checks the message
 * stream on its own. The client's events are gathered as short texts while the test pumps the
 * loop; on the server's threads, Peer cuts the bytes into messages, notes each and answers by its
 * action. The tests compare both records: what the client reported and what the server heard. The
 * last test needs no connection and feeds a stream by hand.
 */
#include "runtime/net/SocketClient.h"
#include "tests/runtime/Pump.h"
#include "tests/runtime/net/LocalServer.h"

#include <zlib.h>

namespace zumo {
namespace {

using socket::Action;
using socket::Controller;

/// Says what a socket server says, and remembers what it was told.
struct Peer {
    // Guards `heard`, which the server's threads fill and the test reads.
    std::mutex mutex;
    std::vector<std::string> heard;

    void serve(LocalServer::Connection& connection) {
        // Outlives the single reads, so a message split between two of them is completed by the
        // second. One read may also hold several messages, hence the inner loop.
        socket::Stream stream;
        for (auto bytes = connection.read(); !bytes.empty(); bytes = connection.read()) {
            stream.feed(bytesOf(bytes));
            while (auto message = stream.next()) answer(connection, *message);
        }
    }
    void answer(LocalServer::Connection& connection, const socket::Message& message) {
        {
            // Noted before the answer goes out, so a test that has seen the answer's event also
            // finds the message here. The lock ends before the sending.
            std::lock_guard lock(mutex);
            heard.push_back(fmt::format("{} {}", static_cast<int>(message.action), toJson(message.parameters)));
        }
        auto say = [&](Action action, Value parameters) {
            connection.write(socket::writeMessage({Controller::system, action, std::move(parameters)}));
        };
        switch (message.action) {
        case Action::handshake: return say(Action::handshake, Value::record({{"tk", "abc"}, {"ct", 1024}}));
        case Action::login:
            // The one name that is refused; any other gets the id 5, which the answer to leaveRoom
            // uses again.
            if (message.parameters["un"].asText() == "nobody") return say(Action::login, Value::record({{"ec", 2}}));
            return say(Action::login, Value::record({{"id", 5}, {"un", message.parameters["un"]}}));
        case Action::leaveRoom:
            return say(Action::userLeftRoom, Value::record({{"u", 5}, {"r", message.parameters["r"]}}));
        case Action::callExtension: {
            auto command = message.parameters["c"].asText();
            // This command gets three messages: the room, an admin message and, from below, the
            // usual echo. The first test expects its events in this order.
            if (command == "JoinAnyRoom") {
                say(Action::joinRoom, Value::record({{"r", socket::writeRoom({31, "CCC_1", "12"}, 1, 50)}}));
                say(Action::message, Value::record({{"t", 3}, {"m", "{\"action\":\"lobby\"}"}}));
            }
            // Leaves `serve` by way of the exception; the handler in SocketTest catches it and
            // returns, and that closes the connection without an answer.
            if (command == "Hang up") throw std::runtime_error("closed");
            auto echo = socket::extensionMessage(command + "Answer", message.parameters["p"]);
            return connection.write(socket::writeMessage(echo));
        }
        default: return;
        }
    }
};

struct SocketTest : testing::Test {
    Loop loop;
    Turn turn;
    Ref<Object> owner = make<Object>();
    Ref<SocketClient> client = make<SocketClient>();
    Peer peer;
    // Declared after `peer`, so it is destroyed first and its threads are joined while `peer`
    // still exists. The catch is needed because an exception that leaves a thread ends the
    // program.
    LocalServer server{[this](LocalServer::Connection& connection) {
        try {
            peer.serve(connection);
        } catch (const std::runtime_error&) {
        }
    }};
    std::vector<std::string> events;

    SocketTest() {
        for (auto type :
             {SocketEvent::CONNECTION, SocketEvent::CONNECTION_LOST, SocketEvent::LOGIN, SocketEvent::LOGIN_ERROR,
              SocketEvent::ROOM_JOIN, SocketEvent::EXTENSION_RESPONSE, SocketEvent::ADMIN_MESSAGE})
            client->addListener(type, owner.get(), [this](Event& event) {
                auto& heard = dynamic_cast<SocketEvent&>(event);
                events.push_back(fmt::format("{} {}{}", event.type().text(), heard.success, heard.command));
            });
    }
    void expect(std::vector<std::string> expected) {
        pumpUntil(loop, [&] { return events.size() >= expected.size(); });
        // The exchange empties the list, so the next call counts from zero. An event too many is
        // not lost: it spoils this comparison or the next one.
        EXPECT_EQ(std::exchange(events, {}), expected);
    }
};

TEST_F(SocketTest, FromConnectionToRoomAndBack) {
    client->connect({"127.0.0.1", server.port(), "Slots"});
    EXPECT_FALSE(client->isConnected());
    expect({"connection true"});
    EXPECT_TRUE(client->isConnected());

    client->login("nobody");
    expect({"loginError false"});
    EXPECT_EQ(client->currentUser(), "");
    client->login("77");
    expect({"login true"});
    EXPECT_EQ(client->currentUser(), "77");

    Value join = Value::record({{"groupid", "12"}, {"roomid", -1}, {"extnName", "JoinAnyRoom"}});
    client->callExtension("JoinAnyRoom", join);
    expect({"roomJoin true", "adminMessage true", "extensionResponse trueJoinAnyRoomAnswer"});
    ASSERT_TRUE(client->lastJoinedRoom());
    EXPECT_EQ(client->lastJoinedRoom()->id, 31);
    EXPECT_EQ(client->lastJoinedRoom()->group, "12");
    client->leaveRoom();
    // Leaving raises none of the events listened to, so the test waits for the room itself to go.
    pumpUntil(loop, [&] { return !client->lastJoinedRoom(); });

    client->callExtension("UserSpinWin", Value::record({{"Amount", 7}}), 31, {{"Amount", SocketType::longInteger}});
    client->disconnect(); // what was said before still arrives
    EXPECT_FALSE(client->isConnected());
    pumpUntil(loop, [&] {
        std::lock_guard lock(peer.mutex);
        // One message from connecting, two logins, the join, the leaving and the spin make six.
        // The last was sent just before disconnect.
        return peer.heard.size() == 6;
    });
    EXPECT_EQ(peer.heard[1], R"(1 {"zn":"Slots","un":"nobody","pw":""})");
    EXPECT_EQ(peer.heard[5], R"(13 {"c":"UserSpinWin","r":31,"p":{"Amount":7}})");
    // Gives an answer to the spin the chance to come through, which must not become an event.
    loop.turn(0);
    EXPECT_TRUE(events.empty()) << "nothing is heard of a connection that was given up";
}

TEST_F(SocketTest, RefusedLostAndTakenUpAgain) {
    // The temporary server is gone at the end of this line, which leaves a port number where
    // nobody listens.
    int closedPort = LocalServer([](auto&) {}).port();
    client->connect({"127.0.0.1", closedPort, ""});
    expect({"connection false"});
    // Replaced at once by the next connect. Its failure must stay silent: a "connection false"
    // would upset one of the lists expected below.
    client->connect({"no host of this name", server.port(), ""});
    client->connect({"127.0.0.1", server.port(), ""});
    expect({"connection true"});
    client->callExtension("Hang up");
    expect({"connectionLost true"});
    EXPECT_FALSE(client->isConnected());
    client->callExtension("Dropped");
    client->connect({"127.0.0.1", server.port(), ""});
    expect({"connection true"});
}

TEST(SocketStream, CutsMessagesWhereverTheBytesBreak) {
    Value::Bytes bytes;
    auto say = [&](Value text) {
        auto message = socket::writeMessage(socket::extensionMessage("say", Value::record({{"text", text}})));
        bytes.insert(bytes.end(), message.begin(), message.end());
    };
    say("short");
    // Longer than 65,535, the most that a length of two bytes can tell.
    say(std::string(70'000, 'x'));
    // The same again, packed as a server does with long ones.
    auto plain = socket::writeMessage(socket::extensionMessage("say", Value::record({{"text", "packed"}})));
    std::vector<std::uint8_t> packed(compressBound(plain.size()));
    auto size = static_cast<uLongf>(packed.size());
    // Skips the three bytes before the body, one of flags and two of length, and packs the rest.
    // The new header is written by hand with a high length byte of 0, so the packed size has to
    // stay below 256.
    compress(packed.data(), &size, plain.data() + 3, plain.size() - 3);
    bytes.insert(bytes.end(), {0xA0, 0, static_cast<std::uint8_t>(size)});
    bytes.insert(bytes.end(), packed.begin(), packed.begin() + static_cast<std::ptrdiff_t>(size));

    socket::Stream stream;
    std::vector<std::string> heard;
    // Steps of 7 bytes break headers and bodies at many places. Of 20 bytes the pieces would be 7,
    // 7 and 6, which is what the min is for.
    for (std::size_t i = 0; i < bytes.size(); i += 7) {
        stream.feed(ByteView(bytes).subspan(i, std::min<std::size_t>(7, bytes.size() - i)));
        while (auto message = stream.next()) heard.push_back(message->parameters["p"]["text"].asText());
    }
    ASSERT_EQ(heard.size(), 3u);
    EXPECT_EQ(heard[0], "short");
    EXPECT_EQ(heard[1].size(), 70'000u);
    EXPECT_EQ(heard[2], "packed");

    socket::Stream small(1000);
    // The four bytes after the first announce 0x7FFFFFFF, about two billion bytes, against a limit
    // of 1000. It must throw on the header alone, as no body ever follows.
    small.feed(std::vector<std::uint8_t>{0x88, 0x7F, 0xFF, 0xFF, 0xFF});
    EXPECT_THROW(small.next(), DataError) << "a length that nobody should wait for";
}

} // namespace
} // namespace zumo
