/*
 * Figures drawn by code, and pictures, as leaves of the display tree. A shape keeps its figures in
 * drawing order, and drawing, painting, bounds and hit tests all walk that list. On screen,
 * upright plain rectangles go straight to the batch, while anything else takes the way through a
 * picture; paint() draws the same figures with cairo. Rectangles, discs and lines share one
 * record, told apart by the radius and the optional line.
 */
#include "runtime/vector/Shape.h"

#include "runtime/display/Batch.h"
#include "runtime/vector/Picture.h"

#include <cairo.h>

#include <numbers>

namespace zumo::vec {

namespace {

// The radius is cut to half the shorter side, so that arcs never overlap. A disc is a square box
// whose radius is exactly that half, which makes the four arcs a full circle.
void roundedPath(cairo_t* cairo, const Rectangle& box, double radius) {
    constexpr double quarter = std::numbers::pi / 2;
    radius = std::min({radius, box.width / 2, box.height / 2});
    // Keeps cairo from joining the first arc to a point left over from an earlier path.
    cairo_new_sub_path(cairo);
    cairo_arc(cairo, box.right() - radius, box.y + radius, radius, -quarter, 0);
    cairo_arc(cairo, box.right() - radius, box.bottom() - radius, radius, 0, quarter);
    cairo_arc(cairo, box.x + radius, box.bottom() - radius, radius, quarter, 2 * quarter);
    cairo_arc(cairo, box.x + radius, box.y + radius, radius, 2 * quarter, 3 * quarter);
    cairo_close_path(cairo);
}

// Distance from p to the nearest point of the line between both ends. For p (5, 3) and a line from
// (0, 0) to (4, 0) the share is 20 / 16, cut to 1, so the end (4, 0) counts. A line without length
// is treated as a point.
double distance(Point p, Point from, Point to) {
    Point along = to - from, way = p - from;
    double length = along.x * along.x + along.y * along.y;
    double share = length > 0 ? std::clamp((way.x * along.x + way.y * along.y) / length, 0.0, 1.0) : 0;
    return (way - along * share).length();
}

// An empty box takes the first rectangle as it is; starting from a zero rectangle would pull the
// origin into the bounds.
void grow(std::optional<Rectangle>& box, const Rectangle& by) { box = box ? box->united(by) : by; }

} // namespace

Shape& Shape::add(const Figure& figure) {
    _figures.push_back(figure);
    changed();
    return *this;
}

Shape& Shape::addRectangle(const Rectangle& rectangle, Color color, double alpha, double cornerRadius) {
    return add({rectangle, cornerRadius, color, alpha, std::nullopt});
}

Shape& Shape::addDisc(Point center, double radius, Color color, double alpha) {
    return add({{center.x - radius, center.y - radius, 2 * radius, 2 * radius}, radius, color, alpha, std::nullopt});
}

// The box has to hold the round ends as well, because bounds are taken from it and not from the
// line.
Shape& Shape::addLine(Point from, Point to, double thickness, Color color, double alpha) {
    Rectangle box{std::min(from.x, to.x), std::min(from.y, to.y), std::abs(to.x - from.x), std::abs(to.y - from.y)};
    return add({box.grown(thickness / 2), thickness / 2, color, alpha, std::pair(from, to)});
}

void Shape::clear() {
    _figures.clear();
    changed();
}

// Alpha plays no part here, so a fully transparent figure can still be touched.
bool Shape::covers(Point p) const {
    return std::ranges::any_of(_figures, [&](const Figure& figure) {
        if (figure.line) return distance(p, figure.line->first, figure.line->second) <= figure.radius;
        if (!figure.box.contains(p)) return false;
        // In a corner, the distance to the middle of its arc counts.
        double radius = std::min({figure.radius, figure.box.width / 2, figure.box.height / 2});
        // The box without its rounded rim. With a box of 20 by 10 at the origin and radius 4 it
        // runs from (4, 4) to (16, 6). The point (1, 1) is about 4.24 from (4, 4) and so lies
        // outside the rounded corner.
        Rectangle core = figure.box.grown(-radius);
        Point nearest{std::clamp(p.x, core.x, core.right()), std::clamp(p.y, core.y, core.bottom())};
        return radius == 0 || (p - nearest).length() <= radius;
    });
}

void Shape::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    // Plain rectangles can be as large as the screen and need no picture.
    bool plain = toScreen.b == 0 && toScreen.c == 0 &&
                 std::ranges::all_of(_figures, [](auto& figure) { return figure.radius == 0 && !figure.line; });
    if (!plain) return drawPicture(batch, toScreen, alpha);
    for (auto& figure : _figures)
        if (figure.alpha > 0) batch.fill(toScreen, figure.box, packColor(figure.color, figure.alpha * alpha));
}

void Shape::paint(cairo_t* cairo) const {
    for (auto& figure : _figures) {
        cairo_set_source_rgba(cairo, (figure.color >> 16 & 0xFF) / 255.0, (figure.color >> 8 & 0xFF) / 255.0,
                              (figure.color & 0xFF) / 255.0, figure.alpha);
        // Half the thickness is stored, and the round caps match the hit test, which measures the
        // distance to the ends.
        if (figure.line) {
            cairo_set_line_width(cairo, 2 * figure.radius);
            cairo_set_line_cap(cairo, CAIRO_LINE_CAP_ROUND);
            cairo_move_to(cairo, figure.line->first.x, figure.line->first.y);
            cairo_line_to(cairo, figure.line->second.x, figure.line->second.y);
            cairo_stroke(cairo);
        } else {
            roundedPath(cairo, figure.box, figure.radius);
            cairo_fill(cairo);
        }
    }
}

void Shape::addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const {
    for (auto& figure : _figures) grow(box, matrix.boxOf(figure.box));
}

// Only a single square-cornered figure qualifies. Its colour and alpha are not looked at.
std::optional<Rectangle> Shape::plainRectangle() const {
    if (_figures.size() != 1 || _figures[0].radius > 0 || _figures[0].line) return std::nullopt;
    return _figures[0].box;
}

// Members are set up in the order of their declaration: `_bitmap` must stay first, since the
// texture and the box are made from it after the move.
Image::Image(Bitmap bitmap, bool smooth)
    : _bitmap(std::move(bitmap)),
      _texture(Texture::packed(_bitmap)),
      _box{0, 0, double(_bitmap.width), double(_bitmap.height)},
      _smooth(smooth) {}

Image::Image(Ref<Texture> texture)
    : _texture(std::move(texture)), _box{0, 0, _texture->width(), _texture->height()}, _smooth(true) {}

bool Image::covers(Point p) const { return _box.contains(p); }

void Image::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    batch.add(*_texture, toScreen, _box, packColor(0xFFFFFF, alpha), _smooth);
}

// An image made from a texture has no pixels here and paints nothing.
void Image::paint(cairo_t* cairo) const {
    if (_bitmap.width > 0) drawBitmap(cairo, _bitmap, {}, 1, 1, _smooth);
}

void Image::addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const { grow(box, matrix.boxOf(_box)); }

} // namespace zumo::vec
