/*
 * Reads JSON text into a Value and writes a Value back as text. For reading, the library's parser
 * reports each token to Builder, whose stack of open containers decides where a value goes; a
 * false from Builder ends the reading, and parseJson turns the recorded problem into a DataError
 * with line and column. Writing recurses through lists and records and appends to one string. Both
 * directions share one limit on depth.
 */
#include "runtime/core/Json.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <cmath>

namespace zumo {

namespace {
constexpr std::size_t deepest = 200;

/// Builds the Value as the reader goes, so that no second tree is made, and refuses endless nesting.
class Builder : public nlohmann::json_sax<nlohmann::json> {
public:
    Value result;
    std::string problem;
    std::size_t problemAt = 0;

    bool null() override { return add(nullptr); }
    bool boolean(bool value) override { return add(value); }
    bool number_integer(number_integer_t value) override { return add(value); }
    bool number_unsigned(number_unsigned_t value) override {
        // 9223372036854775807 still fits the signed integer; from 9223372036854775808 on the
        // number is kept as a double, which may round it.
        return value <= static_cast<std::uint64_t>(std::numeric_limits<std::int64_t>::max())
                   ? add(value)
                   : add(static_cast<double>(value));
    }
    bool number_float(number_float_t value, const string_t&) override { return add(value); }
    bool string(string_t& value) override { return add(std::move(value)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return open(Value::record()); }
    bool start_array(std::size_t) override { return open(Value::list()); }
    bool key(string_t& value) override {
        _keys.back() = std::move(value);
        return true;
    }
    bool end_object() override { return close(); }
    bool end_array() override { return close(); }
    bool parse_error(std::size_t position, const std::string&, const nlohmann::detail::exception& error) override {
        problem = error.what();
        // The library's own prefix ("[json.exception.parse_error.101] parse error at line 1, column 2: ") says it
        // twice.
        if (auto colon = problem.find(": "); colon != std::string::npos) problem.erase(0, colon + 2);
        problemAt = position;
        return false;
    }

private:
    // Puts a plain value, or a container just opened, into the innermost open container; with none
    // open it becomes the whole result.
    bool add(Value value) {
        if (_open.empty())
            result = std::move(value);
        else if (_open.back().isList())
            _open.back().push(std::move(value));
        else
            _open.back().set(_keys.back(), std::move(value));
        return true;
    }
    bool open(Value container) {
        if (_open.size() == deepest) {
            problem = "nested too deeply";
            return false;
        }
        // The container joins its parent before it goes on the stack, because add looks at the
        // top. Its members arrive later through the stack, so this needs copies of a list or
        // record to share their contents.
        add(container);
        _open.push_back(std::move(container));
        // Each open container has a slot, so that _keys.back() belongs to the same record as
        // _open.back(); a list leaves its slot unused.
        _keys.emplace_back();
        return true;
    }
    bool close() {
        _open.pop_back();
        _keys.pop_back();
        return true;
    }
    std::vector<Value> _open;
    std::vector<std::string> _keys;
};

void writeText(std::string& out, std::string_view text) {
    out += '"';
    for (char c : text) {
        switch (c) {
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        case '\n': out += "\\n"; break;
        case '\r': out += "\\r"; break;
        case '\t': out += "\\t"; break;
        default:
            // The cast keeps the bytes of UTF-8 letters out of this branch: where char is signed
            // they are negative, and so below 0x20.
            if (static_cast<unsigned char>(c) < 0x20)
                fmt::format_to(std::back_inserter(out), "\\u{:04x}", static_cast<unsigned>(c));
            else
                out += c;
        }
    }
    out += '"';
}

void write(std::string& out, const Value& value, bool indented, std::size_t depth) {
    // The outermost value has depth 0, so a list inside 200 others is still opened, but an item in
    // it throws.
    if (depth > deepest) throw DataError("JSON: a value that is nested too deeply, or within itself");
    auto line = [&](std::size_t level) {
        if (!indented) return;
        out += '\n';
        out.append(level * 2, ' ');
    };
    switch (value.kind()) {
    case Value::Kind::text: writeText(out, value.asText()); return;
    case Value::Kind::boolean:
    case Value::Kind::integer: out += text(value); return;
    case Value::Kind::real:
        if (std::isfinite(value.asReal())) {
            out += fmt::format("{}", value.asReal() + 0.0); // minus zero is zero
            return;
        }
        break;
    case Value::Kind::list: {
        out += '[';
        const char* comma = "";
        for (auto& item : value.items()) {
            out += comma;
            line(depth + 1);
            write(out, item, indented, depth + 1);
            comma = ",";
        }
        if (!value.empty()) line(depth);
        out += ']';
        return;
    }
    case Value::Kind::record: {
        out += '{';
        const char* comma = "";
        for (auto& [key, member] : value.members()) {
            if (member.isMissing()) continue;
            out += comma;
            line(depth + 1);
            writeText(out, key);
            out += indented ? ": " : ":";
            write(out, member, indented, depth + 1);
            comma = ",";
        }
        // Asks whether a member was written, not whether the record is empty: one with nothing but
        // missing members comes out as {} even when indented.
        if (*comma) line(depth);
        out += '}';
        return;
    }
    default: break;
    }
    out += "null";
}
} // namespace

Value parseJson(std::string_view text, std::string_view source) {
    Builder builder;
    if (nlohmann::json::sax_parse(text.begin(), text.end(), &builder)) return builder.result;
    auto before = text.substr(0, std::min(builder.problemAt, text.size()));
    auto lineStart = before.rfind('\n');
    throw DataError(fmt::format("{}:{}:{}: {}", source, 1 + std::ranges::count(before, '\n'),
                                before.size() - (lineStart == before.npos ? 0 : lineStart + 1), builder.problem));
}

std::string toJson(const Value& value, bool indented) {
    std::string out;
    write(out, value, indented, 0);
    return out;
}

} // namespace zumo
