#pragma once

#include "runtime/net/Bytes.h"

namespace zumo {

/// The kinds of value in the socket server's typed objects, numbered as on the wire.
enum class SocketType : std::uint8_t {
    null = 0,
    boolean = 1,
    byte = 2,
    shortInteger = 3,
    integer = 4,
    longInteger = 5,
    single = 6,
    real = 7,
    text = 8,
    booleans = 9,
    bytes = 10,
    shortIntegers = 11,
    integers = 12,
    longIntegers = 13,
    singles = 14,
    reals = 15,
    texts = 16,
    list = 17,
    object = 18,
    longText = 20
};

/// Which kind a member has when its value does not tell, by name at any depth: {{"score", SocketType::longInteger}}.
/// Without it a whole number is an `integer`, or a `longInteger` when it needs to be, and a list may hold anything.
using SocketTypes = std::vector<std::pair<std::string, SocketType>>;

/// Both throw a DataError. Missing members are not sent; numbers beyond the range of their kind are refused.
Value readSocketObject(ByteView bytes);
/// `typesFrom` is how many levels down the types begin to count.
Value::Bytes writeSocketObject(const Value& record, const SocketTypes& types = {}, int typesFrom = 0);

} // namespace zumo
