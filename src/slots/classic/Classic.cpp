#include "slots/classic/Classic.h"

#include "runtime/mvc/Context.h"
#include "slots/classic/ClassicCalls.h"
#include "slots/classic/ClassicConsole.h"
#include "slots/classic/ClassicFinds.h"
#include "slots/classic/ClassicRooms.h"
#include "slots/classic/ClassicSteps.h"
#include "slots/classic/Glows.h"
#include "slots/classic/OwnReels.h"
#include "slots/classic/Pips.h"
#include "slots/host/QelEvents.h"
#include "slots/room/LeaveRoom.h"
#include "slots/rounds/RoundMachine.h"

namespace zumo {

namespace {
/// Out of a classic room a publisher's host takes its players itself: for them it is all of the game.
class HostExit final : public SlotsActor {
public:
    void postConstruct() override { listen(LeavingEvent::LEAVING, &HostExit::onLeaving); }

private:
    void onLeaving(LeavingEvent& leaving) {
        if (!_player->qelUser || _room->runningNewCode()) return;
        auto answer = leaving.hold();
        dispatch<QelGameEvent>(QelGameEvent::QEL_GAME_EVENT, QelGameEvent::QEL_EXIT_GAME);
        answer(false);
    }

    Inject<SlotsPlayer> _player;
    Inject<SlotRoom> _room;
};
} // namespace

void installClassic(Context& context) {
    context.injector().get<Manners>()->inClassicRooms([](Manner& classic) {
        classic.steps = make<ClassicSteps>();
        classic.calls = ClassOf<ClassicCalls>();
        classic.freeSpins = ClassOf<OwnReels>();
        classic.console = ClassOf<ClassicConsole>();
        classic.finds = ClassOf<ClassicFinds>();
        classic.round = ClassOf<ReloadedRoundMachine>();
        classic.replace<ActionResetComponents, ActionDoNothing>();
        classic.replace<ActionPlayBonusGames, ClassicPlayBonusGames>();
        classic.reelsHaveClocks = true;
        classic.messages = {.cheer = "", .calls = true, .namesAllPays = false};
        classic.lineCycle = {.first = 1, .bestOnly = false, .hasSymbolSounds = false};
        classic.machineKey = [](const SlotRoom& room) { return std::string(classicRoomOf(room).plays); };
    });
    context.injector().mapSingleton<HostExit>();
    context.injector().get<HostExit>(); // hears from now on
    context.mediators().map<ClassicConsole, ConsoleMediator>();
    context.mediators().map<Pips, PipsMediator>();
    context.mediators().map<Glows, GlowsMediator>();
}

} // namespace zumo
