#pragma once

#include "runtime/display/Image.h"
#include "runtime/display/Sprite.h"
#include "runtime/storage/Folder.h"

namespace zumo {

/// What is painted behind a whole screen, as large as the board. It goes on where the screen is higher or longer.
class Backdrop final : public Sprite {
public:
    /// For a landscape, which goes on as if mirrors stood at the board's edges.
    Backdrop() = default;
    /// For the picture of a game, which may have fields near its edges: there only the edges are drawn out.
    explicit Backdrop(const Ref<Texture>& picture);
    /// A landscape that comes with the program; nothing when there is none.
    static Ref<Backdrop> read(const Folder& folder, const std::string& file);

    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;

private:
    bool _mirrors = true;
};

} // namespace zumo
