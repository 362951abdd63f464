/*
 * Writes messages to standard error and hands them to the registered sinks. The functions work on
 * one shared State under its lock, so threads take turns, also while sinks run.
 */
#include "runtime/core/Log.h"

#include <cstdio>
#include <map>
#include <mutex>

namespace zumo::log {

namespace {
struct State {
    // Recursive, since a sink runs under the lock and may log, or add and remove sinks, on the
    // same thread.
    std::recursive_mutex mutex;
    std::map<int, Sink> sinks;
    int nextId = 1;
    Level shown = Level::warn;
    bool writing = false;
};
State& state() {
    static State state;
    return state;
}
const char* label(Level level) {
    switch (level) {
    case Level::fatal: return "fatal";
    case Level::error: return "error";
    case Level::warn: return "warning";
    case Level::info: return "info";
    case Level::debug: return "debug";
    }
    return "?";
}
} // namespace

int addSink(Sink sink) {
    std::lock_guard lock(state().mutex);
    state().sinks.emplace(state().nextId, std::move(sink));
    return state().nextId++;
}

void removeSink(int id) {
    std::lock_guard lock(state().mutex);
    state().sinks.erase(id);
}

void showUpTo(Level level) {
    std::lock_guard lock(state().mutex);
    state().shown = level;
}

void write(Level level, std::string_view source, std::string_view text, bool uncaught) {
    std::lock_guard lock(state().mutex);
    // On a full disk this is lost, and ends nothing: fmt::print would throw.
    if (level <= state().shown) std::fputs(fmt::format("{}: {}: {}\n", label(level), source, text).c_str(), stderr);
    // A sink that logs would call itself.
    if (state().writing) return;
    state().writing = true;
    // Walks a copy, so that a sink may add or remove sinks meanwhile; one removed before its turn
    // is still called for this message.
    auto sinks = state().sinks;
    for (auto& [id, sink] : sinks) {
        try {
            sink({level, source, text, uncaught});
        } catch (const std::exception& e) {
            std::fputs(fmt::format("error: log: {}\n", e.what()).c_str(), stderr);
        }
    }
    state().writing = false;
}

} // namespace zumo::log
