#pragma once

#include "runtime/core/Class.h"

#include <concepts>

namespace zumo {

/// A class that is T or derives from it: what is to be made where a T is wanted.
///
///     ClassOf<MachineCalls> calls;
///     calls = ClassOf<ContestCalls>();
template<class T>
class ClassOf {
public:
    ClassOf() : _class(&classOf<T>()) {}
    template<class Derived>
    requires(!std::same_as<Derived, T> && std::derived_from<Derived, T>) ClassOf(ClassOf<Derived> derived)
        : _class(&*derived) {}

    const Class& operator*() const { return *_class; }
    const Class* operator->() const { return _class; }

private:
    const Class* _class;
};

} // namespace zumo
