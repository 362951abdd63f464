/*
 * Carries a step from start() to its single end(). Work and later callbacks pass through guard(),
 * which ignores them once the step is over and turns exceptions into failure. Steps of its own run
 * as a second flow that ends with it.
 */
#include "slots/actions/Action.h"

#include "runtime/core/Log.h"
#include "slots/actions/Flows.h"

namespace zumo {

void Action::start(Flow& flow) {
    _flow = Weak<Flow>(&flow);
    _data = flow.data();
    _status = Status::running;
    guard([this] { execute(); });
}

void Action::guard(const std::function<void()>& work) {
    if (_status != Status::running) return;
    // The work may end the step and release the last other reference to it.
    Ref<Action> keep(this);
    try {
        work();
    } catch (const std::exception& error) {
        actionFailed(error.what());
    }
}

void Action::run(ActionList steps, std::function<void(FlowEnd)> ended, Ref<ActionVO> data) {
    auto flows = injector().get<Flows>();
    // The flow is remembered before its first step runs, so even an early abort reaches it.
    flows->run(this, {.steps = std::move(steps),
                      .data = data ? std::move(data) : _data,
                      .ended = [this, ended = std::move(ended)](FlowEnd end) { guard([&] { ended(end); }); },
                      .started = [this](Flow& flow) { _ownSteps = Weak<Flow>(&flow); }});
}

void Action::after(double seconds, std::function<void()> call) {
    _clock->after(seconds, this, [this, call = std::move(call)] { guard(call); });
}

void Action::actionFailed(std::string_view why) {
    log::error(className(*this), "{}", why);
    end(Status::failed);
}

void Action::abort(ActionAbortionReason reason) {
    if (_status != Status::running) return;
    if (auto steps = _ownSteps.lock()) steps->abort(reason);
    // Aborting its own steps may have ended this one through their callback.
    if (_status != Status::running || !shouldAbortForThisReason(reason)) return;
    log::guarded(className(*this), [this] { abortExecution(); });
    end(Status::aborted);
}

void Action::end(Status status) {
    if (_status != Status::running) return;
    // Set first, so that callbacks from the calls below find the step over. The flow is told last,
    // since it may start the next step at once.
    _status = status;
    listeners().clear();
    if (auto steps = _ownSteps.lock()) steps->abort(ActionAbortionReason::DEFAULT);
    if (auto flow = _flow.lock()) flow->stepEnded();
}

} // namespace zumo
