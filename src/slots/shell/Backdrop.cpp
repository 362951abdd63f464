#include "slots/shell/Backdrop.h"

#include "slots/shell/SlotViewConfig.h"

namespace zumo {

Ref<Backdrop> Backdrop::read(const Folder& folder, const std::string& file) {
    auto data = folder.read(file);
    if (!data) return nullptr;
    auto backdrop = make<Backdrop>(Texture::decoded(std::as_bytes(std::span(*data)), file));
    backdrop->setWidth(SlotViewConfig::board().x);
    backdrop->setHeight(SlotViewConfig::board().y);
    return backdrop;
}

void Backdrop::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    const auto screen = SlotViewConfig::screen();
    const auto board = SlotViewConfig::board();
    const double width = board.x / scaleX(), height = board.y / scaleY();
    if (screen.y < -1)
        for (double edge : {0.0, height}) Sprite::draw(batch, toScreen * Matrix{1, 0, 0, -1, 0, 2 * edge}, alpha);
    if (screen.x < -1)
        for (double edge : {0.0, width}) Sprite::draw(batch, toScreen * Matrix{-1, 0, 0, 1, 2 * edge, 0}, alpha);
    Sprite::draw(batch, toScreen, alpha);
}

} // namespace zumo
