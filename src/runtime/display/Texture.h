#pragma once

#include "runtime/display/Sheet.h"

#include <map>

namespace zumo {

/// A picture for the graphics card, or a part of one. Parts share their sheet, and the sheet lives as long as any of
/// them: letting go of a part never takes anything from the others.
///
/// A texture can be made at any time, with or without a window; it is uploaded when it is first drawn.
class Texture final : public Object {
public:
    /// `density`: pixels for one unit of width and height.
    static Ref<Texture> of(Bitmap bitmap, double density = 1);
    /// The same, packed into a sheet with many others if it is small. For texts and shapes that are painted at run
    /// time.
    static Ref<Texture> packed(const Bitmap& bitmap, double density = 1);
    /// Painted with Cairo in units, at so many pixels each.
    static Ref<Texture> painted(double width, double height, double density,
                                const std::function<void(cairo_t*)>& drawing);
    static Ref<Texture> filled(Color color, double width, double height);
    static Ref<Texture> disc(Color color, double diameter, double density = 1);
    /// Decodes a PNG, JPEG or WebP. A broken one is logged under its name and gives a visible stand-in.
    static Ref<Texture> decoded(std::span<const std::byte> data, std::string_view name, double density = 1);

    /// A part of this texture, in its units. `frame` is the whole picture that the part was trimmed from, seen from the
    /// part's corner: (-2, -3, 40, 40) for a margin of 2 left and 3 above.
    Ref<Texture> part(const Rectangle& region, const Rectangle& frame = {}) const;

    /// The natural size, trimmed margins included.
    double width() const { return _width; }
    double height() const { return _height; }
    /// Where in that size there are pixels; each side from 0 to 1.
    const Rectangle& content() const { return _content; }

    Sheet& sheet() const { return *_sheet; }
    /// The content's place on the sheet, each side from 0 to 1.
    const Rectangle& place() const { return _place; }

    ~Texture() override;

private:
    template<class T, class... A>
    friend Ref<T> make(A&&...);
    Texture(Ref<Sheet> sheet, const Rectangle& place, double width, double height,
            const Rectangle& content = {0, 0, 1, 1});

    Ref<Sheet> _sheet;
    Rectangle _place;
    Rectangle _content;
    double _width;
    double _height;
    Rectangle _slot;           ///< in pixels, to be given back to a shared sheet
    Ref<const Texture> _whole; ///< whose slot this is a part of
};

/// Named parts of one picture.
///
///     <atlas><texture name="coin_0001" x="2" y="2" width="60" height="58"
///                     frameX="-2" frameY="-4" frameWidth="64" frameHeight="64"/></atlas>
class TextureAtlas final : public Object {
public:
    explicit TextureAtlas(Ref<Texture> sheet) : _sheet(std::move(sheet)) {}
    /// Throws std::runtime_error that begins with `name` when the description cannot be read; parts that lie outside
    /// the picture are logged and left out.
    TextureAtlas(Ref<Texture> sheet, std::string_view xml, std::string_view name);

    void addPart(std::string name, const Rectangle& region, const Rectangle& frame = {});
    /// Nothing when there is none of this name.
    Ref<Texture> texture(std::string_view name) const;
    /// All whose names begin so, in the order of their names.
    std::vector<Ref<Texture>> textures(std::string_view prefix = "") const;
    std::vector<std::string> names(std::string_view prefix = "") const;

private:
    Ref<Texture> _sheet;
    std::map<std::string, Ref<Texture>, std::less<>> _parts;
};

} // namespace zumo
