/*
 * These tests drive Clock by hand through advanceTime, so a frame is whatever span a test chooses
 * and the results are exact. Calls are tied to an owner and must lapse with it, even when it is
 * dropped halfway through a frame. The last test covers Loop, where work posted by a thread waits
 * for the next turn.
 */
#include "runtime/core/Loop.h"

#include <gtest/gtest.h>

#include <thread>

namespace zumo {
namespace {

struct Owner : Object {
    int calls = 0;
    void call() { ++calls; }
};

TEST(Clock, CallsComeInTheOrderOfTimeAndEndWithTheirOwner) {
    auto clock = make<Clock>();
    auto owner = make<Owner>(), gone = make<Owner>();
    std::vector<std::string> order;
    clock->after(0.2, owner.get(), [&] { order.push_back(fmt::format("late {:.2f}", clock->now())); });
    clock->after(0.1, owner.get(), [&] {
        order.push_back("early");
        clock->after(0.05, owner.get(), [&] { order.push_back("between"); });
        // This runs at 0.1, before the call due at 0.15, which must then lapse although it falls
        // in the same advanceTime.
        gone = nullptr;
    });
    clock->after(0.15, gone.get(), [&] { order.push_back("never"); });
    auto tick = clock->every(0.05, owner.get(), &Owner::call);
    clock->advanceTime(1);
    EXPECT_EQ(order, (std::vector<std::string>{"early", "between", "late 0.20"}));
    // One second at 0.05 per tick makes 20 calls.
    EXPECT_EQ(owner->calls, 20);
    tick->cancel();
    clock->advanceTime(1);
    EXPECT_EQ(owner->calls, 20);
    EXPECT_TRUE(clock->idle());
}

TEST(Clock, ACallThatSetsItselfAnewForNowDoesNotHoldTheFrame) {
    auto clock = make<Clock>();
    auto owner = make<Owner>();
    std::function<void()> again = [&] {
        owner->call();
        clock->after(0, owner.get(), again);
    };
    // The direct call counts one and each advanceTime adds one, making 3; running the renewed call
    // in the same frame would never end.
    again();
    clock->advanceTime(0.1);
    clock->advanceTime(0.1);
    EXPECT_EQ(owner->calls, 3);
}

TEST(Clock, PurgingOneLeavesTheClockItRunsIn) {
    auto hud = make<Clock>(), room = make<Clock>();
    hud->add(room.get());
    auto owner = make<Owner>();
    hud->after(1, owner.get(), &Owner::call);
    room->after(1, owner.get(), &Owner::call);
    // The purge at 0.5 drops the room's call due at 1, while the hud's own still comes.
    room->after(0.5, owner.get(), [&] { room->purge(); });
    hud->advanceTime(2);
    EXPECT_EQ(owner->calls, 1);
    room->pause(true);
    hud->advanceTime(2);
    // The room got 2 seconds from the first advance and none while paused.
    EXPECT_EQ(room->now(), 2);
}

TEST(Loop, WorkOfOtherThreadsComesBackOnTheLoopAndEndsWithItsOwner) {
    auto loop = make<Loop>();
    auto owner = make<Owner>(), gone = make<Owner>();
    loop->later(gone.get(), [&] { FAIL() << "its owner is gone"; });
    gone = nullptr;
    std::thread worker([&] { loop->post([&] { owner->call(); }); });
    loop->wait(1);
    worker.join();
    loop->turn(0);
    EXPECT_EQ(owner->calls, 1);
}

} // namespace
} // namespace zumo
