#pragma once

#include "runtime/core/Fields.h"

namespace zumo {

// Small helpers that come with the host's contract.

namespace ObjectUtils {
/// The typed copy: what the data hold for a field of the record is taken over in the field's own type. Null and missing
/// leave it as it was.
template<HasFields T>
void marshal(const Value& data, T& record) {
    for (auto& [name, value] : data.members())
        if (present(value)) setFieldNamed(record, name, value);
}

/// Takes over the parameters of a host's page, which are all texts: a flag is on for "true" alone. Returns those that
/// the record has no field for.
template<HasFields T>
Value copyObjectProps(const Value& parameters, T& record) {
    auto rest = Value::record();
    for (auto& [name, value] : parameters.members()) {
        bool isFlag = fieldNamed(record, name).isBoolean();
        if (!setFieldNamed(record, name, isFlag ? Value(text(value) == "true") : value)) rest.set(name, value);
    }
    return rest;
}

/// "name: value, name: value", for logs.
std::string listed(const Value& fields);
/// A new record with the members of both; where both have one, the second's counts.
Value mergeDynamicObjects(const Value& first, const Value& second);
/// A line for each member, with its kind, and those within it below.
std::string traceObj(const Value& object, int indent = 0);
} // namespace ObjectUtils

/// JSON that never throws. What goes wrong stands in the log.
namespace JSONUtils {
Value decode(std::string_view text);
std::string encode(const Value& value);
} // namespace JSONUtils

/// The log of the host's own parts.
class DebugUtils {
public:
    enum Level { VERBOSE = 0, DEBUG = 5, ERROR = 10 };

    static inline int loggingLevel = DEBUG;
    static inline std::size_t maxMessageLength = 1000; ///< letters
    static inline bool logToConsole = true;
    /// Of the host's page, if it has one.
    static inline std::function<void(const std::string&)> console;

    /// Each line bears the prefix.
    static void log(std::string_view message, std::string_view prefix = {}, int level = DEBUG);
};

} // namespace zumo
