/*
 * Lights up single symbols of the main machine. Answers to spins mark symbols that count in a
 * shared round, and a scattered win that triggers a bonus marks its own. Both go through showGlow,
 * which only adds; the beginning of free spins, the close of a bonus game or the end of a round
 * removes all glows together.
 */
#include "slots/classic/Glows.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/core/SocialBonusEvent.h"
#include "slots/reels/SymbolView.h"
#include "slots/room/FreeSpins.h"
#include "slots/room/Layout.h"
#include "slots/room/RoomModel.h"
#include "spriter/SpriterMC.h"

namespace zumo {

void GlowsMediator::onRegister() {
    // The glows lie over the reels and must not catch touches meant for what is below.
    view().setTouchable(false);
    listen(ActionGetSpinData::SPIN_RESPONSE, &GlowsMediator::onAnswer);
    listen(WinEvent::PLAY_LINE_WIN, &GlowsMediator::onWin);
    for (auto over : {freeSpins::BEGIN, BonusGameCloseEvent::CLOSE, SocialBonusEvent::ROUND_ENDS})
        listen(over, &GlowsMediator::disposeGlow);
}

void GlowsMediator::onAnswer(SpinAnsweredEvent& event) {
    auto& flags = event.spin->answer["social_symbol_position"];
    // The flags are listed by reel, then by row, and only a 1 lights its symbol.
    for (int reel = 0; reel < static_cast<int>(flags.size()); ++reel)
        for (int row = 0; row < static_cast<int>(flags[reel].size()); ++row)
            if (looselyEqual(flags[reel][row], 1)) showGlow(reel, row);
}

void GlowsMediator::onWin(WinEvent& event) {
    // Only the first line of the event is looked at, and the list must not be empty: at() would
    // throw.
    auto& win = *event.lines.at(0);
    const bool isInFreeSpins = room->model().isInFreeSpins();
    if (!win.triggersBonus() || win.mode != WinMode::scatter || isInFreeSpins) return;
    for (auto& reel : room->machines().main()->getVO()->reels)
        for (int row : win.rowsOn(reel->id)) showGlow(reel->id, row);
}

void GlowsMediator::showGlow(int reel, int row) {
    auto& machine = *room->machines().main()->getVO();
    const auto side = machine.reels.at(0)->symbolWidth;
    const auto middle = SlotViewConfig::point(SlotViewConfigRoomKeys::MACHINE_PLACE) + machine.centerOf(reel, row);
    if (auto rig = room->rig("border_glow_scml")) {
        // The rig is placed by its corner, the image below by its middle. With a side of 100 and a
        // middle of (250, 150) the rig goes to (200, 100).
        rig->setPosition(middle - Point{side / 2, side / 2});
        rig->setLoop(true);
        rig->play();
        return void(view().addChild(rig));
    }
    auto glow = view().add<Image>(room->art()->glow(side, side, machine.paylineThickness));
    glow->centerPivot();
    glow->setColor(0xFFE68A);
    glow->setPosition(middle);
    // One beat takes a second, half to fade to 0.35 and half to come back.
    auto beat = make<Timeline>(&view());
    beat->then(tween(&view(), glow, 0.5, ease::quadInOut).alpha(0.35));
    beat->then(tween(&view(), glow, 0.5, ease::quadInOut).alpha(1));
    beat->setRepeat(Motion::forever);
    beat->start(*clock);
}

} // namespace zumo
