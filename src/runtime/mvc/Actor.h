#pragma once

#include "runtime/core/Event.h"
#include "runtime/mvc/Injector.h"

namespace zumo {

/// The listeners of one owner on any number of dispatchers, to be removed together.
class EventMap {
public:
    explicit EventMap(Object* owner) : _owner(owner) {}
    EventMap(const EventMap&) = delete;
    EventMap& operator=(const EventMap&) = delete;

    template<class Method>
    requires std::is_member_function_pointer_v<Method>
    void listen(EventDispatcher& dispatcher, EventType type, Method method, int priority = 0) {
        dispatcher.addListener(type, static_cast<typename detail::HandlerOf<Method>::Owner*>(_owner), method, priority);
        remember(dispatcher);
    }
    void listen(EventDispatcher& dispatcher, EventType type, std::function<void(Event&)> call, int priority = 0) {
        dispatcher.addListener(type, _owner, std::move(call), priority);
        remember(dispatcher);
    }
    template<class Method>
    void unlisten(EventDispatcher& dispatcher, EventType type, Method method) {
        dispatcher.removeListener(type, static_cast<typename detail::HandlerOf<Method>::Owner*>(_owner), method);
    }
    void clear();

private:
    void remember(EventDispatcher& dispatcher);
    Object* _owner;
    std::vector<Weak<EventDispatcher>> _dispatchers;
};

/// Whoever hears and speaks on the context's channel: models, services, commands, mediators.
/// Made by the injector, which gives it the context.
class Actor : public Object {
protected:
    template<class Method>
    void listen(EventType type, Method method, int priority = 0) {
        _listeners.listen(*_bus, type, method, priority);
    }
    template<class Method>
    void unlisten(EventType type, Method method) {
        if (_bus) _listeners.unlisten(*_bus, type, method);
    }
    /// False when nobody listens, or when the context is gone.
    template<class E = Event, class... Args>
    bool dispatch(EventType type, Args&&... args) {
        return _bus && _bus->dispatch<E>(type, std::forward<Args>(args)...);
    }
    bool dispatch(Event& event) { return _bus && _bus->dispatch(event); }

    EventMap& listeners() { return _listeners; }
    EventDispatcher& bus() const { return *_bus; }
    Injector& injector() const { return *_injector.get(); }

private:
    Inject<EventDispatcher> _bus;
    Weak<Injector> _injector{Injector::building()};
    EventMap _listeners{this};
};

} // namespace zumo
