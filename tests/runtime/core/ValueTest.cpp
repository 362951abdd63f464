/*
 * These tests fix how loosely typed data is read, shared, changed and turned into JSON and back.
 * Value is the common form: the JSON tests go between it and text, and the Fields tests between it
 * and plain structs. Copies of a Value share content until the document is sealed; after that an
 * edit touches only the copy being edited. Many expectations compare JSON text, so the order of
 * keys matters as well.
 */
#include "runtime/core/Fields.h"
#include "runtime/core/Json.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

TEST(Value, LooseReadings) {
    struct Case {
        Value value;
        double number;
        std::int64_t whole;
        bool truthy, present;
        std::string text;
    };
    const double none = std::nan("");
    // The readings disagree on purpose. The text "0" is truthy though its number is 0, and "12
    // coins" has no number but a whole of 12. A whole is cut towards zero, so -2.75 gives -2, and
    // one too large stops at the greatest 64-bit integer.
    const Case cases[] = {
        {{}, none, 0, false, false, ""},
        {nullptr, 0, 0, false, false, ""},
        {false, 0, 0, false, true, "false"},
        {true, 1, 1, true, true, "true"},
        {0, 0, 0, false, true, "0"},
        {"0", 0, 0, true, true, "0"},
        {"", 0, 0, false, true, ""},
        {"12 coins", none, 12, true, true, "12 coins"},
        {" 1500.5 ", 1500.5, 1500, true, true, " 1500.5 "},
        {"1.0E9", 1e9, 1'000'000'000, true, true, "1.0E9"},
        {"0xFF0000", 0xFF0000, 0xFF0000, true, true, "0xFF0000"},
        {"nan", none, 0, true, true, "nan"},
        {"99999999999999999999", 1e20, std::numeric_limits<std::int64_t>::max(), true, true, "99999999999999999999"},
        {-2.75, -2.75, -2, true, true, "-2.75"},
        {250.0, 250, 250, true, true, "250"},
        {none, none, 0, false, true, "NaN"},
        {Value::list(), none, 0, true, true, ""},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(toJson(c.value));
        // NaN equals nothing, not even itself, so a missing number needs the second half of the
        // test.
        EXPECT_TRUE(number(c.value) == c.number || (std::isnan(number(c.value)) && std::isnan(c.number)));
        EXPECT_EQ(whole(c.value), c.whole);
        EXPECT_EQ(truthy(c.value), c.truthy);
        EXPECT_EQ(present(c.value), c.present);
        EXPECT_EQ(text(c.value), c.text);
    }
}

TEST(Value, LooseEquality) {
    EXPECT_TRUE(looselyEqual("5", 5));
    EXPECT_TRUE(looselyEqual(true, 1));
    EXPECT_TRUE(looselyEqual({}, nullptr));
    EXPECT_FALSE(looselyEqual(nullptr, 0)) << "a missing flag equals neither 0 nor 1";
    EXPECT_FALSE(looselyEqual("true", true));
    EXPECT_FALSE(looselyEqual("abc", "abd"));
    EXPECT_FALSE(looselyEqual("abc", 0));
}

TEST(Value, CopiesShareTheirContentAndClonesDoNot) {
    Value answer = parseJson(R"({"wins":[{"mode":"line"}]})");
    // win points into the shared content, so the change below shows in answer; the clone was taken
    // before it and keeps "line".
    Value win = answer["wins"][0], own = answer.clone();
    win.set("mode", "all");
    EXPECT_EQ(answer["wins"][0]["mode"].asText(), "all");
    EXPECT_EQ(own["wins"][0]["mode"].asText(), "line");
}

TEST(Value, DocumentsNeverChangeWhoeverEditsThem) {
    const char* text = R"({"rooms":{"7":{"lines":[1,2]}},"name":"a"})";
    Value document = parseJson(text);
    // Without the seal the edits below would reach document, as the copies share its content.
    document.seal();
    Value copy = document, lines = document["rooms"]["7"]["lines"];
    // edit has to detach every level on the way down, or the change to lines would land in the
    // sealed rooms.
    copy.edit("rooms").edit("7").set("lines", 5);
    copy.erase("name");
    lines.push(3);
    // [1,2] became [1,2,3] with the push and loses its first item here, leaving [2,3].
    lines.eraseItem(0);
    EXPECT_EQ(toJson(document), text);
    EXPECT_EQ(toJson(copy), R"({"rooms":{"7":{"lines":5}}})");
    EXPECT_EQ(toJson(lines), "[2,3]");
}

TEST(Value, LargeRecordsKeepOrderAndFindTheirKeysThroughChanges) {
    Value record = Value::record();
    // The keys run from M_99 down to M_0, so M_0 holds 99 and their order is not that of the
    // values.
    for (int i = 0; i < 100; ++i) record.set(fmt::format("M_{}", 99 - i), i);
    EXPECT_EQ(record["M_0"].asInteger(), 99);
    record.erase("M_50");
    // A key that was erased and set again goes to the end and does not return to its old place.
    // The keys behind it have moved up by one, and M_0 must still be found.
    record.set("M_50", "again");
    EXPECT_EQ(record["M_0"].asInteger(), 99);
    EXPECT_EQ(record.members().front().first, "M_99");
    EXPECT_EQ(record.members().back().second.asText(), "again");
    EXPECT_EQ(record.size(), 100u);
}

TEST(Json, ReadsWhatItWrites) {
    // 9007199254740993 is 2^53 + 1, which a double cannot hold, so whole numbers must stay
    // integers all the way.
    const char* text = R"({"z":[1,-2.5,"a\"\n\u0001é",null,true],"a":{"big":9007199254740993},"e":[]})";
    EXPECT_EQ(toJson(parseJson(text)), text);
    EXPECT_EQ(parseJson(toJson(parseJson(text), true)), parseJson(text));
}

TEST(Json, BadInputNamesItsPlace) {
    auto problem = [](std::string text) -> std::string {
        try {
            parseJson(text, "rooms.json");
        } catch (const DataError& error) {
            return error.what();
        }
        return "read without an error";
    };
    EXPECT_TRUE(problem("{\n  \"a\": 1,\n  b\n}").starts_with("rooms.json:3:")) << problem("{\n  \"a\": 1,\n  b\n}");
    // The depth must be limited by the parser, since following ten million brackets by recursion
    // would overflow the stack.
    EXPECT_TRUE(problem(std::string(10'000'000, '[')).ends_with("nested too deeply"));
    EXPECT_TRUE(problem("").starts_with("rooms.json:1:"));
    // The bytes FF and FE never occur in UTF-8, so the text is refused even inside a proper
    // string.
    EXPECT_TRUE(problem("\"\xff\xfe\"").starts_with("rooms.json:1:"));
}

struct Item {
    std::int64_t id = 0;
    void fields(Fields& f) { f("id", id); }
};
struct Request {
    virtual ~Request() = default;
    bool send_immediate = false;
    virtual void fields(Fields& f) { f("send_immediate", send_immediate); }
};
struct SpinRequest : Request {
    std::string room = "7";
    std::vector<Item> items;
    std::optional<double> bet;
    void fields(Fields& f) override {
        // The base lists its fields first, which puts send_immediate at the head of the JSON.
        Request::fields(f);
        f("room", room)("items", items)("bet", bet);
    }
};

TEST(Fields, OneListSendsFillsAndFinds) {
    SpinRequest request;
    Request& base = request;
    // Filling through the base reference reaches SpinRequest because fields is virtual. Values are
    // converted to the type of the member: "1" becomes true, 12 becomes "12" and "4" becomes 4.
    // The unknown key is passed over, and bet, which is not given, stays empty and is written as
    // null.
    fillFields(base, parseJson(R"({"send_immediate":"1","room":12,"items":[{"id":"4"}],"unknown":1})"));
    EXPECT_EQ(toJson(fieldsOf(base)), R"({"send_immediate":true,"room":"12","items":[{"id":4}],"bet":null})");
    EXPECT_TRUE(setFieldNamed(base, "bet", 2.5));
    // A name that no field carries is reported by false here and by a missing value below.
    EXPECT_FALSE(setFieldNamed(base, "bonus_game_id", 1));
    EXPECT_EQ(fieldNamed(base, "bet"), Value(2.5));
    EXPECT_TRUE(fieldNamed(base, "bonus_game_id").isMissing());
}

} // namespace
} // namespace zumo
