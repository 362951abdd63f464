#pragma once

#include "runtime/core/Object.h"

#include <string>
#include <string_view>
#include <typeinfo>

namespace zumo {

/// A class as a value: a key in maps, a factory, and a test of what an object is.
/// There is one Class for each type, so they are compared by address.
class Class {
public:
    /// Without namespaces: "LobbyView".
    std::string_view name() const { return _name; }

    /// A new object, made without arguments. Fails with std::logic_error for a class that needs some.
    Ref<Object> create() const;

    /// Whether the object is of this class or of one derived from it.
    bool isBaseOf(const Object& object) const { return _isBaseOf(object); }

    const std::type_info& type() const { return *_type; }

    Class(const Class&) = delete;
    Class& operator=(const Class&) = delete;
    bool operator==(const Class& other) const { return this == &other; }

private:
    template<class T>
    friend const Class& classOf();
    using Create = Ref<Object> (*)();
    using IsBaseOf = bool (*)(const Object&);
    Class(const std::type_info& type, Create create, IsBaseOf isBaseOf);

    const std::type_info* _type;
    std::string _name;
    Create _create;
    IsBaseOf _isBaseOf;
};

template<class T>
const Class& classOf() {
    static const Class instance(
        typeid(T),
        []() -> Class::Create {
            if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
                return []() -> Ref<Object> { return make<T>(); };
            else
                return nullptr;
        }(),
        [](const Object& object) {
            if constexpr (std::is_same_v<T, Object>)
                return true;
            else
                return dynamic_cast<const T*>(&object) != nullptr;
        });
    return instance;
}

/// The name of the object's own class, for logs.
std::string className(const Object& object);

} // namespace zumo
