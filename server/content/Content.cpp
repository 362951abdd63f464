/*
 * Reads the pack once, in the constructor, and answers from what it holds. A file that fails goes
 * into _faults while the rest still loads. Settings below content/config are held in memory, so
 * download() gives them as they were at the start, whereas other files are read from the disk at
 * each request. Both pass through file(), which decides what lies within the clients' part.
 */
#include "server/content/Content.h"

#include "runtime/core/Digest.h"
#include "runtime/storage/Folder.h"
#include "server/core/Say.h"

namespace zumo::server {

namespace fs = std::filesystem;

namespace {
Value readJson(const fs::path& path) {
    auto content = readFile(path);
    if (!content) throw DataError(path.string() + ": cannot be read");
    auto document = parseJson(*content, path.filename().string());
    document.seal(); // answers have parts of it
    return document;
}
} // namespace

Content::Content(const fs::path& pack) : _downloads(fs::weakly_canonical(pack / "content")) {
    auto read = [&](const fs::path& path, auto&& take) {
        try {
            take(readJson(path));
        } catch (const std::exception& e) {
            _faults.push_back({path.filename().string(), e.what()});
        }
    };
    read(pack / "gameserver/startup.json", [&](const Value& file) { _addresses = file; });
    read(pack / "gameserver/friends.json", [&](const Value& file) { _friends = file; });
    // The two files below may be absent without a fault; the two above may not.
    std::error_code missing;
    if (auto store = pack / "gameserver/store.json"; fs::exists(store, missing))
        read(store, [&](const Value& file) { _store = file; });
    if (auto popups = pack / "gameserver/popups.json"; fs::exists(popups, missing))
        read(popups, [&](const Value& file) { _popups = file; });
    for (auto& entry : fs::directory_iterator(pack / "gameserver/machines", missing))
        read(entry.path(), [&](const Value& file) {
            // Read before the push, so a machine whose rules throw leaves no half-made room
            // behind.
            auto rules = readRules(file, entry.path().filename().string());
            _rooms.push_back({text(file["id"]), static_cast<int>(whole(file["unlock_level"])), file, std::move(rules)});
        });
    for (auto& entry : fs::recursive_directory_iterator(_downloads / "config", missing)) {
        const auto address = entry.path().lexically_relative(_downloads).generic_string();
        if (const auto path = file(address)) _settings.emplace(address, readFile(*path).value_or(""));
    }
    // A folder lists its files in no fixed order; unsorted, the same pack could get another
    // version at the next start.
    std::ranges::sort(_rooms, {}, &Room::id);
    auto all = Value::list({_addresses, _friends, _store, _popups});
    for (auto& room : _rooms) all.push(room.settings);
    _version = md5Hex(toJson(all));
}

const Room* Content::room(std::string_view id) const {
    auto found = std::ranges::find(_rooms, id, &Room::id);
    return found == _rooms.end() ? nullptr : &*found;
}

std::optional<std::string> Content::download(std::string_view address) const {
    if (auto settings = _settings.find(address); settings != _settings.end()) return settings->second;
    const auto path = file(address);
    if (!path) return {};
    std::error_code gone;
    // A file whose time cannot be read counts as old, and the flag lets this be said only once.
    if (fs::last_write_time(*path, gone) > _readAt && !_hasToldOfNews.test_and_set())
        say("the pack has changed; players get its machines when the server starts again");
    return readFile(*path);
}

std::optional<fs::path> Content::file(std::string_view address) const {
    if (address.empty() || address.find('\0') != std::string_view::npos) return {};
    std::error_code error;
    // Links are followed before the check, so none leads out either.
    auto path = fs::canonical(_downloads / fs::path(address).relative_path(), error);
    if (error || !fs::is_regular_file(path, error)) return {};
    // Compares folder by folder, not letter by letter: with /pack/content, a path in
    // /pack/content-old differs at the last part and is refused.
    auto [end, rest] = std::ranges::mismatch(_downloads, path);
    return end == _downloads.end() ? std::optional(path) : std::nullopt;
}

} // namespace zumo::server
