/*
 * Turns a timeline drawing into an SVG that carries its own pictures. finishTimeline parses the
 * text, refuses names that sit in a nameless clip, and then lets a Painter walk the tree and swap
 * its short elements for ordinary SVG. Each description is painted once, stored as a base64 image
 * under an id, and referred to by "use" elements, so equal descriptions share one image. The
 * images gather in a string during the walk and go into a "defs" element afterwards. joinTimeline
 * can build the input from a folder, and resized scales a drawing as a whole.
 */
#include "content/packer/Timeline.h"

#include "content/packer/Scenery.h"
#include "content/packer/paint/Icons.h"
#include "content/packer/paint/Treasure.h"
#include "content/packer/paint/Widgets.h"

#include <pugixml.hpp>

#include <set>
#include <sstream>

namespace zumo::packer {

using namespace paint;

namespace {
// Packs three bytes at a time into 24 bits and reads them back as four digits of six bits. The
// single byte 0x4D becomes 0x4D0000, which gives the digits 19, 16, 0, 0 or "TQAA", and after
// padding "TQ==".
std::string base64(const std::vector<std::uint8_t>& bytes) {
    constexpr char digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    text.reserve(bytes.size() * 4 / 3 + 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        // Bytes past the end count as zero, so the last group may be incomplete.
        const auto at = [&](std::size_t k) {
            return i + k < bytes.size() ? static_cast<std::uint32_t>(bytes[i + k]) : 0u;
        };
        const auto group = at(0) << 16 | at(1) << 8 | at(2);
        for (int shift = 18; shift >= 0; shift -= 6) text += digits[group >> shift & 63];
        // One byte left over needs two padding signs and two bytes need one, so with a single byte
        // both this line and the next apply.
        if (i + 1 >= bytes.size()) text[text.size() - 2] = '=';
        if (i + 2 >= bytes.size()) text.back() = '=';
    }
    return text;
}

// Keeps the state of one drawing: what has been painted so far, and the image elements for it. Use
// a new one for each document, since the ids start again at p1.
class Painter {
public:
    Painter(std::string source, fs::path content, double scale, const Pictures& pictures)
        : _source(std::move(source)), _content(std::move(content)), _scale(scale), _pictures(pictures) {}

    void walk(pugi::xml_node parent) {
        for (auto node = parent.first_child(); node;) {
            // Taken before the node is handled, because expand removes the node. The group that
            // expand inserts lies before the node, so the walk does not enter it.
            const auto next = node.next_sibling();
            const std::string_view tag = node.name();
            if (tag == "paint")
                replace(node);
            else if (tag == "button")
                expand(node);
            else
                walk(node);
            node = next;
        }
    }
    // The image elements as text. They are complete only after the walk, and the caller has to put
    // them into the document.
    std::string definitions;

private:
    /// A button becomes a clip with its looks and a label.
    void expand(pugi::xml_node node) {
        const double w = node.attribute("width").as_double(), h = node.attribute("height").as_double();
        // Copied into strings of their own, as the node they come from is removed at the end.
        const std::string fill = node.attribute("fill").value(), text = node.text().get();
        const bool frames = node.attribute("frames").as_bool();
        // Inserted at the place of the button, so that what lies above or below it in the drawing
        // stays so.
        auto group = node.parent().insert_child_before("g", node);
        group.append_attribute("data-name") = node.attribute("name").value();
        if (!frames) group.append_attribute("data-button") = "true";
        group.append_attribute("transform") =
            fmt::format("translate({} {})", node.attribute("x").as_double(), node.attribute("y").as_double()).c_str();
        // State 0 is up and 1 is down; as frames they are numbered 1 and 2.
        for (int state = 0; state < 2; ++state) {
            auto look = group.append_child("g");
            if (frames)
                look.append_attribute("data-frame") = state + 1;
            else
                look.append_attribute("data-label") = state ? "down" : "up";
            // The label is not part of the description, so all buttons of the same size and colour
            // share two pictures. They sit at 0, 0 because the group already carries the position.
            place(look.append_child("use"), fmt::format("button {} {} {} {}", w, h, fill, state ? "down" : "up"), 0, 0);
        }
        // An icon wins over a text, and with neither the button stays blank. Both sit 3 above the
        // middle. A height of 84 gives an icon of size 37.
        if (auto sign = node.attribute("icon")) {
            place(group.append_child("use"), fmt::format("icon {} {}", std::round(h * 0.44), sign.value()), 0, -3);
        } else if (!text.empty()) {
            auto label = group.append_child("text");
            // For a button of 260 by 84 the font size is 30 and the width for the text 224, which
            // leaves 18 free on either side.
            const std::pair<const char*, std::string> attributes[] = {
                {"data-name", "label_tf"},
                {"x", "0"},
                {"y", "-3"},
                {"text-anchor", "middle"},
                {"dominant-baseline", "middle"},
                {"font-family", "FuturaCondensedExtraBold"},
                {"font-size", fmt::format("{}", std::round(h * 0.36))},
                {"fill", "#ffffff"},
                {"data-width", fmt::format("{}", w - 36)},
                {"data-fit", "true"},
                {"data-shadow", "0 2 3 #000000 0.6"}};
            for (auto& [name, value] : attributes) label.append_attribute(name) = value.c_str();
            label.text() = text.c_str();
        }
        // Has to come last: the icon attribute read above still belongs to this node.
        node.parent().remove_child(node);
    }

    void replace(pugi::xml_node node) {
        const std::string what = node.attribute("what").value();
        const double x = node.attribute("x").as_double(), y = node.attribute("y").as_double();
        // The remaining attributes stay on the element, so a "data-name" survives the change. The
        // place is written anew by place(), as a corner instead of a middle.
        node.remove_attribute("what"), node.remove_attribute("x"), node.remove_attribute("y");
        node.set_name("use");
        place(node, what, x, y);
    }

    // Looks the description up by its exact text and paints only on a miss. Two spellings of the
    // same thing, such as with an extra space, give two images.
    void place(pugi::xml_node use, const std::string& what, double x, double y) {
        auto known = _painted.find(what);
        if (known == _painted.end()) {
            const auto picture = paint(what);
            const bool photograph = what.starts_with("scene");
            // Entries are never removed from the map, so its size plus one is always a fresh id.
            const auto id = fmt::format("p{}", _painted.size() + 1);
            definitions += fmt::format(R"(<image id="{}" width="{}" height="{}" href="data:image/{};base64,{}"/>)", id,
                                       picture.width(), picture.height(), photograph ? "jpeg" : "webp",
                                       base64(photograph ? picture.jpeg() : picture.webp()));
            known = _painted.emplace(what, Painted{id, picture.width(), picture.height()}).first;
        }
        // The size comes from the stored entry, so a repeated description can be centred without
        // painting it again. A picture 700 wide with its middle at 0 gets x = -350.
        auto& [id, w, h] = known->second;
        use.append_attribute("href") = ("#" + id).c_str();
        use.append_attribute("x") = x - w / 2;
        use.append_attribute("y") = y - h / 2;
    }

    // Reads the description as an outline of exactly one line, whose first word selects the
    // painter and whose other words are its arguments, taken in order through "in".
    Picture paint(const std::string& what) {
        // The same reader as for themes, so that mistakes are told alike.
        const auto outline = Outline::parse(what, _source);
        const auto lines = outline.each();
        if (lines.size() != 1) outline.fail("\"paint\" says nothing in its \"what\"");
        const auto& line = *lines[0];
        Arguments in(line);
        // Joins the words from an index onwards, for texts with spaces. The leading word is not
        // counted: a banner has width, height and colour before its text, so it skips 3.
        const auto rest = [&](std::size_t skipped) {
            std::string text;
            for (std::size_t i = skipped; i < line.words().size(); ++i)
                text += (text.empty() ? "" : " ") + line.words()[i];
            return text;
        };
        // The choice yields the position in this list, and the case numbers below rely on it. A
        // new kind belongs at the end, with "logo" given a case of its own, or all the numbers
        // have to move.
        switch (line.choice(line.word(), {"scene", "board", "plate", "banner", "title", "button", "burst", "emoji",
                                          "gem", "coin", "picture", "icon", "heap", "logo"})) {
        case 0: {
            const auto file = "scenes/" + in.word() + ".scene";
            return paintScene(Outline::load(_content / file, file), _scale);
        }
        case 1: {
            const double w = in.number(), h = in.number();
            return board(w, h, _scale, in.colour(Colour(0x4A1A86)));
        }
        case 2: {
            const double w = in.number(), h = in.number();
            return drawn(w, h, _scale, [&](Pen& pen) { plate(pen, 6, 5, w - 12, h - 14, {}, _scale); });
        }
        case 3: {
            const double w = in.number(), h = in.number();
            return banner(rest(3), w, h, _scale, in.colour());
        }
        case 4: {
            const double size = in.number();
            return sign(
                lettering(rest(1), fonts::heavy.sized(size), _scale, size * 0.35),
                {.bevel = size * 0.07, .outlineWidth = size * 0.08, .haloRadius = size * 0.12, .drop = size * 0.06});
        }
        case 5: {
            const double w = in.number(), h = in.number();
            const auto colour = in.colour();
            // The position in this list picks one of the looks that button() returns, so the order
            // up, down, off has to match there.
            const auto state = line.choice(in.word(), {"up", "down", "off"});
            return button(w, h, _scale, colour,
                          in.more() ? label(rest(4), h * 0.34, _scale, w - 40) : Picture(1, 1, _scale),
                          std::min(w, h) * 0.26)[state];
        }
        case 6: {
            const double size = in.number();
            return burst(size, _scale * 0.4, in.colour()); // soft as it is, nobody sees it
        }
        case 7: {
            const double size = in.number();
            return rounded(emoji(in.word(), size, _scale, size * 0.05), size * 0.13, 0.5);
        }
        case 8: {
            const double size = in.number();
            const auto kind = in.word();
            return gem(kind, in.colour(), size, _scale);
        }
        case 9: {
            const double size = in.number();
            return coin(size, _scale, in.number(0));
        }
        case 10: {
            // The pictures come from the caller of finishTimeline. With the empty default, each
            // such description fails here.
            const auto known = _pictures.find(in.word());
            if (known == _pictures.end()) line.fail("there is no such picture");
            return known->second;
        }
        case 11: {
            const double size = in.number();
            return raisedIcon(in.word(), size, _scale);
        }
        case 12: {
            const double size = in.number();
            return heap(size, _scale, static_cast<int>(in.number()));
        }
        default: return logo(in.number(), _scale);
        }
    }

    struct Painted {
        std::string id;
        double width, height;
    };
    std::string _source;
    fs::path _content;
    double _scale;
    // Only a reference, so the map has to outlive the painter.
    const Pictures& _pictures;
    std::map<std::string, Painted> _painted;
};

[[noreturn]] void refuse(const std::string& svg, const std::string& source, std::ptrdiff_t offset,
                         std::string_view why) {
    const auto mistake = svg.begin() + std::min(offset, static_cast<std::ptrdiff_t>(svg.size()));
    throw DataError(fmt::format("{}:{}: {}", source, std::count(svg.begin(), mistake, '\n') + 1, why));
}

// Text of nothing but white space is dropped unless it is the only content of its element, so
// indentation vanishes while a text of one space stays.
void load(pugi::xml_document& document, const std::string& svg, const std::string& source) {
    const auto read = document.load_buffer(svg.data(), svg.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    if (!read) refuse(svg, source, read.offset, read.description());
}

/// The first part with a name that lies in a clip without one, where the game does not look for it.
pugi::xml_node lostPart(pugi::xml_node parent, bool isInNameless = false) {
    // Goes depth first and hands down whether a nameless clip lies above. Any "data-" attribute
    // makes a clip, so a plain group without one does no harm. In a group with only
    // data-button="true", a text with a "data-name" is the part returned; an empty node means that
    // all is well.
    for (auto node : parent.children()) {
        // A button still has its name in "name" here, since it is checked before the painter turns
        // it into a group with "data-name".
        const bool isButton = std::string_view(node.name()) == "button";
        const bool isNamed = node.attribute(isButton ? "name" : "data-name");
        if (isNamed && isInNameless) return node;
        const bool isClip = std::ranges::any_of(
            node.attributes(), [](auto attribute) { return std::string_view(attribute.name()).starts_with("data-"); });
        // What lies in <defs> has the names of those who use it.
        const bool isNameless = isClip && !isNamed && std::string_view(parent.name()) != "defs";
        if (auto lost = lostPart(node, isInNameless || isNameless)) return lost;
    }
    return {};
}

// Raw output adds no line breaks or indentation, and the XML declaration is left out.
std::string written(const pugi::xml_document& document) {
    std::ostringstream out;
    document.save(out, "", pugi::format_raw | pugi::format_no_declaration);
    return out.str();
}
} // namespace

// Both arguments go into the markup as they are, so the attributes have to be well formed already.
std::string painted(std::string_view picture, std::string_view attributes) {
    return fmt::format(R"svg(<paint what="picture {}" {}/>)svg", picture, attributes);
}

// Nothing is escaped: a text with "&" or "<" has to come as entities.
std::string words(std::string_view attributes, double x, double y, double size, std::string_view colour,
                  std::string_view text) {
    return fmt::format(
        R"svg(<text {} x="{}" y="{}" text-anchor="middle" dominant-baseline="middle" font-family="FuturaCondensedExtraBold" font-size="{}" fill="{}">{}</text>)svg",
        attributes, x, y, size, colour, text);
}

std::string joinTimeline(const fs::path& folder) {
    // The set sorts the paths, so the drawing order follows the file names and not the order in
    // which the directory lists them. Later files lie on top.
    std::set<fs::path> files;
    for (auto& entry : fs::directory_iterator(folder)) files.insert(entry.path());
    pugi::xml_document all;
    for (auto& file : files) {
        pugi::xml_document one;
        // The folder's name goes before the file's, so that a parse error tells which file of the
        // folder is meant.
        load(one, readFile(file), (folder.filename() / file.filename()).string());
        const auto drawing = one.document_element();
        // The root takes its attributes, such as the view box, from the first file; those of later
        // roots are ignored.
        if (!all.first_child()) {
            auto root = all.append_child("svg");
            for (auto attribute : drawing.attributes()) root.append_copy(attribute);
        }
        for (auto part : drawing.children()) all.document_element().append_copy(part);
    }
    return written(all);
}

std::string finishTimeline(const std::string& svg, const std::string& source, const fs::path& content, double scale,
                           const Pictures& pictures) {
    pugi::xml_document document;
    load(document, svg, source);
    // Checked before the painter runs, while the nodes still have offsets into the text from which
    // refuse() can tell the line.
    if (auto lost = lostPart(document))
        refuse(
            svg, source, lost.offset_debug(),
            fmt::format("nobody finds \"{}\": the group around it wants a \"data-name\", too",
                        (lost.attribute("data-name") ? lost.attribute("data-name") : lost.attribute("name")).value()));
    Painter painter(source, content, scale, pictures);
    painter.walk(document.document_element());
    // Only now is the list of images complete. The walk began below the root, so the root itself
    // is never replaced.
    document.document_element().prepend_child("defs").append_buffer(painter.definitions.data(),
                                                                    painter.definitions.size());
    return written(document);
}

std::string resized(const std::string& svg, double factor) {
    if (factor == 1) return svg;
    pugi::xml_document document;
    document.load_buffer(svg.data(), svg.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    auto root = document.document_element();
    // The stage measures 1280 by 800, so a factor of 1.5 gives "0 0 1920 1200". The root needs a
    // view box already, as assigning to a missing attribute does nothing.
    root.attribute("viewBox") = fmt::format("0 0 {} {}", 1280 * factor, 800 * factor).c_str();
    for (auto part : root.children()) {
        // What lies in "defs" is shown through parts that get the scale themselves.
        if (part.type() != pugi::node_element || std::string_view(part.name()) == "defs") continue;
        auto transform = part.attribute("transform") ? part.attribute("transform") : part.append_attribute("transform");
        // The scale goes in front of the part's own transform, so that it covers the position as
        // well: "scale(1.5) translate(100 0)" moves by 150.
        transform = fmt::format("scale({}) {}", factor, transform.value()).c_str();
    }
    return written(document);
}

} // namespace zumo::packer
