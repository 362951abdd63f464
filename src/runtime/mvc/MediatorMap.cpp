/*
 * Pairs a view that enters the tree with a mediator for its exact class, keeps the pair under the
 * view's address and undoes it when the view leaves.
 */
#include "runtime/mvc/MediatorMap.h"

#include "runtime/core/Log.h"

namespace zumo {

void MediatorMap::map(const Class& view, const Class& mediator) {
    _mappings.insert_or_assign(std::type_index(view.type()), Mapping{&view, &mediator});
}

void MediatorMap::unmap(const Class& view) { _mappings.erase(std::type_index(view.type())); }

Mediator* MediatorMap::of(const Object& view) const {
    auto found = _mediators.find(&view);
    return found == _mediators.end() ? nullptr : found->second.get();
}

void MediatorMap::entered(Object& view) {
    auto mapping = _mappings.find(std::type_index(typeid(view)));
    if (mapping == _mappings.end()) return missed(view);
    if (_mediators.contains(&view)) return;
    auto& wanted = *mapping->second.mediator;
    log::guarded(wanted.name(), [&] {
        // The injector may know another that stands in for it just now.
        auto mediator = cast<Mediator>(_injector->has(wanted) ? _injector->get(wanted) : _injector->make(wanted));
        if (!mediator) throw std::logic_error("mapped as a mediator but is none");
        mediator->_view = Ref<Object>(&view);
        // Stored before onRegister(), so of() already finds it there, and left() can still remove
        // it if onRegister() throws.
        _mediators.emplace(&view, mediator);
        mediator->onRegister();
    });
}

void MediatorMap::missed(const Object& view) {
    // Each unmapped class is examined once, so later views of it do not repeat the warnings.
    if (!_unmapped.insert(std::type_index(typeid(view))).second) return;
    for (auto& [type, mapping] : _mappings)
        if (mapping.view->isBaseOf(view))
            log::warn("MediatorMap", "{} has no mediator, though {} has one", className(view), mapping.view->name());
}

void MediatorMap::left(Object& view) {
    auto found = _mediators.find(&view);
    if (found == _mediators.end()) return;
    auto mediator = found->second;
    // Off the map before onRemove(), so a nested left() for the same view returns early; the local
    // reference keeps the mediator alive.
    _mediators.erase(found);
    log::guarded(className(*mediator), [&] { mediator->onRemove(); });
    mediator->listeners().clear();
}

// Starts from begin() every time, as left() erases the entry and onRemove() may change the map.
void MediatorMap::removeAll() {
    while (!_mediators.empty()) left(*_mediators.begin()->second->_view);
}

} // namespace zumo
