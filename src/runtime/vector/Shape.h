#pragma once

#include "runtime/display/Texture.h"
#include "runtime/vector/DisplayObject.h"

namespace zumo::vec {

/// Simple figures drawn by code. They give the sprite that holds them a shape to be touched, invisible ones too.
class Shape final : public DisplayObject {
public:
    Shape() = default;
    /// One filled rectangle.
    explicit Shape(const Rectangle& rectangle, Color color = 0, double alpha = 1) {
        addRectangle(rectangle, color, alpha);
    }

    Shape& addRectangle(const Rectangle& rectangle, Color color, double alpha = 1, double cornerRadius = 0);
    Shape& addDisc(Point center, double radius, Color color, double alpha = 1);
    Shape& addLine(Point from, Point to, double thickness, Color color, double alpha = 1);
    void clear();

    bool covers(Point local) const override;

protected:
    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;
    void paint(cairo_t* cairo) const override;
    void addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const override;
    bool isDrawing() const override { return true; }
    std::optional<Rectangle> plainRectangle() const override;

private:
    struct Figure {
        Rectangle box;
        double radius; ///< of the corners
        Color color;
        double alpha;
        std::optional<std::pair<Point, Point>> line; ///< then `radius` is half its thickness
    };
    Shape& add(const Figure& figure);
    std::vector<Figure> _figures;
};

/// A picture.
class Image final : public DisplayObject {
public:
    explicit Image(Bitmap bitmap, bool smooth = true);
    /// A picture that the graphics card has already. Filters and masks do not see it.
    explicit Image(Ref<Texture> texture);

    bool covers(Point local) const override; ///< everywhere in its box

protected:
    void draw(Batch& batch, const Matrix& toScreen, double alpha) override;
    void paint(cairo_t* cairo) const override;
    void addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const override;
    bool isDrawing() const override { return true; }

private:
    Bitmap _bitmap;
    Ref<Texture> _texture;
    Rectangle _box;
    bool _smooth;
};

} // namespace zumo::vec
