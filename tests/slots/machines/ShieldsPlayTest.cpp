#include "rules/ClassicRoom.h"
#include "server/machine/Rules.h"
#include "slots/machines/shields/DiceBoard.h"
#include "slots/machines/shields/Pairs.h"
#include "slots/machines/shields/Shields.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

constexpr Point start{640, 644}, roll{724, 536}, closeSummary{640, 620};

class ShieldsPlayTest : public testing::Test, protected PlayedGame {
protected:
    ShieldsPlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
    }

    const char* spinCall() { return isClassicRoom(get<SlotRoom>()->entry()) ? "Game.spin" : "Game.machineSpin"; }
    bool inBonus() { return !all<BonusGame>().empty(); }
    template<class View>
    std::vector<std::string> texts() {
        std::vector<TextField*> fields;
        if (auto views = all<View>(); !views.empty()) collect(*views[0], fields);
        std::vector<std::string> said;
        for (auto* field : fields) said.push_back(field->text());
        return said;
    }
    bool boardSays(const std::string& text) { return std::ranges::count(texts<BonusGameDiceBoard>(), text) > 0; }
    std::int64_t jackpot() {
        auto shown = texts<Ext_RT_12_ShieldAccumulator>().at(0);
        std::erase(shown, ',');
        return std::stoll(shown);
    }

    /// The next spin shows a shield on its third reel, and nothing that wins.
    void wishShield(const std::string& machine, const std::string& shield, const char* multiplier = "1") {
        auto file = readJsonFile(pack / "gameserver/machines" / (machine + ".json"));
        auto& strip = file["reels"][2].items();
        auto isShield = [&](auto& id) { return file["symbols"][text(id)]["name"] == Value(shield); };
        auto place = std::ranges::find_if(strip, isShield) - strip.begin();
        const auto told = parseJson(fmt::format(R"({{"jackpot_data": {{"shield_multiplier": {}}}}})", multiplier));
        next(toJson(Value::record({{"call", spinCall()},
                                   {"stops", Value::list({0, 5, place - 1, 0, 0})},
                                   {"answer", Value::record({{"feature_data", told}})}})));
    }
    void rollDie(int value, const char* more = "") {
        until("the next roll", [&] { return !texts<BonusGameDiceBoard>().empty(); });
        next(fmt::format(R"({{"call": "BonusGame.gameStart", "pick": {}{}}})", value, more));
        program.click(roll);
        until("the die", [&] { return !boardSays("Roll again!"); });
        until("the end of the roll", [&] { return boardSays("Roll again!") || !inBonus() || isOver(); });
    }
    bool isOver() { return get<PopupManager>()->onStage() > 0; }
    void untilOver() {
        until("end of the game", [&] {
            program.click(closeSummary);
            return !inBonus();
        });
        finishSpin();
    }
    std::int64_t serversCoins() { return whole(ask("User.get")["userinfo"]["coins"]); }
};

TEST_F(ShieldsPlayTest, AFullColumnIsPlayedForAndTheJackpotIsPaidOnce) {
    enter("12");
    std::int64_t raised = 0;
    const char* multipliers[] = {"1", R"("2")", R"("x3")", "[4]", "5"}; // as any server may say it
    for (int shield = 1; shield <= 5; ++shield) {
        wishShield("12", "sign", multipliers[shield - 1]);
        press(Console::spin);
        if (shield == 5) break;
        finishSpin();
        const auto before = std::exchange(raised, jackpot());
        EXPECT_GT(raised, before) << "shield " << shield;
    }
    until("the road", [&] {
        program.click(start);
        return boardSays("Roll the die! You have 7 rolls for this trip.");
    });
    rollDie(5);
    rollDie(5);

    // Cut off, it goes on where the camper stood.
    next(R"({"call": "BonusGame.gameStart", "err": 7})");
    program.click(roll);
    until("end of a game that cannot go on", [&] { return !inBonus(); });
    finishSpin();
    leave();
    environment->debug = true;
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "12");
    until("the road", [&] {
        program.click(start);
        return boardSays("Here we are! Rolls left: 5");
    });

    program.click({15, 15}); // where developers say what they want to roll
    program.type("4");
    program.click(roll);
    until("the crown", [&] { return boardSays("Here we are! Rolls left: 4"); });
    until("the end of the roll", [&] { return boardSays("Roll again!"); });
    EXPECT_TRUE(boardSays("0")) << "the jackpot is the player's";
    rollDie(4, R"(, "cards": "collect")");
    untilOver();
    EXPECT_EQ(jackpot(), 0);
    EXPECT_EQ(player().coins(), serversCoins());
}

TEST_F(ShieldsPlayTest, AnEmptyJackpotSaysNothingInOneClassicRoom) {
    for (auto [room, said] : {std::pair{"12", "0"}, {"812", ""}, {"815", "0"}}) {
        enter(room);
        EXPECT_EQ(texts<Ext_RT_12_ShieldAccumulator>().at(0), said) << room;
        leave();
    }
}

/// Where the reels stop with a shield for the last place of the column, and win the game of the bonus symbols as well.
Value stopsForBothGames(const Value& machine) {
    const auto rules = server::readRules(machine, "machine");
    server::Dice dice(1);
    for (;;) {
        server::Seat seat{.meters = Value::record({{"shields", 4}, {"worth", 80}})};
        server::Spin spin{seat, dice, {1, 20}};
        rules->play(spin);
        if (spin.started.size() == 2) return rules->machine().listOf(spin.landings[0].stops);
    }
}

struct ShieldRoomsPlayTest : ShieldsPlayTest, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(NewerAndClassic, ShieldRoomsPlayTest, testing::Values("12", "812"));

TEST_P(ShieldRoomsPlayTest, ASpinThatWinsTwoGamesPlaysThemInARow) {
    enter(GetParam());
    const auto file = readJsonFile(pack / "gameserver/machines/12.json");
    for (int shield = 1; shield <= 4; ++shield) {
        wishShield("12", "sign");
        press(Console::spin);
        finishSpin();
    }
    next(fmt::format(R"({{"call": "{}", "stops": {}, "bonus": "22", "pays": 7}})", spinCall(),
                     toJson(stopsForBothGames(file))));
    press(Console::spin);
    until("pairs", [&] { return inBonus() && all<BonusGame>()[0]->visible(); });
    until("the road", [&] {
        for (auto& place : {Point{156, 312}, Point{398, 312}, start}) program.click(place);
        return boardSays("Roll the die! You have 7 rolls for this trip.");
    });
    for (int value : {5, 5, 4}) rollDie(value);
    rollDie(4, R"(, "cards": "collect")");
    untilOver();
    EXPECT_EQ(player().coins(), serversCoins());
}

TEST_F(ShieldsPlayTest, PicturesAreTurnedUntilOneComesAgain) {
    struct Case {
        const char *machine, *bonus;
        std::vector<Point> things;
    };
    const Case cases[] = {{"12", "22", {{156, 312}, {398, 312}}}, {"15", "24", {{310, 386}, {640, 386}}}};
    for (auto& c : cases) {
        enter(c.machine);
        const auto before = player().coins();
        next(fmt::format(R"({{"call": "Game.machineSpin", "bonus": "{}", "pays": 7}})", c.bonus));
        press(Console::spin);
        until("pairs", [&] { return inBonus() && all<BonusGame>()[0]->visible(); });
        wait(1.5);
        for (auto& thing : c.things) {
            program.click(thing);
            wait(1.5);
        }
        untilOver();
        EXPECT_GE(player().coins(), before + 700) << c.machine;
        EXPECT_EQ(player().coins(), serversCoins()) << c.machine;
        leave();
    }
}

TEST_F(ShieldsPlayTest, PicturesThatWereCutOffAreTurnedAtTheNextVisit) {
    struct Case {
        const char *machine, *bonus;
        std::vector<Point> things;
    };
    const Case cases[] = {
        {"12", "22", {{156, 312}, {398, 312}, {640, 312}, {882, 312}, {1124, 312}, {156, 536}, {398, 536}}},
        {"15", "24", {{310, 386}, {640, 386}, {970, 386}, {310, 670}, {640, 670}}}};
    for (auto& c : cases) {
        enter(c.machine);
        next(fmt::format(R"({{"call": "Game.machineSpin", "bonus": "{}"}})", c.bonus));
        press(Console::spin);
        until("pairs", [&] { return inBonus() && all<BonusGame>()[0]->visible(); });
        wait(1.5);
        next(R"({"call": "BonusGame.gameStart", "answer": {"match_status": "false"}})"); // the second is no pair yet
        program.click(c.things[0]);
        until("the answer", [&] { return all<BonusGamePairs>()[0]->isOpen(); });
        next(R"({"call": "BonusGame.gameStart", "err": 7})");
        program.click(c.things[1]);
        until("end of a game that cannot go on", [&] { return !inBonus(); });
        finishSpin();
        leave();
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, c.machine);
        until("pairs", [&] { return inBonus() && all<BonusGame>()[0]->visible(); });
        until("the second of a pair", [&] {
            for (auto& thing : c.things) program.click(thing);
            program.click(closeSummary);
            return !inBonus();
        });
        finishSpin();
        EXPECT_EQ(player().coins(), serversCoins()) << c.machine;
        leave();
    }
}

} // namespace
} // namespace zumo
