#pragma once

#include "runtime/core/Clock.h"
#include "runtime/mvc/Actor.h"

#include <stdexcept>

namespace zumo {

class ActionList;
class Flow;
enum class FlowEnd { completed, aborted, failed };

/// What the steps of one flow work on together: a spin, the opening of a room, a level-up.
struct ActionVO : Object {};

/// Why running flows are asked to stop.
enum class ActionAbortionReason { DEFAULT, BACK_TO_LOBBY, TOURNAMENT_COMPLETE, SPIN_CLICK, GAMBLE_CLICK };

/// Asks every flow to stop. Each decides for itself whether the reason concerns it.
class ActionExecutionAbortEvent final : public Event {
public:
    static constexpr EventType ABORT{"ActionExecutionAbortEvent.abort"};

    ActionExecutionAbortEvent(EventType type, ActionAbortionReason reason, Ref<Object> spins = {})
        : Event(type), reason(reason), spins(std::move(spins)) {}

    const ActionAbortionReason reason;
    const Ref<Object> spins; ///< for SPIN_CLICK: those that are asked for with this record are to end
};

/// One step of a flow: lock the room, start the reels, show the wins.
///
/// A subclass does its work in execute() and ends it with actionCompleted() or actionFailed(), at once or later. An
/// error that it throws, there or in anything it waits for, is a failure too: a step cannot hold its flow for ever.
class Action : public Actor {
public:
    enum class Status { notStarted, running, completed, failed, aborted };

    /// Whether it must run although its flow was aborted before its turn came: it pays the player something, say.
    static constexpr bool isDuty = false;

    virtual void execute() { actionCompleted(); }

    /// Whether this step may be cut short. Otherwise it finishes what it began while its flow is already over.
    virtual bool shouldAbortForThisReason(ActionAbortionReason) const { return false; }
    /// Leaves the screen and the sound as they should be without this step.
    virtual void abortExecution() {}

    Status status() const { return _status; }

protected:
    void actionCompleted() { end(Status::completed); }
    void actionFailed(std::string_view why);

    /// The record of the flow; std::logic_error when it is of another kind.
    template<class T>
    T& data() const {
        if (auto* record = dataIf<T>()) return *record;
        throw std::logic_error("the flow has no " + std::string(classOf<T>().name()));
    }
    template<class T>
    T* dataIf() const {
        return dynamic_cast<T*>(_data.get());
    }

    /// While the step runs; `method` takes the event class it wants, or nothing.
    template<class Method>
    void listen(EventType type, Method method, int priority = 0) {
        using Handler = detail::HandlerOf<Method>;
        auto* self = static_cast<typename Handler::Owner*>(this);
        listeners().listen(
            bus(), type,
            [this, self, method](Event& event) {
                if constexpr (std::is_invocable_v<Method, typename Handler::Owner*>) {
                    guard([&] { (self->*method)(); });
                } else if (auto* wanted = dynamic_cast<typename Handler::Event*>(&event)) {
                    guard([&] { (self->*method)(*wanted); });
                }
            },
            priority);
    }
    void unlisten(EventType type) { bus().removeListeners(type, this); }

    /// Runs steps of its own, on its own record or another. They are aborted with this one, and end with it.
    void run(ActionList steps, std::function<void(FlowEnd)> ended, Ref<ActionVO> data = {});

    /// Calls later, on the room's clock, unless the step has ended by then.
    void after(double seconds, std::function<void()> call);

    /// For calls that come from elsewhere: nothing happens after the end of the step, and an error fails it.
    void guard(const std::function<void()>& work);

private:
    friend class Flow;
    void start(Flow& flow);
    void abort(ActionAbortionReason reason);
    void end(Status status);

    Status _status = Status::notStarted;
    Weak<Flow> _flow;
    Weak<Flow> _ownSteps;
    Ref<ActionVO> _data;
    Inject<Clock> _clock{"room"};
};

/// Takes the place of a step that a flow is to leave out.
class ActionDoNothing final : public Action {};

} // namespace zumo
