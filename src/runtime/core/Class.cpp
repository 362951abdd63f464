/*
 * Gives classes and objects their short names, and makes objects through the factory that classOf
 * hands in.
 */
#include "runtime/core/Class.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <stdexcept>

namespace zumo {

namespace {
std::string readableName(const std::type_info& type) {
    int status = 0;
    // The demangler allocates this text with malloc, so free must release it; when it fails, the
    // raw name is used instead.
    std::unique_ptr<char, decltype(&std::free)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                     &std::free);
    std::string name = status == 0 ? text.get() : type.name();
    // Template arguments keep their own namespaces: only what stands before the first bracket is shortened.
    auto end = name.find('<');
    auto colon = name.rfind("::", end == std::string::npos ? std::string::npos : end);
    return colon == std::string::npos ? name : name.substr(colon + 2);
}
} // namespace

Class::Class(const std::type_info& type, Create create, IsBaseOf isBaseOf)
    : _type(&type), _name(readableName(type)), _create(create), _isBaseOf(isBaseOf) {}

Ref<Object> Class::create() const {
    // Null for a type that is abstract or has no default constructor, as classOf finds at compile
    // time.
    if (!_create) throw std::logic_error(_name + " cannot be made without arguments");
    return _create();
}

std::string className(const Object& object) { return readableName(typeid(object)); }

} // namespace zumo
