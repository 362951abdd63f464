/*
 * Plays the program from login to lobby and machines, then checks what stands in the display tree.
 * Server answers are laid down with next() before the step that asks for them; clicks or
 * dispatched events follow, and wait() or until() let time run. The lookups start at the stage and
 * pass over hidden branches, so what they find is what a player could see. They hand out plain
 * pointers or null, hence the waits before a result is used.
 */
#include "slots/hud/HUDView.h"
#include "slots/hud/WinCelebration.h"
#include "slots/lobby/AddonsView.h"
#include "slots/lobby/LobbyView.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/toolkit/DigitalNumberSprite.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// Lobby, top bar and celebrations, as the player meets them.
class ScreensTest : public testing::Test, protected PlayedGame {
protected:
    ScreensTest() : PlayedGame(tests::pack) {}

    void enterLobby() {
        logIn();
        program.setFrameRate(20); // enough to play, and less to wait for
        // Both conditions are needed: a play button may stand on one machine while another part of
        // the lobby still says that it is loading.
        until("machines", [this] { return picture("btn_play") && !canRead("LOADING..."); });
        wait(1);
    }

    /// The first T that can be seen and that passes the test.
    template<class T>
    T* seen(const std::function<bool(const T&)>& test = {}) {
        return seenBelow<T>(program.stage(), test);
    }
    template<class T>
    T* seenBelow(const Sprite& sprite, const std::function<bool(const T&)>& test) {
        // Depth first, a parent before its children, in the order of the child list.
        for (auto& child : sprite.children()) {
            // A hidden sprite hides whatever is below it, so the whole branch is left out.
            if (!child->visible()) continue;
            // Without a test the first T will do. One that fails the test is still searched below.
            if (auto* found = dynamic_cast<T*>(child.get()); found && (!test || test(*found))) return found;
            if (auto* below = dynamic_cast<Sprite*>(child.get()))
                if (auto* found = seenBelow<T>(*below, test)) return found;
        }
        return nullptr;
    }
    // Null as long as the picture is not shown, so it serves as a condition for until(). Who
    // dereferences it must know that it is there.
    Animation* picture(std::string_view id) {
        return seen<Animation>([id](const Animation& shown) { return shown.id() == id; });
    }
    // The whole text has to match: "2" is not found in "25,000" or in "UNLOCK AT LEVEL 2".
    bool canRead(std::string_view text) {
        return seen<TextField>([text](const TextField& field) { return field.text() == text; }) != nullptr;
    }
};

TEST_F(ScreensTest, AGuestSeesWhatTheServerKnowsOfHim) {
    // More coins than 32 bits can hold (4,294,967,295), so a narrower number on the way to the top
    // bar would show. The level comes as text.
    next(R"({"call": "User.get", "answer": {"userinfo": {"coins": 5123456789, "level": "2", "name": "Ada"}}})");
    enterLobby();
    EXPECT_TRUE(canRead("5,123,456,789"));
    EXPECT_TRUE(canRead("2"));
    EXPECT_EQ(get<User>()->vo().name, "Ada");
    // At level 2 the machines for level 3 are still locked, while those for level 2 no longer say
    // so.
    EXPECT_TRUE(canRead("UNLOCK AT LEVEL 3"));
    EXPECT_FALSE(canRead("UNLOCK AT LEVEL 2"));
    until("company", [this] { return get<SmartFoxConnector>()->hasJoined(); });
}

TEST_F(ScreensTest, EachEventHasAButtonAsLongAsItIsOn) {
    // The value of other_event is itself JSON written as a string, hence the escaped quotes.
    next(R"({"call": "ABTest.getGameConfigDataToReplace", "answer": [{"data_to_replace": {"assets_pre_load": {
        "device_params": {"other_event": "{\"lobby_asset_data\": {\"atlasRef\": \"event_\", \"assetParam\": \"event_button\"}}"}}}}]})");
    // Lays down a dialog answer with two events: the first is the answer itself, the second stands
    // in its other_popup list.
    auto say = [this](const char* first, const char* second) {
        auto event = [](const char* name) {
            return Value::record(
                {{"popup_id", name}, {"displayon", "LATER"}, {"enable_special_event_icon", 1}, {"asset_data", name}});
        };
        auto answer = event(first);
        answer.set("other_popup", Value::list({event(second)}));
        next(toJson(Value::record({{"call", "Game.getDialog"}, {"answer", answer}})));
    };
    // Looks at the direct children of the rows, in their order, so that [0] and [1] below can be
    // compared by place.
    auto buttons = [this] {
        std::vector<Sprite*> found;
        for (auto* row : all<AddonsView>())
            for (auto& child : row->children())
                if (auto* button = dynamic_cast<VistrelInteractiveObject*>(child.get()); button && button->visible())
                    found.push_back(button);
        return found;
    };
    say("special_event", "other_event");
    enterLobby();
    until("both", [&] { return buttons().size() == 2; });
    EXPECT_GT(buttons()[0]->width(), 100);
    // The second button starts to the right of where the first one ends, so they do not overlap.
    EXPECT_GT(buttons()[1]->x(), buttons()[0]->x() + buttons()[0]->width());
    auto* const stays = buttons()[0];
    say("other_event", "nothing");
    // Makes the program ask for the dialogs again, which is why the new answer is laid down first.
    bus().dispatch<AdminPopupEvent>(AdminPopupEvent::LOAD_ADMIN_POPUP, AdminPopupEvent::BACK_TO_LOBBY);
    until("one", [&] { return buttons().size() == 1; });
    // The remaining button is the same object as before, not a new one in its place, so the
    // pointer is good for the click below.
    EXPECT_EQ(buttons()[0], stays);

    bool isAsked = false;
    bus().addListener(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, game.get(), [&](Event& event) {
        // Once true it stays true, whatever other buttons ask for afterwards.
        isAsked |= dynamic_cast<CheckAdminPopupEvent&>(event).button == CheckAdminPopupEvent::specialEvent;
    });
    program.click(*stays);
    EXPECT_TRUE(isAsked);
}

TEST_F(ScreensTest, TheTimedBonusIsCollectedOnceAndCountsUp) {
    next(R"({"call": "Bonus.getBonus", "answer": 1000})");
    enterLobby();
    EXPECT_TRUE(canRead("25,000"));
    // The place is kept because the picture is gone after collecting, and the last click still has
    // to go there.
    Point collect = picture("hud_collect_bonus")->boundsIn(program.stage()).center();
    program.click(collect);
    // A second click at once must not pay again: 25,000 and 1,000 make 26,000, not 27,000.
    program.click(collect);
    until("coins", [this] { return !canRead("25,000"); });
    // The old sum is gone but the new one not yet reached, so the display is counting in between.
    EXPECT_FALSE(canRead("26,000"));
    wait(1.2);
    EXPECT_TRUE(canRead("26,000"));
    EXPECT_FALSE(picture("hud_collect_bonus"));
    program.click(collect);
    wait(2);
    EXPECT_TRUE(canRead("26,000"));
}

TEST_F(ScreensTest, ThePlayerCanHaveItQuiet) {
    enterLobby();
    auto isOn = [this] { return get<Options>()->isOn(OptionsEvent::GAME_SOUNDS); };
    auto press = [this](std::string_view button) {
        auto& viewPort = ui()->viewPort();
        program.click(viewPort.flashDisplaysContainer->find(button)->boundsIn(viewPort.nativeStage()).center());
    };
    // Off first and then on again, with the panel opened anew for both, so a switch that works in
    // one direction alone would fail.
    for (bool wanted : {false, true}) {
        program.click(*picture("hud_settings"));
        until("settings", [this] { return !ui()->viewPort().flashDisplaysContainer->children().empty(); });
        wait(0.2);
        press("gameSoundsBtn");
        EXPECT_EQ(isOn(), wanted);
        press("mc_close");
        EXPECT_TRUE(ui()->viewPort().flashDisplaysContainer->children().empty());
    }
}

TEST_F(ScreensTest, TheMachinesFollowTheFingerAndStopAtTheirEnds) {
    enterLobby();
    auto row = seen<LobbyView>()->roomsContainer;
    // Moves in eight steps over 0.4 seconds, rests if asked to, and returns where the row was
    // while still held. Release comes after that reading, since the row may glide on or spring
    // back during the last second.
    auto drag = [&](double by, double rest = 0, Point at = {993, 400}) { // between two machines
        program.press(at);
        for (int i = 0; i < 8; ++i) {
            at.x += by / 8;
            program.move(at);
            wait(0.05);
        }
        wait(rest);
        double held = row->x();
        program.release(at);
        wait(1);
        return held;
    };
    // One and a half times as far as the finger went, less what it takes to count as a drag.
    EXPECT_NEAR(drag(-40, 0.2), -60, 16);
    EXPECT_LT(drag(-500), -500);
    auto dragToTheEnd = [&](double by) {
        // Drags until a drag changes nothing. NAN differs from any number, so the first round
        // takes place wherever the row stands.
        for (double before = NAN; row->x() != before; drag(by)) before = row->x();
        return row->x();
    };
    // With ten machines, for example, the row would end at 1220 - 3210 = -1990.
    EXPECT_NEAR(dragToTheEnd(-500), 1220 - 321.0 * seen<LobbyView>()->rooms.size(), 1);
    EXPECT_EQ(dragToTheEnd(500), 0);
    EXPECT_GT(drag(500), 300) << "it follows the finger beyond its end";
    EXPECT_EQ(row->x(), 0);
    until("a machine's picture", [&] { return picture("btn_play"); });
    // The drag starts on the play button itself, which must not take its release for a click.
    drag(-60, 0, picture("btn_play")->boundsIn(program.stage()).center());
    ASSERT_TRUE(seen<LobbyView>()) << "whoever moves the row does not press play";

    // A locked machine shrinks under the finger, and that is all.
    auto* locked = seen<LobbyRoomView>([](const LobbyRoomView& tile) { return tile.locked; });
    program.click(*locked);
    // Early enough to catch the tile while it is small; a second later it has its size back.
    wait(0.15);
    EXPECT_LT(locked->scale(), 1);
    wait(1);
    EXPECT_EQ(locked->scale(), 1);
    EXPECT_TRUE(seen<LobbyView>());

    // An open one can be entered by its picture, too.
    program.click(seen<LobbyRoomView>([](auto& tile) { return !tile.locked; })->boundsIn(program.stage()).center());
    wait(0.1);
    EXPECT_FALSE(seen<LobbyView>());
}

TEST_F(ScreensTest, WhoComesBackFindsTheMachineThatHeHasPlayed) {
    enterLobby();
    for (auto* machine : {"101", "205", "229"}) {
        enter(machine);
        leave();
        wait(0.1);
        auto* tile = seen<LobbyRoomView>([&](auto& tile) { return text(tile.room["id"]) == machine; });
        ASSERT_TRUE(tile) << machine;
        const auto place = tile->boundsIn(program.stage());
        // The tile has to lie within the width of 1280 as a whole, not just with an edge.
        EXPECT_TRUE(place.x > 0 && place.right() < 1280) << machine;
    }
    // The last machine played leaves the row at its far end, the same place that dragging leads
    // to.
    EXPECT_NEAR(seen<LobbyView>()->roomsContainer->x(), 1220 - 321.0 * seen<LobbyView>()->rooms.size(), 1);
}

TEST_F(ScreensTest, TabsLeadFromLobbyToLobby) {
    enterLobby();
    // Reads the lobby on show, so it may be called only while there is one.
    auto shown = [this] { return text(seen<LobbyView>()->lobby["lobby_type_id"]); };
    EXPECT_EQ(shown(), "1");
    program.click(*picture("lobby_tab_high_roller"));
    EXPECT_EQ(shown(), "5");
    until("tiles", [this] { return canRead("UNLOCK AT LEVEL 8"); });
    // An unknown lobby leaves the present one standing.
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::CHANGE_LOBBY, "there is none");
    EXPECT_EQ(shown(), "5");

    // Whoever leaves a row that still glides finds it at its start.
    auto row = seen<LobbyView>()->roomsContainer;
    program.press({993, 400});
    // There is no rest before the release, so the row is still in motion when the tabs are
    // pressed.
    for (double x : {900.0, 800.0, 700.0}) program.move({x, 400}), wait(0.05);
    program.release({700, 400});
    wait(0.1);
    program.click(*picture("lobby_tab_machines"));
    program.click(*picture("lobby_tab_high_roller"));
    wait(1);
    EXPECT_EQ(row->x(), 0);

    // The lobby of last time comes back.
    bus().dispatch<GameUIEvent>(GameUIEvent::SHOW_LOBBY);
    until("lobby again", [this] { return seen<LobbyView>() != nullptr; });
    EXPECT_EQ(shown(), "5");
    program.click(*picture("lobby_tab_machines"));
    EXPECT_EQ(shown(), "1");
}

TEST_F(ScreensTest, TournamentsStandInTheirLobbyByTheirOwnOrder) {
    until("context", [this] { return game->context() != nullptr; });
    // The order mixes text and numbers and must be compared by value: 9, 10, 30. As text, "9"
    // would come last. The entries are numbered from 10002 as given, so 9 is 10003, 10 is 10004
    // and 30 is 10002.
    auto lobby = parseJson(R"({"lobby_type_id": "2", "data": [{"display_order": "30"}, {"display_order": "9"},
                                                              {"display_order": 10}]})");
    std::string ids;
    for (auto& entry : get<SlotsLobbiesModel>()->roomsOf(lobby)) ids += text(entry["id"]) + " ";
    EXPECT_EQ(ids, "10003 10004 10002 ");
}

TEST_F(ScreensTest, ABigWinIsCelebratedAndThenThePlayerGoesOn) {
    enterLobby();
    program.click(*picture("btn_play"));
    const Point spin{1200, 735};
    // Takes what lies on top at the spin button's place and climbs to the nearest Button.
    // Something else covering it therefore counts as not being able to spin.
    auto canSpin = [&] {
        for (auto* at = program.stage().hitTest(spin); at; at = at->parent())
            if (auto* button = dynamic_cast<Button*>(at)) return button->enabled();
        return false;
    };
    until("console", canSpin);
    for (auto [size, kind] : {std::pair{"isBigWin", PlayAnimEvent::BIG_WIN}, {"isMegaWin", PlayAnimEvent::MEGA_WIN}}) {
        // The key named by size appears a second time, now true, and the test relies on the later
        // one counting. Doubled braces are single ones after formatting.
        next(fmt::format(R"({{"call": "Game.machineSpin", "stops": [0, 0, 0, 0, 0],
                              "answer": {{"isBigWin": false, "isMegaWin": false, "{}": true, "totalWin": 4321}}}})",
                         size));
        wait(1);
        program.click(spin);
        until("celebration", [this] { return seen<WinCelebration>() != nullptr; });
        EXPECT_EQ(seen<WinCelebration>()->trigger(), kind);
        EXPECT_FALSE(canSpin());
        wait(3);
        // Looks the number up afresh at each call and needs a celebration on show.
        auto counter = [this] { return seenBelow<DigitalNumberSprite>(*seen<WinCelebration>(), {})->value(); };
        // After three seconds the sum is still on its way up to 4321; two seconds later it must be
        // exact.
        EXPECT_GT(counter(), 1000);
        EXPECT_LT(counter(), 4000);
        wait(2);
        EXPECT_EQ(counter(), 4321);
        wait(2);
        EXPECT_FALSE(seen<WinCelebration>());
        until("console again", canSpin);
    }
}

} // namespace
} // namespace zumo
