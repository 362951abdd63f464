/*
 * Runs calls, ticks and seats against services that keep their data in a folder of the test's own,
 * and checks what is left after a repetition, a failure or a restart. A call goes through Messages
 * to a handler that changes the player and tells others, and both effects must stand or fall
 * together. The same holds for a feature of a tick. The seat test shows which parts of a seat are
 * kept apart by purpose and which are shared.
 */
#include "server/socket/Messages.h"
#include "server/core/Tick.h"
#include "server/room/Seats.h"
#include "tests/server/SmallMachine.h"

#include <gmock/gmock.h>

#include <filesystem>

namespace zumo::server {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;

struct Friend final : Online::Line {
    void send(Online::Bytes message) override {
        socket::Stream stream;
        stream.feed(*message);
        heard.push_back(stream.next()->parameters["c"].asText());
    }
    void close() override {}
    std::vector<std::string> heard;
};

/// A door that costs a hundred coins and is told to everybody.
Reply passDoor(Call& call) {
    // The word goes out and the coins are taken before the check, so that a refusal has both to
    // undo.
    call.services.online.tellAll({"Somebody came"});
    call.player.coins -= 100;
    if (call.player.coins < 0) throw Refusal(Refusal::tooPoor, "no");
    return {.group = "7",
            .news = {"Welcome", Value::record({{"ticket", call.player.coins}}), {{"ticket", SocketType::longInteger}}}};
}
constexpr Message door[] = {{"Door", passDoor}};

struct ServerFolder : testing::Test {
    // The process number keeps test programs that run at the same time out of each other's
    // folders.
    fs::path folder = fs::temp_directory_path() / fmt::format("zumo-messages-{}", getpid());
    ServerFolder() {
        fs::remove_all(folder);
        fs::create_directories(folder);
    }
    ~ServerFolder() override { fs::remove_all(folder); }
};

TEST_F(ServerFolder, AMessageThatComesAgainIsPaidOnceAlsoAfterARestart) {
    PlayerId id;
    // From 250 coins, the first "1" leaves 150 and its repetition, heard by a new server on the
    // same folder, must find the kept reply and leave 150 as well. "2" leaves 50. "3" would lead
    // to -50, is refused and leaves 50.
    for (auto number : {"1", "1", "2", "3", ""}) { // each with a server of its own
        Services services({.data = folder});
        StagedAnswers staged;
        Messages messages(services, staged, {door});
        // The player is added in the first round alone; later rounds must find him in the folder
        // by the id that is kept outside the loop.
        if (id.empty()) {
            Player player;
            player.coins = 250;
            services.players.add(player);
            id = player.id;
        }
        Friend guest;
        services.online.arrive(guest, PlayerId("1"));
        auto reply = messages.hear(id, "Door", Value::record({{"message_number", number}}));
        auto coins = services.players.find(id)->coins;
        if (std::string_view(number) == "1") {
            ASSERT_TRUE(reply);
            EXPECT_EQ(coins, 150);
            EXPECT_EQ(whole(reply->news.object["ticket"]), 150);
            EXPECT_EQ(reply->group, "7");
            EXPECT_EQ(reply->news.types.at(0).second, SocketType::longInteger);
        } else {
            EXPECT_EQ(coins, 50);
            EXPECT_EQ(reply.has_value(), guest.heard.size() == 1) << "what is refused has not happened";
        }
        EXPECT_FALSE(messages.hear(id, "Window", Value::record()));
    }
}

TEST_F(ServerFolder, WhatFailsInATickUndoesItselfAndStopsNobody) {
    Services services({.data = folder});
    Player player;
    services.players.add(player);
    Friend guest;
    services.online.arrive(guest, player.id);
    constexpr Tick features[] = {[](Services& services) {
                                     attempt(services, [&] {
                                         // Both the coins and the word come before the throw, so
                                         // the balance of 0 and the missing "rich" below show that
                                         // the attempt took them back. The second feature must run
                                         // all the same.
                                         services.players.change(Value::record({{"coins", 7}}));
                                         services.online.tellAll({"rich"});
                                         throw std::runtime_error("a fault that the test wants");
                                     });
                                 },
                                 [](Services& services) { services.online.tellAll({"tick"}); }};
    tick(services, features);
    EXPECT_THAT(guest.heard, ElementsAre("tick"));
    EXPECT_EQ(services.players.find(player.id)->coins, 0);
}

TEST_F(ServerFolder, AMachineBesideTheRoomsOwnHasItsOwnSeatAndTheSameDebts) {
    Services services({.data = folder});
    auto file = smallMachine();
    const Room room{"1", 1, file, readRules(file, "test")};
    auto& seats = services.seats;
    const PlayerId ann("1"), bob("2");
    Seat own{SlotMachine::Stops{1, 2, 3}, Value::record({{"bones", 4}}), Value::list({"first"})};
    seats.save(ann, room, own);

    // A seat with a purpose starts without stops and meters, though the room's own seat has both.
    auto beside = seats.find(ann, room, "round");
    EXPECT_FALSE(beside.stops);
    EXPECT_TRUE(beside.meters.empty());
    beside.stops = SlotMachine::Stops{5, 5, 5};
    // Bonuses are the part that the two seats share: this one is added to the list that already
    // holds "first", and is found again at the room's own seat.
    beside.bonuses.push("second");
    seats.save(ann, room, beside, "round");

    own = seats.find(ann, room);
    EXPECT_EQ(own.stops, (SlotMachine::Stops{1, 2, 3}));
    EXPECT_EQ(whole(own.meters["bones"]), 4);
    EXPECT_EQ(toJson(own.bonuses), R"(["first","second"])");
    EXPECT_EQ(seats.find(ann, room, "round").stops, (SlotMachine::Stops{5, 5, 5}));
    EXPECT_FALSE(seats.find(bob, room, "round").stops);

    // Bob is a guest of hers, who has also played here.
    for (auto purpose : {"", "round"})
        seats.save(bob, room, {.meters = Value::record({{"bones", 3}, {"coins", 50}})}, purpose);
    // Ann's 4 bones stay, neither replaced by Bob's 3 nor added to them, while the 50 coins fill a
    // meter that she lacks. At the seat for rounds she has no meters, so she gets both of his.
    seats.takeOver(bob, ann);
    EXPECT_EQ(toJson(seats.find(ann, room).meters), R"({"bones":4,"coins":50})");
    EXPECT_EQ(toJson(seats.find(ann, room, "round").meters), R"({"bones":3,"coins":50})");
}

} // namespace
} // namespace zumo::server
