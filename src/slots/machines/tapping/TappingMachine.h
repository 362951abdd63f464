#pragma once

#include "slots/room/BonusEvents.h"
#include "slots/room/MachineMediators.h"

namespace zumo {

/// A symbol that waits to be tapped, or shows what was in it: its own rig, on the tile of its cell.
class TappedSymbol final : public VistrelInteractiveObject {
public:
    TappedSymbol(const SymbolSettings& symbol, const Ref<Texture>& tile, double width, double height);

    /// An animation of its rig, again and again.
    void loop(const std::string& animation);
    /// The same once, up to its last moment.
    void play(const std::string& animation, const Callback<>& ended = {});
    /// Its first moment, standing still.
    void pose(const std::string& animation);

private:
    void show(const std::string& animation, bool loop);
    Ref<SpriterAnimation> _clip;
};

/// A machine whose symbols the player taps after a spin. They lie above the reels until the next one starts.
class TappingMachineView : public SlotMainMachineView {
public:
    /// Lets all symbols of a win wait for a tap, in an animation of their rigs. The first one tapped is told, and ends
    /// the wait. False when the win lies nowhere.
    bool offer(const WinLineVO& win, const std::string& animation, Callback<TappedSymbol&> tapped);
    /// All that were offered, reel by reel.
    const std::vector<Ref<TappedSymbol>>& offered() const { return _offered; }

    /// They stand on their reels again like all others.
    void endOffer();

    void startSpin(const MachineSpinVO& spin) override;

private:
    void onTap(TappedSymbol& symbol);

    std::vector<Ref<TappedSymbol>> _offered;
    Callback<TappedSymbol&> _tapped;
};

/// Asks a machine to offer the symbols that have won a bonus, and tells what becomes of that.
class OfferEvent final : public SlotMachineEvent {
public:
    OfferEvent(EventType type, int machineId, Ref<BonusTrigger> bonus)
        : SlotMachineEvent(type, machineId), bonus(std::move(bonus)) {}
    const Ref<BonusTrigger> bonus;
};

} // namespace zumo
