/*
 * Paints what the bonus games need in which the player picks things, and writes the settings that
 * place it. makePicks serves one bonus at a time: it paints the scene, gathers things, host and
 * extras in one Sheet, and builds the matching record `assets`. Bubbles and clams move as rigs
 * instead of sheet animations. Their pictures, for all bonuses of a machine, share one further
 * sheet, which leaveRigs writes during the turn of the first bonus that has a rig. Ids that start
 * with pickName tie settings, sheets and rigs together.
 */
#include "content/packer/Art.h"
#include "content/packer/FrameArt.h"
#include "content/packer/Rigs.h"
#include "content/packer/Scenery.h"
#include "content/packer/SymbolArt.h"
#include "content/packer/paint/Widgets.h"
#include "runtime/core/Json.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double side = 200; ///< of a thing that can be picked
// Half of `side`: the middle of a painted thing, and in addThings the step from its middle to its
// corner.
constexpr double c = side / 2;

template<class Draw>
Picture shape(double s, Draw&& path) {
    return drawn(side, side, s, [&](Pen& p) { path(p), p.fill(white); });
}

// Lays down the shadow only; the caller has to draw the body itself afterwards, on top of it.
void stand(Pen& pen, const Picture& body) { pen.draw(glow(body, Colour(0, 0, 0, 0.7), 5, 1.2), 0, 6); }

Picture bubble(const Colour& colour, double s, bool isBright) {
    return drawn(side, side, s, [&](Pen& pen) {
        constexpr double r = 90;
        // The body ends at 90, so the halo shows in the ring from there to 100, where it fades out
        // at the picture's edge. It also shines through the translucent body.
        if (isBright) pen.cover(radial(c, c, c, {{0.8, colour.lighter(0.7).alpha(0.9)}, {1, colour.alpha(0)}}));
        circle(pen, c, c, r);
        pen.fillKeep(radial(c - 8, c - 12, r * 1.12,
                            {{0, colour.darker(0.55).alpha(0.5)},
                             {0.62, colour.darker(0.3).alpha(0.55)},
                             {0.86, colour.alpha(0.8)},
                             {1, colour.lighter(0.75)}}));
        pen.stroke(white.alpha(0.85), 2.5);
        // cairo_arc would join an existing current point to the arc by a straight line, hence the
        // empty path before each highlight. As y grows downwards, angles 3.5 to 4.5 lie at the
        // upper left and 0.5 to 1.2 at the lower right.
        cairo_new_path(pen);
        cairo_arc(pen, c, c, r * 0.84, 3.5, 4.5);
        cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
        pen.stroke(white.alpha(0.9), 9);
        cairo_new_path(pen);
        cairo_arc(pen, c, c, r * 0.86, 0.5, 1.2);
        pen.stroke(white.alpha(0.45), 6);
        circle(pen, c + 46, c - 48, 8), pen.fill(white.alpha(0.9));
    });
}

/// What is left of it for a moment.
Picture drops(const Colour& colour, double s) {
    return drawn(side, side, s, [&](Pen& pen) {
        for (int i = 0; i < 22; ++i) {
            const double angle = i * 2 * std::numbers::pi / 22, far = i % 2 ? 86 : 72, size = i % 3 ? 5 : 8;
            circle(pen, c + far * std::cos(angle), c + far * std::sin(angle), size);
            pen.fillKeep(colour.lighter(0.6));
            pen.stroke(white, 1.5);
        }
    });
}

/// Half a shell, like a fan that opens upwards from `foot`.
void fan(Pen& pen, const Colour& colour, double foot, double tall, double s) {
    const auto path = [&](Pen& p) {
        cairo_move_to(p, c - 16, foot);
        constexpr int ribs = 7;
        // Maps a rib's number, 0 to 7, to a point on the rim. The angles go from 1.06 to 1.94 half
        // turns, where the sine is negative, so the fan opens upwards. Fractions are allowed: 0.5
        // is the middle of the first scallop.
        const auto at = [&](double rib) {
            const double angle = std::numbers::pi * (1.06 + 0.88 * rib / ribs);
            return std::pair(c + 92 * std::cos(angle), foot + tall * std::sin(angle));
        };
        auto [x, y] = at(0);
        cairo_line_to(p, x, y);
        for (int rib = 0; rib < ribs; ++rib) {
            const auto [toX, toY] = at(rib + 1);
            const auto [midX, midY] = at(rib + 0.5);
            const double bulge = 1.12;
            cairo_curve_to(p, c + (midX - c) * bulge, foot + (midY - foot) * bulge, c + (midX - c) * bulge,
                           foot + (midY - foot) * bulge, toX, toY);
        }
        cairo_line_to(p, c + 16, foot);
        cairo_close_path(p);
    };
    const auto body = shape(s, path);
    stand(pen, body);
    pen.draw(emboss(body, candy(colour), 9), 0, 0);
    // Only the six ribs between the scallops are drawn, since 0 and 7 are the outer edges. The 7
    // in the angle must equal `ribs` in the outline, or the grooves miss the notches.
    for (int rib = 1; rib < 7; ++rib) {
        const double angle = std::numbers::pi * (1.06 + 0.88 * rib / 7);
        cairo_move_to(pen, c + 10 * std::cos(angle), foot - 4);
        cairo_line_to(pen, c + 84 * std::cos(angle), foot + tall * 0.92 * std::sin(angle));
        pen.stroke(colour.darker(0.5).alpha(0.7), 3);
    }
}

} // namespace

// Stands outside the unnamed namespace, so other sources can call it. Closed, the clam is one fan
// with its foot at 168. Open, the same fan is darker and stands 36 higher, and first the pearl and
// then the lower half are drawn over its foot.
Picture paintClam(const Colour& colour, double s, bool isOpen) {
    return drawn(side, side, s, [&](Pen& pen) {
        if (!isOpen) {
            fan(pen, colour, 168, 122, s);
            return;
        }
        fan(pen, colour.darker(0.12), 132, 122, s);
        // Mother-of-pearl, and below it the other half.
        cairo_save(pen);
        // The scaling holds only while the path is made. Cairo keeps the finished path as it is
        // after the restore, so the gradient is not squeezed along with it.
        cairo_translate(pen, c, 92), cairo_scale(pen, 1, 0.92);
        circle(pen, 0, 0, 70);
        cairo_restore(pen);
        pen.fill(radial(c - 14, 66, 92, {{0, white}, {0.45, Colour(0xFFE8F4)}, {0.8, Colour(0xD8C8F0)}, {1, colour}}));
        const auto bowl = shape(s, [](Pen& p) {
            cairo_move_to(p, 6, 134);
            cairo_curve_to(p, 46, 152, 154, 152, 194, 134);
            cairo_curve_to(p, 186, 206, 14, 206, 6, 134);
            cairo_close_path(p);
        });
        stand(pen, bowl);
        pen.draw(emboss(bowl, candy(colour), 9), 0, 0);
    });
}

namespace {
Picture drum(const Colour& colour, double s, bool isOpen) {
    return drawn(side, side, s, [&](Pen& pen) {
        const auto body = shape(s, [](Pen& p) {
            cairo_move_to(p, 10, 72);
            cairo_curve_to(p, 18, 130, 32, 160, 42, 184);
            cairo_curve_to(p, 70, 198, 130, 198, 158, 184);
            cairo_curve_to(p, 168, 160, 182, 130, 190, 72);
            cairo_close_path(p);
        });
        stand(pen, body);
        pen.draw(emboss(body, candy(colour), 12), 0, 0);
        // The cords begin at y = 110, under the skin, which is drawn later and reaches down to
        // about 130 in the middle, so their upper ends are hidden.
        for (double x : {44.0, 72.0, 100.0, 128.0, 156.0}) {
            cairo_move_to(pen, x, 110), cairo_line_to(pen, c + (x - c) * 0.72, 188);
            pen.stroke(colour.darker(0.6).alpha(0.6), 3);
        }
        const auto oval = [&](double grow) {
            cairo_save(pen);
            cairo_translate(pen, c, 72), cairo_scale(pen, 1, 0.62);
            circle(pen, 0, 0, 94 * grow);
            cairo_restore(pen);
        };
        oval(1), pen.fillKeep(linear(0, 14, 0, 130, {{0, Colour(0xFFE9A0)}, {1, Colour(0xB87818)}}));
        pen.stroke(Colour(0x5A2A04), 2);
        oval(0.88);
        pen.fillKeep(radial(c - 12, 58, 100,
                            {{0, isOpen ? white : Colour(0xFFF6E0)},
                             {0.6, isOpen ? Colour(0xFFF0A0) : Colour(0xF0DAB0)},
                             {1, isOpen ? Colour(0xFFC030) : Colour(0xC09858)}}));
        pen.stroke(Colour(0x7A4A14), 2);
    });
}

/// Something in a frame: a canvas before anybody has painted, or a picture under its cloth.
Picture framed(const Colour& colour, double s, bool isOpen, bool isCanvas) {
    return drawn(side, side, s, [&](Pen& pen) {
        constexpr double edge = 6;
        const double rim = isCanvas ? 8 : 22;
        auto ring = shape(s, [&](Pen& p) { roundRect(p, edge, edge, side - 2 * edge, side - 2 * edge, 8); });
        // The shadow is drawn before the hole is cut, so that it is that of a whole board.
        stand(pen, ring);
        {
            // CLEAR takes away what is there, alpha included, so the emboss at the end works on a
            // true ring. The block ends the pen before `ring` is used again.
            Pen hole(ring);
            cairo_set_operator(hole, CAIRO_OPERATOR_CLEAR);
            cairo_rectangle(hole, edge + rim, edge + rim, side - 2 * (edge + rim), side - 2 * (edge + rim));
            cairo_fill(hole);
        }
        // One unit larger than the hole on every side, so that no gap shows at the rim. The ring
        // is drawn last and covers the overlap, and also the splashes that run a little past the
        // edge.
        cairo_rectangle(pen, edge + rim - 1, edge + rim - 1, side - 2 * (edge + rim) + 2, side - 2 * (edge + rim) + 2);
        if (isCanvas || isOpen)
            pen.fill(linear(0, 0, side, side, {{0, Colour(0xFFFDF4)}, {1, Colour(0xEFDDB8)}}));
        else
            pen.fill(linear(0, 0, side, side, {{0, colour.lighter(0.25)}, {0.5, colour.darker(0.2)}, {1, colour}}));
        if (isCanvas && isOpen)
            for (int i = 0; i < 9; ++i) { // splashes
                const Colour paints[] = {Colour(0xF04A5A), Colour(0x2AA0F0), Colour(0xFFC020), Colour(0x30C070)};
                const double angle = i * 0.7 + 0.3;
                circle(pen, c + 72 * std::cos(angle), c + 72 * std::sin(angle), 8 + 4 * (i % 3));
                pen.fill(paints[i % 4].alpha(0.85));
            }
        if (!isCanvas && !isOpen)
            for (int fold = 0; fold < 5; ++fold) { // the cloth falls in folds
                const double x = 44 + fold * 28;
                cairo_move_to(pen, x, 29), cairo_curve_to(pen, x + 12, 80, x - 12, 130, x + 4, 171);
                pen.stroke(colour.darker(0.55).alpha(0.55), 6);
            }
        if (isCanvas && !isOpen) {
            const auto brush = emoji("🖌️", 92, s, 4);
            pen.drawCentred(glow(brush, Colour(0, 0, 0, 0.4), 3), c, c + 3), pen.drawCentred(brush, c, c);
        }
        pen.draw(emboss(ring, isCanvas ? candy(colour) : gold, isCanvas ? 4 : 9), 0, 0);
    });
}

Picture page(const Colour& colour, double s) {
    return drawn(side, side, s, [&](Pen& pen) {
        const auto sheet = shape(s, [](Pen& p) { roundRect(p, 22, 6, 156, 186, 7); });
        stand(pen, sheet);
        pen.draw(tinted(sheet, linear(0, 0, 0, side, {{0, colour.lighter(0.6)}, {1, colour}})), 0, 0);
        // The lines leave y = 44 to 150 free for the number. Their ends vary with y: 142 for 30
        // and 150, 158 for 44 and 164, and 110 for the last one.
        for (double y : {30.0, 44.0, 150.0, 164.0, 178.0}) { // verses around the room for a number
            cairo_move_to(pen, 40, y), cairo_line_to(pen, y > 170 ? 110 : 158 - std::fmod(y, 4) * 8, y);
            pen.stroke(Colour(0x4A3A5A, 0.6), 3);
        }
    });
}

/// A figure in another colour, with its own lights and shades.
Picture dyed(Picture picture, const Colour& colour) {
    // Without saturation the three colour channels are equal, so the loop can read the lightness
    // from the lowest one.
    saturate(picture, 0);
    for (int y = 0; y < picture.rows(); ++y)
        for (int x = 0; x < picture.columns(); ++x) {
            auto& pixel = picture.row(y)[x];
            // Pixels are premultiplied, so the channel is divided by alpha to get the lightness; a
            // clear pixel counts as 0 instead of dividing by zero. Alpha 200 and channel 60 give
            // 0.3, half of the turning point 0.6, and so colour.darker(0.425). Lightness above 0.6
            // gives lighter tones. Clamping before the multiplication further down keeps each
            // channel no larger than alpha, as premultiplied pixels require.
            const double a = pixel >> 24, light = a > 0 ? (pixel & 255) / a : 0;
            const auto shade =
                light < 0.6 ? colour.darker(0.85 * (1 - light / 0.6)) : colour.lighter((light - 0.6) * 1.7);
            const auto byte = [&](double v) { return static_cast<std::uint32_t>(std::clamp(v, 0.0, 1.0) * a); };
            pixel = static_cast<std::uint32_t>(a) << 24 | byte(shade.r) << 16 | byte(shade.g) << 8 | byte(shade.b);
        }
    return picture;
}

// The order has to match the word list in kindOf, whose index is cast to this type. hasRig and
// addThings also compare with `<= Kind::clam`, so the kinds that move as rigs must stay in front.
enum class Kind : std::size_t { bubble, clam, drum, canvas, frame, page };
Kind kindOf(const Outline& thing) {
    return static_cast<Kind>(thing.choice(thing.words()[0], {"bubble", "clam", "drum", "canvas", "frame", "page"}));
}

/// How a thing looks: as it waits, and when somebody has picked it; bubbles leave something behind.
std::vector<Picture> looks(const Outline& thing, double s) {
    // The first word of the line is the kind, so the arguments start at 1. The order of the
    // pictures matters: thingRig refers to them by index, 0 for waiting, 1 for picked and 2 for
    // the drops. A page has a single look.
    const auto kind = kindOf(thing);
    Arguments in(thing, 1);
    const auto colour = in.colour();
    in.end();
    switch (kind) {
    case Kind::bubble: return {bubble(colour, s, false), bubble(colour, s, true), drops(colour, s)};
    case Kind::clam: return {paintClam(colour, s, false), paintClam(colour, s, true)};
    case Kind::drum: return {drum(colour, s, false), drum(colour, s, true)};
    case Kind::canvas: return {framed(colour, s, false, true), framed(colour, s, true, true)};
    case Kind::frame: return {framed(colour, s, false, false), framed(colour, s, true, false)};
    default: return {page(colour, s)};
    }
}

/// A bubble floats until it is touched, and glows then; or it bursts. A clam just opens.
Value thingRig(Kind kind, const std::vector<std::string>& files) {
    // One full sine wave from start to end, so the end meets the beginning. What is gained in
    // width is lost in height: at strength 0.02 the sides move between 0.98 and 1.02, and the turn
    // between -1.8 and 1.8.
    const auto floating = [](int file, double strength) {
        return Part{file, [=](double t) {
                        const double swell = strength * std::sin(2 * std::numbers::pi * t);
                        return Pose{0, 0, 90 * swell, 1 + swell, 1 - swell};
                    }};
    };
    const auto fading = [](int file, double from, double to, bool comes) {
        return Part{file, [=](double t) {
                        const double size = from + (to - from) * t;
                        return Pose{0, 0, 0, size, size, comes ? std::min(1.0, 2 * t) : 1 - t};
                    }};
    };
    // bbl_touch ends with picture 1 at size 1 and full strength, just where bbl_glow_floating
    // begins, so that no jump shows between them.
    if (kind == Kind::bubble)
        return rig(files, {{"bbl_floating", 2400, {floating(0, 0.02)}},
                           {"bbl_touch", 420, {fading(0, 1, 1.1, false), fading(1, 0.9, 1, true)}},
                           {"bbl_glow_floating", 2400, {floating(1, 0.03)}},
                           {"bbl_bust", 360, {fading(2, 1, 1.4, false)}}});
    // It trembles, and then it is open.
    const auto opens = [](int file) {
        return Part{file, [=](double t) {
                        const bool isOpen = t > 0.5;
                        // The time left in the current half. By it the trembling dies down towards
                        // the middle, and the open thing starts about 15 % too large and shrinks
                        // to its size by the end.
                        const double left = std::clamp(t < 0.5 ? 0.5 - t : 1 - t, 0.0, 0.5) * (t > 0 ? 1 : 0);
                        const double turn = isOpen ? 0 : 9 * std::sin(t * 50) * left * 2;
                        const double size = isOpen ? 1 + 0.3 * left : 1;
                        // Both parts are there all the time, and opacity lets one of them show:
                        // picture 0 up to the middle, picture 1 after it.
                        return Pose{0, 0, turn, size, size, isOpen == (file == 1) ? 1.0 : 0.0};
                    }};
    };
    return rig(files, {{"opening", 600, {opens(0), opens(1)}}});
}

/// The symbol's own face, and a ribbon that says what it is now.
Picture asWild(const Picture& symbol, double s) {
    const double size = symbol.width(), u = size / 100;
    return drawn(size, size, s, [&](Pen& pen) {
        pen.draw(burst(size, s, Colour(0xFFE060), 14), 0, 0);
        pen.draw(symbol, 0, -3 * u);
        const auto sash =
            drawn(size, size, s, [&](Pen& p) { ribbon(p, u, 69 * u, 98 * u, 23 * u, 3.5 * u), p.fill(white); });
        pen.draw(glow(sash, Colour(0, 0, 0, 0.75), 1.6 * u), 0, 1.6 * u);
        pen.draw(emboss(sash, candy(Colour(0xD0163A)), 2.4 * u), 0, 0);
        pen.drawCentred(
            sign(lettering("WILD", fonts::heavy.sized(27 * u), s, 6 * u, 88 * u),
                 {.bevel = 1.6 * u, .outline = Colour(0x3A0410), .outlineWidth = 2 * u, .haloRadius = u, .drop = u}),
            50 * u, 81.5 * u);
    });
}

/// Tells that every way pays.
Picture waysBadge(const Colour& colour, double s) {
    return drawn(190, 190, s, [&](Pen& pen) {
        const auto seal = drawn(190, 190, s, [](Pen& p) { star(p, 95, 95, 90, 78, 18), p.fill(white); });
        pen.draw(glow(seal, Colour(0, 0, 0, 0.8), 5), 0, 4);
        pen.draw(emboss(seal, gold, 7), 0, 0);
        circle(pen, 95, 95, 66);
        pen.fillKeep(radial(84, 78, 78, {{0, colour.lighter(0.45)}, {0.6, colour}, {1, colour.darker(0.6)}}));
        pen.stroke(Colour(0x7A3C00), 2);
        const Sign style{.bevel = 3, .outline = colour.darker(0.85), .outlineWidth = 4, .haloRadius = 2, .drop = 2};
        pen.drawCentred(sign(lettering("243", fonts::heavy.sized(62), s, 10, 130), style), 95, 82);
        pen.drawCentred(sign(lettering("WAYS PAY", fonts::heavy.sized(22), s, 8, 116), style), 95, 126);
    });
}
} // namespace

namespace {
// The front part of the ids of one bonus. leaveRigs and makePicks both build on it, so the rig
// written by one has the name that the other puts into the settings.
std::string pickName(const Machine& machine, const Bonus& bonus) {
    return fmt::format("{}_pick_{}", machine.id, bonus.id);
}
bool hasRig(const Bonus& bonus) {
    return bonus.line->find("host") && bonus.thing && kindOf(*bonus.thing) <= Kind::clam;
}

/// The client looks for the pictures of all these rigs on one sheet.
void leaveRigs(Product& product, const Machine& machine) {
    Sheet sheet(machine.id + "_picked", Priority::onDemand);
    for (auto& bonus : machine.bonuses) {
        if (!hasRig(bonus)) continue;
        std::vector<std::string> files;
        for (auto& look : looks(*bonus.thing, product.scale())) {
            // The bonus's id keeps the names apart on the shared sheet. They count from 1, in the
            // order of looks(), and thingRig gets them in that same order.
            files.push_back(fmt::format("bubble_glow_{}_{}", bonus.id, files.size() + 1));
            sheet.texture(files.back(), look);
        }
        const auto id = pickName(machine, bonus) + "_thing";
        product.asset(id, fmt::format("rooms/{}/thing_{}.json", machine.key, bonus.id), "scml", Priority::onDemand,
                      bytesOf(toJson(thingRig(kindOf(*bonus.thing), files))));
    }
    sheet.leaveIn(product, "rooms/" + machine.key);
}

Value pointAt(const Product& product, double x, double y) {
    const auto at = place(product, {x, y});
    return Value::record({{"x", at[0]}, {"y", at[1]}});
}

/// Where the things lie, in the words that settings have for each kind.
void addThings(Value& assets, Sheet& sheet, const Product& product, const Bonus& bonus, const std::string& name) {
    const auto kind = kindOf(*bonus.thing);
    const bool areFramed = kind == Kind::canvas || kind == Kind::frame;
    auto places = Value::list(), pictures = Value::list();
    for (auto* line : bonus.line->all("at")) {
        // A line gives the middle of the thing, then if wanted its size and its turn in degrees,
        // which becomes radians.
        Arguments in(*line);
        const double x = in.number(), y = in.number(), size = in.number(1),
                     turn = in.number(0) * std::numbers::pi / 180;
        in.end();
        if (areFramed) {
            // Framed things are placed by their corner, so half a side is taken off: 640, 400
            // becomes 540, 300 in design units. Size and turn follow in the same list.
            auto& at = places.push(place(product, {x - c, y - c}));
            at.push(size), at.push(turn);
            pictures.push(name);
        } else {
            places.push(Value::record({{"path", ""},
                                       {"position", pointAt(product, x, y)},
                                       {"scale_order", places.size()},
                                       {"z_index", 1},
                                       {"scaling", size},
                                       {"turn", turn}}));
        }
    }
    // Bubbles and clams refer to the rig of this name, which leaveRigs writes; the other kinds
    // need their looks in this sheet.
    if (kind <= Kind::clam)
        assets.set("scml_asset_ids", name);
    else
        sheet.animation(name, looks(*bonus.thing, product.scale()));
    if (kind == Kind::drum) assets.set("bongos_asset_ids", name);
    if (!areFramed)
        return void(assets.set(kind == Kind::clam && bonus.game() == "wild-pick" ? "clams" : "bubbles", places));
    // A canvas names one asset for all places, a frame a list with an entry for each place, though
    // the entries are equal.
    assets.set("frames", Value::record({{"count", places.size()},
                                        {"pos", places},
                                        {kind == Kind::canvas ? "asset_id" : "asset_ids",
                                         kind == Kind::canvas ? Value(name) : pictures}}));
}

/// The number that counts, and what it stands in.
void addMultiplier(Value& assets, Sheet& sheet, const Product& product, const Machine& machine, const Bonus& bonus,
                   const std::string& name) {
    constexpr double pageSize = 380, digitSize = 110; // the digits' on a thing of that side
    const double s = product.scale();
    const auto popups = fmt::format("{}_bonus_{}", machine.id, bonus.id);
    // A bubble is shown by its rig, so only digits are painted here, and these as two animations:
    // the first ten frames and, apart from them, the times sign that stands last.
    if (kindOf(*bonus.thing) == Kind::bubble) {
        const auto digits = paintDigits(digitSize, s, gold);
        sheet.animation(name + "_digits", {digits.begin(), digits.begin() + 10});
        sheet.animation(name + "_times", {digits.back()});
        assets.set("assets", Value::record({{"bubble_glow", name + "_thing"}, {"swf_1", popups}}));
        assets.set("animations", Value::record({{"text_num", name + "_digits"}, {"text_x", name + "_times"}}));
        return;
    }
    constexpr double grown = pageSize / side;
    // Painted at 1.9 times the scale because it is then drawn through a pen enlarged by 1.9, and
    // so is not blown up from a small picture. The digits grow along, from 110 to 209.
    const auto page = looks(*bonus.thing, s * grown)[0];
    sheet.animation(name + "_thing", {drawn(pageSize, pageSize, s, [&](Pen& pen) {
                        cairo_scale(pen, grown, grown);
                        pen.draw(page, 0, 0);
                    })});
    sheet.animation(name + "_digits", paintDigits(digitSize * grown, s, gold));
    assets.set("assets", Value::record({{"swf_1", popups}}));
    assets.set("animations", Value::record({{"bubble", name + "_thing"}, {"text_num_x", name + "_digits"}}));
    assets.set("pos", Value::record({{"text", pointAt(product, 600, 530)},
                                     {"bubbleOffset", pointAt(product, -pageSize / 2, -pageSize / 2)},
                                     {"target", pointAt(product, 1186, 236)}}));
}

/// What the settings say to the player: when he has picked, or before.
Value wordsOf(const Bonus& bonus) {
    if (bonus.game() == "wild-pick")
        return Value::list({"is your extra wild symbol!", "It stands in for others in all of your free spins."});
    return Value::list({"FREE SPINS WITH 243 WAYS TO WIN", kindOf(*bonus.thing) == Kind::frame
                                                               ? "PICK A FRAME TO SEE HOW MANY"
                                                               : "PICK A BUBBLE TO SEE HOW MANY"});
}
} // namespace

void makePicks(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    const auto folder = "rooms/" + machine.key, name = pickName(machine, bonus);
    // Checked first because the code below dereferences both.
    if (!bonus.place || !bonus.thing) bonus.line->fail("this game wants a \"place\" and a \"thing\"");
    product.asset(name, fmt::format("{}/pick_{}.jpg", folder, bonus.id), "image", Priority::onDemand,
                  paintScene(*bonus.place, s).jpeg());

    Sheet sheet(name + "_art", Priority::onDemand);
    auto assets = Value::record({{"bg_asset_id", name}});
    if (bonus.game() == "multiplier-pick")
        addMultiplier(assets, sheet, product, machine, bonus, name);
    else
        addThings(assets, sheet, product, bonus, name + "_thing");
    // makePicks works for one bonus, but the rigs of the whole machine belong on one sheet, so
    // only the first bonus with a rig writes them. The comparison is by address: `bonus` must be
    // the element of machine.bonuses itself, not a copy.
    const auto first = std::ranges::find_if(machine.bonuses, hasRig); // one serves them all
    if (first != machine.bonuses.end() && &*first == &bonus) leaveRigs(product, machine);
    if (auto* host = bonus.line->find("host")) {
        Arguments in(*host);
        const auto glyph = in.word();
        const double x = in.number(), y = in.number(), size = in.number();
        auto figure = rounded(emoji(glyph, size, s, size * 0.06), size * 0.1, 0.5);
        if (in.more()) figure = dyed(figure, in.colour());
        in.end();
        sheet.animation(name + "_host", {drawn(figure.width(), figure.height(), s, [&](Pen& pen) {
                            pen.draw(glow(figure, Colour(0, 0, 0, 0.75), size * 0.04, 1.3), 0, size * 0.02);
                            pen.draw(figure, 0, 0);
                        })});
        assets.set("host", name + "_host");
        assets.set("hostPos", place(product, {x, y}));
    }
    if (bonus.game() == "ways-pick") {
        Arguments colour(*bonus.thing, 1);
        sheet.animation(name + "_badge", {waysBadge(colour.colour(), s)});
        assets.set("ways", name + "_badge");
    }
    if (bonus.game() == "wild-pick") {
        // The wild faces are painted at the size of a cell on the reels. A name that the machine
        // does not have is passed over.
        const double cell = ReelArea(machine.rows).cell;
        for (auto& one : bonus.server["symbols"].items()) {
            const auto symbol = std::ranges::find(machine.symbols, one.asText(), &Symbol::name);
            if (symbol != machine.symbols.end())
                sheet.animation("symbol_" + symbol->name + "_wild", {asWild(paintSymbol(*symbol, cell, s), s)});
        }
    }
    if (bonus.game() == "coin-pick") assets.set("summary_popup_delay", 4);
    if (bonus.game() == "ways-pick" || bonus.game() == "wild-pick") assets.set("text", wordsOf(bonus));
    // Comes last, since the sheet is written with what has been collected up to here.
    sheet.leaveIn(product, folder);
    product.notes.edit("bonuses").set(bonus.id, assets);
}

} // namespace zumo::packer
