/*
 * Covers what the screen shows beyond the board, which begins at 0, 0; a negative screen.x or
 * screen.y is the width of the overhang on that side. For drawnOut, the constructor adds stretched
 * strips once, as children. For mirrored, draw() paints all the children again, flipped at the
 * board's edges, on every call.
 */
#include "slots/shell/Backdrop.h"

#include "slots/shell/SlotViewConfig.h"

namespace zumo {

Backdrop::Backdrop(const Ref<Texture>& picture, Beyond beyond) : _beyond(beyond) {
    // The strips are added first, so that the picture lies over them.
    if (beyond == drawnOut) drawOut(*picture);
    add<Image>(picture);
}

void Backdrop::drawOut(const Texture& picture) {
    const auto screen = SlotViewConfig::screen();
    const double width = picture.width(), height = picture.height(), edge = 6 * SlotViewConfig::unit();
    auto stretch = [&](const Rectangle& part, const Rectangle& place) {
        auto image = add<Image>(picture.part(part));
        image->setPosition(place.x, place.y);
        image->setSize(place.width, place.height);
    };
    // With screen.y at -50 and a picture 600 high, the top strip fills -50 to 0 and the bottom one
    // 600 to 650.
    if (const double beyond = -screen.y; beyond > 1) {
        stretch({0, 0, width, edge}, {0, -beyond, width, beyond});
        stretch({0, height - edge, width, edge}, {0, height, width, beyond});
    }
    if (const double beyond = -screen.x; beyond > 1) {
        stretch({0, 0, edge, height}, {-beyond, 0, beyond, height});
        stretch({width - edge, 0, edge, height}, {width, 0, beyond, height});
    }
}

Ref<Backdrop> Backdrop::read(const Folder& folder, const std::string& file) {
    auto data = folder.read(file);
    if (!data) return nullptr;
    auto backdrop = make<Backdrop>();
    auto size = SlotViewConfig::board();
    backdrop->add<Image>(Texture::decoded(std::as_bytes(std::span(*data)), file))->setSize(size.x, size.y);
    return backdrop;
}

void Backdrop::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    const auto screen = SlotViewConfig::screen();
    const auto size = SlotViewConfig::board();
    if (_beyond == mirrored && (screen.x < -1 || screen.y < -1)) {
        // No further than the screen goes, since rooms may move out of it. They need not lie exactly on the board.
        batch.pushClip(toScreen, screen.grown(40 * SlotViewConfig::unit()));
        // Flipping maps y to 2 * edge - y: on a board 600 high, 590 lands at 610 below, and 10 at
        // -10 above.
        if (screen.y < -1)
            for (double edge : {0.0, size.y}) Sprite::draw(batch, toScreen * Matrix{1, 0, 0, -1, 0, 2 * edge}, alpha);
        if (screen.x < -1)
            for (double edge : {0.0, size.x}) Sprite::draw(batch, toScreen * Matrix{-1, 0, 0, 1, 2 * edge, 0}, alpha);
        batch.popClip();
    }
    // Comes after the mirror images, so that the picture itself covers them where they meet.
    Sprite::draw(batch, toScreen, alpha);
}

} // namespace zumo
