/*
 * Measures spins against a running server, with one client and with a hundred at once. Casino
 * writes a small content folder and starts a GameServer on it; being static, one Casino serves all
 * threads and runs. Each thread logs in under its own name, collects its times without a lock and
 * adds them to the shared list when done. The last one to finish works out the percentile.
 */
#include "server/GameServer.h"
#include "tests/server/Client.h"
#include "tests/server/SmallMachine.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <filesystem>
#include <fstream>
#include <mutex>
#include <optional>

namespace zumo::server {
namespace {

namespace fs = std::filesystem;

/// A server on the disk, as players have it.
class Casino {
public:
    Casino() {
        fs::create_directories(_folder / "gameserver/machines");
        auto machine = smallMachine();
        machine.set("id", "1");
        machine.set("unlock_level", 1);
        machine.set("denominations", Value::list({1}));
        std::ofstream(_folder / "gameserver/startup.json") << "{}";
        // The stream is a temporary, closed at the end of the statement, so the file is complete
        // before the server starts.
        std::ofstream(_folder / "gameserver/machines/1.json") << toJson(machine);
        server.emplace(Options{.data = _folder / "data", .content = _folder});
        server->start();
    }
    ~Casino() {
        // The server goes first, because its data lies in the folder.
        server.reset();
        fs::remove_all(_folder);
    }
    std::optional<GameServer> server;

private:
    fs::path _folder = fs::temp_directory_path() / fmt::format("zumo-bench-{}", getpid());
};

/// Spins a second, and the time within which 99 of 100 are answered.
void spins(benchmark::State& state) {
    static Casino casino;
    static std::mutex mutex;
    static std::vector<double> times;
    static int playing = 0;

    Client client(casino.server->port());
    client.login(fmt::format("phone {}", state.thread_index()));
    std::vector<double> own;
    {
        std::lock_guard lock(mutex);
        // The first to arrive empties the list of the previous run. The benchmark loop starts only
        // when all threads have reached it, so `playing` cannot fall to 0 early.
        if (playing++ == 0) times.clear();
    }
    for (auto _ : state) {
        auto start = std::chrono::steady_clock::now();
        if (!client.spin("1", 1, 3).has("stops")) state.SkipWithError("no answer");
        own.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    state.SetItemsProcessed(state.iterations());
    std::lock_guard lock(mutex);
    times.insert(times.end(), own.begin(), own.end());
    if (--playing > 0) return;
    // Of 200 times this is index 198, so two are at least as slow; a single time gives index 0.
    auto slow = times.begin() + static_cast<std::ptrdiff_t>(times.size() * 99 / 100);
    std::ranges::nth_element(times, slow);
    state.counters["slowest 1% (ms)"] = *slow * 1000;
}
BENCHMARK(spins)->Threads(1)->Threads(100)->UseRealTime();

} // namespace
} // namespace zumo::server
