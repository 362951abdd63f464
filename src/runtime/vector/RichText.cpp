/*
 * Turns simple HTML into plain text and a list of styled byte ranges. One loop eats the input from
 * the front: letters go to the text, tags change a stack of open styles whose top holds for what
 * follows. Before a tag changes the stack, the run since the last change is closed with the old
 * style. Runs that look plain get no span, so the spans are in order, do not overlap and may leave
 * gaps.
 */
#include "runtime/vector/RichText.h"

#include <charconv>
#include <cstdint>

namespace zumo::vec {

namespace {

std::string lower(std::string_view text) {
    std::string result(text);
    for (char& c : result)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
    return result;
}

// Writes the code as UTF-8, in one to four bytes: 0xA0 becomes 0xC2 0xA0. Zero, surrogates and
// codes past 0x10FFFF add nothing.
void appendLetter(std::string& text, std::uint32_t code) {
    if (code == 0 || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return;
    auto byte = [&](std::uint32_t value) { text += static_cast<char>(value); };
    if (code < 0x80) return byte(code);
    if (code < 0x800) {
        byte(0xC0 | code >> 6);
    } else {
        if (code < 0x10000) {
            byte(0xE0 | code >> 12);
        } else {
            byte(0xF0 | code >> 18);
            byte(0x80 | (code >> 12 & 0x3F));
        }
        byte(0x80 | (code >> 6 & 0x3F));
    }
    byte(0x80 | (code & 0x3F));
}

/// Reads "&amp;" and its like at the start of `rest`, or the single character.
void takeLetter(std::string_view& rest, std::string& text) {
    // Only twelve characters are searched, so a lone "&" does not pair up with a semicolon far
    // behind it. `rest` must not be empty.
    auto end = rest.substr(0, 12).find(';');
    if (rest[0] == '&' && end != std::string_view::npos) {
        std::string_view name = rest.substr(1, end - 1);
        static constexpr std::pair<std::string_view, std::uint32_t> names[] = {
            {"lt", '<'}, {"gt", '>'}, {"amp", '&'}, {"quot", '"'}, {"apos", '\''}, {"nbsp", 0xA0}};
        std::uint32_t code = 0;
        for (auto& known : names)
            if (name == known.first) code = known.second;
        if (name.starts_with('#')) {
            bool hex = name.size() > 1 && (name[1] == 'x' || name[1] == 'X');
            name.remove_prefix(hex ? 2 : 1);
            std::from_chars(name.data(), name.data() + name.size(), code, hex ? 16 : 10);
        }
        // An unknown name or unreadable number leaves the code at 0, and the "&" then stays in the
        // text as it is.
        if (code) {
            appendLetter(text, code);
            rest.remove_prefix(end + 1);
            return;
        }
    }
    text += rest[0];
    rest.remove_prefix(1);
}

// The value with its entities decoded, or an empty string if the attribute is missing. Lowering
// keeps the length, so a place found in `low` holds in `tag` too: in `font size="12"` the match is
// at 4, and 4 + 4 + 2 skips to the quote.
std::string attribute(std::string_view tag, std::string_view name) {
    std::string low = lower(tag);
    auto at = low.find(" " + std::string(name) + "=");
    if (at == std::string::npos) return {};
    tag.remove_prefix(at + name.size() + 2);
    char quote = tag.empty() ? ' ' : tag[0];
    bool quoted = quote == '"' || quote == '\'';
    if (quoted) tag.remove_prefix(1);
    std::string_view raw = tag.substr(0, tag.find_first_of(quoted ? std::string_view(&quote, 1) : " \t\n/"));
    std::string value;
    while (!raw.empty()) takeLetter(raw, value);
    return value;
}

} // namespace

RichText RichText::fromHtml(std::string_view rest) {
    RichText result;
    struct Open {
        std::string tag;
        Span span;
    };
    // The bottom entry is the plain style. It is never removed, so open.back() is always valid.
    std::vector<Open> open{{"", {}}};
    std::size_t from = 0;
    // Ends the run at the present end of the text. In "a<b>bc</b>d" the calls see 0 to 1, 1 to 3
    // and 3 to 4, and only the bold middle one is kept.
    auto finishSpan = [&] {
        Span span = open.back().span;
        span.from = from;
        span.to = from = result.text.size();
        Span plain;
        plain.from = span.from;
        plain.to = span.to;
        if (span.to > span.from && span != plain) result.spans.push_back(span);
    };
    auto breakLine = [&] { result.text += '\n'; };

    while (!rest.empty()) {
        auto end = rest.find('>');
        // A "<" that starts no tag, as in "a < b", is text.
        bool isTag = rest[0] == '<' && end != std::string_view::npos && rest.size() > 1 &&
                     (std::isalpha(static_cast<unsigned char>(rest[1])) || rest[1] == '/' || rest[1] == '!');
        if (!isTag) {
            takeLetter(rest, result.text);
            continue;
        }
        std::string_view tag = rest.substr(1, end - 1);
        rest.remove_prefix(end + 1);
        bool closing = tag.starts_with('/');
        if (closing) tag.remove_prefix(1);
        std::string name = lower(tag.substr(0, tag.find_first_of(" \t\n/")));
        if (name == "br") {
            breakLine();
            continue;
        }
        finishSpan();
        if (closing) {
            // The innermost open tag of this name goes, with everything opened inside it: after
            // "<b><i>x</b>" the italics end too. A closing tag without a partner changes no style.
            auto match = std::ranges::find(open.rbegin(), open.rend() - 1, name, &Open::tag);
            if (match != open.rend() - 1) open.erase(match.base() - 1, open.end());
            // No break at the very end, which would leave an empty last line.
            if (name == "p" && !rest.empty()) breakLine();
            continue;
        }
        Span span = open.back().span;
        if (name == "b" || name == "strong") span.bold = true;
        if (name == "i" || name == "em") span.italic = true;
        if (name == "u") span.underline = true;
        if (name == "a") {
            span.underline = true;
            span.link = attribute(tag, "href");
            if (span.link.starts_with("event:")) span.link.erase(0, 6);
        }
        if (name == "font") {
            std::string color = attribute(tag, "color"), size = attribute(tag, "size");
            std::uint32_t rgb = 0;
            // A colour or size that cannot be read leaves the one inherited from the surrounding
            // tag.
            if (color.starts_with('#') &&
                std::from_chars(&color[1], &color[0] + color.size(), rgb, 16).ec == std::errc())
                span.color = rgb & 0xFFFFFF;
            int points = 0;
            if (std::from_chars(size.data(), size.data() + size.size(), points).ec == std::errc() && points > 0)
                span.size = std::min(points, 200);
        }
        // A tag that closes itself has no content and must not style what comes after it.
        if (!tag.ends_with('/')) open.push_back({name, span});
    }
    finishSpan();
    return result;
}

} // namespace zumo::vec
