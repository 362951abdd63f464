#include "tests/slots/PlayedGame.h"

#include "slots/core/RoomEvents.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

namespace zumo {
namespace {

std::filesystem::path packed() { return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "pack"; }

/// One frame at 1280 x 800 while all reels turn: the whole game moves, then everything is drawn.
void reelsTurning(benchmark::State& state) {
    PlayedGame play(packed());
    play.logIn();
    play.enter("101");
    play.next(R"({"call": "Game.machineSpin", "drop": true})");
    play.press(Console::spin);
    play.wait(1);
    for (auto _ : state) {
        play.wait(1 / play.program.frameRate());
        play.program.show();
        glFinish();
    }
    state.counters["frames/s"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    state.counters["wanted"] = play.program.frameRate();
}
BENCHMARK(reelsTurning)->Iterations(300)->Unit(benchmark::kMillisecond)->UseRealTime();

/// From the lobby until the player may spin, on a device that has been in this machine before. CPU counts all threads,
/// those of the server included.
void enteringAMachine(benchmark::State& state) {
    PlayedGame play(packed());
    play.logIn();
    play.enter("101");
    for (auto _ : state) {
        state.PauseTiming();
        play.leave();
        state.ResumeTiming();
        play.enter("101");
    }
}
BENCHMARK(enteringAMachine)->Iterations(10)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

} // namespace
} // namespace zumo
