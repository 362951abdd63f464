#include "server/machine/BonusGames.h"

namespace zumo::server {

namespace {
/// Symbols of one kind bear numbers. Each that lands fills a place of a column beside the reels, and adds so many bets
/// to a jackpot. A full column wins the game that is played for it; a jackpot that nobody wins there waits for the next
/// column.
///
///     rules shields
///         collects sign        so rare that a full column comes as often as a bonus should
///         values 1 2 3 5       in whole bets
///         plays 20             the game of a full column
///     bonus 20 dice-board
///         chance 0             other symbols never win it
class Shields final : public Rules {
public:
    using Rules::Rules;

    void tellSpin(const Spin& spin, Value& answer) const override {
        if (!spin.told.isMissing()) answer.set("feature_data", Value::record({{"jackpot_data", spin.told}}));
        if (!spin.hasStarted(_plays)) return;
        auto& wins = answer.edit("wins");
        if (std::ranges::any_of(wins.items(), [&](auto& win) { return win["bonus_game_id"] == Value(_plays); })) return;
        wins.push(Value::record({{"symbol_id", machine().symbol(_collects).id},
                                 {"symbol_type", "BONUS"},
                                 {"mode", "scatter"},
                                 {"highlight", Value::list()},
                                 {"count", shieldPlaces},
                                 {"pays", 0},
                                 {"bonus_game_id", _plays}}));
    }

    /// The column is emptied when its game is won, but the player sees it full until that has been played.
    void tellSeat(const Seat& seat, Value& answer) const override {
        const bool isDue = std::ranges::any_of(
            seat.bonuses.items(), [&](auto& bonus) { return looselyEqual(bonus["bonus_game_id"], _plays); });
        auto meter = Value::record({{"jackpot_amount", jackpotOf(seat)},
                                    {"shield_count", isDue ? shieldPlaces : whole(seat.meters["shields"])}});
        answer.set("feature_data", Value::record({{"jackpot_pending_data", meter}}));
    }

private:
    /// What waits in the meter, or on a board that is still to be played.
    static std::int64_t jackpotOf(const Seat& seat) {
        auto coins = whole(seat.meters["jackpot"]);
        for (auto& bonus : seat.bonuses.items()) coins += whole(bonus["held_jackpot"]);
        return coins;
    }

    void land(Spin& spin, const SlotMachine::Stops& stops) const override {
        auto& meters = spin.seat.meters;
        while (text(spin.wish["bonus"]) == _plays && whole(meters["shields"]) < shieldPlaces) collect(spin);

        const auto shields = whole(meters["shields"]), jackpot = jackpotOf(spin.seat);
        auto landed = Value::list();
        machine().eachPlace(machine().board(stops), _collects, [&](std::size_t reel, int row) {
            landed.push(Value::record({{"position", Value::list({reel, row})}, {"shield_bonus", collect(spin)}}));
        });
        if (!landed.empty())
            spin.told = Value::record({{"shield_multiplier", 1},
                                       {"wins", landed},
                                       {"previous_shield_count", shields},
                                       {"current_shield_count", whole(meters["shields"])},
                                       {"previous_amount", jackpot},
                                       {"current_amount", jackpotOf(spin.seat)}});

        Rules::land(spin, stops);
        // Other symbols may have won their game with the same spin. It is played first.
        if (whole(meters["shields"]) >= shieldPlaces && !spin.hasStarted(_plays)) startBonus(spin, 0, _plays);
    }

    /// Another one in the column. Its number.
    Value collect(Spin& spin) const {
        auto& meters = spin.seat.meters;
        const auto value = _values[spin.dice.below(_values.size())];
        meters.set("jackpot", whole(meters["jackpot"]) + whole(value) * spin.bet.total());
        if (const auto shields = whole(meters["shields"]); shields < shieldPlaces) {
            meters.set("shields", shields + 1);
            meters.set("worth", whole(meters["worth"]) + spin.bet.total());
        }
        return value;
    }

    const SlotMachine::SymbolIndex _collects = symbolOf("collects");
    const Value _values = settings()["values"].isList() ? settings()["values"] : Value::list({numberOf("values")});
    const std::string _plays = std::to_string(numberOf("plays"));
};
} // namespace

std::unique_ptr<Rules> shields(const Value& machine, std::string_view source) {
    return std::make_unique<Shields>(machine, source);
}

} // namespace zumo::server
