#pragma once

#include "runtime/net/Bytes.h"

/// The Action Message Format, in which remote calls and their answers travel.
///
/// Version 3 writes records as arrays with named keys, the form that the API server expects; both versions read that
/// form and objects alike. In version 3 whole numbers of up to 29 bits stay integers and all others become reals;
/// version 0 knows reals only. Dates read as milliseconds since 1970, class names are passed over. What an answer
/// refers to twice is one shared list or record.
namespace zumo::amf {

enum class Version : std::uint16_t { zero = 0, three = 3 };

struct Header {
    std::string name;
    bool required = false; ///< who does not understand it must refuse the packet
    Value value;
};

/// A call names the remote method and a place for the answer ("/1"); the answer's target is that place followed by
/// "/onResult" or "/onStatus". The body of a call is the list of its arguments.
struct Message {
    std::string target;
    std::string response;
    Value body;
};

struct Packet {
    Version version = Version::three;
    std::vector<Header> headers;
    std::vector<Message> messages;
};

/// Both throw a DataError: for bytes that are no packet, and for a value that contains itself.
Packet readPacket(ByteView bytes);
Value::Bytes writePacket(const Packet& packet);

/// A single value without an envelope.
Value read(ByteView bytes, Version version = Version::three);
Value::Bytes write(const Value& value, Version version = Version::three);

} // namespace zumo::amf
