#pragma once

#include "runtime/core/Object.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace zumo {

/// The name of a kind of event. A constant costs nothing; a text from outside is kept for the life of the program.
class EventType {
public:
    template<std::size_t N>
    consteval EventType(const char (&text)[N]) : EventType(std::string_view(text, N - 1), 0) {}
    static EventType named(std::string_view text);

    constexpr std::string_view text() const { return _text; }
    constexpr std::uint64_t hash() const { return _hash; }
    constexpr bool operator==(const EventType& other) const { return _hash == other._hash && _text == other._text; }

private:
    constexpr EventType(std::string_view text, int) : _text(text), _hash(14695981039346656037u) {
        for (char c : text) _hash = (_hash ^ static_cast<unsigned char>(c)) * 1099511628211u;
    }
    std::string_view _text;
    std::uint64_t _hash;
};

/// Something that happened. Subclasses add what there is to say about it as typed fields.
/// An event may be kept and dispatched again, also by one of its listeners: each round has its own target and can be
/// stopped by itself.
class Event : public Object {
public:
    explicit Event(EventType type, bool bubbles = false) : _type(type), _bubbles(bubbles) {}

    EventType type() const { return _type; }
    bool bubbles() const { return _bubbles; }

    /// Where it was dispatched, and whose listeners are being called now.
    Object* target() const { return _round.target; }
    Object* currentTarget() const { return _round.currentTarget; }

    /// Ends the way up the display tree after this object's listeners.
    void stopPropagation() { _round.stopped = true; }
    /// Also skips this object's remaining listeners.
    void stopImmediatePropagation() { _round.stopped = _round.stoppedNow = true; }
    bool stopped() const { return _round.stopped; }

    void preventDefault() { _round.defaultPrevented = true; }
    bool defaultPrevented() const { return _round.defaultPrevented; }

private:
    friend class EventDispatcher;
    struct Round {
        bool running = false;
        bool stopped = false;
        bool stoppedNow = false;
        bool defaultPrevented = false;
        Object* target = nullptr;
        Object* currentTarget = nullptr;
    };
    EventType _type;
    bool _bubbles;
    Round _round;
};

namespace detail {
template<class F>
struct HandlerOf;
template<class C, class E>
struct HandlerOf<void (C::*)(E&)> {
    using Owner = C;
    using Event = E;
};
template<class C>
struct HandlerOf<void (C::*)()> {
    using Owner = C;
    using Event = zumo::Event;
};

/// Tells two member functions apart.
struct MethodKey {
    std::uintptr_t words[2] = {0, 0};
    template<class M>
    static MethodKey of(M method) {
        static_assert(sizeof(M) == sizeof(words));
        MethodKey key;
        __builtin_memcpy(key.words, &method, sizeof(words));
        return key;
    }
    bool operator==(const MethodKey&) const = default;
};

struct Listener {
    Weak<Object> owner;
    MethodKey method; ///< zero for a function object, which equals no other listener
    std::function<void(Event&)> call;
    int priority;
    bool removed = false;
};
using Listeners = std::vector<std::shared_ptr<Listener>>;
} // namespace detail

/// Calls listeners, in order of priority, then of registration.
///
/// A dispatch calls the listeners that were there when it began and skips those removed meanwhile. Every listener has
/// an owner and ends with it. What a listener throws is logged and does not stop the next.
class EventDispatcher : public Object {
public:
    /// `method` takes the event class it wants, or nothing; events of other classes pass it by.
    /// The same method of the same owner counts once.
    template<class Owner, class Method>
    requires std::is_member_function_pointer_v<Method>
    void addListener(EventType type, Owner* owner, Method method, int priority = 0) {
        using Handler = detail::HandlerOf<Method>;
        using Wanted = typename Handler::Event;
        auto* self = static_cast<typename Handler::Owner*>(owner);
        add(type, *owner, detail::MethodKey::of(method), priority, [self, method](Event& event) {
            if constexpr (std::is_invocable_v<Method, typename Handler::Owner*>) {
                (self->*method)();
            } else if constexpr (std::is_same_v<Wanted, Event>) {
                (self->*method)(event);
            } else if (auto* wanted = dynamic_cast<Wanted*>(&event)) {
                (self->*method)(*wanted);
            }
        });
    }
    /// For a function object; it ends with the owner or with removeListeners(owner).
    void addListener(EventType type, Object* owner, std::function<void(Event&)> call, int priority = 0) {
        add(type, *owner, {}, priority, std::move(call));
    }

    template<class Owner, class Method>
    requires std::is_member_function_pointer_v<Method>
    void removeListener(EventType type, Owner* owner, Method method) {
        remove(type, owner, detail::MethodKey::of(method));
    }
    /// All of the owner's listeners, of one type or of every type.
    void removeListeners(EventType type, const Object* owner);
    void removeListeners(const Object* owner);
    void removeAllListeners();

    bool hasListener(EventType type) const;

    /// False when nobody was there to hear it. Overridden where events travel on, as in the display tree.
    virtual bool dispatch(Event& event);
    template<class E = Event, class... Args>
    bool dispatch(EventType type, Args&&... args) {
        auto event = make<E>(type, std::forward<Args>(args)...);
        return dispatch(*event);
    }

protected:
    /// Calls this object's own listeners, for an event that began at `target`.
    bool deliver(Event& event, Object& target);
    /// Somebody listens for this type from now on. Objects that have to be asked for their events hear of it here.
    virtual void onListenerAdded(EventType) {}
    /// Lasts as long as a dispatch. What the event was told in a round that still runs further out is there again
    /// afterwards.
    class Round {
    public:
        explicit Round(Event& event) : _event(&event), _outer(std::exchange(event._round, {.running = true})) {}
        ~Round() {
            if (_outer.running)
                _event->_round = _outer;
            else
                _event->_round.running = false;
        }
        Round(const Round&) = delete;
        Round& operator=(const Round&) = delete;

    private:
        Turn _turn;
        Ref<Event> _event;
        Event::Round _outer;
    };

private:
    struct Entry {
        EventType type;
        std::shared_ptr<detail::Listeners> listeners; ///< copied before a change while a dispatch walks it
    };
    void add(EventType type, Object& owner, detail::MethodKey method, int priority, std::function<void(Event&)> call);
    void remove(EventType type, const Object* owner, detail::MethodKey method);
    const Entry* find(EventType type) const;
    template<class Test>
    static void removeWhere(Entry& entry, Test test);

    std::unique_ptr<std::vector<Entry>> _entries; ///< most objects of a screen have no listeners at all
};

} // namespace zumo
