#include "runtime/vector/Drawing.h"

#include "runtime/core/Log.h"
#include "runtime/vector/Picture.h"

#include <librsvg/rsvg.h>

namespace zumo::vec {

namespace {

RsvgHandle* parse(const std::string& svg) {
    GError* error = nullptr;
    auto* handle =
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), static_cast<gsize>(svg.size()), &error);
    if (!handle) {
        std::string message = error->message;
        g_error_free(error);
        throw std::runtime_error(message);
    }
    rsvg_handle_set_dpi(handle, 96);
    return handle;
}

} // namespace

DrawingFile::DrawingFile(std::string svg, double width, double height, double blur)
    : _svg(std::move(svg)), _width(width), _height(height), _blur(blur), _handle(parse(_svg)) {}

DrawingFile::~DrawingFile() {
    g_object_unref(_handle);
    if (_opaque) g_object_unref(_opaque);
}

Rectangle DrawingFile::bounds(const std::string& part) const {
    RsvgRectangle viewport{0, 0, _width, _height}, ink{};
    rsvg_handle_get_geometry_for_layer(_handle, ("#" + part).c_str(), &viewport, &ink, nullptr, nullptr);
    return {ink.x, ink.y, ink.width, ink.height};
}

void DrawingFile::paint(RsvgHandle* handle, cairo_t* cairo, const std::string& part) const {
    RsvgRectangle viewport{0, 0, _width, _height};
    GError* error = nullptr;
    if (rsvg_handle_render_layer(handle, cairo, ("#" + part).c_str(), &viewport, &error)) return;
    log::error("Art", "a drawing cannot be painted: {}", error->message);
    g_error_free(error);
}

void DrawingFile::paint(cairo_t* cairo, const std::string& part) const { paint(_handle, cairo, part); }

void DrawingFile::paintShape(cairo_t* cairo, const std::string& part) const {
    if (!_opaque) {
        constexpr std::string_view style = "* { opacity: 1 !important; fill-opacity: 1 !important; stroke-opacity: 1 "
                                           "!important; stop-opacity: 1 !important; filter: none !important }";
        _opaque = parse(_svg);
        rsvg_handle_set_stylesheet(_opaque, reinterpret_cast<const guint8*>(style.data()), style.size(), nullptr);
    }
    paint(_opaque, cairo, part);
}

DrawingPart::DrawingPart(Ref<DrawingFile> file, std::string id, bool soft, std::optional<Rectangle> plain)
    : _file(std::move(file)), _id(std::move(id)), _bounds(_file->bounds(_id)), _plain(plain) {
    _ink = soft && !_bounds.empty() ? _bounds.grown(_file->blur()) : _bounds;
}

bool DrawingPart::covers(Point point) const {
    if (!_bounds.contains(point)) return false;
    if (_plain) return true;
    if (_shape.empty()) {
        // One pixel a unit is enough for a finger; of large drawings even less.
        _shapeDensity = std::min(1.0, 512 / std::max(_bounds.width, _bounds.height));
        _shape = Bitmap(static_cast<int>(_bounds.width * _shapeDensity) + 1,
                        static_cast<int>(_bounds.height * _shapeDensity) + 1);
        _shape.paint([&](cairo_t* cairo) {
            cairo_scale(cairo, _shapeDensity, _shapeDensity);
            cairo_translate(cairo, -_bounds.x, -_bounds.y);
            _file->paintShape(cairo, _id);
        });
    }
    auto x = static_cast<std::size_t>((point.x - _bounds.x) * _shapeDensity);
    auto y = static_cast<std::size_t>((point.y - _bounds.y) * _shapeDensity);
    return _shape.pixels[y * std::size_t(_shape.width) + x] >> 24 > 64;
}

Ref<Picture> DrawingPart::picture(double densityX, double densityY) const {
    for (auto& known : _pictures)
        if (std::abs(known->densityX / densityX - 1) < 0.01 && std::abs(known->densityY / densityY - 1) < 0.01)
            return known;
    auto picture =
        make<Picture>(PaintedBox(_ink, densityX, densityY, [&](cairo_t* cairo) { paint(cairo); }), densityX, densityY);
    // The newest two: a clip that is shown at two sizes at once is rare, three are not worth the memory.
    if (_pictures.size() == 2) _pictures.erase(_pictures.begin());
    _pictures.push_back(picture);
    return picture;
}

void Drawing::addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const {
    if (_part->bounds().empty()) return;
    Rectangle own = matrix.boxOf(_part->bounds());
    box = box ? box->united(own) : own;
}

Ref<Picture> Drawing::makePicture(double densityX, double densityY) const {
    if (mask() || !filters().empty()) return DisplayObject::makePicture(densityX, densityY);
    return _part->ink().empty() ? nullptr : _part->picture(densityX, densityY);
}

} // namespace zumo::vec
