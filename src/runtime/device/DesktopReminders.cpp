/*
 * Hands reminders to the desktop by starting its own programs. show() sends one at once,
 * leaveBehind() wraps the same notify-send words in systemd timers, and takeBack() stops those
 * timers by the name they share.
 */
#include "runtime/device/DesktopReminders.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <thread>

namespace zumo {

namespace {
constexpr std::size_t mostTimers = 12;

/// Runs a program of the desktop without waiting for it. Its arguments are no command line: nothing in them is obeyed.
void run(std::vector<std::string> words) {
    // The pointers lead into words, which must stay unchanged until the spawn has returned.
    std::vector<char*> arguments;
    for (auto& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t quiet;
    posix_spawn_file_actions_init(&quiet);
    for (int stream : {0, 1, 2}) posix_spawn_file_actions_addopen(&quiet, stream, "/dev/null", O_RDWR, 0);
    pid_t child = 0;
    // A thread waits for the child, or it would stay a zombie.
    if (posix_spawnp(&child, arguments[0], &quiet, nullptr, arguments.data(), environ) == 0)
        std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    posix_spawn_file_actions_destroy(&quiet);
}

// After -- a title such as "-50%" is text, no option.
std::vector<std::string> notification(const std::string& title, const std::string& message) {
    return {"notify-send", "--app-name=Slots Zumo", "--icon=applications-games", "--", title, message};
}
} // namespace

void DesktopReminders::show(const std::string& title, const std::string& message) { run(notification(title, message)); }

void DesktopReminders::leaveBehind(const Value& notifications, std::int64_t now) {
    auto waiting = notifications.items();
    std::vector<Value> next(waiting.begin(), waiting.end());
    // Sorted, so that the nearest twelve get the timers.
    std::ranges::sort(next, {}, [](auto& one) { return whole(one["at"]); });
    for (std::size_t i = 0; i < std::min(next.size(), mostTimers); ++i) {
        // In ms: 90500 ahead gives 90 s, a time already past gives 1.
        auto seconds = std::max<std::int64_t>((whole(next[i]["at"]) - now) / 1000, 1);
        std::vector<std::string> words{"systemd-run", "--user", "--collect", fmt::format("--unit=slotszumo-{}", i),
                                       fmt::format("--on-active={}s", seconds)};
        auto said = notification(text(next[i]["title"]), text(next[i]["message"]));
        words.insert(words.end(), said.begin(), said.end());
        run(words);
    }
}

// systemctl itself matches the star, since no shell does.
void DesktopReminders::takeBack() { run({"systemctl", "--user", "stop", "slotszumo-*.timer"}); }

} // namespace zumo
