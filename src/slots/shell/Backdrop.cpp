#include "slots/shell/Backdrop.h"

#include "slots/shell/SlotViewConfig.h"

namespace zumo {

void Backdrop::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    const auto screen = SlotViewConfig::screen();
    const auto board = SlotViewConfig::board();
    if (screen.y < -1)
        for (double edge : {0.0, board.y}) Sprite::draw(batch, toScreen * Matrix{1, 0, 0, -1, 0, 2 * edge}, alpha);
    if (screen.x < -1)
        for (double edge : {0.0, board.x}) Sprite::draw(batch, toScreen * Matrix{-1, 0, 0, 1, 2 * edge, 0}, alpha);
    Sprite::draw(batch, toScreen, alpha);
}

} // namespace zumo
