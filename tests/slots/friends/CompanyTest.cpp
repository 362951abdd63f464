/*
 * Plays a logged-in player against the regulars of a local test server and checks what friends do
 * to his game: he follows them into rooms, befriends them and collects what they send. The server
 * is instructed through next, the game is asked through events on its bus, and until polls for the
 * effect. Joining and befriending both need the Friend object that a search delivers, so a search
 * comes first.
 */
#include "slots/friends/BSInbox.h"
#include "slots/lobby/FriendsLadder.h"
#include "slots/room/SlotRoom.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// A player among the regulars of the local server.
struct CompanyTest : testing::Test, PlayedGame {
    CompanyTest() : PlayedGame(tests::pack) { logIn(); }

    // The answer arrives as an event, so the listener has to be in place before the search is
    // sent. It writes into a local variable and is therefore removed before the method returns.
    Ref<Friend> found(const std::string& code) {
        Ref<Friend> player;
        bus().addListener(BSSetDataEvent::SEARCH_FRIEND_FEEDBACK, game.get(),
                          [&](Event& event) { player = dynamic_cast<BSSet<Ref<Friend>>&>(event).what; });
        bus().dispatch<BSGet<std::string>>(BSGetDataEvent::SEARCH_FRIEND, code);
        until("friend", [&] { return player != nullptr; });
        bus().removeListeners(BSSetDataEvent::SEARCH_FRIEND_FEEDBACK, game.get());
        return player;
    }
    void join(const std::string& code) {
        auto player = found(code);
        bus().dispatch<FriendsLadderEvent>(FriendsLadderEvent::FRIEND_ACTION_JOIN, player, "his machine");
    }
    // The room's id alone is not enough, as the tests spin right afterwards: the view has to be
    // visible and the console activated. The view is tested for null first.
    void untilPlaying(const std::string& machine) {
        until(machine, [&] {
            return get<SlotRoom>()->id() == machine && ui()->roomView() && ui()->roomView()->visible() &&
                   console().activated();
        });
    }
};

TEST_F(CompanyTest, AFriendIsFollowedFromTheLobbyAndFromOneMachineIntoAnother) {
    next(R"({"regular": "1001", "plays": "101"})");
    next(R"({"regular": "1002", "plays": "102"})");
    join("1001");
    untilPlaying("101");
    spin();
    join("1002");
    untilPlaying("102");
    spin();

    // An empty "plays" puts the friend on no machine. Following him then ends in a popup, and the
    // player stays in 102.
    next(R"({"regular": "1001", "plays": ""})");
    join("1001");
    until("refusal", [this] { return get<PopupManager>()->onStage() > 0; });
    EXPECT_EQ(get<SlotRoom>()->id(), "102");
}

TEST_F(CompanyTest, WhoAcceptsHisRequestCountsWhenHeLooksAtHisProfileNext) {
    next(R"({"stranger": 0})"); // others count his friends at the start only
    const auto before = player().userVO().totalFriends;
    int asked = 0;
    count(BSSetDataEvent::ADD_FRIEND_FEEDBACK, asked);
    bus().dispatch<BSGet<Ref<Friend>>>(BSGetDataEvent::ADD_FRIEND, found("1001"));
    until("his request", [&] { return asked > 0; });
    next(fmt::format(R"({{"regular": "1001", "does": "accept", "for": "{}"}})", player().id()));
    // The profile is requested anew on each poll, because one fetched before the acceptance was
    // counted would bring the old total.
    until("a friend", [&] {
        bus().dispatch<BSSetDataEvent>(BSSetDataEvent::GET_USER_PROFILE_DATA);
        wait(0.2);
        return player().userVO().totalFriends == before + 1;
    });
}

TEST_F(CompanyTest, TheLobbyShowsFriendsAndWhatTheySend) {
    auto& ladder = *all<LobbyFriendsLadder>().at(0);
    until("company", [&] { return ladder.shown > 5; });
    next(fmt::format(R"({{"regular": "1001", "does": "coins", "for": "{}"}})", player().id()));
    bus().dispatch<BSGetDataEvent>(BSGetDataEvent::GET_NOTIFICATION_COUNT);
    until("its badge", [&] { return player().vo().emailNotificationCount == 1; });
    // Read before the gift is collected, so that the 2000 are measured from it.
    auto coins = player().coins();
    bus().dispatch<BSGetDataEvent>(BSGetDataEvent::GET_USER_REQUEST);
    auto inbox = get<BSInbox>();
    until("gift", [&] { return !inbox->giftRequests().empty(); });
    bus().dispatch<BSGet<Ref<GiftRequestVO>>>(BSGetDataEvent::COLLECT_COINS_GIFT, inbox->giftRequests()[0]);
    until("coins", [&] { return player().coins() == coins + 2000; });
    EXPECT_EQ(whole(ask("User.get")["userinfo"]["coins"]), player().coins());
}

} // namespace
} // namespace zumo
