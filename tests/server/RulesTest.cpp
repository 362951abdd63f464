/*
 * Checks the rules of machines and their bonus games on a small machine, without a server. Each
 * test edits the description of that machine, has readRules() turn it into rules, and plays spins
 * for a seat, which keeps what outlasts a spin: stops, meters and waiting bonus games. What the
 * rules tell in their answers is then compared with what they have paid. The dice are seeded, so a
 * run can be repeated, and where chance decides, many spins are played and the rare cases are
 * counted to make sure they came up.
 */
#include "server/machine/Rules.h"
#include "rules/CascadeReel.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

TEST(CascadeReelTest, SymbolsFallAndNoneComesBack) {
    struct Case {
        const char* what;
        int length, stop;
        std::vector<unsigned> removed; ///< rows, a bit each, step by step
        std::array<int, 3> shown;
    };
    // Bit 0 is the top row. From stop 10 the reel shows 10, 11 and 12; without the middle one 10
    // falls, and 9 comes in above it. If 9 and 12 go next, 10 falls to the bottom and 8 and 7
    // follow, as 9 has been used. On the strip of four, the second fall starts with 0 at the
    // bottom and goes on upwards with 3 and 2 of the strip begun anew.
    const Case cases[] = {
        {"what is above falls into the gap", 40, 10, {0b010}, {9, 10, 12}},
        {"symbols that went before are left out", 40, 10, {0b010, 0b101}, {7, 8, 10}},
        {"over the start of the strip", 40, 0, {0b111}, {37, 38, 39}},
        {"a strip that is used up begins anew", 4, 0, {0b111, 0b111}, {2, 3, 0}},
    };
    for (auto& c : cases) {
        CascadeReel reel(c.length, c.stop);
        for (auto rows : c.removed) reel.remove(rows);
        EXPECT_EQ((std::array{reel.position(0), reel.position(1), reel.position(2)}), c.shown) << c.what;
    }
}

TEST(CascadesTest, EveryStepPaysForWhatItShows) {
    auto file = smallMachine();
    // As a normal symbol it cannot start a bonus game itself, so only the number of steps does.
    file.edit("symbols").edit("9").set("type", "NORMAL");
    file.set("rules", parseJson(R"({"name": "cascades", "ladder": 2})"));
    file.set("bonus_games", parseJson(R"({"25": {"game": "free-spins", "spins": [7, 10]}})"));
    auto rules = readRules(file, "small");
    Dice dice(1);
    int longest = 0;
    for (int i = 0; i < 2000; ++i) {
        // A new seat for each spin, so that its bonus games are those of this spin alone.
        Seat seat;
        Spin spin{seat, dice, {5, 3}};
        rules->play(spin);
        auto answer = Value::record({{"wins", rules->winsOf(spin, spin.landings.front())}});
        rules->tellSpin(spin, answer);
        auto& boards = answer["winning_objects"];
        std::int64_t sum = 0;
        for (auto& board : boards.items()) sum += whole(board["totalWin"]);
        ASSERT_EQ(sum, spin.won);
        ASSERT_EQ(whole(boards[boards.size() - 1]["totalWin"]), 0) << "the last board is only shown";

        // A spin that wins nothing shows one board and has no steps. Two steps give the first
        // entry of "spins", 7, and three or more stay at the last, 10.
        auto steps = static_cast<int>(boards.size()) - 1;
        longest = std::max(longest, steps);
        ASSERT_EQ(seat.bonuses.size(), steps >= 2 ? 1 : 0);
        if (steps >= 2) ASSERT_EQ(whole(spin.started[0]["feature_pending_count"]), steps == 2 ? 7 : 10);
    }
    // Without a longer fall, the case of 10 free spins would have gone unchecked.
    EXPECT_GT(longest, 2);
}

/// A machine with a column of shields, on its small reels.
std::unique_ptr<Rules> shieldRules() {
    auto file = smallMachine();
    file.set("rules", parseJson(R"({"name": "shields", "collects": "2", "values": [1, 3], "plays": 20})"));
    file.set("bonus_games", parseJson(R"({
        "20": {"game": "dice-board", "chance": 0, "rolls": 5, "spots": 12, "sights": [3, 9], "pays": [4, 6],
               "jackpots": 6, "mysteries": [1, 7], "cards": ["coin", "multiply", "move", "collect"], "finds": [1, 2],
               "says": {}},
        "22": {"game": "postcards", "pays": [5, 8, 13]}})"));
    return readRules(file, "small");
}

/// What is in the meter, as an answer tells it.
Value meterOf(const Rules& rules, const Seat& seat) {
    // Goes through the answer and not through the seat's meters, so the tests see the amount a
    // player is told.
    auto answer = Value::record();
    rules.tellSeat(seat, answer);
    return answer["feature_data"]["jackpot_pending_data"];
}

TEST(ShieldsTest, WhatShieldsRaiseIsWonOnTheBoardOnceOrWaits) {
    auto rules = shieldRules();
    Dice dice(1);
    Seat seat;
    std::int64_t raised = 0, won = 0, boards = 0, jackpots = 0, both = 0;
    for (int i = 0; i < 3000; ++i) {
        Spin spin{seat, dice, {5, 3}};
        rules->play(spin);
        auto answer = Value::record({{"wins", rules->winsOf(spin, spin.landings.front())}});
        rules->tellSpin(spin, answer);
        // Shields are worth multiples of the whole stake, which is 5 on each of 3 lines, 15. A
        // shield of 3 raises the jackpot by 45.
        for (auto& shield : answer["feature_data"]["jackpot_data"]["wins"].items())
            raised += whole(shield["shield_bonus"]) * 15;
        // No coin may appear or vanish: what shields have raised is either won already or still in
        // the meter.
        ASSERT_EQ(whole(meterOf(*rules, seat)["jackpot_amount"]), raised - won);
        ASSERT_EQ(std::ranges::count_if(answer["wins"].items(), [](auto& win) { return win.has("bonus_game_id"); }),
                  std::ssize(spin.started.items()));
        both += spin.started.size() == 2;
        if (spin.started.size() == 2)
            ASSERT_EQ(text(spin.started[1]["bonus_game_id"]), "20") << "the column comes last";
        for (auto bonus : spin.started.items()) {
            const bool isBoard = looselyEqual(bonus["bonus_game_id"], "20");
            if (isBoard) ASSERT_EQ(whole(meterOf(*rules, seat)["shield_count"]), 5) << "it is full until it is played";
            if (isBoard) ASSERT_EQ(whole(bonus["bet_per_line"]), 5) << "shields beyond the fifth do not raise the bet";
            // Boards are played step by step here, so the position and the earnings can be checked
            // after each roll and not just at the end.
            while (whole(bonus["choices_left"]) > 0) {
                rules->choose(seat, dice, bonus, Value::record());
                if (isBoard) {
                    ASSERT_GE(whole(bonus["current_position"]), 1);
                    ASSERT_LE(whole(bonus["current_position"]), 12);
                    ASSERT_EQ(whole(bonus["feature_earnings"]),
                              whole(bonus["total_bonus"]) + whole(bonus["jackpot_win"]));
                }
            }
            boards += isBoard;
            jackpots += whole(bonus["jackpot_win"]) > 0;
            won += whole(bonus["jackpot_win"]);
        }
        // The games have been played by hand above. Left in the seat, they would pile up from spin
        // to spin.
        seat.bonuses = Value::list();
    }
    EXPECT_GT(both, 0) << "a column that fills while other symbols win";
    // Some boards must miss the jackpot, or it would never be seen to wait in the meter for a
    // later one.
    EXPECT_GT(boards, jackpots);
    EXPECT_GT(jackpots, 0);
}

TEST(ShieldsTest, BoardsThatWaitAreNotPlayedForTheSameJackpot) {
    auto rules = shieldRules();
    Dice dice(1);
    Seat seat;
    // None of these boards is played, so each later one starts while the earlier ones still wait
    // for the same meter.
    while (seat.bonuses.size() < 3) {
        Spin spin{seat, dice, {5, 3}, {}, parseJson(R"({"bonus": "20"})")};
        rules->play(spin);
    }
    const auto raised = whole(meterOf(*rules, seat)["jackpot_amount"]);
    const auto held = [&] {
        std::int64_t coins = 0;
        for (auto& board : seat.bonuses.items()) coins += whole(board["total_jackpot"]);
        return coins;
    };
    // What the boards promise together is what the meter holds, so no coin is promised twice.
    EXPECT_EQ(held(), raised);
    // As earlier versions have left them: each has seen the same jackpot in the meter.
    seat.meters.set("jackpot", 1000);
    // Two boards now promise the same 1000 and do not say what they hold. Paid in full, they would
    // take 2000 from a meter of 1000. The third keeps its own jackpot, which is why the limits
    // below allow for what was raised.
    for (std::size_t i = 0; i < 2; ++i) {
        seat.bonuses.edit(i).erase("held_jackpot");
        seat.bonuses.edit(i).set("total_jackpot", 1000);
    }
    std::int64_t won = 0;
    for (auto board : seat.bonuses.items()) {
        const auto before = whole(seat.meters["jackpot"]);
        rules->playOut(seat, dice, board);
        won += whole(board["jackpot_win"]);
        EXPECT_LE(whole(seat.meters["jackpot"]) + whole(board["jackpot_win"]), before + raised);
    }
    EXPECT_LE(won + whole(seat.meters["jackpot"]), 1000 + raised);
}

TEST(BonusGameTest, OneThatItsThemeHasDroppedPaysItsAverage) {
    auto file = smallMachine();
    // Read before the games below are set, so these rules stand for a theme that no longer has
    // them.
    const auto none = readRules(file, "small");
    const char* games[] = {
        R"({"game": "free-spins", "spins": 10, "again": 5, "multiplier": 3})",
        R"({"game": "map-picks", "picks": 4, "coins": [1, 2, 5], "more": [1], "more_pays": 1, "spins": [8]})",
        R"({"game": "hi-lo", "rounds": 3, "numbers": [1, 2, 3, 4, 5], "pays": [1, 4, 9, 20]})",
        R"({"game": "watches", "pays": [5, 8, 13]})",
        R"({"game": "race", "paths": ["rro", "oor"], "bags": [1, 2, 5]})",
        R"({"game": "tile-match", "values": [1, 2, 5], "ladder": [0, 1, 2]})",
        R"({"game": "big-wheel", "turns": 3, "pays": [40, 100, 20]})",
        R"({"game": "risk-wheel", "slices": [2, 3, 5, 8], "busts": [0, 1, 2], "consolation": 1})",
        R"({"game": "dice-board", "rolls": 5, "spots": 12, "sights": [3, 9], "pays": [4, 6], "jackpots": 6,
            "mysteries": [1, 7], "cards": ["coin", "multiply", "collect"], "finds": [1, 2], "says": {}})"};
    for (auto* game : games) {
        file.set("bonus_games", Value::record({{"1", parseJson(game)}}));
        const auto rules = readRules(file, "small");
        Dice dice(1);
        Seat seat;
        double played = 0, paid = 0;
        for (int i = 0; i < 400; ++i) {
            auto bonus = rules->deal(seat, dice, "1", {5, 3}, 0);
            // The copy must be taken before the game is played. noteWorth() then writes down its
            // worth while there are still rules that know the game, and playOut() of the others
            // has only that to go by.
            auto dropped = bonus.clone();
            rules->noteWorth(seat, dice, dropped);
            rules->playOut(seat, dice, bonus);
            none->playOut(seat, dice, dropped);
            played += static_cast<double>(whole(bonus["feature_earnings"]));
            paid += static_cast<double>(whole(dropped["feature_earnings"]));
        }
        // One game can differ widely from its average, but over 400 the two sums have to agree
        // within a tenth.
        EXPECT_NEAR(paid / played, 1, 0.1) << game;
    }
}

TEST(BonusGameTest, AnExtraWildThatIsNoSymbolIsAMistake) {
    auto file = smallMachine();
    file.set("bonus_games", parseJson(R"({"7": {"game": "wild-pick", "spins": 1, "symbols": ["1", "nobody"]}})"));
    Dice dice(1);
    Seat seat;
    EXPECT_THROW(readRules(file, "small")->deal(seat, dice, "7", {5, 3}, 0), DataError);
}

TEST(ShieldsTest, ThePictureThatComesAgainPays) {
    auto rules = shieldRules();
    Dice dice(1);
    for (int i = 0; i < 50; ++i) {
        Seat seat;
        Spin spin{seat, dice, {5, 3}, {}, parseJson(R"({"bonus": "22"})")};
        while (!spin.hasStarted("22")) {
            // The same spin is played until the game starts, so what the last try has left must go
            // first. Otherwise the first entry of the started games might belong to an earlier
            // try.
            spin.landings.clear();
            spin.started = Value::list();
            rules->play(spin);
        }
        auto bonus = spin.started[0];
        std::multiset<std::int64_t> seen{whole(bonus["pick_card"]["image"])};
        while (text(bonus["match_status"]) == "false") {
            // As long as the game goes on, the last picture has been seen once. The second time
            // ends it.
            ASSERT_EQ(seen.count(whole(bonus["pick_card"]["image"])), 1u);
            rules->choose(seat, dice, bonus, Value::record());
            seen.insert(whole(bonus["pick_card"]["image"]));
        }
        const auto image = whole(bonus["pick_card"]["image"]);
        EXPECT_EQ(seen.count(image), 2u);
        // Three pictures lie there twice, and each of the six cards is either turned or still
        // remains.
        EXPECT_EQ(seen.size() + bonus["remainning_cards"].size(), 6u);
        // Pictures count from 1, and each pays a multiple of the whole stake: the second gives 8 *
        // 15 = 120.
        EXPECT_EQ(whole(bonus["feature_earnings"]), (std::array{5, 8, 13}[static_cast<std::size_t>(image - 1)] * 15));
        EXPECT_EQ(whole(bonus["choices_left"]), 0);
    }
}

TEST(BonusMachineTest, FreeSpinsArePlayedOnTheBonusGamesOwnReels) {
    auto file = smallMachine();
    file.set("bonus_games", parseJson(R"({"31": {"game": "free-spins", "spins": 2, "machine": {
        "rows": 1, "symbols": {"1": {"type": "NORMAL", "pays": {"3": 7}}, "2": {"type": "NORMAL"}},
        "reels": [["1", "2"], ["1", "2"], ["1", "2"], ["1", "2"]], "lines": [[0, 0, -1, 0], [-1, 0, 0, 0]]}}})"));
    auto rules = readRules(file, "small");
    Dice dice(1);
    Seat seat;
    auto bonus = Value::record({{"bonus_game_id", "31"}, {"feature_pending_count", 2}, {"feature_earnings", 0}});
    // The reels show 1, 1, 2, 1. The first line has -1 at the third reel and so reads three times
    // symbol 1, which pays 7 times the 5 on the line, 35. The second leaves out the first reel and
    // reads 1, 2, 1, which wins nothing.
    Spin spin{seat, dice, {5, 3}, bonus, parseJson(R"({"stops": [0, 0, 1, 0]})")};
    rules->play(spin);
    EXPECT_EQ(spin.won, 7 * 5) << "the first line passes the third reel by";
    auto wins = rules->winsOf(spin, spin.landings[0]);
    // Compared as JSON, so the number has to be a number: a string would come with quotes.
    EXPECT_EQ(toJson(wins[0]["payline_number"]), "1");
    EXPECT_FALSE(seat.stops) << "the machine itself has not moved";
}

TEST(ScatterTest, OnlyBonusSymbolsStartBonusGames) {
    for (auto* type : {"SCATTER", "BONUS"}) {
        auto file = smallMachine();
        file.edit("symbols").edit("9").set("type", type);
        file.set("bonus_games", parseJson(R"({"25": {"game": "free-spins", "spins": 7}})"));
        auto rules = readRules(file, "small");
        Dice dice(1);
        Seat seat;
        Spin spin{seat, dice, {5, 3}, {}, parseJson(R"({"stops": [3, 5, 4]})")};
        rules->play(spin);
        EXPECT_EQ(spin.won, 4 * 15 + 5 * 5) << "a line wins, too";
        EXPECT_EQ(text(rules->winsOf(spin, spin.landings[0])[1]["symbol_type"]), type);
        EXPECT_EQ(seat.bonuses.size(), std::string_view(type) == "BONUS" ? 1 : 0);
    }
}

} // namespace
} // namespace zumo::server
