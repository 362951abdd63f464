#pragma once

#include "slots/operator/CloverPrizes.h"
#include "slots/operator/CloverWheel.h"
#include "slots/operator/PopupScreens.h"

namespace zumo {

/// Tasks that bring clovers, and the wheel that clovers turn. The server has paid a prize before the wheel stops: here
/// the player only sees it come.
class StPatricksScreen final : public PopupScreen {
public:
    using PopupScreen::PopupScreen;
    void build() override;

private:
    enum Status { locked, unlocked, active, inProgress, completed };
    Status statusOf(std::size_t task) const { return static_cast<Status>(whole(_tasks[task]["status"])); }
    /// The first that he follows, if any.
    std::optional<std::size_t> activeTask() const;
    void showTask(std::size_t task);
    void celebrate();
    void showClovers(std::int64_t clovers);
    void next();
    void start();

    void onSwipe();
    void refuseTurn();
    void onAnswer(const ServerAnswer& answer);
    void onStopped();
    void pay(std::string_view type, std::function<void()> done);

    /// While the wheel turns, or tells something, the player has to wait.
    void setFree(bool free);
    void updateBackKey();

    std::vector<Value> _tasks;
    std::size_t _shown = 0;
    std::int64_t _clovers = 0, _price = 0;
    bool _isFree = true; ///< the player may do something
    std::optional<ServerAnswer> _prize;
    int _slice = -1; ///< that was won; -1 when the turn came to nothing
    Ref<StPatrickWheel> _wheel;
    Ref<CloverPrizes> _prizes;
    Ref<MovieclipButton> _play, _next;
};

} // namespace zumo
