#include "slots/classic/Classic.h"

#include "runtime/mvc/Context.h"
#include "slots/classic/ClassicCalls.h"
#include "slots/classic/ClassicFinds.h"
#include "slots/classic/ClassicRooms.h"
#include "slots/classic/ClassicSteps.h"
#include "slots/classic/Glows.h"
#include "slots/classic/OwnReels.h"
#include "slots/classic/Pips.h"

namespace zumo {

void installClassic(Context& context) {
    auto manners = context.injector().get<Manners>();
    auto& classic = manners->classic;
    classic = manners->newer;
    classic.steps = make<ClassicSteps>();
    classic.calls = &classOf<ClassicCalls>();
    classic.freeSpins = &classOf<OwnReels>();
    classic.finds = &classOf<ClassicFinds>();
    classic.reelsHaveClocks = true;
    classic.messages = {.cheer = "", .calls = true, .namesAllPays = false};
    classic.lineCycle = {.first = 1, .bestOnly = false, .hasSymbolSounds = false};
    classic.machineKey = [](const SlotRoom& room) { return std::string(classicRoomOf(room).plays); };
    context.mediators().map<Pips, PipsMediator>();
    context.mediators().map<Glows, GlowsMediator>();
}

} // namespace zumo
