/*
 * Lets popups, purchases, new levels, challenges and orders from an administrator run into spins,
 * bonus games and the way out, and checks that none of them blocks another for good. The server is
 * told beforehand how to answer or how long to wait, so that the meeting falls at a known moment.
 * The fixture counts spins and receipts from the start, and closeAll() plays a person who clicks
 * away whatever is in front. Many tests end by asking whether the way out is open and whether the
 * model's coins equal the server's.
 */
#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusGame.h"
#include "slots/bonus/BonusPopups.h"
#include "slots/core/RoomEvents.h"
#include "slots/operator/PopupSalesAndMessages.h"
#include "slots/popups/PopupOptions.h"
#include "slots/promotions/SpecialEvents.h"
#include "slots/room/SpinEvents.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/store/StoreEvents.h"
#include "tests/Paths.h"
#include "tests/server/Seasons.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// Popups, spins, bonus games and the way out, each in the midst of the others.
class MeetingsTest : public testing::Test, protected PlayedGame {
protected:
    MeetingsTest() : PlayedGame(tests::pack, 1280, 800, true) {
        logIn();
        wait(1);
        program.setFrameRate(20);
        next(R"({"players": {"level": 3, "coins": 100000}})");
        // This counts automatic spins too, which is how the tests see whether auto-spin goes on.
        // The counters are attached in the constructor so that they miss nothing.
        count(SpinEvent::CLICK, clicks);
        count(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS, receipts);
    }
    /// The operator has something for this moment.
    void prepare(const char* moment) {
        get<AdminPopups>()->insertAdminpopup(Value::list(
            {Value::record({{"popup_id", "more-machines"}, {"displayon", moment}, {"frequency", 1}, {"dynamic", 1}})}));
    }
    std::size_t open() { return all<PopupSalesAndMessages>().size(); }
    // The button in the top bar and WayOut each have a say, and both must allow it. at(0) throws
    // if there is no top bar.
    bool mayLeave() { return all<HUDView>().at(0)->backToLobbyEnabled() && get<WayOut>()->isOffered(); }
    void playBonus() {
        until("bonus game", [&] { return !all<BonusGame>().empty(); });
        // The click stands inside the condition and is therefore repeated on every check until the
        // free spins have their console.
        until("free spins", [&] {
            program.click({640, 644});
            return !all<BonusFreeSpinConsole>().empty();
        });
    }

    /// He pays, and does not wait for what he has paid for.
    void buyCoins() {
        auto slot = [this] { return ui()->viewPort().flashDisplaysContainer->find("slot_0"); };
        program.click({1145, 50});
        until("store", [&] { return slot() != nullptr; });
        wait(1);
        program.click(slot()->boundsIn(ui()->viewPort().nativeStage()).center());
        wait(0.1);
        // The store is closed a tenth of a second after the click on the pack, without waiting for
        // the receipt. expectTheServersCoins() catches up on that later.
        get<PopupManager>()->interruptActivePopup();
        ++purchases;
    }
    void expectTheServersCoins() {
        // closeAll() is called on each check, as a dialog may stand in the way; the comma passes
        // on just the comparison. The balances can be compared once there are as many receipts as
        // purchases.
        until("what he has paid for", [&] { return closeAll(), receipts == purchases; });
        EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
    }

    /// Answers whatever asks him something. Tells whether anything did.
    bool closeAll() {
        // During a bonus game its buttons are clicked at three possible heights; otherwise the
        // popups are closed by code.
        if (!all<BonusGame>().empty())
            for (double y : {440.0, 620.0, 644.0}) program.click({640, y});
        else
            get<PopupManager>()->closeAllPopups();
        // This is looked at after the clicks and the closing, so what has gone at once no longer
        // counts, while a bonus game that is still running does.
        return !all<BonusGame>().empty() || get<PopupManager>()->onStage() > 0;
    }

    // purchases is raised by buyCoins() and receipts by the event for a successful purchase; they
    // differ while something is still owed.
    int clicks = 0, purchases = 0, receipts = 0;
};

// The stake calls for an operator's popup, which must wait until the reels stand; automatic
// spinning must then wait until it is closed.
TEST_F(MeetingsTest, AutoSpinWaitsForWhoReadsAnOperatorsPopup) {
    enter("101");
    prepare("COIN_BALANCE_REDUCED"); // as with each stake
    // The answer takes 3 seconds and the popup is looked for after 2, so the reels are certain to
    // be turning still.
    next(R"({"call": "Game.machineSpin", "stops": [1, 2, 3, 4, 5], "delay": 3000})");
    auto at = console().button(Console::spin)->boundsIn(program.stage()).center();
    // The button is held down until the first spin begins; this long press is what starts
    // automatic spinning.
    program.press(at);
    until("spin", [&] { return clicks == 1; });
    program.release(at);
    wait(2);
    EXPECT_EQ(open(), 0u) << "the reels turn";
    until("popup", [&] { return open() == 1; });
    wait(10);
    EXPECT_EQ(open(), 1u);
    EXPECT_EQ(clicks, 1);
    all<PopupSalesAndMessages>()[0]->close();
    until("next spin", [&] { return clicks == 2; });
    press(Console::autoSpin);
    finishSpin();
    wait(5);
    // Two spins were counted before auto-spin was switched off, and five more seconds must not add
    // a third.
    EXPECT_EQ(clicks, 2);
    EXPECT_TRUE(mayLeave());
}

// The player has the settings open when the operator's popup is called for. It must stay back, but
// not be lost: it comes once the settings are closed.
TEST_F(MeetingsTest, WhatComesByItselfWaitsForWhatHeHasOpened) {
    prepare("BACK_TO_LOBBY");
    bus().dispatch<PopupRequest<PopupOptions>>(PopupCreateEvent::CREATE, make<PopupParamVO>(), true);
    bus().dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "BACK_TO_LOBBY", true);
    wait(1);
    EXPECT_EQ(open(), 0u);
    get<PopupManager>()->interruptActivePopup();
    until("popup", [&] { return open() == 1; });
}

// One popup is prepared for the stake and another is requested for immediate display during the
// free spins. Neither may show before the bonus game is over, and then they must come one at a
// time.
TEST_F(MeetingsTest, NothingComesOverFreeSpins) {
    enter("211");
    prepare("COIN_BALANCE_REDUCED");
    next(R"({"call": "Game.machineSpin", "bonus": "19", "spins": 3})");
    press(Console::spin);
    playBonus();
    // A new level would be told with a dialog, and a popup of the operator's wants to come up at once.
    bus().dispatch<PopupRequest<PopupSalesAndMessages>>(
        PopupCreateEvent::CREATE,
        make<PopupSalesAndMessagesParamVO>(Value::record({{"popup_id", "starter-chest"}, {"dynamic", 1}})), true);
    until("end of the bonus game", [&] {
        // These checks stand inside the condition, so they are made again on every look during the
        // game and not just at its end.
        EXPECT_EQ(open(), 0u);
        EXPECT_FALSE(mayLeave());
        for (double y : {644.0, 620.0}) program.click({640, y});
        return all<BonusGame>().empty();
    });
    for (int popup : {1, 2}) {
        until("popup", [&] { return open() == 1; });
        EXPECT_EQ(get<PopupManager>()->onStage(), 1u) << popup << ": one after the other";
        all<PopupSalesAndMessages>()[0]->close();
    }
    finishSpin();
    EXPECT_TRUE(mayLeave());
}

// The answer that ends the bonus game carries a popup and a challenge. Both must be acted on as if
// a spin's answer had brought them, the popup not before the bonus game has gone.
TEST_F(MeetingsTest, NewsAtTheEndOfABonusGameCountAsThoseOfASpin) {
    int challenges = 0;
    count(SpecialEventsEvent::CHALLENGE_COMPLETED, challenges);
    enter("211");
    next(R"({"call": "Game.machineSpin", "bonus": "19", "spins": 1})");
    next(R"({"call": "BonusGame.gameEnd", "answer": {
        "popup": [{"popup_id": "more-machines", "displayon": "IMMEDIATE", "frequency": 1, "dynamic": 1}],
        "special_data": [{"type": "challenge", "data": {"challenge_id": 1, "display_message": "Done!"}}]}})");
    press(Console::spin);
    playBonus();
    until("popup", [&] {
        // These clicks lead through the bonus game; the loop ends with them as soon as the popup
        // is open.
        for (double y : {644.0, 620.0}) program.click({640, y});
        return open() == 1;
    });
    EXPECT_TRUE(all<BonusGame>().empty());
    all<PopupSalesAndMessages>()[0]->close();
    finishSpin();
    EXPECT_EQ(challenges, 1);
}

// Both the challenge and the spin keep the way out closed. When the challenge is done with, the
// lock of the spin must still hold.
TEST_F(MeetingsTest, AFinishedChallengeDoesNotOpenTheWayOutOfTheNextSpin) {
    enter("101");
    bus().dispatch<SpecialEventsEvent>(SpecialEventsEvent::CHALLENGE_COMPLETED,
                                       Value::record({{"challenge_id", 1}, {"display_message", "Done!"}}));
    EXPECT_FALSE(mayLeave());
    // With an answer after 5 seconds the reels still turn at the check after 4, so by then it is
    // the spin that has to keep the way closed.
    next(R"({"call": "Game.machineSpin", "stops": [1, 2, 3, 4, 5], "delay": 5000})");
    press(Console::spin);
    wait(4);
    EXPECT_FALSE(mayLeave()) << "the coins have flown, the reels still turn";
    finishSpin();
    wait(2);
    EXPECT_TRUE(mayLeave());
}

TEST_F(MeetingsTest, WhoIsSentToTheLobbyDuringFreeSpinsHearsOfNoFailure) {
    enter("211");
    next(R"({"call": "Game.machineSpin", "bonus": "19", "spins": 20})");
    press(Console::spin);
    playBonus();
    // Counting starts anew here, so that dialogs from the start of the game do not matter. The
    // count must stay at 1: the administrator's message, and none about the game that was broken
    // off.
    dialogs = 0;
    next(R"({"administrator": {"message": "We close.", "action": "lobby"}})");
    until("message", [&] { return dialogs == 1; });
    EXPECT_TRUE(all<SlotsPopup>().at(0)->isOverAnother) << "the game below is darkened";
    get<PopupManager>()->closeAllPopups();
    untilLobby();
    wait(2);
    EXPECT_EQ(dialogs, 1);
}

// The bonus has been won, but its summary is still open when the player is sent away, in the
// second round with the price of another try on top. The coins must be credited in both cases.
TEST_F(MeetingsTest, WhoIsSentToTheLobbyBeforeASummaryIsClosedHasItsCoins) {
    // This local name hides the fixture's counter dialogs, which the other tests use.
    auto& dialogs = *ui()->viewPort().flashDisplaysContainer;
    for (bool isBuying : {false, true}) {
        enter("205");
        next(R"({"call": "Game.machineSpin", "bonus": "6"})");
        press(Console::spin);
        until("summary", [&] {
            // Clicks only while there is no summary, so that none of them hits a button on it.
            if (all<PopupBonusGameSummary>().empty()) program.click({640, 440});
            return dialogs.find("bonus_retry_mc") != nullptr;
        });
        wait(1);
        if (isBuying) {
            program.click(dialogs.find("bonus_retry_mc")->boundsIn(ui()->viewPort().nativeStage()).center());
            until("price", [&] { return dialogs.find("btn_2") != nullptr; });
        }
        bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK, true);
        untilLobby();
        EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
        EXPECT_FALSE(dialogs.find("bonus_retry_mc") || dialogs.find("btn_2")) << "nothing is sold there";
    }
}

// The experience is raised so far that the next spin brings a new level. The player is sent off
// while its dialog is open; the bonus must still be credited and LEVEL_UPDATED be told once.
TEST_F(MeetingsTest, WhoIsSentToTheLobbyFromANewLevelHasItsBonusAndHearsOfItsMachines) {
    int levels = 0;
    count(UserModelUpdatedEvent::LEVEL_UPDATED, levels);
    // The part txt_maxBet stands for the level's dialog, both when it is awaited and when it must
    // be gone.
    auto level = [&] { return ui()->viewPort().flashDisplaysContainer->find("txt_maxBet"); };
    enter("101");
    next(R"({"players": {"xp": 1000000}})");
    next(R"({"call": "Game.machineSpin", "stops": [1, 2, 3, 4, 5]})");
    press(Console::spin);
    until("new level", [&] { return level() != nullptr; });
    bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK, true);
    untilLobby();
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
    EXPECT_FALSE(level());
    EXPECT_EQ(levels, 1);
}

// Both orders come while the player is on the way into machine 101. The second must not be kept
// for later, or it would throw him out of 102, where he stays for 5 seconds.
TEST_F(MeetingsTest, TwoWordsOfTheAdministratorsSendHimOutOfOneMachineOnly) {
    // The administrator's words come over this connection, so it has to stand before they are
    // sent.
    until("line", [&] { return get<SmartFoxConnector>()->isConnected(); });
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "101");
    for (int i : {1, 2}) next(fmt::format(R"({{"administrator": {{"message": "{}", "action": "lobby"}}}})", i));
    until("both", [&] { return dialogs == 2; });
    get<PopupManager>()->closeAllPopups();
    untilLobby();
    enter("102");
    wait(5);
    EXPECT_EQ(dialogs, 2);
}

// spin is the name of the call with which this room spins; freeSpins and game are pieces of JSON
// that are added to the instruction for that call.
struct MeetingRoom {
    const char *id, *spin, *freeSpins, *game;
};
struct RoomMeetingsTest : MeetingsTest, testing::WithParamInterface<MeetingRoom> {};

/// Whatever comes into whatever he plays: in the end the room is his, the way out is open, and his coins are right.
TEST_P(RoomMeetingsTest, NothingLeavesADeadButtonOrALockedRoom) {
    // Six visitors meet four plays, which makes 24 rounds for each room. They run in one session,
    // so what one round leaves behind is carried into the next.
    const auto room = GetParam();
    next(fmt::format(R"({{"advance": {}}})", server::secondsToSeason(1)));
    // The function is called before the play begins. It is empty for the challenge and the heart,
    // as these come with the answer to the spin, out of the table news.
    const std::pair<const char*, std::function<void()>> visitors[] = {
        {"an operator's popup", [this] { prepare("COIN_BALANCE_REDUCED"); }},
        {"a new level", [this] { next(R"({"players": {"xp": 1000000}})"); }},
        {"a challenge", [] {}}, // with the answer
        {"a heart", [] {}},
        {"a purchase", [this] { buyCoins(); }},
        {"a gift",
         [this] { next(fmt::format(R"({{"regular": "1001", "does": "coins", "for": "{}"}})", player().id())); }}};
    const std::pair<const char*, const char*> plays[] = {{"auto-spin", R"("stops": [1, 2, 3, 4, 5])"},
                                                         {"free spins", room.freeSpins},
                                                         {"a bonus game", room.game},
                                                         {"the way out", ""}};
    const std::map<std::string, std::string> news{
        {"a challenge", R"({"type": "challenge", "data": {"challenge_id": 1, "display_message": "Done!"}})"},
        {"a heart", R"({"type": "puzzle_data",
                        "data": {"hearts_earned": 1, "hearts_count": 1, "text": "One more!", "seconds_to_display": 1}})"}};
    for (auto& [visitor, come] : visitors)
        for (auto& [play, wish] : plays) {
            SCOPED_TRACE(fmt::format("{} into {}", visitor, play));
            enter(room.id);
            // Set back for each round, since the waits for the first and the second spin go by the
            // absolute count.
            clicks = 0;
            come();
            // An empty wish means that there is no spin to instruct: the player simply leaves
            // while the visitor is coming.
            if (*wish == 0) {
                leave();
                wait(5);
                expectTheServersCoins();
                continue;
            }
            auto told = news.find(visitor);
            // Puts the instruction together from the room's call, the play and, for a challenge or
            // a heart, an answer with special_data. An auto-spin without news in room 205 gives
            // {"call": "Game.machineSpin", "stops": [1, 2, 3, 4, 5]}.
            next(fmt::format(
                R"({{"call": "{}", {}{}}})", room.spin, wish,
                told == news.end() ? "" : fmt::format(R"(, "answer": {{"special_data": [{}]}})", told->second)));
            until("nothing in the way", [&] { return !closeAll(); }); // the operator greets him here, too
            if (play == std::string("auto-spin")) {
                auto at = console().button(Console::spin)->boundsIn(program.stage()).center();
                program.press(at);
                until("spin", [&] { return clicks > 0; });
                program.release(at);
                // Popups hold automatic spinning back, so they are closed on each check until the
                // second spin has begun.
                until("next spin", [&] { return closeAll(), clicks > 1; });
                press(Console::autoSpin);
            } else {
                press(Console::spin);
            }
            // For a while, as what was held back comes up then.
            auto& clock = program.loop().frameClock();
            // busy is the last moment at which something was in the way. The room counts as quiet
            // after more than 2 seconds without that; if a popup comes after 1.5 seconds, the
            // count begins again.
            double busy = clock.now();
            until("quiet room", [&] {
                if (closeAll() || !console().activated() || !mayLeave()) busy = clock.now();
                return clock.now() - busy > 2;
            });
            expectTheServersCoins();
            leave();
        }
}

// The two rooms spin with different calls and need different bonus numbers. The room's id becomes
// the name of the test, which works because it consists of digits.
INSTANTIATE_TEST_SUITE_P(
    All, RoomMeetingsTest,
    testing::Values(MeetingRoom{"205", "Game.machineSpin", R"("bonus": "9", "spins": 2)", R"("bonus": "6")"},
                    MeetingRoom{"8225", "Game.spin", R"("bonus": "16", "spins": 2)", R"("bonus": "13")"}),
    [](auto& room) { return room.param.id; });

/// A spin that has won gives him a moment for the top bar.
TEST_F(MeetingsTest, WhoBuysBetweenAutomaticSpinsIsWaitedFor) {
    // The player goes to the store between two automatic spins. No spin may start while the store
    // is open, and spinning must go on by itself once it is closed.
    enter("101");
    next(R"({"call": "Game.machineSpin", "stops": [0, 0, 0, 0, 0]})");
    auto at = console().button(Console::spin)->boundsIn(program.stage()).center();
    program.press(at);
    until("spin", [&] { return clicks == 1; });
    program.release(at);
    // Taken after the spin has begun, so that the stake does not count against the purchase.
    const auto before = player().coins();
    int bought = 0;
    count(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS, bought);
    until("store", [&] {
        // The click is repeated until something opens, because the top bar may not take it while
        // the reels turn.
        program.click({1145, 50});
        return get<PopupManager>()->onStage() > 0;
    });
    auto part = [this](const char* name) { return ui()->viewPort().flashDisplaysContainer->find(name); };
    until("packs", [&] { return part("slot_0") != nullptr; });
    wait(1);
    program.click(part("slot_0")->boundsIn(ui()->viewPort().nativeStage()).center());
    until("coins", [&] { return bought == 1; });
    wait(10);
    // Ten seconds after the receipt there must still have been one spin: the open store holds the
    // next one back.
    EXPECT_EQ(clicks, 1);
    // No exact sum is expected, as the win of the spin may be added as well; the last line
    // compares with the server instead.
    EXPECT_GT(player().coins(), before);
    get<PopupManager>()->closeAllPopups();
    until("next spin", [&] { return clicks == 2; });
    press(Console::autoSpin);
    finishSpin();
    wait(2);
    EXPECT_TRUE(mayLeave());
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
}

} // namespace
} // namespace zumo
