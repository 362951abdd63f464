/*
 * Shows the season's tasks together with a wheel that is paid for in clovers, and answers what the
 * player does with either. The tasks are kept by Challenges in the popup's history, which the
 * caller saves. The clovers are a balance of their own, which a turn of the wheel loads, changes
 * and saves itself. An answer is either a turn or the choice of a task, never both.
 */
#include "server/core/Call.h"
#include "server/freeplays/FreePlays.h"
#include "server/operator/Challenges.h"
#include "server/operator/Popups.h"

namespace zumo::server {

namespace {
/// The tasks of the season, and the wheel that its clovers turn.
void showWheel(Call& call, const Value& popup, PopupHistory& history, Value& content) {
    Challenges tasks(call, popup, history);
    auto recent = tasks.takeRecent();
    auto others = Value::list();
    for (std::size_t i = 0; i < tasks.size(); ++i) {
        auto& task = tasks.task(i);
        auto action = Value::record({{"type", "STPATRICKS_CHALLENGE"},
                                     {"status", int{tasks.status(i)}},
                                     {"value", i + 1},
                                     {"text", task["text"]},
                                     {"reward", task["reward"]},
                                     {"progressive_text", tasks.progressOf(i)}});
        // The first task goes into "action" and the others into "other_action", in their order.
        if (i == 0)
            content.set("action", action);
        else
            others.push(action);
    }
    content.set("other_action", others);
    content.set("type", "stpatricks_data");
    content.set("clovers", call.services.popups.collected(call.player.id).clovers);
    content.set("clovers_per_spin", popup["clovers"]["per_spin"]);
    content.set("wheel_config", popup["clovers"]["wheel"]);
    // Counted from 1 like the values above, so that 0 can mean that none was completed.
    content.set("recently_completed", recent ? static_cast<std::int64_t>(*recent) + 1 : 0);
}

/// Takes the clovers and pays the prize in one: a game that dies while the wheel turns has lost nothing.
Value turnWheel(Call& call, const Value& popup) {
    auto& clovers = popup["clovers"];
    auto collected = call.services.popups.collected(call.player.id);
    // Checked before anything changes, so a refusal costs nothing. It also keeps the balance from
    // falling below zero further down.
    if (collected.clovers < whole(clovers["per_spin"])) throw Refusal(Refusal::tooPoor, "a turn takes more clovers");
    // A staged call names its slice; otherwise the dice pick one from 0 to size - 1. The client
    // was sent the same list as wheel_config, so the index fits both.
    const auto index = call.staged.has("slice") ? static_cast<std::size_t>(whole(call.staged["slice"]))
                                                : call.services.dice.below(clovers["wheel"].size());
    auto& slice = clovers["wheel"][index];
    auto type = text(slice["type"]);
    std::int64_t coins = 0, won = 0, freePlays = 0;
    const auto first = whole(slice["value"][0]);
    // Whatever is neither clovers nor free plays pays its first value as coins. That includes
    // "coins_clovers", whose second value is added as clovers below.
    if (type == "clovers")
        won = first;
    else if (type == "freeplay")
        freePlays = first;
    else
        coins = first;
    if (type == "coins_clovers") won = whole(slice["value"][1]);

    // Price and prize are settled in one step: with 12 clovers, a price of 10 and 3 won, 5 are
    // left.
    collected.clovers += won - whole(clovers["per_spin"]);
    call.services.popups.save(call.player.id, collected);
    call.player.coins += coins;
    if (freePlays > 0) call.services.freePlays.give(call.player.id, FreePlays::anywhere, freePlays);
    return Value::list({Value::record({{"spin_index", index},
                                       {"spin_type", type},
                                       {"coins_added", coins},
                                       {"clovers_added", won},
                                       {"freeplay_added", freePlays}})});
}

Value answerWheel(Call& call, const Value& popup, PopupHistory& history) {
    if (call.request["misc_data"].has("wheel_spin")) return turnWheel(call, popup);
    // The temporary object writes through to history, so the choice outlives it.
    Challenges(call, popup, history).choose(whole(call.request["value"]));
    return Value::list();
}
} // namespace

const PopupGame cloversGame{"clovers", showWheel, answerWheel};

} // namespace zumo::server
