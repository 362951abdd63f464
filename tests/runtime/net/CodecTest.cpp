/*
 * Checks two binary codecs, AMF in versions 3 and 0 and the socket object format, by round trips
 * and against bytes written by hand. One shared record holds the values that are hard to carry,
 * and each format is compared with it after allowing for the kinds it cannot express. Malformed
 * input must end in a DataError rather than in a crash, endless work or a wrong value.
 */
#include "runtime/net/Amf.h"
#include "runtime/net/SocketObject.h"

#include <gmock/gmock.h>

namespace zumo {
namespace {

using Bytes = Value::Bytes;

// Equal texts under two keys make the AMF 3 writer's text references possible, 70,000 letters
// exceed a 16-bit length, and 5,000,000,000 exceeds 32 bits. Empty list and empty record must stay
// distinct.
Value everything() {
    return Value::record({
        {"missing", {}},
        {"null", nullptr},
        {"yes", true},
        {"no", false},
        {"small", -1},
        {"coins", 5'000'000'000},
        {"rate", 2.0},
        {"name", "Ünï 🍒"},
        {"again", "Ünï 🍒"},
        {"story", std::string(70'000, 'x')},
        {"bytes", Bytes{0, 255, 7}},
        {"empty list", Value::list()},
        {"empty record", Value::record()},
        {"wins", Value::list({Value::record({{"line", 3}, {"name", "7"}}), Value::list({1, 2, "3"})})},
    });
}

TEST(Amf, ReadsWhatItWrites) {
    Value sent = everything();
    Value read = amf::read(amf::write(sent));
    EXPECT_EQ(read["coins"].kind(), Value::Kind::real) << "version 3 has no whole numbers of that size";
    // The number came back as a real one, so the original is put in its place to compare all the
    // rest; the check after it shows that members keep their order.
    read.set("coins", sent["coins"]);
    EXPECT_EQ(read, sent);
    EXPECT_EQ(read.members()[5].first, "coins");

    Value old = amf::read(amf::write(sent, amf::Version::zero), amf::Version::zero);
    EXPECT_EQ(old["small"].kind(), Value::Kind::real);
    // Version 0 knows no whole numbers, so every entry that holds one, also deeper inside, is put
    // back before comparing.
    for (auto* key : {"small", "coins", "wins"}) old.set(key, sent[key]);
    EXPECT_EQ(old, sent);
}

TEST(Amf, WholeNumbersKeepTheirEdges) {
    // The length of a number in bytes changes after 127, 16383 and 2097151, and whole numbers end
    // at 2^28 - 1 and -2^28. One step further, 2^28 travels as a real number.
    for (std::int64_t number : {0, 127, 128, 16383, 16384, 2097151, 2097152, (1 << 28) - 1, -1, -(1 << 28)}) {
        Value read = amf::read(amf::write(number));
        EXPECT_TRUE(read.isInteger()) << number;
        EXPECT_EQ(read.asInteger(), number);
    }
    EXPECT_EQ(amf::read(amf::write(1 << 28)), Value(268435456.0));
}

// Written by hand from the published form, so that reader and writer cannot agree on the same mistake.
TEST(Amf, ReadsWhatOthersWrite) {
    struct Case {
        const char* what;
        amf::Version version;
        Bytes bytes;
        Value value;
    };
    const auto zero = amf::Version::zero, three = amf::Version::three;
    // Lengths and counts are shifted left by one, with the lowest bit set when the content
    // follows: 3 means one item here, 0 refers to entry 0. In the second case 0x13 describes a
    // class with one fixed member, and the second object's 1 reuses that description.
    const Case cases[] = {
        {"named array with dense part", three, {9, 3, 3, 'a', 4, 1, 1, 4, 2}, Value::record({{"a", 1}, {"0", 2}})},
        {"two objects of one class",
         three,
         {9, 5, 1, 0x0A, 0x13, 3, 'C', 3, 'x', 4, 1, 0x0A, 1, 4, 2},
         Value::list({Value::record({{"x", 1}}), Value::record({{"x", 2}})})},
        {"dynamic members", three, {0x0A, 0x0B, 1, 3, 'k', 6, 0, 1}, Value::record({{"k", "k"}})},
        {"date", three, {8, 1, 0x40, 0x59, 0, 0, 0, 0, 0, 0}, 100.0},
        {"whole numbers in a row", three, {0x0D, 3, 0, 0xFF, 0xFF, 0xFF, 0xFE}, Value::list({-2})},
        {"old object", zero, {3, 0, 1, 'a', 1, 1, 0, 0, 9}, Value::record({{"a", true}})},
        {"old array with numbered keys", zero, {8, 0, 0, 0, 0, 0, 1, '0', 5, 0, 0, 9}, Value::list({nullptr})},
        {"new value in the old form", zero, {0x11, 4, 0x81, 0}, 128},
    };
    for (auto& c : cases) EXPECT_EQ(amf::read(c.bytes, c.version), c.value) << c.what;
}

TEST(Amf, PacketsCarryCallsAndAnswers) {
    Value argument = Value::record({{"meta", Value::record({{"api_seq", "1"}, {"is_retry", 0}})}});
    amf::Packet call{amf::Version::three, {}, {{"BatchService.action", "/1", Value::list({argument})}}};
    // Version 3, no headers, one message, then the target's length of 19. These 8 bytes and the 19
    // letters make the 27 that are compared.
    Bytes expected = {0, 3, 0, 0, 0, 1, 0, 19};
    for (char c : std::string("BatchService.action")) expected.push_back(static_cast<std::uint8_t>(c));
    Bytes bytes = amf::writePacket(call);
    EXPECT_THAT(Bytes(bytes.begin(), bytes.begin() + 27), testing::ElementsAreArray(expected));

    amf::Packet read = amf::readPacket(bytes);
    ASSERT_EQ(read.messages.size(), 1u);
    EXPECT_EQ(read.messages[0].response, "/1");
    EXPECT_EQ(read.messages[0].body, call.messages[0].body);
    // A whole number survives, so the body was written in the version 3 form; the old form would
    // have made it a real one.
    EXPECT_TRUE(read.messages[0].body[0]["meta"]["is_retry"].isInteger());
}

TEST(Amf, WhatIsReferredToTwiceIsShared) {
    // [{a: 1}, the same again]
    Value list = amf::read(Bytes{9, 5, 1, 9, 1, 3, 'a', 4, 1, 1, 9, 2});
    ASSERT_TRUE(list[1].isRecord());
    EXPECT_TRUE(list[0].sameAs(list[1]));
}

TEST(Amf, RefusesWhatCannotBe) {
    // Each level holds the one before twice: 40 of them would unfold to a trillion texts.
    Bytes bomb = {9, 81, 1};
    for (std::uint8_t i = 0; i < 40; ++i) {
        if (i == 0)
            bomb.insert(bomb.end(), {9, 5, 1, 6, 3, 'x', 6, 0});
        else
            bomb.insert(bomb.end(), {9, 5, 1, 9, std::uint8_t(i * 2), 9, std::uint8_t(i * 2)});
    }
    Bytes deep;
    // Every three bytes open another list of one item, so a reader that calls itself without a
    // limit would run out of stack.
    for (int i = 0; i < 100'000; ++i) deep.insert(deep.end(), {9, 3, 1});
    const std::pair<const char*, Bytes> cases[] = {
        {"nothing", {}},
        {"a text longer than the data", {6, 0x7F, 'a'}},
        {"a list of 268 million items", {9, 0xFF, 0xFF, 0xFF, 0xFF, 1, 1}},
        {"a list within itself", {9, 3, 1, 9, 0}},
        {"a text that was never there", {6, 2}},
        {"an unknown kind", {0x55, 1}},
        {"a bomb", bomb},
        {"endless nesting", deep},
    };
    for (auto& [what, bytes] : cases) EXPECT_THROW(amf::read(bytes), DataError) << what;

    Value self = Value::list();
    self.push(self);
    EXPECT_THROW(amf::write(self), DataError);
    // Takes the list out of itself again, since a circle of references would keep it alive.
    self.eraseItem(0);
}

TEST(SocketObject, ReadsWhatItWrites) {
    Value sent = everything();
    // The entry without a value is left out of this round trip; everything else, the large whole
    // number included, must come back as it was.
    sent.erase("missing");
    EXPECT_EQ(readSocketObject(writeSocketObject(sent)), sent);
}

TEST(SocketObject, KindsAreTheOnesThatTheServerAsksFor) {
    Value message = Value::record({{"id", 7}, {"at", Value::list({1, 2})}, {"s", "é"}, {"ok", true}});
    // The caller names the kind for id and at, while the other two follow from their values. Keys
    // and texts carry a 16-bit length in bytes, so é counts as 2, and 7 takes eight bytes as a
    // long number.
    EXPECT_THAT(writeSocketObject(message, {{"id", SocketType::longInteger}, {"at", SocketType::integers}}),
                testing::ElementsAre(18, 0, 4,                                         //
                                     0, 2, 'i', 'd', 5, 0, 0, 0, 0, 0, 0, 0, 7,        //
                                     0, 2, 'a', 't', 12, 0, 2, 0, 0, 0, 1, 0, 0, 0, 2, //
                                     0, 1, 's', 8, 0, 2, 0xC3, 0xA9,                   //
                                     0, 2, 'o', 'k', 1, 1));
    EXPECT_THROW(writeSocketObject(Value::record({{"Amount", 5'000'000'000}}), {{"Amount", SocketType::integer}}),
                 DataError)
        << "a win must not arrive as another number";
}

TEST(SocketObject, RefusesWhatCannotBe) {
    // An object begins with 18 and a signed 16-bit count, so 0xFF 0xFF reads as -1. The length of
    // the byte array must be checked against what is left before memory is taken for it.
    const std::pair<const char*, Bytes> cases[] = {
        {"nothing", {}},
        {"no object", {4, 0, 0, 0, 1}},
        {"a negative count", {18, 0xFF, 0xFF}},
        {"bytes longer than the data", {18, 0, 1, 0, 1, 'b', 10, 0xFF, 0xFF, 0xFF, 0xFF, 1}},
        {"an unknown kind", {18, 0, 1, 0, 1, 'b', 19}},
    };
    for (auto& [what, bytes] : cases) EXPECT_THROW(readSocketObject(bytes), DataError) << what;
}

} // namespace
} // namespace zumo
