/*
 * Plays whole rounds of the two games that players at a machine share, a race and the filling of
 * clams, through a server with a test clock. next() tells the server what is to happen, such as
 * the stops of a spin or the end of a phase, and the clients then call, report and wait for the
 * messages that follow. A round goes from the question who takes part through a countdown to the
 * play and the payment, so the order of these steps matters. Two tests near the end use the games
 * directly, without a server.
 */
#include "server/core/Database.h"
#include "server/rounds/RoundGame.h"
#include "tests/server/OnlineClient.h"
#include "tests/server/SmallMachine.h"

#include <filesystem>
#include <fstream>

namespace zumo::server {
namespace {

namespace fs = std::filesystem;

/// Two players and a regular at a machine that has races. In the classic room beside it they fill clams.
struct RaceServerTest : testing::Test {
    fs::path pack = fs::temp_directory_path() / fmt::format("zumo-rounds-{}", getpid());
    GameServer server{{.data = pack / "data", .content = pack, .seed = 1, .test = true}};
    std::unique_ptr<OnlineClient> ann, bob;

    RaceServerTest() {
        fs::remove_all(pack);
        auto machine = smallMachine();
        machine.set("id", "1");
        machine.set("unlock_level", 1);
        machine.set("denominations", Value::list({1, 100}));
        machine.set("is_high_roller", 1); // beginners may stake all that
        machine.set("rounds", Value::record({{"game", "race"}, {"id", "5"}}));
        write("machines/1.json", machine);
        machine.set("id", "2");
        machine.set("is_new_code", "0");
        machine.set("rounds", Value::record({{"game", "clams"}, {"id", "6"}}));
        write("machines/2.json", machine);
        write("friends.json",
              parseJson(R"({"people": [{"name": "Otto", "picture": "1", "level": 5, "mood": "keen"}]})"));
        server.start();
        arrive();
    }
    ~RaceServerTest() override {
        server.stop();
        fs::remove_all(pack);
    }
    void arrive() {
        ann = std::make_unique<OnlineClient>(server, "ann");
        bob = std::make_unique<OnlineClient>(server, "bob");
        gather("1");
    }
    void write(const std::string& name, const Value& file) const {
        fs::create_directories((pack / "gameserver" / name).parent_path());
        std::ofstream(pack / "gameserver" / name) << toJson(file);
    }
    // Has to come before the call it is meant for. A wish can fix the stops of the next spin, move
    // the clock by some seconds, start a round at a machine or, with "left" at 0, end the phase
    // the round is in.
    void next(std::string_view wish) { server.next(parseJson(wish)); }
    /// The regular, too, who would else play where he likes.
    void gather(const char* machine) {
        for (auto* one : {&ann, &bob}) join(**one, machine);
        next(fmt::format(R"({{"regular": "1001", "plays": "{}"}})", machine));
    }
    static void join(OnlineClient& player, const char* group) {
        player.say("JoinAnyRoom", Value::record({{"groupid", group}, {"roomid", -1}}));
        // Waiting for the status makes sure that the player is in the room before the test goes
        // on.
        player.hear("JoinRoomStatus");
    }
    // The stake is 100 on each of 3 lines, 300 in all, from which the jackpots below are reckoned.
    static Value request() {
        return Value::record({{"room_id", "1"}, {"bet_per_line", "100"}, {"lines", "3"}, {"social_game_id", "5"}});
    }
    Value spin(OnlineClient& player, bool wins) {
        next(fmt::format(R"({{"call": "Game.machineSpin", "stops": {}}})", wins ? "[0, 0, 0]" : "[3, 3, 0]"));
        return player.call("Game.machineSpin", request());
    }
    static bool answers(OnlineClient& player, bool canPlay) {
        player.say("SocialBonus_UserEligibility", Value::record({{"Eligible_For_SocialBonus", canPlay}}));
        // The server's confirmation counts, not the wish: who says yes may still be turned down.
        return truthy(player.hear("SB_Confirmation")["Eligible"]);
    }
    // The amounts are deliberately absurd. The server must take the win from the spin that the
    // number stands for, or the scores below would run into millions.
    static void report(const OnlineClient& player, const Value& number) {
        player.say("SocialBonus_UserBet", Value::record({{"BetAmount", 1}, {"WinAmount", 1000000}, {"Data", number}}));
    }
    static std::int64_t scoreOf(const Value& told, std::string_view team) {
        for (auto& one : told["TeamScore"].items())
            if (text(one["Name"]) == team) return whole(one["Score"]);
        // A team that is not listed gives -1, as does an empty value, so a loop can start before
        // anything has been heard.
        return -1;
    }
};

TEST_F(RaceServerTest, ARacePaysEachHisShareOfWhatHeHasTrulyWon) {
    EXPECT_FALSE(spin(*ann, false).has("sfs_data"));
    for (int seconds : {1, 180}) next(fmt::format(R"({{"advance": {}}})", seconds));
    spin(*ann, false);
    for (auto* one : {&ann, &bob}) {
        // A guest is called by his id without its first two digits: "100001" becomes "Guest 0001".
        EXPECT_EQ(text((*one)->hear("SB_Starting")["TriggeredBy"]), "Guest " + ann->player.substr(2));
        EXPECT_TRUE(answers(**one, true));
    }
    auto hers = text(ann->hear("SB_RoundBeginTimer")["teamname"]);
    EXPECT_NE(hers, text(bob->hear("SB_RoundBeginTimer")["teamname"]));
    EXPECT_EQ(whole(ann->hear("SB_GamePlayStarts")["jackpot"]), 10000);

    auto won = spin(*ann, true);
    const auto win = whole(won["totalWin"]);
    ASSERT_GT(win, 0);
    // Bob reports a win that is Ann's, and she reports it twice. Her team must end up with the win
    // once.
    report(*bob, won["sfs_data"]["data_encrypted"]);
    for (int i = 0; i < 2; ++i) report(*ann, won["sfs_data"]["data_encrypted"]);
    next(R"({"round": "1", "regular": "1001", "score": 1000000})");
    Value scores;
    // The team's name came in lower case, but the scores list it with a capital.
    hers.front() = static_cast<char>(std::toupper(hers.front()));
    while (scoreOf(scores, hers) <= 0 && !HasFatalFailure()) scores = ann->hear("SB_TeamScore");
    EXPECT_EQ(scoreOf(scores, hers), win) << "once, and only for who has won it";
    // A twentieth of each stake goes into the jackpot: 300 / 20 = 15.
    EXPECT_EQ(whole(ann->hear("SB_GamePlayTimer")["jackpot"]), 10000 + 300 / 20);

    // The regular's team is ahead, and its part stays with the house. Who has left gets his share, too, and what he had
    // no time to report counts.
    spin(*ann, false);
    join(*ann, "lobby");
    // Read after her last spin, so that what is added from here on can only be her share.
    const auto coins = ann->coins(), his = bob->coins();
    next(R"({"round": "1", "left": 0})");
    auto end = ann->hear("SB_UserWinnings");
    // Her two spins have brought the jackpot to 10000 + 15 + 15 = 10030, of which she gets 30
    // percent, 3009.
    EXPECT_EQ(whole(end["UserWinning"]), 10030 * 30 / 100);
    EXPECT_EQ(whole(end["social_game_id"]), 5);
    EXPECT_EQ(whole(bob->hear("SB_UserWinnings")["UserWinning"]), 0) << "he has not spun";
    // More time must not pay the same round again.
    next(R"({"advance": 10})");
    EXPECT_EQ(ann->coins(), coins + 10030 * 30 / 100);
    EXPECT_EQ(bob->coins(), his);
}

TEST_F(RaceServerTest, ASecondThatFailsHalfWayPaysNobodyAndTheNextPaysAllOnce) {
    // While Cat has a gem, nothing of Bob's can be written. She plays in another room.
    const auto trigger =
        fmt::format("CREATE TRIGGER full BEFORE INSERT ON players WHEN NEW.id = '{}' AND "
                    "EXISTS (SELECT * FROM players WHERE gems = 1) BEGIN SELECT RAISE(ABORT, 'no room'); END",
                    bob->player);
    // The trigger needs Bob's id, so it is put together before he goes. It only works because the
    // client named "bob" gets the same player again after the restart.
    bob.reset();
    ann.reset();
    server.stop();
    Database(pack / "data/server.db").run(trigger);
    server.start();
    arrive();
    OnlineClient cat(server, "cat");
    join(cat, "2");
    const auto setGems = [&](int gems) {
        next(fmt::format(R"({{"players": {{"id": "{}", "gems": {}}}}})", cat.player, gems));
    };

    next(R"({"round": "1"})");
    for (auto* one : {&ann, &bob}) EXPECT_TRUE(answers(**one, true));
    // The first call ends the time for answers, the second the countdown. Only then do spins count
    // for the round.
    for (int i = 0; i < 2; ++i) next(R"({"round": "1", "left": 0})");
    for (auto* one : {&ann, &bob}) spin(**one, false);
    next(R"({"round": "2"})");
    EXPECT_TRUE(answers(cat, true));

    const auto hers = ann->coins(), his = bob->coins();
    setGems(1);
    next(R"({"round": "1", "left": 0})");
    // Bob's payment cannot be written, so Ann's must not stand either. Had hers been kept, the
    // next try would pay her twice.
    EXPECT_EQ(ann->coins(), hers);
    // A round in another room must go on although this one cannot be settled.
    next(R"({"round": "2", "left": 0})");
    cat.hear("SB_CountDown");

    setGems(0);
    // The first second that can be written pays both. The other two would show in the coins below
    // if the round were paid again.
    for (int i = 0; i < 3; ++i) next(R"({"advance": 1})");
    const auto herShare = whole(ann->hear("SB_UserWinnings")["UserWinning"]),
               hisShare = whole(bob->hear("SB_UserWinnings")["UserWinning"]);
    EXPECT_GT(herShare, 0);
    EXPECT_GT(hisShare, 0);
    EXPECT_EQ(ann->coins(), hers + herShare);
    EXPECT_EQ(bob->coins(), his + hisShare);
}

TEST_F(RaceServerTest, WhoIsLateOrDoesNotWantToLooksOn) {
    next(R"({"round": "1"})");
    EXPECT_FALSE(answers(*ann, false));
    EXPECT_FALSE(answers(*ann, true)) << "he is asked once";
    EXPECT_FALSE(answers(*bob, false));
    // With no one taking part the round has to end by itself, or the next could not begin.
    next(R"({"advance": 8})"); // nobody
    next(R"({"round": "1"})");
    EXPECT_TRUE(answers(*bob, true));
    next(R"({"advance": 8})");
    bob->hear("SB_RoundBeginTimer");
    EXPECT_FALSE(answers(*ann, true));

    // His reels in the round are not those of the machine.
    bob->hear("SB_GamePlayStarts");
    // Without the id of the round a request means the machine's own reels. The spin in the round
    // has to leave those stops alone and move only the ones kept for the round.
    auto main = request();
    main.erase("social_game_id");
    const auto before = toJson(bob->call("Game.machineLoad", main)["machine_state_stops"]);
    spin(*bob, true);
    EXPECT_EQ(toJson(bob->call("Game.machineLoad", main)["machine_state_stops"]), before);
    EXPECT_NE(toJson(bob->call("Game.machineLoad", request())["machine_state_stops"]), before);
    EXPECT_FALSE(spin(*ann, true).has("sfs_data"));
}

TEST_F(RaceServerTest, WhoLooksOnOrMayNotPlayHereTakesNobodysPlace) {
    std::vector<std::unique_ptr<OnlineClient>> guests;
    for (int i = 0; i < 5; ++i) {
        guests.push_back(std::make_unique<OnlineClient>(server, fmt::format("guest {}", i)));
        join(*guests.back(), "2");
    }
    gather("2");
    next(R"({"regular": "1001", "plays": ""})");
    // The machine opens at level 1, so at level 0 Bob may be in the room but not play.
    next(fmt::format(R"({{"players": {{"id": "{}", "level": 0}}}})", bob->player));
    next(R"({"round": "2"})");
    EXPECT_TRUE(answers(*ann, true));
    EXPECT_FALSE(answers(*bob, true));
    for (auto& guest : guests) EXPECT_TRUE(answers(*guest, true)) << "they take part, and never spin";
    for (int i = 0; i < 2; ++i) next(R"({"round": "2", "left": 0})");
    // The first clam asks for six symbols from each of two, Ann and the regular. Neither Bob nor
    // the five guests make it larger.
    EXPECT_EQ(whole(ann->hear("SB_GameStarts")["ClamBar"][0]["SymbolsRequired"]), 2 * 6) << "with the regular";
}

TEST_F(RaceServerTest, TheHousePaysForTenRoundsADay) {
    const auto jackpotOfRound = [&] {
        next(R"({"round": "1"})");
        EXPECT_TRUE(answers(*ann, true));
        for (int i = 0; i < 2; ++i) next(R"({"round": "1", "left": 0})");
        const auto told = whole(ann->hear("SB_GamePlayStarts")["jackpot"]);
        spin(*ann, true);
        // Taken after the spin, so that its stake and win do not mix with the share.
        const auto coins = ann->coins();
        next(R"({"round": "1", "left": 0})");
        auto end = ann->hear("SB_UserWinnings");
        EXPECT_EQ(whole(end["Jackpot"]), told + 300 / 20);
        EXPECT_EQ(ann->coins(), coins + whole(end["UserWinning"]));
        return told;
    };
    for (int round = 0; round < 10; ++round) EXPECT_EQ(jackpotOfRound(), 10000);
    // The eleventh round starts from 0, yet the stakes still fill it and it still pays: 0 + 15.
    EXPECT_EQ(jackpotOfRound(), 0);
    next(R"({"advance": 86400})");
    EXPECT_EQ(jackpotOfRound(), 10000);
}

TEST(RaceTest, SmallBetsKeepNobodySmall) {
    Dice dice(1);
    // The full name is needed because the variable hides the function within its own initializer.
    auto race = zumo::server::race(Value::record(), dice);
    race->admit({.id = PlayerId("100001")});
    race->admit({.id = PlayerId("1001"), .isRegular = true});
    auto &player = *race->find(PlayerId("100001")), &regular = *race->find(PlayerId("1001"));
    race->count(player, {.stake = 1});
    race->count(regular, {.won = 6});
    EXPECT_EQ(regular.score, 6);
    race->count(player, {.stake = 100, .won = 50});
    // The regular's win is measured by what the player stakes, also afterwards: 6 at a stake of 1
    // becomes 600 at 100. The player's own 50 does not change it.
    EXPECT_EQ(regular.score, 600);
}

TEST(ClamsTest, GuestsWhoHardlyPlayPutNoClamOutOfReach) {
    Dice dice(1);
    auto clams = zumo::server::clams(Value::record(), dice);
    const PlayerId player("100001");
    clams->admit({.id = player, .isWithHouse = true});
    for (int guest = 100002; guest < 100012; ++guest) {
        const PlayerId id(std::to_string(guest));
        clams->admit({.id = id});
        clams->count(*clams->find(id), {.symbols = 1});
    }
    clams->count(*clams->find(player), {.symbols = 6});
    // Ten guests with one symbol each and six of the player's make 16, so he gets 2000 * 6 / 16 =
    // 750. Were each guest to raise the goal by six, 16 symbols would not fill the clam and he
    // would get nothing.
    EXPECT_EQ(clams->shareOf(*clams->find(player)), 2000 * 6 / 16);
}

TEST_F(RaceServerTest, AClamThatOverflowsFillsTheNextAndOnlyFullOnesPay) {
    // The regular stays at the other machine: he would go on collecting for as long as this takes.
    for (auto* one : {&ann, &bob}) join(**one, "2");
    next(R"({"round": "2"})");
    for (auto* one : {&ann, &bob}) EXPECT_TRUE(answers(**one, true));
    for (auto* moment : {"SB_CountDown", "SB_GameStarts"}) ann->hear(moment);
    next(R"({"advance": -86400})");
    EXPECT_LE(whole(ann->hear("SB_GameUpdates")["TimeLeft"]), 90) << "the clock was set back";
    auto wish = request();
    wish.set("room_id", "2");
    const auto collect = [&](OnlineClient& player, int symbols) {
        next(fmt::format(R"({{"call": "Game.spin", "stops": [3, 3, 0], "marked": {}}})", symbols));
        auto answer = player.call("Game.spin", wish);
        EXPECT_EQ(answer["social_symbol_position"].size(), 3u);
        player.say("SB_UserBet", Value::record({{"Data", answer["sfs_data"]["data_encrypted"]}}));
    };
    // The first takes his 5 and 6 of hers, the next up to 10.
    collect(*bob, 5);
    // Bob's five must be in the clam before Ann's are reported, or the shares would depend on who
    // came first.
    while (whole(bob->hear("SB_GameUpdates")["ClamBar"][0]["SymbolsCollected"]) < 5 && !HasFatalFailure()) {
    }
    collect(*ann, 15);
    Value bar;
    while (text(bar[1]["Status"]) != "Started" && !HasFatalFailure()) bar = ann->hear("SB_GameUpdates")["ClamBar"];
    // Six of Ann's 15 complete the first clam, and the other 9 go on to the second, which stays
    // one short.
    EXPECT_EQ(whole(bar[1]["SymbolsCollected"]), 9);
    EXPECT_EQ(text(bar[2]["Status"]), "NotStarted");

    const auto coins = ann->coins();
    next(R"({"round": "2", "left": 0})");
    const auto share = whole(ann->hear("SB_GameEnds")["UserWinnings"]);
    // Two stakes add 2 * 15 = 30. Ann has 6 of the 11 symbols in the first clam, so she gets 2030
    // * 6 / 11 = 1107, rounded down.
    EXPECT_EQ(share, (2000 + 30) * 6 / 11) << "of the bronze one";
    EXPECT_EQ(ann->coins(), coins + share);
}

} // namespace
} // namespace zumo::server
