#pragma once

#include "runtime/core/Json.h"
#include "runtime/net/Amf.h"
#include "runtime/net/SocketProtocol.h"
#include "spriter/Rig.h"

#include <stdexcept>

namespace zumo {

/// Writes a value, reads it and writes it again: both times the same must come out.
template<class Write, class Read>
void checkRoundTrip(const Value& value, Write write, Read read) {
    auto once = write(value);
    if (write(read(once)) != once) throw std::logic_error("what was written reads as something else");
}

/// Reads bytes as what comes from outside in that form. They may be refused with a DataError; anything else that goes
/// wrong is a fault. Shared by the fuzzer and by the test that reads a sample of its corpus.
inline void readFromOutside(std::string_view form, ByteView bytes) {
    try {
        if (form == "amf") {
            for (auto& message : amf::readPacket(bytes).messages)
                for (auto version : {amf::Version::zero, amf::Version::three})
                    checkRoundTrip(
                        message.body, [&](const Value& value) { return amf::write(value, version); },
                        [&](const Value::Bytes& written) { return amf::read(written, version); });
        } else if (form == "socket") {
            socket::Stream stream(1 << 20);
            stream.feed(bytes);
            while (auto message = stream.next())
                checkRoundTrip(
                    message->parameters, [](const Value& value) { return writeSocketObject(value); },
                    [](const Value::Bytes& written) { return readSocketObject(written); });
        } else if (form == "json") {
            std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
            checkRoundTrip(
                parseJson(text), [](const Value& value) { return toJson(value); },
                [](const std::string& written) { return parseJson(written); });
        } else if (form == "rig") {
            std::string text(bytes.begin(), bytes.end());
            spriter::ScmlData(text.starts_with('<') ? Value(text) : parseJson(text), "rig");
        }
    } catch (const DataError&) {
    }
}

} // namespace zumo
