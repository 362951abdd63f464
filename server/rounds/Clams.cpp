#include "server/rounds/RoundGame.h"

#include <array>
#include <numeric>

namespace zumo::server {

namespace {
/// One of the three, which are filled one after the other.
struct Clam {
    const char* name;
    std::int64_t wantedOfEach; ///< symbols, for each of the players
    std::int64_t jackpot;
};
constexpr std::array kinds{Clam{"Bronze", 6, 2000}, Clam{"Silver", 10, 4000}, Clam{"Gold", 14, 8000}};
constexpr std::int64_t stakedPerCoin = 20; ///< every 20th coin that is staked goes into the clam that is being filled

/// All collect symbols and fill three clams with them. What lies in a full one is divided among those who have filled
/// it.
class Clams final : public RoundGame {
public:
    std::unique_ptr<RoundGame> copy() const override { return std::make_unique<Clams>(*this); }
    std::size_t places() const override { return 5; }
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

    std::int64_t wanted(std::size_t clam) const {
        return kinds[clam].wantedOfEach * static_cast<std::int64_t>(_participants.size());
    }
    std::int64_t collected(std::size_t clam) const {
        return std::accumulate(_symbols.begin(), _symbols.end(), std::int64_t(0),
                               [&](auto sum, auto& one) { return sum + one.second[clam]; });
    }
    bool isFull(std::size_t clam) const { return collected(clam) >= wanted(clam); }
    Value bar() const;

    std::map<PlayerId, Symbols> _symbols; ///< in each clam, by who has put them there
    Symbols _jackpots{kinds[0].jackpot, kinds[1].jackpot, kinds[2].jackpot};
};

void Clams::admit(Participant one) {
    _symbols[one.id] = {};
    RoundGame::admit(std::move(one));
}

void Clams::count(Participant& one, const RoundSpin& spin) {
    one.hasSpun = true;
    one.score += spin.symbols;
    auto left = spin.symbols;
    for (std::size_t clam = 0; clam < kinds.size(); ++clam) {
        if (isFull(clam)) continue;
        if (!one.isRegular && left == spin.symbols) _jackpots[clam] += spin.stake / stakedPerCoin;
        const auto taken = std::min(left, wanted(clam) - collected(clam));
        _symbols[one.id][clam] += taken;
        left -= taken;
        if (left == 0) return;
    }
}

Value Clams::bar() const {
    auto list = Value::list();
    for (std::size_t clam = 0; clam < kinds.size(); ++clam) {
        const bool isOpen = clam == 0 || isFull(clam - 1);
        list.push(Value::record({{"Status", !isOpen        ? "NotStarted"
                                            : isFull(clam) ? "Full"
                                                           : "Started"},
                                 {"Name", kinds[clam].name},
                                 {"Jackpot", counted(_jackpots[clam])},
                                 {"SymbolsRequired", counted(wanted(clam))},
                                 {"SymbolsCollected", counted(collected(clam))}}));
    }
    return list;
}

News Clams::countdown(const Participant&, std::int64_t secondsLeft) const {
    return {"SB_CountDown", Value::record({{"TimeLeft", secondsLeft}})};
}

News Clams::beginning(const Participant&, std::int64_t seconds) const {
    return {"SB_GameStarts", Value::record({{"GamePlayTime", seconds}, {"ClamBar", bar()}})};
}

std::vector<News> Clams::course(const Participant&, std::int64_t secondsLeft) const {
    std::vector<const Participant*> order;
    for (auto& one : _participants) order.push_back(&one);
    std::ranges::stable_sort(order, std::greater(), &Participant::score);
    auto best = Value::list();
    for (std::size_t i = 0; i < std::min(order.size(), places()); ++i)
        best.push(Value::record(
            {{"Name", order[i]->name}, {"pic", order[i]->picture}, {"Rank", i + 1}, {"Win", order[i]->score}}));
    return {{"SB_GameUpdates", Value::record({{"ClamBar", bar()}, {"TimeLeft", secondsLeft}})},
            {"SB_TopPlayers", Value::record({{"TopPlayers", best}}), {{"Win", SocketType::longInteger}}}};
}

std::int64_t Clams::shareOf(const Participant& one) const {
    std::int64_t share = 0;
    for (std::size_t clam = 0; clam < kinds.size(); ++clam)
        if (isFull(clam)) share += _jackpots[clam] * _symbols.find(one.id)->second[clam] / wanted(clam);
    return share;
}

News Clams::result(const Participant& one) const {
    std::int64_t jackpots = 0, symbols = 0;
    for (std::size_t clam = 0; clam < kinds.size(); ++clam) {
        if (isFull(clam)) jackpots += _jackpots[clam];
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
