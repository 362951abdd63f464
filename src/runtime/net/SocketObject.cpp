/*
 * Turns a Value into the typed bytes that the socket server uses, and back. A value begins with a
 * byte for its type, save within lists of one kind, whose items follow bare; texts, lists and
 * objects then tell their length or count before their contents. Reading follows those bytes
 * alone. Writing has to choose a type first, from the caller's table or from the value itself, and
 * refuses a value that does not fit it.
 */
#include "runtime/net/SocketObject.h"

namespace zumo {

namespace {
// The outermost object is at depth 0 and each object or list around a value adds one, so depth 100
// passes and 101 is refused. Without the limit, a value that contains itself would recurse until
// the stack ran out.
constexpr int deepest = 100;

class Decoder {
public:
    explicit Decoder(ByteView bytes) : _in(bytes, "socket object") {}

    Value value(int depth = 0) {
        if (depth > deepest) _in.fail("nested too deeply");
        auto type = _in.integer<std::uint8_t>();
        switch (static_cast<SocketType>(type)) {
        case SocketType::null: return nullptr;
        case SocketType::boolean: return boolean();
        case SocketType::byte: return _in.integer<std::int8_t>();
        case SocketType::shortInteger: return _in.integer<std::int16_t>();
        case SocketType::integer: return _in.integer<std::int32_t>();
        case SocketType::longInteger: return _in.integer<std::int64_t>();
        case SocketType::single: return static_cast<double>(_in.single());
        case SocketType::real: return _in.real();
        case SocketType::text: return shortText();
        case SocketType::longText: return std::string(_in.text(_in.integer<std::uint32_t>()));
        case SocketType::bytes: {
            auto bytes = _in.bytes(_in.integer<std::uint32_t>());
            return Value::Bytes(bytes.begin(), bytes.end());
        }
        // The items of these lists carry no type byte of their own, so one reader serves for all
        // of them; only a `list` calls value() again and reads a type for each item.
        case SocketType::booleans: return list([&] { return boolean(); });
        case SocketType::shortIntegers: return list([&] { return _in.integer<std::int16_t>(); });
        case SocketType::integers: return list([&] { return _in.integer<std::int32_t>(); });
        case SocketType::longIntegers: return list([&] { return _in.integer<std::int64_t>(); });
        case SocketType::singles: return list([&] { return static_cast<double>(_in.single()); });
        case SocketType::reals: return list([&] { return _in.real(); });
        case SocketType::texts: return list([&] { return shortText(); });
        case SocketType::list: return list([&] { return value(depth + 1); });
        case SocketType::object: {
            Value record = Value::record();
            for (auto left = count(); left > 0; --left) {
                // Read in a statement of its own: as arguments of one call, key and value could be
                // read in either order.
                auto key = shortText();
                record.set(key, value(depth + 1));
            }
            return record;
        }
        }
        // Reached by a type byte that is no SocketType, such as 19 or 21.
        _in.fail(fmt::format("no value begins with {}", type));
    }

private:
    bool boolean() { return _in.integer<std::uint8_t>() != 0; }
    std::string shortText() { return std::string(_in.text(_in.integer<std::uint16_t>())); }
    // Counts are signed on the wire, so 0x8000 and above arrive negative. Unrefused, they would
    // pass for empty, as the loops run only while `left > 0`.
    int count() {
        int count = _in.integer<std::int16_t>();
        if (count < 0) _in.fail("a negative count");
        return count;
    }
    template<class Next>
    Value list(Next next) {
        Value list = Value::list();
        for (auto left = count(); left > 0; --left) list.push(next());
        return list;
    }
    ByteReader _in;
};

class Encoder {
public:
    Encoder(const SocketTypes& types, int typesFrom) : _types(types), _typesFrom(typesFrom) {}
    ByteWriter out;

    // `name` serves the error messages; items of a list go by the name of the list. The type may
    // come from the caller's table, so a branch first checks that the value is of that kind.
    void value(const Value& value, SocketType type, std::string_view name, int depth) {
        if (depth > deepest) throw DataError("socket object: a value that is nested too deeply, or within itself");
        out.integer(static_cast<std::uint8_t>(type));
        if (type == SocketType::null) return;
        if (type == SocketType::object) {
            if (!value.isRecord()) wrong(name, value);
            object(value, depth);
        } else if (type == SocketType::bytes) {
            if (!value.isBytes()) wrong(name, value);
            out.integer(static_cast<std::uint32_t>(value.asBytes().size()));
            out.bytes(value.asBytes());
        } else if (type == SocketType::longText) {
            if (!value.isText()) wrong(name, value);
            out.integer(static_cast<std::uint32_t>(value.asText().size()));
            out.text(value.asText());
        } else if (type == SocketType::list) {
            if (!value.isList()) wrong(name, value);
            count(value.size(), name);
            // The empty name keeps the table from matching, so an item's type follows from its
            // value. A record among the items still has its own members looked up by name.
            for (auto& item : value.items()) this->value(item, typeOf(item, {}, depth), name, depth + 1);
        } else if (auto item = itemOf(type); item != SocketType::null) {
            if (!value.isList()) wrong(name, value);
            count(value.size(), name);
            for (auto& each : value.items()) plain(each, item, name);
        } else {
            plain(value, type, name);
        }
    }

private:
    // What has no value goes as null, even where the table names a type. Otherwise the table wins
    // over the value, but only from depth `_typesFrom` on: with 1, the members of the outermost
    // object are not looked up, while those of an object directly within it are.
    SocketType typeOf(const Value& value, std::string_view name, int depth) const {
        if (!present(value)) return SocketType::null;
        if (!name.empty() && depth >= _typesFrom) {
            auto told = std::ranges::find(_types, name, &SocketTypes::value_type::first);
            if (told != _types.end()) return told->second;
        }
        switch (value.kind()) {
        case Value::Kind::boolean: return SocketType::boolean;
        case Value::Kind::integer:
            // 2147483647 goes as an integer, 2147483648 as a longInteger.
            return std::in_range<std::int32_t>(value.asInteger()) ? SocketType::integer : SocketType::longInteger;
        case Value::Kind::real: return SocketType::real;
        // 32767 bytes still go as a text; one more makes it a longText, whose length has 32 bits.
        case Value::Kind::text: return value.asText().size() <= 0x7FFF ? SocketType::text : SocketType::longText;
        case Value::Kind::bytes: return SocketType::bytes;
        case Value::Kind::list: return SocketType::list;
        default: return SocketType::object;
        }
    }
    // Answers null for whatever is not a list of one kind, which sends value() on to plain().
    static SocketType itemOf(SocketType list) {
        switch (list) {
        case SocketType::booleans: return SocketType::boolean;
        case SocketType::shortIntegers: return SocketType::shortInteger;
        case SocketType::integers: return SocketType::integer;
        case SocketType::longIntegers: return SocketType::longInteger;
        case SocketType::singles: return SocketType::single;
        case SocketType::reals: return SocketType::real;
        case SocketType::texts: return SocketType::text;
        default: return SocketType::null;
        }
    }

    void object(const Value& record, int depth) {
        // The count goes out ahead of the members, so it must leave out missing ones by the same
        // test that skips them below; otherwise the reader would take the bytes that follow for
        // another member.
        auto isSent = [](const Value::Member& member) { return !member.second.isMissing(); };
        count(static_cast<std::size_t>(std::ranges::count_if(record.members(), isSent)), "object");
        for (auto& member : record.members()) {
            if (!isSent(member)) continue;
            shortText(member.first, "name of a member");
            value(member.second, typeOf(member.second, member.first, depth), member.first, depth + 1);
        }
    }
    void plain(const Value& value, SocketType type, std::string_view name) {
        switch (type) {
        case SocketType::boolean:
            if (!value.isBoolean()) wrong(name, value);
            return out.integer<std::uint8_t>(value.asBoolean());
        case SocketType::byte: return whole<std::int8_t>(value, name);
        case SocketType::shortInteger: return whole<std::int16_t>(value, name);
        case SocketType::integer: return whole<std::int32_t>(value, name);
        case SocketType::longInteger: return whole<std::int64_t>(value, name);
        case SocketType::single:
        case SocketType::real:
            if (!value.isNumber()) wrong(name, value);
            return type == SocketType::real ? out.real(value.asReal()) : out.single(static_cast<float>(value.asReal()));
        default:
            if (!value.isText()) wrong(name, value);
            return shortText(value.asText(), name);
        }
    }
    template<class T>
    void whole(const Value& value, std::string_view name) {
        // Refuses rather than cuts off: 40000 as a shortInteger throws, where the cast alone would
        // make it -25536.
        if (!value.isNumber() || !std::in_range<T>(value.asInteger())) wrong(name, value);
        out.integer(static_cast<T>(value.asInteger()));
    }
    void shortText(std::string_view text, std::string_view name) {
        if (text.size() > 0x7FFF) throw DataError(fmt::format("socket object: \"{}\" is too long", name));
        out.integer(static_cast<std::uint16_t>(text.size()));
        out.text(text);
    }
    void count(std::size_t count, std::string_view name) {
        if (count > 0x7FFF) throw DataError(fmt::format("socket object: \"{}\" has too many members", name));
        out.integer(static_cast<std::int16_t>(count));
    }
    [[noreturn]] static void wrong(std::string_view name, const Value& value) {
        throw DataError(fmt::format("socket object: \"{}\" cannot be sent as its kind: {}", name, toJson(value)));
    }
    const SocketTypes& _types;
    int _typesFrom;
};
} // namespace

Value readSocketObject(ByteView bytes) {
    Value value = Decoder(bytes).value();
    // The decoder accepts a lone number or text as well, but a message has to be an object.
    if (!value.isRecord()) throw DataError("socket object: what was sent is no object");
    return value;
}

Value::Bytes writeSocketObject(const Value& record, const SocketTypes& types, int typesFrom) {
    Encoder encoder(types, typesFrom);
    encoder.value(record, SocketType::object, "message", 0);
    return std::move(encoder.out.out);
}

} // namespace zumo
