/*
 * Checks the game's clock and the waits that hang on its ticks. The fixture's Loop passes time
 * only when a test turns it, and GameLoop makes TIMER events of that; WaitAndExecuteManager calls
 * back on such a tick once the awaited events have come. Loop turns are in seconds, the times of
 * GameLoop in milliseconds.
 */
#include "runtime/core/Loop.h"
#include "runtime/mvc/Context.h"
#include "slots/app/WaitAndExecute.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/GameLoop.h"

#include <gmock/gmock.h>

namespace zumo {
namespace {

using testing::ElementsAre;

constexpr EventType CLEANED{"Test.cleaned"};
constexpr EventType SILENT{"Test.silent"};

struct GameClockTest : testing::Test {
    GameClockTest() {
        context->startup();
        context->injector().mapSingleton<GameLoop>();
        context->injector().mapSingleton<WaitAndExecuteManager>();
        game = context->injector().get<GameLoop>();
    }
    double slept = 50;
    // Tells the seconds that the device has slept. Only their growth counts, not the 50 at the
    // beginning.
    Loop loop{[this] { return slept; }};
    Turn turn;
    Ref<Context> context = make<Context>();
    Ref<GameLoop> game;
};

TEST_F(GameClockTest, TicksKnowHowMuchTimeHasPassedAlsoInTheBackground) {
    std::vector<int> passed;
    context->bus().addListener(GameLoopEvent::TIMER, context.get(), [&](Event& event) {
        passed.push_back(static_cast<int>(std::lround(dynamic_cast<GameLoopEvent&>(event).passedTime)));
    });
    EXPECT_EQ(game->clientTime(), -1);
    game->start();
    game->start();
    loop.turn(0.11);
    double start = game->clientTime();
    game->initServerTime(1000);
    game->stop();
    loop.turn(600);
    game->start();
    loop.turn(0.05);
    // Ticks fall at 50 and 100 ms of the first 110, once each in spite of the second start(). The
    // next comes 10 + 600000 + 50 ms later.
    EXPECT_THAT(passed, ElementsAre(0, 50, 600060));
    EXPECT_NEAR(game->clientTime() - start, 600060, 1);
    // The server's 1000 s are 1000000 ms, and the same 600060 are added.
    EXPECT_NEAR(game->serverTime(), 1600060, 1);
    slept += 3600;
    loop.turn(0.05);
    EXPECT_NEAR(game->clientTime() - start, 4200110, 1) << "the device has slept for an hour";
    EXPECT_NEAR(game->serverTime(), 5200110, 1);
    EXPECT_NEAR(game->clientTime(), static_cast<double>(loop.wallMilliseconds()), 100);
}

TEST_F(GameClockTest, WaitsEndWithTheTickAfterTheLastEvent) {
    auto waits = context->injector().get<WaitAndExecuteManager>();
    std::vector<int> done;
    auto note = [&](int number) { return Callback<>(context.get(), [&done, number] { done.push_back(number); }); };
    waits->add({CLEANED, SILENT}, note(1));
    waits->add({SILENT}, Callback<>(context.get(), [] { throw std::runtime_error("must not hold the others"); }));
    waits->add({SILENT}, note(2));
    game->start();
    loop.turn(0.05);
    context->bus().dispatch(SILENT);
    // A repeated event does not stand in for CLEANED, which the first wait still lacks.
    context->bus().dispatch(SILENT);
    EXPECT_THAT(done, ElementsAre());
    loop.turn(0.05);
    EXPECT_THAT(done, ElementsAre(2));
    context->bus().dispatch(CLEANED);
    // Added after CLEANED was sent, so this wait needs another one.
    waits->add({CLEANED}, note(3));
    loop.turn(0.05);
    EXPECT_THAT(done, ElementsAre(2, 1));
    // A restart drops the waits that are left; otherwise the next CLEANED would bring the 3.
    context->bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
    context->bus().dispatch(CLEANED);
    loop.turn(0.05);
    EXPECT_THAT(done, ElementsAre(2, 1));
}

} // namespace
} // namespace zumo
