#pragma once

#include "slots/reels/PaylinesView.h"
#include "slots/reels/ReelView.h"
#include "slots/reels/SlotMachineModel.h"

namespace zumo {

/// A slot machine on the screen: reels side by side, the lines over them, and the wins on top of all.
class SlotMachineView : public VistrelSprite {
public:
    /// All reels stand. On the view's own channel.
    static constexpr EventType SPIN_ANIMATION_COMPLETE{"SlotMachineView.spinAnimationComplete"};
    /// On the own channel, as a ReelEvent.
    static constexpr EventType REEL_STOPPING{"ReelView.playReelStopSound"};
    static constexpr EventType REEL_STOPPED{"SlotMachineView.reelStopped"};

    /// Builds the machine, or builds it anew. Paylines are in the coordinates of the view's parent.
    void update(Ref<MachineVO> machine, Ref<MachineArt> art);
    const MachineVO& vo() const { return *_vo; }

    virtual void startSpin(const MachineSpinVO& spin);
    /// One reel after the other, from the left. Reels with clocks don't wait when a bonus game does.
    void stopSpin(bool isBonusPending = false);
    /// The player will not wait. Means nothing while the reels stand.
    void forceStop();
    bool spinning() const { return _spinning; }

    virtual void playWinLine(const WinLineVO& win);
    virtual void showAllWins(const std::vector<Ref<WinLineVO>>& wins);
    virtual void stopWins();

protected:
    /// Stops this reel, and after a while the next.
    virtual void stopReel(std::size_t reel);
    /// Any reel but the last.
    virtual void onReelStop(std::size_t) {}
    virtual void onLastReelStop() {}
    /// Lets the symbols of a win play, in its colour.
    void showWin(const WinLineVO& win);

    const std::vector<Ref<ReelView>>& reels() const { return _reels; }
    Clock& clock() const { return *_art->clock; }

private:
    void stopByClocks();
    void onReelComplete(std::size_t reel);

    Ref<MachineVO> _vo;
    Ref<MachineArt> _art;
    std::vector<Ref<ReelView>> _reels;
    Ref<SlotMachinePaylinesView> _paylines;
    MachineSpinVO _spin;
    double _gap = 0;
    double _began = 0; ///< by the clock
    bool _spinning = false;
    bool _forced = false;
    Ref<Timer> _beforeStop; ///< the wait that a forced stop ends
};

class ReelEvent final : public GameEvent {
public:
    ReelEvent(EventType type, std::size_t reel) : GameEvent(type), reel(reel) {}
    const std::size_t reel;
};

/// The machine that the console spins. When the first reels show enough bonus symbols, those that could bring one more
/// turn faster and keep the player waiting.
class SlotMainMachineView : public SlotMachineView {
public:
    /// On the own channel.
    static constexpr EventType ANTICIPATION_START_SOUND{"SlotMainMachineView.anticipationStartSound"};
    static constexpr EventType ANTICIPATION_END_SOUND{"SlotMainMachineView.anticipationEndSound"};

    /// Before a stop: which reels the player will wait for, and how long.
    void anticipate(const SlotMainMachineModel& model, double delay);

    void startSpin(const MachineSpinVO& spin) override;

protected:
    /// Whether a symbol may bring a bonus.
    virtual bool symbolEligibleForAnticipation(const SymbolVO& symbol) const {
        return symbol.original->type == "BONUS";
    }
    /// Whether the reels up to this one let the player wait for the next.
    virtual bool satisfiesBonusCondition(std::size_t /*reel*/) const { return true; }
    void stopReel(std::size_t reel) override;
    void onReelStop(std::size_t reel) override;
    void onLastReelStop() override { dispatchNativeEvent(ANTICIPATION_END_SOUND); }

private:
    std::vector<bool> _anticipated; ///< by reel
    double _delay = 0;
    bool _soundPlays = false;
};

} // namespace zumo
