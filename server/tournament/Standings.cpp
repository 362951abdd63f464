#include "server/tournament/Standings.h"

#include "server/friends/People.h"
#include "server/friends/Regulars.h"
#include "server/tournament/Tournaments.h"

#include <numeric>

namespace zumo::server {

namespace {
/// What an average player wins with all credits. Regulars end around it, so that he ends in the middle.
double expectedScore(const Room& room) {
    auto& settings = room.settings;
    const auto returned = settings.has("return_in_contests") ? number(settings["return_in_contests"]) / 100 : 0.95;
    return number(settings["credits_given"]) / number(settings["credits_per_spin"]) * number(settings["bet_per_line"]) *
           room.rules->machine().mostLines() * returned;
}

/// `instead`: the player who has left off, if it is his place.
Standing standingOf(const Services& services, const Regular& regular, const Contest& contest, const Room& room,
                    const Entry& instead) {
    const auto id = whole(regular.id);
    Standing standing{-id, regular.id, services.address + "/content/" + regular.picture, 0, false};
    if (auto wished = services.tournaments.wishedScores.find(regular.id);
        wished != services.tournaments.wishedScores.end()) {
        standing.score = wished->second;
        return standing;
    }
    const auto seed = services.options.seed; // with one, they always do the same
    // Until time is up a player may come back and take his place. Nobody knows before how it ends without him, or a
    // cheat would call back only those of his guests for whom somebody does well.
    const bool isForNow = instead.leftCredits > 0 && services.seconds() < contest.ends;
    std::mt19937_64 luck(
        (seed ? static_cast<std::uint64_t>(contest.id * 100003) + seed : static_cast<std::uint64_t>(contest.luck)) +
        static_cast<std::uint64_t>(isForNow ? -id : id));
    auto chance = [&] { return static_cast<double>(luck() >> 11) / static_cast<double>(1ull << 53); };
    const auto credits = instead.leftCredits > 0 ? number(instead.leftCredits) : number(room.settings["credits_given"]);
    const auto final = expectedScore(room) * (chance() + chance()) * credits / number(room.settings["credits_given"]);
    // Most spins win nothing, some a lot. None of them needs all the time.
    const auto spins = std::max<std::int64_t>(
        whole(room.settings["credits_given"]) / std::max<std::int64_t>(whole(room.settings["credits_per_spin"]), 1), 1);
    std::vector<double> wins(static_cast<std::size_t>(spins));
    for (auto& win : wins) win = std::pow(chance(), 8);
    const auto time = static_cast<double>(contest.ends - contest.began) * (0.6 + 0.35 * chance());
    const auto share =
        std::clamp(static_cast<double>(services.seconds() - contest.began) / std::max(time, 1.0), 0.0, 1.0);
    const auto played = wins.begin() + static_cast<std::ptrdiff_t>(share * static_cast<double>(spins));
    const auto won = std::accumulate(wins.begin(), played, 0.0) / std::accumulate(wins.begin(), wins.end(), 0.0);
    const auto bet = std::max<std::int64_t>(whole(room.settings["bet_per_line"]), 1);
    standing.score = instead.leftScore + std::llround(final * won) / bet * bet;
    standing.isCompleted = share == 1;
    return standing;
}
} // namespace

Standings::Standings(const Services& services, const Contest& contest, const Room& room) {
    auto players = services.tournaments.entriesIn(contest);
    std::erase_if(players, [](auto& entry) { return !entry.hasPlayed; });
    auto& regulars = services.regulars.all();
    const auto most =
        regulars.empty() ? 0 : std::min<std::size_t>(whole(room.settings["max_users"]), regulars.size() + 1);
    for (std::size_t place = 0; place < std::max(players.size(), most); ++place) {
        const auto regularFor = [&](const Entry& entry) {
            auto& regular = regulars[(static_cast<std::size_t>(contest.id) * 7 + place) % regulars.size()];
            return standingOf(services, regular, contest, room, entry);
        };
        if (place >= players.size()) {
            _places.push_back({regularFor({}), {}});
            continue;
        }
        auto& entry = players[place];
        auto person = personOf(services, entry.player);
        _places.push_back({{entry.id, entry.player, person ? person->picture : "", entry.score, entry.isOver}, {}});
        if (entry.leftCredits > 0 && place < most) _places.back().regular = regularFor(entry);
    }
}

std::vector<Standing> Standings::seenBy(const Entry& viewer) const {
    std::vector<Standing> standings;
    for (auto& [own, regular] : _places)
        standings.push_back(regular && own.entry != viewer.id && regular->score > own.score ? *regular : own);
    std::ranges::stable_sort(standings, std::greater(), &Standing::score);
    return standings;
}

} // namespace zumo::server
