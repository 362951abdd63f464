#include "slots/operator/ChallengesBar.h"
#include "slots/operator/PopupSalesAndMessages.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// A player to whom the operator speaks.
class OperatorTest : public testing::Test, protected PlayedGame {
protected:
    OperatorTest() : PlayedGame(tests::pack, 1280, 800, true) {}

    vec::DisplayObject* part(std::string_view name) const {
        return ui()->viewPort().flashDisplaysContainer->find(name);
    }
    void untilPart(const char* name) {
        until(name, [&] { return part(name) != nullptr; });
        wait(0.1);
    }
    void press(std::string_view name) {
        auto* found = part(name);
        ASSERT_TRUE(found) << name;
        program.click(found->boundsIn(ui()->viewPort().nativeStage()).center());
    }
    std::int64_t balance() { return whole(ask("User.get")["userinfo"]["coins"]); }
};

TEST_F(OperatorTest, AGiftComesOnceAndAMessageLeadsToItsMachine) {
    logIn();
    wait(1);
    next(R"({"players": {"level": 3, "coins": 100000}})");
    bus().dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_GAME_DATA, Value::record({{"level", 3}}));
    enter("101");
    leave();
    untilPart("message");
    press("action_mc");
    until("machine", [&] { return ui()->roomView() && ui()->roomView()->visible() && console().activated(); });
    EXPECT_EQ(get<SlotRoom>()->id(), "103");
    EXPECT_FALSE(part("message"));

    next(R"({"players": {"coins": 100}})");
    next(R"({"call": "Game.machineSpin", "stops": [1, 2, 3, 4, 5]})");
    bus().dispatch<CoinsEvent>(CoinsEvent::BALANCE, CallPlace::next(), 100);
    untilPart("gift");
    EXPECT_EQ(get<PopupManager>()->onStage(), 1u);
    press("action_mc");
    until("closed", [&] { return get<PopupManager>()->onStage() == 0; });
    EXPECT_EQ(player().coins(), 5100);
    EXPECT_EQ(balance(), 5100);
    bus().dispatch<CoinsEvent>(CoinsEvent::BALANCE, CallPlace::next(), 100);
    wait(2);
    EXPECT_FALSE(part("gift"));
    EXPECT_EQ(get<PopupManager>()->onStage(), 0u);
}

TEST_F(OperatorTest, AChallengeIsWonInAMachineThoughThePlayerSpinsOn) {
    logIn();
    wait(1);
    next(R"({"players": {"level": 2, "coins": 1000000}})");
    enter("101");
    ASSERT_EQ(all<ChristmasEvent2014View>().size(), 1u);
    int told = 0;
    count(SpecialEventsEvent::CHALLENGE_COMPLETED, told);
    for (int i = 0; i < 26; ++i) {
        next(R"({"call": "Game.machineSpin", "stops": [1, 2, 3, 4, 5]})");
        spin(); // on, as soon as the machine lets him
    }
    EXPECT_EQ(told, 1);
    EXPECT_EQ(player().coins(), balance());

    // After the last one nothing more is to be done here.
    bus().dispatch<SpecialEventsEvent>(
        SpecialEventsEvent::CHALLENGE_COMPLETED,
        Value::record({{"display_message", "All done!"}, {"is_all_challenge_completed", true}}));
    wait(10);
    for (auto& panel : all<ChristmasEvent2014View>().at(0)->children()) EXPECT_LE(panel->x() + panel->width(), 0);
    leave();
    EXPECT_TRUE(all<ChristmasEvent2014View>().empty());
}

TEST_F(OperatorTest, AFinishedPuzzleComesBackWhole) {
    logIn();
    wait(1);
    next(R"({"players": {"level": 2}})");
    enter("101");
    leave();
    until("list", [&] { return present(get<AdminPopups>()->getAdminPopupDataByPopupId("heart-puzzle")); });
    auto record = get<AdminPopups>()->getAdminPopupDataByPopupId("heart-puzzle").clone();
    record.set("dynamic", 0);
    record.set("action", Value::record({{"type", "PUZZLE"}, {"value", 1}, {"status", 1}}));
    bus().dispatch<PopupRequest<PopupSalesAndMessages>>(PopupCreateEvent::CREATE,
                                                        make<PopupSalesAndMessagesParamVO>(record), true);
    untilPart("play_btn");
    auto* first = part("play_btn");
    press("play_btn");
    until("again", [&] { return part("play_btn") && part("play_btn") != first; });
    EXPECT_EQ(get<PopupManager>()->onStage(), 1u);
}

TEST_F(OperatorTest, ButtonsDoWhatTheySay) {
    logIn();
    wait(1);
    auto start = player().coins();
    auto open = [this](const char* popup) {
        auto record = Value::record({{"popup_id", popup}, {"dynamic", 1}});
        bus().dispatch<PopupRequest<PopupSalesAndMessages>>(PopupCreateEvent::CREATE,
                                                            make<PopupSalesAndMessagesParamVO>(record), true);
        untilPart("title_tf");
    };
    open("starter-chest");
    press("action_mc");
    until("purchase", [&] { return player().coins() == start + 200000; });
    wait(1);
    press("btn_1");
    wait(1);
    EXPECT_EQ(get<PopupManager>()->onStage(), 0u);

    open("letters");
    press("action_mc"); // not without an address
    press("email_txt");
    program.type("ann@example.org");
    wait(0.1);
    press("action_mc");
    press("cancel_btn");
    press("action_mc");
    press("confirm_btn");
    until("thanks", [&] { return part("email_bonus")->visible(); });
    press("okay_btn");
    EXPECT_EQ(player().coins(), start + 210000);

    open("favourite");
    press("btn_2");
    press("action_mc");
    until("thanks", [&] { return part("btn_1") && !part("title_tf"); });
    press("btn_1");
    wait(1);
    EXPECT_EQ(get<PopupManager>()->onStage(), 0u);
    EXPECT_EQ(player().coins(), start + 215000);
    EXPECT_EQ(balance(), start + 215000);
}

} // namespace
} // namespace zumo
