/*
 * Runs the puzzle popups of a season, whose tiles are paid for with hearts and which pay a jackpot
 * once whole. Each picture keeps its state in its popup's history: the turn of the season, the
 * tiles taken, the jackpot noted as "won" with the last tile, and "jackpot" once that is
 * collected. Pictures reads the saved states of them all to tell which one is the present one.
 * Showing and answering both call beginTurn first, which moves an uncollected jackpot into what is
 * owed and starts an empty state.
 */
#include "server/operator/Pictures.h"

#include "server/core/Call.h"
#include "server/operator/Popups.h"

namespace zumo::server {

namespace {
constexpr std::size_t places = 3; ///< that the drawing has for buttons to pictures

bool isOfThisTurn(const Call& call, const PopupHistory& history) {
    return whole(history.state["season"]) == seasonNow(call);
}

Value stateNow(const Call& call, const PopupHistory& history) {
    // A state from an earlier turn reads as empty, so old pictures do not count as whole in this
    // one.
    return isOfThisTurn(call, history) ? history.state : Value::record();
}

// Indexes count from 0 and the keys in "taken" from 1: piece 0 is stored as "1".
bool isLifted(const Value& state, std::size_t piece) { return state["taken"].has(std::to_string(piece + 1)); }

/// A picture that he has made whole stays so, whatever tiles a newer pack puts on it.
bool isWholeIn(const Value& state, const Value& popup) {
    if (truthy(state["jackpot"]) || state.has("won")) return true;
    std::size_t lifted = 0;
    auto& pieces = popup["puzzle"]["pieces"];
    while (lifted < pieces.size() && isLifted(state, lifted)) ++lifted;
    // A picture without pieces is not whole, or its jackpot would be free.
    return lifted > 0 && lifted == pieces.size();
}

/// Coins that wait behind the whole picture until he collects them. They were noted with the last tile; earlier
/// versions did not.
std::int64_t jackpotIn(const Value& state, const Value& popup) {
    if (truthy(state["jackpot"]) || !isWholeIn(state, popup)) return 0;
    return whole(state.has("won") ? state["won"] : popup["puzzle"]["jackpot"]);
}

std::int64_t takeJackpot(const Value& popup, PopupHistory& history) {
    // The coins are read before the flag is set, because jackpotIn gives 0 from then on. That is
    // also why asking twice pays once.
    const auto coins = jackpotIn(history.state, popup);
    if (isWholeIn(history.state, popup)) history.state.set("jackpot", true);
    return coins;
}

/// What he had won in an earlier turn, and never collected, comes with the popup.
void beginTurn(const Call& call, const Value& popup, PopupHistory& history) {
    if (isOfThisTurn(call, history)) return;
    // Must come before the state is replaced, which forgets the jackpot.
    history.owed += jackpotIn(history.state, popup);
    history.state = Value::record({{"season", seasonNow(call)}, {"taken", Value::record()}});
}
} // namespace

Pictures::Pictures(const Call& call) {
    for (auto* popup : gamePopups(call, "puzzle"))
        _pictures.push_back({popup, stateNow(call, call.services.popups.of(call.player.id, text((*popup)["id"])))});
}

bool Pictures::isWhole(std::size_t index) const { return isWholeIn(_pictures[index].state, popup(index)); }

bool Pictures::isOpen(const Value& popup) const {
    // Compares addresses, not ids: a copy of a popup would not be found, and would count as
    // closed.
    auto found = std::ranges::find(_pictures, &popup, &Picture::popup);
    return found != _pictures.end() && isOpen(static_cast<std::size_t>(found - _pictures.begin()));
}

// The first picture that is not whole, or the last one if all are. With three pictures and the
// first whole it is index 1. It gives 0 for no pictures too, so the size has to be checked before
// the index is used.
std::size_t Pictures::present() const {
    std::size_t index = 0;
    while (index + 1 < size() && isWhole(index)) ++index;
    return index;
}

std::int64_t Pictures::cheapestTile() const {
    if (isAllWhole()) return 0;
    auto& [popup, state] = _pictures[present()];
    // 0 stands for no price found yet. With tiles at 5, 3 and 8 hearts and the second one lifted,
    // the result is 5.
    std::int64_t cheapest = 0;
    auto& pieces = (*popup)["puzzle"]["pieces"];
    for (std::size_t i = 0; i < pieces.size(); ++i)
        if (auto price = whole(pieces[i]["hearts"]); !isLifted(state, i) && (cheapest == 0 || price < cheapest))
            cheapest = price;
    return cheapest;
}

namespace {
/// A button for each picture, and one that is not seen for each place without.
void addButtons(const Pictures& pictures, const Value& shown, Value& actions) {
    enum Status { closed, onView, open, unused = 4 };
    // Pictures beyond the usual places still get their button. With two pictures, the third button
    // keeps the status unused and has neither text nor value.
    for (std::size_t i = 0; i < std::max(places, pictures.size()); ++i) {
        auto button = Value::record({{"type", "PUZZLE_BUTTON"}, {"status", int{unused}}});
        if (i < pictures.size()) {
            auto& id = pictures.popup(i)["id"];
            button.set("status", int{looselyEqual(id, shown["id"]) ? onView : pictures.isOpen(i) ? open : closed});
            button.set("text", std::to_string(i + 1));
            button.set("value", id);
            button.set("popup_id", id);
        }
        actions.push(button);
    }
}

std::string whatFollows(const Call& call, const Value& popup, const Pictures& pictures) {
    if (!pictures.isAllWhole()) return fmt::format("Picture {} is waiting for you.", pictures.present() + 1);
    auto days = daysToNextTurn(call, popup);
    return fmt::format("All the pictures are complete! Hearts return in {} day{}.", days, days == 1 ? "" : "s");
}

void showPuzzle(Call& call, const Value& popup, PopupHistory& history, Value& content) {
    beginTurn(call, popup, history);
    auto& puzzle = popup["puzzle"];
    // Once whole, each piece is shown as lifted, even one that is not in "taken".
    const bool isWhole = isWholeIn(history.state, popup);
    auto others = Value::list();
    for (std::size_t i = 0; i < puzzle["pieces"].size(); ++i) {
        auto& piece = puzzle["pieces"][i];
        auto action = Value::record({{"type", "PUZZLE"},
                                     {"value", i + 1},
                                     {"status", isWhole || isLifted(history.state, i) ? 1 : 0},
                                     {"hearts", piece["hearts"]},
                                     {"reward", piece["reward"]},
                                     {"text", piece["text"]}});
        if (i == 0)
            content.set("action", action);
        else
            others.push(action);
    }
    // This reads the saved history and not the one at hand. The two agree even if beginTurn has
    // just reset the latter, since stateNow treats an old turn as empty.
    const Pictures pictures(call);
    addButtons(pictures, popup, others);
    const auto jackpot = jackpotIn(history.state, popup);
    // Coins that wait are shown as they were noted, which may differ from the jackpot that the
    // popup has now.
    others.push(
        Value::record({{"type", "COINS_AWARDED"}, {"value", jackpot > 0 ? Value(jackpot) : puzzle["jackpot"]}}));
    others.push(Value::record({{"type", "NONE"}, {"value", "back"}}));
    content.set("other_action", others);
    content.set("hearts_earned", call.services.popups.collected(call.player.id).hearts);
    const bool isCollected = truthy(history.state["jackpot"]);
    // Completed means collected here: a whole picture whose coins still wait has 0 and no message.
    content.set("is_completed", isCollected ? 1 : 0);
    if (isCollected) content.set("message", text(puzzle["whole"]) + "\n" + whatFollows(call, popup, pictures));
}

void liftTile(Call& call, const Value& popup, PopupHistory& history) {
    auto& puzzle = popup["puzzle"];
    const auto number = whole(call.request["value"]);
    if (number < 1 || number > static_cast<std::int64_t>(puzzle["pieces"].size()))
        throw Refusal(Refusal::badRequest, "there is no such piece");
    const auto index = static_cast<std::size_t>(number - 1);
    // A piece already taken is refused before any hearts are touched, so it cannot be paid for or
    // rewarded twice.
    if (isLifted(history.state, index) || !Pictures(call).isOpen(popup))
        throw Refusal(Refusal::notAllowed, "this piece is not for him");
    auto& piece = puzzle["pieces"][index];
    auto collected = call.services.popups.collected(call.player.id);
    // Only the loaded balance goes down at first. With 4 hearts and a price of 5 it becomes -1,
    // and the refusal leaves what is stored as it was.
    collected.hearts -= whole(piece["hearts"]);
    if (collected.hearts < 0) throw Refusal(Refusal::tooPoor, "it takes more hearts");
    call.services.popups.save(call.player.id, collected);
    call.player.coins += whole(piece["reward"]);
    history.state.edit("taken").set(std::to_string(number), true);
    // Comes after the piece is entered, or the last tile would not be seen. It fixes the amount,
    // so a later change of the popup's jackpot does not alter what he has won.
    if (isWholeIn(history.state, popup)) history.state.set("won", puzzle["jackpot"]);
}

/// A piece that he can pay, or the coins for all of them.
Value answerPuzzle(Call& call, const Value& popup, PopupHistory& history) {
    // A request that arrives after the season has turned works on the new, empty state, and a
    // jackpot left from before is added to what is owed.
    beginTurn(call, popup, history);
    auto& misc = call.request["misc_data"];
    if (misc.has("puzzle_award"))
        call.player.coins += takeJackpot(popup, history);
    else if (misc.has("puzzle"))
        liftTile(call, popup, history);
    return Value::list();
}
} // namespace

// Pays what can no longer be collected in the popup: he leaves, the turn is over, or the popup is
// no longer among the puzzles. Otherwise it gives 0 and changes nothing. An amount noted as "won"
// is found even if the popup itself is gone. The history is marked as collected, and the caller
// must save it or the coins could be taken again.
std::int64_t takeLostJackpot(const Call& call, std::string_view id, PopupHistory& history, bool leaves) {
    auto isIt = [&](auto* popup) { return text((*popup)["id"]) == id; };
    if (!leaves && isOfThisTurn(call, history) && std::ranges::any_of(gamePopups(call, "puzzle"), isIt)) return 0;
    return takeJackpot(popupNamed(call, id), history);
}

const PopupGame puzzleGame{"puzzle", showPuzzle, answerPuzzle};

} // namespace zumo::server
