/*
 * Finds an object for a class and a name: a ready one, a singleton built at the first request, or
 * a new one each time. A key that is not mapped here is passed to the parent, which builds with
 * itself as the current injector. During a build a thread-local pointer names the injector at
 * work, and Inject members read it when they are constructed.
 */
#include "runtime/mvc/Injector.h"

namespace zumo {

namespace {
thread_local Injector* buildingInjector = nullptr;
const Value noValue;
} // namespace

void Injector::clear() {
    // Singletons may ask for one another while they go: they find no mapping rather than half of one.
    auto mappings = std::exchange(_mappings, {});
    _named.clear();
}

Injector* Injector::building() { return buildingInjector; }

// Keeps the previous injector for the destructor to restore, so builds may nest.
Injector::Scope::Scope(Injector& injector) : _previous(std::exchange(buildingInjector, &injector)) {}
Injector::Scope::~Scope() { buildingInjector = _previous; }

void Injector::map(const Class& key, std::string_view name, Mapping mapping) {
    _mappings.insert_or_assign({&key, std::string(name)}, std::move(mapping));
}

void Injector::unmap(const Class& key, std::string_view name) { _mappings.erase({&key, std::string(name)}); }

const Injector::Mapping* Injector::find(const Class& key, std::string_view name) const {
    if (auto found = _mappings.find({&key, std::string(name)}); found != _mappings.end()) return &found->second;
    return _parent ? _parent->find(key, name) : nullptr;
}

bool Injector::isShared(const Class& key, std::string_view name) const {
    auto* mapping = find(key, name);
    return mapping && mapping->kind != Kind::perRequest;
}

const Value& Injector::named(std::string_view name) const {
    if (auto found = _named.find(name); found != _named.end()) return found->second;
    return _parent ? _parent->named(name) : noValue;
}

Ref<Object> Injector::get(const Class& key, std::string_view name) {
    auto found = _mappings.find({&key, std::string(name)});
    if (found == _mappings.end()) return _parent ? _parent->get(key, name) : nullptr;
    if (found->second.object) return found->second.object;

    // A copy, since building may change the map and leave `found` dangling.
    auto [kind, made, none] = found->second;
    auto object = make(*made);
    if (!key.isBaseOf(*object))
        throw std::logic_error(std::string(made->name()) + " is mapped for " + std::string(key.name()) +
                               " but is none");
    if (kind == Kind::singleton) {
        // Building it may have changed the mappings.
        found = _mappings.find({&key, std::string(name)});
        // A nested request may have stored its object first; that one wins. If the key has been
        // unmapped or mapped to another class meanwhile, the object is returned but not kept.
        if (found != _mappings.end() && found->second.made == made) {
            if (found->second.object) return found->second.object;
            found->second.object = object;
        }
    }
    return object;
}

} // namespace zumo
