/*
 * Plays through requests, gifts, purchases and the search for friends, and compares the player's
 * coins with the server's where something was paid. What other people do and what the server
 * refuses is set with next() before the step that meets it. The helpers add taps within one tab
 * and the check of a message to those of BuddyScreens. untilMessage() also closes the message, so
 * the screen beneath can be used again when it returns.
 */
#include "slots/friends/GiftItems.h"
#include "slots/room/SlotRoom.h"
#include "slots/store/PurchaseVO.h"
#include "tests/slots/buddy/BuddyScreens.h"

#include <SDL_keycode.h>
#include <gtest/gtest.h>

namespace zumo {
namespace {

/// Inbox, gifts and the ways to new friends.
struct RequestsTest : testing::Test, BuddyScreens {
    void somebodyDoes(const char* id, const char* what) {
        next(fmt::format(R"({{"regular": "{}", "does": "{}", "for": "{}"}})", id, what, player().id()));
    }
    /// Presses something in the first row of the open tab.
    void pressIn(const char* section, std::string_view name) {
        program.click(placeOf(*art().find<vec::Sprite>(section)->find(name)));
        wait(0.1);
    }
    void untilMessage(std::string_view body) {
        untilScreen(Type::GENERIC_POPUP);
        EXPECT_EQ(read("body"), body);
        press("okBtn");
    }
    std::int64_t coins() { return player().coins(); }
    // Asks the server anew at each call, while coins() is what the client believes. Comparing the
    // two shows a payment that was counted on one side only.
    std::int64_t coinsAtServer() { return whole(ask("User.get")["userinfo"]["coins"]); }
};

TEST_F(RequestsTest, WhatOthersWantIsAnsweredAndLeavesTheInbox) {
    next(R"({"regular": "1004", "plays": "102"})");
    somebodyDoes("1001", "request");
    somebodyDoes("1002", "coins");
    somebodyDoes("1003", "gift");
    somebodyDoes("1004", "invite");
    open(Type::USER_INBOX);
    until("requests", [&] { return !isWaiting(); });
    auto inbox = get<BSInbox>();
    const auto asked = inbox->friendRequests().size(); // others may have asked by themselves
    ASSERT_GE(asked, 1u);

    // The first accept is refused, and the request must stay so that he can try again. The second
    // try takes exactly one away.
    next(R"({"call": "Friends.acceptFriendship", "err": 1})");
    pressIn("sect1", "acceptBtn");
    until("failure", [&] { return !message().empty(); });
    for (auto* plaque : all<PopupPlaquesView>()) plaque->close();
    wait(0.1);
    EXPECT_EQ(inbox->friendRequests().size(), asked);
    pressIn("sect1", "acceptBtn");
    untilMessage("Friend Request Accepted");
    EXPECT_EQ(inbox->friendRequests().size(), asked - 1);

    press("tab2");
    // The kinds and their order aren't fixed here, so the first row is answered until none is
    // left. This ends because an answered request leaves the list.
    while (!inbox->giftRequests().empty()) {
        const auto before = coins();
        // Gift and sender are noted beforehand, as the request is gone from the inbox after the
        // answer.
        const auto gift = inbox->giftRequests().at(0)->gift;
        const bool isCoins = gift->type == GiftItemVO::COINS_PACK_TYPE;
        const auto sender = inbox->giftRequests().at(0)->sender->vo().name;
        pressIn("sect2", "giftBtn");
        untilMessage(isCoins ? "Coins Collected!" : "Gift Sent to " + sender);
        // A pack of coins is collected and adds its coinsCount. Anything else is a gift that he
        // sends, and costs him its coinsCost.
        EXPECT_EQ(coins(), isCoins ? before + gift->coinsCount : before - gift->coinsCost);
    }
    EXPECT_EQ(coins(), coinsAtServer());

    press("tab3");
    pressIn("sect3", "joinBtn");
    EXPECT_FALSE(popup());
    until("his machine", [&] { return get<SlotRoom>()->id() == "102" && ui()->roomView(); });
    EXPECT_EQ(player().vo().emailNotificationCount, inbox->newFriendRequests());
}

TEST_F(RequestsTest, WhetherAMachineIsOpenToHimTheServerSays) {
    constexpr auto later = "103"; // as the game's own settings have it
    // Refuses one load. The same join has to work afterwards without this wish, so the client must
    // not turn him away by its own settings.
    next(R"({"call": "Game.machineLoad", "err": 403})");
    bus().dispatch<JoinRoomEvent>(JoinRoomEvent::JOIN, later);
    until("refusal", [&] { return message().starts_with("This machine opens at level "); });
    untilLobby();
    get<PopupManager>()->closeAllPopups();
    bus().dispatch<JoinRoomEvent>(JoinRoomEvent::JOIN, later);
    until("room", [&] { return ui()->roomView() && ui()->roomView()->visible() && console().activated(); });
    EXPECT_EQ(get<SlotRoom>()->id(), later);
}

TEST_F(RequestsTest, GiftsAreSentForCoinsAndForMoney) {
    open(Type::OTHERS_PROFILE, somebody("1001", "101"));
    press("sendGiftBtn");
    untilScreen(Type::SEND_GIFTS);
    const auto before = coins();
    pressIn("sect1", "dummyBtn");
    press("sendBtn");
    untilScreen(Type::GENERIC_POPUP);
    // The message ends with a name that isn't compared, so untilMessage(), which wants the whole
    // text, doesn't serve here.
    EXPECT_TRUE(read("body").starts_with("Gift Sent to ")) << read("body");
    press("okBtn");
    EXPECT_LT(coins(), before);
    EXPECT_EQ(coins(), coinsAtServer());
    // The button is off after a gift was sent, so another tap on it can't pay a second time.
    EXPECT_FALSE(dynamic_cast<vec::Clip&>(part("sendBtn")).enabled());

    press("tab2");
    pressIn("sect2", "dummyBtn");
    press("sendBtn");
    untilMessage("Gift has been Sent.");
    const auto& packs = get<StoreModel>()->coinPacks();
    // A gift sold for money needs a pack at nearly the same price with at most twice its coins.
    // For a gift of 1000 coins at 4.99, a pack of 1800 at 5.00 would do, but one of 2500 would
    // not. Gifts without a storeItemId are passed over.
    for (auto& gift : get<GiftItems>()->gifts())
        if (!gift->storeItemId.empty())
            EXPECT_TRUE(std::ranges::any_of(packs,
                                            [&](auto& pack) {
                                                return std::abs(number(pack->fields()["dollar_value"], 0) -
                                                                gift->dollars) < 0.02 &&
                                                       pack->coins() <= 2 * gift->coinsCount; // there may be a sale
                                            }))
                << gift->name << " is dearer than in the store";
}

TEST_F(RequestsTest, WhereAHostSellsCoinsFriendsGetThingsOnly) {
    player().host.sellsCoins = true;
    open(Type::OTHERS_PROFILE, somebody("1001", "101"));
    press("sendGiftBtn");
    untilScreen(Type::SEND_GIFTS);
    // The label is a part of its own, so it has to be hidden along with the tab.
    for (auto* name : {"tab2", "tab2Label"}) EXPECT_FALSE(part(name).visible()) << name;
}

TEST_F(RequestsTest, EachPurchaseHearsOfItsOwnEnd) {
    auto buyGift = [&] {
        open(Type::OTHERS_PROFILE, somebody("1001", "101"));
        press("sendGiftBtn");
        untilScreen(Type::SEND_GIFTS);
        press("tab2");
        pressIn("sect2", "dummyBtn");
        wait(1); // nobody reads sooner what he pays for
        press("sendBtn");
    };
    auto start = coins();
    // A pack that he has paid for waits in the store while he wants to send a gift.
    next(R"({"call": "GooglePlay.processCreditBuy", "err": 500})");
    auto pack = make<PurchaseVO>();
    pack->productId = get<StoreModel>()->coinPacks().at(0)->id();
    // The pack is paid for, but the server's first answer to it is an error, so it is still open
    // when the gift is bought.
    bus().dispatch<PurchaseEvent>(InAppPurchaseEvent::MAKE_PURCHASE, pack);
    wait(1.5);
    // From here on paying fails. The gift must be told of its own failure and not of the pack's
    // success, and the pack's coins must come all the same.
    device->behaviour.payment = LocalDevice::Reply::fail;
    buyGift();
    untilScreen(Type::GENERIC_POPUP);
    EXPECT_NE(read("body"), "Gift has been Sent.");
    press("okBtn");
    until("the pack", [&] { return coins() > start; });
    // The pack's coins are in now, so the last comparison has to start from the new sum.
    start = coins();

    // The gift is paid for, but the server hears of it only after the next start.
    device->behaviour.payment = LocalDevice::Reply::yes;
    next(R"({"call": "GooglePlay.processCreditBuy", "err": 500})");
    pressIn("sect2", "dummyBtn");
    press("sendBtn");
    untilScreen(Type::GENERIC_POPUP);
    // Restarts while the gift is paid for but not yet accepted by the server. It has to be settled
    // after the new log-in without adding coins to the buyer.
    bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
    logInAgain();
    wait(2);
    EXPECT_EQ(coinsAtServer(), start) << "they are his friend's";
    // One for the pack and one for the gift that was paid for; the payment that failed has nothing
    // to finish.
    EXPECT_EQ(device->asked("finishTransaction").size(), 2u);
}

TEST_F(RequestsTest, AGuestConnectsOnlyWhenHeWantsTo) {
    std::vector<Value> restarts;
    bus().addListener(
        OptionsEvent::SWITCH, game.get(),
        [&](Event& event) {
            restarts.push_back(dynamic_cast<GameEvent&>(event).data());
            // Keeps the event from the listeners that would come after this one, so the wish to
            // switch is noted and goes no further.
            event.stopImmediatePropagation();
        },
        1);
    open(Type::ADD_BUDDIES);
    // The refusal comes first: the list is still empty when the second round looks, which shows
    // that close_btn has switched nothing.
    for (auto* answer : {"close_btn", "okBtn"}) {
        press("fbBtn");
        untilScreen(Type::GENERIC_POPUP);
        EXPECT_TRUE(restarts.empty());
        press(answer);
    }
    EXPECT_EQ(restarts.size(), 1u);
    EXPECT_FALSE(popup());

    const auto buttons = all<Animation>();
    // Finds the lobby's own button by its id among the animations on stage, since part() would
    // search the popup, and that is closed.
    const auto lobbys = std::ranges::find(buttons, "fbloginBtn", &Animation::id);
    ASSERT_NE(lobbys, buttons.end());
    // Here, too, the refusal comes first: the count is still 1 in the second round and becomes 2
    // after btn_1.
    for (auto* answer : {"btn_2", "btn_1"}) {
        program.click(**lobbys);
        wait(0.5);
        EXPECT_EQ(restarts.size(), 1u);
        ASSERT_FALSE(all<PopupPlaquesView>().empty());
        program.click(placeOf(*all<PopupPlaquesView>()[0]->flashContent()->find(answer)));
        wait(0.1);
    }
    ASSERT_EQ(restarts.size(), 2u);
    for (auto& data : restarts) EXPECT_TRUE(truthy(data["fbAutoConnect"]));
}

TEST_F(RequestsTest, AFriendIsFoundByHisCode) {
    open(Type::ADD_FRIEND);
    EXPECT_FALSE(dynamic_cast<vec::Clip&>(part("submit_btn")).enabled());
    auto enter = [this](std::string_view code) {
        program.click(placeOf(part("friendCode")));
        program.type(std::string(code));
        press("submit_btn");
    };
    enter(get<User>()->userVO().friendCode);
    // Read right after the tap, without a wait, so his own code has to be recognized at once.
    EXPECT_EQ(read("hint"), "That's your own code.");
    program.key(SDLK_END);
    // Backspace deletes what stands before the cursor, so the cursor goes to the end first. The 20
    // strokes have to cover the whole code, or its rest would mix with the next one.
    for (int i = 0; i < 20; ++i) program.key(SDLK_BACKSPACE);
    enter("nobody");
    until("answer", [&] { return !isWaiting(); });
    EXPECT_TRUE(read("hint").starts_with("Nobody")) << read("hint");
    enter("1001");
    untilScreen(Type::OTHERS_PROFILE);
    // The profile has to take the place of the search screen instead of lying on top of it.
    EXPECT_EQ(popup()->bsContainerList().size(), 1u);
}

} // namespace
} // namespace zumo
