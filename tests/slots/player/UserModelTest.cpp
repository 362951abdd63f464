/*
 * Checks how the player's record follows events on the bus, with neither a server nor a screen.
 * The fixture starts a context with a stored session and takes the User from it; the tests then
 * dispatch updates and compare the record with the events that come out. Calls to the server are
 * caught on the bus and answered by the test itself through success() or failure(). Coin events
 * carry the place of the call that they belong to, and the balance depends on that place, not
 * merely on the order in which the events arrive.
 */
#include "runtime/core/Json.h"
#include "runtime/mvc/Context.h"
#include "slots/core/HUDEvent.h"
#include "slots/core/Plaque.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/RoomEvents.h"
#include "slots/player/Install.h"
#include "slots/player/User.h"
#include "slots/popups/Install.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/settings/ConfigManager.h"
#include "slots/settings/Install.h"
#include "tests/slots/MemorySettings.h"

#include <gmock/gmock.h>

namespace zumo {
namespace {

using testing::ElementsAre;

struct UserModelTest : testing::Test {
    UserModelTest() {
        context->startup();
        auto settings = make<MemorySettings>();
        settings->values["current_user_session"] = R"({"zumo_id":"77","facebook_id":""})";
        // The settings are mapped before the player's part is installed and the User is made,
        // because the id "77" comes from the session stored in them.
        context->injector().mapValue<LocalSettingsStore>(settings);
        installPlayer(*context);
        user = context->injector().get<User>();
    }
    // The tests look at the record right after this, so an update has to be complete by the time
    // dispatch() returns.
    void ask(EventType type, Value value) { context->bus().dispatch<UserModelUpdateEvent>(type, std::move(value)); }

    // Declared first, it is made before the context and the user and destroyed after both.
    Turn turn;
    Ref<Context> context = make<Context>();
    Ref<User> user;
};

// The first message fills the record. The second is empty and must change no coins, yet it is
// announced like the first, which makes two announcements.
TEST_F(UserModelTest, FillsTheRecordFromWhatTheServerSendsAndBearsWhatIsMissing) {
    EXPECT_EQ(user->id(), "77");
    int initialized = 0;
    context->bus().addListener(UserModelUpdatedEvent::USER_MODEL_INITIALIZED, context.get(),
                               [&](Event&) { ++initialized; });
    // Some numbers come as text and must be read all the same, as with "200" and the "5" among the
    // denominations. The coins, 3000000000, do not fit into 32 signed bits, so they must not pass
    // through an int on the way.
    ask(UserModelUpdateEvent::INITIALIZE_USER_MODEL, parseJson(R"({
        "userinfo": {"name": "Guest", "coins": "3000000000", "level": 4, "xp": 120, "number_of_friends": 2},
        "current_level_min_xp": 100, "current_level_max_xp": "200", "denominations": [1, "5", 10],
        "login_bonus_interval": 3600, "login_bonus_ttl": 12, "server_time": 1000})"));
    EXPECT_EQ(user->coins(), 3000000000);
    EXPECT_EQ(user->level(), 4);
    EXPECT_EQ(user->vo().name, "Guest");
    // No title was sent, so this one is filled in on the game's side; likewise ads is a record
    // although the message has none.
    EXPECT_EQ(user->vo().levelTitle, "Level King");
    EXPECT_EQ(user->vo().maxXP, 200);
    EXPECT_THAT(user->vo().bets, ElementsAre(1, 5, 10));
    EXPECT_TRUE(user->vo().ads.isRecord());

    ask(UserModelUpdateEvent::INITIALIZE_USER_MODEL, Value::record());
    EXPECT_EQ(user->coins(), 3000000000);
    EXPECT_EQ(initialized, 2);
}

// Each listener notes the balance that it finds while the event is being told. 700 already in the
// first line shows that the model is changed before anybody is informed.
TEST_F(UserModelTest, ANewBalanceIsSetBeforeAnybodyHearsOfIt) {
    std::vector<std::string> heard;
    for (auto type : {SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, UserModelUpdatedEvent::COINS_UPDATED,
                      UserModelUpdatedEvent::GAME_DATA_UPDATED, UserModelUpdatedEvent::GEMS_UPDATED})
        context->bus().addListener(type, context.get(), [&](Event& event) {
            heard.push_back(fmt::format("{} {}", event.type().text(), user->coins()));
        });
    context->bus().dispatch<CoinsEvent>(CoinsEvent::BALANCE, CallPlace::next(), 700);
    // An update of the game's data takes the level, "5" as text, but not the coins: the 0 must not
    // replace the 700 that a coin event has set.
    ask(UserModelUpdateEvent::UPDATE_GAME_DATA, Value::record({{"coins", 0}, {"level", "5"}, {"bets", Value::list()}}));
    ask(UserModelUpdateEvent::UPDATE_GEMS, 3);
    // ElementsAre also fixes the order: the check for an operator's popup comes before the news of
    // the coins.
    EXPECT_THAT(heard,
                ElementsAre("SalesAndMessagesEvent.checkAndShowAdminPopup 700", "UserModel.coins.updatedEvent 700",
                            "UserModel.gameData.updatedEvent 700", "UserModel.gems.updatedEvent 700"));
    EXPECT_EQ(user->level(), 5);
}

// A balance includes the credits of its own call and of earlier calls; credits of later calls are
// added on top. When call 1 reports 1080, its stake of -20 is already in it, while the 300 of call
// 2 are not, which gives 1380. After the balance of call 3, a credit or a balance of call 2
// changes nothing, but a second balance of call 3 replaces the first.
TEST_F(UserModelTest, CoinsAreReckonedInTheOrderOfTheCalls) {
    std::vector<CallPlace> calls;
    for (int i = 0; i < 4; ++i) {
        calls.push_back(CallPlace::next());
        make<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, make<AMFCallVO>("Some.call"));
    }
    // In the order in which the player is shown them.
    struct {
        EventType type;
        int call;
        std::int64_t coins, balance;
    } const steps[] = {
        {CoinsEvent::BALANCE, 0, 1000, 1000},
        {CoinsEvent::CREDIT, 1, -20, 980},    // a stake
        {CoinsEvent::CREDIT, 2, 300, 1280},   // a gift while the reels turn
        {CoinsEvent::BALANCE, 1, 1080, 1380}, // the reels stand on a win
        {CoinsEvent::BALANCE, 3, 1400, 1400},
        {CoinsEvent::CREDIT, 2, 500, 1400}, // whose dialog was open until now: the balance held it
        {CoinsEvent::BALANCE, 2, 900, 1400},
        {CoinsEvent::BALANCE, 3, 1450, 1450}, // the same answer shows more of itself
    };
    for (auto& step : steps) {
        // step.call is an index into the places drawn above, whose order stands for the order of
        // the calls.
        context->bus().dispatch<CoinsEvent>(step.type, calls[std::size_t(step.call)], step.coins);
        EXPECT_EQ(user->coins(), step.balance);
    }
}

// A failed collection leaves the coins and the waiting time as they were, so it can be tried
// again. A successful one adds 300 and sets the waiting time back to the full 3600 seconds.
TEST_F(UserModelTest, TheTimedBonusIsCreditedOnceItsCallIsAnswered) {
    Ref<AMFCallVO> call;
    // Keeps the latest call, so the failure below goes to the first attempt and the successes to
    // the second.
    context->bus().addListener(ApplicationEvent::MAKE_AMF_CALL, context.get(),
                               [&](Event& event) { call = dynamic_cast<AMFCallEvent&>(event).call; });
    std::vector<std::string_view> actions;
    context->bus().addListener(HUDEvent::HUD_EVENTS, context.get(), [&](Event& event) {
        actions.push_back(dynamic_cast<HUDEvent&>(event).hudEventType.text());
    });
    ask(UserModelUpdateEvent::INITIALIZE_USER_MODEL,
        parseJson(R"({"userinfo": {"coins": 700}, "login_bonus_interval": 3600, "login_bonus_ttl": 0})"));

    context->bus().dispatch<UserModelEvent>(UserModelEvent::COLLECT_BONUS);
    call->failure(Value::record({{"err", 425}}));
    EXPECT_EQ(user->coins(), 700);
    EXPECT_EQ(user->vo().login_bonus_ttl, 0);

    context->bus().dispatch<UserModelEvent>(UserModelEvent::COLLECT_BONUS);
    call->success("300");
    // The same call is answered twice on purpose: 700 + 300 must stay 1000 and not become 1300.
    call->success("300");
    EXPECT_EQ(user->coins(), 1000);
    EXPECT_EQ(user->vo().login_bonus_ttl, 3600);
    EXPECT_THAT(actions, ElementsAre("HUDEvent.triggerCollectBonusFailed", "HUDEvent.triggerCollectBonusSucceeded"));
}

// Level 5 opens rooms 3 and 4, whose unlock levels come once as text and once as a number. Room 3
// stands in both lobbies but gets one dialog, and rooms 2 and 9 have no entry under "rooms" and
// get none, which makes two dialogs.
TEST_F(UserModelTest, ANewLevelAnnouncesTheMachinesThatItOpens) {
    installSettings(*context);
    installPopups(*context);
    context->injector().get<ConfigManager>()->rewriteGameSettingsData(
        parseJson(R"([{"data_to_replace": {"lobbies_new": [{"room_list": "1,2,3"}, {"room_list": "4,3,9"}],
            "rooms": {"1": {"unlock_level": "1"}, "3": {"unlock_level": "5"}, "4": {"unlock_level": 5}}}}])"),
        {}, {});
    std::vector<Ref<PlaqueParamVO>> dialogs;
    context->bus().addListener(PlaqueEvent::SHOW, context.get(),
                               [&](Event& event) { dialogs.push_back(dynamic_cast<PlaqueEvent&>(event).plaque); });
    int complete = 0;
    context->bus().addListener(RoomEvent::UNLOCK_ROOM_COMPLETE, context.get(), [&](Event&) { ++complete; });

    // complete is never set back. Level 4 opens nothing, so its end is told at once and the count
    // is 1; at level 5 it stays at 1 for as long as dialogs are open.
    for (auto [level, rooms, completeAtOnce] : {std::tuple{"4", 0u, 1}, {"5", 2u, 1}}) {
        ask(UserModelUpdateEvent::UPDATE_GAME_DATA, Value::record({{"level", level}}));
        context->bus().dispatch<UserModelUpdatedEvent>(UserModelUpdatedEvent::LEVEL_UPDATED);
        EXPECT_EQ(dialogs.size(), rooms);
        EXPECT_EQ(complete, completeAtOnce);
    }
    // The joined ids check the order too: 3 from the first lobby comes before 4 from the second.
    EXPECT_EQ(dialogs[0]->roomId + dialogs[1]->roomId, "34");
    // It does not matter with which button a dialog is closed; the end is told when the last of
    // them has gone.
    dialogs[0]->closed("btn_1");
    EXPECT_EQ(complete, 1);
    dialogs[1]->closed("close_btn");
    EXPECT_EQ(complete, 2);
}

} // namespace
} // namespace zumo
