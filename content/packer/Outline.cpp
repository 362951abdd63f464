/*
 * Turns indented text or JSON into a tree of lines and hands out their words, numbers and amounts
 * with strict checks. parse() and json() build the same kind of node, so a reader need not know
 * which form a file had. Asking through all() or each() marks lines as read, and refuseUnread()
 * fails on whatever stayed unmarked, so it has to come after the other readers. These marks are
 * written even on a const tree: two threads must not read one at the same time.
 */
#include "content/packer/Outline.h"

#include <fmt/ranges.h>

#include <charconv>
#include <fstream>
#include <set>
#include <sstream>

namespace zumo::packer {

namespace {
std::vector<std::string> cut(std::string_view text) {
    std::vector<std::string> words;
    std::istringstream in{std::string(text)};
    for (std::string word; in >> word;) words.push_back(word);
    return words;
}

// Digits are checked apart, because from_chars alone would take "-5" and the 12 of "12x". A number
// too large for 64 bits fails in from_chars.
std::optional<std::int64_t> wholeNumber(std::string_view word) {
    std::int64_t number = 0;
    const bool isDigits = !word.empty() && word.find_first_not_of("0123456789") == word.npos;
    const bool fits = std::from_chars(word.data(), word.data() + word.size(), number).ec == std::errc{};
    return isDigits && fits ? std::optional(number) : std::nullopt;
}

/// Whatever a person would take for one, also "1.500" and "-5".
bool looksLikeNumber(std::string_view word) {
    return word.find_first_not_of("0123456789.,+-'") == word.npos && word.find_first_of("0123456789") != word.npos;
}

std::string_view trimmed(std::string_view text) {
    const auto first = text.find_first_not_of(" \t\r"), last = text.find_last_not_of(" \t\r");
    return first == std::string_view::npos ? std::string_view{} : text.substr(first, last - first + 1);
}

/// A comment begins with "#" at the start or after a blank, and a blank follows it: "#ff8800" is a colour.
std::string_view withoutComment(std::string_view line) {
    for (std::size_t at = 0; at < line.size(); ++at) {
        const bool begins = at == 0 || line[at - 1] == ' ' || line[at - 1] == '\t';
        if (line[at] == '#' && begins && (at + 1 == line.size() || line[at + 1] == ' ')) return line.substr(0, at);
    }
    return line;
}

// Counts the characters to insert, drop or replace between a and b, with a single row of the usual
// table. corner keeps the value diagonally above, which the row has just overwritten: "rubi" and
// "ruby" give 1.
int distance(std::string_view a, std::string_view b) {
    std::vector<int> row(b.size() + 1);
    for (std::size_t j = 0; j <= b.size(); ++j) row[j] = static_cast<int>(j);
    for (std::size_t i = 1; i <= a.size(); ++i) {
        int corner = std::exchange(row[0], static_cast<int>(i));
        for (std::size_t j = 1; j <= b.size(); ++j) {
            const int replaced = corner + (a[i - 1] != b[j - 1]);
            corner = std::exchange(row[j], std::min({replaced, row[j] + 1, row[j - 1] + 1}));
        }
    }
    return row.back();
}
} // namespace

// least starts at 3, so at most two changes count as near, and the first of equally near words
// wins.
std::string nearest(std::string_view word, const std::vector<std::string>& permitted) {
    std::string best;
    int least = 3;
    for (auto& other : permitted)
        if (const int d = distance(word, other); d < least) least = d, best = other;
    return best;
}

Outline Outline::parse(std::string_view text, std::string source) {
    Outline root;
    root._source = source;
    // The lines that can still get children, each with its indent. The root's -1 is below every
    // indent, so it is never popped: after lines at 0 and 4, another at 0 pops both and lands
    // below the root. The pointers stay valid because a deque does not move its elements when it
    // grows at the end.
    std::vector<std::pair<int, Outline*>> open{{-1, &root}};
    int number = 0;
    // number goes up in the loop's head, so empty lines and comments count too and errors name the
    // right line.
    for (std::size_t at = 0; at < text.size(); ++number) {
        const auto end = std::min(text.find('\n', at), text.size());
        const auto line = withoutComment(text.substr(at, end - at));
        at = end + 1;
        const auto content = trimmed(line);
        if (content.empty()) continue;
        const int indent = static_cast<int>(line.find_first_not_of(' '));
        while (open.back().first >= indent) open.pop_back();

        auto& node = open.back().second->_lines.emplace_back();
        node._source = source;
        node._line = number + 1;
        const auto blank = std::min(content.find_first_of(" \t"), content.size());
        node._word = content.substr(0, blank);
        node._text = trimmed(content.substr(blank));
        node._words = cut(node._text);
        if (content.front() == '\t' || line.substr(0, static_cast<std::size_t>(indent)).find('\t') != line.npos)
            node.fail("indent with blanks, not with tabs");
        open.emplace_back(indent, &node);
    }
    return root;
}

Outline Outline::load(const std::filesystem::path& file, std::string source) {
    std::ifstream in(file, std::ios::binary);
    if (!in) throw DataError(fmt::format("{}: cannot be read", file.string()));
    std::ostringstream text;
    text << in.rdbuf();
    return parse(text.str(), std::move(source));
}

// Walks the checked text once. In {"pays": [5, 20]} the word pays waits in key, the bracket opens
// a line with it, and 5 and 20 join that line's words.
Outline Outline::json(std::string_view text, std::string source) {
    parseJson(text, source); // which names whatever is no JSON; from here on all of it is
    Outline root;
    root._source = source;
    std::vector<Outline*> open;
    std::string key;
    int line = 1;
    const auto add = [&]() -> Outline& {
        auto& node = open.back()->_lines.emplace_back();
        // Taking the key also empties it; an empty key is what sends the next value to the list
        // that is open.
        node._source = source, node._line = line, node._word = std::exchange(key, {});
        return node;
    };
    for (std::size_t at = 0, end; at < text.size(); at = end) {
        end = at + 1;
        if (text[at] == '\n') ++line;
        if (text[at] == '{' || text[at] == '[') open.push_back(open.empty() ? &root : &add());
        if (text[at] == '}' || text[at] == ']') open.pop_back();
        if (std::string_view(" \t\r\n,:{}[]").find(text[at]) != std::string_view::npos) continue;

        // An escape is skipped as two characters, so an escaped quote does not end the text.
        const bool isText = text[at] == '"';
        while (isText && text[end] != '"') end += text[end] == '\\' ? 2 : 1;
        end = isText ? end + 1 : std::min(text.find_first_of(" \t\r\n,]}", at), text.size());
        // Numbers stay as they are written.
        const auto word =
            isText ? parseJson(text.substr(at, end - at)).asText() : std::string(text.substr(at, end - at));
        const auto next = std::min(text.find_first_not_of(" \t\r\n", end), text.size() - 1);
        if (text[next] == ':') {
            key = word;
            continue;
        }
        // A bare value outside all brackets has no line to go to and leaves the root empty.
        if (open.empty()) break;
        // A member, or one of a list's.
        auto& node = key.empty() ? *open.back() : add();
        node._text += (node._text.empty() ? "" : " ") + word;
        for (auto& part : cut(word)) node._words.push_back(part);
    }
    return root;
}

const Outline* Outline::find(std::string_view word) const {
    const auto found = all(word);
    if (found.size() > 1) found[1]->fail(fmt::format("\"{}\" is already given in line {}", word, found[0]->_line));
    return found.empty() ? nullptr : found[0];
}

const Outline& Outline::one(std::string_view word) const {
    if (auto found = find(word)) return *found;
    fail(fmt::format("\"{}\" is missing{}", word, _word.empty() ? "" : " below \"" + _word + "\""));
}

std::vector<const Outline*> Outline::all(std::string_view word) const {
    // Noted even where no line has the word, so that refuseUnread() can suggest it for a misspelt
    // one.
    _asked.emplace_back(word);
    std::vector<const Outline*> found;
    for (auto& line : _lines)
        if (line._word == word) line._read = true, found.push_back(&line);
    return found;
}

std::vector<const Outline*> Outline::each() const {
    std::vector<const Outline*> found;
    for (auto& line : _lines) line._read = true, found.push_back(&line);
    return found;
}

std::string Outline::textOf(std::string_view word, std::string otherwise) const {
    auto found = find(word);
    return found ? found->text() : otherwise;
}

// Only a missing line gives `otherwise`; one that is there without a valid number fails.
double Outline::numberOf(std::string_view word, double otherwise) const {
    auto found = find(word);
    return found ? found->number() : otherwise;
}

std::int64_t Outline::amountOf(std::string_view word, std::int64_t otherwise) const {
    auto found = find(word);
    return found ? found->amount() : otherwise;
}

std::int64_t Outline::amount() const {
    if (_words.size() != 1) failAmount(_text, 1);
    return amountAt(0);
}

std::int64_t Outline::amountAt(std::size_t index, std::int64_t least) const {
    // A missing word becomes an empty one, which wholeNumber() refuses, so both cases end in the
    // same error.
    const auto word = index < _words.size() ? std::string_view(_words[index]) : std::string_view();
    const auto value = wholeNumber(word);
    if (!value || *value < least) failAmount(word, least);
    return *value;
}

std::vector<std::int64_t> Outline::amounts() const {
    std::vector<std::int64_t> all;
    // Runs at least once, so a line without words fails and the result is never empty.
    for (std::size_t i = 0; i < std::max<std::size_t>(_words.size(), 1); ++i) all.push_back(amountAt(i));
    return all;
}

void Outline::failAmount(std::string_view said, std::int64_t least) const {
    fail(fmt::format("\"{}\" wants a whole number{}, in digits alone, not \"{}\"", _word, least > 0 ? " above 0" : "",
                     said));
}

double Outline::number(std::size_t index) const {
    if (index >= _words.size()) fail(fmt::format("\"{}\" wants {} number(s)", _word, index + 1));
    const auto& text = _words[index];
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole word must be used up: "1.5x" stops at the x and fails.
    if (error != std::errc{} || end != text.data() + text.size()) fail(fmt::format("\"{}\" is not a number", text));
    return value;
}

// each() marks the lines in `without` as read too, but not what lies below them: that is still
// refused unless its own reader asks for it.
Value Outline::below(std::initializer_list<std::string_view> without) const {
    auto record = Value::record();
    for (auto line : each()) {
        if (std::find(without.begin(), without.end(), line->_word) != without.end()) continue;
        auto words = Value::list();
        const bool isText = !std::ranges::all_of(line->_words, looksLikeNumber); // which may end with "7."
        for (std::size_t i = 0; i < line->_words.size(); ++i) {
            const auto& word = line->_words[i];
            // Where all words look like numbers, each must be a plain amount, so "1.500" fails.
            // Beside other words nothing is refused: "Level 7" gives "Level" and 7, while "Level
            // 7." gives two texts.
            const auto number = isText ? wholeNumber(word) : line->amountAt(i, 0);
            words.push(number ? Value(*number) : Value(word));
        }
        if (record.has(line->_word)) line->fail(fmt::format("\"{}\" is already given", line->_word));
        // Lines below win over words on the same line. One word becomes a plain value, and none
        // gives an empty list.
        record.set(line->_word, !line->_lines.empty() ? line->below() : words.size() == 1 ? words[0] : words);
    }
    return record;
}

std::size_t Outline::choice(const std::string& word, const std::vector<std::string>& names) const {
    if (auto found = std::find(names.begin(), names.end(), word); found != names.end())
        return static_cast<std::size_t>(found - names.begin());
    const auto close = nearest(word, names);
    fail(close.empty() ? fmt::format("\"{}\" is none of {}", word, fmt::join(names, ", "))
                       : fmt::format("\"{}\" is unknown; did you mean \"{}\"?", word, close));
}

// Each line below must have the word, since one() fails without it. The error stands at the later
// of two equal ones.
void Outline::refuseTwice(std::string_view word) const {
    std::set<std::string> others;
    for (auto* line : each())
        if (auto& said = line->one(word); !others.insert(said._text).second)
            said.fail(fmt::format("another record has the {} \"{}\", too", word, said._text));
}

void Outline::refuseUnread() const {
    for (auto& line : _lines) {
        if (!line._read) {
            const auto close = nearest(line._word, _asked);
            line.fail(fmt::format("\"{}\" means nothing here{}", line._word,
                                  close.empty() ? "" : "; did you mean \"" + close + "\"?"));
        }
        // A line that was read may still hold unread ones, so the check goes down the whole tree.
        line.refuseUnread();
    }
}

void Outline::leave(std::initializer_list<std::string_view> words) const {
    for (auto word : words)
        for (auto line : all(word)) line->markRead();
}

void Outline::markRead() const {
    for (auto& line : _lines) line._read = true, line.markRead();
}

void Outline::fail(std::string_view what) const {
    throw DataError(_line ? fmt::format("{}:{}: {}", _source, _line, what) : fmt::format("{}: {}", _source, what));
}

} // namespace zumo::packer
