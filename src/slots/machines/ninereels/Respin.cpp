/*
 * Leads through a bonus game of free spins: the multiplier's picture slides into place, a popup
 * tells the number of spins, playFreeSpins takes over, and the closing answer fills the total. The
 * sounds are kept under two keys, which tidyUp stops however far the game got.
 */
#include "slots/machines/ninereels/Respin.h"

#include "runtime/motion/Tween.h"
#include "slots/machines/ninereels/Layout.h"

namespace zumo {

void BonusBSDReSpinMediator::showIntro() {
    const auto spins = whole(initData()["feature_pending_count"]);
    auto way = SlotViewConfig::row(SlotViewConfigRoomKeys::BONUS_RESPIN_3X_POSITIONS);
    auto times = room->animations().getAnimation(vo().asset("image3x"));
    if (!times) throw std::runtime_error("it has no picture of its multiplier");
    times->centerPivot();
    times->setPosition(way[0], way[1]);
    view().addChild(times);
    view().setVisible(true);
    // With no spins pending there is nothing to introduce: the picture goes straight to its final
    // place and the end is requested, without slide, music or popup.
    if (spins <= 0) {
        times->setPosition(way[2], way[3]);
        return makeGameEndCall();
    }
    animate(*clock, this, times, 0.5, ease::cubicIn).x(way[2]).y(way[3]);
    playLoop(room->sound("bonus_bg_loop"), "bonus_bg_loop");
    // The slide takes 0.5 seconds, so the picture has rested for 2 when the popup opens.
    after(2.5, [this, spins] {
        BonusGameMediator::showIntro("Bonus_Intro_respin", Value::record({{"free_spins", fmt::to_string(spins)}}));
    });
}

void BonusBSDReSpinMediator::onIntroComplete() {
    FreeSpinsVO spins(vo().id, initData());
    spins.untilTold = true;
    playFreeSpins(std::move(spins));
}

void BonusBSDReSpinMediator::gameEndCallListener(const Value& answer) {
    stopSound("bonus_bg_loop");
    playSound(room->sound("bonus_outro"), "bonus_result");
    showTotal("respin_summary_mc", answer);
}

void BonusBSDReSpinMediator::tidyUp() {
    for (auto* key : {"bonus_bg_loop", "bonus_result"}) stopSound(key);
}

} // namespace zumo
