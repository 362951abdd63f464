/*
 * Checks which parts of an answer a Table lets out, how a Speech reacts to parts the protocol does
 * not name, and that a value changed by inOtherClothes still reads the same once straightened. The
 * first test spells out a small table of its own, the second holds the real one against the bonus
 * games of the content pack. In both, leftOut carries the verdict: it lists what was dropped
 * without the table having said so.
 */
#include "runtime/core/Json.h"
#include "server/content/Content.h"
#include "server/protocol/Speech.h"
#include "server/protocol/Table.h"
#include "tests/Paths.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

TEST(Protocol, NamesWhatIsSaidAndWhatOnlyThisServerSays) {
    // A name with + is told only when told() gets true, one with - is dropped without being
    // listed, and one the table lacks is dropped and listed in leftOut. The .3 entries add to the
    // plain ones for bonus game 3: map is silent in owed but told there.
    const Table table(R"(
        # a word to the reader
        win = {symbol_id pays +luck}
        Game.spin = {coins wins:[win] games:[owed]}
        Game.load = Game.spin
        owed = {level +turn -worth -map}
        owed.3 = {map}
        Game.start = {-:owed}
        Game.start.3 = {map}
        Friends.all = [win]
        Friends.add)");
    struct Case {
        const char *name, *said, *told, *withoutOurs;
        std::vector<std::string> leftOut{};
        // Needed where the answer itself carries no bonus_game_id, as in Game.start.
        const char* bonusGame = "";
    };
    // Paths in leftOut skip list positions and keys of rows: a name under wins, key 4, is reported
    // as wins.name. Friends.add has no shape, so anything passes; Friends.none is not in the
    // table, so its value passes whole but the call itself is reported.
    const Case cases[] = {
        {"Game.spin", R"({"coins":5,"wins":[{"pays":2,"luck":1}]})", R"({"coins":5,"wins":[{"pays":2,"luck":1}]})",
         R"({"coins":5,"wins":[{"pays":2}]})"},
        {"Game.load",
         R"({"wins":{"4":{"pays":2,"name":"Cat"}},"tip":1})",
         R"({"wins":{"4":{"pays":2}}})",
         R"({"wins":{"4":{"pays":2}}})",
         {"wins.name", "tip"}},
        {"Game.spin",
         R"({"games":[{"bonus_game_id":"3","level":1,"map":[],"turn":2,"worth":9}]})",
         R"({"games":[{"level":1,"map":[],"turn":2}]})",
         R"({"games":[{"level":1,"map":[]}]})",
         {"games.bonus_game_id"}},
        {"Game.spin", R"({"games":[{"level":1,"map":[]}]})", R"({"games":[{"level":1}]})",
         R"({"games":[{"level":1}]})"},
        {"Game.start",
         R"({"level":1,"map":[],"turn":2,"worth":9,"luck":4})",
         R"({"map":[]})",
         R"({"map":[]})",
         {"luck"},
         "3"},
        {"Friends.all", R"([{"pays":1},{"age":3}])", R"([{"pays":1},{}])", R"([{"pays":1},{}])", {"age"}},
        {"Friends.add", R"({"whatever":1})", R"({"whatever":1})", R"({"whatever":1})"},
        {"Friends.none", "1", "1", "1", {"Friends.none"}},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.said);
        const auto said = parseJson(c.said);
        const auto told = table.told(c.name, said, true, c.bonusGame);
        EXPECT_EQ(told.leftOut, c.leftOut);
        EXPECT_EQ(toJson(told.value), toJson(parseJson(c.told)));
        EXPECT_EQ(toJson(table.told(c.name, said, false, c.bonusGame).value), toJson(parseJson(c.withoutOurs)));
    }
}

/// Whatever a bonus game notes is named: what is not told on purpose would be missed only by who comes back to it.
TEST(Protocol, NamesAllThatBonusGamesNote) {
    const Content content(tests::pack);
    Dice dice(1);
    for (auto& room : content.rooms())
        for (auto& [id, game] : room.settings["bonus_games"].members()) {
            SCOPED_TRACE(fmt::format("{} in {}", id, room.id));
            Seat seat;
            auto bonus = room.rules->deal(seat, dice, id, {5, room.rules->machine().mostLines()}, 100);
            // Takes the bonus by reference, so the second call checks it as it stands after
            // playOut.
            const auto expectNamed = [&, &id = id] {
                const auto machine = Value::record({{"bonus_pending_data", Value::list({bonus})}});
                EXPECT_EQ(Table::ofProtocol().told("Game.machineLoad", machine).leftOut, std::vector<std::string>());
                EXPECT_EQ(Table::ofProtocol().told("BonusGame.gameStart", bonus, true, id).leftOut,
                          std::vector<std::string>());
            };
            room.rules->noteWorth(seat, dice, bonus);
            expectNamed();
            room.rules->playOut(seat, dice, bonus);
            expectNamed();
        }
}

TEST(Protocol, TestsFailWhenSomethingElseIsSaid) {
    const auto nonsense = Value::record({{"winnings", 5}, {"nonsense", 1}});
    EXPECT_THROW(Speech({.test = true}).answer("Gamble.flip", nonsense), std::logic_error);
    EXPECT_THROW(Speech({.test = true}).message({"SocialBar", nonsense}), std::logic_error);

    // Without the test flag the unnamed member is dropped from each answer, and two answers leave
    // a single line on stderr.
    const Speech toPlayers({});
    testing::internal::CaptureStderr();
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(toPlayers.answer("Gamble.flip", nonsense).has("nonsense"));
    const auto told = testing::internal::GetCapturedStderr();
    EXPECT_EQ(std::ranges::count(told, '\n'), 1) << "whoever runs the server reads of it once: " << told;
}

TEST(Protocol, OtherClothesChangeNothingThatIsSaid) {
    const auto said = parseJson(R"({"coins":1500,"price":"4.99","version":"1.0","code":"0071","word":"cat","none":{},
        "stops":[3,"5"],"rows":{"0":"a","1":"b"},"lines":{"2":[1],"7":{}},"big":"12345678901234567890","on":true})");
    const auto dressed = inOtherClothes(said);
    // Members come in reverse, numbers turn into strings and back, lists become records by index,
    // and records keyed 0, 1 become lists. "0071", "1.0" and the twenty digits stay strings, as
    // they would not survive being a number.
    EXPECT_EQ(toJson(dressed), R"({"on":true,"big":"12345678901234567890","lines":{"7":[],"2":{"0":"1"}},)"
                               R"("rows":["a","b"],"stops":{"1":5,"0":"3"},"none":[],"word":"cat","code":"0071",)"
                               R"("version":"1.0","price":4.99,"coins":"1500"})");
    const auto straight = straightened(dressed);
    // The readers, not straightened alone, bridge the types: whole and text accept a number in
    // either form, and rows can still be asked by key.
    EXPECT_EQ(whole(straight["coins"]), 1500);
    EXPECT_EQ(text(straight["price"]), "4.99");
    EXPECT_EQ(straight["stops"].items().size(), 2);
    EXPECT_EQ(whole(straight["stops"][0]), 3);
    EXPECT_EQ(text(straight["rows"]["1"]), "b");
    EXPECT_EQ(membersOf(straight["lines"]).size(), 2);
}

} // namespace
} // namespace zumo::server
