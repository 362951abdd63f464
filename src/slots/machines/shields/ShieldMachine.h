#pragma once

#include "slots/room/MachineMediators.h"

// RT_12: Camper Van Coast, and Fox and Fob after it
namespace zumo {

/// Reels on which some symbols can bear a number.
class Ext_Room_RT_12_MachineModel final : public SlotMainMachineModel {
public:
    const Class* viewClass() const override;

protected:
    void arrangeReel(ReelVO& reel) const override;
};

/// The number lasts until the symbol turns away.
class Ext_RT_12_SymbolView final : public SymbolView {
public:
    void addShieldvalue(const Ref<Sprite>& value, Clock& clock);
    void show(const SymbolVO& symbol) override;

private:
    Ref<Sprite> _value;
};

class Ext_RT_12_ReelView final : public ReelView {
public:
    /// The symbol in a row celebrates; then it bears this number.
    void playShield(int row, const Ref<Sprite>& value);
};

class Ext_RT_12_SlotMachineView final : public SlotMainMachineView {
public:
    void playShield(std::size_t reel, int row, const Ref<Sprite>& value);
};

class Ext_RT_12_SlotMachineMediator final : public SlotMainMachineMediator {
public:
    void onRegister() override;

private:
    void onShields(SlotMachineEvent& event);
};

} // namespace zumo
