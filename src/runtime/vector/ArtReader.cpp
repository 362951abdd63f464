/*
 * Reads an SVG into a tree of nodes and a second SVG that holds the pictures for them. The
 * Reader's constructor parses the file and collects ids and definitions, which read() needs
 * because a reference may point ahead. The walk then sorts elements into live ones, which are
 * texts, clips and what holds them, and plain ones, which gather in a Run until finish() makes
 * them one drawing. Only after the walk is the second SVG complete, and link() gives the nodes
 * their parts of it. Limits on size, number and depth end the reading with an exception.
 */
#include "runtime/vector/ArtReader.h"

#include "runtime/core/Log.h"
#include "runtime/vector/SvgText.h"

#include <pugixml.hpp>

#include <charconv>
#include <limits>
#include <sstream>

namespace zumo::vec {

namespace {

using Element = pugi::xml_node;
using std::string_view;

constexpr std::size_t largestFile = 32 * 1024 * 1024; ///< most of it embedded pictures
// Bounds the elements of the file and also the nodes made of them, which <use> can multiply.
constexpr int mostElements = 10'000;
// Also what ends the walk when a <use> leads back to itself.
constexpr int deepest = 100;
constexpr int mostFrames = 10'000;
constexpr int open = std::numeric_limits<int>::max();

// "2, 5-8, 12-" gives 2 to 2, 5 to 8 and 12 to `open`. A part that is no number, runs backwards or
// starts outside 1 to 10,000 is passed over, and the others still count.
Clip::Frames toFrames(string_view text) {
    Clip::Frames frames;
    for (auto part : split(text, ", ")) {
        int from = 0, to = 0;
        auto first = std::from_chars(part.data(), part.data() + part.size(), from);
        if (first.ec != std::errc()) continue;
        string_view rest = part.substr(static_cast<std::size_t>(first.ptr - part.data()));
        if (rest.empty())
            to = from;
        else if (rest == "-")
            to = open;
        else if (std::from_chars(rest.data() + 1, rest.data() + rest.size(), to).ec != std::errc())
            continue;
        if (from >= 1 && from <= mostFrames && to >= from) frames.emplace_back(from, to);
    }
    return frames;
}

std::vector<Clip::Key> toKeys(string_view text) {
    // "jump" gives 0 until the share reaches 1, so nothing is seen between the two places.
    static constexpr std::pair<string_view, Ease> eases[] = {
        {"linear", ease::linear},
        {"in", ease::quadIn},
        {"out", ease::quadOut},
        {"smooth", ease::sineInOut},
        {"back", ease::backOut},
        {"elastic", ease::elasticOut},
        {"jump", [](double share) { return share < 1 ? 0.0 : 1.0; }}};
    std::vector<Clip::Key> keys;
    for (auto part : split(text, ";")) {
        auto words = split(part, " \t\r\n");
        if (words.empty()) continue;
        // A key starts as a copy of the one written before it: in "1 x=5; 10 y=8" the second key
        // has x=5 as well. The ease is not handed on and starts as linear.
        Clip::Key key = keys.empty() ? Clip::Key() : keys.back();
        key.ease = ease::linear;
        key.frame = static_cast<int>(std::clamp(toNumber(words[0]), 1.0, double(mostFrames)));
        for (auto word : std::span(words).subspan(1)) {
            for (auto& known : eases)
                if (word == known.first) key.ease = known.second;
            auto equals = word.find('=');
            if (equals == word.npos) continue;
            string_view name = word.substr(0, equals);
            double value = toNumber(word.substr(equals + 1));
            if (name == "x") key.x = value;
            if (name == "y") key.y = value;
            if (name == "rotation") key.rotation = value;
            if (name == "alpha") key.alpha = value;
            if (name == "scale" || name == "scaleX") key.scaleX = value;
            if (name == "scale" || name == "scaleY") key.scaleY = value;
        }
        keys.push_back(key);
    }
    // Sorted only now, so values are handed on in the order of writing, not of frames. Keys on the
    // same frame keep their order.
    std::ranges::stable_sort(keys, {}, &Clip::Key::frame);
    return keys;
}

// The SVG namespace may be written as a prefix, so "svg:g" and "g" are the same tag here.
string_view tagOf(Element element) {
    string_view name = element.name();
    return name.starts_with("svg:") ? name.substr(4) : name;
}

/// Things that are used by others and are not drawn where they stand.
bool isDefinition(Element element) {
    static constexpr string_view tags[] = {"defs",     "linearGradient", "radialGradient", "filter", "pattern",
                                           "clipPath", "mask",           "symbol",         "marker", "style"};
    return std::ranges::find(tags, tagOf(element)) != std::end(tags);
}

/// What the drawing program notes for itself.
bool isNote(Element element) {
    // Texts and comments between the elements count as notes too, and so does each element with a
    // prefix other than "svg:".
    string_view name = element.name();
    return element.type() != pugi::node_element || name == "title" || name == "desc" || name == "metadata" ||
           (name.find(':') != name.npos && !name.starts_with("svg:"));
}

bool hasData(Element element) {
    // One such attribute is enough to make an element live, whether or not the reader knows its
    // name.
    for (auto attribute : element.attributes())
        if (string_view(attribute.name()).starts_with("data-")) return true;
    return false;
}

string_view data(Element element, const char* name) { return element.attribute(name).value(); }
bool flag(Element element, const char* name) { return data(element, name) == "true"; }

std::string ownProperty(Element element, string_view name) {
    // The style attribute comes before the attribute of the same name, as in CSS.
    for (auto part : split(element.attribute("style").value(), ";"))
        if (auto colon = part.find(':'); colon != part.npos && trimmed(part.substr(0, colon)) == name)
            return std::string(trimmed(part.substr(colon + 1)));
    return element.attribute(std::string(name).c_str()).value();
}

/// As the element has it, or as it inherits it.
std::string property(Element element, string_view name) {
    for (; element; element = element.parent())
        if (std::string value = ownProperty(element, name); !value.empty() && value != "inherit") return value;
    return {};
}

// Opacity is not inherited but multiplies from group to group, so only the element's own is read
// and the callers multiply.
double opacityOf(Element element) {
    std::string opacity = ownProperty(element, "opacity");
    return std::clamp(toNumber(opacity, 1), 0.0, 1.0);
}
bool isHidden(Element element) { return ownProperty(element, "display") == "none"; }

std::string print(Element element) {
    std::ostringstream out;
    element.print(out, "", pugi::format_raw | pugi::format_no_declaration);
    return out.str();
}

// The values end up between double quotes in the tag that addPlain writes, where these three
// characters would break the XML.
std::string escaped(string_view text) {
    std::string result;
    for (char c : text) {
        if (c == '"')
            result += "&quot;";
        else if (c == '&')
            result += "&amp;";
        else if (c == '<')
            result += "&lt;";
        else
            result += c;
    }
    return result;
}

/// The same with a rectangle for every embedded picture: enough to measure and to touch, and quickly read.
std::string withoutPictures(const std::string& svg) {
    if (svg.find("<image") == std::string::npos) return svg;
    pugi::xml_document copy;
    copy.load_buffer(svg.data(), svg.size());
    for (auto& found : copy.select_nodes("//image")) {
        Element picture = found.node();
        // The place, size and transform stay on the element, so the rectangle covers just what the
        // picture covered.
        picture.set_name("rect");
        for (auto name : {"href", "xlink:href"}) picture.remove_attribute(name);
        picture.append_attribute("fill") = "#000";
    }
    return print(copy.document_element());
}

class Reader {
public:
    explicit Reader(string_view svg) {
        if (svg.size() > largestFile) throw std::runtime_error(fmt::format("{} bytes are too many", svg.size()));
        // parse_ws_pcdata keeps texts that are only blanks, which pugixml drops by default, so
        // that print() can hand them on.
        auto read = _document.load_buffer(svg.data(), svg.size(), pugi::parse_default | pugi::parse_ws_pcdata);
        if (!read) throw std::runtime_error(fmt::format("{} at byte {}", read.description(), read.offset));
        Element root = _document.document_element();
        if (tagOf(root) != "svg") throw std::runtime_error("no SVG");
        auto view = toNumbers(root.attribute("viewBox").value());
        if (view.size() == 4) _view = {view[0], view[1], view[2], view[3]};
        // Without a usable viewBox the width and height count, each 100 when it is missing:
        // width="640" alone gives a board of 640 by 100.
        if (_view.empty()) _view = {0, 0, toNumber(data(root, "width"), 100), toNumber(data(root, "height"), 100)};
        if (_view.empty()) throw std::runtime_error("an empty viewBox");
        _frameRate = std::clamp(toNumber(data(root, "data-rate"), 30), 1.0, 120.0);
        collect(root, 0);
    }

    ArtDocument read() {
        ArtDocument document{{}, _view.width, _view.height};
        // Moves the corner of the viewBox to zero: "-50 -20 400 300" shifts everything by (50,
        // 20). readClip applies it at the root only, since what lies deeper is placed relative to
        // its clip.
        _offset = {1, 0, 0, 1, -_view.x, -_view.y};
        readClip(_document.document_element(), document.root, 0);
        std::string svg = fmt::format(
            R"(<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" )"
            R"(overflow="visible" width="{0}" height="{1}" viewBox="0 0 {0} {1}"><defs>{2}</defs>{3}</svg>)",
            _view.width, _view.height, _definitions, _drawings);
        // Comes last, because `_drawings` grows until the walk has ended.
        link(document.root, make<DrawingFile>(svg, withoutPictures(svg), _view.width, _view.height));
        return document;
    }

private:
    /// Plain elements in a row, which become one drawing.
    struct Run {
        std::string svg;
        int elements = 0;
        Softness softness;
        // Set only while the run is a single plain rectangle; a second element clears it.
        std::optional<Rectangle> plain;
    };

    /// Finds what can be referred to.
    void collect(Element parent, int depth, bool defined = false) {
        if (depth > deepest) throw std::runtime_error("groups are nested too deeply");
        for (Element element : parent.children()) {
            if (element.type() != pugi::node_element) continue;
            if (++_elements > mostElements) throw std::runtime_error("too many elements");
            // When an id occurs twice, the first element keeps it.
            if (auto id = element.attribute("id")) _ids.emplace(id.value(), element);
            bool definition = isDefinition(element);
            // Printing a definition prints all inside it, so one within another is not added a
            // second time.
            if (definition && !defined) _definitions += print(element);
            collect(element, depth + 1, defined || definition);
        }
    }

    /// The element that a <use> shows.
    Element shownBy(Element use) const {
        string_view reference = use.attribute("href").value();
        if (reference.empty()) reference = use.attribute("xlink:href").value();
        // Only a reference within the same file, such as "#tree", shows something.
        if (!reference.starts_with('#')) return {};
        auto found = _ids.find(reference.substr(1));
        return found == _ids.end() ? Element() : found->second;
    }

    /// Whether it is a clip or a text, or holds one.
    bool isLive(Element element, int depth = 0) {
        if (depth > deepest) throw std::runtime_error("something is drawn inside itself");
        string_view tag = tagOf(element);
        if (tag == "text" || hasData(element)) return true;
        // Keeps the answer for each element, so that something shown by many <use> elements is
        // searched only once. A text or an element with data is answered above and needs no entry.
        auto known = _live.find(element.hash_value());
        if (known != _live.end()) return known->second;
        bool live = false;
        if (tag == "use") {
            Element shown = shownBy(element);
            live = shown && isLive(shown, depth + 1);
        } else if (tag == "g" || tag == "svg" || tag == "a" || tag == "symbol") {
            for (Element child : element.children())
                if (!live && !isNote(child) && !isDefinition(child)) live = isLive(child, depth + 1);
        }
        _live.emplace(element.hash_value(), live);
        return live;
    }

    void readClip(Element element, ArtNode& clip, int depth) {
        if (depth > deepest) throw std::runtime_error("something is drawn inside itself");
        Run run;
        clip.frameRate = _frameRate;
        Matrix start = depth == 0 ? _offset : Matrix();
        string_view tag = tagOf(element);
        Element shown = tag == "use" ? shownBy(element) : Element();
        if (shown && isLive(shown)) {
            // The node already has the place and opacity of the <use>. Those of the group it shows
            // have no node of their own, so they are handed to the children.
            if (tagOf(shown) == "g" || tagOf(shown) == "symbol")
                readChildren(shown, toMatrix(data(shown, "transform")), opacityOf(shown), clip, run, depth + 1);
            else
                readLive(shown, start, 1, clip, depth + 1);
        } else if (tag == "g" || tag == "svg" || tag == "a") {
            readChildren(element, start, 1, clip, run, depth + 1);
        } else {
            // A clip that is a single shape or shows something plain: its place and opacity are in
            // the node, which `true` tells addPlain.
            addPlain(element, start, 1, clip, run, true);
        }
        finish(run, clip);
        // The shown element comes first, so the <use> can add labels and frames to it, and its own
        // data-play wins.
        if (shown) readTimeline(shown, clip);
        readTimeline(element, clip);
    }

    void readChildren(Element parent, const Matrix& toClip, double alpha, ArtNode& clip, Run& run, int depth) {
        if (depth > deepest) throw std::runtime_error("something is drawn inside itself");
        for (Element element : parent.children()) {
            if (isNote(element) || isDefinition(element)) continue;
            if (!isLive(element)) {
                // Plain elements go on in the same run, even across the borders of groups without
                // data, and so share one drawing.
                addPlain(element, toClip, alpha, clip, run, false);
            } else if (!hasData(element) && tagOf(element) != "text" && tagOf(element) != "use") {
                // A group that only holds live things is none itself: they belong to the clip around it.
                if (isHidden(element)) continue;
                // The group leaves no node behind, so its transform and opacity go into those of
                // its children: 0.5 within 0.5 gives them 0.25.
                readChildren(element, toClip * toMatrix(data(element, "transform")), alpha * opacityOf(element), clip,
                             run, depth + 1);
            } else {
                // Closes the drawing begun so far, so that the order of painting holds: shape,
                // shape, clip, shape becomes drawing, clip, drawing.
                finish(run, clip);
                readLive(element, toClip, alpha, clip, depth);
            }
        }
    }

    void readLive(Element element, const Matrix& toClip, double alpha, ArtNode& clip, int depth) {
        if (++_nodes > mostElements) throw std::runtime_error("too many clips");
        // The reference stays good during the recursion, which adds to `node.children` and not to
        // `clip.children`.
        ArtNode& node = clip.children.emplace_back();
        node.name = data(element, "data-name");
        node.matrix = toClip * toMatrix(data(element, "transform"));
        node.alpha = alpha * opacityOf(element);
        node.visible = !isHidden(element);
        node.frames = toFrames(data(element, "data-frame"));
        node.keys = toKeys(data(element, "data-move"));
        // Only kept here: their frames depend on the labels of the clip around, which readTimeline
        // settles once all its parts are known.
        node.partLabels = data(element, "data-label");
        readEffects(element, node);
        if (tagOf(element) == "g" && !ownProperty(element, "filter").empty())
            log::warn("Art", "the filter of {} is not shown: clips have data-shadow and data-glow", node.name);
        if (tagOf(element) == "text") {
            readText(element, node);
            return;
        }
        if (tagOf(element) == "use")
            node.matrix = node.matrix * Matrix{1, 0, 0, 1, toNumber(data(element, "x")), toNumber(data(element, "y"))};
        readClip(element, node, depth + 1);
        if (string_view origin = data(element, "data-origin"); !origin.empty()) {
            auto numbers = toNumbers(origin);
            // "10 20" is a point. Anything but two numbers, such as "center", asks for the middle,
            // which is measured when the clip is built.
            node.originInCenter = numbers.size() != 2;
            node.origin = node.originInCenter ? Point() : Point{numbers[0], numbers[1]};
        }
    }

    /// Numbers the frames of a clip whose parts are known.
    void readTimeline(Element element, ArtNode& clip) {
        auto last = [&] {
            int frame = 0;
            for (auto& label : clip.labels) frame = std::max(frame, label.second);
            return frame;
        };
        // A name without a frame gets the one after the last label: after "idle:1 run:10" a part
        // labelled "jump" makes jump 11. New names are therefore numbered in the order of the
        // parts.
        auto numberOf = [&](string_view name) {
            auto known = std::ranges::find(clip.labels, name, &std::pair<std::string, int>::first);
            if (known == clip.labels.end())
                known = clip.labels.insert(clip.labels.end(), {std::string(name), std::min(last() + 1, mostFrames)});
            return known->second;
        };
        for (auto part : split(data(element, "data-labels"), " ")) {
            // The last colon divides, so a name may hold colons itself.
            auto colon = part.rfind(':');
            if (colon == part.npos) continue;
            double frame = std::clamp(toNumber(part.substr(colon + 1), 1), 1.0, double(mostFrames));
            clip.labels.emplace_back(part.substr(0, colon), static_cast<int>(frame));
        }
        int frames = static_cast<int>(std::clamp(toNumber(data(element, "data-frames"), 1), 1.0, double(mostFrames)));
        // Keeps what an earlier call has found, as readClip calls twice for a <use>.
        frames = std::max(frames, clip.frameCount);
        for (auto& part : clip.children) {
            // Taken out of the part, so that a second call for the same clip does not apply them
            // again.
            std::string labels = std::exchange(part.partLabels, {});
            auto names = split(labels, " ");
            // A part with labels but no frames shows on the frames of these labels. One with both
            // names its first frame instead: data-frame="5-8" with data-label="run" makes run 5.
            if (part.frames.empty())
                for (auto name : names) part.frames.emplace_back(numberOf(name), numberOf(name));
            else if (!names.empty())
                clip.labels.emplace_back(names[0], part.frames[0].first);
            // A range without an end counts with its first frame, or "5-" would stretch the clip
            // to its limit.
            for (auto& range : part.frames)
                frames = std::max(frames, range.second == open ? range.first : range.second);
            for (auto& key : part.keys) frames = std::max(frames, key.frame);
        }
        clip.frameCount = std::min(std::max(frames, last()), mostFrames);

        string_view play = data(element, "data-play");
        // Any value other than "once" loops; without one, what was set before stays.
        if (!play.empty()) clip.play = play == "once" ? ArtNode::Play::once : ArtNode::Play::loop;
        clip.button |= flag(element, "data-button");
    }

    void readText(Element element, ArtNode& node) const {
        auto& text = node.text.emplace();
        std::vector<std::string> lines;
        Element first = element.child("tspan") ? element.child("tspan") : element.child("svg:tspan");
        // Each tspan and each bare text between them becomes a line. Runs of blanks shrink to one,
        // and a line of only blanks is dropped.
        for (Element part : element.children()) {
            std::string line = part.type() == pugi::node_element ? part.text().get() : part.value();
            std::string collapsed;
            for (auto word : split(line, " \t\r\n")) collapsed += (collapsed.empty() ? "" : " ") + std::string(word);
            if (!collapsed.empty()) lines.push_back(collapsed);
        }
        // Compares addresses and not texts, because a later line may read the same as the first.
        for (auto& line : lines) text.content += (&line == &lines[0] ? "" : "\n") + line;

        auto place = [&](const char* name) {
            auto own = element.attribute(name);
            return toNumber(own ? own.value() : first.attribute(name).value());
        };
        auto& style = text.style;
        if (std::string font = property(element, "font-family"); !font.empty()) {
            // Only the first family counts, without its quotes: "'My Font', serif" gives My Font.
            string_view name = trimmed(split(font, ",")[0]);
            while (name.size() > 2 && (name[0] == '\'' || name[0] == '"')) name = name.substr(1, name.size() - 2);
            style.font = name;
        }
        style.size = std::clamp(toNumber(property(element, "font-size"), 16), 1.0, 500.0);
        std::string weight = property(element, "font-weight");
        style.bold = weight == "bold" || toNumber(weight) >= 600;
        style.italic = property(element, "font-style") == "italic";
        style.letterSpacing = toNumber(property(element, "letter-spacing"));
        style.underline = property(element, "text-decoration") == "underline";
        style.color = colorOf(element, "fill", 0);
        text.gradient = toGradient(referredBy(property(element, "fill")));
        std::string stroke = property(element, "stroke");
        if (!stroke.empty() && stroke != "none") {
            style.outlineColor = colorOf(element, "stroke", 0);
            // SVG lays a stroke half inside and half outside the edge, so a width of 4 is an
            // outline of 2.
            style.outlineWidth = toNumber(property(element, "stroke-width"), 1) / 2;
        }
        node.alpha *= std::clamp(toNumber(property(element, "fill-opacity"), 1), 0.0, 1.0);

        std::string anchor = property(element, "text-anchor");
        style.align = anchor == "middle" ? Align::center : anchor == "end" ? Align::end : Align::start;
        double width = toNumber(data(element, "data-width")), height = toNumber(data(element, "data-height"));
        text.autoSize = width <= 0;
        text.wrap = flag(element, "data-wrap");
        text.fit = flag(element, "data-fit");
        text.longestInput = static_cast<int>(std::clamp(toNumber(data(element, "data-input")), 0.0, 10'000.0));

        // Measured even when both sizes are given, since the baseline is needed for the place.
        TextLayout layout(text.content, style, text.wrap ? width : 0);
        if (width <= 0) width = layout.width();
        if (height <= 0) height = layout.height();
        std::string baseline = property(element, "dominant-baseline");
        // The y of an SVG text is mostly its baseline, but the field is placed by its top. With
        // y=100 and a baseline 18 below the top, the field starts at 82.
        double up = baseline == "hanging"                           ? 0
                    : baseline == "middle" || baseline == "central" ? height / 2
                                                                    : layout.baseline();
        text.vertical = baseline == "middle" || baseline == "central" ? Align::center : Align::start;
        text.box = {0, 0, width, height};
        // The same for x: text-anchor "middle" with a width of 200 at x=300 puts the left edge at
        // 200.
        double across = style.align == Align::start ? 0 : style.align == Align::center ? width / 2 : width;
        node.matrix = node.matrix * Matrix{1, 0, 0, 1, place("x") - across, place("y") - up};
    }

    static Color colorOf(Element element, string_view name, Color otherwise) {
        return toColor(property(element, name)).value_or(otherwise);
    }

    /// The element that "url(#...)" names.
    Element referredBy(string_view value) const {
        if (!value.starts_with("url(#")) return {};
        // Cuts out what stands between "url(#" and the bracket: in "url(#sky)" that is 8 - 5 = 3
        // characters from the fifth on.
        auto found = _ids.find(value.substr(5, value.find(')') - 5));
        return found == _ids.end() ? Element() : found->second;
    }

    /// Letters are always coloured from above to below.
    static TextField::Gradient toGradient(Element gradient) {
        TextField::Gradient steps;
        for (Element stop : gradient.children()) {
            // "50%" and "0.5" both give 0.5. A missing gradient has no children and so gives no
            // steps.
            std::string place = ownProperty(stop, "offset");
            if (tagOf(stop) == "stop")
                steps.emplace_back(toNumber(place) / (place.ends_with('%') ? 100 : 1),
                                   toColor(ownProperty(stop, "stop-color")).value_or(0));
        }
        return steps;
    }

    void readEffects(Element element, ArtNode& node) {
        auto words = split(data(element, "data-shadow"), " ");
        auto word = [&](std::size_t i) { return i < words.size() ? words[i] : string_view(); };
        if (!words.empty())
            node.filters.push_back(DropShadow{toNumber(word(0)), toNumber(word(1)), toColor(word(3)).value_or(0),
                                              toNumber(word(4), 1), toNumber(word(2))});
        words = split(data(element, "data-glow"), " ");
        if (!words.empty()) {
            double blur = toNumber(word(0), 6);
            node.filters.push_back(
                Glow{toColor(word(1)).value_or(0xFFFFFF), toNumber(word(2), 1), blur, blur, 2, 2, false, false});
        }
        Element path = referredBy(ownProperty(element, "clip-path"));
        if (!path) return;
        // The shapes of the clip path become the drawing of a node outside the children, so link()
        // has to visit it separately.
        node.mask = std::make_unique<ArtNode>();
        Run run;
        for (Element shape : path.children())
            if (!isNote(shape)) addPlain(shape, {}, 1, *node.mask, run, false);
        finish(run, *node.mask);
    }

    /// `alone`: the element is a clip of its own, whose place and transparency the clip has.
    void addPlain(Element element, const Matrix& toClip, double alpha, ArtNode& clip, Run& run, bool alone) {
        if (isHidden(element) && !alone) return;
        // A box is tried first, as it needs no drawing. Not for an element that is its own clip,
        // whose node is the clip itself.
        if (!alone && addBox(element, toClip, alpha, run, clip)) return;

        // A copy, because softnessOf moves it by the shift of the filter.
        Matrix matrix = toClip;
        Softness softness = softnessOf(referredBy(ownProperty(element, "filter")), matrix);
        if (softness.blur > 0) finish(run, clip); // on its own, since we blur it ourselves

        // The element keeps what it has, and gets what it would have inherited.
        static constexpr string_view inherited[] = {
            "fill",         "fill-opacity",     "fill-rule",         "clip-rule",       "stroke",
            "stroke-width", "stroke-opacity",   "stroke-linecap",    "stroke-linejoin", "stroke-miterlimit",
            "color",        "stroke-dasharray", "stroke-dashoffset", "visibility",      "paint-order"};
        std::string group = fmt::format(R"svg(<g transform="matrix({} {} {} {} {} {})" opacity="{}")svg", matrix.a,
                                        matrix.b, matrix.c, matrix.d, matrix.tx, matrix.ty, alpha);
        for (auto name : inherited)
            if (std::string value = property(element.parent(), name); !value.empty())
                group += fmt::format(R"( {}="{}")", name, escaped(value));
        // The changes are made to a copy in a scratch document, since the original may be read
        // again for another <use>.
        Element copy = _scratch.append_copy(element);
        std::string style = copy.attribute("style").value();
        // The node already applies all of this; left in the picture, an opacity of 0.5 would show
        // as 0.25.
        if (alone) {
            copy.remove_attribute("transform");
            if (tagOf(copy) == "use")
                for (auto name : {"x", "y"}) copy.remove_attribute(name);
            // In a style the later declaration wins, so appending overrides what the element says
            // itself.
            style += ";opacity:1;display:inline;clip-path:none";
        }
        if (softness.blur > 0) style += ";filter:none";
        copy.remove_attribute("style");
        if (!style.empty()) copy.append_attribute("style") = style.c_str();
        std::string svg = print(copy);
        _scratch.reset();
        run.plain = ++run.elements == 1 ? plainRectangle(element, alone ? Matrix() : toClip) : std::nullopt;
        // A filter is left somewhere in the element, but it is not known which, so the widest in
        // the file is assumed, lest its edge be cut off.
        if (softness.reach == 0 && svg.find("filter=") != std::string::npos) softness.reach = widestReach();
        run.softness.reach = std::max(run.softness.reach, softness.reach);
        // No mixing of blurs: a blurred element closes the run before itself and, below, its own.
        run.softness.blur = softness.blur;
        run.svg += group + ">" + svg + "</g>";
        if (softness.blur > 0) finish(run, clip);
    }

    /// `place` moves along when the filter only blurs and shifts.
    static Softness softnessOf(Element filter, Matrix& place) {
        Softness softness;
        Point shift;
        bool simple = true;
        for (Element step : filter.children()) {
            if (tagOf(step) == "feGaussianBlur") {
                softness.blur = toNumber(data(step, "stdDeviation"));
                // A Gaussian blur has all but faded at three deviations, so 4 reaches 12; one step
                // adds at most 200.
                softness.reach += std::clamp(3 * softness.blur, 0.0, 200.0);
            } else if (tagOf(step) == "feOffset") {
                shift = shift + Point{toNumber(data(step, "dx")), toNumber(data(step, "dy"))};
            } else if (step.type() == pugi::node_element) {
                simple = false;
            }
        }
        // Such a filter is taken out of the picture, its blur brought to the clip's scale: 4 in a
        // place scaled by 2 is 8. Any other stays in the SVG, and only its reach is passed on,
        // with the shift included.
        if (simple && softness.blur > 0) {
            place = place * Matrix{1, 0, 0, 1, shift.x, shift.y};
            softness.blur *= place.scale();
        } else {
            softness.blur = 0;
            softness.reach += shift.length();
        }
        return softness;
    }

    double widestReach() {
        // Worked out at the first need and then kept. The reach does not depend on `place`, so one
        // matrix serves all filters.
        if (!_widestReach) {
            _widestReach = 0;
            Matrix place;
            for (auto& [id, element] : _ids)
                if (tagOf(element) == "filter")
                    _widestReach = std::max(*_widestReach, softnessOf(element, place).reach);
        }
        return *_widestReach;
    }

    static std::optional<Rectangle> plainRectangle(Element element, const Matrix& toClip) {
        if (tagOf(element) != "rect" || element.attribute("rx") || element.attribute("ry") ||
            property(element, "fill") == "none")
            return std::nullopt;
        // Asks for inherited values too, because a stroke on a group also draws around the
        // rectangle. A class may bring any style, so it rules the element out.
        for (string_view name : {"stroke", "clip-path", "mask", "filter", "class"})
            if (std::string value = property(element, name); !value.empty() && value != "none") return std::nullopt;
        Matrix matrix = toClip * toMatrix(data(element, "transform"));
        Rectangle box{toNumber(data(element, "x")), toNumber(data(element, "y")), toNumber(data(element, "width")),
                      toNumber(data(element, "height"))};
        // Shifting and scaling keep the sides upright; turning or skewing does not, and then it
        // has to be painted.
        if (box.empty() || matrix.b != 0 || matrix.c != 0) return std::nullopt;
        return matrix.boxOf(box);
    }

    /// A large rectangle of one colour needs no picture.
    bool addBox(Element element, const Matrix& toClip, double alpha, Run& run, ArtNode& clip) {
        auto rectangle = plainRectangle(element, toClip);
        auto color = toColor(property(element, "fill"));
        // The area counts, not the sides: 800 by 200 is just enough, 300 by 500 is not. A fill
        // that is no plain colour stays a drawing.
        if (!rectangle || !color || rectangle->width * rectangle->height < 400 * 400) return false;
        // What was gathered before lies beneath the box, so it has to become a child first.
        finish(run, clip);
        auto& node = clip.children.emplace_back();
        node.box = rectangle;
        node.boxColor = *color;
        node.boxAlpha =
            alpha * opacityOf(element) * std::clamp(toNumber(property(element, "fill-opacity"), 1), 0.0, 1.0);
        return true;
    }

    void finish(Run& run, ArtNode& clip) {
        // An empty run adds nothing, so callers may finish at any time. The id made here is how
        // link() finds the group again.
        if (run.elements > 0) {
            auto& node = clip.children.emplace_back();
            node.drawingId = fmt::format("drawing-{}", ++_drawingCount);
            node.softness = run.softness;
            node.plain = run.plain;
            _drawings += fmt::format(R"(<g id="{}">{}</g>)", node.drawingId, run.svg);
        }
        run = {};
    }

    // Goes through masks as well as children, since a mask has a drawing of its own.
    void link(ArtNode& node, const Ref<DrawingFile>& file) {
        if (!node.drawingId.empty()) node.drawing = make<DrawingPart>(file, node.drawingId, node.softness, node.plain);
        if (node.mask) link(*node.mask, file);
        for (auto& child : node.children) link(child, file);
    }

    pugi::xml_document _document, _scratch;
    Rectangle _view;
    Matrix _offset;
    double _frameRate = 30;
    // The Elements are handles into `_document`, which must therefore live and stay unchanged as
    // long as they are used.
    std::map<std::string, Element, std::less<>> _ids;
    std::unordered_map<std::size_t, bool> _live;
    std::string _definitions, _drawings;
    std::optional<double> _widestReach;
    int _elements = 0, _nodes = 0, _drawingCount = 0;
};

} // namespace

ArtDocument readArt(std::string_view svg) { return Reader(svg).read(); }

} // namespace zumo::vec
