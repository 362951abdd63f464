/*
 * Checks what the game tells a player's social network and what it pays him for: stories after a
 * new level or a find, a visit to a page, invitations. The device is a local one that records the
 * calls it gets and gives the replies a test chooses. A test opens a popup through an event,
 * presses its parts by name, then reads the recorded stories, the coins or the text on stage. The
 * constructor closes the popups left after the login, so that they do not mix with those of the
 * test.
 */
#include "runtime/vector/TextField.h"
#include "slots/core/FacebookEvent.h"
#include "slots/friends/BuddyEvents.h"
#include "slots/operator/PopupSalesAndMessages.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// A player with friends in the social network.
class SharingTest : public testing::Test, protected PlayedGame {
protected:
    SharingTest() : PlayedGame(tests::pack, 1280, 800, true) {
        logIn(PreloaderEvent::FACEBOOK_LOGIN);
        press("btn_1");  // thanks for connecting
        ask("User.get"); // and by then it is known what the operator has for him
        wait(1);
        get<PopupManager>()->closeAllPopups();
    }

    // Goes through the container without stopping, so of several parts with one name the last one
    // visited is returned, and null if there is none. Names are compared exactly: "Like_btn" and
    // "like_btn" are two parts.
    vec::DisplayObject* part(std::string_view name) const {
        vec::DisplayObject* found = nullptr;
        ui()->viewPort().flashDisplaysContainer->forEachBelow([&](vec::DisplayObject& one) {
            if (one.name() == name) found = &one;
        });
        return found;
    }
    // Waits until the part exists, then looks it up again after the pause, since the stage may
    // have changed meanwhile. The click goes to the centre of its bounds, measured on the native
    // stage.
    void press(std::string_view name) {
        until(name, [&] { return part(name) != nullptr; });
        wait(0.2);
        program.click(part(name)->boundsIn(ui()->viewPort().nativeStage()).center());
        wait(0.1);
    }
    void open(const char* popup) {
        auto record = Value::record({{"popup_id", popup}, {"dynamic", 1}});
        bus().dispatch<PopupRequest<PopupSalesAndMessages>>(PopupCreateEvent::CREATE,
                                                            make<PopupSalesAndMessagesParamVO>(record), true);
    }
    /// What his friends have read so far: the description is the third thing that the network is told.
    std::vector<std::string> stories() const {
        std::vector<std::string> told;
        for (auto& call : device->asked("postFeedWithoutDialog")) told.push_back(text(call.arguments[2]));
        return told;
    }
};

TEST_F(SharingTest, FriendsHearOfWhatThePlayerWantsThemToHear) {
    auto levelUp = [this] {
        bus().dispatch<PlaqueEvent>(PlaqueEvent::SHOW,
                                    make<PlaqueParamVO>("level_up", Value::record({{"txt_lvl", "2"}})), true);
    };
    levelUp();
    press("share_mc");
    wait(2);
    ASSERT_EQ(stories().size(), 1u);
    EXPECT_EQ(stories()[0], "I just reached level 1 in Slots Zumo!");
    levelUp();
    // Pressing the check takes the sharing back: the button goes to its first frame, and leaving
    // adds no second story.
    press("share_check");
    EXPECT_EQ(dynamic_cast<vec::Clip&>(*part("action_mc")).currentFrame(), 1) << "it says SHARE no more";
    press("back_btn");
    wait(2);
    EXPECT_EQ(stories().size(), 1u) << "not this time";

    // The baseline for the gift is taken before the popup opens. The story of the level stays
    // recorded, so the one about the coins is the second, at index 1.
    auto coins = player().coins();
    next(R"({"call": "Promotions.getPopupContent", "moment": 1})");
    open("under-the-cushions");
    press("share_mc");
    until("gift", [&] { return player().coins() == coins + 5000; });
    until("the end", [&] { return get<PopupManager>()->onStage() == 0; });
    ASSERT_EQ(stories().size(), 2u);
    EXPECT_EQ(stories()[1], player().vo().name + " found coins in the Slots Zumo couch!");
}

TEST_F(SharingTest, WhoLooksAtTheGamesPageIsPaidOnce) {
    next(R"({"players": {"level": 8}})");
    auto coins = player().coins();
    open("fans");
    press("Like_btn");
    press("like_btn");
    press("close_btn");
    press("btn_1");
    until("reward", [&] { return player().coins() == coins + 1000; });
    EXPECT_EQ(whole(ask("User.get")["userinfo"]["coins"]), coins + 1000);
    // The event is repeated after the reward has been paid. The balance must stay at the first one
    // plus 1000 and not reach plus 2000.
    bus().dispatch<FacebookEvent>(FacebookEvent::LIKE);
    press("close_btn");
    wait(2);
    EXPECT_EQ(get<PopupManager>()->onStage(), 0u);
    EXPECT_EQ(player().coins(), coins + 1000);
}

TEST_F(SharingTest, HowAnInvitationEndedIsTold) {
    using Reply = LocalDevice::Reply;
    for (auto [reply, outcome] : {std::pair(Reply::yes, "Request Sent"), {Reply::cancel, "Request Canceled"}}) {
        // Set before the popup opens, so that the reply is in force when the button sends the
        // request.
        device->behaviour.socialRequest = reply;
        bus().dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, make<BuddyPopupParamVO>(BuddyPopupParamVO::ADD_BUDDIES));
        press("fbBtn");
        until(outcome, [&, outcome = outcome] {
            auto* body = dynamic_cast<vec::TextField*>(part("body"));
            return body && body->text() == outcome;
        });
        wait(4);
        press("close_btn");
        EXPECT_EQ(get<PopupManager>()->onStage(), 0u);
    }

    std::string page;
    device->onPage = [&](auto& url) { page = url; };
    bus().dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, make<BuddyPopupParamVO>(BuddyPopupParamVO::ADD_BUDDIES));
    press("emailBtn");
    EXPECT_TRUE(page.starts_with("mailto:?subject=")) << page;
    // A bare # would start the fragment of the address and cut the rest of the mail off.
    EXPECT_EQ(page.find('#'), std::string::npos) << page;
}

} // namespace
} // namespace zumo
