/*
 * Plays the game against a test server that takes instructions in advance, and checks what the
 * operator sends into it: messages, gifts, sales, challenges, puzzles and a prize wheel. A test
 * typically logs in, tells the server with next() how to answer or what to change, drives the game
 * with clicks or bus events, and waits with until() for something to show. Parts of popups are
 * looked up by name in one container, so an earlier popup has to be gone before a name can be
 * relied on. Where a popup pays, the coins in the player's model are compared with a fresh answer
 * from the server as well.
 */
#include "runtime/vector/TextField.h"
#include "slots/lobby/LobbyRoomView.h"
#include "slots/operator/EventBars.h"
#include "slots/operator/PopupSalesAndMessages.h"
#include "tests/Paths.h"
#include "tests/server/Seasons.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// A player to whom the operator speaks.
class OperatorTest : public testing::Test, protected PlayedGame {
protected:
    // The stage is 1280 by 800; literal click positions further down, such as {190, 604}, are
    // picked for that size.
    OperatorTest() : PlayedGame(tests::pack, 1280, 800, true) {}

    // Gives null when nothing bears the name, so the tests use it both to wait for a part and to
    // show that one is absent.
    vec::DisplayObject* part(std::string_view name) const {
        return ui()->viewPort().flashDisplaysContainer->find(name);
    }
    // The part's existence is not enough for a click that goes by its position, so another tenth
    // of a second is played before the test goes on.
    void untilPart(const char* name) {
        until(name, [&] { return part(name) != nullptr; });
        wait(0.1);
    }
    // Clicks the middle of the part's bounds on the native stage, so the press goes the way of
    // real input and no handler is called directly. ASSERT_TRUE returns from this helper alone: if
    // the part is missing, the failure is recorded but the calling test goes on.
    void press(std::string_view name) {
        auto* found = part(name);
        ASSERT_TRUE(found) << name;
        program.click(found->boundsIn(ui()->viewPort().nativeStage()).center());
    }
    // Moves the server's clock on by the seconds that are left to the season. The tests call it
    // before logIn(), so that the game starts within the season. Doubled braces are how fmt writes
    // single ones: 100 seconds become {"advance": 100}.
    void beginSeason(int season) { next(fmt::format(R"({{"advance": {}}})", server::secondsToSeason(season))); }
    // Asks the server anew, so the result does not depend on what the game has reckoned for itself
    // in player().coins().
    std::int64_t balance() { return whole(ask("User.get")["userinfo"]["coins"]); }
    /// A popup with one of the pack's drawings, as another server may say it.
    static Value popup(const char* id, const char* art, const char* record) {
        // The id and the drawing are set last and so win over the same keys in the record. With
        // the art "gift" the address of the drawing becomes assets/shared/popups/gift.svg.
        auto popup = parseJson(record).clone();
        popup.set("popup_id", id);
        popup.set("swf_url", fmt::format("assets/shared/popups/{}.svg", art));
        return popup;
    }
};

// Leaving a machine brings a message whose button leads to machine 103. There a balance of 100
// brings a gift of 5000, so both the model and the server must end at 5100. The same low balance
// told again must bring nothing.
TEST_F(OperatorTest, AGiftComesOnceAndAMessageLeadsToItsMachine) {
    logIn();
    wait(1);
    next(R"({"players": {"level": 5, "coins": 100000}})");
    // The instruction above is for the server's record, this event for the game's own model, so
    // that both are told of level 5.
    bus().dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_GAME_DATA, Value::record({{"level", 5}}));
    enter("101");
    leave();
    untilPart("message");
    press("action_mc");
    until("machine", [&] { return ui()->roomView() && ui()->roomView()->visible() && console().activated(); });
    EXPECT_EQ(get<SlotRoom>()->id(), "103");
    EXPECT_FALSE(part("message"));

    next(R"({"players": {"coins": 100}})");
    next(R"({"call": "Game.machineSpin", "stops": [1, 2, 3, 4, 5]})");
    // The balance bears a fresh call place, so no earlier call counts as newer than it.
    bus().dispatch<CoinsEvent>(CoinsEvent::BALANCE, CallPlace::next(), 100);
    untilPart("gift");
    EXPECT_EQ(get<PopupManager>()->onStage(), 1u);
    press("action_mc");
    until("closed", [&] { return get<PopupManager>()->onStage() == 0; });
    EXPECT_EQ(player().coins(), 5100);
    EXPECT_EQ(balance(), 5100);
    // The same occasion once more, with two seconds for a second gift to turn up if the first were
    // not remembered.
    bus().dispatch<CoinsEvent>(CoinsEvent::BALANCE, CallPlace::next(), 100);
    wait(2);
    EXPECT_FALSE(part("gift"));
    EXPECT_EQ(get<PopupManager>()->onStage(), 0u);
}

// A big win in a contest is celebrated but brings no popup with it. Once the player is in an
// ordinary machine, the occasion BIG_WIN does bring one.
TEST_F(OperatorTest, TheGiftForAWinInAContestWaitsForTheNextOne) {
    // This has to stand before logIn(), so that the game already starts with level 9.
    next(R"({"call": "User.get", "answer": {"userinfo": {"level": "9"}}})");
    logIn();
    wait(1);
    bus().dispatch<JoinRoomEvent>(JoinRoomEvent::JOIN, "7101");
    untilPart("play_btn");
    wait(0.3);
    press("play_btn");
    until("contest", [&] { return ui()->roomView() && ui()->roomView()->visible() && console().activated(); });
    // Searches the reels of machine 101 for stops that start nothing else and win strictly between
    // 12 and 30 times the total bet: with a bet of 100, a win of 1300 fits, while 1200 and 3000 do
    // not. The stops found are then used for the contest's spin.
    const auto stops = stopsFor("101", [](auto& spin) {
        return spin.started.empty() && spin.won > 12 * spin.bet.total() && spin.won < 30 * spin.bet.total();
    });
    server.next(Value::record({{"call", "Tournament.machineSpin"}, {"stops", stops}}));
    int celebrations = 0;
    // The counter is attached before the click, so that no celebration can slip by between the
    // two.
    count(SlotGameEvent::PLAY_ANIM, celebrations);
    program.click(*console().button(Console::spin));
    // The celebration is awaited first because the console may still be active right after the
    // click; waiting for the console alone could end before the spin has begun.
    until("big win", [&] { return celebrations > 0; });
    until("end of spin", [&] { return console().activated(); });
    wait(1);
    EXPECT_EQ(get<PopupManager>()->onStage(), 0u);

    leave();
    enter("101");
    bus().dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "BIG_WIN", true);
    untilPart("title_tf"); // which the server has nothing to say in without a win
}

// One of the two calls behind a popup is held back for 3 seconds while the player goes on into a
// machine. The 5 seconds spent there outlast the delay, so a popup that still came from the late
// answer would be found on stage.
TEST_F(OperatorTest, WhoDoesNotWaitInTheLobbyHearsNothingOfIt) {
    logIn();
    wait(1);
    next(R"({"players": {"level": 3, "coins": 100000}})");
    // The server has not answered yet whether there is a popup, and then not what it says.
    for (auto* call : {"Game.getDialog", "Promotions.getPopupContent"}) {
        enter("101");
        next(fmt::format(R"({{"call": "{}", "delay": 3000}})", call));
        leave();
        // The string_view makes this a comparison of letters; two plain char pointers would be
        // compared by address.
        if (call == std::string_view("Game.getDialog")) {
            // The click goes to a fixed spot, so the first tile has to show its picture before it
            // can be hit.
            until("tile", [&] { return !all<LobbyRoomView>().empty() && all<LobbyRoomView>()[0]->showsPicture(); });
            program.click({190, 604}); // PLAY
        } else {
            until("popup", [&] { return get<PopupManager>()->onStage() > 0; });
            // A popup is already on stage in this round, so the room is chosen with an event and
            // not with a click on the lobby beneath.
            bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "101");
        }
        until("room", [&] { return ui()->roomView() && ui()->roomView()->visible() && console().activated(); });
        wait(5);
        EXPECT_EQ(get<PopupManager>()->onStage(), 0u) << call;
        leave();
    }
}

// Over 26 spins one challenge is completed and one heart is won while the player goes straight on.
// The completion must be told once, and the model's coins must still agree with the server's.
TEST_F(OperatorTest, AChallengeIsWonInAMachineThoughThePlayerSpinsOn) {
    beginSeason(1);
    logIn();
    wait(1);
    next(R"({"players": {"level": 2, "coins": 1000000}})");
    enter("101");
    ASSERT_EQ(all<ChristmasEvent2014View>().size(), 1u);
    ASSERT_EQ(all<ValentineEventView>().size(), 1u);
    // As y grows downwards, this puts the Valentine panel below the other one.
    EXPECT_GT(all<ValentineEventView>()[0]->y(), all<ChristmasEvent2014View>()[0]->y());
    int told = 0, hearts = 0;
    count(SpecialEventsEvent::CHALLENGE_COMPLETED, told);
    count(SpecialEventsEvent::ANIMATION_COMPLETE, hearts);
    for (int i = 0; i < 26; ++i) {
        // The instruction is given again for each spin, so that all 26 have the same stops.
        next(R"({"call": "Game.machineSpin", "stops": [1, 2, 3, 4, 5]})");
        spin(); // on, as soon as the machine lets him
    }
    EXPECT_EQ(told, 1);
    EXPECT_EQ(player().coins(), balance());
    // The heart is awaited and not expected at once, because its animation may outlast the last
    // spin.
    until("the heart is counted", [&] { return hearts == 1; });

    // After the last one nothing more is to be done here.
    bus().dispatch<SpecialEventsEvent>(
        SpecialEventsEvent::CHALLENGE_COMPLETED,
        Value::record({{"display_message", "All done!"}, {"is_all_challenge_completed", true}}));
    wait(10);
    // A panel is out of sight when its right edge has reached zero: one that is 200 wide needs an
    // x of -200 or less.
    for (auto& panel : all<ChristmasEvent2014View>().at(0)->children()) EXPECT_LE(panel->x() + panel->width(), 0);
    leave();
    EXPECT_TRUE(all<ChristmasEvent2014View>().empty() && all<ValentineEventView>().empty());
}

// Seven challenges are handed to the machine directly, and each must get a box that does not hang
// out of the red panel below.
TEST_F(OperatorTest, AllChallengesAreOnTheirPanel) {
    logIn();
    enter("101");
    auto challenges = Value::list();
    // i % 5 gives the statuses 0, 1, 2, 3, 4, 0, 1, so five different ones stand on the panel
    // together.
    for (int i = 0; i < 7; ++i) challenges.push(Value::record({{"challenge_id", i}, {"status", i % 5}}));
    bus().dispatch<SpecialEventsEvent>(
        SpecialEventsEvent::MACHINE_DATA,
        Value::list({Value::record({{"type", "challenge"}, {"asset_data", "special_event"}, {"data", challenges}})}));
    // Collects the stage bounds of every animation with this id, since the same picture can be
    // shown several times and the test needs both the number and the places.
    auto picture = [this](std::string_view id) {
        std::vector<Rectangle> places;
        for (auto* shown : all<Animation>())
            if (shown->id() == id) places.push_back(shown->boundsIn(program.stage()));
        return places;
    };
    const auto boxes = picture("ce_fill_default"), panels = picture("ce_red_box");
    EXPECT_EQ(boxes.size(), 7u);
    // The lower edges are compared, which catches a list that has grown too long. at(0) throws if
    // there is no panel, where [] would read past the end.
    for (auto& box : boxes) EXPECT_LT(box.bottom(), panels.at(0).bottom());
}

// Pressing the button of a puzzle popup whose action has the status 1 must bring up a new popup
// with the same button, and the old one must not stay beside it.
TEST_F(OperatorTest, AFinishedPuzzleComesBackWhole) {
    beginSeason(1);
    logIn();
    wait(1);
    next(R"({"players": {"level": 2}})");
    enter("101");
    leave();
    until("list", [&] { return present(get<AdminPopups>()->getAdminPopupDataByPopupId("heart-puzzle")); });
    // The record is there once the server's list has come, hence the wait before. The changes go
    // into a clone, not into the record that the list holds.
    auto record = get<AdminPopups>()->getAdminPopupDataByPopupId("heart-puzzle").clone();
    record.set("dynamic", 0);
    record.set("action", Value::record({{"type", "PUZZLE"}, {"value", 1}, {"status", 1}}));
    bus().dispatch<PopupRequest<PopupSalesAndMessages>>(PopupCreateEvent::CREATE,
                                                        make<PopupSalesAndMessagesParamVO>(record), true);
    untilPart("play_btn");
    // Old and new button have the same name, so the pointer tells them apart. It is compared later
    // but not followed, as its object may be gone by then.
    auto* first = part("play_btn");
    press("play_btn");
    until("again", [&] { return part("play_btn") && part("play_btn") != first; });
    EXPECT_EQ(get<PopupManager>()->onStage(), 1u);
}

// A popup can have a main action and others beside it. Whichever button is pressed, the value sent
// to the server must be the one of that button's own action.
TEST_F(OperatorTest, EachButtonDoesItsOwnWhateverTheMainOneIs) {
    logIn();
    wait(1);
    std::vector<std::string> told;
    // Calls to the server pass over the bus as events, so a listener can read them; calls other
    // than popupResponse are left out.
    bus().addListener(ApplicationEvent::MAKE_AMF_CALL, game.get(), [&](Event& event) {
        auto& call = *dynamic_cast<AMFCallEvent&>(event).call;
        if (call.api == "Promotions.popupResponse") told.push_back(text(call.params->toAssociativeArray()["value"]));
    });
    // art chooses the drawing, record the actions, pressed the button and value the answer
    // expected from it. An empty then means that the stage must be empty afterwards. other_action
    // is a list in the first four cases and a record with the key "5" in the last, so both forms
    // have to be understood.
    const struct {
        const char *art, *record, *pressed, *value;
        const char* then; ///< a part of the popup that is there afterwards
    } cases[] = {
        {"message",
         R"({"action": {"type": "GET_EMAIL"}, "other_action": [{"type": "NONE", "value": "no", "popup_id": "next"}]})",
         "action1_mc", "no", "amount_tf"},
        {"message", R"({"other_action": [{"type": "SURVEY", "value": "alone"}]})", "action1_mc", "alone", ""},
        {"puzzle", R"({"hearts_earned": 3, "action": {"type": "NONE", "value": "main"},
                       "other_action": [{"type": "PUZZLE", "value": "tile", "hearts": 1}]})",
         "action1_mc", "tile", "play_btn"},
        {"puzzle", R"({"other_action": [{"type": "PUZZLE", "value": "alone"}]})", "action1_mc", "alone", ""},
        {"puzzle", R"({"is_completed": 1, "action": {"type": "PUZZLE", "status": 1},
                       "other_action": {"5": {"type": "NONE", "value": "back", "popup_id": "next"}}})",
         "play_btn", "back", "amount_tf"},
    };
    for (auto& [art, record, pressed, value, then] : cases) {
        told.clear();
        ask("User.get"); // by then the list that he starts with is there
        // This is the popup that the popup_id "next" in some of the cases leads to. It is drawn as
        // a gift, so its amount_tf shows that it has come.
        get<AdminPopups>()->insertAdminpopup(Value::list({popup("next", "gift", "{}")}));
        bus().dispatch<PopupRequest<PopupSalesAndMessages>>(
            PopupCreateEvent::CREATE, make<PopupSalesAndMessagesParamVO>(popup("this", art, record)), true);
        untilPart("title_tf");
        wait(0.5); // the last popup's picture has gone
        press(pressed);
        // The whole vector is compared, so a second answer from one press fails as much as a wrong
        // value.
        EXPECT_EQ(told, std::vector<std::string>{value}) << record;
        // then is captured through an initializer because it is a structured binding, which not
        // every compiler lets a lambda capture by name. *then is its first character, which is
        // zero for an empty string.
        until(record, [&, then = then] {
            return get<PopupManager>()->onStage() == (*then ? 1u : 0u) && (!*then || part(then));
        });
        // The next case uses the same names again, so nothing of this one may stay on stage.
        get<PopupManager>()->closeAllPopups();
    }
}

// The sale runs for 60 seconds and is called up at about 0, 40 and 70 seconds, being closed in
// between. Its clock must show fifty-odd seconds, then between ten and nineteen, and the third
// time no popup may come.
TEST_F(OperatorTest, ASaleEndsThoughNobodyLooksAtIt) {
    logIn();
    wait(1);
    ask("User.get");
    get<AdminPopups>()->insertAdminpopup(
        Value::list({popup("sale", "sale", R"({"displayon": "MEGA_WIN", "frequency": 9, "timer": 60})")}));
    for (int seconds : {0, 40, 30}) {
        wait(seconds);
        bus().dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "MEGA_WIN", true);
        wait(0.5);
        ASSERT_EQ(get<PopupManager>()->onStage(), seconds == 30 ? 0u : 1u);
        if (seconds == 30) break;
        untilPart("timer_txt");
        // The cast to a reference throws if the part is no text field, so a changed drawing cannot
        // pass unnoticed.
        const auto left = dynamic_cast<vec::TextField&>(*part("timer_txt")).text();
        EXPECT_TRUE(left.starts_with(seconds == 0 ? "00:00:5" : "00:00:1")) << left;
        get<PopupManager>()->closeAllPopups();
    }
}

// Thirty spins earn enough for two turns of the wheel. Slice 0 pays 2500, so the balance goes from
// before to before + 2500 and, after a refused turn that costs nothing, to before + 5000. A third
// attempt must change nothing.
TEST_F(OperatorTest, ATouchTurnsTheWheelAndItsPrizeIsThere) {
    beginSeason(2);
    logIn();
    wait(1);
    next(R"({"players": {"level": 2, "coins": 1000}})");
    enter("101");
    ASSERT_EQ(all<StPatricksEventView>().size(), 1u);
    get<MachineSide>()->hideBars(MachineSide::ROUND);
    EXPECT_FALSE(all<StPatricksEventView>()[0]->visible());
    for (int i = 0; i < 30; ++i) {
        next(R"({"call": "Game.machineSpin", "stops": [1, 2, 3, 4, 5]})");
        // The coins are filled up again in each round, so the stakes cannot use up the 1000 that
        // he starts with.
        next(R"({"players": {"coins": 100000}})");
        spin();
    }
    leave();
    wait(2);
    // One popup may follow another after the machine is left, so the active one is interrupted on
    // every check until the stage is empty.
    until("nothing else to read", [&] {
        get<PopupManager>()->interruptActivePopup();
        return get<PopupManager>()->onStage() == 0;
    });
    auto open = [this] {
        bus().dispatch<PopupRequest<PopupSalesAndMessages>>(
            PopupCreateEvent::CREATE,
            make<PopupSalesAndMessagesParamVO>(Value::record({{"popup_id", "clover-wheel"}, {"dynamic", 1}})), true);
        untilPart("wheel_mc");
        wait(5); // the task that he has completed
    };
    // The finger goes down 150 above the hub and is lifted at 106 to the right and 106 above it,
    // which is again about 150 away (106 times 1.414). That is an eighth of a turn clockwise along
    // the rim.
    auto swipe = [this] {
        auto middle = part("wheel_mc")->toGlobal({0, 0});
        program.press({middle.x, middle.y - 150});
        program.move({middle.x + 106, middle.y - 106});
        program.release({middle.x + 106, middle.y - 106});
    };
    // The wheel does not take the mouse while it turns, so this tells when it has come to rest and
    // can be used again.
    auto isFree = [this] { return part("wheel_mc")->mouseEnabled(); };
    open();
    auto before = balance();
    // Fixes the slice in the server's answer, so that the prize is known beforehand.
    next(R"({"call": "Promotions.popupResponse", "slice": 0})");
    swipe();
    EXPECT_FALSE(isFree());
    until("the wheel stands", isFree);
    EXPECT_EQ(player().coins(), before + 2500);
    EXPECT_EQ(balance(), before + 2500);

    // The server refuses this turn, so a dialog has to come in place of a prize, and the wheel
    // must be free again once it is closed.
    next(R"({"call": "Promotions.popupResponse", "err": 1})");
    swipe();
    until("no prize", [&] { return dialogs > 0; });
    wait(1);
    press("btn_1");
    wait(1);
    EXPECT_TRUE(isFree()) << "and the clovers are back";
    next(R"({"call": "Promotions.popupResponse", "slice": 0})");
    press("wheel_mc"); // a tap does it, too
    EXPECT_FALSE(isFree());
    until("the wheel stands", isFree);
    EXPECT_EQ(player().coins(), before + 5000);
    swipe(); // nothing is left for another one
    wait(3);
    EXPECT_TRUE(isFree());
    EXPECT_EQ(balance(), before + 5000);
    auto title = [this] { return dynamic_cast<vec::TextField&>(*part("state_tf")).text(); };
    // Leafs at most five times to the task that is still to come, so a missing title cannot keep
    // the test here. Its cross button must leave the popup open, while the one of ANOTHER TASK
    // closes it.
    for (int i = 0; i < 5 && title() != "COMING UP"; ++i) press("next_btn");
    press("st_cross_btn");
    wait(3);
    ASSERT_TRUE(part("wheel_mc")) << "a locked task cannot be chosen";
    while (title() != "ANOTHER TASK") press("next_btn");
    press("st_cross_btn");
    until("closed", [&] { return !part("wheel_mc"); });
}

// Takes four popups in one session: a purchase adds 200000 coins, an address 10000, a choice 5000,
// and a challenge sends its number. The sums are all reckoned from start, so a reward paid twice
// or not at all also spoils the checks that follow.
TEST_F(OperatorTest, ButtonsDoWhatTheySay) {
    logIn();
    wait(1);
    auto start = player().coins();
    auto open = [this](const char* popup) {
        next(R"({"advance": 300})"); // none comes sooner after another
        auto record = Value::record({{"popup_id", popup}, {"dynamic", 1}});
        bus().dispatch<PopupRequest<PopupSalesAndMessages>>(PopupCreateEvent::CREATE,
                                                            make<PopupSalesAndMessagesParamVO>(record), true);
        untilPart("title_tf");
    };
    open("starter-chest");
    press("action_mc"); // which may have been meant for what lay here before
    wait(1);
    // The press directly after the popup came up must not have asked the device for a payment; the
    // same press a second later does.
    EXPECT_TRUE(device->asked("startPayment").empty());
    press("action_mc");
    until("purchase", [&] { return player().coins() == start + 200000; });
    wait(1);
    press("btn_1");
    wait(1);
    EXPECT_EQ(get<PopupManager>()->onStage(), 0u);

    next(R"({"players": {"level": 12}})");
    open("letters");
    press("action_mc"); // not without an address
    press("email_txt");
    program.type("ann@example.org");
    wait(0.1);
    press("action_mc");
    // Cancelling leads back to the address, so action_mc has to be pressed once more before there
    // is something to confirm.
    press("cancel_btn");
    press("action_mc");
    press("confirm_btn");
    // The part is followed without a check for null: it has to be in the drawing from the start,
    // and its visibility marks the thanks.
    until("thanks", [&] { return part("email_bonus")->visible(); });
    press("okay_btn");
    EXPECT_EQ(player().coins(), start + 210000);

    open("favourite");
    press("btn_2");
    press("action_mc");
    // Waiting for the title to go makes sure that the btn_1 pressed next belongs to the thanks and
    // not to the popup before.
    until("thanks", [&] { return part("btn_1") && !part("title_tf"); });
    press("btn_1");
    wait(1);
    EXPECT_EQ(get<PopupManager>()->onStage(), 0u);
    EXPECT_EQ(player().coins(), start + 215000);
    EXPECT_EQ(balance(), start + 215000);

    std::string chosen;
    // Attached only now, so that the answers given to the earlier popups cannot end up in chosen.
    bus().addListener(ApplicationEvent::MAKE_AMF_CALL, game.get(), [&](Event& event) {
        auto& call = *dynamic_cast<AMFCallEvent&>(event).call;
        if (call.api == "Promotions.popupResponse") chosen = text(call.params->toAssociativeArray()["value"]);
    });
    open("challenges");
    press("play_btn"); // the first one that is open
    until("closed", [&] { return get<PopupManager>()->onStage() == 0; });
    EXPECT_EQ(chosen, "1");
}

} // namespace
} // namespace zumo
