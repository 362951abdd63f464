/*
 * Paints the map on which the player of a bonus game picks places, and notes for the client where
 * everything lies. makeMap saves the land as one image, then fills a sheet with the places, the
 * counter bar, the doors if there are any, and the stars. Alongside it builds a record of ids and
 * positions, which ends up in the product's notes under the bonus's id. Whether the bonus has
 * doors decides the form of that record: the units of the places, how the background is named, and
 * whether words go with it.
 */
#include "content/packer/Art.h"
#include "content/packer/FrameArt.h"
#include "content/packer/Scene.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double barTop = 690; ///< where a map ends and its counters begin

/// What can be tapped stands out from any ground.
Picture spotPicture(const std::string& glyph, double size, const Colour& light, double s) {
    // The emoji gets a margin of a fifth of its size, which leaves room for the shadow and the
    // light around it. The picture is therefore larger than the size asked for, and makeMap
    // centres it by its real width and height.
    const auto figure = rounded(emoji(glyph, size, s, size * 0.2), size * 0.1, 0.5);
    return drawn(figure.width(), figure.height(), s, [&](Pen& pen) {
        pen.draw(glow(figure, Colour(0, 0, 0, 0.7), size * 0.07, 1.3), 0, size * 0.06);
        pen.draw(glow(figure, light, size * 0.035, 3), 0, 0);
        pen.draw(figure, 0, 0);
    });
}

/// Three counters on one bar; the client writes the numbers.
Picture counterBar(const Frame& frame, double s) {
    const double tall = Scene::height - barTop;
    return drawn(Scene::width, tall, s, [&](Pen& pen) {
        const auto& c = frame.glass;
        pen.cover(linear(0, 0, 0, tall, {{0, c.lighter(0.1)}, {0.12, c.darker(0.3)}, {1, c.darker(0.75)}}));
        const auto edge = drawn(Scene::width, 10, s, [](Pen& p) { p.cover(white); });
        pen.draw(emboss(edge, *frame.metal, 4), 0, 0);
        // The captions are centred at 390, 640 and 890. With plates 224 wide and steps of 250, 26
        // units stay free between neighbours.
        double x = 390;
        for (auto* caption : {"PICKS LEFT", "COINS", "FREE SPINS"}) {
            plate(pen, x - 112, 44, 224, 62, {.top = c.darker(0.55), .bottom = c.darker(0.88), .radius = 18}, s);
            pen.drawCentred(tinted(lettering(caption, fonts::narrow.sized(26), s, 4), Colour(0xFFE27A)), x, 28);
            x += 250;
        }
    });
}

/// The left one; the client mirrors it.
Picture doorPicture(const Outline& doors, double s) {
    // The theme's line is read in order: first the emoji, then the colour.
    Arguments in(doors);
    const auto glyph = in.word();
    const auto c = in.colour();
    in.end();
    // Half the screen wide, and six units longer than the land above the bar, so no gap can open
    // between door and bar.
    const double w = Scene::width / 2, h = barTop + 6;
    return drawn(w, h, s, [&](Pen& pen) {
        // The last 3 percent fall into shadow: this is the right edge, where the two doors meet.
        pen.cover(linear(0, 0, w, 0, {{0, c.darker(0.35)}, {0.5, c.lighter(0.08)}, {0.97, c}, {1, c.darker(0.6)}}));
        for (double line = 18; line < w; line += 34) { // fluted wood
            cairo_rectangle(pen, line, 0, 3, h), pen.fill(Colour(0, 0, 0, 0.16));
            cairo_rectangle(pen, line + 3, 0, 2, h), pen.fill(Colour(1, 1, 1, 0.1));
        }
        const double x = 90, y = 76, wide = w - 180, tall = h - 176;
        plate(pen, x, y, wide, tall, {.top = Colour(0xFFE9B0), .bottom = Colour(0xD89A48), .radius = 150, .rim = 12},
              s);
        pen.draw(burst(560, s, white, 16), w / 2 - 280, y + tall / 2 - 280, 0.5);
        const auto sign = emoji(glyph, 270, s, 30);
        pen.drawCentred(tinted(sign, c.darker(0.72).alpha(0.92)), w / 2, y + tall / 2); // its shadow on the milky glass
        // Painted on a canvas as large as the door, so shadow and metal need no further offset.
        // The handle ends 26 units before the edge where the doors meet.
        const auto handle =
            drawn(w, h, s, [&](Pen& p) { roundRect(p, w - 46, h / 2 - 90, 20, 180, 10), p.fill(white); });
        pen.draw(glow(handle, Colour(0, 0, 0, 0.7), 5), 0, 4);
        pen.draw(emboss(handle, gold, 6), 0, 0);
    });
}

/// What is said before and after it. The client has the words of a map with doors.
void addWords(Value& assets, const Bonus& bonus) {
    const auto& said = bonus.line->one("words");
    // The first entry spells out std::pair because the list takes its type from it; the entries in
    // plain braces are converted to that. Title and headings come from the bonus and its `words`,
    // while the "You Found" lines are the same for every map that gets its words here.
    for (auto& [name, words] : {std::pair("txtTitle", bonus.name),
                                {"txtRule", said.one("rule").text()},
                                {"txtLevel", said.one("reward").text()},
                                {"txtSummaryTitle", said.one("spins").text()},
                                {"txtInfo1", "You Found"},
                                {"txtInfo2", "Free Spins!"},
                                {"txtSummaryTitle1", said.one("coins").text()},
                                {"txtInfo3", "You Won"}})
        assets.set(name, words);
}
} // namespace

void addStars(Sheet& sheet, double s) {
    sheet.texture("bonus_tot_star_1", drawn(46, 46, s, [&](Pen& pen) {
                      const auto shape = drawn(46, 46, s, [](Pen& p) { star(p, 23, 24, 20, 9.5), p.fill(white); });
                      pen.draw(glow(shape, Colour(0x7A3000), 2, 1.6), 0, 0);
                      pen.draw(emboss(shape, gold, 5), 0, 0);
                  }));
    sheet.texture(
        "bonus_tot_star_2", drawn(150, 150, s, [](Pen& pen) {
            // The light reaches full transparency at radius 75, just where the picture ends, so no
            // hard edge shows.
            pen.cover(radial(75, 75, 75, {{0, white}, {0.3, Colour(1, 0.95, 0.65, 0.8)}, {1, Colour(1, 0.8, 0.2, 0)}}));
        }));
}

/// The land is one picture; a sheet holds all that the player taps, and what comes before the land.
void makeMap(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    // This name is the id of the land's image and also the beginning of the ids of the sheet,
    // places, bar and door.
    const auto folder = "rooms/" + machine.key, name = fmt::format("{}_map_{}", machine.id, bonus.id);
    product.asset(name, fmt::format("{}/map_{}.jpg", folder, bonus.id), "image", Priority::onDemand,
                  paintScene(*bonus.place, s).jpeg());

    Sheet sheet(name + "_places", Priority::onDemand);
    auto places = Value::record();
    std::map<std::pair<std::string, double>, std::pair<std::string, Picture>> painted; // many places look alike
    for (auto* spot : bonus.spots) {
        Arguments in(*spot);
        const auto glyph = in.word();
        const double x = in.number(), y = in.number(), size = in.number(84);
        in.end();
        // Looking up the pair of emoji and size creates an empty entry if there is none. The entry
        // is thus already counted in painted.size(), and the first id ends in 1. Later places that
        // look the same reuse its id and picture.
        auto& [id, picture] = painted[{glyph, size}];
        if (!picture) {
            id = fmt::format("{}_place_{}", name, painted.size());
            picture = spotPicture(glyph, size, bonus.doors ? Colour(0xFFE6A0) : white, s);
            sheet.animation(id, {picture});
        }
        // Where there are no doors, the client doubles these, and brings them to the size of its screen.
        const double unit = bonus.doors ? s : 0.5;
        // The theme gives the centre of a place, the client gets the upper left corner. A picture
        // 100 wide at x 300 starts at 250, which is written as 125 where there are no doors. The
        // keys count from 1 in the theme's order.
        places.set(fmt::format("{}", places.size() + 1), Value::record({{"x", (x - picture.width() / 2) * unit},
                                                                        {"y", (y - picture.height() / 2) * unit},
                                                                        {"place_anim_id", id}}));
    }
    sheet.animation(name + "_bar", {counterBar(Frame(*machine.theme), s)});
    // Takes positions in the units of the scene and brings them to the product's scale, with or
    // without doors.
    const auto part = [&](const std::string& id, double x, double y) {
        return Value::record({{"id", id}, {"x", x * s}, {"y", y * s}, {"scale", 1}});
    };
    auto assets = Value::record({{"symbols", places},
                                 {"anims", Value::record({{"winMeter", part(name + "_bar", 0, barTop)}})},
                                 {"star_scml_path", "rig_stars"},
                                 {"intro_formatter", bonus.view + "IntroPopupFormater"},
                                 {"summary_formatter", bonus.view + "MatchSummaryPopupFormater"}});
    if (bonus.doors) {
        const auto door = name + "_door";
        sheet.animation(door, {doorPicture(*bonus.doors, s)});
        // Adds to the record that already holds the counter bar. Both doors use one animation; the
        // right one just starts at half the width.
        auto& parts = assets.edit("anims");
        parts.set("bg", part(name, 0, 0));
        parts.set("left_door", part(door, 0, 0));
        parts.set("right_door", part(door, Scene::width / 2, 0));
    } else {
        // Without doors the land is named here and not among the anims, and the texts have to come
        // along. Sounds are set if the theme lists them for this bonus.
        assets.set("bg_asset_id", name);
        addWords(assets, bonus);
        if (auto* sounds = bonus.line->find("sounds")) assets.set("sounds", sounds->below());
    }
    // The stars belong to the same sheet, so they have to be in it before it is left in the
    // product.
    addStars(sheet, s);
    sheet.leaveIn(product, folder);
    product.notes.edit("bonuses").set(bonus.id, assets);
}

} // namespace zumo::packer
