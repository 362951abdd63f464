#pragma once

#include "runtime/display/Image.h"
#include "runtime/display/Sprite.h"
#include "runtime/storage/Folder.h"

namespace zumo {

/// What is painted behind a whole screen, as large as the board. It goes on where the screen is higher or longer.
class Backdrop final : public Sprite {
public:
    enum Beyond {
        mirrored, ///< a landscape: as if mirrors stood at the board's edges
        drawnOut, ///< a picture with fields near its edges: only these are drawn out
    };
    Backdrop() = default;
    explicit Backdrop(const Ref<Texture>& picture, Beyond beyond = mirrored);
    /// A landscape that comes with the program; nothing when there is none.
    static Ref<Backdrop> read(const Folder& folder, const std::string& file);

    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;

private:
    void drawOut(const Texture& picture);

    Beyond _beyond = mirrored;
};

} // namespace zumo
