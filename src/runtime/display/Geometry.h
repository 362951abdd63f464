#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>

namespace zumo {

/// 24 bits: red, green, blue. Transparency is always told apart.
using Color = std::uint32_t;

struct Point {
    double x = 0;
    double y = 0;

    Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    Point operator*(double factor) const { return {x * factor, y * factor}; }
    double length() const { return std::hypot(x, y); }
    bool operator==(const Point&) const = default;
};

struct Rectangle {
    double x = 0;
    double y = 0;
    double width = 0;
    double height = 0;

    double right() const { return x + width; }
    double bottom() const { return y + height; }
    Point center() const { return {x + width / 2, y + height / 2}; }
    bool empty() const { return !(width > 0 && height > 0); }
    /// The left and upper edges belong to it, the right and lower ones do not.
    bool contains(Point p) const { return p.x >= x && p.y >= y && p.x < right() && p.y < bottom(); }

    /// What both cover; empty when they are apart.
    Rectangle intersection(const Rectangle& other) const {
        double left = std::max(x, other.x);
        double top = std::max(y, other.y);
        return {left, top, std::max(0.0, std::min(right(), other.right()) - left),
                std::max(0.0, std::min(bottom(), other.bottom()) - top)};
    }
    /// The smallest rectangle around both.
    Rectangle united(const Rectangle& other) const {
        double left = std::min(x, other.x);
        double top = std::min(y, other.y);
        return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
    }
    Rectangle grown(double margin) const { return {x - margin, y - margin, width + 2 * margin, height + 2 * margin}; }
    bool operator==(const Rectangle&) const = default;
};

/// Between two rectangles, for tweens. A clip that was not there at the start is at once what it shall be.
inline Rectangle mix(const Rectangle& from, const Rectangle& to, double share) {
    auto between = [&](double a, double b) { return share == 1 ? b : a + (b - a) * share; };
    return {between(from.x, to.x), between(from.y, to.y), between(from.width, to.width),
            between(from.height, to.height)};
}
inline std::optional<Rectangle> mix(const std::optional<Rectangle>& from, const std::optional<Rectangle>& to,
                                    double share) {
    return from && to ? mix(*from, *to, share) : to;
}

/// Maps a point (x, y) to (a x + c y + tx, b x + d y + ty).
struct Matrix {
    double a = 1;
    double b = 0;
    double c = 0;
    double d = 1;
    double tx = 0;
    double ty = 0;

    Point operator*(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    /// First `inner`, then this one: parent * child.
    Matrix operator*(const Matrix& inner) const {
        return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
                b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
    /// Nothing for a matrix that flattens everything, such as one of scale 0.
    std::optional<Matrix> inverse() const {
        double det = a * d - b * c;
        if (!(std::abs(det) > 1e-12)) return std::nullopt;
        return Matrix{d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
    }
    /// The upright box around the mapped rectangle.
    Rectangle boxOf(const Rectangle& r) const {
        Point origin = *this * Point{r.x, r.y};
        double ax = a * r.width, cx = c * r.height, by = b * r.width, dy = d * r.height;
        return {origin.x + std::min(ax, 0.0) + std::min(cx, 0.0), origin.y + std::min(by, 0.0) + std::min(dy, 0.0),
                std::abs(ax) + std::abs(cx), std::abs(by) + std::abs(dy)};
    }
    /// How much larger things get, on the average of both axes.
    double scale() const { return std::sqrt(std::abs(a * d - b * c)); }
    bool operator==(const Matrix&) const = default;
};

} // namespace zumo
