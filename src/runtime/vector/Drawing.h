#pragma once

#include "runtime/vector/DisplayObject.h"

typedef struct _RsvgHandle RsvgHandle;

namespace zumo::vec {

/// The plain drawing of an art file, in parts that are painted one by one.
class DrawingFile final : public Object {
public:
    /// `shapes`: the same drawing, as far as it takes to measure and to touch it.
    DrawingFile(const std::string& svg, const std::string& shapes, double width, double height);
    ~DrawingFile() override;

    /// Around the shapes, without soft edges.
    Rectangle bounds(const std::string& part) const;
    void paint(cairo_t* cairo, const std::string& part) const { paint(_drawing, cairo, part); }
    /// Everything that has a shape in full strength, also what is transparent.
    void paintShape(cairo_t* cairo, const std::string& part) const { paint(_shapes, cairo, part); }

private:
    void paint(RsvgHandle* handle, cairo_t* cairo, const std::string& part) const;
    double _width, _height;
    RsvgHandle* _drawing;
    RsvgHandle* _shapes;
};

/// What a filter does to a drawing.
struct Softness {
    double reach = 0; ///< how far it spreads beyond the shapes
    double blur = 0;  ///< the deviation, when that is all it does: then it is left to us
};

/// Where a drawing can be touched: as many pixels as that takes.
struct Silhouette final : Object {
    Bitmap bitmap;
    double density = 1;
};

/// One part of it, and the pictures that all its showings share. They go with the last of them.
class DrawingPart final : public Object {
public:
    /// `plain`: the part is nothing but this rectangle.
    DrawingPart(Ref<DrawingFile> file, std::string id, Softness softness, std::optional<Rectangle> plain);

    const Rectangle& bounds() const { return _bounds; }
    const Rectangle& ink() const { return _ink; }
    const std::optional<Rectangle>& plain() const { return _plain; }
    void paint(cairo_t* cairo) const;
    Ref<Silhouette> silhouette() const;
    Ref<Picture> picture(double densityX, double densityY) const;

private:
    PaintedBox painted(double densityX, double densityY) const;

    Ref<DrawingFile> _file;
    std::string _id;
    Rectangle _bounds;
    Rectangle _ink;
    double _blur;
    std::optional<Rectangle> _plain;
    mutable std::vector<Weak<Picture>> _pictures;
    mutable Weak<Silhouette> _silhouette;
};

/// Shows a part of an art file.
class Drawing final : public DisplayObject {
public:
    explicit Drawing(Ref<DrawingPart> part) : _part(std::move(part)) {}
    bool covers(Point local) const override;

protected:
    void paint(cairo_t* cairo) const override { _part->paint(cairo); }
    void addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const override;
    Rectangle inkBounds() const override { return _part->ink(); }
    bool isDrawing() const override { return true; }
    std::optional<Rectangle> plainRectangle() const override { return _part->plain(); }
    Ref<Picture> makePicture(double densityX, double densityY) const override;

private:
    Ref<DrawingPart> _part;
    mutable Ref<Silhouette> _silhouette; ///< made when it is first touched
};

} // namespace zumo::vec
