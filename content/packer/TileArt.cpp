/*
 * Builds the board of a bonus game with tiles to turn and a ladder beside them, as one SVG with
 * its movements written into attributes. makeTiles checks the theme, paints the pictures into a
 * map and then writes the SVG, which refers to them by their keys; finishTimeline gets both, and
 * the result becomes an asset of the product. Positions are in units of the 1280 by 800 view box,
 * whatever the product's scale.
 */
#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/Timeline.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr int columns = 6;
// Tiles stand 8 units apart. The six columns are at 356 to 1146, with their middle at 751, below
// the title at 750.
constexpr double pitch = 158, side = 150, left = 356, top = 196;
constexpr double ladderX = 142, ladderFoot = 590, rungPitch = 46;
constexpr std::size_t firstRung = 2; ///< the turn that reaches it, from 0

/// The cover turns away, and the face turns up.
std::string tile(std::size_t faces) {
    // The cover is gone at frame 8, the same frame in which the card appears, still only 0.02
    // wide, to open by frame 18. The two are thus never seen together.
    auto svg =
        std::string(R"svg(<g id="tile"><g data-move="1; 7 scaleX=0.02 in; 8 alpha=0 jump">)svg") + painted("cover") +
        R"svg(</g><g data-name="monster_tile_mc" data-move="1 scaleX=0.02 alpha=0; 7; 8 alpha=1 jump; 18 scaleX=1 back">)svg" +
        painted("card");
    // Each tile carries all the faces, every one on a frame of its own. Faces count from 0 and
    // frames from 1: anim0_mc is on frame 1.
    for (std::size_t face = 0; face < faces; ++face)
        svg +=
            fmt::format(
                R"svg(<g data-name="anim{}_mc" data-frame="{}"><g data-move="1; 8 scale=1.2 smooth; 15 scale=1 smooth; 22 scale=1.14 smooth; 29 scale=1 smooth">)svg",
                face, face + 1) +
            painted(fmt::format("face{}", face)) + "</g></g>";
    return svg + "</g></g>";
}

// Has the same outline as the cover in makeTiles, so that a turning tile keeps its shape.
Picture card(double s, const Colour& colour) {
    return drawn(side, side, s, [&](Pen& pen) {
        plate(pen, 3, 2, side - 6, side - 8,
              {.top = colour.lighter(0.75), .bottom = colour.lighter(0.25), .radius = 18}, s);
    });
}
} // namespace

void makeTiles(Product& product, const Machine& machine, const Bonus& bonus, const fs::path& content) {
    // One face for each value, in the same order as the theme gives them. The check comes first,
    // because the thing is used right below.
    const auto faces = bonus.line->all("face");
    if (!bonus.place || !bonus.thing || faces.size() != bonus.server["values"].size())
        bonus.line->fail(
            "this game wants a \"place\", a \"thing\" on its tiles, and a \"face\" for each of its values");
    const double s = product.scale();
    Arguments thing(*bonus.thing, 2); // its colour is that of all tiles
    const auto colour = thing.colour();
    // The keys are the names that tile() gives to painted(); a new one has to be added in both
    // places.
    Pictures pictures{{"card", card(s, colour)},
                      {"cover", drawn(side, side, s, [&](Pen& pen) {
                           plate(pen, 3, 2, side - 6, side - 8,
                                 {.top = colour.darker(0.35), .bottom = colour.darker(0.7), .radius = 18}, s);
                           pen.drawCentred(paintThing(bonus, side * 0.86, s), side / 2, side / 2 - 2);
                       })}};
    for (std::size_t i = 0; i < faces.size(); ++i)
        pictures[fmt::format("face{}", i)] = paintFace(*faces[i], side * 0.84, s);

    // Three tiles for each face, of which at most 2 * faces can be turned without three alike. The
    // rungs stand for the turns from firstRung to there: 6 faces give 18 tiles in three rows and
    // 10 rungs, from y = 590 up to 176.
    const auto tiles = 3 * faces.size(), rungs = 2 * faces.size() - firstRung;
    const auto& ladder = bonus.server["ladder"];
    auto svg = std::string(R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1280 800"><defs>)svg") +
               tile(faces.size()) + "</defs><g data-name=\"board\">";
    svg += fmt::format(R"svg(<paint what="title 58 {}" x="750" y="60"/>)svg", bonus.name);
    svg += R"svg(<paint what="plate 236 730" x="142" y="405"/>)svg" +
           words("", ladderX, 74, 26, "#ffd84a", "EACH PICK") + words("", ladderX, 104, 26, "#ffd84a", "MOVES YOU UP");
    for (std::size_t rung = 0; rung < rungs; ++rung) {
        // The lowest rung shows ladder[2]. Where the ladder is shorter than the rungs, the upper
        // ones repeat its last entry.
        const auto bets = whole(ladder[std::min(rung + firstRung, ladder.size() - 1)]);
        // A step of 2 with 20 paylines reads +40.
        const auto label = fmt::format("+{}", bets * std::ssize(paylines())); // in bets per line, as the tiles
        const double y = ladderFoot - rungPitch * static_cast<double>(rung);
        const auto bar = [&](std::string_view fill) {
            return fmt::format(R"svg(<rect x="{}" y="{}" width="180" height="38" rx="12" fill="{}"/>)svg", ladderX - 90,
                               y - 19, fill);
        };
        svg += bar("#12041f") + words("", ladderX, y + 1, 26, "#b89ad8", label);
        // The lit rung lies exactly over the dark one in a clip of its own, so the dark one shows
        // whenever the clip is hidden.
        svg += fmt::format(R"svg(<g data-name="highlite{}_mc">)svg", rung) + bar("#ffb81e") +
               words("", ladderX, y + 1, 28, "#5a1400", label) + "</g>";
    }
    // The tile is defined once, and each use gets its own name. Rows fill from the left: tile 7 is
    // the second of the second row, at (514, 354).
    for (std::size_t i = 0; i < tiles; ++i)
        svg += fmt::format(R"svg(<use href="#tile" data-name="tile{}_mc" x="{}" y="{}"/>)svg", i,
                           left + pitch * static_cast<double>(i % columns),
                           top + pitch * static_cast<double>(i / columns));

    // The sum of the ladder flies to what the tiles have brought.
    svg += R"svg(<paint what="plate 560 108" x="750" y="694"/>)svg" +
           words("", 750, 664, 22, "#ffd84a", "FOUND SO FAR, TIMES YOUR BET PER LINE") +
           words(R"(data-name="bonusWin_txt" data-width="480" data-fit="true")", 750, 706, 58, "#ffffff", "0");
    // Starts under the ladder at (142, 700) and moves 560 to the right, to 702, close to the sum
    // at 750, where it fades by frame 20.
    svg +=
        R"svg(<g data-name="ladderBonus" transform="translate(142 700)"><g data-name="clip" data-move="1; 4 scale=1.3 smooth; 18 x=560 scale=0.7 smooth; 20 alpha=0">)svg" +
        words(R"(data-name="bonusWin" data-width="190" data-fit="true")", 0, 0, 50, "#ffe04a", "0") + "</g></g>";
    // Grows until frame 12, holds until 44, and swells and fades by 52.
    svg +=
        R"svg(<g data-name="tileWinAnim_mc" transform="translate(750 360)"><g data-move="1 scale=0.1; 12 scale=1 back; 44; 52 scale=1.3 alpha=0"><paint what="burst 620 #ffe070"/><paint what="title 80 THREE OF A KIND!"/></g></g>)svg";
    svg += "</g></svg>";

    // The same id names the asset and stands in the notes on this bonus, so both have to use this
    // one string.
    const auto id = fmt::format("{}_board_{}", machine.id, bonus.id);
    product.asset(id, fmt::format("rooms/{}/board_{}.svg", machine.key, bonus.id), "swf", Priority::onDemand,
                  bytesOf(resized(finishTimeline(svg, "the tiles of " + machine.name, content, s, pictures), s)));
    product.notes.edit("bonuses").set(
        bonus.id,
        Value::record({{"bonus_game_asset_id", id}, {"summary_formatter", bonus.view + "SummaryPopupFormater"}}));
}

} // namespace zumo::packer
