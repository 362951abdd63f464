#include "runtime/core/Object.h"

namespace zumo {

namespace {
thread_local bool over = false; ///< static objects may outlive the list

struct Retired {
    ~Retired() { over = true; }
    std::vector<const Object*> objects;
    int turns = 0;
    bool sweeping = false;
};
thread_local Retired retired;
} // namespace

Object::~Object() {
    if (!_anchor) return;
    _anchor->object = nullptr;
    if (_anchor->watchers == 0) delete _anchor;
}

void Object::retire() const {
    // A reference taken and dropped again after the object was retired must not list it twice.
    if (_retired) return;
    _retired = true;
    if (over) {
        delete this;
        return;
    }
    retired.objects.push_back(this);
    if (retired.turns == 0) Turn::sweep();
}

detail::WeakAnchor* Object::anchor() const {
    if (!_anchor) _anchor = new detail::WeakAnchor{const_cast<Object*>(this), 0};
    return _anchor;
}

Turn::Turn() { ++retired.turns; }

Turn::~Turn() {
    if (--retired.turns == 0) sweep();
}

void Turn::sweep() {
    if (retired.sweeping) return;
    retired.sweeping = true;
    // Destructors drop further objects: they join the end of the same list.
    for (std::size_t i = 0; i < retired.objects.size(); ++i) {
        const Object* object = retired.objects[i];
        // Still marked while it is destroyed: its destructor may refer to it, and must not list it again.
        if (object->_references == 0)
            delete object;
        else
            object->_retired = false;
    }
    retired.objects.clear();
    retired.sweeping = false;
}

} // namespace zumo
