#include "slots/spin/WinActions.h"

#include "slots/core/PlayerEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/room/GambleEvents.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"

#include <random>

namespace zumo {

void ActionShowSpaghetti::execute() {
    auto mode = room->model().isAllWayWinLines ? WinMode::lineAllWay : WinMode::line;
    std::vector<Ref<WinLineVO>> lines;
    std::ranges::copy_if(result().wins, std::back_inserter(lines), [&](auto& win) { return win->mode == mode; });
    if (lines.size() < 2) return actionCompleted();
    dispatch<WinEvent>(WinEvent::SHOW_SPAGHETTI, spin().machineId, lines);
    after(1, [this, lines] {
        dispatch<WinEvent>(WinEvent::HIDE_SPAGHETTI, spin().machineId, lines);
        actionCompleted();
    });
}

void ActionUpdateCoinsWon::execute() {
    auto& win = spin().win;
    auto later = stillToWin();
    if (win.coins) dispatch<CoinsEvent>(CoinsEvent::BALANCE, spin().call, *win.coins - later);
    spin().coinsUpdated = later == 0;
    dispatch<UpdateCoinsEvent>(UpdateCoinsEvent::UPDATE_COINS, spin().machineId, win.totalWin - later);
    if (win.totalWin == later) return actionCompleted();
    after(0.5, [this] { actionCompleted(); });
}

void ActionPlayWinAnimation::execute() {
    switch (spin().win.size) {
    case WinVO::Size::big: playWinSound("S_2", "win2"); return celebrate(PlayAnimEvent::BIG_WIN);
    case WinVO::Size::mega: playWinSound("S_3", "win3"); return celebrate(PlayAnimEvent::MEGA_WIN);
    case WinVO::Size::none:
        if (spin().win.totalWin > 0) playGradedWinningSound();
        actionCompleted();
    }
}

void ActionPlayWinAnimation::celebrate(std::string_view animation) {
    dispatch<PlayAnimEvent>(SlotGameEvent::PLAY_ANIM, animation, spin().win.totalWin,
                            Callback<>(this, [this] { actionCompleted(); }));
    // It takes seven seconds; what never tells its end must not keep the player.
    after(10, [this] { actionCompleted(); });
}

void ActionPlayWinAnimation::playGradedWinningSound() {
    auto& win = spin().win;
    for (auto& grade : room->model().gradedWinSounds) {
        if (static_cast<double>(win.totalWin) >= static_cast<double>(win.totalBet) * grade.multiple) continue;
        if (grade.soundIds.empty()) return;
        static thread_local std::minstd_rand random{std::random_device{}()};
        std::uniform_int_distribution<std::size_t> pick(0, grade.soundIds.size() - 1);
        return playWinSound(grade.soundIds[pick(random)], PLAY_GRADED_WIN_SOUND);
    }
}

void ActionPlayWinAnimation::playWinSound(const std::string& soundId, std::string_view channel) {
    if (soundId.empty()) return;
    music->pause();
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, std::string(channel));
    // The step may be over long before its sound: the room gives the music back.
    dispatch<SoundPlayEvent>(
        SoundPlayEvent::PLAY, soundId,
        SoundOptions{.key = std::string(channel), .finished = Callback<>(music.get(), &RoomMusic::resume)});
}

void ActionEnableGamble::execute() {
    auto& win = spin().win;
    dispatch<GambleEvent>(GambleEvent::ALLOW_GAMBLE, make<GambleTriggerVO>(win.allowToGamble ? win.totalWin : 0));
    actionCompleted();
}

void ActionPlayWinLineAnimation::execute() {
    _lines = result().lineWins;
    if (_lines.empty()) return actionCompleted();
    _wildUsed = std::ranges::any_of(result().wins, [](auto& win) { return win->wildUsed; });
    if (spin().settings->console->isAutoSpinActive) chooseHighestLinePayOnly();
    playWinLineAnimation();
}

void ActionPlayWinLineAnimation::chooseHighestLinePayOnly() {
    _lines = {*std::ranges::max_element(_lines, {}, [](auto& line) { return line->pays; })};
}

void ActionPlayWinLineAnimation::playWinLineAnimation() {
    if (_next == _lines.size()) {
        _next = 0;
        ++_round;
    }
    if (_round >= spin().settings->maxWinLineAnimationCount) {
        endAnimation();
        return actionCompleted();
    }
    auto& line = _lines[_next++];
    if (_round == 0) playWinLineSound(*line);
    dispatch<WinEvent>(WinEvent::PLAY_LINE_WIN, spin().machineId, std::vector{line});
    playExtraSymAnimation(*line, _round + 1);
}

void ActionPlayWinLineAnimation::playExtraSymAnimation(const WinLineVO&, int) {
    after(WINLINE_ANIM_DURATION, [this] { playWinLineAnimation(); });
}

void ActionPlayWinLineAnimation::playWinLineSound(const WinLineVO& line) {
    auto& symbols = room->symbols();
    auto symbol = symbols.byId.find(line.symbolId);
    std::string sound = symbol == symbols.byId.end() ? "" : symbol->second->soundId;
    if (_wildUsed && symbols.wild) sound = symbols.wild->soundId;
    if (sound.empty() || sound == _lastSound) return;
    _lastSound = sound;
    playSymbolSound(sound);
}

void ActionPlayWinLineAnimation::playSymbolSound(const std::string& soundId) {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, soundId, SoundOptions{.key = std::string(SYMBOL_WIN_SOUND)});
}

void ActionPlayWinLineAnimation::endAnimation() { dispatch<WinEvent>(WinEvent::STOP_LINE_WIN, spin().machineId); }

void ActionPlayWinLineAnimation::abortExecution() {
    endAnimation();
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, std::string(SYMBOL_WIN_SOUND));
}

void ActionAdminPopupFiveInARow::execute() {
    if (spin().answer["five_in_a_row_symbols"].size() > 0)
        dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "FIVE_IN_A_ROW", true);
    actionCompleted();
}

void ActionTriggerAutoSpin::execute() {
    auto* spin = dataIf<SpinVO>();
    bool showWin = spin && spin->settings->console->isAutoSpinActive && spin->win.totalWin > 0;
    after(showWin ? 1 : 0.2, [this] {
        dispatch<SpinEvent>(SpinEvent::TRIGGER_AUTO_SPIN, room->machines().mainMachineId());
        actionCompleted();
    });
}

} // namespace zumo
