/*
 * Checks the slot machine's arithmetic in three ways: against boards worked out by hand, against
 * the sum of all outcomes, and against the machines in the pack. A hand-made case goes from stops
 * to a board, from the board to wins, and through describe to one string, so that a failure shows
 * symbol, count, line and pay together. Broken settings must be refused by the constructor, with a
 * message that says where.
 */
#include "server/content/Content.h"
#include "server/machine/Returns.h"
#include "tests/Paths.h"
#include "tests/server/SmallMachine.h"

#include "runtime/core/Json.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

/// "7x3@1 W" for three sevens on line 1 with a wild among them: symbol, count, line, and what it pays.
std::string describe(const SlotMachine& machine, SlotMachine::Stops stops, const SlotMachine::Terms& terms) {
    std::string all;
    for (auto& win : machine.wins(machine.board(stops), terms))
        all += fmt::format("{}{}x{}@{}{}={}", all.empty() ? "" : " ", machine.symbol(win.symbol).id, win.count,
                           win.line, win.wildUsed ? "w" : "", win.pays);
    return all;
}

TEST(SlotMachineMathematics, PaysWhatTheReelsShow) {
    SlotMachine machine(smallMachine(), "small");
    struct Case {
        const char* what;
        SlotMachine::Stops stops;
        SlotMachine::Terms terms;
        const char* wins;
    };
    // Strips: 1 2 3 9 1 2 | 1 2 8 3 1 9 | 1 3 8 2 9 1; line 1 is the middle row, 2 the top, 3 the bottom.
    const Case cases[] = {
        {"lines in their order, a wild or two at the end", {0, 0, 0}, {3}, "1x3@2=5 3x3@3w=10"},
        {"and nothing on lines that are not played", {0, 0, 0}, {1}, ""},
        {"a window over the end of the strip", {5, 5, 5}, {3}, "1x3@1=5"},
        {"wilds complete the line, in any place", {0, 1, 1}, {1}, "2x3@1w=8"},
        {"two pay where the table says so", {1, 2, 3}, {1}, "3x2@1=2"},
        {"scatters pay anywhere, in whole bets", {2, 4, 3}, {1}, "9x3@0=4"},
        {"and more with more lines", {2, 4, 3}, {3}, "1x3@3=5 9x3@0=12"},
        {"free spins may pay more", {0, 0, 0}, {.lines = 3, .multiplier = 4}, "1x3@2=20 3x3@3w=40"},
        {"or have one more wild", {0, 0, 0}, {.lines = 3, .alsoWild = 1}, "3x3@1w=10 1x3@2=5 3x3@3w=10"},
    };
    for (auto& c : cases) EXPECT_EQ(describe(machine, c.stops, c.terms), c.wins) << c.what;
}

TEST(SlotMachineMathematics, EveryWayPays) {
    SlotMachine machine(smallMachine(true), "small");
    // Here the bet is total_bet_multiplier, not the number of paylines.
    EXPECT_EQ(machine.mostLines(), 5);
    // 1 2 3 | 1 2 8 | 1 3 8: one way twice over the wilds.
    EXPECT_EQ(describe(machine, {0, 0, 0}, {5}),
              "1x3@0=5 1x3@0w=5 1x3@0w=5 1x3@0w=5 2x3@0w=8 2x3@0w=8 3x3@0w=10 3x3@0w=10");
}

TEST(SlotMachineMathematics, ReturnIsThatOfAllOutcomesTogether) {
    for (bool allWays : {false, true}) {
        SlotMachine machine(smallMachine(allWays), "small");
        std::int64_t bets = 0, paid = 0;
        SlotMachine::Stops stops{};
        for (stops[0] = 0; stops[0] < 6; ++stops[0])
            for (stops[1] = 0; stops[1] < 6; ++stops[1])
                for (stops[2] = 0; stops[2] < 6; ++stops[2]) {
                    // Each of the 6 x 6 x 6 = 216 boards costs one full bet, so with all ways the
                    // bets come to 1080.
                    bets += machine.mostLines();
                    for (auto& win : machine.wins(machine.board(stops), {machine.mostLines()})) paid += win.pays;
                }
        EXPECT_NEAR(machine.returned(), static_cast<double>(paid) / static_cast<double>(bets), 1e-12);
    }
}

TEST(SlotMachineMathematics, EveryPackedMachineIsHonest) {
    Content content(tests::pack);
    // The message is evaluated only on failure, so front() is not called on an empty list.
    EXPECT_TRUE(content.faults().empty()) << content.faults().front().what;
    // Without this an empty pack would pass, as the loop would check nothing.
    EXPECT_FALSE(content.rooms().empty());
    for (auto& room : content.rooms()) {
        auto returned = number(room.settings["return"]);
        // The setting is in percent, while measure gives a fraction.
        EXPECT_TRUE(returned >= 94 && returned <= 96) << text(room.settings["name"]) << " returns " << returned;
        // Whatever the packer measured is what this server plays.
        EXPECT_NEAR(measure(*room.rules, 200000).total * 100, returned, 4) << text(room.settings["name"]);
    }
}

TEST(SlotMachineMathematics, BrokenSettingsSayWhereTheyAreBroken) {
    struct Case {
        const char* edit;
        const char* message;
    };
    const Case cases[] = {
        {R"({"reels": [[1, 2, 3], [1, 2, 3], [1, 2, 44]]})", "m.json: reel 3 has the unknown symbol 44"},
        {R"({"reels": [[1, 2, 3], [1, 2], [1, 2, 3]]})", "m.json: reel 2 is too short"},
        {R"({"lines": [[0, 0, 0], [0, 3, 0]]})", "m.json: payline 2 leaves the reels"},
        {R"({"symbols": {"1": {"type": "NORMAL", "pays": {"-3": 5}}}})", "m.json: symbol 1 pays 5 for -3"},
    };
    for (auto& c : cases) {
        auto settings = smallMachine();
        auto edits = parseJson(c.edit);
        // An edit replaces a whole top-level key; the rest of the small machine stays valid.
        for (auto& [key, value] : edits.members()) settings.set(key, value);
        try {
            SlotMachine machine(settings, "m.json");
            ADD_FAILURE() << "accepted: " << c.edit;
        } catch (const DataError& e) {
            EXPECT_STREQ(e.what(), c.message);
        }
    }
}

} // namespace
} // namespace zumo::server
