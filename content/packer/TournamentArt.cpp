/*
 * Paints the tournament art and tells the client where to find it. One sheet serves the lobby and
 * one the room; the top ten tile and the popup drawing are assets of their own. Everything is laid
 * out in unscaled units, with the product's scale passed along to the painters. At the end the
 * parameters refer to the pictures by name, so a name changed in one place has to change in the
 * other.
 */
#include "content/packer/TournamentArt.h"

#include "content/packer/Timeline.h"
#include "content/packer/paint/Icons.h"
#include "content/packer/paint/Widgets.h"
#include "runtime/core/Json.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr Colour night(0x27479C), depth(0x0A1238), crimson(0xD8264F), amber(0xF08A1E), grass(0x22B04A),
    lettersGold(0xFFD878);

// Derives label and corners from the size: 185 by 60 gives letters of 24, at most 159 wide, and
// corners of 16.8.
std::vector<Picture> textButton(double w, double h, double s, const Colour& colour, std::string_view text) {
    return button(w, h, s, colour, label(text, h * 0.4, s, w - 26), std::min(w, h) * 0.28);
}

// Writes a golden heading around the point x, y, on top of what the pen has drawn so far.
void name(Pen& pen, std::string_view text, double size, double x, double y, double s) {
    pen.drawCentred(tinted(lettering(text, fonts::heavy.sized(size), s, 4), lettersGold), x, y);
}

/// A kind of contest, as it is offered in the lobby.
Picture tile(std::string_view text, double s) {
    // Layers from back to front: plate, rays, cup, and the banner with the text across the lower
    // part. The order of the calls is the order of the layers.
    return drawn(301, 346, s, [&](Pen& pen) {
        plate(pen, 5, 5, 291, 331, {night, depth, 26, 8}, s);
        pen.drawCentred(burst(290, s, Colour(0xFFC24A), 16), 150, 148, 0.8);
        pen.drawCentred(rounded(emoji("🏆", 168, s, 5), 14, 0.5), 150, 142);
        pen.drawCentred(banner(text, 286, 72, s, crimson), 150, 268);
    });
}

void makeLobbyArt(Product& product, double s) {
    Sheet sheet("tournament_lobby", Priority::lobbySheet);
    sheet.animation("tournament_select_btn", textButton(185, 60, s, grass, "PLAY"), true);
    sheet.animation("tournament_resume_btn", textButton(185, 60, s, amber, "RESUME"), true);
    auto tab = textButton(232, 62, s, Colour(0x7A35D8), "TOURNAMENTS");
    // The last look of the purple tab gives way to the resting look of an amber one, so the two
    // have to be of the same size.
    tab.back() = textButton(232, 62, s, amber, "TOURNAMENTS").front(); // the lobby on show
    sheet.animation("lobby_tab_tournaments", tab, true);
    sheet.texture("tornament_room_icon_default_0001", tile("TOURNAMENT", s));
    // The plate holds only the two headings, each around the middle of its own column.
    sheet.animation("tournament_plate", {drawn(287, 60, s, [&](Pen& pen) {
                        plate(pen, 2, 2, 283, 54, {night.alpha(0.95), depth.alpha(0.95), 18, 3.5}, s);
                        name(pen, "ENTRY", 13, 54, 14, s);
                        name(pen, "PRIZES", 13, 231, 14, s);
                    })});
    sheet.animation("tournament_stats_bg", {drawn(516, 84, s, [&](Pen& pen) {
                        plate(pen, 3, 3, 510, 74, {night, depth, 24, 4}, s);
                        pen.drawCentred(rounded(emoji("🏆", 50, s, 2), 8, 0.5), 42, 40);
                        name(pen, "ENTERED", 18, 124, 40, s);
                    })});
    sheet.animation("tournament_stats_btn", textButton(160, 64, s, Colour(0x2474E8), "HISTORY"), true);
    sheet.animation("tournament_help_btn", textButton(84, 64, s, Colour(0x7A35D8), "?"), true);
    // The sheet is local to this function, so it has to be left in the product before the end,
    // when all its pictures are in.
    sheet.leaveIn(product, "common");
}

/// The strip under the machine, and its four fields.
void addConsole(Sheet& sheet, double s, bool isThin) {
    // Each plate is drawn 6 narrower than its width here. TIME reaches from 48 to 252 and SCORE
    // begins at 260, so a gap of 8 stays between neighbours.
    const struct {
        std::string_view text;
        double x, width;
    } fields[] = {{"TIME", 48, 210}, {"SCORE", 260, 228}, {"WIN", 490, 300}, {"CREDITS", 792, 228}};
    // Thin bars get lower plates that start further down. Either way they end within the 134 of
    // the picture, at 128 or 124.
    const double top = isThin ? 40 : 14, height = isThin ? 88 : 110;
    sheet.animation("tournament_console", {drawn(1080, 134, s, [&](Pen& pen) {
                        for (auto& field : fields) {
                            plate(pen, field.x, top, field.width - 6, height, {night, depth, 22, 4}, s);
                            // Half the width less 3 is the middle of the narrowed plate: for TIME,
                            // 48 + 105 - 3 = 150.
                            name(pen, field.text, isThin ? 15 : 20, field.x + field.width / 2 - 3,
                                 top + (isThin ? 17 : 24), s);
                        }
                    })});
    // With thin bars there is no "tournament_bar" in the sheet at all.
    if (isThin) return;
    sheet.animation(
        "tournament_bar", {drawn(1280, 134, s, [&](Pen& pen) {
            cairo_rectangle(pen, 0, 9, 1280, 125);
            pen.fill(linear(0, 9, 0, 134, {{0, Colour(0x8E1638)}, {0.35, Colour(0x5A0C24)}, {1, Colour(0x24040E)}}));
            // The golden edge is 20 wider than the bar and drawn from -10, so that its bevelled
            // ends fall outside the picture. Moved up by 7, it covers the heights from 1 to 7.5,
            // just above the red.
            const auto edge = drawn(1300, 24, s, [](Pen& p) { cairo_rectangle(p, 0, 8, 1300, 6.5), p.fill(white); });
            pen.draw(glow(edge, Colour(0, 0, 0, 0.7), 3), -10, -7);
            pen.draw(emboss(edge, gold, 3), -10, -7);
        })});
}

void makeRoomArt(Product& product, double s) {
    Sheet sheet("tournament_room", Priority::roomSheet);
    addConsole(sheet, s, product.thinBars());
    sheet.animation("tournament_board", {drawn(188, 540, s, [&](Pen& pen) {
                        plate(pen, 2, 2, 184, 534, {night, depth, 22, 4.5}, s);
                        // A dark field near the top of the board, from 50 to 114, drawn over the
                        // plate.
                        roundRect(pen, 12, 50, 164, 64, 14);
                        pen.fill(Colour(0, 0, 0, 0.35));
                    })});
    sheet.animation("tournament_board_title",
                    {drawn(188, 48, s, [&](Pen& pen) { name(pen, "STANDINGS", 25, 94, 28, s); })});
    const auto row = [&](const Colour& top, const Colour& bottom) {
        return drawn(176, 64, s, [&](Pen& pen) { plate(pen, 2, 1, 172, 60, {top, bottom, 13, 2.5}, s); });
    };
    // Two frames of the same shape: amber first, blue second.
    sheet.animation("tournament_board_row", {row(amber, Colour(0x8A3A08)), row(Colour(0x3A6AD0), Colour(0x16287A))});
    sheet.leaveIn(product, "common");
}
} // namespace

void makeTournaments(Product& product, const fs::path& content) {
    const double s = product.scale();
    product.packed(true);
    makeLobbyArt(product, s);
    makeRoomArt(product, s);
    // The same tile as in the lobby with another text, but as a file of its own that is loaded on
    // demand.
    product.asset("tournament_top10", "common/tournament_top10.webp", "image", Priority::onDemand,
                  tile("TOP TEN", s).webp());

    // Serves both as the path below the content folder and as the name in error messages.
    const std::string file = "timeline/tournament.svg";
    const auto art = finishTimeline(readFile(content / file), file, content, s);
    // The pictures were painted at this scale but placed in stage units, so the drawing grows by
    // the same factor afterwards. At a scale of 1 it stays as it is.
    product.asset("tournament", "common/tournament.svg", "swf", Priority::background, bytesOf(resized(art, s)));
    auto& params = product.notes.edit("params");
    // All three popups live in the one drawing added above.
    for (auto* key : {"tournament_popup", "tournament_tutorial_popup", "tournament_mystats"})
        params.set(key, "tournament");
    params.set("tournament_top10_tile", "tournament_top10");
    // These settings are JSON text inside a parameter, not nested parameters. The names are those
    // given in makeLobbyArt.
    params.set("tournament_myStats_config", toJson(Value::record({{"bg", "tournament_stats_bg"},
                                                                  {"view_btn", "tournament_stats_btn"},
                                                                  {"help_btn", "tournament_help_btn"}})));
    // The names on the right are those of makeRoomArt, while the keys on the left are the
    // client's.
    params.set("tournament_inGame_assetsConfig",
               toJson(Value::record({{"assetIds", Value::record({{"console_white", "tournament_console"},
                                                                 {"lb_bg", "tournament_board"},
                                                                 {"lb_title_shootout", "tournament_board_title"},
                                                                 {"lb_player_bg", "tournament_board_row"}})}})));
}

} // namespace zumo::packer
