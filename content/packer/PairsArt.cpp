/*
 * Paints the art of a game of hidden pairs and writes the settings that place it: postcards laid
 * out on a table, or watches in pockets for any other game that comes here. makePairs paints the
 * scene with its title as one JPEG, then paints the faces and their shared back and collects them
 * in one Sheet. The record `assets` grows beside the sheet and names its animations, so an id
 * changed in one must change in the other. Both are handed to the product at the end.
 */
#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
Picture figure(const std::string& glyph, double size, double s) {
    return rounded(emoji(glyph, size, s, 4), size * 0.12, 0.5);
}

// Postcards
constexpr double cardWidth = 232, cardHeight = 184;

Picture paper(double s) {
    return drawn(cardWidth, cardHeight, s, [&](Pen& pen) {
        const auto sheet = drawn(cardWidth, cardHeight, s,
                                 [](Pen& p) { roundRect(p, 7, 5, cardWidth - 14, cardHeight - 14, 6), p.fill(white); });
        pen.draw(glow(sheet, Colour(0, 0, 0, 0.7), 4), 0, 4);
        roundRect(pen, 7, 5, cardWidth - 14, cardHeight - 14, 6);
        pen.fill(linear(0, 0, cardWidth, cardHeight, {{0, Colour(0xFFFDF4)}, {1, Colour(0xF2DFB8)}}));
    });
}

/// The side with the address, and a stamp.
Picture cardBack(const std::string& stamp, const Colour& colour, double s) {
    auto card = paper(s);
    Pen pen(card);
    // Everything below is measured on a grid of 214 by 158 and stretched to the card, by about
    // 1.08 across and 1.16 down, so the circles come out slightly taller than wide.
    cairo_scale(pen, cardWidth / 214, cardHeight / 158);
    cairo_move_to(pen, 108, 24), cairo_line_to(pen, 108, 128), pen.stroke(Colour(0xC8A878), 2);
    // Four lines of writing on the left, whose right ends draw in as 96, 92, 80 and 60. The last
    // pass stops early because the address on the right has only three lines.
    for (int line = 0; line < 4; ++line) {
        cairo_move_to(pen, 22, 44 + line * 22), cairo_line_to(pen, 96 - line * line * 4, 40 + line * 22);
        pen.stroke(Colour(0x5A7AC0, 0.75), 3);
        if (line == 3) continue;
        cairo_move_to(pen, 120, 88 + line * 18), cairo_line_to(pen, 192, 88 + line * 18);
        pen.stroke(Colour(0xB89868), 2);
    }
    cairo_rectangle(pen, 156, 18, 38, 46), pen.fill(colour);
    cairo_rectangle(pen, 159, 21, 32, 40), pen.fill(Colour(0xFFE9B0));
    pen.drawCentred(emoji(stamp, 26, s), 175, 41);
    // The postmark comes after the stamp so that it lies on it: the outer ring reaches x = 166,
    // and the stamp begins at 156.
    for (double radius : {20.0, 15.0}) circle(pen, 146, 52, radius), pen.stroke(Colour(0x2A3A6A, 0.65), 2);
    return card;
}

/// The side with the photograph.
Picture cardFace(const std::string& glyph, const Colour& sky, double s) {
    auto card = paper(s);
    Pen pen(card);
    cairo_rectangle(pen, 16, 14, cardWidth - 32, cardHeight - 32);
    // The path is kept because the clip below needs the same rectangle. Between the stops 0.7 and
    // 0.72 the colour jumps from sky to ground, which sets a horizon near y = 120.
    pen.fillKeep(
        linear(0, 14, 0, 164, {{0, sky}, {0.7, sky.lighter(0.6)}, {0.72, Colour(0xF0D090)}, {1, Colour(0xC89050)}}));
    cairo_save(pen);
    cairo_clip(pen);
    pen.draw(burst(260, s, sky.lighter(0.7), 14), cardWidth / 2 - 130, -80, 0.6, CAIRO_OPERATOR_SCREEN);
    pen.drawCentred(figure(glyph, 104, s), cardWidth / 2, 74);
    cairo_restore(pen);
    return card;
}

// Pockets, and the watches in them
constexpr double pocketWidth = 250, pocketHeight = 170, watchSize = 168;

Picture pocket(const std::string& emblem, const Colour& cloth, double s) {
    return drawn(pocketWidth, pocketHeight, s, [&](Pen& pen) {
        const auto bag = [](Pen& p) {
            cairo_move_to(p, 12, 14), cairo_line_to(p, pocketWidth - 12, 14);
            cairo_line_to(p, pocketWidth - 18, 118);
            cairo_curve_to(p, pocketWidth - 30, 158, 30, 158, 18, 118);
            cairo_close_path(p);
        };
        const auto shape = drawn(pocketWidth, pocketHeight, s, [&](Pen& p) { bag(p), p.fill(white); });
        pen.draw(glow(shape, Colour(0, 0, 0, 0.85), 7), 0, 5);
        pen.draw(emboss(shape, {{{0, cloth.lighter(0.3)}, {0.4, cloth}, {1, cloth.darker(0.5)}}, {}, 0, 0.6, 0.2}, 9),
                 0, 0);
        // A seam of golden thread, and a cuff with a button.
        const double stitches[] = {9, 7};
        cairo_save(pen);
        // Scaling about the pocket's middle puts the seam inside the edge. Its top comes to about
        // y = 25, and the cuff, drawn later down to y = 40, covers it.
        cairo_translate(pen, pocketWidth / 2, pocketHeight / 2), cairo_scale(pen, 0.88, 0.84);
        cairo_translate(pen, -pocketWidth / 2, -pocketHeight / 2);
        cairo_set_dash(pen, stitches, 2, 0), bag(pen), pen.stroke(Colour(0xFFD880, 0.9), 2.6);
        cairo_set_dash(pen, nullptr, 0, 0);
        cairo_restore(pen);
        pen.drawCentred(tinted(emoji(emblem, 46, s, 2), Colour(0xFFD880)), pocketWidth / 2, 68, 0.85);
        const auto cuff = drawn(pocketWidth, pocketHeight, s,
                                [](Pen& p) { roundRect(p, 6, 6, pocketWidth - 12, 34, 10), p.fill(white); });
        pen.draw(glow(cuff, Colour(0, 0, 0, 0.6), 3), 0, 3);
        pen.draw(emboss(cuff, candy(cloth.darker(0.25)), 6), 0, 0);
        const auto button =
            drawn(pocketWidth, pocketHeight, s, [&](Pen& p) { circle(p, pocketWidth / 2, 23, 12), p.fill(white); });
        pen.draw(emboss(button, gold, 5), 0, 0);
    });
}

Picture watch(const std::string& glyph, const Colour& dial, double s) {
    const double c = watchSize / 2;
    return drawn(watchSize, watchSize + 22, s, [&](Pen& pen) {
        // Case, stem and ring form one silhouette, so that they share a shadow and are embossed as
        // one piece of metal. The case is centred 22 units lower than the middle of a plain
        // square, which leaves room for the ring at the top.
        const auto metal = drawn(watchSize, watchSize + 22, s, [&](Pen& p) {
            circle(p, c, c + 22, c - 8), p.fill(white);
            roundRect(p, c - 11, 12, 22, 26, 5), p.fill(white);
            circle(p, c, 15, 13), p.stroke(white, 6);
        });
        pen.draw(glow(metal, Colour(0, 0, 0, 0.8), 5), 0, 4);
        pen.draw(emboss(metal, gold, 7), 0, 0);
        circle(pen, c, c + 22, c - 22);
        pen.fillKeep(radial(c - 12, c, c, {{0, white}, {0.5, dial.lighter(0.75)}, {1, dial}}));
        pen.stroke(Colour(0x5A3004), 2);
        for (int hour = 0; hour < 12; ++hour) {
            // 0.5236 is a twelfth of a turn in radians. Sine for x and negative cosine for y put
            // hour 0 at the top and run clockwise, since y grows downwards; hours 0, 3, 6 and 9
            // get the thick mark.
            const double angle = hour * 0.5236, x = std::sin(angle), y = -std::cos(angle);
            cairo_move_to(pen, c + x * (c - 26), c + 22 + y * (c - 26)),
                cairo_line_to(pen, c + x * (c - 34), c + 22 + y * (c - 34));
            pen.stroke(Colour(0x3A1A08), hour % 3 ? 2 : 5);
        }
        pen.drawCentred(figure(glyph, 78, s), c, c + 6);
    });
}
} // namespace

void makePairs(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    const auto folder = "rooms/" + machine.key;
    const bool isCards = bonus.game() == "postcards";
    const auto pictures = bonus.line->all("face");
    // There must be as many faces as entries in `pays`, and one at least. The layout of the cards
    // divides by the number of faces and relies on that.
    if (pictures.size() != std::max<std::size_t>(bonus.server["pays"].size(), 1))
        bonus.line->fail("each of its \"pays\" wants a \"face\"");

    auto table = paintScene(*bonus.place, s);
    {
        // The pen lives in a block of its own and is gone before the picture is encoded as JPEG
        // below.
        Pen pen(table);
        const auto title = lettering(bonus.name, fonts::script.sized(76), s, 24, 1100);
        pen.drawCentred(sign(title, {.bevel = 5, .outlineWidth = 6}), 640, 74);
        const auto line = lettering(bonus.description, fonts::heavy.sized(31), s, 10, 1100);
        pen.drawCentred(glow(line, Colour(0x2A0A10), 4, 2.4), 640, 146);
        pen.drawCentred(tinted(line, Colour(0xFFF0CC)), 640, 146);
    }
    product.asset(machine.id + "_pairs", folder + "/pairs.jpg", "image", Priority::onDemand, table.jpeg());

    Sheet sheet(machine.id + "_pairs_art", Priority::onDemand);
    std::vector<Picture> faces;
    for (auto line : pictures) {
        Arguments in(*line);
        const auto glyph = in.word();
        const auto colour = in.colour();
        in.end();
        faces.push_back(isCards ? cardFace(glyph, colour, s) : watch(glyph, colour, s));
    }
    Arguments back(bonus.line->one("back"));
    // From here on `sign` is the word for the back and hides the paint function that drew the
    // title above.
    const auto sign = back.word();
    const auto colour = back.colour();
    back.end();
    sheet.animation("pairs_closed", {isCards ? cardBack(sign, colour, s) : pocket(sign, colour, s)});
    sheet.animation("pairs_light", {burst(isCards ? 330 : 380, s, Colour(0xFFF0A0), 18)});
    auto assets = Value::record({{"bg", Value::record({{"id", machine.id + "_pairs"}, {"x", 640 * s}, {"y", 400 * s}})},
                                 {"backCard", "pairs_closed"},
                                 {"glow", "pairs_light"}});
    if (isCards) {
        sheet.animation("pairs_digits", paintDigits(54, s, gold));
        assets.set("numbers", "pairs_digits");
        auto& known = assets.set("imgInfo", Value::list());
        auto& places = assets.set("cardPosInfo", Value::list());
        // Each face lies on the table twice, but its picture goes into the sheet in the first
        // round only. With five faces, place 7 has n = 2 and shows pairs_card_3, in column 0 of
        // row 1, at 640, 536 before scaling.
        for (std::size_t i = 0; i < 2 * faces.size(); ++i) {
            const auto n = i % faces.size(); // the client reads one for each place
            const auto id = fmt::format("pairs_card_{}", n + 1);
            if (i < faces.size()) sheet.animation(id, {faces[n]});
            known.push(Value::record({{"mapIndex", n + 1}, {"id", id}}));
            // Five places make a row, in columns -2 to 2 around the middle. The tilt below comes
            // from the place's number, not from chance, so that every run gives the same result.
            const double column = static_cast<double>(i % 5) - 2, row = std::floor(static_cast<double>(i) / 5);
            places.push(Value::record({{"xPos", (640 + column * 242) * s},
                                       {"yPos", (312 + row * 224) * s},
                                       // Nobody lays cards down quite straight.
                                       {"turned", 0.05 * std::sin(static_cast<double>(i) * 2.3)}}));
        }
    } else { // the client knows where pockets are
        // All watches are frames of one animation, in the order of the `face` lines, whereas each
        // card has an animation of its own.
        sheet.animation("pairs_watches", faces);
        assets.set("watch", Value::record({{"id", "pairs_watches"}}));
        sheet.animation("whiteNum", paintDigits(58, s, silver));
        product.notes.edit("params").set("whiteNum", "whiteNum");
    }
    sheet.leaveIn(product, folder);
    product.notes.edit("bonuses").set(bonus.id, assets);
}

} // namespace zumo::packer
