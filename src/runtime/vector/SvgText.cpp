/*
 * Reads the text of SVG attributes into numbers, matrices and colours; malformed input ends a
 * reading early or gives a fallback instead of an error. Decimal numbers go through takeNumber(),
 * which eats them from the front of a view, so a caller repeats it until it yields nothing. The
 * views from split() and trimmed() point into the caller's text and must not outlive it.
 */
#include "runtime/vector/SvgText.h"

#include <charconv>
#include <cmath>
#include <numbers>

namespace zumo::vec {

using std::string_view;

namespace {

bool isSpace(char c) { return c == ' ' || c == ',' || c == '\t' || c == '\n' || c == '\r'; }

/// Takes the next number, after blanks and commas; nothing when something else stands there.
std::optional<double> takeNumber(string_view& text) {
    while (!text.empty() && isSpace(text[0])) text.remove_prefix(1);
    // from_chars accepts a minus but no plus, so "+5" would not be read without this.
    if (text.starts_with('+')) text.remove_prefix(1);
    double value = 0;
    auto read = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars also reads "inf" and "nan", which would spoil every matrix they got into.
    if (read.ec != std::errc() || !std::isfinite(value)) return std::nullopt;
    text.remove_prefix(static_cast<std::size_t>(read.ptr - text.data()));
    return value;
}

} // namespace

double toNumber(string_view text, double otherwise) { return takeNumber(text).value_or(otherwise); }

// Ends at the first thing that is no number: "10 20)" gives 10 and 20, but "10px 20" gives only
// 10.
std::vector<double> toNumbers(string_view text) {
    std::vector<double> numbers;
    while (auto number = takeNumber(text)) numbers.push_back(*number);
    return numbers;
}

std::vector<string_view> split(string_view text, string_view separators) {
    std::vector<string_view> parts;
    while (!text.empty()) {
        auto end = std::min(text.find_first_of(separators), text.size());
        // Empty parts are dropped: "a;;b" split at ";" gives "a" and "b".
        if (end > 0) parts.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return parts;
}

string_view trimmed(string_view text) {
    while (!text.empty() && isSpace(text.front())) text.remove_prefix(1);
    while (!text.empty() && isSpace(text.back())) text.remove_suffix(1);
    return text;
}

// Multiplies from left to right, so the last transform in the text acts on a point first. Unknown
// kinds change nothing, and when no further pair of brackets is found, what was gathered so far is
// the result.
Matrix toMatrix(string_view text) {
    Matrix result;
    while (true) {
        auto bracket = text.find('('), end = text.find(')');
        if (bracket == text.npos || end == text.npos || end < bracket) return result;
        string_view kind = trimmed(text.substr(0, bracket));
        auto n = toNumbers(text.substr(bracket + 1, end - bracket - 1));
        text.remove_prefix(end + 1);
        auto at = [&](std::size_t i, double otherwise) { return i < n.size() ? n[i] : otherwise; };
        constexpr double degree = std::numbers::pi / 180;
        double angle = at(0, 0) * degree;
        if (kind == "matrix" && n.size() == 6) result = result * Matrix{n[0], n[1], n[2], n[3], n[4], n[5]};
        if (kind == "translate") result = result * Matrix{1, 0, 0, 1, at(0, 0), at(1, 0)};
        // A single number counts for both directions: "scale(2)" becomes 2 and 2.
        if (kind == "scale") result = result * Matrix{at(0, 1), 0, 0, at(1, at(0, 1)), 0, 0};
        if (kind == "skewX") result = result * Matrix{1, 0, std::tan(angle), 1, 0, 0};
        if (kind == "skewY") result = result * Matrix{1, std::tan(angle), 0, 1, 0, 0};
        // Moves the centre to the origin, turns, and moves it back; without a centre both moves
        // are by 0.
        if (kind == "rotate")
            result = result * Matrix{1, 0, 0, 1, at(1, 0), at(2, 0)} *
                     Matrix{std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle), 0, 0} *
                     Matrix{1, 0, 0, 1, -at(1, 0), -at(2, 0)};
    }
}

std::optional<Color> toColor(string_view text) {
    static constexpr std::pair<string_view, Color> names[] = {
        {"black", 0x000000},  {"white", 0xFFFFFF}, {"red", 0xFF0000},  {"green", 0x008000},  {"blue", 0x0000FF},
        {"yellow", 0xFFFF00}, {"gold", 0xFFD700},  {"gray", 0x808080}, {"orange", 0xFFA500}, {"silver", 0xC0C0C0}};
    text = trimmed(text);
    for (auto& known : names)
        if (text == known.first) return known.second;
    if (text.starts_with("rgb(")) {
        auto n = toNumbers(text.substr(4));
        if (n.size() < 3) return std::nullopt;
        // Clamped before the cast, so that 300 becomes 255 and does not spill into the
        // neighbouring channel.
        auto channel = [&](std::size_t i) { return static_cast<Color>(std::clamp(n[i], 0.0, 255.0)); };
        return channel(0) << 16 | channel(1) << 8 | channel(2);
    }
    Color value = 0;
    if (!text.starts_with('#') ||
        std::from_chars(text.data() + 1, text.data() + text.size(), value, 16).ec != std::errc())
        return std::nullopt;
    // Doubles each digit: for "#fa0", 0xF00 * 0x1100 is 0xFF0000 and 0xA0 * 0x110 is 0xAA00,
    // together 0xFFAA00.
    if (text.size() == 4) value = (value & 0xF00) * 0x1100 | (value & 0xF0) * 0x110 | (value & 0xF) * 0x11;
    return value & 0xFFFFFF;
}

} // namespace zumo::vec
