/*
 * Makes textures from bitmaps, drawings and encoded pictures, and cuts named parts out of them. A
 * texture is a place on a sheet, given in fractions of the sheet, with a size in units. Small
 * pictures from packed() share sheets and give their place back when destroyed; others have a
 * sheet of their own. Parts copy no pixels: they refer to the same sheet and keep the owner of a
 * shared place alive. An atlas reads its parts from XML and finds them by name or prefix.
 */
#include "runtime/display/Texture.h"

#include "runtime/core/Log.h"
#include "runtime/display/Sheet.h"

#include <cairo.h>
#include <pugixml.hpp>

#include <numbers>

namespace zumo {

namespace {
/// Larger pictures get a sheet of their own.
constexpr int largestPacked = 512;
} // namespace

Texture::Texture(Ref<Sheet> sheet, const Rectangle& place, double width, double height, const Rectangle& content)
    : _sheet(std::move(sheet)), _place(place), _content(content), _width(width), _height(height) {}

Texture::~Texture() {
    // Only the texture that took the place has a slot. Parts have none, so the place is returned
    // once.
    if (!_slot.empty()) returnSharedPlace({_sheet, _slot});
}

Ref<Texture> Texture::of(Bitmap bitmap, double density) {
    // Taken before the bitmap is moved from.
    double width = bitmap.width / density, height = bitmap.height / density;
    return make<Texture>(make<Sheet>(std::move(bitmap)), Rectangle{0, 0, 1, 1}, width, height);
}

Ref<Texture> Texture::packed(const Bitmap& bitmap, double density) {
    if (bitmap.width > largestPacked || bitmap.height > largestPacked) return of(bitmap, density);
    auto shared = takeSharedPlace(bitmap);
    double side = shared.sheet->width();
    // The picture begins one pixel inside its slot. In a sheet 1024 wide, a slot at x 100 gives a
    // left edge of 101/1024. The width divides both axes, which requires a square shared sheet.
    Rectangle place{(shared.pixels.x + 1) / side, (shared.pixels.y + 1) / side, bitmap.width / side,
                    bitmap.height / side};
    auto texture = make<Texture>(shared.sheet, place, bitmap.width / density, bitmap.height / density);
    texture->_slot = shared.pixels;
    return texture;
}

Ref<Texture> Texture::painted(double width, double height, double density,
                              const std::function<void(cairo_t*)>& drawing) {
    // Rounded up so that the last, partly covered pixel has room: 10.3 units at density 2 take 21
    // pixels, and the texture is then 10.5 wide.
    Bitmap bitmap(int(std::ceil(width * density)), int(std::ceil(height * density)));
    bitmap.paint([&](cairo_t* cairo) {
        cairo_scale(cairo, density, density);
        drawing(cairo);
    });
    return packed(bitmap, density);
}

Ref<Texture> Texture::filled(Color color, double width, double height) {
    Bitmap bitmap(std::max(1, int(width)), std::max(1, int(height)));
    std::ranges::fill(bitmap.pixels, 0xFF000000u | color);
    return packed(bitmap);
}

Ref<Texture> Texture::disc(Color color, double diameter, double density) {
    return painted(diameter, diameter, density, [&](cairo_t* cairo) {
        cairo_set_source_rgb(cairo, (color >> 16 & 0xFF) / 255.0, (color >> 8 & 0xFF) / 255.0, (color & 0xFF) / 255.0);
        cairo_arc(cairo, diameter / 2, diameter / 2, diameter / 2, 0, 2 * std::numbers::pi);
        cairo_fill(cairo);
    });
}

Ref<Texture> Texture::decoded(std::span<const std::byte> data, std::string_view name, double density) {
    Bitmap bitmap;
    // If decoding fails, a substitute picture is used, so the caller still gets a texture.
    if (!log::guarded("Texture", [&] { bitmap = decodePicture(data, name); })) bitmap = brokenPicture();
    return of(std::move(bitmap), density);
}

Ref<Texture> Texture::part(const Rectangle& region, const Rectangle& frame) const {
    // From units of this texture to the sheet, past a margin that may have been trimmed from this one as well.
    double unitX = _place.width / (_content.width * _width), unitY = _place.height / (_content.height * _height);
    // With an untrimmed texture 200 units wide that fills its sheet, one unit is 0.005 of it: a
    // region at x 50, 20 wide, starts at 0.25 and covers 0.1.
    Rectangle place{_place.x + (region.x - _content.x * _width) * unitX,
                    _place.y + (region.y - _content.y * _height) * unitY, region.width * unitX, region.height * unitY};
    Rectangle whole = frame.empty() ? Rectangle{0, 0, region.width, region.height} : frame;
    // The frame is relative to the region, so a trimmed left margin is a negative x. A frame at
    // -5, 50 wide, around a region 40 wide puts the content at 0.1 with a width of 0.8.
    Rectangle content{-whole.x / whole.width, -whole.y / whole.height, region.width / whole.width,
                      region.height / whole.height};
    auto part = make<Texture>(_sheet, place, whole.width, whole.height, content);
    // The slot must not be reused while a part still shows it. A part of a part holds the first
    // owner directly, so no chain builds up.
    if (!_slot.empty()) part->_whole = Ref<const Texture>(this);
    if (_whole) part->_whole = _whole;
    return part;
}

TextureAtlas::TextureAtlas(Ref<Texture> sheet, std::string_view xml, std::string_view name) : _sheet(std::move(sheet)) {
    pugi::xml_document document;
    auto read = document.load_buffer(xml.data(), xml.size());
    if (!read) throw std::runtime_error(fmt::format("{}: {} at byte {}", name, read.description(), read.offset));

    Rectangle whole{0, 0, _sheet->width(), _sheet->height()};
    for (auto node : document.document_element().children()) {
        auto number = [&](const char* attribute) { return node.attribute(attribute).as_double(); };
        // A missing attribute reads as 0: without frame attributes the frame is empty, and the
        // region counts as the whole.
        Rectangle region{number("x"), number("y"), number("width"), number("height")};
        Rectangle frame{number("frameX"), number("frameY"), number("frameWidth"), number("frameHeight")};
        std::string part = node.attribute("name").as_string();
        // A region must lie wholly inside: at x 190 and 20 wide in a picture of 200, it is logged
        // and left out, while the other parts are still added.
        if (part.empty() || region.empty() || !(region.intersection(whole) == region))
            log::error("TextureAtlas", "{}: the part \"{}\" has no place in the picture", name, part);
        else
            addPart(part, region, frame);
    }
}

void TextureAtlas::addPart(std::string name, const Rectangle& region, const Rectangle& frame) {
    // A later part of the same name replaces the earlier one.
    _parts.insert_or_assign(std::move(name), _sheet->part(region, frame));
}

Ref<Texture> TextureAtlas::texture(std::string_view name) const {
    auto found = _parts.find(name);
    return found == _parts.end() ? nullptr : found->second;
}

// Names are sorted, so those with one prefix stand together, starting at the lower bound. The
// order is that of the characters: "run10" comes before "run2".
std::vector<Ref<Texture>> TextureAtlas::textures(std::string_view prefix) const {
    std::vector<Ref<Texture>> found;
    for (auto part = _parts.lower_bound(prefix); part != _parts.end() && part->first.starts_with(prefix); ++part)
        found.push_back(part->second);
    return found;
}

// In the same order as textures() for the same prefix.
std::vector<std::string> TextureAtlas::names(std::string_view prefix) const {
    std::vector<std::string> found;
    for (auto part = _parts.lower_bound(prefix); part != _parts.end() && part->first.starts_with(prefix); ++part)
        found.push_back(part->first);
    return found;
}

} // namespace zumo
