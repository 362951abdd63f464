#pragma once

#include "slots/reels/SymbolView.h"

namespace zumo {

/// The paylines over the reels. Each is drawn when it is first shown, and hidden again when others are.
class SlotMachinePaylinesView final : public VistrelSprite {
public:
    SlotMachinePaylinesView(Ref<MachineVO> machine, Ref<MachineArt> art);

    /// These and no others. Numbers that the machine has no line for are passed over.
    void showPaylines(const std::vector<int>& numbers);
    void hidePaylines() { showPaylines({}); }

private:
    Ref<Sprite> drawn(const PaylineVO& line) const;

    Ref<MachineVO> _machine;
    Ref<MachineArt> _art;
    std::map<int, Ref<Sprite>> _lines;
};

} // namespace zumo
