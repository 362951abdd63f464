/*
 * Sets a text with Pango and draws it with Cairo, but places the lines itself. Pango chooses the
 * breaks, the glyphs and the horizontal positions; the vertical ones come from the style's size
 * alone, so Pango's own line heights are not used. Pango works in unstretched widths: lengths
 * going in are divided by the face's stretch, and those coming out are multiplied by it. The
 * constructor ends with measure(), which fills the line table that bounds, ink, drawing and caret
 * positions rely on, so it has to run again after a change made through pango().
 */
#include "runtime/display/TextLayout.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cctype>
#include <map>
#include <memory>

#ifdef SLOTSZUMO_SANITISE
/// These keep caches until the process ends. Our own leaks are still reported.
extern "C" const char* __lsan_default_suppressions() {
    // LeakSanitizer calls this hook by its name. Each line of the string hides the leaks whose
    // stack names a matching function, source file or library.
    return "leak:libfontconfig\nleak:libpango\nleak:libglib\nleak:libdbus\n"
           "leak:libEGL\nleak:_dri.so\nleak:libgallium\n";
}
#endif

namespace zumo {

namespace {

/// One context for measuring and drawing alike: letters are never moved to whole pixels, so a text measured in units is
/// as wide as the same text drawn at any size.
PangoContext* textContext() {
    // Made at the first call and kept until the process ends; all layouts share it, so a change to
    // its options would reach every text.
    static PangoContext* context = [] {
        auto* made = pango_font_map_create_context(pango_cairo_font_map_get_default());
        auto* options = cairo_font_options_create();
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        pango_cairo_context_set_font_options(made, options);
        cairo_font_options_destroy(options);
        pango_context_set_round_glyph_positions(made, FALSE);
        return made;
    }();
    return context;
}

int units(double value) { return static_cast<int>(std::lround(value * PANGO_SCALE)); }
double fromUnits(int value) { return double(value) / PANGO_SCALE; }

void setSource(cairo_t* cairo, Color color) {
    cairo_set_source_rgb(cairo, (color >> 16 & 0xFF) / 255.0, (color >> 8 & 0xFF) / 255.0, (color & 0xFF) / 255.0);
}

bool isEmojiFont(PangoFont* font) {
    auto* description = pango_font_describe(font);
    // The name belongs to the description, so it is searched before the description is freed.
    std::string_view family = pango_font_description_get_family(description);
    bool emoji = family.find("Emoji") != family.npos;
    pango_font_description_free(description);
    return emoji;
}

/// The shapes of the letters. Emoji are pictures: tracing their edges would take longer than all the rest.
void addLetterPaths(cairo_t* cairo, PangoLayoutLine* line) {
    // The pen's position in unstretched units; the caller's scaling applies the stretch. It moves
    // on past emoji too, so that the letters after them keep their places.
    double x = 0;
    for (auto* entry = line->runs; entry; entry = entry->next) {
        auto* run = static_cast<PangoLayoutRun*>(entry->data);
        auto* font = run->item->analysis.font;
        cairo_move_to(cairo, x, 0);
        if (!isEmojiFont(font)) pango_cairo_glyph_string_path(cairo, font, run->glyphs);
        x += fromUnits(pango_glyph_string_get_width(run->glyphs));
    }
}

struct Alias {
    std::string_view name;
    FontFace face;
};
/// The game's fonts are not free, so others stand for them. Names are compared without case, blanks and signs.
constexpr double condensed = 0.78;
const Alias aliases[] = {
    {"arial", {"Liberation Sans", 400}},
    {"helvetica", {"League Spartan", 600}},
    {"helveticacondensedbold", {"Liberation Sans Narrow", 700}},
    {"impact", {"League Spartan", 900, condensed}},
    {"futura", {"League Spartan", 500}},
    {"futuramedium", {"League Spartan", 500}},
    {"futurastdmedium", {"League Spartan", 500}},
    {"futuracondensed", {"League Spartan", 800, condensed}},
    {"futuracondensedbold", {"League Spartan", 700, condensed}},
    {"futuracondensedextrabold", {"League Spartan", 800, condensed}},
    {"gothamultra", {"League Spartan", 900}},
    {"eurostile", {"League Spartan", 500}},
    {"ozone", {"Play", 700, 1.2}},
    {"signpainter", {"Leckerli One", 400}},
    {"godzilla", {"Cherry Bomb", 400}},
    {"saddlebb", {"Comic Neue", 700}},
    {"ifclosbanditos", {"Vollkorn", 900}},
    {"scoreboard", {"DSEG14 Classic", 700}},
    {"decoder", {"DSEG14 Classic", 700}},
};

// The proportions of a line, for one point of size.
constexpr double ascent = 0.92;
constexpr double lineSize = 1.15;

} // namespace

// Results are kept by the name as given, apart for bold and regular. Entries are not removed, and
// a std::map does not move them when it grows, so the returned reference stays valid. Bold only
// raises a weight: 400 becomes 700, while 900 stays.
const FontFace& fontFace(std::string_view font, bool bold) {
    static std::map<std::string, FontFace, std::less<>> faces[2];
    auto known = faces[bold].find(font);
    if (known != faces[bold].end()) return known->second;
    std::string plain;
    // Unsigned, because isalnum() and tolower() are undefined for negative values, which bytes
    // above 127 can be as plain char.
    for (unsigned char letter : font)
        if (std::isalnum(letter)) plain += static_cast<char>(std::tolower(letter));
    auto alias = std::ranges::find(aliases, plain, &Alias::name);
    FontFace face = alias == std::end(aliases) ? aliases[0].face : alias->face;
    if (bold) face.weight = std::max(face.weight, 700);
    return faces[bold].emplace(font, face).first->second;
}

TextLayout::TextLayout(std::string_view text, const TextStyle& style, double wrapWidth)
    : _style(style), _layout(pango_layout_new(textContext())) {
    auto& face = fontFace(style.font, style.bold);
    _stretch = face.stretch;
    auto* description = pango_font_description_new();
    pango_font_description_set_family(description, face.family.c_str());
    pango_font_description_set_weight(description, static_cast<PangoWeight>(face.weight));
    if (style.italic) pango_font_description_set_style(description, PANGO_STYLE_ITALIC);
    // An absolute size is in the units of the drawing, not in points, so no screen resolution
    // enters into it.
    pango_font_description_set_absolute_size(description, std::clamp(style.size, 0.5, 2000.0) * PANGO_SCALE);
    pango_layout_set_font_description(_layout, description);
    pango_font_description_free(description);

    auto* attributes = pango_attr_list_new();
    pango_attr_list_insert(attributes, pango_attr_font_features_new("lnum=1")); // figures of one height
    // Divided by the stretch, which is applied again when drawing: a spacing of 2 at stretch 0.78
    // is set as 2.56 and comes out as 2. The wrap width below is treated likewise.
    if (style.letterSpacing != 0)
        pango_attr_list_insert(attributes, pango_attr_letter_spacing_new(units(style.letterSpacing / _stretch)));
    if (style.underline) pango_attr_list_insert(attributes, pango_attr_underline_new(PANGO_UNDERLINE_SINGLE));
    pango_layout_set_attributes(_layout, attributes);
    pango_attr_list_unref(attributes);
    pango_layout_set_alignment(_layout, style.align == Align::start    ? PANGO_ALIGN_LEFT
                                        : style.align == Align::center ? PANGO_ALIGN_CENTER
                                                                       : PANGO_ALIGN_RIGHT);
    // Without a wrap width Pango's own stays at -1, by which measure() tells the two cases apart.
    // Words are kept whole where possible; one longer than a line is broken between letters.
    if (wrapWidth > 0) {
        pango_layout_set_width(_layout, units(wrapWidth / _stretch));
        pango_layout_set_wrap(_layout, PANGO_WRAP_WORD_CHAR);
    }
    // Broken UTF-8 must not reach Pango.
    std::unique_ptr<char, decltype(&g_free)> valid(g_utf8_make_valid(text.data(), gssize(text.size())), g_free);
    // The repaired copy ends with a zero, hence the length of -1. The bytes that caret() and
    // letterAt() speak of are counted in this copy.
    pango_layout_set_text(_layout, valid.get(), -1);
    _width = wrapWidth;
    measure();
}

TextLayout::~TextLayout() { g_object_unref(_layout); }

namespace {
template<class F>
void eachLine(PangoLayout* layout, F call) {
    std::unique_ptr<PangoLayoutIter, decltype(&pango_layout_iter_free)> line(pango_layout_get_iter(layout),
                                                                             pango_layout_iter_free);
    std::size_t index = 0;
    // Pango has one line even for an empty text, so the body may run before the first test, and
    // the line table is never empty.
    do {
        call(line.get(), index++);
    } while (pango_layout_iter_next_line(line.get()));
}
} // namespace

void TextLayout::measure() {
    _lines.clear();
    eachLine(_layout, [&](PangoLayoutIter* line, std::size_t) {
        PangoRectangle logical;
        pango_layout_iter_get_line_extents(line, nullptr, &logical);
        _lines.push_back({fromUnits(logical.x) * _stretch, fromUnits(logical.width) * _stretch});
    });
    // Without wrapping, the room is as wide as the lines themselves. This needs the table filled
    // above.
    if (pango_layout_get_width(_layout) < 0) _width = bounds().width;
}

double TextLayout::lineHeight() const { return _style.size * lineSize + _style.lineSpacing; }
// At size 20 without extra spacing a line is 23 high, the first baseline lies at 18.4 and the
// second at 41.4.
double TextLayout::baseline(std::size_t line) const { return double(line) * lineHeight() + _style.size * ascent; }

// Leaves out the free room beside the lines: widths of 120 and 80 centred in 200 begin at 40 and
// 60, which gives a box from 40 to 160.
Rectangle TextLayout::bounds() const {
    double left = _lines[0].x, right = left;
    for (auto& line : _lines) {
        left = std::min(left, line.x);
        right = std::max(right, line.x + line.width);
    }
    return {left, 0, right - left, height()};
}

Rectangle TextLayout::ink() const {
    std::optional<Rectangle> box;
    eachLine(_layout, [&](PangoLayoutIter* line, std::size_t index) {
        PangoRectangle ink;
        // These extents are measured from the line's start and its baseline, with negative y above
        // it, so both are added. Only horizontal values are stretched. Lines without ink are
        // passed over, and a text of nothing but blanks gives an empty rectangle.
        pango_layout_line_get_extents(pango_layout_iter_get_line_readonly(line), &ink, nullptr);
        Rectangle own{_lines[index].x + fromUnits(ink.x) * _stretch, baseline(index) + fromUnits(ink.y),
                      fromUnits(ink.width) * _stretch, fromUnits(ink.height)};
        if (!own.empty()) box = box ? box->united(own) : own;
    });
    return box ? box->grown(_style.outlineWidth) : Rectangle{};
}

void TextLayout::draw(cairo_t* cairo, Color color) const {
    setSource(cairo, color);
    draw(cairo, cairo_get_source(cairo));
}

void TextLayout::draw(cairo_t* cairo, cairo_pattern_t* letters) const {
    // The pattern may be the context's current source, which setting the outline's colour
    // replaces. The reference of our own keeps it alive until the letters are filled.
    std::unique_ptr<cairo_pattern_t, decltype(&cairo_pattern_destroy)> fill(cairo_pattern_reference(letters),
                                                                            cairo_pattern_destroy);
    auto eachBaseline = [&](auto call) {
        eachLine(_layout, [&](PangoLayoutIter* line, std::size_t index) {
            cairo_save(cairo);
            cairo_translate(cairo, _lines[index].x, baseline(index));
            cairo_scale(cairo, _stretch, 1);
            cairo_move_to(cairo, 0, 0);
            call(pango_layout_iter_get_line_readonly(line));
            cairo_restore(cairo);
        });
    };
    // Cairo's save and restore leave the path alone, so the letters of all lines gather in one
    // path. It is stroked outside the stretch, which would otherwise make the line uneven. An
    // outline of 3 is stroked 6 wide: the inner half disappears under the letters painted
    // afterwards.
    if (_style.outlineWidth > 0) {
        cairo_new_path(cairo);
        eachBaseline([&](auto* line) { addLetterPaths(cairo, line); });
        setSource(cairo, _style.outlineColor);
        cairo_set_line_width(cairo, 2 * _style.outlineWidth);
        cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
        cairo_stroke(cairo);
    }
    cairo_set_source(cairo, fill.get());
    eachBaseline([&](auto* line) { pango_cairo_show_layout_line(cairo, line); });
}

Rectangle TextLayout::caret(std::size_t byte) const {
    int line = 0, x = 0;
    // Gives the leading edge of the letter, counted from the start of its line, so the line's own
    // offset is added.
    pango_layout_index_to_line_x(_layout, int(byte), FALSE, &line, &x);
    auto index = std::clamp<std::size_t>(std::size_t(line), 0, _lines.size() - 1);
    return {_lines[index].x + fromUnits(x) * _stretch, double(index) * lineHeight(), 0, _style.size * lineSize};
}

std::optional<std::size_t> TextLayout::letterAt(Point point) const {
    double line = std::floor(point.y / lineHeight());
    // Written as a negation so that NaN is refused along with points above or below the text.
    if (!(line >= 0 && line < double(_lines.size()))) return std::nullopt;
    double x = point.x - _lines[std::size_t(line)].x;
    int byte = 0, trailing = 0;
    auto* letters = pango_layout_get_line_readonly(_layout, int(line));
    // Fails for a point beside the line's letters. Which half of the letter was hit is ignored:
    // either gives its first byte.
    if (!pango_layout_line_x_to_index(letters, units(x / _stretch), &byte, &trailing)) return std::nullopt;
    return std::size_t(byte);
}

bool TextLayout::hasEmoji() const {
    std::unique_ptr<PangoLayoutIter, decltype(&pango_layout_iter_free)> run(pango_layout_get_iter(_layout),
                                                                            pango_layout_iter_free);
    do {
        // The iterator yields a null run at the end of each line.
        auto* glyphs = pango_layout_iter_get_run_readonly(run.get());
        if (glyphs && isEmojiFont(glyphs->item->analysis.font)) return true;
    } while (pango_layout_iter_next_run(run.get()));
    return false;
}

// Lays the text out afresh for each size tried and stops at the first that fits. Two lines in a
// height of 50, without extra spacing, need 52.9 at size 23, 50.6 at 22 and 48.3 at 21, so 21 is
// taken if the width suits as well.
double fittingTextSize(std::string_view text, TextStyle style, double width, double height, bool wrap) {
    for (; style.size > 1; style.size -= 1) {
        TextLayout layout(text, style, wrap ? width : 0);
        // A word that is too long stands out of the box here, and is not cut in two.
        pango_layout_set_wrap(layout.pango(), PANGO_WRAP_WORD);
        // The constructor measured with the other way of breaking. Now a word that is too long
        // makes the bounds wider than the box, and the size is refused.
        layout.measure();
        if (layout.bounds().width <= width && layout.height() <= height) break;
    }
    return style.size;
}

} // namespace zumo
