#include "server/machine/Rules.h"

namespace zumo::server {

namespace {
/// Mystery symbols hide another one, the same for all that are in sight, and pay as what they were.
///
///     rules mystery-symbols
///         mystery tunnel
///         hides express express ticket      one of these; what stands twice comes twice as often
class MysterySymbols final : public Rules {
public:
    MysterySymbols(const Value& machine, std::string_view source) : Rules(machine, source) {
        auto& hides = settings()["hides"];
        for (auto& name : hides.isList() ? hides.items() : std::vector<Value>{hides}) _hidden.push_back(named(name));
    }

    void tellSpin(const Spin& spin, Value& answer) const override {
        const auto display = machine().listOf(spin.landings.front().board);
        answer.set("feature_data", Value::record({{"modified_display", display}}));
    }

    SlotMachine::Board shown(const Landing& landing) const override { return machine().board(landing.stops); }

    /// All reels show the same hidden symbol, which no count of single symbols knows.
    std::optional<double> returned() const override { return {}; }

private:
    SlotMachine::SymbolIndex named(const Value& name) const {
        auto symbol = machine().find(text(name));
        if (symbol == SlotMachine::none) machine().fail("no symbol \"{}\" can be hidden", text(name));
        return symbol;
    }

    void land(Spin& spin, const SlotMachine::Stops& stops) const override {
        auto board = machine().board(stops);
        const auto hidden =
            spin.wish.has("hides") ? named(spin.wish["hides"]) : _hidden[spin.dice.below(_hidden.size())];
        for (auto& reel : board) std::ranges::replace(reel, _mystery, hidden);
        settle(spin, stops, board);
    }

    const SlotMachine::SymbolIndex _mystery = symbolOf("mystery");
    std::vector<SlotMachine::SymbolIndex> _hidden;
};
} // namespace

std::unique_ptr<Rules> mysterySymbols(const Value& machine, std::string_view source) {
    return std::make_unique<MysterySymbols>(machine, source);
}

} // namespace zumo::server
