/*
 * Checks the translation of machine answers between the newer JSON form and the classic one, for
 * loading a machine and for a spin. Each row of a table holds the same answer in both forms, and
 * both directions are tried from the written text. Where the classic form cannot carry everything,
 * the row also says what remains after the way back. The last test feeds in sparse answers, in
 * which most fields are missing.
 */
#include "rules/ClassicAnswer.h"
#include "runtime/core/Json.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

// One answer in both forms. The texts are parsed before they are compared, so their spacing and
// line breaks do not matter.
struct Case {
    const char *what, *newer, *classic;
    const char* back = nullptr; ///< where the way back knows less
    // This goes only into the way back of a spin. It tells what the classic answer alone may not
    // show: whether the spin was free and whether its symbols fall.
    classic::Played spin{};
};

TEST(ClassicAnswerTest, LoadedMachinesSayTheSameInBothLanguages) {
    // Coins are a number inside user_data on the newer side and a text at the top on the classic
    // side. A first visit loses two things on the way back: the payline template, which the
    // classic form has no place for, and the empty board, which is left out altogether.
    const Case cases[] = {
        {"a first visit",
         R"({"reels": [["3"], ["12"]], "is_all_way_wins": "0", "payline_template_id": "1", "board": [],
             "user_data": {"coins": 800}, "denominations": [1, 2]})",
         R"({"reels": [["3"], ["12"]], "is_all_way_wins": "0", "machine_state": [], "coins": "800",
             "denominations": [1, 2]})",
         R"({"reels": [["3"], ["12"]], "is_all_way_wins": "0", "user_data": {"coins": 800}, "denominations": [1, 2]})"},
        {"meters",
         R"({"user_data": {"coins": 1}, "board": [["3"]], "go_wild_bonus_data": {"feature_pending_count": 7},
             "feature_data": {"jackpot_pending_data": {"jackpot_amount": 90, "shield_count": 4}}})",
         R"({"coins": "1", "machine_state": [["3"]], "go_wild_bonus_data": {"feature_pending_count": 7},
             "jackpot_pending_data": {"jackpot_amount": 90, "shield_count": 4}})"},
    };
    for (auto& c : cases) {
        EXPECT_EQ(classic::loadFrom(parseJson(c.newer)), parseJson(c.classic)) << c.what;
        // This starts from the written classic text and not from the result above, so a mistake
        // made in both directions cannot cancel itself out.
        EXPECT_EQ(classic::newerLoadFrom(parseJson(c.classic)), parseJson(c.back ? c.back : c.newer)) << c.what;
    }
}

// Ordinary classic reels count from 1, so stops of [0, 7] become [1, 8] and a spin count of 0
// becomes 1. Where symbols fall, both stay as they are. On the way out the answer itself is all
// there is to tell the two apart, as spinFrom is given no Played; on the way back the caller has
// to say so.
TEST(ClassicAnswerTest, SpinsSayTheSameInBothLanguages) {
    // Bonus wins go to the front and lose their game id when the pending list has it. The way back
    // hands the ids out again in order: with 22, 18 and 20 pending, the two bonus wins get 22 and
    // 20, as 18 is the reel wheel and has no win. Game 26 is not pending, so its win keeps the id.
    // With falling symbols the bonus win is left out of the classic list and rebuilt from the
    // pending game, with a mode and a count added.
    const Case cases[] = {
        {"a win, on reels that count from 1",
         R"({"stops": [0, 7], "lifetime_spin_count": 0, "coins": 5, "isBigWin": true, "isMegaWin": false,
             "board": [["3"], ["4"]], "wins": [{"pays": 5}]})",
         R"({"stops": [1, 8], "lifetime_spin_count": 1, "coins": 5, "isBigWin": 1, "isMegaWin": 0,
             "display": [["3"], ["4"]], "wins": [{"pays": 5}]})"},
        {"bonus games first, and no game for the reel wheel",
         R"({"isBigWin": false, "isMegaWin": false,
             "wins": [{"pays": 5}, {"symbol_type": "BONUS", "bonus_game_id": "22"}, {"bonus_game_id": "18"},
                      {"symbol_type": "BONUS", "bonus_game_id": "20"}],
             "bonus_pending_data": [{"bonus_game_id": "22"}, {"bonus_game_id": "18", "bonus": {"bonusWinStatus": "true"}},
                                    {"bonus_game_id": "20"}]})",
         R"({"isBigWin": 0, "isMegaWin": 0,
             "wins": [{"symbol_type": "BONUS"}, {"symbol_type": "BONUS"}, {"pays": 5}],
             "bonus_pending_data": [{"bonus_game_id": "22"},
                                    {"bonus_game_id": "18", "bonus": {"triggered": true, "bonusWinStatus": true}},
                                    {"bonus_game_id": "20"}]})",
         R"({"isBigWin": false, "isMegaWin": false,
             "wins": [{"symbol_type": "BONUS", "bonus_game_id": "22"}, {"symbol_type": "BONUS", "bonus_game_id": "20"},
                      {"pays": 5}],
             "bonus_pending_data": [{"bonus_game_id": "22"}, {"bonus_game_id": "18", "bonus": {"bonusWinStatus": "true"}},
                                    {"bonus_game_id": "20"}]})"},
        {"a game that the player has to find, and one more free spin",
         R"({"isBigWin": false, "isMegaWin": false,
             "wins": [{"symbol_type": "BONUS", "bonus_game_id": "26"}, {"symbol_type": "BONUS"}]})",
         R"({"isBigWin": 0, "isMegaWin": 0,
             "wins": [{"symbol_type": "BONUS", "bonus_game_id": "26"}, {"symbol_type": "BONUS"}]})",
         nullptr,
         {.isFree = true}},
        {"a reel wheel that an earlier spin has turned",
         R"({"isBigWin": false, "isMegaWin": false, "wins": [{"pays": 5}],
             "bonus_pending_data": [{"bonus": {"multiplier": "3x", "bonusWinStatus": "true"}}]})",
         R"({"isBigWin": 0, "isMegaWin": 0, "wins": [{"pays": 5}],
             "bonus_pending_data": [{"bonus": {"multiplier": "3x", "triggered": false, "bonusWinStatus": false}}]})",
         R"({"isBigWin": false, "isMegaWin": false, "wins": [{"pays": 5}],
             "bonus_pending_data": [{"bonus": {"multiplier": "3x", "bonusWinStatus": "false"}}]})"},
        {"what machines show besides",
         R"({"isBigWin": false, "isMegaWin": false, "free_spin_end": true, "feature_data": {
             "modified_display": [["5"]], "jackpot_data": {"current_amount": 9}}})",
         R"({"isBigWin": 0, "isMegaWin": 0, "free_spin_end": true, "modified_display": [["5"]],
             "jackpot_data": {"current_amount": 9}})"},
        {"wilds that stick",
         R"({"isBigWin": false, "isMegaWin": false, "board": [["8", "1"]], "feature_data": {"display": [["8", "1"]]}})",
         R"({"isBigWin": 0, "isMegaWin": 0, "display": [["8", "1"]], "sticky_positions": [[1, 0]]})",
         R"({"isBigWin": false, "isMegaWin": false, "board": [["8", "1"]], "feature_data": {"display": [["8", ""]]}})"},
        {"a meter of free spins",
         R"({"isBigWin": false, "isMegaWin": false, "feature_data": {"go_wild_bonus_data": {"feature_pending_count": 6},
             "bonus_data": {"highlightBoneSymbol": [{"2": 0}], "free_spins_msg": "YOU WON 1 FREE SPIN"}}})",
         R"({"isBigWin": 0, "isMegaWin": 0, "go_wild_bonus_data": {"feature_pending_count": 6,
             "bonus_data": {"highlightPawSymbol": [{"2": 0}], "free_spins_msg": "YOU WON 1 FREE SPIN"}},
             "bonus_data": {"highlightBoneSymbol": [{"2": 0}], "free_spins_msg": "YOU WON 1 FREE SPIN"}})"},
        {"symbols that fall, on reels that count from 0",
         R"({"isBigWin": false, "isMegaWin": false, "stops": [4], "lifetime_spin_count": 2, "winning_objects": [
             {"wins": [{"pays": 2}], "totalWin": 2, "board": [["1"]]}, {"wins": [], "totalWin": 0, "board": [["2"]]}],
             "board": [["1"]], "wins": [{"pays": 2}, {"symbol_type": "BONUS", "bonus_game_id": "25"}],
             "bonus_pending_data": [{"bonus_game_id": "25"}]})",
         R"({"isBigWin": 0, "isMegaWin": 0, "stops": [4], "lifetime_spin_count": 2, "winning_objects": [
             {"wins": [{"pays": 2}], "totalWin": 2, "display": [["1"]]}, {"totalWin": 0, "display": [["2"]]}],
             "display": [["1"]], "wins": [{"pays": 2}], "bonus_pending_data": [{"bonus_game_id": "25"}]})",
         R"({"isBigWin": false, "isMegaWin": false, "stops": [4], "lifetime_spin_count": 2, "winning_objects": [
             {"wins": [{"pays": 2}], "totalWin": 2, "board": [["1"]]}, {"totalWin": 0, "board": [["2"]]}],
             "wins": [{"pays": 2}, {"symbol_type": "BONUS", "bonus_game_id": "25", "mode": "scatter", "count": 1}],
             "bonus_pending_data": [{"bonus_game_id": "25"}]})",
         {.cascades = true}},
    };
    for (auto& c : cases) {
        const auto newer = parseJson(c.newer);
        // The "8" is the symbol whose places are told as sticky. In a board of [["8", "1"]] it
        // gives [[1, 0]], with the reel counted from 1 and the row from 0. The way back can
        // restore only those places, so the "1" beside it turns into an empty text.
        EXPECT_EQ(classic::spinFrom(newer, "8"), parseJson(c.classic)) << c.what;
        // The text is parsed a second time to compare with, because the same Value has just been
        // through the translation and must come out unchanged.
        EXPECT_EQ(newer, parseJson(c.newer)) << c.what << ": others still read it";
        EXPECT_EQ(classic::newerSpinFrom(parseJson(c.classic), c.spin), parseJson(c.back ? c.back : c.newer)) << c.what;
    }
}

/// Other servers leave out what there is none of.
TEST(ClassicAnswerTest, AnswersSayAsMuchAsTheyHaveTo) {
    // Without a second argument the spin counts as paid for and as one whose symbols do not fall.
    const auto read = [](const char* answer, classic::Played spin = {}) {
        return classic::newerSpinFrom(parseJson(answer), spin);
    };
    EXPECT_EQ(toJson(read(R"({"stops": [4]})")["stops"]), "[3]");
    // There is no winning_objects here to give the falling symbols away, so only the flag keeps
    // the 4 from becoming a 3.
    EXPECT_EQ(toJson(read(R"({"stops": [4]})", {.cascades = true})["stops"]), "[4]") << "a spin that has won nothing";
    // No pending game lends this win an id, so it has to follow from the symbol type alone.
    EXPECT_EQ(text(read(R"({"wins": [{"symbol_type": "QUICKPAY"}]})")["wins"][0]["bonus_game_id"]), "4");
    // A bonus win with neither an id nor a pending game would promise a game that never comes, so
    // its type changes. In a free spin it stays BONUS, as the table above shows, since there it
    // stands for one more spin.
    EXPECT_EQ(text(read(R"({"wins": [{"symbol_type": "BONUS"}]})")["wins"][0]["symbol_type"]), "SCATTER")
        << "no game to wait for";
    // Symbol 81 is 80 on the newer side. It has to change in the reels and on the board alike, or
    // the board would show a symbol that the reels do not have. The number 81 and the text "81"
    // both end up as the text "80".
    EXPECT_EQ(toJson(classic::newerLoadFrom(parseJson(R"({"reels": [["1", 81]], "machine_state": [["81", "2"]]})"))),
              R"({"reels":[["1","80"]],"board":[["80","2"]]})");
}

} // namespace
} // namespace zumo
