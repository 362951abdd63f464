#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>
#include <vector>

namespace zumo {

template<class T>
class Ref;
class Object;

namespace detail {
/// Outlives the object for as long as a Weak looks at it.
struct WeakAnchor {
    Object* object;
    std::uint32_t watchers;
};
} // namespace detail

/// Base of everything that is shared: counted inside the object, on one thread.
///
/// Create objects with make<T>(). When the last Ref lets go, the object is not destroyed at once but at the end of the
/// current Turn, so a popup may close itself from its own click handler and the code after that call still runs.
class Object {
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    /// Runs once after the constructor, with the object whole: overrides are called as a subclass expects.
    virtual void postConstruct() {}

private:
    template<class>
    friend class Ref;
    template<class>
    friend class Weak;
    friend class Turn;

    void retain() const { ++_references; }
    void release() const {
        if (--_references == 0) retire();
    }
    void retire() const;
    detail::WeakAnchor* anchor() const;

    // Starts at one, the reference that make<T>() adopts: Ref<T>(this) is therefore safe inside a constructor.
    mutable std::uint32_t _references = 1;
    mutable bool _retired = false;
    mutable detail::WeakAnchor* _anchor = nullptr;
};

/// One round of the event loop. Objects dropped during it are destroyed when the outermost turn ends.
class Turn {
public:
    Turn();
    ~Turn();
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

    /// Destroys what has been dropped so far. Only for the loop itself and for tests.
    static void sweep();
};

/// Owns a share of an object.
template<class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    explicit Ref(T* object) : _object(object) {
        if (_object) counted()->retain();
    }
    Ref(const Ref& other) : Ref(other._object) {}
    Ref(Ref&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
    template<class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
    template<class U>
    requires std::is_convertible_v<U*, T*> Ref(Ref<U>&& other) : _object(other.detach()) {}
    ~Ref() {
        if (_object) counted()->release();
    }

    Ref& operator=(Ref other) noexcept {
        std::swap(_object, other._object);
        return *this;
    }

    /// Takes over a reference that is already counted.
    static Ref adopt(T* object) {
        Ref ref;
        ref._object = object;
        return ref;
    }
    T* detach() { return std::exchange(_object, nullptr); }

    T* get() const { return _object; }
    T* operator->() const { return _object; }
    T& operator*() const { return *_object; }
    explicit operator bool() const { return _object != nullptr; }

    template<class U>
    bool operator==(const Ref<U>& other) const {
        return _object == other.get();
    }
    bool operator==(const T* other) const { return _object == other; }
    bool operator==(std::nullptr_t) const { return _object == nullptr; }

private:
    // Subclasses may have a release() of their own.
    const Object* counted() const { return _object; }
    T* _object = nullptr;
};

/// Looks at an object without keeping it. Empty from the moment the last Ref is gone, even while the turn still runs.
template<class T>
class Weak {
public:
    Weak() = default;
    explicit Weak(T* object)
        : _anchor(object ? static_cast<const Object*>(object)->anchor() : nullptr), _object(object) {
        if (_anchor) ++_anchor->watchers;
    }
    Weak(const Ref<T>& ref) : Weak(ref.get()) {}
    Weak(const Weak& other) : _anchor(other._anchor), _object(other._object) {
        if (_anchor) ++_anchor->watchers;
    }
    Weak(Weak&& other) noexcept
        : _anchor(std::exchange(other._anchor, nullptr)), _object(std::exchange(other._object, nullptr)) {}
    ~Weak() {
        if (_anchor && --_anchor->watchers == 0 && !_anchor->object) delete _anchor;
    }
    Weak& operator=(Weak other) noexcept {
        std::swap(_anchor, other._anchor);
        std::swap(_object, other._object);
        return *this;
    }

    T* get() const { return _anchor && _anchor->object && _anchor->object->_references > 0 ? _object : nullptr; }
    Ref<T> lock() const { return Ref<T>(get()); }
    explicit operator bool() const { return get() != nullptr; }

    /// Whether this was made for the object, which may be on its way out.
    bool watches(const Object* object) const { return _anchor && object && _anchor == object->_anchor; }
    bool operator==(const T* other) const { return get() == other; }

private:
    detail::WeakAnchor* _anchor = nullptr;
    T* _object = nullptr;
};

/// The one way to create an Object.
template<class T, class... Args>
Ref<T> make(Args&&... args) {
    auto ref = Ref<T>::adopt(new T(std::forward<Args>(args)...));
    static_cast<Object&>(*ref).postConstruct();
    return ref;
}

/// The object as a T, or nothing when it is something else.
template<class T, class U>
Ref<T> cast(const Ref<U>& ref) {
    return Ref<T>(dynamic_cast<T*>(ref.get()));
}

} // namespace zumo
