#include "server/machine/BonusGames.h"

namespace zumo::server {

namespace {
/// Symbols of one kind put a free spin each into a meter, wherever they land. The bonus plays them all, and in each
/// some symbols turn wild.
///
///     rules free-spin-meter
///         collects bone
///         begins 5          spins in an empty meter
///         most 30           and in a full one
///         wilds 2           places that turn wild in a free spin
///     bonus 19 meter-spins
class FreeSpinMeter final : public Rules {
public:
    using Rules::Rules;

    void tellSpin(const Spin& spin, Value& answer) const override {
        auto& landing = spin.landings.front();
        auto features = Value::record();
        if (spin.isFree()) {
            features.set("wild_converstion", converted(landing));
        } else {
            // The meter empties only after the show: the spins that were just won are still in it.
            auto inMeter = spin.started.empty() ? spinsIn(spin.seat) : whole(spin.started[0]["feature_pending_count"]);
            features.set("go_wild_bonus_data", Value::record({{"feature_pending_count", inMeter}}));
            auto landed = Value::list();
            machine().eachPlace(landing.board, _collects, [&](std::size_t reel, int row) {
                landed.push(Value::record({{std::to_string(reel), row}}));
            });
            if (!landed.empty()) {
                features.set("bonus_data", Value::record({{"highlightBoneSymbol", landed}}));
                answer.edit("scroll_message").set("0", spin.told);
            }
        }
        answer.set("feature_data", features);
    }
    void tellSeat(const Seat& seat, Value& answer) const override {
        auto meter = Value::record({{"feature_pending_count", spinsIn(seat)}});
        if (spinsIn(seat) == _most) meter.set("bonus_data", Value::record({{"free_spins_msg", fullMeter}}));
        answer.set("go_wild_bonus_data", meter);
    }

private:
    static constexpr auto fullMeter = "Maximum FREE SPINS Reached";

    void land(Spin& spin, const SlotMachine::Stops& stops) const override {
        auto board = machine().board(stops);
        if (spin.isFree()) {
            for (auto left = _wilds; left > 0; --left) {
                auto& place = board[spin.dice.below(machine().reelCount())][spin.dice.below(machine().rowCount())];
                if (machine().symbol(place).kind == SlotMachine::Kind::normal) place = _wild;
            }
            pay(spin, stops, board);
            return;
        }
        std::int64_t landed = 0;
        machine().eachPlace(board, _collects, [&](std::size_t, int) { ++landed; });
        if (landed > 0) {
            auto& meters = spin.seat.meters;
            landed = std::clamp<std::int64_t>(_most - spinsIn(spin.seat), 0, landed);
            meters.set("spins", whole(meters["spins"]) + landed);
            meters.set("worth", whole(meters["worth"]) + landed * spin.bet.total());
            spin.told = spinsIn(spin.seat) == _most
                            ? fullMeter
                            : fmt::format("YOU WON {} FREE SPIN{}", landed, landed == 1 ? "" : "S");
        }
        Rules::land(spin, stops);
    }

    std::int64_t spinsIn(const Seat& seat) const { return _begins + whole(seat.meters["spins"]); }

    /// {reel: {row: symbol}} for all that is not as the reels stopped.
    Value converted(const Landing& landing) const {
        auto reels = Value::record();
        auto stopped = machine().board(landing.stops);
        machine().eachPlace(landing.board, _wild, [&](std::size_t reel, int row) {
            if (stopped[reel][static_cast<std::size_t>(row)] == _wild) return;
            auto& rows = reels.edit(std::to_string(reel));
            if (rows.isMissing()) rows = Value::record();
            rows.set(std::to_string(row), machine().symbol(_wild).id);
        });
        return reels;
    }

    const SlotMachine::SymbolIndex _collects = symbolOf("collects");
    const SlotMachine::SymbolIndex _wild = machine().wild();
    const std::int64_t _begins = numberOf("begins"), _most = numberOf("most"), _wilds = numberOf("wilds");
};
} // namespace

/// A spin in the meter is worth the bet with which it was won, so that nobody collects with small bets and plays with
/// large ones.
void meterSpins(BonusDeal& deal) {
    auto begins = whole(deal.rules["begins"]), collected = whole(deal.meters["spins"]);
    auto all = begins + collected;
    auto worth = (begins * deal.bet.total() + whole(deal.meters["worth"])) / std::max<std::int64_t>(all, 1);
    deal.stake(worth);
    deal.meters = Value::record();
    deal.giveFreeSpins(deal.settings.has("spins") ? deal.number("spins") : all);
}

std::unique_ptr<Rules> freeSpinMeter(const Value& machine, std::string_view source) {
    return std::make_unique<FreeSpinMeter>(machine, source);
}

} // namespace zumo::server
