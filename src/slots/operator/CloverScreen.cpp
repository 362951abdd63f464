/*
 * Runs a popup with a list of tasks to page through and a wheel that is paid for in clovers. A
 * swipe starts the wheel and asks the server at the same time; onAnswer tells the wheel where to
 * stop, and onStopped then pays out the prize or gives the clovers back. setFree(false) locks the
 * player out at the start of such a sequence, and each way through it has to end in setFree(true).
 * The count of clovers is read once in build and afterwards kept up here.
 */
#include "slots/operator/CloverScreen.h"

#include "runtime/vector/TextField.h"
#include "slots/operator/Sounds.h"

namespace zumo {

void StPatricksScreen::build() {
    // The main task comes first, then the others. As it is added without condition the list is not
    // empty, which next relies on when it divides by the size.
    _tasks.push_back(record()["action"]);
    for (auto& other : record()["other_action"].items()) _tasks.push_back(other);
    _price = whole(record()["clovers_per_spin"]);
    _wheel = make<StPatrickWheel>(popup().art(), record()["wheel_config"], *clock);
    _wheel->swiped = [this] { onSwipe(); };
    _wheel->ticked = [this] { popup().playSound(sound::CLOVER_WHEEL_TICKS, "wheelTick"); };
    _wheel->stopped = [this] { onStopped(); };
    _prizes = make<CloverPrizes>(popup().art(), *clock);
    _next = popup().button("next_btn", [this] { next(); });
    _play = popup().button("st_cross_btn", [this] { start(); });
    if (auto* price = part<vec::Clip>("cloverToSpinMc")) writeOn(*price, "txt", fmt::format("{} TO SPIN", _price));
    showClovers(whole(record()["clovers"]));

    // recently_completed names a task by its value, and 0 or less means none. That task is shown
    // and celebrated; otherwise the active one opens the screen, or else the first.
    auto recent = std::ranges::find_if(_tasks, [this](auto& task) {
        auto number = whole(record()["recently_completed"]);
        return number > 0 && whole(task["value"]) == number;
    });
    if (recent == _tasks.end()) return showTask(activeTask().value_or(0));
    showTask(static_cast<std::size_t>(recent - _tasks.begin()));
    celebrate();
}

std::optional<std::size_t> StPatricksScreen::activeTask() const {
    for (std::size_t i = 0; i < _tasks.size(); ++i)
        if (statusOf(i) == active) return i;
    return {};
}

// Fills in texts, title and button for one task. The back key comes last, since it depends on the
// task in _shown.
void StPatricksScreen::showTask(std::size_t index) {
    _shown = index;
    auto& task = _tasks[index];
    auto* info = part<vec::Sprite>("challengeInfo_mc");
    if (info) {
        writeOn(*info, "challengeInfo_tf", text(task["text"]));
        writeOn(*info, "cloverReward_tf", text(task["reward"]));
        writeOn(*info, "progress_tf", text(task["progressive_text"]));
    }
    // Rows follow the order of Status; the clamp below keeps an unknown status within them.
    static constexpr struct {
        const char *title, *button;
    } words[] = {{"COMING UP", "LOCKED"},
                 {"ANOTHER TASK", "CHOOSE THIS"},
                 {"YOUR TASK", "PLAY ON"},
                 {"IN PROGRESS", "CHOOSE THIS"},
                 {"", "DONE"}};
    const auto status = std::clamp(statusOf(index), locked, completed);
    if (auto* title = part<vec::Clip>("challengeTitle_mc")) {
        // The last frame of the title is how it looks when completed; celebrate plays the way
        // there.
        title->gotoAndStop(status == completed ? title->totalFrames() : 1);
        writeOn(*title, "state_tf", words[status].title);
    }
    if (_play) {
        _play->setMessage(words[status].button);
        status == completed ? _play->selectedMode() : _play->resetMode();
    }
    updateBackKey();
}

/// He has just completed the task on view. Then comes the one that he follows now.
void StPatricksScreen::celebrate() {
    setFree(false);
    popup().playSound(sound::REWARD);
    double length = 0;
    if (auto* title = part<vec::Clip>("challengeTitle_mc")) {
        title->setLooping(false);
        title->gotoAndPlay(1);
        // At 30 frames a second, a title of 60 frames takes 2 seconds. If another task follows, 2
        // more are left to look at this one.
        length = title->totalFrames() / 30.0;
    }
    auto following = activeTask();
    // The task changes before setFree, which thus judges the back key by the new one.
    clock->after(length + (following ? 2 : 0), this, [this, following] {
        if (following) showTask(*following);
        setFree(true);
    });
}

void StPatricksScreen::showClovers(std::int64_t clovers) {
    _clovers = clovers;
    popup().write("cloverCounter_tf", std::to_string(clovers));
}

void StPatricksScreen::next() {
    popup().playSound(sound::CLOVER_TASK);
    // After the last task comes the first again: with three tasks, 2 leads to 0.
    showTask((_shown + 1) % _tasks.size());
}

void StPatricksScreen::start() {
    if (statusOf(_shown) == locked) return refuse(*part<vec::Clip>("st_cross_btn"));
    popup().track("STPATRIKS_START", _tasks[_shown]["value"]);
    popup().choose(_tasks[_shown]);
}

// The price is taken from the counter at once, before the server has answered. With 12 clovers and
// a price of 5 it shows 7, and onStopped makes it 12 again if no prize came.
void StPatricksScreen::onSwipe() {
    if (_clovers < _price) return refuseTurn();
    setFree(false);
    // What the last turn left must go first, or a failed answer would pay that prize again.
    _slice = -1;
    _prize.reset();
    // Must come before the answer, because startSpin clears the place to stop.
    _wheel->startSpin();
    showClovers(_clovers - _price);
    popup().report({}, Value::record({{"wheel_spin", "1"}}), 0, {this, &StPatricksScreen::onAnswer});
}

void StPatricksScreen::refuseTurn() {
    setFree(false);
    _wheel->showNotEnoughClover();
    auto warn = [this](bool warned) {
        if (auto* price = part<vec::Clip>("cloverToSpinMc")) price->gotoAndStop(warned ? 2 : 1);
    };
    // The warning is seen from 0.2 to 2.2 seconds, and input stays locked until it ends.
    clock->after(0.2, this, [this, warn] {
        popup().playSound(sound::CLOVER_WHEEL_REFUSES);
        warn(true);
    });
    clock->after(2.2, this, [this, warn] {
        warn(false);
        setFree(true);
    });
}

void StPatricksScreen::onAnswer(const ServerAnswer& answer) {
    auto& index = answer[0]["spin_index"];
    // A missing or impossible index leaves _slice at -1 and _prize empty, by which onStopped knows
    // that the turn failed.
    if (present(index) && whole(index) >= 0 && whole(index) < StPatrickWheel::slices) {
        _slice = static_cast<int>(whole(index));
        _prize.emplace(answer);
    }
    // Said in both cases, as the wheel turns on until it knows where to stop.
    _wheel->setStopPosition(_slice < 0 ? std::nullopt : std::optional(_slice));
}

void StPatricksScreen::onStopped() {
    if (!_prize) {
        showClovers(_clovers + _price);
        popup().thank("The wheel is stuck", "Your clovers are back. Please try again.");
        return setFree(true);
    }
    popup().playSound(sound::CLOVERS_WON, "wheel_win_sound");
    // Both callbacks are copies of one function, so the count lives outside them.
    auto open = std::make_shared<int>(2); // glow and prize, whichever ends first
    auto ended = [this, open] {
        if (--*open == 0) setFree(true);
    };
    _wheel->glowSlice(_slice, ended);
    pay(text((*_prize)[0]["spin_type"]), ended);
}

void StPatricksScreen::pay(std::string_view type, std::function<void()> done) {
    auto& prize = (*_prize)[0];
    auto clovers = whole(prize["clovers_added"]), freePlays = whole(prize["freeplay_added"]);
    // For "coins_clovers" the clovers fly first, and then pay calls itself for the coins. The type
    // is copied into a string, for the view would not outlast the flight.
    if (type == "clovers" || type == "coins_clovers")
        return _prizes->play(CloverPrizes::clovers, clovers, [this, clovers, type = std::string(type), done] {
            showClovers(_clovers + clovers);
            type == "clovers" ? done() : pay("coins", done);
        });
    if (type == "freeplay")
        return _prizes->play(CloverPrizes::freePlays, freePlays, [this, done] {
            popup().addFreePlays();
            done();
        });
    // An unknown type still has to call done, or the screen would stay locked.
    if (type != "coins" && type != "jackpot") return done(); // a newer server's
    const auto coins = whole(prize["coins_added"]);
    _prizes->play(type == "coins" ? CloverPrizes::coins : CloverPrizes::jackpot, coins, [this, coins, done] {
        if (coins > 0) {
            popup().track("STPATRICKS_WIN", coins);
            popup().reward(*_prize, coins);
        }
        done();
    });
}

// One switch for mouse, next button, wheel with its arrow, and back key. The wheel must exist by
// then.
void StPatricksScreen::setFree(bool free) {
    _isFree = free;
    popup().art().setMouseChildren(free);
    if (_next) free ? _next->resetMode() : _next->selectedMode();
    _wheel->setArrowState(free);
    updateBackKey();
}

/// Nobody leaves a turning wheel, or a task that he has just completed, by mistake.
void StPatricksScreen::updateBackKey() { popup().allowBackKey(_isFree && statusOf(_shown) != completed); }

} // namespace zumo
