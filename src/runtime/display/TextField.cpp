/*
 * Shows a text in a box by painting it into a texture and handing that texture to the batch.
 * Setters store a value and mark what it makes stale: the placement is worked out again on demand,
 * and a density of 0 makes the next draw paint anew. Painting takes its text size and origin from
 * the placement, so the picture lies where the measured bounds say.
 */
#include "runtime/display/TextField.h"

#include <cairo.h>

namespace zumo {

namespace {
double shift(Align align, double room) { return align == Align::start ? 0 : align == Align::center ? room / 2 : room; }

/// Pictures of texts are not painted larger than this.
constexpr double largestSide = 4000;

bool same(double scale, double other) { return std::abs(scale - other) < 1e-6; }
} // namespace

TextField::TextField(double width, double height, std::string text, TextStyle style)
    : _text(std::move(text)), _style(std::move(style)), _box{0, 0, width, height} {}

void TextField::changed() {
    _placed.reset();
    _density = 0;
}

void TextField::setText(std::string text) {
    if (text == _text) return;
    _text = std::move(text);
    changed();
}

void TextField::setStyle(TextStyle style) {
    _style = std::move(style);
    changed();
}

// A tinted picture is white and gets its colour in draw(), so it can stay. With an outline or
// emoji the colour is painted in, and the picture must be made again.
void TextField::setColor(Color color) {
    _style.color = color;
    if (!_tinted) _density = 0;
}

void TextField::setFontSize(double size) {
    _style.size = size;
    changed();
}

void TextField::setAlign(Align horizontal, Align vertical) {
    _style.align = horizontal;
    _vertical = vertical;
    changed();
}

void TextField::setBold(bool bold) {
    _style.bold = bold;
    changed();
}

void TextField::setFont(std::string font) {
    _style.font = std::move(font);
    changed();
}

void TextField::setWrap(bool wrap) {
    _wrap = wrap;
    changed();
}

void TextField::setAutoFit(bool fit) {
    _autoFit = fit;
    changed();
}

const TextField::Placed& TextField::placed() const {
    if (!_placed) {
        TextStyle style = _style;
        if (_autoFit) style.size = fittingTextSize(_text, style, _box.width, _box.height, _wrap);
        TextLayout layout(_text, style, _wrap ? _box.width : 0);
        // When wrapping, the layout is as wide as the box and the horizontal shift is 0. Otherwise
        // the whole block moves: a text 120 wide, centred in a box of 200, starts at 40.
        Point origin{shift(style.align, _box.width - layout.width()), shift(_vertical, _box.height - layout.height())};
        auto moved = [&](Rectangle box) {
            return Rectangle{box.x + origin.x, box.y + origin.y, box.width, box.height};
        };
        _placed = Placed{moved(layout.bounds()), moved(layout.ink()), origin, style.size};
    }
    return *_placed;
}

Rectangle TextField::textBounds() const { return placed().bounds; }

/// Whether the picture will do at this scale. While the field grows or shrinks it is not painted again for every step.
bool TextField::fits(double scale) {
    // Settled means two calls in a row with one scale, so the last scale is noted before any
    // return. A picture painted at 1 serves a growing field until 1.5; if the field stops at 1.4,
    // the second draw there repaints it.
    bool settled = scale == std::exchange(_lastScale, scale);
    if (_density == 0) return false;
    return settled ? same(scale, _density) : scale < _density * 1.5 && scale > _density * 0.4;
}

void TextField::paint(double scale) {
    // Set before the early return, so that a text without ink is not tried again at every draw. It
    // is the scale asked for, not the capped density below, because fits() compares it with the
    // scale.
    _density = scale;
    _picture = nullptr;
    auto& place = placed();
    if (place.ink.empty()) return;
    double density = std::min(scale, largestSide / std::max(place.ink.width, place.ink.height));
    TextStyle style = _style;
    style.size = place.size;
    TextLayout layout(_text, style, _wrap ? _box.width : 0);
    _tinted = style.outlineWidth == 0 && !layout.hasEmoji();

    // Whole pixels around the ink, with room for the soft edges.
    double left = std::floor(place.ink.x * density) - 1, top = std::floor(place.ink.y * density) - 1;
    double right = std::ceil(place.ink.right() * density) + 1, bottom = std::ceil(place.ink.bottom() * density) + 1;
    _pictureBox = {left / density, top / density, (right - left) / density, (bottom - top) / density};
    Bitmap bitmap(int(right - left), int(bottom - top));
    bitmap.paint([&](cairo_t* cairo) {
        cairo_scale(cairo, density, density);
        cairo_translate(cairo, place.origin.x - _pictureBox.x, place.origin.y - _pictureBox.y);
        layout.draw(cairo, _tinted ? 0xFFFFFF : style.color);
    });
    _picture = Texture::packed(bitmap, density);
}

void TextField::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    double scale = toScreen.scale();
    if (scale > 0 && !fits(scale)) paint(scale);
    if (_picture) {
        Matrix place = toScreen;
        // The picture's box begins on a whole pixel, so without rotation, skew or mirroring only
        // the offset needs rounding.
        if (place.b == 0 && place.c == 0 && same(place.a, _density) && same(place.d, _density)) {
            // Pixel on pixel, the letters are as sharp as they were painted.
            place.tx = std::round(place.tx);
            place.ty = std::round(place.ty);
        }
        batch.add(*_picture, place, _pictureBox, packColor(_tinted ? _style.color : 0xFFFFFF, alpha));
    }
    if (_border) {
        // One screen pixel in units, 0.5 at scale 2. The lower limit avoids a division by zero.
        double line = 1 / std::max(scale, 0.01);
        auto color = packColor(_style.color, alpha);
        batch.fill(toScreen, {0, 0, _box.width, line}, color);
        batch.fill(toScreen, {0, _box.height - line, _box.width, line}, color);
        batch.fill(toScreen, {0, 0, line, _box.height}, color);
        batch.fill(toScreen, {_box.width - line, 0, line, _box.height}, color);
    }
}

} // namespace zumo
