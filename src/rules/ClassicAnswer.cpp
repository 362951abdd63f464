#include "rules/ClassicAnswer.h"

#include <algorithm>
#include <span>

namespace zumo::classic {

namespace {
/// Where a thing stands, at most one record deep. What is nowhere isn't said in that language.
struct Place {
    std::string_view newer, classic;
};
constexpr std::string_view nowhere;

/// All that isn't listed bears the same name in both.
constexpr Place loadPlaces[] = {{"user_data.coins", "coins"},
                                {"board", "machine_state"},
                                {"machine_state_stops", nowhere},
                                {"payline_template_id", nowhere},
                                {"feature_data.jackpot_pending_data", "jackpot_pending_data"}};
constexpr Place spinPlaces[] = {{"board", "display"},
                                {"feature_data.display", "sticky_positions"},
                                {"feature_data.modified_display", "modified_display"},
                                {"feature_data.wild_converstion", nowhere}, // the board shows them
                                {"feature_data.jackpot_data", "jackpot_data"},
                                {"jackpot_data.shield_multiplier", nowhere},
                                {"feature_data.go_wild_bonus_data", "go_wild_bonus_data"},
                                {"feature_data.bonus_data", "bonus_data"}};

/// Moves what stands in `from` to `to`. A record that is empty then goes as well.
void move(Value& answer, std::string_view from, std::string_view to) {
    Value moved;
    if (const auto dot = from.find('.'); dot == from.npos) {
        moved = answer[from];
        answer.erase(from);
    } else if (answer[from.substr(0, dot)].isRecord()) {
        auto& outer = answer.edit(from.substr(0, dot));
        moved = outer[from.substr(dot + 1)];
        outer.erase(from.substr(dot + 1));
        if (outer.empty()) answer.erase(from.substr(0, dot));
    }
    if (moved.isMissing() || to == nowhere) return;
    if (const auto dot = to.find('.'); dot == to.npos) {
        answer.set(to, moved);
    } else {
        auto& outer = answer.edit(to.substr(0, dot));
        if (!outer.isRecord()) outer = Value::record();
        outer.set(to.substr(dot + 1), moved);
    }
}

Value toClassic(const Value& newer, std::span<const Place> places) {
    auto answer = newer.clone();
    for (auto& place : places) move(answer, place.newer, place.classic);
    return answer;
}
Value toNewer(const Value& classic, std::span<const Place> places) {
    auto answer = classic.clone();
    for (auto& place : places)
        if (place.classic != nowhere) move(answer, place.classic, place.newer);
    return answer;
}

/// Classic reels count their places from 1, and the first spin of a player is his first. Where symbols fall, both begin
/// with 0.
void count(Value& answer, int more, bool cascades) {
    if (cascades) return;
    if (answer.has("lifetime_spin_count"))
        answer.set("lifetime_spin_count", whole(answer["lifetime_spin_count"]) + more);
    for (std::size_t reel = 0; reel < answer["stops"].size(); ++reel) {
        auto& stop = answer.edit("stops").edit(reel);
        stop = whole(stop) + more;
    }
}

/// A flag for each symbol of a board that is this one.
Value flagsOf(const Value& board, std::string_view symbol) {
    auto flags = Value::list();
    for (auto& reel : board.items()) {
        auto& rows = flags.push(Value::list());
        for (auto& shown : reel.items()) rows.push(text(shown) == symbol ? 1 : 0);
    }
    return flags;
}
/// Only what is flagged on it.
Value flagged(const Value& board, const Value& flags) {
    auto left = board.clone();
    for (std::size_t reel = 0; reel < left.size(); ++reel)
        for (std::size_t row = 0; row < left[reel].size(); ++row)
            if (whole(flags[reel][row]) != 1) left.edit(reel).edit(row) = "";
    return left;
}

/// When a room opens, no reel shows the first of these: the second lies in its place.
constexpr std::string_view hidden = "81", instead = "80";
constexpr std::size_t tiles = 7; ///< of a reel, from the beginning of its strip

void hide(Value& reels) {
    for (std::size_t reel = 0; reel < reels.size(); ++reel)
        for (std::size_t place = 0; place < std::min(tiles, reels[reel].size()); ++place)
            if (text(reels[reel][place]) == hidden) reels.edit(reel).edit(place) = instead;
}

constexpr std::string_view reelWheel = "18", quickPay = "4";
/// Those whose winning symbols hide which game it is, until the player taps one.
constexpr std::string_view hiddenGames[] = {"26", "27", "28", "35", "36", "37"};

/// Wins that open a bonus game come first, and none of them where symbols fall. What has won nothing has no list.
void arrangeWins(Value& answer, bool cascades) {
    auto wins = Value::list();
    for (auto& win : answer["wins"].items()) {
        if (!win.has("bonus_game_id") || isWheel(win) || cascades) continue;
        auto& said = wins.push(win.clone());
        if (std::ranges::find(hiddenGames, text(win["bonus_game_id"])) == std::end(hiddenGames))
            said.erase("bonus_game_id");
    }
    for (auto& win : answer["wins"].items())
        if (!win.has("bonus_game_id")) wins.push(win);
    if (wins.empty())
        answer.erase("wins");
    else
        answer.set("wins", wins);
}

/// A win names its bonus game only where the player picks it. Others begin those that are listed, the first win the
/// first one. Where symbols fall, the list alone does, and no symbol has won it.
void nameGames(Value& answer, bool cascades) {
    auto games = Value::list();
    for (auto& owed : answer["bonus_pending_data"].items())
        if (auto id = text(owed["bonus_game_id"]); !isWheel(owed) && id != quickPay) games.push(id);
    auto wins = Value::list();
    std::size_t next = 0;
    for (auto win : answer["wins"].items()) {
        const auto type = text(win["symbol_type"]);
        if (type == "BONUS" && cascades) continue;
        if (type == "QUICKPAY") win.set("bonus_game_id", quickPay);
        if (type == "BONUS" && !win.has("bonus_game_id")) {
            if (next < games.size())
                win.set("bonus_game_id", games[next++]);
            else
                win.set("symbol_type", "SCATTER"); // it has brought none
        }
        wins.push(win);
    }
    if (cascades && !games.empty())
        wins.push(Value::record({{"symbol_type", "BONUS"},
                                 {"bonus_game_id", games[0]},
                                 {"mode", "scatter"},
                                 {"count", std::max<std::size_t>(answer["winning_objects"].size(), 1) - 1}}));
    if (answer.has("wins") || !wins.empty()) answer.set("wins", wins);
}

/// Calls back with what pending bonuses say of a reel wheel, and whether it is the latest.
template<class Visit>
void eachWheel(Value& answer, Visit visit) {
    bool isLatest = true;
    for (std::size_t i = 0; i < answer["bonus_pending_data"].size(); ++i)
        if (answer["bonus_pending_data"][i]["bonus"].has("bonusWinStatus"))
            visit(answer.edit("bonus_pending_data").edit(i).edit("bonus"), std::exchange(isLatest, false));
}
} // namespace

bool isWheel(const Value& game) { return text(game["bonus_game_id"]) == reelWheel; }

Value loadFrom(const Value& newer) {
    auto answer = toClassic(newer, loadPlaces);
    answer.set("coins", text(answer["coins"]));
    return answer;
}

Value newerLoadFrom(const Value& classic) {
    auto answer = toNewer(classic, loadPlaces);
    if (auto& player = answer["user_data"]; player.isRecord())
        answer.edit("user_data").set("coins", whole(player["coins"]));
    if (answer["board"].empty()) answer.erase("board"); // his first visit
    for (auto* shown : {"reels", "board"})
        if (answer.has(shown)) hide(answer.edit(shown));
    return answer;
}

Value spinFrom(const Value& newer, std::string_view wild) {
    auto answer = toClassic(newer, spinPlaces);
    const bool cascades = answer.has("winning_objects");
    const bool hasWheel = std::ranges::any_of(answer["wins"].items(), isWheel);
    arrangeWins(answer, cascades);
    count(answer, 1, cascades);
    for (auto* flag : {"isBigWin", "isMegaWin"}) answer.set(flag, truthy(answer[flag]) ? 1 : 0);
    if (answer.has("sticky_positions")) answer.set("sticky_positions", flagsOf(answer["sticky_positions"], wild));
    // Each of the two meters of free spins looks for what has landed in a place of its own.
    if (answer.has("go_wild_bonus_data") && answer.has("bonus_data")) {
        auto& landed = answer["bonus_data"];
        answer.edit("go_wild_bonus_data")
            .set("bonus_data", Value::record({{"highlightPawSymbol", landed["highlightBoneSymbol"]},
                                              {"free_spins_msg", landed["free_spins_msg"]}}));
    }
    // One that an earlier spin has turned may still be owed, but is not to be seen again.
    eachWheel(answer, [hasWheel](Value& wheel, bool isLatest) {
        const bool hasWon = hasWheel && isLatest && text(wheel["bonusWinStatus"]) == "true";
        wheel.set("triggered", hasWon);
        wheel.set("bonusWinStatus", hasWon);
    });
    for (std::size_t step = 0; step < answer["winning_objects"].size(); ++step) {
        auto& shown = answer.edit("winning_objects").edit(step);
        move(shown, "board", "display");
        arrangeWins(shown, cascades);
    }
    return answer;
}

Value newerSpinFrom(const Value& classic, const Played& spin) {
    auto answer = classic.clone();
    if (answer["sticky_positions"].isList())
        answer.set("sticky_positions", flagged(answer["display"], answer["sticky_positions"]));
    if (answer["go_wild_bonus_data"]["bonus_data"].isRecord()) {
        auto& meter = answer.edit("go_wild_bonus_data");
        auto landed = meter["bonus_data"];
        meter.erase("bonus_data");
        move(landed, "highlightPawSymbol", "highlightBoneSymbol");
        answer.set("bonus_data", landed);
    }
    answer = toNewer(answer, spinPlaces);
    count(answer, -1, spin.cascades);
    if (spin.cascades) answer.erase("board"); // they begin with what lies on the strips
    if (!spin.isFree) nameGames(answer, spin.cascades);
    for (auto* flag : {"isBigWin", "isMegaWin"}) answer.set(flag, whole(answer[flag]) != 0);
    eachWheel(answer, [](Value& wheel, bool) {
        const bool hasWon = truthy(wheel["triggered"]) && truthy(wheel["bonusWinStatus"]);
        wheel.erase("triggered");
        wheel.set("bonusWinStatus", hasWon ? "true" : "false");
    });
    for (std::size_t step = 0; step < answer["winning_objects"].size(); ++step)
        move(answer.edit("winning_objects").edit(step), "display", "board");
    return answer;
}

} // namespace zumo::classic
