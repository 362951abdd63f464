/*
 * Holds the display tree to limits and marks a benchmark as failed when it exceeds them. Two
 * benchmarks let a Tree of nested sprites and the flat loop writeBare() place the same ten
 * thousand quads by the same functions; compare() runs them alternately and judges the ratio of
 * their medians, first for the vertices alone, then with upload and drawing. The last one runs a
 * whole stage through Program and tolerates no allocation once it has warmed up.
 */
#include "bench/Allocations.h"
#include "runtime/display/FrameClip.h"
#include "runtime/display/ParticleSystem.h"
#include "runtime/display/Program.h"
#include "runtime/display/TextField.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <chrono>

using namespace zumo;

namespace {

// 100 * 10 * 10 make 10,000 sprites, hence 40,000 vertices. Tree, writeBare() and the size of the
// vertex buffers all depend on these.
constexpr int groups = 100, rows = 10, columns = 10;
constexpr double size = 12;

struct Place {
    double x, y, angle;
};
// Ten groups side by side, ten such lines below one another: at time 0 group 37 stands at x = 10 +
// 7 * 125 = 885 and y = 5 + 3 * 78 = 239.
Place groupAt(int group, double time) { return {10 + group % 10 * 125 + 5 * time, 5 + group / 10 * 78 + 3 * time, 0}; }
Place rowAt(int row, double time) { return {time, row * 7.5, 0}; }
Place spriteAt(int column, double time) { return {column * 11 + time, time, column + time * 3}; }

/// Ten thousand small sprites in three levels, all of which move; the innermost ones turn.
struct Tree {
    Ref<Stage> stage = make<Stage>(1280, 800);
    Batch batch;

    explicit Tree(const Ref<Texture>& texture) {
        for (int group = 0; group < groups; ++group) {
            auto box = stage->add<Sprite>();
            for (int row = 0; row < rows; ++row) {
                auto line = box->add<Sprite>();
                for (int column = 0; column < columns; ++column) {
                    auto image = line->add<Image>(texture);
                    // With the pivot in the middle the image turns about its position, as the
                    // quads of writeBare() do.
                    image->setPivot(size / 2, size / 2);
                }
            }
        }
    }

    void move(double time) {
        for (int group = 0; group < groups; ++group) {
            // The casts are unchecked; they hold because the constructor puts only sprites on
            // these two levels. Another child among them would upset the indices, too.
            auto& box = static_cast<Sprite&>(*stage->children()[group]);
            auto place = groupAt(group, time);
            box.setPosition(place.x, place.y);
            for (int row = 0; row < rows; ++row) {
                auto& line = static_cast<Sprite&>(*box.children()[row]);
                place = rowAt(row, time);
                line.setPosition(place.x, place.y);
                for (int column = 0; column < columns; ++column) {
                    auto& image = *line.children()[column];
                    place = spriteAt(column, time);
                    image.setPosition(place.x, place.y);
                    image.setRotation(place.angle);
                }
            }
        }
    }

    // Moving is part of what is timed, just as writeBare() works out each place afresh. The
    // vertices stay in `batch` for the caller.
    void write(double time) {
        move(time);
        batch.begin(1280, 800);
        stage->draw(batch, {}, 1);
    }
};

/// The same quads, written by a loop that knows nothing but them.
void writeBare(std::vector<Batch::Vertex>& vertices, const Rectangle& part, double time) {
    // No bounds are checked: the vector must already hold groups * rows * columns * 4 elements.
    auto* vertex = vertices.data();
    auto u0 = float(part.x), v0 = float(part.y), u1 = float(part.right()), v1 = float(part.bottom());
    for (int group = 0; group < groups; ++group) {
        auto box = groupAt(group, time);
        for (int row = 0; row < rows; ++row) {
            auto line = rowAt(row, time);
            for (int column = 0; column < columns; ++column) {
                auto place = spriteAt(column, time);
                // Boxes and lines are shifted but neither turned nor scaled, so adding up the
                // three positions replaces the tree's transformations.
                auto x = float(box.x + line.x + place.x), y = float(box.y + line.y + place.y);
                // Half the side, turned: at angle 0, c is 6 and s is 0, so the corners lie 6 to
                // each side of x and y. They follow as top left, top right, bottom left, bottom
                // right.
                auto c = float(std::cos(place.angle) * size / 2), s = float(std::sin(place.angle) * size / 2);
                *vertex++ = {x - c + s, y - s - c, u0, v0, 0xFFFFFFFF};
                *vertex++ = {x + c + s, y + s - c, u1, v0, 0xFFFFFFFF};
                *vertex++ = {x - c - s, y - s + c, u0, v1, 0xFFFFFFFF};
                *vertex++ = {x + c - s, y + s + c, u1, v1, 0xFFFFFFFF};
            }
        }
    }
}

double seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

/// Runs both in turn, so that whatever else the machine does hits them alike, and compares the medians.
template<class Bare, class Ours>
void compare(benchmark::State& state, double limit, Bare bare, Ours ours) {
    std::vector<double> bareTimes, ourTimes;
    double time = 0;
    for (auto _ : state) {
        // Both sides get the same time and so write the same places; it grows by a sixtieth of a
        // second a round, however long the round really takes.
        time += 1 / 60.0;
        double start = seconds();
        bare(time);
        double middle = seconds();
        ours(time);
        double end = seconds();
        bareTimes.push_back(middle - start);
        ourTimes.push_back(end - middle);
    }
    auto median = [](std::vector<double>& times) {
        // Sorts only as far as the middle needs: index 1000 of 2000 times, the upper of the two
        // middle ones. The vector is reordered and must not be empty.
        std::ranges::nth_element(times, times.begin() + std::ptrdiff_t(times.size() / 2));
        return times[times.size() / 2];
    };
    double bareTime = median(bareTimes), ourTime = median(ourTimes);
    state.counters["bare_us"] = bareTime * 1e6;
    state.counters["tree_us"] = ourTime * 1e6;
    state.counters["ratio"] = ourTime / bareTime;
    // With a limit of 1.15, a bare median of 2000 us allows the tree 2300 us.
    if (ourTime > limit * bareTime)
        state.SkipWithError(fmt::format("{:.0f} us are {:.2f} times the bare loop's {:.0f}; the limit is {}",
                                        ourTime * 1e6, ourTime / bareTime, bareTime * 1e6, limit)
                                .c_str());
}

} // namespace

static void tenThousandSpritesWritten(benchmark::State& state) {
    auto texture = Texture::disc(0xFFCC00, size);
    Tree tree(texture);
    std::vector<Batch::Vertex> vertices(groups * rows * columns * 4);
    compare(
        state, 5,
        [&](double time) {
            writeBare(vertices, texture->place(), time);
            benchmark::DoNotOptimize(vertices.data());
        },
        [&](double time) {
            tree.write(time);
            benchmark::DoNotOptimize(tree.batch.vertices().data());
        });
}
BENCHMARK(tenThousandSpritesWritten)->Iterations(2000)->Unit(benchmark::kMicrosecond);

static void tenThousandSpritesShown(benchmark::State& state) {
    Program program({.offscreen = true});
    auto texture = Texture::disc(0xFFCC00, size);
    Tree tree(texture);
    Renderer renderer;
    std::vector<Batch::Vertex> vertices(groups * rows * columns * 4);
    tree.write(0);
    renderer.draw(tree.batch); // the texture is on the card from here on
    compare(
        state, 1.15,
        [&](double time) {
            writeBare(vertices, texture->place(), time);
            glClear(GL_COLOR_BUFFER_BIT);
            glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Batch::Vertex)), vertices.data(),
                         GL_STREAM_DRAW);
            // Six indices for each quad of four vertices, 60,000 in all. This loop binds nothing
            // itself and relies on the buffers, shader and texture that renderer.draw() left in
            // use.
            glDrawElements(GL_TRIANGLES, GLsizei(vertices.size() / 4 * 6), GL_UNSIGNED_INT, nullptr);
            // Waits for the card; otherwise little more than the handing over of commands would be
            // timed.
            glFinish();
        },
        [&](double time) {
            tree.write(time);
            renderer.draw(tree.batch);
            glFinish();
        });
}
BENCHMARK(tenThousandSpritesShown)->Iterations(300)->Unit(benchmark::kMicrosecond);

namespace {

class Sparks final : public ParticleSystem {
public:
    using ParticleSystem::ParticleSystem;

private:
    void initParticle(Particle& spark) override {
        spark.x = spark.y = spark.currentTime = 0;
        spark.totalTime = 0.5;
    }
    void advanceParticle(Particle& spark, double seconds) override {
        spark.x += 100 * seconds;
        spark.currentTime += seconds;
    }
};

} // namespace

/// A room in full swing: clipped reels, running films, sparks, texts, something that follows the frames.
static void steadyFrame(benchmark::State& state) {
    Program program({.offscreen = true});
    auto& stage = program.stage();
    auto symbol = Texture::disc(0xFFCC00, 100), other = Texture::disc(0xCC0000, 100);
    std::vector<Ref<Sprite>> strips;
    for (int reel = 0; reel < 5; ++reel) {
        auto window = stage.add<Sprite>();
        window->setPosition(100 + reel * 150, 100);
        window->setClipRect(Rectangle{0, 0, 140, 420});
        strips.push_back(window->add<Sprite>());
        for (int row = 0; row < 6; ++row) {
            auto film = strips.back()->add<FrameClip>(std::vector{symbol, other});
            film->setY(row * 140);
            program.loop().frameClock().add(film.get());
            auto sparks = strips.back()->add<Sparks>(symbol, 60, 60);
            sparks->start();
            program.loop().frameClock().add(sparks.get());
        }
    }
    for (int line = 0; line < 20; ++line)
        stage.add<TextField>(200, 30, fmt::format("Line {}", line), TextStyle{.size = 20})->setY(line * 30);
    // Captures `strips` by reference, so the vector must live as long as frames run. At 60 units a
    // second the strips rise one unit a frame: after 120 + 300 frames that is 420, and the films
    // of rows 3 to 5 still stand in the window.
    stage.addListener(Stage::ENTER_FRAME, &stage, [&](Event& event) {
        for (auto& strip : strips) strip->setY(strip->y() - 60 * static_cast<FrameEvent&>(event).seconds);
    });

    auto frame = [&] {
        program.advance(1 / 60.0);
        program.show();
    };
    // Two seconds of frames come first, so that buffers still growing and things made on first use
    // are not counted.
    for (int i = 0; i < 120; ++i) frame();
    std::size_t before = allocations();
    for (auto _ : state) frame();
    auto perFrame = double(allocations() - before) / double(state.iterations());
    state.counters["allocations"] = perFrame;
    // A single allocation in all 300 frames already gives 0.003 a frame and fails.
    if (perFrame > 0) state.SkipWithError(fmt::format("{} allocations a frame", perFrame).c_str());
}
BENCHMARK(steadyFrame)->Iterations(300)->Unit(benchmark::kMicrosecond);
