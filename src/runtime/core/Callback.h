#pragma once

#include "runtime/core/Object.h"

#include <functional>

namespace zumo {

/// A function to call with the outcome of something that takes time. It belongs to an owner: when the owner is gone by
/// then, nothing is called.
///
///     Callback<const Value&> done(this, &LobbyLoader::onAnswer);
template<class... A>
class Callback {
public:
    Callback() = default;

    /// A method of the owner that takes the outcome, or nothing.
    template<class Owner, class C, class... B>
    Callback(Owner* owner, void (C::*method)(B...)) : _owner(owner) {
        auto* self = static_cast<C*>(owner);
        _call = [self, method](A... outcome) {
            if constexpr (sizeof...(B) == 0)
                (self->*method)();
            else
                (self->*method)(static_cast<A>(outcome)...);
        };
    }
    /// Any function object that takes the outcome.
    template<class Owner, class F>
    requires std::is_invocable_v<F, A...> Callback(Owner* owner, F call) : _owner(owner), _call(std::move(call)) {}

    /// A callback that wants less than there is to tell.
    template<class... B>
    requires(sizeof...(A) == sizeof...(B) && !std::is_same_v<Callback, Callback<B...>> &&
             (std::is_convertible_v<A, B> && ...)) Callback(Callback<B...> other)
        : _owner(std::move(other._owner)), _call(std::move(other._call)) {}

    /// False when there is nobody to tell, or nobody any more.
    explicit operator bool() const { return _call && _owner; }
    void operator()(A... outcome) const {
        if (!*this) return;
        Ref<Object> keep = _owner.lock();
        auto call = _call; // the owner may replace this very callback
        call(static_cast<A>(outcome)...);
    }

private:
    template<class... B>
    friend class Callback;
    Weak<Object> _owner;
    std::function<void(A...)> _call;
};

} // namespace zumo
