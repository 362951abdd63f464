/*
 * Runs a whole game server in a temporary folder and talks to it over HTTP and its socket as a
 * player's program would, covering accounts, spins, bonus games, resent calls, bad requests,
 * content and restarts. The fixture writes the content, starts the server and removes all of it
 * again. Tests leave wishes with next to fix stops, picks, levels or the clock, and then compare
 * balances with sums worked out by hand. After each restart a client has to connect to the new
 * port.
 */
#include "server/GameServer.h"
#include "runtime/device/SocialToken.h"
#include "runtime/net/SocketClient.h"
#include "server/core/Database.h"
#include "tests/runtime/Pump.h"
#include "tests/server/Client.h"
#include "tests/server/SmallMachine.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>
#include <thread>

namespace zumo::server {
namespace {

namespace fs = std::filesystem;

/// A server with small machines. The second opens at level 3, the third is for high rollers, the fourth has a meter of
/// free spins, the fifth pick games.
struct GameServerTest : testing::Test {
    fs::path folder = fs::temp_directory_path() / fmt::format("zumo-server-{}", getpid());
    // Built from folder, so it has to be declared after it. The log is a file of its own, because
    // some tests search it for secrets that must not appear.
    GameServer server{{.data = folder / "data",
                       .content = folder / "pack",
                       .log = folder / "log",
                       .socialKey = "network",
                       .test = true}};

    GameServerTest() {
        // A run that was killed may have left a folder under the same process number, with a
        // database that would spoil the first checks.
        fs::remove_all(folder);
        write("gameserver/startup.json", R"({"config_version": "7", "message_url": "config/messages.json",
                                             "gamesettings_url": {"androidp1": "one.json", "androidt1": "tablet.json"}})");
        write("gameserver/friends.json", "{}");
        write("content/one.json", "{}");
        write("content/config/rooms.json", "old");
        // Lies beside the content folder, not in it, so a request that gets it has left the part
        // that clients may read.
        write("secret", "not for clients");
        // Each round starts from a fresh small machine, so the rules and bonus games of machines 4
        // and 5 do not get into the others.
        for (auto [id, level] : {std::pair(1, 1), std::pair(2, 3), std::pair(3, 1), std::pair(4, 1), std::pair(5, 1)}) {
            auto machine = smallMachine();
            if (id == 4) {
                machine.set("rules", parseJson(R"({"name": "free-spin-meter", "collects": "3", "begins": 2, "most": 9,
                                                   "wilds": 1})"));
                machine.set("bonus_games", parseJson(R"({"19": {"game": "meter-spins"}})"));
            }
            if (id == 5)
                machine.set("bonus_games", parseJson(R"({
                    "6": {"game": "coin-pick", "pays": [5, 8, 0]},
                    "7": {"game": "wild-pick", "spins": 1, "symbols": ["1", "2"]},
                    "8": {"game": "ways-pick", "spins": [1, 2, 4]},
                    "9": {"game": "multiplier-pick", "spins": 1, "multipliers": [2, 10]},
                    "10": {"game": "hi-lo", "rounds": 2, "numbers": [1, 2, 3, 4, 5], "pays": [1, 4, 9]}})"));
            // Machine 5 alone begins with 2 coins a line, index 1; the others begin with 1.
            machine.set("default_bet_per_line_index", id == 5 ? 1 : 0);
            machine.set("id", std::to_string(id));
            machine.set("unlock_level", level);
            machine.set("denominations", Value::list({1, 2, 5, 1000}));
            machine.set("is_high_roller", id == 3 ? 1 : 0);
            write(fmt::format("gameserver/machines/{}.json", id), toJson(machine));
        }
        server.start();
    }
    ~GameServerTest() override {
        server.stop();
        fs::remove_all(folder);
    }
    void write(const std::string& name, std::string_view text) const {
        auto path = folder / "pack" / name;
        fs::create_directories(path.parent_path());
        std::ofstream(path) << text;
    }
    Value readJson(const std::string& name) const {
        std::ifstream file(folder / "pack" / name);
        return parseJson(std::string(std::istreambuf_iterator<char>(file), {}), name);
    }
    // The clients' connections end with the old server, so each client needs connectTo or a new
    // Client afterwards.
    void restart() {
        server.stop();
        server.start();
    }
    void next(std::string_view wish) { server.next(parseJson(wish)); }
    std::string log() const {
        std::ifstream file(folder / "log");
        return {std::istreambuf_iterator<char>(file), {}};
    }
};

TEST_F(GameServerTest, AGuestSpinsWinsAndComesBackToTheSameCoins) {
    Client client(server.port());
    EXPECT_EQ(whole(client.login("phone")["new_user"]), 1);
    auto start = client.coins();
    auto machine = client.call("Game.machineLoad", Value::record({{"room_id", "1"}}));
    EXPECT_EQ(whole(machine["user_data"]["coins"]), start);
    EXPECT_EQ(toJson(machine["denominations"]), "[1,2,5]") << "the highest bet is for higher levels";
    EXPECT_FALSE(machine.has("machine_state_stops"));
    machine = client.call("Game.machineLoad", Value::record({{"room_id", "3"}}));
    EXPECT_EQ(toJson(machine["denominations"]), "[1,2,5,1000]") << "high rollers know no limit";

    next(R"({"call": "Game.machineSpin", "stops": [0, 0, 0]})");
    // Three lines at 5 coins cost 15. Stops 0 0 0 pay 5 x 5 for symbol 1 and 10 x 5 for symbol 3,
    // together 75, so the balance rises by 60.
    auto spin = client.spin("1", 5, 3);
    EXPECT_EQ(toJson(spin["wins"]), R"([{"symbol_id":"1","symbol_type":"NORMAL","mode":"line","count":3,"pays":25,)"
                                    R"("payline":[0,0,0],"payline_number":2},)"
                                    R"({"symbol_id":"3","symbol_type":"NORMAL","mode":"line","count":3,"pays":50,)"
                                    R"("payline":[2,2,2],"payline_number":3,"wild_used":1}])");
    EXPECT_EQ(whole(spin["totalBet"]), 15);
    EXPECT_EQ(whole(spin["totalWin"]), 75);
    EXPECT_EQ(whole(spin["coins"]), start + 60);
    next(R"({"call": "Game.machineSpin", "stops": [2, 4, 3]})");
    auto scatter = client.spin("1", 1, 3)["wins"][1];
    EXPECT_EQ(text(scatter["mode"]) + toJson(scatter["highlight"]), "scatter[[0,1,0],[0,1,0],[0,1,0]]");

    restart();
    Client tomorrow(server.port());
    // The new program knows just the player's id and the device's name, as one that was started
    // again would.
    tomorrow.player = client.player;
    EXPECT_EQ(whole(tomorrow.login("phone")["new_user"]), 0);
    EXPECT_EQ(tomorrow.player, client.player);
    // The first spin left 60. The second costs 3 and pays 5 on a line and, for the scatter, 4
    // times the whole stake of 3, which makes 14 more.
    EXPECT_EQ(tomorrow.coins(), start + 60 - 3 + 5 + 4 * 3);
    machine = tomorrow.call("Game.machineLoad", Value::record({{"room_id", "1"}}));
    EXPECT_EQ(toJson(machine["machine_state_stops"]), "[2,4,3]");
}

TEST_F(GameServerTest, EachMachineBeginsWithTheLastStakeWhileFiftyOfItCanBePaid) {
    Client client(server.port());
    client.login("phone");
    // The server gives an index into the list that it sends along, and both depend on the player's
    // level, so the bet is looked up in the same answer.
    const auto firstBet = [&](const char* room) {
        auto machine = client.call("Game.machineLoad", Value::record({{"room_id", room}}));
        return whole(machine["denominations"][static_cast<std::size_t>(whole(machine["default_bet_per_line_index"]))]);
    };
    EXPECT_EQ(firstBet("1"), 1);
    EXPECT_EQ(firstBet("5"), 2);
    client.spin("1", 1, 3);
    EXPECT_EQ(firstBet("5"), 1) << "he wants to play with little";
    client.spin("1", 5, 3);
    EXPECT_EQ(firstBet("3"), 5);
    // Fifty spins at 5 a line would cost 50 x 15 = 750, more than he has; at 2 a line they cost
    // 300.
    next(R"({"players": {"coins": 700}})");
    EXPECT_EQ(firstBet("1"), 2);
    // Not even the lowest bet can be paid fifty times, which would take 150, so each machine falls
    // back to its own default: 1 in room 1 and 2 in room 5.
    next(R"({"players": {"coins": 100}})");
    EXPECT_EQ(firstBet("1"), 1);
    EXPECT_EQ(firstBet("5"), 2) << "what everybody begins with";
    next(R"({"players": {"coins": 50000000}})");
    // The stake of 1000 is remembered for all machines, but room 1 offers him no more than 5.
    client.spin("3", 1000, 3);
    EXPECT_EQ(firstBet("1"), 5) << "the highest of his level";
    EXPECT_EQ(firstBet("3"), 1000);
}

TEST_F(GameServerTest, OnlyTheSocialNetworkSaysWhoSomeoneIs) {
    const SocialToken robin{"7", "Robin", "1"}, other{"8", "Other", "1"};
    auto token = robin.signedWith("network");
    Client client(server.port());
    EXPECT_EQ(whole(client.loginSocially("7", token)["new_user"]), 1);
    auto account = client.player;
    EXPECT_EQ(text(client.call("User.get")["userinfo"]["name"]), "Robin");

    auto otherToken = other.signedWith("network");
    // A token has two parts with a dot between them. This one joins the first part of one player's
    // token to the second part of another's, so each half is genuine and only the pair is wrong.
    auto mixed = token.substr(0, token.find('.')) + otherToken.substr(otherToken.find('.'));
    for (auto& forged : {std::string(), std::string("."), robin.signedWith("guessed"), robin.signedWith(""), otherToken,
                         mixed, token.substr(0, token.size() - 1), token + "0"})
        EXPECT_EQ(whole(Client(server.port()).loginSocially("7", forged)["err"]), 403) << forged;
    EXPECT_FALSE(SocialToken::verified(robin.signedWith(""), ""));

    // An account's id is no secret: it opens nothing.
    Client thief(server.port());
    thief.player = account;
    // Knowing the id is not enough: without a device's name the login is refused with 400.
    EXPECT_EQ(whole(thief.login("")["err"]), 400);
    EXPECT_EQ(whole(Client(server.port()).loginSocially("7", token)["new_user"]), 0);
    // Whoever reads the log must not find a token there with which he could log in.
    EXPECT_EQ(log().find(token), std::string::npos);
}

TEST_F(GameServerTest, AGuestsAccountGoesIntoTheSocialOneOnce) {
    auto token = SocialToken{"7", "Robin", "1"}.signedWith("network");
    auto otherToken = SocialToken{"8", "Other", "1"}.signedWith("network");
    // Uses the same social token each time, so only the device, the guest and the resend vary. The
    // result is 1 when the guest's account is in the social one.
    auto connect = [&](Client& client, const std::string& device, const std::string& guest, bool retry = false) {
        return whole(client.loginSocially("7", token, device, guest, retry)["account_merged"]);
    };

    // The first guest's account becomes the social one, with all that is in it.
    Client guest(server.port()), social(server.port());
    guest.login("phone");
    next(R"({"call": "Game.machineSpin", "stops": [0, 0, 0]})");
    guest.spin("1", 5, 3);
    auto coins = guest.coins();
    EXPECT_EQ(connect(social, "phone", guest.player), 1);
    // Nobody had this social account yet, so the guest's own id goes on under it and nothing has
    // to be moved.
    EXPECT_EQ(social.player, guest.player);
    coins += 5000; // for connecting, once
    EXPECT_EQ(social.coins(), coins);

    // The second one has climbed higher, and his account goes into the first.
    Client tablet(server.port());
    tablet.login("tablet");
    // Each spin costs 15 and wins 75, so 70 of them bring 4200 coins of his own. They are added up
    // from the answers, because the sum must not contain what he was given at the beginning.
    for (int i = 0; i < 70; ++i) {
        next(R"({"call": "Game.machineSpin", "stops": [0, 0, 0]})");
        auto spin = tablet.spin("1", 5, 3);
        coins += whole(spin["totalWin"]) - whole(spin["totalBet"]); // all is his but the coins that he began with
    }
    // The id limits the wish to the tablet's player; without it the first account would gain the
    // experience as well and could no longer show where its level came from.
    next(fmt::format(R"({{"players": {{"id": "{}", "xp": 100000}}}})", tablet.player));
    coins += whole(tablet.call("UserLevel.levelUp")["level_up_bonus"]);
    EXPECT_EQ(connect(social, "stranger", tablet.player), 0) << "not his to give";
    EXPECT_EQ(connect(social, "tablet", tablet.player), 1);
    // The resend keeps the number of the login before it, while the call after this one has a
    // number reset by a new login. Both have to say 1 again, and the balance below shows that
    // nothing was added twice.
    EXPECT_EQ(connect(social, "tablet", tablet.player, true), 1) << "the answer was lost, and he asks again";
    EXPECT_EQ(connect(social, "tablet", tablet.player), 1);
    auto user = social.call("User.get")["userinfo"];
    EXPECT_EQ(whole(user["coins"]), coins);
    EXPECT_EQ(text(user["level"]), "2");
    // 71 is the one spin of the first guest and the 70 of the second; the account also takes over
    // the higher level of the two.
    EXPECT_EQ(whole(user["lifetime_spins_count"]), 71);
    EXPECT_EQ(whole(tablet.call("User.get")["err"]), 401) << "the guest is no more";

    // Both devices now open the one account, and nobody else can take it.
    for (auto device : {"phone", "tablet"}) {
        Client later(server.port());
        EXPECT_EQ(whole(later.login(device)["new_user"]), 0);
        EXPECT_EQ(later.player, social.player);
    }
    Client rival(server.port());
    // The phone is known, and so is the guest's id, but that account already belongs to another
    // social player and cannot be taken along again.
    EXPECT_EQ(whole(rival.loginSocially("8", otherToken, "phone", guest.player)["account_merged"]), 0);
    EXPECT_NE(rival.player, social.player);
}

TEST_F(GameServerTest, ASpinSentAgainIsAnsweredAgain) {
    Client client(server.port());
    client.login("phone");
    auto start = client.coins();
    // With drop the spin is played, but its answer never reaches the client, which sees a missing
    // value.
    next(R"({"call": "Game.machineSpin", "stops": [3, 3, 0], "drop": true})");
    EXPECT_TRUE(client.spin("1", 1, 3).isMissing());

    // Even a server that died in between pays and stakes once.
    restart();
    Client again(server.port());
    // Takes over all that a resend needs. Without the same sequence the server would see a new
    // spin and take a second stake.
    std::tie(again.player, again.session, again.sequence) = std::tuple(client.player, client.session, client.sequence);
    auto answer = again.spin("1", 1, 3, true);
    EXPECT_EQ(toJson(answer["stops"]), "[3,3,0]");
    EXPECT_EQ(toJson(again.spin("1", 1, 3, true)), toJson(answer));
    // The first sending got lost on its way and arrives now; it does not say that it was sent again.
    --again.sequence;
    // batch adds ten to the time and one to the number, so both are set back by that much: the
    // client's spin was number 3 at 1030, and this goes out as number 3 at 1030 again, without
    // is_retry.
    again.sentAt = client.sentAt - 10;
    EXPECT_EQ(toJson(again.spin("1", 1, 3)), toJson(answer));
    // The spin was sent four times in all and paid for once; these stops win nothing, so exactly
    // its stake of 3 is missing.
    EXPECT_EQ(again.coins(), start - 3);
    // The same bet once more is a new spin.
    EXPECT_NE(whole(again.spin("1", 1, 3)["lifetime_spin_count"]), whole(answer["lifetime_spin_count"]));
}

TEST_F(GameServerTest, ASessionEndsWithItsPackAndCostsNothing) {
    Client client(server.port());
    client.login("phone");
    // The wild-pick game leaves one free spin unplayed, which the player must still find after his
    // session has ended.
    next(R"({"call": "Game.machineSpin", "bonus": "7", "pick": "2"})");
    const auto coins = whole(client.spin("5", 1, 3)["coins"]);
    restart();
    client.connectTo(server.port());
    EXPECT_EQ(client.coins(), coins) << "the same pack";

    auto machine = smallMachine();
    machine.set("id", "1");
    machine.set("unlock_level", 1);
    // The first reel becomes a copy of the second. That is enough to make it another pack, so the
    // session that survived the plain restart above ends here.
    machine.edit("reels").edit(0) = machine["reels"][1];
    write("gameserver/machines/1.json", toJson(machine));
    restart();
    client.connectTo(server.port());
    // Uses batch and not call, because the error stands beside the response and not in it.
    auto told = client.batch("Game.machineSpin", parseJson(R"({"room_id": "1", "lines": "3", "bet_per_line": "1"})"));
    EXPECT_EQ(text(told["error"]["message"]), "Your session has ended. Select OKAY to start again.");
    client.login("phone");
    EXPECT_EQ(client.coins(), coins);
    auto owed = client.call("Game.machineLoad", Value::record({{"room_id", "5"}}))["bonus_pending_data"];
    EXPECT_EQ(whole(owed[0]["feature_pending_count"]), 1) << "his free spin is still there";
    restart();
    client.connectTo(server.port());
    // After the new login the session belongs to the new pack and again survives a restart.
    EXPECT_EQ(client.coins(), coins);
}

TEST_F(GameServerTest, TheLastAnswersAreKeptWhateverTheirNumbers) {
    Client client(server.port());
    client.login("phone");
    // call adds one and the loop takes two away, so the numbers sent fall from 1001 to 802 over
    // 200 calls. The spin after them has 801, the lowest but for the login's: if the highest
    // numbers were kept, its answer would be the first to go.
    for (client.sequence = 1000; client.sequence > 800; client.sequence -= 2) client.call("Game.leaveRoom");
    next(R"({"call": "Game.machineSpin", "stops": [3, 3, 0]})");
    auto answer = client.spin("1", 1, 3);
    EXPECT_EQ(toJson(client.spin("1", 1, 3, true)), toJson(answer));
    // The database has to be released by the server before it is opened here. Twenty answers are
    // left of more than two hundred.
    server.stop();
    EXPECT_EQ(Database(folder / "data/server.db").run("SELECT * FROM answers").size(), 20u);
}

TEST_F(GameServerTest, ADamagedDatabaseStopsAServerButNoPlayerAtHome) {
    Client client(server.port());
    client.login("phone");
    server.stop();
    const auto file = folder / "data/server.db";
    const auto size = fs::file_size(file);
    // Opened for reading and writing, so the file is not cut. The first 4096 bytes stay as they
    // were and the rest is overwritten at the same length.
    std::fstream(file, std::ios::in | std::ios::out).seekp(4096) << std::string(size - 4096, 'x');
    // Each call is a whole life of a server: it starts, lets a player in, reports what it had lost
    // and ends when the lambda returns, which frees the database for the next one.
    auto open = [&](bool isAtHome) {
        GameServer again({.data = folder / "data", .content = folder / "pack", .isAtHome = isAtHome});
        again.start();
        client.connectTo(again.port());
        client.login("phone");
        return again.loss();
    };
    EXPECT_THROW(open(false), std::runtime_error);
    // The first server at home begins with an empty database and says so; the second finds that
    // new one in order and has lost nothing.
    EXPECT_EQ(open(true), Loss::everything);
    EXPECT_EQ(open(true), Loss::nothing);
}

TEST_F(GameServerTest, TextThatNobodyCouldReadAgainIsRefused) {
    Client client(server.port());
    client.login("phone");
    // The byte e9 is an accented e in Latin-1, but alone it is not valid UTF-8. The whole batch
    // gets no proper answer, and the next call shows that the server goes on.
    EXPECT_TRUE(client.call("User.updateData", Value::record({{"name", "caf\xe9"}})).isMissing());
    EXPECT_GT(client.coins(), 0);
}

TEST_F(GameServerTest, AFullDiskTakesItsComplaintsAndNothingElse) {
    Client client(server.port());
    client.login("phone");
    // Each write to /dev/full fails as if the disk had no room left. The usual error output is
    // kept in a second descriptor, to be put back below.
    const int usual = dup(STDERR_FILENO), full = open("/dev/full", O_WRONLY);
    dup2(full, STDERR_FILENO);
    EXPECT_TRUE(client.call("User.updateData", Value::record({{"name", "caf\xe9"}})).isMissing());
    EXPECT_GT(client.coins(), 0);
    // Has to come before the descriptors are closed, or the rest of the process would go on
    // without its error output.
    dup2(usual, STDERR_FILENO);
    close(usual);
    close(full);
}

TEST_F(GameServerTest, AKilledServerForgetsNothingThatItAnswered) {
    // The server program is expected in the same folder as the running test.
    auto program = fs::read_symlink("/proc/self/exe").parent_path() / "slotszumo-server";
    Client client(0);
    std::int64_t coins = 0;
    // Five lives of one server share a data folder that is not the fixture's, since that one is in
    // use. The client keeps player, session and number from life to life and logs in only once.
    for (int life = 0; life < 5; ++life) {
        const auto data = folder / "killed", content = folder / "pack";
        int out[2];
        ASSERT_EQ(pipe(out), 0);
        pid_t process = fork();
        if (process == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL); // also when somebody interrupts the test
            // The child's output goes into the pipe, from which the parent learns the port.
            dup2(out[1], STDOUT_FILENO);
            execl(program.c_str(), program.c_str(), "--port", "0", "--socket-port", "0", "--data", data.c_str(),
                  "--content", content.c_str(), nullptr);
            // Reached only if the program could not be started. _exit leaves out the destructors
            // and buffers that the child has copied from the test.
            _exit(1);
        }
        // The parent's copy of the writing end has to go: with it open, fscanf would wait for ever
        // if the child ended without a word.
        close(out[1]);
        FILE* said = fdopen(out[0], "r");
        int port = 0;
        ASSERT_EQ(fscanf(said, "http://127.0.0.1:%d", &port), 1);
        client.connectTo(static_cast<std::uint16_t>(port));

        if (life == 0) {
            client.login("phone");
            coins = client.coins();
        }
        // The spin under way when the server died is asked for again, as the game does.
        std::thread killer([&] {
            // The delay differs in each life, from 60 to 88 milliseconds, so that the kill hits
            // the server at different moments of its work.
            std::this_thread::sleep_for(std::chrono::milliseconds(60 + 7 * life));
            kill(process, SIGKILL);
        });
        // Only the first spin of a later life is a resend. If the killed server had played it, its
        // stored answer comes back and is counted now; if not, it is played now. Either way the
        // sum fits just if it was staked and paid once.
        for (bool retry = life > 0;; retry = false) {
            auto spin = client.spin("1", 1, 3, retry);
            if (spin.isMissing()) break;
            coins += whole(spin["totalWin"]) - whole(spin["totalBet"]);
            ASSERT_EQ(whole(spin["coins"]), coins);
        }
        killer.join();
        // The killed child is collected here, so that the next life opens the same database only
        // after this process has ended.
        waitpid(process, nullptr, 0);
        fclose(said);
    }
}

TEST_F(GameServerTest, ASecondOneFindsThePlayersInUse) {
    GameServer second{{.data = folder / "data", .content = folder / "pack"}};
    // The check is made in start and not in the constructor, so the object itself can be built
    // while the first server runs.
    EXPECT_THROW(second.start(), Database::InUse) << "both pay from the same purse";
}

TEST_F(GameServerTest, LevelsAndTheTimedBonusPayOnce) {
    Client client(server.port());
    client.login("phone");
    auto coins = client.coins();
    auto bonus = client.call("Bonus.getBonus");
    EXPECT_GT(whole(bonus), 0);
    EXPECT_EQ(client.coins(), coins + whole(bonus));
    EXPECT_TRUE(truthy(client.call("Bonus.getBonus")["err"]));
    // A clock that goes back five seconds must neither open the bonus again nor disturb the time
    // that is left.
    server.next(Value::record({{"advance", -5}}));
    EXPECT_TRUE(truthy(client.call("Bonus.getBonus")["err"])) << "a clock is put right now and then";
    auto left = whole(client.call("User.get")["login_bonus_ttl"]);
    EXPECT_GT(left, 0);
    // Moves the clock by exactly the seconds that the server named, so the bonus has to be ready
    // at that very moment.
    server.next(Value::record({{"advance", left}}));
    EXPECT_EQ(whole(client.call("Bonus.getBonus")), whole(bonus));

    auto room = Value::record({{"room_id", "1"}});
    EXPECT_TRUE(truthy(client.call("UserLevel.levelUp", room)["err"])) << "nobody rises without experience";
    auto user = client.call("User.get");
    // The experience has to exceed the maximum of the level; reaching it is not enough. The user
    // is read again after each spin, so the last one holds the balance just before the rise.
    while (whole(user["userinfo"]["xp"]) <= whole(user["current_level_max_xp"])) {
        client.spin("1", 5, 3);
        user = client.call("User.get");
    }
    auto level = client.call("UserLevel.levelUp", room);
    EXPECT_EQ(whole(level["current_level"]), 2);
    EXPECT_GT(whole(level["current_level_max_xp"]), whole(user["current_level_max_xp"]));
    // What he had gathered beyond the limit is not carried over: he begins at the minimum of the
    // new level.
    EXPECT_EQ(whole(client.call("User.get")["userinfo"]["xp"]), whole(level["current_level_min_xp"])) << "an empty bar";
    EXPECT_EQ(client.coins(), whole(user["userinfo"]["coins"]) + whole(level["level_up_bonus"]));
    auto tooEarly = client.call("UserLevel.levelUp", room);
    // The second request in a row comes too early and is refused, but it still names the level, so
    // a player whose answer was lost can catch up.
    EXPECT_EQ(whole(tooEarly["err"]), 425);
    EXPECT_EQ(whole(tooEarly["current_level"]), 2) << "somebody who has missed that may ask";
}

TEST_F(GameServerTest, SpinsThatNobodyCouldPlayBringNothingButCoins) {
    // Without the test setting the limit on fast play is in force, and this server is given no
    // data folder.
    GameServer ordinary({.content = folder / "pack"}); // tests may be as fast as they can
    ordinary.start();
    Client client(ordinary.port());
    client.login("phone");
    auto coins = client.coins();
    std::int64_t ofOne = 0;
    Value spin;
    const auto began = std::chrono::steady_clock::now();
    for (int i = 0; i <= 100; ++i) {
        spin = client.spin("1", 1, 3);
        coins += whole(spin["totalWin"]) - 3;
        // The experience after the first spin is the measure for one spin.
        if (i == 0) ofOne = whole(spin["xp"]);
    }
    EXPECT_GT(ofOne, 0);
    const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(std::chrono::steady_clock::now() - began);
    // Over 101 spins experience may grow by about one spin's worth per second, with 7 to spare,
    // while stakes and wins count in full. If the loop takes less than a second, 7 times the first
    // value is the limit.
    EXPECT_LE(whole(spin["xp"]), ofOne * (seconds.count() + 7));
    EXPECT_EQ(whole(spin["lifetime_spin_count"]), 100);
    EXPECT_EQ(whole(spin["coins"]), coins);
}

/// Calls about a bonus, with its id.
Value bonusCall(Client& client, const char* name, const char* room, const char* bonus, bool retry = false) {
    return client.call(name, Value::record({{"room_id", room}, {"bonus_game_id", bonus}, {"is_freespin", "1"}}), retry);
}

TEST_F(GameServerTest, FreeSpinsGatherInAMeterAndOutliveTheServer) {
    Client client(server.port());
    client.login("phone");
    auto load = [&] { return client.call("Game.machineLoad", Value::record({{"room_id", "4"}})); };
    EXPECT_EQ(toJson(load()["go_wild_bonus_data"]), R"({"feature_pending_count":2})");

    // A "3" in the bottom row of the first reel and one at the top of the last: two more, at a small bet.
    next(R"({"call": "Game.machineSpin", "stops": [0, 0, 1]})");
    auto collected = client.spin("4", 1, 3);
    EXPECT_EQ(toJson(collected["feature_data"]), R"({"go_wild_bonus_data":{"feature_pending_count":4},)"
                                                 R"("bonus_data":{"highlightBoneSymbol":[{"0":2},{"2":0}]}})");
    EXPECT_EQ(text(collected["scroll_message"]["0"]), "YOU WON 2 FREE SPINS");

    next(R"({"call": "Game.machineSpin", "stops": [3, 4, 4]})"); // three bonus symbols
    auto spin = client.spin("4", 5, 3);
    auto coins = whole(spin["coins"]);
    auto win = whole(spin["totalWin"]);
    auto bonus = spin["bonus_pending_data"][0];
    EXPECT_EQ(text(spin["wins"][0]["symbol_type"]) + text(spin["wins"][0]["bonus_game_id"]), "BONUS19");
    EXPECT_EQ(whole(bonus["feature_pending_count"]), 4);
    EXPECT_EQ(whole(bonus["current_win"]), win);
    // The free spins get the average of the stakes that earned them: two count at the present 15
    // and two at the 3 of the earlier spin, so 36 / 4 spins / 3 lines = 3 a line.
    EXPECT_EQ(whole(bonus["bet_per_line"]), 3) << "(2 x 15 + 2 x 3) / 4 spins / 3 lines";
    EXPECT_EQ(whole(bonusCall(client, "BonusGame.gameEnd", "4", "19")["err"]), 403) << "there are free spins left";

    std::int64_t earned = 0;
    // left is what has to remain after each spin, so four are played. The restart falls between
    // the second and the third, when part of the winnings exists only as feature_earnings.
    for (int left = 3; left >= 0; --left) {
        if (left == 1) { // the program was closed, and the server, too
            restart();
            client.connectTo(server.port());
            client.login("phone");
            // What was won before the restart is shown here, though it is not in the balance yet.
            EXPECT_EQ(whole(load()["bonus_pending_data"][0]["feature_earnings"]), earned);
        }
        auto free = bonusCall(client, "Game.machineSpin", "4", "19");
        earned += whole(free["totalWin"]);
        EXPECT_EQ(whole(free["bonus_pending_data"][0]["feature_pending_count"]), left);
        EXPECT_EQ(whole(free["bonus_pending_data"][0]["feature_earnings"]), earned);
        EXPECT_EQ(whole(free["coins"]), coins) << "paid in the end";
    }
    // The fifth spin is refused: the four are used up, and only the end of the game is still to
    // come.
    EXPECT_EQ(whole(bonusCall(client, "Game.machineSpin", "4", "19")["err"]), 403);
    auto end = bonusCall(client, "BonusGame.gameEnd", "4", "19");
    EXPECT_EQ(whole(end["bonusActualWins"]), earned);
    // totalWin holds the win of the spin that started the bonus as well. That was paid at once, so
    // the balance below rises by earned alone.
    EXPECT_EQ(whole(end["totalWin"]), win + earned);
    EXPECT_EQ(toJson(bonusCall(client, "BonusGame.gameEnd", "4", "19", true)), toJson(end)) << "the answer was lost";
    // A resend gets the stored answer, but a new call finds no bonus any more. Without that
    // difference a lost answer would look like an error.
    EXPECT_EQ(whole(bonusCall(client, "BonusGame.gameEnd", "4", "19")["err"]), 404) << "paid once";
    EXPECT_EQ(client.coins(), coins + earned);
    // The meter is back at the 2 with which it begins, not at 0.
    EXPECT_EQ(toJson(load()["go_wild_bonus_data"]), R"({"feature_pending_count":2})");
    EXPECT_TRUE(load()["bonus_pending_data"].empty());
}

TEST_F(GameServerTest, PickGamesHoldWhatTheyPay) {
    Client client(server.port());
    client.login("phone");
    struct Case {
        const char* wish;
        const char* bonus;
        const char* expected; ///< of the record that the game gets
        const char* stops;    ///< of its free spin
        int earned;
    };
    // All bets are 3 coins. Stops 0 0 0 pay 15 on the lines: 5 for the first symbol, 10 for the third.
    const Case cases[] = {
        {R"("bonus": "6", "pick": 8)", "6", R"({"pick": 24, "winning": 24})", "", 24},
        {R"("bonus": "6", "pick": 0)", "6", R"({"pick": 0, "winning": 39})", "", 39},
        {R"("bonus": "7", "pick": "2")", "7", R"({"pick": "2", "feature_pending_count": 1})", "[0, 0, 0]", 25},
        {R"("bonus": "8", "pick": 1)", "8", R"({"pick": 1})", "[0, 0, 0]", 56},
        {R"("bonus": "9", "pick": 10)", "9", R"({"pick": 10, "list": [2, 10]})", "[0, 0, 0]", 150},
        {R"("bonus": "9", "pick": 2, "spins": 0)", "9", R"({"feature_pending_count": 0})", "", 0},
    };
    for (auto& c : cases) {
        next(fmt::format(R"({{"call": "Game.machineSpin", {}}})", c.wish));
        auto spin = client.spin("5", 1, 3);
        auto record = spin["bonus_pending_data"][0];
        auto expected = parseJson(c.expected);
        // Compares only the named members, as the record holds others too. The values are compared
        // as JSON, so text and number are told apart.
        for (auto& [key, value] : expected.members()) EXPECT_EQ(toJson(record[key]), toJson(value)) << c.wish << key;
        // Empty stops mark a game without a free spin; it can be ended right after the spin that
        // won it.
        if (*c.stops) {
            auto load = bonusCall(client, "Game.machineLoad", "5", c.bonus);
            // Only the ways-pick game, 8, is counted by ways instead of lines, and the client has
            // to be told so when it loads the machine.
            EXPECT_EQ(text(load["is_all_way_wins"]), c.bonus == std::string("8") ? "1" : "0");
            next(fmt::format(R"({{"call": "Game.machineSpin", "stops": {}}})", c.stops));
            bonusCall(client, "Game.machineSpin", "5", c.bonus);
        }
        EXPECT_EQ(whole(bonusCall(client, "BonusGame.gameEnd", "5", c.bonus)["bonusActualWins"]), c.earned) << c.wish;
        EXPECT_EQ(client.coins(), whole(spin["coins"]) + c.earned) << c.wish;
    }
}

TEST_F(GameServerTest, ABonusGameThatNobodyCanPlayIsPlayedOutAndPaid) {
    Client client(server.port());
    client.login("phone");
    const struct {
        const char *bonus, *left;
        bool isDropped; ///< by the machine's theme
    } games[] = {{"9", "feature_pending_count", false}, {"10", "choices_left", false}, {"10", "choices_left", true}};
    // The dropped case stands last on purpose: it takes the bonus games out of the machine's file,
    // after which none could be won there.
    for (auto [bonus, left, isDropped] : games) {
        next(fmt::format(R"({{"call": "Game.machineSpin", "bonus": "{}"}})", bonus));
        const auto spin = client.spin("5", 1, 3);
        // Without something left to play, the end would be an ordinary one and play_out would
        // prove nothing.
        ASSERT_GT(whole(spin["bonus_pending_data"][0][left]), 0);
        if (isDropped) {
            auto machine = readJson("gameserver/machines/5.json");
            machine.erase("bonus_games");
            write("gameserver/machines/5.json", toJson(machine));
            restart();
            client.connectTo(server.port());
            client.login("phone"); // the session has ended with the old pack
        }
        const auto end =
            client.call("BonusGame.gameEnd", Value::record({{"room_id", "5"},
                                                            {"bonus_game_id", bonus},
                                                            {"game_end_data", Value::record({{"play_out", 1}})}}));
        EXPECT_FALSE(end.has("err")) << toJson(end);
        // Chance decides what the rest of the game brings, so the balance is compared with the
        // amount that the answer names.
        EXPECT_EQ(client.coins(), whole(spin["coins"]) + whole(end["bonusActualWins"]));
        EXPECT_TRUE(client.call("Game.machineLoad", Value::record({{"room_id", "5"}}))["bonus_pending_data"].empty());
    }
}

TEST_F(GameServerTest, TwoBonusesOfAKindAreKeptApartAlsoWhenAGuestBringsOne) {
    const auto token = SocialToken{"7", "Robin", "1"}.signedWith("network");
    Client client(server.port()), guest(server.port());
    client.loginSocially("7", token);
    guest.login("tablet");
    auto win = [&](Client& player, int pick) {
        // A different pick for each makes their worth tell them apart: 5 x 3 = 15, 8 x 3 = 24 and,
        // for the 0, 39.
        next(fmt::format(R"({{"call": "Game.machineSpin", "bonus": "6", "pick": {}}})", pick));
        player.spin("5", 1, 3);
    };
    win(client, 5);
    win(client, 8);
    win(guest, 0);
    // The login takes the guest along, and his bonus joins the two that wait in the account.
    client.loginSocially("7", token, "tablet", guest.player);
    auto owed = client.call("Game.machineLoad", Value::record({{"room_id", "5"}}))["bonus_pending_data"];
    ASSERT_EQ(owed.size(), 3u);
    // Neither in the order of winning nor in reverse: if the pending_id were ignored and the first
    // or last of its kind paid, the sums would not match.
    for (std::size_t i : {1, 2, 0}) { // in whatever order they are played
        auto paid = client.call(
            "BonusGame.gameEnd",
            Value::record({{"room_id", "5"}, {"bonus_game_id", "6"}, {"pending_id", owed[i]["pending_id"]}}));
        EXPECT_EQ(whole(paid["bonusActualWins"]), whole(owed[i]["feature_earnings"])) << i;
    }
    EXPECT_TRUE(client.call("Game.machineLoad", Value::record({{"room_id", "5"}}))["bonus_pending_data"].empty());
}

TEST_F(GameServerTest, ABonusGameGoesOnWithThePlayersChoices) {
    Client client(server.port());
    client.login("phone");
    // The game shows a 3 first, and the player guesses whether the next number is higher or lower.
    next(R"({"call": "Game.machineSpin", "bonus": "10", "pick": 3})");
    auto coins = whole(client.spin("5", 1, 3)["coins"]);
    // comes sets the number that the server will draw, so the test knows beforehand whether a
    // guess is right.
    auto guess = [&](const char* what, int comes, bool retry = false) {
        next(fmt::format(R"({{"call": "BonusGame.gameStart", "pick": {}}})", comes));
        return client.call("BonusGame.gameStart",
                           Value::record({{"room_id", "5"},
                                          {"bonus_game_id", "10"},
                                          {"game_start_data", Value::record({{"guess_type", what}})}}),
                           retry);
    };
    auto right = guess("high", 4);
    // Three values are joined: the guess was right, it leads to step 1 of the pays, and one round
    // is left.
    EXPECT_EQ(text(right["success"]) + text(right["pays_index"]) + text(right["rounds_left"]), "111");
    // The wish would now bring a 1 and make the guess wrong, but a resend gets the first answer
    // again and draws nothing.
    EXPECT_EQ(toJson(guess("high", 1, true)), toJson(right)) << "the answer was lost; the guess stands";
    auto wrong = guess("low", 5);
    // 5 is not lower than 4. The step stays at 1 and the last round is used up.
    EXPECT_EQ(text(wrong["success"]) + text(wrong["pays_index"]) + text(wrong["rounds_left"]), "010");
    EXPECT_EQ(whole(guess("high", 5)["pays_index"]), 1) << "no guesses are left";
    // Step 1 of the pays 1, 4 and 9 is 4, and 4 times the stake of 3 makes 12.
    EXPECT_EQ(whole(bonusCall(client, "BonusGame.gameEnd", "5", "10")["bonusActualWins"]), 12);
    EXPECT_EQ(client.coins(), coins + 12);
}

TEST_F(GameServerTest, BadRequestsCostNothingAndAreNamed) {
    Client client(server.port()), other(server.port());
    client.login("phone");
    other.login("another phone");
    auto coins = client.coins();
    struct Case {
        const char* call;
        const char* parameters;
        int err;
    };
    // Most of these spoil one thing of a spin that would be valid otherwise: no bet, a negative
    // one, too few lines, a fraction, a huge number or a bet above his level. 403 stands for what
    // he may not do, such as play in room 2 below level 3.
    const Case cases[] = {
        {"Game.win", "{}", 404},
        {"Game.machineSpin", R"({"room_id": "1"})", 400},
        {"Game.machineSpin", R"({"room_id": "1", "lines": "3", "bet_per_line": "-5"})", 400},
        {"Game.machineSpin", R"({"room_id": "1", "lines": "1", "bet_per_line": "1"})", 400},
        {"Game.machineSpin", R"({"room_id": "1", "lines": "3.5", "bet_per_line": "1"})", 400},
        {"Game.machineSpin", R"({"room_id": "1", "lines": "1e300", "bet_per_line": "1"})", 400},
        {"Game.machineSpin", R"({"room_id": "1", "lines": "3", "bet_per_line": "1000"})", 400},
        {"Game.machineSpin", R"({"room_id": {"a": 1}, "lines": [], "bet_per_line": null})", 404},
        {"Game.machineSpin", R"({"room_id": "2", "lines": "1", "bet_per_line": "1"})", 403},
        {"Game.machineSpin", R"({"room_id": "1", "lines": "1", "bet_per_line": "1", "is_freespin": "1"})", 403},
        {"Game.saveMachineState", R"({"room_id": "1", "stops": [1, 2, 600]})", 400},
        {"User.login", R"({"mode": "nobody"})", 400},
        {"User.get", R"({"user_id": "1"})", 403},
    };
    for (auto& c : cases) {
        auto answer = client.call(c.call, parseJson(c.parameters));
        EXPECT_EQ(whole(answer["err"]), c.err) << c.call << c.parameters << toJson(answer);
    }
    EXPECT_EQ(client.coins(), coins);
    EXPECT_NE(log().find("there is no call Game.win"), std::string::npos);

    // Only the session is changed, so it does not fit the player any more. The client's own is
    // kept, because each batch replaces it with the one in the answer.
    auto session = std::exchange(client.session, other.session);
    auto foreign = client.batch("User.get", Value::list());
    // The batch as a whole has an error and each call in it has one too, so the client notices it
    // in whichever place it looks.
    EXPECT_EQ(whole(foreign["error"]["code"]), 500) << "another player's session";
    EXPECT_EQ(whole(foreign["response"][0]["err"]), 401);

    EXPECT_EQ(client.send("/slots/app/api/gateway.php", "no packet").status, 400);
    // 2 << 20 bytes are two megabytes, which is refused for its size alone with 413.
    EXPECT_EQ(client.send("/slots/app/api/gateway.php", std::string(2 << 20, 'x')).status, 413);
    // A text that a packet holds once and names a hundred times, and more calls than any client makes.
    auto names = Value::list(std::vector<Value>(100, std::string(30000, 'x')));
    for (auto& requests : {Value::list({Value::list({"User.get", names})}), Value::list(std::vector<Value>(20000)),
                           Value::list({Value::list({"User.updateData", std::string(9000, '\x80')})}),
                           Value::list({Value::list({"Gifts.sendGift", Value::list(std::vector<Value>(2000, 1))})})}) {
        amf::Packet packet{.version = amf::Version::three};
        packet.messages.push_back(
            {"BatchService.action", "/1", Value::list({Value::record({{"requests", requests}})})});
        auto bytes = amf::writePacket(packet);
        // All four packets can be read as such; it is the work or the text in them that is
        // refused, with 400 instead of an answer from the game.
        EXPECT_EQ(client.send("/slots/app/api/gateway.php", {bytes.begin(), bytes.end()}).status, 400);
    }
    // Without his own session the last look at the balance would be refused as well.
    client.session = session;
    EXPECT_EQ(client.coins(), coins);
    EXPECT_EQ(log().find(session), std::string::npos) << "a session in the log is an open door";
    // Only the user that runs the server may read or write the players' data.
    EXPECT_EQ(fs::status(folder / "data/server.db").permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

TEST_F(GameServerTest, GivesOutItsContentAndNothingElse) {
    Client client(server.port());
    auto parameters = [&](const char* form) { return parseJson(client.send("/slots/app/api/startup.php", form).body); };
    // The resolution chooses the settings file. One that the pack does not know gets the same as
    // androidp1.
    EXPECT_EQ(text(parameters("build=22&resolution=androidt1&user_id=")["gamesettings_url"]), "tablet.json");
    auto start = parameters("resolution=unheard%20of");
    EXPECT_EQ(text(start["gamesettings_url"]), "one.json");
    EXPECT_FALSE(start.has("app_login_message_title")) << "the game has one of its own";
    auto base = text(start["base_url"]);
    EXPECT_EQ(base, fmt::format("http://127.0.0.1:{}/content/", server.port()));

    EXPECT_EQ(client.send("/content/one.json").body, "{}");
    write("content/config/rooms.json", "new");
    // The content was taken in when the server started, so a file changed since then is not given
    // out before the next start. Otherwise a client could see rooms whose machines the server does
    // not have yet.
    EXPECT_EQ(client.send("/content/config/rooms.json").body, "old") << "until it knows the new machines, too";
    // The link lies inside the content folder but leads out of it, so checking the path's text
    // alone would not be enough.
    fs::create_symlink(folder / "pack/secret", folder / "pack/content/link");
    for (auto path : {"/content/../secret", "/content/%2e%2e/secret", "/content//etc/passwd", "/content/link",
                      "/content/", "/content/one.json%00", "/secret"})
        EXPECT_EQ(client.send(path).status, 404) << path;

    next(R"({"startup": {"app_maintenance": "1"}})");
    EXPECT_EQ(text(parameters("build=22")["app_maintenance"]), "1");
}

TEST_F(GameServerTest, StartUpParametersStandBesideTheDatabase) {
    const auto file = folder / "data/startup.json";
    // Each question comes from a new client, as a program does that is just starting. The two
    // texts are joined, so one comparison covers both.
    auto said = [&] {
        auto answer = parseJson(Client(server.port()).send("/slots/app/api/startup.php").body);
        return text(answer["app_maintenance"]) + text(answer["app_maintenance_message"]);
    };
    std::ofstream(file) << R"({"app_maintenance": "1", "app_maintenance_message": "Back at eight",
                               "push_sender_id": "7"})";
    // The file was written while the server ran and counts at once, unlike the content of the
    // pack.
    EXPECT_EQ(said(), "1Back at eight");
    restart();
    EXPECT_EQ(said(), "1Back at eight");
    // A missing brace, a list instead of a record and a misspelt name: in each case the last good
    // parameters stay in force, so maintenance does not end by accident.
    for (auto broken : {R"({"app_maintenance": "0")", "[]", R"({"app_maintenence": "0"})"}) {
        std::ofstream(file) << broken;
        EXPECT_EQ(said(), "1Back at eight") << "nobody gets in by a slip";
    }
    server.stop();
    // At the start there are no earlier parameters to fall back on, so a broken file keeps the
    // server from starting. Once it is removed, the server starts with maintenance off.
    EXPECT_THROW(server.start(), DataError);
    fs::remove(file);
    server.start();
    EXPECT_EQ(said(), "0");
}

TEST_F(GameServerTest, WhoKeepsALineWithoutAskingGivesWay) {
    std::vector<std::unique_ptr<Client>> idle;
    for (int i = 0; i < 250; ++i) {
        idle.push_back(std::make_unique<Client>(server.port()));
        // Each client gets its answer and then keeps its connection, so the number of open lines
        // grows by one each time.
        ASSERT_EQ(idle.back()->send("/ping").status, 200) << i;
    }
    // The client learns only now that its line was closed. send reports 0 and closes its side, so
    // the next one connects anew and is answered.
    EXPECT_EQ(idle.front()->send("/ping").status, 0) << "his line was the first to go";
    EXPECT_EQ(idle.front()->send("/ping").status, 200);
}

TEST_F(GameServerTest, TheSocketKnowsWhoIsThereAndCarriesCallsToo) {
    Client client(server.port());
    client.login("phone");
    auto config = client.call("Room.getConfigForRoom")["sfs_config"];

    Loop loop;
    Turn turn;
    auto owner = make<Object>();
    auto line = make<SocketClient>();
    // Collects the name of each message, or the event's type where there is none, in the order of
    // arrival.
    std::vector<std::string> heard;
    Value response;
    for (auto type : {SocketEvent::CONNECTION, SocketEvent::CONNECTION_LOST, SocketEvent::LOGIN,
                      SocketEvent::LOGIN_ERROR, SocketEvent::ROOM_JOIN, SocketEvent::ROOM_JOIN_ERROR,
                      SocketEvent::EXTENSION_RESPONSE, SocketEvent::ADMIN_MESSAGE})
        line->addListener(type, owner.get(), [&](Event& event) {
            auto& said = dynamic_cast<SocketEvent&>(event);
            // This answer carries its JSON as a text inside the object, so it is parsed before its
            // parts can be compared with an HTTP answer.
            if (said.command == "SFS_PHP_Response_Data") response = parseJson(said.object["response"].asText());
            heard.push_back(said.command.empty() ? std::string(event.type().text()) : said.command);
        });
    // Waits until enough has arrived, then empties the list. A message too many that comes late is
    // therefore found by the next call, where it stands in front.
    auto expect = [&](std::vector<std::string> expected) {
        pumpUntil(loop, [&] { return heard.size() >= expected.size(); });
        EXPECT_EQ(std::exchange(heard, {}), expected);
    };

    line->connect({text(config["ip"]), static_cast<int>(whole(config["port"])), text(config["zone"])});
    expect({"connection"});
    // The socket asks for the player and the session that HTTP gave him; a strange name or a
    // guessed session is turned away, and the line stays open for another try.
    line->login("somebody else");
    expect({"loginError"});
    line->login(client.player, "a guess");
    expect({"loginError"});
    line->login(client.player, client.session);
    expect({"login"});
    auto join = [&](const char* group, int room) {
        line->callExtension(room < 0 ? "JoinAnyRoom" : "JoinSpecificRoom",
                            Value::record({{"groupid", group}, {"roomid", room}}));
    };
    join("Neon", -1);
    expect({"roomJoin", "JoinRoomStatus"});
    auto neon = line->lastJoinedRoom()->id;
    join("Gold", -1);
    expect({"roomJoin", "JoinRoomStatus"});
    EXPECT_NE(line->lastJoinedRoom()->id, neon);
    // The room exists, but it belongs to the other group, so its number does not help.
    join("Gold", neon);
    expect({"roomJoinError"});

    // A spin that went through here and is asked for again over HTTP is the same spin.
    auto start = client.coins();
    // Raises the client's own number, so that the resend over HTTP below carries the same one and
    // can be recognised as this spin.
    auto meta = Value::record({{"api_seq", std::to_string(++client.sequence)},
                               {"ts", "1.5"},
                               {"session_hash", client.session},
                               {"user_id", client.player},
                               {"is_retry", "0"}});
    // Here the parameters are a JSON text, while batch sends them as a record. Both have to lead
    // to the same spin.
    auto request = Value::list({"Game.machineSpin", R"({"lines": "3", "bet_per_line": "1", "room_id": "1"})"});
    next(R"({"call": "Game.machineSpin", "stops": [3, 3, 0]})");
    line->callExtension("SFS_PHP_Response", Value::record({{"meta", meta}, {"requests", Value::list({request})}}));
    expect({"SFS_PHP_Response_Data"});
    EXPECT_EQ(toJson(client.spin("1", 1, 3, true)), toJson(response["response"][0]));
    EXPECT_EQ(client.coins(), start - 3);

    next(R"({"push": "TournamentLeaderBoard", "data": {"time_left": 5}})");
    auto there = line->lastJoinedRoom()->id;
    next(fmt::format(R"({{"push": "Winnings", "player": {}}})", client.player));
    // Player 0 is not he, and the room below named neon is one that he has left. Neither message
    // may reach him; the first would stand between the two that he does get.
    next(R"({"push": "SB_CountDown", "player": 0})");
    next(fmt::format(R"({{"push": "SocialBar", "room": {}}})", there));
    next(fmt::format(R"({{"push": "SB_Starting", "room": {}}})", neon));
    expect({"TournamentLeaderBoard", "Winnings", "SocialBar"});
    next(R"({"administrator": {"message": "Hello", "action": "lobby"}})");
    expect({"adminMessage"});
    // The same message can be given by a file in the data folder, without a call to the server.
    // The server removes it after saying it.
    std::ofstream(folder / "data/word.json") << R"({"message": "Good evening"})";
    expect({"adminMessage"});
    EXPECT_FALSE(fs::exists(folder / "data/word.json")) << "it would be said again";
    next(R"({"hangUp": true})");
    expect({"connectionLost"});

    // Those who only take up room make room.
    std::vector<Ref<SocketClient>> silent;
    // These connect but never log in. Once the last is connected, the server is expected to drop
    // them until 50 or fewer are left, and then a real player gets through.
    for (int i = 0; i < 120; ++i)
        silent.push_back(make<SocketClient>()), silent.back()->connect({"127.0.0.1", server.socketPort(), ""});
    pumpUntil(loop, [&] { return silent.back()->isConnected(); });
    pumpUntil(loop, [&] { return std::ranges::count_if(silent, &SocketClient::isConnected) <= 50; });
    line->connect({"127.0.0.1", server.socketPort(), ""});
    expect({"connection"});
    line->login(client.player, client.session);
    expect({"login"});
}

TEST_F(GameServerTest, TestsDecideWhatComesNext) {
    Client client(server.port());
    client.login("phone");
    auto coins = client.coins();
    // Leaves the wish over HTTP, where other tests call next on the server directly.
    auto post = [&](const char* wish) { EXPECT_EQ(client.send("/test/next", wish).status, 200); };
    post(R"({"players": {"level": 9, "coins": 1234}})");
    auto user = client.call("User.get");
    EXPECT_EQ(text(user["userinfo"]["level"]) + " " + text(user["userinfo"]["coins"]), "9 1234");
    // Setting the level has to lift the experience with it, or the player would stand below the
    // beginning of his own level.
    EXPECT_GE(whole(user["userinfo"]["xp"]), whole(user["current_level_min_xp"]));
    coins = 1234;
    // Three wishes for the same call wait in a row and are used one by one: an error in the
    // answer, an error of the whole batch, and members that are added to a real answer.
    post(R"({"call": "Game.machineSpin", "err": 7})");
    post(R"({"call": "Game.machineSpin", "error": {"code": 650, "message": "Soon"}})");
    post(R"({"call": "Game.machineSpin", "answer": {"analytics": {"extra": 1}}, "api_seq": "x"})");
    EXPECT_EQ(whole(client.spin("1", 1, 3)["err"]), 7);
    auto spin = Value::record({{"room_id", "1"}, {"bet_per_line", "1"}, {"lines", "3"}});
    EXPECT_EQ(toJson(client.batch("Game.machineSpin", spin)["error"]), R"({"code":650,"message":"Soon"})");
    // The first two spins were never played, so no stake was taken.
    EXPECT_EQ(client.coins(), coins);
    auto batch = client.batch("Game.machineSpin", spin);
    EXPECT_EQ(text(batch["meta"]["api_seq"]), "x");
    // The extra member is merged into the record of the real spin and does not replace it.
    EXPECT_EQ(toJson(batch["response"][0]["analytics"]), R"({"spin_type":"NORMAL","extra":1})");

    GameServer ordinary({.content = folder / "pack"});
    ordinary.start();
    // Without the test setting the address does not exist, so a player cannot turn the clock or
    // give himself coins.
    EXPECT_EQ(Client(ordinary.port()).send("/test/next", R"({"advance": 5})").status, 404);
}

} // namespace
} // namespace zumo::server
