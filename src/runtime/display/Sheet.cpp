#include "runtime/display/Sheet.h"

#include "runtime/display/Renderer.h"

namespace zumo {

Sheet::Sheet(Bitmap bitmap)
    : _width(bitmap.width),
      _height(bitmap.height),
      _pixels(std::move(bitmap)),
      _changed{{0, 0, _width, _height}},
      _opaque(std::ranges::all_of(_pixels.pixels, [](auto pixel) { return pixel >> 24 == 0xFF; })) {}

Sheet::~Sheet() {
    if (_name) Renderer::forget(_context, _name);
}

/// Rows of equal height, filled from the left; what is given back is used again. The pixels stay in memory as well, so
/// that a new window shows them too.
class SharedSheet {
public:
    static constexpr int side = 1024;
    Ref<Sheet> sheet = make<Sheet>(Bitmap(side, side));

    SharedSheet() { sheet->_keepPixels = true; }

    /// Its outermost pixels are written twice: drawn larger, the bitmap never mixes with its neighbours.
    void write(int x, int y, const Bitmap& bitmap) {
        int width = bitmap.width + 2, height = bitmap.height + 2;
        for (int row = 0; row < height; ++row) {
            auto* source = &bitmap.pixels[std::size_t(std::clamp(row - 1, 0, bitmap.height - 1)) * bitmap.width];
            auto* target = &sheet->_pixels.pixels[std::size_t(y + row) * side + x];
            target[0] = source[0];
            std::copy_n(source, bitmap.width, target + 1);
            target[width - 1] = source[bitmap.width - 1];
        }
        sheet->_changed.push_back({x, y, width, height});
    }

    std::optional<Point> take(int width, int height) {
        // Heights go in steps, so that texts of one size share rows whatever letters they have.
        int step = height <= 32 ? 4 : height <= 128 ? 16 : 32;
        int rowHeight = (height + step - 1) / step * step;
        for (auto& row : _rows)
            if (row.height == rowHeight)
                if (auto x = row.take(width)) return Point{*x, double(row.y)};
        if (_bottom + rowHeight > side) return std::nullopt;
        _rows.push_back({_bottom, rowHeight, {{0, side}}});
        _bottom += rowHeight;
        return Point{*_rows.back().take(width), double(_rows.back().y)};
    }

    void giveBack(const Rectangle& place) {
        for (auto& row : _rows)
            if (row.y == int(place.y)) row.giveBack(int(place.x), int(place.width));
        while (!_rows.empty() && _rows.back().free.size() == 1 && _rows.back().free[0].width == side) {
            _bottom = _rows.back().y;
            _rows.pop_back();
        }
    }

    bool empty() const { return _rows.empty(); }

private:
    struct Gap {
        int x, width;
    };
    struct Row {
        int y, height;
        std::vector<Gap> free; ///< from left to right

        std::optional<double> take(int width) {
            auto gap = std::ranges::find_if(free, [&](auto& gap) { return gap.width >= width; });
            if (gap == free.end()) return std::nullopt;
            int x = gap->x;
            gap->x += width;
            gap->width -= width;
            if (gap->width == 0) free.erase(gap);
            return x;
        }
        void giveBack(int x, int width) {
            auto next = std::ranges::find_if(free, [&](auto& gap) { return gap.x > x; });
            auto here = free.insert(next, {x, width});
            if (auto after = here + 1; after != free.end() && here->x + here->width == after->x) {
                here->width += after->width;
                free.erase(after);
            }
            if (here != free.begin())
                if (auto before = here - 1; before->x + before->width == here->x) {
                    before->width += here->width;
                    free.erase(here);
                }
        }
    };
    std::vector<Row> _rows;
    int _bottom = 0;
};

namespace {
/// Never destroyed: textures that live to the very end still give their places back.
std::vector<SharedSheet>& sharedSheets() {
    static auto& sheets = *new std::vector<SharedSheet>;
    return sheets;
}
} // namespace

SharedPlace takeSharedPlace(const Bitmap& bitmap) {
    int width = bitmap.width + 2, height = bitmap.height + 2;
    auto& sheets = sharedSheets();
    std::optional<Point> place;
    auto shared = std::ranges::find_if(sheets, [&](auto& one) { return bool(place = one.take(width, height)); });
    if (shared == sheets.end()) {
        shared = sheets.emplace(sheets.end());
        place = shared->take(width, height);
    }
    shared->write(int(place->x), int(place->y), bitmap);
    return {shared->sheet, {place->x, place->y, double(width), double(height)}};
}

void returnSharedPlace(const SharedPlace& place) {
    auto& sheets = sharedSheets();
    auto owner = std::ranges::find(sheets, place.sheet, &SharedSheet::sheet);
    if (owner == sheets.end()) return;
    owner->giveBack(place.pixels);
    // One stays: there is always a next text.
    if (owner->empty() && sheets.size() > 1) sheets.erase(owner);
}

} // namespace zumo
