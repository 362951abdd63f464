/*
 * Paints the pictures of a wheel bonus and records their names in the product's notes.
 * makeRiskWheel draws the backdrop with its plates, stores it as a JPEG, then gathers the wheel,
 * the pointer, the buttons and the parts of the lady's rig in one sheet. wheelLady gives the
 * movement on its own, as a rig that refers to the lady and the lever by texture name. Those names
 * are the only tie between the two functions, so they have to change together.
 */
#include "content/packer/FrameArt.h"
#include "content/packer/Rigs.h"
#include "content/packer/Scenery.h"
#include "content/packer/paint/Widgets.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double pi = std::numbers::pi;
constexpr int slices = 16;
constexpr double radius = 290; ///< with its rim

Picture wheel(double s, const Material& metal) {
    constexpr double size = 2 * radius + 24, middle = size / 2, inner = radius - 26;
    const Colour colours[] = {Colour(0xE8283A), Colour(0xFFC81E), Colour(0x2A8AE8), Colour(0x2FB86A)};
    return drawn(size, size, s, [&](Pen& pen) {
        const auto disc = [&](double r) {
            return drawn(size, size, s, [&](Pen& p) { circle(p, middle, middle, r), p.fill(white); });
        };
        pen.draw(glow(disc(radius), Colour(0, 0, 0, 0.8), 8), 0, 5);
        for (int i = 0; i < slices; ++i) {
            // Half a slice and a quarter turn are taken off, so slice 0 is centred at the top,
            // from -101.25 to -78.75 degrees.
            const double from = (i - 0.5) * 2 * pi / slices - pi / 2, to = from + 2 * pi / slices;
            cairo_move_to(pen, middle, middle);
            cairo_arc(pen, middle, middle, inner + 4, from, to);
            cairo_close_path(pen);
            // Sixteen slices are a multiple of the four colours, so slice 15 differs from slice 0
            // beside it. With 17, two red ones would touch.
            const auto& c = colours[i % std::size(colours)];
            pen.fillKeep(radial(middle, middle, inner, {{0, c.darker(0.45)}, {0.6, c}, {1, c.lighter(0.25)}}));
            pen.stroke(Colour(0xFFF2C0), 3);
        }
        auto rim = disc(radius);
        {
            // The hole has to be cut before the embossing, or the metal would hide the slices.
            // They reach 4 units under the rim, which leaves no gap at its edge.
            Pen hole(rim);
            cairo_set_operator(hole, CAIRO_OPERATOR_CLEAR);
            circle(hole, middle, middle, inner), cairo_fill(hole);
        }
        pen.draw(emboss(rim, metal, 9), 0, 0);
        for (int i = 0; i < 2 * slices; ++i) {
            // 277 from the middle is halfway across the rim, which spans 264 to 290. The 32 lamps
            // stand 11.25 degrees apart, in turn at a slice's middle and at a border between two.
            const double turn = i * pi / slices, x = middle + (radius - 13) * std::cos(turn),
                         y = middle + (radius - 13) * std::sin(turn);
            pen.cover(radial(x, y, 15, {{0, Colour(1, 0.95, 0.6, 0.9)}, {1, Colour(1, 0.8, 0.3, 0)}}));
            circle(pen, x, y, 5.5), pen.fill(Colour(0xFFFDE0));
        }
        const auto hub = disc(58);
        pen.draw(glow(hub, Colour(0, 0, 0, 0.7), 6), 0, 3);
        pen.draw(emboss(hub, metal, 14), 0, 0);
        star(pen, middle, middle, 36, 16), pen.fill(Colour(0xB81E30));
    });
}

Picture pointer(double s) {
    return drawn(74, 104, s, [&](Pen& pen) {
        // Circle and triangle form one mask, so that shadow and bevel follow their joint outline
        // and not each shape's own.
        const auto shape = drawn(74, 104, s, [&](Pen& p) {
            circle(p, 37, 30, 24), p.fill(white);
            polygon(p, {{16, 40}, {58, 40}, {37, 98}}), p.fill(white);
        });
        pen.draw(glow(shape, Colour(0, 0, 0, 0.8), 5), 0, 4);
        pen.draw(emboss(shape, candy(Colour(0xF0283C)), 8), 0, 0);
        circle(pen, 37, 30, 10), pen.fill(Colour(0xFFE070));
    });
}

Picture lever(double s) {
    return drawn(60, 220, s, [&](Pen& pen) {
        const auto rod = drawn(60, 220, s, [&](Pen& p) { roundRect(p, 23, 30, 14, 180, 7), p.fill(white); });
        const auto knob = drawn(60, 220, s, [&](Pen& p) { circle(p, 30, 30, 25), p.fill(white); });
        pen.draw(glow(rod, Colour(0, 0, 0, 0.7), 4), 0, 3);
        pen.draw(emboss(rod, silver, 5), 0, 0);
        pen.draw(emboss(knob, candy(Colour(0xF0283C)), 12), 0, 0);
    });
}
} // namespace

/// A lady in the ring and the lever that she pulls. The origin is between them.
Value wheelLady() {
    // Indexes into the names handed to rig below, so both keep the same order. In this function
    // lever hides the painter of that name.
    enum { lady, lever };
    constexpr double ladyX = 40, leverX = -122, leverY = 120;
    const auto standing = [](double t, int breaths) {
        const double in = waves(t, breaths);
        return Pose{ladyX, -4 * in, 0, 1 - 0.012 * in, 1 + 0.025 * in};
    };
    // It turns about its foot.
    const auto leverAt = [=](double turn) {
        // The part sits 80 from the foot, in the direction of its turn: 0 degrees gives (-122,
        // 40), 78 gives about (-44, 103).
        const double a = turn * pi / 180, arm = 80;
        return Pose{leverX + arm * std::sin(a), leverY - arm * std::cos(a), turn};
    };
    const auto animation = [&](const char* name, int milliseconds, std::function<Pose(double)> her,
                               std::function<double(double)> turn) {
        // turn is captured by copy, because the parameter is gone once this returns and the pose
        // is asked for later.
        return RigAnimation{name, milliseconds, {{lever, [=](double t) { return leverAt(turn(t)); }}, {lady, her}}};
    };
    const auto upright = [](double) { return -14.0; };
    return rig(
        {"coc_bigspin_lady", "coc_bigspin_lever"},
        {animation(
             "breathing_front", 1800, [=](double t) { return standing(t, 1); }, upright),
         animation(
             "lever_pulling", 900,
             [=](double t) {
                 // Her pull peaks at t = 0.42 and is over at 0.83. Without the min, the sine would
                 // drop to -0.59 at the end and throw her the other way. The lever trails her: it
                 // leaves -14 degrees at 0.08, reaches 78 at 0.48 and is back at 0.88, where
                 // upright holds it in the other animations.
                 const double pull = std::sin(pi * std::min(1.0, t * 1.2));
                 return Pose{ladyX - 58 * pull, 34 * pull, -16 * pull};
             },
             [](double t) { return -14 + 92 * std::sin(pi * std::clamp(t * 1.25 - 0.1, 0.0, 1.0)); }),
         animation(
             "breathing_profile", 1200,
             [=](double t) {
                 auto pose = standing(t, 2);
                 pose.turn = -7;
                 pose.x -= 12;
                 return pose;
             },
             upright),
         animation(
             "Animation_smile", 1500,
             [=](double t) {
                 // Three leaps of 500 milliseconds, each 52 high. The sway runs twice as fast, so
                 // she is straight at every landing and at the top of every leap.
                 const double leap = std::abs(std::sin(t * 3 * pi));
                 return Pose{ladyX, -52 * leap, 9 * std::sin(t * 6 * pi), 1, 1 + 0.05 * leap};
             },
             upright),
         animation(
             "Animation_sad", 1500,
             [=](double t) {
                 // She sinks until t = 0.5, to 26 down and 0.88 of her height, and rises again.
                 // The tremble is multiplied by low because sin(t * 30) is not 0 at t = 1, and she
                 // would end off her place.
                 const double low = std::sin(pi * t);
                 return Pose{ladyX + 5 * std::sin(t * 30) * low, 26 * low, 10 * low, 1 + 0.05 * low, 1 - 0.12 * low};
             },
             upright)});
}

void makeRiskWheel(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    // The theme and the bonus's place are dereferenced here and in the next line, so both must be
    // set.
    const Frame frame(*machine.theme);
    auto ring = paintScene(*bonus.place, s);
    {
        Pen pen(ring);
        const auto caption = [&](double y, std::string_view text) {
            pen.drawCentred(tinted(lettering(text, fonts::narrow.sized(25), s, 4), Colour(0xFFD84A)), 158, y);
        };
        const Plate big{.top = frame.glass.darker(0.3), .bottom = frame.glass.darker(0.8), .radius = 24};
        plate(pen, 34, 178, 248, 308, big, s);
        caption(210, "YOUR LAST SLICE"), caption(302, "BET PER LINE"), caption(394, "THIS SPIN");
        plate(pen, 34, 516, 248, 130, big, s);
        caption(546, "WON SO FAR");
        plate(pen, 240, 6, 800, 72, {}, s);
    }
    const auto id = machine.id + "_ring";
    product.asset(id, "rooms/" + machine.key + "/ring.jpg", "image", Priority::onDemand, ring.jpeg());

    Sheet sheet(machine.id + "_wheel", Priority::onDemand);
    // These two are the names that wheelLady lists as its files.
    sheet.texture("coc_bigspin_lady", paintThing(bonus, 300, s));
    sheet.texture("coc_bigspin_lever", lever(s));
    sheet.animation("coc_bigspin_wheel", {wheel(s, *frame.metal)});
    sheet.animation("coc_bigspin_pointer", {pointer(s)});
    sheet.animation("coc_bigspin_bust", {rounded(emoji("💥", 84, s, 6), 8, 0.4)});
    sheet.animation("coc_spin_button", button(330, 92, s, Colour(0xE0303A), label("SPIN THE WHEEL", 36, s, 290)), true);
    sheet.animation("coc_takewin_button", button(330, 92, s, Colour(0x2FB344), label("TAKE THE WIN", 36, s, 290)),
                    true);
    addStars(sheet, s);
    sheet.leaveIn(product, "rooms/" + machine.key);
    // The values under assets repeat the names given to the sheet above, and bg is the id of the
    // JPEG. The entry is filed under bonus.id.
    product.notes.edit("bonuses").set(
        bonus.id,
        Value::record({{"assets", Value::record({{"bg", id},
                                                 {"plaques", fmt::format("{}_bonus_{}", machine.id, bonus.id)},
                                                 {"wheel", "coc_bigspin_wheel"},
                                                 {"pointer", "coc_bigspin_pointer"},
                                                 {"bust", "coc_bigspin_bust"},
                                                 {"spin_button", "coc_spin_button"},
                                                 {"takewin_button", "coc_takewin_button"}})},
                       {"scml_asset_ids", Value::record({{"lady_anim", "rig_bigspin_lady"},
                                                         {"win_anim", "rig_stars"},
                                                         {"wheel_stop_sparkle_anim", "rig_stars"}})},
                       {"intro_formatter", ".coc.BonusGameCOCIntroPopupFormater"},
                       {"summary_formatter", ".coc.BonusGameCOCSummaryPopupFormater"}}));
}

} // namespace zumo::packer
