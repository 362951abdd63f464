/*
 * The steps that follow once the reels stand and the wins are known: they show the lines, pay the
 * balance, play sounds and let the next spin begin. Each reads the shared spin data, tells the
 * rest of the game by events, and must call actionCompleted on every path, at once or after a
 * delay, or the flow stands still. Steps that show one board of several subtract what later boards
 * will still bring, so nothing is given away early.
 */
#include "slots/spin/WinActions.h"

#include "runtime/core/Chance.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/popups/PopupManager.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/room/GambleEvents.h"
#include "slots/room/MessageBar.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"

namespace zumo {

// Only wins of the machine's own mode are drawn, but countsAll lets the others count towards the
// two that are needed. One line and one scatter win end the step at once without it; with it, the
// single line is shown for a second.
void ActionShowSpaghetti::execute() {
    auto mode = room->model().paysAllWays() ? WinMode::lineAllWay : WinMode::line;
    std::ranges::copy_if(result().wins, std::back_inserter(_lines), [&](auto& win) { return win->mode == mode; });
    if ((countsAll ? result().wins.size() : _lines.size()) < 2) return actionCompleted();
    dispatch<WinEvent>(WinEvent::SHOW_SPAGHETTI, spin().machineId, _lines);
    after(1, [this] {
        hide();
        actionCompleted();
    });
}

void ActionShowSpaghetti::hide() { dispatch<WinEvent>(WinEvent::HIDE_SPAGHETTI, spin().machineId, _lines); }

// The server's balance already holds the wins of all boards. With 1000 coins told and 300 still to
// come, the purse is set to 700. Only the last board marks the coins as updated; until then a spin
// that ends early has its balance settled by the spin command.
void ActionUpdateBalance::execute() {
    auto later = stillToWin();
    if (auto coins = spin().win.coins) purse->set(spin().call, *coins - later);
    spin().coinsUpdated = later == 0;
    actionCompleted();
}

// Tells the running sum up to this board: of 500 in all with 300 to come, 200. A sum of 0 is told
// too, but needs no pause.
void ActionUpdateCoinsWon::execute() {
    auto won = spin().win.totalWin - stillToWin();
    dispatch<UpdateCoinsEvent>(UpdateCoinsEvent::UPDATE_COINS, spin().machineId, won);
    if (won == 0) return actionCompleted();
    after(pause, [this] { actionCompleted(); });
}

void ActionPlayWinAnimation::execute() {
    auto& win = spin().win;
    if (win.size == WinVO::Size::none || (restsInRounds && room->model().socialRound)) return actionCompleted();
    bool isMega = win.size == WinVO::Size::mega;
    playWinSound(isMega ? sound::MEGA_WIN : sound::BIG_WIN, isMega ? "win3" : "win2");
    const auto cheer =
        fmt::format("Congratulations on {} Win{}", isMega ? "Mega" : "Big", room->manner().messages.cheer);
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{.message = MessageVO{cheer}});
    dispatch<PlayAnimEvent>(SlotGameEvent::PLAY_ANIM, isMega ? PlayAnimEvent::MEGA_WIN : PlayAnimEvent::BIG_WIN,
                            win.totalWin, Callback<>(this, [this] { actionCompleted(); }));
    // It takes seven seconds; what never tells its end must not keep the player.
    after(10, [this] { actionCompleted(); });
}

void ActionPlayGradedWinSound::execute() {
    auto& win = spin().win;
    auto& grades = room->model().gradedWinSounds;
    // The first grade whose multiple of the bet lies above the win is taken, so the grades must be
    // in ascending order. With a bet of 100 and multiples of 1 and 5, a win of 300 gets the
    // second. A win at or above the last limit stays silent.
    auto grade = std::ranges::find_if(grades, [&](auto& grade) {
        return static_cast<double>(won()) < static_cast<double>(win.totalBet) * grade.multiple;
    });
    if (win.size == WinVO::Size::none && won() > 0 && grade != grades.end() && !grade->soundIds.empty())
        playWinSound(anyOf(grade->soundIds), "win1");
    actionCompleted();
}

void WinSoundAction::playWinSound(const std::string& soundId, std::string_view channel) {
    if (soundId.empty()) return;
    // The argument is true only for big and mega wins. The channel is stopped next, so a new sound
    // replaces the one before it instead of playing over it.
    music->pause(spin().win.size != WinVO::Size::none);
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, std::string(channel));
    // The step may be over long before its sound: the room gives the music back.
    dispatch<SoundPlayEvent>(
        SoundPlayEvent::PLAY, soundId,
        SoundOptions{.key = std::string(channel), .finished = Callback<>(music.get(), &RoomMusic::resume)});
}

// The event goes out after a refusal as well, with 0 as the amount.
void ActionEnableGamble::execute() {
    auto& win = spin().win;
    dispatch<GambleEvent>(GambleEvent::ALLOW_GAMBLE, make<GambleTriggerVO>(win.allowToGamble ? win.totalWin : 0));
    actionCompleted();
}

void ActionPlayWinLineAnimation::execute() {
    _lines = result().lineWins;
    if (_lines.empty()) {
        if (spin().win.totalWin == 0)
            dispatch<MessageEvent>(MessageEvent::MESSAGE,
                                   MessageParts{scrollMessage(spin().answer), 0, MessageLinePaysVO{}});
        return actionCompleted();
    }
    // The manner of the room chooses the line to begin with: with 3 lines and a first of 4, the
    // cycle starts at index 1. The return above for an empty list also keeps this modulo from
    // dividing by zero.
    std::rotate(_lines.begin(), _lines.begin() + room->manner().lineCycle.first % std::ssize(_lines), _lines.end());
    // Looks at all wins of the board, not just at the lines shown: one win with a wild gives the
    // wild's sound to every line.
    _wildUsed = std::ranges::any_of(result().wins, [](auto& win) { return win->wildUsed; });
    if (spin().settings->console->isAutoSpinActive) chooseOneLine();
    playWinLineAnimation();
}

// Runs after the rotation, so cutting the list to one keeps the line that was turned to the front.
// With bestOnly the highest pay counts instead, and among equals the earlier line.
void ActionPlayWinLineAnimation::chooseOneLine() {
    if (room->manner().lineCycle.bestOnly)
        _lines = {*std::ranges::max_element(_lines, {}, [](auto& line) { return line->pays; })};
    else
        _lines.resize(1);
}

// Each call shows one line, and playExtraSymAnimation schedules the next call; an override that
// does not do so halts the cycle. With 3 lines and a maximum of 2 rounds, six calls show a line
// and the seventh ends the step. A maximum of 0 ends it before any line is shown.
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
    if (_round == 0 && room->manner().lineCycle.hasSymbolSounds) playWinLineSound(*line);
    dispatch<WinEvent>(WinEvent::PLAY_LINE_WIN, spin().machineId, std::vector{line});
    tell(*line);
    playExtraSymAnimation(*line, _round + 1);
}

// A line's own message goes before all else. Otherwise scatter wins are passed over unless the
// room names all pays, and the symbol is added only where the machine pays all ways.
void ActionPlayWinLineAnimation::tell(const WinLineVO& line) {
    if (!line.message.empty())
        return void(
            dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{MessageVO{line.message, line.messageColor}, 0}));
    if (line.mode == WinMode::scatter && !room->manner().messages.namesAllPays) return;
    MessageLinePaysVO pays{line.pays, line.count};
    if (room->model().paysAllWays()) pays.symbol = room->symbols().get(line.symbolId);
    dispatch<MessageEvent>(MessageEvent::MESSAGE,
                           MessageParts{scrollMessage(spin().answer), spin().win.totalWin, std::move(pays)});
}

void ActionPlayWinLineAnimation::playExtraSymAnimation(const WinLineVO&, int) {
    after(WINLINE_ANIM_DURATION, [this] { playWinLineAnimation(); });
}

// Called in the first round only. A sound equal to the last one played is skipped, so neighbouring
// lines of the same symbol sound once, while A, B, A sounds three times.
void ActionPlayWinLineAnimation::playWinLineSound(const WinLineVO& line) {
    auto& symbols = room->symbols();
    auto symbol = symbols.byId.find(line.symbolId);
    std::string sound = symbol == symbols.byId.end() ? "" : symbol->second->soundId;
    if (_wildUsed && symbols.wild && !symbols.wild->soundId.empty()) sound = symbols.wild->soundId;
    if (sound.empty() || sound == _lastSound) return;
    _lastSound = sound;
    playSymbolSound(sound);
}

void ActionPlayWinLineAnimation::playSymbolSound(const std::string& soundId) {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, soundId, SoundOptions{.key = std::string(SYMBOL_WIN_SOUND)});
}

void ActionPlayWinLineAnimation::endAnimation() {
    dispatch<MessageEvent>(MessageEvent::MESSAGE, MessageParts{.linePays = MessageLinePaysVO{}});
    dispatch<WinEvent>(WinEvent::STOP_LINE_WIN, spin().machineId);
}

// A cycle that ends by itself lets the symbol's sound ring out; one that is broken off has to stop
// it here.
void ActionPlayWinLineAnimation::abortExecution() {
    endAnimation();
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, std::string(SYMBOL_WIN_SOUND));
}

// A spin with bonus wins leaves out the scroll message, and a big or mega win leaves out the
// amount.
void ActionTellWin::execute() {
    const auto& win = spin().win;
    MessageParts parts;
    if (spin().bonusWins.empty()) parts.message = scrollMessage(spin().answer);
    if (win.size == WinVO::Size::none) parts.gamePays = win.totalWin;
    dispatch<MessageEvent>(MessageEvent::MESSAGE, parts);
    actionCompleted();
}

void ActionAdminPopupFiveInARow::execute() {
    if (spin().answer["five_in_a_row_symbols"].size() > 0)
        dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "FIVE_IN_A_ROW", true);
    actionCompleted();
}

void ActionTriggerAutoSpin::execute() {
    // The data may be something other than a spin; then the short wait of 0.2 seconds applies. The
    // full second is for a win during auto spin.
    auto* spin = dataIf<SpinVO>();
    bool showWin = spin && spin->settings->console->isAutoSpinActive && spin->win.totalWin > 0;
    after(showWin ? 1 : 0.2, [this] {
        Callback<> goOn(this, [this] {
            guard([this] {
                dispatch<SpinEvent>(SpinEvent::TRIGGER_AUTO_SPIN, room->model().playedMachineId());
                actionCompleted();
            });
        });
        // Nobody stakes his coins while he reads.
        if (auto popups = injector().find<PopupManager>())
            popups->whenNoneIsOpen(goOn);
        else
            goOn();
    });
}

} // namespace zumo
