/*
 * Puts coloured and textured rectangles into a Batch. An Image takes its size from the texture
 * once, and later textures are fitted into that size. While the four corners show the whole
 * texture, drawing is left to the batch; otherwise the quad is built here, corner by corner.
 */
#include "runtime/display/Image.h"

#include <stdexcept>

namespace zumo {

void Quad::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    batch.fill(toScreen, _size, packColor(_color, alpha));
}

Image::Image(Ref<Texture> texture) : Quad(0, 0), _texture(std::move(texture)) {
    if (!_texture) throw std::invalid_argument("an image needs a texture");
    fitTexture();
}

void Image::fitTexture() { setSize(_texture->width(), _texture->height()); }

void Image::setCorner(Corner corner, Point point) {
    _corners[corner] = point;
    // Compared afresh each time, so setting the corners back also brings back the short way in
    // draw().
    _whole = _corners == wholeTexture;
}

void Image::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    if (_whole) return batch.add(*_texture, toScreen, size(), packColor(color(), alpha), _smooth);
    // Corners count over the whole picture, trimmed margins included, and only its content has pixels.
    Rectangle seen{_corners[0].x, _corners[0].y, _corners[3].x - _corners[0].x, _corners[3].y - _corners[0].y};
    auto& content = _texture->content();
    auto& place = _texture->place();
    bool upright = _corners[1] == Point{seen.right(), seen.y} && _corners[2] == Point{seen.x, seen.bottom()};
    // If the corners show x from 0 to 0.5 and the content starts at 0.25, only 0.25 to 0.5 is
    // drawn, in the right half of the box. The pixels thus stay where they would be in the
    // untrimmed picture.
    Rectangle part = upright && !seen.empty() ? seen.intersection(content) : seen;
    if (part.empty() && upright) return;

    auto* vertices = batch.addQuads(*_texture, 1, _smooth);
    for (int i = 0; i < 4; ++i) {
        // Bit 0 of i means right and bit 1 below, in the order of the enum Corner.
        Point inBox{double(i % 2), double(i / 2)}, inPicture = _corners[i];
        if (upright) {
            inPicture = {i % 2 ? part.right() : part.x, i / 2 ? part.bottom() : part.y};
            inBox = {(inPicture.x - seen.x) / seen.width, (inPicture.y - seen.y) / seen.height};
        }
        Point at = toScreen * Point{inBox.x * size().width, inBox.y * size().height};
        vertices[i] = {
            float(at.x), float(at.y), float(place.x + (inPicture.x - content.x) / content.width * place.width),
            float(place.y + (inPicture.y - content.y) / content.height * place.height), packColor(color(), alpha)};
    }
}

} // namespace zumo
