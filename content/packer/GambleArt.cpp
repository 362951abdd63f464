/*
 * Paints the gamble in which a card's colour or suit is guessed: the table, the aces and their
 * back, small cards for those played last, and the buttons. The table `suits` drives most of it,
 * as its order decides the frames of the cards, the places of the suit buttons and the pairs on
 * the colour buttons. `makeGamble` saves the table as a picture of its own and collects the rest
 * in a sheet, where buttons also carry their places. Table and guessing buttons are shifted by the
 * same `down`, so that the buttons stay on their plates.
 */
#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/paint/Icons.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr Colour ink(0x1C1830), blood(0xD8142E);

/// By the numbers that the cards have, from 1.
const struct {
    // Each drawing is in white around the point 0, 0 and about 100 units high. Place and size come
    // from the pen's matrix, and the colour is put on afterwards. Other code refers to suits by
    // their index here, so the order must stay.
    const char* name;
    void (*draw)(Pen& pen);
    Colour colour;
} suits[] = {{"spade",
              [](Pen& pen) {
                  // The leaf is the heart upside down, mirrored by the negative scale. The matrix
                  // is restored before the stem, which would otherwise point upwards.
                  cairo_save(pen);
                  cairo_scale(pen, 1, -1);
                  heart(pen, 0, 4, 92);
                  cairo_restore(pen);
                  pen.fill(white);
                  polygon(pen, {{-4, 10}, {4, 10}, {17, 48}, {-17, 48}});
                  pen.fill(white);
              },
              ink},
             {"heart", [](Pen& pen) { heart(pen, 0, 0, 100), pen.fill(white); }, blood},
             {"diamond",
              [](Pen& pen) {
                  polygon(pen, {{0, -50}, {37, 0}, {0, 50}, {-37, 0}}), pen.fill(white);
              },
              blood},
             {"club",
              [](Pen& pen) {
                  for (auto [x, y] : {std::pair{0, -22}, {-23, 12}, {23, 12}}) circle(pen, x, y, 23), pen.fill(white);
                  polygon(pen, {{-6, -10}, {6, -10}, {17, 48}, {-17, 48}});
                  pen.fill(white);
              },
              ink}};

/// A suit's sign in white, `size` high.
Picture signOf(std::size_t suit, double size, double s) {
    return drawn(size, size, s, [&](Pen& pen) {
        // Moves the middle to 0, 0 and shrinks 104 units to `size`, which leaves a small margin
        // around a sign of 100. Nothing is restored, as the pen belongs to this picture alone.
        cairo_translate(pen, size / 2, size / 2);
        cairo_scale(pen, size / 104, size / 104);
        suits[suit].draw(pen);
    });
}
Picture raisedSign(std::size_t suit, double size, double s) {
    return emboss(signOf(suit, size, s), candy(suits[suit].colour), size * 0.09);
}

void paper(Pen& pen, double w, double h, double radius, double s) {
    // The sheet stays 4 from the sides, 3 from the top and 6 from the bottom, where the shadow,
    // moved down by 3, needs the most room.
    const auto shape = drawn(w, h, s, [&](Pen& p) { roundRect(p, 4, 3, w - 8, h - 9, radius), p.fill(white); });
    pen.draw(glow(shape, Colour(0, 0, 0, 0.6), 3.5), 0, 3);
    pen.draw(tinted(shape, linear(0, 0, 0, h, {{0, white}, {1, Colour(0xEFE6D6)}})), 0, 0);
}

/// An ace.
Picture face(std::size_t suit, double w, double h, double s) {
    return drawn(w, h, s, [&](Pen& pen) {
        paper(pen, w, h, 18, s);
        roundRect(pen, 13, 12, w - 26, h - 27, 11);
        pen.stroke(Colour(0xC9A24A), 1.6);
        pen.drawCentred(raisedSign(suit, w * 0.62, s), w / 2, h / 2 - 2);
        // Draws the letter and the small sign at the upper left. The second call, on a turned pen,
        // makes the opposite corner.
        const auto corner = [&] {
            pen.drawCentred(tinted(lettering("A", fonts::heavy.sized(36), s, 3), suits[suit].colour), 34, 37);
            pen.drawCentred(tinted(signOf(suit, 26, s), suits[suit].colour), 34, 68);
        };
        corner();
        // Half a turn about the middle of the paper, which is 1.5 above that of the picture
        // because of the shadow. On a card of 200 x 280 the letter at 34, 37 comes out at 166,
        // 240. Whatever is drawn after this would be upside down too.
        cairo_translate(pen, w, h - 3);
        cairo_rotate(pen, M_PI);
        corner();
    });
}

Picture back(double w, double h, double s) {
    return drawn(w, h, s, [&](Pen& pen) {
        paper(pen, w, h, 18, s);
        // The clip keeps colours, lozenges and rays within the inner frame. It ends with the
        // restore, before the coin is laid on top.
        cairo_save(pen);
        roundRect(pen, 14, 13, w - 28, h - 29, 11);
        cairo_clip(pen);
        pen.cover(linear(0, 0, w, h, {{0, Colour(0xB02058)}, {0.5, Colour(0x7A1C9A)}, {1, Colour(0x3A1A9A)}}));
        for (int row = 0; row < 16; ++row)
            for (int column = 0; column < 12; ++column) {
                // Odd rows are moved by half a step of 10, so the lozenges interlock. Rows up to
                // 300 and columns up to 220 reach beyond a card of 200 x 280, and the clip trims
                // them.
                const double x = column * 20 + row % 2 * 10, y = row * 20;
                polygon(pen, {{x, y - 9}, {x + 6, y}, {x, y + 9}, {x - 6, y}});
                pen.fill(Colour(1, 0.85, 0.5, 0.22));
            }
        // The screen operator can only lighten what is below, so the pattern shows through the
        // rays.
        pen.draw(burst(260, s, Colour(0xFFD97A), 16), w / 2 - 130, h / 2 - 132, 0.7, CAIRO_OPERATOR_SCREEN);
        cairo_restore(pen);
        pen.drawCentred(coin(96, s), w / 2, h / 2 - 2);
    });
}

/// Two suits and the name of their colour.
std::vector<Picture> colourButton(double w, double h, double s, const Colour& colour, std::string_view name,
                                  std::size_t one, std::size_t other) {
    return button(
        w, h, s, colour, drawn(w, h, s, [&](Pen& pen) {
            // The sign's shape is used twice: for a dark shadow 3 lower, then for the tinted sign
            // itself.
            const auto sign = [&](std::size_t suit, double x, double y) {
                const auto shape = signOf(suit, 84, s);
                pen.drawCentred(glow(shape, Colour(0, 0, 0, 0.5), 3), x, y + 3);
                pen.drawCentred(tinted(shape, linear(0, 0, 0, 84, {{0, white}, {1, Colour(0xFFE9C0)}})), x, y);
            };
            sign(one, w * 0.34, h * 0.3);
            sign(other, w * 0.66, h * 0.48);
            pen.drawCentred(label(name, 40, s, w - 30), w / 2, h * 0.76);
        }));
}

/// The cloth, with a half for colours and one for suits.
Picture table(const Picture& cloth, double down, double s) {
    return drawn(cloth.width(), cloth.height(), s, [&](Pen& pen) {
        pen.draw(cloth, 0, 0);
        // Both plates are 420 wide and lie 40 from the edge of a stage of 1280. Their texts are
        // centred 210 from the left of each.
        const struct {
            double x;
            const char *title, *pays;
        } halves[] = {{40, "RED OR BLACK?", "PAYS 2X"}, {820, "WHICH SUIT?", "PAYS 4X"}};
        for (auto& [x, title, pays] : halves) {
            plate(pen, x, 20 + down, 420, 484, {Colour(0x0E6A4C), Colour(0x053024), 30, 6}, s);
            pen.drawCentred(tinted(lettering(title, fonts::heavy.sized(30), s, 4), Colour(0xFFE08A)), x + 210,
                            48 + down);
            plate(pen, x + 26, 88 + down, 368, 74, {Colour(0x053024), Colour(0x02120D), 24, 4}, s);
            pen.drawCentred(tinted(lettering(pays, fonts::narrow.sized(25), s, 3), Colour(0xBFF0D8)), x + 210,
                            74 + down);
        }
        plate(pen, 484, 20 + down, 312, 76, {Colour(0x053024), Colour(0x02120D), 18, 4}, s);
        pen.drawCentred(tinted(lettering("LAST CARDS", fonts::narrow.sized(19), s, 3), Colour(0xBFF0D8)), 640,
                        10 + down);
    });
}
} // namespace

void makeGamble(Product& product, const fs::path& content) {
    const double s = product.scale();
    product.packed(true);
    const bool thin = product.thinBars();
    // The part of the scene that is used: from 62 to 705 with thin bars, otherwise from 96 to 666.
    // What stands on the table moves down by 16 in the taller one.
    const double top = thin ? 62 : 96, height = thin ? 643 : 570, down = thin ? 16 : 0;
    const auto cloth = paintScene(Outline::load(content / "scenes/gamble.scene", "scenes/gamble.scene"), s);
    product.asset("gamble_bg", "common/gamble_bg.jpg", "image", Priority::onDemand,
                  table(cloth.cut(0, top, 1280, height), down, s).jpeg());
    product.notes.edit("params").set("gamble_bg", "gamble_bg");

    Sheet sheet("gamble", Priority::roomSheet);
    const auto at = [](double x, double y) { return Value::record({{"x", x}, {"y", y}}); };
    std::vector<Picture> cards, symbols;
    // Cards and small symbols are pushed in the order of `suits`, so a frame's index is the suit's
    // index in both.
    for (std::size_t suit = 0; suit < std::size(suits); ++suit) {
        cards.push_back(face(suit, 200, 280, s));
        symbols.push_back(drawn(52, 62, s, [&](Pen& pen) {
            paper(pen, 52, 62, 8, s);
            pen.drawCentred(raisedSign(suit, 36, s), 26, 29);
        }));
        // Two columns and two rows, by remainder and whole division: the club, index 3, stands at
        // 850 + 184 = 1034 and 176 + 154 = 330, plus `down`.
        sheet.animation(std::string("gamble_") + suits[suit].name,
                        button(178, 148, s, Colour(0xFFE9C8), raisedSign(suit, 92, s), 24), true,
                        at(850 + 184.0 * (suit % 2), 176 + down + 154.0 * (suit / 2)));
    }
    // The back follows the four aces, so it is frame 4, counted from 0.
    cards.push_back(back(200, 280, s));
    sheet.animation("gamble_card", cards);
    sheet.animation("gamble_symbol", symbols);
    // The numbers are indices of `suits`: heart and diamond here, spade and club for black. The
    // height of 302 is that of the two rows of suits opposite, 154 + 148.
    sheet.animation("gamble_red", colourButton(178, 302, s, Colour(0xE02848), "RED", 1, 2), true, at(70, 176 + down));
    sheet.animation("gamble_black", colourButton(178, 302, s, Colour(0x3A3450), "BLACK", 0, 3), true,
                    at(254, 176 + down));
    // Centred on the stage, as 510 + 260 / 2 = 640. Unlike the guesses, this button and the cross
    // do not move with `down`.
    sheet.animation("gamble_collect", button(260, 88, s, Colour(0x22B04A), label("COLLECT", 36, s, 220), 24), true,
                    at(510, 412));
    sheet.animation("gamble_close", button(64, 64, s, Colour(0xE02848), raisedIcon("cross", 30, s), 18), true,
                    at(1208, 6));
    sheet.leaveIn(product, "common");
}

} // namespace zumo::packer
