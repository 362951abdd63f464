/*
 * Plays bonus games inside real rooms, from the spin that starts them to the coins they pay. A
 * prepared answer names the bonus, the spin button is pressed, and clicks are repeated until the
 * game's screen has come or gone. Sounds are recorded by a listener on the bus, so tests can check
 * what was played as well as what was shown. At the end the player's coins are compared with what
 * the server answers.
 */
#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusGame.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/ninereels/SpinToWin.h"
#include "slots/machines/spotlight/AlienShooter.h"
#include "slots/room/SpinEvents.h"
#include "slots/shell/Backdrop.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

constexpr Point fire{640, 738}, startReels{640, 720};

/// A player at machines that sing, put on a show or pack lunches.
class BonusScreensPlayTest : public testing::Test, protected PlayedGame {
protected:
    BonusScreensPlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
        bus().addListener(SoundPlayEvent::PLAY, game.get(),
                          [this](Event& event) { sounds.push_back(dynamic_cast<SoundPlayEvent&>(event).soundId); });
    }

    void spinTo(const Value& stops) {
        next(toJson(Value::record({{"call", "Game.machineSpin"}, {"stops", stops}})));
        // Cleared right before the press, so that what is counted afterwards belongs to this spin.
        sounds.clear();
        press(Console::spin);
    }
    bool inBonus() { return !all<BonusGame>().empty(); }
    // Clicks again in each round until the screen is there and fully opaque; a game that is still
    // fading in does not count.
    void untilShown(Point click) {
        until("the bonus game's screen", [&] {
            program.click(click);
            return inBonus() && all<BonusGame>()[0]->visible() && all<BonusGame>()[0]->alpha() == 1;
        });
    }
    // Clicks two places in turn, the given one and a fixed one, until no bonus game is left. Then
    // the spin is finished and the client's balance must equal the server's.
    void untilOver(Point click) {
        until("end of the bonus game", [&] {
            program.click(click);
            program.click({640, 620});
            return !inBonus();
        });
        finishSpin();
        EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
    }
    std::ptrdiff_t heard(std::string_view sound) { return std::ranges::count(sounds, sound); }

    std::vector<std::string> sounds;
};

TEST_F(BonusScreensPlayTest, NotesThatWinRiseFromReelToReel) {
    enter("219");
    auto& room = *get<SlotRoom>();
    const auto note = text(parseJson(room.getParam("escalating_symbols"))["symbols"][0]["id"]);
    auto rules = server::readRules(readJsonFile(tests::pack / "gameserver/machines/219.json"), "219");
    auto symbol = rules->machine().find(note);
    // Counts in the first three rows of a reel, as a board may hold more than that.
    auto seenOn = [&](const server::Landing& landing, std::size_t reel) {
        return std::count(landing.board[reel].begin(), landing.board[reel].begin() + 3, symbol);
    };
    // Wanted are stops where the note wins over exactly three reels and stands once on each of the
    // first four. The fourth is there to tempt the client into a note too many.
    spinTo(stopsFor("219", [&](auto& spin) {
        auto& landing = spin.landings[0];
        int longest = 0;
        for (auto& win : landing.wins)
            if (win.symbol == symbol) longest = std::max(longest, win.count);
        return longest == 3 && seenOn(landing, 0) == 1 && seenOn(landing, 1) == 1 && seenOn(landing, 2) == 1 &&
               seenOn(landing, 3) == 1;
    }));
    finishSpin();
    std::vector<std::string> song;
    // Other sounds of the spin are dropped; what is left is the order in which the reels sang.
    for (auto& sound : sounds)
        for (int reel = 1; reel <= 5; ++reel)
            if (sound == room.sound(fmt::format("bonus_{}", reel))) song.push_back(std::to_string(reel));
    EXPECT_EQ(song, (std::vector<std::string>{"1", "2", "3"})) << "the fourth reel shows it, but wins nothing";
}

TEST_F(BonusScreensPlayTest, ScatteredWinsGetTheSpotlightOnce) {
    enter("204");
    auto machine = readJsonFile(tests::pack / "gameserver/machines/204.json");
    spinTo(stopsFor("204", [&](auto& spin) {
        // A win names its symbol by index, which is looked up among the members of the machine's
        // symbols.
        return std::ranges::any_of(spin.landings[0].wins, [&](auto& win) {
            return text(machine["symbols"].members()[win.symbol].second["type"]) == "SCATTER";
        });
    }));
    finishSpin();
    wait(10);
    EXPECT_EQ(heard("S_169"), 1);
    EXPECT_FALSE(inBonus());
}

TEST_F(BonusScreensPlayTest, EveryShotHitsTheNumberThatTheServerSays) {
    enter("204");
    const auto before = player().coins();
    next(R"({"call": "Game.machineSpin", "bonus": "5", "pick": 100, "shots": 2})");
    press(Console::spin);
    untilShown({640, 644});
    auto& gallery = dynamic_cast<BonusGameCCC&>(*all<BonusGame>()[0]);
    for (std::int64_t shot = 1; shot <= 2; ++shot) {
        program.click(fire);
        program.click(fire); // while the first one is on its way
        // The score has to be 100 and then 200. The second click of a pair falls into a running
        // shot and must not use up the next one.
        until("a hit", [&] { return gallery.alienScore() == 100 * shot; });
        wait(2);
    }
    untilOver({640, 640});
    // Two shots of 100, times 5, are 1,000 coins.
    EXPECT_GE(player().coins(), before + 2 * 100 * 5);
}

TEST_F(BonusScreensPlayTest, AGalleryThatWasCutOffOpensAgainAndPaysOnce) {
    enter("204");
    next(R"({"call": "Game.machineSpin", "bonus": "5", "pick": 100, "shots": 2})");
    press(Console::spin);
    untilShown({640, 644});
    program.click(fire);
    until("a hit", [&] { return dynamic_cast<BonusGameCCC&>(*all<BonusGame>()[0]).alienScore() == 100; });
    // Cuts the game off after one of two hits, before anything was collected.
    bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
    logInAgain();
    // Taken after the new login and before the gallery opens again, so the difference is what the
    // gallery pays.
    const auto before = player().coins();
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "204");
    untilShown({640, 644});
    // The score starts again from nothing, so both shots are fired anew, and the payment must
    // still be 1,000 and not more.
    for (int shot = 1; shot <= 2; ++shot) {
        program.click(fire);
        until("a hit", [&] { return dynamic_cast<BonusGameCCC&>(*all<BonusGame>()[0]).alienScore() == 100 * shot; });
        wait(2);
    }
    untilOver({640, 640});
    EXPECT_EQ(player().coins(), before + 2 * 100 * 5);
}

TEST_F(BonusScreensPlayTest, NineReelsSpinUntilTheirSpinsAreUsedUp) {
    enter("210");
    next(R"({"call": "Game.machineSpin", "bonus": "31", "spins": 3})");
    // Holds the picture back, so that reels shown too early would stand without it long enough to
    // be noticed.
    next(R"({"call": "lunch_box.jpg", "delay": 1000})"); // the background
    press(Console::spin);
    untilShown({640, 644});
    std::vector<SlotMachineView*> reels;
    collect(*all<BonusGame>()[0], reels);
    bool areBare = false;
    until("the lunch box", [&] {
        std::vector<Backdrop*> backgrounds;
        collect(*all<BonusGame>()[0], backgrounds);
        // Remembers a single moment at which the reels were visible without a background.
        areBare |= backgrounds.empty() && reels.at(0)->visible();
        return !backgrounds.empty();
    });
    EXPECT_FALSE(areBare);
    EXPECT_TRUE(reels[0]->visible());
    int spins = 0;
    // Listening starts before the click, so that the first spin is counted too.
    count(SlotMachinSpinEvent::SPIN, spins);
    program.click(startReels);
    until("three spins", [&] { return spins == 3; });
    untilOver({640, 640});
    EXPECT_EQ(spins, 3);
    // The bonus game has taken its reels with it; those of the room remain.
    EXPECT_EQ(all<SlotMachineView>().size(), 1u);
}

TEST_F(BonusScreensPlayTest, TheSecondHelpingEndsWhenTheServerSaysSo) {
    enter("210");
    next(R"({"call": "Game.machineSpin", "bonus": "30", "spins": 2})");
    press(Console::spin);
    until("console of free spins", [&] {
        program.click({640, 644});
        return !all<BonusFreeSpinConsole>().empty();
    });
    int spins = 0;
    // Spins made before the console was found are not counted, hence an upper limit of two below
    // and not an exact number.
    count(SlotMachinSpinEvent::SPIN, spins);
    untilOver({640, 640});
    EXPECT_LE(spins, 2);
    EXPECT_TRUE(all<BonusFreeSpinConsole>().empty());
}

} // namespace
} // namespace zumo
