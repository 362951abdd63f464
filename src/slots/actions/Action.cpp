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
    Ref<Action> keep(this);
    try {
        work();
    } catch (const std::exception& error) {
        actionFailed(error.what());
    }
}

void Action::after(double seconds, std::function<void()> call) {
    _clock->after(seconds, this, [this, call = std::move(call)] { guard(call); });
}

void Action::actionFailed(std::string_view why) {
    log::error(className(*this), "{}", why);
    end(Status::failed);
}

bool Action::abort(ActionAbortionReason reason) {
    if (_status != Status::running || !shouldAbortForThisReason(reason)) return false;
    log::guarded(className(*this), [this] { abortExecution(); });
    end(Status::aborted);
    return true;
}

void Action::end(Status status) {
    if (_status != Status::running) return;
    _status = status;
    listeners().clear();
    if (auto flow = _flow.lock()) flow->stepEnded();
}

} // namespace zumo
