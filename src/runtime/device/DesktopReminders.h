#pragma once

#include "runtime/core/Value.h"

namespace zumo {

/// The notifications of the desktop that the game is played on. Where it has none, nothing happens.
class DesktopReminders {
public:
    static void show(const std::string& title, const std::string& message);

    /// Before the game ends: the desktop's timers will show these in its place, each `at` its time. Records as
    /// LocalDevice::notifications() has them.
    static void leaveBehind(const Value& notifications, std::int64_t now);
    /// The game runs again and sees to it itself.
    static void takeBack();
};

} // namespace zumo
