/*
 * Plays bonus games through taps and checks what the player sees and is paid. A test enters a
 * machine, hands its wishes to next() ahead of the request they are meant for, and in most cases
 * lets offered() spin until symbols wait for a tap. From there taps at fixed places or on found
 * objects carry the game on, while until() polls the stage. Most tests end in untilOver(), which
 * closes the summary and compares the player's coins with the server's.
 */
#include "runtime/vector/TextField.h"
#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusPopups.h"
#include "slots/machines/tapping/StickyWilds.h"
#include "slots/machines/tapping/TileMatch.h"
#include "slots/toolkit/DigitalNumberSprite.h"
#include "spriter/SpriterMCFactory.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

// Places on the stage that are tapped again and again from within until(), before it is known
// whether anything there takes the tap yet.
constexpr Point start{640, 644}, closeSummary{640, 620};

/// A player who taps the symbols on the reels.
class TappingPlayTest : public testing::Test, protected PlayedGame {
protected:
    TappingPlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
    }

    bool inBonus() { return !all<BonusGame>().empty(); }
    /// Spins until symbols wait for a tap.
    std::vector<TappedSymbol*> offered(const std::string& wish, const char* call = "Game.machineSpin") {
        // The wish must be set before the spin is pressed, as it shapes the answer to that very
        // call. It is a piece of JSON without braces: "bonus": "27" becomes {"call":
        // "Game.machineSpin", "bonus": "27"}.
        next(fmt::format(R"({{"call": "{}", {}}})", call, wish));
        press(Console::spin);
        until("symbols to tap", [&] { return !all<TappedSymbol>().empty(); });
        return all<TappedSymbol>();
    }
    void untilOver() {
        // Nobody knows here when the summary appears, so each round taps its place first and then
        // looks whether the bonus game has gone.
        until("end of the bonus game", [&] {
            program.click(closeSummary);
            return !inBonus();
        });
        finishSpin();
        // Compared after finishSpin(), when nothing of this spin should be outstanding between
        // client and server.
        EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
    }
};

TEST_F(TappingPlayTest, ASymbolTellsTheCoinsThatItHolds) {
    enter("216");
    int paid = 0;
    // The comparison adds 1 for BonusGame.gameEnd and 0 for any other call, so the sum tells how
    // often the end was reported.
    bus().addListener(ApplicationEvent::MAKE_AMF_CALL, game.get(), [&](Event& event) {
        paid += dynamic_cast<AMFCallEvent&>(event).call->api == "BonusGame.gameEnd";
    });
    const auto before = player().coins(); // the doors give back the bet, and lines may win
    auto symbols = offered(R"("bonus": "28", "pick": 12)");
    ASSERT_GE(symbols.size(), 3u);
    wait(5);
    EXPECT_FALSE(inBonus()) << "nobody has tapped";
    // Taps all of them, though one tap settles the game: the checks below want a single number and
    // a single payment.
    for (auto* symbol : symbols) program.click(*symbol);
    until("coins", [&] { return !all<DigitalNumberSprite>().empty(); });
    ASSERT_EQ(all<DigitalNumberSprite>().size(), 1u);
    EXPECT_EQ(all<DigitalNumberSprite>()[0]->text(), "1,200");
    until("bonus", [&] { return inBonus(); });
    untilOver();
    EXPECT_EQ(paid, 1);
    EXPECT_GE(player().coins(), before + 1200);
    // A further spin must not find symbols of the old game still waiting.
    spin();
    EXPECT_TRUE(all<TappedSymbol>().empty());
}

TEST_F(TappingPlayTest, ATapCountsBeforeTheSymbolCanMove) {
    enter("216");
    // The loader does nothing and the rig is then loaded anew, so the symbol waits without its
    // animation. The order matters: with the former loader in place the rig could arrive before
    // the tap.
    SpriterMCFactory::setLoader([](auto&, auto) {}); // its rig is still to come
    SpriterMCFactory::loadRig(get<SlotRoom>()->symbols().get("240")->rigName(), "", {});
    program.click(*offered(R"("bonus": "27")")[0]);
    wait(1);
    EXPECT_TRUE(inBonus());
}

TEST_F(TappingPlayTest, CoinsThatAreStillOwedAreToldWithTheirSpin) {
    enter("216");
    // The report of the game's end is refused, so the win of 1,200 is still open when the player
    // leaves the machine.
    next(R"({"call": "BonusGame.gameEnd", "err": 7})");
    program.click(*offered(R"("bonus": "28", "pick": 12)")[0]);
    until("a game that was cut off", [&] { return inBonus(); });
    until("its end", [&] { return !inBonus(); });
    finishSpin();
    leave();

    // Set before the room is entered, since coming back makes the client report the end again. The
    // two sums differ, so a mix-up would show: 1300 belongs in the total and 1200 on the bonus
    // line.
    next(R"({"call": "BonusGame.gameEnd", "answer": {"totalWin": 1300, "bonusActualWins": 1200}})");
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "216");
    // Gives an empty text while the summary or the field is missing, so that until() can ask
    // before the popup is there.
    const auto said = [&](std::string_view field) {
        auto summaries = all<PopupBonusGameSummary>();
        auto* art = summaries.empty() ? nullptr : summaries[0]->flashContent()->find<vec::TextField>(field);
        return art ? art->text() : "";
    };
    until("summary", [&] { return said("winnings_txt") == "1,300"; });
    EXPECT_EQ(said("heading_txt"), "TOTAL WIN");
    EXPECT_EQ(said("account_txt"), "Bonus: 1,200");
    untilOver();
}

TEST_F(TappingPlayTest, WildsStayUntilTheLastFreeSpin) {
    enter("216");
    program.click(*offered(R"("bonus": "26", "spins": 5)")[0]);
    std::set<std::size_t> stuck;
    int spins = 0;
    bus().addListener(BonusFreeSpinWinEvent::UPDATE, game.get(), [&](Event&) {
        // The bonus's own machine is the last one.
        auto cells = seen();
        // Keeps the last 15 cells, so that index 0 is the same cell in each spin and the indices
        // in stuck stay comparable.
        cells.erase(cells.begin(), cells.end() - 15);
        // Old wilds are checked before new ones are noted: a wild that first lands on cell 7 in
        // one spin is looked for there from the next spin on.
        for (auto cell : stuck) EXPECT_EQ(cells[cell], "241") << "spin " << spins;
        for (std::size_t cell = 0; cell < cells.size(); ++cell)
            if (cells[cell] == "241") stuck.insert(cell);
        ++spins;
    });
    until("free spins", [&] {
        program.click(start);
        return !all<BonusFreeSpinConsole>().empty();
    });
    untilOver();
    EXPECT_EQ(spins, 5);
    // Without a single wild the check inside the listener would have compared nothing.
    EXPECT_FALSE(stuck.empty());
}

TEST_F(TappingPlayTest, WildsLieThereWhenHeComesBack) {
    next(R"({"stranger": 0})"); // others tell them with the next spin
    const auto wilds = [this] {
        std::set<std::size_t> cells;
        const auto symbols = seen(); // the bonus's own machine is the last one
        // Counts from the start of the last 15 cells: with 30 cells seen, cell 22 is noted as 7.
        // The difference is unsigned and would wrap below 15 cells, so this is for moments when
        // the machine is on stage.
        for (std::size_t cell = symbols.size() - 15; cell < symbols.size(); ++cell)
            if (symbols[cell] == "241") cells.insert(cell - (symbols.size() - 15));
        return cells;
    };
    int spins = 0;
    count(BonusFreeSpinWinEvent::UPDATE, spins);
    for (std::string machine : {"216", "8216"}) {
        SCOPED_TRACE(machine);
        enter(machine);
        program.click(*offered(R"("bonus": "26", "spins": 5)", machine == "216" ? "Game.machineSpin" : "Game.spin")[0]);
        // Both machines share one listener, so the count starts anew for each.
        spins = 0;
        until("free spins", [&] {
            program.click(start);
            // He leaves in the middle: three of five spins are done, so there are wilds to
            // remember and spins still to come.
            return spins == 3;
        });
        const auto before = wilds();
        EXPECT_GE(before.size(), 2u);
        bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK, true);
        untilLobby();
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, machine);
        until("the others", [&] {
            program.click(start);
            return !all<BonusFreeSpinConsole>().empty();
        });
        // The next spin may have been on its way when he left, and have brought more.
        EXPECT_TRUE(std::ranges::includes(wilds(), before));
        untilOver();
        leave();
    }
}

TEST_F(TappingPlayTest, TilesPayWhatTheyShow) {
    enter("216");
    program.click(*offered(R"("bonus": "27")")[0]);
    auto shown = [&](std::string_view name) -> vec::Clip* {
        return get<ViewPort>()->flashDisplaysContainer->find<vec::Clip>(name);
    };
    until("tiles", [&] {
        // Taps just while the first tile is missing, so that none of these taps lands in the
        // running game.
        if (!shown("tile0_mc")) program.click(start);
        return shown("tile0_mc") != nullptr;
    });
    wait(1);
    auto& screen = *all<BonusGameTSTMonster>().at(0);
    auto won = player().coins();
    int ended = 0;
    // Added before the first tile is tapped, so that the end of the game can't be missed.
    screen.nativeDispatcher().addListener(BonusGameTSTMonster::BONUS_END, game.get(), [&](Event&) { ++ended; });
    for (int tile = 0; tile < 18; ++tile) {
        // Six tiles lie in a row, 158 apart both ways: tile 7 is column 1 of row 1, at 514, 354.
        program.click({356.0 + 158 * (tile % 6), 196.0 + 158 * (tile / 6)});
        wait(0.2);
    }
    EXPECT_GE(screen.symUserPickTileList().size(), 3u);
    // All 18 tiles are tapped, so the game must have stopped taking them after the 13th at the
    // latest.
    EXPECT_LE(screen.symUserPickTileList().size(), 13u) << "three are alike by then";
    until("sum", [&] { return ended > 0; });
    auto* total = get<ViewPort>()->flashDisplaysContainer->find<vec::TextField>("bonusWin_txt");
    ASSERT_TRUE(total);
    // Copied before untilOver() closes the screen, and freed of its commas because std::stoll
    // stops at the first one: "1,240" would be read as 1.
    auto text = total->text();
    std::erase(text, ',');
    untilOver();
    EXPECT_GE(player().coins() - won, std::stoll(text) * 5) << "at 5 coins a line";
}

TEST_F(TappingPlayTest, ACannonFiresThePrizeAndTheOthersShowWhatWasMissed) {
    enter("201");
    const auto before = player().coins();
    auto cannons = offered(R"("bonus": "4", "pick": 15)");
    ASSERT_GE(cannons.size(), 3u);
    // Taps the third one, hence the demand for three above; the prize has to follow the tap and
    // not the order of the cannons.
    program.click(*cannons[2]);
    wait(1.5);
    std::multiset<std::string> amounts;
    for (auto* cannon : cannons) {
        std::vector<TextField*> texts; // an amount and its shadow
        collect(*cannon, texts);
        ASSERT_EQ(texts.size(), 2u);
        amounts.insert(texts[1]->text());
        // Compares two truths, so it holds both ways: the tapped cannon must show 1.5K, and the
        // others must show something else.
        EXPECT_EQ(texts[1]->text() == "1.5K", cannon == cannons[2]);
    }
    EXPECT_EQ(amounts.count("1.5K"), 1u);
    untilOver();
    EXPECT_GE(player().coins(), before + 1500);
}

TEST_F(TappingPlayTest, ACannonPaysAlsoWhenTheServerWouldNotHearOfItsStart) {
    enter("201");
    const auto before = player().coins();
    // Refuses the start of the game, not its end. The pick of 15 is part of the wish for the spin,
    // so the 1500 must be paid without this answer.
    next(R"({"call": "BonusGame.gameStart", "err": 7})");
    program.click(*offered(R"("bonus": "4", "pick": 15)")[0]);
    untilOver();
    EXPECT_GE(player().coins(), before + 1500);
}

TEST_F(TappingPlayTest, TheWheelGoesOnWithWhatItHasBroughtAfterACut) {
    constexpr Point takeWin{430, 744}, spinWheel{850, 744};
    enter("201");
    // A field's whole text has to match, so "1,500" isn't found in "11,500". Without a bonus game
    // the answer is false, and the empty list is left alone.
    const auto screenSays = [&](std::string_view wanted) {
        std::vector<TextField*> texts;
        if (inBonus()) collect(*all<BonusGame>()[0], texts);
        return std::ranges::any_of(texts, [&](auto* field) { return field->text() == wanted; });
    };
    const auto untilSays = [&](std::string_view wanted) {
        // Looks before it taps, since a tap after the words have come could carry the game past
        // them.
        until(wanted, [&] {
            if (!screenSays(wanted)) program.click(start);
            return screenSays(wanted);
        });
    };
    next(R"({"call": "Game.machineSpin", "bonus": "1", "busts": [0, 0, 16]})");
    press(Console::spin);
    untilSays("SPIN THE WHEEL");
    next(R"({"call": "BonusGame.gameStart", "pick": 3})");
    program.click(spinWheel);
    untilSays("TAKE WIN OR SPIN AGAIN!");
    EXPECT_TRUE(screenSays("1,500")) << "15 bets of 100";
    // One spin has brought 1,500. The next is refused, which ends the game while that sum is not
    // yet taken.
    next(R"({"call": "BonusGame.gameStart", "err": 7})");
    program.click(spinWheel);
    until("end of a game that cannot go on", [&] { return !inBonus(); });
    finishSpin();
    leave();

    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "201");
    until("the wheel", [&] {
        const bool isThere = screenSays("TAKE WIN OR SPIN AGAIN!") || screenSays("SPIN THE WHEEL");
        if (!isThere) program.click(start);
        return isThere;
    });
    wait(1);
    // Some servers don't tell what was won before, though they count it.
    const bool isTold = screenSays("TAKE WIN OR SPIN AGAIN!");
    EXPECT_EQ(screenSays("1,500"), isTold);
    // If the old sum isn't shown, another spin with pick 3 brings 1,500 more, and the payment must
    // hold both, 3000. If it is shown, it is taken at once and pays 1500.
    if (!isTold) {
        next(R"({"call": "BonusGame.gameStart", "pick": 3})");
        program.click(spinWheel);
        untilSays("TAKE WIN OR SPIN AGAIN!");
    }
    // Read as late as this, so that the exact sum at the end holds just what taking the win
    // brings.
    const auto before = player().coins();
    program.click(takeWin);
    EXPECT_FALSE(screenSays("TAKE WIN OR SPIN AGAIN!"));
    untilOver();
    EXPECT_EQ(player().coins(), before + (isTold ? 1500 : 3000));
}

} // namespace
} // namespace zumo
