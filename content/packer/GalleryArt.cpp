/*
 * Paints a machine's shooting gallery, with its stage, ships, gun, beam and sparks, and the
 * spotlight for machines with scatters. `makeGallery` draws the fixed things straight onto the
 * scene and saves that as a JPEG, while what needs transparency goes to a sheet. It then notes
 * under the bonus's id which names play which part, so the names in the notes and those in the
 * sheet must change together. `makeSpotlight` works on its own, with a sheet and a parameter of
 * its own.
 */
#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/paint/Widgets.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double pi = std::numbers::pi;

/// A saucer with a pilot under glass. Its number is written on the belly, which is the middle of the picture.
Picture ship(std::string_view pilot, double w, const Colour& c, double s) {
    // Everything follows from the width, so ships of different sizes share one drawing: 168 wide
    // gives a height of 124.3, a belly at 62.2 and a body whose half height `flat` is 28.6.
    const double h = w * 0.74, belly = h / 2, flat = w * 0.17;
    return drawn(w, h, s, [&](Pen& pen) {
        // Adds the path of an ellipse without painting it. The circle is scaled, but the matrix is
        // restored before the caller paints. Cairo keeps the path through that, and a stroke then
        // has the same thickness all round.
        const auto ellipse = [&](Pen& p, double y, double rx, double ry) {
            cairo_save(p);
            cairo_translate(p, w / 2, y), cairo_scale(p, rx, ry);
            cairo_arc(p, 0, 0, 1, 0, 2 * pi);
            cairo_restore(p);
        };
        // The light that it stands on.
        polygon(pen, {{w * 0.34, belly + flat * 0.7}, {w * 0.66, belly + flat * 0.7}, {w * 0.8, h}, {w * 0.2, h}});
        pen.fill(linear(0, belly + flat, 0, h, {{0, c.lighter(0.6).alpha(0.6)}, {1, c.lighter(0.3).alpha(0)}}));
        // The pilot comes after the light and before the glass, which has to lie over him. The
        // body, drawn later, hides his lower edge.
        pen.drawCentred(rounded(emoji(pilot, w * 0.27, s, 2), 2, 0.4), w / 2, belly - flat * 1.15);
        // The dome's widest line is about where the body begins, so its lower half vanishes behind
        // the body.
        ellipse(pen, belly - flat * 0.8, w * 0.21, w * 0.2);
        // The brightest spot is left of the middle and high, as a reflection on the glass. The
        // path is kept for the rim that the stroke draws.
        pen.fillKeep(
            radial(w * 0.43, belly - flat * 1.7, w * 0.34,
                   {{0, Colour(1, 1, 1, 0.5)}, {0.3, Colour(0.8, 1, 1, 0.14)}, {1, Colour(0.5, 0.9, 1, 0.3)}}));
        pen.stroke(Colour(1, 1, 1, 0.7), 2);
        // A white shape on a picture of its own, because both the shadow and the embossing are
        // made from a shape. The shadow has to go down first.
        auto body = drawn(w, h, s, [&](Pen& p) { ellipse(p, belly + flat * 0.1, w * 0.47, flat), p.fill(white); });
        pen.draw(glow(body, Colour(0, 0, 0, 0.5), 4), 0, 3);
        pen.draw(emboss(body, candy(c), flat * 0.5), 0, 0);
        for (int i = 0; i < 9; ++i) { // lamps around the rim
            // Nine angles from 0.04 to 0.96 of a half turn, the same at both ends. The sine is
            // positive and y grows downwards, so the lamps stand on the front edge, with the fifth
            // (i = 4) at the middle and lowest.
            const double a = pi * (0.04 + 0.115 * i), x = w / 2 - std::cos(a) * w * 0.425,
                         y = belly + flat * 0.12 + std::sin(a) * flat * 0.82;
            const auto lamp = i % 2 ? Colour(0xFFE46A) : Colour(0xFFFFFF);
            // `cover` is not bounded by a path. The halo ends because its last stop is fully
            // transparent at a radius of 9.
            pen.cover(radial(x, y, 9, {{0, lamp.alpha(0.7)}, {1, lamp.alpha(0)}}));
            circle(pen, x, y, 2.6), pen.fill(lamp);
        }
    });
}

/// A toy of brass and glass that points upwards.
Picture gun(double s) {
    constexpr double w = 150, h = 128, x = w / 2;
    return drawn(w, h, s, [&](Pen& pen) {
        // Makes one solid part: its path becomes a white shape, which gives first a shadow and
        // then the embossed surface. Later calls lie over earlier ones, so the parts below run
        // from back to front.
        const auto part = [&](const Material& material, double bevel, auto&& path) {
            const auto shape = drawn(w, h, s, [&](Pen& p) { path(p), p.fill(white); });
            pen.draw(glow(shape, Colour(0, 0, 0, 0.6), 3), 0, 2);
            pen.draw(emboss(shape, material, bevel), 0, 0);
        };
        part(silver, 5, [&](Pen& p) { polygon(p, {{x - 12, 6}, {x + 12, 6}, {x + 17, 80}, {x - 17, 80}}); });
        // The rings widen with the barrel, from 54.2 at y = 22 to 65.4 at y = 62. The left edge
        // moves out by half of the growth, which keeps them centred.
        for (double y : {22.0, 42.0, 62.0})
            part(gold, 4, [&](Pen& p) { roundRect(p, x - 24 - y * 0.14, y, 48 + y * 0.28, 9, 4.5); });
        // With y downwards, the angles from pi to 2 pi make the upper half of the circle. Its flat
        // side at 108 is covered by the foot, which reaches from 102 to 122.
        part(candy(Colour(0xE02A8A)), 9, [&](Pen& p) { cairo_arc(p, x, 108, 46, pi, 2 * pi), cairo_close_path(p); });
        part(gold, 5, [&](Pen& p) { roundRect(p, 14, 102, w - 28, 20, 10); });
        circle(pen, x, 6, 9);
        pen.fill(radial(x - 2, 3, 12, {{0, white}, {0.5, Colour(0x8AFFE0)}, {1, Colour(0x18B8A0)}}));
    });
}

// A round light that fills its square. The last stop should be transparent, or the corners show
// its colour.
Picture soft(double size, double s, const std::vector<Stop>& light) {
    return drawn(size, size, s, [&](Pen& pen) { pen.cover(radial(size / 2, size / 2, size / 2, light)); });
}

void caption(Pen& pen, std::string_view text, double x, double y, double s) {
    pen.drawCentred(tinted(lettering(text, fonts::narrow.sized(26), s, 4), Colour(0xFFD84A)), x, y);
}
} // namespace

// Needs `bonus.place` to be set, since the stage is painted from it.
void makeGallery(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    const auto folder = "rooms/" + machine.key;
    auto stage = paintScene(*bonus.place, s);
    {
        // Paints on the finished scene itself. The braces end the pen before the stage is saved as
        // a JPEG.
        Pen pen(stage);
        for (int row = 0; row < 3; ++row) { // rails of light, on which the ships glide
            // Tied to `galleryRowY`, so the rails move along when the rows do. A glow of 20 fades
            // out above and below, and a thin line of 2 runs through its middle.
            const double y = galleryRowY(row) + 48;
            cairo_rectangle(pen, 0, y - 10, 1280, 20);
            pen.fill(linear(0, y - 10, 0, y + 10,
                            {{0, Colour(0xFF5AC8, 0)}, {0.5, Colour(0xFF8AE0, 0.55)}, {1, Colour(0xFF5AC8, 0)}}));
            cairo_rectangle(pen, 0, y - 1, 1280, 2), pen.fill(Colour(0xFFE8FF));
        }
        // One style for the three plates. The captions stand at the middles of the lower two: 130
        // + 260 / 2 = 260 and 890 + 260 / 2 = 1020.
        const Plate style{.top = Colour(0x6A1A6A), .bottom = Colour(0x200828), .radius = 22, .rim = 5};
        plate(pen, 130, 668, 260, 116, style, s), caption(pen, "SHOTS LEFT", 260, 692, s);
        plate(pen, 890, 668, 260, 116, style, s), caption(pen, "YOUR HITS", 1020, 692, s);
        plate(pen, 340, 16, 600, 76, style, s);
    }
    const auto place = fmt::format("{}_place_{}", machine.id, bonus.id);
    product.asset(place, folder + "/gallery.jpg", "image", Priority::onDemand, stage.jpeg());

    Sheet sheet(machine.id + "_gallery", Priority::onDemand);
    // The place in this list gives the size number: the first entry is gallery_ship_1 and the
    // narrowest, the third is gallery_ship_3 and the widest.
    const struct {
        const char* pilot;
        double width;
        Colour colour;
    } ships[] = {{"👾", 168, Colour(0x1AA89A)}, {"👽", 190, Colour(0x7A3AE0)}, {"🤖", 212, Colour(0xE0405A)}};
    auto looks = Value::record();
    // `size` is raised where the look is noted, after the name has been made, so the key "1" leads
    // to gallery_ship_1.
    for (int size = 1; auto& [pilot, width, colour] : ships) {
        const auto name = fmt::format("gallery_ship_{}", size);
        sheet.animation(name, {ship(pilot, width, colour, s)});
        looks.set(fmt::format("{}", size++), Value::record({{"ship_anim_id", name}}));
    }
    sheet.animation("gallery_fire", button(292, 100, s, Colour(0xE8304A), label("FIRE", 54, s), 40), true);
    sheet.animation("gallery_digits", paintDigits(96, s, gold));
    sheet.texture("CCC_bns1_meterFull", gun(s));
    sheet.texture("CCC_bns1_meterRing", drawn(76, 26, s, [](Pen& pen) {
                      cairo_save(pen);
                      // As with the ships, the circle is squeezed and the matrix restored before
                      // the stroke, which would otherwise be thin above and below. Half the
                      // stroke, 2.5, still fits between the ring and the edge.
                      cairo_translate(pen, 38, 13), cairo_scale(pen, 34, 9);
                      cairo_arc(pen, 0, 0, 1, 0, 2 * pi);
                      cairo_restore(pen);
                      pen.stroke(Colour(0x9AFFF0), 5);
                  }));
    // The light changes across the beam and not along it, so each row of pixels is the same. The
    // white core fades to nothing at both sides.
    sheet.texture("CCC_bns1_ship_ufo", drawn(34, galleryBeam, s, [](Pen& pen) {
                      pen.cover(linear(0, 0, 34, 0,
                                       {{0, Colour(0x4AFFE0, 0)},
                                        {0.3, Colour(0x4AFFE0, 0.75)},
                                        {0.5, white},
                                        {0.7, Colour(0x4AFFE0, 0.75)},
                                        {1, Colour(0x4AFFE0, 0)}}));
                  }));
    sheet.texture("CCC_bns1_ship_smoke1", soft(84, s,
                                               {{0, Colour(0xFFF8D0)},
                                                {0.35, Colour(0xFFB84A, 0.9)},
                                                {0.7, Colour(0xC84AA0, 0.45)},
                                                {1, Colour(0x6A1A9A, 0)}}));
    sheet.texture("CCC_bns1_ship_spark", drawn(60, 60, s, [](Pen& pen) {
                      pen.cover(radial(30, 30, 26, {{0, Colour(0xFFF4A0, 0.8)}, {1, Colour(0xFFD040, 0)}}));
                      glint(pen, 30, 30, 29, 0.1), pen.fill(white);
                  }));
    // White, as the colour comes from the silver of the embossing.
    const auto bolt = drawn(26, 26, s, [](Pen& pen) { star(pen, 13, 13, 12, 7, 6), pen.fill(white); });
    sheet.texture("CCC_bns1_ship_bolt", emboss(bolt, silver, 3));
    sheet.leaveIn(product, folder);

    // Ties the names from above to the parts that they play in the bonus. A name that is changed
    // in the sheet has to be changed here too.
    product.notes.edit("bonuses").set(
        bonus.id,
        Value::record({{"bg_asset_id", place},
                       {"assets", Value::record({{"fireButton", "gallery_fire"},
                                                 {"plaques", fmt::format("{}_bonus_{}", machine.id, bonus.id)}})},
                       {"symbols", looks},
                       {"animations", Value::record({{"text_num", "gallery_digits"}})},
                       {"scml_asset_ids", Value::record({{"meter_anim", "rig_gun"},
                                                         {"fireTop_anim", "rig_beam_1"},
                                                         {"fireMid_anim", "rig_beam_2"},
                                                         {"fireBtm_anim", "rig_beam_3"},
                                                         {"ship_anim", "rig_bang"}})},
                       {"intro_formatter", ".ccc.BonusGameCCCIntroPopupFormater"},
                       {"summary_formatter", ".ccc.BonusGameCCCSummaryPopupFormater"}}));
}

// A machine without a scatter gets neither the sheet nor the parameter, so the parameter is never
// set without the pictures.
void makeSpotlight(Product& product, const Machine& machine) {
    if (std::ranges::none_of(machine.symbols, [](auto& symbol) { return symbol.type == Symbol::Type::scatter; }))
        return;
    const double s = product.scale();
    Sheet sheet(machine.id + "_spotlight", Priority::onDemand);
    constexpr double w = 190, h = 446;
    auto beam = drawn(w, h, s, [](Pen& pen) {
        // The beam grows from 16 at the top to 146 at the foot. It stays 22 from the sides and 8
        // from the bottom, which gives the blur below room to fade.
        polygon(pen, {{w / 2 - 8, 0}, {w / 2 + 8, 0}, {w - 22, h - 8}, {22, h - 8}});
        pen.fill(linear(0, 0, 0, h,
                        {{0, Colour(0xFFFCE0, 0.7)}, {0.5, Colour(0xFFF4B8, 0.36)}, {1, Colour(0xFFE8A0, 0.2)}}));
    });
    // Softens the finished picture in place, so it has to come before the texture is taken.
    blur(beam, 6);
    sheet.texture("CCC_spotlight_beam", beam);
    sheet.texture(
        "CCC_spotlight_pool", drawn(430, 250, s, [](Pen& pen) {
            // Squashes a circle into the picture: the radius of 215 stays so across and becomes
            // 215 * 250 / 430 = 125 in height, so the pool just reaches all four edges.
            cairo_scale(pen, 1, 250.0 / 430);
            pen.cover(radial(215, 215, 215,
                             {{0, Colour(0xFFF8C8, 0.2)}, {0.7, Colour(0xFFF0B0, 0.17)}, {1, Colour(0xFFE090, 0)}}));
        }));
    sheet.leaveIn(product, "rooms/" + machine.key);
    product.notes.edit("params").set("scatter_spotlight", "rig_spotlight");
}

} // namespace zumo::packer
