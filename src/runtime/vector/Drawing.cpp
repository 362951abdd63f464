/*
 * Renders the parts of an SVG drawing with librsvg and keeps what is costly to make. A DrawingFile
 * holds two parsed forms, one for painting and one for measuring and touching. A DrawingPart
 * measures itself once when it is made, then hands out pictures and silhouettes that it holds only
 * by weak references, so they last as long as someone uses them. Drawing puts a part into the
 * display tree and passes the questions of painting, size and touch on to it.
 */
#include "runtime/vector/Drawing.h"

#include "runtime/core/Log.h"
#include "runtime/vector/Picture.h"

#include <cairo.h>
#include <librsvg/rsvg.h>

namespace zumo::vec {

namespace {

RsvgHandle* parse(const std::string& svg) {
    GError* error = nullptr;
    auto* handle =
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), static_cast<gsize>(svg.size()), &error);
    if (!handle) {
        // The message is copied first, since freeing the error frees its text too.
        std::string message = error->message;
        g_error_free(error);
        throw std::runtime_error(message);
    }
    rsvg_handle_set_dpi(handle, 96);
    return handle;
}

} // namespace

DrawingFile::DrawingFile(const std::string& svg, const std::string& shapes, double width, double height)
    : _width(width), _height(height), _drawing(parse(svg)), _shapes(parse(shapes)) {
    // The !important rules win over opacities set in the file, so a faint shape is measured and
    // touched like a solid one.
    constexpr std::string_view style = "* { opacity: 1 !important; fill-opacity: 1 !important; stroke-opacity: 1 "
                                       "!important; stop-opacity: 1 !important; filter: none !important }";
    rsvg_handle_set_stylesheet(_shapes, reinterpret_cast<const guint8*>(style.data()), style.size(), nullptr);
}

DrawingFile::~DrawingFile() {
    g_object_unref(_drawing);
    g_object_unref(_shapes);
}

Rectangle DrawingFile::bounds(const std::string& part) const {
    // Measuring runs the filters too: the shapes have none.
    // The ink knows strokes but no embedded pictures, the logical extents know pictures but no strokes.
    RsvgRectangle viewport{0, 0, _width, _height}, ink{}, logical{};
    rsvg_handle_get_geometry_for_layer(_shapes, ("#" + part).c_str(), &viewport, &ink, &logical, nullptr);
    const Rectangle drawn{ink.x, ink.y, ink.width, ink.height};
    const Rectangle placed{logical.x, logical.y, logical.width, logical.height};
    return drawn.empty() ? placed : placed.empty() ? drawn : drawn.united(placed);
}

void DrawingFile::paint(RsvgHandle* handle, cairo_t* cairo, const std::string& part) const {
    RsvgRectangle viewport{0, 0, _width, _height};
    GError* error = nullptr;
    if (rsvg_handle_render_layer(handle, cairo, ("#" + part).c_str(), &viewport, &error)) return;
    log::error("Art", "a drawing cannot be painted: {}", error->message);
    g_error_free(error);
}

// The bounds are measured from _file and _id, so these must stay declared before them. An empty
// part keeps an empty ink box whatever the reach, which makePicture() takes as nothing to show.
DrawingPart::DrawingPart(Ref<DrawingFile> file, std::string id, Softness softness, std::optional<Rectangle> plain)
    : _file(std::move(file)),
      _id(std::move(id)),
      _bounds(_file->bounds(_id)),
      _ink(_bounds.empty() ? _bounds : _bounds.grown(softness.reach)),
      _blur(softness.blur),
      _plain(plain) {}

Ref<Silhouette> DrawingPart::silhouette() const {
    if (auto known = _silhouette.lock()) return known;
    auto made = make<Silhouette>();
    // One pixel a unit is enough for a finger; of large drawings even less.
    made->density = std::min(1.0, 512 / std::max(_bounds.width, _bounds.height));
    // The extra pixel leaves room for points on the far edge: 1024 units give density 0.5 and 513
    // pixels, and the edge falls on index 512.
    made->bitmap = Bitmap(static_cast<int>(_bounds.width * made->density) + 1,
                          static_cast<int>(_bounds.height * made->density) + 1);
    made->bitmap.paint([&](cairo_t* cairo) {
        cairo_scale(cairo, made->density, made->density);
        cairo_translate(cairo, -_bounds.x, -_bounds.y);
        _file->paintShape(cairo, _id);
    });
    _silhouette = Weak<Silhouette>(made);
    return made;
}

PaintedBox DrawingPart::painted(double densityX, double densityY) const {
    // What is blurred all over looks the same from few pixels, and takes a fraction of the time.
    double enough = _blur > 0 ? 3 / _blur : std::numeric_limits<double>::infinity();
    // With a deviation of 6, at most 0.5 pixels a unit are asked for. The blur below must
    // therefore use the box's own densities, not the arguments.
    PaintedBox box(_ink, std::min(densityX, enough), std::min(densityY, enough),
                   [&](cairo_t* cairo) { _file->paint(cairo, _id); });
    // Three rounds of this width come close to the bell curve.
    if (_blur > 0) apply(Blur{1.9 * _blur, 1.9 * _blur, 3}, box.bitmap, box.densityX, box.densityY);
    return box;
}

void DrawingPart::paint(cairo_t* cairo) const {
    if (_blur == 0) return _file->paint(cairo, _id);
    cairo_matrix_t device;
    cairo_get_matrix(cairo, &device);
    // The lengths of the transformed axes are the pixels for a unit, also when turned: a quarter
    // turn at scale 2 has xx = 0 and yx = 2, which gives 2.
    painted(std::hypot(device.xx, device.yx), std::hypot(device.xy, device.yy)).draw(cairo);
}

Ref<Picture> DrawingPart::picture(double densityX, double densityY) const {
    // Has to come first: the loop reads what lock() returns without testing it.
    std::erase_if(_pictures, [](auto& known) { return !known; });
    // Densities within one percent share a picture: 2.01 serves a request for 2, 2.03 does not.
    for (auto& shown : _pictures)
        if (auto known = shown.lock();
            std::abs(known->densityX / densityX - 1) < 0.01 && std::abs(known->densityY / densityY - 1) < 0.01)
            return known;
    auto picture = make<Picture>(painted(densityX, densityY), densityX, densityY);
    _pictures.emplace_back(picture);
    return picture;
}

bool Drawing::covers(Point local) const {
    auto& bounds = _part->bounds();
    // This also keeps the indices below from going negative, as they are counted from the corner
    // of the bounds.
    if (!bounds.contains(local)) return false;
    if (_part->plain()) return true;
    if (!_silhouette) _silhouette = _part->silhouette();
    auto& bitmap = _silhouette->bitmap;
    double density = _silhouette->density;
    auto x = static_cast<std::size_t>((local.x - bounds.x) * density);
    auto y = static_cast<std::size_t>((local.y - bounds.y) * density);
    return bitmap.pixels[y * std::size_t(bitmap.width) + x] >> 24 > 64;
}

void Drawing::addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const {
    if (_part->bounds().empty()) return;
    Rectangle own = matrix.boxOf(_part->bounds());
    box = box ? box->united(own) : own;
}

Ref<Picture> Drawing::makePicture(double densityX, double densityY) const {
    // A mask or filters belong to this one showing, so its picture must not be one that the part
    // shares.
    if (mask() || !filters().empty()) return DisplayObject::makePicture(densityX, densityY);
    return _part->ink().empty() ? nullptr : _part->picture(densityX, densityY);
}

} // namespace zumo::vec
