/*
 * Bends and tilts one picture of a horse into the frames of a rearing and a galloping animal, once
 * plain and once whitened. A still picture from painted() goes through stride(), which swings legs
 * and tail for one moment of the gallop, and then through turned(), which tilts and lifts it. Time
 * runs from 0 to 1 for a full cycle. Without a horse in the theme, nothing is made.
 */
#include "content/packer/Art.h"
#include "content/packer/paint/Shapes.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double pi = std::numbers::pi;
constexpr int strides = 6;

// Eases from 0 to 1 with a flat start and end, so that bent parts join the still ones without a
// crease. `from` and `to` must differ.
double smooth(double from, double to, double at) {
    const double t = std::clamp((at - from) / (to - from), 0.0, 1.0);
    return t * t * (3 - 2 * t);
}

/// One moment of a gallop. The legs of a horse that looks to the left are swung to and fro, those in front and those
/// behind in turn.
Picture stride(const Picture& horse, double time) {
    Picture moved(horse.width(), horse.height(), horse.scale());
    const int columns = horse.columns(), rows = horse.rows();
    const double front = std::sin(time * 2 * pi), behind = std::sin(time * 2 * pi + 2.5);
    for (int y = 0; y < rows; ++y) {
        const double v = static_cast<double>(y) / rows, leg = smooth(0.56, 1, v);
        auto to = moved.row(y);
        for (int x = 0; x < columns; ++x) {
            // Full weight for the hind legs begins at u = 0.56, for the tail at 0.86; the passages
            // between are soft.
            const double u = static_cast<double>(x) / columns, isBehind = smooth(0.36, 0.56, u),
                         tail = smooth(0.78, 0.86, u);
            // Each target pixel looks up where it comes from, so no holes open. Hence a positive
            // swing moves a leg to the right, by up to 15% of the width at the hooves, and a swing
            // to either side lifts it by up to 5% of the height.
            const double swing = (front * (1 - isBehind) + behind * isBehind) * (1 - tail);
            // The tail waves by itself.
            const double fromX = x - columns * 0.15 * swing * leg,
                         fromY =
                             y + rows * (0.05 * std::abs(swing) * leg - 0.05 * tail * std::sin(time * 2 * pi + u * 9));
            const int left = static_cast<int>(std::floor(fromX)), top = static_cast<int>(std::floor(fromY));
            // Mixing needs four neighbours within the source, so pixels without them are left as
            // the new picture has them.
            if (left < 0 || top < 0 || left + 1 >= columns || top + 1 >= rows) continue;
            const double right = fromX - left, low = fromY - top;
            const std::uint32_t* lines[] = {horse.row(top) + left, horse.row(top + 1) + left};
            std::uint32_t pixel = 0;
            for (int shift = 0; shift < 32; shift += 8) {
                const auto channel = [&](std::uint32_t from) { return static_cast<double>(from >> shift & 255); };
                const double above = channel(lines[0][0]) * (1 - right) + channel(lines[0][1]) * right,
                             below = channel(lines[1][0]) * (1 - right) + channel(lines[1][1]) * right;
                pixel |= static_cast<std::uint32_t>(above * (1 - low) + below * low + 0.5) << shift;
            }
            to[x] = pixel;
        }
    }
    return moved;
}

// The margin added at the top, 12% of the height, gives room for `rise`, which makeHorses keeps to
// 6% at most. The origin moves to the horse's middle first, so that it turns about that.
Picture turned(const Picture& picture, double angle, double rise) {
    const double margin = picture.height() * 0.12;
    return drawn(picture.width(), picture.height() + margin, picture.scale(), [&](Pen& pen) {
        cairo_translate(pen, picture.width() / 2, picture.height() / 2 + margin - rise);
        cairo_rotate(pen, angle);
        pen.drawCentred(picture, 0, 0);
    });
}

Picture painted(const std::string& figure, double size, double scale, bool isWhite) {
    auto horse = rounded(emoji(figure, size, scale, size * 0.11), size * 0.1, 0.55);
    if (isWhite) {
        saturate(horse, 0.12);
        Pen pen(horse);
        cairo_set_operator(pen, CAIRO_OPERATOR_ATOP);
        pen.cover(linear(0, 0, 0, horse.height(), {{0, Colour(0.96, 0.97, 1, 0.62)}, {1, Colour(0.7, 0.8, 1, 0.5)}}));
    }
    return drawn(horse.width(), horse.height(), scale, [&](Pen& pen) {
        pen.draw(glow(horse, isWhite ? Colour(0.75, 0.85, 1, 0.8) : Colour(0, 0, 0, 0.7), size * 0.025), 0, 2);
        pen.draw(horse, 0, 0);
    });
}
} // namespace

void makeHorses(Product& product, const Machine& machine) {
    auto* figure = machine.theme->find("horse");
    if (!figure) return;
    const double s = product.scale();
    auto params = product.notes["params"].clone();
    params.set("horse_sound", "S_568");
    Sheet sheet(machine.id + "_horses", Priority::onDemand);
    const auto leave = [&](const std::string& id, const std::vector<Picture>& frames) {
        params.set(id, id);
        sheet.animation(id, frames);
    };
    for (bool isWhite : {false, true}) {
        // It rears up where it stands.
        auto standing = stride(painted(figure->text(), 236, s, isWhite), 0.25);
        if (isWhite) {
            auto mirrored = drawn(standing.width(), standing.height(), s, [&](Pen& pen) {
                cairo_translate(pen, standing.width(), 0), cairo_scale(pen, -1, 1);
                pen.draw(standing, 0, 0);
            });
            standing = mirrored;
        }
        // Cairo turns clockwise for positive angles, so 0.3 raises the left side, where the plain
        // horse has its head. The mirrored one looks to the right and needs the opposite sign.
        leave(isWhite ? "horse_bonusgame" : "horse_basegame", {turned(standing, isWhite ? -0.3 : 0.3, 0)});
        const auto running = painted(figure->text(), 330, s, isWhite);
        std::vector<Picture> frames;
        // Times go from 0 to 5/6. A frame at 1 would repeat the first, since the waves used here
        // all have a period of 1.
        for (int i = 0; i < strides; ++i) {
            const double time = static_cast<double>(i) / strides;
            frames.push_back(turned(stride(running, time), 0.07 * std::sin(time * 2 * pi + 0.6),
                                    running.height() * 0.06 * (0.5 + 0.5 * std::sin(time * 2 * pi + 2))));
        }
        leave(isWhite ? "horse_bonus_anim" : "horse_anim", frames);
    }
    product.notes.set("params", params);
    sheet.leaveIn(product, "rooms/" + machine.key);
}

} // namespace zumo::packer
