/*
 * Plays tournaments through a running GameServer with online clients, from joining to the prize,
 * with restarts, clock changes and rooms that vanish on the way. The fixture writes a pack with a
 * plain room and a tournament room, starts the server and tells three regulars their scores. After
 * that next() steers what the server does, while the client asks and hears the answers. join gives
 * an entry number, Tournament.machineLoad makes the place binding, and spins are accepted after
 * that. The helpers act for whoever client points to, so several tests with two players swap the
 * pointers.
 */
#include "runtime/storage/Folder.h"
#include "tests/server/OnlineClient.h"
#include "tests/server/SmallMachine.h"

#include <filesystem>
#include <fstream>
#include <set>

namespace zumo::server {
namespace {

namespace fs = std::filesystem;

/// Two spins of 6 coins for 500, against three regulars who always score 10, 20 and 30.
struct TournamentTest : testing::Test {
    // The process id keeps test runs at the same time out of each other's folder. This member must
    // stand before the server, whose paths are built from it.
    fs::path folder = fs::temp_directory_path() / fmt::format("zumo-tournament-{}", getpid());
    GameServer server{{.data = folder / "data", .content = folder / "pack", .test = true}};
    std::unique_ptr<OnlineClient> client;
    std::int64_t coins = 0;

    TournamentTest() {
        fs::remove_all(folder);
        auto machine = smallMachine();
        machine.set("unlock_level", 1);
        machine.set("denominations", Value::list({1, 2, 5}));
        machine.set("bonus_games", parseJson(R"({"6": {"game": "coin-pick", "pays": [5, 8]},
                                                 "25": {"game": "free-spins", "spins": 300}})"));
        machine.set("id", "1");
        write("machines/1.json", machine);
        machine.set("id", "71");
        // The same Value goes on to become the tournament room, so that room has the bonus games
        // too. 20 credits at 10 a spin make two spins, and 2 coins on 3 lines make 6 a spin.
        const auto contest = parseJson(R"({"sfs_group_id": "71", "name_id": "M_1", "entry_cost": 500,
                                           "prizes": [3000, 1000], "credits_given": 20, "credits_per_spin": 10,
                                           "bet_per_line": 2, "max_users": "4", "time_limit": 600})");
        for (auto& [key, value] : contest.members()) machine.set(key, value);
        write("machines/71.json", machine);
        write("friends.json", parseJson(R"({"people": [
            {"name": "Ann", "picture": "1", "level": 5, "mood": "keen"}, {"name": "Bob", "picture": "2", "level": 5,
             "mood": "shy"}, {"name": "Cat", "picture": "3", "level": 5, "mood": "keen"}]})"));
        // The pack has to be complete before the start, and the scores are told after it, because
        // a restart forgets them.
        server.start();
        for (auto [regular, score] : {std::pair("1001", 10), std::pair("1002", 20), std::pair("1003", 30)})
            next(fmt::format(R"({{"tournament": "71", "regular": "{}", "score": {}}})", regular, score));
        client = std::make_unique<OnlineClient>(server, "phone");
        // The balance before any entry is paid, with which later balances are compared.
        coins = client->coins();
    }
    ~TournamentTest() override {
        server.stop();
        fs::remove_all(folder);
    }
    void write(const std::string& name, const Value& file) const {
        auto path = folder / "pack/gameserver" / name;
        fs::create_directories(path.parent_path());
        std::ofstream(path) << toJson(file);
    }
    void next(std::string_view wish) { server.next(parseJson(wish)); }
    Value hear(std::string_view command) { return client->hear(command); }
    // The message number names the wish: the same number again is the same wish, a new number asks
    // for a new place.
    void ask(const char* command, std::string_view number, const Value& entry = {}) {
        auto object = Value::record({{"groupid", "71"}, {"roomid", -1}, {"message_number", number}});
        if (!entry.isMissing()) object.set("user_tournament_id", entry);
        client->say(command, object);
    }
    Value join(std::string_view number) {
        ask("JoinTournamentRoom", number);
        return hear("TournamentRoomJoined")["user_tournament_id"];
    }
    // The lines and the bet sent here must not count. The room's own 2 coins on 3 lines do, and
    // the expected scores rest on that.
    Value call(const char* name, const Value& entry, const char* bonus = nullptr) {
        auto request = Value::record(
            {{"room_id", "71"}, {"user_tournament_id", entry}, {"lines", "1"}, {"bet_per_line", "1000"}}); // a lie
        if (bonus) request.set("bonus_game_id", bonus);
        return client->call(name, request);
    }
    // The default stops pay 5 on the top row and 10 on the bottom row, which makes 30 at 2 coins a
    // line. The wish has to be told before the call that it is for.
    Value spin(const Value& entry, const char* wish = R"("stops": [0, 0, 0])") {
        next(fmt::format(R"({{"call": "Tournament.machineSpin", {}}})", wish));
        return call("Tournament.machineSpin", entry);
    }
    /// The contest in which he plays.
    std::int64_t contest() {
        // Reads the first pending place, so he must have one.
        return whole(client->call("Tournament.getPendingTournaments")["data"][0]["tournament_instance_id"]);
    }
    /// With a new start of the server: no regular is told what to score.
    void changeContest(const std::vector<std::pair<std::string, Value>>& changes) {
        server.stop();
        const auto file = folder / "pack/gameserver/machines/71.json";
        auto contest = parseJson(readFile(file).value());
        for (auto& [key, value] : changes) contest.set(key, value);
        write("machines/71.json", contest);
        server.start();
        client->goOnline(server);
    }
    // The newest contest comes first.
    Value history() { return client->call("Tournament.myStats"); }
};

TEST_F(TournamentTest, CreditsAreSpentScoresRankAndThePrizeIsPaidOnce) {
    // The first answer is dropped and ask doesn't wait for it. join then sends the same number
    // again, which must find the place already paid for.
    next(R"({"call": "JoinTournamentRoom", "drop": true})");
    ask("JoinTournamentRoom", "first");
    auto entry = join("first");
    EXPECT_EQ(client->coins(), coins - 500) << "the answer was lost, and the same wish came again";
    EXPECT_EQ(whole(client->call("Tournament.getPendingTournaments")["count"]), 1);

    auto load = call("Tournament.machineLoad", entry);
    EXPECT_EQ(toJson(load["denominations"]), "[2]");
    EXPECT_FALSE(load.has("special_data") || load.has("inventory"));
    auto won = spin(entry);
    EXPECT_EQ(whole(won["totalWin"]), 30);
    EXPECT_EQ(whole(won["pending_credits"]), 10);
    Value board;
    // Boards from before the spin may still be waiting, so this reads on until one has the new
    // score. A fatal failure ends the loop, which might otherwise go on for ever.
    while (whole(board["current_user_data"]["score"]) != 30 && !HasFatalFailure())
        board = hear("TournamentLeaderBoard");
    EXPECT_EQ(whole(board["current_user_data"]["rank"]), 1) << "who comes first to a score stands above";
    EXPECT_EQ(board["top_players"].size(), 4u);

    // The last credit wins a bonus game: it is over when that is.
    auto last = spin(entry, R"("bonus": "6", "pick": 8)");
    EXPECT_EQ(whole(last["pending_credits"]), 0);
    EXPECT_EQ(whole(call("Tournament.machineSpin", entry)["err"]), 402);
    EXPECT_EQ(client->call("Tournament.getPendingTournaments")["data"].size(), 1u);
    auto end = call("BonusGame.gameEnd", entry, "6");
    // The bonus game pays 8 bets of 6 coins: 48 on top of the score after the spin.
    const auto score = whole(last["score"]) + 8 * 6;
    EXPECT_EQ(whole(end["score"]), score);
    auto over = hear("UserTournamentComplete");
    EXPECT_EQ(whole(over["score"]), score);
    // He is through with his credits, but the contest runs on for the others. Its status therefore
    // stays open until the time is set to 0 below.
    EXPECT_GT(whole(over["timeleft"]), 0);
    EXPECT_EQ(client->coins(), coins - 500) << "nothing but the entry moves coins";
    EXPECT_EQ(text(history()[0]["status"]), "open");

    next(R"({"tournament": "71", "left": 0})");
    auto row = history()[0];
    // Status, rank 1 and show_collect 1, joined into one string.
    EXPECT_EQ(text(row["status"]) + text(row["rank"]) + text(row["show_collect"]), "settled11");
    auto prize = Value::record({{"user_tournament_id", text(entry)}});
    EXPECT_EQ(whole(client->call("Tournament.collectPrize", prize)["coins"]), 3000);
    EXPECT_EQ(toJson(client->call("Tournament.collectPrize", prize)), "null");
    // The prize of 3000 less the entry of 500, with nothing added by the second attempt.
    EXPECT_EQ(client->coins(), coins + 2500);
}

TEST_F(TournamentTest, TimeRunsOutWhateverIsGoingOnAndNobodyLosesWhatHeHas) {
    auto entry = join("1");
    call("Tournament.machineLoad", entry);
    // The pick is worth 5 x 6 = 30, but the time runs out before he calls gameEnd.
    auto bonus = spin(entry, R"("bonus": "6", "pick": 5)");
    server.stop();
    server.start();
    client->goOnline(server);
    ask("ResumeTournament", "2", entry);
    EXPECT_TRUE(truthy(hear("ResumeTournamentResponse")["roomJoinSuccess"]));
    EXPECT_EQ(call("Tournament.machineLoad", entry)["bonus_pending_data"].size(), 1u);
    hear("TournamentLeaderBoard");

    // The end must add the open bonus game to the score by itself, and it closes the entry: a late
    // gameEnd gets 404 and resuming fails.
    next(R"({"tournament": "71", "left": 0})");
    auto over = hear("UserTournamentComplete");
    EXPECT_EQ(whole(over["score"]), whole(bonus["score"]) + 5 * 6) << "what the bonus game had won so far";
    EXPECT_EQ(whole(over["timeleft"]), 0);
    EXPECT_EQ(text(over["rank"]) + " " + text(over["prize"]), "1 3000");
    EXPECT_EQ(whole(hear("TournamentLeaderBoard")["time_left"]), 0);
    EXPECT_EQ(whole(call("BonusGame.gameEnd", entry, "6")["err"]), 404);
    ask("ResumeTournament", "3", entry);
    EXPECT_FALSE(truthy(hear("ResumeTournamentResponse")["roomJoinSuccess"]));

    // Again in the same room: nothing of the last time is left, and who never gets to the machine gets his coins back.
    auto before = client->coins();
    auto again = join("4");
    EXPECT_NE(whole(again), whole(entry));
    server.stop();
    server.start();
    client->goOnline(server);
    // One second more than the time limit of 600.
    next(R"({"advance": 601})");
    EXPECT_EQ(client->coins(), before);
    // The row is that of the first contest; a place that was paid back leaves none.
    EXPECT_EQ(history().size(), 1u);
}

TEST_F(TournamentTest, WhoNeverPlaysHasOnePlace) {
    // Three numbers are three wishes, so each of them gets a place, but just one entry of 500 may
    // stay paid.
    for (auto* number : {"1", "2", "3"}) join(number);
    EXPECT_EQ(client->coins(), coins - 500) << "the others were paid back";
    EXPECT_EQ(client->call("Tournament.getPendingTournaments")["data"].size(), 1u);
    EXPECT_EQ(history().size(), 1u);
}

TEST_F(TournamentTest, NoContestLastsLongerWhenTheClockIsSetBack) {
    // Two days ahead, so that a day back still leaves the server ahead of the computer's clock.
    // The restart below can then set it back once more.
    next(R"({"advance": 172800})");
    call("Tournament.machineLoad", join("1"));
    auto left = [&] {
        return whole(client->call("Tournament.getPendingTournaments")["data"][0]["remainning_time_in_seconds"]);
    };
    next(R"({"advance": 400})");
    next(R"({"advance": -86400})");
    // 600 - 400 = 200 seconds are left, and the day back must not add to them. The 20 allow for
    // the time that the test itself takes.
    EXPECT_NEAR(left(), 200, 20);
    server.stop(); // back to what the computer's clock says
    server.start();
    client->goOnline(server);
    // The clock now stands before the start of the contest, and the time left is held at the full
    // 600.
    EXPECT_NEAR(left(), 600, 20);
}

TEST_F(TournamentTest, NobodyPlaysWithoutAnEntryOfHisOwn) {
    auto entry = join("1");
    Client thief(server.port());
    thief.login("other phone");
    auto request = Value::record({{"room_id", "71"}, {"user_tournament_id", entry}});
    // The entry number is a real one but belongs to another player. The plain Game calls must not
    // open the tournament room to him either.
    for (auto* name : {"Tournament.machineLoad", "Tournament.machineSpin", "Game.machineLoad", "Game.machineSpin"})
        EXPECT_EQ(whole(thief.call(name, request)["err"]), 403) << name;
    EXPECT_EQ(toJson(thief.call("Tournament.collectPrize", request)), "null");
    auto where = thief.call("User.getUserRoomData", Value::record({{"player_id", client->player}}));
    EXPECT_EQ(text(where["group_id"]), "") << "nobody follows him";
    EXPECT_EQ(whole(call("Game.machineSpin", entry)["err"]), 403) << "not even with its number";

    // One coin less than the entry costs.
    next(fmt::format(R"({{"players": {{"id": "{}", "coins": 499}}}})", client->player));
    ask("JoinTournamentRoom", "2");
    hear("no");
    EXPECT_EQ(client->coins(), 499);
    EXPECT_FALSE(truthy(call("Tournament.machineLoad", entry)["err"])) << "the one that he has goes on";
}

TEST_F(TournamentTest, NobodyFindsOutHowHePlaysBeforeItCounts) {
    auto entry = join("1");
    // Until the machine is loaded the entry can still be paid back, so a spin now would let him
    // see his luck first.
    EXPECT_EQ(whole(spin(entry)["err"]), 403) << "he has not come to the machine";
    call("Tournament.machineLoad", entry);
    EXPECT_EQ(whole(spin(entry)["score"]), 30);
    next(R"({"advance": 601})");
    // A place that has been played is not paid back when the time is up.
    EXPECT_EQ(client->coins(), coins - 500);
}

TEST_F(TournamentTest, WhoWaitsUntilHeKnowsHowTheOthersPlayMeetsOthers) {
    auto entry = join("1");
    const auto expected = contest();
    auto other = std::make_unique<OnlineClient>(server, "other");
    // From here to the swap back the helpers act for the second player.
    std::swap(client, other);
    auto others = join("1");
    call("Tournament.machineLoad", others);
    EXPECT_EQ(contest(), expected);
    // Two spins use up his credits, so his score could be known to the one who waits.
    for (int i = 0; i < 2; ++i) spin(others);
    std::swap(client, other);
    call("Tournament.machineLoad", entry);
    // Both had joined the same contest, but it is loading the machine that settles where he plays.
    EXPECT_NE(contest(), expected);
}

TEST_F(TournamentTest, APlaceThatIsNotTakenIsPaidBackAndWhoComesLatePaysThen) {
    auto entry = join("1");
    // Long before the 600 seconds are over, a place whose machine was not loaded is given up and
    // its 500 go back.
    next(R"({"advance": 61})");
    EXPECT_EQ(client->coins(), coins);
    EXPECT_EQ(client->call("Tournament.getPendingTournaments")["data"].size(), 0u);
    const auto has = [&](std::int64_t his) {
        next(fmt::format(R"({{"players": {{"id": "{}", "coins": {}}}}})", client->player, his));
    };
    // The old entry number still works, but loading now costs the 500 again: 499 coins are
    // refused, 600 leave 100, and the second load is free.
    has(499);
    EXPECT_EQ(whole(call("Tournament.machineLoad", entry)["err"]), 402);
    has(600);
    EXPECT_EQ(whole(call("Tournament.machineLoad", entry)["user_data"]["coins"]), 100);
    call("Tournament.machineLoad", entry);
    EXPECT_EQ(client->coins(), 100) << "once";
    EXPECT_EQ(whole(spin(entry)["score"]), 30);
}

TEST_F(TournamentTest, NobodyWinsAgainstHisOwnGuests) {
    std::vector<std::unique_ptr<OnlineClient>> guests;
    auto entry = join("1");
    call("Tournament.machineLoad", entry);
    std::set<std::int64_t> contests;
    for (auto device : {"a", "b", "c", "d"}) {
        guests.push_back(std::make_unique<OnlineClient>(server, device));
        std::swap(client, guests.back());
        call("Tournament.machineLoad", join("1"));
        contests.insert(contest());
        std::swap(client, guests.back());
    }
    // He and three guests fill the first contest, so the fourth guest lands in another one.
    EXPECT_EQ(contests.size(), 2u) << "four to a contest";
    // These stops show 1 1 2 over 2 9 9 over 3 1 1, which pays nothing. The guests never spin;
    // regulars with 10, 20 and 30 stand in their places, which puts him last.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(whole(spin(entry, R"("stops": [0, 4, 3])")["score"]), 0);
    next(R"({"advance": 601})");
    EXPECT_EQ(text(history()[0]["rank"]), "4") << "the regulars play for who doesn't";
}

TEST_F(TournamentTest, NobodyIsWeakForWhatHeLeavesUnplayed) {
    for (bool comesAgain : {false, true}) {
        auto entry = join(comesAgain ? "2" : "1");
        call("Tournament.machineLoad", entry);
        // The bonus gives 300 free spins, of which he plays none.
        const auto score = whole(spin(entry, R"("bonus": "25")")["score"]);
        // Taking a new place while the old contest still runs must not spare him those free spins.
        if (comesAgain) join("3");
        next(R"({"advance": 601})");
        EXPECT_GT(whole(history()[0]["score"]), score) << "the free spins are played without him";
    }
}

TEST_F(TournamentTest, WhoLeavesOffIsBeatenByOthersOnly) {
    for (auto regular : {"1001", "1002", "1003"})
        next(fmt::format(R"({{"tournament": "71", "regular": "{}", "score": 1000}})", regular));
    auto entry = join("1");
    call("Tournament.machineLoad", entry);
    spin(entry);
    auto other = std::make_unique<OnlineClient>(server, "other");
    std::swap(client, other);
    auto others = join("1");
    call("Tournament.machineLoad", others);
    for (int i = 0; i < 2; ++i) spin(others, R"("stops": [0, 4, 3])");
    next(R"({"advance": 601})");
    // The second player sees three regulars with 1000 above his 0, because the first one stopped
    // with a spin left. The first one sees his own 30 in his place, below two regulars, and so
    // comes third.
    EXPECT_EQ(text(history()[0]["rank"]), "4") << "a regular stands in the place of the first";
    std::swap(client, other);
    EXPECT_EQ(text(history()[0]["rank"]), "3");
}

TEST_F(TournamentTest, WhoHasCaughtUpStandsInHisPlaceHimself) {
    // At 10 credits a spin this makes ten spins for each player.
    changeContest({{"credits_given", 100}});
    // More than his last spin may win, which is left to chance.
    for (auto regular : {"1001", "1002", "1003"})
        next(fmt::format(R"({{"tournament": "71", "regular": "{}", "score": 1000000}})", regular));
    const auto entry = join("1");
    call("Tournament.machineLoad", entry);
    auto other = std::make_unique<OnlineClient>(server, "other");
    std::swap(client, other);
    const auto others = join("1");
    call("Tournament.machineLoad", others);
    std::swap(client, other);
    for (int i = 0; i < 10; ++i) spin(entry);
    const auto isThere = [&] {
        for (int seconds = 0; seconds < 2; ++seconds) hear("TournamentLeaderBoard"); // one may be older
        const auto board = hear("TournamentLeaderBoard")["top_players"];
        return std::ranges::count(board.items(), other->player, [](auto& row) { return text(row["user_id"]); }) == 1;
    };
    next(R"({"advance": 400})");
    EXPECT_FALSE(isThere()) << "a regular plays on for who has stopped";
    std::swap(client, other);
    // Nine of his ten spins, with 400 of the 600 seconds gone, are enough for him to be shown
    // himself. They win nothing, so his score hangs on the last one.
    for (int i = 0; i < 9; ++i) spin(others, R"("stops": [0, 4, 3])");
    std::swap(client, other);
    EXPECT_TRUE(isThere());
    next(R"({"tournament": "71", "left": 0})"); // before his last spin
    std::set<std::int64_t> ranks{whole(history()[0]["rank"])};
    std::swap(client, other);
    ranks.insert(whole(history()[0]["rank"]));
    // A set, because a lucky last spin may put either of them ahead. If both had the same rank it
    // would hold one number and the check would fail.
    EXPECT_EQ(ranks, (std::set<std::int64_t>{3, 4}));
}

TEST_F(TournamentTest, NobodyKnowsBeforeTheEndWhomItWouldHelpToCallBack) {
    // So that no two scores are alike. Regulars play as they like.
    changeContest({{"credits_given", 100000}, {"time_limit", 6000}});
    call("Tournament.machineLoad", join("1"));
    OnlineClient other(server, "other");
    other.say("JoinTournamentRoom", Value::record({{"groupid", "71"}, {"roomid", -1}, {"message_number", "1"}}));
    const auto entry = other.hear("TournamentRoomJoined")["user_tournament_id"];
    other.call("Tournament.machineLoad", Value::record({{"room_id", "71"}, {"user_tournament_id", entry}}));
    const auto scores = [&](std::int64_t left) {
        Value board;
        // Reads past older boards until one has no more than the given seconds left.
        do board = hear("TournamentLeaderBoard");
        while (whole(board["time_left"]) > left);
        std::set<std::string> scores;
        // Id and score together, so a row counts as the same only if neither has changed. The set
        // also keeps the rows sorted, as set_intersection needs them.
        for (auto& row : board["top_players"].items()) scores.insert(text(row["user_id"]) + " " + text(row["score"]));
        return scores;
    };
    next(R"({"advance": 5800})"); // the regulars have played all by now
    const auto before = scores(200);
    next(R"({"tournament": "71", "left": 0})");
    const auto after = scores(0);
    std::vector<std::string> same;
    std::ranges::set_intersection(before, after, std::back_inserter(same));
    EXPECT_EQ(before.size(), 4u);
    // The fourth row is the place of the other player, who has not spun. What the board shows
    // there must change with the end, or it would have told too much before.
    EXPECT_EQ(same.size(), 3u) << "he himself, and the two who play for themselves";
}

TEST_F(TournamentTest, AContestWaitsForARoomThatIsMissing) {
    auto entry = join("1");
    call("Tournament.machineLoad", entry);
    spin(entry);
    server.stop();
    const auto file = folder / "pack/gameserver/machines/71.json";
    fs::rename(file, folder / "away");
    std::ofstream(file) << "{";
    // A broken room file must keep the server from starting, while a missing one, as below, must
    // not.
    EXPECT_THROW(server.start(), std::runtime_error) << "it is broken, which nobody has meant";
    fs::remove(file);
    server.start();
    client->goOnline(server);
    next(R"({"advance": 601})");
    // The time is up, but without its room the contest is neither settled nor paid back.
    EXPECT_EQ(client->coins(), coins - 500);
    EXPECT_EQ(client->call("Tournament.getPendingTournaments")["data"].size(), 0u);
    server.stop();
    fs::rename(folder / "away", file);
    server.start();
    client->goOnline(server);
    // The restart has undone the advance, so the time has to run out once more. Now the room is
    // there to settle it.
    next(R"({"advance": 601})");
    EXPECT_EQ(whole(history()[0]["score"]), 30);
    EXPECT_EQ(text(history()[0]["status"]), "settled");
}

TEST_F(TournamentTest, APlaceIsPaidBackWhenItsTournamentIsGone) {
    const auto file = folder / "pack/gameserver/machines/71.json", away = folder / "away";
    // Moves the room file while the server is stopped, so that the next start meets the change.
    auto restart = [&](const fs::path& from, const fs::path& to) {
        server.stop();
        fs::rename(from, to);
        server.start();
        client->goOnline(server);
    };
    join("1");
    restart(file, away);
    EXPECT_EQ(client->coins(), coins) << "he never came to the machine";
    restart(away, file);
    auto gone = join("2");
    call("Tournament.machineLoad", gone);
    spin(gone, R"("bonus": "6", "pick": 5)");
    restart(file, away);
    EXPECT_EQ(client->coins(), coins - 500) << "it may come back";
    // He has played, so his entry is not paid back at once. It is after two steps of a little more
    // than a day each, with the room still away.
    for (int day = 0; day < 2; ++day) next(R"({"advance": 87001})");
    EXPECT_EQ(client->coins(), coins);
    restart(away, file);
    EXPECT_EQ(call("Tournament.machineLoad", join("3"))["bonus_pending_data"].size(), 0u)
        << "that was in the other one";
}

TEST_F(TournamentTest, APrizeComesByItselfWhenItsTournamentIsGone) {
    auto entry = join("1");
    call("Tournament.machineLoad", entry);
    spin(entry);
    next(R"({"tournament": "71", "left": 0})");
    // His 30 equals the best regular's score, and who comes first to a score stands above, so the
    // prize of 3000 waits for him.
    ASSERT_EQ(text(history()[0]["show_collect"]), "1");
    server.stop();
    fs::remove(folder / "pack/gameserver/machines/71.json");
    // The first start pays the prize, and the second must not pay it again.
    for (int start = 0; start < 2; ++start) {
        server.start();
        client->goOnline(server);
        EXPECT_EQ(client->coins(), coins - 500 + 3000);
        server.stop();
    }
}

TEST_F(TournamentTest, APrizeThatHasLeftTheHistoryComesWithTheNextLogin) {
    auto entry = join("first");
    call("Tournament.machineLoad", entry);
    spin(entry);
    next(R"({"tournament": "71", "left": 0})");
    next(fmt::format(R"({{"players": {{"id": "{}", "coins": 100000}}}})", client->player));
    int number = 0;
    const auto play = [&](int contests) {
        // Each contest has to be loaded, or its place would be paid back and leave no row. The
        // counter makes each join a new wish.
        for (int i = 0; i < contests; ++i) call("Tournament.machineLoad", join(std::to_string(++number)));
        client->goOnline(server);
    };
    play(49);
    EXPECT_EQ(client->coins(), 100000 - 49 * 500) << "he can still collect it";
    // With 49 newer contests above it, the one with the prize is the fiftieth row.
    EXPECT_EQ(text(history()[49]["show_collect"]), "1");
    for (int logins = 0; logins < 2; ++logins) {
        // The first round plays one contest more, which pushes the prize out of the history, and
        // then logs in. The second round just logs in, and the balance must stay at 78000.
        play(1 - logins);
        EXPECT_EQ(client->coins(), 100000 - 50 * 500 + 3000);
    }
}

} // namespace
} // namespace zumo::server
