/*
 * Plays a client against a server whose popups, seasons and machines are written for the test, and
 * checks when a popup is offered and that its coins are paid once. A moment such as a start or the
 * lobby yields a list of popups, opening one records that it was seen and what it owes, and an
 * answer or the next login collects that. Spins feed the challenges, hearts and clovers beside it.
 * Popups are read when the server starts, so the fixtures that build on the first one stop it,
 * write other files and start again. The server's clock is moved by hand, never waited for.
 */
#include "runtime/device/SocialToken.h"
#include "runtime/storage/Folder.h"
#include "server/GameServer.h"
#include "tests/server/Client.h"
#include "tests/server/Seasons.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

#include <fstream>

namespace zumo::server {
namespace {

namespace fs = std::filesystem;

/// A player, and operators who have a handful of popups for him.
struct PopupsServerTest : testing::Test {
    fs::path folder = fs::temp_directory_path() / fmt::format("zumo-popups-{}", getpid());
    // It uses the folder above, which must be declared first. The key has to be the one that the
    // test for fans signs its token with.
    GameServer server{{.data = folder / "data", .content = folder, .socialKey = "network", .test = true}};

    PopupsServerTest() {
        // The popups differ in what holds them back: a level, a moment, a time since the last
        // view, or the kind of login. The tests rely on these numbers, such as the 3600 seconds
        // before the gift may come again.
        write("gameserver/popups.json", R"([
            {"id": "gift", "displayon": "BACK_TO_LOBBY", "again": 3600, "gift": 500, "from_level": 2, "content": {}},
            {"id": "level", "displayon": "IMMEDIATE", "at_levels": [3], "times": 1, "content": {}},
            {"id": "letters", "displayon": "STARTUP", "content": {"action": {"type": "GET_EMAIL"}},
             "email": {"reward": 100, "thanks": "Thanks"}},
            {"id": "weekly", "displayon": "STARTUP", "button_in_lobby": "event", "lasts": 604800, "content": {},
             "challenges": [{"title": "A", "text": "Spin", "asks": "spins", "count": 2, "reward": 1000},
                            {"title": "B", "text": "Spin", "asks": "spins", "count": 1, "reward": 10},
                            {"title": "C", "text": "Spin", "asks": "spins", "count": 1, "reward": 10}]},
            {"id": "hearts", "content": {},
             "puzzle": {"spins_for_a_heart": 1, "jackpot": 70,
                        "pieces": [{"hearts": 1, "reward": 5}, {"hearts": 2, "reward": 5}]}},
            {"id": "sale", "displayon": "STARTUP", "button_in_lobby": "sale", "again": 3600, "priority": -1,
             "from_level": 5, "content": {}},
            {"id": "fans", "displayon": "BACK_TO_LOBBY", "pays_fans": 1, "again": 3600, "content": {}}])");
        auto machine = smallMachine();
        machine.set("id", "1");
        machine.set("unlock_level", 1);
        machine.set("denominations", Value::list({1, 2}));
        machine.set("bonus_games", parseJson(R"({"6": {"game": "coin-pick", "pays": [5, 8]}})"));
        write("gameserver/machines/1.json", toJson(machine));
        server.start();
        client = std::make_unique<Client>(server.port());
        client->login("phone");
    }
    ~PopupsServerTest() override { fs::remove_all(folder); }
    void write(const std::string& name, std::string_view text) const {
        fs::create_directories((folder / name).parent_path());
        std::ofstream(folder / name) << text;
    }

    // The step may be negative, which sets the clock back.
    void advance(std::int64_t seconds) { server.next(Value::record({{"advance", seconds}})); }

    // The answer is itself the first popup and carries the others in a field. Both are put into
    // one list in the order of the server, which the tests compare.
    std::vector<Value> announced(const char* moment) {
        auto answer = client->call("Game.getDialog", Value::record({{"event", moment}}));
        std::vector<Value> records;
        if (present(answer)) records.push_back(answer);
        for (auto& other : answer["other_popup"].items()) records.push_back(other);
        return records;
    }
    std::vector<std::string> dialogs(const char* moment) {
        std::vector<std::string> ids;
        for (auto& record : announced(moment)) ids.push_back(text(record["popup_id"]));
        return ids;
    }
    // Opening is no mere look: it starts the time until the popup may come again and makes its
    // gift due. The content comes as a list of one, and a popup that is held back gives a missing
    // value.
    Value open(const char* popup) {
        return client->call("Promotions.getPopupContent", Value::record({{"popup_id", popup}}))[0];
    }
    Value answer(const char* popup, const Value& value, const Value& misc = Value::record()) {
        return client->call("Promotions.popupResponse",
                            Value::record({{"popup_id", popup}, {"value", value}, {"misc_data", misc}}));
    }
    std::unique_ptr<Client> client;
};

using Ids = std::vector<std::string>;

TEST_F(PopupsServerTest, ChoosesByLevelMomentAndHistory) {
    // At level 1 the gift, which asks for level 2, and the sale, which asks for 5, are left out,
    // and so are the fans for a guest. At level 3 the gift joins and leads, because the lobby is
    // its own moment.
    EXPECT_EQ(dialogs("Back_To_Lobby"), (Ids{"letters", "weekly", "hearts"}));
    server.next(parseJson(R"({"players": {"level": 3}})"));
    EXPECT_EQ(dialogs("Back_To_Lobby"), (Ids{"gift", "letters", "weekly", "hearts"}));
    EXPECT_EQ(dialogs("Level_Up")[1], "level");
    EXPECT_TRUE(present(open("gift")));
    EXPECT_FALSE(present(open("gift"))) << "he has only just seen it";
    EXPECT_EQ(dialogs("Back_To_Lobby")[0], "letters");
    // The gift may come again after 3600 seconds, and exactly that many are enough.
    advance(3600);
    EXPECT_EQ(dialogs("Back_To_Lobby")[0], "gift");
}

TEST_F(PopupsServerTest, GreetsWithOneAndKeepsTheOthersForTheirButtons) {
    server.next(parseJson(R"({"players": {"level": 5}})"));
    auto greeting = [&] {
        std::vector<std::string> ids;
        // Several popups belong to the start, but the mark tells the client which one to open by
        // itself. The rest are in the list for their buttons.
        for (auto& record : announced("Startup"))
            if (text(record["displayon"]) == "STARTUP" && whole(record["greets"]) == 1)
                ids.push_back(text(record["popup_id"]));
        return ids;
    };
    // The sale has priority -1 and so goes before those that name none.
    EXPECT_EQ(greeting(), Ids{"sale"});
    open("sale");
    EXPECT_EQ(greeting(), Ids{"letters"}) << "the next one, at the next start";
    EXPECT_EQ(whole(open("letters")["greets"]), 1) << "each time";
    EXPECT_EQ(whole(open("sale")["greets"]), 0) << "he has just seen it";
    EXPECT_FALSE(std::ranges::count(dialogs("Back_To_Lobby"), "gift")) << "not two in a row";
    auto there = dialogs("Startup");
    EXPECT_TRUE(std::ranges::count(there, "sale") && std::ranges::count(there, "weekly"));
    // 300 seconds after the last popup the next may come. The gift was never opened here, so its
    // own 3600 seconds play no part.
    advance(300);
    EXPECT_TRUE(std::ranges::count(dialogs("Back_To_Lobby"), "gift"));
}

TEST_F(PopupsServerTest, AsksForFansUntilItHasPaidThem) {
    const auto isAsked = [&] {
        // The popup asks again after 3600 seconds. Moving on by that much first means that a "no"
        // below has another cause than a recent view.
        advance(3600);
        return std::ranges::count(dialogs("Back_To_Lobby"), "fans") == 1 && present(open("fans"));
    };
    const auto token = SocialToken{"7", "Robin", "1"}.signedWith("network");
    EXPECT_FALSE(isAsked()) << "a guest has no way to the page";
    // With the guest's own number the login ties his account to the network instead of leading to
    // another one.
    client->loginSocially("7", token, "phone", client->player);
    EXPECT_TRUE(isAsked());
    client->login("phone");
    EXPECT_FALSE(isAsked()) << "it is his account, but the network doesn't know him";
    client->loginSocially("7", token);
    EXPECT_TRUE(isAsked());
    EXPECT_FALSE(present(open("fans"))) << "he has only just said no";
    const auto fan = Value::record({{"event", "fb_fan"}});
    // This starts the event without paying it. The popup keeps asking until the completion is
    // asked for, which pays the 1000 coins.
    client->call("User.initiateUserEvent", fan);
    EXPECT_TRUE(isAsked()) << "his game has ended before it could pay";
    EXPECT_EQ(whole(client->call("User.getEventCompletionStatus", fan)[0]["coins"]), 1000);
    EXPECT_FALSE(isAsked());
}

TEST_F(PopupsServerTest, PaysAtTheNextStartWhatADyingGameLeftBehind) {
    server.next(parseJson(R"({"players": {"level": 3, "coins": 0}})"));
    // The gift is due from the moment it is opened. A login without any answer stands for a game
    // that has ended in between, and must find the 500 coins.
    open("gift");
    client->login("phone");
    EXPECT_EQ(client->coins(), 500);
    // A late answer to the same opening comes after the login has paid, and adds nothing.
    answer("gift", "BUTTON_CLOSE");
    client->login("phone");
    EXPECT_EQ(client->coins(), 500);

    advance(3600);
    // The second gift is owed across a stop of the server and without its popup in the file. So
    // the debt must be kept with the player, amount included, and not looked up in the popup.
    open("gift");
    server.stop();
    write("gameserver/popups.json", "[]");
    server.start();
    client->connectTo(server.port());
    client->login("phone");
    EXPECT_EQ(client->coins(), 1000) << "the operators have taken the popup away meanwhile";
}

TEST_F(PopupsServerTest, PaysWhatItOwesOnce) {
    server.next(parseJson(R"({"players": {"level": 3, "coins": 0}})"));
    EXPECT_EQ(whole(answer("gift", 1000000)["err"]), 403) << "never opened";
    open("gift");
    // The number that the client sends has no say in the amount. Both answers together bring the
    // 500 of the file.
    answer("gift", 1000000);
    answer("gift", "BUTTON_CLOSE");
    EXPECT_EQ(client->coins(), 500);

    open("letters");
    // A text that is no address pays nothing and doesn't use up the reward: the proper one still
    // brings 100, and a repetition gets an empty answer. With the gift that makes 600.
    EXPECT_TRUE(answer("letters", "", Value::record({{"email", "nobody"}})).empty());
    auto address = Value::record({{"email", "ann@example.org"}});
    EXPECT_EQ(whole(answer("letters", "", address)[0]["coins"]), 100);
    EXPECT_TRUE(answer("letters", "", address).empty());
    EXPECT_EQ(client->coins(), 600);
}

TEST_F(PopupsServerTest, CountsSpinsForChallengesAndHearts) {
    server.next(parseJson(R"({"players": {"coins": 1000}})"));
    auto spin = [&] {
        // The stops are fixed so that chance doesn't disturb the balances that are compared.
        server.next(parseJson(R"({"call": "Game.machineSpin", "stops": [0, 3, 5]})"));
        return client->spin("1", 1, 3);
    };
    auto first = spin();
    EXPECT_EQ(first["special_data"].size(), 1u) << "a heart";
    // The first challenge asks for two spins, so this one completes it. Its news stands behind
    // that of the heart, which every spin here brings.
    auto second = spin();
    auto& news = second["special_data"][1];
    EXPECT_EQ(text(news["type"]), "challenge");
    EXPECT_EQ(whole(news["data"]["coins"]), 1000);
    // The balance in the spin's answer leaves the reward out, while the server has already added
    // it. A client that took the told number for the final one would show 1000 too few.
    EXPECT_EQ(client->coins(), whole(second["coins"]) + 1000) << "on top of the balance that the spin tells";
    EXPECT_EQ(whole(news["data"]["challenges"][0]["status"]), 4);
    EXPECT_EQ(text(news["data"]["challenges"][0]["text"]), "Spin\nDone!");
    EXPECT_EQ(whole(news["data"]["challenges"][1]["status"]), 2) << "the next one follows";

    auto before = client->coins();
    open("hearts");
    auto piece = [&](int number) { return answer("hearts", number, Value::record({{"puzzle", 1}})); };
    // Two spins have brought two hearts. The first piece takes one and pays 5, the second asks for
    // two and is refused.
    piece(1);
    EXPECT_EQ(whole(piece(2)["err"]), 402) << "one heart is left, and it takes two";
    // The picture isn't complete, so asking for its award gives nothing, and the 5 coins are those
    // of the piece.
    answer("hearts", "hearts", Value::record({{"puzzle_award", 1}}));
    EXPECT_EQ(client->coins(), before + 5);
    spin();
    piece(2);
    // The balance is read again here, so that the stake of the spin, its challenge and the reward
    // of the second piece are out of the sum. What remains is the jackpot of 70, paid for one of
    // the two requests.
    before = client->coins();
    answer("hearts", "hearts", Value::record({{"puzzle_award", 1}}));
    answer("hearts", "hearts", Value::record({{"puzzle_award", 1}}));
    EXPECT_EQ(client->coins(), before + 70);
}

TEST_F(PopupsServerTest, AClockThatWasAheadKeepsNoPopupBack) {
    constexpr auto days = 30 * 86400;
    server.next(parseJson(R"({"players": {"level": 3}})"));
    advance(days);
    EXPECT_TRUE(present(open("gift")));
    // The last view now lies 30 days in the future. Measured simply, the gift would be held back
    // for all that time. Instead it opens, and the view is noted anew at the present time, which
    // the next line shows.
    advance(-days);
    EXPECT_TRUE(present(open("gift")));
    EXPECT_FALSE(present(open("gift"))) << "now he has just seen it";
}

/// What the operators give to who has next to nothing left, and to who has won very much.
struct MomentsServerTest : PopupsServerTest {
    // The base has started the server with its own popups by now, so it is stopped before the
    // files are changed.
    MomentsServerTest() {
        server.stop();
        write("gameserver/popups.json", R"([
            {"id": "cushions", "displayon": "COIN_BALANCE_REDUCED", "again": 86400, "gift": 500, "content": {},
             "extra": {"coins": 100, "coins_chk": "LS"}},
            {"id": "presents", "displayon": "MEGA_WIN", "again": 86400, "package": [200, 200], "content": {}}])");
        auto machine = parseJson(*readFile(folder / "gameserver/machines/1.json")).clone();
        // Three of symbol 3 now pay enough to count as a very big win, and both picks of the bonus
        // game pay the same, so that its size doesn't depend on chance.
        machine.edit("symbols").edit("3").edit("pays").set("3", 100);
        machine.edit("bonus_games").edit("6").set("pays", Value::list({40, 40}));
        write("gameserver/machines/1.json", toJson(machine));
        start();
    }
    void start() {
        server.start();
        client->connectTo(server.port());
        client->login("phone");
    }
    void have(int coins) { server.next(parseJson(fmt::format(R"({{"players": {{"coins": {}}}}})", coins))); }
    void spin(const char* wish) {
        // The wish is a piece of JSON without its braces, which the doubled ones in the format
        // supply.
        server.next(parseJson(fmt::format(R"({{"call": "Game.machineSpin", {}}})", wish)));
        client->spin("1", 1, 3);
    }
    std::int64_t giftOf(const char* popup) { return whole(open(popup)["gifts"]["coins"]); }

    static constexpr const char *loses = R"("stops": [0, 3, 5])", *wins = R"("stops": [1, 2, 0])",
                                *winsBonus = R"("bonus": "6")";
};

TEST_F(MomentsServerTest, GiftsForThePoorAndForWinnersAreForThem) {
    have(1000);
    spin(loses);
    EXPECT_FALSE(present(open("cushions")));
    EXPECT_FALSE(present(open("presents")));
    // 99 is just below the 100 coins that the popup names.
    have(99);
    EXPECT_EQ(giftOf("cushions"), 500);
    have(1000);
    spin(wins);
    // Another popup was opened a moment ago, and 300 seconds have to pass before the next.
    advance(300); // one word at a time
    EXPECT_EQ(giftOf("presents"), 200);
    // A day is the time after which both may come again, yet time alone brings neither: they need
    // a new moment, a low balance or a big win.
    advance(86400);
    EXPECT_FALSE(present(open("cushions"))) << "he has had his for that";
    EXPECT_FALSE(present(open("presents")));
}

TEST_F(MomentsServerTest, TheyMayComeLongAfterTheMoment) {
    have(50);
    // The low balance is noticed at this spin and the big win at the end of the bonus game.
    spin(loses);
    spin(winsBonus);
    client->call("BonusGame.gameEnd", Value::record({{"room_id", "1"}, {"bonus_game_id", "6"}}));
    // By now he has 5000 coins, and his last spin won nothing. Both popups must still come, also
    // after a restart, so the server has to keep the moments and not judge by the present state.
    have(5000); // a timed bonus, say
    spin(loses);
    server.stop();
    start();
    EXPECT_EQ(giftOf("cushions"), 500);
    advance(300);
    EXPECT_EQ(giftOf("presents"), 200);
}

/// Two seasons that take turns: pictures that hearts uncover, and a wheel that clovers turn.
struct SeasonsServerTest : PopupsServerTest {
    SeasonsServerTest() {
        server.stop();
        // Seasons 1 and 2 follow each other in a circle. The first has two pictures, in the order
        // of their priority, the second has the wheel. The weekly popup links to "season", a name
        // that the server replaces by the popup that is due.
        write("gameserver/popups.json", R"([
            {"id": "first", "season": {"turn": 1, "of": 2}, "priority": 1, "content": {},
             "puzzle": {"spins_for_a_heart": 1, "jackpot": 70, "pieces": [{"hearts": 1, "reward": 5}]}},
            {"id": "second", "season": {"turn": 1, "of": 2}, "priority": 2, "content": {},
             "puzzle": {"spins_for_a_heart": 1, "jackpot": 80, "pieces": [{"hearts": 2, "reward": 5}]}},
            {"id": "wheel", "season": {"turn": 2, "of": 2}, "content": {},
             "clovers": {"per_spin": 5,
                         "tasks": [{"asks": "spins", "count": 2, "reward": 7},
                                   {"asks": "spins", "count": 1, "reward": 3}],
                         "wheel": [{"type": "coins", "value": [100]}, {"type": "coins_clovers", "value": [50, 4]},
                                   {"type": "freeplay", "value": [2]}]}},
            {"id": "weekly", "displayon": "STARTUP", "lasts": 604800,
             "content": {"other_action": [{"type": "NONE", "popup_id": "season"}]},
             "challenges": [{"title": "A", "asks": "spins", "count": 2, "reward": 1000}]}])");
        server.start();
        client = std::make_unique<Client>(server.port());
        client->login("phone");
    }
    // Moves the clock on to the time when that season starts.
    void begin(int season) { advance(secondsToSeason(season)); }
    /// What the spin tells of an event.
    Value spin(const char* event) {
        server.next(parseJson(R"({"call": "Game.machineSpin", "stops": [0, 3, 5]})"));
        auto answer = client->spin("1", 1, 3);
        // A spin may bring news of several events. Without one of this type the result is a
        // missing value, which the tests use to show that nothing was told.
        for (auto& entry : answer["special_data"].items())
            if (text(entry["type"]) == event) return entry["data"];
        return {};
    }
};

TEST_F(SeasonsServerTest, WhatABonusSpinCompletesIsToldWhenItsGameIsOver) {
    begin(2);
    spin("");
    // This is the second of the two spins that the weekly challenge asks for. As it also wins a
    // game, its answer carries no news.
    server.next(parseJson(R"({"call": "Game.machineSpin", "bonus": "6"})"));
    const auto won = client->spin("1", 1, 3);
    EXPECT_FALSE(won.has("special_data"));
    auto end = client->call("BonusGame.gameEnd", Value::record({{"room_id", "1"}, {"bonus_game_id", "6"}}));
    EXPECT_EQ(text(end["special_data"][0]["type"]), "challenge");
    // Three sums add up here: the balance that the spin told, what the game paid, and the 1000 of
    // the challenge that was held until the end.
    EXPECT_EQ(client->coins(), whole(won["coins"]) + whole(end["bonusActualWins"]) + 1000);
    EXPECT_TRUE(present(spin("stpatricks_data"))) << "and the clovers with the next answer";
}

TEST_F(SeasonsServerTest, WhoIsCutOffInABonusGameHasTheCoinsOfHisTaskAtTheNextLogin) {
    spin("");
    server.next(parseJson(R"({"call": "Game.machineSpin", "bonus": "6"})"));
    const auto coins = whole(client->spin("1", 1, 3)["coins"]);
    // The first login pays the 1000 coins although the game was never ended, and the second must
    // find nothing more to pay.
    for (int times = 0; times < 2; ++times) {
        client->login("phone");
        EXPECT_EQ(client->coins(), coins + 1000);
    }
    EXPECT_FALSE(present(spin("challenge")));
}

TEST_F(SeasonsServerTest, OnePictureFollowsTheOtherAndHeartsEndWithTheLast) {
    begin(1);
    // Collects the states of the puzzle's buttons. Opening the popup is part of it, so a call also
    // counts as a view.
    auto buttons = [&](const char* picture) {
        std::vector<std::int64_t> statuses;
        auto content = open(picture);
        for (auto& action : content["other_action"].items())
            if (text(action["type"]) == "PUZZLE_BUTTON") statuses.push_back(whole(action["status"]));
        return statuses;
    };
    EXPECT_EQ(text(open("weekly")["other_action"][0]["popup_id"]), "first");
    EXPECT_EQ(buttons("first"), (std::vector<std::int64_t>{1, 0, 4}));
    EXPECT_TRUE(present(spin("puzzle_data")));
    answer("first", 1, Value::record({{"puzzle", 1}}));
    // Lifting the only tile completes the first picture. The middle button goes from 0 to 2, and
    // the weekly popup links to the second picture from here on.
    EXPECT_EQ(buttons("first"), (std::vector<std::int64_t>{1, 2, 4}));
    EXPECT_EQ(text(open("weekly")["other_action"][0]["popup_id"]), "second");

    spin("puzzle_data");
    // The first heart was spent on the first picture, so two spins make two, just what the tile of
    // the second picture takes.
    EXPECT_EQ(whole(spin("puzzle_data")["hearts_count"]), 2);
    open("second");
    answer("second", 1, Value::record({{"puzzle", 1}}));
    EXPECT_FALSE(present(spin("puzzle_data"))) << "nothing is left to lift";

    // 28 days are a full circle of two seasons of 14 days, so the first season is here again.
    advance(2419200); // past the other season
    auto before = client->coins();
    // The old jackpot comes as a gift when the picture is opened, and is paid when it is closed.
    // The picture itself starts anew, with its tile in place.
    EXPECT_EQ(whole(open("first")["gifts"]["coins"]), 70) << "which he had won and not collected";
    EXPECT_EQ(buttons("first"), (std::vector<std::int64_t>{1, 0, 4}));
    answer("first", "BUTTON_CLOSE");
    EXPECT_EQ(client->coins(), before + 70);
    EXPECT_TRUE(present(spin("puzzle_data")));
}

TEST_F(SeasonsServerTest, OnlyTilesThatAreThereCanBeLifted) {
    begin(1);
    // Two spins give two hearts, one more than the first picture takes. The refusals below
    // therefore can't come from a lack of hearts.
    spin("");
    spin("");
    auto lift = [&](const char* picture, const Value& number) {
        open(picture);
        return whole(answer(picture, number, Value::record({{"puzzle", 1}}))["err"]);
    };
    const auto before = client->coins();
    // Tiles count from 1 and this picture has one, so 0, -1 and 2 lie just outside. The smallest
    // integer is there because taking one from it before the check would overflow.
    for (auto& number : {Value(0), Value(-1), Value(2), Value("x"), Value(std::numeric_limits<std::int64_t>::min())})
        EXPECT_EQ(lift("first", number), 400) << text(number);
    EXPECT_EQ(lift("second", 1), 403) << "the first picture comes first";
    EXPECT_EQ(client->coins(), before);
    EXPECT_EQ(lift("first", 1), 0);
    // The tile is gone already. The heart that is left must not pay for it a second time.
    EXPECT_EQ(lift("first", 1), 403);
}

TEST_F(SeasonsServerTest, AJackpotOutlivesItsPictureAndItsSeason) {
    constexpr int season = 14 * 86400;
    auto complete = [&] {
        spin("");
        open("first");
        answer("first", 1, Value::record({{"puzzle", 1}}));
        // The login collects the reward of the tile but not the jackpot, which still waits behind
        // the picture while the season lasts. So the balance returned is the one before the
        // jackpot.
        client->login("phone");
        return client->coins();
    };
    begin(1);
    const auto before = complete();
    advance(season);
    client->login("phone");
    EXPECT_EQ(client->coins(), before + 70) << "it has waited behind the picture";
    // A second step of 14 days brings the first season back, and the picture can be completed
    // anew.
    advance(season);
    const auto again = complete();
    server.stop();
    // Without any popups the server knows neither the picture nor its season, and yet the 70 coins
    // must be paid, at the first login and not at the second.
    write("gameserver/popups.json", "[]");
    server.start();
    client->connectTo(server.port());
    for (int times = 0; times < 2; ++times) {
        client->login("phone");
        EXPECT_EQ(client->coins(), again + 70);
    }
}

TEST_F(SeasonsServerTest, CloversTurnTheWheelAndPayAtOnce) {
    begin(2);
    EXPECT_EQ(text(open("weekly")["other_action"][0]["popup_id"]), "wheel");
    spin("");
    // The same two spins complete the weekly challenge and the first clover task, but an answer
    // tells one of them. The clovers come with the next spin.
    EXPECT_EQ(whole(spin("challenge")["coins"]), 1000) << "one task at a time";
    EXPECT_EQ(whole(spin("stpatricks_data")["earned_clovers"]), 7);
    // The third spin has told the 7 clovers and completed the second task by itself, which asks
    // for one spin and gives 3. So the fourth tells 10.
    EXPECT_EQ(whole(spin("stpatricks_data")["clovers"]), 10) << "a second task, completed by the spin before";

    answer("wheel", std::numeric_limits<std::int64_t>::min()); // no task has that number
    // The first opening reports the two finished tasks, and that also marks them as told, so the
    // second reports none. The answer before, with a number that no task has, must not have
    // cleared them.
    EXPECT_EQ(whole(open("wheel")["recently_completed"]), 2);
    EXPECT_EQ(whole(open("wheel")["recently_completed"]), 0);
    auto turn = [&](int slice) {
        // The slice is staged for the next answer to a popup, which has to be the one below.
        server.next(parseJson(fmt::format(R"({{"call": "Promotions.popupResponse", "slice": {}}})", slice)));
        return answer("wheel", nullptr, Value::record({{"wheel_spin", "1"}}));
    };
    auto before = client->coins();
    auto won = turn(1)[0];
    EXPECT_EQ(text(won["spin_type"]), "coins_clovers");
    EXPECT_EQ(whole(won["coins_added"]), 50);
    EXPECT_EQ(client->coins(), before + 50);
    // A turn costs 5 clovers and this slice gives 4 back: 10 - 5 + 4 = 9. The next turn leaves 4,
    // too few for another.
    EXPECT_EQ(whole(open("wheel")["clovers"]), 9);
    turn(0);
    EXPECT_EQ(whole(turn(0)["err"]), 402) << "four clovers are left";
    // The two turns brought 50 and 100 coins. The refused one changed nothing.
    EXPECT_EQ(client->coins(), before + 150);
}

} // namespace
} // namespace zumo::server
