/*
 * Jobs run on another thread, and their outcomes come back through the loop in the order the jobs
 * were given. A job that throws delivers its message as the error, and a job whose owner has gone
 * delivers nothing. The loop has to be pumped until the worker is idle before the results can be
 * checked.
 */
#include "runtime/core/Worker.h"
#include "tests/runtime/Pump.h"

namespace zumo {
namespace {

TEST(Worker, ResultsComeBackInOrderForWhoIsStillThere) {
    Loop loop;
    Turn turn;
    auto worker = make<Worker>();
    auto owner = make<Object>(), gone = make<Object>();
    std::vector<std::string> results;
    auto note = [&](Outcome<int>& outcome) {
        results.push_back(outcome ? std::to_string(outcome.value) : outcome.error);
    };
    const auto mainThread = std::this_thread::get_id();
    // Yields 1 only when the job runs off the main thread.
    worker->run(
        owner.get(), [=] { return std::this_thread::get_id() == mainThread ? 0 : 1; }, note);
    worker->run(
        owner.get(), []() -> int { throw std::runtime_error("broken"); }, note);
    worker->run(
        gone.get(), [] { return 3; }, note);
    worker->run(
        owner.get(), [] { return 4; }, note);
    gone = nullptr;
    pumpUntil(loop, [&] { return worker->idle(); });
    EXPECT_EQ(results, (std::vector<std::string>{"1", "broken", "4"}));

    worker->run(
        owner.get(), [] { return 5; }, note);
    // Drops job 5, whether or not it has run by now; the size of 4 below proves that its result
    // never arrives.
    worker->clear();
    worker->run(
        owner.get(), [] { return 6; }, note);
    pumpUntil(loop, [&] { return worker->idle(); });
    EXPECT_EQ(results.back(), "6");
    EXPECT_EQ(results.size(), 4u);
}

} // namespace
} // namespace zumo
