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
    _whole = _corners == wholeTexture;
}

void Image::draw(Batch& batch, const Matrix& toScreen, double alpha) {
    if (_whole) return batch.add(*_texture, toScreen, size(), packColor(color(), alpha), _smooth);
    // TODO trimmed
    auto& place = _texture->place();
    auto* corners = batch.addQuads(*_texture, 1, _smooth);
    for (int i = 0; i < 4; ++i) {
        Point at = toScreen * Point{i % 2 ? size().width : 0, i / 2 ? size().height : 0};
        corners[i] = {float(at.x), float(at.y), float(place.x + _corners[i].x * place.width),
                      float(place.y + _corners[i].y * place.height), packColor(color(), alpha)};
    }
}

} // namespace zumo
