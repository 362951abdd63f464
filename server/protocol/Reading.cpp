/*
 * Parses the written table of answer forms and cuts answers down to what it lists. Reader turns
 * the text into shapes, which may name each other; told looks up the form of an answer and lets a
 * Cutting walk shape and value together. The result is the cut value and the paths of members that
 * the table doesn't know. Apart from that, inOtherClothes gives a value in another form: numbers
 * as texts, lists as records, and the other way round.
 */
#include "server/protocol/Table.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace zumo::server {

/// Reads what Table.cpp tells of its form.
class Table::Reader {
public:
    explicit Reader(std::string_view text) : _text(text) {}

    void readInto(std::map<std::string, Shape, std::less<>>& shapes) {
        // A form is a name, with or without "=" and a shape. One that is written twice keeps the
        // later shape.
        while (!next().empty()) {
            auto name = take();
            shapes[name] = next() == "=" ? (take(), shape()) : Shape{};
        }
    }

private:
    // Reads one shape and calls itself for what lies within. A bare name is only noted here and
    // looked up when an answer is cut, so forms may stand in any order.
    Shape shape() {
        Shape shape;
        auto token = take();
        if (token == "[") {
            shape = this->shape();
            shape.isOne = false;
            expect("]");
        } else if (token == "{") {
            shape.isOpen = false;
            while (next() != "}") {
                auto name = take();
                // A lone "-" is no field but names the form that keeps other members. In "{ a +b
                // -c -: d }" a is for everybody, b for us, c for nobody, and keeps is d.
                if (name == "-") {
                    expect(":");
                    shape.keeps = take();
                    continue;
                }
                const auto hearer = name.starts_with('+')   ? Hearer::ours
                                    : name.starts_with('-') ? Hearer::nobody
                                                            : Hearer::everybody;
                // The sign isn't part of the name: "+b" is stored as b, as it is called in the
                // answer.
                auto& field = shape.fields[hearer == Hearer::everybody ? name : name.substr(1)];
                field.hearer = hearer;
                if (next() == ":") field.shape = (take(), this->shape());
            }
            expect("}");
        } else {
            shape.isOpen = false;
            shape.named = token;
        }
        return shape;
    }

    void expect(std::string_view token) {
        if (auto found = take(); found != token)
            throw std::logic_error(fmt::format("the table has \"{}\" for \"{}\"", found, token));
    }
    std::string take() {
        std::string token(next());
        if (token.empty()) throw std::logic_error("the table ends too soon");
        _text.remove_prefix(token.size());
        return token;
    }
    // Shows the next token without taking it, so asking twice gives the same one; blanks and
    // comments before it are dropped. It is empty only at the end of the text. "coins:[item]"
    // comes as coins, ":", "[", item and "]".
    std::string_view next() {
        constexpr std::string_view blank = " \n", signs = "{}[]:=";
        for (;;) {
            // Where nothing is found, find gives npos, and min makes that the whole rest. The loop
            // goes round again because a comment may be followed by blanks or by another one.
            _text.remove_prefix(std::min(_text.find_first_not_of(blank), _text.size()));
            if (!_text.starts_with('#')) break;
            _text.remove_prefix(std::min(_text.find('\n'), _text.size()));
        }
        if (_text.empty()) return {};
        if (signs.find(_text[0]) != signs.npos) return _text.substr(0, 1);
        return _text.substr(0, _text.find_first_of(" \n{}[]:="));
    }

    std::string_view _text;
};

Table::Table(std::string_view written) { Reader(written).readInto(_shapes); }

/// One answer on its way through the table.
struct Table::Cutting {
    const std::map<std::string, Shape, std::less<>>& shapes;
    const bool withOurs;
    std::vector<std::string> leftOut{};

    Value cut(const Shape& shape, const Value& said, const std::string& path, const std::string& kind = "") {
        // An open shape lets everything through, and a value that is neither list nor record
        // passes whatever its shape says.
        if (shape.isOpen) return said;
        if (said.isList() || (!shape.isOne && said.isRecord())) return cutAll(shape, said, path);
        if (!said.isRecord()) return said;
        auto cut = Value::record();
        // The kind that is handed in holds for the outermost record only. A nested one goes by its
        // own bonus_game_id, as keep and cutAll pass none on.
        const auto game = kind.empty() ? text(said["bonus_game_id"]) : kind;
        const auto forms = formsOf(shape, game);
        // Tells whether a form named by keeps knows the member. Such a one is dropped, too, but
        // not reported as left out.
        const auto staysHere = [&](const std::string& name) {
            return std::ranges::any_of(forms, [&](auto* form) {
                return !form->keeps.empty() && find(formsOf({.named = form->keeps}, game), name);
            });
        };
        for (auto& [name, value] : said.members()) {
            const auto here = path.empty() ? name : path + '.' + name;
            if (auto* field = find(forms, name))
                keep(cut, name, *field, value, here);
            else if (!staysHere(name))
                leftOut.push_back(here);
        }
        return cut;
    }

private:
    Value cutAll(const Shape& shape, const Value& said, const std::string& path) {
        auto one = shape;
        // Without this, a record among the items would be taken for a collection again, and its
        // members for items.
        one.isOne = true;
        auto all = said.isList() ? Value::list() : Value::record();
        // The path has no place in it, so the same unknown member in three items is reported three
        // times alike.
        for (auto& item : said.items()) all.push(cut(one, item, path));
        for (auto& [name, member] : said.members()) all.set(name, cut(one, member, path));
        return all;
    }
    void keep(Value& record, const std::string& name, const Field& field, const Value& value, const std::string& path) {
        if (field.hearer == Hearer::everybody || (withOurs && field.hearer == Hearer::ours))
            record.set(name, cut(field.shape, value, path));
    }
    /// That of its name, and what a bonus game adds to it.
    std::vector<const Shape*> formsOf(const Shape& shape, const std::string& kind) const {
        // The pointers lead into the given shape or the table, so both must outlive the result. A
        // named shape gives its own form and the one with the kind added: "spin" and "7" look for
        // spin and spin.7. A name that isn't there adds nothing. Forms must not name each other in
        // a circle, or this would never end.
        if (shape.named.empty()) return {&shape};
        std::vector<const Shape*> forms;
        for (auto& name : {shape.named, shape.named + '.' + kind})
            if (auto found = shapes.find(name); found != shapes.end())
                for (auto* form : formsOf(found->second, kind)) forms.push_back(form);
        return forms;
    }
    /// What one form keeps to us another may have for everybody.
    static const Field* find(const std::vector<const Shape*>& forms, std::string_view name) {
        // The lowest hearer wins, which needs everybody to stand before ours and ours before
        // nobody in Hearer. Among equals the first form counts.
        const Field* found = nullptr;
        for (auto* form : forms)
            if (auto field = form->fields.find(name);
                field != form->fields.end() && (!found || field->second.hearer < found->hearer))
                found = &field->second;
        return found;
    }
};

Table::Told Table::told(std::string_view name, const Value& said, bool withOurs, const std::string& kind) const {
    Cutting cutting{_shapes, withOurs};
    auto found = _shapes.find(name);
    // An answer without a form goes through whole, and its own name is reported as left out.
    if (found == _shapes.end()) return {said, {std::string(name)}};
    // Its own name stands for it, so that what a bonus game adds is found as well.
    Shape shape{.named = std::string(name), .isOne = found->second.isOne, .isOpen = found->second.isOpen};
    auto value = cutting.cut(shape, said, "", kind);
    return {std::move(value), std::move(cutting.leftOut)};
}

namespace {
bool isNumber(const std::string& written) {
    constexpr std::size_t most = 15; // digits that every kind of number holds
    // Only a text that comes back unchanged counts as a number: 007 would return as 7 and so stays
    // text. NaN would pass that test and is ruled out by name.
    return !written.empty() && written.size() <= most && text(Value(number(Value(written)))) == written &&
           written != "NaN";
}
} // namespace

// Works through all levels of a value and turns the order of a record's members round: {"a": 1,
// "b": "2"} becomes {"b": 2, "a": "1"}.
Value inOtherClothes(const Value& said) {
    if (said.isNumber()) return text(said);
    if (said.isText() && isNumber(said.asText()))
        return said.asText().find('.') != std::string::npos ? Value(number(said)) : Value(whole(said));
    if (said.isList()) {
        auto record = Value::record();
        auto items = membersOf(said);
        std::ranges::reverse(items);
        for (auto& [place, item] : items) record.set(place, inOtherClothes(item));
        // An empty list has no places to name and stays a list.
        return said.empty() ? said : record;
    }
    if (!said.isRecord()) return said;
    // This has to come before the members are handled, or a record that stands for a list would
    // only be reversed.
    if (auto list = straightened(said); list.isList()) {
        auto items = Value::list();
        for (auto& item : list.items()) items.push(inOtherClothes(item));
        return items;
    }
    auto members = said.members();
    std::ranges::reverse(members);
    auto record = Value::record();
    for (auto& [name, member] : members) record.set(name, inOtherClothes(member));
    return record;
}

} // namespace zumo::server
