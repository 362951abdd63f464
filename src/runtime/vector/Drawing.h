#pragma once

#include "runtime/vector/DisplayObject.h"

#include <mutex>

typedef struct _RsvgHandle RsvgHandle;

namespace zumo::vec {

/// The plain drawing of an art file, in parts that are painted one by one.
class DrawingFile final : public Object {
public:
    /// `blur`: how far soft edges may reach beyond the shapes.
    DrawingFile(std::string svg, double width, double height, double blur);
    ~DrawingFile() override;

    /// Around the shapes, without soft edges.
    Rectangle bounds(const std::string& part) const;
    double blur() const { return _blur; }
    void paint(cairo_t* cairo, const std::string& part) const;
    /// Everything that has a shape in full strength, also what is transparent.
    void paintShape(cairo_t* cairo, const std::string& part) const;

private:
    void paint(RsvgHandle* handle, cairo_t* cairo, const std::string& part) const;
    std::string _svg;
    double _width, _height, _blur;
    RsvgHandle* _handle;
    mutable RsvgHandle* _opaque = nullptr;
};

/// One part of it, and the pictures that all its showings share.
class DrawingPart final : public Object {
public:
    DrawingPart(Ref<DrawingFile> file, std::string id, bool soft, std::optional<Rectangle> plain);

    const Rectangle& bounds() const { return _bounds; }
    const Rectangle& ink() const { return _ink; }
    const std::optional<Rectangle>& plain() const { return _plain; }
    void paint(cairo_t* cairo) const { _file->paint(cairo, _id); }
    bool covers(Point point) const;
    Ref<Picture> picture(double densityX, double densityY) const;

private:
    Ref<DrawingFile> _file;
    std::string _id;
    Rectangle _bounds;
    Rectangle _ink;
    std::optional<Rectangle> _plain; ///< when it is nothing but a rectangle
    mutable std::vector<Ref<Picture>> _pictures;
    mutable Bitmap _shape;
    mutable double _shapeDensity = 0;
};

/// Shows a part of an art file.
class Drawing final : public DisplayObject {
public:
    explicit Drawing(Ref<DrawingPart> part) : _part(std::move(part)) {}
    bool covers(Point local) const override { return _part->covers(local); }

protected:
    void paint(cairo_t* cairo) const override { _part->paint(cairo); }
    void addBounds(const Matrix& matrix, std::optional<Rectangle>& box) const override;
    Rectangle inkBounds() const override { return _part->ink(); }
    bool isDrawing() const override { return true; }
    std::optional<Rectangle> plainRectangle() const override { return _part->plain(); }
    Ref<Picture> makePicture(double densityX, double densityY) const override;

private:
    Ref<DrawingPart> _part;
};

} // namespace zumo::vec
