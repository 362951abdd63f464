/*
 * These tests pin down the lifetime of counted objects and the rules of event dispatch. Dropping
 * the last Ref kills Weak references at once, but inside a Turn the destructor waits until the
 * Turn ends, so a handler may drop its own object. The dispatcher tests record what each listener
 * heard and compare the order, including listeners added, removed or failing while a round is
 * under way.
 */
#include "runtime/core/Event.h"
#include "runtime/core/Log.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

constexpr EventType CLICK{"click"};

struct Popup : Object {
    explicit Popup(int& alive, Ref<EventDispatcher> button) : alive(alive), button(button) { ++alive; }
    ~Popup() override { --alive; }
    void close() {
        owner->reset();
        // The last reference is gone; the object must still be whole until the turn ends.
        title += " closed";
        // Reads the title after the drop; it is too long to sit inside the string object, so an
        // early destructor would have freed its memory.
        seen = title;
    }
    int& alive;
    Ref<EventDispatcher> button;
    std::optional<Ref<Popup>>* owner = nullptr;
    std::string title = "a title that is too long for a small string";
    static inline std::string seen;
};

TEST(Object, DroppedByItsOwnHandlerStaysWholeUntilTheTurnEnds) {
    int alive = 0;
    auto button = make<EventDispatcher>();
    std::optional<Ref<Popup>> owner = make<Popup>(alive, button);
    (*owner)->owner = &owner;
    Weak<Popup> weak(*owner);
    button->addListener(CLICK, owner->get(), &Popup::close);
    {
        // The inner scope sets the moment of destruction: alive is still 1 inside it and 0 right
        // after it.
        Turn turn;
        button->dispatch(CLICK);
        EXPECT_TRUE(Popup::seen.ends_with("closed"));
        EXPECT_EQ(alive, 1);
        EXPECT_FALSE(weak) << "a dropped object must hear nothing more";
    }
    EXPECT_EQ(alive, 0);
    // The popup's listener went with it, so nobody is left to take the click.
    EXPECT_FALSE(button->dispatch(CLICK));
}

struct SelfKeeping : Object {
    // The Ref is taken before make has returned its own, so construction must neither lose this
    // count nor destroy the object when a temporary Ref goes.
    explicit SelfKeeping(std::vector<Ref<SelfKeeping>>& all) { all.push_back(Ref<SelfKeeping>(this)); }
};

TEST(Object, MayBeReferredToInItsConstructor) {
    std::vector<Ref<SelfKeeping>> all;
    // The Ref from make ends with this statement; from here on only the vector keeps the object
    // alive.
    Weak<SelfKeeping> weak(make<SelfKeeping>(all));
    EXPECT_TRUE(weak);
    all.clear();
    EXPECT_FALSE(weak);
}

struct LastWords : Object {
    explicit LastWords(int& destroyed) : destroyed(destroyed) {}
    ~LastWords() override {
        ++destroyed;
        // The count rises and falls back to zero during destruction. That must not start the
        // destructor a second time, which destroyed would show as 2.
        Ref<LastWords> again(this);
    }
    int& destroyed;
};

TEST(Object, MayBeReferredToInItsDestructor) {
    int destroyed = 0;
    // The result is discarded and no Turn is open here, so destruction happens within this
    // statement.
    make<LastWords>(destroyed);
    EXPECT_EQ(destroyed, 1);
}

struct Chain : Object {
    Ref<Chain> next;
};

TEST(Object, ALongChainIsDestroyedWithoutRecursion) {
    Ref<Chain> head;
    for (int i = 0; i < 300'000; ++i) {
        auto link = make<Chain>();
        // Each link owns the one before it. Dropping the head with nested destructors would go
        // 300,000 calls deep and could exhaust the stack.
        link->next = std::move(head);
        head = std::move(link);
    }
    head = nullptr;
}

struct Hearer : Object {
    std::vector<std::string>& heard;
    std::string name;
    EventDispatcher* dispatcher = nullptr;
    Object* toRemove = nullptr;
    Hearer* toAdd = nullptr;
    Hearer(std::vector<std::string>& heard, std::string name) : heard(heard), name(std::move(name)) {}
    void onClick(Event&) {
        heard.push_back(name);
        if (toRemove) dispatcher->removeListeners(toRemove);
        // Runs in every round that reaches this hearer, so the same listener is added again and
        // again; it must still be heard once per round.
        if (toAdd) dispatcher->addListener(CLICK, toAdd, &Hearer::onClick);
    }
    void fail() { throw std::runtime_error("on purpose"); }
};

TEST(EventDispatcher, ADispatchCallsWhoWasThereWhenItBeganAndSkipsTheRemoved) {
    std::vector<std::string> heard;
    auto button = make<EventDispatcher>();
    auto first = make<Hearer>(heard, "first"), second = make<Hearer>(heard, "second"),
         third = make<Hearer>(heard, "third"), late = make<Hearer>(heard, "late"),
         urgent = make<Hearer>(heard, "urgent");
    first->dispatcher = button.get();
    first->toRemove = second.get();
    first->toAdd = late.get();
    for (auto& one : {first, second, third}) button->addListener(CLICK, one.get(), &Hearer::onClick);
    // A repeat of what the loop has just added; "third" is expected once, so the duplicate has no
    // effect.
    button->addListener(CLICK, third.get(), &Hearer::onClick);
    button->addListener(CLICK, urgent.get(), &Hearer::onClick, 1000);
    // With the highest priority this runs first and throws, yet the rest of the round must go on.
    button->addListener(CLICK, urgent.get(), &Hearer::fail, 5000);

    button->dispatch(CLICK);
    // "second" was removed before its turn came, and "late" joined after the round began, so it is
    // first heard in the next one.
    EXPECT_EQ(heard, (std::vector<std::string>{"urgent", "first", "third"}));
    heard.clear();
    button->dispatch(CLICK);
    EXPECT_EQ(heard, (std::vector<std::string>{"urgent", "first", "third", "late"}));
}

TEST(EventDispatcher, SendingAnEventOnEndsNoRoundButItsOwn) {
    std::vector<std::string> heard;
    auto inner = make<EventDispatcher>(), outer = make<EventDispatcher>();
    auto last = make<Hearer>(heard, "last");
    inner->addListener(CLICK, inner.get(), [](Event& event) {
        event.preventDefault();
        event.stopImmediatePropagation();
    });
    outer->addListener(CLICK, outer.get(), [&](Event& event) {
        // The same event goes through a second dispatcher in mid-round. The inner stop and
        // preventDefault must not leak out: the target is still outer, "last" is still called and
        // the default is not prevented.
        inner->dispatch(event);
        EXPECT_EQ(event.target(), outer.get());
    });
    outer->addListener(CLICK, last.get(), &Hearer::onClick);
    auto event = make<Event>(CLICK);
    outer->dispatch(*event);
    EXPECT_EQ(heard, (std::vector<std::string>{"last"}));
    EXPECT_FALSE(event->defaultPrevented());
}

struct CoinsEvent : Event {
    CoinsEvent(EventType type, std::int64_t coins) : Event(type), coins(coins) {}
    std::int64_t coins;
};
struct CoinsHearer : Object {
    std::int64_t coins = 0;
    void onCoins(CoinsEvent& event) { coins = event.coins; }
};

TEST(EventDispatcher, EventsOfOtherClassesPassAHandlerBy) {
    auto bus = make<EventDispatcher>();
    auto hearer = make<CoinsHearer>();
    bus->addListener(CLICK, hearer.get(), &CoinsHearer::onCoins);
    // A plain Event has the right type but not the class the handler takes, so the handler is
    // skipped instead of being given a wrong cast.
    bus->dispatch(CLICK);
    EXPECT_EQ(hearer->coins, 0);
    // The name is put together at run time, so it must match the constant CLICK by its text and
    // not by its address. The amount does not fit in 32 bits.
    bus->dispatch<CoinsEvent>(EventType::named("cli" + std::string("ck")), 5'000'000'000);
    EXPECT_EQ(hearer->coins, 5'000'000'000);
}

} // namespace
} // namespace zumo
