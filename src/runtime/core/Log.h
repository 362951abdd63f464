#pragma once

#include "runtime/core/Class.h"

#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>

namespace zumo::log {

enum class Level { fatal = 0, error = 3, warn = 4, info = 6, debug = 7 };

struct Entry {
    Level level;
    std::string_view source; ///< the class or part of the program that speaks
    std::string_view text;
    bool uncaught = false; ///< an error that nobody dealt with: what it broke off stays undone
};
using Sink = std::function<void(const Entry&)>;

/// Where entries go besides standard error. The returned number removes the sink again.
int addSink(Sink sink);
void removeSink(int id);

/// What standard error shows: this level and the graver ones. Sinks get everything.
void showUpTo(Level level);

void write(Level level, std::string_view source, std::string_view text, bool uncaught = false);

template<class... A>
void error(std::string_view source, fmt::format_string<A...> text, A&&... args) {
    write(Level::error, source, fmt::format(text, std::forward<A>(args)...));
}
template<class... A>
void warn(std::string_view source, fmt::format_string<A...> text, A&&... args) {
    write(Level::warn, source, fmt::format(text, std::forward<A>(args)...));
}
template<class... A>
void info(std::string_view source, fmt::format_string<A...> text, A&&... args) {
    write(Level::info, source, fmt::format(text, std::forward<A>(args)...));
}
template<class... A>
void debug(std::string_view source, fmt::format_string<A...> text, A&&... args) {
    write(Level::debug, source, fmt::format(text, std::forward<A>(args)...));
}

/// Runs a step that must not take the rest down with it: whatever it throws is logged. False when it threw.
template<class F>
bool guarded(std::string_view source, F&& step, bool outermost = false) {
    try {
        step();
        return true;
    } catch (const std::exception& e) {
        write(Level::error, source, e.what(), outermost);
    } catch (...) {
        write(Level::error, source, "unknown exception", outermost);
    }
    return false;
}

/// The same for what the loop, its clocks and events call: an error that comes as far as this is uncaught.
template<class F>
bool outermost(std::string_view source, F&& step) {
    return guarded(source, step, true);
}

} // namespace zumo::log
