#include "slots/actions/Flows.h"

#include "runtime/core/Log.h"
#include "runtime/mvc/Context.h"

namespace zumo {

void Flow::advance() {
    Ref<Flow> keep(this);
    while (!_over) {
        if (_next == _request.steps.steps().size()) return end(FlowEnd::completed);
        auto action = makeStep(_request.steps.steps()[_next++]);
        if (!action) return end(FlowEnd::failed);
        _current = action;
        _starting = true;
        action->start(*this);
        _starting = false;
        if (action->status() == Action::Status::running) return;
        if (action->status() == Action::Status::failed) return end(FlowEnd::failed);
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
    return ready ? action : nullptr;
}

void Flow::stepEnded() {
    if (_over || _starting) return; // the loop above goes on by itself
    if (_current->status() == Action::Status::failed)
        end(FlowEnd::failed);
    else
        advance();
}

void Flow::abort(const ActionExecutionAbortEvent& event) {
    if (_over || !_request.obeys || !_request.obeys(event)) return;
    _over = true;
    if (_current) _current->abort(event.reason);
    end(FlowEnd::aborted);
}

void Flow::end(FlowEnd how) {
    _over = true;
    auto ended = std::exchange(_request.ended, {});
    if (ended && _owner) log::guarded("Flow", [&] { ended(how); });
}

void Flows::run(Object* owner, FlowRequest request) {
    Turn turn;
    auto flow = make<Flow>();
    flow->_request = std::move(request);
    flow->_owner = Weak<Object>(owner);
    flow->_injector = Weak<Injector>(&injector());
    std::erase_if(_flows, [](auto& other) { return other->finished(); });
    _flows.push_back(flow);
    flow->advance();
}

void Flows::abandonAll() {
    for (auto& flow : std::exchange(_flows, {})) {
        flow->_over = true;
        flow->_request.ended = {};
        flow->_current = nullptr;
    }
}

std::size_t Flows::running() const {
    return static_cast<std::size_t>(std::ranges::count_if(_flows, [](auto& flow) { return !flow->_over; }));
}

void Flows::onAbort(ActionExecutionAbortEvent& event) {
    auto flows = _flows;
    for (auto& flow : flows) flow->abort(event);
}

void installActions(Context& context) { context.injector().mapSingleton<Flows>(); }

} // namespace zumo
