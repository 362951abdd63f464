#pragma once

#include "slots/actions/ActionList.h"

namespace zumo {

class Context;

/// What to run, and how.
struct FlowRequest {
    ActionList steps{};
    Ref<ActionVO> data{}; ///< shared by all steps
    /// Whether the flow stops for an abort request. Without this it runs to its end whatever happens.
    std::function<bool(const ActionExecutionAbortEvent&)> obeys{};
    /// Called once, unless the owner is gone by then.
    std::function<void(FlowEnd)> ended{};
    /// Before the first step.
    std::function<void(Flow&)> started{};
};

/// One flow under way: its steps run one after another, each made when its turn comes. It ends with its owner.
class Flow final : public Object {
public:
    const Ref<ActionVO>& data() const { return _request.data; }

private:
    friend class Action;
    friend class Flows;
    void advance();
    Ref<Action> makeStep(const ActionList::Step& step);
    void stepEnded();
    /// Steps that would not be cut short finish, and duties are done, after its end has been told.
    void abort(ActionAbortionReason reason);
    /// The same without waiting for anything that takes time, and without a word.
    void abandon();
    void end(FlowEnd how);
    void tell(FlowEnd how);
    bool stepRuns() const { return _current && _current->status() == Action::Status::running; }

    FlowRequest _request;
    Weak<Object> _owner;
    Weak<Injector> _injector;
    Ref<Action> _current;
    std::size_t _next = 0;
    bool _busy = false; ///< a step is being started or aborted: whoever does it goes on from there
    bool _aborted = false;
    bool _told = false;
    bool _over = false;
};

/// Runs every behaviour of a room that takes more than one step.
///
///     flows->run(this, {.steps = ActionList::of<ActionSaveMachineState, ActionRoomToLobby>(),
///                       .ended = [this](FlowEnd) { release(); }});
class Flows final : public Actor {
public:
    void postConstruct() override { listen(ActionExecutionAbortEvent::ABORT, &Flows::onAbort); }

    ActionSwaps swaps; ///< steps that are done another way just now, whoever lists them

    void run(Object* owner, FlowRequest request);
    /// Runs a single step outside any other flow.
    template<class A>
    void run(Object* owner, std::function<void(FlowEnd)> ended = {}) {
        run(owner, {.steps = ActionList::of<A>(), .ended = std::move(ended)});
    }

    /// Drops all flows where they stand, but for duties that can be done at once; nobody is told. For a room that is
    /// being left.
    void abandonAll();
    std::size_t running() const;

private:
    void onAbort(ActionExecutionAbortEvent& event);
    std::vector<Ref<Flow>> _flows;
};

void installActions(Context& context);

} // namespace zumo
