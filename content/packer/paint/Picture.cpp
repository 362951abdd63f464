/*
 * Keeps pictures as cairo image surfaces, draws on them through Pen and encodes them as WebP or
 * JPEG. A new picture tells its surface the scale, so drawing is done in design units while row()
 * reaches the raw premultiplied pixels. Cutting, cloning and resizing paint the old picture onto a
 * new one; turning and encoding go through the pixels directly. Gradients, the reading of colours
 * and the random numbers for painters are here as well.
 */
#include "content/packer/paint/Picture.h"

#include <jpeglib.h>
#include <webp/encode.h>

#include <span>
#include <stdexcept>

namespace zumo::paint {

namespace {
// Takes over the caller's reference to the pattern; the last copy of the result destroys it.
Pattern stopped(cairo_pattern_t* pattern, const std::vector<Stop>& stops) {
    for (auto& [at, c] : stops) cairo_pattern_add_color_stop_rgba(pattern, at, c.r, c.g, c.b, c.a);
    return {pattern, cairo_pattern_destroy};
}

// Undoes the premultiplying, rounded to the nearest: channel 64 at alpha 128 gives (16320 + 64) /
// 128 = 128. Alpha 0 has no colour to recover, and the limit of 255 catches channels above their
// alpha.
std::uint32_t straight(std::uint32_t channel, std::uint32_t alpha) {
    return alpha == 0 ? 0 : std::min<std::uint32_t>(255, (channel * 255 + alpha / 2) / alpha);
}
} // namespace

bool Colour::parse(std::string_view text, Colour& into) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
    std::uint32_t value = 0;
    for (char c : text.substr(1)) {
        // `| 32` turns capital letters into small ones, so both are accepted.
        const int digit = c >= '0' && c <= '9'                 ? c - '0'
                          : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10
                                                               : -1;
        if (digit < 0) return false;
        value = value * 16 + static_cast<std::uint32_t>(digit);
    }
    // With eight digits the last two are the alpha: "#ff000080" gives red at 128 / 255. `into` is
    // untouched when parsing fails.
    into = text.size() == 7 ? Colour(value) : Colour(value >> 8, (value & 255) / 255.0);
    return true;
}

Pattern linear(double x0, double y0, double x1, double y1, const std::vector<Stop>& stops) {
    return stopped(cairo_pattern_create_linear(x0, y0, x1, y1), stops);
}

Pattern radial(double x, double y, double radius, const std::vector<Stop>& stops) {
    return stopped(cairo_pattern_create_radial(x, y, 0, x, y, radius), stops);
}

Picture::Picture(double width, double height, double scale) : _width(width), _height(height), _scale(scale) {
    // Rounded to whole pixels and at least 1, so columns() may differ slightly from width times
    // scale.
    const auto pixels = [&](double units) { return std::max(1, static_cast<int>(std::lround(units * scale))); };
    _surface = {cairo_image_surface_create(CAIRO_FORMAT_ARGB32, pixels(width), pixels(height)), cairo_surface_destroy};
    // On failure cairo returns a surface in an error state, not null, so the status has to be
    // asked.
    if (cairo_surface_status(_surface.get()) != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("a picture is too large");
    cairo_surface_set_device_scale(_surface.get(), scale, scale);
}

int Picture::columns() const { return cairo_image_surface_get_width(_surface.get()); }
int Picture::rows() const { return cairo_image_surface_get_height(_surface.get()); }

std::uint32_t* Picture::row(int y) {
    // Finishes pending drawing before the pixels are touched. Copies of a picture share them, so
    // writing here changes all copies.
    cairo_surface_flush(_surface.get());
    cairo_surface_mark_dirty(_surface.get());
    // as_const picks the other overload; without it this one would call itself forever.
    return const_cast<std::uint32_t*>(std::as_const(*this).row(y));
}

const std::uint32_t* Picture::row(int y) const {
    // The stride counts bytes and may exceed four a pixel, so it is added before the cast.
    return reinterpret_cast<const std::uint32_t*>(cairo_image_surface_get_data(_surface.get()) +
                                                  static_cast<std::ptrdiff_t>(y) *
                                                      cairo_image_surface_get_stride(_surface.get()));
}

Picture Picture::clone() const { return cut(0, 0, _width, _height); }

Picture Picture::cut(double x, double y, double width, double height) const {
    Picture part(width, height, _scale);
    Pen pen(part);
    // SOURCE copies the alpha as it is instead of blending. What lies outside the old picture
    // stays transparent.
    pen.draw(*this, -x, -y, 1, CAIRO_OPERATOR_SOURCE);
    return part;
}

Picture Picture::turnedLeft() const {
    Picture turned(_height, _width, _scale);
    const int w = columns(), h = rows();
    for (int y = 0; y < turned.rows(); ++y) {
        auto to = turned.row(y);
        // Row y is read from column w - 1 - y, top to bottom, so the upper right corner becomes
        // the upper left. The limits keep both indices inside the source.
        for (int x = 0; x < std::min(turned.columns(), h); ++x) to[x] = row(x)[std::max(0, w - 1 - y)];
    }
    return turned;
}

Picture Picture::resized(double width, double height) const {
    Picture other(width, height, _scale);
    Pen pen(other);
    // The scale must be set before the source, which is fixed to the transformation in force when
    // it is set. The filter belongs to that source and so comes after it.
    cairo_scale(pen, width / _width, height / _height);
    cairo_set_source_surface(pen, surface(), 0, 0);
    cairo_pattern_set_filter(cairo_get_source(pen), CAIRO_FILTER_BEST);
    cairo_paint(pen);
    return other;
}

std::vector<std::uint8_t> Picture::webp() const {
    std::vector<std::uint32_t> pixels;
    pixels.reserve(static_cast<std::size_t>(columns()) * static_cast<std::size_t>(rows()));
    for (int y = 0; y < rows(); ++y)
        for (auto p : std::span(row(y), static_cast<std::size_t>(columns()))) {
            // WebP wants colours that are not premultiplied.
            const auto a = p >> 24;
            pixels.push_back(a << 24 | straight(p >> 16 & 255, a) << 16 | straight(p >> 8 & 255, a) << 8 |
                             straight(p & 255, a));
        }

    WebPConfig config;
    WebPPicture picture;
    WebPMemoryWriter writer;
    if (!WebPConfigPreset(&config, WEBP_PRESET_DRAWING, 90) || !WebPPictureInit(&picture))
        throw std::runtime_error("another version of the WebP library");
    config.method = 1; // hardly larger than what takes twice as long
    picture.use_argb = 1;
    picture.width = columns(), picture.height = rows();
    // The encoder only borrows `pixels`, which must live until it is done; the stride counts
    // pixels here, not bytes.
    picture.argb = pixels.data(), picture.argb_stride = columns();
    WebPMemoryWriterInit(&writer);
    picture.writer = WebPMemoryWrite, picture.custom_ptr = &writer;
    const bool written = WebPEncode(&config, &picture);
    // The bytes are copied before the writer is cleared, and a failure is thrown only after both
    // objects are released.
    std::vector<std::uint8_t> bytes(writer.mem, writer.mem + writer.size);
    WebPMemoryWriterClear(&writer);
    WebPPictureFree(&picture);
    if (!written) throw std::runtime_error("a picture cannot be written");
    return bytes;
}

std::vector<std::uint8_t> Picture::jpeg(int quality) const {
    jpeg_compress_struct job;
    jpeg_error_mgr errors;
    job.err = jpeg_std_error(&errors);
    // The library's own handler would end the program, and a replacement must not return.
    errors.error_exit = [](j_common_ptr) { throw std::runtime_error("a picture cannot be written"); };
    jpeg_create_compress(&job);
    unsigned char* data = nullptr;
    unsigned long size = 0;
    // With no buffer given, the library allocates one and enlarges it as needed. `data` and `size`
    // are final only after jpeg_finish_compress(), and freeing the buffer is left to us.
    jpeg_mem_dest(&job, &data, &size);
    job.image_width = static_cast<JDIMENSION>(columns());
    job.image_height = static_cast<JDIMENSION>(rows());
    job.input_components = 3;
    job.in_color_space = JCS_RGB;
    jpeg_set_defaults(&job);
    jpeg_set_quality(&job, quality, TRUE);
    jpeg_start_compress(&job, TRUE);
    std::vector<std::uint8_t> line(static_cast<std::size_t>(columns()) * 3);
    for (int y = 0; y < rows(); ++y) {
        const auto from = row(y);
        // The shifts 16, 8 and 0 pick red, green and blue. Alpha is dropped from premultiplied
        // colours, so transparent parts look as if laid on black.
        for (int x = 0; x < columns(); ++x)
            for (int channel = 0; channel < 3; ++channel)
                line[static_cast<std::size_t>(x * 3 + channel)] =
                    static_cast<std::uint8_t>(from[x] >> (16 - 8 * channel));
        JSAMPROW rowPointer = line.data();
        jpeg_write_scanlines(&job, &rowPointer, 1);
    }
    jpeg_finish_compress(&job);
    std::vector<std::uint8_t> bytes(data, data + size);
    jpeg_destroy_compress(&job);
    std::free(data);
    return bytes;
}

// Drawing changes the pixels even of a const picture. The cairo context holds its own reference to
// the surface.
Pen::Pen(const Picture& picture) : _cairo(cairo_create(picture.surface())) {
    cairo_set_line_join(_cairo, CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_cap(_cairo, CAIRO_LINE_CAP_ROUND);
}

Pen::~Pen() { cairo_destroy(_cairo); }

void Pen::draw(const Picture& picture, double x, double y, double alpha, cairo_operator_t with) {
    // Restores the caller's source and operator afterwards, so a picture can be drawn between
    // other steps.
    cairo_save(_cairo);
    cairo_set_operator(_cairo, with);
    cairo_set_source_surface(_cairo, picture.surface(), x, y);
    cairo_pattern_set_filter(cairo_get_source(_cairo), CAIRO_FILTER_GOOD);
    cairo_paint_with_alpha(_cairo, alpha);
    cairo_restore(_cairo);
}

std::uint64_t Chance::next() {
    // A state of 0 would stay 0; the + 1 in the constructor keeps seed 0 away from it. Other
    // shifts or another order would change everything drawn from a given seed.
    _state ^= _state << 13;
    _state ^= _state >> 7;
    _state ^= _state << 17;
    return _state * 0x2545F4914F6CDD1Dull;
}

} // namespace zumo::paint
