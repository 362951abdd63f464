#include "runtime/mvc/MediatorMap.h"

#include "runtime/core/Log.h"

namespace zumo {

void MediatorMap::map(const Class& view, const Class& mediator) {
    _mappings.insert_or_assign(std::type_index(view.type()), &mediator);
}

void MediatorMap::unmap(const Class& view) { _mappings.erase(std::type_index(view.type())); }

Mediator* MediatorMap::of(const Object& view) const {
    auto found = _mediators.find(&view);
    return found == _mediators.end() ? nullptr : found->second.get();
}

void MediatorMap::entered(Object& view) {
    auto mapping = _mappings.find(std::type_index(typeid(view)));
    if (mapping == _mappings.end() || _mediators.contains(&view)) return;
    log::guarded(mapping->second->name(), [&] {
        auto mediator = cast<Mediator>(_injector->make(*mapping->second));
        if (!mediator) throw std::logic_error("mapped as a mediator but is none");
        mediator->_view = Ref<Object>(&view);
        _mediators.emplace(&view, mediator);
        mediator->onRegister();
    });
}

void MediatorMap::left(Object& view) {
    auto found = _mediators.find(&view);
    if (found == _mediators.end()) return;
    auto mediator = found->second;
    _mediators.erase(found);
    log::guarded(className(*mediator), [&] { mediator->onRemove(); });
    mediator->listeners().clear();
}

void MediatorMap::removeAll() {
    while (!_mediators.empty()) left(*_mediators.begin()->second->_view);
}

} // namespace zumo
