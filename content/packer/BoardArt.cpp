/*
 * Draws the dice board of a bonus game and leaves it in the product as a JPEG landscape and an SVG
 * timeline, with a note that names the two. makeDiceBoard spaces the spots along the road, paints
 * road, signs and plates into one still picture, and gathers markup for what moves. That markup
 * names its pictures, so the names built here and the keys of the pictures map have to agree by
 * the time finishTimeline gets both. Spots are numbered from 1; place 0 repeats the last one,
 * where the player starts.
 */
#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/Timeline.h"
#include "content/packer/paint/Widgets.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double pi = std::numbers::pi;
constexpr double spotSize = 50, sightSize = 62; ///< radii

constexpr int mostTimes = 5; ///< that badges can tell

// A point on the 1280 by 800 board, or the way between two points. The clips get previous spot
// minus own spot, so a way points back to where the player comes from.
struct Place {
    double x, y;
    Place operator-(Place other) const { return {x - other.x, y - other.y}; }
};

/// The road runs round the screen.
Place roadAt(double turn) {
    // The exponent below 1 pushes cosine and sine outwards, which swells the ellipse towards a
    // rectangle with round corners: 0.707 at 45 degrees becomes about 0.826. The power is taken of
    // the absolute value, since a negative base with a fractional exponent gives NaN, and the sign
    // is put back.
    const auto bend = [](double way) { return std::copysign(std::pow(std::abs(way), 0.55), way); };
    // The middle of the road reaches x 84 to 1196 and y 84 to 716, so a road 112 wide keeps 28
    // clear at each border. As y grows downwards, a growing turn runs clockwise.
    return {640 + 556 * bend(std::cos(turn)), 400 + 316 * bend(std::sin(turn))};
}

/// Where the spots lie, equally far from each other, clockwise from the lower left. The game begins on the last one.
std::vector<Place> spotsOf(int count) {
    // Equal steps of the angle are not equal lengths on this curve. The round is therefore cut
    // into 4000 short chords whose lengths are added up, and the spots are read off that sum.
    constexpr int pieces = 4000;
    const auto piece = [](int i) { return roadAt(pi * 0.78 + 2 * pi * i / pieces); };
    std::vector<double> way{0};
    for (int i = 1; i <= pieces; ++i)
        way.push_back(way.back() + std::hypot(piece(i).x - piece(i - 1).x, piece(i).y - piece(i - 1).y));
    std::vector<Place> spots(static_cast<std::size_t>(count) + 1);
    // Aims and lengths both rise, so i goes on from the last spot instead of starting again. The
    // half step centres the spots in their shares: of 20, the first lies at 1/40 and the last at
    // 39/40 of the way, which leaves 1/20 across the start as well. The aim stays below the whole
    // length, so i cannot run off the end.
    for (int spot = 1, i = 0; spot <= count; ++spot) {
        while (way[static_cast<std::size_t>(i)] < way.back() * (spot - 0.5) / count) ++i;
        spots[static_cast<std::size_t>(spot)] = piece(i);
    }
    // Gives spot 1 a predecessor too: the player hops there from the last spot.
    spots[0] = spots.back();
    return spots;
}

// The strokes go from wide to narrow, each leaving a rim of the one before: 6 of the edge colour,
// then 4 of dark asphalt, then the surface with its dashes.
void paintRoad(Pen& pen, const Colour& asphalt, const Colour& edge, double s) {
    // Traces the middle of the road as a closed path, anew before each stroke. With no current
    // point, cairo takes the first line_to as a move_to.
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
    // The dash pattern stays in the cairo context, and makeDiceBoard goes on painting with this
    // pen, so it is switched off here.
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

// Sights and the crown are drawn with this one. Inside Spots the name means its own figure(),
// which hides this function.
Picture figure(const std::string& glyph, double size, double s) {
    const auto shape = rounded(emoji(glyph, size, s, 5), size * 0.12, 0.5);
    return drawn(shape.width(), shape.height(), s, [&](Pen& pen) {
        pen.draw(glow(shape, Colour(0, 0, 0, 0.8), 2, 1.6), 0, 1);
        pen.draw(shape, 0, 0);
    });
}

/// A face of the die.
Picture dieFace(int value, double s) {
    // Pips stand on a grid of columns and rows from -1 to 1, 33 apart. The cube spans 14 to 136
    // across and 12 to 134 down, so its middle is 2 above that of the canvas; hence the - 2 for y.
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
        // The tests add up: 5 is odd and above 3, so it gets the centre and both diagonals; 4 gets
        // the diagonals alone; 6 adds the middle of both sides and becomes two columns of three.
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
    const char *name, *caption, *colour;
    double x, y, width, height, size;
};
// The numbers in the middle, each on a plate below its caption
constexpr Field fields[] = {{"bonus_jackpot_txt", "JACKPOT", "#fff04a", 640, 232, 420, 76, 60},
                            {"bonus_txt", "THIS ROLL", "#ffffff", 372, 338, 236, 58, 42},
                            {"total_bonus_txt", "WON SO FAR", "#fff04a", 640, 338, 256, 58, 46},
                            {"jackpot_win_txt", "JACKPOT WON", "#ffffff", 908, 338, 236, 58, 42}};

std::string number(std::string_view name, double x, double y, double width, double height, double size,
                   std::string_view colour, std::string_view text = "0") {
    return words(
        fmt::format(
            R"(data-name="{}" stroke="#2a1030" stroke-width="{}" data-width="{}" data-height="{}" data-fit="true")",
            name, size * 0.24, width, height),
        x, y, size, colour, text);
}

/// So the two boards number what a spot shows: at rest, while he passes, while he stands there, while its sight comes
/// to life.
struct Frames {
    // Frame numbers from 1 to 4 within a spot's clip. Two states may share one: with visited equal
    // to idle, the sight's own clip is present at rest too, but unseen in its first frame, where
    // its parts have alpha 0.
    int idle, passed, taken, visited;
};

/// The spots as clips. Their signs are painted on the road; the clips hold whoever stands there, and what happens then.
class Spots {
public:
    Spots(const Frames& frames, double playerHeight) : _frames(frames), _height(playerHeight) {}

    std::string plain(int spot, Place at, Place from) const {
        return clip(fmt::format("path{}_mc", spot), at, visitor(from - at));
    }
    // Here the hop onto the spot belongs to the visited frame, so the taken frame shows him
    // standing still in the light. In the visited clip the hop starts at frame 2 and lands at
    // frame 11, the moment the light appears.
    std::string sight(int spot, Place at, Place from, std::size_t sight) const {
        const auto way = from - at;
        return clip(
            fmt::format("path{}_mc", spot), at,
            fmt::format(
                R"svg(<g data-name="attraction_mc" data-frame="{}"><g data-move="1 alpha=0; 2 alpha=1 jump; 10; 17 scale=1.3 back; 26 scale=1 smooth">{}</g><g data-move="1 alpha=0; 10; 11 alpha=1 scale=0.4 jump; 18 scale=1.3 back; 26 scale=1 smooth">{}</g><g data-move="1 alpha=0;{}">{}</g></g>)svg",
                _frames.visited, painted(fmt::format("sight{}", sight)), painted("light"), hop(way, 2), figure(way)) +
                glow() + player(std::to_string(_frames.passed), way) +
                fmt::format(R"svg(<g data-frame="{}">{}{}</g>)svg", _frames.taken, painted("light"), figure(way)));
    }
    /// Its crown beats while the card is read, and rises while the coins are counted. What it leaves behind is an
    /// ordinary place, where he leaps for joy.
    std::string jackpot(int spot, Place at, Place from) const {
        // The crown belongs to the clip and not to the road picture, since it has to vanish: three
        // beats up to frame 72, a rest up to 80, then it grows to three times its size and fades
        // by 110.
        const auto crown = fmt::format(
            R"svg(<g data-frame="{},{}">{}</g><g data-frame="{}" data-play="once"><g data-move="1; 12 scale=1.2 smooth; 24 scale=1 smooth; 36 scale=1.2 smooth; 48 scale=1 smooth; 60 scale=1.2 smooth; 72 scale=1 smooth; 80; 110 scale=3 alpha=0 in">{}</g></g>)svg",
            _frames.idle, _frames.passed, painted("crown"), _frames.taken, painted("crown"));
        return clip(fmt::format("path{}_mc", spot), at, crown + visitor(from - at));
    }
    // A second clip for the same spot, with an "a" after the number. It has no crown, so the sign
    // painted on the road shows.
    std::string formerJackpot(int spot, Place at, Place from) const {
        const auto way = from - at;
        return clip(
            fmt::format("path{}a_mc", spot), at,
            light() + glow() + player(std::to_string(_frames.passed), way) +
                fmt::format(
                    R"svg(<g data-frame="{}" data-play="once"><g data-move="1; 6 y=-46 out; 11 y=0 in; 15 y=-16 out; 19 y=0 in">{}</g></g>)svg",
                    _frames.taken, figure(way)));
    }
    /// He has not moved yet, and cannot wait.
    static std::string start(Place at, Place next) {
        return fmt::format(
            R"svg(<g data-name="start_blink_mc" data-play="loop" transform="translate({:.1f} {:.1f})"><g data-move="1; 20 alpha=0.3 smooth; 40 alpha=1 smooth">{}</g><g data-move="1; 30; 34 y=-12 out; 38 y=0 in; 40">{}</g></g>)svg",
            at.x, at.y, painted("light"), figure(at - next));
    }

private:
    std::string clip(const std::string& name, Place at, const std::string& inside) const {
        return fmt::format(R"svg(<g data-name="{}" data-frames="4" transform="translate({:.1f} {:.1f})">{}</g>)svg",
                           name, at.x, at.y, inside);
    }
    /// He hops by, or stays.
    std::string visitor(Place way) const {
        return light() + glow() + player(fmt::format("{},{}", _frames.passed, _frames.taken), way);
    }
    /// Behind him, once he has landed.
    std::string light() const {
        // Unseen until frame 10, which is where a hop begun in frame 1 ends. If hop() gets longer
        // or shorter, this key has to follow.
        return fmt::format(
            R"svg(<g data-frame="{}" data-play="once"><g data-move="1 scale=0.3 alpha=0; 9; 10 alpha=1 jump; 20 scale=1 back">{}</g></g>)svg",
            _frames.taken, painted("light"));
    }
    std::string glow() const {
        return fmt::format(
            R"svg(<g data-name="glow_mc" data-frame="{},{}"><g data-move="1 alpha=0; 6; 9 alpha=0.7; 10 alpha=0"><circle r="46" fill="#ffffff"/></g></g>)svg",
            _frames.passed, _frames.taken);
    }
    std::string player(const std::string& frames, Place way) const {
        return fmt::format(R"svg(<g data-frame="{}" data-play="once"><g data-move="{}">{}</g></g>)svg", frames,
                           hop(way, 1), figure(way));
    }
    /// He is drawn going left.
    static std::string figure(Place way) {
        // A negative way.x means that he comes from the left and goes right, so the picture is
        // mirrored: from x 300 to x 400 the way is -100.
        return way.x < 0 ? R"svg(<g transform="scale(-1 1)">)svg" + painted("player") + "</g>" : painted("player");
    }
    /// In ten frames, from so far away.
    std::string hop(Place way, int frame) const {
        constexpr int steps = 9;
        std::string keys;
        for (int step = 0; step <= steps; ++step) {
            // The share of the way still ahead, from 1 down to 0. The sine over it is 0 at both
            // ends and lifts him by up to 0.35 of his height between them. With a way of -90 0 and
            // a height of 100, step 3 leaves 2/3: x is -60 and y about -30.3.
            const double left = 1 - static_cast<double>(step) / steps;
            keys += fmt::format("{} x={:.1f} y={:.1f} alpha=1;", frame + step, way.x * left,
                                way.y * left - std::sin(left * pi) * _height * 0.35);
        }
        return keys;
    }

    Frames _frames;
    double _height;
};

/// It falls from one side to the other while it turns, and lies still when it is left alone.
std::string die(double x, double y) {
    constexpr int order[] = {3, 6, 2, 4, 1, 5};
    std::string turning, resting;
    for (int value : order) {
        const auto face = painted(fmt::format("die{}", value));
        turning += fmt::format(
            R"svg(<g data-label="{}" data-play="once"><g data-move="1 rotation={} scale=1.06; 12 rotation=0 scale=1 back">{}</g></g>)svg",
            value, value % 2 ? 20 : -14, face);
        resting += fmt::format(R"svg(<g data-label="{}">{}</g>)svg", value, face);
    }
    return fmt::format(
        R"svg(<g data-name="spinner_mc" transform="translate({} {})"><g data-name="spinStart_mc" data-frame="1">{}</g><g data-name="landing" data-frame="2" data-play="once"><g data-name="spinEnd_mc" data-move="1 scale=1.35; 13 scale=1 back"><g data-name="glow_mc"><g data-move="1 alpha=0.9 scale=0.5; 14 alpha=0 scale=1.3">{}</g></g>{}</g></g></g>)svg",
        x, y, turning, painted("light"), resting);
}

std::string rollButton(double x, double y) {
    return fmt::format(
        R"svg(<g data-name="spinBtn_mc" transform="translate({} {})">{}{}{}<g data-name="glow_mc" data-frame="1"><g data-move="1 alpha=0; 24 alpha=0.22 smooth; 48 alpha=0 smooth"><rect x="-146" y="-49" width="292" height="94" rx="18" fill="#ffffff"/></g></g></g>)svg",
        x, y, painted("roll0", R"(data-frame="1")"), painted("roll1", R"(data-frame="2")"),
        painted("roll2", R"(data-frame="3")"));
}

/// It turns up, is read, and turns away.
std::string secretCard(std::size_t sights) {
    // Photos count from 0 and frames from 1. Their order is that of the sights along the road, as
    // makeDiceBoard numbers them.
    std::string next;
    for (std::size_t sight = 0; sight < sights; ++sight)
        next += painted(fmt::format("photo{}", sight), fmt::format(R"(data-frame="{}")", sight + 1));
    return fmt::format(
        R"svg(<g data-name="mystery_card_mc" transform="translate(640 400)"><g data-name="card" data-move="1 scaleX=0.02 alpha=0; 2 alpha=1 jump; 11 scaleX=1 back; 62; 67 scaleX=0.02 in; 68 alpha=0 jump">{}<g data-name="board_mc">{}</g><g data-name="sym_mc" transform="translate(0 -125)"><g data-name="attraction_mc"><g data-move="1 scale=0; 14 scale=1 back; 20">{}</g></g>{}</g></g></g>)svg",
        painted("card"),
        words(R"(data-name="message" data-width="440" data-height="170" data-wrap="true" data-fit="true")", 0, -6, 38,
              "#3a1a10", " "),
        painted("light"), next);
}

/// What is multiplied on the next laps. On the first, there is nothing to see.
std::string badge(int spot, Place at) {
    std::string looks;
    for (int times = 2; times <= mostTimes; ++times)
        looks += fmt::format(
            R"svg(<g data-frame="{}" data-play="once"><g data-move="1 scale=0; 12 scale=1 back">{}</g></g>)svg", times,
            painted(fmt::format("times{}", times)));
    // 44 right and 44 up is about 62 from the middle, the radius of a sight, so the badge sits on
    // the rim of its sign.
    return fmt::format(
        R"svg(<g data-name="xx_{}" transform="translate({:.1f} {:.1f})"><g data-name="multiplier_mc" data-move="1; 8 scale=1.7 smooth; 14 scale=1 smooth">{}</g></g>)svg",
        spot, at.x + 44, at.y - 44, looks);
}
} // namespace

void makeDiceBoard(Product& product, const Machine& machine, const Bonus& bonus, const fs::path& content) {
    const double s = product.scale();
    const auto isIn = [&](const char* list, int number) {
        const auto& numbers = bonus.server[list];
        return looselyEqual(numbers, number) ||
               std::ranges::any_of(numbers.items(), [&](auto& one) { return looselyEqual(one, number); });
    };
    const auto count = static_cast<int>(whole(bonus.server["spots"]));
    const auto spots = spotsOf(count);
    const auto glyphs = bonus.line->all("sight");

    Arguments colours(bonus.line->one("road"));
    // Each call takes the next colour, and declarators are initialised from left to right: asphalt
    // first, edge second.
    const auto asphalt = colours.colour(), edge = colours.colour();
    const auto coins = spot(spotSize - 6, edge.mix(Colour(0xF0A040), 0.4), coin(52, s), s);
    // Mysteries and jackpots share this sign, so a jackpot looks like a mystery once its crown has
    // gone.
    const auto secret =
        spot(spotSize, Colour(0x8A3FD0), sign(lettering("?", fonts::heavy.sized(62), s, 10), {.bevel = 3}), s);
    Picture road(1280, 800, s);
    Pictures pictures{{"player", paintThing(bonus, 104, s)},
                      {"light", burst(190, s, Colour(0xFFF0A0), 16)},
                      {"crown", spot(sightSize, Colour(0xE8203A), figure("👑", 70, s), s)},
                      {"card", card(s)}};
    // The player has to be in the map already, because his height is read here. For a view of
    // .gotham, rest and visit share frame 1.
    const Spots clips(bonus.view.starts_with(".gotham") ? Frames{1, 2, 3, 1} : Frames{3, 1, 2, 4},
                      pictures["player"].height());
    std::string sights, jackpots, others, badges;
    std::vector<int> places; // of the sights
    Pen pen(road);
    paintRoad(pen, asphalt, edge, s);
    for (int i = 1; i <= count; ++i) {
        const auto at = spots[static_cast<std::size_t>(i)], from = spots[static_cast<std::size_t>(i - 1)];
        // Asked first: a spot in "sights" is treated as one even if another list has it too.
        if (isIn("sights", i)) {
            const auto sight = places.size();
            // The index rises by one per sight, so equality catches the first one without a glyph
            // before glyphs is read there.
            if (sight == glyphs.size()) bonus.line->fail("each of its \"sights\" wants a \"sight\"");
            auto& look = pictures[fmt::format("sight{}", sight)];
            look = spot(sightSize, Colour(0x2A9AD8), figure(glyphs[sight]->text(), 78, s), s);
            pen.drawCentred(look, at.x, at.y);
            sights += clips.sight(i, at, from, sight);
            badges += badge(i, at);
            places.push_back(i);
        } else {
            const bool isJackpot = isIn("jackpots", i);
            pen.drawCentred(isIn("mysteries", i) || isJackpot ? secret : coins, at.x, at.y);
            if (isJackpot)
                jackpots += clips.jackpot(i, at, from) + clips.formerJackpot(i, at, from);
            else
                others += clips.plain(i, at, from);
        }
    }
    for (auto& field : fields) {
        const auto caption = lettering(field.caption, fonts::heavy.sized(20), s, 2);
        // top is the middle of the caption. For the jackpot the plate begins at 194, top is 177
        // and the dark box runs from 162 to 196, so the plate, painted later, covers its last 2
        // and no gap shows.
        const double top = field.y - field.height / 2 - 17, wide = caption.width() + 30;
        roundRect(pen, field.x - wide / 2, top - 15, wide, 34, 13), pen.fill(Colour(0.1, 0.03, 0.15, 0.85));
        plate(pen, field.x - field.width / 2, field.y - field.height / 2, field.width, field.height,
              {.radius = 16, .rim = 4}, s);
        pen.drawCentred(tinted(caption, Colour(0xFFD84A)), field.x, top);
    }
    roundRect(pen, 640 - 400, 386, 800, 54, 26), pen.fill(Colour(0.1, 0.03, 0.15, 0.72));
    // Here the die will lie.
    roundRect(pen, 486 - 76, 536 - 76, 152, 152, 34), pen.fill(Colour(0.1, 0.03, 0.15, 0.6));
    for (int pip = 0; pip < 6; ++pip)
        circle(pen, 486 + (pip % 2 ? 33 : -33), 534 + 33 * (pip / 2 - 1), 12.5), pen.fill(Colour(1, 1, 1, 0.16));
    pictures["road"] = road;

    auto landscape = paintScene(*bonus.place, s);
    // Saved before the road is drawn over it, since the SVG brings the road itself.
    product.asset(machine.id + "_board", "rooms/" + machine.key + "/board.jpg", "image", Priority::onDemand,
                  landscape.jpeg());
    Pen(landscape).draw(road, 0, 0);
    // By now the landscape has road and signs on it, so the photos show them: 88 by 88 round the
    // sight, enlarged to 114 with a white border of 8, which makes 130.
    for (std::size_t sight = 0; sight < places.size(); ++sight) {
        const auto at = spots[static_cast<std::size_t>(places[sight])];
        pictures[fmt::format("photo{}", sight)] = drawn(130, 130, s, [&](Pen& photo) {
            roundRect(photo, 0, 0, 130, 130, 4), photo.fill(white);
            photo.draw(landscape.cut(at.x - 44, at.y - 44, 88, 88).resized(114, 114), 8, 8);
        });
    }
    for (int value = 1; value <= 6; ++value) pictures[fmt::format("die{}", value)] = dieFace(value, s);
    const auto looks = button(300, 104, s, Colour(0x2FB344), label("ROLL!", 44, s));
    for (std::size_t look = 0; look < looks.size(); ++look) pictures[fmt::format("roll{}", look)] = looks[look];
    for (int times = 2; times <= mostTimes; ++times)
        pictures[fmt::format("times{}", times)] =
            spot(26, Colour(0xE0203A), label(fmt::format("x{}", times), 28, s), s);

    // In SVG what comes later lies on top, so the order in which pieces are added from here on is
    // that of the layers, from the road up to the flying text.
    auto svg =
        std::string(R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1280 800"><g data-name="board">)svg") +
        painted("road", R"(x="640" y="400")");
    for (auto& field : fields)
        svg += number(field.name, field.x, field.y + 1, field.width - 28, field.height - 8, field.size, field.colour);
    svg += R"svg(<g data-name="xx_mc">)svg" + badges + "</g>";
    svg += R"svg(<g data-name="paths_mc">)svg" + jackpots + sights + others + "</g>"; // crowns lie below the player
    svg += Spots::start(spots[0], spots[1]) + die(486, 536) + rollButton(724, 536);
    svg += R"svg(<g data-name="messageBar_mc" transform="translate(640 413)">)svg" +
           number("messageBar_txt", 0, 0, 770, 48, 32, "#ffffff", " ") + "</g>";
    svg += secretCard(places.size());
    svg +=
        R"svg(<g data-name="flyText_mc">)svg" + number("textField", 0, 31, 200, 48, 35, "#fff04a") + "</g></g></svg>";

    const auto id = fmt::format("{}_board_{}", machine.id, bonus.id);
    product.asset(id, fmt::format("rooms/{}/board_{}.svg", machine.key, bonus.id), "swf", Priority::onDemand,
                  bytesOf(resized(finishTimeline(svg, "the board of " + machine.name, content, s, pictures), s)));
    product.notes.edit("bonuses").set(
        bonus.id,
        Value::record({{"bg_asset_id", machine.id + "_board"},
                       {"bonus_game_asset_id", id},
                       {"intro_formatter", ".roadtrip.jackPotJourney.BonusGameJackPotIntroPopupFormatter"},
                       {"summary_formatter", ".roadtrip.jackPotJourney.BonusGameJackPotSummaryPopupFormatter"}}));
}

} // namespace zumo::packer
