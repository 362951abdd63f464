/*
 * Turns the host's data into text and back, for its page and for logs. Failures in parsing,
 * encoding or the page's console are written to the log instead of being passed on.
 */
#include "slots/host/HostUtils.h"

#include "runtime/core/Json.h"
#include "runtime/core/Log.h"

namespace zumo {

std::string ObjectUtils::listed(const Value& fields) {
    std::string list;
    // Lists and records are written as JSON, so {a: 1, b: [2, 3]} becomes "a: 1, b: [2,3]".
    for (auto& [name, value] : fields.members())
        list += fmt::format("{}{}: {}", list.empty() ? "" : ", ", name,
                            value.isList() || value.isRecord() ? toJson(value) : text(value));
    return list;
}

Value ObjectUtils::mergeDynamicObjects(const Value& first, const Value& second) {
    auto merged = Value::record();
    // The second goes last, so its values replace those of the first.
    for (auto* one : {&first, &second})
        for (auto& [name, value] : one->members()) merged.set(name, value);
    return merged;
}

std::string ObjectUtils::traceObj(const Value& object, int indent) {
    std::string lines;
    for (auto& [name, value] : object.members()) {
        auto kind = value.isMissing()   ? "undefined"
                    : value.isText()    ? "string"
                    : value.isNumber()  ? "number"
                    : value.isBoolean() ? "boolean"
                                        : "object";
        // Five spaces for each level: a member two levels down is indented by 10.
        lines += fmt::format("{:{}}name:\"{}\" value:\"{}\" (type:{})\n", "", indent * 5, name, text(value), kind);
        lines += traceObj(value, indent + 1);
    }
    return lines;
}

Value JSONUtils::decode(std::string_view text) {
    try {
        return parseJson(text, "the host's data");
    } catch (const DataError& error) {
        DebugUtils::log(fmt::format("JSON parse error: {}", error.what()), "H", DebugUtils::ERROR);
        return nullptr;
    }
}

std::string JSONUtils::encode(const Value& value) {
    try {
        // An absent value gives the same empty text as a failure; only the log tells them apart.
        return present(value) ? toJson(value) : "";
    } catch (const std::exception& error) { // letters that are none
        DebugUtils::log(fmt::format("JSON stringify error: {}", error.what()), "H", DebugUtils::ERROR);
        return "";
    }
}

void DebugUtils::log(std::string_view message, std::string_view prefix, int level) {
    if (level < loggingLevel) return;
    std::string text;
    if (!prefix.empty()) text = fmt::format("{}: ", prefix);
    for (char letter : message) {
        text += letter;
        if (letter == '\n' && !prefix.empty()) text += fmt::format("{}: ", prefix);
    }
    std::size_t letters = 0;
    for (std::size_t at = 0; at < text.size(); ++at) {
        // Counts UTF-8 letters, so a cut never splits one: "é" is C3 A9, and only C3 counts. With
        // a limit of 1000 the text is cut where letter 1001 begins, prefixes included, and the
        // dots come on top.
        bool isLetter = (text[at] & 0xC0) != 0x80; // not a further byte of the one before
        if (!isLetter || ++letters <= maxMessageLength) continue;
        text.resize(at);
        text += "...";
        break;
    }
    log::write(level >= ERROR ? log::Level::error : log::Level::debug, "DebugUtils", text);
    // The log has the message already, so a console that throws loses nothing. Its error goes
    // straight to log::debug, as DebugUtils::log would call the console again.
    if (!logToConsole || !console) return;
    try {
        console(text);
    } catch (const std::exception& error) {
        log::debug("DebugUtils", "DebugUtils.log.Error: {}", error.what());
    }
}

} // namespace zumo
