/*
 * Collects textured quads, four vertices each, and groups neighbouring ones that share sheet,
 * smoothing, blend and clip into commands. add() and fill() write the corners, beginCommand()
 * starts or resumes a command, and a change of clip resets _current, so that no quad joins a
 * command begun under another clip. begin() must come first for each picture; it keeps the vertex
 * memory for reuse.
 */
#include "runtime/display/Batch.h"

#include "runtime/display/Sheet.h"

namespace zumo {

namespace {
constexpr float largeArea = 256 * 256; ///< pixels
}

// Gives alpha, blue, green and red from the highest byte down, with the colours already multiplied
// by alpha. For 0xFF8000 at 0.5, opacity is 128, red becomes 128 and green 64, so the result is
// 0x80004080.
std::uint32_t packColor(Color color, double alpha) {
    auto opacity = static_cast<std::uint32_t>(std::clamp(alpha, 0.0, 1.0) * 255 + 0.5);
    if (opacity == 255) return 0xFF000000u | (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF);
    auto channel = [&](int shift) { return ((color >> shift & 0xFF) * opacity + 127) / 255; };
    return opacity << 24 | channel(0) << 16 | channel(8) << 8 | channel(16);
}

void Batch::begin(int width, int height) {
    _width = width;
    _height = height;
    _count = 0;
    _commands.clear();
    clearClips();
}

void Batch::clearClips() {
    _clips.clear();
    _clip = {0, 0, _width, _height};
    _current = nullptr;
}

// At least doubles, so that repeated growth stays cheap, and leaves room for the quads asked for:
// from nothing, one quad gives 4096 vertices. Only the _count vertices in use are copied.
void Batch::grow(std::size_t quads) {
    _room = std::max(_room * 2, _count + std::max<std::size_t>(quads * 4, 4096));
    auto larger = std::make_unique_for_overwrite<Vertex[]>(_room);
    std::copy_n(_vertices.get(), _count, larger.get());
    _vertices = std::move(larger);
}

void Batch::beginCommand(Sheet& sheet, bool smooth, Blend blend) {
    // After a clip has come and gone, the last command may still do.
    auto* last = _commands.empty() ? nullptr : &_commands.back();
    // Only the last command may be resumed; joining an earlier one would change the drawing order.
    // A new one starts at quad _count / 4, which relies on vertices coming in fours.
    if (!last || last->sheet.get() != &sheet || last->smooth != smooth || !(last->blend == blend) ||
        !(last->clip == _clip))
        last = &_commands.emplace_back(
            Command{Ref<Sheet>(&sheet), blend, smooth, _clip, static_cast<std::uint32_t>(_count / 4), 0});
    _current = last;
}

void Batch::add(const Texture& texture, const Matrix& toScreen, const Rectangle& box, std::uint32_t color, bool smooth,
                Blend blend) {
    auto& content = texture.content();
    // content is in fractions of the box: x 0.25 and width 0.5 in a box 100 wide draw only from 25
    // to 75.
    double width = content.width * box.width, height = content.height * box.height;
    Point corner = toScreen * Point{box.x + content.x * box.width, box.y + content.y * box.height};
    auto x = static_cast<float>(corner.x), y = static_cast<float>(corner.y);
    auto rightX = static_cast<float>(toScreen.a * width), rightY = static_cast<float>(toScreen.b * width);
    auto downX = static_cast<float>(toScreen.c * height), downY = static_cast<float>(toScreen.d * height);
    auto& place = texture.place();
    if (std::abs(rightX * downY) > largeArea) {
        // Backgrounds cost most where there is no graphics card: half of that is blending and smoothing in vain.
        Sheet& sheet = texture.sheet();
        if (sheet.opaque() && color >> 24 == 0xFF && blend == Blend{}) blend = {1, 0};
        auto whole = [](double value) { return std::abs(value - std::round(value)) < 1e-3; };
        // If upright texels fall exactly on pixels, one to one, smoothing would change nothing.
        // The tolerances absorb rounding; a mirrored picture fails the size test and stays smooth.
        if (rightY == 0 && downX == 0 && whole(x) && whole(y) && whole(place.x * sheet.width()) &&
            whole(place.y * sheet.height()) && std::abs(rightX - place.width * sheet.width()) < 1e-2 &&
            std::abs(downY - place.height * sheet.height()) < 1e-2)
            smooth = false;
    }
    auto u0 = static_cast<float>(place.x), v0 = static_cast<float>(place.y);
    auto u1 = static_cast<float>(place.right()), v1 = static_cast<float>(place.bottom());
    Vertex* corners = addQuads(texture, 1, smooth, blend);
    // Top left, top right, bottom left, bottom right, the order that corner() in fill() numbers
    // them in too.
    corners[0] = {x, y, u0, v0, color};
    corners[1] = {x + rightX, y + rightY, u1, v0, color};
    corners[2] = {x + downX, y + downY, u0, v1, color};
    corners[3] = {x + rightX + downX, y + rightY + downY, u1, v1, color};
}

void Batch::fill(const Matrix& toScreen, const Rectangle& box, std::uint32_t color) {
    if (!_white) _white = Texture::filled(0xFFFFFF, 4, 4);
    bool upright = (toScreen.b == 0 && toScreen.c == 0) || (toScreen.a == 0 && toScreen.d == 0);
    if (upright) return add(*_white, toScreen, box, color);

    // Slanting edges fade out over one pixel: lines would have steps otherwise.
    double alongX = std::hypot(toScreen.a, toScreen.b), alongY = std::hypot(toScreen.c, toScreen.d);
    // Written this way round, the test also turns away NaN, and it guards the divisions below.
    if (!(alongX > 0 && alongY > 0)) return;
    auto corner = [&](int i, double inward) {
        // Turns pixels on the screen into units of the box: at scale 2, half a pixel is 0.25
        // units.
        double x = inward / alongX, y = inward / alongY;
        Point at = toScreen * Point{i % 2 ? box.right() - x : box.x + x, i / 2 ? box.bottom() - y : box.y + y};
        auto& place = _white->place();
        return Vertex{float(at.x), float(at.y), float(place.center().x), float(place.center().y),
                      inward > 0 ? color : 0};
    };
    double inward = std::min({0.5, box.width * alongX / 2, box.height * alongY / 2});
    Vertex* vertices = addQuads(*_white, 5);
    for (int i : {0, 1, 2, 3}) *vertices++ = corner(i, inward);
    const int edges[4][2] = {{0, 1}, {1, 3}, {3, 2}, {2, 0}};
    // Each edge is a quad from half a pixel outside, where the colour is 0, to the rim of the
    // inner quad. The pairs go round the box.
    for (auto& [from, to] : edges) {
        *vertices++ = corner(from, -0.5);
        *vertices++ = corner(to, -0.5);
        *vertices++ = corner(from, inward);
        *vertices++ = corner(to, inward);
    }
}

void Batch::pushClip(const Matrix& toScreen, const Rectangle& rectangle) {
    _clips.push_back(_clip);
    Rectangle box = toScreen.boxOf(rectangle).intersection(
        {double(_clip.x), double(_clip.y), double(_clip.width), double(_clip.height)});
    // Edges are rounded, not sizes, so that adjoining clips meet: from 0.4 to 10.6 becomes 0 to
    // 11.
    int left = int(std::lround(box.x)), top = int(std::lround(box.y));
    _clip = {left, top, int(std::lround(box.right())) - left, int(std::lround(box.bottom())) - top};
    _current = nullptr;
}

// Needs a pushClip() that is still open; clearClips() forgets them all.
void Batch::popClip() {
    _clip = _clips.back();
    _clips.pop_back();
    _current = nullptr;
}

} // namespace zumo
