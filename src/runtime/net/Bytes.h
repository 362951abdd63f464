/*
 * Turns bytes into numbers and text and back, highest byte first. `ByteReader` moves one position
 * over bytes that it does not own: its other reads go through `bytes`, the one place that checks
 * the length and moves on. `ByteWriter` appends to `out`, which the caller takes when done.
 */
#pragma once

#include "runtime/core/Json.h"

#include <fmt/format.h>

#include <bit>
#include <concepts>
#include <span>

namespace zumo {

using ByteView = std::span<const std::uint8_t>;

inline ByteView bytesOf(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

/// Reads data from outside, highest byte first. What would go past the end is a DataError.
class ByteReader {
public:
    ByteReader(ByteView bytes, std::string_view source) : _bytes(bytes), _source(source) {}

    /// 1, 2, 4 or 8 bytes; signed when T is.
    template<std::integral T>
    T integer() {
        // The bytes FF FE give 0xFFFE, which is 65534 as an unsigned 16-bit number and -2 as a
        // signed one.
        std::uint64_t value = 0;
        for (auto byte : bytes(sizeof(T))) value = value << 8 | byte;
        return static_cast<T>(value);
    }
    float single() { return std::bit_cast<float>(integer<std::uint32_t>()); }
    double real() { return std::bit_cast<double>(integer<std::uint64_t>()); }
    ByteView bytes(std::size_t count) {
        // Compared with what is left, not added to the position: a huge count from outside could
        // overflow the sum. The position has not moved yet, so the error names where the read
        // began.
        if (count > left()) fail("ends too early");
        auto part = _bytes.subspan(_position, count);
        _position += count;
        return part;
    }
    std::string_view text(std::size_t length) {
        auto part = bytes(length);
        return {reinterpret_cast<const char*>(part.data()), part.size()};
    }

    std::size_t position() const { return _position; }
    std::size_t left() const { return _bytes.size() - _position; }
    [[noreturn]] void fail(std::string_view problem) const {
        throw DataError(fmt::format("{}, byte {}: {}", _source, _position, problem));
    }

private:
    ByteView _bytes;
    // Only a view, as `_bytes` is: both must outlive the reader.
    std::string_view _source;
    std::size_t _position = 0;
};

/// Writes the same form.
class ByteWriter {
public:
    Value::Bytes out;

    template<std::integral T>
    void integer(T value) {
        std::uint8_t bytes[sizeof(T)];
        auto rest = static_cast<std::uint64_t>(value);
        // Filled from the back: 0x1234 in two bytes puts 34 last, then 12 before it.
        for (std::size_t i = sizeof(T); i-- > 0; rest >>= 8) bytes[i] = static_cast<std::uint8_t>(rest);
        out.insert(out.end(), bytes, bytes + sizeof(T));
    }
    void single(float value) { integer(std::bit_cast<std::uint32_t>(value)); }
    void real(double value) { integer(std::bit_cast<std::uint64_t>(value)); }
    void bytes(ByteView bytes) { out.insert(out.end(), bytes.begin(), bytes.end()); }
    void text(std::string_view text) { bytes(bytesOf(text)); }
};

} // namespace zumo
