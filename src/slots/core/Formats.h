#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace zumo {

/// Numbers, times and names as the player reads them.

/// 1234567 is "1,234,567".
std::string formatUint(std::int64_t number);
/// "FREE SPIN" for one, else "FREE SPINS".
std::string nounFor(std::int64_t number, std::string_view one);
/// For places with little room: 1234 is "1.2K", 999 stays "999". Never rounded up.
std::string coolFormat(double number);
/// Minutes and seconds, "62:03", or with the hours "01:02:03".
std::string getTimeString(std::int64_t milliseconds, bool includeHour = false);
/// So many letters at most, however many bytes they take.
std::string firstLetters(std::string_view text, std::size_t letters);
/// At most so many letters, ending before the last blank among them. A name that fits is cut at its last blank, too, so
/// that "Ann Lee" becomes "Ann".
std::string restrictNameLength(std::string_view name, std::size_t letters);

} // namespace zumo
