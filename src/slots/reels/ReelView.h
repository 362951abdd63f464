#pragma once

#include "slots/reels/SymbolView.h"
#include "slots/reels/WinLineVO.h"

namespace zumo {

/// A reel: a few symbol views that scroll past a window and are used again at the top.
///
/// It turns by moving their column down some rows, giving each view an earlier place of the strip, and beginning anew.
/// To stop, it runs the rows of its stop position into the window, and settles.
class ReelView : public VistrelSprite {
public:
    static constexpr EventType SPIN_ANIMATION_COMPLETE{"ReelView.spinAnimationComplete"};

    void init(Ref<ReelVO> reel, Ref<MachineArt> art);
    const ReelVO& vo() const { return *_vo; }

    void startSpin(const ReelSpinVO& spin);
    /// Ends in SPIN_ANIMATION_COMPLETE, on the reel itself.
    void stopSpin();
    bool spinning() const { return _state != State::idle; }
    /// The pace of the present spin: a change counts from the next stretch on.
    ReelSpinVO& spin() { return _spin; }

    /// Shows what the record says by now to lie in a row.
    void refresh(int row) { symbolIn(row).show(_vo->shownIn(row)); }

    /// The reel's part in a win. Several wins at once are shown standing still.
    virtual void showWin(const WinLineVO& win, Color color, double thickness, bool moving);
    virtual void stopWins();
    /// Wins are shown above all reels: the machine puts this there.
    Sprite& winLayer() const { return *_winLayer; }
    /// So is what covers more than a cell while the reel stands, but the lines run over it.
    Sprite& coverLayer() const { return *_coverLayer; }

protected:
    /// The two steps of a spin: what goes on until the reel is told to stop, and what brings the stop position into the
    /// window. The second ends in rest(). Reels that do not turn have their own.
    virtual void setOff(bool fromRest);
    virtual void runOut();
    void rest();
    /// The stop position is in its place, and the reel swings to rest.
    virtual void settle(bool bounces);
    /// So many rows below its place it will rest. Drawn for each stop.
    virtual double lowerBy() { return 0; }

    /// What stands in a row, for machines that take symbols away, change them or let them fall.
    SymbolView& symbolIn(int row) const { return *_symbols[std::size_t(_vo->symbolViews - _vo->rows + row)]; }
    const Ref<MachineArt>& art() const { return _art; }

private:
    enum class State { idle, spinning, waitingToStop, stopping };
    void turn();
    void scroll(int rows);
    void bringStopRows();
    void travel(int rowsLeft);
    /// The last rows, into the place. What swings beyond it needs no bounce after that.
    void arrive(int rows);
    /// Back from the rows of the stop to the reel's own strip.
    void land();
    void takeBoard();
    const Ref<SymbolVO>& symbolAt(int place) const;
    void showStrip();
    double rowHeight() const { return _vo->symbolHeight; }
    SymbolAnimation& winAt(int row);

    Ref<ReelVO> _vo;
    Ref<MachineArt> _art;
    Ref<Sprite> _column = make<Sprite>(); ///< what moves
    Ref<Sprite> _winLayer = make<Sprite>();
    Ref<Sprite> _coverLayer = make<Sprite>();
    std::vector<Ref<SymbolView>> _symbols;   ///< from the top
    std::vector<Ref<SymbolAnimation>> _wins; ///< by their rows, made when first needed
    State _state = State::idle;
    ReelSpinVO _spin;
    std::optional<ReelStrip> _stopStrip; ///< the rows on which it runs into its stop
    int _head = 0;                       ///< the place in the top row, on the strip that is shown
    std::vector<Ref<SymbolVO>> _board;   ///< lies on the strip until it has turned out of sight
    int _boardHead = 0;                  ///< its place there
    Ref<Motion> _motion;
};

} // namespace zumo
