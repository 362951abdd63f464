/*
 * Frames messages for the socket: a byte of flags, the length of the body, then the body as a
 * typed object with "c" for the controller, "a" for the action and "p" for the parameters.
 * writeMessage() builds such a packet, and Stream::next() takes packets apart again from the bytes
 * that feed() has gathered, unpacking compressed bodies on the way.
 */
#include "runtime/net/SocketProtocol.h"

#include <zlib.h>

namespace zumo::socket {

namespace {
enum PacketFlag : std::uint8_t { binary = 0x80, encrypted = 0x40, compressed = 0x20, longSize = 0x08 };

// Grows the output as it goes: 1000 packed bytes get room for 4000, then 8000, up to `largest`.
// Input that breaks off leaves inflate() without progress, which ends the loop and is refused
// after it.
Value::Bytes inflated(ByteView packed, std::size_t largest) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) throw DataError("socket message: no memory to unpack it");
    std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, inflateEnd);
    stream.next_in = const_cast<std::uint8_t*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());
    Value::Bytes out;
    int state = Z_OK;
    while (state == Z_OK) {
        if (out.size() >= largest) throw DataError("socket message: unpacks to too much");
        auto done = out.size();
        out.resize(std::min(largest, std::max(done * 2, packed.size() * 4)));
        stream.next_out = out.data() + done;
        stream.avail_out = static_cast<uInt>(out.size() - done);
        state = inflate(&stream, Z_NO_FLUSH);
        out.resize(out.size() - stream.avail_out);
    }
    if (state != Z_STREAM_END) throw DataError("socket message: cannot be unpacked");
    return out;
}
} // namespace

Message extensionMessage(std::string_view command, const Value& object, int room, SocketTypes types) {
    return {Controller::extension, Action::callExtension,
            Value::record({{"c", command}, {"r", room}, {"p", object.isRecord() ? object : Value::record()}}),
            std::move(types)};
}

// readRoom() takes id, name and group by their places 0, 1 and 2, so the order must stay.
Value writeRoom(const Room& room, int users, int mostUsers) {
    const bool isGame = false, isHidden = false, hasPassword = false;
    return Value::list(
        {room.id, room.name, room.group, isGame, isHidden, hasPassword, users, mostUsers, Value::list()});
}
Room readRoom(const Value& facts) {
    return {static_cast<int>(facts[0].asInteger()), facts[1].asText(), facts[2].asText()};
}

Value::Bytes writeMessage(const Message& message) {
    // Written by hand, as "c" is a byte here and a text in the object within.
    ByteWriter packet;
    auto object = writeSocketObject(message.parameters, message.types, message.controller == Controller::extension);
    // Counts what follows the length: 3 for type and count, 5 for "c", 6 for "a", 3 for the name
    // "p", and the object, which brings its own type byte. An empty object has 3 bytes, which
    // makes 20.
    const std::size_t size = 3 + (3 + 2) + (3 + 3) + 3 + object.size();
    packet.integer<std::uint8_t>(size > 0xFFFF ? binary | longSize : binary);
    size > 0xFFFF ? packet.integer(static_cast<std::uint32_t>(size)) : packet.integer(static_cast<std::uint16_t>(size));

    auto member = [&](char name) {
        packet.integer<std::uint16_t>(1);
        packet.integer(static_cast<std::uint8_t>(name));
    };
    auto type = [&](SocketType type) { packet.integer(static_cast<std::uint8_t>(type)); };
    type(SocketType::object);
    packet.integer<std::uint16_t>(3);
    member('c');
    type(SocketType::byte);
    packet.integer(static_cast<std::uint8_t>(message.controller));
    member('a');
    type(SocketType::shortInteger);
    packet.integer(static_cast<std::int16_t>(message.action));
    member('p');
    packet.bytes(object);
    return std::move(packet.out);
}

std::optional<Message> Stream::next() {
    ByteReader in(ByteView(_bytes).subspan(_read), "socket message");
    if (in.left() < 3) return {};
    auto flags = in.integer<std::uint8_t>();
    if (!(flags & binary)) in.fail("not in the binary form");
    if (flags & encrypted) in.fail("encrypted");
    if ((flags & compressed) && !_mayBePacked) in.fail("packed");
    if ((flags & longSize) && in.left() < 4) return {};
    std::size_t size = flags & longSize ? in.integer<std::uint32_t>() : in.integer<std::uint16_t>();
    // Checked before waiting for the body, so that too large a length fails at once instead of
    // gathering bytes.
    if (size > _largest) in.fail(fmt::format("{} bytes are too many", size));
    // `_read` has not moved yet, so the next call starts again at the flags.
    if (in.left() < size) return {};

    auto packed = in.bytes(size);
    Value envelope =
        readSocketObject(flags & compressed ? inflated(packed, _largest) : Value::Bytes(packed.begin(), packed.end()));
    _read += in.position();
    // Waiting until more than half is read means that fewer bytes are moved than dropped. `in`
    // looks into `_bytes`, so nothing may be read from it after the erase.
    if (_read > _bytes.size() / 2) {
        _bytes.erase(_bytes.begin(), _bytes.begin() + static_cast<std::ptrdiff_t>(_read));
        _read = 0;
    }
    if (!envelope["a"].isInteger() || !envelope["p"].isRecord()) throw DataError("socket message: it says nothing");
    return Message{static_cast<Controller>(envelope["c"].asInteger()), static_cast<Action>(envelope["a"].asInteger()),
                   envelope["p"]};
}

} // namespace zumo::socket
