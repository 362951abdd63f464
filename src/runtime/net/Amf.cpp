/*
 * Reads and writes AMF, versions 0 and 3, between bytes and Value trees. The Decoder descends
 * through the input and keeps tables of earlier values, texts and class traits for later
 * references to point into, while it bounds the depth and the unfolded size. The Encoder descends
 * through a Value in the same way but refers back only to texts; a list or record that occurs
 * twice is written twice. The packet functions put the envelope around both, with a new Decoder or
 * Encoder for each header value and message body, so references stay within one of them.
 */
#include "runtime/net/Amf.h"

#include <unordered_map>

namespace zumo::amf {

namespace {
// The greatest depth allowed, with the outermost value at 0. Reading and writing both check it,
// which also bounds their recursion.
constexpr int deepest = 200;
/// What an answer may unfold to. References let a few bytes stand for any amount of text.
constexpr std::size_t largest = 128u << 20;

// The digit that ends a name tells the version, as one byte means different things in each: 0x0A
// is a list in version 0 and an object in version 3.
enum Marker0 : std::uint8_t {
    number0 = 0x00,
    boolean0 = 0x01,
    text0 = 0x02,
    object0 = 0x03,
    null0 = 0x05,
    undefined0 = 0x06,
    reference0 = 0x07,
    namedArray0 = 0x08,
    objectEnd0 = 0x09,
    list0 = 0x0A,
    date0 = 0x0B,
    longText0 = 0x0C,
    unsupported0 = 0x0D,
    xml0 = 0x0F,
    typedObject0 = 0x10,
    version3 = 0x11
};
enum Marker3 : std::uint8_t {
    undefined3 = 0x00,
    null3 = 0x01,
    false3 = 0x02,
    true3 = 0x03,
    integer3 = 0x04,
    real3 = 0x05,
    text3 = 0x06,
    oldXml3 = 0x07,
    date3 = 0x08,
    array3 = 0x09,
    object3 = 0x0A,
    xml3 = 0x0B,
    bytes3 = 0x0C,
    integers3 = 0x0D,
    unsigned3 = 0x0E,
    reals3 = 0x0F,
    objects3 = 0x10,
    dictionary3 = 0x11
};

// Turns one value, with all that it holds, into a Value. Version 0 data may switch to version 3 at
// any value, so both readers live in one class and share the depth and the budget.
class Decoder {
public:
    explicit Decoder(ByteReader& in) : _in(in) {}

    Value value0(int depth = 0) {
        enter(depth);
        auto marker = _in.integer<std::uint8_t>();
        switch (marker) {
        case number0: return _in.real();
        case boolean0: return _in.integer<std::uint8_t>() != 0;
        case text0: return copied(shortText());
        case longText0:
        case xml0: return copied(_in.text(_in.integer<std::uint32_t>()));
        case null0: return nullptr;
        case undefined0:
        case unsupported0: return {};
        // A date becomes a plain number of milliseconds; written again, it goes out as a number.
        case date0: {
            double milliseconds = _in.real();
            _in.integer<std::int16_t>(); // a time zone that no writer fills
            return milliseconds;
        }
        case reference0: return again(_shared0, _in.integer<std::uint16_t>());
        // The class name is read only to get past it; the members follow as in a plain object.
        case typedObject0: shortText(); [[fallthrough]];
        case object0: return shared(_shared0, Value::record(), [&](Value& record) { members0(record, depth); });
        case namedArray0:
            _in.integer<std::uint32_t>(); // a length that need not be true
            return shared(_shared0, Value::record(), [&](Value& record) {
                members0(record, depth);
                // Keys "0", "1", "2" in this order make a list; "0", "2" stay a record. Without
                // any members it becomes an empty list.
                if (isNumbered(record)) record = listOf(record);
            });
        case list0:
            return shared(_shared0, Value::list(), [&](Value& list) {
                // The count only bounds the loop: nothing is reserved for it, and every item pays
                // through enter().
                for (auto left = _in.integer<std::uint32_t>(); left > 0; --left) list.push(value0(depth + 1));
            });
        case version3: return value3(depth + 1);
        default: _in.fail(fmt::format("no value begins with {:#04x}", marker));
        }
    }

    Value value3(int depth = 0) {
        enter(depth);
        auto marker = _in.integer<std::uint8_t>();
        switch (marker) {
        case undefined3: return {};
        case null3: return nullptr;
        case false3: return false;
        case true3: return true;
        // Extends the sign of 29 bits: the left shift moves bit 28 to the top, the right shift
        // copies it down. 0x1FFFFFFF becomes -1, while 0x0FFFFFFF stays 268435455.
        case integer3: return static_cast<std::int32_t>(number29() << 3) >> 3;
        case real3: return _in.real();
        case text3: return copied(text29());
        default: break;
        }

        // All others are shared: a length or count of their own, or the number of one that was here before.
        auto head = number29();
        // The lowest bit is 0 for a reference: head 4 means value number 2, while head 5 begins a
        // new value with a count of 2. Objects keep further flags in the head, so object() gets
        // all of it.
        if (!(head & 1)) return again(_shared3, head >> 1);
        auto count = head >> 1;
        switch (marker) {
        case oldXml3:
        // XML, dates and bytes hold no other values but still take a number; without it every
        // later reference would point to the wrong entry.
        case xml3: return shared(_shared3, {}, [&](Value& text) { text = copied(_in.text(count)); });
        case date3: return shared(_shared3, {}, [&](Value& date) { date = _in.real(); });
        case bytes3:
            return shared(_shared3, {}, [&](Value& bytes) {
                auto part = _in.bytes(count);
                spend(part.size());
                bytes = Value::Bytes(part.begin(), part.end());
            });
        case array3: return array(count, depth);
        case object3: return object(head, depth);
        case integers3: return numbers(count, [&] { return Value(_in.integer<std::int32_t>()); });
        case unsigned3: return numbers(count, [&] { return Value(_in.integer<std::uint32_t>()); });
        case reals3: return numbers(count, [&] { return Value(_in.real()); });
        case objects3:
            return shared(_shared3, Value::list(), [&](Value& list) {
                _in.integer<std::uint8_t>(); // whether its length is fixed
                text29();                    // the class of its items
                for (auto left = count; left > 0; --left) list.push(value3(depth + 1));
            });
        case dictionary3:
            return shared(_shared3, Value::record(), [&](Value& record) {
                _in.integer<std::uint8_t>(); // whether its keys are weak
                for (auto left = count; left > 0; --left) {
                    // Read in a statement of its own: the order in which arguments are evaluated
                    // is not fixed, and the key comes first in the input.
                    auto key = text(value3(depth + 1));
                    setMember(record, key, value3(depth + 1));
                }
            });
        default: _in.fail(fmt::format("no value begins with {:#04x}", marker));
        }
    }

private:
    // An entry in a reference table. `size` is what reading the value cost, and each reference to
    // it is charged that again. `whole` stays false until the value is filled.
    struct Shared {
        Value value;
        std::size_t size = 0;
        bool whole = false;
    };
    // The member names in the order in which each object of the class sends its values. With
    // `dynamic`, further members follow, each with its name.
    struct Traits {
        std::vector<std::string_view> members;
        bool dynamic;
    };

    void enter(int depth) {
        if (depth > deepest) _in.fail("nested too deeply");
        // Even a null pays for its place, so a long list of one-byte values counts at its unfolded
        // size.
        spend(sizeof(Value));
    }
    // The sum only grows and belongs to one Decoder, so in a packet the limit holds for each
    // header value and each body separately.
    void spend(std::size_t bytes) {
        _spent += bytes;
        if (_spent > largest) _in.fail("unfolds to too much");
    }
    std::string copied(std::string_view text) {
        spend(text.size());
        return std::string(text);
    }
    void setMember(Value& record, std::string_view key, Value value) {
        spend(sizeof(Value::Member) + key.size());
        record.set(key, std::move(value));
    }

    /// Takes its number before it is filled, as what it holds may be numbered too.
    template<class Fill>
    Value shared(std::vector<Shared>& table, Value value, Fill fill) {
        // An index and not a reference to the entry, since filling may add entries and move the
        // table.
        auto index = table.size(), before = _spent;
        table.emplace_back();
        spend(sizeof(Shared) + sizeof(Value));
        fill(value);
        // The difference includes everything spent inside, references too. If each list holds the
        // one before it and a reference to that, the size at least doubles at every step, and 28
        // steps pass the limit even from a single byte.
        table[index] = {value, _spent - before, true};
        return value;
    }
    Value again(const std::vector<Shared>& table, std::size_t index) {
        if (index >= table.size()) _in.fail("refers to a value that is not there");
        // A list with a reference to itself gets here while it is still being filled, so its entry
        // is not whole yet.
        if (!table[index].whole) _in.fail("holds a value that contains itself");
        spend(table[index].size);
        return table[index].value;
    }

    std::string_view shortText() { return _in.text(_in.integer<std::uint16_t>()); }
    // An empty name ends the members, and the end marker must follow it: the bytes 00 00 09 close
    // an object.
    void members0(Value& record, int depth) {
        for (;;) {
            auto key = shortText();
            if (key.empty()) break;
            setMember(record, key, value0(depth + 1));
        }
        if (_in.integer<std::uint8_t>() != objectEnd0) _in.fail("an object without its end");
    }
    static bool isNumbered(const Value& record) {
        std::size_t next = 0;
        for (auto& [key, member] : record.members())
            if (key != std::to_string(next++)) return false;
        return true;
    }
    static Value listOf(const Value& record) {
        Value list = Value::list();
        for (auto& [key, member] : record.members()) list.push(member);
        return list;
    }

    // The first three bytes give seven bits each, and their high bit says that another follows. A
    // fourth gives all its eight bits, 29 in total. The bytes 81 00 read as 1 << 7 | 0, which is
    // 128.
    std::uint32_t number29() {
        std::uint32_t value = 0;
        for (int i = 0; i < 3; ++i) {
            auto byte = _in.integer<std::uint8_t>();
            value = value << 7 | (byte & 0x7F);
            if (!(byte & 0x80)) return value;
        }
        return value << 8 | _in.integer<std::uint8_t>();
    }
    std::string_view text29() {
        auto head = number29();
        if (!(head & 1)) {
            if (head >> 1 >= _texts.size()) _in.fail("refers to a text that is not there");
            return _texts[head >> 1];
        }
        auto text = _in.text(head >> 1);
        // The empty text takes no number. The Encoder leaves it out in the same way, so both sides
        // count alike.
        if (!text.empty()) _texts.push_back(text);
        return text;
    }

    // Named members come first, up to an empty name, then `count` items without names. Any named
    // member makes the whole a record, in which the items get their positions as keys: a member
    // "a" and two items give "a", "0" and "1".
    Value array(std::uint32_t count, int depth) {
        return shared(_shared3, {}, [&](Value& result) {
            Value named = Value::record();
            for (auto key = text29(); !key.empty(); key = text29()) setMember(named, key, value3(depth + 1));
            result = named.empty() ? Value::list() : named;
            for (std::uint32_t i = 0; i < count; ++i) {
                if (named.empty())
                    result.push(value3(depth + 1));
                else
                    setMember(result, std::to_string(i), value3(depth + 1));
            }
        });
    }
    template<class Next>
    Value numbers(std::uint32_t count, Next next) {
        return shared(_shared3, Value::list(), [&](Value& list) {
            _in.integer<std::uint8_t>(); // whether its length is fixed
            for (auto left = count; left > 0; --left) {
                // These items have no marker of their own and do not pass through enter(), so they
                // are paid for here.
                spend(sizeof(Value));
                list.push(next());
            }
        });
    }
    Value object(std::uint32_t head, int depth) {
        return shared(_shared3, Value::record(), [&](Value& record) {
            // Kept as an index: a member's value may bring in a new class, and the growing table
            // would move the traits.
            auto index = traits(head);
            for (std::size_t i = 0; i < _traits[index].members.size(); ++i)
                setMember(record, _traits[index].members[i], value3(depth + 1));
            if (!_traits[index].dynamic) return;
            for (auto key = text29(); !key.empty(); key = text29()) setMember(record, key, value3(depth + 1));
        });
    }
    /// What objects of one class have in common is told once.
    std::size_t traits(std::uint32_t head) {
        // Above the lowest bit, bit 1 says that the class is described here, bit 2 that it has a
        // form of its own, bit 3 that it is dynamic, and the rest counts the members. Head 0x23
        // describes a class with two members that is not dynamic; head 0x05 refers to class number
        // 1.
        if (!(head & 2)) {
            if (head >> 2 >= _traits.size()) _in.fail("refers to a class that is not there");
            return head >> 2;
        }
        if (head & 4) _in.fail("an object in a form that only its own class can read");
        text29(); // the class
        Traits traits{{}, (head & 8) != 0};
        for (auto left = head >> 4; left > 0; --left) {
            spend(sizeof(std::string_view));
            traits.members.push_back(text29());
        }
        _traits.push_back(std::move(traits));
        return _traits.size() - 1;
    }

    ByteReader& _in;
    std::size_t _spent = 0;
    // One table for each version, as a reference counts only the values of its own version.
    std::vector<Shared> _shared0, _shared3;
    // Views into the input, whose bytes must outlive the Decoder. Traits keep their member names
    // in the same way.
    std::vector<std::string_view> _texts;
    std::vector<Traits> _traits;
};

// Writes into `out`. Each new text that is not empty gets the next number in version 3, so the
// output must be read by one Decoder from its start for the references to fit.
class Encoder {
public:
    ByteWriter out;

    void shortText(std::string_view text) {
        if (text.size() > 0xFFFF) throw DataError("AMF: a name is too long");
        out.integer(static_cast<std::uint16_t>(text.size()));
        out.text(text);
    }

    void value0(const Value& value, int depth = 0) {
        check(depth);
        switch (value.kind()) {
        case Value::Kind::missing: marker(undefined0); return;
        case Value::Kind::null: marker(null0); return;
        case Value::Kind::boolean:
            marker(boolean0);
            out.integer<std::uint8_t>(value.asBoolean());
            return;
        case Value::Kind::integer:
        // Version 0 has a single kind of number, so an integer is written as a real.
        case Value::Kind::real:
            marker(number0);
            out.real(value.asReal());
            return;
        case Value::Kind::text:
            // The short form has a length of 16 bits: 65535 bytes still fit, 65536 take the long
            // form.
            if (value.asText().size() > 0xFFFF) {
                marker(longText0);
                out.integer(static_cast<std::uint32_t>(value.asText().size()));
                out.text(value.asText());
            } else {
                marker(text0);
                shortText(value.asText());
            }
            return;
        case Value::Kind::bytes: // version 0 has none of its own
            marker(version3);
            value3(value, depth + 1);
            return;
        case Value::Kind::list:
            marker(list0);
            out.integer(static_cast<std::uint32_t>(value.size()));
            for (auto& item : value.items()) value0(item, depth + 1);
            return;
        case Value::Kind::record:
            marker(object0);
            for (auto& [key, member] : value.members()) {
                named(key);
                shortText(key);
                value0(member, depth + 1);
            }
            shortText("");
            marker(objectEnd0);
            return;
        }
    }

    void value3(const Value& value, int depth = 0) {
        check(depth);
        switch (value.kind()) {
        case Value::Kind::missing: marker(undefined3); return;
        case Value::Kind::null: marker(null3); return;
        case Value::Kind::boolean: marker(value.asBoolean() ? true3 : false3); return;
        case Value::Kind::integer:
            // What fits into 29 bits with a sign, from -268435456 to 268435455, goes as an
            // integer. Anything beyond falls through and goes as a real.
            if (auto number = value.asInteger(); number >= -(1 << 28) && number < 1 << 28) {
                marker(integer3);
                // The mask drops the upper three sign bits, which the Decoder restores: -1 goes
                // out as 0x1FFFFFFF, four bytes of FF.
                number29(static_cast<std::uint32_t>(number) & 0x1FFFFFFF);
                return;
            }
            [[fallthrough]];
        case Value::Kind::real:
            marker(real3);
            out.real(value.asReal());
            return;
        case Value::Kind::text:
            marker(text3);
            text29(value.asText());
            return;
        case Value::Kind::bytes:
            marker(bytes3);
            length29(value.asBytes().size());
            out.bytes(value.asBytes());
            return;
        case Value::Kind::list:
            marker(array3);
            length29(value.size());
            // The empty name says that there are no named members; it has to stand before the
            // items.
            text29("");
            for (auto& item : value.items()) value3(item, depth + 1);
            return;
        case Value::Kind::record:
            // An array without any key would arrive as an empty list.
            if (value.empty()) {
                marker(object3);
                number29(0x0B); // a class told here, with no members but those that follow
                text29("");
            } else {
                marker(array3);
                // A record goes as an array with no numbered items, only named members, and the
                // Decoder makes a record of it again.
                length29(0);
            }
            for (auto& [key, member] : value.members()) {
                named(key);
                text29(key);
                value3(member, depth + 1);
            }
            text29("");
            return;
        }
    }

private:
    void marker(std::uint8_t marker) { out.integer(marker); }
    static void check(int depth) {
        if (depth > deepest) throw DataError("AMF: a value that is nested too deeply, or within itself");
    }
    static void named(const std::string& key) {
        // On the wire an empty name ends the members, so one in the middle would cut off the rest.
        if (key.empty()) throw DataError("AMF: a member without a name cannot be sent");
    }
    void number29(std::uint32_t value) {
        // From 2097152 on, four bytes are needed. The last one carries eight bits, hence shifts by
        // 22, 15 and 8 here, but by 14 and 7 in the shorter forms.
        if (value >= 1 << 21) {
            marker(static_cast<std::uint8_t>(value >> 22 | 0x80));
            marker(static_cast<std::uint8_t>((value >> 15 & 0x7F) | 0x80));
            marker(static_cast<std::uint8_t>((value >> 8 & 0x7F) | 0x80));
            marker(static_cast<std::uint8_t>(value));
            return;
        }
        if (value >= 1 << 14) marker(static_cast<std::uint8_t>(value >> 14 | 0x80));
        if (value >= 1 << 7) marker(static_cast<std::uint8_t>((value >> 7 & 0x7F) | 0x80));
        marker(value & 0x7F);
    }
    void length29(std::size_t length) {
        // The length moves up one bit to make room for the flag, so the largest, 2^28 - 1, just
        // fills the 29 bits.
        if (length >= 1 << 28) throw DataError("AMF: a value is too long");
        number29(static_cast<std::uint32_t>(length << 1 | 1));
    }
    void text29(std::string_view text) {
        if (!text.empty()) {
            // Numbers start at 0 in the order of first use. The third different text has number 2,
            // and when it comes again only 2 << 1, a 4, is written.
            auto [known, isNew] = _texts.try_emplace(text, _texts.size());
            if (!isNew) return number29(static_cast<std::uint32_t>(known->second << 1));
        }
        length29(text.size());
        out.text(text);
    }

    std::unordered_map<std::string_view, std::size_t> _texts; ///< they live in the value that is being written
};

/// In a packet of version 3 the body keeps the older form around it: arguments are a list of version 0.
void writeBody(Encoder& encoder, const Value& body, Version version) {
    if (version == Version::zero) return encoder.value0(body);
    auto three = [&](const Value& value) {
        encoder.out.integer<std::uint8_t>(version3);
        encoder.value3(value);
    };
    if (!body.isList()) return three(body);
    encoder.out.integer<std::uint8_t>(list0);
    encoder.out.integer(static_cast<std::uint32_t>(body.size()));
    // All items go through one Encoder, so a text in the second argument may refer to one in the
    // first; the reader likewise uses one Decoder for the whole body.
    for (auto& item : body.items()) three(item);
}
} // namespace

Packet readPacket(ByteView bytes) {
    ByteReader in(bytes, "AMF packet");
    auto text = [&] { return std::string(in.text(in.integer<std::uint16_t>())); };
    Packet packet;
    packet.version = static_cast<Version>(in.integer<std::uint16_t>());
    if (packet.version != Version::zero && packet.version != Version::three) in.fail("a version that nobody knows");
    // The length of a value may be unknown to its writer; the value tells its own end.
    for (auto left = in.integer<std::uint16_t>(); left > 0; --left) {
        // Braces evaluate their items from left to right, so the name is read before the flag. The
        // message below relies on this for its two texts.
        Header header{text(), in.integer<std::uint8_t>() != 0, {}};
        in.integer<std::uint32_t>();
        header.value = Decoder(in).value0();
        packet.headers.push_back(std::move(header));
    }
    for (auto left = in.integer<std::uint16_t>(); left > 0; --left) {
        Message message{text(), text(), {}};
        in.integer<std::uint32_t>();
        message.body = Decoder(in).value0();
        packet.messages.push_back(std::move(message));
    }
    return packet;
}

Value::Bytes writePacket(const Packet& packet) {
    Encoder out;
    auto withLength = [&](const Value& value) {
        // The length stands before the value but is known only afterwards, so the value is first
        // written on its own.
        Encoder body;
        writeBody(body, value, packet.version);
        out.out.integer(static_cast<std::uint32_t>(body.out.out.size()));
        out.out.bytes(body.out.out);
    };
    out.out.integer(static_cast<std::uint16_t>(packet.version));
    out.out.integer(static_cast<std::uint16_t>(packet.headers.size()));
    for (auto& header : packet.headers) {
        out.shortText(header.name);
        out.out.integer<std::uint8_t>(header.required);
        withLength(header.value);
    }
    out.out.integer(static_cast<std::uint16_t>(packet.messages.size()));
    for (auto& message : packet.messages) {
        out.shortText(message.target);
        out.shortText(message.response);
        withLength(message.body);
    }
    return std::move(out.out.out);
}

// Reads a bare value, without a packet around it; bytes after it are left unread.
Value read(ByteView bytes, Version version) {
    ByteReader in(bytes, "AMF");
    return version == Version::three ? Decoder(in).value3() : Decoder(in).value0();
}

// No mark of the version is put in front, so read() has to be given the same one.
Value::Bytes write(const Value& value, Version version) {
    Encoder encoder;
    version == Version::three ? encoder.value3(value) : encoder.value0(value);
    return std::move(encoder.out.out);
}

} // namespace zumo::amf
