/*
 * Paints the panels and flags of a race between three teams, for one kind of machine only.
 * makeRounds puts a course with three tracks, a panel for the player's team and a flag for each
 * team in one sheet, then notes which picture serves which role. The teams table drives all of it:
 * colours, track positions and the names of the pictures, which the notes repeat by hand.
 */
#include "content/packer/Art.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
struct Team {
    const char* name;
    Colour colour;
    double lane; ///< where its racer climbs
};
// The names become part of picture names such as race_red, so a change here needs the same change
// in the notes at the end.
constexpr Team teams[] = {
    {"red", Colour(0xF0443A), 12}, {"green", Colour(0x2FB85A), 46}, {"blue", Colour(0x2F7AF0), 78}};
constexpr Colour night(0x1E5A9C), depth(0x0A1C40), lettersGold(0xFFD878);
constexpr double raceWidth = 116, raceHeight = 448, bestWidth = 148, bestHeight = 450;
// start is the top edge of a racer at the foot of its track: 387 plus its height of 44 gives 431,
// where the track ends. After the whole way that edge is at 122.
constexpr double racerWidth = 28, racerHeight = 44, start = 387, way = 265;

void caption(Pen& pen, std::string_view text, double x, double y, double size, double s) {
    pen.drawCentred(tinted(lettering(text, fonts::heavy.sized(size), s, 3), lettersGold), x, y);
}

/// A flag on its way up.
Picture racer(const Colour& colour, double s) {
    // The cloth is a mask of its own, so that shadow and bevel leave the pole alone. It is drawn
    // after the pole and overlaps its right edge.
    const auto cloth = drawn(racerWidth, racerHeight, s, [](Pen& pen) {
        polygon(pen, {{4, 2}, {27, 2}, {21, 12}, {27, 22}, {4, 22}});
        pen.fill(white);
    });
    return drawn(racerWidth, racerHeight, s, [&](Pen& pen) {
        roundRect(pen, 2, 1, 3.4, 42, 1.7);
        pen.fill(linear(2, 0, 5.4, 0, {{0, Colour(0xFFF0C8)}, {1, Colour(0x9A6A2A)}}));
        pen.draw(glow(cloth, Colour(0, 0, 0, 0.6), 2), 0, 1);
        pen.draw(emboss(cloth, candy(colour), 3), 0, 0);
    });
}

/// What a team's best stand on.
Picture ground(const Colour& colour, double s) {
    return drawn(108, 350, s, [&](Pen& pen) {
        roundRect(pen, 0, 0, 108, 350, 10);
        pen.fill(linear(0, 0, 0, 350, {{0, colour.darker(0.15)}, {1, colour.darker(0.65)}}));
    });
}

/// Clock and treasure, and below them three ways up.
Picture course(double s) {
    return drawn(raceWidth, raceHeight, s, [&](Pen& pen) {
        plate(pen, 2, 2, raceWidth - 4, raceHeight - 6, {night, depth, 18, 4}, s);
        for (double y : {26.0, 90.0}) {
            roundRect(pen, 11, y, 94, 34, 10);
            pen.fill(Colour(0, 0, 0, 0.4));
        }
        caption(pen, "TIME", raceWidth / 2, 17, 12, s);
        caption(pen, "TREASURE", raceWidth / 2, 80, 12, s);
        for (auto& team : teams) {
            // 3.7 is the middle of the pole in the racer's picture, which spans 2 to 5.4. A racer
            // with its left edge at lane thus has its pole on the track's centre line.
            const double x = team.lane + 3.7;
            roundRect(pen, x - 3, start - way + racerHeight / 2, 6, way + racerHeight / 2, 3);
            pen.fill(team.colour.darker(0.35).alpha(0.8));
            // Twelve dots, from y 405 up to 163. The limit of 152 keeps them clear of the track's
            // round top at 144.
            for (double y = start + 18; y > start - way + 30; y -= 22)
                circle(pen, x, y, 1.8), pen.fill(white.alpha(0.7));
        }
    });
}
} // namespace

void makeRounds(Product& product, const Machine& machine) {
    // Other machines get neither a sheet nor a note.
    if (machine.identifier != "ext_tot_2") return;
    const double s = product.scale();
    Sheet sheet(machine.id + "_rounds", Priority::onDemand);
    sheet.animation("race_course", {course(s)});
    sheet.animation("race_best", {drawn(bestWidth, bestHeight, s, [&](Pen& pen) {
                        plate(pen, 2, 2, bestWidth - 4, bestHeight - 6, {night, depth, 18, 4}, s);
                        caption(pen, "YOUR TEAM", bestWidth / 2, 74, 15, s);
                        // teams[1] has to stay the team that the loop below leaves out. If the
                        // table were reordered, the panel would show another colour and no picture
                        // would bring the green one.
                        pen.draw(ground(teams[1].colour, s), 24, 86);
                    })});
    for (auto& team : teams) {
        sheet.animation(std::string("race_") + team.name, {racer(team.colour, s)});
        // The panel has the colour of the green ones, and the others cover it.
        if (std::string_view(team.name) != "green")
            sheet.animation(std::string("race_best_") + team.name, {ground(team.colour, s)});
    }
    sheet.leaveIn(product, "rooms/" + machine.key);
    product.notes.set("round_art",
                      Value::record({{"assets", Value::record({{"leftUI", "race_course"},
                                                               {"rightUI", "race_best"},
                                                               {"red", "race_red"},
                                                               {"green", "race_green"},
                                                               {"blue", "race_blue"},
                                                               {"socialRnd_right_ui_red", "race_best_red"},
                                                               {"socialRnd_right_ui_blue", "race_best_blue"}})}}));
}

} // namespace zumo::packer
