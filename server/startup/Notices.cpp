#include "server/startup/Notices.h"

#include "runtime/core/Json.h"

#include <fmt/format.h>

namespace zumo::server {

namespace {
constexpr std::string_view startup = "startup.json", word = "word.json";

Value readRecord(const Folder& folder, std::string_view name, const std::optional<std::string>& content) {
    const auto file = (folder.root() / name).string();
    if (!content) throw DataError(fmt::format("{} cannot be read", file));
    auto record = parseJson(*content, file);
    if (!record.isRecord()) throw DataError(fmt::format("{} is not of the form {{...}}", file));
    return record;
}
} // namespace

Value Notices::readParameters() const {
    return _folder.has(startup) ? readRecord(_folder, startup, _folder.read(startup)) : Value::record();
}

const Value& Notices::parameters() {
    try {
        _parameters = readParameters();
    } catch (const DataError& e) {
        fmt::print(stderr, "server: {}\n", e.what());
    }
    return _parameters;
}

Value Notices::takeWord() {
    if (!_folder.has(word)) return {};
    const auto content = _folder.read(word);
    _folder.remove(word);
    auto message = readRecord(_folder, word, content);
    if (text(message["message"]).empty()) throw DataError(fmt::format("{} has no \"message\"", word));
    return message;
}

} // namespace zumo::server
