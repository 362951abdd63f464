#pragma once

#include "slots/room/MachineMediators.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

/// A symbol that has grown over whole reels.
struct LargeSymbolVO {
    std::size_t reel;          ///< the first
    int reels;                 ///< so many
    Ref<SymbolSettings> looks; ///< its large picture, and the rig that plays when it wins; or that rig alone
    std::optional<int> row{};  ///< where it grows from; without one, from its middle
};

/// A reel that shows other symbols than its strip has, until it turns again.
class ChangingReelView final : public ReelView {
public:
    /// Turns the symbol of a row over. On its back is the one that the record has there by now.
    void turnOver(int row);
    /// Rides through the gate that stood in a row, to what the record has there by now.
    void rideThrough(int row, const Ref<Texture>& gate);
    /// Puts a large symbol here, which covers other reels as well.
    void cover(const LargeSymbolVO& symbol, double width);
    /// Has one of those that begin further left.
    void beCovered();

    void showWin(const WinLineVO& win, Color color, double thickness, bool moving) override;
    void stopWins() override;

protected:
    void setOff(bool fromRest) override;

private:
    void open(Rectangle from, const Rectangle& whole);
    static Ref<SpriterAnimation> playing(const SymbolSettings& looks);

    bool _isCovered = false;
    // Of a large symbol that begins here
    Ref<SymbolVO> _large;
    Ref<Sprite> _picture;
    Ref<SymbolAnimation> _win;
};

class ChangingMachineView final : public SlotMainMachineView {
public:
    static constexpr double turningTime = 0.4, openingTime = 0.6;

    void cover(const LargeSymbolVO& symbol);
    ChangingReelView& reel(std::size_t index) const { return dynamic_cast<ChangingReelView&>(*reels().at(index)); }
};

class ChangingMachineModel : public SlotMainMachineModel {
public:
    const Class* viewClass() const override { return &classOf<ChangingMachineView>(); }

protected:
    void arrangeReel(ReelVO& reel) const override;
};

/// What a spin came to, on its way to the machine, whose reels are to show it. Data: the "feature_data" of the answer.
class ReelChangeEvent final : public SlotMachineEvent {
public:
    ReelChangeEvent(EventType type, int machineId, Value data, std::vector<Ref<WinLineVO>> wins)
        : SlotMachineEvent(type, machineId, std::move(data)), wins(std::move(wins)) {}
    const std::vector<Ref<WinLineVO>> wins;
};

/// Asks the machine to change its reels, and waits until it has. Each kind of change has events of its own.
class ActionChangeReels : public SpinAction {
public:
    void execute() override;

protected:
    ActionChangeReels(EventType request, EventType answer) : _request(request), _answer(answer) {}

private:
    void onChanged(SlotMachineEvent& event);
    const EventType _request, _answer;
};

/// What machines with such reels have in common: each derives from it and decides what changes.
class ChangingMachineMediator : public SlotMainMachineMediator {
protected:
    static constexpr double timeToLook = 2; ///< at a large symbol, before the wins are shown

    /// Tells the spin that it can go on, after some seconds.
    void answer(EventType type, double seconds);
    /// For this spin the symbol of a cell is another one. Also its wins are.
    void turnOver(std::size_t reel, int row, const Ref<SymbolSettings>& back);
    /// A symbol as it looks on whole reels: its picture bears its own name and this part, and `mode` is its rig.
    /// Without one its usual rig may have an animation that grows from this row. Nothing when the room has neither.
    Ref<SymbolSettings> enlarged(const std::string& symbolId, std::string_view part, int mode,
                                 std::optional<int> row = {}) const;

    ChangingMachineView& machine() const { return dynamic_cast<ChangingMachineView&>(view()); }
    Inject<Clock> clock{"room"};
};

} // namespace zumo
