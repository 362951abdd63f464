#pragma once

#include "runtime/display/Batch.h"
#include "runtime/display/DisplayObject.h"

#include <array>

namespace zumo {

/// A rectangle of one colour. With alpha 0 it is a place to touch.
class Quad : public DisplayObject {
public:
    explicit Quad(double width, double height, Color color = 0xFFFFFF) : _size{0, 0, width, height}, _color(color) {}

    Color color() const { return _color; }
    void setColor(Color color) { _color = color; }
    /// The size before scaling; width() and height() follow.
    const Rectangle& size() const { return _size; }
    void setSize(double width, double height) { _size = {0, 0, width, height}; }

    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;

protected:
    std::optional<Rectangle> ownBounds() const override { return _size; }

private:
    Rectangle _size;
    Color _color;
};

/// Shows a texture; its colour is multiplied in. A new texture is stretched into the old one's place.
class Image : public Quad {
public:
    enum Corner { leftAbove, rightAbove, leftBelow, rightBelow };

    explicit Image(Ref<Texture> texture);

    const Ref<Texture>& texture() const { return _texture; }
    void setTexture(Ref<Texture> texture) { _texture = std::move(texture); }
    /// Back to the texture's natural size.
    void fitTexture();

    /// Which point of the texture a corner shows; (0, 0) is its left upper corner, (1, 1) the opposite one.
    void setCorner(Corner corner, Point point);
    Point corner(Corner corner) const { return _corners[corner]; }

    bool smooth() const { return _smooth; }
    void setSmooth(bool smooth) { _smooth = smooth; }

    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;

private:
    static constexpr std::array<Point, 4> wholeTexture{Point{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    Ref<Texture> _texture;
    std::array<Point, 4> _corners = wholeTexture;
    bool _smooth = true;
    bool _whole = true;
};

} // namespace zumo
