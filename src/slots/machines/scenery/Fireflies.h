#pragma once

#include "slots/machines/scenery/Scenery.h"
#include "slots/room/RoomView.h"

// FF_23: Firefly Court
namespace zumo {

class Ext_FF_23_RoomModel final : public RoomModel {
public:
    std::vector<Ref<Sprite>> createComponents() const override;
};

class Ext_FF_23_MachineModel final : public Ext_Room_WH_20_MachineModel {
    void arrangeReel(ReelVO& reel) const override;
};

/// Kings and queens sparkle when they win.
class Ext_FF_23_ReelView final : public ReelView {
public:
    void showWin(const WinLineVO& win, Color color, double thickness, bool moving) override;
    void stopWins() override;

private:
    struct Sparkle {
        Ref<PDParticleSystem_2> sparks;
        Point place; ///< in shares of the cell
    };
    using Set = std::vector<Sparkle>;
    void stopSparkles();

    std::map<std::string_view, Set> _sets; ///< by their effects, made for the first win
    Set* _active = nullptr;
};

/// What drifts through the night around the reels, and is another kind in free spins.
class Ext_FF_23_EnvEffectsContainer final : public VistrelSprite {
public:
    enum Place { base, bonus, places };
    void addParticles(Place place, Ref<PDParticleSystem_2> drifting);
    void show(Place place, Clock& clock);

private:
    std::array<std::vector<Ref<PDParticleSystem_2>>, places> _particles;
};

class Ext_FF_23_EnvEffectsContaineMediator final : public SlotsMediator<Ext_FF_23_EnvEffectsContainer> {
    void onRegister() override;
    void onEnteredBonusGame() { view().show(Ext_FF_23_EnvEffectsContainer::bonus, *clock); }
    void onLeftBonusGame() { view().show(Ext_FF_23_EnvEffectsContainer::base, *clock); }

    Inject<PS_AssetInstances> particles;
    Inject<Clock> clock{"room"};
};

/// A black curtain that falls over the whole screen while the room's machines change places, with sparks along its hem.
class Ext_FF_23_Curtain final : public VistrelSprite {
public:
    /// It hangs in a layer above the top bar.
    void init(Sprite& layer);
    void cleanUp() override;
    void fall(Ref<PDParticleSystem_2> sparks, Clock& clock);
    void lift(Clock& clock);
    bool covers() const { return _all->visible(); }

private:
    void quench(Clock& clock);

    Ref<Sprite> _all;
    Ref<Quad> _cloth;
    Ref<PDParticleSystem_2> _sparks; ///< those of this time
    Ref<Motion> _falling;
};

class Ext_FF_23_CurtainMediator final : public SlotsMediator<Ext_FF_23_Curtain> {
    void onRegister() override;
    void onEnteredBonusGame() { fall("ff_transition"); }
    void onLeftBonusGame() { fall("ff_transition_blue"); }
    void fall(const char* sparks);
    void onLift() { view().lift(*clock); }

    Inject<PS_AssetInstances> particles;
    Inject<ViewPort> viewPort;
    Inject<Clock> clock{"room"};
};

void installFireflies(SlotRoomExtendedVersions& machines);

} // namespace zumo
