#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/paint/Widgets.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double pi = std::numbers::pi;
constexpr double spotSize = 50, sightSize = 62; ///< radii

struct Place {
    double x, y;
};

/// The road runs round the screen.
Place roadAt(double turn) {
    const auto bend = [](double way) { return std::copysign(std::pow(std::abs(way), 0.55), way); };
    return {640 + 556 * bend(std::cos(turn)), 400 + 316 * bend(std::sin(turn))};
}

/// Where the spots lie, equally far from each other, clockwise from the lower left. The first is where the game begins,
/// inside the road.
std::vector<Place> spotsOf(int count) {
    constexpr int pieces = 4000;
    const auto piece = [](int i) { return roadAt(pi * 0.78 + 2 * pi * i / pieces); };
    std::vector<double> way{0};
    for (int i = 1; i <= pieces; ++i)
        way.push_back(way.back() + std::hypot(piece(i).x - piece(i - 1).x, piece(i).y - piece(i - 1).y));
    std::vector<Place> spots(static_cast<std::size_t>(count) + 1);
    for (int spot = 1, i = 0; spot <= count; ++spot) {
        while (way[static_cast<std::size_t>(i)] < way.back() * (spot - 0.5) / count) ++i;
        spots[static_cast<std::size_t>(spot)] = piece(i);
    }
    const auto begin = piece(0);
    spots[0] = {begin.x + 104, begin.y - 88};
    return spots;
}

void paintRoad(Pen& pen, const Colour& asphalt, const Colour& edge, double s) {
    const auto along = [](Pen& p) {
        for (int i = 0; i < 400; ++i) cairo_line_to(p, roadAt(2 * pi * i / 400).x, roadAt(2 * pi * i / 400).y);
        cairo_close_path(p);
    };
    const auto road = drawn(1280, 800, s, [&](Pen& p) { along(p), p.stroke(white, 112); });
    pen.draw(glow(road, Colour(0, 0, 0, 0.75), 12), 0, 6);
    along(pen), pen.stroke(edge, 112);
    along(pen), pen.stroke(asphalt.darker(0.25), 100);
    along(pen), pen.stroke(asphalt, 92);
    const double dashes[] = {22, 20};
    cairo_set_dash(pen, dashes, 2, 0);
    along(pen), pen.stroke(edge.alpha(0.85), 5);
    cairo_set_dash(pen, nullptr, 0, 0);
}

/// A round sign on the road.
Picture spot(double radius, const Colour& colour, const Picture& inside, double s) {
    const double size = 2 * radius + 12, c = size / 2;
    return drawn(size, size, s, [&](Pen& pen) {
        const auto disc = drawn(size, size, s, [&](Pen& p) { circle(p, c, c, radius), p.fill(white); });
        pen.draw(glow(disc, Colour(0, 0, 0, 0.8), 4), 0, 3);
        pen.draw(emboss(disc, gold, 5), 0, 0);
        circle(pen, c, c, radius - 6);
        pen.fill(
            radial(c - 8, c - 12, radius * 1.2, {{0, colour.lighter(0.45)}, {0.6, colour}, {1, colour.darker(0.45)}}));
        pen.drawCentred(inside, c, c);
    });
}

Picture figure(const std::string& glyph, double size, double s) {
    const auto shape = rounded(emoji(glyph, size, s, 5), size * 0.12, 0.5);
    return drawn(shape.width(), shape.height(), s, [&](Pen& pen) {
        pen.draw(glow(shape, Colour(0, 0, 0, 0.8), 2, 1.6), 0, 1);
        pen.draw(shape, 0, 0);
    });
}

/// A face of the die.
Picture dieFace(int value, double s) {
    constexpr double size = 150, c = size / 2, apart = 33;
    return drawn(size, size, s, [&](Pen& pen) {
        const auto cube = drawn(size, size, s, [&](Pen& p) { roundRect(p, 14, 12, 122, 122, 26), p.fill(white); });
        pen.draw(glow(cube, Colour(0, 0, 0, 0.8), 6), 0, 6);
        pen.draw(emboss(cube, candy(Colour(0xFFF4E0)), 10), 0, 0);
        const auto pip = [&](int column, int row) {
            const double x = c + column * apart, y = c - 2 + row * apart;
            circle(pen, x, y, 12.5);
            pen.fill(radial(x + 2, y + 3, 15, {{0, Colour(0xE8384A)}, {1, Colour(0x7A0A20)}}));
        };
        if (value % 2) pip(0, 0);
        if (value > 1) pip(-1, -1), pip(1, 1);
        if (value > 3) pip(1, -1), pip(-1, 1);
        if (value == 6) pip(-1, 0), pip(1, 0);
    });
}

/// What the player turns over.
Picture card(double s) {
    constexpr double w = 520, h = 250;
    return drawn(w, h, s, [&](Pen& pen) {
        const auto whole = drawn(w, h, s, [&](Pen& p) { roundRect(p, 10, 8, w - 20, h - 22, 22), p.fill(white); });
        pen.draw(glow(whole, Colour(0, 0, 0, 0.85), 8), 0, 6);
        pen.draw(emboss(whole, gold, 6), 0, 0);
        roundRect(pen, 22, 20, w - 44, h - 46, 14);
        pen.fill(
            radial(w / 2, h * 0.4, w * 0.6, {{0, Colour(0xFFFBEA)}, {0.7, Colour(0xFFEFC8)}, {1, Colour(0xD8A868)}}));
    });
}

struct Field {
    const char *name, *caption;
    double x, y, width, height, size;
};
// The numbers in the middle, each on a plate below its caption
constexpr Field fields[] = {{"jackpot", "JACKPOT", 640, 232, 420, 76, 60},
                            {"gained", "THIS ROLL", 372, 338, 236, 58, 42},
                            {"total", "WON SO FAR", 640, 338, 256, 58, 46},
                            {"won", "JACKPOT WON", 908, 338, 236, 58, 42}};
} // namespace

void makeDiceBoard(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    const auto folder = "rooms/" + machine.key;
    const auto isIn = [&](const char* list, int number) {
        const auto& numbers = bonus.server[list];
        return looselyEqual(numbers, number) ||
               std::ranges::any_of(numbers.items(), [&](auto& one) { return looselyEqual(one, number); });
    };
    const auto count = static_cast<int>(whole(bonus.server["spots"]));
    const auto spots = spotsOf(count);
    const auto sights = bonus.line->all("sight");

    auto board = paintScene(*bonus.place, s);
    {
        Pen pen(board);
        Arguments colours(bonus.line->one("road"));
        const auto asphalt = colours.colour(), edge = colours.colour();
        paintRoad(pen, asphalt, edge, s);
        const auto coins = spot(spotSize - 6, edge.mix(Colour(0xF0A040), 0.4), coin(52, s), s);
        const auto secret =
            spot(spotSize, Colour(0x8A3FD0), sign(lettering("?", fonts::heavy.sized(62), s, 10), {.bevel = 3}), s);
        std::size_t sight = 0;
        for (int i = 1; i <= count; ++i) {
            const auto [x, y] = spots[static_cast<std::size_t>(i)];
            if (isIn("sights", i)) {
                if (sight == sights.size()) bonus.line->fail("each of its \"sights\" wants a \"sight\"");
                pen.drawCentred(spot(sightSize, Colour(0x2A9AD8), figure(sights[sight++]->text(), 78, s), s), x, y);
            } else {
                pen.drawCentred(isIn("mysteries", i) || isIn("jackpots", i) ? secret : coins, x, y);
            }
        }
        for (auto& field : fields) {
            const auto caption = lettering(field.caption, fonts::heavy.sized(20), s, 2);
            const double top = field.y - field.height / 2 - 17, wide = caption.width() + 30;
            roundRect(pen, field.x - wide / 2, top - 15, wide, 34, 13), pen.fill(Colour(0.1, 0.03, 0.15, 0.85));
            plate(pen, field.x - field.width / 2, field.y - field.height / 2, field.width, field.height,
                  {.radius = 16, .rim = 4}, s);
            pen.drawCentred(tinted(caption, Colour(0xFFD84A)), field.x, top);
        }
        roundRect(pen, 640 - 400, 386, 800, 54, 26), pen.fill(Colour(0.1, 0.03, 0.15, 0.72));
    }
    product.asset(machine.id + "_board", folder + "/board.jpg", "image", Priority::onDemand, board.jpeg());

    Sheet sheet(machine.id + "_board_art", Priority::onDemand);
    std::vector<Picture> faces;
    for (int value = 1; value <= 6; ++value) faces.push_back(dieFace(value, s));
    sheet.animation("board_die", faces);
    sheet.animation("board_roll", button(300, 104, s, Colour(0x2FB344), label("ROLL!", 44, s)), true);
    sheet.animation("board_card", {card(s)});
    sheet.animation("board_token", {paintThing(bonus, 104, s)});
    sheet.animation("board_light", {burst(190, s, Colour(0xFFF0A0), 16)});
    sheet.animation("board_badge", {spot(26, Colour(0xE0203A), label("x2", 28, s), s)});
    sheet.animation("board_jackpot", {spot(sightSize, Colour(0xE8203A), figure("👑", 70, s), s)});
    sheet.leaveIn(product, folder);

    auto places = Value::record({{"die", place(product, {486, 536})},
                                 {"roll", place(product, {724, 536})},
                                 {"badge", place(product, {44, -44})},
                                 {"message", place(product, {640, 413, 770, 48, 32})},
                                 {"card", place(product, {640, 400})},
                                 {"cardText", place(product, {0, -6, 440, 170, 38})},
                                 {"flying", place(product, {0, 0, 300, 70, 52})}});
    for (auto& field : fields)
        places.set(field.name, place(product, {field.x, field.y + 1, field.width - 28, field.height - 8, field.size}));
    auto points = Value::list();
    for (auto& [x, y] : spots) points.push(place(product, {x, y}));
    product.notes.edit("bonuses").set(
        bonus.id,
        Value::record({{"bg_asset_id", machine.id + "_board"},
                       {"intro_formatter", ".roadtrip.jackPotJourney.BonusGameJackPotIntroPopupFormatter"},
                       {"summary_formatter", ".roadtrip.jackPotJourney.BonusGameJackPotSummaryPopupFormatter"},
                       {"spots", points},
                       {"places", places}}));
}

} // namespace zumo::packer
