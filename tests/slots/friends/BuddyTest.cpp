/*
 * Runs the friends, gifts and inbox logic without a screen or network. The fixture installs
 * settings, player and friends into one context and catches each remote call the bus is asked to
 * make; a test dispatches a request, then plays the server by calling success or failure on the
 * caught call. What counts afterwards is which events were heard, what the user has in coins,
 * friends and badge, and what is left in the inbox. Nothing is answered by itself, so a test can
 * also hold answers back or give them out of order.
 */
#include "runtime/core/Json.h"
#include "runtime/mvc/Context.h"
#include "slots/friends/BSInbox.h"
#include "slots/friends/Install.h"
#include "slots/player/Install.h"
#include "slots/settings/ConfigManager.h"
#include "slots/settings/Install.h"
#include "tests/slots/MemorySettings.h"

#include <gmock/gmock.h>

namespace zumo {
namespace {

using testing::ElementsAre;

/// Friends without a screen: the test plays the server.
struct BuddyTest : testing::Test {
    BuddyTest() {
        context->startup();
        context->injector().mapValue<LocalSettingsStore>(make<MemorySettings>());
        installSettings(*context);
        installPlayer(*context);
        installFriends(*context);
        // The sums below rest on this catalogue: gift 1 costs 100 coins per friend, and gift 3
        // brings 2000.
        auto settings = parseJson(R"([{"data_to_replace": {
            "rooms": {"7": {"name_id": "M_7"}},
            "gifts": [{"id": "1", "type": "virtual", "expires_in_mins": "30", "cost_coins": 100, "icon_asset_id": "rose"},
                      {"id": "3", "type": "coins", "is_purchasable": "1", "cost": [{"dollar": 5, "coins": 2000}]}]}}])");
        context->injector().get<ConfigManager>()->rewriteGameSettingsData(settings, {}, {});
        // Takes the place of the network: calls pile up here until a test answers them.
        bus().addListener(ApplicationEvent::MAKE_AMF_CALL, context.get(),
                          [&](Event& event) { calls.push_back(dynamic_cast<AMFCallEvent&>(event).call); });
        // Each test starts as Robin with 1000 coins.
        bus().dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::INITIALIZE_USER_MODEL,
                                             parseJson(R"({"userinfo": {"name": "Robin", "coins": 1000}})"));
    }
    EventDispatcher& bus() const { return context->bus(); }
    // Answers the latest call and forgets the rest. The list is emptied before success() runs, so
    // calls made in response are gathered afresh. At least one call must be waiting.
    void answer(const char* json) { std::exchange(calls, {}).back()->success(parseJson(json)); }
    void hear(EventType type) {
        bus().addListener(type, context.get(), [&](Event& event) { heard.push_back(event.type().text()); });
    }
    Ref<Friend> somebody(const char* id) {
        auto player = make<Friend>();
        player->setListData(Value::record({{"user_id", id}, {"name", "Mia"}}));
        return player;
    }
    /// The inbox as the server tells it.
    BSInbox& fill(const char* counts, const char* requests, const char* gifts) {
        // This one event causes four calls, answered in the order they were made: counts, friend
        // requests, gifts and, always the same, one invitation to room 7.
        bus().dispatch<BSGetDataEvent>(BSGetDataEvent::GET_USER_REQUEST);
        auto asked = std::exchange(calls, {});
        for (std::size_t i = 0; auto* list : {counts, requests, gifts, R"([{"user_id": "5", "room_id": "7"}])"})
            asked[i++]->success(parseJson(list));
        return *context->injector().get<BSInbox>();
    }

    // Declared before the context, so it is built earlier and outlives it.
    Turn turn;
    Ref<Context> context = make<Context>();
    std::vector<Ref<AMFCallVO>> calls;
    std::vector<std::string_view> heard;
};

TEST_F(BuddyTest, WhoseGiftIsNotTakenHearsWhyAndPaysNothing) {
    auto sent = make<SendGiftVO>();
    sent->gift = context->injector().get<GiftItems>()->getGiftItemByID("1");
    sent->friendIDs = {"5"};
    // Both are listened to, so the check below shows that a refusal with a notice arrives as
    // feedback and not also as a failure.
    for (auto type : {BSSetDataEvent::SEND_VIRTUAL_GIFTS_FEEDBACK, BSSetDataEvent::FAILED}) hear(type);
    bus().dispatch<BSGet<Ref<SendGiftVO>>>(BSGetDataEvent::SEND_VIRTUAL_GIFTS, sent);
    calls.back()->failure(parseJson(R"({"err": 403, "notice": "Mia has not opened your last gifts yet."})"));
    EXPECT_THAT(heard, ElementsAre(BSSetDataEvent::SEND_VIRTUAL_GIFTS_FEEDBACK.text()));
    EXPECT_EQ(sent->notice, "Mia has not opened your last gifts yet.");
    EXPECT_EQ(context->injector().get<User>()->coins(), 1000);
}

TEST_F(BuddyTest, EveryQuestionEndsInItsAnswerOrInAFailure) {
    auto mia = somebody("5");
    auto gift = context->injector().get<GiftItems>()->getGiftItemByID("1");
    auto delivery = make<GiftRequestVO>(mia, gift);
    auto accept = make<RequestAcceptVO>(make<FriendRequestVO>(mia), true);
    auto sent = make<SendGiftVO>();
    sent->gift = gift;
    sent->friendIDs = {"5"};
    using Get = BSGetDataEvent;
    using Set = BSSetDataEvent;
    // One row per request: the event, the remote method it must call, an answer and the event that
    // must follow. "null" and "false" are answers too and must not leave the asker waiting.
    const struct {
        Ref<Event> question;
        const char* api;
        const char* json;
        EventType answer;
    } cases[] = {
        {make<Get>(Get::GET_FRIENDS_LIST), "Friends.getAllFriends", "[]", Set::GET_USER_FRIENDS_LIST},
        {make<BSGet<std::string>>(Get::SEARCH_FRIEND, "5"), "User.searchUserByCode", "null",
         Set::SEARCH_FRIEND_FEEDBACK},
        {make<BSGet<Ref<Friend>>>(Get::ADD_FRIEND, mia), "Friends.addFriend", "true", Set::ADD_FRIEND_FEEDBACK},
        {make<BSGet<std::vector<std::string>>>(Get::INVITE_FRIENDS_SELECTED, std::vector<std::string>{"5"}),
         "Invites.inviteToPlay", "null", Set::INVITE_FRIENDS_SELECTED_FEEDBACK},
        {make<BSSet<Ref<Friend>>>(Set::GET_FRIEND_PROFILE_DATA, mia), "Friends.getDetailedFriendData", "{}",
         Set::FRIEND_PROFILE_DATA},
        {make<Set>(Set::GET_USER_PROFILE_DATA), "User.getProfileData", "{}",
         UserModelUpdatedEvent::PROFILE_POPUP_DATA_UPDATED},
        {make<BSSet<std::string>>(Set::UPDATE_USER_NAME, "Bo"), "User.updateData", "true",
         UserModelEvent::PROFILE_UPDATED},
        {make<Get>(Get::GET_USER_GIFTS_LIST), "Gifts.activeGifts", "[]", Set::GET_USER_GIFTS_LIST},
        {make<BSGet<Ref<GiftItemVO>>>(Get::DISPLAY_GIFT, gift), "Gifts.useGift", "{}", Set::DISPLAY_GIFT_FEEDBACK},
        {make<BSGet<Ref<SendGiftVO>>>(Get::SEND_VIRTUAL_GIFTS, sent), "Gifts.sendGift", "false",
         Set::SEND_VIRTUAL_GIFTS_FEEDBACK},
        {make<BSGet<Ref<GiftRequestVO>>>(Get::COLLECT_COINS_GIFT, delivery), "Gifts.acceptGift", "false",
         Set::COLLECT_COINS_GIFT_FEEDBACK},
        {make<BSGet<Ref<RequestAcceptVO>>>(Get::USER_FRIEND_REQUEST_ACTION, accept), "Friends.acceptFriendship", "true",
         Set::USER_REQUEST_ACTION_FEEDBACK},
    };
    hear(Set::FAILED);
    for (auto& [question, api, json, reply] : cases) {
        // Added for this row only, so a reply that belongs to a later row would go unheard until
        // then.
        hear(reply);
        bus().dispatch(*question);
        // Exactly one call per question; the clearing at the end of each round keeps this count
        // true.
        ASSERT_EQ(calls.size(), 1u) << api;
        EXPECT_EQ(calls.back()->api, api);
        // The failure is played first and the same event is then dispatched again, which shows
        // that a failed request does not block the next.
        std::exchange(calls, {}).back()->failure(parseJson(R"({"err": 500})"));
        EXPECT_THAT(heard, ElementsAre(Set::FAILED.text())) << api;
        heard.clear();
        bus().dispatch(*question);
        answer(json);
        EXPECT_THAT(heard, ElementsAre(reply.text())) << api;
        heard.clear();
        // A successful answer may itself have asked for more, and those calls must not count for
        // the next row.
        calls.clear();
    }
    // No command may still be waiting after both endings of each request.
    EXPECT_EQ(context->injector().get<CommandMap>()->detained(), 0u);
}

TEST_F(BuddyTest, AGiftCostsWhatTheServerConfirmed) {
    auto user = context->injector().get<User>();
    auto sent = make<SendGiftVO>();
    sent->gift = context->injector().get<GiftItems>()->getGiftItemByID("1");
    sent->friendIDs = {"5", "6", "8"};
    // A plain false costs nothing; true costs 3 friends * 100 coins, which leaves 700.
    for (auto [agreed, coins] : {std::pair("false", 1000), {"true", 700}}) {
        bus().dispatch<BSGet<Ref<SendGiftVO>>>(BSGetDataEvent::SEND_VIRTUAL_GIFTS, sent);
        // This gift does not answer another, so there is no delivery to name.
        EXPECT_FALSE(calls[0]->params->toAssociativeArray().has("user_gift_id"));
        answer(agreed);
        EXPECT_EQ(user->coins(), coins);
    }
}

TEST_F(BuddyTest, WhoCouldNotGetAGiftCostsNothing) {
    auto sent = make<SendGiftVO>();
    sent->gift = context->injector().get<GiftItems>()->getGiftItemByID("1");
    sent->friendIDs = {"5", "6", "8"};
    bus().dispatch<BSGet<Ref<SendGiftVO>>>(BSGetDataEvent::SEND_VIRTUAL_GIFTS, sent);
    // friend_ids lists those who did get the gift: two of three, so 200 of the 1000 coins are
    // spent.
    answer(R"({"friend_ids": ["5", "8"], "notice": "Mia has not opened the last gifts yet."})");
    EXPECT_EQ(context->injector().get<User>()->coins(), 800);
    EXPECT_EQ(sent->notice, "Mia has not opened the last gifts yet.");
}

TEST_F(BuddyTest, AGiftIsGivenBackOnceWhetherItsDeliveryHasANameOrNot) {
    // The second text is spliced into the gift's record, so the same delivery comes once without
    // and once with a user_gift_id.
    for (auto* name : {"", R"(, "user_gift_id": "12")"}) {
        auto& inbox =
            fill(R"({"gifts": 1})", "[]", fmt::format(R"([{{"user_id": "6", "gift_id": "1"{}}}])", name).c_str());
        // Read anew in each round, since the gift of the round before has already been paid for.
        const auto coins = context->injector().get<User>()->coins();
        auto thanks = make<SendGiftVO>();
        // Ties the gift to the one received, which is how the inbox knows what to remove, even
        // where the delivery has no name.
        thanks->answered = inbox.giftRequests().at(0);
        thanks->gift = thanks->answered->gift;
        thanks->friendIDs = {"6"};
        bus().dispatch<BSGet<Ref<SendGiftVO>>>(BSGetDataEvent::SEND_VIRTUAL_GIFTS, thanks);
        EXPECT_EQ(text(calls[0]->params->toAssociativeArray()["user_gift_id"]), *name ? "12" : "");
        answer("true");
        EXPECT_TRUE(inbox.giftRequests().empty());
        EXPECT_EQ(context->injector().get<User>()->coins(), coins - 100);
        calls.clear();
    }
}

TEST_F(BuddyTest, WhoMustStillAgreeIsNoFriendYet) {
    auto user = context->injector().get<User>();
    // Only a true makes a friend. "requested" arrives as a text and must not pass for one,
    // although it is neither empty nor false.
    for (auto [told, friends] : {std::pair("false", 0), {"\"requested\"", 0}, {"true", 1}}) {
        auto mia = somebody("5");
        bus().dispatch<BSGet<Ref<Friend>>>(BSGetDataEvent::ADD_FRIEND, mia);
        answer(told);
        EXPECT_EQ(user->userVO().totalFriends, friends) << told;
        EXPECT_EQ(mia->friendVO().isAppFriend, friends == 1) << told;
    }
}

TEST_F(BuddyTest, TheBadgeShowsWhatFitsOnIt) {
    fill(R"({"friends": 9223372036854775807, "gifts": 9223372036854775807, "invites": -5})", "[]", "[]");
    // Each count is limited before adding, so the two huge ones cannot overflow: 999 + 999, and
    // the negative one adds nothing.
    EXPECT_EQ(context->injector().get<User>()->vo().emailNotificationCount, 2 * 999);
}

TEST_F(BuddyTest, TheInboxKeepsListsCountsAndBadgeTogether) {
    auto user = context->injector().get<User>();
    auto& inbox = fill(R"({"friends": "2", "gifts": 1})",
                       R"([{"user_id": "1"}, {"user_id": "2"}, {"user_id": "3"}, {"user_id": "4"}])",
                       R"([{"user_id": "5", "gift_id": "new"}, {"user_id": "6", "gift_id": "3", "user_gift_id": 12}])");
    // The badge adds the server's counts of what is new, 2 + 1, and not the lengths of the lists,
    // which hold four requests and a gift.
    EXPECT_EQ(user->vo().emailNotificationCount, 3);
    ASSERT_EQ(inbox.giftRequests().size(), 1u) << "the other is from a newer game";
    EXPECT_EQ(inbox.giftRequests()[0]->sender->id(), "6");

    // Two answers are under way at once, and the later comes first.
    auto requests = inbox.friendRequests();
    for (auto request : {requests[0], requests[3]})
        bus().dispatch<BSGet<Ref<RequestAcceptVO>>>(BSGetDataEvent::USER_FRIEND_REQUEST_ACTION,
                                                    make<RequestAcceptVO>(request, true));
    // A copy, so that both calls stay at hand in the order they were made: [0] belongs to
    // requests[0] and [1] to requests[3].
    auto asked = calls;
    asked[1]->success(true);
    EXPECT_EQ(user->vo().emailNotificationCount, 3) << "he had seen that one before";
    // requests[0] is among the two new ones, so the badge falls from 3 to 2.
    asked[0]->success(true);
    EXPECT_EQ(user->vo().emailNotificationCount, 2);
    EXPECT_THAT(inbox.friendRequests(), ElementsAre(requests[1], requests[2]));
    EXPECT_EQ(user->userVO().totalFriends, 2);

    bus().dispatch<BSGet<Ref<GiftRequestVO>>>(BSGetDataEvent::COLLECT_COINS_GIFT, inbox.giftRequests()[0]);
    // The server sent the number 12; it goes back as the same name.
    EXPECT_EQ(text(calls.back()->params->toAssociativeArray()["user_gift_id"]), "12");
    answer("true");
    // The 1000 from the start plus the 2000 of gift 3.
    EXPECT_EQ(user->coins(), 3000);
    EXPECT_TRUE(inbox.giftRequests().empty());
    // One new friend request is left: 3 less the accepted one and the collected gift.
    EXPECT_EQ(user->vo().emailNotificationCount, 1);
}

TEST_F(BuddyTest, ANameThatIsRefusedIsTakenBack) {
    auto user = context->injector().get<User>();
    bus().dispatch<BSSet<std::string>>(BSSetDataEvent::UPDATE_USER_NAME, "Admin");
    // The new name shows before the server has answered, so a refusal has to bring back the old
    // one.
    EXPECT_EQ(user->vo().name, "Admin");
    calls[0]->failure(parseJson(R"({"err": 400})"));
    EXPECT_EQ(user->vo().name, "Robin");
}

} // namespace
} // namespace zumo
