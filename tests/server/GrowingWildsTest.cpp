/*
 * Plays a small test machine with known reels and checks what its two bonus games pay. The fixture
 * rewrites the machine's rules, so that 3 is the one wheel multiplier, and spins until the wanted
 * game has started. The tests then reckon the payout a second time from the board or from the bags
 * and compare it with what the rules report.
 */
#include "server/machine/Rules.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

class GrowingWildsTest : public testing::Test {
protected:
    static std::unique_ptr<Rules> rules() {
        auto file = smallMachine();
        file.edit("reels").edit(2) = parseJson(R"(["1", "3", "8", "2", "1", "9"])");
        file.set("rules", parseJson(R"({"name": "growing-wilds", "reels": [2, 3], "wheel": 10, "multipliers": [3]})"));
        file.set("bonus_games", parseJson(R"({"17": {"game": "race", "paths": ["roo", "orr"], "bags": [1, 2, 5]},
                                              "18": {"game": "reel-wheel", "chance": 0}})"));
        return readRules(file, "small");
    }
    /// Spins until this bonus game is won.
    Spin spinFor(const char* bonus) {
        // The seat starts afresh for each try, but the dice roll on; with the same dice each time
        // the loop would repeat one result and might not end.
        for (;;) {
            seat = {};
            Spin spin{seat, dice, {5, 3}, {}, Value::record({{"bonus", bonus}})};
            machine->play(spin);
            if (!spin.started.empty()) return spin;
        }
    }
    const std::unique_ptr<Rules> machine = rules();
    Dice dice{4};
    Seat seat;
};

TEST_F(GrowingWildsTest, WinsThroughTheWheelPayItsMultiplierOnce) {
    for (int i = 0; i < 50; ++i) {
        const auto spin = spinFor("18");
        auto& bonus = spin.started[0]["bonus"];
        EXPECT_EQ(text(bonus["multiplier"]), "3x");
        auto& [reel, row] = bonus["highLightReelWheel"][0].members().front();
        const auto at = static_cast<std::size_t>(whole(Value(reel)));
        std::int64_t paid = 0;
        for (auto& win : spin.landings[0].wins) {
            // The same board is reckoned again without the wheel, which gives the plain pay of
            // each line to compare with.
            auto plain = machine->machine().wins(spin.landings[0].board, {.lines = 3});
            auto same = std::ranges::find(plain, win.line, &SlotMachine::Win::line);
            // Reels count from 0, so a win must be longer than the index to reach the wheel: with
            // the wheel on reel 2, a win of 3 reaches it and a win of 2 does not.
            const bool isThrough = static_cast<std::size_t>(win.count) > at && win.rows[at] == whole(row);
            EXPECT_EQ(win.pays, same->pays * (isThrough ? 3 : 1));
            paid += win.pays * 5;
        }
        EXPECT_EQ(spin.won, paid);
        EXPECT_EQ(whole(spin.started[0]["feature_earnings"]), 0) << "the spin has paid it";
    }
}

TEST_F(GrowingWildsTest, ARacePaysWhatTheBackedTeamTakes) {
    for (auto* team : {"red_bags", "orange_bags"}) {
        auto bonus = spinFor("17").started[0];
        // The choice is written into this copy of the bonus, where the checks below read it.
        machine->choose(seat, dice, bonus, Value::record({{"picks", team}}));
        std::int64_t taken = 0;
        for (auto& bag : bonus["money_bags"][team].items()) taken += whole(bag);
        EXPECT_GT(taken, 0);
        EXPECT_EQ(whole(bonus["bonus_wins"]), taken);
        EXPECT_EQ(whole(bonus["feature_earnings"]), taken * whole(bonus["bet_per_line"])) << "as the summary reckons";
        EXPECT_EQ(bonus["money_bags"]["red_bags"].size() + bonus["money_bags"]["orange_bags"].size(), 3u);
        EXPECT_EQ(whole(bonus["choices_left"]), 0);
    }
}

} // namespace
} // namespace zumo::server
