/*
 * Turns PNG, JPEG, WebP and GIF data into premultiplied 32-bit pixels, lets Cairo draw on such
 * pixels, and writes them out as PNG. decodePicture() picks a decoder by the first bytes. The
 * decoder learns the size from the head and constructs a Bitmap, whose constructor refuses absurd
 * sizes, before it decodes the pixels. Failures become exceptions, which decodePicture() throws
 * again with the picture's name in front. brokenPicture() and writePng() both go through paint(),
 * which wraps the pixels in a Cairo surface without copying them.
 */
#include "runtime/display/Bitmap.h"

#include <cairo.h>
#include <fmt/format.h>
#include <gdk-pixbuf/gdk-pixbuf.h>
#include <jpeglib.h>
// Needs the header above.
#include <jerror.h>
#include <png.h>
#include <webp/decode.h>

#include <csetjmp>
#include <memory>
#include <stdexcept>

namespace zumo {

Bitmap::Bitmap(int width, int height) : width(width), height(height) {
    // The area is counted in 64 bits, so the product cannot overflow. 8192 x 2048 is exactly the
    // largest area and passes; 8192 x 2049 is refused.
    if (width <= 0 || height <= 0 || width > largestPictureSide || height > largestPictureSide ||
        std::int64_t(width) * height > largestPictureArea)
        throw std::length_error(fmt::format("a picture of {} x {} pixels", width, height));
    // New elements are zero, which is a fully transparent pixel.
    pixels.resize(std::size_t(width) * std::size_t(height));
}

// Cairo draws straight into `pixels`, so the drawing must not resize that vector. An exception
// from the drawing passes through, and the two owners still free context and surface.
void Bitmap::paint(const std::function<void(cairo_t*)>& drawing) {
    std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()), CAIRO_FORMAT_ARGB32, width,
                                            height, width * 4),
        cairo_surface_destroy);
    std::unique_ptr<cairo_t, decltype(&cairo_destroy)> cairo(cairo_create(surface.get()), cairo_destroy);
    drawing(cairo.get());
    // Cairo may hold drawing back; after the flush the pixels have all of it.
    cairo_surface_flush(surface.get());
}

namespace {

// Adding 127 rounds to the nearest value: 3 at alpha 128 gives (384 + 127) / 255 = 2, where plain
// division would give 1. Alpha 255 leaves a channel as it is, alpha 0 makes the whole pixel 0.
std::uint32_t premultiplied(unsigned red, unsigned green, unsigned blue, unsigned alpha) {
    auto times = [&](unsigned channel) { return (channel * alpha + 127) / 255; };
    return alpha << 24 | times(red) << 16 | times(green) << 8 | times(blue);
}

Bitmap decodePng(std::span<const std::byte> data) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    // Frees what libpng keeps behind the image, not the struct, which lives on the stack. This
    // covers the throws below too.
    std::unique_ptr<png_image, decltype(&png_image_free)> free(&image, png_image_free);
    if (!png_image_begin_read_from_memory(&image, data.data(), data.size())) throw std::runtime_error(image.message);
    image.format = PNG_FORMAT_RGBA;
    // Capped at 2^30 the unsigned sizes fit an int, and the cap is still far above what the
    // constructor accepts.
    Bitmap bitmap(int(std::min(image.width, 1u << 30)), int(std::min(image.height, 1u << 30)));
    // A stride of 0 stands for rows without padding, as `pixels` has them.
    if (!png_image_finish_read(&image, nullptr, bitmap.pixels.data(), 0, nullptr))
        throw std::runtime_error(image.message);
    // libpng has left red, green, blue and alpha as single bytes in this memory. Each pixel is
    // converted where it lies, so no second buffer is needed.
    for (auto& pixel : bitmap.pixels) {
        unsigned char bytes[4];
        __builtin_memcpy(bytes, &pixel, 4);
        pixel = premultiplied(bytes[0], bytes[1], bytes[2], bytes[3]);
    }
    return bitmap;
}

// `manager` must stay the first member: the library knows only a pointer to it, which error_exit
// casts back to the whole struct.
struct JpegErrors {
    jpeg_error_mgr manager;
    std::jmp_buf back;
    char message[JMSG_LENGTH_MAX];
};

/// Holds what must survive the jump that the library takes out of an error.
struct JpegReader {
    jpeg_decompress_struct info{};
    JpegErrors errors;
    Bitmap bitmap;
    std::vector<unsigned char> row;

    explicit JpegReader(std::span<const std::byte> data) : _data(data) {
        info.err = jpeg_std_error(&errors.manager);
        // The library relies on error_exit not returning. The message is saved first, then the
        // jump leads to the setjmp of begin() or read(), whichever is running.
        errors.manager.error_exit = [](j_common_ptr common) {
            auto* errors = reinterpret_cast<JpegErrors*>(common->err);
            errors->manager.format_message(common, errors->message);
            std::longjmp(errors->back, 1);
        };
        errors.manager.output_message = [](j_common_ptr) {};
        // A file that ends too early would go by as a picture with a grey rest.
        errors.manager.emit_message = [](j_common_ptr common, int) {
            // Other warnings are dropped, so a slightly damaged picture is still decoded.
            if (common->err->msg_code == JWRN_JPEG_EOF) common->err->error_exit(common);
        };
    }
    // Also right after a failed begin(): `info` starts zeroed, and the library skips what was
    // never set up.
    ~JpegReader() { jpeg_destroy_decompress(&info); }

    bool begin() {
        // setjmp gives 0 at first and 1 after an error. The jump runs no destructors, so begin()
        // and read() must not have locals that need one.
        if (setjmp(errors.back)) return false;
        jpeg_create_decompress(&info);
        jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(_data.data()), _data.size());
        jpeg_read_header(&info, TRUE);
        info.out_color_space = JCS_RGB;
        // Sets output_width and output_height before decompression starts, so decodeJpeg() can
        // allocate between begin() and read().
        jpeg_calc_output_dimensions(&info);
        return true;
    }
    bool read() {
        // The target set in begin() became invalid when that function returned.
        if (setjmp(errors.back)) return false;
        jpeg_start_decompress(&info);
        while (info.output_scanline < info.output_height) {
            // Computed before the read, because jpeg_read_scanlines() advances output_scanline.
            auto* target = &bitmap.pixels[std::size_t(info.output_scanline) * info.output_width];
            unsigned char* rows[] = {row.data()};
            jpeg_read_scanlines(&info, rows, 1);
            for (unsigned x = 0; x < info.output_width; ++x)
                target[x] = 0xFF000000u | row[x * 3] << 16 | row[x * 3 + 1] << 8 | row[x * 3 + 2];
        }
        return true;
    }

private:
    std::span<const std::byte> _data;
};

Bitmap decodeJpeg(std::span<const std::byte> data) {
    JpegReader reader(data);
    if (!reader.begin()) throw std::runtime_error(reader.errors.message);
    reader.bitmap = Bitmap(int(reader.info.output_width), int(reader.info.output_height));
    reader.row.resize(std::size_t(reader.info.output_width) * 3);
    if (!reader.read()) throw std::runtime_error(reader.errors.message);
    // A member is not moved on its own; without std::move the pixels would be copied.
    return std::move(reader.bitmap);
}

Bitmap decodeWebp(std::span<const std::byte> data) {
    auto* bytes = reinterpret_cast<const std::uint8_t*>(data.data());
    WebPDecoderConfig config;
    if (!WebPInitDecoderConfig(&config) || WebPGetFeatures(bytes, data.size(), &config.input) != VP8_STATUS_OK)
        throw std::runtime_error("a broken head");
    Bitmap bitmap(config.input.width, config.input.height);
    config.output.colorspace = MODE_bgrA; // premultiplied, in the order of our pixels
    // The library decodes straight into the bitmap instead of allocating its own output. Stride
    // and size are in bytes.
    config.output.is_external_memory = 1;
    config.output.u.RGBA = {.rgba = reinterpret_cast<std::uint8_t*>(bitmap.pixels.data()),
                            .stride = bitmap.width * 4,
                            .size = bitmap.pixels.size() * 4};
    if (WebPDecode(bytes, data.size(), &config) != VP8_STATUS_OK) throw std::runtime_error("a broken picture");
    return bitmap;
}

/// The first picture of a film.
Bitmap decodeGif(std::span<const std::byte> data) {
    auto* bytes = reinterpret_cast<const unsigned char*>(data.data());
    // A signature of 6 bytes and a screen description of 7. Bytes 6 to 9 hold the size, low byte
    // first: 0x40 0x01 is 64 + 256 = 320.
    if (data.size() < 13) throw std::runtime_error("a broken head");
    Bitmap bitmap(bytes[6] | bytes[7] << 8, bytes[8] | bytes[9] << 8); // refuses an absurd size before it is read
    std::unique_ptr<GdkPixbufLoader, decltype(&g_object_unref)> loader(gdk_pixbuf_loader_new_with_type("gif", nullptr),
                                                                       g_object_unref);
    if (!loader) throw std::runtime_error("nothing here reads GIF");
    // Closed in any case, or the library complains.
    const bool isRead = gdk_pixbuf_loader_write(loader.get(), bytes, data.size(), nullptr);
    const bool isWhole = gdk_pixbuf_loader_close(loader.get(), nullptr);
    auto* picture = gdk_pixbuf_loader_get_pixbuf(loader.get());
    // The bitmap was sized from the head, so a picture of another size would send the copy below
    // out of bounds.
    if (!isRead || !isWhole || !picture || gdk_pixbuf_get_width(picture) != bitmap.width ||
        gdk_pixbuf_get_height(picture) != bitmap.height)
        throw std::runtime_error("a broken picture");
    const int channels = gdk_pixbuf_get_n_channels(picture);
    for (int y = 0; y < bitmap.height; ++y) {
        // Rows may be padded, so each start is computed from the rowstride.
        auto* from = gdk_pixbuf_read_pixels(picture) + std::size_t(y) * std::size_t(gdk_pixbuf_get_rowstride(picture));
        for (int x = 0; x < bitmap.width; ++x, from += channels)
            bitmap.pixels[std::size_t(y) * std::size_t(bitmap.width) + std::size_t(x)] =
                premultiplied(from[0], from[1], from[2], channels == 4 ? from[3] : 255);
    }
    return bitmap;
}

} // namespace

Bitmap decodePicture(std::span<const std::byte> data, std::string_view name) {
    auto begins = [&](std::initializer_list<unsigned char> magic) {
        // Data that is empty or no longer than the magic matches nothing, so std::equal never
        // reads past its end.
        return data.size() > magic.size() && std::equal(magic.begin(), magic.end(), data.begin(),
                                                        [](auto a, auto b) { return a == std::to_integer<int>(b); });
    };
    try {
        if (begins({0x89, 'P', 'N', 'G'})) return decodePng(data);
        if (begins({0xFF, 0xD8, 0xFF})) return decodeJpeg(data);
        if (begins({'R', 'I', 'F', 'F'})) return decodeWebp(data);
        if (begins({'G', 'I', 'F', '8'})) return decodeGif(data);
        throw std::runtime_error("neither PNG, JPEG, WebP nor GIF");
    } catch (const std::exception& error) {
        // The constructor's std::length_error ends up here as well and leaves as
        // std::runtime_error.
        throw std::runtime_error(fmt::format("{}: {}", name, error.what()));
    }
}

Bitmap brokenPicture(int width, int height) {
    Bitmap bitmap(width, height);
    bitmap.paint([&](cairo_t* cairo) {
        cairo_set_source_rgb(cairo, 0.85, 0.1, 0.6);
        cairo_paint(cairo);
        cairo_set_source_rgb(cairo, 1, 1, 1);
        cairo_set_line_width(cairo, std::min(width, height) / 10.0);
        cairo_rectangle(cairo, 0, 0, width, height);
        // Each move starts a new piece of the same path, so one stroke draws the frame and both
        // diagonals.
        cairo_move_to(cairo, 0, 0);
        cairo_line_to(cairo, width, height);
        cairo_move_to(cairo, width, 0);
        cairo_line_to(cairo, 0, height);
        cairo_stroke(cairo);
    });
    return bitmap;
}

void writePng(const Bitmap& bitmap, const std::string& path) {
    // paint() needs pixels that it may change, so the const bitmap is copied.
    Bitmap copy = bitmap;
    copy.paint([&](cairo_t* cairo) {
        auto status = cairo_surface_write_to_png(cairo_get_target(cairo), path.c_str());
        if (status != CAIRO_STATUS_SUCCESS)
            throw std::runtime_error(fmt::format("{}: {}", path, cairo_status_to_string(status)));
    });
}

} // namespace zumo
