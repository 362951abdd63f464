/*
 * Drives the profile, gift, inbox and friends screens through taps, keys and bus events, and
 * checks what they show and what the server holds. Refusals, delays and short times are set with
 * next() ahead of the call they concern. open() serves where a screen must come up; where it may
 * be refused or stay busy, the event is dispatched directly and the test waits for something else.
 * Popups are cleared away between steps, because top(), message() and onStage() look at whatever
 * is still there.
 */
#include "tests/slots/buddy/BuddyScreens.h"
#include "slots/buddy/BSUserMediator.h"
#include "slots/lobby/FriendsLadder.h"
#include "slots/popups/PopupManager.h"
#include "slots/room/SlotRoom.h"

#include <SDL_keycode.h>
#include <gtest/gtest.h>

namespace zumo {
namespace {

struct BuddyScreensTest : testing::Test, BuddyScreens {};

TEST_F(BuddyScreensTest, HisNewNameIsSavedWhenHeCloses) {
    program.click({145, 48}); // his picture in the top bar
    untilScreen(Type::USER_PROFILE);
    const auto before = player().vo().name;
    program.click(placeOf(part("cBlink")));
    // The blanks around the name must be gone at the server, which has to know him as "Robin"
    // exactly.
    program.type("  Robin ");
    press("close_btn");
    EXPECT_FALSE(popup());
    // The popup has gone at once while the saving may still be under way, hence the wait for the
    // server's answer.
    until("name", [&] { return text(ask("User.get")["userinfo"]["name"]) == "Robin"; });

    // The next saving fails. A message must say so, and his name has to be Robin still, although
    // an X was typed.
    next(R"({"call": "User.updateData", "err": 1})");
    open(Type::USER_PROFILE);
    program.click(placeOf(part("fieldProfileName")));
    program.type("X");
    press("close_btn");
    until("message", [&] { return message().starts_with("Your new name"); });
    EXPECT_EQ(player().vo().name, "Robin");

    // The back key takes back what he is typing, and leaves when he has ended it.
    open(Type::USER_PROFILE);
    program.click({310, 142}); // beside his name, but on its plate
    program.type("Ro");
    // While he types, the back key belongs to the field: it restores Robin and leaves the popup
    // open.
    program.key(KeyEvent::BACK);
    ASSERT_TRUE(popup());
    EXPECT_EQ(read("fieldProfileName"), "Robin");
    program.click({310, 142});
    program.type(" Jr.");
    // Return ends the typing, so the back key that follows closes the popup, and the longer name
    // is saved.
    program.key(SDLK_RETURN);
    program.key(KeyEvent::BACK);
    EXPECT_FALSE(popup());
    until("name", [&] { return text(ask("User.get")["userinfo"]["name"]) == "Robin Jr."; });

    // Not when somebody else closes the popup.
    open(Type::USER_PROFILE);
    program.click(placeOf(part("fieldProfileName")));
    program.type("Y");
    get<PopupManager>()->closeAllPopups();
    EXPECT_EQ(text(ask("User.get")["userinfo"]["name"]), "Robin Jr.");
}

TEST(GiftTest, ItsTimeIsToldInWords) {
    constexpr std::int64_t day = 86400;
    // Below a day the text is hours and minutes, cut down: 86399 seconds give 23:59. From a day on
    // it is whole days, rounded up: 86401 seconds are already 2 days. Zero means that there is no
    // limit.
    const std::pair<std::int64_t, const char*> cases[] = {{0, "unlimited"},   {60, "00:01"},  {3660, "01:01"},
                                                          {day - 1, "23:59"}, {day, "1 day"}, {day + 1, "2 days"},
                                                          {3 * day, "3 days"}};
    for (auto [seconds, told] : cases) EXPECT_EQ(lastingText(seconds), told) << seconds;
}

TEST_F(BuddyScreensTest, OneGiftIsOnShowUntilItsTimeIsOver) {
    for (auto* giver : {"1001", "1002"}) {
        next(fmt::format(R"({{"regular": "{}", "does": "gift", "for": "{}"}})", giver, player().id()));
        ask("User.get");
    }
    open(Type::USER_PROFILE);
    press("tab3");
    // Waits for a name in the second row, because the test needs both gifts and the rows are
    // filled after the tab has opened.
    until("gifts",
          [&] { return !isWaiting() && !dynamic_cast<vec::TextField&>(*gift(1).find("giftName")).text().empty(); });
    // The gift on show is known by its disabled button.
    auto isShown = [&](int row) { return !gift(row).find<vec::Clip>("displayBtn")->enabled(); };
    auto show = [&](int row) {
        program.click(placeOf(*gift(row).find("displayBtn")));
        untilScreen(Type::GENERIC_POPUP);
        // Read before okBtn closes the popup, for afterwards read() would look at the screen
        // beneath.
        auto told = read("body");
        press("okBtn");
        return told;
    };
    EXPECT_FALSE(isShown(0) || isShown(1));
    EXPECT_EQ(show(1), "Your gift is now active");
    EXPECT_TRUE(!isShown(0) && isShown(1));
    ASSERT_TRUE(player().userVO().gift);

    // The server says that this gift has no time left. It must leave the list instead of going on
    // show, so the gift from row 1, which is on show still, moves up to row 0 and row 1 is hidden.
    next(R"({"call": "Gifts.useGift", "answer": {"expires_in_secs": 0}})");
    EXPECT_EQ(show(0), "Gift Expired");
    EXPECT_TRUE(isShown(0)) << "the other one has moved up";
    EXPECT_FALSE(gift(1).visible());
}

TEST_F(BuddyScreensTest, AGiftStaysOnShowWhenAnotherOfItsKindHasLengthenedItsTime) {
    next(fmt::format(R"({{"regular": "1001", "does": "gift", "for": "{}"}})", player().id()));
    ask("User.get");
    // Taken from what the player holds at the server, so that the wishes below name a gift that
    // both sides know.
    const auto gift = get<GiftItems>()->getGiftItemByID(text(ask("Gifts.activeGifts")[0]["gift_id"]));
    const auto noSeconds = fmt::format(
        R"({{"call": "Gifts.activeGifts", "answer": [{{"gift_id": "{}", "expires_in_secs": 0}}]}})", gift->id);
    // What may happen when the 5 seconds are over. The first wish merely delays the answer, and
    // the gift must stay. An answer of no seconds, an error and the advance each have to end it.
    const struct {
        std::string wish;
        bool isOver;
    } ends[] = {{R"({"call": "Gifts.activeGifts", "delay": 1})", false},
                {noSeconds, true},
                {R"({"call": "Gifts.activeGifts", "err": 1})", true},
                {R"({"advance": 8640000})", true}};
    int asked = 0;
    bus().addListener(ApplicationEvent::MAKE_AMF_CALL, game.get(), [&](Event& event) {
        asked += dynamic_cast<AMFCallEvent&>(event).call->api == "Gifts.activeGifts";
    });
    for (auto& [wish, isOver] : ends) {
        next(R"({"call": "Gifts.useGift", "answer": {"expires_in_secs": 5}})");
        bus().dispatch<BSGet<Ref<GiftItemVO>>>(BSGetDataEvent::DISPLAY_GIFT, gift);
        // A reference, so the waits below see the player's gift as it is at each look, including
        // none.
        auto& shown = player().userVO().gift;
        // The 5 is the mark of the answer set above. The second wait ends once the gift is gone or
        // carries another time, which tells the two outcomes apart from the state before.
        until("a gift on show", [&] { return shown && shown->remainingTime == 5; });
        next(wish);
        until("its end", [&] { return !shown || shown->remainingTime != 5; });
        EXPECT_EQ(shown == nullptr, isOver) << wish;
        wait(2);
        // std::exchange reads the count and sets it to 0 for the next case. The two seconds before
        // it give a repeated question time to show itself, as exactly one is allowed.
        EXPECT_EQ(std::exchange(asked, 0), 1) << wish;
        EXPECT_EQ(get<PopupManager>()->onStage(), 0u) << wish;
    }
}

TEST_F(BuddyScreensTest, TheInboxsNumberGoesOnHoweverHeLeavesIt) {
    int asked = 0;
    count(BSGetDataEvent::GET_NOTIFICATION_COUNT, asked);
    const char* wishes[] = {R"({"call": "Friends.getPendingRequests", "delay": 2000})",
                            R"({"call": "Invites.getPendingInvites", "err": 1})"};
    for (auto* wish : wishes) {
        next(wish);
        // Dispatched without open(), which would wait until the screen takes taps; here he leaves
        // after half a second, whether the answer has come or not.
        bus().dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, make<BuddyPopupParamVO>(Type::USER_INBOX));
        wait(0.5);
        program.key(KeyEvent::BACK);
        wait(5);
        get<PopupManager>()->closeAllPopups();
        // Drops what was asked while the inbox was open or closing, so that just the 125 seconds
        // after it count.
        asked = 0;
        wait(125);
        EXPECT_GE(asked, 1) << wish;
    }
}

TEST_F(BuddyScreensTest, SomebodyOfTheRowIsAskedReportedAndJoined) {
    open(Type::OTHERS_PROFILE, somebody("1001", "101"));
    EXPECT_TRUE(read("fieldGameStatus").starts_with("Playing ")) << read("fieldGameStatus");
    press("reportBtn");
    EXPECT_TRUE(part("reportCancelBtn").visible());
    // The two buttons take turns: tapping one brings the other, so he can step back from a report.
    press("reportCancelBtn");
    EXPECT_TRUE(part("reportBtn").visible());

    press("addBtn");
    untilScreen(Type::GENERIC_POPUP);
    EXPECT_EQ(read("body"), "Request Sent");
    press("okBtn");
    EXPECT_EQ(top(), Type::OTHERS_PROFILE);
    // Once the request is sent the button is off, so he can't ask the same person again from here.
    EXPECT_FALSE(dynamic_cast<vec::Clip&>(part("addBtn")).enabled());

    press("joinBtn");
    auto untilPlaying = [this](const char* machine) {
        until(machine, [&] {
            // All of it is needed before the next tap: the right id, a view that is there and
            // visible, and an activated console. The view is tested for null first, as there may
            // be none between two rooms.
            return get<SlotRoom>()->id() == machine && ui()->roomView() && ui()->roomView()->visible() &&
                   console().activated();
        });
    };
    untilPlaying("101");

    // Out of this machine into another one, by way of his own friends.
    next(R"({"regular": "1002", "plays": "102"})");
    next(fmt::format(R"({{"regular": "1002", "does": "request", "for": "{}"}})", player().id()));
    bus().dispatch<BSGetDataEvent>(BSGetDataEvent::GET_USER_REQUEST);
    Ref<FriendRequestVO> request;
    until("request", [&] {
        // Others may have sent requests as well, so this one is picked by its sender.
        for (auto& one : get<BSInbox>()->friendRequests())
            if (one->sender->id() == "1002") request = one;
        return request != nullptr;
    });
    int accepted = 0;
    count(BSSetDataEvent::USER_REQUEST_ACTION_FEEDBACK, accepted);
    bus().dispatch<BSGet<Ref<RequestAcceptVO>>>(BSGetDataEvent::USER_FRIEND_REQUEST_ACTION,
                                                make<RequestAcceptVO>(request, true));
    // Waits for an empty stage, too, since a popup left over could lie above the picture that is
    // tapped next.
    until("friendship", [&] { return accepted > 0 && get<PopupManager>()->onStage() == 0; });
    program.click({145, 48});
    untilScreen(Type::USER_PROFILE);
    EXPECT_TRUE(read("fieldGameStatus").starts_with("Playing ")) << read("fieldGameStatus");
    press("tab2");
    until("friends", [&] { return !isWaiting(); });
    // Whom he has asked before may have agreed meanwhile, and stand there, too.
    Point place;
    // His friend's row isn't known beforehand, so the field with the name is searched for in the
    // whole section, and its place on the stage is tapped.
    art().find<vec::Sprite>("sect2")->forEachBelow([&](vec::DisplayObject& object) {
        auto* field = dynamic_cast<vec::TextField*>(&object);
        if (field && field->text() == request->sender->vo().name) place = placeOf(object);
    });
    program.click(place);
    untilScreen(Type::OTHERS_PROFILE);
    press("joinBtn");
    untilPlaying("102");

    // Friends need not be invited to where they are, if the server says where that is.
    next(R"({"stranger": 0})");
    // This puts 1001 into 102, where the player and 1002 are already. Nobody who is online is then
    // left to invite, and the screen has to say so.
    next(R"({"regular": "1001", "plays": "102"})"); // he may have agreed meanwhile
    until("the room", [&] { return get<PopupManager>()->onStage() == 0; });
    program.click({145, 48});
    untilScreen(Type::USER_PROFILE);
    press("inviteBtn");
    untilScreen(Type::INVITE_FRIENDS);
    EXPECT_EQ(read("no_online_txt"), "All friends who are online are already here.");
}

TEST_F(BuddyScreensTest, AListOfThousandsShowsEverybody) {
    open(Type::USER_PROFILE);
    press("tab2");
    // The server's own list must be in before the crowd is sent, or it could replace the crowd
    // later.
    until("friends", [&] { return !isWaiting(); });
    Friends crowd;
    for (int i = 1; i <= 2000; ++i) {
        crowd.push_back(make<Friend>());
        crowd.back()->setListData(Value::record({{"user_id", i + 5000}, {"name", fmt::format("Friend {}", i)}}));
    }
    bus().dispatch<BSSet<Friends>>(BSSetDataEvent::GET_USER_FRIENDS_LIST, crowd);
    auto& list = *popup()->bsContainerList().back()->container->find<vec::Sprite>("sect2");
    /// The names that can be seen, from the top.
    auto seen = [&] {
        std::vector<std::string> names;
        // The window reaches from 106, 278 to 1136, 726 on the stage. A name counts if its center
        // lies inside and neither it nor a parent below the list is hidden; fields without text
        // are passed over.
        const Rectangle window{106, 278, 1030, 448};
        list.forEachBelow([&](vec::DisplayObject& object) {
            if (object.name() != "userName") return;
            bool isSeen = window.contains(placeOf(object));
            for (auto* above = &object; above && above != &list; above = above->parent())
                isSeen = isSeen && above->visible();
            auto name = dynamic_cast<vec::TextField&>(object).text();
            if (isSeen && !name.empty()) names.push_back(name);
        });
        return names;
    };
    // The first page ends with Friend 7, and a swipe of 120 goes on by eight names. So page k,
    // counted from 0, begins with Friend 8k: seven swipes lead to 56, and one back to 48.
    EXPECT_EQ(seen().back(), "Friend 7");
    for (int page = 0; page < 7; ++page) swipe(-120);
    ASSERT_EQ(seen().size(), 8u);
    EXPECT_EQ(seen().front(), "Friend 56");
    swipe(120);
    EXPECT_EQ(seen().front(), "Friend 48");

    auto slider = list.find("slider")->boundsIn(ui()->viewPort().nativeStage());
    // Two above the slider's lower edge, so that the tap still hits it, but at its very end.
    program.click({slider.center().x, slider.y + slider.height - 2});
    wait(0.1);
    // 2000 is 8 times 250, so the last page begins with Friend 2000 and has nobody else.
    EXPECT_EQ(seen(), std::vector<std::string>{"Friend 2000"});
}

TEST_F(BuddyScreensTest, WhateverIsRefusedIsToldAndLeavesNoScreenGray) {
    auto stranger = somebody("1001", "101");
    // Names the refused call, the screen, the taps that lead to the call, and what is on top
    // afterwards. Where there are no buttons, opening the screen makes the call by itself. Where
    // nothing is left, the popup has to go as well.
    const struct {
        const char* call;
        std::string_view screen;
        std::vector<const char*> buttons;
        std::string_view left; ///< the screen that stays
    } cases[] = {
        {"User.getProfileData", Type::USER_PROFILE, {}, Type::USER_PROFILE},
        {"Friends.getAllFriends", Type::USER_PROFILE, {"tab2"}, Type::USER_PROFILE},
        {"Gifts.activeGifts", Type::USER_PROFILE, {"tab3"}, Type::USER_PROFILE},
        {"Friends.getDetailedFriendData", Type::OTHERS_PROFILE, {}, ""},
        {"Friends.addFriend", Type::OTHERS_PROFILE, {"addBtn"}, Type::OTHERS_PROFILE},
        {"Reports.reportUser", Type::OTHERS_PROFILE, {"reportBtn"}, Type::OTHERS_PROFILE},
    };
    for (auto& [call, screen, buttons, left] : cases) {
        next(fmt::format(R"({{"call": "{}", "err": 1}})", call));
        bus().dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, make<BuddyPopupParamVO>(screen, stranger));
        // Without buttons the refusal may close the screen before it is ready, so waiting for it
        // could fail; the message is enough there.
        if (!buttons.empty()) untilScreen(screen);
        for (auto* button : buttons) press(button);
        until(call, [&] { return !message().empty(); });
        // message() reads the last plaque on stage, so one that stayed would end the next case's
        // wait at once.
        for (auto* plaque : all<PopupPlaquesView>()) plaque->close();
        wait(0.1);
        EXPECT_EQ(top(), left) << call;
        // isWaiting() and press() need a popup, and in one case it has rightly gone.
        if (!popup()) continue;
        EXPECT_FALSE(isWaiting()) << call;
        press("close_btn");
        EXPECT_FALSE(popup()) << call;
    }
}

} // namespace
} // namespace zumo
