/*
 * Keeps a player's way through a list of tasks and shows it as a popup. All of it lives in the
 * state of the popup's history, to which a Challenges object holds a reference: the constructor
 * resets that state when a new round has begun, and a change lasts only if the caller saves the
 * history afterwards. A spin goes through count, which advances the active task, and once that is
 * done remembers it as recent and moves on to the next open one. Showing the popup uses up that
 * mark; an answer to it picks another task.
 */
#include "server/operator/Challenges.h"

#include "server/core/Call.h"

namespace zumo::server {

Challenges::Challenges(const Call& call, const Value& popup, PopupHistory& history)
    : _tasks(popup.has("clovers") ? popup["clovers"]["tasks"] : popup["challenges"]), _state(history.state) {
    // Without a season the round is the number of full periods on the clock: with a length of 100,
    // second 250 is in round 2 and second 300 begins round 3. The lower bound of 1 keeps a length
    // of zero from dividing by zero.
    auto round = popup.has("season") ? seasonNow(call)
                                     : call.services.seconds() / std::max<std::int64_t>(whole(popup["lasts"]), 1);
    if (_state.has("round") && whole(_state["round"]) == round) return;
    _state = Value::record(
        {{"round", round}, {"active", 0}, {"progress", Value::record()}, {"done", Value::record()}, {"seen", open}});
}

Challenges::Status Challenges::status(std::size_t index) const {
    // Done is asked first because the last task to be completed stays the active one, and must
    // still read as completed.
    if (isDone(index)) return completed;
    if (index >= unlockedCount()) return locked;
    if (index == activeIndex()) return active;
    return progress(index) > 0 ? inProgress : unlocked;
}

std::string Challenges::progressOf(std::size_t index) const {
    if (isDone(index)) return "";
    if (status(index) == locked) {
        // Locked means that index is at least unlockedCount(), so this unsigned difference is
        // never below 1. With 5 tasks and none done, 2 are open, and index 4 gives 4 + 1 - 2 = 3.
        const auto before = index + 1 - unlockedCount();
        return fmt::format("Complete {} more task{} to unlock", before, before == 1 ? "" : "s");
    }
    return fmt::format("{} of {}", grouped(progress(index)), grouped(whole(_tasks[index]["count"])));
}

std::string Challenges::textOf(std::size_t index) const {
    return text(_tasks[index]["text"]) + "\n" + (isDone(index) ? "Done!" : progressOf(index));
}

void Challenges::choose(std::int64_t number) {
    if (number < 1 || number > static_cast<std::int64_t>(size())) return;
    const auto index = static_cast<std::size_t>(number - 1);
    if (!isDone(index) && status(index) != locked) _state.set("active", index);
}

std::optional<std::size_t> Challenges::count(const CountedSpin& spin) {
    auto now = activeIndex();
    if (isDone(now)) return {};
    auto& task = _tasks[now];
    auto asks = text(task["asks"]);
    // What this spin adds for each kind of task; a flag adds 1 or 0. A win of 500 adds 1 to "wins"
    // and 500 to "coins". A kind that is not listed here adds nothing.
    const std::pair<std::string_view, std::int64_t> steps[] = {{"spins", 1},
                                                               {"wins", spin.won > 0},
                                                               {"coins", spin.won},
                                                               {"big-wins", spin.isBig},
                                                               {"fives", spin.isFiveInARow}};
    auto step = std::ranges::find(steps, asks, [](auto& step) { return step.first; });
    auto reached = progress(now) + (step == std::end(steps) ? 0 : step->second);
    _state.edit("progress").set(std::to_string(now), reached);
    // What goes beyond the goal is not carried over: a win of 700 at 400 of 1000 coins makes 1100
    // and completes the task, and the next one goes on from its own progress.
    if (reached < whole(task["count"])) return {};
    _state.edit("done").set(std::to_string(now), true);
    _state.set("recent", now);
    // unlockedCount() already includes the task just done: after index 0 of 5, three are open and
    // index 1 follows. If all are done, the active one stays.
    std::size_t next = 0;
    while (next < unlockedCount() && isDone(next)) ++next;
    if (next < unlockedCount()) _state.set("active", next);
    return now;
}

std::optional<std::size_t> Challenges::takeRecent() {
    if (!_state.has("recent")) return {};
    auto recent = static_cast<std::size_t>(whole(_state["recent"]));
    _state.erase("recent");
    return recent;
}

Value Challenges::list() const {
    auto list = Value::list();
    for (std::size_t i = 0; i < size(); ++i)
        list.push(Value::record({{"challenge_id", i + 1}, {"status", int{status(i)}}, {"text", textOf(i)}}));
    return list;
}

namespace {
void showChallenges(Call& call, const Value& popup, PopupHistory& history, Value& content) {
    Challenges challenges(call, popup, history);
    auto recent = challenges.takeRecent();
    auto others = Value::list();
    for (std::size_t i = 0; i < challenges.size(); ++i) {
        auto& task = challenges.task(i);
        auto action =
            Value::record({{"type", "CHALLENGE"},
                           {"value", i + 1},
                           {"status", int{challenges.status(i)}},
                           {"other_text", Value::record({{"title", task["title"]},
                                                         {"info", challenges.textOf(i)},
                                                         {"reward", grouped(whole(task["reward"])) + " coins"}})},
                           {"recently_completed", recent == i ? 1 : 0}});
        if (i == 0)
            content.set("action", action);
        else
            others.push(action);
    }
    // The popup's own further buttons go behind the tasks, and must be read before other_action is
    // replaced.
    for (auto& more : content["other_action"].items()) others.push(more);
    content.set("other_action", others);
    // The count as it was last stored, which can be lower than the present one after a task was
    // completed.
    content.set("unlocked_count", history.state["seen"]);
}

Value answerChallenges(Call& call, const Value& popup, PopupHistory& history) {
    Challenges challenges(call, popup, history);
    // The number in the request is ignored; this server stores its own count.
    if (call.request["misc_data"].has("unlocked_count"))
        history.state.set("seen", challenges.unlockedCount());
    else
        challenges.choose(whole(call.request["value"]));
    return Value::list();
}
} // namespace

const PopupGame challengesGame{"challenges", showChallenges, answerChallenges};

} // namespace zumo::server
