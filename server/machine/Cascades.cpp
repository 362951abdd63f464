#include "rules/CascadeReel.h"
#include "server/machine/Rules.h"

namespace zumo::server {

namespace {
/// Winning symbols vanish, the others fall, new ones drop in and may win again. So many steps in one spin start the
/// bonus, more of them a better one.
///
///     rules cascades
///         ladder 4          steps that win the smallest bonus
///         clears puff       how symbols go, for the client: burn, dust, shatter or puff; without it, by their ids
///     bonus 25 free-spins
///         spins 7 10 15 25 50
class Cascades final : public Rules {
public:
    Cascades(const Value& machine, std::string_view source) : Rules(machine, source) {
        // Only what lies on a line can be blown up.
        for (auto& symbol : this->machine().symbols())
            if (symbol.kind == SlotMachine::Kind::scatter) this->machine().fail("cascades know no bonus symbols");
        if (this->machine().paysAllWays()) this->machine().fail("cascades pay lines, not ways");
    }

    void tellSpin(const Spin& spin, Value& answer) const override {
        auto boards = Value::list();
        for (auto& landing : spin.landings)
            boards.push(Value::record({{"wins", winsOf(spin, landing)},
                                       {"totalWin", landing.pays() * spin.bet.perLine},
                                       {"stops", machine().listOf(landing.stops)}}));
        answer.set("winning_objects", boards);
        if (spin.started.empty()) return;
        // It lies nowhere on the reels.
        answer.edit("wins").push(Value::record({{"symbol_id", machine().symbol(0).id},
                                                {"symbol_type", "BONUS"},
                                                {"bonus_game_id", spin.started[0]["bonus_game_id"]},
                                                {"mode", "scatter"},
                                                {"highlight", Value::list()},
                                                {"count", spin.landings.size() - 1},
                                                {"pays", 0}}));
    }

    /// What falls depends on all that fell before it.
    std::optional<double> returned() const override { return {}; }

private:
    static constexpr std::size_t mostSteps = 30;

    void land(Spin& spin, const SlotMachine::Stops& stops) const override {
        auto* landing = &pay(spin, stops, machine().board(stops));
        std::vector<CascadeReel> reels;
        for (std::size_t reel = 0; reel < machine().reelCount() && !landing->wins.empty(); ++reel)
            reels.emplace_back(static_cast<int>(machine().stripLength(reel)), stops[reel], machine().rowCount());
        while (!landing->wins.empty()) {
            SlotMachine::Stops tops{};
            SlotMachine::Board board{};
            for (std::size_t reel = 0; reel < reels.size(); ++reel) {
                unsigned rows = 0;
                for (auto& win : landing->wins)
                    if (reel < static_cast<std::size_t>(win.count)) rows |= 1u << win.rows[reel];
                reels[reel].remove(rows);
                for (int row = 0; row < machine().rowCount(); ++row)
                    board[reel][static_cast<std::size_t>(row)] = machine().symbolAt(reel, reels[reel].position(row));
                tops[reel] = reels[reel].position(0);
            }
            if (spin.landings.size() == mostSteps) {
                spin.landings.push_back({tops, board, {}});
                break;
            }
            landing = &pay(spin, tops, board);
        }
        auto steps = static_cast<int>(spin.landings.size()) - 1;
        if (!spin.isFree() && steps >= _ladder) startBonus(spin, steps - _ladder);
    }

    const int _ladder = static_cast<int>(numberOf("ladder"));
};
} // namespace

std::unique_ptr<Rules> cascades(const Value& machine, std::string_view source) {
    return std::make_unique<Cascades>(machine, source);
}

} // namespace zumo::server
