/*
 * Paints the pictures of a wheel bonus and puts them, together with their scene, into one sheet
 * for the machine's room. The helpers build each part the same way: a plain white shape first,
 * then shadow, relief and colour derived from that shape's alpha. makeWheel checks the bonus,
 * paints the static scene with its board, calls the helpers at the product's scale and then
 * records the picture names in the product's notes. The slices are lettered from the same "pays"
 * list that the bonus holds for the server, so place i on the wheel is entry i of that list.
 */
#include "content/packer/Art.h"
#include "content/packer/FrameArt.h"
#include "content/packer/Scenery.h"
#include "content/packer/paint/Widgets.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double pi = std::numbers::pi;
constexpr double size = 600, middle = size / 2;
constexpr std::size_t places = 24;

// Eight colours go into 24 places exactly three times, so the last slice and the first do not
// share a colour. Another number of places or colours needs a new look at that seam.
const Colour colours[] = {Colour(0xE8344A), Colour(0xFFF4DC), Colour(0x1E8FD0), Colour(0xFFC42E),
                          Colour(0x16A88A), Colour(0xFFF4DC), Colour(0xF0702A), Colour(0x7A4AC8)};

/// A slice for each place. They follow each other against the clock, since the wheel turns with it.
Picture wheel(const std::vector<std::string>& values, double s) {
    auto disc = drawn(size, size, s, [&](Pen& pen) {
        const auto whole = drawn(size, size, s, [&](Pen& p) { circle(p, middle, middle, middle - 8), p.fill(white); });
        pen.draw(emboss(whole, gold, 9), 0, 0);
        for (std::size_t i = 0; i < places; ++i) {
            // Place 0 is at the top and each next one lies 15 degrees further against the clock,
            // because cairo's angles grow clockwise on the screen. Place 6 is thus at -pi, on the
            // left.
            const double slice = 2 * pi / places, angle = -pi / 2 - slice * static_cast<double>(i);
            // A value of more than three characters, such as "1000", makes its slice the dark one
            // with golden letters, whatever its colour in the cycle would be.
            const bool isBest = values[i].size() > 3;
            const auto colour = isBest ? Colour(0x1A1030) : colours[i % std::size(colours)];
            cairo_move_to(pen, middle, middle);
            cairo_arc(pen, middle, middle, middle - 34, angle - slice / 2, angle + slice / 2);
            cairo_close_path(pen);
            // The path must survive the fill, since the border below strokes the same slice.
            pen.fillKeep(radial(
                middle, middle, middle - 34,
                {{0, colour.darker(0.35)}, {0.6, colour}, {0.95, colour.lighter(0.15)}, {1, colour.darker(0.2)}}));
            pen.stroke(Colour(0xFFE9A8), 2.4);
            cairo_save(pen);
            // The origin moves to radius 208 on the slice's middle line and turns with it, so the
            // value reads along the radius, from the hub towards the rim. The save and restore
            // around it keep the next slice from inheriting the turn.
            cairo_translate(pen, middle + (middle - 92) * std::cos(angle), middle + (middle - 92) * std::sin(angle));
            cairo_rotate(pen, angle);
            // Only the cream slices pass 2.2: 0xFFF4DC sums to about 2.82, while the yellow
            // 0xFFC42E comes to about 1.95. They get dark letters with a pale glow, the others
            // bright letters with a dark one.
            const bool isLight = !isBest && colour.r + colour.g + colour.b > 2.2;
            const auto letters = lettering(values[i], fonts::heavy.sized(44), s, 4, 104);
            pen.drawCentred(glow(letters, isLight ? Colour(1, 1, 1, 0.8) : Colour(0, 0, 0, 0.7), 2.4, 1.6), 0, 1);
            pen.drawCentred(tinted(letters, isLight ? Colour(0x6A1A30) : isBest ? Colour(0xFFE070) : white), 0, 0);
            cairo_restore(pen);
        }
        for (int i = 0; i < 48; ++i) { // lamps round the rim
            // Radius 279 is midway between the slices' edge at 266 and the gold rim's at 292. The
            // half step puts two lamps on each slice, 3.75 degrees to either side of its middle,
            // so none sits on a border.
            const double angle = 2 * pi * (i + 0.5) / 48, x = middle + (middle - 21) * std::cos(angle),
                         y = middle + (middle - 21) * std::sin(angle);
            pen.cover(radial(x, y, 13, {{0, Colour(1, 0.95, 0.7, 0.6)}, {1, Colour(1, 0.9, 0.5, 0)}}));
            circle(pen, x, y, 5.4);
            pen.fill(radial(x - 1, y - 1.5, 6, {{0, white}, {0.5, Colour(0xFFF3B8)}, {1, Colour(0xFFB020)}}));
        }
    });
    return disc;
}

/// Two legs that carry it, and the cabins' shadows between them.
Picture stand(double s) {
    constexpr double width = 520, height = 400;
    return drawn(width, height, s, [&](Pen& pen) {
        const auto legs = drawn(width, height, s, [&](Pen& p) {
            // The side mirrors one leg into the other. Near the top they overlap around the
            // middle, and at the foot they stand 360 apart.
            for (double side : {-1.0, 1.0}) {
                polygon(p, {{width / 2 - 16 * side, 0},
                            {width / 2 + 18 * side, 0},
                            {width / 2 + 236 * side, height},
                            {width / 2 + 180 * side, height}});
                p.fill(white);
            }
            // The crossbars run from 70 to 450, which ends them inside the slanting legs at both
            // heights. A change to the legs' slope has to keep that, or the bars stick out or fall
            // short.
            for (double y : {330.0, 365.0}) cairo_rectangle(p, width / 2 - 190, y, 380, 12), p.fill(white);
        });
        pen.draw(glow(legs, Colour(0, 0, 0, 0.6), 6), 0, 4);
        pen.draw(emboss(legs, candy(Colour(0xF4F0FF)), 7), 0, 0);
    });
}

// Layers from the back: shadow, gold ring, blue disc, then the figure. The disc's radius of 48
// against the ring's 64 leaves 16 of gold to be seen.
Picture hub(const std::string& figure, double s) {
    return drawn(150, 150, s, [&](Pen& pen) {
        const auto disc = drawn(150, 150, s, [&](Pen& p) { circle(p, 75, 75, 64), p.fill(white); });
        pen.draw(glow(disc, Colour(0, 0, 0, 0.7), 5), 0, 3);
        pen.draw(emboss(disc, gold, 9), 0, 0);
        circle(pen, 75, 75, 48);
        pen.fill(radial(66, 60, 60, {{0, Colour(0x4AB8F0)}, {1, Colour(0x0A4A8A)}}));
        pen.drawCentred(rounded(emoji(figure, 72, s, 4), 8, 0.5), 75, 75);
    });
}

// The lit form is just the glow of the same outline on a canvas of the same size, so it fits over
// the plain pointer when both are placed at one spot.
Picture pointer(bool isLit, double s) {
    return drawn(110, 120, s, [&](Pen& pen) {
        const auto shape = drawn(110, 120, s, [](Pen& p) {
            cairo_move_to(p, 55, 108);
            cairo_curve_to(p, 44, 76, 22, 66, 22, 42);
            // The arc goes over the top from (22, 42) to (88, 42), where the curves on either side
            // end and begin, so the outline has no extra joining line.
            cairo_arc(p, 55, 42, 33, pi, 2 * pi);
            cairo_curve_to(p, 88, 66, 66, 76, 55, 108);
            p.fill(white);
        });
        if (isLit) return pen.draw(glow(shape, Colour(0xFFF070), 8, 2.4), 0, 0);
        pen.draw(glow(shape, Colour(0, 0, 0, 0.7), 4), 0, 3);
        pen.draw(emboss(shape, candy(Colour(0xE8243A)), 10), 0, 0);
        circle(pen, 55, 42, 13), pen.fill(Colour(0xFFF4DC));
    });
}

/// Runs round the hub.
Picture arrow(double s) {
    return drawn(300, 300, s, [&](Pen& pen) {
        const auto shape = drawn(300, 300, s, [](Pen& p) {
            cairo_arc(p, 150, 150, 112, -pi * 0.95, -pi * 0.12);
            p.stroke(white, 24);
            // The head is set at -0.1 pi, a little past the stroke's end at -0.12 pi, and so
            // covers the blunt end of the band.
            const double x = 150 + 112 * std::cos(-pi * 0.1), y = 150 + 112 * std::sin(-pi * 0.1);
            polygon(p, {{x - 34, y - 8}, {x + 32, y - 16}, {x + 8, y + 42}});
            p.fill(white);
        });
        pen.draw(glow(shape, Colour(0, 0, 0, 0.8), 5), 0, 3);
        pen.draw(emboss(shape, candy(Colour(0x35D060)), 6), 0, 0);
    });
}
} // namespace

// Needs exactly 24 pays and a place to paint, both checked before any painting, since the loops
// below and in wheel index by the fixed number of places.
void makeWheel(Product& product, const Machine& machine, const Bonus& bonus) {
    const auto& pays = bonus.server["pays"];
    if (pays.size() != places) machine.theme->fail(fmt::format("the wheel has {} places, not {}", places, pays.size()));
    if (!bonus.place) machine.theme->fail("the wheel wants a \"place\"");
    const double s = product.scale();
    std::vector<std::string> values;
    for (std::size_t i = 0; i < places; ++i) values.push_back(text(pays[i]));

    auto pier = paintScene(*bonus.place, s);
    {
        Pen pen(pier);
        // What is said stands on a board beside the wheel.
        const auto post = drawn(1280, 800, s, [](Pen& p) {
            for (double x : {846.0, 1142.0}) roundRect(p, x, 640, 24, 160, 4), p.fill(white);
        });
        pen.draw(emboss(post, bronze, 5), 0, 0);
        plate(pen, 772, 250, 468, 400, {.top = Colour(0x14608A), .bottom = Colour(0x06283E), .radius = 30, .rim = 11},
              s);
        pen.drawCentred(
            sign(lettering(bonus.name, fonts::script.sized(46), s, 16, 420), {.bevel = 3, .outlineWidth = 3}), 1006,
            300);
        plate(pen, 906, 494, 200, 130, {}, s);
        pen.drawCentred(tinted(lettering("SPINS LEFT", fonts::narrow.sized(30), s, 4), Colour(0xFFD84A)), 1006, 466);
    }

    // The product's params are cloned, extended and set again at the end, so entries already there
    // are kept.
    auto params = product.notes["params"].clone(), assets = Value::record();
    Sheet sheet(machine.id + "_wheel", Priority::onDemand);
    // One id serves as the animation's name and as key and value in the notes, so a picture cannot
    // be listed under another name than it has in the sheet. Scenery is entered in params as well
    // as in the bonus's assets.
    const auto leave = [&](const std::string& id, const Picture& picture, bool isScenery = false) {
        sheet.animation(id, {picture});
        assets.set(id, id);
        if (isScenery) params.set(id, id);
    };
    leave("wheel", wheel(values, s), true);
    leave("Wheel_Bg", stand(s), true);
    leave("wheel_top", hub(Frame(*machine.theme).figure, s), true);
    leave("pointer", pointer(false, s));
    leave("pointer_glow", pointer(true, s));
    leave("arrow", arrow(s));
    leave("BG_Static", pier, true);
    sheet.leaveIn(product, "rooms/" + machine.key);
    product.notes.set("params", params);
    product.notes.edit("bonuses").set(bonus.id, assets);
}

} // namespace zumo::packer
