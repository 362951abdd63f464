/*
 * Paints the artwork for free coins into one sheet: the button that opens the offer, its badge,
 * the window with its choices, and the window of thanks. `offer` and `window` compose the parts
 * that occur more than once. Sizes and places are in stage units, and `s` goes along to each
 * picture, so one set of numbers serves every scale. The sheet is handed to the product last, when
 * it holds all its pictures.
 */
#include "content/packer/Art.h"
#include "content/packer/paint/Icons.h"
#include "content/packer/paint/Treasure.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr Colour green(0x22B04A), red(0xE02848), blue(0x2474E8), orange(0xF08A1E);

/// A large button with something good on it, and what it is.
std::vector<Picture> offer(double s, const Colour& colour, const Picture& prize, std::string_view text) {
    // The face has the size of the button itself, so places on it are places on the button. The
    // burst goes first and lies behind the prize.
    const auto face = drawn(220, 160, s, [&](Pen& pen) {
        pen.drawCentred(burst(150, s, colour.lighter(0.7)), 110, 64, 0.7);
        pen.drawCentred(prize, 110, 62);
        pen.drawCentred(label(text, 22, s, 196), 110, 128);
    });
    return button(220, 160, s, colour, face, 26);
}

Picture window(double w, double h, double s, std::string_view title, const Colour& colour) {
    // The board is larger than the picture and starts outside it: at 700 x 470 it is 744 x 494, so
    // 22 are cut off at each side, 6 above and 18 below.
    return drawn(w, h, s, [&](Pen& pen) {
        // Its shadow may stay outside: the cross goes on the corner of the frame.
        pen.draw(board(w + 44, h + 24, s, Colour(0x4A1A86)), -22, -6);
        pen.drawCentred(banner(title, w * 0.66, 84, s, colour), w / 2, 44);
    });
}
} // namespace

void makeFreeCoins(Product& product) {
    const double s = product.scale();
    product.packed(true);
    Sheet sheet("freecoins", Priority::preloader);
    const double w = product.thinBars() ? 216 : 262, h = product.thinBars() ? 62 : 86;
    const auto face = drawn(w, h, s, [&](Pen& pen) {
        // The heap takes the left end and the words get the rest: with w = 262 and h = 86 the
        // heap's middle is at 49.9, and 154.5 is left for a label centred at 168.8.
        pen.drawCentred(heap(h * 0.8, s, 2), h * 0.58, h * 0.44);
        pen.drawCentred(label("FREE COINS", h * 0.3, s, w - h * 1.25), w / 2 + h * 0.44, h * 0.46);
    });
    sheet.animation("hud_collect_bonus_non_payers", button(w, h, s, orange, face, h * 0.26), true);
    // `fillKeep` leaves the circle's path in place, so that the white stroke can follow it.
    sheet.animation("free_notifcation_badge", {drawn(36, 36, s, [&](Pen& pen) {
                        circle(pen, 18, 17, 15), pen.fillKeep(red), pen.stroke(white, 3);
                        pen.drawCentred(label("1", 20, s), 18, 17);
                    })});

    sheet.animation("free_coin_window", {window(700, 470, s, "FREE COINS", red)});
    const auto cross = button(64, 64, s, red, raisedIcon("cross", 28, s), 18);
    sheet.animation("btn_free_popup_close", cross, true);
    sheet.animation("watch_and_earn_icon", offer(s, blue, rounded(emoji("🎬", 84, s, 2), 8, 0.5), "WATCH AND EARN"),
                    true);
    sheet.animation("free_coin_icon", offer(s, orange, heap(100, s, 3), "YOUR BONUS"), true);
    sheet.animation("free_coin_collect", button(220, 66, s, green, label("COLLECT!", 26, s, 180), 20), true);
    sheet.animation("free_container", {drawn(220, 46, s, [&](Pen& pen) {
                        plate(pen, 3, 2, 214, 38, {Colour(0x2A1050), Colour(0x0A0418), 18, 3}, s);
                    })});
    sheet.animation("free_coin_small", {coin(40, s)});
    sheet.animation("free_coin_anim", {coin(60, s)});
    sheet.animation("free_coin_collect_window", {drawn(520, 330, s, [&](Pen& pen) {
                        pen.draw(window(520, 330, s, "THANKS FOR WATCHING!", blue), 0, 0);
                        pen.drawCentred(heap(120, s, 4), 260, 146);
                    })});
    sheet.leaveIn(product, "common");
}

} // namespace zumo::packer
