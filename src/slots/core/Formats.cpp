/*
 * Builds short texts for display from numbers, durations and names. Numbers are cut down, not
 * rounded, and names are cut between UTF-8 characters, never inside one.
 */
#include "slots/core/Formats.h"

#include "runtime/core/Value.h"

namespace zumo {

std::string formatUint(std::int64_t number) {
    auto digits = fmt::format("{}", number);
    std::size_t first = number < 0 ? 1 : 0;
    // Works from the right: 1234567 becomes "1234,567", then "1,234,567". A minus sign is not
    // counted, so -123 gets no comma.
    for (std::size_t at = digits.size(); at > first + 3; at -= 3) digits.insert(at - 3, ",");
    return digits;
}

std::string nounFor(std::int64_t number, std::string_view one) { return std::string(one) + (number == 1 ? "" : "S"); }

std::string coolFormat(double number) {
    // Written as a negation so that NaN, too, leaves here.
    if (!(number >= 1000)) return text(Value(number));
    static constexpr const char* suffixes[] = {"", "K", "M", "B", "T"};
    // The cap keeps the cast within range.
    auto whole = static_cast<std::uint64_t>(std::min(number, 9e18));
    std::uint64_t rest = 0;
    std::size_t step = 0;
    for (; whole >= 1000 && step + 1 < std::size(suffixes); ++step) {
        rest = whole % 1000;
        whole /= 1000;
    }
    // The last remainder gives the decimal: 1999 leaves 999, so "1.9K"; 1050 leaves 50, so "1K".
    auto tenth = rest / 100;
    return tenth > 0 ? fmt::format("{}.{}{}", whole, tenth, suffixes[step])
                     : fmt::format("{}{}", whole, suffixes[step]);
}

std::string getTimeString(std::int64_t milliseconds, bool includeHour) {
    auto seconds = std::max<std::int64_t>(0, milliseconds) / 1000;
    if (!includeHour) return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
    return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

std::string firstLetters(std::string_view text, std::size_t letters) {
    // Bytes of the form 10xxxxxx continue a character and are not counted.
    auto begins = [](char byte) { return (byte & 0xC0) != 0x80; };
    std::size_t bytes = 0;
    for (std::size_t seen = 0; bytes < text.size(); ++bytes)
        if (begins(text[bytes]) && ++seen > letters) break;
    return std::string(text.substr(0, bytes));
}

std::string restrictNameLength(std::string_view name, std::size_t letters) {
    auto bytes = firstLetters(name, letters).size();
    // The blank right behind the last letter counts as well.
    auto blank = name.rfind(' ', bytes);
    // "Ann Lee" with five letters has its blank at 3 and gives "Ann"; without a blank the letter
    // limit decides.
    return std::string(name.substr(0, blank == name.npos ? bytes : blank));
}

} // namespace zumo
