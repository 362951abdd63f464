#pragma once

#include "runtime/core/Fields.h"
#include "runtime/core/Object.h"

namespace zumo {

/// Base of the records that travel: to the server, into popups, between features. A record lists its fields once.
class VOBase : public Object {
public:
    virtual void fields(Fields&) {}

    /// Every field by its name, records within records: the parameters of a remote call.
    Value toAssociativeArray() { return fieldsOf(*this); }
    /// The same without the fields that say nothing: "", 0, false and empty lists.
    Value toObject();
};

} // namespace zumo
