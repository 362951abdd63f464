/*
 * Registers the machine's music and its two bonus games under the names they are looked up by.
 */
#include "slots/machines/guessing/Guessing.h"

#include "slots/machines/guessing/HiLo.h"
#include "slots/machines/guessing/PickAWin.h"

namespace zumo {

void installGuessing(SlotRoomExtendedVersions& machines, BonusGames& games) {
    machines.add("ext_bar_6", MachineExtension().music({.volume = 0.56, .quiet = 0.2, .idleSeconds = 20}));

    games.add<BonusGameHilo, BonusGameHiloMediator>(".bar.hilo.BonusGameHilo");
    games.addFiller(".bar.hilo.BonusGameHiloIntroPopupFormater", {});
    // The second name of each pair is a key of the record that
    // BonusGameHiloMediator::gameEndCallListener builds, so both must change together.
    games.addFiller(
        ".bar.hilo.BonusGameHiloSummaryPopupFormater",
        {{{"totalWin", "totalWin"}, {"score", "bonusWins"}, {"betPerLine", "betPerLine"}, {"bonusWin", "winnings"}}});
    games.add<BonusGamePickAWin, BonusGamePickAWinMediator>(".bar.pickawin.BonusGamePickAWin");
}

} // namespace zumo
