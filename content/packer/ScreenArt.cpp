/*
 * Paints the pictures of the lobby, the top bar, the lower console, the wins and the dialogs, and
 * hands them to a Product. Helpers at the top build buttons, fields and bars out of the paint
 * library, with sizes in screen units and a scale passed along to each drawing. The lobby, top
 * bar, console and wins gather their pictures in a Sheet under fixed names and finish by leaving
 * it in the product, while dialogs are finished from SVG timelines and added as assets. The top
 * bar and the console exist in two layouts, chosen by thinBars(), that share their names, so a
 * change to a name in one layout has to be made in the other too.
 */
#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/Timeline.h"
#include "content/packer/paint/Icons.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr Colour violet(0x7A35D8), green(0x22B04A), red(0xE02848), blue(0x2474E8), orange(0xF08A1E);
// The style that field() takes when its caller names none.
const Plate deep{Colour(0x4A1E7E), Colour(0x14062A), 16, 3.5, &gold};

std::vector<Picture> textButton(double w, double h, double s, const Colour& colour, std::string_view text) {
    // Letters follow the height and are kept 26 narrower than the button, so long words don't run
    // into the rounded ends. PLAY on 121 by 60 gets letters of 22.8, at most 95 wide, and corners
    // of 16.8 from the shorter side.
    return button(w, h, s, colour, label(text, h * 0.38, s, w - 26), std::min(w, h) * 0.28);
}

std::vector<Picture> iconButton(double w, double h, double s, const Colour& colour, std::string_view name,
                                double size) {
    // The corners follow the shorter side, so a wide and a square button look related: 64 by 62
    // gets 17.4, 88 by 88 gets 24.6.
    return button(w, h, s, colour, raisedIcon(name, size, s), std::min(w, h) * 0.28);
}

/// A sign above its name.
std::vector<Picture> namedButton(double w, double h, double s, const Colour& colour, std::string_view name,
                                 std::string_view text) {
    const auto face = drawn(w, h, s, [&](Pen& pen) {
        // The floor takes effect below a height of about 90: a button 62 high would get 11.8 and
        // is given 17, one 126 high gets 23.9.
        const double letters = std::max(h * 0.19, 17.0); // less is too small on a phone
        pen.drawCentred(raisedIcon(name, h * 0.4, s), w / 2, h * 0.38);
        // On low buttons the letters, which no longer shrink, would hang over the lower edge at 73
        // % of the height, so their middle stays at least 19 above it. At 62 high that is 43
        // instead of 45.3; from about 70 upwards the share of the height decides.
        pen.drawCentred(label(text, letters, s, w - 18), w / 2, std::min(h * 0.73, h - 19));
    });
    // The face has the full size of the button, so the places worked out above hold for the button
    // as well.
    return button(w, h, s, colour, face, std::min(w, h) * 0.22);
}

/// The way to a lobby. It cannot be pressed while that lobby is on show, which is when it shines.
std::vector<Picture> tab(double w, double s, std::string_view text) {
    const auto name = label(text, 25, s, w - 26);
    auto faces = button(w, 62, s, violet, name, 17);
    // Only the last frame is exchanged, for the first one of an orange button of the same size and
    // name, so the words don't move when the tab starts to shine. The number of frames stays what
    // button() gave.
    faces.back() = button(w, 62, s, orange, name, 17).front();
    return faces;
}

Picture field(double w, double h, double s, const Plate& style = deep) {
    // The plate leaves 3 free on the left and right, 2 above and 4 below. What is laid over a
    // field has to allow for that margin.
    return drawn(w, h, s, [&](Pen& pen) { plate(pen, 3, 2, w - 6, h - 6, style, s); });
}

/// A field with a groove, in which a bar tells how much of a wait is over.
Picture waiting(double w, double h, const std::array<double, 4>& groove, double s) {
    return drawn(w, h, s, [&](Pen& pen) {
        pen.draw(field(w, h, s), 0, 0);
        // Left, top, width and height of the groove within the field. Its width and height have to
        // equal those of the filling() made for the same bar, or the bar won't cover it: 200 by 13
        // in the thin bar, 236 by 20 in the other.
        auto [x, y, width, height] = groove;
        roundRect(pen, x, y, width, height, height / 2);
        pen.fill(Colour(0x07020F));
    });
}

/// What fills a bar: liquid light.
Picture filling(double w, double h, double s, const Colour& colour) {
    // A plain white shape, there only to give emboss() the outline; the colour comes in the next
    // step. A radius of half the height makes both ends round.
    auto shape = drawn(w, h, s, [&](Pen& pen) { roundRect(pen, 1, 1, w - 2, h - 2, h / 2), pen.fill(white); });
    auto bar = emboss(shape, candy(colour), h * 0.3);
    Pen pen(bar);
    // ATOP paints only where the bar already has colour, so the stripes and the shine below can
    // run past the round ends without showing outside them.
    cairo_set_operator(pen, CAIRO_OPERATOR_ATOP);
    // Slanting stripes, each half the height wide and leaning by as much. A bar 20 high has one 10
    // wide every 22.
    for (double x = -h; x < w; x += h * 1.1) {
        polygon(pen, {{x + h * 0.5, 0}, {x + h, 0}, {x + h * 0.5, h}, {x, h}});
        pen.fill(Colour(1, 1, 1, 0.13));
    }
    // The shine is a thin rounded strip near the upper edge: on a bar 20 high it starts 7 from the
    // left and 2.8 from the top and is 5.2 high.
    roundRect(pen, h * 0.35, h * 0.14, w - h * 0.7, h * 0.26, h * 0.13);
    pen.fill(Colour(1, 1, 1, 0.5));
    return bar;
}

/// The bars above and below: lacquer with a golden edge and a little theatre light.
Picture lacquer(double h, double s, bool above) {
    return drawn(1280, h, s, [&](Pen& pen) {
        // Nine units of the height stay free of lacquer on the side that faces the middle of the
        // screen, for the golden edge and its shadow. A top bar of 104 is filled from 0 to 95, a
        // lower bar of 134 from 9 to 134.
        const double body = h - 9, top = above ? 0 : 9;
        cairo_rectangle(pen, 0, top, 1280, body);
        pen.fill(above
                     ? linear(0, 0, 0, body, {{0, Colour(0x5A2496)}, {0.5, Colour(0x32105E)}, {1, Colour(0x1A0636)}})
                     : linear(0, top, 0, h, {{0, Colour(0x4A1C80)}, {0.35, Colour(0x2A0C50)}, {1, Colour(0x12042A)}}));
        // Five lights, at 128, 384, 640, 896 and 1152. The even step of 256 is what lets makeLobby
        // cut a tile out of the bar that repeats, so the two have to change together.
        for (int i = 0; i < 5; ++i) {
            const double x = 128 + i * 256;
            // The body is laid out anew for each light, which keeps the light inside the lacquer
            // and off the nine free units. The lights are translucent and add up where they
            // overlap.
            cairo_rectangle(pen, 0, top, 1280, body);
            pen.fill(radial(x, above ? 0 : top, 210, {{0, Colour(0.85, 0.5, 1, 0.2)}, {1, Colour(0.85, 0.5, 1, 0)}}));
        }
        const double y = above ? body - 1 : 2;
        // The edge is 20 wider than the bar and is drawn from -10, so the embossed ends fall
        // outside the picture and the gold runs through from side to side. The strip lies 8 down
        // in its own picture, to leave room for the glow, and that 8 is taken off again when it is
        // placed.
        auto edge = drawn(1300, 24, s, [&](Pen& p) { cairo_rectangle(p, 0, 8, 1300, 6.5), p.fill(white); });
        // The shadow goes under the gold, so it is drawn first. It is shifted away from the
        // lacquer, 2 down below a top bar and 1 up above a lower one.
        pen.draw(glow(edge, Colour(0, 0, 0, 0.7), 3), -10, y - 8 + (above ? 2 : -1));
        pen.draw(emboss(edge, gold, 3), -10, y - 8);
    });
}

Picture friendTile(double s, const Colour& light) {
    return drawn(107, 128, s, [&](Pen& pen) {
        // Light and dark come from the one colour passed in, which also fills the small lamp in
        // the lower right corner, so a state is told by its colour alone. The dark square of 79 in
        // between is a bed for a portrait.
        plate(pen, 2, 1, 103, 122, {light.darker(0.25), Colour(0x1A0838), 12, 3}, s);
        roundRect(pen, 14, 24, 79, 79, 6);
        pen.fill(Colour(0, 0, 0, 0.35));
        circle(pen, 93, 111, 5), pen.fill(radial(92, 109, 6, {{0, white}, {0.4, light.lighter(0.3)}, {1, light}}));
    });
}
} // namespace

// Fills the lobby sheet. The background is painted from the scene file under content, the rest is
// drawn here.
void makeLobby(Product& product, const fs::path& content) {
    const double s = product.scale();
    product.packed(true);
    Sheet sheet("lobby", Priority::lobbySheet);
    const auto stage = Outline::load(content / "scenes/lobby.scene", "scenes/lobby.scene");
    // Both heights are 8 less than the pictures that makeTopBar paints for the bar, 72 and 104. A
    // change to the one asks for a change to the other.
    const double topBar = product.thinBars() ? 64 : 96;
    sheet.animation("lobby_bg", {paintScene(stage, s, topBar)});
    sheet.animation("room_locked", {field(287, 56, s, {Colour(0x3A2A50), Colour(0x120A1E), 18, 3.5, &silver})});
    sheet.animation("btn_play", textButton(121, 60, s, green, "PLAY"), true);
    sheet.animation("lobby_ribbon_classic", {banner("CLASSIC", 283, 51, s, blue)});
    // A machine whose picture is still on its way.
    sheet.texture("room_icon_default_0001", drawn(301, 346, s, [&](Pen& pen) {
                      // The logo comes after the rays, since later drawings cover earlier ones.
                      plate(pen, 5, 5, 291, 331, {Colour(0x6A35A8), Colour(0x1A0838), 26, 8}, s);
                      pen.drawCentred(burst(280, s, Colour(0xB070FF), 14), 150, 160, 0.35);
                      pen.drawCentred(logo(210, s), 150, 66, 0.9);
                  }));
    sheet.texture(
        "lobby_icon_lock_0001", drawn(84, 84, s, [&](Pen& pen) {
            // It hangs over a symbol of the machine's and must not pass for one.
            pen.cover(
                radial(42, 42, 42, {{0, Colour(0, 0, 0, 0.85)}, {0.6, Colour(0, 0, 0, 0.6)}, {1, Colour(0, 0, 0, 0)}}));
            pen.drawCentred(raisedIcon("lock", 68, s, &gold), 42, 42);
        }));
    sheet.animation("slotsZumoLogo", {logo(180, s)});
    // Icon and word share the button: the icon's middle is at 38, and the word, at most 110 wide
    // around 111, keeps between 56 and 166 of the 186.
    const auto connect = drawn(186, 66, s, [&](Pen& pen) {
        pen.drawCentred(raisedIcon("friends", 34, s), 38, 30);
        pen.drawCentred(label("CONNECT", 21, s, 110), 111, 31);
    });
    sheet.animation("fbloginBtn", button(186, 66, s, blue, connect, 18), true);
    // The position travels with the picture: from 1156 a width of 112 ends at 1268, inside the
    // 1280 of the bars.
    sheet.animation("lobby_fl_btn", namedButton(112, 62, s, violet, "friends", "FRIENDS"), true,
                    Value::record({{"x", 1156}}));
    sheet.animation("free_play_close", iconButton(70, 70, s, red, "cross", 32), true,
                    Value::record({{"x", 1190}, {"y", 108}}));
    sheet.animation("lobby_tab_machines", tab(166, s, "MACHINES"), true);
    sheet.animation("lobby_tab_high_roller", tab(194, s, "HIGH ROLLER"), true);
    sheet.animation("lobby_tab_classics", tab(160, s, "CLASSICS"), true);
    // From one light of the lacquer to the next, so that the pieces have no seams.
    sheet.animation("fl_tile_bg", {drawn(256, 42, s, [&](Pen& pen) { pen.draw(lacquer(42, s, false), -512, 0); })});
    // The left half of a full bar; what lies beyond 640 falls off the picture.
    sheet.animation("fl_2_bg", {drawn(640, 165, s, [&](Pen& pen) { pen.draw(lacquer(165, s, false), 0, 0); })});
    const std::pair<const char*, Colour> tiles[] = {{"frnd_online", green},
                                                    {"frnd_playing", blue},
                                                    {"friends_stranger", orange},
                                                    {"frnd_offline", Colour(0x6A6080)}};
    // Two frames for each state, the second in a lighter tone of the same colour.
    for (auto& [name, colour] : tiles)
        sheet.animation(name, {friendTile(s, colour), friendTile(s, colour.lighter(0.2))}, true);
    // Comes last, when the sheet holds all its pictures.
    sheet.leaveIn(product, "common");
}

namespace {
/// What both top bars share: loading bars and faces.
void addLoading(Sheet& sheet, double s, bool isThin) {
    sheet.animation("room_loading_bar", {field(460, 30, s, {Colour(0x2A1050), Colour(0x0A0418), 15, 3.5})});
    // The bar is smaller than its picture: 444 by 17, set in by 6 and 3.5, so that it sits inside
    // the rim of the 460 by 30 field above.
    sheet.animation("room_loading_bar_fill",
                    {drawn(456, 26, s, [&](Pen& pen) { pen.draw(filling(444, 17, s, Colour(0xFFB81E)), 6, 3.5); })});
    std::vector<Picture> turning;
    // Sixteen steps of one turn, from 0 to 15/16. A full turn would look like the first picture
    // again and make the coin halt for a moment in each round.
    for (int i = 0; i < 16; ++i) turning.push_back(coin(112, s, i / 16.0));
    sheet.animation("loader_anim", turning);
    sheet.texture("profile_default_icon_0001", drawn(80, 80, s, [&](Pen& pen) {
                      roundRect(pen, 0, 0, 80, 80, 8);
                      pen.fill(linear(0, 0, 0, 80, {{0, Colour(0x7AC8FF)}, {1, Colour(0x2A4AC0)}}));
                      pen.drawCentred(rounded(emoji("😎", 62, s, 2), 9, 0.5), 40, 41);
                  }));
    sheet.texture("profile_default_icon_0002", drawn(86, 86, s, [&](Pen& pen) {
                      plate(pen, 1, 0, 84, 84, {Colour(0x7AC8FF), Colour(0x2A4AC0), 12, 4.5}, s);
                      pen.drawCentred(icon("friends", 46, s), 43, 44, 0.4);
                  }));
    // The first pair names its type, which settles it for the other two, given as bare braces. The
    // tips are 420 wide and start at 846, so they end at 1266; under the taller bar they hang 50
    // lower.
    for (auto [name, text] : {std::pair{"free_play_tip", "No free plays yet. Coin packs come with some!"},
                              {"free_play_tip_levels", "No free plays yet. New machines come with some!"},
                              {"free_play_tip_afterpurchase", "Free plays! Tap here, then pick a machine."}})
        sheet.animation(name,
                        {drawn(420, 66, s,
                               [&, text = text](Pen& pen) {
                                   plate(pen, 4, 4, 412, 54, {blue.darker(0.3), blue.darker(0.7), 16, 3}, s);
                                   pen.drawCentred(label(text, 18, s, 390), 210, 31);
                               })},
                        false, Value::record({{"x", 846}, {"y", isThin ? 140 : 190}}));
}

/// A plate for a number, which says above it what is counted.
Picture titled(double w, double h, double s, std::string_view name) {
    return drawn(w, h, s, [&](Pen& pen) {
        // The caption keeps its size and its place near the top whatever the plate measures, and
        // the room under it is left for the number that is written on later. On a plate 72 high
        // the caption's middle is at 16 and the plate ends at 66.
        plate(pen, 3, 3, w - 6, h - 9, {Colour(0x3A1266), Colour(0x08020F), 16, 3.5}, s);
        pen.drawCentred(tinted(lettering(name, fonts::heavy.sized(13), s, 3), Colour(0xFFD878)), w / 2, 16);
    });
}

/// The older top bar: one thin line, all of it 62 high.
void addThinBar(Sheet& sheet, double s) {
    // Of the 72, the lacquer takes 63, just enough to hold the parts that are 62 high.
    sheet.animation("hud_top_bg", {lacquer(72, s, true)});
    sheet.animation("hud_lobby", iconButton(64, 62, s, violet, "home", 32), true);
    sheet.animation("hud_profile", {field(62, 62, s)});
    sheet.animation("hud_level_bg", {field(266, 62, s, {Colour(0x2A1050), Colour(0x0A0418), 20, 3.5})});
    sheet.animation("hud_level_fill",
                    {drawn(256, 50, s, [&](Pen& pen) { pen.draw(filling(240, 34, s, Colour(0x28B8FF)), 6, 6); })});
    sheet.animation("hud_notification", iconButton(62, 62, s, blue, "letter", 32), true);
    sheet.animation("hud_settings", iconButton(62, 62, s, violet, "gear", 32), true);
    sheet.animation("hud_buy", iconButton(62, 62, s, green, "basket", 32), true);
    sheet.animation("hud_buy_qel", iconButton(62, 62, s, orange, "plus", 32), true);
    // The two sound buttons are the exception to the height of 62. They share one size, so that
    // one can replace the other in place.
    sheet.animation("hud_sound_on", iconButton(88, 88, s, violet, "sound", 46), true);
    sheet.animation("hud_sound_off", iconButton(88, 88, s, violet, "silence", 46), true);
    // The coin is drawn over the left end of the plate, which starts at 16: with its 58 around 32
    // it reaches from 3 to 61. A number on the plate has to begin to the right of that.
    sheet.animation("hud_cash", {drawn(316, 62, s, [&](Pen& pen) {
                        plate(pen, 16, 5, 294, 48, {Colour(0x4A1E7E), Colour(0x0E0420), 23, 3.5}, s);
                        pen.drawCentred(coin(58, s), 32, 30);
                    })});
    // The groove has the size of the filling on the next line, 200 by 13.
    sheet.animation("hud_bonus_bg", {waiting(216, 62, {8, 40, 200, 13}, s)});
    sheet.animation("hud_bonus_fill", {filling(200, 13, s, Colour(0xFFB81E))});
    auto collect = drawn(216, 62, s, [&](Pen& pen) {
        pen.drawCentred(raisedIcon("gift", 30, s, &gold), 36, 29);
        pen.drawCentred(label("COLLECT!", 25, s, 150), 126, 29);
    });
    // As large as the waiting field of the same bar, 216 by 62, so the button can take the field's
    // place once the wait is over.
    sheet.animation("hud_collect_bonus", button(216, 62, s, green, collect, 16), true);
    sheet.animation("hud_free_game", iconButton(64, 62, s, orange, "gift", 32), true);
    sheet.animation("hud_free_game_counter", {titled(126, 60, s, "FREE PLAYS")});
    // This button has no words of its own, so its two frames are plain fields, the second one
    // darker.
    sheet.animation("sale_end_btn",
                    {field(152, 62, s, {red, red.darker(0.6), 16, 3.5}),
                     field(152, 62, s, {red.darker(0.2), red.darker(0.7), 16, 3.5})},
                    true);
}

/// The older console: four plates, which the client places one by one, and buttons between them.
void addThinConsole(Sheet& sheet, double s) {
    // Captions are part of the plates, numbers are not.
    sheet.animation("room_btns_bet", {titled(214, 72, s, "BET PER LINE")});
    sheet.animation("room_btns_lines", {titled(182, 72, s, "LINES")});
    sheet.animation("room_btns_totalBet", {titled(196, 72, s, "TOTAL BET")});
    sheet.animation("room_btns_reward", {titled(284, 88, s, "WIN")});
    sheet.animation("room_btns_minus", iconButton(54, 56, s, violet, "minus", 24), true);
    sheet.animation("room_btns_plus", iconButton(54, 56, s, violet, "plus", 24), true);
    sheet.animation("room_btns_betMax", textButton(90, 86, s, orange, "MAX"), true);
    sheet.animation("room_btns_gamble", iconButton(90, 86, s, blue, "cards", 46), true);
    sheet.animation("room_btns_help", iconButton(86, 86, s, violet, "list", 44), true);
    // One animation holds both states of the button: first the frames of the green button, then
    // those of the orange one. The order tells them apart, so it has to be the same as in
    // makeConsole.
    auto spin = iconButton(94, 88, s, green, "spin", 54);
    for (auto& frame : textButton(94, 88, s, orange, "AUTO")) spin.push_back(frame);
    sheet.animation("room_btns_spin", spin, true);
    sheet.animation("room_btns_spinStop", iconButton(94, 88, s, red, "stop", 44), true);
}
} // namespace

// Paints what both layouts share first, then either the thin bar or the full one. Each layout
// fills the same names with its own sizes; the full one adds only the word LEVEL as a picture of
// its own.
void makeTopBar(Product& product) {
    const double s = product.scale();
    product.packed(true);
    Sheet sheet("topbar", Priority::preloader);
    addLoading(sheet, s, product.thinBars());
    sheet.animation("hud_free_game_glow", {burst(120, s)});
    sheet.animation("hud_bonus_glow", {drawn(282, 106, s, [&](Pen& pen) {
                        // Round the button, which lies elsewhere in each of the bars.
                        auto shape = drawn(282, 106, s, [&](Pen& p) {
                            // Each shape is a little smaller than the button it surrounds, so the
                            // glow comes out from under its rim: 210 by 54 for the button of 216
                            // by 62, 254 by 76 for that of 262 by 86. The picture keeps one size
                            // for both.
                            product.thinBars() ? roundRect(p, 9, 9, 210, 54, 16) : roundRect(p, 14, 14, 254, 76, 22);
                            p.fill(white);
                        });
                        pen.draw(glow(shape, Colour(0xFFE060), 7, 2), 0, 0);
                    })});
    if (product.thinBars()) {
        addThinBar(sheet, s);
        // The thin bar leaves its sheet here and returns, since the lines below would add the same
        // names once more.
        sheet.leaveIn(product, "common");
        return;
    }
    // Here the lacquer is 95 high, for buttons of up to 86.
    sheet.animation("hud_top_bg", {lacquer(104, s, true)});
    sheet.animation("hud_level_word", {drawn(80, 32, s, [&](Pen& pen) {
                        pen.drawCentred(tinted(lettering("LEVEL", fonts::heavy.sized(21), s, 4), Colour(0xFFD878)), 40,
                                        16);
                    })});
    sheet.animation("hud_lobby", iconButton(84, 86, s, violet, "home", 44), true);
    sheet.animation("hud_profile", {field(86, 86, s)});
    sheet.animation("hud_level_bg", {field(250, 36, s, {Colour(0x2A1050), Colour(0x0A0418), 17, 3.5})});
    // The filling of 232 by 22 is set in by 6 and 4, to lie within the rim of the 250 by 36 field.
    sheet.animation("hud_level_fill",
                    {drawn(244, 30, s, [&](Pen& pen) { pen.draw(filling(232, 22, s, Colour(0x28B8FF)), 6, 4); })});
    sheet.animation("hud_notification", iconButton(68, 74, s, blue, "letter", 38), true);
    sheet.animation("hud_settings", iconButton(80, 86, s, violet, "gear", 44), true);
    sheet.animation("hud_buy", namedButton(88, 86, s, green, "basket", "BUY"), true);
    sheet.animation("hud_buy_qel", namedButton(88, 86, s, orange, "plus", "BUY"), true);
    sheet.animation("hud_sound_on", iconButton(114, 122, s, violet, "sound", 62), true);
    sheet.animation("hud_sound_off", iconButton(114, 122, s, violet, "silence", 62), true);
    // Plate, rays, coin: each covers part of the one before. The coin spans 3 to 81 and hides the
    // left end of the plate.
    sheet.animation("hud_cash", {drawn(322, 86, s, [&](Pen& pen) {
                        plate(pen, 14, 9, 304, 64, {Colour(0x4A1E7E), Colour(0x0E0420), 30, 4}, s);
                        pen.drawCentred(burst(108, s), 42, 42, 0.8);
                        pen.drawCentred(coin(78, s), 42, 41);
                    })});
    sheet.animation("sale_end_btn",
                    {drawn(172, 74, s,
                           [&](Pen& pen) {
                               plate(pen, 24, 6, 144, 60, {red, red.darker(0.6), 16, 3.5}, s);
                               pen.drawCentred(rounded(emoji("🏷️", 54, s, 2), 8, 0.5), 32, 36);
                           }),
                     drawn(172, 74, s,
                           [&](Pen& pen) {
                               // The pressed frame: the upper edge sinks by 2 while the lower one
                               // stays at 66, since 8 + 58 equals 6 + 60. The tag goes down by the
                               // same 2 and shrinks a little.
                               plate(pen, 24, 8, 144, 58, {red.darker(0.2), red.darker(0.7), 16, 3.5}, s);
                               pen.drawCentred(rounded(emoji("🏷️", 52, s, 2), 8, 0.5), 32, 38);
                           })},
                    true);
    // The groove matches the filling on the next line, 236 by 20, and the whole field matches the
    // collect button below, 262 by 86.
    sheet.animation("hud_bonus_bg", {waiting(262, 86, {13, 54, 236, 20}, s)});
    sheet.animation("hud_bonus_fill", {filling(236, 20, s, Colour(0xFFB81E))});
    auto collect = drawn(262, 86, s, [&](Pen& pen) {
        pen.drawCentred(raisedIcon("gift", 42, s, &gold), 46, 40);
        pen.drawCentred(label("COLLECT!", 32, s, 180), 154, 41);
    });
    auto ready = button(262, 86, s, green, collect, 22);
    sheet.animation("hud_collect_bonus", ready, true);
    sheet.animation("hud_free_game", namedButton(90, 84, s, orange, "gift", "FREE"), true);
    sheet.animation("hud_free_game_counter", {titled(126, 60, s, "FREE PLAYS")});
    sheet.leaveIn(product, "common");
}

// Paints either the four plates of the thin console or one wide bar with its fields already in it.
// Both layouts provide the same eleven names.
void makeConsole(Product& product) {
    const double s = product.scale();
    product.packed(true);
    Sheet sheet("console", Priority::roomSheet);
    if (product.thinBars()) {
        addThinConsole(sheet, s);
        sheet.leaveIn(product, "common");
        return;
    }
    // The whole lower bar is one picture: the fields that numbers are written on, and their names.
    const auto name = [&](Pen& pen, std::string_view text, double size, double x, double y) {
        pen.drawCentred(tinted(lettering(text, fonts::heavy.sized(size), s, 4), Colour(0xFFD878)), x, y);
    };
    sheet.animation("room_btns_bet", {drawn(1280, 134, s, [&](Pen& pen) {
                        // The lacquer goes down first and covers the whole width; fields and words
                        // are laid over it. Its upper 9 units are free, which is why the fields
                        // start at 13 and 15.
                        pen.draw(lacquer(134, s, false), 0, 0);
                        plate(pen, 154, 13, 244, 34, {Colour(0x2A1050), Colour(0x0A0418), 15, 3}, s);
                        name(pen, "TOTAL BET", 15, 204, 30);
                        plate(pen, 424, 15, 430, 108, {Colour(0x3A1266), Colour(0x08020F), 26, 5}, s);
                        roundRect(pen, 436, 27, 406, 84, 16);
                        // A warm light around the middle of the win field, which is at 424 + 430 /
                        // 2 = 639. The word and the stars are centred on the same 639, so moving
                        // the field means moving all of them.
                        pen.fill(radial(639, 78, 230, {{0, Colour(1, 0.6, 0.2, 0.2)}, {1, Colour(1, 0.5, 0.2, 0)}}));
                        name(pen, "WIN", 24, 639, 42);
                        // Three stars on each side of the word, smaller and fainter outwards: at
                        // 54, 76 and 98 from the middle, with points of 8, 6.4 and 4.8 and an
                        // opacity of 1, 0.75 and 0.5.
                        for (int side : {-1, 1})
                            for (int i = 0; i < 3; ++i)
                                star(pen, 639 + side * (54 + i * 22), 41, 8 - i * 1.6, 3.7 - i * 0.7),
                                    pen.fill(Colour(0xFFD878, 1 - i * 0.25));
                    })});
    // In this layout the wide bar does the work of these plates. They still get a plain field
    // each, so that the names exist in both layouts.
    for (auto hidden : {"room_btns_lines", "room_btns_totalBet", "room_btns_reward"})
        sheet.animation(hidden, {field(180, 60, s)});
    sheet.animation("room_btns_minus", iconButton(122, 78, s, violet, "minus", 36), true);
    sheet.animation("room_btns_plus", iconButton(122, 78, s, violet, "plus", 36), true);
    const auto twoLines = [&](std::string_view first, std::string_view second, double small, double large, double w) {
        // The face is a little lower than the button of 126 it goes on. The lines are 34 apart,
        // and each is kept 28 narrower than the button: 106 for a width of 134.
        return drawn(w, 118, s, [&](Pen& pen) {
            pen.drawCentred(label(first, small, s, w - 28), w / 2, 42);
            pen.drawCentred(label(second, large, s, w - 28), w / 2, 76);
        });
    };
    sheet.animation("room_btns_betMax", button(134, 126, s, orange, twoLines("MAX", "BET", 36, 36, 134), 26), true);
    sheet.animation("room_btns_gamble", namedButton(134, 126, s, blue, "cards", "GAMBLE"), true);
    sheet.animation("room_btns_help", namedButton(138, 126, s, violet, "list", "PAYS"), true);
    // Three rows share the height, with middles at 44, 68 + 20 and 106, so a larger icon or word
    // would run into its neighbour.
    const auto spinFace = drawn(136, 126, s, [&](Pen& pen) {
        pen.drawCentred(raisedIcon("spin", 62, s), 68, 44);
        pen.drawCentred(label("SPIN", 28, s), 68, 88);
        pen.drawCentred(tinted(lettering("HOLD FOR AUTO", fonts::heavy.sized(9.5), s, 2), Colour(0xE8FFE8)), 68, 106);
    });
    auto spin = button(136, 126, s, green, spinFace, 34);
    // The orange frames follow the green ones in the same animation, as in the thin console. Both
    // buttons have the same size and corners, so nothing jumps when one turns into the other.
    for (auto& frame : button(136, 126, s, orange, twoLines("AUTO", "TAP TO STOP", 36, 14, 136), 34))
        spin.push_back(frame);
    sheet.animation("room_btns_spin", spin, true);
    const auto stopFace = drawn(136, 126, s, [&](Pen& pen) {
        pen.drawCentred(raisedIcon("stop", 46, s), 68, 46);
        pen.drawCentred(label("STOP", 28, s), 68, 91);
    });
    sheet.animation("room_btns_spinStop", button(136, 126, s, red, stopFace, 34), true);
    sheet.leaveIn(product, "common");
}

// Paints the turning coin, the digits of the counter, the glints, the big titles and a few small
// helpers into one sheet.
void makeWins(Product& product) {
    const double s = product.scale();
    product.packed(true);
    // Titles and beams are shown at twice their size and more, the digits as they are.
    Sheet sheet("effects", Priority::preloader);
    std::vector<Picture> turning, digits, glints;
    for (int i = 0; i < 16; ++i) turning.push_back(coin(78, s, i / 16.0));
    const Sign number{.bevel = 6,
                      .outline = Colour(0x4A0A2A),
                      .outlineWidth = 7,
                      .halo = Colour(0, 0, 0, 0.6),
                      .haloRadius = 5,
                      .drop = 4};
    // The order is the order of the frames: 1 to 9 come first, 0 is the tenth and the comma the
    // eleventh. Whoever looks up a digit counts on it.
    for (std::string text : {"1", "2", "3", "4", "5", "6", "7", "8", "9", "0", ","}) {
        // All as high as a digit, so that they stand on one line.
        const auto letter = lettering(text, fonts::heavy.sized(112), s, 0),
                   zero = lettering("0", fonts::heavy.sized(112), s, 0);
        // The cell is as wide as its own character but always as high as a zero, with 14 around it
        // for the outline, the halo and the drop that sign() adds, and 2 more below.
        const auto cell = drawn(letter.width() + 28, zero.height() + 30, s, [&](Pen& pen) {
            // Digits stand on the lower edge of the zero. The comma is lifted by only 62 % of its
            // height, so the rest hangs below the line: with a zero of 100 and a comma of 40 it
            // runs from 89.2 to 129.2, just inside the cell of 130.
            pen.draw(letter, 14,
                     text == "," ? 14 + zero.height() - letter.height() * 0.62 : 14 + zero.height() - letter.height());
        });
        digits.push_back(sign(cell, number));
    }
    for (int i = 0; i < 14; ++i)
        glints.push_back(drawn(56, 56, s, [&](Pen& pen) {
            // Half a sine wave over the 14 frames: the glint grows from 0.11 to 0.99 and shrinks
            // back the same way. The added half keeps the first and last frame from being empty
            // and makes the loop close evenly.
            const double size = std::sin((i + 0.5) * 3.14159 / 14);
            // The origin moves to the middle before the turn, so the glint spins in place; the
            // other way round it would wander off. All that follows is measured from the middle.
            cairo_translate(pen, 28, 28);
            cairo_rotate(pen, i * 0.09);
            pen.use(radial(0, 0, 15 * size + 1, {{0, Colour(1, 1, 1, 0.9)}, {1, Colour(1, 0.95, 0.7, 0)}})),
                circle(pen, 0, 0, 16 * size), cairo_fill(pen);
            glint(pen, 0, 0, 27 * size, 0.07), pen.fill(white);
        }));
    sheet.animation("megawin_coin_1", turning);
    // The still coin is the first picture of the turning one, so the two fit together.
    sheet.texture("coin_0001", turning[0]);
    sheet.animation("megawin_counter_num", digits);
    sheet.animation("megawin_counter_bg", {drawn(780, 140, s, [&](Pen& pen) {
                        plate(pen, 14, 10, 752, 112, {Colour(0x6A1E8E), Colour(0x16042A), 44, 8}, s);
                    })});
    sheet.animation("megawin_txt_glow", glints);
    // `below` lifts the words off what stands under them: they are placed by their middle.
    const auto shout = [&](std::string_view text, const Colour& edge, double widest, double below = 0) {
        // Painted at one and a half times the scale of the other pictures, for the enlargement
        // told of above. The text may not get wider than `widest`.
        auto letters = lettering(text, Font{"Cherry Bomb", "", 84, 0}, s * 1.5, 20, widest);
        const auto large = sign(letters, {gold, 5, edge, 4.5, edge.lighter(0.45), 6, 2});
        // The extra height goes below the letters, so the middle of the picture moves down by half
        // of it and the words rise by as much: 16 lifts BIG WIN! by 8.
        return drawn(letters.width(), letters.height() + below, s * 1.5, [&](Pen& pen) { pen.draw(large, 0, 0); })
            .resized(letters.width(), letters.height() + below);
    };
    sheet.animation("bigwin_bigTxt", {shout("BIG WIN!", Colour(0x8A0A3A), 275, 16)});
    sheet.animation("megawin_bigTxt", {shout("MEGA WIN!", Colour(0x2A0A8A), 290)});
    // It turns over the counter, so its middle is clear.
    sheet.animation("megawin_bigCircle", {drawn(340, 340, s, [&](Pen& pen) {
                        pen.draw(burst(340, s, Colour(0xFFC24A), 16), 0, 0, 0.85);
                        // DEST_IN keeps what is already painted only as far as the next fill is
                        // opaque. It has to be set after the rays are drawn, as it would otherwise
                        // leave nothing of them.
                        cairo_set_operator(pen, CAIRO_OPERATOR_DEST_IN);
                        cairo_rectangle(pen, 0, 0, 340, 340);
                        // The rays are gone up to 0.36 of the radius, about 61 from the middle,
                        // and whole from 0.6, which is 102.
                        pen.fill(radial(170, 170, 170, {{0, white.alpha(0)}, {0.36, white.alpha(0)}, {0.6, white}}));
                    })});
    sheet.texture("circle", drawn(40, 40, s, [&](Pen& pen) {
                      // A soft round spot of light that is gone at its rim, so no edge shows when
                      // it is enlarged.
                      circle(pen, 20, 20, 20),
                          pen.fill(
                              radial(20, 20, 20, {{0, white}, {0.3, Colour(1, 1, 1, 0.6)}, {1, Colour(1, 1, 1, 0)}}));
                  }));
    sheet.texture("message_bar_0001", field(858, 27, s, {Colour(0x3A1266), Colour(0x08020F), 11, 2.5}));
    sheet.texture("black_patch_square", drawn(16, 16, s, [&](Pen& pen) { pen.cover(black); }));
    sheet.leaveIn(product, "common");
}

// Adds the dialogs as finished SVG timelines and then writes into the notes which asset serves
// which purpose. `art` reads and finishes a timeline; `dialog` also resizes the result and
// registers it.
void makeDialogs(Product& product, const fs::path& content) {
    product.packed(true);
    const auto art = [&](const std::string& name) {
        const auto file = "timeline/" + name + ".svg";
        return bytesOf(finishTimeline(readFile(content / file), file, content, product.scale()));
    };
    const auto dialog = [&](const std::string& name, Priority priority, const std::string& id = {}) {
        // This `drawn` is the finished timeline and hides the painting function of the same name
        // inside this lambda only; the picture further down uses the function.
        const auto drawn = art(name);
        // Without an id of its own a dialog goes by its name. The path follows the name in either
        // case: the store is asked for as "1079" and lies in common/store.svg.
        product.asset(id.empty() ? name : id, "common/" + name + ".svg", "swf", priority,
                      bytesOf(resized({drawn.begin(), drawn.end()}, product.scale())));
    };
    dialog("dialogs", Priority::preloader);
    dialog("options", Priority::background);
    dialog("fan_page", Priority::onDemand);
    dialog("free_game", Priority::onDemand);
    for (auto* name : {"rounds", "clams", "tot_social_intro", "tot_social_timer"}) dialog(name, Priority::onDemand);
    const double s = product.scale();
    // A picture rather than a timeline, encoded as WebP. Its id is named again in the notes below.
    product.asset("free_game_any", "common/free_game_any.webp", "image", Priority::onDemand,
                  drawn(224, 258, s, [&](Pen& pen) {
                      plate(pen, 4, 4, 216, 246, {Colour(0x6A35A8), Colour(0x1A0838), 22, 7}, s);
                      pen.drawCentred(burst(230, s, Colour(0xB070FF), 14), 112, 128, 0.6);
                      pen.drawCentred(rounded(emoji("🎰", 128, s, 3), 10, 0.5), 112, 124);
                  }).webp());
    dialog("store", Priority::background, "1079"); // the number that clients ask for before any server has named one
    // Goes in as `art` returns it, without the resizing that the dialogs get.
    product.asset("waiting", "common/waiting.svg", "swf", Priority::preloader, art("waiting"));
    // The values from here on are ids of assets added above. If an id changes, its note has to
    // change with it.
    product.notes.edit("params").set("waiting_anim_swf", "waiting");
    product.notes.edit("params").set("popup_options_swf", "options");
    product.notes.edit("params").set("fan_page_swf", "fan_page");
    product.notes.edit("params").set("free_game_swf", "free_game");
    product.notes.edit("params").set("freePlayDefaultRoomIcon", "free_game_any");
}

void makeBuddyScreens(Product& product, const fs::path& content) {
    product.packed(true);
    // The timeline is joined from the pieces in a folder instead of read from one file; after that
    // it takes the same way as a dialog, finished first and resized afterwards.
    const auto drawn =
        finishTimeline(joinTimeline(content / "timeline/buddy"), "timeline/buddy", content, product.scale());
    product.asset("buddy", "common/buddy.svg", "swf", Priority::background, bytesOf(resized(drawn, product.scale())));
    product.notes.edit("params").set("popup_buddy_swf", "buddy");
}

} // namespace zumo::packer
