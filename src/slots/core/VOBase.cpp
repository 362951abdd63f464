/*
 * Copies a record's named fields into a new one, without the empty ones.
 */
#include "slots/core/VOBase.h"

namespace zumo {

Value VOBase::toObject() {
    Value record = Value::record();
    auto all = toAssociativeArray();
    for (auto& [name, value] : all.members()) {
        // A null fails present() and so is kept.
        bool empty = value.isList() ? value.empty() : present(value) && looselyEqual(value, "");
        if (!empty) record.set(name, value);
    }
    return record;
}

} // namespace zumo
