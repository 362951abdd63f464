#include "server/store/Replays.h"

#include "server/machine/BonusGames.h"
#include "server/room/Rooms.h"
#include "server/room/Seats.h"
#include "server/store/Catalogue.h"

namespace zumo::server {

Replays::Replays(Database& database) : _database(database) {
    _database.run("CREATE TABLE IF NOT EXISTS replays (player TEXT, room TEXT, bonus TEXT, bet INTEGER, lines INTEGER, "
                  "chosen INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (player, room)) WITHOUT ROWID");
    if (_database.run("PRAGMA table_info(replays)").size() <= 6) {
        _database.run("ALTER TABLE replays ADD COLUMN won INTEGER NOT NULL DEFAULT 0");
        _database.run("ALTER TABLE replays ADD COLUMN spins INTEGER NOT NULL DEFAULT 0");
    }
    const bool isNew = _database.run("PRAGMA table_info(chosen_replays)").empty();
    if (!isNew && _database.run("SELECT 1 FROM pragma_index_list('chosen_replays') WHERE origin = 'u'").empty()) {
        // Earlier versions have kept those that had served.
        _database.run("DELETE FROM chosen_replays WHERE number <= 0");
        return;
    }
    Database::Transaction transaction(_database);
    if (!isNew) _database.run("ALTER TABLE chosen_replays RENAME TO older_replays");
    _database.run("CREATE TABLE chosen_replays (number INTEGER PRIMARY KEY, player TEXT, room TEXT, bonus TEXT, "
                  "bet INTEGER, lines INTEGER, won INTEGER, spins INTEGER)");
    _database.run("CREATE INDEX chosen_replays_by_player ON chosen_replays (player)");
    // Earlier versions have kept one choice of each game, or have marked the last one until the next game was over
    // there.
    _database.run(fmt::format("INSERT INTO chosen_replays (player, room, bonus, bet, lines, won, spins) "
                              "SELECT player, room, bonus, bet, lines, won, spins FROM {}",
                              isNew ? "replays WHERE chosen = 1" : "older_replays ORDER BY number"));
    if (!isNew) _database.run("DROP TABLE older_replays");
    transaction.commit();
}

namespace {
constexpr const char* columns = "room AS room_id, bonus AS bonus_game_id, bet AS bet_per_line, lines, won, spins";

Value firstOf(const std::vector<Value>& rows) { return rows.empty() ? Value() : rows.front(); }
} // namespace

Value Replays::of(const PlayerId& player, std::string_view room) const {
    return firstOf(
        _database.run(fmt::format("SELECT {} FROM replays WHERE player = ? AND room = ?", columns), {player, room}));
}

void Replays::note(const Player& player, std::string_view room, const Value& bonus) {
    _database.run("INSERT OR REPLACE INTO replays (player, room, bonus, bet, lines, won, spins) "
                  "VALUES (?, ?, ?, ?, ?, ?, ?)",
                  {player.id, room, bonus["bonus_game_id"], bonus["bet_per_line"], bonus["lines"],
                   whole(bonus["current_win"]) + whole(bonus["feature_earnings"]), player.spins});
}

void Replays::choose(const PlayerId& player, std::string_view room) {
    constexpr int mostChosen = 50;
    _database.run("INSERT INTO chosen_replays (player, room, bonus, bet, lines, won, spins) "
                  "SELECT player, room, bonus, bet, lines, won, spins FROM replays WHERE player = ? AND room = ?",
                  {player, room});
    _database.run("DELETE FROM chosen_replays WHERE number IN "
                  "(SELECT number FROM chosen_replays WHERE player = ? ORDER BY number DESC LIMIT -1 OFFSET ?)",
                  {player, mostChosen});
}

Value Replays::takeChosen(const PlayerId& player, const Value& said) {
    const auto chosen =
        said.isRecord() ? bestOf(player, text(said["room_id"]), text(said["bonus_game_id"])) : lastChosen(player);
    if (!chosen.isMissing()) _database.run("DELETE FROM chosen_replays WHERE number = ?", {chosen["number"]});
    return chosen;
}

Value Replays::lastChosen(const PlayerId& player) const {
    return firstOf(_database.run(
        fmt::format("SELECT number, {} FROM chosen_replays WHERE player = ? ORDER BY number DESC LIMIT 1", columns),
        {player}));
}

/// Some are chosen and never paid for, and a choice may never arrive: then it is the last one that he has ended there.
Value Replays::bestOf(const PlayerId& player, const std::string& room, const std::string& bonus) const {
    return firstOf(_database.run(fmt::format("SELECT number, {0} FROM chosen_replays "
                                             "WHERE player = ?1 AND room = ?2 AND bonus = ?3 "
                                             "UNION ALL SELECT 0, {0} FROM replays "
                                             "WHERE player = ?1 AND room = ?2 AND bonus = ?3 "
                                             "ORDER BY bet_per_line DESC, number DESC LIMIT 1",
                                             columns),
                                 {player, room, bonus}));
}

void Replays::takeOver(const PlayerId& guest, const PlayerId& account) {
    for (auto* table : {"replays", "chosen_replays"})
        _database.run(fmt::format("UPDATE OR REPLACE {} SET player = ? WHERE player = ?", table), {account, guest});
}

double Replays::averageOf(const Room& room, const std::string& bonusGame) {
    auto [known, isNew] = _averages.try_emplace({room.id, bonusGame});
    if (isNew) known->second = room.rules->averageOf(bonusGame);
    return known->second;
}

namespace {
/// The room in which such a game can be dealt, or null.
const Room* roomFor(const Services& services, const Value& last) {
    auto* room = services.content.room(text(last["room_id"]));
    return room && room->settings["bonus_games"].has(text(last["bonus_game_id"])) ? room : nullptr;
}

double averageOf(const Services& services, const Value& last) {
    auto* room = roomFor(services, last);
    return room ? services.replays.averageOf(*room, text(last["bonus_game_id"])) : betsOfAGame;
}

/// That of the last one, as long as the game is worth no more than his money buys at best in the store: high rollers
/// stake far more.
Bet betOfReplay(const Services& services, const Value& last, double dollars) {
    const auto lines = std::max<std::int64_t>(whole(last["lines"]), 1);
    const auto coins = static_cast<double>(services.catalogue.mostCoinsFor(dollars));
    const auto most = static_cast<std::int64_t>(coins / averageOf(services, last)) / lines;
    return {std::clamp<std::int64_t>(whole(last["bet_per_line"]), 0, std::max<std::int64_t>(most, 1)),
            static_cast<int>(lines)};
}

/// What the call's bonus may be bought again for. Whose bet was higher than that of the next one hears it before.
Value getBonusReplayParams(Call& call) {
    auto& services = call.services;
    auto& asked = call.request["bonus_pending_data"];
    auto known = services.replays.of(call.player.id, text(asked["room_id"]));
    if (known.isMissing() || !looselyEqual(known["bonus_game_id"], asked["bonus_game_id"]))
        throw Refusal(Refusal::notAllowed, "he has not played this game");
    const auto pack = services.catalogue.replayPack();
    const auto bet = betOfReplay(services, known, number(pack["dollar_value"], 0));
    return Value::record({{"coinpack", pack},
                          {"message_id", bet.perLine < whole(known["bet_per_line"]) ? "206" : "205"},
                          {"total_bet", bet.total()}});
}

Value initiateBonusGamePurchase(Call& call) {
    call.services.replays.choose(call.player.id, text(call.request["bonus_pending_data"]["room_id"]));
    return true;
}
} // namespace

Value dealReplay(Call& call, const Value& chosen, const Value& pack) {
    auto& services = call.services;
    auto* room = roomFor(services, chosen);
    if (!room) return {};
    auto seat = services.seats.find(call.player.id, *room);
    // Until his next spin it all counts as one win.
    const auto won = whole(chosen["spins"]) == call.player.spins ? whole(chosen["won"]) : 0;
    auto bonus = room->rules->deal(seat, services.dice, text(chosen["bonus_game_id"]),
                                   betOfReplay(services, chosen, number(pack["dollar"], 0)), won);
    bonus.set("bought_for", services.catalogue.coinsFor(number(pack["dollar"], 0))); // if nobody can play it any more
    noteOwed(call, *room, seat, bonus);
    services.seats.save(call.player.id, *room, seat);
    return bonus;
}

/// As much as such games bring on an average at his bet, and no less than his money buys in the store.
std::int64_t worthOfReplay(const Call& call, const Value& chosen, const Value& pack) {
    const auto dollars = number(pack["dollar"], 0);
    return std::max(betOfReplay(call.services, chosen, dollars).total() * betsOfAGame,
                    call.services.catalogue.coinsFor(dollars));
}

std::span<const Api> replayCalls() {
    static constexpr Api calls[] = {{"BonusGame.getBonusReplayParams", getBonusReplayParams},
                                    {"BonusGame.initiateBonusGamePurchase", initiateBonusGamePurchase}};
    return calls;
}

} // namespace zumo::server
