#pragma once

#include "runtime/core/Event.h"
#include "runtime/motion/Ease.h"
#include "runtime/motion/Motion.h"

#include <concepts>

namespace zumo {

/// Between two values. A type of its own (a rectangle, say) joins in with a mix() beside it.
template<class V>
requires std::is_arithmetic_v<V> V mix(V from, V to, double share) {
    if (share == 1) return to;
    double value = static_cast<double>(from) + (static_cast<double>(to) - static_cast<double>(from)) * share;
    if constexpr (std::is_integral_v<V>)
        return static_cast<V>(std::llround(value));
    else
        return static_cast<V>(value);
}
/// Between two colours, each channel for itself: 0xRRGGBB or 0xAARRGGBB.
std::uint32_t mixColors(std::uint32_t from, std::uint32_t to, double share);

/// Moves properties of one object from where they stand to where they should be.
class Tween final : public Motion {
public:
    /// One property on its way.
    struct Track {
        explicit Track(detail::MethodKey key) : key(key) {}
        virtual ~Track() = default;
        virtual void capture() = 0;
        virtual void show(double share) = 0;
        detail::MethodKey key; ///< of the setter; zero for one that no other tween can know
        bool lost = false;     ///< a newer tween has taken the property over
    };

    Tween(Object* owner, Object* target, double seconds, Ease ease);

    void add(std::unique_ptr<Track> track) { _tracks.push_back(std::move(track)); }
    double length() const override { return _seconds; }

protected:
    void begin() override;
    void show(double time) override;
    void rewind() override;
    bool spent() const override { return _spent; }
    void letGo(const Object* target) override;

private:
    void takeOverFrom(Tween& older);

    Weak<Object> _target;
    double _seconds;
    Ease _ease;
    std::vector<std::unique_ptr<Track>> _tracks;
    bool _spent = false;
};

namespace detail {

template<class T, class Get, class Set, class V>
struct PropertyTrack final : Tween::Track {
    PropertyTrack(MethodKey key, T* target, Get get, Set set, V to)
        : Track(key), target(target), get(std::move(get)), set(std::move(set)), from(to), to(to) {}
    void capture() override { from = std::invoke(get, *target); }
    void show(double share) override { std::invoke(set, *target, mix(from, to, share)); }
    T* target;
    Get get;
    Set set;
    V from, to;
};

template<class F>
struct ValueTrack final : Tween::Track {
    explicit ValueTrack(F set) : Track({}), set(std::move(set)) {}
    void capture() override {}
    void show(double share) override { set(share); }
    F set;
};

template<class T>
T* plainPointer(T* object) {
    return object;
}
template<class T>
T* plainPointer(const Ref<T>& object) {
    return object.get();
}

/// A colour that is mixed as one, not as a number.
struct ColorValue {
    ColorValue(std::uint32_t value) : value(value) {}
    operator std::uint32_t() const { return value; }
    friend ColorValue mix(ColorValue from, ColorValue to, double share) { return mixColors(from, to, share); }
    std::uint32_t value;
};

template<class M>
MethodKey memberKey(M member) {
    MethodKey key{{0, ~std::uintptr_t{0}}};
    static_assert(sizeof(member) == sizeof(key.words[0]));
    __builtin_memcpy(key.words, &member, sizeof(member));
    return key;
}

/// Overridden setters and those of a base class are one property, whichever class names them.
template<class T, class C, class R, class... A>
MethodKey setterKey(R (C::*setter)(A...)) {
    if constexpr (std::is_base_of_v<C, T>)
        return MethodKey::of(static_cast<R (T::*)(A...)>(setter));
    else
        return MethodKey::of(setter);
}
template<class T, class F>
MethodKey setterKey(const F&) {
    return {};
}

} // namespace detail

/// What animate() and tween() return: says what moves, and where to. An animation starts when the sentence ends:
///
///     animate(clock, this, _title, 0.4, ease::backOut).x(100).alpha(1).onEnd(&Popup::shown);
///
/// A newer tween takes a property over from an older one; that goes on with its other properties, and if it has none,
/// it ends without a word.
template<class Owner, class T>
class Tweening {
public:
    Tweening(Clock* clock, Owner* owner, T* target, double seconds, Ease ease)
        : _tween(make<Tween>(owner, target, seconds, ease)), _clock(clock), _owner(owner), _target(target) {}
    Tweening(const Tweening&) = delete;
    Tweening& operator=(const Tweening&) = delete;
    ~Tweening() { start(); }

    /// To keep, for stopping it; or for a Timeline.
    operator Ref<Motion>() {
        start();
        return _tween;
    }

    Tweening& x(double to) { return property(&T::x, &T::setX, to); }
    Tweening& y(double to) { return property(&T::y, &T::setY, to); }
    Tweening& alpha(double to) { return property(&T::alpha, &T::setAlpha, to); }
    Tweening& rotation(double to) { return property(&T::rotation, &T::setRotation, to); }
    Tweening& scaleX(double to) { return property(&T::scaleX, &T::setScaleX, to); }
    Tweening& scaleY(double to) { return property(&T::scaleY, &T::setScaleY, to); }
    Tweening& scale(double to) { return scaleX(to).scaleY(to); }
    Tweening& width(double to) { return property(&T::width, &T::setWidth, to); }
    Tweening& height(double to) { return property(&T::height, &T::setHeight, to); }
    Tweening& color(std::uint32_t to) { return color(&T::color, &T::setColor, to); }

    /// Any property, by its getter and setter: member functions or anything else that takes the target.
    template<class Get, class Set, class V>
    Tweening& property(Get get, Set set, V to) {
        using Value = std::decay_t<std::invoke_result_t<Get, T&>>;
        return add<Value>(detail::setterKey<T>(set), std::move(get), std::move(set), static_cast<Value>(to));
    }
    /// A plain member.
    template<class C, class V>
    requires(!std::is_function_v<V>) Tweening& property(V C::*member, std::type_identity_t<V> to) {
        auto get = [member](T& target) { return target.*member; };
        auto set = [member](T& target, V value) { target.*member = value; };
        return add<V>(detail::memberKey(member), get, set, to);
    }
    template<class Get, class Set>
    Tweening& color(Get get, Set set, std::uint32_t to) {
        return add<detail::ColorValue>(detail::setterKey<T>(set), std::move(get), std::move(set), to);
    }
    /// A number that belongs to nobody yet: `set` gets it at every step.
    template<class F>
    Tweening& number(double from, double to, F set) {
        auto step = [=](double share) mutable { set(mix(from, to, share)); };
        _tween->add(std::make_unique<detail::ValueTrack<decltype(step)>>(step));
        return *this;
    }

    Tweening& delay(double seconds) {
        _tween->setDelay(seconds);
        return *this;
    }
    Tweening& repeat(int times, double rest = 0) {
        _tween->setRepeat(times, rest);
        return *this;
    }
    /// Goes back and forth.
    Tweening& yoyo() {
        _tween->setYoyo(true);
        return *this;
    }

    /// Callbacks: a member function of the owner, or a function object.
    template<class F>
    Tweening& onStep(F call) {
        _tween->onStep(bind(std::move(call)));
        return *this;
    }
    template<class F>
    Tweening& onRepeat(F call) {
        _tween->onRepeat(bind(std::move(call)));
        return *this;
    }
    template<class F>
    Tweening& onEnd(F call) {
        _tween->onEnd(bind(std::move(call)));
        return *this;
    }

private:
    template<class Value, class Get, class Set>
    Tweening& add(detail::MethodKey key, Get get, Set set, Value to) {
        using Track = detail::PropertyTrack<T, Get, Set, Value>;
        _tween->add(std::make_unique<Track>(key, _target, std::move(get), std::move(set), to));
        return *this;
    }
    void start() {
        if (auto* clock = std::exchange(_clock, nullptr)) _tween->start(*clock);
    }
    template<class F>
    std::function<void()> bind(F call) {
        if constexpr (std::is_member_function_pointer_v<F>)
            return [owner = _owner, call] { (owner->*call)(); };
        else
            return call;
    }

    Ref<Tween> _tween;
    Clock* _clock;
    Owner* _owner;
    T* _target;
};

/// Moves the target on a clock, from now on, for as long as the owner lives. The target may be left out when it is the
/// owner itself.
template<class Owner, class Target>
auto animate(Clock& clock, Owner* owner, const Target& target, double seconds, Ease ease = ease::quadOut) {
    return Tweening(&clock, owner, detail::plainPointer(target), seconds, ease);
}
template<class Owner>
auto animate(Clock& clock, Owner* owner, double seconds, Ease ease = ease::quadOut) {
    return Tweening(&clock, owner, owner, seconds, ease);
}
/// The same as a part of a Timeline, which starts it in its turn.
template<class Owner, class Target>
auto tween(Owner* owner, const Target& target, double seconds, Ease ease = ease::quadOut) {
    return Tweening(nullptr, owner, detail::plainPointer(target), seconds, ease);
}
template<class Owner>
auto tween(Owner* owner, double seconds, Ease ease = ease::quadOut) {
    return Tweening(nullptr, owner, owner, seconds, ease);
}

} // namespace zumo
