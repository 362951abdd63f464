#include "server/operator/SpecialEvents.h"

#include "server/operator/Popups.h"

namespace zumo::server {

namespace {
constexpr const char* art = "special_event";

/// Three or more tasks, of which the player follows one at a time. Some are locked until he has done others.
class Challenges {
public:
    enum Status { locked, unlocked, active, inProgress, completed };

    Challenges(const Value& popup, PopupHistory& history, std::int64_t now)
        : _tasks(popup["challenges"]), _state(history.state) {
        // A new round begins with its week, and nobody keeps what he had begun.
        auto round = now / std::max<std::int64_t>(whole(popup["lasts"]), 1);
        if (_state.has("round") && whole(_state["round"]) == round) return;
        _state = Value::record({{"round", round},
                                {"active", 0},
                                {"progress", Value::record()},
                                {"done", Value::record()},
                                {"seen", open}});
    }

    std::size_t size() const { return _tasks.size(); }
    const Value& task(std::size_t index) const { return _tasks[index]; }
    std::size_t activeIndex() const { return static_cast<std::size_t>(whole(_state["active"])); }
    bool isDone(std::size_t index) const { return _state["done"].has(std::to_string(index)); }
    bool isAllDone() const { return _state["done"].size() == size(); }
    std::size_t unlockedCount() const { return std::min(size(), _state["done"].size() + open); }
    std::int64_t progress(std::size_t index) const { return whole(_state["progress"][std::to_string(index)]); }

    Status status(std::size_t index) const {
        if (isDone(index)) return completed;
        if (index >= unlockedCount()) return locked;
        if (index == activeIndex()) return active;
        return progress(index) > 0 ? inProgress : unlocked;
    }
    std::string textOf(std::size_t index) const {
        auto& task = _tasks[index];
        auto text = zumo::text(task["text"]);
        if (status(index) == locked || isDone(index)) return text;
        return fmt::format("{}\n{} of {}", text, grouped(progress(index)), grouped(whole(task["count"])));
    }

    void choose(std::int64_t index) {
        if (index >= 0 && index < static_cast<std::int64_t>(size()) && !isDone(static_cast<std::size_t>(index)) &&
            status(static_cast<std::size_t>(index)) != locked)
            _state.set("active", index);
    }
    /// Whether the present one is done with that. The next one that is open takes its place.
    std::optional<std::size_t> count(const CountedSpin& spin) {
        auto now = activeIndex();
        if (isDone(now)) return {};
        auto& task = _tasks[now];
        auto asks = text(task["asks"]);
        const std::pair<std::string_view, std::int64_t> steps[] = {{"spins", 1},
                                                                   {"wins", spin.won > 0},
                                                                   {"coins", spin.won},
                                                                   {"big-wins", spin.isBig},
                                                                   {"fives", spin.isFiveInARow}};
        auto step = std::ranges::find(steps, asks, [](auto& step) { return step.first; });
        auto reached = progress(now) + (step == std::end(steps) ? 0 : step->second);
        _state.edit("progress").set(std::to_string(now), reached);
        if (reached < whole(task["count"])) return {};
        _state.edit("done").set(std::to_string(now), true);
        _state.set("recent", now);
        std::size_t next = 0;
        while (next < unlockedCount() && isDone(next)) ++next;
        if (next < unlockedCount()) _state.set("active", next);
        return now;
    }

    /// As the bar in a machine shows them.
    Value list() const {
        auto list = Value::list();
        for (std::size_t i = 0; i < size(); ++i)
            list.push(Value::record({{"challenge_id", i + 1}, {"status", int{status(i)}}, {"text", textOf(i)}}));
        return list;
    }

private:
    static constexpr std::size_t open = 2; ///< that a player can choose from at first
    const Value& _tasks;
    Value& _state;
};

/// Hearts come with spins and buy the pieces of a picture.
std::int64_t heartsOf(const PopupHistory& history) { return whole(history.state["hearts"]); }

bool countHeart(const Value& popup, PopupHistory& history) {
    auto spins = whole(history.state["spins"]) + 1;
    bool isDue = spins >= whole(popup["puzzle"]["spins_for_a_heart"]);
    history.state.set("spins", isDue ? 0 : spins);
    if (isDue) history.state.set("hearts", heartsOf(history) + 1);
    return isDue;
}

/// Opens the history of a game that this player plays now.
template<class F>
void withGame(Call& call, std::string_view game, F&& play) {
    auto& popup = gamePopup(call, game);
    if (popup.isMissing()) return;
    auto id = text(popup["id"]);
    auto history = call.services.popups.of(call.player.id, id);
    play(popup, history);
    call.services.popups.save(call.player.id, id, history);
}

void showChallenges(Call& call, const Value& popup, PopupHistory& history, Value& content) {
    Challenges challenges(popup, history, call.services.seconds());
    auto others = Value::list();
    for (std::size_t i = 0; i < challenges.size(); ++i) {
        auto& task = challenges.task(i);
        auto recent = history.state.has("recent") && whole(history.state["recent"]) == static_cast<std::int64_t>(i);
        auto action =
            Value::record({{"type", "CHALLENGE"},
                           {"value", i + 1},
                           {"status", int{challenges.status(i)}},
                           {"other_text", Value::record({{"title", task["title"]},
                                                         {"info", challenges.textOf(i)},
                                                         {"reward", grouped(whole(task["reward"])) + " coins"}})},
                           {"recently_completed", recent ? 1 : 0}});
        if (i == 0)
            content.set("action", action);
        else
            others.push(action);
    }
    history.state.erase("recent");
    for (auto& more : content["other_action"].items()) others.push(more);
    content.set("other_action", others);
    content.set("unlocked_count", history.state["seen"]);
}

Value answerChallenges(Call& call, const Value& popup, PopupHistory& history) {
    Challenges challenges(popup, history, call.services.seconds());
    if (call.request["misc_data"].has("unlocked_count"))
        history.state.set("seen", challenges.unlockedCount());
    else
        challenges.choose(whole(call.request["value"]) - 1);
    return Value::list();
}

Value piecesTaken(const PopupHistory& history) {
    return history.state["taken"].isRecord() ? history.state["taken"] : Value::record();
}

void showPuzzle(Call&, const Value& popup, PopupHistory& history, Value& content) {
    auto& puzzle = popup["puzzle"];
    auto taken = piecesTaken(history);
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
    others.push(Value::record({{"type", "COINS_AWARDED"}, {"value", puzzle["jackpot"]}}));
    others.push(Value::record({{"type", "NONE"}, {"value", "back"}}));
    content.set("other_action", others);
    content.set("hearts_earned", heartsOf(history));
    content.set("is_completed", truthy(history.state["jackpot"]) ? 1 : 0);
}

/// A piece that he can pay, or the coins for all of them.
Value answerPuzzle(Call& call, const Value& popup, PopupHistory& history) {
    auto& puzzle = popup["puzzle"];
    auto& misc = call.request["misc_data"];
    auto taken = piecesTaken(history);
    if (misc.has("puzzle_award") && taken.size() == puzzle["pieces"].size() && !truthy(history.state["jackpot"])) {
        history.state.set("jackpot", true);
        call.player.give(whole(puzzle["jackpot"]));
    } else if (misc.has("puzzle")) {
        auto& piece =
            puzzle["pieces"][static_cast<std::size_t>(std::max<std::int64_t>(whole(call.request["value"]), 1) - 1)];
        auto price = whole(piece["hearts"]);
        auto number = text(call.request["value"]);
        if (piece.isMissing() || taken.has(number) || heartsOf(history) < price)
            throw Refusal(Refusal::tooPoor, "this piece is not for him");
        taken.set(number, true);
        history.state.set("taken", taken);
        history.state.set("hearts", heartsOf(history) - price);
        call.player.give(whole(piece["reward"]));
    }
    return Value::list();
}
} // namespace

void countForEvents(Call& call, const CountedSpin& spin, Value& answer) {
    auto news = Value::list();
    withGame(call, "puzzle", [&](auto& popup, auto& history) {
        if (!countHeart(popup, history)) return;
        auto hearts = heartsOf(history);
        news.push(Value::record(
            {{"type", "puzzle_data"},
             {"data", Value::record({{"hearts_count", hearts},
                                     {"hearts_earned", 1},
                                     {"text", fmt::format("A heart for the puzzle!\nYou have {}.", hearts)},
                                     {"seconds_to_display", 5}})},
             {"asset_data", art}}));
    });
    withGame(call, "challenges", [&](auto& popup, auto& history) {
        Challenges challenges(popup, history, call.services.seconds());
        auto done = challenges.count(spin);
        if (!done) return;
        auto& task = challenges.task(*done);
        // Not yet in the balance that this answer tells: the client adds them when it tells the player.
        call.player.give(whole(task["reward"]));
        news.push(
            Value::record({{"type", "challenge"},
                           {"data", Value::record({{"display_message", fmt::format("{}\n+{} coins", text(task["title"]),
                                                                                   grouped(whole(task["reward"])))},
                                                   {"coins", task["reward"]},
                                                   {"challenge_id", *done + 1},
                                                   {"is_all_challenge_completed", challenges.isAllDone()},
                                                   {"challenges", challenges.list()},
                                                   {"seconds_to_display", 5}})},
                           {"asset_data", art}}));
    });
    if (!news.empty()) answer.set("special_data", news);
}

Value eventsOf(const Call& call) {
    auto events = Value::list();
    auto& popup = gamePopup(call, "challenges");
    if (popup.isMissing()) return events;
    auto history = call.services.popups.of(call.player.id, text(popup["id"]));
    events.push(Value::record({{"type", "challenge"},
                               {"data", Challenges(popup, history, call.services.seconds()).list()},
                               {"asset_data", art}}));
    return events;
}

Value eventMeterText(Call& call) {
    Value meter = "New challenges are on their way!";
    withGame(call, "challenges", [&](auto& popup, auto& history) {
        Challenges challenges(popup, history, call.services.seconds());
        if (!challenges.isAllDone()) meter = challenges.textOf(challenges.activeIndex());
    });
    return meter;
}

const PopupGame challengesGame{"challenges", showChallenges, answerChallenges};
const PopupGame puzzleGame{"puzzle", showPuzzle, answerPuzzle};

} // namespace zumo::server
