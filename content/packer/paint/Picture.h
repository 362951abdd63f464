#pragma once

#include <cairo/cairo.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace zumo::paint {

struct Colour {
    double r = 0, g = 0, b = 0, a = 1;

    constexpr Colour() = default;
    constexpr Colour(double red, double green, double blue, double alpha = 1) : r(red), g(green), b(blue), a(alpha) {}
    /// 0xRRGGBB
    constexpr explicit Colour(std::uint32_t rgb, double alpha = 1)
        : r((rgb >> 16 & 255) / 255.0), g((rgb >> 8 & 255) / 255.0), b((rgb & 255) / 255.0), a(alpha) {}
    /// "#rrggbb" or "#rrggbbaa"; false for anything else.
    static bool parse(std::string_view text, Colour& into);

    constexpr Colour alpha(double value) const { return {r, g, b, value}; }
    /// The way to another colour: 0 is this one, 1 the other.
    constexpr Colour mix(const Colour& o, double t) const {
        return {r + (o.r - r) * t, g + (o.g - g) * t, b + (o.b - b) * t, a + (o.a - a) * t};
    }
    constexpr Colour lighter(double t) const { return mix({1, 1, 1, a}, t); }
    constexpr Colour darker(double t) const { return mix({0, 0, 0, a}, t); }
};

constexpr Colour white{1, 1, 1}, black{0, 0, 0};

struct Stop {
    double at;
    Colour colour;
};
using Pattern = std::shared_ptr<cairo_pattern_t>;
Pattern linear(double x0, double y0, double x1, double y1, const std::vector<Stop>& stops);
Pattern radial(double x, double y, double radius, const std::vector<Stop>& stops);

/// A picture in premultiplied colours. It is measured in design units; one unit is `scale` pixels wide, so that every
/// painter serves all screen sizes. Copies are cheap to pass on and share their pixels until one asks for clone().
class Picture {
public:
    Picture() = default;
    Picture(double width, double height, double scale = 1);

    double width() const { return _width; }
    double height() const { return _height; }
    double scale() const { return _scale; }
    int columns() const;
    int rows() const;
    explicit operator bool() const { return _surface != nullptr; }

    std::uint32_t* row(int y);
    const std::uint32_t* row(int y) const;
    Picture clone() const;
    /// The part that starts at (x, y), as a picture of its own.
    Picture cut(double x, double y, double width, double height) const;
    /// Turned by 90 degrees against the clock.
    Picture turnedLeft() const;
    /// Drawn anew at another size.
    Picture resized(double width, double height) const;

    cairo_surface_t* surface() const { return _surface.get(); }
    std::vector<std::uint8_t> webp() const;
    /// Without transparency, for photographs-to-be.
    std::vector<std::uint8_t> jpeg(int quality = 90) const;

private:
    std::shared_ptr<cairo_surface_t> _surface;
    double _width = 0, _height = 0, _scale = 1;
};

/// Draws on a picture. Paths are built with cairo itself: a Pen is a cairo_t wherever one is wanted.
class Pen {
public:
    explicit Pen(const Picture& picture);
    ~Pen();
    Pen(const Pen&) = delete;
    Pen& operator=(const Pen&) = delete;
    operator cairo_t*() const { return _cairo; }

    void use(const Colour& colour) { cairo_set_source_rgba(_cairo, colour.r, colour.g, colour.b, colour.a); }
    void use(const Pattern& pattern) { cairo_set_source(_cairo, pattern.get()); }
    template<class Source>
    void fill(const Source& source) {
        use(source), cairo_fill(_cairo);
    }
    template<class Source>
    void fillKeep(const Source& source) {
        use(source), cairo_fill_preserve(_cairo);
    }
    template<class Source>
    void stroke(const Source& source, double width) {
        use(source), cairo_set_line_width(_cairo, width), cairo_stroke(_cairo);
    }
    /// Everything, or what a clip leaves.
    template<class Source>
    void cover(const Source& source) {
        use(source), cairo_paint(_cairo);
    }
    void draw(const Picture& picture, double x, double y, double alpha = 1,
              cairo_operator_t with = CAIRO_OPERATOR_OVER);
    void drawCentred(const Picture& picture, double x, double y, double alpha = 1) {
        draw(picture, x - picture.width() / 2, y - picture.height() / 2, alpha);
    }

private:
    cairo_t* _cairo;
};

/// The same numbers for the same seed, on every machine.
class Chance {
public:
    explicit Chance(std::uint64_t seed) : _state(seed * 0x9E3779B97F4A7C15ull + 1) {}
    std::uint64_t next();
    double unit() { return static_cast<double>(next() >> 11) * 0x1.0p-53; }
    double between(double low, double high) { return low + (high - low) * unit(); }

private:
    std::uint64_t _state;
};

} // namespace zumo::paint
