#pragma once

#include "runtime/mvc/Actor.h"

namespace zumo {

class CommandMap;

/// One thing to do in answer to an event. Made for the event, run once, then dropped, unless it detains itself.
class Command : public Actor {
public:
    /// What the command does. Its event and its dependencies are there.
    virtual void execute() = 0;

    /// The event that this command answers; std::bad_cast when it is of another class.
    template<class E = Event>
    E& event() const {
        return dynamic_cast<E&>(*_event);
    }

protected:
    /// One run of the command. For base classes that do something before and after every execute().
    virtual void perform() { execute(); }
    /// Stays alive after execute(), until released.
    void detain();
    void release();

private:
    friend class CommandMap;
    Ref<Event> _event;
    Weak<CommandMap> _map;
};

/// Which commands run for which events. The same command, event type and event class are mapped once, however often
/// they are asked for.
class CommandMap final : public Object {
public:
    CommandMap(EventDispatcher& bus, Injector& injector) : _bus(&bus), _injector(&injector) {}

    template<class C, class E = Event>
    void map(EventType type, bool oneShot = false) {
        map(type, classOf<C>(), classOf<E>(), oneShot);
    }
    template<class C, class E = Event>
    void unmap(EventType type) {
        unmap(type, classOf<C>(), classOf<E>());
    }
    template<class C, class E = Event>
    bool has(EventType type) const {
        return has(type, classOf<C>(), classOf<E>());
    }

    /// Runs for events of `eventClass` and of those derived from it.
    void map(EventType type, const Class& command, const Class& eventClass, bool oneShot = false);
    void unmap(EventType type, const Class& command, const Class& eventClass);
    bool has(EventType type, const Class& command, const Class& eventClass) const;
    void unmapAll();

    /// Runs a command that is not mapped.
    void run(const Class& command, Event& event);

    std::size_t detained() const { return _detained.size(); }
    /// The detained commands of a class and of those derived from it.
    template<class C>
    std::vector<Ref<C>> detainedOf() const {
        std::vector<Ref<C>> found;
        for (auto& command : _detained)
            if (auto match = cast<C>(command)) found.push_back(match);
        return found;
    }
    /// Drops them all without a word, at the end of the context.
    void releaseAll() { _detained.clear(); }

private:
    friend class Command;
    struct Mapping final : Object {
        Mapping(EventType type, const Class& command, const Class& eventClass, bool oneShot)
            : type(type), command(command), eventClass(eventClass), oneShot(oneShot) {}
        EventType type;
        const Class& command;
        const Class& eventClass;
        bool oneShot;
    };
    void answer(Mapping& mapping, Event& event);

    Ref<EventDispatcher> _bus;
    Injector* _injector;
    std::vector<Ref<Mapping>> _mappings;
    std::vector<Ref<Command>> _detained;
};

} // namespace zumo
