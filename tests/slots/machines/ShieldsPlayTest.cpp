/*
 * Plays the shield rooms and their two bonus games, a trip by dice round a board of 24 spots and a
 * search for pairs of pictures. The helpers queue the server's answer first, then click, then poll
 * the display until the step is over; rollDie() and cutOff() wait by themselves for a board that
 * can be rolled on. Parameterised fixtures repeat the games in newer and classic rooms, and the
 * trips also on boards that OtherBoards writes into a copy of the pack. Trips and pair games end
 * by comparing the player's coins with the server's.
 */
#include "rules/ClassicRoom.h"
#include "runtime/vector/TextField.h"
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
    explicit ShieldsPlayTest(const std::filesystem::path& pack = tests::pack) : PlayedGame(pack) {
        logIn();
        program.setFrameRate(20);
    }

    // Classic rooms send their spins under another call name, and a wish has to carry the name of
    // the call it is meant for.
    const char* spinCall() { return isClassicRoom(get<SlotRoom>()->entry()) ? "Game.spin" : "Game.machineSpin"; }
    bool inBonus() { return !all<BonusGame>().empty(); }
    /// What the jackpot says beside the reels.
    std::string meter() {
        std::vector<TextField*> fields;
        collect(*all<Ext_RT_12_ShieldAccumulator>().at(0), fields);
        return fields.at(0)->text();
    }
    /// A part of the dice board.
    template<class T = vec::Clip>
    T* part(const std::string& name) {
        return get<ViewPort>()->flashDisplaysContainer->find<T>(name);
    }
    // Gives an empty text while the field is not there, so that until() can poll it before the
    // board has come.
    std::string boardSays(const std::string& field = "messageBar_txt") {
        auto* text = part<vec::TextField>(field);
        return text ? text->text() : "";
    }
    bool canRoll() {
        auto* button = part("spinBtn_mc");
        return button && button->mouseEnabled();
    }
    // A text of 1,234 is read as 1234. std::stoll throws on an empty text, so this does not suit
    // room 812 while its jackpot is empty.
    std::int64_t jackpot() {
        auto shown = meter();
        std::erase(shown, ',');
        return std::stoll(shown);
    }

    /// The next spin shows a shield on its third reel, and nothing that wins.
    void wishShield(const std::string& machine, const std::string& shield, const char* multiplier = "1") {
        auto file = readJsonFile(pack / "gameserver/machines" / (machine + ".json"));
        auto& strip = file["reels"][2].items();
        auto isShield = [&](auto& id) { return file["symbols"][text(id)]["name"] == Value(shield); };
        // A stop names the top row, so place - 1 puts the shield in the second one: a shield at
        // index 7 of the strip gives stop 6.
        auto place = std::ranges::find_if(strip, isShield) - strip.begin();
        // The multiplier is pasted in as JSON text, so a caller can send a number, a string or a
        // list such as [4].
        const auto told = parseJson(fmt::format(R"({{"jackpot_data": {{"shield_multiplier": {}}}}})", multiplier));
        next(toJson(Value::record({{"call", spinCall()},
                                   {"stops", Value::list({0, 5, place - 1, 0, 0})},
                                   {"answer", Value::record({{"feature_data", told}})}})));
    }
    /// `look` is called for every frame that is shown.
    void rollDie(
        int value, const char* more = "", const std::function<void()>& look = [] {}) {
        // Waits for the button first, so that the wish and the click belong to the same roll.
        // `more` is JSON text that goes on inside the object and so begins with a comma. The roll
        // is over when the button is back, the game has gone, or a popup stands on the stage, as
        // it does after the last roll.
        until("the next roll", [&] { return canRoll(); });
        next(fmt::format(R"({{"call": "BonusGame.gameStart", "pick": {}{}}})", value, more));
        program.click(roll);
        EXPECT_FALSE(canRoll());
        until("the end of the roll", [&] {
            look();
            return canRoll() || !inBonus() || isOver();
        });
    }
    /// The next roll gets no answer, and he comes back later.
    void cutOff(const std::string& room) {
        until("the next roll", [&] { return canRoll(); });
        // An error in answer to a roll closes the game on screen, yet the trip stays with the
        // server: entering the room again brings the board back with as many rolls left as before.
        next(R"({"call": "BonusGame.gameStart", "err": 7})");
        program.click(roll);
        until("end of a game that cannot go on", [&] { return !inBonus(); });
        finishSpin();
        leave();
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, room);
        untilBoard();
    }
    void untilBoard() {
        until("the road", [&] {
            program.click(start);
            return canRoll();
        });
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
        // The fifth shield fills the column and starts the game, so the spin cannot finish before
        // the trip is over.
        if (shield == 5) break;
        finishSpin();
        // std::exchange hands out the last jackpot and stores the new one, so each shield is
        // compared with the one before it, and the first with 0.
        const auto before = std::exchange(raised, jackpot());
        EXPECT_GT(raised, before) << "shield " << shield;
    }
    untilBoard();
    EXPECT_EQ(boardSays(), "Roll the die! You have 7 rolls for this trip.");
    rollDie(5);
    rollDie(5);
    environment->debug = true;
    // Two of the seven rolls are spent and the one that fails does not count, which leaves 5.
    cutOff("12");
    EXPECT_EQ(boardSays(), "Here we are! Rolls left: 5");

    // The typed 4 stands in for a queued wish: 5 + 5 + 4 is spot 14, where the jackpot lies.
    program.click({15, 15}); // where developers say what they want to roll
    program.type("4");
    program.click(roll);
    until("the crown", [&] { return boardSays() == "Here we are! Rolls left: 4"; });
    until("the end of the roll", [&] { return boardSays() == "Roll again!"; });
    EXPECT_EQ(boardSays("bonus_jackpot_txt"), "0") << "the jackpot is the player's";
    rollDie(4, R"(, "cards": "collect")");
    untilOver();
    EXPECT_EQ(jackpot(), 0);
    EXPECT_EQ(player().coins(), serversCoins());
}

TEST_F(ShieldsPlayTest, AnEmptyJackpotSaysNothingInOneClassicRoom) {
    for (auto [room, said] : {std::pair{"12", "0"}, {"812", ""}, {"815", "0"}}) {
        enter(room);
        EXPECT_EQ(meter(), said) << room;
        leave();
    }
}

/// Where the reels stop with a shield for the last place of the column, and win the game of the bonus symbols as well.
Value stopsForBothGames(const Value& machine) {
    // Plays spins by the server's own rules until one starts two games. The dice are made once, so
    // each attempt draws on from the last; the seat is made anew, so each attempt begins with four
    // shields and needs just the fifth. The stops that come back belong to the reels of the given
    // machine.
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
    // Both rooms are played with stops looked up in machine 12, which relies on room 812 turning
    // the same reels.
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
        // The clicks serve whichever game is on screen: two pictures for the pairs, then the start
        // button for the road.
        for (auto& place : {Point{156, 312}, Point{398, 312}, start}) program.click(place);
        return canRoll();
    });
    // 5 + 5 + 4 reaches the jackpot on spot 14; the roll after it draws the card that ends the
    // trip early.
    for (int value : {5, 5, 4}) rollDie(value);
    rollDie(4, R"(, "cards": "collect")");
    untilOver();
    EXPECT_EQ(player().coins(), serversCoins());
}

/// A board as others may draw it: the described names, and parts that are missing or never move.
std::string otherBoard(const Value& server) {
    const auto clip = [](const std::string& name, const std::string& inside) {
        return fmt::format(R"svg(<g data-name="{}">{}</g>)svg", name, inside);
    };
    const auto frames = [](int count, const char* attribute = "data-frame") {
        std::string all;
        for (int frame = 1; frame <= count; ++frame)
            all += fmt::format(R"svg(<rect {}="{}" x="{}" width="40" height="40"/>)svg", attribute, frame, 4 * frame);
        return all;
    };
    const auto write = [](const char* name) {
        return fmt::format(R"svg(<text data-name="{}" x="640" y="300" font-size="30">0</text>)svg", name);
    };
    // Chosen by spot % 4: spot 4 has no glow, spot 5 one with a single frame, spot 6 one with
    // four, and spot 7 one that is itself marked with frame 9 although its spot has four.
    const std::string glows[] = {"", clip("glow_mc", frames(1)), clip("glow_mc", frames(4)),
                                 R"svg(<g data-name="glow_mc" data-frame="9">)svg" + frames(4) + "</g>"};
    std::string paths, badges;
    for (std::size_t spot = 1; spot <= 24; ++spot)
        paths += clip(fmt::format("path{}_mc", spot), frames(4) + glows[spot % 4]);
    for (auto& sight : server["sights"].items())
        badges += clip("xx_" + text(sight), clip("multiplier_mc", R"svg(<g data-frame="2">)svg" + frames(1) + "</g>"));
    // The jackpot's spot has a second clip, such as path14a_mc, which takes the place of path14_mc
    // once the jackpot is won. The raw strings need their own delimiter: in the transform a
    // bracket is followed by a quote, which would end a plain one.
    return R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1280 800"><g data-name="some_board">)svg" +
           clip("paths_mc", paths + clip(fmt::format("path{}a_mc", text(server["jackpots"])), frames(4))) +
           clip("xx_mc", badges) + R"svg(<g data-name="spinBtn_mc" transform="translate(700 510)">)svg" + frames(3) +
           "</g>" + clip("spinner_mc", clip("spinStart_mc", frames(6, "data-label")) + clip("spinEnd_mc", frames(6))) +
           clip("mystery_card_mc", clip("board_mc", write("message")) + frames(20)) +
           clip("messageBar_mc", write("messageBar_txt")) + write("bonus_txt") + write("total_bonus_txt") +
           write("jackpot_win_txt") + write("bonus_jackpot_txt") + "</g></svg>";
}

/// The pack with such boards, and settings that hold the described words.
class OtherBoards {
public:
    OtherBoards() {
        namespace fs = std::filesystem;
        fs::copy(tests::pack, folder, fs::copy_options::recursive | fs::copy_options::create_hard_links);
        const auto write = [](const fs::path& path, const std::string& content) {
            fs::remove(path); // a link to that of the pack
            std::ofstream(path) << content;
        };
        for (auto& [machine, bonus] : {std::pair("12", "20"), {"15", "23"}}) {
            const auto rules = readJsonFile(folder / fmt::format("gameserver/machines/{}.json", machine));
            const auto file = folder / fmt::format("content/config/androidp1/rooms/{}.json", machine);
            auto settings = readJsonFile(file);
            auto& room = settings.edit("room_assets");
            auto& words = room.edit("bonus_games").edit(bonus).edit("assets");
            const auto& art = room["assets"][text(words["bonus_game_asset_id"])];
            write(folder / "content" / text(art["remote_url"]), otherBoard(rules["bonus_games"][bonus]));
            words.erase("bg_asset_id");
            words.set("jackpot_txt_min_size", 11);
            words.set("jackpot_txt_size", parseJson(R"([{"val": 1, "fontSize": 70},
                                                        {"val": "900000000", "fontSize": "33"}])"));
            write(file, toJson(settings));
        }
    }
    ~OtherBoards() { std::filesystem::remove_all(folder); }

    // Lies beside the pack, since hard links cannot cross file systems, and carries the process id
    // to keep simultaneous runs apart. Its initializer runs before the constructor's body, which
    // already needs the path.
    const std::filesystem::path folder = tests::pack.parent_path() / fmt::format("other-boards-{}", getpid());
};

struct Trip {
    const char *room, *bonus;
    int jackpot, taken;       ///< its spot, and the frame of spots where he stands
    int sight;                ///< the first
    std::vector<int> rolls{}; ///< that take him past the jackpot to the second lap
    bool isOther = false;
};
void PrintTo(const Trip& trip, std::ostream* out) { *out << trip.room << (trip.isOther ? " on another board" : ""); }

std::vector<Trip> trips() {
    std::vector<Trip> all;
    for (bool isOther : {false, true})
        for (auto& trip : {Trip{"12", "20", 14, 2, 4, {5, 5, 4, 6, 4, 1}},
                           {"812", "20", 14, 2, 4, {5, 5, 4, 6, 4, 1}},
                           {"15", "23", 18, 3, 3, {5, 5, 4, 4, 6, 1}},
                           {"815", "23", 18, 3, 3, {5, 5, 4, 4, 6, 1}}}) {
            all.push_back(trip);
            all.back().isOther = isOther;
        }
    return all;
}

struct DiceBoardPlayTest : ShieldsPlayTest, testing::WithParamInterface<Trip> {
    // The base needs the folder before this object is complete, so pack() is static; GoogleTest
    // has set the parameter by then. The copy is made on first use and shared by all later trips
    // until the program ends.
    DiceBoardPlayTest() : ShieldsPlayTest(GetParam().isOther ? pack().folder : tests::pack) {}
    static const OtherBoards& pack() {
        static const OtherBoards boards;
        return boards;
    }
};
INSTANTIATE_TEST_SUITE_P(Boards, DiceBoardPlayTest, testing::ValuesIn(trips()));

TEST_P(DiceBoardPlayTest, ATripGoesOnWhereItStood) {
    auto& trip = GetParam();
    const std::string room = trip.room;
    // Once the jackpot is won, its spot is shown by the clip with an "a" after the number, so a
    // hidden first clip sends the check to that one.
    const auto standsOn = [&](int spot) {
        auto* clip = part(fmt::format("path{}_mc", spot));
        if (!clip->visible()) clip = part(fmt::format("path{}a_mc", spot));
        return clip->currentFrame() == trip.taken;
    };
    enter(room);
    next(fmt::format(R"({{"call": "{}", "bonus": "{}"}})", spinCall(), trip.bonus));
    press(Console::spin);
    untilBoard();
    const auto jackpot = boardSays("bonus_jackpot_txt");
    if (trip.isOther) EXPECT_EQ(part<vec::TextField>("bonus_jackpot_txt")->fontSize(), 33);

    int spot = 0;
    bool isWon = false;
    for (int value : trip.rolls) {
        rollDie(value, R"(, "cards": "coin")");
        // Spots run from 1 to 24, and 0 is the place before the first: 0 and a 5 give 5, while 24
        // and a 1 give 1 on the second lap.
        spot = (spot + value - 1) % 24 + 1;
        isWon |= spot == trip.jackpot;
        EXPECT_TRUE(standsOn(spot)) << spot;
        if (!trip.isOther) EXPECT_EQ(part("spinner_mc")->currentFrame(), 2) << "the die doesn't lie still";
        // He is cut off at three points: before the jackpot, on it, and on the first spot of the
        // second lap.
        if (spot == 5 || spot == trip.jackpot || spot == 1) {
            cutOff(room);
            EXPECT_TRUE(standsOn(spot)) << spot << ", when he came back";
        }
        EXPECT_EQ(part(fmt::format("path{}_mc", trip.jackpot))->visible(), !isWon) << spot;
        EXPECT_EQ(part("multiplier_mc")->currentFrame(), spot == 1 ? 2 : 1) << spot;
    }
    EXPECT_EQ(boardSays("jackpot_win_txt"), jackpot);
    EXPECT_EQ(boardSays("bonus_jackpot_txt"), "0");
    int first = 0; // frame that is seen of the sight; on its own first, nobody comes
    auto* scene = part(fmt::format("path{}_mc", trip.sight))->find<vec::Clip>("attraction_mc");
    // From spot 1 a roll of sight - 1 lands on the sight: 3 takes him to spot 4. The other board
    // draws no attraction_mc, so there is no scene to play and `first` stays 0.
    rollDie(trip.sight - 1, "", [&] {
        if (scene && scene->playing() && first == 0) first = scene->currentFrame();
    });
    EXPECT_EQ(first, trip.isOther ? 0 : 2);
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
        // The first picture must have its answer before the failing wish is queued, or that wish
        // could meet the wrong call.
        until("the answer", [&] { return all<BonusGamePairs>()[0]->isOpen(); });
        next(R"({"call": "BonusGame.gameStart", "err": 7})");
        program.click(c.things[1]);
        until("end of a game that cannot go on", [&] { return !inBonus(); });
        finishSpin();
        leave();
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, c.machine);
        until("pairs", [&] { return inBonus() && all<BonusGame>()[0]->visible(); });
        // The test does not know where the matching picture lies, so it clicks through the listed
        // places and the close button again and again until the game has gone.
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
