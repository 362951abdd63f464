/*
 * Sets up the classic rooms: one call fills in a Manner with the classes, steps and settings that
 * they use, and maps their views to mediators.
 */
#include "slots/classic/Classic.h"

#include "runtime/mvc/Context.h"
#include "slots/classic/ClassicCalls.h"
#include "slots/classic/ClassicConsole.h"
#include "slots/classic/ClassicFinds.h"
#include "slots/classic/ClassicRooms.h"
#include "slots/classic/ClassicSteps.h"
#include "slots/classic/Glows.h"
#include "slots/classic/OwedGames.h"
#include "slots/classic/OwnReels.h"
#include "slots/classic/Pips.h"
#include "slots/rounds/RoundMachine.h"

namespace zumo {

void installClassic(Context& context) {
    // Mapped first, because the next line takes the OwedGames from the injector for the steps.
    context.injector().mapSingleton<OwedGames>();
    const auto steps = make<ClassicSteps>(context.injector().get<OwedGames>());
    // The steps are made once and held by the lambda, so they outlive this function and each
    // Manner set up here shares them; parts such as the console and the finds are named by class
    // instead.
    context.injector().get<Manners>()->inClassicRooms([steps](Manner& classic) {
        classic.steps = steps;
        classic.calls = ClassOf<ClassicCalls>();
        classic.freeSpins = ClassOf<OwnReels>();
        classic.console = ClassOf<ClassicConsole>();
        classic.finds = ClassOf<ClassicFinds>();
        classic.round = ClassOf<ReloadedRoundMachine>();
        classic.replace<ActionResetComponents, ActionDoNothing>();
        classic.replace<ActionPlayBonusGames, ClassicPlayBonusGames>();
        classic.reelsHaveClocks = true;
        classic.clicks = false;
        classic.namesGames = true;
        classic.ownLines = 25;
        classic.freeSpinTile = "bonus_machine_bg_tile";
        classic.freeSpinBorder = "bonus_machine_border";
        classic.isHostsOwn = true;
        classic.messages = {.cheer = "", .calls = true, .namesAllPays = false};
        classic.lineCycle = {.first = 1, .bestOnly = false, .hasSymbolSounds = false};
        // The key comes from what classicRoomOf() says the room plays, so rooms with the same
        // plays get the same key.
        classic.machineKey = [](const SlotRoom& room) { return std::string(classicRoomOf(room).plays); };
    });
    context.mediators().map<ClassicConsole, ConsoleMediator>();
    context.mediators().map<Pips, PipsMediator>();
    context.mediators().map<Glows, GlowsMediator>();
}

} // namespace zumo
