#include "server/machine/BonusGames.h"

namespace zumo::server {

namespace {
/// Wilds grow over their whole reel when anything wins. Now and then a reel wheel stops on a symbol that could win: it
/// turns wild, and the lines that run through it pay several times as much.
///
///     rules growing-wilds
///         reels 2 3 4               on which wilds grow
///         wheel 200                 comes once in so many spins
///         multipliers 2 2 3 5       one of these
///     bonus 18 reel-wheel
///         chance 0                  bonus symbols never bring it
class GrowingWilds final : public Rules {
public:
    GrowingWilds(const Value& machine, std::string_view source) : Rules(machine, source) {
        for (auto& reel : settings()["reels"].items()) {
            auto number = whole(reel);
            if (number < 1 || number > static_cast<std::int64_t>(this->machine().reelCount()))
                this->machine().fail("no wild can grow on reel {}", number);
            _reels.push_back(static_cast<std::size_t>(number - 1));
            refuseHiddenBonus(_reels.back());
        }
    }

    void tellSpin(const Spin& spin, Value& answer) const override {
        if (!hasWheel(spin)) return;
        // No symbols have won it.
        answer.edit("wins").push(Value::record({{"symbol_id", machine().symbol(_wild).id},
                                                {"symbol_type", "BONUS"},
                                                {"bonus_game_id", wheelBonus},
                                                {"mode", "scatter"},
                                                {"highlight", Value::list()},
                                                {"count", 0},
                                                {"pays", 0}}));
    }

    /// Wilds grow, and the wheel turns its cell, when the reels stand.
    SlotMachine::Board shown(const Landing& landing) const override { return machine().board(landing.stops); }

    /// A wild is worth more than its own cell.
    std::optional<double> returned() const override { return {}; }

private:
    static constexpr auto wheelBonus = "18";

    struct Cell {
        std::size_t reel;
        int row;
    };

    static bool hasWheel(const Spin& spin) { return spin.hasStarted(wheelBonus); }

    std::vector<SlotMachine::Win> winsOn(const Spin& spin, const SlotMachine::Board& board) const {
        return machine().wins(board, {.lines = spin.bet.lines});
    }
    static bool winsThrough(const SlotMachine::Win& win, const Cell& cell) {
        return win.line > 0 && static_cast<std::size_t>(win.count) > cell.reel && win.rows[cell.reel] == cell.row;
    }

    /// A wild must not grow over a bonus symbol that the player has seen.
    void refuseHiddenBonus(std::size_t reel) const {
        for (std::size_t stop = 0; stop < machine().stripLength(reel); ++stop) {
            SlotMachine::Stops stops{};
            stops[reel] = static_cast<int>(stop);
            const auto board = machine().board(stops);
            const auto shown = std::span(board[reel]).first(static_cast<std::size_t>(machine().rowCount()));
            const auto isBonus = [&](auto symbol) {
                return machine().symbol(symbol).kind == SlotMachine::Kind::scatter;
            };
            if (showsWild(board, reel) && std::ranges::any_of(shown, isBonus))
                machine().fail("reel {} shows a wild beside a bonus symbol, which it would grow over", reel + 1);
        }
    }
    bool showsWild(const SlotMachine::Board& board, std::size_t reel) const {
        return std::ranges::count(std::span(board[reel]).first(static_cast<std::size_t>(machine().rowCount())), _wild) >
               0;
    }

    /// The client looks for them in the same way.
    void grow(const Spin& spin, SlotMachine::Board& board, const SlotMachine::Board& stopped) const {
        int reach = -1;
        for (auto& win : winsOn(spin, board))
            if (win.line > 0) reach = std::max(reach, win.count);
        for (auto reel : _reels)
            if (static_cast<int>(reel) <= reach && showsWild(stopped, reel)) board[reel].fill(_wild);
    }

    /// A cell that wins once it is wild. None where bonus symbols have won: one game at a time.
    std::optional<Cell> wheelCell(const Spin& spin, const SlotMachine::Board& board) const {
        for (auto& win : winsOn(spin, board))
            if (win.line == 0) return {};
        std::vector<Cell> cells;
        for (std::size_t reel = 1; reel < machine().reelCount(); ++reel) {
            if (showsWild(board, reel)) continue;
            for (int row = 0; row < machine().rowCount(); ++row) {
                auto turned = board;
                auto& symbol = turned[reel][static_cast<std::size_t>(row)];
                if (machine().symbol(symbol).kind != SlotMachine::Kind::normal) continue;
                symbol = _wild;
                const Cell cell{reel, row};
                if (std::ranges::any_of(winsOn(spin, turned), [&](auto& win) { return winsThrough(win, cell); }))
                    cells.push_back(cell);
            }
        }
        if (cells.empty()) return {};
        return cells[spin.dice.below(cells.size())];
    }

    void land(Spin& spin, const SlotMachine::Stops& stops) const override {
        const auto stopped = machine().board(stops);
        auto board = stopped;
        const bool isWished = spin.wish.has("bonus") || spin.wish.has("stops"),
                   wantsWheel = text(spin.wish["bonus"]) == wheelBonus;
        std::optional<Cell> cell;
        if (wantsWheel || (!isWished && spin.dice.below(static_cast<std::size_t>(_wheel)) == 0))
            cell = wheelCell(spin, board);
        if (cell) board[cell->reel][static_cast<std::size_t>(cell->row)] = _wild;
        grow(spin, board, stopped);
        if (!cell) {
            if (wantsWheel)
                pay(spin, stops, board);
            else
                settle(spin, stops, board);
            return;
        }
        pay(spin, stops, board);
        const auto& multipliers = settings()["multipliers"];
        const auto multiplier = whole(multipliers[spin.dice.below(multipliers.size())]);
        for (auto& win : spin.landings.back().wins)
            if (winsThrough(win, *cell)) {
                spin.won += win.pays * (multiplier - 1) * spin.bet.perLine;
                win.pays *= multiplier;
            }
        startBonus(spin, 0, wheelBonus);
        spin.started.edit(0).set(
            "bonus", Value::record({{"highLightReelWheel",
                                     Value::list({Value::record({{std::to_string(cell->reel), cell->row}})})},
                                    {"multiplier", fmt::format("{}x", multiplier)},
                                    {"bonusWinStatus", "true"}}));
    }

    const SlotMachine::SymbolIndex _wild = machine().wild();
    const std::int64_t _wheel = numberOf("wheel");
    std::vector<std::size_t> _reels;
};
} // namespace

/// All that it wins is in its spin.
void reelWheel(BonusDeal&) {}

/// Two teams race for money bags. The player backs one, and gets what it takes.
///
///     bonus 17 race
///         paths rorroor orrooro     which team takes each bag on the way: red or orange
///         bags 1 1 2 2 3 5          what may be in one, in whole bets
void race(BonusDeal& deal) {
    auto& record = deal.record;
    const auto paths = deal.list("paths");
    if (deal.choice.isMissing()) {
        record.set("game_path_id", deal.dice.below(paths.size()) + 1);
        record.set("choices_left", 1);
        return;
    }
    auto red = Value::list(), orange = Value::list();
    std::int64_t byRed = 0, byOrange = 0;
    for (char team : text(paths[static_cast<std::size_t>(whole(record["game_path_id"]) - 1)])) {
        const auto points = whole(deal.pick("bags")) * deal.bet.lines; // each is worth a bet per line
        (team == 'r' ? red : orange).push(points);
        (team == 'r' ? byRed : byOrange) += points;
    }
    record.set("money_bags", Value::record({{"red_bags", red}, {"orange_bags", orange}}));
    const auto taken = text(deal.choice["picks"]) == "orange_bags" ? byOrange : byRed;
    record.set("bonus_wins", taken);
    record.set("feature_earnings", taken * deal.bet.perLine);
    record.set("choices_left", 0);
}

std::unique_ptr<Rules> growingWilds(const Value& machine, std::string_view source) {
    return std::make_unique<GrowingWilds>(machine, source);
}

} // namespace zumo::server
