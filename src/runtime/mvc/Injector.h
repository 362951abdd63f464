#pragma once

#include "runtime/core/Class.h"
#include "runtime/core/Value.h"

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

namespace zumo {

/// Knows how to come by an object for a class: a ready one, one for all, or a new one for each request.
///
/// Objects that it makes find their own dependencies through Inject members. It keeps its singletons until it ends.
class Injector final : public Object {
public:
    explicit Injector(Injector* parent = nullptr) : _parent(parent) {}
    ~Injector() override { clear(); }

    /// A later mapping replaces an earlier one. `name` tells several of one class apart.
    template<class Key>
    void mapValue(const Ref<Key>& object, std::string_view name = {}) {
        map(classOf<Key>(), name, {Kind::value, &classOf<Key>(), object});
    }
    template<class Key, class Made = Key>
    void mapSingleton(std::string_view name = {}) {
        mapSingleton(classOf<Key>(), classOf<Made>(), name);
    }
    /// A new object for each request.
    template<class Key, class Made = Key>
    void mapClass(std::string_view name = {}) {
        mapClass(classOf<Key>(), classOf<Made>(), name);
    }
    void mapSingleton(const Class& key, const Class& made, std::string_view name = {}) {
        map(key, name, {Kind::singleton, &made, nullptr});
    }
    void mapClass(const Class& key, const Class& made, std::string_view name = {}) {
        map(key, name, {Kind::perRequest, &made, nullptr});
    }
    /// Plain data under a name: "runMode", "appEnvironment".
    void mapNamed(std::string_view name, Value value) { _named.insert_or_assign(std::string(name), std::move(value)); }

    template<class Key>
    void unmap(std::string_view name = {}) {
        unmap(classOf<Key>(), name);
    }
    void unmap(const Class& key, std::string_view name = {});
    /// Forgets every mapping and lets go of the singletons.
    void clear();

    template<class Key>
    bool has(std::string_view name = {}) const {
        return has(classOf<Key>(), name);
    }
    bool has(const Class& key, std::string_view name = {}) const { return find(key, name) != nullptr; }

    /// Nothing when the class is not mapped.
    template<class Key>
    Ref<Key> find(std::string_view name = {}) {
        return cast<Key>(get(classOf<Key>(), name));
    }
    /// For what must be there: std::logic_error when the class is not mapped.
    template<class Key>
    Ref<Key> get(std::string_view name = {}) {
        auto object = find<Key>(name);
        if (!object) throw std::logic_error(std::string(classOf<Key>().name()) + " is not mapped");
        return object;
    }
    Ref<Object> get(const Class& key, std::string_view name = {});
    /// A named value, or a missing one.
    const Value& named(std::string_view name) const;

    /// Makes an object that is not mapped itself; its Inject members are filled all the same.
    template<class T, class... Args>
    Ref<T> make(Args&&... args) {
        Scope scope(*this);
        return zumo::make<T>(std::forward<Args>(args)...);
    }
    Ref<Object> make(const Class& made) {
        Scope scope(*this);
        return made.create();
    }

    /// Whether requests for the class always give the same object, which the injector then keeps.
    bool isShared(const Class& key, std::string_view name = {}) const;

    /// The injector that is building an object just now.
    static Injector* building();

private:
    enum class Kind { value, singleton, perRequest };
    struct Mapping {
        Kind kind;
        const Class* made;
        Ref<Object> object;
    };
    using Key = std::pair<const Class*, std::string>;

    /// Marks this injector as the one whose objects are being built.
    class Scope {
    public:
        explicit Scope(Injector& injector);
        ~Scope();

    private:
        Injector* _previous;
    };

    void map(const Class& key, std::string_view name, Mapping mapping);
    const Mapping* find(const Class& key, std::string_view name) const;

    Injector* _parent;
    std::map<Key, Mapping> _mappings;
    std::map<std::string, Value, std::less<>> _named;
};

/// A dependency that finds itself: `Inject<SlotsPlayer> player;` in an object that an injector makes.
///
/// It is looked up at the first use, so two singletons may need each other. Shared objects belong to the injector and
/// are only looked at from here; an object made for this request alone is kept.
template<class T>
class Inject {
public:
    explicit Inject(std::string_view name = {}) : _injector(Injector::building()), _name(name) {}

    T* get() const {
        if (auto* object = _object.get()) return object;
        auto* injector = _injector.get();
        if (!injector) return nullptr;
        Ref<T> found = injector->template find<T>(_name);
        if (!injector->isShared(classOf<T>(), _name)) _kept = found;
        _object = Weak<T>(found);
        return found.get();
    }
    T* operator->() const { return &**this; }
    T& operator*() const {
        auto* object = get();
        if (!object) throw std::logic_error(std::string(classOf<T>().name()) + " is not there to be injected");
        return *object;
    }
    explicit operator bool() const { return get() != nullptr; }

private:
    Weak<Injector> _injector;
    std::string _name;
    mutable Weak<T> _object;
    mutable Ref<T> _kept;
};

} // namespace zumo
