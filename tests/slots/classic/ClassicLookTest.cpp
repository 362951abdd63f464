/*
 * Plays classic rooms and checks what the player sees: the texts of the message bar, the moments
 * at which the reels stop, the drawn lines and the prizes behind cannons. The fixture logs in; a
 * test then enters a room, places its wishes for the server's next answers, presses spin and waits
 * for a state of the screen. A wish has to be placed before the call that it is meant for.
 */
#include "slots/classic/Pips.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/tapping/TappingMachine.h"
#include "slots/player/FreePlaysEvent.h"
#include "slots/reels/SlotMachineView.h"
#include "slots/room/Layout.h"
#include "slots/room/MessageBar.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

class ClassicLookTest : public testing::Test, protected PlayedGame {
protected:
    ClassicLookTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
    }
    /// All that the bar says, from the left.
    std::string said() {
        // The fields are sorted by x, so the answer follows the screen and not the order of the
        // children. Empty fields are left out and the others are joined with " | ".
        std::string all;
        std::vector<TextField*> fields;
        collect(*this->all<MessageBar>().at(0), fields);
        std::ranges::sort(fields, {}, [](auto* field) { return field->x(); });
        for (auto* field : fields)
            if (!field->text().empty()) all += (all.empty() ? "" : " | ") + field->text();
        return all;
    }
    void tell(MessageParts parts) { bus().dispatch<MessageEvent>(MessageEvent::MESSAGE, std::move(parts)); }
    void tellOfFreePlays(const char* message, bool areActive) {
        bus().dispatch<FreePlaysMessageEvent>(FreePlaysMessageEvent::MESSAGE, message, areActive);
    }
};

TEST_F(ClassicLookTest, TheBarTellsOfEachWinAndTheReelsStopByThemselves) {
    enter("8101");
    EXPECT_EQ(said(), "Ripe fruit and hot neon, all night long.");
    EXPECT_EQ(all<Pips>().at(0)->children().size(), 20u);

    std::vector<double> stops;
    auto& machine = *all<SlotMachineView>().at(0);
    machine.nativeDispatcher().addListener(SlotMachineView::REEL_STOPPED, game.get(),
                                           [&](Event&) { stops.push_back(get<SlotRoom>()->art()->clock->now()); });
    // Cherries in the middle row
    auto cherries = Value::list();
    for (auto& reel : machine.vo().reels) {
        // The search has no end of its own, so each reel must have a Cherry on its strip. The stop
        // is one place before it: a Cherry at place 5 gives 4, and one at place 0 gives -1, which
        // wrap has to bring back onto the strip.
        int place = 0;
        while (reel->strip[place]->shown().description != "Cherry") ++place;
        cherries.push(reel->strip.wrap(place - 1));
    }
    next(toJson(Value::record({{"call", "Game.spin"}, {"stops", cherries}})));
    int lines = 0;
    bus().addListener(WinEvent::PLAY_LINE_WIN, game.get(), [&](Event& event) {
        auto& win = *dynamic_cast<WinEvent&>(event).lines.at(0);
        auto* line = machine.vo().payline(win.paylineNumber);
        ASSERT_TRUE(line) << win.paylineNumber;
        // Checks just the reels that the win covers: each of these cells must have a point of the
        // drawn line within a third of a symbol's height from its centre.
        for (int reel = 0; reel < win.count; ++reel) {
            const auto row = win.payline.at(std::size_t(reel));
            const auto cell =
                SlotViewConfig::point(SlotViewConfigRoomKeys::MACHINE_PLACE) + machine.vo().centerOf(reel, row);
            const double near = machine.vo().reels[0]->symbolHeight / 3;
            EXPECT_TRUE(std::ranges::any_of(line->points, [&](Point at) { return (at - cell).length() < near; }))
                << "line " << win.paylineNumber << " passes by reel " << reel;
        }
        ++lines;
    });
    press(Console::spin);
    wait(0.2);
    EXPECT_EQ(said(), "Good Luck!");
    until("win", [&] { return said().find("LINE PAYS") == 0; });
    // Skips the 10 characters of "LINE PAYS ", so that the text begins with the amount.
    const auto won = whole(Value(said().substr(10)));
    EXPECT_GT(won, 0);
    EXPECT_NE(said().find("GAME PAYS"), std::string::npos);
    ASSERT_EQ(stops.size(), 5u);
    // With less_equal, equal times count as unsorted, so two reels that stop at the same moment
    // fail, too.
    EXPECT_TRUE(std::ranges::is_sorted(stops, std::less_equal<>())) << "one after the other";
    finishSpin();
    // The checks in the listener run when a line is shown; without this wait the test could end
    // before any of them.
    until("a line", [&] { return lines > 0; });
}

TEST_F(ClassicLookTest, TheBarKeepsFreePlaysAndPaysApart) {
    enter("8101");
    tell({MessageVO{"Hello", 0xFF0000}, 1200, MessageLinePaysVO{.value = 1200}});
    EXPECT_EQ(said(), "LINE PAYS 1,200 | Hello | GAME PAYS 1,200");
    // The empty message and the zero sum leave the bar, while the line's pay isn't given here and
    // so keeps its 1,200.
    tell({.message = MessageVO{""}, .gamePays = 0});
    EXPECT_EQ(said(), "LINE PAYS 1,200") << "what is not told of stays";
    auto symbol = get<SlotRoom>()->symbols().byId.begin()->second;
    tell({.linePays = MessageLinePaysVO{1200, 4, symbol}});
    EXPECT_EQ(said(), "4         PAYS 1,200");
    tellOfFreePlays("Free play!", true);
    EXPECT_EQ(said(), "Free play!");
    tell({.message = MessageVO{"Good Luck!"}});
    EXPECT_EQ(said(), "Free play! | Good Luck!");
    // Ends the free plays: the next message then stands alone, with neither their text nor the
    // pays from before.
    tellOfFreePlays("That was the last", false);
    tell({.message = MessageVO{"Bye"}});
    EXPECT_EQ(said(), "Bye");
}

TEST_F(ClassicLookTest, CannonsOfferTheirPrizesInFullAndTheBarSaysSo) {
    std::vector<std::string> tunes;
    bus().addListener(SoundPlayEvent::PLAY, game.get(), [&](Event& event) {
        auto& sound = dynamic_cast<SoundPlayEvent&>(event);
        if (sound.options.isBackground) tunes.push_back(sound.soundId + " " + sound.options.key);
    });
    // The listener has to be there by now, as the tune begins on the way into the room.
    enter("8201");
    EXPECT_EQ(tunes, std::vector<std::string>{"S_649 base_ambient_coc"});
    next(R"({"call": "Game.spin", "bonus": "4"})");
    press(Console::spin);
    until("cannons", [&] { return !all<TappedSymbol>().empty(); });
    EXPECT_EQ(said(), "TAP A CANNON TO REVEAL REWARD");
    wait(1.1);
    EXPECT_GT(console().y(), 0) << "out of the way";
    program.click(*all<TappedSymbol>()[0]);
    wait(0.1);
    // A find of 0 means that the bar begins with these words; the amount after them is left open.
    EXPECT_EQ(said().find("Quick Pay Bonus Pays "), 0u);
    finishSpin();
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
}

TEST_F(ClassicLookTest, WhatABonusGameHasPaidIsSaidAndThenItsSpinsLines) {
    next(R"({"players": {"xp": -100000}})"); // a new level would come in between
    enter("8201");
    int lines = 0;
    // Wins without a positive line number don't count, so this stays 0 until a real pay line is
    // shown.
    bus().addListener(WinEvent::PLAY_LINE_WIN, game.get(),
                      [&](Event& event) { lines += dynamic_cast<WinEvent&>(event).lines.at(0)->paylineNumber > 0; });
    const auto fire = [&](const std::string& wish) {
        next(wish);
        press(Console::spin);
        until("cannons", [&] { return !all<TappedSymbol>().empty(); });
        program.click(*all<TappedSymbol>()[0]);
    };
    // The spin has to start bonus 4 and also win on a line in its first landing, or no line could
    // follow the bonus game.
    const auto stops = stopsFor("8201", [](auto& spin) {
        return spin.hasStarted("4") &&
               std::ranges::any_of(spin.landings[0].wins, [](auto& win) { return win.line > 0; });
    });
    fire(fmt::format(R"({{"call": "Game.spin", "stops": {}, "bonus": "4", "pick": 30}})", toJson(stops)));
    until("celebration", [&] { return said().find("Congratulations on Mega Win") != std::string::npos; });
    EXPECT_EQ(lines, 0);
    finishSpin();
    EXPECT_NE(said().find("GAME PAYS "), std::string::npos) << said();
    EXPECT_EQ(said().find("Congratulations"), std::string::npos) << said();
    until("a line", [&] { return lines > 0; });

    // The call that ends the bonus game fails once. So its result, 300 for the pick of 3, is told
    // again on the next visit.
    next(R"({"call": "BonusGame.gameEnd", "err": 1})");
    fire(R"({"call": "Game.spin", "bonus": "4", "pays": [3, 4, 5], "pick": 3})");
    finishSpin();
    leave();
    enter("8201");
    EXPECT_EQ(said().find("Quick Pay Bonus Pays 300 | GAME PAYS "), 0u) << said();
}

} // namespace
} // namespace zumo
