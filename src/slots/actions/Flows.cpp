/*
 * Runs the steps of a flow one after another and reports the outcome to its owner at most once.
 * Flow::advance() starts steps until one has to wait; that step's end comes back through
 * stepEnded(). After an abort only duties are left to run. Flows holds the flows and passes abort
 * events to those that obey them.
 */
#include "slots/actions/Flows.h"

#include "runtime/core/Log.h"
#include "runtime/mvc/Context.h"

namespace zumo {

void Flow::advance() {
    Ref<Flow> keep(this);
    while (!_over) {
        if (!_owner && !_aborted) return end(FlowEnd::aborted); // nobody waits for duties, and they are done
        if (_next == _request.steps.steps().size()) return end(FlowEnd::completed);
        _current = makeStep(_request.steps.steps()[_next++]);
        if (_current) {
            // A step that ends within start() calls stepEnded(), which returns while this is set;
            // the loop then goes on without recursion.
            _busy = true;
            _current->start(*this);
            _busy = false;
            if (stepRuns()) return;
        }
        // After an abort a failed duty does not keep the following ones from running.
        if (!_aborted && (!_current || _current->status() == Action::Status::failed)) return end(FlowEnd::failed);
    }
}

Ref<Action> Flow::makeStep(const ActionList::Step& step) {
    Ref<Action> action;
    bool ready = log::guarded(step.action->name(), [&] {
        auto injector = _injector.lock();
        if (!injector) throw std::logic_error("the context is gone");
        action = cast<Action>(injector->make(*step.action));
        if (!action) throw std::logic_error("listed as a step but is none");
        if (step.prepare) step.prepare(*action);
    });
    // An error while making or preparing the step is logged and leaves no step.
    return ready ? action : nullptr;
}

void Flow::stepEnded() {
    if (_over || _busy) return;
    if (!_aborted && _current->status() == Action::Status::failed) return end(FlowEnd::failed);
    advance();
}

void Flow::abort(ActionAbortionReason reason) {
    if (_over || std::exchange(_aborted, true)) return;
    Ref<Flow> keep(this);
    _request.steps.keepDuties(_next);
    // Keeps the ending step from advancing the flow before the owner is told.
    bool wasBusy = std::exchange(_busy, true);
    if (_current) _current->abort(reason);
    _busy = wasBusy;
    tell(FlowEnd::aborted);
    // If the step refuses to stop, its own end continues the flow; if advance() is already at
    // work, its loop does.
    if (!_busy && !stepRuns()) advance();
}

// Tells nobody. Duties still start, but one that has to wait is let go together with the flow.
void Flow::abandon() {
    if (_over) return;
    Ref<Flow> keep(this);
    _told = _aborted = true;
    _request.ended = {};
    _request.steps.keepDuties(_next);
    _current = nullptr;
    advance();
    _over = true;
    _current = nullptr;
}

void Flow::end(FlowEnd how) {
    _over = true;
    tell(how);
}

void Flow::tell(FlowEnd how) {
    if (std::exchange(_told, true)) return;
    auto ended = std::exchange(_request.ended, {});
    if (ended && _owner) log::guarded("Flow", [&] { ended(how); });
}

void Flows::run(Object* owner, FlowRequest request) {
    Turn turn;
    auto flow = make<Flow>();
    flow->_request = std::move(request);
    flow->_request.steps.replace(swaps);
    flow->_owner = Weak<Object>(owner);
    flow->_injector = Weak<Injector>(&injector());
    // Aborted flows that still wait for a step are not over and stay.
    std::erase_if(_flows, [](auto& other) { return other->_over; });
    _flows.push_back(flow);
    if (flow->_request.started) flow->_request.started(*flow);
    flow->advance();
}

void Flows::abandonAll() {
    // The list is emptied first, so duties that start flows do not disturb the loop.
    for (auto& flow : std::exchange(_flows, {})) flow->abandon();
}

std::size_t Flows::running() const {
    return static_cast<std::size_t>(std::ranges::count_if(_flows, [](auto& flow) { return !flow->_told; }));
}

void Flows::onAbort(ActionExecutionAbortEvent& event) {
    // Works on a copy, because what hears of an abort may run new flows.
    auto flows = _flows;
    for (auto& flow : flows)
        if (!flow->_told && flow->_request.obeys && flow->_request.obeys(event)) flow->abort(event.reason);
}

void installActions(Context& context) { context.injector().mapSingleton<Flows>(); }

} // namespace zumo
