/*
 * Plays free spins on the room's own machine as a list of steps: load their strips, bring their
 * console, spin, remove the console, reload the machine. The steps share one ActionVOFreeSpin,
 * which also records how the spins ended and whether the console is up. tidyUp() reads it to cut a
 * run short.
 */
#include "slots/bonus/FreeSpinFlow.h"

#include "slots/bonus/BonusConsole.h"
#include "slots/room/RoomInit.h"
#include "slots/room/RoomModel.h"

namespace zumo {

void FreeSpinFlow::play(FreeSpinsVO spins, Callback<FlowEnd> ended) {
    _run = make<ActionVOFreeSpin>();
    _run->spins = std::move(spins);
    // Has to come before loadCall(), which makes the reload call from these settings.
    _run->settings->playFree(_run->spins.bonusGameId, _run->spins.record, *room->model().roomSpinVO->console);
    // The machine has their strips while they last.
    auto load = [call = loadCall(*_run->settings)](ActionReloadMachine& step) { step.call = call; };
    // Only the first reload is given that call; the last one, after the spins, runs without it.
    auto steps = ActionList().add<ActionReloadMachine>(load).add(
        ActionList::of<ActionAddFreeSpinConsole, ActionFreeSpinLoop, ActionRemoveFreeSpinConsole,
                       ActionReloadMachine>());
    auto over = [run = _run, ended = std::move(ended)](FlowEnd end) {
        // A flow that stops early is reported by what the loop left in run->end. That is "failed"
        // until the loop has ended, so trouble while loading counts as failed; if the spins
        // completed and a later step broke, the result is still "completed".
        ended(end == FlowEnd::completed ? end : run->end);
    };
    flows->run(this, {.steps = std::move(steps), .data = _run, .ended = std::move(over)});
}

void FreeSpinFlow::tidyUp() {
    // Taking _run out first makes a second call do nothing. The local reference keeps the data
    // alive through the abort.
    auto run = std::exchange(_run, nullptr);
    if (!run || !room->isOpen()) return;
    dispatch<ActionExecutionAbortEvent>(ActionExecutionAbortEvent::ABORT, ActionAbortionReason::SPIN_CLICK,
                                        run->settings);
    // Looked at after the abort, and false once the removal step has run, so the console is not
    // removed twice.
    if (run->hasConsole) dispatch<ConsoleEvent>(ConsoleEvent::REMOVE);
}

void ActionAddFreeSpinConsole::execute() {
    auto& run = data<ActionVOFreeSpin>();
    // The total must be set before the console is made, since the console is built from these
    // spins.
    run.spins.total = static_cast<int>(whole(run.spins.record["feature_total_count"]));
    run.hasConsole = true;
    dispatch<ConsoleChangeEvent>(ConsoleEvent::CHANGE, make<BonusFreeSpinConsole>(run.spins));
    actionCompleted();
}

void ActionFreeSpinLoop::execute() {
    auto& run = data<ActionVOFreeSpin>();
    auto machine = room->machines().main();
    if (run.spins.prepare) run.spins.prepare(*machine);
    loop->play(machine->id(), run.settings, run.spins, {this, [this, &run](FlowEnd end) {
                                                            // Stored before the step completes or fails, because
                                                            // the flow's end callback reads it.
                                                            run.end = end;
                                                            if (end == FlowEnd::completed) return actionCompleted();
                                                            actionFailed("a free spin was cut off");
                                                        }});
}

void ActionRemoveFreeSpinConsole::execute() {
    // From here on the console is this step's to remove, and tidyUp() leaves it alone.
    data<ActionVOFreeSpin>().hasConsole = false;
    dispatch<ConsoleEvent>(ConsoleEvent::REMOVE);
    actionCompleted();
}

} // namespace zumo
