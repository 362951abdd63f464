/*
 * Runs two popup screens over art and a record: cards of which one is chosen and then played, and
 * a picture whose pieces the player pays to remove with hearts. In both, build() reads the
 * statuses, sets the clips to match and binds the presses. From then on the screen goes by its own
 * fields, such as _active and _left, and reaches the server through popup().
 */
#include "runtime/motion/Tween.h"
#include "runtime/vector/Stage.h"
#include "runtime/vector/TextField.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/Formats.h"
#include "slots/operator/PopupScreens.h"
#include "slots/operator/Sounds.h"

namespace zumo {

void ChallengesScreen::build() {
    for (auto& button : buttonsFor("CHALLENGE")) {
        auto index = _cards.size();
        _cards.push_back({button});
        // The first active card wins; a later one does not replace it.
        if (_cards.back().status() == active && !_active) _active = index;
        if (auto* number = button.clip->find<vec::TextField>("shieldNo")) number->setText(std::to_string(index + 1));
        onPress(*button.clip, [this, index] { press(index); });
    }
    // Asked when no card is active: the first that is neither locked nor completed takes its
    // place.
    auto isOpen = [](auto& card) { return card.status() != locked && card.status() != completed; };
    if (auto first = std::ranges::find_if(_cards, isOpen); !_active && first != _cards.end())
        _active = static_cast<std::size_t>(first - _cards.begin());
    if (_active) _chosen = _cards[*_active].action;
    _play = popup().button("play_btn", [this] { play(); });
    if (_play && !_active) _play->selectedMode();
    // Waits until _active is settled, since show() compares each card with it.
    for (auto& card : _cards) show(card, false);
    auto recent =
        std::ranges::find_if(_cards, [](auto& card) { return whole(card.action["recently_completed"]) == 1; });
    const bool hasNews = recent != _cards.end();
    if (hasNews) popup().playSound(sound::REWARD);
    // An active card speaks before one that was just completed. With neither, the words are those
    // of the first card.
    describe(_active || !hasNews ? _cards[_active.value_or(0)] : *recent);
    announceUnlocked();
}

void ChallengesScreen::show(const Card& card, bool gently) {
    static constexpr const char* resting[] = {"lock", "select", "resume", "resume", "complete"};
    // A completed card keeps its own look even when it is the one pressed last.
    bool isActive = _active && _cards[*_active].clip == card.clip && card.status() != completed;
    const std::string_view label = isActive ? "active" : resting[std::clamp<int>(card.status(), locked, completed)];
    // press() runs this for the whole row, and cards whose look does not change stop here, so they
    // do not fade in again.
    if (card.clip->currentLabel() == label) return;
    card.clip->gotoAndStop(label);
    auto* look = card.clip->find<vec::Clip>(fmt::format("{}Mc", label));
    if (!look) return;
    if (label == "select") look->gotoAndStop(look->totalFrames()); // it has opened before
    if (!gently) return;
    look->setAlpha(0);
    animate(*clock, this, look, 0.25).alpha(1);
}

void ChallengesScreen::press(std::size_t index) {
    auto& card = _cards[index];
    if (card.status() == locked) return refuse(*card.clip);
    bool canPlay = card.status() != completed;
    _active = index;
    // A completed card can be pressed to read its words, but _chosen stays with the card before
    // it.
    if (canPlay) _chosen = card.action;
    for (auto& each : _cards) show(each, true);
    describe(card);
    if (_play) canPlay ? _play->resetMode() : _play->selectedMode();
    popup().playSound(canPlay ? sound::CHALLENGE_CHOSEN : sound::POPUP_PRESSED);
}

void ChallengesScreen::describe(const Card& card) {
    auto* texts = part<vec::Sprite>("text1_mc");
    // An entry named "title" goes into the field "title_txt"; entries without a field are passed
    // over.
    for (auto& [name, value] : card.action["other_text"].members())
        if (auto* field = texts ? texts->find<vec::TextField>(name + "_txt") : nullptr) field->setHtml(text(value));
}

/// What the player has not seen open yet opens before his eyes, once.
void ChallengesScreen::announceUnlocked() {
    auto unlocked = std::ranges::count_if(_cards, [](auto& card) { return card.status() != locked; });
    if (unlocked <= whole(record()["unlocked_count"])) return;
    // Counts on cards being unlocked in order: with three unlocked and a stored count of two, the
    // newest is at index 2.
    auto& newest = _cards[static_cast<std::size_t>(unlocked) - 1];
    if (auto* look = newest.clip->find<vec::Clip>("selectMc")) {
        look->setLooping(false);
        look->gotoAndPlay(1);
    }
    popup().playSound(sound::CHALLENGE_OPENS, "challengeActive");
    popup().report(nullptr, Value::record({{"unlocked_count", unlocked}}));
}

void ChallengesScreen::play() {
    popup().track("CH_START", _chosen["value"]);
    popup().choose(_chosen);
}

void PuzzleScreen::build() {
    _hearts = whole(record()["hearts_earned"]);
    bool wasFinished = whole(record()["is_completed"]) == 1;
    for (auto& button : buttonsFor("PUZZLE_BUTTON")) addButton(*button.clip, button.action);
    const auto pieces = buttonsFor("PUZZLE");
    for (auto& [clip, action, place] : pieces) {
        // A finished picture shows no pieces, whatever their own statuses say. _left counts those
        // that are shown and so decides when the end comes.
        bool isThere = whole(action["status"]) == 0 && !wasFinished;
        clip->setVisible(isThere);
        if (auto* price = clip->find<vec::TextField>("hearts_txt")) price->setText(text(action["hearts"]));
        if (!isThere) continue;
        ++_left;
        onPress(*clip, [this, clip = clip, piece = action] { press(*clip, piece); });
    }
    popup().write("text1_tf", formatUint(_hearts));
    popup().button("play_btn", [this] { leave(); });
    tell(text(record()["message"]));
    // With no pieces in the record, nothing left does not mean finished.
    if (_left == 0 && !pieces.empty()) finish("");
}

/// To another picture of the season.
void PuzzleScreen::addButton(vec::Clip& clip, const Value& action) {
    enum Status { closed, onView, open, unused = 4 };
    // Indexed by the status after it is clamped to 0 to 4. Status 3 has no name here: it shows
    // frame 4 without a number, while 4 hides the clip.
    constexpr int frames[] = {3, 1, 2, 4, 4};
    auto status = std::clamp<std::int64_t>(whole(action["status"]), closed, unused);
    clip.gotoAndStop(frames[status]);
    clip.setVisible(status != unused);
    if (auto* number = clip.find<vec::TextField>("num_txt"); number && (status == closed || status == open))
        number->setText(text(action["text"]));
    if (status == open) onPress(clip, [this, action] { popup().choose(action); });
}

void PuzzleScreen::press(vec::Clip& clip, const Value& piece) {
    auto price = whole(piece["hearts"]);
    if (_hearts < price) {
        refuse(clip);
        tell(text(record()["insufficient_message"]));
        // Set after tell(), which cancels the message that is waiting. The usual message returns
        // in four seconds unless something else is told first.
        _message = clock->after(4, this, [this] { tell(text(record()["message"])); });
        return;
    }
    // Taken off without waiting for the server, so the next press is judged by what remains: 12
    // hearts less a price of 5 leave 7.
    _hearts -= price;
    popup().write("text1_tf", formatUint(_hearts));
    popup().playSound(sound::POPUP_PRESSED);
    // The piece stays visible while it fades, and a second press in that second would be paid for
    // again.
    clip.setMouseEnabled(false);
    auto reward = whole(piece["reward"]);
    popup().report(piece["value"], Value::record({{"puzzle", 1}}), reward);
    if (reward > 0) popup().track("VAL_PZL_WIN", reward);
    tell(text(piece["text"]));
    --_left;
    // The end waits for the fade, though _left has fallen already. When the last two pieces are
    // pressed quickly, both fades find _left at 0, and _isFinished lets the first one finish
    // alone.
    animate(*clock, this, &clip, 1).alpha(0).onEnd([this, clip = Ref(&clip), last = text(piece["text"])] {
        clip->setVisible(false);
        if (_left == 0 && !_isFinished) finish(last);
    });
}

void PuzzleScreen::tell(const std::string& message) {
    if (auto waiting = std::exchange(_message, nullptr)) waiting->cancel();
    if (auto* field = part<vec::TextField>("text2_tf")) field->setHtml(message);
}

void PuzzleScreen::finish(const std::string& last) {
    _isFinished = true;
    // With the cross gone, play_btn leads on through leave(), where the jackpot is reported.
    if (auto* cross = part("cross_btn")) cross->setVisible(false);
    auto* ground = part<vec::Sprite>("eventBg_mc");
    if (auto* end = ground ? ground->find<vec::Clip>("anim_mc") : nullptr) {
        end->setLooping(false);
        end->gotoAndPlay(2);
    }
    // A picture completed on an earlier visit gets its usual message; one completed now gets the
    // last piece's words and then those of the jackpot.
    bool isNew = whole(record()["is_completed"]) == 0;
    tell(isNew ? last + "\n\n" + text(record()["jackpot_message"]) : text(record()["message"]));
}

Value PuzzleScreen::other(std::string_view type) const {
    for (auto& action : entriesOf(record()["other_action"]))
        if (text(action["type"]) == type) return action;
    return {};
}

// There are three ways out. An unfinished picture just closes, one finished earlier goes back by
// its "NONE" action or leaves, and one finished now reports its jackpot and asks to be shown
// again.
void PuzzleScreen::leave() {
    if (!_isFinished) return popup().close();
    if (whole(record()["is_completed"]) == 1) {
        auto back = other("NONE");
        return present(back) ? popup().choose(back, Value::record({{"back", 1}})) : popup().leave();
    }
    auto jackpot = whole(other("COINS_AWARDED")["value"]);
    if (jackpot > 0) popup().track("VAL_JP_WIN", jackpot);
    popup().report(record()["popup_id"], Value::record({{"puzzle_award", 1}}), jackpot);
    popup().showAgain(); // the whole picture
    popup().close();
}

} // namespace zumo
