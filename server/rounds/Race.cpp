/*
 * Runs a round in which three teams race for a pot that is fed by the players' stakes and, for
 * some, by the house. `admit` spreads the participants over the teams, `count` turns spins into
 * scores, and `ranking` orders the teams by the sums of these. From the rank follows a team's part
 * of the pot, and from a participant's score within the team his share. Nothing of the ranking is
 * stored, so the messages and the shares follow the scores as they stand at the moment.
 */
#include "server/rounds/RoundGame.h"

#include <array>
#include <numeric>

namespace zumo::server {

namespace {
// The index is `Participant::team`, and `colours` must keep the same order.
constexpr std::array teams{"Red", "Green", "Blue"};
constexpr std::array colours{"red", "green", "blue"};
constexpr std::int64_t housePart = 10000, partOfStakes = 20; ///< every 20th coin that is staked goes into the pot
// By rank and not by team. They add up to 100, so the whole pot is given out, apart from rounding.
constexpr std::array<std::int64_t, teams.size()> parts{60, 30, 10}; ///< of the pot, in per cent, by rank

/// Three teams race for a pot. What its players win brings a team ahead, and counts when they divide its part.
class Race final : public RoundGame {
public:
    // The team to begin with is diced once for each round, so that a lone player isn't put into
    // the same colour every time.
    Race(const Value& settings, Dice& dice)
        : _id(whole(settings["id"])), _first(static_cast<std::size_t>(dice.below(teams.size()))) {}

    std::unique_ptr<RoundGame> copy() const override { return std::make_unique<Race>(*this); }
    // One short of four for each team: 11 regulars and a single player make three teams of four.
    std::size_t regulars() const override { return 4 * teams.size() - 1; }
    void admit(Participant one) override;
    void count(Participant& one, const RoundSpin& spin) override;
    News countdown(const Participant& one, std::int64_t secondsLeft) const override;
    News beginning(const Participant& one, std::int64_t seconds) const override;
    std::vector<News> course(const Participant& one, std::int64_t secondsLeft) const override;
    std::int64_t shareOf(const Participant& one) const override;
    News result(const Participant& one) const override;

private:
    std::int64_t scoreOf(std::size_t team) const;
    /// The teams, the best first.
    std::array<std::size_t, teams.size()> ranking() const;
    // Two players can see different pots in the same round: with 400 coins staked, it is 10400
    // with the house's part and 400 without.
    std::int64_t potOf(const Participant& one) const { return _staked + (one.isWithHouse ? housePart : 0); }
    /// A team's, as `one` sees it.
    std::int64_t partOf(std::size_t team, const Participant& one) const;
    News bestOf(const Participant& one) const;

    std::int64_t _id, _staked = 0; ///< by the players, for the pot
    std::int64_t _bet = 0;         ///< the highest of theirs in this round
    std::size_t _first;            ///< the team that gets the first player
};

/// Into the smallest team.
void Race::admit(Participant one) {
    // Sizes are counted among those already admitted. On a tie `_first` is kept, otherwise the
    // lowest index wins: if `_first` is Green, the first four go to Green, Red, Blue and Green.
    const auto sizeOf = [&](std::size_t team) { return std::ranges::count(_participants, team, &Participant::team); };
    one.team = _first;
    for (std::size_t team = 0; team < teams.size(); ++team)
        if (sizeOf(team) < sizeOf(one.team)) one.team = team;
    RoundGame::admit(std::move(one));
}

void Race::count(Participant& one, const RoundSpin& spin) {
    one.hasSpun = true;
    if (one.isRegular) {
        // Regulars win in bets, and what a bet is worth is only known from the players' stakes.
        // Until a player's spin has been counted, `_bet` is zero and so are the regulars' scores.
        one.bets += spin.won;
    } else {
        one.score += spin.won;
        _staked += spin.stake / partOfStakes;
        _bet = std::max(_bet, spin.stake);
    }
    // They have staked that all the time: nobody keeps them small until his own great bets come.
    for (auto& other : _participants)
        if (other.isRegular) other.score = other.bets * _bet;
}

std::int64_t Race::scoreOf(std::size_t team) const {
    std::int64_t score = 0;
    for (auto& one : _participants)
        if (one.team == team) score += one.score;
    return score;
}

std::array<std::size_t, teams.size()> Race::ranking() const {
    std::array<std::size_t, teams.size()> order{};
    std::iota(order.begin(), order.end(), 0u);
    // Being stable, the sort leaves teams with equal scores in the order of `teams`: with 0, 0 and
    // 500, Blue is first, Red second and Green third.
    std::ranges::stable_sort(order, std::greater(), [&](auto team) { return scoreOf(team); });
    return order;
}

std::int64_t Race::partOf(std::size_t team, const Participant& one) const {
    const auto order = ranking();
    // Of a pot of 10400 the teams get 6240, 3120 and 1040.
    return potOf(one) * parts[static_cast<std::size_t>(std::ranges::find(order, team) - order.begin())] / 100;
}

// Whoever has not spun gets nothing. Otherwise the team's part is divided by score: 300 of a
// team's 1200 bring 1560 of 6240. If the whole team has won nothing, those who have spun share
// equally; he is one of them himself, so the divisor is at least 1.
std::int64_t Race::shareOf(const Participant& one) const {
    if (!one.hasSpun) return 0;
    const auto score = scoreOf(one.team);
    const auto mates =
        std::ranges::count_if(_participants, [&](auto& other) { return other.team == one.team && other.hasSpun; });
    const auto mine = score > 0 ? one.score : 1, all = score > 0 ? score : mates;
    // Reckoned in floating point, since the part times a score might not fit into 64 bits.
    return static_cast<std::int64_t>(static_cast<double>(partOf(one.team, one)) * static_cast<double>(mine) /
                                     static_cast<double>(all));
}

News Race::countdown(const Participant& one, std::int64_t secondsLeft) const {
    return {"SB_RoundBeginTimer", Value::record({{"timeleft", secondsLeft}, {"teamname", colours[one.team]}})};
}

News Race::beginning(const Participant& one, std::int64_t seconds) const {
    return {"SB_GamePlayStarts", Value::record({{"jackpot", counted(potOf(one))}, {"timer", seconds}})};
}

std::vector<News> Race::course(const Participant& one, std::int64_t secondsLeft) const {
    auto scores = Value::list();
    for (std::size_t team = 0; team < teams.size(); ++team)
        scores.push(Value::record({{"Name", teams[team]}, {"Score", counted(scoreOf(team))}}));
    return {{"SB_GamePlayTimer", Value::record({{"timeleft", secondsLeft}, {"jackpot", counted(potOf(one))}})},
            {"SB_TeamScore", Value::record({{"TeamScore", scores}})},
            bestOf(one)};
}

/// The best of his team. Who is not among them stands below by himself.
News Race::bestOf(const Participant& one) const {
    constexpr std::size_t rows = 5;
    std::vector<const Participant*> mates;
    for (auto& other : _participants)
        if (other.team == one.team) mates.push_back(&other);
    std::ranges::stable_sort(mates, std::greater(), &Participant::score);
    // Found by address, so `one` must be the element of `_participants` itself; a copy of it would
    // come out behind everybody.
    const auto place = static_cast<std::size_t>(std::ranges::find(mates, &one) - mates.begin());
    auto best = Value::list();
    // Whoever is outside the first five takes the fifth row for himself: in seventh place he gets
    // four rows of others and his own entry with rank 7.
    for (std::size_t i = 0; i < std::min(mates.size(), place < rows ? rows : rows - 1); ++i)
        best.push(Value::record({{"Name", mates[i]->name}, {"Win", mates[i]->score}, {"pic", mates[i]->picture}}));
    auto told = Value::record({{"TopPlayers", best}});
    if (place >= rows) told.set("UserData", Value::record({{"Win", one.score}, {"Rank", place + 1}}));
    return {"SB_TeamTopPlayers", told, {{"Win", SocketType::longInteger}}};
}

News Race::result(const Participant& one) const {
    auto list = Value::list();
    int rank = 0;
    // `ranking` and `partOf` sort the same scores in the same way, so the rank and the winnings in
    // a row belong together.
    for (auto team : ranking())
        list.push(Value::record({{"Rank", ++rank}, {"Winning", partOf(team, one)}, {"Name", teams[team]}}));
    return {"SB_UserWinnings",
            Value::record(
                {{"Jackpot", potOf(one)}, {"UserWinning", shareOf(one)}, {"social_game_id", _id}, {"TeamScore", list}}),
            {{"Jackpot", SocketType::longInteger},
             {"UserWinning", SocketType::longInteger},
             {"Winning", SocketType::longInteger}}};
}
} // namespace

std::unique_ptr<RoundGame> race(const Value& settings, Dice& dice) { return std::make_unique<Race>(settings, dice); }

} // namespace zumo::server
