/*
 * Measures the way of a vector popup from SVG text to its first picture in an offscreen program.
 * The text is put together once, and a picture of the empty stage is taken before the loop. Each
 * round then reads, creates, adds and draws a popup, and cleans it up while the clock stands
 * still.
 */
#include "runtime/display/Program.h"
#include "runtime/vector/Art.h"
#include "runtime/vector/Stage.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

using namespace zumo;

namespace {

/// 50 shapes and 20 texts, as a busy shop window has them.
std::string busyPopup() {
    std::string svg = R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1024 768"><defs>
        <linearGradient id="gold" x2="0" y2="1"><stop offset="0" stop-color="#fff3b0"/>
        <stop offset="1" stop-color="#a8640c"/></linearGradient></defs>
        <rect x="60" y="40" width="900" height="680" rx="40" fill="url(#gold)" stroke="#432" stroke-width="6"/>)svg";
    // Seven columns and seven rows, which make 50 shapes with the background: the last stands at
    // 80 + 6 * 122 = 812 and 60 + 6 * 90 = 600.
    for (int i = 0; i < 49; ++i)
        svg += fmt::format(R"svg(<g data-name="shape{}" transform="translate({} {})">
            <rect width="110" height="80" rx="{}" fill="url(#gold)" stroke="#fff" stroke-width="3"/></g>)svg",
                           i, 80 + i % 7 * 122, 60 + i / 7 * 90, i % 30);
    // Five columns and four rows; the font sizes run through 18, 22, 26 and 30.
    for (int i = 0; i < 20; ++i)
        svg += fmt::format(R"svg(<text data-name="text{0}" x="{1}" y="{2}" font-size="{3}" fill="#321">Offer {0}</text>)svg",
                           i, 90 + i % 5 * 170, 110 + i / 5 * 150, 18 + i % 4 * 4);
    return svg + "</svg>";
}

/// From the data to the first picture.
void popupOnScreen(benchmark::State& state) {
    Program program({.width = 1024, .height = 768, .offscreen = true});
    program.setDesignSize(1024, 768);
    auto stage = make<vec::Stage>();
    program.addOverlay(stage.get());
    std::string data = busyPopup();
    program.advance(0.1);
    benchmark::DoNotOptimize(program.picture());
    for (auto _ : state) {
        auto popup = vec::Art::read(data, "busy popup")->create();
        stage->addChild(popup);
        benchmark::DoNotOptimize(program.picture());
        state.PauseTiming();
        popup->cleanUp();
        // Drops the reference while the clock is stopped, not at the end of the loop's body, where
        // it would be timed.
        popup = nullptr;
        state.ResumeTiming();
    }
}
BENCHMARK(popupOnScreen)->Unit(benchmark::kMillisecond);

} // namespace
