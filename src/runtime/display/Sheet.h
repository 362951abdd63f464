#pragma once

#include "runtime/core/Object.h"
#include "runtime/display/Bitmap.h"

namespace zumo {

/// One image on the graphics card, which any number of textures show parts of.
class Sheet final : public Object {
public:
    /// The pixels wait here until the renderer first needs them; after that they are only on the card.
    explicit Sheet(Bitmap bitmap);
    ~Sheet() override;

    int width() const { return _width; }
    int height() const { return _height; }
    /// Nothing shines through any part of it.
    bool opaque() const { return _opaque; }

private:
    friend class Renderer;
    friend class SharedSheet;
    struct Area {
        int x, y, width, height;
    };
    int _width;
    int _height;
    Bitmap _pixels;
    std::vector<Area> _changed; ///< what the card does not have yet
    bool _opaque;
    bool _keepPixels = false;
    unsigned _name = 0;    ///< of OpenGL
    unsigned _context = 0; ///< the renderer that knows the name
};

/// A place on one of the sheets that small pictures share. Give the place back when the picture is no longer needed.
struct SharedPlace {
    Ref<Sheet> sheet;
    Rectangle pixels;
};
SharedPlace takeSharedPlace(const Bitmap& bitmap);
void returnSharedPlace(const SharedPlace& place);

} // namespace zumo
