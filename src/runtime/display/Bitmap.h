#pragma once

#include "runtime/display/Geometry.h"

#include <functional>
#include <span>
#include <string>
#include <vector>

typedef struct _cairo cairo_t;

namespace zumo {

/// Pixels in main memory, as Cairo has them: 32 bits with alpha on top, colours multiplied by it.
struct Bitmap {
    int width = 0;
    int height = 0;
    std::vector<std::uint32_t> pixels;

    Bitmap() = default;
    /// Transparent. A size that no picture of the game has is refused with std::length_error.
    Bitmap(int width, int height);

    bool empty() const { return pixels.empty(); }
    /// Runs the drawing on these pixels.
    void paint(const std::function<void(cairo_t*)>& drawing);
};

/// The largest side and the largest area that a decoded picture may have.
inline constexpr int largestPictureSide = 8192;
inline constexpr std::int64_t largestPictureArea = 4096 * 4096;

/// Reads a PNG, JPEG, WebP or GIF; needs nothing of this thread. Throws std::runtime_error that begins with `name` when
/// the data is broken, of another kind, or promises a picture of absurd size.
Bitmap decodePicture(std::span<const std::byte> data, std::string_view name);
/// What is shown in place of a picture that cannot be read: plain to see, so that nobody ships it.
Bitmap brokenPicture(int width = 64, int height = 64);

void writePng(const Bitmap& bitmap, const std::string& path);

} // namespace zumo
