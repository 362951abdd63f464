#pragma once

#include "runtime/core/TreeObserver.h"
#include "runtime/mvc/Actor.h"

#include <typeindex>
#include <unordered_map>
#include <unordered_set>

namespace zumo {

/// Speaks for one view: hears the view's own events and the context's, and passes on what matters.
class Mediator : public Actor {
public:
    /// The view is in the tree and the dependencies are there.
    virtual void onRegister() {}
    /// The view has left. The mediator's listeners are removed right after.
    virtual void onRemove() {}

protected:
    Object& viewObject() const { return *_view; }

private:
    friend class MediatorMap;
    Ref<Object> _view;
};

/// The mediator of a V, whose own channel is V::nativeDispatcher().
template<class V, class Base = Mediator>
class MediatorOf : public Base {
protected:
    V& view() const { return static_cast<V&>(this->viewObject()); }

    template<class Method>
    void listenToView(EventType type, Method method, int priority = 0) {
        this->listeners().listen(view().nativeDispatcher(), type, method, priority);
    }
};

/// Gives every view that enters the tree the mediator mapped for exactly its class. The mediator is registered before
/// the call that adds the view returns, and removed in the one that takes it away. A view derived from a mapped one
/// that was forgotten here is told in the log.
class MediatorMap final : public Object, public TreeObserver {
public:
    explicit MediatorMap(Injector& injector) : _injector(&injector) {}

    template<class View, class M>
    void map() {
        map(classOf<View>(), classOf<M>());
    }
    template<class View>
    void unmap() {
        unmap(classOf<View>());
    }
    template<class View>
    bool has() const {
        return has(classOf<View>());
    }

    void map(const Class& view, const Class& mediator);
    /// Mediators that are already there stay.
    void unmap(const Class& view);
    bool has(const Class& view) const { return _mappings.contains(std::type_index(view.type())); }

    /// The mediator of a view, or nothing.
    Mediator* of(const Object& view) const;
    std::size_t active() const { return _mediators.size(); }

    void entered(Object& view) override;
    void left(Object& view) override;
    void removeAll();

private:
    struct Mapping {
        const Class *view, *mediator;
    };
    void missed(const Object& view);

    Injector* _injector;
    std::unordered_map<std::type_index, Mapping> _mappings;
    std::unordered_set<std::type_index> _unmapped; ///< classes that have been looked at
    std::unordered_map<const Object*, Ref<Mediator>> _mediators;
};

} // namespace zumo
