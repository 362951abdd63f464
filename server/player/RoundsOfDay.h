#pragma once

#include "runtime/core/Fields.h"

namespace zumo::server {

/// How many rounds a player has had a share of today. To the first ten the house adds its part, which nobody has
/// staked; without an end to that, rounds would pay more than any machine takes.
class RoundsOfDay {
public:
    bool areWithHouse(std::int64_t seconds) const { return dayOf(seconds) != _day || _count < 10; }
    void add(std::int64_t seconds) {
        if (dayOf(seconds) != _day) *this = {};
        _day = dayOf(seconds);
        ++_count;
    }
    /// Those of a guest who goes into his account.
    void add(const RoundsOfDay& guests) {
        if (guests._day > _day) *this = {};
        if (guests._day >= _day) _count += guests._count;
        _day = std::max(_day, guests._day);
    }

    void fields(Fields& f) { f("rounds_day", _day)("rounds_of_day", _count); }
    bool operator==(const RoundsOfDay&) const = default;

private:
    static std::int64_t dayOf(std::int64_t seconds) { return seconds / (24 * 60 * 60); }

    std::int64_t _day = 0, _count = 0;
};

} // namespace zumo::server
