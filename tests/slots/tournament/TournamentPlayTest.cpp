/*
 * Plays whole contests through the client's screens and checks what the player sees against what
 * the server keeps. A test usually queues instructions with next(), which shape answers, pushes or
 * the state of a contest, then taps or dispatches an event, and waits with until() before it looks
 * at anything. The instruction has to be queued before the action that it is meant for. The
 * fixture's helpers build on one another: openRooms() leads to the kinds of contests, openRules()
 * to the rules of one, and untilPlaying() ends the way into its machine. Sums start from a purse
 * of 25000 coins.
 */
#include "runtime/core/Errand.h"
#include "runtime/vector/TextField.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusGame.h"
#include "slots/buddy/BuddyPopup.h"
#include "slots/core/Formats.h"
#include "slots/popups/PopupPlaques.h"
#include "slots/room/LeaveRoom.h"
#include "slots/shell/LoadingScreens.h"
#include "slots/store/PopupBuyCoins.h"
#include "slots/tournament/PopupTournament.h"
#include "slots/tournament/TournamentLeaderBoard.h"
#include "slots/tournament/TournamentLobby.h"
#include "slots/tournament/TournamentRoom.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

constexpr const char* fruits = "7101"; // costs 1000, gives 400 credits, 10 a spin
// Entering takes 5000 coins and gives 500 credits, again 10 a spin: the tests expect 20000 coins
// after the first entry and 490 credits after one spin.
constexpr const char* pools = "7205";  // its machine has bonus games

/// A guest who takes part in contests, from their lobby to his prize.
class TournamentPlayTest : public testing::Test, protected PlayedGame {
protected:
    // The level is queued before the login, because it has to be in the answer to a User.get that
    // is still to come.
    TournamentPlayTest() : PlayedGame(tests::pack) {
        raise();
        logIn();
        program.setFrameRate(20);
    }

    // Gives null while no part of that name is on the stage, which is why callers wait for a part
    // before they use it.
    vec::DisplayObject* part(std::string_view name) const {
        return ui()->viewPort().flashDisplaysContainer->find(name);
    }
    // Hides PlayedGame::press, so the console's buttons need the qualified name. The part is
    // looked up again after the pause instead of being kept from the first look, as the screen may
    // have changed in between.
    void press(std::string_view name) {
        until(name, [&] { return part(name) != nullptr; });
        wait(0.3); // what is tapped at once in the same place is not heard
        program.click(part(name)->boundsIn(ui()->viewPort().nativeStage()).center());
        wait(0.1);
    }
    // Tells popups apart by their class, where PopupManager::onStage() gives no more than their
    // number.
    template<class Popup>
    bool isOpen() const {
        auto* stage = ui()->viewPort().popupContainer.get();
        std::vector<Popup*> found;
        collect(*stage, found);
        return !found.empty();
    }
    // Takes the first visible part whose id ends in "_btn". The result is null when a tile has
    // none yet, so openRooms() waits for a button before it dereferences one.
    Animation* buttonOf(LobbyRoomView& tile) {
        std::vector<Animation*> parts;
        collect(tile, parts);
        auto isButton = [](auto* part) { return part->id().ends_with("_btn") && part->visible(); };
        auto button = std::ranges::find_if(parts, isButton);
        return button == parts.end() ? nullptr : *button;
    }
    /// The tile of a room, when the player sees it.
    TournamentRoomView* tile(std::string_view id) {
        // A tile may itself be visible on a page that is hidden, so the page two levels up is
        // asked too. Without that, a room would still count as seen after the player has gone back
        // to the kinds.
        for (auto* tile : all<TournamentRoomView>())
            if (text(tile->room["id"]) == id && tile->visible() && tile->parent()->parent()->visible()) return tile;
        return nullptr;
    }
    void openRooms() {
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::CHANGE_LOBBY, "2");
        // A popup may or may not lie over the lobby. The check comes first because press() waits
        // for its part, and would wait in vain where there is nothing to close.
        if (isOpen<PopupTournamentHelp>() || get<PopupManager>()->onStage()) press("close_btn");
        until("kinds of contests", [&] {
            auto kinds = all<TournamentModeView>();
            return !kinds.empty() && kinds[0]->showsPicture() && buttonOf(*kinds[0]);
        });
        wait(1);
        program.click(*buttonOf(*all<TournamentModeView>()[0]));
    }
    void openRules(std::string_view id) {
        // The mode decides whether the room is offered as new or to be resumed, so the tap waits
        // until it is known.
        until("its tile", [&] {
            auto* room = tile(id);
            return room && room->showsPicture() && room->tournamentBtnMode() != TournamentRoomView::unknown;
        });
        program.click(*buttonOf(*tile(id)));
        // The wait is for play_btn even when goOn() taps resume_btn next, so that name has to be
        // found in both forms of the rules.
        until("rules", [&] { return part("play_btn") != nullptr; });
    }
    void untilPlaying() {
        // The order of the conditions matters: the room view is tested for null before it is used,
        // and a console must exist before it is asked whether it is activated. An open popup also
        // counts as not playing yet.
        until("contest", [&] {
            return ui()->roomView() && ui()->roomView()->visible() && !all<TournamentConsole>().empty() &&
                   console().activated() && get<PopupManager>()->onStage() == 0;
        });
    }
    void enterContest(std::string_view id) {
        openRooms();
        openRules(id);
        press("play_btn");
        untilPlaying();
    }
    std::string shows(int text) { return console().text(text).text(); }
    // Asks the server itself, so that a purse which is right on the screen but wrong in the books
    // is noticed.
    std::int64_t serversCoins() { return whole(ask("User.get")["userinfo"]["coins"]); }
    // The numbers behind the console, while shows() reads the text that is drawn on it. The two
    // are compared with different things: numbers with numbers, text with formatted text.
    const TournamentConsoleVO& figures() const { return get<SlotTournament>()->console(); }
    void untilOver() {
        until("end of the contest", [&] { return part("play_again_btn") != nullptr; });
    }
    void goOn(std::string_view id) {
        // Works just for a contest that he has entered and left, since resume_btn is what
        // continues a place already paid for.
        openRules(id);
        press("resume_btn");
    }
    /// He is a beginner otherwise.
    void raise() { next(R"({"call": "User.get", "answer": {"userinfo": {"level": "9"}}})"); }
    /// The game dies, and with it the server that it has started.
    void kill() {
        // The old server stops before the game restarts, and the new one runs before the login
        // needs it. The level is queued again ahead of that login, as in the constructor.
        server.stop();
        bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
        server.start();
        raise();
        logInAgain();
    }
    // Reads the first entry of the list, so a contest must be pending. Once the last credit is
    // played the list is empty, though the contest still counts as entered.
    std::int64_t serversScore() { return whole(ask("Tournament.getPendingTournaments")["data"][0]["score"]); }
};

TEST_F(TournamentPlayTest, HePaysThePriceAndNothingElseAndCanPlayAgain) {
    enterContest(fruits);
    // 25000 less the price of 1000. The spins below are paid with credits, so this sum must not
    // move again until he enters a second time.
    EXPECT_EQ(player().coins(), 24000);
    EXPECT_EQ(shows(TournamentConsole::credits), "400");
    // The listener notes which contest a spin is reported for. Starting from 0 lets the test tell
    // a report without a number, or no report, from a right one.
    std::int64_t won = 0, reportedFor = 0;
    bus().addListener(VerticaAnalyticsEvent::VERTICA_EVENT, game.get(), [&](Event& event) {
        auto& report = dynamic_cast<VerticaAnalyticsEvent&>(event);
        if (report.code == VerticaAnalyticsEvent::ROOM_SPIN) reportedFor = whole(report.data()["social_game_id"]);
    });
    for (int spins = 1; spins <= 3; ++spins) {
        next(R"({"call": "Tournament.machineSpin", "stops": [0, 0, 0, 0, 0]})");
        spin();
        // Wins go to the score and not to the credits: three spins leave 400 - 30 = 370 credits,
        // whatever the reels have brought.
        won += whole(get<SlotRoom>()->model().roomSpinVO->console->win);
        EXPECT_EQ(shows(TournamentConsole::credits), std::to_string(400 - 10 * spins));
        EXPECT_EQ(shows(TournamentConsole::score), formatUint(won));
    }
    EXPECT_EQ(player().coins(), 24000);
    EXPECT_NE(reportedFor, 0);
    EXPECT_EQ(reportedFor, get<SlotTournament>()->phpVO().instanceID);
    // The standings reach the client separately from the answer to the spin, so his score there
    // has to be waited for.
    until("his score in the standings", [&] {
        auto* standings = get<SlotTournament>()->leaderBoard();
        return standings && standings->currentPlayer->score == won;
    });
    EXPECT_EQ(shows(TournamentConsole::time).size(), 8u);

    bus().dispatch<JoinRoomEvent>(JoinRoomEvent::JOIN, fruits); // its rules once more
    until("rules", [&] { return part("play_btn") != nullptr; });
    // The contest ends while its rules lie open over the machine, and the end must still be told.
    next(R"({"tournament": "7101", "left": 0})");
    untilOver();
    press("play_again_btn");
    until("rules", [&] { return part("tournamentRules") != nullptr; });
    EXPECT_EQ(dynamic_cast<vec::Clip&>(*part("tournamentRules")).currentFrame(), 1) << "nothing to resume";
    press("play_btn");
    untilPlaying();
    // The old machine may still be on the stage beside the new one, so the number of views has to
    // come down to one before the figures are read.
    until("a fresh machine", [&] { return all<SlotMachineView>().size() == 1; });
    EXPECT_EQ(player().coins(), 23000);
    EXPECT_EQ(shows(TournamentConsole::credits), "400");
    EXPECT_EQ(shows(TournamentConsole::score), "0");
    spin();
    EXPECT_EQ(shows(TournamentConsole::credits), "390");

    // His place waits for him, and the machine itself is played for coins as ever.
    leave();
    // Leaving ends the contest for the client but not his place in it: the tile offers to resume,
    // and the 390 credits are still there without a second payment.
    EXPECT_FALSE(get<SlotTournament>()->isTournamentActive());
    until("his place", [&] {
        auto* room = tile(fruits);
        return room && room->tournamentBtnMode() == TournamentRoomView::resume;
    });
    goOn(fruits);
    untilPlaying();
    EXPECT_EQ(shows(TournamentConsole::credits), "390");
    leave();
    // An ordinary machine must show nothing of the contest's console, and the purse must be the
    // same on both sides: 25000 less two entries of 1000.
    enter("101");
    EXPECT_TRUE(all<TournamentConsole>().empty());
    EXPECT_EQ(player().coins(), serversCoins());
    EXPECT_EQ(player().coins(), 23000);
}

TEST_F(TournamentPlayTest, TheHouseLeadsFromTheRoomsBackToTheKinds) {
    openRooms();
    until("its rooms", [&] { return tile(fruits) != nullptr; });
    auto& house = *dynamic_cast<HUDView&>(*ui()->hudView()).backToLobby;
    program.click(house);
    // tile() looks at the page as well as at the tile, so null here means that the rooms are out
    // of sight, and the next check means that the kinds are back.
    EXPECT_EQ(tile(fruits), nullptr);
    EXPECT_TRUE(all<TournamentModeView>()[0]->parent()->parent()->visible());
}

TEST_F(TournamentPlayTest, RivalsTakeTheirFacesAlongWhenRanksChange) {
    enterContest(fruits);
    // Lists the texture in every visible row from top to bottom, with null for a row whose picture
    // has not come yet. Comparing addresses shows whether a row has the very same picture as
    // before.
    auto faces = [&] {
        std::vector<const Texture*> shown;
        for (auto* row : all<LeaderBoardPlayer>())
            for (auto& part : row->children())
                if (auto* face = dynamic_cast<PictureHolder*>(part.get()); face && row->visible())
                    shown.push_back(face->children().empty() ? nullptr
                                                             : &*dynamic_cast<Image&>(*face->children()[0]).texture());
        return shown;
    };
    until("all faces", [&] { return faces().size() == 6 && std::ranges::count(faces(), nullptr) == 0; });
    const auto before = faces();
    // The second rival gets more than the first, 50000 against 40000, so the two change places.
    for (auto [place, score] : {std::pair(0, 40000), std::pair(1, 50000)}) // so that nobody else comes between them
        next(fmt::format(R"({{"tournament": "7101", "regular": "{}", "score": {}}})",
                         get<SlotTournament>()->leaderBoard()->topPlayers[place]->userID, score));
    until("another leader", [&] { return get<SlotTournament>()->leaderBoard()->topPlayers[0]->score == 50000; });
    // The pictures must have swapped with the ranks. Rows that kept their pictures would show one
    // player's face beside the other's name.
    EXPECT_EQ(faces()[0], before[1]);
    EXPECT_EQ(faces()[1], before[0]);
}

TEST_F(TournamentPlayTest, AJoinWhoseAnswerIsLostTwiceIsPaidOnce) {
    openRooms();
    openRules(fruits);
    // Two answers are dropped, so the client has to ask a third time. The server must know the
    // repeated request again: a payment for each would leave 22000 coins instead of 24000.
    for (int i = 0; i < 2; ++i) next(R"({"call": "JoinTournamentRoom", "drop": true})");
    press("play_btn");
    untilPlaying();
    EXPECT_EQ(player().coins(), 24000);
    EXPECT_EQ(serversCoins(), 24000);
}

TEST_F(TournamentPlayTest, LateStopsOfOneSpinDoNotStopTheNext) {
    enterContest(fruits);
    spin();
    // These stops belong to a spin that is already finished. The question after them is a round
    // trip, so they have reached the client before the next spin starts.
    next(R"({"push": "Machine_StopPositions", "data": {"positions": [3, 3, 3, 3, 3]}})");
    ask("User.get"); // behind them
    int stops = 0;
    count(SlotMachineEvent::STOP_SPIN, stops);
    // The answer is held back so that the reels can get their stops from the push alone, while the
    // spin is still waiting.
    next(R"({"call": "Tournament.machineSpin", "delay": 1000})");
    const auto answer = Errand::begin();
    PlayedGame::press(Console::spin);
    next(R"({"push": "Machine_StopPositions", "data": {"positions": [5, 5, 5, 5, 5]}})");
    until("stops of this spin", [&] { return stops > 0; });
    // A 3 here would mean that the late stops were kept and used for the wrong spin.
    EXPECT_EQ(get<SlotRoom>()->machines().main()->stopPositions()[0], 5);
    // The delayed answer is still on its way, so the spin is played out before the test ends.
    finishSpin();
}

TEST_F(TournamentPlayTest, WhenTimeRunsOutItIsOverWhateverHePlays) {
    enterContest(pools);
    // What is left after the first entry. Each round ends one contest and pays for another, so the
    // purse goes 15000, 10000, 5000.
    std::int64_t coins = 20000;
    // The empty string stands for a plain spin that is cut off while it runs. The other two are
    // cut off within a bonus game.
    for (std::string bonus : {"", "8", "6"}) {
        if (!bonus.empty())
            next(fmt::format(R"({{"call": "Tournament.machineSpin", "bonus": "{}", "spins": 3}})", bonus));
        PlayedGame::press(Console::spin);
        if (!bonus.empty())
            until("bonus game", [&] {
                // The taps go on while waiting, as the way into the bonus game may need one.
                program.click({640, 644});
                return !all<BonusGame>().empty() && all<BonusGame>()[0]->visible();
            });
        next(R"({"tournament": "7205", "left": 0})");
        untilOver();
        // The end has to clear the bonus game away and leave a single popup, its own.
        EXPECT_TRUE(all<BonusGame>().empty()) << bonus;
        EXPECT_EQ(get<PopupManager>()->onStage(), 1u) << bonus;
        press("play_again_btn");
        press("play_btn");
        untilPlaying();
        EXPECT_EQ(player().coins(), coins -= 5000) << bonus;
        // The stops are dictated because a bonus game won by chance would keep this spin from
        // ending by itself. One spin of the new contest then leaves 500 - 10 = 490.
        next(R"({"call": "Tournament.machineSpin", "stops": [1, 2, 3, 4, 5]})"); // no bonus game
        spin();
        EXPECT_EQ(figures().pendingCredits, 490) << bonus;
    }
}

TEST_F(TournamentPlayTest, WithTheLastCreditItIsOverWhenTheSpinIs) {
    enterContest(fruits);
    while (figures().pendingCredits > 10) spin();
    // The loop leaves 10 credits, the price of one more spin. This one is pressed and not awaited,
    // so that the moment with no credits and turning reels can be looked at.
    PlayedGame::press(Console::spin);
    wait(0.2);
    EXPECT_EQ(shows(TournamentConsole::credits), "0");
    // Credits of 0 are not yet the end: the last spin may still win, so the popup has to wait
    // until the reels are done.
    EXPECT_EQ(get<PopupManager>()->onStage(), 0u);
    untilOver();
    EXPECT_EQ(dynamic_cast<vec::Clip&>(*part("tournamentEnd")).currentFrame(), 2) << "the others play on";
    EXPECT_EQ(shows(TournamentConsole::score), formatUint(get<SlotTournament>()->completeVO().score));
    EXPECT_EQ(player().coins(), 24000);
    // The server still counts the contest as entered but lists nothing to go on with, since no
    // credits are left.
    const auto pending = ask("Tournament.getPendingTournaments");
    EXPECT_EQ(text(pending["count"]), "1") << "he has entered, and it goes on";
    EXPECT_TRUE(pending["data"].empty());
}

TEST_F(TournamentPlayTest, ABonusGameThatAutoSpinWinsWithTheLastCreditEndsByItself) {
    enterContest(pools);
    // Sets the credits to the price of one spin instead of playing 49 of them, so that the spin
    // which wins the bonus game is also the last.
    get<SlotTournament>()->setCredits(10);
    next(R"({"call": "Tournament.machineSpin", "bonus": "7", "spins": 1})");
    bus().dispatch<ConsoleEvent>(ConsoleEvent::GO_ON);
    until("bonus game", [&] { return !all<BonusGame>().empty() && all<BonusGame>()[0]->visible(); });
    // The taps stop as soon as the free spins have begun. From there nothing is touched, so the
    // game must find its way back to the room alone.
    until("free spin", [&] {
        program.click({640, 590}); // one of the clams
        return !all<BonusFreeSpinConsole>().empty();
    });
    until("room", [&] { return all<BonusGame>().empty(); });
}

TEST_F(TournamentPlayTest, ALostLineLeadsToTheLobbyAndBack) {
    enterContest(fruits);
    spin();
    // Kept before the line is cut, so that the contest can be compared after it is resumed. The
    // spin has left 390 credits, and neither these nor the coins may change by coming back.
    const auto score = figures().score;
    next(R"({"hangUp": true})");
    until("the news", [&] { return part("btn_1") != nullptr; });
    EXPECT_EQ(dynamic_cast<vec::TextField&>(*part("txt_1")).text(), "Server Error");
    press("btn_1");
    untilLobby();
    until("his place", [&] {
        auto* room = tile(fruits);
        return room && room->tournamentBtnMode() == TournamentRoomView::resume;
    });
    goOn(fruits);
    untilPlaying();
    EXPECT_EQ(figures().pendingCredits, 390);
    EXPECT_EQ(figures().score, score);
    EXPECT_EQ(player().coins(), 24000);
}

TEST_F(TournamentPlayTest, ASpinWithoutAnAnswerIsNoLostLine) {
    enterContest(fruits);
    next(R"({"call": "Tournament.machineSpin", "drop": true})");
    PlayedGame::press(Console::spin);
    until("the news", [&] { return part("btn_1") != nullptr; });
    // The wording sets this case apart from a cut connection, which says "Server Error". Both lead
    // to the lobby by the same button.
    EXPECT_EQ(dynamic_cast<vec::TextField&>(*part("txt_2")).text(), "Server No Response - Time Out");
    press("btn_1");
    untilLobby();
}

TEST_F(TournamentPlayTest, WhatHeHasWonIsHisWhenTheGameDiesInABonusGame) {
    enterContest(pools);
    next(R"({"call": "Tournament.machineSpin", "stops": [1, 2, 3, 4, 5]})");
    spin();
    // The plain spin has left 490. A bonus spin takes 10 more, so 480 is expected the first time
    // and 470 the second; resuming after the crash must not charge the spin again.
    for (int credits = 480; std::string bonus : {"8", "6"}) {
        SCOPED_TRACE(bonus);
        next(fmt::format(R"({{"call": "Tournament.machineSpin", "bonus": "{}", "spins": 3}})", bonus));
        PlayedGame::press(Console::spin);
        until("bonus game", [&] { return !all<BonusGame>().empty(); });
        kill();
        openRooms();
        goOn(pools);
        until("bonus game", [&] { return !all<BonusGame>().empty(); });
        until("its end", [&] {
            // Each round of the wait taps every place where one of the two bonus games may want an
            // answer, so the loop needn't know which game it is in or how far it has got.
            for (Point thing : {Point{905, 470}, {560, 455}, {345, 410}, {640, 590}, {640, 620}, {640, 644}})
                program.click(thing);
            return all<BonusGame>().empty();
        });
        finishSpin();
        EXPECT_EQ(figures().pendingCredits, credits);
        EXPECT_GT(figures().score, 0);
        // Both sides must agree on the score, as the win was interrupted between the server's
        // answer and its showing.
        EXPECT_EQ(figures().score, serversScore());
        credits -= 10;
    }
    EXPECT_EQ(player().coins(), 20000);
}

TEST_F(TournamentPlayTest, AnEndThatComesInTheBackgroundIsToldOnceOnReturn) {
    enterContest(fruits);
    spin();
    bus().dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::DEACTIVATE);
    next(R"({"tournament": "7101", "left": 0})");
    // The client learns of the end while it is in the background, but must not open a popup before
    // it is active again.
    until("the end", [&] { return get<SlotTournament>()->isTournamentCompleted(); });
    EXPECT_EQ(get<PopupManager>()->onStage(), 0u);
    bus().dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::ACTIVATE);
    untilOver();
    // Time for a second popup to appear, if the end were told once on arrival and again on return.
    wait(3);
    EXPECT_EQ(get<PopupManager>()->onStage(), 1u);
    press("close_btn");
    untilLobby();
}

TEST_F(TournamentPlayTest, WhatIsOverMeanwhileCannotBeGoneOnWith) {
    enterContest(fruits);
    spin();
    const auto score = figures().score;
    leave();
    openRules(fruits);
    // The rules are already open and still offer to resume, so the tap below asks for something
    // that has just ended. It must lead to the result with his score, not into the machine.
    next(R"({"tournament": "7101", "left": 0})");
    wait(2);
    press("resume_btn");
    untilOver();
    EXPECT_EQ(dynamic_cast<vec::TextField&>(*part("score")).text(), formatUint(score));
    // With the contest over, his place is gone and the tile offers a new entry. The price is taken
    // when he plays again and not before.
    EXPECT_EQ(tile(fruits)->tournamentBtnMode(), TournamentRoomView::select);
    EXPECT_EQ(player().coins(), 24000);
    press("play_again_btn");
    press("play_btn");
    untilPlaying();
    EXPECT_EQ(player().coins(), 23000);
    EXPECT_EQ(shows(TournamentConsole::credits), "400");
}

TEST_F(TournamentPlayTest, WhoHasTooFewCoinsMayBuySomeAndWhoHasJustEnoughPlays) {
    openRooms();
    // One coin below the price and exactly the price. The first round ends in advice, the second
    // leaves the loop with the contest starting.
    for (int coins : {999, 1000}) {
        next(fmt::format(R"({{"players": {{"coins": {}}}}})", coins));
        enter("101"); // where he is told
        leave();
        openRules(fruits);
        press("play_btn");
        if (coins == 1000) break;
        for (auto* answer : {"close_btn", "btn_1"}) {
            until("advice", [&] { return !all<PopupPlaquesView>().empty(); });
            wait(1);
            // The answers are looked up within the plaque itself, because part() searches the
            // whole stage, where the rules may have a close_btn too.
            auto& art = *all<PopupPlaquesView>()[0]->flashContent();
            program.click(art.find(answer)->boundsIn(ui()->viewPort().nativeStage()).center());
            until("his answer", [&] { return all<PopupPlaquesView>().empty(); });
            // The comparison goes through std::string, since two const char* would be compared by
            // address.
            EXPECT_EQ(isOpen<PopupBuyCoins>(), answer == std::string("btn_1"));
            // Closing the advice leaves the rules open, so he can try again and get the same
            // advice for the second answer.
            if (answer == std::string("close_btn")) press("play_btn");
        }
        get<PopupManager>()->closeAllPopups();
        EXPECT_EQ(player().coins(), 999);
    }
    untilPlaying();
    // 1000 - 1000 = 0: an empty purse is no hindrance, as the spins cost credits.
    EXPECT_EQ(player().coins(), 0);
    spin();
    EXPECT_EQ(figures().pendingCredits, 390);
}

TEST_F(TournamentPlayTest, TheLastSpinGoesWithTheCreditsThatAreLeft) {
    enterContest(fruits);
    for (int credits : {5, 0}) { // a server may tell nothing of the last
        next(fmt::format(R"({{"call": "Tournament.machineSpin", "answer": {{"pending_credits": {}}}}})", credits));
        spin();
    }
    // The first answer sets the credits to 5. The second spin takes 10 of them, and its 0 is not
    // taken over as a balance, so 5 - 10 = -5 remains.
    EXPECT_EQ(figures().pendingCredits, -5);
    EXPECT_FALSE(console().button(Console::spin)->enabled());
    EXPECT_EQ(get<PopupManager>()->onStage(), 0u);
}

TEST_F(TournamentPlayTest, WhoReadsTheRulesInAMachineLeavesItBeforeHePays) {
    // Opens the rules over a machine that is still running. The last check makes sure that reading
    // them has not yet made him leave it.
    const auto invite = [this](const char* machine) {
        enter(machine);
        bus().dispatch<JoinRoomEvent>(JoinRoomEvent::JOIN, fruits); // as an operator's popup does
        until("rules", [&] { return part("play_btn") != nullptr; });
        EXPECT_EQ(get<SlotRoom>()->id(), machine);
    };
    invite("101");
    bool stays = true;
    bus().addListener(LeavingEvent::LEAVING, game.get(), [&](Event& event) {
        // hold() gives back a function that takes the decision, and false keeps him where he is.
        // The flag is captured by reference, so the test can let him go later.
        if (stays) dynamic_cast<LeavingEvent&>(event).hold()(false);
    });
    press("play_btn");
    press("close_btn");
    until("his machine", [&] { return get<PopupManager>()->onStage() == 0; });
    spin();
    // He was refused at the door of his own machine, so the contest must not have been paid for.
    EXPECT_EQ(player().coins(), serversCoins());
    stays = false;
    leave();

    // Whatever he plays there is no hindrance.
    const std::tuple<const char*, const char*, const char*> plays[] = {
        {"101", "Game.machineSpin", R"("stops": [1, 2, 3, 4, 5])"},
        {"205", "Game.machineSpin", R"("bonus": "6")"},
        {"211", "Game.machineSpin", R"("bonus": "19", "spins": 3)"},
        {"8101", "Game.spin", R"("stops": [1, 2, 3, 4, 5])"},
        {"8225", "Game.spin", R"("bonus": "13")"}};
    // The first round pays and the later ones resume, so a single entry serves all five: 390, 380,
    // 370, 360 and 350 credits.
    for (int credits = 390; auto [machine, call, result] : plays) {
        SCOPED_TRACE(machine);
        invite(machine);
        next(fmt::format(R"({{"call": "{}", {}}})", call, result));
        bus().dispatch<ConsoleEvent>(ConsoleEvent::GO_ON);
        const bool isGame = std::string_view(result).starts_with(R"("bonus)");
        if (isGame) until("bonus game", [&] { return !all<BonusGame>().empty(); });
        press(credits == 390 ? "play_btn" : "resume_btn");
        untilPlaying();
        // Changing from a machine to the contest must not leave a loading screen behind.
        EXPECT_TRUE(all<LobbyLoadingScreen>().empty());
        spin();
        EXPECT_EQ(figures().pendingCredits, credits);
        EXPECT_EQ(player().coins(), serversCoins());
        credits -= 10;
        leave();
    }

    invite("101");
    // The client still believes in its old balance and lets him go, so the refusal comes from the
    // server after he has left the machine. He has to end in the lobby with a reason, not on a
    // loading screen.
    next(R"({"players": {"coins": 999}})"); // he has spent the others elsewhere
    press("play_btn");
    untilLobby();
    until("the reason", [&] { return !all<PopupPlaquesView>().empty(); });
    get<PopupManager>()->closeAllPopups();
    EXPECT_EQ(player().coins(), 999);
    EXPECT_TRUE(all<LobbyLoadingScreen>().empty());
}

TEST_F(TournamentPlayTest, WhoIsNotLetInHearsWhy) {
    openRooms();
    auto untilSaid = [this](const char* news) {
        until(news, [&] {
            auto* field = dynamic_cast<vec::TextField*>(part("txt_2"));
            return field && field->text() == news;
        });
        // Takes the popup away, so that the next wait can't be met by news that is still standing
        // there.
        get<PopupManager>()->interruptActivePopup();
    };
    next(R"({"stranger": 0})"); // others tell less
    openRules(fruits);
    press("play_btn");
    // He must have paid and got his place before the clock is moved on. Otherwise 25000 coins at
    // the end would not prove that anything was given back.
    until("his place", [this] { return get<SlotTournament>()->phpVO().userTournamentID > 0; });
    next(R"({"advance": 600})"); // so long takes his way to the machine
    untilSaid("This tournament could not wait for you any longer. You have your coins back.");
    EXPECT_EQ(player().coins(), 25000);
    untilLobby();
    next(R"({"stranger": 1})");

    openRules(fruits);
    next(R"({"players": {"coins": 999}})"); // he has spent the others elsewhere
    press("play_btn");
    untilSaid("This tournament costs 1,000 coins.");
    EXPECT_EQ(player().coins(), 999);
}

TEST_F(TournamentPlayTest, AMachineThatCannotBeHadAgainLeadsToTheLobby) {
    enterContest(fruits);
    next(R"({"tournament": "7101", "left": 0})");
    untilOver();
    press("play_again_btn");
    // The join succeeds and is paid for, and then the machine fails to load. Resuming must use
    // that paid place, so the purse stays at 23000 and not 22000.
    next(R"({"call": "Tournament.machineLoad", "err": 1})");
    press("play_btn");
    until("the news", [&] { return part("btn_1") != nullptr; });
    press("btn_1");
    untilLobby();
    goOn(fruits);
    untilPlaying();
    EXPECT_EQ(shows(TournamentConsole::credits), "400");
    EXPECT_EQ(player().coins(), 23000);
    EXPECT_EQ(serversCoins(), 23000);
}

TEST_F(TournamentPlayTest, WhatIsOverWhileHeIsInTheLobbyCountsNoLonger) {
    enterContest(fruits);
    next(R"({"tournament": "7101", "left": 60})");
    leave();
    // Reads the first text of the bars in the lobby, or an empty string while there is none, so it
    // can be polled before they are built.
    const auto entered = [&] {
        std::vector<TextField*> texts;
        for (auto* bar : all<TournamentStatsBar>()) collect(*bar, texts);
        return texts.empty() ? "" : texts.front()->text();
    };
    until("his contest", [&] { return entered() == "1"; });
    // Moves the server's clock by just the 60 seconds that were left. The number must then fall
    // without his doing anything.
    next(R"({"advance": 60})");
    until("its end", [&] { return entered() == "0"; });
}

TEST_F(TournamentPlayTest, NobodyIsInvitedOrJoinedDuringOne) {
    enterContest(fruits);
    bus().dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, make<BuddyPopupParamVO>(BuddyPopupParamVO::USER_PROFILE));
    until("his profile", [&] { return part("inviteBtn") != nullptr; });
    EXPECT_FALSE(part("inviteBtn")->visible());
    get<PopupManager>()->interruptActivePopup();
    next(R"({"regular": "1002", "plays": "102"})");
    auto somebody = make<Friend>();
    somebody->setListData(Value::record({{"user_id", "1002"}, {"name", "Jack"}, {"is_online", 1}}));
    bus().dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW,
                                    make<BuddyPopupParamVO>(BuddyPopupParamVO::OTHERS_PROFILE, somebody));
    // What the other player does arrives after the popup has opened. Only then does a disabled
    // button mean that joining is refused, and not that there is nobody to join.
    until("his machine", [&] {
        auto* field = dynamic_cast<vec::TextField*>(part("fieldGameStatus"));
        return field && field->text().starts_with("Playing ");
    });
    EXPECT_FALSE(dynamic_cast<vec::Clip&>(*part("joinBtn")).enabled());
}

TEST_F(TournamentPlayTest, APrizeIsCollectedOnceFromTheHistory) {
    enterContest(fruits);
    // Sixty rivals with a score of -1 fill the places below him, so that even a score of 0 ranks
    // above them and wins a prize.
    for (int id = 1001; id <= 1060; ++id)
        next(fmt::format(R"({{"tournament": "7101", "regular": "{}", "score": -1}})", id));
    spin();
    next(R"({"tournament": "7101", "left": 0})");
    untilOver();
    const auto outcome = dynamic_cast<vec::TextField&>(*part("outcome")).text();
    EXPECT_TRUE(outcome.starts_with("If you won a prize")) << outcome;
    press("close_btn");
    untilLobby();
    until("the bar", [&] { return !all<TournamentStatsBar>().empty(); });
    // The first request for the history fails. After the news is closed, a second tap must ask
    // again and show the row.
    next(R"({"call": "Tournament.myStats", "err": 1})");
    program.click(*all<TournamentStatsBar>().back()->history);
    press("btn_1"); // of the news that it can't be had
    until("the lobby", [&] { return get<PopupManager>()->onStage() == 0; });
    program.click(*all<TournamentStatsBar>().back()->history);
    until("its row", [&] { return part("roomname_txt") != nullptr; });
    EXPECT_EQ(dynamic_cast<vec::TextField&>(*part("roomname_txt")).text(), "Neon Fruits");
    press("collect_btn");
    // 24000 after the entry and 5000 for the prize. The server is asked as well, so the sum is not
    // just the client's own addition.
    until("the prize", [&] { return player().coins() == 29000; });
    EXPECT_EQ(serversCoins(), 29000);
}

} // namespace
} // namespace zumo
