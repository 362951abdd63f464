/*
 * Plays whole rounds in classic rooms: wins, gambles, free spins, bonus games, music and auto
 * spins. A test places wishes for the server's next answers, drives the screen by presses and
 * polls until a state is reached, while listeners count events on the bus. Most rounds end by
 * comparing the player's coins with those the server holds, so a win that is booked twice or not
 * at all shows up. The last suite repeats one long course for a list of rooms.
 */
#include "runtime/vector/TextField.h"
#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusGame.h"
#include "slots/bonus/BonusPopups.h"
#include "slots/classic/Glows.h"
#include "slots/classic/Pips.h"
#include "slots/core/Formats.h"
#include "slots/core/SoundEvents.h"
#include "slots/gamble/CardGamble.h"
#include "slots/machines/cascades/Cascades.h"
#include "slots/machines/tapping/TappingMachine.h"
#include "slots/promotions/SpecialEvents.h"
#include "slots/room/GambleEvents.h"
#include "slots/spin/BonusActions.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

class ClassicPlayTest : public testing::Test, protected PlayedGame {
protected:
    ClassicPlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
    }
    // Asks the server anew each time, so the answer doesn't depend on what the client has booked.
    std::int64_t coinsAtServer() { return whole(ask("User.get")["userinfo"]["coins"]); }
    /// Plays a bonus game by pressing wherever its screens have a button.
    void play(const std::function<bool()>& done) {
        // The clicks are repeated with each poll, since the buttons come up at different times and
        // at two heights. They come before the question whether it is done, so one more click may
        // fall on the screen that ends the wait.
        until("the game's course", [&] {
            for (double y : {644.0, 620.0}) program.click({640, y});
            return done();
        });
    }
};

TEST_F(ClassicPlayTest, AWinIsPaidAndGambledAndTheBoardStaysForTheNextVisit) {
    enter("8101");
    nextWins("8101", "Game.spin");
    spin();
    EXPECT_EQ(player().coins(), coinsAtServer());
    press(Console::gamble);
    // The card game is on the stage before it takes touches; a click before that could get lost.
    until("choice", [&] { return !all<CardGamble>().empty() && all<CardGamble>()[0]->touchable(); });
    // The card is fixed before the choice is made, so the outcome doesn't depend on chance.
    next(R"({"call": "Gamble.flip", "card": 2})");
    program.click(*all<CardGamble>()[0]->childNamed("option_btn2")); // black
    until("room", [&] { return all<CardGamble>().empty() && console().activated(); });
    EXPECT_EQ(player().coins(), coinsAtServer());

    // The board is kept as 15 symbols, three rows on five reels, and must be the same after
    // leaving and coming back.
    const auto board = seen();
    EXPECT_EQ(board.size(), 15u);
    leave();
    enter("8101");
    EXPECT_EQ(seen(), board);
    // Other stops give another board; this shows that the comparison above could have failed.
    next(R"({"call": "Game.spin", "stops": [1, 2, 3, 4, 5]})");
    spin();
    EXPECT_NE(seen(), board);
    EXPECT_EQ(player().coins(), coinsAtServer());
}

TEST_F(ClassicPlayTest, EachWinCountsUpWithItsCoins) {
    int counts = 0;
    bus().addListener(SoundPlayEvent::PLAY, game.get(),
                      [&](Event& event) { counts += dynamic_cast<SoundPlayEvent&>(event).options.key == "coinTally"; });
    enter("8101");
    nextWins("8101", "Game.spin");
    spin();
    EXPECT_EQ(counts, 1);
    press(Console::spin);
    wait(1); // the last win still stands there, as it may when the reels are quick
    // A win of 5 coins is announced by hand in the middle of the spin. It must start a count of
    // its own, so the number goes from 1 to 2.
    bus().dispatch<UpdateCoinsEvent>(UpdateCoinsEvent::UPDATE_COINS, get<SlotRoom>()->model().playedMachineId(), 5);
    EXPECT_EQ(counts, 2);
}

TEST_F(ClassicPlayTest, FreeSpinsTurnTheRoomsOwnReels) {
    enter("8211");
    int spins = 0;
    std::int64_t won = 0;
    count(SlotMachinSpinEvent::SPIN, spins);
    bus().addListener(ActionGetSpinData::SPIN_RESPONSE, game.get(), [&](Event& event) {
        // Keeps the first win that isn't zero, which is that of the spin that led to the free
        // spins; their own answers come later and must not replace it.
        if (won == 0) won = whole(dynamic_cast<GameEvent&>(event).data()["totalWin"]);
    });
    next(R"({"call": "Game.spin", "bonus": "19", "spins": 3})");
    press(Console::spin);
    until("bonus game", [&] { return !all<BonusGame>().empty(); });
    play([&] { return !all<BonusFreeSpinConsole>().empty(); });
    // Still a single machine on the stage: the free spins use the one of the room.
    EXPECT_EQ(all<SlotMachineView>().size(), 1u);
    EXPECT_GT(won, 0);
    EXPECT_EQ(all<BonusFreeSpinConsole>()[0]->text(BonusFreeSpinConsole::totalBonusWin).text(), formatUint(won))
        << "what led to them counts";
    play([&] { return all<BonusGame>().empty(); });
    const auto last = seen();
    finishSpin();
    // One paid spin and the three free ones.
    EXPECT_EQ(spins, 4);
    EXPECT_EQ(seen(), last) << "the last board stays";
    wait(0.5);
    EXPECT_EQ(console().y(), 0) << "the console is back";
    EXPECT_EQ(player().coins(), coinsAtServer());
    // A plain spin afterwards adds exactly one to the count, so no free spin is left over.
    spin();
    EXPECT_EQ(spins, 5);
    EXPECT_EQ(player().coins(), coinsAtServer());
}

TEST_F(ClassicPlayTest, TheSummaryTellsWhatTheFreeSpinsHaveCountedTo) {
    enter("8205");
    for (auto* bonus : {"8", "9"}) {
        SCOPED_TRACE(bonus);
        next(fmt::format(R"({{"call": "Game.spin", "bonus": "{}", "spins": 1}})", bonus));
        // The server's closing answer names no win, so a summary that relied on it would differ
        // from the sum counted on the strip.
        next(R"({"call": "BonusGame.gameEnd", "answer": {"bonusActualWins": 0}})"); // as if they had won nothing
        press(Console::spin);
        std::string counted;
        bool hadPips = false;
        until("summary", [&] {
            for (auto* intro : all<PopupBonusGameIntro>()) intro->close();
            for (Point thing : {Point{905, 470}, {560, 455}, {345, 410}}) program.click(thing);
            // Both values are taken anew with each poll, because the strip may be gone once the
            // summary is there. What remains is the last state seen.
            for (auto* strip : all<BonusFreeSpinConsole>()) {
                counted = strip->text(BonusFreeSpinConsole::totalBonusWin).text();
                hadPips = all<Pips>()[0]->visible();
            }
            auto summaries = all<PopupBonusGameSummary>();
            // The popup can exist before its art is filled; its texts can be looked up only after
            // that.
            return !summaries.empty() && summaries[0]->flashContent()->children().size() > 1;
        });
        auto& art = *all<PopupBonusGameSummary>()[0]->flashContent();
        EXPECT_EQ(dynamic_cast<vec::TextField&>(*art.find("winnings_txt")).text(), counted);
        EXPECT_TRUE(art.find("won")->visible());
        EXPECT_EQ(hadPips, bonus == std::string("9")) << "in the other one all ways pay";
        all<PopupBonusGameSummary>()[0]->close();
        finishSpin();
        wait(0.5); // the console comes back
        EXPECT_TRUE(all<Pips>()[0]->visible());
    }
}

TEST_F(ClassicPlayTest, TheMusicPlaysOnUntilTheBonusGameOpens) {
    std::string music; // its channel, while it plays
    int begun = 0;
    bus().addListener(SoundPlayEvent::PLAY, game.get(), [&](Event& event) {
        auto& options = dynamic_cast<SoundPlayEvent&>(event).options;
        if (options.isBackground) music = options.key, ++begun;
    });
    // A STOP_SOUND names one channel and ends the music only if the key is the same. The two
    // others end it whatever they name.
    for (auto stop : {SoundChangeEvent::STOP_SOUND, SoundChangeEvent::STOP_ALL_SOUND, SoundChangeEvent::STOP_BG_LOOP})
        bus().addListener(stop, game.get(), [&, stop](Event& event) {
            if (stop != SoundChangeEvent::STOP_SOUND || dynamic_cast<SoundChangeEvent&>(event).key == music) music = "";
        });
    std::string atTheEndOfTheLine;
    // Each end of a line overwrites this, so what is compared later is the music at the last one
    // before the bonus game opened.
    bus().addListener(WinEvent::STOP_LINE_WIN, game.get(), [&](Event&) { atTheEndOfTheLine = music; });

    // The expected music at the end of the line and then in the game. An empty text means silence:
    // in room 8211 the music has already stopped when the line ends.
    const struct {
        const char *room, *bonus, *music, *inTheGame;
    } rooms[] = {{"8216", "26", "base_ambient_tst", "bonus_bg_loop"},
                 {"8218", "32", "bonus_free_spin", "bonus_free_spin"},
                 {"8211", "19", "", "bonus_bg_loop"}};
    for (auto& room : rooms) {
        SCOPED_TRACE(room.room);
        enter(room.room);
        next(fmt::format(R"({{"call": "Game.spin", "bonus": "{}", "spins": 2}})", room.bonus));
        press(Console::spin);
        // Forgets the tune that began on entering, so that the check below finds those started
        // between the press and the bonus game.
        begun = 0;
        until("bonus game", [&] {
            // In some rooms symbols have to be tapped before the game opens; where there are none,
            // the loop does nothing.
            for (auto* symbol : all<TappedSymbol>()) program.click(*symbol);
            return !all<BonusGame>().empty();
        });
        EXPECT_EQ(atTheEndOfTheLine, room.music);
        EXPECT_EQ(music, "");
        EXPECT_EQ(begun, 0);
        play([&] { return !all<BonusFreeSpinConsole>().empty(); });
        EXPECT_EQ(music, room.inTheGame);
        play([&] { return all<BonusGame>().empty(); });
        finishSpin();
        wait(0.5);
        leave();
    }
}

TEST_F(ClassicPlayTest, AGameThatIsStillOwedBeginsAfterTheNextSpinOrVisit) {
    enter("8211");
    int spins = 0, games = 0;
    count(SlotMachinSpinEvent::SPIN, spins);
    count(BonusGameCreateEvent::CREATE, games);
    for (bool leaves : {false, true}) {
        SCOPED_TRACE(leaves);
        next(R"({"call": "Game.spin", "bonus": "19", "spins": 3})");
        press(Console::spin);
        until("bonus game", [&] { return !all<BonusGame>().empty(); });
        play([&] { return !all<BonusFreeSpinConsole>().empty(); });
        // Placed when the free spins have begun, so the error hits one of them and not the paid
        // spin. The game closes early and the server still owes the rest.
        next(R"({"call": "Game.spin", "err": 1})");
        play([&] { return all<BonusGame>().empty(); });
        finishSpin();
        EXPECT_EQ(player().coins(), coinsAtServer());

        wait(0.5); // the console comes back
        // Both counts start again here, so that they tell just of the game that is made up for.
        spins = games = 0;
        if (leaves) {
            leave();
            bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "8211");
        } else {
            press(Console::spin);
        }
        until("bonus game", [&] { return !all<BonusGame>().empty(); });
        play([&] { return all<BonusGame>().empty(); });
        finishSpin();
        wait(0.5);
        EXPECT_GE(spins, 1);
        // At most three free spins are owed. Who stays in the room presses spin once more, which
        // makes four; who comes back through the lobby needs no spin of his own.
        EXPECT_LE(spins, leaves ? 3 : 4);
        EXPECT_EQ(player().coins(), coinsAtServer());
        // Another spin must not bring the game back: the number of games stays at 1.
        spin();
        EXPECT_EQ(games, 1) << "once";
        EXPECT_EQ(player().coins(), coinsAtServer());
    }
}

TEST_F(ClassicPlayTest, WhoPlaysOnOrLeavesAtOnceHearsOfATaskThatHeHasCompleted) {
    enter("8101");
    const auto stops = stopsFor("8101", [](auto& spin) {
        return spin.won > 0 && spin.won < spin.bet.total() && spin.landings[0].wins.size() > 1; // shown together first
    });
    int told = 0;
    count(SpecialEventsEvent::CHALLENGE_COMPLETED, told);
    for (bool leaves : {false, true}) {
        SCOPED_TRACE(leaves);
        told = 0;
        server.next(Value::record({{"call", "Game.spin"}, {"stops", stops}, {"answer", parseJson(R"({"special_data": [
            {"type": "challenge", "data": {"display_message": "Done", "coins": 500, "challenge_id": 1}}]})")}}));
        press(Console::spin);
        // Two waits are needed: right after the press the console may still be active from before,
        // and the second wait alone would then end at once.
        until("his turn", [&] { return !console().activated(); });
        until("his turn", [&] { return console().activated(); });
        if (leaves) {
            leave();
            // The server's account knows nothing of the 500 coins in the made-up answer, so the
            // player is ahead by just that sum.
            EXPECT_EQ(player().coins(), coinsAtServer() + 500) << "which the test has made up";
        } else {
            press(Console::spin);
            finishSpin();
        }
        // Told exactly once, whether he has left or played on before all wins were shown.
        EXPECT_EQ(told, 1);
    }
}

/// Each room with its bonus games, as the server knows them.
struct ClassicRoomsPlayTest : ClassicPlayTest, testing::WithParamInterface<std::string> {
    /// Closes what asks him something, and touches whatever may be waiting for that.
    void playOn() {
        for (auto* intro : all<PopupBonusGameIntro>()) intro->close();
        for (auto* summary : all<PopupBonusGameSummary>())
            if (summary->flashContent()->children().size() > 1) summary->close();
        if (!all<BonusGame>().empty() || !all<TappedSymbol>().empty()) {
            // All over the screen, in no order that a game could mind. Below it there are the console's buttons, too.
            const auto place = ++_touches * 7 % 60;
            program.click(place < 50 ? Point{64 + place % 10 * 128.0, 160 + place / 10 * 116.0}
                                     : Point{600 + place % 10 * 26.0, 740});
        }
        get<PopupManager>()->closeAllPopups(); // also what the touch has opened
    }

    /// What belongs to the spin that led to them: its glow, and the ladder with its promises.
    bool hasMarksOnFreeSpins() {
        // Without the strip of the free spins no marks are looked for, as outside them glows and
        // ladder may be shown.
        if (all<BonusFreeSpinConsole>().empty()) return false;
        return std::ranges::any_of(all<Glows>(), [](auto* glows) { return !glows->children().empty(); }) ||
               std::ranges::any_of(all<Ext_BL_14_Accumulators>(), [](auto* ladder) { return ladder->visible(); });
    }

private:
    int _touches = 0;
};

TEST_P(ClassicRoomsPlayTest, PlaysItsBonusGamesAndThenAutoSpins) {
    next(R"({"players": {"level": 40, "coins": 100000000}})");
    enter(GetParam());
    int clicks = 0, errors = 0;
    count(SpinEvent::CLICK, clicks);
    count(ApplicationEvent::HANDLE_ERROR, errors);
    // The bonus games come from the room's own machine file, so one that is added there is played
    // here without a change to the test.
    const auto machine = readJsonFile(pack / "gameserver/machines" / (GetParam() + ".json"));
    for (auto& [id, bonus] : machine["bonus_games"].members()) {
        if (text(bonus["game"]) == "reel-wheel") continue; // that turns beside the reels
        SCOPED_TRACE("bonus " + id);
        next(fmt::format(R"({{"call": "Game.spin", "bonus": "{}"}})", id));
        press(Console::spin);
        // Some bonus games open a screen of their own, others wait for a tap on the reels; either
        // counts as begun.
        until("bonus " + id, [&] { return !all<BonusGame>().empty() || !all<TappedSymbol>().empty(); });
        bool isMarked = false;
        until("end of bonus " + id, [&] {
            playOn();
            // Once true it stays true, so marks that are seen in a single poll are still reported
            // at the end.
            isMarked = isMarked || hasMarksOnFreeSpins();
            return all<BonusGame>().empty() && console().activated();
        });
        wait(1);
        EXPECT_FALSE(isMarked);
        EXPECT_EQ(player().coins(), coinsAtServer());
    }
    EXPECT_EQ(errors, 0);
    clicks = 0;
    const auto at = console().button(Console::spin)->boundsIn(program.stage()).center();
    // The button is held until the first spin is counted and then let go. Two more clicks have to
    // follow without another press.
    program.press(at);
    until("spin", [&] { return clicks == 1; });
    program.release(at);
    until("spins that follow", [&] {
        playOn(); // any of them may win a bonus game
        return clicks == 3;
    });
}

// The room's number serves as the test's name, too, so it may hold only letters and digits and
// must not appear twice. It also has to name a machine file.
INSTANTIATE_TEST_SUITE_P(All, ClassicRoomsPlayTest,
                         testing::Values("8101", "8102", "8103", "8201", "8202", "8203", "8228", "8204", "8205", "8225",
                                         "8206", "8209", "8210", "8211", "812", "8213", "8214", "815", "8216", "8229",
                                         "8217", "8218", "8219", "8222"),
                         [](auto& room) { return room.param; });

} // namespace
} // namespace zumo
