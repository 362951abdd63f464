/*
 * Turns spins into progress on tasks and into hearts, and tells the client about it under
 * `special_data`. A spin is counted in the history of each game's popup; a completed task becomes
 * a message in the `news` of Collected, which waits there until an answer may carry it. Coins of a
 * challenge are paid when its message is taken out, by `tellNext` one at a time or by
 * `payForTasks` all at once, so each message must leave the list in the same step. The helpers
 * change Collected in memory, and the public functions save it. `eventsOf` and `eventMeterText`
 * save nothing.
 */
#include "server/operator/SpecialEvents.h"

#include "server/operator/Pictures.h"
#include "server/operator/Popups.h"

namespace zumo::server {

namespace {
constexpr int secondsToRead = 5;
/// With the first heart, when nobody has told him yet what they are for.
constexpr const char* canLiftTile = "Hearts uncover a secret picture. See CHALLENGES in the lobby!";

Value entry(const char* type, const char* art, const Value& data) {
    return Value::record({{"type", type}, {"data", data}, {"asset_data", art}});
}

/// A heart comes with every so many spins, as long as there is a tile to lift.
void countHeart(const Call& call, Collected& collected, Value& told) {
    auto& popup = gamePopup(call, "puzzle");
    // Spins count only while there is a puzzle for him. At 50 spins a heart, 49 return here and
    // the 50th goes on.
    if (popup.isMissing() || ++collected.spins < whole(popup["puzzle"]["spins_for_a_heart"])) return;
    // Set back before the pictures are looked at, so the count starts anew even when no heart is
    // given.
    collected.spins = 0;
    const Pictures pictures(call);
    if (pictures.isAllWhole()) return;
    auto hearts = ++collected.hearts;
    auto data = Value::record({{"hearts_count", hearts}, {"hearts_earned", 1}, {"seconds_to_display", secondsToRead}});
    // Equal, not at least: with the cheapest tile at 3 hearts, the third heart brings the hint and
    // the fourth does not. A price of 0, when no tile is left, never matches, as he has at least
    // one heart here.
    if (hearts == pictures.cheapestTile()) data.set("text", canLiftTile);
    told.push(entry("puzzle_data", "hearts_event", data));
}

/// Counts for the task that the player follows in this game, and says which one that has completed.
template<class F>
void countTask(Call& call, std::string_view game, const CountedSpin& spin, F&& completed) {
    auto& popup = gamePopup(call, game);
    if (popup.isMissing()) return;
    auto id = text(popup["id"]);
    auto history = call.services.popups.of(call.player.id, id);
    Challenges tasks(call, popup, history);
    if (auto done = tasks.count(spin)) completed(tasks, *done);
    // Saved after every counted spin, not just after one that completes a task, so that the
    // progress in between is kept.
    call.services.popups.save(call.player.id, id, history);
}

// One spin may complete a task in both games and so leave two messages. Tasks are numbered from 0
// here and from 1 in the messages. The coins of a challenge are only noted in its message, not
// paid yet.
void countTasks(Call& call, const CountedSpin& spin, Collected& collected) {
    countTask(call, "challenges", spin, [&](auto& tasks, auto done) {
        auto& task = tasks.task(done);
        collected.news.push(entry("challenge", "special_event",
                                  Value::record({{"display_message", fmt::format("{}\n+{} coins", text(task["title"]),
                                                                                 grouped(whole(task["reward"])))},
                                                 {"coins", task["reward"]},
                                                 {"challenge_id", done + 1},
                                                 {"is_all_challenge_completed", tasks.isAllDone()},
                                                 {"challenges", tasks.list()},
                                                 {"seconds_to_display", secondsToRead}})));
    });
    countTask(call, "clovers", spin, [&](auto& tasks, auto done) {
        auto& task = tasks.task(done);
        // Clovers are his at once. Their message has no `coins`, so taking it out later pays
        // nothing more.
        collected.clovers += whole(task["reward"]);
        collected.news.push(entry("stpatricks_data", "clovers_event",
                                  Value::record({{"display_message", task["title"]},
                                                 {"earned_clovers", task["reward"]},
                                                 {"challenge_id", done + 1},
                                                 {"seconds_to_display", secondsToRead}})));
    });
}

/// One completed task an answer, so that the player sees each. The coins for it are his from now on. The balance in
/// this answer does not hold them: the client adds them when it tells the player.
void tellNext(Call& call, Collected& collected, Value& told) {
    if (collected.news.empty()) return;
    // Copied before the item is erased, since it is still changed and sent after that. The caller
    // must save `collected`, or the same message would be told and paid again.
    auto next = collected.news[0].clone();
    collected.news.eraseItem(0);
    // The total is filled in only now, because more clovers may have come while the message
    // waited.
    if (text(next["type"]) == "stpatricks_data") next.edit("data").set("clovers", collected.clovers);
    call.player.coins += whole(next["data"]["coins"]);
    told.push(next);
}
} // namespace

void countForEvents(Call& call, const CountedSpin& spin, Value& answer) {
    auto collected = call.services.popups.collected(call.player.id);
    auto told = Value::list();
    // When the pace does not count, this spin brings no progress, but messages that wait are still
    // told.
    if (call.player.pace.counts()) {
        countTasks(call, spin, collected);
        // A heart goes straight into this answer without waiting in `news`, even when free spins
        // follow.
        if (spin.isPaid) countHeart(call, collected, told);
    }
    // Comes after the counting, so that a task completed by this very spin can be told in the same
    // answer if no older message is ahead of it.
    if (!spin.goesOn) tellNext(call, collected, told);
    call.services.popups.save(call.player.id, collected);
    if (!told.empty()) answer.set("special_data", told);
}

void tellEvents(Call& call, Value& answer) {
    auto collected = call.services.popups.collected(call.player.id);
    auto told = Value::list();
    tellNext(call, collected, told);
    // Nothing was taken out, so there is nothing to save.
    if (told.empty()) return;
    call.services.popups.save(call.player.id, collected);
    answer.set("special_data", told);
}

// Messages with coins are paid and dropped without being told; the others stay for `tellNext`.
// With challenges of 500 and 800 and one clover message waiting, he gets 1300 coins and keeps one
// message.
void payForTasks(Call& call) {
    auto collected = call.services.popups.collected(call.player.id);
    auto rest = Value::list(); // clovers, which he has already
    for (auto& news : collected.news.items())
        if (auto coins = whole(news["data"]["coins"]); coins > 0)
            call.player.coins += coins;
        else
            rest.push(news);
    // The same size means that nothing was paid, and the stored row is still right.
    if (rest.size() == collected.news.size()) return;
    collected.news = rest;
    call.services.popups.save(call.player.id, collected);
}

Value eventsOf(const Call& call) {
    auto events = Value::list();
    // Works on a copy of the history that is not saved: listing the tasks counts nothing.
    auto tasksOf = [&](const Value& popup) {
        auto history = call.services.popups.of(call.player.id, text(popup["id"]));
        return Challenges(call, popup, history).list();
    };
    const auto collected = call.services.popups.collected(call.player.id);
    if (auto& popup = gamePopup(call, "challenges"); !popup.isMissing())
        events.push(entry("challenge", "special_event", tasksOf(popup)));
    if (!gamePopup(call, "puzzle").isMissing()) {
        auto data = Value::record({{"hearts_count", collected.hearts}, {"seconds_to_display", secondsToRead}});
        auto price = Pictures(call).cheapestTile();
        // Here the hint shows whenever he can afford a tile, not just when he reaches the price.
        // The price must be above 0, or it would also show with no tile left to lift.
        if (price > 0 && collected.hearts >= price) data.set("text", canLiftTile);
        events.push(entry("puzzle_data", "hearts_event", data));
    }
    if (auto& popup = gamePopup(call, "clovers"); !popup.isMissing())
        events.push(entry("stpatricks_data", "clovers_event",
                          Value::record({{"clovers", collected.clovers},
                                         {"challenges", tasksOf(popup)},
                                         {"seconds_to_display", secondsToRead}})));
    return events;
}

Value eventMeterText(Call& call) {
    auto& popup = gamePopup(call, "challenges");
    if (!popup.isMissing()) {
        auto history = call.services.popups.of(call.player.id, text(popup["id"]));
        const Challenges challenges(call, popup, history);
        // The active task is asked for only while one is left. With all done, or no such popup,
        // the line below stands in.
        if (!challenges.isAllDone()) return challenges.textOf(challenges.activeIndex());
    }
    return "New challenges are on their way!";
}

} // namespace zumo::server
