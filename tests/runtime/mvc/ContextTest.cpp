/*
 * Checks how the parts of a context work together: the injector makes and shares objects, the
 * command map turns events on the bus into short-lived commands, and the mediator map ties views
 * to that bus. Players and banks refer to each other on purpose, to show that the injector breaks
 * such circles when it ends. A context is started before events are sent through it, and its
 * shutdown must release commands and mediators that are still at work.
 */
#include "runtime/mvc/Context.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

constexpr EventType COINS{"coins"}, ASK{"ask"}, TAPPED{"tapped"}, DONE{"done"};

struct Bank;
// Counts its living objects, so a test can see whether one has leaked. Together with the bank it
// forms a circle of injected references.
struct Player : Actor {
    static inline int alive = 0;
    Player() { ++alive; }
    ~Player() override { --alive; }
    std::int64_t coins = 100;
    Inject<Bank> bank;
};
struct Bank : Actor {
    Inject<Player> player;
};
struct RichBank : Bank {
    bool ready = false;
    void postConstruct() override { ready = true; }
};

TEST(Injector, SingletonsMayNeedEachOtherAndEndWithIt) {
    auto injector = make<Injector>();
    injector->mapSingleton<Player>();
    injector->mapSingleton<Bank, RichBank>();
    auto player = injector->get<Player>();
    EXPECT_EQ(player->bank->player.get(), player.get());
    EXPECT_TRUE(cast<RichBank>(injector->get<Bank>())->ready);
    // The test's own reference has to go first, or it would keep the player alive after the
    // injector.
    player = nullptr;
    injector = nullptr;
    EXPECT_EQ(Player::alive, 0);
}

TEST(Injector, AnswersByKindAndByName) {
    auto root = make<Injector>();
    auto room = make<Injector>(root.get());
    root->mapClass<Player>();
    // Set in the parent and asked for in the child below: a child looks upwards for what it lacks,
    // while the parent does not see the child's guest.
    root->mapNamed("runMode", "device");
    room->mapValue(make<Player>(), "guest");
    // A mapped class gives a new object at each request. Both live until the comparison is done,
    // so they cannot share an address by chance.
    EXPECT_FALSE(room->get<Player>() == room->get<Player>().get());
    EXPECT_EQ(room->get<Player>("guest"), room->get<Player>("guest"));
    EXPECT_FALSE(root->has<Player>("guest"));
    EXPECT_EQ(room->named("runMode").asText(), "device");
    // For a kind that nobody mapped, find answers with nothing, while get throws.
    EXPECT_FALSE(room->find<Bank>());
    EXPECT_THROW(room->get<Bank>(), std::logic_error);
}

struct CoinsEvent : Event {
    CoinsEvent(EventType type, std::int64_t coins) : Event(type), coins(coins) {}
    std::int64_t coins;
};
struct AddCoins : Command {
    void execute() override { player->coins += event<CoinsEvent>().coins; }
    Inject<Player> player;
};
// Stays alive after execute by detaining itself, and must release itself when its event comes.
struct Wait : Command {
    void execute() override {
        detain();
        listen(DONE, &Wait::finish);
    }
    void finish() {
        ++finished;
        release();
    }
    // Static, because the command objects are gone by the time the test reads the count.
    static inline int finished = 0;
};

TEST(CommandMap, RunsByTypeAndEventClassNeverTwice) {
    auto context = make<Context>();
    context->startup();
    auto& commands = context->commands();
    context->injector().mapSingleton<Player>();
    commands.map<AddCoins, CoinsEvent>(COINS);
    // The same mapping again has no effect; otherwise the 5 coins would be added twice.
    commands.map<AddCoins, CoinsEvent>(COINS);
    // The last argument makes the mapping serve a single event, so the second 1000 is ignored.
    commands.map<AddCoins, CoinsEvent>(ASK, true);
    // A plain event with the right type but the wrong class must not run the command, which reads
    // coins from it. The sum is 100 + 5 + 1000 = 1105.
    context->bus().dispatch(COINS);
    context->bus().dispatch<CoinsEvent>(COINS, 5);
    context->bus().dispatch<CoinsEvent>(ASK, 1000);
    context->bus().dispatch<CoinsEvent>(ASK, 1000);
    EXPECT_EQ(context->injector().get<Player>()->coins, 1105);
    commands.unmap<AddCoins, CoinsEvent>(COINS);
    EXPECT_FALSE(context->bus().dispatch<CoinsEvent>(COINS, 5));
}

TEST(CommandMap, ADetainedCommandLivesUntilItReleasesItself) {
    auto context = make<Context>();
    context->startup();
    context->commands().map<Wait>(ASK);
    context->bus().dispatch(ASK);
    context->bus().dispatch(ASK);
    EXPECT_EQ(context->commands().detained(), 2u);
    // Both commands listen for this event and finish with it; the second one finds nobody left, so
    // the count stays at 2.
    context->bus().dispatch(DONE);
    context->bus().dispatch(DONE);
    EXPECT_EQ(Wait::finished, 2);
    EXPECT_EQ(context->commands().detained(), 0u);
}

// A view with a dispatcher of its own, apart from the context's bus. The mediator listens to both
// and carries a tap over to the bus.
struct CoinsBar : Object {
    EventDispatcher& nativeDispatcher() { return *channel; }
    Ref<EventDispatcher> channel = make<EventDispatcher>();
    std::string shown;
};
struct SilverBar : CoinsBar {};
struct CoinsBarMediator : MediatorOf<CoinsBar> {
    void onRegister() override {
        view().shown = fmt::format("{}", player->coins);
        listen(COINS, &CoinsBarMediator::onCoins);
        listenToView(TAPPED, &CoinsBarMediator::onTap);
    }
    // Leaves a mark in the view, by which the tests see that the mediator was taken away properly.
    void onRemove() override { view().shown = "gone"; }
    void onCoins(CoinsEvent& event) { view().shown = fmt::format("{}", event.coins); }
    void onTap() { dispatch(ASK); }
    Inject<Player> player;
};

TEST(MediatorMap, AMediatorComesAndGoesWithAViewOfExactlyItsClass) {
    auto context = make<Context>();
    context->startup();
    context->injector().mapSingleton<Player>();
    context->mediators().map<CoinsBar, CoinsBarMediator>();
    context->commands().map<Wait>(ASK);
    auto bar = make<CoinsBar>();
    auto silver = make<SilverBar>();
    context->mediators().entered(*bar);
    // The mapping holds for the exact class, so a subclass gets no mediator and its text stays as
    // it was.
    context->mediators().entered(*silver);
    EXPECT_EQ(bar->shown, "100");
    EXPECT_EQ(silver->shown, "");
    bar->channel->dispatch(TAPPED);
    // The tap went through the mediator to the bus and started the waiting command there.
    EXPECT_EQ(context->commands().detained(), 1u);
    context->mediators().left(*bar);
    // If the mediator were still listening, this would replace the mark with 7.
    context->bus().dispatch<CoinsEvent>(COINS, 7);
    EXPECT_EQ(bar->shown, "gone");
    EXPECT_FALSE(bar->channel->dispatch(TAPPED));
}

TEST(Context, BuiltAndShutDownAgainAndAgainLeavesNothingOver) {
    for (int i = 0; i < 100; ++i) {
        auto context = make<Context>();
        context->startup();
        context->injector().mapSingleton<Player>();
        context->injector().mapSingleton<Bank>();
        context->mediators().map<CoinsBar, CoinsBarMediator>();
        context->commands().map<Wait>(ASK);
        auto bar = make<CoinsBar>();
        context->mediators().entered(*bar);
        context->bus().dispatch(ASK);
        EXPECT_EQ(context->injector().get<Player>()->bank->player->coins, 100);
        // At this point a mediator is registered, a command is detained and player and bank hold
        // each other; shutdown has to undo all of it while the context itself is still referenced.
        context->shutdown();
        EXPECT_EQ(bar->shown, "gone");
        EXPECT_EQ(Player::alive, 0);
        EXPECT_EQ(context->commands().detained(), 0u);
    }
}

} // namespace
} // namespace zumo
