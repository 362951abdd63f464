#pragma once

#include "slots/core/SlotsActor.h"

#include <deque>

namespace zumo {

/// Lets events of one type through one at a time: the next follows when a trigger says that the work of the one before
/// is done. Without the trigger they wait until the queue is cleaned up, which lets all of them through.
class EventQObject final : public SlotsActor {
public:
    EventQObject(EventType event, EventType trigger);
    void cleanUp() override;

    const EventType event;
    const EventType trigger;

private:
    void onEvent(Event& event);
    void onTrigger();
    void pass(Ref<Event> event);

    std::deque<Ref<Event>> _pending; ///< the first is being worked on
    const Event* _passing = nullptr;
};

/// The queues of a context. They end with a restart.
class EventQManager final : public SlotsService {
public:
    void registerQueue(EventType event, EventType trigger);
    /// Ends the newest queue for this type of event.
    void deRegister(EventType event);
    void cleanUp() override;

private:
    void onInit() override;
    std::vector<Ref<EventQObject>> _queues;
};

} // namespace zumo
