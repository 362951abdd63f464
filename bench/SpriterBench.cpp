/*
 * Measures one frame of animation for many rigs at once without reading a file: the data is built
 * as a Value, and a loader set on the factory hands it over. The benchmark loads it once under a
 * name, puts 45 instances on a stage and then times only the stage's advance(). The factory is
 * used through static methods, so its loader would outlast the benchmark if it were not reset at
 * the end.
 */
#include "runtime/display/Stage.h"
#include "spriter/SpriterMCFactory.h"

#include <benchmark/benchmark.h>

namespace zumo {
namespace {

/// Twelve pictures, each on a bone of its own that hangs on another: all turning, growing and moving.
Value celebration() {
    // Key `id` lies at id * 500, so the three keys of a timeline fall on 0, 500 and the
    // animation's length, 1000.
    auto key = [](int id, const char* kind, double x, double angle, double scale) {
        return Value::record({{"id", id},
                              {"time", id * 500},
                              {kind, Value::record({{"x", x}, {"angle", angle}, {"scale_x", scale}, {"folder", 0}})}});
    };
    Value timelines = Value::list(), bones = Value::list(), objects = Value::list();
    for (int i = 0; i < 12; ++i) {
        // An id is the list's size before the push, so bone i gets timeline 2 * i and object i
        // gets 2 * i + 1. The references below rely on this order.
        for (auto kind : {"bone", "object"})
            timelines.push(Value::record(
                {{"id", timelines.size()},
                 {"key",
                  Value::list({key(0, kind, 10 + i, 0, 1), key(1, kind, 40, 90 + i, 1.5), key(2, kind, 10, 0, 1)})}}));
        // Bone 0 gets the parent -1 and so begins the chain; bone 11 has eleven others above it.
        bones.push(Value::record({{"id", i}, {"timeline", 2 * i}, {"key", 0}, {"parent", i - 1}}));
        objects.push(Value::record({{"id", i}, {"timeline", 2 * i + 1}, {"key", 0}, {"parent", i}}));
    }
    auto mainKey = Value::record({{"id", 0}, {"bone_ref", bones}, {"object_ref", objects}});
    auto animation = Value::record({{"name", "win"},
                                    {"length", 1000},
                                    {"timeline", timelines},
                                    {"mainline", Value::record({{"key", Value::list({mainKey})}})}});
    return Value::record({{"folder", Value::record({{"file", Value::list({Value::record({{"name", "coin.png"}})})}})},
                          {"entity", Value::list({Value::record({{"animation", animation}})})}});
}

/// A machine in full celebration: one frame's update of 45 rigs with 12 objects each. It may cost a millisecond.
void rigsOfAWholeMachine(benchmark::State& state) {
    // Ignores what is asked for and calls `done` before it returns, so nothing has to be waited
    // for after loadRig().
    SpriterMCFactory::setLoader([](auto&, auto done) { done(celebration()); });
    auto atlas = make<TextureAtlas>(Texture::filled(0xFFFFFF, 64, 64));
    atlas->addPart("coin", {0, 0, 64, 64});
    auto stage = make<Stage>(1280, 800);
    SpriterMCFactory::loadRig("win", "win.json", {atlas});
    for (int i = 0; i < 45; ++i) {
        auto clip = SpriterMCFactory::generateInstance("win");
        stage->addChild(clip);
        clip->play();
    }
    for (auto _ : state) stage->advance(1 / 60.0);
    state.counters["objects"] = 45 * 12;
    SpriterMCFactory::cleanUp();
    SpriterMCFactory::setLoader({});
}
BENCHMARK(rigsOfAWholeMachine)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace zumo
