/*
 * Gives classic rooms another way with the same meter: the figure stands still, landing symbols
 * have a fixed sound, and paws come in one flight from a set place. installClassicMeter swaps
 * these mediators in for the usual ones, and the reload after a bonus game for an action that does
 * nothing.
 */
#include "slots/machines/freespinmeter/ClassicMeter.h"

#include "slots/machines/freespinmeter/Layout.h"

namespace zumo {

namespace sound {
// On their way to the meter
constexpr auto BONE = "S_333";
constexpr auto PAW = "S_499";
} // namespace sound

void ClassicMeterMediator::greet(const Ref<SpriterMC>& figure) {
    figure->whenReady([figure = figure.get()] {
        // Whole-number division: a rig of 48 frames stands still at frame 9.
        figure->setCurrentFrame(figure->numFrames() / 5);
        figure->pause();
    });
}

void ClassicMeterMediator::soundLanding() { play(sound::BONE, "bone_animation"); }

void ClassicPawMeterMediator::collect(std::int64_t count, const Value& told) {
    // Without a message the count is not passed on either, so the number stays as it was.
    if (text(told["free_spins_msg"]).empty()) return;
    play(sound::PAW, "paw sound");
    showState(told);
    view().collect({SlotViewConfig::point(SlotViewConfigRoomKeys::BASE_GAME_LK_POS)}, count, *clock);
}

void installClassicMeter(Manners& manners) {
    manners.inClassicRooms([](Manner& classic) {
        classic.replace<Ext_SHD_11_BoneAccumulatorMediator, ClassicMeterMediator>();
        classic.replace<PawMeterMediator, ClassicPawMeterMediator>();
        classic.replace<ActionInitMachineAccumulatorAfterBonusEnd, ActionDoNothing>(); // there after each bonus game
    });
}

} // namespace zumo
