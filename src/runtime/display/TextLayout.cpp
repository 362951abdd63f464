#include "runtime/display/TextLayout.h"

#include <pango/pangocairo.h>

#include <map>
#include <memory>
#include <numbers>

#ifdef __SANITIZE_ADDRESS__
/// These keep caches until the process ends. Our own leaks are still reported.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libpango\nleak:libglib\nleak:libEGL\nleak:_dri.so\nleak:libgallium\n";
}
#endif

namespace zumo {

namespace {

/// One context for measuring and drawing alike: letters are never moved to whole pixels, so a text measured in units is
/// as wide as the same text drawn at any size.
PangoContext* textContext() {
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
    std::string_view family = pango_font_description_get_family(description);
    bool emoji = family.find("Emoji") != family.npos;
    pango_font_description_free(description);
    return emoji;
}

bool showsEmoji(PangoLayout* layout) {
    std::unique_ptr<PangoLayoutIter, decltype(&pango_layout_iter_free)> run(pango_layout_get_iter(layout),
                                                                            pango_layout_iter_free);
    do {
        auto* glyphs = pango_layout_iter_get_run_readonly(run.get());
        if (glyphs && isEmojiFont(glyphs->item->analysis.font)) return true;
    } while (pango_layout_iter_next_run(run.get()));
    return false;
}

} // namespace

const FontFace& fontFace(std::string_view font, bool bold) {
    static std::map<std::pair<std::string, bool>, FontFace> faces;
    auto key = std::pair(std::string(font), bold);
    auto known = faces.find(key);
    if (known == faces.end()) known = faces.emplace(key, FontFace{"DejaVu Sans", bold ? 700 : 400, 1}).first;
    return known->second;
}

TextLayout::TextLayout(std::string_view text, const TextStyle& style, double wrapWidth)
    : _style(style), _layout(pango_layout_new(textContext())) {
    auto& face = fontFace(style.font, style.bold);
    _stretch = face.stretch;
    auto* description = pango_font_description_new();
    pango_font_description_set_family(description, face.family.c_str());
    pango_font_description_set_weight(description, static_cast<PangoWeight>(face.weight));
    if (style.italic) pango_font_description_set_style(description, PANGO_STYLE_ITALIC);
    pango_font_description_set_absolute_size(description, std::clamp(style.size, 0.5, 2000.0) * PANGO_SCALE);
    pango_layout_set_font_description(_layout, description);
    pango_font_description_free(description);

    if (style.letterSpacing != 0 || style.underline) {
        auto* attributes = pango_attr_list_new();
        if (style.letterSpacing != 0)
            pango_attr_list_insert(attributes, pango_attr_letter_spacing_new(units(style.letterSpacing / _stretch)));
        if (style.underline) pango_attr_list_insert(attributes, pango_attr_underline_new(PANGO_UNDERLINE_SINGLE));
        pango_layout_set_attributes(_layout, attributes);
        pango_attr_list_unref(attributes);
    }
    if (style.lineSpacing != 0) pango_layout_set_spacing(_layout, units(style.lineSpacing));
    pango_layout_set_alignment(_layout, style.align == Align::start    ? PANGO_ALIGN_LEFT
                                        : style.align == Align::center ? PANGO_ALIGN_CENTER
                                                                       : PANGO_ALIGN_RIGHT);
    if (wrapWidth > 0) {
        pango_layout_set_width(_layout, units(wrapWidth / _stretch));
        pango_layout_set_wrap(_layout, PANGO_WRAP_WORD_CHAR);
    }
    // Broken UTF-8 is shown as such by Pango, which must not see half a letter.
    auto* valid = g_utf8_make_valid(text.data(), static_cast<gssize>(text.size()));
    pango_layout_set_text(_layout, valid, -1);
    g_free(valid);
    _emoji = showsEmoji(_layout);
}

TextLayout::~TextLayout() { g_object_unref(_layout); }

double TextLayout::width() const {
    int width = pango_layout_get_width(_layout);
    if (width > 0) return fromUnits(width) * _stretch;
    PangoRectangle logical;
    pango_layout_get_extents(_layout, nullptr, &logical);
    return fromUnits(logical.width) * _stretch;
}

double TextLayout::height() const {
    PangoRectangle logical;
    pango_layout_get_extents(_layout, nullptr, &logical);
    return fromUnits(logical.height);
}

int TextLayout::lines() const { return pango_layout_get_line_count(_layout); }

Rectangle TextLayout::ink() const {
    PangoRectangle ink;
    pango_layout_get_extents(_layout, &ink, nullptr);
    Rectangle box{fromUnits(ink.x) * _stretch, fromUnits(ink.y), fromUnits(ink.width) * _stretch,
                  fromUnits(ink.height)};
    return box.empty() ? Rectangle{} : box.grown(_style.outlineWidth);
}

void TextLayout::draw(cairo_t* cairo) const {
    cairo_save(cairo);
    if (_stretch != 1) cairo_scale(cairo, _stretch, 1);
    if (_style.outlineWidth > 0) {
        setSource(cairo, _style.outlineColor);
        cairo_new_path(cairo);
        pango_cairo_layout_path(cairo, _layout);
        cairo_set_line_width(cairo, 2 * _style.outlineWidth);
        cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
        cairo_stroke(cairo);
    }
    setSource(cairo, _style.color);
    pango_cairo_show_layout(cairo, _layout);
    cairo_restore(cairo);
}

double fittingTextSize(std::string_view text, TextStyle style, double width, double height, bool wrap) {
    for (; style.size > 1; style.size -= 1) {
        TextLayout layout(text, style, wrap ? width : 0);
        PangoRectangle logical;
        pango_layout_get_extents(layout.pango(), nullptr, &logical);
        double needed = fromUnits(logical.width) * fontFace(style.font, style.bold).stretch;
        if (needed <= width && fromUnits(logical.height) <= height) break;
    }
    return style.size;
}

} // namespace zumo
