/*
 * Checks tweens and timelines on a clock that the tests advance by hand, so each expected value
 * follows from the time passed. A tween moves properties of a target on behalf of an owner and
 * reports its end through a callback; a timeline strings tweens, waits and calls together. Most
 * tests start a motion, advance the clock to a chosen point and read the target. Stopping,
 * replacing or purging a motion must leave its end callback silent.
 */
#include "runtime/motion/Tween.h"
#include "runtime/display/Sprite.h"
#include "runtime/motion/Timeline.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

// A target with one property of each number type that is tweened here: double, float, packed color
// and a 64-bit whole number. It also serves as owner, counting the ends it is told of.
struct Tile : Object {
    double x() const { return _x; }
    virtual void setX(double x) { _x = x; }
    float alpha() const { return _alpha; }
    void setAlpha(float alpha) { _alpha = alpha; }
    std::uint32_t color() const { return _color; }
    void setColor(std::uint32_t color) { _color = color; }
    std::int64_t coins = 0;
    int ends = 0;
    void ended() { ++ends; }

private:
    double _x = 0;
    float _alpha = 1;
    std::uint32_t _color = 0xFFFFFF;
};
// Overrides a setter that tweens use, so that a property can be named through the base class or
// through the subclass.
struct WideTile : Tile {
    void setX(double x) override { Tile::setX(x); }
};

struct TweenTest : testing::Test {
    Ref<Clock> clock = make<Clock>();
    Ref<Tile> tile = make<WideTile>();
    Ref<Tile> owner = make<Tile>();
};

TEST_F(TweenTest, MovesAnyPropertyAndArrivesExactly) {
    animate(*clock, owner.get(), tile, 1, ease::linear)
        .x(10)
        .alpha(0)
        .color(0xFFFF00)
        .property(&Tile::coins, 9'000'000'000'001)
        .onEnd(&Tile::ended);
    clock->advanceTime(0.5);
    EXPECT_EQ(tile->x(), 5);
    EXPECT_EQ(tile->alpha(), 0.5f);
    // Blue goes from 255 to 0 and stands at 127.5, rounded to 0x80, while red and green stay at
    // 0xFF. Mixing the packed numbers would spill between channels.
    EXPECT_EQ(tile->color(), 0xFFFF80u) << "by channel, not as one number";
    // Half of 9,000,000,000,001 is a number and a half, rounded up here; a float on the way would
    // lose the last digits.
    EXPECT_EQ(tile->coins, 4'500'000'000'001);
    EXPECT_EQ(owner->ends, 0);
    for (int i = 0; i < 5; ++i) clock->advanceTime(0.1);
    EXPECT_EQ(tile->x(), 10) << "though five steps of 0.1 are not quite 0.5";
    EXPECT_EQ(tile->coins, 9'000'000'000'001);
    EXPECT_EQ(owner->ends, 1);
    EXPECT_TRUE(clock->idle());
}

TEST_F(TweenTest, OpensAClipRectangle) {
    auto sprite = make<Sprite>();
    sprite->setClipRect(Rectangle{50, 50, 0, 0});
    animate(*clock, owner.get(), sprite, 1, ease::linear)
        .property(&Sprite::clipRect, &Sprite::setClipRect, Rectangle{0, 0, 100, 100})
        .scale(2);
    clock->advanceTime(0.5);
    // Each of the four numbers moves by itself: the corner from 50 to 25, the size from 0 to 50,
    // so the rectangle opens around its centre.
    EXPECT_EQ(sprite->clipRect(), (Rectangle{25, 25, 50, 50}));
    EXPECT_EQ(sprite->scaleY(), 1.5);
}

TEST_F(TweenTest, EveryEaseBeginsAtItsStartAndEndsAtItsEnd) {
    // The value at half time tells the curves apart. The back and elastic ones leave the range
    // from 0 to 1 on their way, so 1.0877 and -0.0156 are meant.
    struct Case {
        Ease ease;
        double half;
    } cases[] = {{ease::linear, 0.5},        {ease::quadOut, 0.75},    {ease::cubicIn, 0.125},
                 {ease::cubicOut, 0.875},    {ease::cubicInOut, 0.5},  {ease::sineOut, 0.7071},
                 {ease::circOut, 0.866},     {ease::backOut, 1.0877},  {ease::elasticOut, 1.0156},
                 {ease::elasticIn, -0.0156}, {ease::elasticInOut, 0.5}};
    for (auto& c : cases) {
        EXPECT_NEAR(c.ease(0), 0, 1e-12);
        EXPECT_NEAR(c.ease(0.5), c.half, 1e-4);
        EXPECT_NEAR(c.ease(1), 1, 1e-12);
    }
}

TEST_F(TweenTest, ANewerTweenTakesOnlyThePropertyThatBothMove) {
    animate(*clock, owner.get(), tile, 1, ease::linear).x(100).onEnd(&Tile::ended);
    // Takes x from the first tween, which is left with nothing to move and so never calls its end.
    animate(*clock, owner.get(), tile, 1, ease::linear).x(100).alpha(0).onEnd(&Tile::ended);
    clock->advanceTime(0.5);
    // Named through the subclass, it is still the same property.
    auto* wide = static_cast<WideTile*>(tile.get());
    // Starts from 50, where x stands now, and is at 25 half a second later. The second tween keeps
    // its fade and ends on time.
    animate(*clock, owner.get(), wide, 1, ease::linear).x(0);
    clock->advanceTime(0.5);
    EXPECT_EQ(tile->x(), 25);
    EXPECT_EQ(tile->alpha(), 0);
    EXPECT_EQ(owner->ends, 1) << "only the fade came to its end";
}

TEST_F(TweenTest, ADelayedTweenLeavesTheRunningOneItsTime) {
    animate(*clock, owner.get(), tile, 0.5, ease::linear).x(10).onEnd(&Tile::ended);
    // Made at once, but it takes x over when its delay has passed. Taking it earlier would stop
    // the first tween before it reached 10 and called its end.
    animate(*clock, owner.get(), tile, 0.5, ease::linear).x(0).delay(0.5);
    clock->advanceTime(0.5);
    EXPECT_EQ(tile->x(), 10);
    EXPECT_EQ(owner->ends, 1);
    clock->advanceTime(0.25);
    EXPECT_EQ(tile->x(), 5);
}

TEST_F(TweenTest, EndsWithItsOwnerItsTargetOrWhenTold) {
    auto start = [&] {
        animate(*clock, owner.get(), tile, 1).x(100).onEnd([] { FAIL() << "ended early, so it must be silent"; });
        clock->advanceTime(0.1);
    };
    start();
    double stood = tile->x();
    stopMotionsOf(tile.get());
    clock->advanceTime(1);
    EXPECT_EQ(tile->x(), stood);
    start();
    stopMotionsFor(owner.get());
    // An advance of no time lets the clock drop what was stopped before it is asked whether it is
    // idle.
    clock->advanceTime(0);
    EXPECT_TRUE(clock->idle());
    start();
    owner = nullptr;
    clock->advanceTime(1);
    // The next start needs a living owner, since this time it is the target that goes away.
    owner = make<Tile>();
    start();
    tile = nullptr;
    clock->advanceTime(0.5);
}

TEST_F(TweenTest, WhatAnEndStartsLosesNoTime) {
    // A strip that turns in steps of 0.1 s must not lose a bit of every frame.
    std::function<void()> turn = [&] {
        ++owner->ends;
        tile->setX(0);
        animate(*clock, owner.get(), tile, 0.1, ease::linear).x(10).onEnd(turn);
    };
    turn();
    // 63 frames of 0.016 s make 1.008 s: ten ends at every 0.1 s, plus the first direct call, are
    // 11, and the 0.008 s left over move x to 0.8. If each new tween began at the frame's edge, a
    // turn would take seven frames and the count would be 10.
    for (int i = 0; i < 63; ++i) clock->advanceTime(0.016);
    EXPECT_EQ(owner->ends, 11);
    EXPECT_NEAR(tile->x(), 0.8, 1e-6);

    // Nor may one that takes no time hold the frame for ever.
    std::function<void()> nothing = [&] { animate(*clock, owner.get(), tile, 0).x(1).onEnd(nothing); };
    nothing();
    clock->advanceTime(0.016);
}

TEST_F(TweenTest, RepeatsBackAndForth) {
    std::vector<double> turns;
    animate(*clock, owner.get(), tile, 0.3, ease::linear)
        .x(10)
        .repeat(4)
        .yoyo()
        .onRepeat([&] { turns.push_back(tile->x()); })
        .onEnd(&Tile::ended);
    clock->advanceTime(0.45);
    EXPECT_NEAR(tile->x(), 5, 1e-9);
    clock->advanceTime(0.75);
    EXPECT_EQ(tile->x(), 0);
    EXPECT_EQ(turns, (std::vector<double>{10, 0, 10}));
    EXPECT_EQ(owner->ends, 1);
}

TEST_F(TweenTest, ATimelineRunsItsStepsInTurnPausesAndRestarts) {
    std::vector<std::string> said;
    auto other = make<Tile>();
    // Notes the text with the tile's place at the moment of the call, which shows whether a step
    // was told at its own time.
    auto say = [&](const char* text) { return [&, text] { said.push_back(fmt::format("{} {}", text, tile->x())); }; };
    auto path = make<Timeline>(owner.get());
    path->then(tween(owner.get(), tile, 1, ease::linear).x(10).onEnd(say("there")));
    // Runs beside the step before it and is shorter, so it does not delay what follows.
    path->with(tween(owner.get(), other, 0.5, ease::linear).x(4));
    path->wait(1).call(say("rested"));
    path->then(tween(owner.get(), tile, 1, ease::linear).x(0));
    path->onEnd(say("back"));
    path->start(*clock);
    path->pause();
    clock->advanceTime(5);
    EXPECT_EQ(tile->x(), 0);
    path->pause(false);
    clock->advanceTime(0.5);
    EXPECT_EQ(tile->x(), 5);
    EXPECT_EQ(other->x(), 4);
    // One advance from 0.5 to 2.5 s crosses the end of the first step at 1 s and the call at 2 s.
    // Both must see x at 10, although the advance itself ends with x at 5 on the way back.
    clock->advanceTime(2);
    EXPECT_EQ(tile->x(), 5);
    clock->advanceTime(1);
    EXPECT_EQ(said, (std::vector<std::string>{"there 10", "rested 10", "back 0"}));
    EXPECT_FALSE(path->running());

    // Begins again at the first step, so after half a second x is at 5 on its way to 10.
    path->restart();
    clock->advanceTime(0.5);
    EXPECT_EQ(tile->x(), 5);
    stopMotionsOf(other.get());
    EXPECT_TRUE(path->running()) << "the rest goes on";
    stopMotionsOf(tile.get());
    EXPECT_FALSE(path->running());
}

TEST_F(TweenTest, ATimelineGoesBackwards) {
    auto path = make<Timeline>(owner.get());
    path->then(tween(owner.get(), tile, 1, ease::linear).x(10));
    path->then(tween(owner.get(), tile, 1, ease::linear).x(0).alpha(0));
    // One run there and one back, two seconds each. On the way back the second step is undone
    // first, so alpha returns to 1 before x goes from 10 to 0.
    path->setRepeat(2);
    path->setYoyo(true);
    path->start(*clock);
    std::vector<double> xs, alphas;
    for (int i = 0; i < 8; ++i) {
        clock->advanceTime(0.5);
        xs.push_back(tile->x());
        alphas.push_back(tile->alpha());
    }
    EXPECT_EQ(xs, (std::vector<double>{5, 10, 5, 0, 5, 10, 5, 0}));
    EXPECT_EQ(alphas, (std::vector<double>{1, 1, 0.5, 0, 0.5, 1, 1, 1}));
    EXPECT_FALSE(path->running());
}

TEST_F(TweenTest, PurgingTheClockFromACallbackEndsAll) {
    Ref<Motion> kept = animate(*clock, owner.get(), tile, 0.1).x(1).repeat(Motion::forever);
    // A motion without a target serves as a timer. It purges in the middle of an advance, while
    // the clock is still working through its motions, one of which repeats for ever.
    animate(*clock, owner.get(), 0.3).onEnd([&] { clock->purge(); });
    clock->advanceTime(1);
    EXPECT_FALSE(kept->running());
    EXPECT_TRUE(clock->idle());
}

} // namespace
} // namespace zumo
