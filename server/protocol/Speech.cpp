/*
 * Cuts what the server says to the fields that the table of the protocol names, and makes known
 * what was left out. `message` cuts and dresses in one go, while `answer` only cuts, so whoever
 * sends an answer has to pass it through `dressed` afterwards. `isStranger` steers both steps: it
 * asks the table to leave out the server's own extra fields, and it turns the values into their
 * other forms.
 */
#include "server/protocol/Speech.h"

#include "server/core/Say.h"
#include "server/protocol/Table.h"

#include <fmt/ranges.h>

namespace zumo::server {

// Const for its callers, though it notes in the mutable `_faults` what has been told. `bonusGame`
// picks the entries that hold for one bonus game only, and an empty one stands for a call that is
// about none.
Value Speech::answer(std::string_view name, const Value& said, const std::string& bonusGame) const {
    auto [told, leftOut] = Table::ofProtocol().told(name, said, !isStranger, bonusGame);
    const auto fault = [name](std::string_view fields) {
        return fmt::format("{} says what the table of the protocol doesn't name: {}", name, fields);
    };
    // One exception names all the fields at once, joined by commas, and comes before anything is
    // noted or said. Outside of tests the answer still goes out, without these fields.
    if (_checks && !leftOut.empty()) throw std::logic_error(fault(fmt::format("{}", fmt::join(leftOut, ", "))));
    // The text holds the name of the call as well as the field, so the same field under another
    // name is said again. `insert` gives true only for a text that is new, which keeps a busy call
    // from repeating itself with each answer.
    for (auto& field : leftOut)
        if (_faults.insert(fault(field)).second) say(fault(field));
    return told;
}

// Cuts first and dresses second. The table tells lists from records, and dressing may turn one
// into the other, so the other way round the names would no longer fit.
socket::Message Speech::message(const News& news) const {
    // What is no number any more has no size either.
    return socket::extensionMessage(news.command, dressed(answer(news.command, news.object)), -1,
                                    isStranger ? SocketTypes{} : news.types);
}

Value Speech::dressed(const Value& said) const { return isStranger ? inOtherClothes(said) : said; }

} // namespace zumo::server
