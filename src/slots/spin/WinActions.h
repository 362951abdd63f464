#pragma once

#include "slots/room/RoomMusic.h"
#include "slots/room/RoomPurse.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

/// Shows all winning lines at once, when there are two or more.
class ActionShowSpaghetti : public SpinAction {
public:
    bool countsAll = false; ///< wins on no line are such, too

private:
    void execute() override;
    bool shouldAbortForThisReason(ActionAbortionReason reason) const override {
        return reason == ActionAbortionReason::BACK_TO_LOBBY;
    }
    void abortExecution() override { hide(); }
    void hide();

    std::vector<Ref<WinLineVO>> _lines;
};

/// Gives the player what he won.
class ActionUpdateBalance final : public SpinAction {
    void execute() override;

private:
    Inject<RoomPurse> purse;
};

/// Tells the console what he won.
class ActionUpdateCoinsWon : public SpinAction {
public:
    double pause = 0.5; ///< until what follows

private:
    void execute() override;
};

/// A step with a sound that the room's music makes way for.
class WinSoundAction : public SpinAction {
protected:
    virtual void playWinSound(const std::string& soundId, std::string_view channel);

private:
    Inject<RoomMusic> music;
};

/// Marks a win with a sound of its size, unless it is celebrated.
class ActionPlayGradedWinSound : public WinSoundAction {
    void execute() override;

protected:
    virtual std::int64_t won() const { return spin().win.totalWin; }
};

/// Celebrates a big or mega win over the whole screen.
class ActionPlayWinAnimation : public WinSoundAction {
public:
    bool restsInRounds = false; ///< that all in the room play together

private:
    void execute() override;
};

/// Offers the win for gambling, when the server lets him.
class ActionEnableGamble final : public SpinAction {
    void execute() override;
};

/// Goes through the winning lines one by one, again and again, until the player spins.
class ActionPlayWinLineAnimation : public SpinAction {
public:
    static constexpr double WINLINE_ANIM_DURATION = 2.4;
    static constexpr std::string_view SYMBOL_WIN_SOUND = "symbol_win_sound";

    void execute() override;
    bool shouldAbortForThisReason(ActionAbortionReason) const override { return true; }
    void abortExecution() override;

protected:
    /// While spins follow by themselves only one line is shown.
    virtual void chooseOneLine();
    /// Shows the next line, or ends after the last one of the last round.
    virtual void playWinLineAnimation();
    virtual void playWinLineSound(const WinLineVO& line);
    virtual void playSymbolSound(const std::string& soundId);
    /// What else belongs to a line, in rounds that count from 1. The next line follows from here.
    virtual void playExtraSymAnimation(const WinLineVO& line, int round);
    /// What the bar under the reels says of a line.
    virtual void tell(const WinLineVO& line);
    void endAnimation();

    const std::vector<Ref<WinLineVO>>& lines() const { return _lines; }

private:
    std::vector<Ref<WinLineVO>> _lines;
    std::size_t _next = 0;
    int _round = 0;
    bool _wildUsed = false;
    std::string _lastSound;
};

/// Says in the bar under the reels what the spin came to.
class ActionTellWin final : public SpinAction {
    void execute() override;
};

/// Five of a kind may call for a message of the operator's.
class ActionAdminPopupFiveInARow final : public SpinAction {
    void execute() override;
};

/// Tells the console that the spin is over, after a breath.
class ActionTriggerAutoSpin : public Action {
public:
    void execute() override;
    bool shouldAbortForThisReason(ActionAbortionReason) const override { return true; }

private:
    Inject<SlotRoom> room;
};

} // namespace zumo
