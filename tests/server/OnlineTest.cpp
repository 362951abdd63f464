/*
 * Puts listeners on the lines of Online and compares what each has heard, decoded from the bytes
 * that were sent. Words to a room, a player or everybody go out at once unless a Hold is alive,
 * which keeps them until its release. Rooms belong to one machine and have a limit of players.
 */
#include "server/protocol/Speech.h"

#include <gmock/gmock.h>

#include <set>

namespace zumo::server {
namespace {

using testing::ElementsAre;

struct Listener final : Online::Line {
    void send(Online::Bytes message) override {
        socket::Stream stream;
        stream.feed(*message);
        heard.push_back(stream.next()->parameters["c"].asText());
    }
    void close() override { heard.emplace_back("closed"); }
    std::vector<std::string> heard;
};

TEST(Online, WordsGoToOnePlayerOrOneRoomAndOnlyWhenTheyHold) {
    const Speech speech({});
    Online online(speech);
    Listener ann, bob, cat;
    online.arrive(ann, PlayerId("1"));
    online.arrive(bob, PlayerId("2"));
    online.arrive(cat, PlayerId("3"));
    auto room = online.enter(ann, "101")->id;
    EXPECT_EQ(online.enter(bob, "101", room)->id, room);
    EXPECT_FALSE(online.enter(cat, "102", room)) << "a room of another machine";
    EXPECT_FALSE(online.roomOf(PlayerId("3")));

    online.tellRoom(room, {"room"});
    online.tellPlayer(PlayerId("2"), {"bob"});
    online.tellAll({"all"});
    {
        // This one ends without a release, so what was said meanwhile is dropped.
        Online::Hold undone(online);
        online.tellAll({"never was"});
    }
    EXPECT_THAT(cat.heard, ElementsAre("all"));
    {
        Online::Hold kept(online);
        online.tellPlayer(PlayerId("3"), {"later"});
        // 1e10 is too large for a 32-bit integer. The error comes at the call, while the words are
        // still held, and the refused message doesn't spoil the one that waits.
        EXPECT_THROW(online.tellAll({"x", Value::record({{"n", 1e10}}), {{"n", SocketType::integer}}}), DataError);
        EXPECT_EQ(cat.heard.size(), 1u);
        kept.release();
    }
    EXPECT_THAT(ann.heard, ElementsAre("room", "all"));
    EXPECT_THAT(bob.heard, ElementsAre("room", "bob", "all"));
    EXPECT_THAT(cat.heard, ElementsAre("all", "later"));

    // A player has one line at a time: a second arrival closes the first.
    Listener again;
    online.arrive(again, PlayerId("2"));
    online.tellPlayer(PlayerId("2"), {"hello"});
    EXPECT_THAT(again.heard, ElementsAre("hello"));
    EXPECT_EQ(bob.heard.back(), "closed");
}

TEST(Online, AFullRoomHasAnotherBesideIt) {
    const Speech speech({});
    Online online(speech);
    // The vector has its full size before anybody arrives, since growing would move the lines that
    // Online already holds. The two beyond the limit must share one further room.
    std::vector<Listener> players(Online::mostInRoom + 2);
    std::set<int> rooms;
    for (std::size_t i = 0; i < players.size(); ++i) {
        online.arrive(players[i], PlayerId(i));
        rooms.insert(online.enter(players[i], "101")->id);
    }
    EXPECT_EQ(rooms.size(), 2u);
}

} // namespace
} // namespace zumo::server
