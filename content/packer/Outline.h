#pragma once

#include "runtime/core/Json.h"

#include <deque>
#include <filesystem>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace zumo::packer {

/// A line of a content file: a word, what follows it, and the lines indented below it. "#" begins a comment.
///
///     symbols
///         ruby  gem #e0115f  pays 5 20 100
///
/// Whoever reads a file asks for lines by their word. What nobody asked for must be a mistake in the file: the last
/// step of reading is refuseUnread(). All errors are DataErrors that name the file and the line.
class Outline {
public:
    static Outline parse(std::string_view text, std::string source);
    static Outline load(const std::filesystem::path& file, std::string source);
    /// A JSON text as such lines: a member is one with its key, what a list holds are words, and each record in it is a
    /// line without a word.
    static Outline json(std::string_view text, std::string source);

    const std::string& word() const { return _word; }
    /// Everything after the word.
    const std::string& text() const { return _text; }
    /// The same, cut at blanks.
    const std::vector<std::string>& words() const { return _words; }
    const std::deque<Outline>& lines() const { return _lines; }

    /// The only line with this word; an error when it is missing.
    const Outline& one(std::string_view word) const;
    /// The line with this word, or null.
    const Outline* find(std::string_view word) const;
    std::vector<const Outline*> all(std::string_view word) const;
    /// Every line below, whatever its word.
    std::vector<const Outline*> each() const;

    /// The text of a line below, or `otherwise`.
    std::string textOf(std::string_view word, std::string otherwise) const;
    double numberOf(std::string_view word, double otherwise) const;
    std::int64_t amountOf(std::string_view word, std::int64_t otherwise) const;

    /// Word `index` after the first as a number.
    double number(std::size_t index = 0) const;
    /// The only word as an amount, of coins or of anything else that content promises or asks for: a whole number above
    /// 0, in digits alone. "90.000" would sell 90 coins, "5 000" would give 5.
    std::int64_t amount() const;
    /// The same for word `index`, where others stand beside it. `least` is 0 where nothing at all can be meant.
    std::int64_t amountAt(std::size_t index, std::int64_t least = 1) const;
    /// The same for each word.
    std::vector<std::int64_t> amounts() const;
    /// All that stands below, for a reader who knows it by other names: a record with a member a line. Numbers are
    /// amounts or 0, several words a list. Lines with the words `without` are for others.
    Value below(std::initializer_list<std::string_view> without = {}) const;
    /// The place of a word in a list of permitted ones.
    std::size_t choice(const std::string& word, const std::vector<std::string>& names) const;

    /// Fails where two of the lines below say the same after this word.
    void refuseTwice(std::string_view word) const;
    void refuseUnread() const;
    /// These lines, with all below them, are for another reader.
    void leave(std::initializer_list<std::string_view> words) const;
    [[noreturn]] void fail(std::string_view what) const;

private:
    void markRead() const;
    [[noreturn]] void failAmount(std::string_view said, std::int64_t least) const;

    std::string _source, _word, _text;
    int _line = 0;
    std::vector<std::string> _words;
    std::deque<Outline> _lines;
    mutable bool _read = false;
    mutable std::vector<std::string> _asked; ///< the words that a reader knows, for "did you mean"
};

/// The permitted word that is nearest to a misspelt one, or "".
std::string nearest(std::string_view word, const std::vector<std::string>& permitted);

} // namespace zumo::packer
