#include "server/machine/Rules.h"

namespace zumo::server {

namespace {
/// In free spins a wild symbol stays where it has landed until the last of them. The first spins each bring one that
/// drops in from elsewhere.
///
///     rules sticky-wilds
///         drops 3
///     bonus 26 free-spins
class StickyWilds final : public Rules {
public:
    using Rules::Rules;

    void tellSpin(const Spin& spin, Value& answer) const override {
        if (spin.isFree()) answer.set("feature_data", Value::record({{"display", spin.freeOf["display"]}}));
    }

private:
    void land(Spin& spin, const SlotMachine::Stops& stops) const override {
        if (!spin.isFree()) return Rules::land(spin, stops);
        auto board = machine().board(stops);
        auto eachCell = [&](auto visit) {
            for (std::size_t reel = 0; reel < machine().reelCount(); ++reel)
                for (std::size_t row = 0; row < static_cast<std::size_t>(machine().rowCount()); ++row)
                    visit(board[reel][row], reel, row);
        };
        // The bonus's record keeps what the last free spin showed.
        auto& before = spin.freeOf["display"];
        const auto& wildId = machine().symbol(_wild).id;
        eachCell([&](auto& symbol, std::size_t reel, std::size_t row) {
            if (text(before[reel][row]) == wildId) symbol = _wild;
        });
        const auto played = whole(spin.freeOf["feature_total_count"]) - whole(spin.freeOf["feature_pending_count"]);
        if (played < _drops) {
            auto& place = board[spin.dice.below(machine().reelCount())][spin.dice.below(machine().rowCount())];
            if (machine().symbol(place).kind == SlotMachine::Kind::normal) place = _wild;
        }
        spin.freeOf.set("display", machine().listOf(board));
        pay(spin, stops, board);
    }

    const SlotMachine::SymbolIndex _wild = machine().wild();
    const std::int64_t _drops = numberOf("drops");
};
} // namespace

std::unique_ptr<Rules> stickyWilds(const Value& machine, std::string_view source) {
    return std::make_unique<StickyWilds>(machine, source);
}

} // namespace zumo::server
