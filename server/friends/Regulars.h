#pragma once

#include "server/player/PlayerId.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace zumo::server {

/// A player whom the house keeps, so that nobody plays alone.
struct Regular {
    enum class Mood { cheerful, generous, keen, shy };

    PlayerId id;
    std::string name;
    std::string picture; ///< below the content server's address
    int firstLevel;      ///< at the beginning of all
    Mood mood;
};

/// All of them. Where they are and how far they have come follows from the time alone: nothing is stored, and everybody
/// who looks sees the same.
class Regulars {
public:
    explicit Regulars(const Value& people);

    const std::vector<Regular>& all() const { return _all; }
    const Regular* find(const PlayerId& id) const;

    static int level(const Regular& one, std::int64_t now);
    bool isOnline(const Regular& one, std::int64_t now) const;
    /// The machine that he plays, one of `machines`, or "" when he is in the lobby or away.
    std::string machine(const Regular& one, std::int64_t now, const std::vector<std::string>& machines) const;

    /// What he wins in this second, in bets; nothing while his reels turn.
    static std::optional<std::int64_t> spin(const Regular& one, std::int64_t now);

    /// Somebody has called him: he plays there for a while. "" sends him away.
    void seat(const PlayerId& id, std::string machine, std::int64_t until);

private:
    struct Seat {
        std::string machine;
        std::int64_t until;
    };
    const Seat* seatOf(const Regular& one, std::int64_t now) const;

    std::vector<Regular> _all;
    std::map<PlayerId, Seat> _seats;
};

} // namespace zumo::server
