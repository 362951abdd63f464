#pragma once

#include "server/operator/Popups.h"

#include <optional>

namespace zumo::server {

/// A spin, as far as tasks look at it.
struct CountedSpin {
    std::int64_t won = 0;
    bool isBig = false; ///< a big or mega win
    bool isFiveInARow = false;
    bool isPaid = false; ///< by the player
    bool goesOn = false; ///< it belongs to a bonus game or wins one: what he has completed he hears at its end
};

/// Several tasks, of which the player follows one at a time. Some are locked until he has done others.
class Challenges {
public:
    enum Status { locked, unlocked, active, inProgress, completed };

    /// Those of a popup. They begin anew with each week, or with each turn of their season, and nobody keeps what he
    /// had begun.
    Challenges(const Call& call, const Value& popup, PopupHistory& history);

    std::size_t size() const { return _tasks.size(); }
    const Value& task(std::size_t index) const { return _tasks[index]; }
    std::size_t activeIndex() const { return static_cast<std::size_t>(whole(_state["active"])); }
    bool isDone(std::size_t index) const { return _state["done"].has(std::to_string(index)); }
    bool isAllDone() const { return _state["done"].size() == size(); }
    std::size_t unlockedCount() const { return std::min(size(), _state["done"].size() + open); }
    Status status(std::size_t index) const;

    /// "12 of 25", or what unlocks it, and nothing where there is nothing to do.
    std::string progressOf(std::size_t index) const;
    std::string textOf(std::size_t index) const;

    /// Counted from 1, as the game does. Whatever is no open task changes nothing.
    void choose(std::int64_t number);
    /// Whether the present one is done with that. The next one that is open takes its place.
    std::optional<std::size_t> count(const CountedSpin& spin);
    /// The one that was completed since somebody has asked.
    std::optional<std::size_t> takeRecent();

    /// As the bars in machines show them.
    Value list() const;

private:
    static constexpr std::size_t open = 2; ///< that a player can choose from at first
    std::int64_t progress(std::size_t index) const { return whole(_state["progress"][std::to_string(index)]); }

    const Value& _tasks;
    Value& _state;
};

} // namespace zumo::server
