#pragma once

#include "slots/machines/changingreels/ChangingReels.h"
#include "slots/room/RoomModel.h"
#include "slots/spin/WinActions.h"

// HFB_13: The Long Train Home
namespace zumo {

/// Machines with symbols that hide others: when the reels stand, all of them turn over at once. Where neighbouring
/// reels then show nothing but the same symbol, and it wins, they become one wide picture.
class Ext_HFB_13_RoomModel : public RoomModel {
public:
    void init() override;
    ActionList getSpinResultActionList(const SpinVO& spin) const override;
};

/// Neighbouring reels that show nothing but one symbol.
struct SymbolStack {
    std::string symbolId;
    std::size_t reel; ///< the first
    int reels;

    bool operator==(const SymbolStack&) const = default;
    /// Those of a board that have a part in one of its wins. The widest come first. A bonus game keeps all apart.
    static std::vector<SymbolStack> winning(const Value& display, const std::vector<Ref<WinLineVO>>& wins);
};

/// The server tells what the reels show in truth.
class ActionProcessMystrySymbols : public ActionChangeReels {
public:
    static constexpr EventType SET_MYSTRY_SYMBOLS{"SlotMachineEvent.setMystrySymbols"};
    static constexpr EventType MYSTRY_SYMBOLS_REVEALED{"SlotMachineEvent.MystrySymbolsRevealed"};

    ActionProcessMystrySymbols() : ActionChangeReels(SET_MYSTRY_SYMBOLS, MYSTRY_SYMBOLS_REVEALED) {}
    void execute() override;
};

class Ext_HFB_13_MachineMediator : public ChangingMachineMediator {
protected:
    /// Seconds until symbols that turn over are seen.
    virtual double turning() const { return ChangingMachineView::turningTime; }

private:
    void onRegister() override;
    void onMystrySymbols(ReelChangeEvent& event);
    /// What the player sees.
    Value seen() const;
    /// True when there were any.
    bool reveal(const Value& display);
    void merge(const std::vector<SymbolStack>& stacks);
};

void installMysterySymbols(SlotRoomExtendedVersions& machines, Manners& manners);

} // namespace zumo
