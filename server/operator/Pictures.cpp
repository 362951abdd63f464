#include "server/operator/Pictures.h"

#include "server/core/Call.h"
#include "server/operator/Popups.h"

namespace zumo::server {

namespace {
constexpr std::size_t places = 3; ///< that the drawing has for buttons to pictures

bool isOfThisTurn(const Call& call, const PopupHistory& history) {
    return whole(history.state["season"]) == seasonNow(call);
}

/// The tiles that he has lifted in this turn.
Value takenNow(const Call& call, const PopupHistory& history) {
    return isOfThisTurn(call, history) && history.state["taken"].isRecord() ? history.state["taken"] : Value::record();
}

/// What he had won in an earlier turn, and never collected, comes with the popup.
void beginTurn(const Call& call, const Value& popup, PopupHistory& history) {
    if (isOfThisTurn(call, history)) return;
    auto& puzzle = popup["puzzle"];
    if (history.state["taken"].size() == puzzle["pieces"].size() && !truthy(history.state["jackpot"]))
        history.owed += whole(puzzle["jackpot"]);
    history.state = Value::record({{"season", seasonNow(call)}, {"taken", Value::record()}});
}
} // namespace

Pictures::Pictures(const Call& call) {
    for (auto* popup : gamePopups(call, "puzzle"))
        _pictures.push_back({popup, takenNow(call, call.services.popups.of(call.player.id, text((*popup)["id"])))});
}

bool Pictures::isWhole(std::size_t index) const {
    return _pictures[index].taken.size() == popup(index)["puzzle"]["pieces"].size();
}

std::size_t Pictures::present() const {
    std::size_t index = 0;
    while (index + 1 < size() && isWhole(index)) ++index;
    return index;
}

std::int64_t Pictures::cheapestTile() const {
    if (isAllWhole()) return 0;
    auto& [popup, taken] = _pictures[present()];
    std::int64_t cheapest = 0;
    auto& pieces = (*popup)["puzzle"]["pieces"];
    for (std::size_t i = 0; i < pieces.size(); ++i)
        if (auto price = whole(pieces[i]["hearts"]);
            !taken.has(std::to_string(i + 1)) && (cheapest == 0 || price < cheapest))
            cheapest = price;
    return cheapest;
}

namespace {
/// A button for each picture, and one that is not seen for each place without.
void addButtons(const Pictures& pictures, const Value& shown, Value& actions) {
    enum Status { closed, onView, open, unused = 4 };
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
    auto& taken = history.state["taken"];
    auto others = Value::list();
    for (std::size_t i = 0; i < puzzle["pieces"].size(); ++i) {
        auto& piece = puzzle["pieces"][i];
        auto action = Value::record({{"type", "PUZZLE"},
                                     {"value", i + 1},
                                     {"status", taken.has(std::to_string(i + 1)) ? 1 : 0},
                                     {"hearts", piece["hearts"]},
                                     {"reward", piece["reward"]},
                                     {"text", piece["text"]}});
        if (i == 0)
            content.set("action", action);
        else
            others.push(action);
    }
    const Pictures pictures(call);
    addButtons(pictures, popup, others);
    others.push(Value::record({{"type", "COINS_AWARDED"}, {"value", puzzle["jackpot"]}}));
    others.push(Value::record({{"type", "NONE"}, {"value", "back"}}));
    content.set("other_action", others);
    content.set("hearts_earned", call.services.popups.collected(call.player.id).hearts);
    bool isCollected = truthy(history.state["jackpot"]);
    content.set("is_completed", isCollected ? 1 : 0);
    if (isCollected) content.set("message", text(puzzle["whole"]) + "\n" + whatFollows(call, popup, pictures));
}

/// A piece that he can pay, or the coins for all of them.
Value answerPuzzle(Call& call, const Value& popup, PopupHistory& history) {
    beginTurn(call, popup, history);
    auto& puzzle = popup["puzzle"];
    auto& misc = call.request["misc_data"];
    auto taken = history.state["taken"];
    if (misc.has("puzzle_award") && taken.size() == puzzle["pieces"].size() && !truthy(history.state["jackpot"])) {
        history.state.set("jackpot", true);
        call.player.give(whole(puzzle["jackpot"]));
    } else if (misc.has("puzzle")) {
        auto number = whole(call.request["value"]);
        auto& piece = puzzle["pieces"][static_cast<std::size_t>(std::max<std::int64_t>(number, 1) - 1)];
        auto price = whole(piece["hearts"]);
        auto collected = call.services.popups.collected(call.player.id);
        if (piece.isMissing() || taken.has(std::to_string(number)) || collected.hearts < price)
            throw Refusal(Refusal::tooPoor, "this piece is not for him");
        taken.set(std::to_string(number), true);
        history.state.set("taken", taken);
        collected.hearts -= price;
        call.services.popups.save(call.player.id, collected);
        call.player.give(whole(piece["reward"]));
    }
    return Value::list();
}
} // namespace

const PopupGame puzzleGame{"puzzle", showPuzzle, answerPuzzle};

} // namespace zumo::server
