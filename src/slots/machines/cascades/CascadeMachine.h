#pragma once

#include "rules/CascadeReel.h"
#include "slots/room/MachineMediators.h"
#include "slots/settings/ConfigManager.h"

// BL_14: Mirror Manor, and Snail's Kitchen Garden after it
namespace zumo {

/// How the boards of one spin follow each other, in seconds.
struct CascadePace {
    double shown = 2.4;  ///< what has won
    double climbs = 0.2; ///< from the rung that lights up until the symbols go
    double falls = 2;    ///< until the next board stands
    double rests = 0;    ///< on the last one, when a spin follows by itself
    bool inTurn = false; ///< reel after reel; otherwise what is in sight falls at once, and the new ones follow
    /// The room's sounds for a symbol that has found its place; the second one where all are cleared alike.
    std::string_view landing = "reel_cascade", clearing = "reel_spin_1";
    bool rungsAreHeard = false;

    /// Of the room that is open.
    static const CascadePace& of(const SlotRoom& room);
};

/// Reels whose winning symbols can be taken out. The others fall, and the strips send new ones after them.
class Ext_BL_14_SlotMachineModel final : public SlotMainMachineModel {
public:
    const Class* viewClass() const override;
    MachineSpinVO getSpinVO() const override;
    /// `next` is the board that follows, symbol ids by reel and row, where the server tells it.
    void removeWinning(const std::vector<Ref<WinLineVO>>& lines, const Value& next);

protected:
    void arrangeReel(ReelVO& reel) const override;

private:
    std::vector<CascadeReel> _reels; ///< of the present spin, once something has fallen: what comes next, untold
};

/// A reel that does not turn: it goes blank, and its symbols fall into the window.
class Ext_BL_14_ReelView final : public ReelView {
public:
    /// Sent up the tree for each symbol that has found its place.
    static constexpr EventType SYMBOL_LANDED{"Ext_BL_14_SlotMachineEvent.play_cascade_sound"};

    /// Destroys the symbol in a row.
    void blast(int row);
    /// Closes the gaps of these rows, a bit each, with what the reel's record shows by now.
    void fillGap(unsigned rows, bool inTurn);

protected:
    void setOff(bool fromRest) override;
    void runOut() override;

private:
    /// Lets the symbol of a row fall there from another one; -1 lies above the window.
    Ref<Motion> fall(int row, int from, double delay, double seconds);
};

class Ext_BL_14_MachineView final : public SlotMachineView {
public:
    /// Feels a tap anywhere on its reels: symbols feel none.
    DisplayObject* hitTest(Point local) override;
    /// Beside the lines that are shown already: all of a board win together.
    void playWinLine(const WinLineVO& win) override { showWin(win); }
    void blast(const std::vector<Ref<WinLineVO>>& lines);
    void fillGaps(const std::vector<Ref<WinLineVO>>& lines, bool inTurn);

protected:
    void stopReel(std::size_t reel) override;

private:
    Ext_BL_14_ReelView& reel(std::size_t index) const { return dynamic_cast<Ext_BL_14_ReelView&>(*reels()[index]); }
};

class Ext_BL_14_MachineMediator final : public SlotMachineMediator {
public:
    /// Both carry a WinEvent with the winning lines: their symbols go up in flames, then others take their places.
    static constexpr EventType PLAY_EFFECT_ANIMATION{"Ext_BL_14_WinEvent.Play_Effect_Animation"};
    /// The player has tapped the reels.
    static constexpr EventType HURRY{"Ext_BL_14_WinEvent.Hurry"};
    static constexpr EventType UPDATE_REELS{"Ext_BL_14_WinEvent.Update_Reels"};
    static constexpr double blastDuration = 0.9; ///< seconds

    void onRegister() override;

private:
    Ext_BL_14_MachineView& machine() const { return dynamic_cast<Ext_BL_14_MachineView&>(view()); }
    void loadEffects();
    void onBlast(WinEvent& event);
    void onUpdateReels(WinEvent& event);
    void onSymbolLanded();
    void onTouch(TouchEvent& event);

    Inject<ConfigManager> config;
};

} // namespace zumo
