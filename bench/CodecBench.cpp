/*
 * Times AMF, socket objects and JSON on the same made-up value, reading and writing, with
 * nlohmann's JSON library beside them for comparison. Each benchmark prepares its input first and
 * then hands measure() the size of the encoded form and a lambda for one step. measure() runs the
 * loop and turns the program's allocation count into a figure per iteration, so preparation moved
 * into the lambda would be counted too.
 */
#include "bench/Allocations.h"
#include "runtime/core/Json.h"
#include "runtime/net/Amf.h"
#include "runtime/net/SocketObject.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <nlohmann/json.hpp>

using namespace zumo;

namespace {

/// What a player waits for when he enters a machine: five strips of 100 symbols, and the last spin with 40 wins.
Value machineLoad() {
    Value strips = Value::list(), wins = Value::list(), stops = Value::list();
    for (int reel = 0; reel < 5; ++reel) {
        Value strip = Value::list();
        // 7 and 13 have no common factor, so any 13 neighbours on a strip differ: reel 0 begins
        // with M_0, M_7, M_1, M_8.
        for (int i = 0; i < 100; ++i) strip.push(fmt::format("M_{}", (i * 7 + reel) % 13));
        strips.push(strip);
        stops.push(reel * 17);
    }
    for (int i = 0; i < 40; ++i) {
        Value places = Value::list();
        for (int reel = 0; reel < 5; ++reel) places.push(Value::record({{"reel", reel}, {"row", (i + reel) % 3}}));
        // The numbers differ in kind: 2500.5 * i is whole for even i and has a fraction for odd i,
        // and five billion does not fit into 32 bits.
        wins.push(Value::record({{"line", i},
                                 {"symbol", fmt::format("M_{}", i % 13)},
                                 {"count", 3 + i % 3},
                                 {"amount", 2500.5 * i},
                                 {"coins", 5'000'000'000 + i},
                                 {"is_wild", i % 5 == 0},
                                 {"positions", places}}));
    }
    return Value::record({{"machine_id", "85"},
                          {"reels", strips},
                          {"stops", stops},
                          {"wins", wins},
                          {"bonus", nullptr},
                          {"session_hash", "0123456789abcdef0123456789abcdef"}});
}

template<class Step>
void measure(benchmark::State& state, std::size_t bytes, Step step) {
    // Taken after the caller's arguments were evaluated, so an encoding made only to learn `bytes`
    // does not count.
    auto before = allocations();
    for (auto _ : state) benchmark::DoNotOptimize(step());
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * bytes));
    // kAvgIterations divides by the iterations: 600 allocations in 200 rounds are shown as 3.
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations() - before), benchmark::Counter::kAvgIterations);
    state.counters["bytes"] = static_cast<double>(bytes);
}

void readAmf(benchmark::State& state) {
    auto bytes = amf::write(machineLoad());
    measure(state, bytes.size(), [&] { return amf::read(bytes); });
}
void writeAmf(benchmark::State& state) {
    auto value = machineLoad();
    measure(state, amf::write(value).size(), [&] { return amf::write(value); });
}
void readSocket(benchmark::State& state) {
    auto bytes = writeSocketObject(machineLoad());
    measure(state, bytes.size(), [&] { return readSocketObject(bytes); });
}
void writeSocket(benchmark::State& state) {
    auto value = machineLoad();
    measure(state, writeSocketObject(value).size(), [&] { return writeSocketObject(value); });
}
void readJson(benchmark::State& state) {
    auto text = toJson(machineLoad());
    measure(state, text.size(), [&] { return parseJson(text); });
}
void writeJson(benchmark::State& state) {
    auto value = machineLoad();
    measure(state, toJson(value).size(), [&] { return toJson(value); });
}
/// The yardstick: the JSON library on its own.
void readJsonByLibrary(benchmark::State& state) {
    auto text = toJson(machineLoad());
    measure(state, text.size(), [&] { return nlohmann::json::parse(text); });
}
void writeJsonByLibrary(benchmark::State& state) {
    // The library dumps a tree of its own type, so the text goes through its parser first. The
    // size is that of its own dump, which need not equal toJson's.
    auto value = nlohmann::json::parse(toJson(machineLoad()));
    measure(state, value.dump().size(), [&] { return value.dump(); });
}

BENCHMARK(readAmf);
BENCHMARK(readSocket);
BENCHMARK(readJson);
BENCHMARK(readJsonByLibrary);
BENCHMARK(writeAmf);
BENCHMARK(writeSocket);
BENCHMARK(writeJson);
BENCHMARK(writeJsonByLibrary);

} // namespace
