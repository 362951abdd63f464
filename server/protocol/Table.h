#pragma once

#include "runtime/core/Value.h"

#include <map>

namespace zumo::server {

/// What the server says: the fields of all answers, messages and records. Table.cpp holds them, for whoever writes
/// another server, too.
class Table {
public:
    explicit Table(std::string_view written);
    static const Table& ofProtocol();

    struct Told {
        Value value;                      ///< what the table names of it
        std::vector<std::string> leftOut; ///< the rest, as "wins.symbol_name", but not what stays here
    };
    /// `kind`: of the bonus game that the call is about, if it is about one. A record tells its own.
    Told told(std::string_view name, const Value& said, bool withOurs = true, const std::string& kind = "") const;

private:
    struct Field;
    struct Shape {
        std::map<std::string, Field, std::less<>> fields{};
        std::string named{}; ///< the fields stand under this name
        std::string keeps{}; ///< and those under this one stay here
        bool isOne = true;   ///< or a list of such
        bool isOpen = true;  ///< a value, or something that nobody takes apart
    };
    enum class Hearer { everybody, ours, nobody };
    struct Field {
        Shape shape{};
        Hearer hearer = Hearer::everybody;
    };
    class Reader;
    struct Cutting;

    std::map<std::string, Shape, std::less<>> _shapes;
};

/// The same as servers say it that keep everything as texts and have one kind of table for lists and records: numbers
/// are texts and texts numbers, lists are records by number and back, and keys stand in another order.
Value inOtherClothes(const Value& said);

} // namespace zumo::server
