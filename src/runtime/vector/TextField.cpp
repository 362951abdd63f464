/*
 * Shows a styled text in a box and lets the player edit it or press its links. Changes to text,
 * style or box go through restyled(), which drops the cached layout; layout() builds it again when
 * it is next asked for. Drawing, pointer hits and the caret all use that layout, shifted by
 * origin(). Carets and spans are byte offsets into UTF-8 text, so a caret may only stand where a
 * letter begins or at the end. Typing and erasing meet in edit(), which alone reports CHANGE.
 */
#include "runtime/vector/TextField.h"

#include "runtime/display/Batch.h"
#include "runtime/display/DisplayObject.h"
#include "runtime/display/Program.h"

#include <SDL_keycode.h>
#include <pango/pangocairo.h>

namespace zumo::vec {

namespace {

// The part of the free space that goes before the text.
double share(Align align) { return align == Align::start ? 0 : align == Align::center ? 0.5 : 1; }

// In UTF-8 the bytes after the first one of a letter have the form 10xxxxxx.
bool continues(char byte) { return (byte & 0xC0) == 0x80; }
// Start of the letter that ends at this offset; 0 stays 0. In "aé", which has three bytes, 3 leads
// to 1, since byte 2 only continues the letter.
std::size_t before(const std::string& text, std::size_t at) {
    while (at > 0 && continues(text[--at])) {
    }
    return at;
}
std::size_t after(const std::string& text, std::size_t at) {
    if (at < text.size()) ++at;
    while (at < text.size() && continues(text[at])) ++at;
    return at;
}

void addSpans(PangoLayout* layout, const std::vector<RichText::Span>& spans) {
    // The layout may already carry attributes from its style; they are copied and added to,
    // because setting a new list replaces the old one.
    auto* known = pango_layout_get_attributes(layout);
    auto* attributes = known ? pango_attr_list_copy(known) : pango_attr_list_new();
    for (auto& span : spans) {
        auto add = [&](PangoAttribute* attribute) {
            attribute->start_index = static_cast<guint>(span.from);
            attribute->end_index = static_cast<guint>(span.to);
            // The list takes over the attribute, so it is not freed here.
            pango_attr_list_insert(attributes, attribute);
        };
        if (span.bold) add(pango_attr_weight_new(PANGO_WEIGHT_BOLD));
        if (span.italic) add(pango_attr_style_new(PANGO_STYLE_ITALIC));
        if (span.underline) add(pango_attr_underline_new(PANGO_UNDERLINE_SINGLE));
        if (span.size) add(pango_attr_size_new_absolute(static_cast<int>(*span.size * PANGO_SCALE)));
        // Pango's channels have 16 bits: 255 * 257 is 65535. The colour is only read when the
        // lambda is called, which happens after the check below.
        auto channel = [&](int shift) { return static_cast<guint16>((*span.color >> shift & 0xFF) * 257); };
        if (span.color) add(pango_attr_foreground_new(channel(16), channel(8), channel(0)));
    }
    pango_layout_set_attributes(layout, attributes);
    // The layout holds its own reference by now; this gives up ours.
    pango_attr_list_unref(attributes);
}

} // namespace

TextField::TextField(double width, double height, std::string text, TextStyle style)
    : _content{std::move(text), {}}, _style(std::move(style)), _box{0, 0, width, height} {
    setMouseEnabled(false);
}

TextField::~TextField() = default;

// To be called after any change that affects the layout. The old layout must go first, because
// textWidth() and textHeight() below are to measure the new state.
void TextField::restyled() {
    _layout = nullptr;
    if (_autoSize) {
        double width = _wrap ? _box.width : textWidth(), grown = width - _box.width;
        _box = {0, 0, width, textHeight()};
        // Moves the field against its growth, through its matrix so that scale and rotation count.
        // A centred box that grows from 100 to 140 starts 20 further left, and its middle stays.
        Point start = matrix() * Point{-grown * share(*_autoSize), 0};
        setPosition(start.x, start.y);
    }
    changed();
}

void TextField::setContent(RichText content) {
    // Equal content leaves the caret where it is and costs no new layout.
    if (content.text == _content.text && content.spans == _content.spans) return;
    bool links = std::ranges::any_of(content.spans, [](auto& span) { return !span.link.empty(); });
    if (links) setMouseEnabled(true);
    _content = std::move(content);
    _caret = _content.text.size();
    restyled();
}

void TextField::setStyle(TextStyle style) {
    _style = std::move(style);
    restyled();
}
void TextField::setColor(Color color) {
    _style.color = color;
    restyled();
}
void TextField::setFontSize(double size) {
    _style.size = size;
    restyled();
}
void TextField::setBold(bool bold) {
    _style.bold = bold;
    restyled();
}
// The gradient is applied in paint(), so the layout can stay.
void TextField::setGradient(Gradient gradient) {
    _gradient = std::move(gradient);
    changed();
}
void TextField::setAlign(Align horizontal, Align vertical) {
    _style.align = horizontal;
    _vertical = vertical;
    restyled();
}
void TextField::setAutoSize(std::optional<Align> fixed) {
    _autoSize = fixed;
    restyled();
}
void TextField::setWrap(bool wrap) {
    _wrap = wrap;
    restyled();
}
void TextField::setFit(bool fit) {
    _fit = fit;
    restyled();
}
// The width is meant as seen after scaling: 200 at a scale of 2 makes a box of 100. At a scale of
// 0 the box keeps its width. With automatic size and no wrapping, restyled() replaces the width by
// that of the text.
void TextField::setWidth(double width) {
    if (scaleX() != 0) _box.width = width / std::abs(scaleX());
    restyled();
}
void TextField::setHeight(double height) {
    if (scaleY() != 0) _box.height = height / std::abs(scaleY());
    restyled();
}

// The reference holds only until the next restyled(). Fitting is left out with automatic size,
// where the box follows the text and not the other way round.
const TextLayout& TextField::layout() const {
    if (!_layout) {
        TextStyle style = _style;
        if (_fit && !_autoSize) style.size = fittingTextSize(_content.text, style, _box.width, _box.height, _wrap);
        _layout = std::make_unique<TextLayout>(_content.text, style, _wrap ? _box.width : 0);
        if (!_content.spans.empty()) {
            addSpans(_layout->pango(), _content.spans);
            // Bold or larger spans change the extents taken when the layout was made.
            _layout->measure();
        }
    }
    return *_layout;
}

double TextField::textWidth() const { return layout().bounds().width; }
double TextField::textHeight() const { return layout().height(); }

// Where the layout begins within the box. A text of 60 in a box of 100 starts at 0, 20 or 40; one
// that is larger than the box gets a negative start when centred or aligned to the end.
Point TextField::origin() const {
    return {(_box.width - layout().width()) * share(_style.align),
            (_box.height - layout().height()) * share(_vertical)};
}

Rectangle TextField::inkBounds() const {
    Rectangle ink = layout().ink();
    return {ink.x + origin().x, ink.y + origin().y, ink.width, ink.height};
}

void TextField::addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const {
    Rectangle own = matrix.boxOf(_box);
    box = box ? box->united(own) : own;
}

void TextField::paint(cairo_t* cairo) const {
    Point start = origin();
    cairo_save(cairo);
    cairo_translate(cairo, start.x, start.y);
    if (_gradient.empty()) {
        layout().draw(cairo);
    } else {
        // The gradient spans the ink, not the box, so places 0 and 1 fall on the upper and lower
        // edge of the visible letters.
        Rectangle ink = layout().ink();
        auto* colors = cairo_pattern_create_linear(0, ink.y, 0, ink.bottom());
        for (auto [place, color] : _gradient)
            cairo_pattern_add_color_stop_rgb(colors, place, (color >> 16 & 0xFF) / 255.0, (color >> 8 & 0xFF) / 255.0,
                                             (color & 0xFF) / 255.0);
        layout().draw(cairo, colors);
        cairo_pattern_destroy(colors);
    }
    cairo_restore(cairo);
}

void TextField::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    // The selection is filled before the text and so lies behind it; the caret comes last and lies
    // on top.
    if (_focused && _isSelected) {
        constexpr Color blue = 0x4A90E2;
        Rectangle lines = layout().bounds();
        batch.fill(toScreen, {origin().x + lines.x, origin().y + lines.y, lines.width, lines.height},
                   packColor(blue, 0.7 * alpha));
    }
    drawPicture(batch, toScreen, alpha);
    // The caret is lit for the first half of each second.
    if (!_focused || _isSelected || _blink > 0.5) return;
    Rectangle caret = layout().caret(_caret);
    caret.x += origin().x;
    caret.y += origin().y;
    caret.width = std::max(1.0, _style.size / 16);
    batch.fill(toScreen, caret, packColor(_style.color, alpha));
}

void TextField::enterFrame(FrameEvent& event) {
    _blink = std::fmod(_blink + event.seconds, 1);
    DisplayObject::enterFrame(event);
}

bool TextField::wantsHand() const {
    return std::ranges::any_of(_content.spans, [](auto& span) { return !span.link.empty(); });
}

void TextField::setInput(int longest) {
    _longest = std::max(longest, 0);
    setMouseEnabled(isInput());
}

// Does nothing visible for an empty text or one that takes no input. The caret goes to the end,
// which key() relies on.
void TextField::selectAll() {
    _caret = _content.text.size();
    _isSelected = isInput() && _caret > 0;
}

void TextField::focused(bool focused) {
    _blink = 0;
    _isSelected = false;
    // Reports only a real change, and after the state is set, so listeners find the new focus.
    if (std::exchange(_focused, focused) != focused) dispatch(focused ? FOCUS_IN : FOCUS_OUT);
}

void TextField::pressed(Point local) {
    auto letter = layout().letterAt(local - origin());
    _isSelected = false;
    // A press beside the letters puts the caret at the end.
    if (isInput()) _caret = letter.value_or(_content.text.size());
    if (!letter) return;
    for (auto& span : _content.spans)
        if (!span.link.empty() && *letter >= span.from && *letter < span.to) {
            std::string link = span.link; // what hears of it may set a new text
            dispatch<LinkEvent>(LINK, link);
            // Must leave the loop here: a listener may have replaced the spans it runs over.
            return;
        }
}

// Inserts letter by letter until the limit, counting letters and not bytes. With a limit of 5 and
// 4 letters present, "abc" adds only "a". A selected text is replaced, so counting starts from
// nothing.
void TextField::typed(std::string_view text) {
    std::string all = _isSelected ? "" : _content.text;
    std::size_t caret = _isSelected ? 0 : _caret;
    auto letters = std::ranges::count_if(all, [](char c) { return !continues(c); });
    for (std::size_t i = 0; i < text.size();) {
        std::size_t end = i + 1;
        while (end < text.size() && continues(text[end])) ++end;
        if (letters++ >= _longest) break;
        all.insert(caret, text.substr(i, end - i));
        caret += end - i;
        i = end;
    }
    edit(std::move(all), caret);
}

void TextField::edit(std::string text, std::size_t caret) {
    _isSelected = false;
    const bool isNew = text != _content.text;
    setText(std::move(text));
    // Set after setText(), which puts the caret at the end when the content changes.
    _caret = caret;
    if (isNew) dispatch(CHANGE);
}

void TextField::key(int code) {
    _blink = 0;
    if (code == KeyEvent::SELECT_ALL) return selectAll();
    std::string all = _content.text;
    std::size_t from = _caret, to = _caret;
    const bool wasSelected = std::exchange(_isSelected, false);
    switch (code) {
    case SDLK_LEFT: _caret = wasSelected ? 0 : before(all, _caret); return;
    case SDLK_RIGHT: _caret = after(all, _caret); return;
    case SDLK_HOME: _caret = 0; return;
    case SDLK_END: _caret = all.size(); return;
    case SDLK_BACKSPACE: from = before(all, _caret); break;
    case SDLK_DELETE: to = after(all, _caret); break;
    // Keeps the selection, so that typed() can replace it.
    default: _isSelected = wasSelected; return; // the letter of this key comes by itself
    }
    // With a selection the caret is at the end, so erasing from 0 takes the whole text for either
    // key.
    if (wasSelected) from = 0;
    all.erase(from, to - from);
    edit(std::move(all), from);
}

} // namespace zumo::vec
