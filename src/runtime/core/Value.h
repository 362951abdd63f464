#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace zumo {

class Value;
namespace detail {
class RecordData;
struct ListData;
} // namespace detail

/// Data from or for the outside: server answers, settings, messages.
///
/// Answers and documents arrive sealed: they never change, and whoever edits a copy of one edits a copy of his own. The
/// lists and records that are made here are shared until somebody seals them, too: all copies of a Value see each
/// other's edits, and clone() makes one that stands alone.
///
/// Records keep the order of their keys. Missing, null, false, 0, "0" and "" are six different things; how they compare
/// and convert is told by the functions below the class, and nowhere else.
class Value {
public:
    enum class Kind : std::uint8_t { missing, null, boolean, integer, real, text, bytes, list, record };
    using Bytes = std::vector<std::uint8_t>;
    using Member = std::pair<std::string, Value>;

    Value() = default;
    Value(std::nullptr_t) : _data(nullptr) {}
    Value(bool value) : _data(value) {}
    template<class T>
    requires(std::is_integral_v<T> && !std::is_same_v<T, bool>) Value(T value)
        : _data(static_cast<std::int64_t>(value)) {}
    Value(double value) : _data(value) {}
    Value(std::string value) : _data(std::move(value)) {}
    Value(std::string_view value) : _data(std::string(value)) {}
    Value(const char* value) : _data(std::string(value)) {}
    Value(Bytes value) : _data(std::make_shared<const Bytes>(std::move(value))) {}

    static Value list(std::initializer_list<Value> items = {});
    static Value list(std::vector<Value> items);
    static Value record(std::initializer_list<Member> members = {});

    Kind kind() const { return static_cast<Kind>(_data.index()); }
    bool isMissing() const { return kind() == Kind::missing; }
    bool isNull() const { return kind() == Kind::null; }
    bool isBoolean() const { return kind() == Kind::boolean; }
    bool isInteger() const { return kind() == Kind::integer; }
    bool isNumber() const { return kind() == Kind::integer || kind() == Kind::real; }
    bool isText() const { return kind() == Kind::text; }
    bool isBytes() const { return kind() == Kind::bytes; }
    bool isList() const { return kind() == Kind::list; }
    bool isRecord() const { return kind() == Kind::record; }

    /// The content when the kind is right, else false, 0, "" or nothing. For strict reading; see number() for the
    /// loose.
    bool asBoolean() const;
    std::int64_t asInteger() const;
    double asReal() const;
    const std::string& asText() const;
    const Bytes& asBytes() const;

    /// A member or item, or a missing Value. Never adds anything. A list has its items also under "0", "1" and so on,
    /// and a record its members of such names by number: many servers know only one of the two.
    const Value& operator[](std::string_view key) const;
    const Value& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    template<class T>
    requires std::is_integral_v<T>
    const Value& operator[](T index) const { return at(static_cast<std::size_t>(index)); }

    /// Items of a list or members of a record; 0 for anything else.
    std::size_t size() const;
    bool empty() const { return size() == 0; }

    bool has(std::string_view key) const { return !(*this)[key].isMissing(); }
    /// Replaces in place or appends. On anything but a record this is a std::logic_error.
    Value& set(std::string_view key, Value value);
    /// The member for editing, added as missing when it is not there.
    Value& edit(std::string_view key);
    bool erase(std::string_view key);

    Value& push(Value value);
    Value& edit(std::size_t index);
    void eraseItem(std::size_t index);

    /// For range loops; empty for other kinds.
    const std::vector<Value>& items() const;
    const std::vector<Member>& members() const;

    /// Whether both are the very same list or record.
    bool sameAs(const Value& other) const;
    /// A copy that shares nothing.
    Value clone() const;
    /// Makes a document of it, with all that is in it.
    void seal();
    /// Same kind and content; the order of a record's keys does not matter.
    bool operator==(const Value& other) const;

private:
    const Value& at(std::size_t index) const;
    detail::ListData& editedList();
    detail::RecordData& editedRecord();

    std::variant<std::monostate, std::nullptr_t, bool, std::int64_t, double, std::string, std::shared_ptr<const Bytes>,
                 std::shared_ptr<detail::ListData>, std::shared_ptr<detail::RecordData>>
        _data;
};

/// Loose readings. Servers and settings send numbers as texts and flags as anything; these say what it means.

/// A number, a numeric text ("12.5", " 7 ", "0x1F"), true as 1; null and "" are 0; anything else is not a number.
double number(const Value& value);
/// The number, or `fallback` where there is none.
double number(const Value& value, double fallback);
/// Cut to a whole number. A text counts with its leading digits ("12 coins" is 12); what is no number is 0.
std::int64_t whole(const Value& value);
/// False for missing, null, false, 0, not-a-number and "". The text "0" and empty lists are true.
bool truthy(const Value& value);
/// Neither missing nor null.
bool present(const Value& value);
/// "5" equals 5, true equals 1, missing equals null. Lists and records equal only themselves.
bool looselyEqual(const Value& a, const Value& b);
/// As shown or sent as a text: 5 is "5", 2.5 is "2.5", missing and null are "".
std::string text(const Value& value);

/// Lists and records are one thing to many servers, and what goes by number arrives as either. This makes a list of
/// each record whose keys are 0, 1, 2 and so on, in whatever order, and of each empty one, with all that is in them.
Value straightened(const Value& value);
/// What stands under which key, in a list under "0", "1" and so on: for what goes by number but needn't begin at 0.
std::vector<Value::Member> membersOf(const Value& value);

} // namespace zumo
