#pragma once

#include "slots/machines/scenery/Scenery.h"
#include "slots/room/MachineSide.h"
#include "slots/spin/BonusActions.h"
#include "slots/spin/WinActions.h"

// WH_20: Thunder Meadow
namespace zumo {

/// The horse of the meadow gallops past.
class WHEvent final : public GameEvent {
public:
    static constexpr EventType PLAY_HORSE_ANIM{"WHEvent.play.horse.anim"};
    static constexpr EventType HORSE_ANIM_COMPLETE{"WHEvent.horse.anim.complete"};

    using GameEvent::GameEvent;
};

class Ext_WH_20_RoomModel final : public RoomModel {
public:
    std::vector<Ref<Sprite>> createComponents() const override;
    ActionList getSpinResultActionList(const SpinVO& spin) const override;
};

/// Goes on with the next line only when the horse is gone. It comes once a spin.
class Ext_WH_20_ActionPlayWinLineAnimation final : public ActionPlayWinLineAnimation {
    void playExtraSymAnimation(const WinLineVO& line, int round) override;
    void onHorseGone();
    bool _horseAnimPlayed = false;
};

/// A free spin that brings more of them is heard.
class Ext_WH_20_ActionUpdateBonusFreeSpinWin final : public ActionUpdateBonusFreeSpinWin {
    void execute() override;
};

/// A horse that stands beside the reels, and another one in free spins. Either can gallop past them.
class Ext_WH_20_AnimContainer final : public VistrelSprite {
public:
    enum Place { baseGame, bonusGame, places };
    /// `at`: where it puts its hooves down. Either may be missing: then nothing is seen of that.
    void init(const std::vector<Ref<Texture>>& standing, Ref<DisplayObject> galloping, Place place, Point at,
              Clock& clock);

    /// The horse of this place comes, the other one goes.
    void show(Place place, Clock& clock);
    /// Across the screen to the left.
    void playHorseAnim(Clock& clock, Callback<> gone);
    bool isGalloping() const { return _galloping; }

private:
    void fade(Place place, bool in, Clock& clock);

    std::array<Ref<Image>, places> _standing;
    std::array<Ref<DisplayObject>, places> _runners;
    Place _place = baseGame;
    bool _galloping = false;
};

class Ext_WH_20_AnimContainerMediator final : public SlotsMediator<Ext_WH_20_AnimContainer> {
    void onRegister() override;
    void onEnteredBonusGame() { view().show(Ext_WH_20_AnimContainer::bonusGame, *clock); }
    void onLeftBonusGame() { view().show(Ext_WH_20_AnimContainer::baseGame, *clock); }
    void onPlay();
    void onGone();
    /// It moves by itself: a rig, or a film of the room's pictures. Nothing when the room has neither.
    Ref<DisplayObject> runner(const char* param) const;

    Inject<MachineSide> side;
    Inject<SlotRoom> room;
    Inject<Clock> clock{"room"};
};

void installHorses(SlotRoomExtendedVersions& machines);

} // namespace zumo
