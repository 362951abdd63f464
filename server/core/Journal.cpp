/*
 * Appends one JSON line for each call, with the values of secret keys hidden in both request and
 * answer. An empty path turns it off. A file that cannot be opened at the start throws, but a
 * write that fails later only interrupts the log: the next write() opens the file again and goes
 * on.
 */
#include "server/core/Journal.h"

#include "runtime/core/Json.h"
#include "server/core/Say.h"

#include <fmt/format.h>

#include <algorithm>

namespace zumo::server {

namespace {
/// Whoever knows these could play in the player's name, here or elsewhere, or find his device. Guests are called "ID"
/// by the socket's messages.
constexpr std::string_view secrets[] = {"session_hash",
                                        "qel_ticket",
                                        "odid",
                                        "udid",
                                        "android_id",
                                        "token",
                                        "facebook_access_token",
                                        "fb_access_token",
                                        "messageEncrypt",
                                        "vertica_pass",
                                        "Password",
                                        "email",
                                        "ID",
                                        "mac",
                                        "imei"};

// Builds a copy at every depth, because the caller still sends the original. Keys must match
// exactly: "ID" is hidden, "id" is not. An empty value stays, so the log shows that nothing was
// given.
Value withoutSecrets(const Value& value) {
    if (value.isRecord()) {
        auto copy = Value::record();
        for (auto& [key, member] : value.members()) {
            bool hide = std::ranges::count(secrets, key) && !text(member).empty();
            copy.set(key, hide ? Value("(hidden)") : withoutSecrets(member));
        }
        return copy;
    }
    if (value.isList()) {
        auto copy = Value::list();
        for (auto& item : value.items()) copy.push(withoutSecrets(item));
        return copy;
    }
    return value;
}
} // namespace

Journal::Journal(std::filesystem::path file) : _path(std::move(file)) {
    if (_path.empty()) return;
    _file.open(_path, std::ios::app);
    if (!_file) throw std::runtime_error(fmt::format("{}: cannot be written", _path.string()));
}

void Journal::write(std::int64_t at, std::string_view via, std::string_view name, const Value& request,
                    const Value& answer) {
    if (_path.empty()) return;
    // The stream keeps its failed state from the last write, which is how this one knows.
    const bool wasFull = !_file;
    if (wasFull) {
        _file = std::ofstream(_path, std::ios::app);
        _file << '\n'; // half a line may stand there
    }
    // std::endl flushes, so a full disk shows in the check below and not some lines later.
    _file << toJson(Value::record({{"at", at},
                                   {"via", via},
                                   {"name", name},
                                   {"request", withoutSecrets(request)},
                                   {"answer", withoutSecrets(answer)}}))
          << std::endl;
    // Told at the first failure only: while the following writes fail, wasFull is true and they
    // stay silent.
    if (!_file && !wasFull) say(_path.string() + ": cannot be written; the log goes on when there is room");
}

} // namespace zumo::server
