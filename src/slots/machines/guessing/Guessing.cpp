#include "slots/machines/guessing/Guessing.h"

#include "slots/machines/QuietingRoom.h"
#include "slots/machines/guessing/HiLo.h"
#include "slots/machines/guessing/PickAWin.h"
#include "slots/room/RoomModel.h"

namespace zumo {

namespace {
class Ext_BAR_6_RoomModel final : public RoomModel {
public:
    Ext_BAR_6_RoomModel() {
        isPlayAmbientSound = true;
        playReelSpinSound = false;
    }
};

class Ext_BAR_6_RoomView final : public RoomView {};

class Ext_BAR_6_RoomMediator final : public QuietingRoomMediator {
public:
    Ext_BAR_6_RoomMediator() : QuietingRoomMediator({.full = 0.56, .quiet = 0.2, .idleSeconds = 20}) {}
};
} // namespace

void installGuessing(SlotRoomExtendedVersions& machines, BonusGames& games) {
    machines.add("ext_bar_6", MachineExtension()
                                  .roomModel<Ext_BAR_6_RoomModel>()
                                  .roomView<Ext_BAR_6_RoomView>()
                                  .mediator<Ext_BAR_6_RoomView, Ext_BAR_6_RoomMediator>());

    games.add<BonusGameHilo, BonusGameHiloMediator>(".bar.hilo.BonusGameHilo");
    games.addFiller(".bar.hilo.BonusGameHiloIntroPopupFormater", {});
    games.addFiller(
        ".bar.hilo.BonusGameHiloSummaryPopupFormater",
        {{{"totalWin", "totalWin"}, {"score", "bonusWins"}, {"betPerLine", "betPerLine"}, {"bonusWin", "winnings"}}});
    games.add<BonusGamePickAWin, BonusGamePickAWinMediator>(".bar.pickawin.BonusGamePickAWin");
}

} // namespace zumo
