/*
 * Makes spinning available in a context: newer rooms get their step lists, FreeSpinLoop can be
 * injected, and a SPIN event runs the spin command.
 */
#include "slots/spin/Spin.h"

#include "runtime/mvc/Context.h"
#include "slots/room/SpinEvents.h"
#include "slots/spin/FreeSpinLoop.h"
#include "slots/spin/NewerSteps.h"
#include "slots/spin/SpinCommand.h"

namespace zumo {

void installSpin(Context& context) {
    context.injector().get<Manners>()->newer.steps = make<NewerSteps>();
    context.injector().mapClass<FreeSpinLoop>();
    context.commands().map<SpinActionQueueExecuteCommand, SlotMachinSpinEvent>(SlotMachinSpinEvent::SPIN);
}

} // namespace zumo
