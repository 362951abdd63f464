#include "server/machine/BonusGames.h"

namespace zumo::server {

namespace {
/// What the theme says at a moment, with a figure in it.
std::string said(const BonusDeal& deal, const char* moment, const std::string& figure = "") {
    std::string line;
    const auto words = deal.settings["says"][moment];
    for (auto& word : words.items()) line += (line.empty() ? "" : " ") + text(word);
    if (auto at = line.find("{}"); at != std::string::npos) line.replace(at, 2, figure);
    return line;
}

/// The jackpot leaves the meter with the game that is played for it, so that it is won once, however many boards wait.
/// Older boards in the database have only seen it there, and take it when they are played.
void takeJackpot(BonusDeal& deal) {
    auto& record = deal.record;
    if (record.has("held_jackpot")) return;
    const auto inMeter = whole(deal.meters["jackpot"]), jackpot = std::min(whole(record["total_jackpot"]), inMeter);
    record.set("total_jackpot", jackpot);
    record.set("held_jackpot", jackpot);
    deal.meters.set("jackpot", inMeter - jackpot);
}

/// Sets the board up, for the jackpot in the meter.
void layOut(BonusDeal& deal) {
    auto& record = deal.record;
    auto& meters = deal.meters;
    // Nobody fills the column with small bets and plays with large ones. A game that he has bought needs no column.
    if (whole(meters["shields"]) >= shieldPlaces) {
        deal.stake(whole(meters["worth"]) / shieldPlaces);
        meters.set("shields", 0);
        meters.set("worth", 0);
    }

    const auto rolls = deal.number("rolls");
    record.set("total_spot", deal.number("spots"));
    record.set("attraction_positions", deal.list("sights"));
    record.set("mystery_positions", deal.list("mysteries"));
    record.set("jackpot_positions", deal.list("jackpots"));
    record.set("total_jackpot", whole(meters["jackpot"]));
    takeJackpot(deal);
    for (auto* nothingYet : {"current_position", "bonus", "total_bonus", "jackpot_win", "game_end"})
        record.set(nothingYet, 0);
    record.set("lap", 1);
    record.set("lap_bonus_multiplier", 1);
    record.set("choices_left", rolls);
    record.set("game_message", Value::list({said(deal, "start", std::to_string(rolls)), said(deal, "next"),
                                            said(deal, "rolling"), said(deal, "lap")}));
}

void advance(Value& record, std::int64_t spots) {
    auto at = whole(record["current_position"]) + spots;
    if (const auto all = whole(record["total_spot"]); at > all) {
        at -= all;
        record.set("lap", whole(record["lap"]) + 1);
        record.set("lap_bonus_multiplier", 2);
    }
    record.set("current_position", at);
}

/// The place of a spot in a list of them, or its length.
std::size_t placeIn(const Value& spots, const Value& spot) {
    return static_cast<std::size_t>(
        std::ranges::find_if(spots.items(), [&](auto& one) { return looselyEqual(one, spot); }) -
        spots.items().begin());
}

bool isIn(const Value& spots, const Value& spot) { return placeIn(spots, spot) < spots.size(); }

/// A sight pays more from the second lap on.
void visit(BonusDeal& deal, std::size_t sight) {
    const auto pays = deal.list("pays");
    const auto coins = whole(pays[std::min(sight, pays.size() - 1)]) * deal.bet.total();
    deal.record.set("actual_bonus", coins);
    deal.record.set("bonus", coins * whole(deal.record["lap_bonus_multiplier"]));
}

/// On any other spot the player turns a card.
void turnCard(BonusDeal& deal) {
    auto& record = deal.record;
    const auto spot = record["current_position"], all = record["total_bonus"], jackpot = record["total_jackpot"];
    std::string type = "coin", figure;
    if (isIn(record["jackpot_positions"], spot) && whole(jackpot) > 0) {
        type = "jackpot";
        record.set("jackpot_win", jackpot);
        record.set("total_jackpot", 0);
        record.set("held_jackpot", 0);
    } else if (isIn(record["mystery_positions"], spot)) {
        const auto cards = deal.list("cards");
        type = text(cards[deal.dice.below(cards.size())]);
        if (type == "multiply" && whole(all) == 0) type = "coin"; // there is nothing to double yet
    }

    if (type == "coin") {
        const auto finds = deal.list("finds");
        record.set("bonus", whole(finds[deal.dice.below(finds.size())]) * deal.bet.total());
    } else if (type == "multiply") {
        record.set("bonus", all);
    } else if (type == "move") {
        const auto sights = record["attraction_positions"];
        const auto here = whole(spot), spots = whole(record["total_spot"]);
        std::size_t next = 0;
        const auto away = [&](std::size_t sight) { return (whole(sights[sight]) - here + spots) % spots; };
        for (std::size_t sight = 1; sight < sights.size(); ++sight)
            if (away(sight) < away(next)) next = sight;
        record.set("move_ahead", away(next));
        advance(record, away(next));
        visit(deal, next);
    } else if (type == "collect") {
        record.set("choices_left", 0);
    }
    record.set("type", type);
    record.set("card_message", said(deal, type.c_str()));
}
} // namespace

void returnJackpot(Value& meters, Value& bonus) {
    const auto held = whole(bonus["held_jackpot"]);
    if (held == 0) return;
    meters.set("jackpot", whole(meters["jackpot"]) + held);
    bonus.set("held_jackpot", 0);
}

/// A die moves the player round a board. Sights pay; on all other spots he turns a card, which may bring coins, take
/// him on to the next sight, double all he has, win the jackpot or end the game.
///
///     bonus 20 dice-board
///         rolls 7
///         spots 24
///         sights 5 11 17 23
///         pays 4 6 8 10         in whole bets, a number for each sight
///         jackpots 12
///         mysteries 3 8 15 20   where these cards lie; elsewhere there are coins
///             and `cards coin multiply move collect`, as often as each is named
///         finds 1 2             coins, in whole bets
///         says                  a sentence for each card, and for `start`, `next`, `rolling`, `lap`, `left`
void diceBoard(BonusDeal& deal) {
    if (deal.choice.isMissing()) return layOut(deal);
    auto& record = deal.record;
    takeJackpot(deal);
    const auto die = deal.settings.has("pick") ? std::clamp<std::int64_t>(whole(deal.settings["pick"]), 1, 6)
                                               : 1 + deal.dice.below(6);
    for (auto* perRoll : {"bonus", "actual_bonus", "move_ahead"}) record.set(perRoll, 0);
    record.set("spin_result", die);
    record.set("choices_left", whole(record["choices_left"]) - 1);
    advance(record, die);
    if (const auto sight = placeIn(record["attraction_positions"], record["current_position"]);
        sight < record["attraction_positions"].size())
        visit(deal, sight);
    else
        turnCard(deal);
    record.set("total_bonus", whole(record["total_bonus"]) + whole(record["bonus"]));
    record.set("feature_earnings", whole(record["total_bonus"]) + whole(record["jackpot_win"]));
    record.set("game_end", whole(record["choices_left"]) == 0 ? 1 : 0);
    if (whole(record["choices_left"]) == 0) returnJackpot(deal.meters, record);
    const auto left = said(deal, "left", text(record["choices_left"]));
    record.set("bonus_message", left);
    record.edit("game_message").edit(0) = left; // with which the board opens again, if the game is cut off
}

} // namespace zumo::server
