/*
 * Makes the pictures and the data of a race between two teams down a hill. A smooth course is laid
 * through a few bends and cut into equal steps; the road is painted along it, and the same points
 * tell the client where the carts run and where the bags lie. makeRace() leaves the hill as one
 * picture and the movable things as a sheet, then notes names, places and times under the bonus.
 * Drawing is done in unscaled units, and sized() converts whatever goes into the notes.
 */
#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
/// Down the hill in three turns.
const std::vector<std::pair<double, double>> bends{{110, 232},  {420, 205}, {790, 250}, {1080, 228}, {1185, 335},
                                                   {1050, 440}, {700, 425}, {330, 448}, {150, 555},  {290, 668},
                                                   {640, 650},  {980, 680}, {1160, 640}};
constexpr double raceTime = 10000, cartSize = 118, posterWidth = 430, posterHeight = 400;

/// The course as points that lie equally far from each other.
std::vector<std::pair<double, double>> course() {
    // A Catmull-Rom curve, which passes through every bend itself, gives the fine points; walking
    // along them gives the even ones.
    std::vector<std::pair<double, double>> fine, even;
    for (std::size_t i = 0; i + 1 < bends.size(); ++i)
        for (int step = 0; step < 40; ++step) {
            const double t = step / 40.0;
            // Neighbours missing at either end are replaced by the end point itself, so the curve
            // also covers the first and the last stretch.
            const auto at = [&](std::size_t j) { return bends[std::min(j, bends.size() - 1)]; };
            const auto a = at(i ? i - 1 : 0), b = at(i), c = at(i + 1), d = at(i + 2);
            const auto along = [t](double p, double q, double r, double s) {
                return 0.5 * (2 * q + (r - p) * t + (2 * p - 5 * q + 4 * r - s) * t * t +
                              (3 * q - p - 3 * r + s) * t * t * t);
            };
            fine.emplace_back(along(a.first, b.first, c.first, d.first), along(a.second, b.second, c.second, d.second));
        }
    // Each stretch stops at 39/40 because its end is the beginning of the next. Only the very last
    // point has to be added.
    fine.push_back(bends.back());
    constexpr double step = 16;
    // `left` is the way from the start of the present piece to the next point. With pieces of 10,
    // points fall at 0 of the first and 6 of the second; the third gets none and leaves 2 for the
    // fourth. What remains at the end, less than a step, is dropped.
    double left = 0;
    for (std::size_t i = 1; i < fine.size(); ++i) {
        const double dx = fine[i].first - fine[i - 1].first, dy = fine[i].second - fine[i - 1].second,
                     way = std::hypot(dx, dy);
        for (; left <= way; left += step)
            even.emplace_back(fine[i - 1].first + dx * left / way, fine[i - 1].second + dy * left / way);
        left -= way;
    }
    return even;
}

struct Team {
    std::string driver, name;
    Colour colour;

    // The line holds the driver's emoji, the colour, and then the name, whose words are joined by
    // single spaces.
    explicit Team(const Outline& line) {
        Arguments in(line);
        driver = in.word();
        colour = in.colour();
        while (in.more()) name += (name.empty() ? "" : " ") + in.word();
    }
};

/// A soapbox on its way to the right.
Picture cart(const Team& team, double size, double s) {
    const double u = size / 100;
    return drawn(size * 1.16, size, s, [&](Pen& pen) {
        // The driver comes before the box, which hides his lower part. He is drawn about the
        // shifted origin, so that mirroring turns him round without moving him.
        auto driver = rounded(emoji(team.driver, 58 * u, s, 2), 8 * u, 0.5);
        cairo_save(pen);
        cairo_translate(pen, 52 * u, 36 * u);
        cairo_scale(pen, -1, 1); // emojis look to the left
        pen.drawCentred(glow(driver, Colour(0, 0, 0, 0.8), 2 * u), 0, 1 * u);
        pen.drawCentred(driver, 0, 0);
        cairo_restore(pen);
        const auto box = drawn(size * 1.16, size, s, [&](Pen& p) {
            polygon(p, {{8 * u, 50 * u}, {70 * u, 56 * u}, {110 * u, 66 * u}, {108 * u, 80 * u}, {10 * u, 82 * u}});
            p.fill(white);
        });
        pen.draw(glow(box, Colour(0, 0, 0, 0.8), 2 * u), 0, 1.5 * u);
        pen.draw(emboss(box, candy(team.colour), 4 * u), 0, 0);
        circle(pen, 58 * u, 67 * u, 8 * u), pen.fill(white);
        const auto wheel = rounded(emoji("🛞", 34 * u, s, 2), 5 * u, 0.5);
        for (double x : {26.0, 90.0}) {
            pen.drawCentred(glow(wheel, Colour(0, 0, 0, 0.9), 1.5 * u, 1.5), x * u, 80 * u);
            pen.drawCentred(wheel, x * u, 80 * u);
        }
    });
}

/// What the player taps to back a team.
Picture poster(const Team& team, bool isDown, double s) {
    constexpr double w = posterWidth, h = posterHeight;
    return drawn(w, h, s, [&](Pen& pen) {
        const auto card = drawn(w, h, s, [&](Pen& p) { roundRect(p, 10, 10, w - 20, h - 24, 34), p.fill(white); });
        pen.draw(glow(card, Colour(0, 0, 0, 0.75), 6), 0, 5);
        pen.draw(emboss(card, gold, 8), 0, 0);
        cairo_save(pen);
        // Cuts the panel and the burst, which at 620 is larger than the whole poster, to the
        // inside of the gold frame.
        roundRect(pen, 26, 26, w - 52, h - 56, 22), cairo_clip(pen);
        const auto colour = isDown ? team.colour.darker(0.25) : team.colour;
        pen.cover(linear(0, 26, 0, h - 30, {{0, colour.lighter(0.5)}, {0.6, colour}, {1, colour.darker(0.5)}}));
        pen.draw(burst(620, s, colour.lighter(0.7), 18), w / 2 - 310, 170 - 310, 0.8, CAIRO_OPERATOR_SCREEN);
        cairo_restore(pen);
        pen.drawCentred(cart(team, 270, s), w / 2, 168);
        const auto name = lettering(team.name, fonts::heavy.sized(46), s, 14, w - 50);
        pen.drawCentred(sign(name, {.bevel = 3, .outline = team.colour.darker(0.8), .outlineWidth = 5}), w / 2, h - 72);
    });
}

Picture bag(const Team& team, double s) {
    return drawn(66, 70, s, [&](Pen& pen) {
        const auto sack = rounded(emoji("💰", 56, s, 3), 6, 0.5);
        pen.drawCentred(glow(sack, team.colour.lighter(0.2), 3.5, 2.6), 33, 35);
        pen.drawCentred(sack, 33, 35);
        // Both teams have the same sack; this disc and the glow tell them apart.
        circle(pen, 33, 43, 11), pen.fillKeep(team.colour), pen.stroke(white, 2.5);
    });
}

void road(Pen& pen, const std::vector<std::pair<double, double>>& points) {
    // Expects an empty path: then the first cairo_line_to() only sets the starting point. The
    // road's middle lies 16 below the points.
    const auto stroke = [&](double width, const Colour& colour, double down = 0) {
        cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
        cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
        for (auto& [x, y] : points) cairo_line_to(pen, x, y + 16 + down);
        pen.stroke(colour, width);
    };
    // From wide to narrow, each stroke leaves a margin of the one before. Of the kerb, 110 wide, 7
    // remain visible on either side of the 96.
    stroke(112, Colour(0, 0, 0, 0.35), 12);
    stroke(110, Colour(0xF8F0E0));
    // Red dashes over the pale stroke make the kerb striped. The ends must be blunt: round ones
    // would lengthen each dash by 55 at both ends and close the gaps of 26. The dashes are
    // switched off again for the strokes that follow.
    const double kerbs[] = {26, 26};
    cairo_set_dash(pen, kerbs, 2, 0);
    cairo_set_line_cap(pen, CAIRO_LINE_CAP_BUTT);
    for (auto& [x, y] : points) cairo_line_to(pen, x, y + 16);
    pen.stroke(Colour(0xD8283C), 110);
    cairo_set_dash(pen, nullptr, 0, 0);
    stroke(96, Colour(0x8A5A34));
    stroke(84, Colour(0xB07C4A));
    stroke(50, Colour(0xBE8A56));
}

void gate(Pen& pen, std::string_view text, double x, double y, const Colour& colour, double s) {
    for (double side : {-62.0, 62.0}) {
        cairo_rectangle(pen, x + side - 5, y - 96, 10, 130);
        pen.fill(linear(x + side - 5, 0, x + side + 5, 0, {{0, white}, {1, Colour(0x8A8A9A)}}));
    }
    pen.drawCentred(banner(text, 190, 54, s, colour), x, y - 92);
}

// To a tenth of a pixel: 7.13 at a scale of 2 gives 14.3.
double sized(const Product& product, double number) { return std::round(number * product.scale() * 10) / 10; }
Value listOf(const Product& product, std::initializer_list<double> numbers) {
    auto list = Value::list();
    for (double number : numbers) list.push(sized(product, number));
    return list;
}

/// A text of the game's, about this middle. `letters`: what the settings call their size there.
Value box(const Product& product, double x, double y, double width, double height, double size, std::string_view text,
          const char* letters = "font_size") {
    // The client gets the upper left corner: a box of 1000 by 80 about 640, 190 begins at 140,
    // 150, before scaling.
    return Value::record({{"x", sized(product, x - width / 2)},
                          {"y", sized(product, y - height / 2)},
                          {"width", sized(product, width)},
                          {"height", sized(product, height)},
                          {letters, sized(product, size)},
                          {"text", text}});
}

Value posterAt(const Product& product, const char* name, double x, double y) {
    return Value::record({{"anim_id", name},
                          {"name", name},
                          {"enabled", 1},
                          {"x", sized(product, x - posterWidth / 2)},
                          {"y", sized(product, y - posterHeight / 2)}});
}
} // namespace

/// The hill with its course is one picture; a sheet holds the teams and the bags.
void makeRace(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    const auto folder = "rooms/" + machine.key;
    // The order in the bonus decides: the first team is red, the second orange, whatever colours
    // they bring. The names below are fixed accordingly.
    const Team red(*bonus.teams[0]), orange(*bonus.teams[1]);
    const auto points = course();

    auto hill = paintScene(*bonus.place, s);
    {
        Pen pen(hill);
        road(pen, points);
        // The gates stand at fixed places near the first and the last bend; whoever moves those
        // bends has to move them too.
        gate(pen, "START", 206, 222, Colour(0x2FA04A), s);
        gate(pen, "FINISH", 1150, 640, Colour(0xD8264F), s);
        for (auto [team, x] : {std::pair(&red, 320.0), {&orange, 960.0}}) {
            // These plates are painted into the hill, and the score boxes of the notes lie on
            // them: 375 and 1015 are each 55 right of a plate's middle.
            plate(pen, x - 210, 16, 420, 92, {.top = team->colour.darker(0.35), .bottom = team->colour.darker(0.75)},
                  s);
            pen.drawCentred(cart(*team, 84, s), x - 150, 58);
        }
    }
    product.asset(machine.id + "_course", folder + "/course.jpg", "image", Priority::onDemand, hill.jpeg());

    Sheet sheet(machine.id + "_race", Priority::onDemand);
    sheet.animation("jam_redCart", {cart(red, cartSize, s)});
    sheet.animation("jam_orangeCart", {cart(orange, cartSize, s)});
    sheet.animation("jam_redBag", {bag(red, s)});
    sheet.animation("jam_orangeBag", {bag(orange, s)});
    for (auto& [name, team] : {std::pair("jam_redTeamBtn", &red), {"jam_orangeTeamBtn", &orange}})
        sheet.animation(name, {poster(*team, false, s), poster(*team, true, s), poster(*team, true, s)}, true);
    sheet.leaveIn(product, folder);

    auto line = Value::list();
    // The same 16 as in road(), so that the line runs along the middle of the painted road.
    for (auto& [x, y] : points) line.push(listOf(product, {x, y + 16}));
    auto flags = Value::record(), places = Value::record(), times = Value::record();
    const auto& paths = bonus.server["paths"];
    // One letter for each bag: "r" is red, anything else orange. The three lists are filled
    // together and belong together by index; their keys count from 1.
    for (std::size_t path = 0; path < paths.size(); ++path) {
        const auto id = fmt::format("{}", path + 1), teams = text(paths[path]);
        auto &flag = flags.edit(id) = Value::list(), &place = places.edit(id) = Value::list(),
             &time = times.edit(id) = Value::list();
        for (std::size_t i = 0; i < teams.size(); ++i) {
            const bool isRed = teams[i] == 'r';
            // Spreads the bags from 0.1 to 0.92 of the way, clear of start and finish. Five
            // letters give 0.1, 0.305, 0.51, 0.715 and 0.92, and so the times 1000, 3050, 5100,
            // 7150 and 9200. A path needs at least two letters.
            const double share = 0.1 + 0.82 * static_cast<double>(i) / static_cast<double>(teams.size() - 1);
            // Since the points are equally far apart, a share of their number is a share of the
            // way, which matches the same share of the time at a steady speed.
            auto [x, y] = points[static_cast<std::size_t>(share * static_cast<double>(points.size() - 1))];
            flag.push(Value::list({isRed ? 1 : 0, isRed ? 0 : 1}));
            // Measured from the middle of the road, red bags lie 30 above it and orange ones 8
            // below, so each team has its own lane.
            place.push(listOf(product, {x, y + (isRed ? -14 : 24)}));
            time.push(std::round(share * raceTime));
        }
    }
    product.notes.edit("bonuses").set(
        bonus.id,
        Value::record(
            {{"bg_asset_id", machine.id + "_course"},
             {"intro_formatter", ".rollerGirlz.jam.BonusGameJamIntroPopupFormater"},
             {"summary_formatter", ".rollerGirlz.jam.BonusGameJamSummaryPopupFormater"},
             {"redCart", "jam_redCart"},
             {"orangeCart", "jam_orangeCart"},
             {"redBag", "jam_redBag"},
             {"orangeBag", "jam_orangeBag"},
             {"course", line},
             {"bagsCollectionData", flags},
             {"bagsPositionData", places},
             {"timeLineData", times},
             {"Buttons", Value::record({{"redTeamBtn", posterAt(product, "jam_redTeamBtn", 390, 450)},
                                        {"orangeTeamBtn", posterAt(product, "jam_orangeTeamBtn", 890, 450)}})},
             {"messageBar", box(product, 640, 190, 1000, 80, 62, "WHICH TEAM WILL YOU BACK?", "fontSize")},
             {"TextBox", Value::record({{"raceTimeStart", box(product, 640, 400, 700, 260, 210, "")},
                                        {"score_redTeam", box(product, 375, 62, 260, 66, 52, "0")},
                                        {"score_orangeTeam", box(product, 1015, 62, 260, 66, 52, "0")}})}}));
}

} // namespace zumo::packer
