#include "slots/machines/cascades/ClassicCascades.h"
#include "slots/bonus/Sounds.h"

namespace zumo {

const CascadePace& ClassicCascadeRoomModel::pace() const {
    static constexpr CascadePace pace{.shown = 2,
                                      .climbs = 0.3,
                                      .falls = 1,
                                      .rests = 0.5,
                                      .inTurn = true,
                                      .landing = "reel_spin_1",
                                      .clearing = "",
                                      .rungsAreHeard = true};
    return pace;
}

ActionList ClassicCascadeRoomModel::getSpinResultActionList(const SpinVO& spin) const {
    auto steps = Ext_BL_14_RoomModel::getSpinResultActionList(spin);
    if (spin.bonusWins.empty()) steps.remove<ActionPlayWinAnimation>();
    return steps;
}

ActionList ClassicCascadeRoomModel::getBonusActionList(const Ref<BonusTrigger>& bonus) const {
    return Ext_BL_14_RoomModel::getBonusActionList(bonus).add<ActionKeepMusic>();
}

void ActionKeepMusic::execute() {
    auto& music = room->model().music;
    if (!music.quiet) {
        music.sound = sound::MIDNIGHT_MUSIC;
        music.key = "bonus_free_spin";
    }
    actionCompleted();
}

void installClassicCascades(Manners& manners) {
    manners.inClassicRooms([](Manner& classic) { classic.replace<Ext_BL_14_RoomModel, ClassicCascadeRoomModel>(); });
}

} // namespace zumo
