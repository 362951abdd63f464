#include "slots/rounds/RoundPopups.h"
#include "slots/rounds/SocialRound.h"
#include "tests/slots/buddy/BuddyScreens.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// The test plays the server's part of a round.
struct RoundsTest : testing::Test, PlayedGame {
    RoundsTest() : PlayedGame(tests::pack) { logIn(); }

    void push(const char* command, const char* data) {
        next(fmt::format(R"({{"push": "{}", "data": {}}})", command, data));
    }
    template<class Popup>
    vec::Clip& untilArt() {
        vec::Clip* art = nullptr;
        until(className<Popup>(), [&] {
            auto popups = all<Popup>();
            if (!popups.empty())
                for (auto& child : popups[0]->flashContent()->children())
                    if (auto* clip = dynamic_cast<vec::Clip*>(child.get())) art = clip;
            return art != nullptr;
        });
        wait(0.1);
        return *art;
    }
    template<class Popup>
    static std::string className() {
        return std::string(classOf<Popup>().name());
    }
    std::string read(vec::Clip& art, const char* field) { return art.find<vec::TextField>(field)->text(); }
    void press(vec::Clip& art, const char* button) {
        program.click(art.find(button)->boundsIn(ui()->viewPort().nativeStage()).center());
        wait(0.2);
    }
    void begin() {
        push("SB_Starting", R"({"TriggeredBy": "Maximiliana Ferreira", "pic": ""})");
        wait(1);
        push("SB_Confirmation", R"({"Eligible": true})");
    }
    bool isInRound() { return get<SocialBonusModel>()->isUserInSocialRound; }
};

TEST_F(RoundsTest, ARoundGoesFromItsAnnouncementToItsResult) {
    next(R"({"players": {"level": 40, "coins": 100000}})");
    enter("202");
    push("SB_Confirmation", R"({"Eligible": true})"); // of a round that nobody has announced
    begin();                                          // he has not played here yet
    wait(1);
    EXPECT_FALSE(isInRound());

    spin();
    begin();
    EXPECT_EQ(read(untilArt<PopupSocialBonusTriggered>(), "tf_name_1"), "Maximiliana");
    EXPECT_TRUE(isInRound());
    push("SB_RoundBeginTimer", R"({"timeleft": 3, "teamname": "Blue"})");
    auto& countdown = untilArt<PopupSocialBonus3SecCounter>();
    EXPECT_TRUE(all<PopupSocialBonusTriggered>().empty());
    push("SB_RoundBeginTimer", R"({"timeleft": 2, "teamname": "Blue"})");
    until("2", [&] { return read(countdown, "tf_time") == "2"; });
    push("SB_GamePlayStarts", R"({"jackpot": 10000, "timer": 90})");
    until("play", [&] { return get<PopupManager>()->onStage() == 0; });

    // Who leaves now is asked first, and may stay.
    program.click(*dynamic_cast<HUDView&>(*ui()->hudView()).backToLobby);
    press(untilArt<PopupSocialBonusLobbyWarn>(), "btn_2");
    EXPECT_TRUE(isInRound());

    push("SB_UserWinnings", R"({"Jackpot": 12000, "UserWinning": 250, "social_game_id": 1, "TeamScore": [
        {"Rank": 2, "Winning": 3000, "Name": "Red"}, {"Rank": 1, "Winning": 5000, "Name": "Blue"},
        {"Rank": 3, "Winning": 1000, "Name": "Green"}]})");
    auto& result = untilArt<PopupSocialBonusResults>();
    EXPECT_EQ(read(result, "tf_win_1_1"), "5,000");
    EXPECT_EQ(read(result, "tf_my_share_1"), "YOU WIN 250");
    press(result, "back_btn");
    EXPECT_FALSE(isInRound());
    EXPECT_FALSE(get<PopupManager>()->isBlocking());
    spin();
}

TEST_F(RoundsTest, WhoLeavesOrLosesHisLineIsInNoRoundAnyMore) {
    next(R"({"players": {"level": 40, "coins": 100000}})");
    for (bool isCutOff : {false, true}) {
        enter("202");
        spin();
        begin();
        untilArt<PopupSocialBonusTriggered>();
        push("SB_RoundBeginTimer", R"({"timeleft": 3, "teamname": "red"})");
        push("SB_GamePlayStarts", R"({"jackpot": 10000, "timer": 90})");
        until("play", [&] { return get<PopupManager>()->onStage() == 0; });
        if (isCutOff) {
            dialogs = 0;
            next(R"({"hangUp": true})");
            until("word of it", [&] { return dialogs > 0; });
            wait(1);
            program.click({640, 560});
        } else {
            program.click(*dynamic_cast<HUDView&>(*ui()->hudView()).backToLobby);
            press(untilArt<PopupSocialBonusLobbyWarn>(), "btn_1");
        }
        untilLobby();
        EXPECT_FALSE(isInRound());
        EXPECT_FALSE(get<PopupManager>()->isBlocking());
    }
}

} // namespace
} // namespace zumo
