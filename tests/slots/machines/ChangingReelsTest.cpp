/*
 * Covers reels that change after they have stopped: equal ones joined into a wide picture, wilds
 * that grow, and the bonus games of these machines. The first test feeds SymbolStack with small
 * boards. The others search the server's rules for stops with a wanted result, have the client
 * spin to them, and compare its covers with what the rules say. A plain spin before and after
 * shows by its description in text that nothing of the change stays behind.
 */
#include "server/machine/Rules.h"
#include "slots/bonus/BonusGame.h"
#include "slots/core/SoundEvents.h"
#include "slots/machines/changingreels/MysterySymbols.h"
#include "slots/machines/changingreels/Sounds.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

TEST(SymbolStackTest, EqualReelsThatWinBecomeOne) {
    // A reel a letter: one that shows nothing but express, tram or cable, or a mixed one with that on top.
    const std::map<char, const char*> reels{{'E', R"(["172", "172", "172"])"},
                                            {'T', R"(["173", "173", "173"])"},
                                            {'C', R"(["174", "174", "174"])"},
                                            {'e', R"(["172", "5", "6"])"},
                                            {'x', R"(["7", "7", "7"])"}};
    struct Case {
        const char *what, *shown;
        std::vector<int> lines; ///< on top, by their counts
        bool bonus;
        std::vector<SymbolStack> stacks;
    };
    // Stacks are given as symbol, first reel and number of reels, and the right one comes before
    // the left one. A line of count 3 covers reels 0 to 2, so it reaches a stack that starts at 2;
    // a line of count 2 ends at reel 1 and misses one that starts at 3.
    const Case cases[] = {
        {"five are one, not four and one", "EEEEE", {5}, false, {{"172", 0, 5}}},
        {"two trains", "TTCCC", {2, 5}, false, {{"174", 2, 3}, {"173", 0, 2}}},
        {"a reel without an equal neighbour", "eExex", {4}, false, {}},
        {"other symbols never couple", "xxxxx", {5}, false, {}},
        {"no win reaches it", "eexEE", {2}, false, {}},
        {"a win reaches its first reel", "exEEx", {3}, false, {{"172", 2, 2}}},
        {"nothing wins", "EEETT", {}, false, {}},
        {"a bonus game follows", "EEEEE", {5}, true, {}},
    };
    for (auto& c : cases) {
        auto display = Value::list();
        for (char reel : std::string_view(c.shown)) display.push(parseJson(reels.at(reel)));
        std::vector<Ref<WinLineVO>> wins;
        for (int count : c.lines)
            wins.push_back(make<WinLineVO>(
                parseJson(fmt::format(R"({{"mode": "line", "payline": [0, 0, 0, 0, 0], "count": {}}})", count))));
        // The bonus is a win like the others in the list, told apart by its symbol_type.
        if (c.bonus) wins.push_back(make<WinLineVO>(parseJson(R"({"symbol_type": "BONUS", "mode": "scatter"})")));
        EXPECT_EQ(SymbolStack::winning(display, wins), c.stacks) << c.what;
    }
}

/// What can be seen of something, and how it lies there.
std::string looks(const DisplayObject& object) {
    // Where a hidden object lies makes no difference to the player, so it makes none here.
    if (!object.visible()) return "hidden";
    auto text =
        fmt::format("{} {} {} {} {}", object.x(), object.y(), object.scaleX(), object.scaleY(), object.rotation());
    // Textures are told apart by their address, so two descriptions can be compared within one run
    // but not between runs.
    if (auto* image = dynamic_cast<const Image*>(&object))
        text += fmt::format(" {} {} {}", fmt::ptr(image->texture().get()), image->width(), image->height());
    auto* sprite = dynamic_cast<const Sprite*>(&object);
    if (!sprite) return text;
    if (auto& clip = sprite->clipRect())
        text += fmt::format(" |{} {} {} {}|", clip->x, clip->y, clip->width, clip->height);
    // Children are described in their order, so a changed order shows as well.
    for (auto& child : sprite->children()) text += " (" + looks(*child) + ")";
    return text;
}

class ChangingReelsTest : public testing::Test, protected PlayedGame {
protected:
    ChangingReelsTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
    }
    /// A spin that fits: where the reels stand, and what the server counts there.
    struct Outcome {
        Value stops;
        std::vector<std::string> board;
    };
    using Fits = std::function<bool(const server::Rules&, const server::Spin&)>;
    // Plays spins by the server's rules until one fits. The dice have a fixed seed, so the same
    // search finds the same spin each time. There is no limit to it: the test passed in must
    // accept something that this machine can bring.
    Outcome find(const std::string& machine, const Value& wish, const Fits& fits) {
        auto rules = server::readRules(readJsonFile(pack / "gameserver/machines" / (machine + ".json")), machine);
        server::Dice dice(3);
        for (;;) {
            // A new seat for each try, so nothing carries over from spins that were turned down.
            server::Seat seat;
            server::Spin spin{seat, dice, {5, 20}, {}, wish};
            rules->play(spin);
            // Spins that start something else, such as a bonus game, would get in the way of the
            // reels and are passed over.
            if (!spin.started.empty() || !fits(*rules, spin)) continue;
            // The stops tell the client where to halt, while the board is read after the rules
            // have changed it, reel by reel and from the top.
            Outcome outcome{rules->machine().listOf(spin.landings[0].stops), {}};
            for (std::size_t reel = 0; reel < rules->machine().reelCount(); ++reel)
                for (std::size_t row = 0; row < 3; ++row)
                    outcome.board.push_back(rules->machine().symbol(spin.landings[0].board[reel][row]).id);
            return outcome;
        }
    }
    // What is passed as more goes into the JSON object as it is and has to begin with a comma.
    void spinTo(const Outcome& outcome, std::string_view more = "") {
        next(fmt::format(R"({{"call": "Game.machineSpin", "stops": {}{}}})", toJson(outcome.stops), more));
        press(Console::spin);
    }
    std::string reels() {
        std::string all;
        for (auto* reel : this->all<ReelView>()) all += looks(*reel) + "\n";
        return all;
    }
    /// Large symbols: the first reel of each, and how many it covers.
    std::vector<std::pair<int, long>> covers() {
        // A cover's width is measured in symbols and rounded: three symbols wide gives 3.
        std::vector<std::pair<int, long>> found;
        for (auto* reel : all<ReelView>())
            for (auto& cover : reel->coverLayer().children())
                found.emplace_back(reel->vo().id, std::lround(cover->width() / reel->vo().symbolWidth));
        return found;
    }
    // Clicks all the places in each round, whatever the game is showing at the time. An empty list
    // suits a game that needs no player.
    void playBonus(std::vector<Point> clicks) {
        until("bonus game", [&] { return !all<BonusGame>().empty(); });
        until("end of the bonus game", [&] {
            for (auto place : clicks) program.click(place);
            return all<BonusGame>().empty();
        });
        finishSpin();
        EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
    }
};

bool isPlain(const server::Rules& rules, const server::Spin& spin) {
    auto& landing = spin.landings[0];
    // No win, and the board that counts is the one on which the reels stopped, so nothing was
    // changed.
    return landing.wins.empty() && rules.machine().board(landing.stops) == landing.board;
}
// Works out the wide symbols from the answer and wins that the rules give for this spin, by the
// same function that the first test checks.
std::vector<SymbolStack> stacks(const server::Rules& rules, const server::Spin& spin) {
    auto answer = Value::record();
    rules.tellSpin(spin, answer);
    std::vector<Ref<WinLineVO>> wins;
    const auto told = rules.winsOf(spin, spin.landings[0]);
    for (auto& win : told.items()) wins.push_back(make<WinLineVO>(win));
    return SymbolStack::winning(answer["feature_data"]["modified_display"], wins);
}

TEST_F(ChangingReelsTest, MysteriesAreRevealedAndWidePicturesGoWithTheNextSpin) {
    enter("213");
    const auto plain = find("213", {}, isPlain);
    spinTo(plain);
    finishSpin();
    // Taken after a plain spin has ended; the same stops must look exactly like this again later.
    const auto before = reels();

    std::vector<std::pair<int, long>> expected;
    const auto wide = find("213", parseJson(R"({"hides": "express"})"), [&](auto& rules, auto& spin) {
        // The test runs for each spin tried, so the list is emptied first and in the end belongs
        // to the spin that was accepted.
        expected.clear();
        for (auto& stack : stacks(rules, spin)) expected.emplace_back(stack.reel, stack.reels);
        // Both are asked for: a wide picture, and symbols that differ from those on which the
        // reels stopped.
        return !expected.empty() && rules.machine().board(spin.landings[0].stops) != spin.landings[0].board;
    });
    // The wish is repeated to the server, so that it hides the same symbol as in the search.
    spinTo(wide, R"(, "hides": "express")");
    finishSpin();
    EXPECT_EQ(covers(), expected);
    EXPECT_EQ(seen(), wide.board);
    wait(3); // its lines are shown by now

    spinTo(plain);
    finishSpin();
    // Everything that reels() describes is back, down to places, sizes and clipping.
    EXPECT_EQ(reels(), before);
    EXPECT_TRUE(covers().empty());

    next(R"({"call": "Game.machineSpin", "bonus": "21", "spins": 2})");
    press(Console::spin);
    playBonus({{640, 644}, {640, 620}});
}

TEST_F(ChangingReelsTest, WildsGrowAsTheServerCountsThemAndAreSmallAgainWithTheNextSpin) {
    enter("209");
    const auto plain = find("209", {}, isPlain);
    spinTo(plain);
    finishSpin();
    const auto before = reels();

    std::vector<std::pair<int, long>> expected;
    const auto grown = find("209", {}, [&](auto& rules, auto& spin) {
        expected.clear();
        auto stopped = rules.machine().board(spin.landings[0].stops);
        // A reel that differs from where it stopped has grown and gets a cover one reel wide: a
        // change on reel 2 alone gives the pair 2, 1.
        for (std::size_t reel = 0; reel < rules.machine().reelCount(); ++reel)
            if (stopped[reel] != spin.landings[0].board[reel]) expected.emplace_back(reel, 1);
        return !expected.empty();
    });
    spinTo(grown);
    finishSpin();
    EXPECT_EQ(covers(), expected);
    wait(3);

    spinTo(plain);
    finishSpin();
    EXPECT_EQ(reels(), before);
    EXPECT_TRUE(covers().empty());
}

TEST_F(ChangingReelsTest, TheReelWheelAndTheRacePayOnce) {
    enter("209");
    next(R"({"call": "Game.machineSpin", "bonus": "18"})");
    press(Console::spin);
    // This game runs to its end without a click.
    playBonus({});
    std::map<std::string, int> sounds;
    // Added after the first bonus game, so its sounds are not counted with those of the race.
    bus().addListener(SoundPlayEvent::PLAY, game.get(),
                      [&](Event& event) { ++sounds[dynamic_cast<SoundPlayEvent&>(event).soundId]; });
    next(R"({"call": "Game.machineSpin", "bonus": "17"})");
    press(Console::spin);
    playBonus({{640, 644}, {890, 450}, {640, 620}}); // start, the orange team, collect
    // A sound that was not heard reads as 0 here, since the map creates missing entries.
    EXPECT_EQ(sounds[sound::RACE_COUNT], 3);
    EXPECT_EQ(sounds[sound::RACE_WHISTLE], 2) << "at the start and at the end";
    EXPECT_GT(sounds[sound::RACE_BAG], 0);
}

} // namespace
} // namespace zumo
