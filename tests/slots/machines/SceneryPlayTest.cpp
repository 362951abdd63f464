/*
 * Checks machines with moving scenery: a horse that holds back the line wins, a curtain that hides
 * the change to free spins, a lit row of bonus symbols and a wheel. A test queues server answers
 * with next() or nextStops() before the calls they belong to, presses spin, and polls the display
 * with until() for the moment it cares about. Where several spins follow each other, their answers
 * are queued in the order of play. Counters hung on events tell how often something happened.
 */
#include "slots/bonus/BonusConsole.h"
#include "slots/machines/scenery/Fireflies.h"
#include "slots/machines/scenery/Horses.h"
#include "slots/machines/scenery/WheelGame.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

constexpr Point start{640, 644}, closeSummary{640, 620}, wheel{440, 560};

/// A player at machines whose scenery moves.
class SceneryPlayTest : public testing::Test, protected PlayedGame {
protected:
    SceneryPlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
    }

    /// Where the reels must stop to show this symbol in the top row of the first ones, and not on the others.
    Value stopsWith(const std::string& machine, const std::string& symbol, std::size_t count) {
        auto reels = readJsonFile(tests::pack / "gameserver/machines" / (machine + ".json"))["reels"];
        auto stops = Value::list();
        for (std::size_t reel = 0; reel < reels.size(); ++reel) {
            auto& strip = reels[reel];
            auto shows = [&](std::size_t stop) { return looselyEqual(strip[stop % strip.size()], symbol); };
            // A stop names the top row, so the first `count` reels take the first stop whose own
            // symbol matches. The others take the first one where none of the four rows, stop to
            // stop + 3, matches; a count of 0 thus keeps the symbol off the screen. The first
            // reels must hold the symbol, or the search has no end.
            std::size_t stop = 0;
            while (reel < count ? !shows(stop) : shows(stop) || shows(stop + 1) || shows(stop + 2) || shows(stop + 3))
                ++stop;
            stops.push(stop);
        }
        return stops;
    }
    void nextStops(const Value& stops) {
        next(toJson(Value::record({{"call", "Game.machineSpin"}, {"stops", stops}})));
    }
    bool inBonus() { return !all<BonusGame>().empty(); }
    void untilOver() {
        until("end of the game", [&] {
            program.click(closeSummary);
            return !inBonus();
        });
        finishSpin();
    }
    bool says(std::string_view text) {
        return std::ranges::any_of(all<TextField>(), [&](auto* field) { return field->text() == text; });
    }
    void expectTheServersCoins() { EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"])); }
};

TEST_F(SceneryPlayTest, AHorseGallopsPastOnceForEachSpinThatItWins) {
    enter("220");
    int comes = 0, gone = 0, lines = 0;
    count(WHEvent::PLAY_HORSE_ANIM, comes);
    count(WHEvent::HORSE_ANIM_COMPLETE, gone);
    count(WinEvent::PLAY_LINE_WIN, lines);
    const auto stops = stopsWith("220", "324", 3);
    nextStops(stops);
    press(Console::spin);
    until("the horse", [&] { return comes == 1; });
    // Taken as the horse appears: after 2 seconds no line may have been added, and after 3.1 the
    // horse is gone and lines have played.
    auto shown = lines;
    auto& horse = *all<Ext_WH_20_AnimContainer>().at(0);
    wait(2);
    EXPECT_TRUE(horse.isGalloping());
    EXPECT_EQ(lines, shown) << "the lines wait for it";
    wait(1.1);
    EXPECT_EQ(gone, 1);
    EXPECT_GT(lines, shown);

    auto reels = readJsonFile(tests::pack / "gameserver/machines/220.json")["reels"];
    std::vector<std::string> expected;
    // seen() is expected reel by reel, from the top row down; the modulo lets the window run over
    // the end of a strip.
    for (std::size_t reel = 0; reel < 5; ++reel)
        for (std::size_t row = 0; row < 4; ++row)
            expected.push_back(
                text(reels[reel][(static_cast<std::size_t>(whole(stops[reel])) + row) % reels[reel].size()]));
    EXPECT_EQ(seen(), expected) << "four rows";
    wait(20);
    EXPECT_EQ(comes, 1) << "later rounds do without it";
}

TEST_F(SceneryPlayTest, FreeSpinsBeginAndEndBehindACurtainAndCanBringMore) {
    enter("223");
    int spins = 0;
    count(SlotMachinSpinEvent::SPIN, spins);
    next(R"({"call": "Game.machineSpin", "bonus": "34", "spins": 2})");
    // The first free spin shows three of the symbol and brings five more, so 2 - 1 + 5 = 6 are
    // then pending. The six wishes below cover those, which makes 1 + 2 + 5 = 8 spins in all.
    nextStops(stopsWith("223", "22302", 3));
    for (int rest = 0; rest < 6; ++rest) nextStops(stopsWith("223", "22302", 0)); // by chance there would be more still
    press(Console::spin);
    until("intro", [&] { return inBonus(); });
    auto& curtain = *all<Ext_FF_23_Curtain>().at(0);
    until("curtain", [&] {
        program.click(start);
        return curtain.covers();
    });
    EXPECT_TRUE(all<BonusFreeSpinConsole>().empty()) << "the room does not change in sight of the player";
    until("free spins", [&] { return !all<BonusFreeSpinConsole>().empty(); });
    until("more of them", [&] {
        return all<BonusFreeSpinConsole>()[0]->text(BonusFreeSpinConsole::pendingFreeSpinCount).text() == "6";
    });
    until("the curtain's end", [&] { return !curtain.covers(); });
    untilOver();
    EXPECT_EQ(spins, 1 + 2 + 5);
    wait(2);
    EXPECT_FALSE(curtain.covers());
    expectTheServersCoins();
}

TEST_F(SceneryPlayTest, TheWayToTheWheelIsLitUpToTheLastReel) {
    enter("226");
    auto& symbols = get<SlotRoom>()->symbols().byId;
    const auto bonus = std::ranges::find_if(symbols, [](auto& entry) { return entry.second->type == "BONUS"; })->first;
    nextStops(stopsWith("226", bonus, 5));
    press(Console::spin);
    // The symbols light up while the test waits, so the largest number seen at one moment is kept;
    // a count taken after the game has come could miss them.
    std::size_t lit = 0;
    until("the game", [&] {
        lit = std::max<std::size_t>(
            lit, std::ranges::count_if(all<SymbolAnimation>(), [](auto* symbol) { return symbol->visible(); }));
        return inBonus();
    });
    EXPECT_EQ(lit, 5u);
}

TEST_F(SceneryPlayTest, TheWheelStopsWhereItPaysAndGoesOnAfterACut) {
    enter("226");
    const auto before = player().coins();
    // The three turns pay 500, 5,000 and 200, together the 5,700 checked below. The call that
    // fails in between uses none of them up.
    next(R"({"call": "Game.machineSpin", "bonus": "39", "turns": 3, "pick": 1})");
    press(Console::spin);
    auto untilInvited = [&] {
        until("the wheel", [&] {
            // Clicks on the start button stop as soon as the invitation shows. The alpha must be 1
            // too, so that the wheel is not clicked while the game is still partly transparent.
            if (!says("Spin The Wheel")) program.click(start);
            return says("Spin The Wheel") && all<BonusGame>()[0]->alpha() == 1;
        });
    };
    auto turned = [&] { return dynamic_cast<BonusGameWOFWheelSpin&>(*all<BonusGame>()[0]).wheel().rotationDegree(); };
    untilInvited();
    next(R"({"call": "BonusGame.gameStart", "pick": 8})");
    program.click(wheel);
    until("the first win", [&] { return says("Won 500"); });
    EXPECT_NEAR(turned(), 15, 1e-6);
    untilInvited();

    next(R"({"call": "BonusGame.gameStart", "err": 7})");
    program.click(wheel);
    until("end of a game that cannot go on", [&] { return !inBonus(); });
    finishSpin();
    leave();
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "226");
    untilInvited();
    next(R"({"call": "BonusGame.gameStart", "pick": 0})");
    program.click(wheel);
    until("the second win", [&] { return says("Won 5,000"); });
    EXPECT_NEAR(turned(), 120, 1e-6);
    untilInvited();
    program.click(wheel);
    until("the third win", [&] { return says("Won 200"); });
    EXPECT_NEAR(turned(), 0, 1e-6);
    untilOver();
    EXPECT_GE(player().coins(), before + 5700);
    expectTheServersCoins();
    press(Console::spin); // the room is back in its place
    finishSpin();
}

} // namespace
} // namespace zumo
