/*
 * Tests the bonus games and special rules that settings can add to a machine, by driving Rules
 * directly, without a server. rulesWith puts them into the small machine. A test then hands choose
 * or play a seat, dice with a fixed seed and the state of a bonus, and reads the result from that
 * bonus, the spin or the answer.
 */
#include "server/machine/Rules.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

std::unique_ptr<Rules> rulesWith(const char* bonusGames, const char* rules = "{}") {
    auto file = smallMachine();
    file.set("rules", parseJson(rules));
    file.set("bonus_games", parseJson(bonusGames));
    return readRules(file, "small");
}

TEST(TileMatchTest, PaysForTheTilesThatCanHaveBeenTurned) {
    auto rules = rulesWith(R"({"27": {"game": "tile-match", "values": [1, 2, 5], "ladder": [0]}})");
    // Tiles 0 to 2 are worth 1, tiles 3 to 5 are worth 2 and tiles 6 to 8 are worth 5; the third
    // tile of a kind ends the game. In the second case turns three and four add 10 and 20, but the
    // closing fifth turn does not add its 40.
    const struct {
        const char* what;
        std::vector<Value> picks;
        int bets;
    } cases[] = {
        {"three at once", {0, 1, 2}, 3},
        {"the ladder counts from the third turn on, but not for the last",
         {0, 3, 1, 6, 2},
         1 + 2 + 1 + 5 + 1 + 10 + 20},
        {"twice the same, no tile at all, and after the end", {0, 0, 99, -1, 1, 2, 6}, 3},
    };
    for (auto& c : cases) {
        Seat seat;
        Dice dice(1);
        auto bonus = parseJson(R"({"bonus_game_id": "27", "bet_per_line": 5, "lines": 3, "choices_left": 1,
            "positions": [0, 0, 0, 1, 1, 1, 2, 2, 2], "ladder_awards": [0, 0, 10, 20, 40, 80, 160, 320, 640]})");
        rules->choose(seat, dice, bonus, Value::record({{"picks", Value::list(c.picks)}}));
        // Earnings are in coins, at 5 a line on 3 lines; bonus_wins leaves out the bet per line.
        // The second case has 40 bets, which gives 600 and 120.
        EXPECT_EQ(whole(bonus["feature_earnings"]), c.bets * 15) << c.what;
        EXPECT_EQ(whole(bonus["bonus_wins"]), c.bets * 3) << c.what;
    }
}

TEST(StickyWildsTest, NoWildLeavesBeforeTheLastFreeSpin) {
    auto rules = rulesWith(R"({"26": {"game": "free-spins", "spins": 4}})", R"({"name": "sticky-wilds", "drops": 2})");
    Dice dice(3);
    for (int round = 0; round < 50; ++round) {
        Seat seat;
        auto bonus = parseJson(R"({"feature_pending_count": 4, "feature_total_count": 4})");
        Value before;
        std::int64_t wilds = 0;
        for (int i = 0; i < 4; ++i) {
            Spin spin{seat, dice, {1, 3}, bonus};
            rules->play(spin);
            auto answer = Value::record();
            rules->tellSpin(spin, answer);
            const auto shown = answer["feature_data"]["display"].clone();
            wilds = 0;
            for (std::size_t reel = 0; reel < 3; ++reel)
                for (std::size_t row = 0; row < 3; ++row) {
                    wilds += text(shown[reel][row]) == "8";
                    // In the first spin before still holds nothing, so comparing starts with the
                    // second.
                    if (text(before[reel][row]) == "8") EXPECT_EQ(text(shown[reel][row]), "8");
                }
            before = shown;
        }
        // The count starts anew with each spin, so this is about the last one. Without it a round
        // that shows no wild would pass.
        EXPECT_GT(wilds, 0);
    }
}

TEST(RiskWheelTest, AddsUpUntilASliceTakesAll) {
    auto rules = rulesWith(R"({"1": {"game": "risk-wheel", "slices": [2, 3], "busts": [0, 1], "consolation": 1}})");
    Seat seat;
    Dice dice(1);
    auto bonus = parseJson(R"({"bonus_game_id": "1", "bet_per_line": 10, "lines": 3, "choices_left": 3, "bonus_wins": 0,
                               "display": [[6, 9], [0, 9], [0, 9]]})");
    // The display holds multiples of the bet per line: 6 x 10 = 60, and 9 x 10 more makes 150. The
    // 0 in the third turn takes that away and leaves 1 x 30.
    const auto turn = [&](int slice) {
        rules->choose(seat, dice, bonus, parseJson(R"({"level": 1})"), Value::record({{"pick", slice}}));
        return whole(bonus["feature_earnings"]);
    };
    EXPECT_EQ(turn(0), 60);
    EXPECT_EQ(turn(1), 150);
    EXPECT_EQ(turn(0), 30) << "a consolation";
    EXPECT_EQ(whole(bonus["is_consolation"]), 1);
    EXPECT_EQ(whole(bonus["choices_left"]), 0);
}

TEST(RulesTest, EachBonusIsWonByItsOwnSymbol) {
    auto file = smallMachine();
    file.edit("symbols").set("7", parseJson(R"({"type": "QUICKPAY", "name": "cannon", "pays": {"3": 1}})"));
    // Each board shows three of one bonus symbol and none of the other: stops 3, 3, 3 run over the
    // end to a middle row of 7s, stops 1, 1, 1 give one of 9s.
    file.set("reels", parseJson(R"([["7", "1", "9", "2"], ["7", "3", "9", "1"], ["7", "2", "9", "3"]])"));
    file.set("bonus_games", parseJson(R"({"4": {"game": "coins", "pays": 5, "won_by": "cannon"},
                                          "1": {"game": "coins", "pays": 5, "won_by": "9"}})"));
    auto rules = readRules(file, "small");
    Dice dice(1);
    const struct {
        const char* stops;
        const char *bonus, *type;
    } cases[] = {{"[3, 3, 3]", "4", "QUICKPAY"}, {"[1, 1, 1]", "1", "BONUS"}};
    for (auto& c : cases) {
        Seat seat;
        Spin spin{seat, dice, {5, 3}, {}, Value::record({{"stops", parseJson(c.stops)}})};
        rules->play(spin);
        ASSERT_EQ(seat.bonuses.size(), 1u) << c.type;
        EXPECT_EQ(text(spin.started[0]["bonus_game_id"]), c.bonus);
        const auto wins = rules->winsOf(spin, spin.landings[0]);
        auto won = std::ranges::find_if(wins.items(), [](auto& win) { return win.has("bonus_game_id"); });
        ASSERT_NE(won, wins.items().end());
        EXPECT_EQ(text((*won)["symbol_type"]), c.type);
    }
}

} // namespace
} // namespace zumo::server
