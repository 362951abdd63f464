#pragma once

#include "runtime/display/Image.h"
#include "runtime/display/Sprite.h"
#include "runtime/storage/Folder.h"

namespace zumo {

/// What is painted behind a whole screen, as large as the board. Where the screen is higher or longer it goes on as if
/// mirrors stood at the board's edges.
class Backdrop final : public Sprite {
public:
    Backdrop() = default;
    explicit Backdrop(Ref<Texture> picture) { add<Image>(std::move(picture)); }
    /// A picture that comes with the program; nothing when there is none.
    static Ref<Backdrop> read(const Folder& folder, const std::string& file);

    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;
};

} // namespace zumo
