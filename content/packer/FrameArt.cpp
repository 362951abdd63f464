/*
 * Paints the frame around a machine's reels, and a board and a title in the same style. A Frame is
 * read once from the theme's outline, and the three painting functions then take metal, glass and
 * lettering from it. frameReels and framedBoard work alike, from back to front: a white shape of
 * the whole frame gives the shadow and the halo, the blurred scene lies behind tinted glass, and
 * the same shape with a hole in it is embossed as metal. decorate then adds the trim and the
 * figures.
 */
#include "content/packer/FrameArt.h"

#include "content/packer/Machine.h"
#include "content/packer/Scenery.h"
#include "content/packer/SymbolArt.h"
#include "content/packer/paint/Widgets.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double rim = 30; ///< the frame around the reels, wide enough for the line markers

const Material coral{
    .body = {{0, Colour(0xFF9A88)}, {0.35, Colour(0xF4705E)}, {0.65, Colour(0xD04058)}, {1, Colour(0xFF8A78)}},
    .mirror =
        {{0, Colour(0x6A1230)}, {0.4, Colour(0xB8304A)}, {0.55, Colour(0xF06A5C)}, {0.8, Colour(0xFFB8A4)}, {1, white}},
    .reflection = 0.45,
    .relief = 0.6,
    .shine = 0.9,
};

// Unlike coral and lacquer, wood has no stops for a mirror and sets no reflection.
const Material wood{
    .body = {{0, Colour(0xC88A50)}, {0.3, Colour(0x9A5E30)}, {0.7, Colour(0x7A4420)}, {1, Colour(0xB07440)}},
    .mirror = {},
    .relief = 0.75,
    .shine = 0.25,
};

const Material lacquer{
    .body = {{0, Colour(0x5A1A1A)}, {0.35, Colour(0x2A0A0E)}, {0.7, Colour(0x18060A)}, {1, Colour(0x4A1418)}},
    .mirror = {{0, Colour(0x080204)}, {0.5, Colour(0x5A1014)}, {0.8, Colour(0xE86A4A)}, {1, white}},
    .reflection = 0.5,
    .relief = 0.5,
    .shine = 1,
};

// Trims run from (0, 0) to the right, within 13 above and below.
void lamps(Pen& pen, double length, const Colour& glass) {
    // 35 lamps with 34 equal gaps put one on each end. Even ones are warm, and since 34 is even,
    // both ends are.
    for (int i = 0; i <= 34; ++i) {
        const double at = length * i / 34;
        const bool warm = i % 2 == 0;
        circle(pen, at, 0, 5.2), pen.fill(Colour(0x3A1604));
        circle(pen, at, 0, 4.2);
        pen.fill(radial(at - 1, -1.4, 5,
                        {{0, white},
                         {0.5, warm ? Colour(0xFFF3B8) : glass.lighter(0.75)},
                         {1, warm ? Colour(0xFFB020) : glass.lighter(0.3)}}));
        // The cover reaches everywhere, but its last stop has alpha 0, so nothing shows beyond 15
        // from the lamp.
        if (warm) pen.cover(radial(at, 0, 15, {{0, Colour(1, 0.95, 0.7, 0.5)}, {1, Colour(1, 0.9, 0.5, 0)}}));
    }
}

/// Enamel set into the metal: suns between rising and falling wedges.
void frieze(Pen& pen, double length, const Colour& glass) {
    const Colour lapis(0x1F4FB8), turquoise(0x18B8A8), carnelian(0xD8452A);
    roundRect(pen, 0, -9, length, 18, 5);
    pen.fillKeep(linear(0, -9, 0, 9, {{0, glass.darker(0.85)}, {1, glass.darker(0.5)}}));
    pen.stroke(Colour(0x6B3304, 0.9), 1.6);
    // The fields go in groups of four: turquoise up, lapis down, turquoise up, then a sun. So 32
    // fields hold eight suns, with 6 left free at each end.
    const int fields = 32;
    const double step = (length - 12) / fields;
    for (int i = 0; i < fields; ++i) {
        const double at = 6 + step * i, mid = at + step / 2;
        if (i % 4 == 3) {
            circle(pen, mid, 0, 6.4), pen.fill(Colour(0xFFD65C));
            circle(pen, mid, 0, 4.8);
            pen.fill(radial(mid - 1.5, -1.5, 6,
                            {{0, carnelian.lighter(0.6)}, {0.5, carnelian}, {1, carnelian.darker(0.4)}}));
            continue;
        }
        // y grows downwards, so an even field has its base at 6.5 and points up to -6.5.
        const double tip = i % 2 ? 6.5 : -6.5;
        polygon(pen, {{at + 1.5, -tip}, {at + step - 1.5, -tip}, {mid, tip}});
        const auto colour = i % 4 == 1 ? lapis : turquoise;
        pen.fillKeep(linear(0, -7, 0, 7, {{0, colour.lighter(0.45)}, {0.6, colour}, {1, colour.darker(0.3)}}));
        pen.stroke(Colour(0xFFE08A), 1.1);
    }
}

void pearls(Pen& pen, double length, const Colour&) {
    const auto pearl = [&](double at, double radius) {
        circle(pen, at + 0.6, 1.6, radius + 0.8), pen.fill(Colour(0.35, 0.02, 0.12, 0.45));
        circle(pen, at, 0, radius);
        pen.fill(radial(at - radius * 0.35, -radius * 0.4, radius * 1.5,
                        {{0, white}, {0.35, Colour(0xFFF6F0)}, {0.7, Colour(0xE6D2EA)}, {1, Colour(0x9AA8D0)}}));
    };
    for (int i = 0; i <= 24; ++i) {
        const double at = length * i / 24;
        // The small pearl lies midway to the next one and is drawn before both its neighbours, so
        // they overlap it. The last pearl has none after it, as that would lie beyond the end.
        if (i < 24) pearl(at + length / 48, 3.6);
        pearl(at, i % 3 == 0 ? 8.5 : 6.4);
    }
}

void vine(Pen& pen, double length, const Colour&) {
    const int waves = 16;
    const double step = length / waves;
    // Half a wave for each step, so 16 steps make eight waves, and the stem has height 0 at both
    // ends.
    const auto height = [&](double x) { return 4.2 * std::sin(x / step * std::numbers::pi); };
    // A dark, wide stroke first, then a light one half as wide and 0.7 higher, so that the stem
    // looks round and lit from above.
    for (double width : {4.4, 2.2}) {
        cairo_move_to(pen, 0, height(0));
        for (double x = 0; x <= length; x += 3) cairo_line_to(pen, x, height(x) - (width < 3 ? 0.7 : 0));
        pen.stroke(width > 3 ? Colour(0x12361C) : Colour(0x5FB04A), width);
    }
    for (int i = 0; i < waves * 2; ++i) {
        // Two leaves for each step, at a quarter and three quarters of it, turned one way and then
        // the other.
        const double at = (i + 0.5) * step / 2, side = i % 2 ? 1 : -1;
        cairo_save(pen);
        cairo_translate(pen, at, height(at));
        cairo_rotate(pen, side * 0.75);
        cairo_move_to(pen, 0, 0);
        cairo_curve_to(pen, 3, -6.5, 11, -6, 15, 0);
        cairo_curve_to(pen, 11, 5, 4, 5, 0, 0);
        // Filled and stroked before the restore, so that the gradient turns with the leaf.
        pen.fillKeep(linear(0, -6, 0, 5, {{0, Colour(0xB4F07A)}, {0.5, Colour(0x3FA544)}, {1, Colour(0x14602E)}}));
        pen.stroke(Colour(0x0D3216), 1);
        cairo_restore(pen);
        if (i % 4 != 1) continue;
        // Every fourth leaf gets a glowing dot. For i = 1 the leaf sits at 0.75 of a step, and the
        // quarter added here puts the dot at exactly one step.
        const double x = at + step / 4, y = -7;
        pen.cover(radial(x, y, 11, {{0, Colour(0xFFE070, 0.6)}, {1, Colour(0xFFE070, 0)}}));
        circle(pen, x, y, 2.8);
        pen.fill(radial(x - 0.8, y - 0.8, 3.4, {{0, white}, {0.5, Colour(0xFFF0A0)}, {1, Colour(0xFFB030)}}));
    }
}

void rope(Pen& pen, double length, const Colour&) {
    roundRect(pen, -4, -5.5, length + 8, 13, 6), pen.fill(Colour(0x2A1208, 0.55));
    // The strands are longer than the 8.5 between them, so each covers part of the one before and
    // the rope has no gaps.
    for (double at = 0; at <= length; at += 8.5) {
        cairo_save(pen);
        cairo_translate(pen, at, 0);
        cairo_rotate(pen, -0.75);
        // Stretches a unit circle into an ellipse 19 long and 9.2 wide. The path outlives the
        // restore, so the stroke is made without the stretch and stays 0.9 wide all round.
        cairo_scale(pen, 9.5, 4.6);
        circle(pen, 0, 0, 1);
        cairo_restore(pen);
        pen.fillKeep(
            linear(at - 5, -6, at + 5, 6, {{0, Colour(0xFFF0C0)}, {0.45, Colour(0xE0B070)}, {1, Colour(0x8A5A2C)}}));
        pen.stroke(Colour(0x5A3416), 0.9);
    }
}

/// The edge of a letter that flies.
void airmail(Pen& pen, double length, const Colour&) {
    roundRect(pen, 0, -9, length, 18, 4);
    pen.fillKeep(linear(0, -9, 0, 9, {{0, white}, {1, Colour(0xE8DCC8)}}));
    cairo_save(pen);
    // Cuts the slanted stripes to the rounded ends of the strip.
    cairo_clip(pen);
    const int stripes = 40;
    const double step = length / stripes;
    // Even stripes are painted, red and blue by turns, and the white ground shows between. i = 40
    // begins at the very end, but its lower corner slants 5 back into the strip.
    for (int i = 0; i <= stripes; i += 2) {
        const double at = i * step;
        polygon(pen, {{at + 5, -9}, {at + step + 5, -9}, {at + step - 5, 9}, {at - 5, 9}});
        const auto colour = i % 4 ? Colour(0x2A62C8) : Colour(0xE23A3A);
        pen.fill(linear(0, -9, 0, 9, {{0, colour.lighter(0.3)}, {1, colour.darker(0.15)}}));
    }
    cairo_restore(pen);
    // The path is made anew because the clip used it up, and it comes after the restore so that
    // the line keeps its full width.
    roundRect(pen, 0, -9, length, 18, 4), pen.stroke(Colour(0x4A2A1A, 0.7), 1.5);
}

/// Three flags again and again, on a line.
void pennants(Pen& pen, double length, const Colour&) {
    const Colour colours[] = {Colour(0xE8392E), Colour(0x22A850), Colour(0x2A6AD8)};
    const int count = 36;
    const double step = length / count;
    for (int i = 0; i < count; ++i) {
        // Six flags share one shallow sag: 0.52, 1.41 and 1.93, then the same back again.
        const double at = i * step, sag = 2 * std::sin((i % 6 + 0.5) / 6 * std::numbers::pi);
        const auto c = colours[i % 3];
        polygon(pen, {{at + 1.5, -9 + sag}, {at + step - 1.5, -9 + sag}, {at + step / 2, 10 + sag}});
        pen.fillKeep(linear(at, 0, at + step, 0, {{0, c.lighter(0.45)}, {0.5, c}, {1, c.darker(0.25)}}));
        pen.stroke(Colour(0, 0, 0, 0.35), 0.8);
    }
    cairo_move_to(pen, 0, -9), cairo_line_to(pen, length, -9);
    pen.stroke(Colour(0xFFF6E0), 2.6);
}

// frame.trim is the index here. It comes from the place of a word in the constructor's list, so
// both must keep the same order.
constexpr void (*trims[])(Pen&, double, const Colour&) = {lamps, frieze, pearls, vine, rope, airmail, pennants};
/// The trim along the upper and the lower edge, and the figures on the upper corners.
void decorate(Pen& pen, const Frame& frame, double x, double y, double w, double h, double s) {
    const double left = x + 26, length = w - 52;
    // The frame of the reels is 30 deep above but 28 below, so the middle of its lower edge is 14
    // from the outside; hence the 1.
    for (double line : {y + rim / 2, y + h - rim / 2 + 1}) {
        cairo_save(pen);
        // Moves the origin to where the trim begins, since the trims know only their length.
        cairo_translate(pen, left, line);
        trims[static_cast<std::size_t>(frame.trim)](pen, length, frame.glass);
        cairo_restore(pen);
    }
    // A frame without a figure is finished here.
    if (frame.figure.empty()) return;
    const auto figure = rounded(emoji(frame.figure, 46, s, 6), 7, 0.55);
    for (double side : {-1.0, 1.0}) {
        cairo_save(pen);
        cairo_translate(pen, x + w / 2 + side * (w / 2 - 13), y + 15);
        // Mirrors the right figure. It comes before the rotation, so that the tilt is mirrored as
        // well.
        cairo_scale(pen, -side, 1);
        cairo_rotate(pen, -0.18);
        pen.drawCentred(glow(figure, Colour(0, 0, 0, 0.8), 3, 1.6), 0, 2);
        pen.drawCentred(figure, 0, 0);
        cairo_restore(pen);
    }
}
} // namespace

Frame::Frame(const Outline& theme) {
    const auto& line = theme.one("frame");
    Arguments in(line);
    // choice gives a word's place in its list, so this array and the list must have the same
    // order. The Frame keeps the address and no copy, so each material must outlive it.
    const Material* metals[] = {&gold, &silver, &bronze, &coral, &wood, &ebony, &lacquer};
    metal = metals[line.choice(in.word(), {"gold", "silver", "bronze", "coral", "wood", "ebony", "lacquer"})];
    glass = in.colour();
    // Trim and figure may be left out, but only from the end: a figure needs a trim before it.
    if (in.more())
        trim = static_cast<Trim>(
            line.choice(in.word(), {"lamps", "frieze", "pearls", "vine", "rope", "airmail", "pennants"}));
    if (in.more()) figure = in.word();
    in.end();

    const auto* name = theme.find("lettering");
    // Without this line, face and letters keep the values a Frame starts with.
    if (!name) return;
    Arguments words(*name);
    face = words.face();
    if (!words.more()) return;
    // A colour becomes candy. A word picks one of the first four metals, so the short list must
    // repeat the start of the long one, and here the material is copied.
    if (name->words()[1].starts_with('#'))
        letters = candy(words.colour());
    else
        letters = *metals[name->choice(words.word(), {"gold", "silver", "bronze", "coral"})];
    words.end();
}

void frameReels(Pen& pen, const Picture& scene, const Frame& frame, const Machine& machine, double s) {
    const ReelArea reels(machine.rows);
    // The frame adds 30 at the left, the right and the top, and 28 at the bottom.
    const double x = reels.x - rim, y = reelsY - rim, w = reels.width + 2 * rim, h = reelsHeight + 2 * rim - 2;
    // Only the shape matters here, so it is plain white; the shadow, the halo and the ring are all
    // made from it.
    auto whole = drawn(1280, 800, s, [&](Pen& p) { roundRect(p, x, y, w, h, 24), p.fill(white); });
    pen.draw(glow(whole, Colour(0, 0, 0, 0.85), 20, 1.3), 0, 8);
    pen.draw(glow(whole, frame.glass.lighter(0.35).alpha(0.7), 14, 1.2), 0, 0);

    // Behind the glass the world goes on, dark and soft.
    auto behind = scene.cut(reels.x, reelsY, reels.width, reelsHeight);
    // Blurs the cut before it is laid back at the place it was taken from.
    blur(behind, 7);
    pen.draw(behind, reels.x, reelsY);
    cairo_rectangle(pen, reels.x, reelsY, reels.width, reelsHeight);
    pen.fill(linear(0, reelsY, 0, reelsY + reelsHeight,
                    {{0, frame.glass.darker(0.8).alpha(0.93)},
                     {0.5, frame.glass.darker(0.35).alpha(0.8)},
                     {1, frame.glass.darker(0.8).alpha(0.93)}}));
    for (int reel = 0; reel < reelCount; ++reel) { // each reel is a drum: bright in its middle
        const double left = reels.reelX(reel), cell = reels.cell;
        cairo_rectangle(pen, left, reelsY, cell, reelsHeight);
        pen.fill(linear(left, 0, left + cell, 0,
                        {{0, Colour(0, 0, 0, 0.4)},
                         {0.16, Colour(0, 0, 0, 0)},
                         {0.5, Colour(1, 1, 1, 0.1)},
                         {0.84, Colour(0, 0, 0, 0)},
                         {1, Colour(0, 0, 0, 0.4)}}));
        cairo_rectangle(pen, left, reelsY, cell, reelsHeight);
        pen.fill(linear(0, reelsY, 0, reelsY + reelsHeight,
                        {{0, Colour(0, 0, 0, 0.5)},
                         {0.14, Colour(0, 0, 0, 0.08)},
                         {0.5, Colour(1, 1, 1, 0.07)},
                         {0.86, Colour(0, 0, 0, 0.08)},
                         {1, Colour(0, 0, 0, 0.5)}}));
    }

    auto ring = whole.clone();
    {
        Pen hole(ring);
        // This operator erases whatever the path covers, which leaves just the rim. The hole is
        // made in a clone, so whole keeps its shape, and the block ends the pen before emboss
        // reads the picture.
        cairo_set_operator(hole, CAIRO_OPERATOR_CLEAR);
        cairo_rectangle(hole, reels.x, reelsY, reels.width, reelsHeight);
        cairo_fill(hole);
    }
    pen.draw(emboss(ring, *frame.metal, 9), 0, 0);
    // A channel in the frame holds the line markers.
    for (double side : {x + 3, x + w - rim + 3}) {
        // side is the channel's left edge. At 24 wide it leaves 3 of the rim's 30 free on either
        // side.
        roundRect(pen, side, reelsY + 2, rim - 6, reelsHeight - 4, 8);
        pen.fillKeep(linear(side, 0, side + rim - 6, 0,
                            {{0, Colour(0x1A0710)}, {0.5, frame.glass.darker(0.6)}, {1, Colour(0x1A0710)}}));
        pen.stroke(Colour(0, 0, 0, 0.5), 1.4);
    }
    decorate(pen, frame, x, y, w, h, s);
    // The name, on a plate that rides on the frame.
    const auto letters = lettering(machine.name, frame.face.sized(33), s, 14, 380);
    // Letters 200 wide get a plate of 252 that begins at 514, centred on 640, the middle of a
    // picture 1280 wide.
    const double plateWidth = letters.width() + 52, plateLeft = 640 - plateWidth / 2;
    // The plate rises 13 above the frame and ends at y + 30, exactly where the reels begin.
    plate(pen, plateLeft, y - 13, plateWidth, 43,
          {frame.glass.darker(0.25), frame.glass.darker(0.8), 20, 4, frame.metal}, s);
    pen.drawCentred(
        sign(letters, {.face = frame.letters, .bevel = 2.6, .outlineWidth = 2.2, .haloRadius = 2, .drop = 1.5}), 640,
        y + 7.5);
}

Picture framedBoard(const Picture& scene, const Frame& frame, const Machine& machine, double s) {
    // The frame is 788 by 588, and the 216 at each side are for the symbols painted last.
    constexpr double width = 1220, height = 640, x = 216, y = 26, w = width - 2 * x, h = height - 2 * y;
    return drawn(width, height, s, [&](Pen& pen) {
        // Only adds the path. It is used three times, for the clip, the dark edge and the hole, so
        // all three agree.
        const auto inner = [&](Pen& p) { roundRect(p, x + rim, y + rim, w - 2 * rim, h - 2 * rim, 16); };
        const auto whole = drawn(width, height, s, [&](Pen& p) { roundRect(p, x, y, w, h, 30), p.fill(white); });
        pen.draw(glow(whole, Colour(0, 0, 0, 0.85), 16, 1.3), 0, 7);
        pen.draw(glow(whole, frame.glass.lighter(0.45).alpha(0.8), 12, 1.3), 0, 0);

        // Its world, behind glass that letters can be read on.
        auto behind = scene.cut((1280 - w) / 2, 800 - h - 60, w, h);
        blur(behind, 3);
        cairo_save(pen);
        inner(pen);
        cairo_clip(pen);
        pen.draw(behind, x, y);
        // Painted at half the scale, which saves pixels and hardly shows at an alpha of 0.35.
        // Taking off 550, half its size, centres it on (610, 307.2).
        pen.draw(burst(1100, s * 0.5, frame.glass.lighter(0.6), 18), width / 2 - 550, height * 0.48 - 550, 0.35,
                 CAIRO_OPERATOR_SCREEN);
        pen.cover(linear(0, y, 0, y + h,
                         {{0, frame.glass.darker(0.4).alpha(0.85)},
                          {0.4, frame.glass.darker(0.15).alpha(0.55)},
                          {0.75, frame.glass.darker(0.4).alpha(0.7)},
                          {1, frame.glass.darker(0.7).alpha(0.85)}}));
        inner(pen);
        // The clip still holds, so only the inner half of the line, 8 wide, is seen, as a shadow
        // along the glass.
        pen.stroke(Colour(0, 0, 0, 0.55), 16);
        cairo_restore(pen);

        auto ring = whole.clone();
        {
            Pen hole(ring);
            cairo_set_operator(hole, CAIRO_OPERATOR_CLEAR);
            inner(hole);
            cairo_fill(hole);
        }
        pen.draw(emboss(ring, *frame.metal, 9), 0, 0);
        decorate(pen, frame, x, y, w, h, s);

        // Two of those who live there look on.
        std::vector<const Symbol*> best;
        for (auto& symbol : machine.symbols)
            if (symbol.type == Symbol::Type::normal) best.push_back(&symbol);
        // The highest pay comes first, and the stable sort keeps the machine's order among equals,
        // so the choice does not waver.
        std::ranges::stable_sort(best, std::greater(), [](auto* symbol) { return symbol->pays[reelCount]; });
        for (std::size_t i = 0; i < 2; ++i) {
            const double side = i ? 1 : -1;
            cairo_save(pen);
            // The first stands at the left, at (154, 488) with size 250; the second at the right,
            // at (1066, 458) with size 220.
            cairo_translate(pen, width / 2 + side * (w / 2 + 62), height - 152 - 30.0 * static_cast<double>(i));
            cairo_rotate(pen, side * 0.13);
            // at throws when there are fewer than two normal symbols, so a machine for this board
            // needs two.
            const auto picture = paintSymbol(*best.at(i), 250 - 30.0 * static_cast<double>(i), s);
            pen.drawCentred(glow(picture, Colour(0, 0, 0, 0.8), 9, 1.3), 0, 7);
            pen.drawCentred(picture, 0, 0);
            cairo_restore(pen);
        }
    });
}

Picture framedTitle(const std::string& text, const Frame& frame, double s) {
    const auto letters = lettering(text, frame.face.sized(60), s, 22, 590);
    // The plate grows with the text and has 12 free all round: letters 300 wide give a plate of
    // 360 in a picture of 384, with the text centred at (192, 60).
    const double width = letters.width() + 60, height = 96;
    return drawn(width + 24, height + 24, s, [&](Pen& pen) {
        plate(pen, 12, 12, width, height, {frame.glass.lighter(0.1), frame.glass.darker(0.6), 34, 7, frame.metal}, s);
        pen.drawCentred(sign(letters, {.face = frame.letters,
                                       .bevel = 4,
                                       .outline = frame.glass.darker(0.85),
                                       .outlineWidth = 4,
                                       .haloRadius = 4,
                                       .drop = 2.5}),
                        width / 2 + 12, height / 2 + 12);
    });
}

} // namespace zumo::packer
