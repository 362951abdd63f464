/*
 * Passes the room's registries to each tapping feature in turn. Sticky wilds and quick pay also
 * get the machines and the classic-room manners; the other three get only the bonus games.
 */
#include "slots/machines/tapping/Tapping.h"

#include "slots/machines/tapping/BigSpin.h"
#include "slots/machines/tapping/InstantCoins.h"
#include "slots/machines/tapping/QuickPay.h"
#include "slots/machines/tapping/StickyWilds.h"
#include "slots/machines/tapping/TileMatch.h"

namespace zumo {

void installTapping(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners) {
    installStickyWilds(machines, manners);
    installTileMatch(games);
    installInstantCoins(games);
    installQuickPay(machines, games, manners);
    installBigSpin(games);
}

} // namespace zumo
