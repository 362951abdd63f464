/*
 * Holds data whose kind is known only at run time, and reads it strictly or loosely. Numbers and
 * texts lie in the Value itself; lists and records lie in shared content, so copies see each
 * other's edits until it is sealed. Edits of lists and records go through edited(), which first
 * gives the Value a shallow copy of sealed content. Reading what is absent or of another kind
 * yields empty constants, while set() and push() throw on the wrong kind. The free functions at
 * the end convert and compare, with numberFromText() and cut() doing the groundwork for numbers.
 */
#include "runtime/core/Value.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>
#include <stdexcept>
#include <unordered_map>

namespace zumo {

namespace detail {
struct ListData {
    std::vector<Value> items;
    // Kept in the shared content and not in the Value, so that sealing through one copy holds for
    // all that share it.
    bool sealed = false;
};

/// Members in their order. Large records get an index by key, small ones are quicker without.
class RecordData {
public:
    bool sealed = false;

    const std::vector<Value::Member>& members() const { return _members; }
    void sealMembers() {
        for (auto& member : _members) member.second.seal();
    }

    // The pointer leads into the vector and holds until the next append() or erase().
    Value* find(std::string_view key) {
        if (_members.size() <= indexedFrom) {
            auto found = std::ranges::find(_members, key, &Value::Member::first);
            return found == _members.end() ? nullptr : &found->second;
        }
        // append() leaves the index alone, so it catches up here. The first search among 17
        // members enters all 17, and a search after one more append enters just that one.
        while (_indexed < _members.size()) {
            _index.emplace(_members[_indexed].first, _indexed);
            ++_indexed;
        }
        auto found = _index.find(key);
        return found == _index.end() ? nullptr : &_members[found->second].second;
    }
    // Does not look whether the key is there. Value::edit() searches first, which is what keeps
    // keys unique.
    Value& append(std::string_view key, Value value) {
        return _members.emplace_back(std::string(key), std::move(value)).second;
    }
    bool erase(std::string_view key) {
        auto found = std::ranges::find(_members, key, &Value::Member::first);
        if (found == _members.end()) return false;
        _members.erase(found);
        // Every member behind the erased one has moved up, so the places in the index are wrong.
        // The next search among more than 16 members builds it anew.
        _index.clear();
        _indexed = 0;
        return true;
    }

private:
    static constexpr std::size_t indexedFrom = 16;
    struct Hash {
        using is_transparent = void;
        // Together with is_transparent this lets find() take a string_view without making a
        // std::string of it.
        std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    std::vector<Value::Member> _members;
    std::unordered_map<std::string, std::size_t, Hash, std::equal_to<>> _index;
    std::size_t _indexed = 0;
};
} // namespace detail

namespace {
// Readers return references, so they need something that outlives the call when there is nothing
// to refer to.
const Value missing;
const std::string noText;
const Value::Bytes noBytes;
const std::vector<Value> noItems;
const std::vector<Value::Member> noMembers;

/// The content for editing: a copy when it is sealed, whose members and items still are.
template<class T>
T& edited(std::shared_ptr<T>* data, const char* what) {
    if (!data) throw std::logic_error(std::string("this value is not a ") + what);
    // The copy replaces the content of this one Value; others keep the sealed one. It is marked
    // unsealed, so further edits stay in it. The items inside are still sealed, and each gets its
    // own copy when an edit reaches it.
    if ((*data)->sealed) {
        *data = std::make_shared<T>(**data);
        (*data)->sealed = false;
    }
    return **data;
}

std::string_view trimmed(std::string_view text) {
    auto first = text.find_first_not_of(" \t\r\n");
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

// Reads the whole text or nothing: "12 coins" gives not-a-number, and so does a number out of
// range. A blank text is 0.
double numberFromText(std::string_view input) {
    constexpr double none = std::numeric_limits<double>::quiet_NaN();
    auto text = trimmed(input);
    if (text.empty()) return 0;
    if (text.size() > 2 && text[0] == '0' && (text[1] == 'x' || text[1] == 'X')) {
        std::uint64_t hex = 0;
        auto [end, error] = std::from_chars(text.data() + 2, text.data() + text.size(), hex, 16);
        return error == std::errc() && end == text.data() + text.size() ? static_cast<double>(hex) : none;
    }
    // from_chars accepts a minus but no plus, so "+5" has to lose its sign first.
    if (text[0] == '+') text.remove_prefix(1);
    // from_chars would read "nan" and "inf", which no server means as numbers.
    if (text.empty() || text.find_first_not_of("0123456789+-.eE") != std::string_view::npos) return none;
    double result = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), result);
    return error == std::errc() && end == text.data() + text.size() ? result : none;
}

/// The place that a key stands for: "0" and "12", but not "012".
std::optional<std::size_t> placeOf(std::string_view key) {
    std::size_t place = 0;
    auto [end, error] = std::from_chars(key.data(), key.data() + key.size(), place);
    // The end must be reached, which turns away "1a", and a leading zero is refused so that no two
    // keys stand for the same place. straightened() counts on that.
    if (error != std::errc() || end != key.data() + key.size() || (key.size() > 1 && key[0] == '0')) return {};
    return place;
}

std::int64_t cut(double value) {
    // As a double this is rounded up to 2^63, one more than the largest integer. Casting a value
    // outside the range is undefined, so both ends are caught before the cast, infinities
    // included. Within it the fraction is dropped: 2.9 becomes 2 and -2.9 becomes -2.
    constexpr double limit = 9223372036854775807.0;
    if (std::isnan(value)) return 0;
    if (value >= limit) return std::numeric_limits<std::int64_t>::max();
    if (value <= -limit) return std::numeric_limits<std::int64_t>::min();
    return static_cast<std::int64_t>(value);
}
} // namespace

Value Value::list(std::initializer_list<Value> items) { return list(std::vector<Value>(items)); }
Value Value::list(std::vector<Value> items) {
    Value value;
    value._data = std::make_shared<detail::ListData>(detail::ListData{std::move(items)});
    return value;
}
Value Value::record(std::initializer_list<Member> members) {
    Value value;
    value._data = std::make_shared<detail::RecordData>();
    // A key given twice keeps its first position and takes the last value.
    for (auto& [key, member] : members) value.set(key, member);
    return value;
}

bool Value::asBoolean() const {
    auto* value = std::get_if<bool>(&_data);
    return value && *value;
}
std::int64_t Value::asInteger() const {
    if (auto* value = std::get_if<std::int64_t>(&_data)) return *value;
    auto* real = std::get_if<double>(&_data);
    return real ? cut(*real) : 0;
}
double Value::asReal() const {
    if (auto* value = std::get_if<double>(&_data)) return *value;
    auto* integer = std::get_if<std::int64_t>(&_data);
    return integer ? static_cast<double>(*integer) : 0;
}
const std::string& Value::asText() const {
    auto* value = std::get_if<std::string>(&_data);
    return value ? *value : noText;
}
const Value::Bytes& Value::asBytes() const {
    auto* value = std::get_if<std::shared_ptr<const Bytes>>(&_data);
    return value ? **value : noBytes;
}

const Value& Value::operator[](std::string_view key) const {
    if (isList()) {
        // A key in any other spelling finds nothing in a list: "2" is the third item, "02" is
        // missing.
        auto place = placeOf(key);
        return place && *place < items().size() ? items()[*place] : missing;
    }
    auto* data = std::get_if<std::shared_ptr<detail::RecordData>>(&_data);
    auto* found = data ? (*data)->find(key) : nullptr;
    return found ? *found : missing;
}
const Value& Value::at(std::size_t index) const {
    // A record is asked by the written number, so 3 looks for the key "3". In a list a negative
    // index has become a huge one by now and ends as missing.
    if (isRecord()) return (*this)[fmt::to_string(index)];
    auto& all = items();
    return index < all.size() ? all[index] : missing;
}
std::size_t Value::size() const { return isRecord() ? members().size() : items().size(); }

detail::ListData& Value::editedList() { return edited(std::get_if<std::shared_ptr<detail::ListData>>(&_data), "list"); }
detail::RecordData& Value::editedRecord() {
    return edited(std::get_if<std::shared_ptr<detail::RecordData>>(&_data), "record");
}

Value& Value::set(std::string_view key, Value value) {
    auto& member = edit(key);
    member = std::move(value);
    return member;
}
Value& Value::edit(std::string_view key) {
    // Has to come before the search, since a sealed record is replaced by its copy and a member
    // found earlier would belong to the old one.
    auto& record = editedRecord();
    auto* found = record.find(key);
    return found ? *found : record.append(key, {});
}
bool Value::erase(std::string_view key) { return isRecord() && editedRecord().erase(key); }

Value& Value::push(Value value) { return editedList().items.emplace_back(std::move(value)); }
// An index beyond the end throws std::out_of_range; a list grows by push() alone. eraseItem()
// ignores such an index.
Value& Value::edit(std::size_t index) { return editedList().items.at(index); }
void Value::eraseItem(std::size_t index) {
    auto& items = editedList().items;
    if (index < items.size()) items.erase(items.begin() + static_cast<std::ptrdiff_t>(index));
}

const std::vector<Value>& Value::items() const {
    auto* data = std::get_if<std::shared_ptr<detail::ListData>>(&_data);
    return data ? (*data)->items : noItems;
}
const std::vector<Value::Member>& Value::members() const {
    auto* data = std::get_if<std::shared_ptr<detail::RecordData>>(&_data);
    return data ? (*data)->members() : noMembers;
}

bool Value::sameAs(const Value& other) const {
    if (kind() != other.kind()) return false;
    // Compares the addresses of the shared content. Two lists made separately differ even when
    // both are empty, and texts or numbers are never the same in this sense.
    if (isList()) return &items() == &other.items();
    if (isRecord()) return &members() == &other.members();
    return false;
}

Value Value::clone() const {
    if (isList()) {
        std::vector<Value> copies;
        copies.reserve(size());
        for (auto& item : items()) copies.push_back(item.clone());
        return list(std::move(copies));
    }
    if (isRecord()) {
        Value copy = record();
        for (auto& [key, member] : members()) copy.set(key, member.clone());
        return copy;
    }
    // Bytes stay shared with the original, which shows nowhere because they are const.
    return *this;
}

void Value::seal() {
    // Marks the content before its items are visited and tells whether it was still open. A part
    // that several lists share is therefore walked once, and a list that contains itself comes to
    // an end.
    auto once = [](auto& data) { return !std::exchange(data->sealed, true); };
    if (auto* list = std::get_if<std::shared_ptr<detail::ListData>>(&_data); list && once(*list))
        for (auto& item : (*list)->items) item.seal();
    if (auto* record = std::get_if<std::shared_ptr<detail::RecordData>>(&_data); record && once(*record))
        (*record)->sealMembers();
}

bool Value::operator==(const Value& other) const {
    // 5 and 5.0 are different kinds and so unequal here; looselyEqual() takes them as equal.
    if (kind() != other.kind()) return false;
    if (sameAs(other)) return true;
    if (isList()) return std::ranges::equal(items(), other.items());
    // Comparing _data would compare the pointers and not the bytes.
    if (isBytes()) return asBytes() == other.asBytes();
    if (isRecord())
        return size() == other.size() && std::ranges::all_of(members(), [&](auto& member) {
                   return other.has(member.first) ? member.second == other[member.first] : member.second.isMissing();
               });
    return _data == other._data;
}

double number(const Value& value) {
    switch (value.kind()) {
    case Value::Kind::null: return 0;
    case Value::Kind::boolean: return value.asBoolean() ? 1 : 0;
    case Value::Kind::integer:
    case Value::Kind::real: return value.asReal();
    case Value::Kind::text: return numberFromText(value.asText());
    // Missing ends here while null is 0, so number(value, 7) gives 7 for a missing member but 0
    // for one that is null.
    default: return std::numeric_limits<double>::quiet_NaN();
    }
}
double number(const Value& value, double fallback) {
    double result = number(value);
    return std::isnan(result) ? fallback : result;
}

std::int64_t whole(const Value& value) {
    // Integers skip the way through double, which is exact only up to 2^53.
    if (value.isInteger()) return value.asInteger();
    if (!value.isText()) return cut(number(value));
    auto text = trimmed(value.asText());
    if (text.starts_with("0x") || text.starts_with("0X")) return cut(numberFromText(text));
    if (text.starts_with('+')) text.remove_prefix(1);
    std::int64_t digits = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), digits);
    // Plain digits are taken as they are, so "9007199254740993" keeps its last digit. "12 coins"
    // stops early with 12 in digits, and the reading below fails and leaves it at that. A text too
    // large for the type leaves digits at 0, but is read below as a double and cut to the largest
    // integer.
    if (error == std::errc() && end == text.data() + text.size()) return digits;
    double all = numberFromText(text); // "1.0E9" is more than its leading digit
    return std::isnan(all) ? digits : cut(all);
}

bool truthy(const Value& value) {
    switch (value.kind()) {
    case Value::Kind::missing:
    case Value::Kind::null: return false;
    case Value::Kind::boolean: return value.asBoolean();
    case Value::Kind::integer:
    case Value::Kind::real: return value.asReal() != 0 && !std::isnan(value.asReal());
    case Value::Kind::text: return !value.asText().empty();
    default: return true;
    }
}

bool present(const Value& value) { return !value.isMissing() && !value.isNull(); }

bool looselyEqual(const Value& a, const Value& b) {
    if (!present(a) || !present(b)) return !present(a) && !present(b);
    // Directly and not by number(), where large neighbours fall together as doubles. Texts are
    // likewise compared as written: "5" and "5.0" differ, though 5 equals both.
    if (a.isInteger() && b.isInteger()) return a.asInteger() == b.asInteger();
    if (a.isText() && b.isText()) return a.asText() == b.asText();
    auto plain = [](const Value& value) { return value.isBoolean() || value.isNumber() || value.isText(); };
    if (plain(a) && plain(b)) return number(a) == number(b);
    return a.sameAs(b);
}

std::string text(const Value& value) {
    switch (value.kind()) {
    case Value::Kind::boolean: return value.asBoolean() ? "true" : "false";
    case Value::Kind::integer: return fmt::format("{}", value.asInteger());
    case Value::Kind::real: {
        double real = value.asReal();
        if (std::isnan(real)) return "NaN";
        // Whole reals lose their fraction, so 5.0 is shown as "5", like the integer. From 1e15 on
        // fmt chooses the form.
        if (real == std::trunc(real) && std::abs(real) < 1e15) return fmt::format("{:.0f}", real);
        return fmt::format("{}", real);
    }
    case Value::Kind::text: return value.asText();
    default: return {};
    }
}

Value straightened(const Value& value) {
    if (value.isList()) {
        std::vector<Value> items;
        items.reserve(value.size());
        for (auto& item : value.items()) items.push_back(straightened(item));
        return Value::list(std::move(items));
    }
    if (!value.isRecord()) return value;
    // One place per member. Keys are unique, so when all n of them name places below n, each place
    // is filled once. {"1": b, "0": a} becomes [a, b]; in {"1": a, "2": b} the key "2" is out of
    // range, one is placed of two, and it stays a record.
    std::vector<Value> items(value.size());
    std::size_t placed = 0;
    auto record = Value::record();
    for (auto& [key, member] : value.members()) {
        auto straight = straightened(member);
        if (auto place = placeOf(key); place && *place < items.size()) {
            items[*place] = straight;
            ++placed;
        }
        // The record is filled alongside, because only after the last key is it known which of the
        // two is returned.
        record.set(key, std::move(straight));
    }
    return placed == items.size() ? Value::list(std::move(items)) : record;
}

std::vector<Value::Member> membersOf(const Value& value) {
    if (!value.isList()) return value.members();
    std::vector<Value::Member> entries;
    // The count so far is the next key. Lists and records among the items are not cloned, so the
    // entries share them with the original.
    for (auto& item : value.items()) entries.emplace_back(fmt::to_string(entries.size()), item);
    return entries;
}

} // namespace zumo
