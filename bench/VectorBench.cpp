/*
 * Measures a vector popup, read from SVG text that is put together here, in two situations: from
 * its data to the first picture, and at rest. Both use a Screen, an offscreen program with a
 * vector stage laid over it. The second draws into a Batch of its own and fails if its settled
 * frames allocate any memory.
 */
#include "bench/Allocations.h"
#include "runtime/display/Program.h"
#include "runtime/vector/Art.h"
#include "runtime/vector/Stage.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

using namespace zumo;

namespace {

/// 50 shapes and 20 texts, as a busy shop window has them.
std::string busyPopup() {
    // Needs the delimiter svg: the text has a closing bracket followed by a quote after #gold,
    // which would end a plain raw string.
    std::string svg = R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1024 768"><defs>
        <linearGradient id="gold" x2="0" y2="1"><stop offset="0" stop-color="#fff3b0"/>
        <stop offset="1" stop-color="#a8640c"/></linearGradient></defs>
        <rect x="60" y="40" width="900" height="680" rx="40" fill="url(#gold)" stroke="#432" stroke-width="6"/>)svg";
    for (int i = 0; i < 49; ++i)
        svg += fmt::format(R"svg(<g data-name="shape{}" transform="translate({} {})">
                               <rect width="110" height="80" rx="{}" fill="url(#gold)" stroke="#fff"/></g>)svg",
                           i, 80 + i % 7 * 122, 60 + i / 7 * 90, i % 30);
    for (int i = 0; i < 20; ++i)
        svg += fmt::format(R"(<text data-name="text{0}" x="{1}" y="{2}" font-size="{3}" fill="#321">Offer {0}</text>)",
                           i, 90 + i % 5 * 170, 110 + i / 5 * 150, 18 + i % 4 * 4);
    return svg + "</svg>";
}

struct Screen {
    Program program{{.width = 1024, .height = 768, .offscreen = true}};
    Ref<vec::Stage> stage = make<vec::Stage>();
    Screen() {
        program.setDesignSize(1024, 768);
        program.addOverlay(stage.get());
        // Takes a picture while the stage is still empty, so that the cost of the very first one
        // stays out of the timed loops.
        program.picture();
    }
};

} // namespace

/// From its data to the first picture.
static void popupOnScreen(benchmark::State& state) {
    Screen screen;
    std::string data = busyPopup();
    for (auto _ : state) {
        auto popup = vec::Art::read(data, "busy popup")->create();
        screen.stage->addChild(popup);
        benchmark::DoNotOptimize(screen.program.picture());
        state.PauseTiming();
        popup->cleanUp();
        // Without this the local reference would be dropped at the end of the loop's body, when
        // the clock runs again.
        popup = nullptr;
        state.ResumeTiming();
    }
}
BENCHMARK(popupOnScreen)->Unit(benchmark::kMillisecond);

static void popupAtRest(benchmark::State& state) {
    Screen screen;
    screen.stage->addChild(vec::Art::read(busyPopup(), "busy popup")->create());
    Batch batch;
    auto frame = [&] {
        screen.stage->advance(1 / 60.0);
        batch.begin(1024, 768);
        screen.stage->draw(batch);
    };
    // What is made on first use is made in these ten frames, before the count is taken.
    for (int i = 0; i < 10; ++i) frame();
    auto before = allocations();
    for (auto _ : state) frame();
    if (allocations() != before) state.SkipWithError("a steady frame asks for memory");
}
BENCHMARK(popupAtRest)->Unit(benchmark::kMicrosecond);
