/*
 * Runs the game inside a host whose state is a JSON page on disk, and checks that the host's
 * tokens, the player's coins and the server's coins agree after spins, purchases, gambles and
 * sudden ends. A test plays the host's part by rewriting the page, drives the game with buttons
 * and events, and reads the other side from the host's tokens and log. The game can be thrown away
 * and built anew on the same page, which lets a test cut a session off at a chosen moment.
 */
#include "slots/bonus/BonusGame.h"
#include "slots/host/LocalHost.h"
#include "slots/operator/PopupSalesAndMessages.h"
#include "slots/room/RoomModel.h"
#include "slots/rounds/RoundPopups.h"
#include "slots/settings/OptionsEvent.h"
#include "slots/socialbar/SlotSocialUIView.h"
#include "slots/spin/SpinActions.h"
#include "slots/store/PopupBuyCoins.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// The game as it runs in a publisher's page.
struct HostedGame : PlayedGame {
    std::filesystem::path file = folder / "host.json";
    Ref<LocalHost> host;

    explicit HostedGame(int room = 101, bool hasOperator = false) : PlayedGame(tests::pack, 1280, 800, hasOperator) {
        write(fmt::format(R"({{"id": 4711, "name": "Robin", "tokens": 50000, "room": "{}", "sells": 3000}})", room));
        startAgain();
    }
    ~HostedGame() { host = nullptr; }

    // The stream is a temporary, so the page is written and closed before the method returns. It
    // is replaced as a whole: a field that the new text leaves out, such as "paused", is gone.
    void write(std::string_view page) const { std::ofstream(file) << page; }
    /// As if it had been killed: nobody could say anything more.
    void startAgain() {
        // The order matters: the game goes before the host it was started from, and the sweep runs
        // when both are released and no new ones exist. The new host is then made first, because
        // the game takes its start data from it.
        game = nullptr;
        host = nullptr;
        Turn::sweep();
        host = make<LocalHost>(file, "host");
        game = make<Slots>(program, SharedParts{environment, make<GameFolders>(folders),
                                                make<LocalSettingsFile>(folders.documents, *environment),
                                                make<Mixer>(Mixer::Output::silent),
                                                make<LogsHandler>(make<HttpClient>()), host->startData()});
        game->start();
        untilRoom();
        count(PlaqueEvent::SHOW, dialogs);
    }
    void untilRoom() {
        // There may be no context or view while the game starts or restarts, so each is tested
        // before it is used.
        until("room", [&] {
            return game->context() && ui()->roomView() && ui()->roomView()->visible() && console().activated();
        });
    }
    /// The lines of the host's log that tell of this.
    std::vector<Value> told(std::string_view event) const {
        std::vector<Value> lines;
        std::ifstream log(file.string() + ".log");
        // The log holds one JSON record per line. Each is parsed and kept if its event is the one
        // asked for.
        for (std::string line; std::getline(log, line);)
            if (auto said = parseJson(line); text(said["event"]) == event) lines.push_back(said);
        return lines;
    }
    std::int64_t serversCoins() { return whole(ask("User.get")["userinfo"]["coins"]); }
};

TEST(HostedGameTest, PlaysForTheHostsTokens) {
    HostedGame game;
    EXPECT_EQ(game.player().coins(), 50000);
    EXPECT_FALSE(game.all<SlotSocialUIView>().at(0)->visible());

    for (int spin = 0; spin < 4; ++spin) game.spin();
    auto bets = game.told("AdjustTokensEvent_PLACE_BET");
    ASSERT_GE(bets.size(), 4u);
    EXPECT_GT(whole(bets[0]["amount"]), 0);
    EXPECT_EQ(game.host->tokens(), game.player().coins());
    EXPECT_EQ(game.host->tokens(), game.serversCoins());

    // Whatever no spin has won
    game.next(R"({"players": {"coins": 70000}})");
    game.spin();
    EXPECT_EQ(game.host->tokens(), game.serversCoins());
    // The host has taken over coins that the server got outside a spin. The bound lies between the
    // old balance, which was near 50000, and the new one near 70000, so it tells the two apart.
    EXPECT_GT(game.host->tokens(), 60000);

    // He buys from the host, and from nobody else.
    auto before = game.host->tokens();
    game.bus().dispatch<StorePopupOpenEvent>(StorePopupOpenEvent::OPEN, 1000);
    game.until("purchase", [&] { return game.player().coins() == before + 3000; });
    EXPECT_EQ(whole(game.told("ShowPurchaseDialogEvent_SHOW_PURCHASE_DIALOG").at(0)["suggestedMinimum"]), 1000);
    EXPECT_TRUE(game.all<PopupBuyCoins>().empty());
    EXPECT_EQ(game.serversCoins(), before + 3000);
    // The page falls from 50000 to 49000, and just this difference is applied to the balance:
    // before + 3000 - 1000 is the before + 2000 awaited below.
    game.write(R"({"id": 4711, "name": "Robin", "tokens": 49000})"); // spent elsewhere
    game.until("less", [&] { return game.player().coins() == before + 2000; });
}

TEST(HostedGameTest, HasWhatHeBuysWhileTheReelsTurn) {
    HostedGame game;
    // The page states a total, so sold adds up over both rounds: 51000, then 52000. That makes a
    // purchase of 1000 each time.
    for (int sold = 0; bool isStranger : {true, false}) { // who need not say what he has now
        game.next(fmt::format(R"({{"stranger": {}}})", int(isStranger)));
        game.nextWins("101");
        game.press(Console::spin);
        game.write(fmt::format(R"({{"id": 4711, "name": "Robin", "tokens": {}}})", 50000 + (sold += 1000)));
        // Asked for before the spin is finished, so that the purchase and the outcome of the spin
        // have to be reconciled.
        game.host->refreshTokenBalance();
        game.finishSpin();
        EXPECT_EQ(game.player().coins(), game.host->tokens());
        EXPECT_EQ(game.player().coins(), game.serversCoins());
    }
}

TEST(HostedGameTest, ConnectsToNobodyElse) {
    HostedGame game;
    game.bus().dispatch<OptionsEvent>(OptionsEvent::SWITCH, Value::record({{"fbAutoConnect", true}}));
    // The old room would satisfy untilRoom at once, so the test first waits for it to go.
    game.until("restart", [&] { return !game.game->context() || !game.ui()->roomView(); });
    game.untilRoom();
    EXPECT_FALSE(game.player().isFacebookUser());
    EXPECT_EQ(game.player().coins(), 50000);
}

TEST(HostedGameTest, IsNotOfferedTheGamesOwnCoins) {
    HostedGame game(101, true);
    game.next(R"({"players": {"level": 3}})");
    for (auto [popup, isShown] : {std::pair{"starter-chest", false}, {"more-machines", true}}) {
        game.next(R"({"advance": 300})"); // he is left in peace between two
        const auto param = make<PopupSalesAndMessagesParamVO>(Value::record({{"popup_id", popup}, {"dynamic", 1}}));
        bool hasEnded = false;
        param->closed = {game.game.get(), [&](const std::string&) { hasEnded = true; }};
        game.bus().dispatch<PopupRequest<PopupSalesAndMessages>>(PopupCreateEvent::CREATE, param, true);
        auto& screen = *game.ui()->viewPort().flashDisplaysContainer;
        // A popup either reports its end or puts something on the screen. Waiting for both lets
        // the one that is held back finish the wait too.
        game.until(popup, [&] { return hasEnded || !screen.children().empty(); });
        EXPECT_EQ(hasEnded, !isShown) << popup;
    }
}

TEST(HostedGameTest, TellsTheHostOfBonusGamesAndGambles) {
    HostedGame game(211);
    game.next(R"({"call": "Game.machineSpin", "bonus": "19", "spins": 3})");
    game.press(Console::spin);
    game.until("bonus game", [&] { return !game.all<BonusGame>().empty(); });
    // Each poll clicks at two heights to carry the bonus game to its end. The console has to be
    // active as well, so that the balances are compared only when the room is playable again.
    game.until("its end", [&] {
        for (double y : {644.0, 620.0}) game.program.click({640, y});
        return game.all<BonusGame>().empty() && game.console().activated();
    });
    EXPECT_EQ(game.host->tokens(), game.serversCoins());

    game.nextWins("211");
    game.spin();
    // Read after the spin, so the win is in it. The stake then lowers the player's coins, and
    // after the restart the host must have the full sum again.
    const auto before = game.host->tokens();
    game.press(Console::gamble);
    game.until("stake", [&] { return game.player().coins() < before; });
    game.startAgain(); // with a stake on the cards
    EXPECT_EQ(game.host->tokens(), before);
}

TEST(HostedGameTest, StopsBetsAtBothEnds) {
    HostedGame game;
    auto bet = [&] { return game.get<SlotRoom>()->model().roomSpinVO->console->currentBet; };
    game.press(Console::maxBet);
    auto highest = bet();
    game.press(Console::betPlus);
    EXPECT_EQ(bet(), highest);
    // Presses that come after the lowest bet is reached must change nothing: the bet ends at the
    // first denomination.
    for (int step = 0; step < 20; ++step) game.press(Console::betMinus);
    EXPECT_EQ(bet(), game.get<SlotRoom>()->model().roomSpinVO->console->denominations.front());
    EXPECT_EQ(text(game.told("AnalyticTrackingEvent_TRACK").front()["label"]), "increase");
    EXPECT_EQ(text(game.told("AnalyticTrackingEvent_TRACK").back()["label"]), "decrease");
}

TEST(HostedGameTest, StandsStillWhileTheHostWantsIt) {
    HostedGame game;
    auto& clock = game.program.loop().frameClock();
    game.write(R"({"id": 4711, "name": "Robin", "tokens": 50000, "paused": true})");
    game.until("pause", [&] { return clock.paused(); });
    game.press(Console::spin);
    EXPECT_TRUE(game.told("AdjustTokensEvent_PLACE_BET").empty());
    game.write(R"({"id": 4711, "name": "Robin", "tokens": 50000})");
    game.until("resume", [&] { return !clock.paused(); });
    game.spin();
    // Exactly one bet: the press made during the pause was dropped, not kept for later.
    EXPECT_EQ(game.told("AdjustTokensEvent_PLACE_BET").size(), 1u);
}

TEST(HostedGameTest, IsTakenOutOfAClassicRoomByTheHost) {
    HostedGame game(8101);
    EXPECT_FALSE(game.console().button(Console::gamble)->visible());
    int exits = 0;
    game.host->onQuit = [&] { ++exits; };
    auto* room = game.ui()->roomView();
    for (int press = 1; press <= 2; ++press) {
        game.program.click(*dynamic_cast<HUDView&>(*game.ui()->hudView()).backToLobby);
        game.until("exit", [&] { return exits == press; });
        // The button only asks the host. The view stays the same object while the host does
        // nothing, and a second press asks again.
        EXPECT_EQ(game.ui()->roomView(), room);
    }
    game.spin(); // the host has not done it
    EXPECT_EQ(game.told("GUIEvent_QUIT_GAME").size(), 2u);
}

TEST(HostedGameTest, IsAskedAboutARoundBeforeTheHostTakesHimOut) {
    HostedGame game(8202);
    int exits = 0;
    game.host->onQuit = [&] { ++exits; };
    game.spin();
    // The pushes follow the course of a round: the start is announced, the player is confirmed,
    // the countdown runs and play begins. Only then does leaving raise the question.
    game.next(R"({"push": "SB_Starting", "data": {"TriggeredBy": "Maximiliana", "pic": ""}})");
    game.wait(1);
    game.next(R"({"push": "SB_Confirmation", "data": {"Eligible": true}})");
    game.until("round", [&] { return game.get<PopupManager>()->onStage() > 0; });
    game.next(R"({"push": "SB_RoundBeginTimer", "data": {"timeleft": 3, "teamname": "Blue"}})");
    game.wait(1);
    game.next(R"({"push": "SB_GamePlayStarts", "data": {"jackpot": 10000, "timer": 90}})");
    game.until("play", [&] { return game.console().activated() && game.get<PopupManager>()->onStage() == 0; });
    for (bool leaves : {false, true}) {
        game.wait(0.2);
        game.program.click(*dynamic_cast<HUDView&>(*game.ui()->hudView()).backToLobby);
        game.until("question", [&] { return !game.all<PopupSocialBonusLobbyWarn>().empty(); });
        game.wait(1);
        // In the second pass this also shows that the first answer, an empty one, did not take him
        // out.
        EXPECT_EQ(exits, 0);
        game.all<PopupSocialBonusLobbyWarn>()[0]->close(std::string(leaves ? PopupSocialBonusLobbyWarn::LEAVE : ""));
    }
    game.until("exit", [&] { return exits == 1; });
}

// Killed while the reels turn: when the server may or may not have heard of the spin, and when it has told the outcome.
TEST(HostedGameTest, LosesNoTokenWhenItIsKilled) {
    HostedGame game;
    for (bool isPlayed : {false, true}) {
        int answers = 0;
        game.count(ActionGetSpinData::SPIN_RESPONSE, answers);
        auto before = game.host->tokens();
        game.press(Console::spin);
        // The bet is taken from the host's tokens on the press itself, with no wait for the
        // server's answer.
        EXPECT_LT(game.host->tokens(), before);
        if (isPlayed) game.until("answer", [&] { return answers > 0; });
        game.startAgain();
        // Whether or not the server knows of the spin, the three balances have to agree after the
        // restart. Which amount they agree on is left open, as it depends on the moment of the
        // cut.
        EXPECT_EQ(game.player().coins(), game.serversCoins());
        EXPECT_EQ(game.host->tokens(), game.serversCoins());
    }
}

} // namespace
} // namespace zumo
