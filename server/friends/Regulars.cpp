/*
 * Plays the regulars, who have no accounts: their level, presence, machine and spins are computed
 * from id and time. The same question about the same moment gets the same answer, so no call has
 * to record what they do. The exception is a seat given by `seat`, which overrides presence and
 * machine until its time is over.
 */
#include "server/friends/Regulars.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <stdexcept>

namespace zumo::server {

namespace {
constexpr int firstId = 1000; // players get theirs from 100001 on
constexpr std::int64_t opening = 1767225600, day = 86400;
constexpr std::int64_t visit = 45 * 60, game = 15 * 60; // seconds

struct Habits {
    std::string_view name;
    double growth;       ///< levels for the root of a day
    unsigned presence;   ///< visits out of a hundred
    unsigned restlessly; ///< games out of a hundred, the rest of a visit being spent in the lobby
};
// The order must be that of Regular::Mood, because the constructor turns a position here into a
// mood and habitsOf turns it back.
constexpr Habits habits[] = {
    {"cheerful", 0.3, 50, 70}, {"generous", 0.35, 60, 60}, {"keen", 0.6, 65, 90}, {"shy", 0.2, 25, 75}};
const Habits& habitsOf(const Regular& one) { return habits[static_cast<int>(one.mood)]; }

/// An even number that is always the same for the same question.
std::uint64_t lot(const Regular& one, std::int64_t when, std::uint64_t what) {
    // `what` keeps the questions about one moment apart: 1 asks whether he is there, 2 whether he
    // plays and 3 at which machine.
    auto x =
        static_cast<std::uint64_t>(whole(one.id)) * 0x9E3779B97F4A7C15u + static_cast<std::uint64_t>(when) * 31 + what;
    x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9u;
    x = (x ^ x >> 27) * 0x94D049BB133111EBu;
    return x ^ x >> 31;
}
/// They do not all come and go at the same minute.
std::int64_t visitOf(const Regular& one, std::int64_t now) { return (now + whole(one.id) * 97) / visit; }
} // namespace

Regulars::Regulars(const Value& people) {
    for (auto& person : people.items()) {
        auto mood = std::ranges::find(habits, text(person["mood"]), &Habits::name);
        if (mood == std::end(habits)) throw std::invalid_argument("nobody is " + text(person["mood"]));
        // Ids follow the order of the list, beginning with 1001. Somebody put in or taken out
        // before the end shifts the ids of those after him, and friendships are kept by id.
        _all.push_back({PlayerId(firstId + _all.size() + 1), text(person["name"]), text(person["picture"]),
                        static_cast<int>(whole(person["level"])), static_cast<Regular::Mood>(mood - habits)});
    }
}

const Regular* Regulars::find(const PlayerId& id) const {
    auto found = std::ranges::find(_all, id, &Regular::id);
    return found == _all.end() ? nullptr : &*found;
}

int Regulars::level(const Regular& one, std::int64_t now) {
    // Times before the opening count as 0 days, since the root of a negative number is no number.
    // After 100 days a generous one has gained 0.35 * 10 = 3.5, cut to 3 levels.
    auto days = static_cast<double>(std::max<std::int64_t>(now - opening, 0)) / day;
    return one.firstLevel + static_cast<int>(habitsOf(one).growth * std::sqrt(days));
}

const Regulars::Seat* Regulars::seatOf(const Regular& one, std::int64_t now) const {
    auto seat = _seats.find(one.id);
    // A seat whose time is over stays in the map but no longer counts.
    return seat != _seats.end() && now < seat->second.until ? &seat->second : nullptr;
}

bool Regulars::isOnline(const Regular& one, std::int64_t now) const {
    // A seat with no machine means that he is away until it ends.
    if (auto* seat = seatOf(one, now)) return !seat->machine.empty();
    // The lot holds for a whole visit of 45 minutes. Visits of neighbouring ids change 97 seconds
    // apart.
    return lot(one, visitOf(one, now), 1) % 100 < habitsOf(one).presence;
}

std::string Regulars::machine(const Regular& one, std::int64_t now, const std::vector<std::string>& machines) const {
    if (auto* seat = seatOf(one, now)) return seat->machine;
    auto played = now / game;
    // The lot runs from 0 to 99, so a keen one, at 90, spends the games with 90 to 99 in the
    // lobby.
    if (machines.empty() || !isOnline(one, now) || lot(one, played, 2) % 100 >= habitsOf(one).restlessly) return "";
    return machines[lot(one, played, 3) % machines.size()];
}

std::optional<std::int64_t> Regulars::spin(const Regular& one, std::int64_t now) {
    constexpr std::int64_t betweenSpins = 7; // seconds
    const auto id = whole(one.id);
    // His turn comes in one second out of seven, shifted by his id. A caller who skips that second
    // misses the spin.
    if ((now + id) % betweenSpins != 0) return {};
    std::minstd_rand chance(static_cast<std::uint32_t>(now * 61 + id));
    chance.discard(2);
    const auto lot = static_cast<std::int64_t>(chance() % 1000);
    // Of 1000 lots, 0 to 3 give 12, 17, 22 and 27, the next 46 give 6, the next 250 give 2 and the
    // rest 0. That 0 is still a spin, unlike the empty result above.
    return lot < 4 ? 12 + lot * 5 : lot < 50 ? 6 : lot < 300 ? 2 : 0;
}

void Regulars::seat(const PlayerId& id, std::string machine, std::int64_t until) {
    // A new seat replaces the old one, even if that had longer to run.
    _seats.insert_or_assign(id, Seat{std::move(machine), until});
}

} // namespace zumo::server
