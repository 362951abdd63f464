/*
 * Runs a round in which spins bring symbols that fill three clams in turn, and divides each full
 * clam by what everyone has put into it. `admit` opens a participant's entry, `count` books stakes
 * and symbols and closes a clam once enough lies in it, and the messages and `shareOf` are
 * reckoned from the same three tables. The size of an open clam moves with the players'
 * contributions; once it is full it is frozen, and the shares are measured against that frozen
 * number.
 */
#include "server/rounds/RoundGame.h"

#include <array>
#include <numeric>

namespace zumo::server {

namespace {
/// One of the three, which are filled one after the other.
struct Clam {
    const char* name;
    std::int64_t wantedOfEach; ///< symbols, of all who put some into it
    std::int64_t housePart;
};
// The order here is the order of filling, and the index is the clam's number in every table of
// `Clams`.
constexpr std::array kinds{Clam{"Bronze", 6, 2000}, Clam{"Silver", 10, 4000}, Clam{"Gold", 14, 8000}};
constexpr std::int64_t stakedPerCoin = 20; ///< every 20th coin that is staked goes into the clam that is being filled

/// All collect symbols and fill three clams with them. What lies in a full one is divided among those who have filled
/// it.
class Clams final : public RoundGame {
public:
    // All members are values, so counting in the copy leaves this round as it was.
    std::unique_ptr<RoundGame> copy() const override { return std::make_unique<Clams>(*this); }
    std::size_t regulars() const override { return 4; }
    bool hasSymbols() const override { return true; }
    void admit(Participant one) override;
    void count(Participant& one, const RoundSpin& spin) override;
    News countdown(const Participant& one, std::int64_t secondsLeft) const override;
    News beginning(const Participant& one, std::int64_t seconds) const override;
    std::vector<News> course(const Participant& one, std::int64_t secondsLeft) const override;
    std::int64_t shareOf(const Participant& one) const override;
    News result(const Participant& one) const override;

private:
    using Symbols = std::array<std::int64_t, kinds.size()>;

    /// Of players no more than they have put there: a full clam would be out of reach for the others when some look on,
    /// or hardly play. `next` is about to fill it, too.
    std::int64_t wanted(std::size_t clam, const Participant* next = nullptr) const;
    // It depends on who looks: with 300 coins staked, Bronze holds 2300 for one with the house's
    // part and 300 for another.
    std::int64_t jackpotOf(std::size_t clam, const Participant& one) const {
        return _staked[clam] + (one.isWithHouse ? kinds[clam].housePart : 0);
    }
    std::int64_t collected(std::size_t clam) const {
        return std::accumulate(_symbols.begin(), _symbols.end(), std::int64_t(0),
                               [&](auto sum, auto& one) { return sum + one.second[clam]; });
    }
    // `_held` stays zero until `count` closes the clam, so it serves as the flag, too.
    bool isFull(std::size_t clam) const { return _held[clam] > 0; }
    Value bar(const Participant& one) const;

    std::map<PlayerId, Symbols> _symbols;             ///< in each clam, by who has put them there
    Symbols _held{};                                  ///< all that lies in those that are full
    std::array<std::int64_t, kinds.size()> _staked{}; ///< by the players, for each clam
};

// An open clam is measured anew on each call: the full number for each regular, and for the
// players what they have put there, but together at least one player's number. With four regulars
// and two players who have put in 2 and 5, Bronze wants 24 + 7 = 31. If the first of them is
// `next`, he counts in full, and it wants 24 + 6 + 5 = 35. `next` is compared by address, so it
// must point into `_participants`.
std::int64_t Clams::wanted(std::size_t clam, const Participant* next) const {
    if (isFull(clam)) return _held[clam];
    const auto ofEach = kinds[clam].wantedOfEach;
    std::int64_t regulars = 0, players = 0;
    for (auto& one : _participants)
        if (one.isRegular)
            regulars += ofEach;
        else
            players += &one == next ? ofEach : std::min(ofEach, _symbols.find(one.id)->second[clam]);
    return regulars + std::max(players, ofEach);
}

void Clams::admit(Participant one) {
    // `wanted` and `shareOf` look this entry up without checking that it exists. It must also come
    // before the next line, which moves `one` away.
    _symbols[one.id] = {};
    RoundGame::admit(std::move(one));
}

void Clams::count(Participant& one, const RoundSpin& spin) {
    one.hasSpun = true;
    one.score += spin.symbols;
    auto left = spin.symbols;
    for (std::size_t clam = 0; clam < kinds.size(); ++clam) {
        if (isFull(clam)) continue;
        // The stake goes into the clam that is open when the spin arrives, as long as none of its
        // symbols is placed. This stands before the return for spins without symbols, so that they
        // pay in as well: a stake of 500 adds 25 coins.
        if (!one.isRegular && left == spin.symbols) _staked[clam] += spin.stake / stakedPerCoin;
        if (left == 0) return;
        // What doesn't fit spills into the next clam: of 5 symbols with room for 2, 2 close this
        // one and 3 go on.
        const auto room = wanted(clam, &one) - collected(clam), taken = std::min(left, room);
        _symbols[one.id][clam] += taken;
        // Taken after the symbols are booked, so that the last ones are part of the frozen number.
        if (taken == room) _held[clam] = collected(clam);
        left -= taken;
        if (left == 0) return;
    }
}

Value Clams::bar(const Participant& one) const {
    auto list = Value::list();
    for (std::size_t clam = 0; clam < kinds.size(); ++clam) {
        const bool isOpen = clam == 0 || isFull(clam - 1);
        list.push(Value::record({{"Status", !isOpen        ? "NotStarted"
                                            : isFull(clam) ? "Full"
                                                           : "Started"},
                                 {"Name", kinds[clam].name},
                                 {"Jackpot", counted(jackpotOf(clam, one))},
                                 {"SymbolsRequired", counted(wanted(clam))},
                                 {"SymbolsCollected", counted(collected(clam))}}));
    }
    return list;
}

News Clams::countdown(const Participant&, std::int64_t secondsLeft) const {
    return {"SB_CountDown", Value::record({{"TimeLeft", secondsLeft}})};
}

News Clams::beginning(const Participant& one, std::int64_t seconds) const {
    return {"SB_GameStarts", Value::record({{"GamePlayTime", seconds}, {"ClamBar", bar(one)}})};
}

std::vector<News> Clams::course(const Participant& one, std::int64_t secondsLeft) const {
    constexpr std::size_t rows = 5;
    std::vector<const Participant*> order;
    for (auto& other : _participants) order.push_back(&other);
    // Regulars are ranked among the players. On a tie, whoever was admitted first stands above.
    std::ranges::stable_sort(order, std::greater(), &Participant::score);
    auto best = Value::list();
    for (std::size_t i = 0; i < std::min(order.size(), rows); ++i)
        best.push(Value::record(
            {{"Name", order[i]->name}, {"pic", order[i]->picture}, {"Rank", i + 1}, {"Win", order[i]->score}}));
    return {{"SB_GameUpdates", Value::record({{"ClamBar", bar(one)}, {"TimeLeft", secondsLeft}})},
            {"SB_TopPlayers", Value::record({{"TopPlayers", best}}), {{"Win", SocketType::longInteger}}}};
}

// Open clams bring nothing. In a full one `wanted` returns the frozen number, so 6 of 30 symbols
// in a jackpot of 2300 bring 2300 * 6 / 30 = 460 coins, rounded down for each clam. The regulars'
// symbols are part of the 30.
std::int64_t Clams::shareOf(const Participant& one) const {
    std::int64_t share = 0;
    for (std::size_t clam = 0; clam < kinds.size(); ++clam)
        if (isFull(clam)) share += jackpotOf(clam, one) * _symbols.find(one.id)->second[clam] / wanted(clam);
    return share;
}

News Clams::result(const Participant& one) const {
    std::int64_t jackpots = 0, symbols = 0;
    for (std::size_t clam = 0; clam < kinds.size(); ++clam) {
        if (isFull(clam)) jackpots += jackpotOf(clam, one);
        // Symbols in a clam that has stayed open count here, though its jackpot doesn't.
        symbols += collected(clam);
    }
    return {"SB_GameEnds",
            Value::record({{"UserWinnings", shareOf(one)},
                           {"TotalJackpot", jackpots},
                           {"UserSymbols", counted(one.score)},
                           {"TotalSymbols", counted(symbols)}}),
            {{"UserWinnings", SocketType::longInteger}, {"TotalJackpot", SocketType::longInteger}}};
}
} // namespace

std::unique_ptr<RoundGame> clams(const Value&, Dice&) { return std::make_unique<Clams>(); }

} // namespace zumo::server
