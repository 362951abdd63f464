/*
 * Fills the registries of machines, bonus games and manners: first with machines that options
 * alone describe, then through one installer for each feature. The registries must already be
 * known to the injector, since what it returns is dereferenced at once.
 */
#include "slots/machines/HouseMachines.h"

#include "runtime/mvc/Context.h"
#include "slots/machines/cascades/Cascades.h"
#include "slots/machines/changingreels/ColumnWilds.h"
#include "slots/machines/changingreels/MysterySymbols.h"
#include "slots/machines/changingreels/TeamRace.h"
#include "slots/machines/freespinmeter/FreeSpinMeter.h"
#include "slots/machines/guessing/Guessing.h"
#include "slots/machines/mappicks/MapPicks.h"
#include "slots/machines/ninereels/NineReels.h"
#include "slots/machines/risingnotes/RisingNotes.h"
#include "slots/machines/scenery/Scenery.h"
#include "slots/machines/shields/Shields.h"
#include "slots/machines/spotlight/Spotlight.h"
#include "slots/machines/stonepairs/StonePairs.h"
#include "slots/machines/tapping/Tapping.h"
#include "slots/machines/workbench/Workbench.h"

namespace zumo {

void installHouseMachines(Context& context) {
    auto& machines = *context.injector().get<SlotRoomExtendedVersions>();
    for (auto* key : {"house", "ext_wom_22"}) machines.add(key, MachineExtension().music({.reelsAreHeard = true}));
    machines.add("ext_sd_5", MachineExtension().music({.reelsAreHeard = true}).plainBonuses());
    // Nothing is set here, but the key still gets its entry.
    machines.add("ext_tot_2", {}); // its rounds bring their classes by themselves
    // Fetched once and passed on by reference, so the installers below share the same registries.
    // Each is handed only those it works with: installTeamRace and installStonePairs get the bonus
    // games and no list of machines.
    auto& games = *context.injector().get<BonusGames>();
    auto& manners = *context.injector().get<Manners>();
    installFreeSpinMeter(machines, manners);
    installCascades(machines, manners);
    installMysterySymbols(machines, manners);
    installRisingNotes(machines);
    installColumnWilds(machines, games, manners);
    installTeamRace(games);
    installGuessing(machines, games);
    installMapPicks(machines, games, manners);
    installShields(machines, games, manners);
    installScenery(machines, games);
    installStonePairs(games);
    installSpotlight(machines, games, manners);
    installNineReels(machines, games);
    installTapping(machines, games, manners);
    installWorkbench(machines, manners);
}

} // namespace zumo
