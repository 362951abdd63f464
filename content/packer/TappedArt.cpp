/*
 * Builds two rigs of animations for symbols that the player taps, and paints the textures these
 * rigs move. An animation is a list of parts, each pairing a number from the enum with a function
 * from time, 0 to 1, to a Pose. The number picks a name from the list given to rig(), and
 * makeTapped paints textures under the same names, so enum, lists and textures have to agree.
 * tappedRigs needs no machine, while makeTapped does nothing for a machine without a knocking or
 * firing symbol.
 */
#include "content/packer/Rigs.h"
#include "content/packer/Scenery.h"
#include "content/packer/SymbolArt.h"
#include "content/packer/paint/Widgets.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr std::string_view folder = "tapped/";
constexpr double pi = std::numbers::pi, middle = Pose::middle;
// Positions in the name lists that knock() and fire() give to rig(), so the order here is the
// order there. From firstPrize, 5, the two rigs differ: knock() has its prizes there, fire() its
// paper, tubes, light and cloud.
enum : int { symbol, beams, glints, hand, ring, firstPrize };

/// Springs up, a little beyond its size.
double spring(double t) { return t <= 0 ? 0 : 1 - std::exp(-6 * t) * std::cos(t * 11); }

/// Turns by whole beams, so that nobody sees where it begins again.
Part halo(double strength, int beamCount = 14) {
    // One run turns by two beams: with 14 of them 2 * 360 / 14, about 51.4 degrees. beamCount has
    // to match the 14 that makeTapped gives to burst(), or the loop would jump.
    return {beams, [=](double t) {
                const double size = 1 + 0.08 * waves(t, 2);
                return Pose{middle, middle, 2 * 360.0 / beamCount * t, size, size, strength};
            }};
}
void addGlints(std::vector<Part>& parts) {
    for (int i = 0; i < 4; ++i)
        parts.push_back({glints, [i](double t) {
                             // Two twinkles in a run. The sine is 0 at both ends of a twinkle, so
                             // a glint has no size at the moment its phase falls from 1 back to 0.
                             // The 0.27 keeps the four out of step: at t = 0 the second one is
                             // already at about 0.75 of its size.
                             const double size = std::sin(std::fmod(t * 2 + i * 0.27, 1.0) * pi);
                             const double places[4][2] = {{36, 34}, {128, 46}, {50, 126}, {122, 120}};
                             return Pose{places[i][0], places[i][1], t * 180, size, size, size};
                         }});
}

/// A hand shows what to do: it taps the symbol, which gives way under it, and light goes out from there.
std::vector<Part> waiting(double strength, const std::function<Pose(double)>& moves) {
    // The symbol, the ring and the hand are all timed from touch, and the ring spreads from the
    // tip's place.
    constexpr double touch = 0.3, tipX = 78, tipY = 66;
    // How firmly the hand presses, from 0 to 1. It begins at t = 0.08, is over at 0.52, and is 0
    // at both ends of the run, so the loop closes. The cosine reaches 1.6 and is cut at 1, which
    // holds the full press from about 0.21 to 0.39.
    const auto pressed = [](double t) {
        const double far = std::min(1.0, std::abs(t - touch) / 0.22);
        return std::min(1.0, 0.8 + 0.8 * std::cos(far * pi));
    };
    std::vector<Part> parts{halo(strength), {symbol, [=](double t) {
                                                 auto pose = moves(t);
                                                 // Scales the pose that moves() gave instead of
                                                 // replacing it, so knocking or trembling goes on
                                                 // under the finger. At full press the symbol has
                                                 // 0.86 of its size.
                                                 const double size = 1 - 0.14 * pressed(t);
                                                 pose.wide *= size, pose.tall *= size;
                                                 return pose;
                                             }}};
    addGlints(parts);
    parts.push_back({ring, [=](double t) {
                         // The ring grows from 0.2 to 1.3 between t = 0.3 and 0.75, fast at first
                         // because of the root.
                         const double u = std::clamp((t - touch) / 0.45, 0.0, 1.0), size = 0.2 + 1.1 * std::sqrt(u);
                         // Before the touch u is 0, where the fading formula would give its
                         // strongest light; the test keeps the ring hidden until then.
                         return Pose{tipX, tipY, 0, size, size, u > 0 ? 1.4 * (1 - u) : 0};
                     }});
    parts.push_back({hand, [=](double t) {
                         const double away = 1 - pressed(t), size = 1 + 0.1 * away;
                         // The picture is placed by its middle, so 28 and 22 lead from there to
                         // the fingertip. Pressing, the hand is at (106, 88); at rest it waits at
                         // (120, 94), a tenth larger and turned by 6 degrees.
                         return Pose{tipX + 28 + 14 * away, tipY + 22 + 6 * away, -45 + 6 * away, size, size};
                     }});
    return parts;
}

/// The symbol turns like a door, and what was behind it springs out.
RigAnimation reveal(const char* name, int prize) {
    // Three steps that overlap: the prize shows from t = 0.22, while the symbol still has about a
    // quarter of its width, and at 0.3 the symbol vanishes and the beams start.
    std::vector<Part> parts{{beams,
                             [](double t) {
                                 // spring() peaks near 1.21 when its argument is 0.24, so the
                                 // beams reach about 1.5 before they settle at 1.25.
                                 const double size = 1.25 * spring((t - 0.3) * 1.4);
                                 return Pose{middle, middle, 60 * t, size, size, t < 0.3 ? 0.0 : 0.9};
                             }},
                            {symbol,
                             [](double t) {
                                 const double open = std::clamp(t / 0.3, 0.0, 1.0);
                                 return Pose{middle - 60 * open,       middle,          0,
                                             std::max(0.02, 1 - open), 1 + 0.08 * open, open < 1 ? 1.0 : 0.0};
                             }},
                            {prize, [](double t) {
                                 // spring() is 0 until its start; the lower bound keeps the scale
                                 // from ever being 0.
                                 const double size = std::max(0.02, spring((t - 0.22) * 1.5));
                                 return Pose{middle, middle, 8 * std::sin(t * 20) * (1 - t),
                                             size,   size,   t < 0.22 ? 0.0 : 1.0};
                             }}};
    scatter(parts, glints, 10, 110, 20, 0.3);
    return {name, 1080, parts};
}

/// Somebody knocks from inside.
Pose knocking(double t) {
    // Knocks in the first and third quarter of a run and rests in the others. Each bout is three
    // whole shakes, sin from 0 to 6 pi, so it starts and ends at the middle without a jerk.
    const double knock = std::fmod(t * 2, 1.0) < 0.5 ? std::sin(t * 24 * pi) : 0;
    return {middle + 2.5 * knock, middle, 4 * knock, 1.03 + 0.05 * waves(t, 2), 1.03 + 0.05 * waves(t, 2)};
}

// The last three names are the ones prizeOf() returns. The TST and MOB animations share these
// pictures under different names: FFS shows SG, and FM shows WW.
Value knock() {
    const std::vector<Part> empty{{symbol, [](double t) {
                                       // Ends at 0.88 of the size and 0.55 of the strength, and
                                       // the wobble has died away by then.
                                       const double size = 1 + 0.08 * std::sin(t * pi) - 0.12 * t;
                                       return Pose{middle, middle, 6 * std::sin(t * 6 * pi) * (1 - t),
                                                   size,   size,   1 - 0.45 * t};
                                   }}};
    return rig({"symbol", "beams", "glint", "hand", "ring", "SG", "MM", "WW"},
               {{"TST_sym_bonus", 660, empty},
                {"TST_sym_bonus_pickMe_loop", 1200, waiting(0.9, knocking), 40},
                reveal("TST_sym_bonus_SG", firstPrize),
                reveal("TST_sym_bonus_MM", firstPrize + 1),
                reveal("TST_sym_bonus_WW", firstPrize + 2),
                reveal("MOB_Sym_Bonus_FFS", firstPrize),
                reveal("MOB_Sym_Bonus_MM", firstPrize + 1),
                reveal("MOB_Sym_Bonus_FM", firstPrize + 2)});
}

/// A cannon that waits for its match, fires confetti, or stays cold; and what amounts are written on.
Value fire() {
    // These go on from firstPrize, in the order of the names given to rig() below; the numbers
    // overlap those of knock(), which has a list of its own.
    enum : int { paper = firstPrize, tube, light, cloud };
    const auto trembling = [](double t) {
        // Ten whole shakes and one whole sway in a run, so both are back at the middle when the
        // loop begins again.
        return Pose{middle + 1.6 * std::sin(t * 20 * pi), middle, 5 * std::sin(t * 2 * pi), 1.05, 1.05};
    };
    std::vector<Part> bang{{symbol,
                            [](double t) {
                                // Strongest at about t = 0.05 with 0.68: the cannon is then some
                                // 18 units lower, a fifth wider and a fifth flatter, and swings
                                // back from there.
                                const double recoil = std::exp(-7 * t) * std::sin(t * 26);
                                return Pose{middle, middle + 26 * recoil, 0, 1 + 0.3 * recoil, 1 - 0.3 * recoil};
                            }},
                           {light, [](double t) {
                                const double size = 0.5 + 1.5 * std::min(1.0, t * 5);
                                // Full until t = 0.03 and gone by 0.37, while the flash has its
                                // whole size at 0.2.
                                return Pose{middle, middle - 20, 0, size, size, std::clamp(1.1 - t * 3, 0.0, 1.0)};
                            }}};
    scatter(bang, paper, 16, 170, 110);
    scatter(bang, tube, 12, 150, 130, 0.04);
    const std::vector<Part> cold{{symbol, [](double) { return Pose{middle, middle, 0, 0.9, 0.9, 0.5}; }}};
    const std::vector<Part> told{{symbol, [](double) { return Pose{middle, middle, 0, 0.95, 0.95, 0.45}; }},
                                 {cloud, [](double) { return Pose{}; }}};
    return rig({"symbol", "beams", "glint", "hand", "ring", "paper", "tube", "light", "cloud"},
               {{"CoC_quickpay_pickme", 1200, waiting(0.8, trembling), 40},
                {"CoC_quickpay_explosion", 960, bang},
                {"CoC_quickpay_notpicked", 120, cold},
                {"CoC_quickpay_transition", 120, told}});
}

/// What a bonus game's prize is called in the rig.
const char* prizeOf(const Bonus& bonus) {
    // Games other than these two count as SG. The result is also the texture's name in makeTapped,
    // so a new prize needs a place in the list of knock() and an animation there.
    const auto game = bonus.server["game"].asText();
    return game == "tile-match" ? "MM" : game == "coins" ? "WW" : "SG";
}
} // namespace

// The keys are the words a theme gives as a symbol's moves; rigFolder() tests for the same two.
std::vector<std::pair<std::string, Value>> tappedRigs() { return {{"knock", knock()}, {"fire", fire()}}; }

// Empty for a symbol without a rig of this kind, which is how makeTapped tells them apart.
std::string rigFolder(const Symbol& symbol) {
    return symbol.moves == "knock" || symbol.moves == "fire" ? std::string(folder) : "";
}

void makeTapped(Product& product, const Machine& machine) {
    const auto tapped = std::ranges::find_if(machine.symbols, [](auto& symbol) { return !rigFolder(symbol).empty(); });
    // Nothing below is made for such a machine, neither the digits nor the glow around a wild.
    if (tapped == machine.symbols.end()) return;
    const double s = product.scale(), cell = Pose::cell;
    Sheet sheet(machine.id + "_tapped", Priority::onDemand);
    const auto texture = [&](const char* name, const Picture& picture) {
        sheet.texture(std::string(folder) + name, picture);
    };
    texture("symbol", paintSymbol(*tapped, cell, s));
    texture("beams", burst(cell * 1.2, s, Colour(0xFFE9A0), 14));
    texture("glint", drawn(44, 44, s, [](Pen& pen) { glint(pen, 22, 22, 21, 0.1), pen.fill(white); }));
    const auto finger = rounded(emoji("👆", 70, s, 8), 9, 0.5);
    texture("hand", drawn(finger.width(), finger.height(), s, [&](Pen& pen) {
                pen.draw(glow(finger, Colour(0x3A1200), 2.5, 4), 0, 0);
                pen.draw(finger, 0, 0);
            }));
    // The stroke reaches 56 from the middle, 65, which leaves 9 units on each side for the glow.
    const auto circled = drawn(130, 130, s, [](Pen& pen) { circle(pen, 65, 65, 52), pen.stroke(white, 8); });
    texture("ring", drawn(130, 130, s, [&](Pen& pen) {
                pen.draw(glow(circled, Colour(0xFFD030), 7, 3), 0, 0);
                pen.draw(circled, 0, 0);
            }));
    if (tapped->moves == "fire") {
        // Two units on each side leave room for the outline. Corners are a third of the shorter
        // side: 3 for the tube of 22 by 9.
        const auto scrap = [&](const char* name, double w, double h, const Colour& colour) {
            texture(name, drawn(w + 4, h + 4, s, [&](Pen& pen) {
                        roundRect(pen, 2, 2, w, h, std::min(w, h) / 3);
                        // Keeps the path, which the stroke then follows.
                        pen.fillKeep(
                            linear(0, 0, w, h, {{0, colour.lighter(0.5)}, {0.5, colour}, {1, colour.darker(0.3)}}));
                        pen.stroke(Colour(0, 0, 0, 0.3), 1);
                    }));
        };
        scrap("paper", 13, 13, Colour(0xFFC81E)), scrap("tube", 22, 9, Colour(0xF0408A));
        texture("light", drawn(cell, cell, s, [&](Pen& pen) {
                    pen.cover(radial(cell / 2, cell / 2, cell / 2,
                                     {{0, white}, {0.3, Colour(1, 0.95, 0.6, 0.9)}, {1, Colour(1, 0.6, 0.1, 0)}}));
                }));
        texture("cloud", drawn(cell, cell, s, [&](Pen& pen) {
                    plate(pen, 6, 50, cell - 12, 66,
                          {.top = Colour(0x7A1A50), .bottom = Colour(0x2A0A30), .radius = 24}, s);
                }));
    }
    // Bonuses without a "reveal" line get no picture here.
    for (auto& bonus : machine.bonuses)
        if (auto* reveal = bonus.line->find("reveal")) texture(prizeOf(bonus), paintFace(*reveal, cell, s));
    const auto* digits = machine.identifier == "ext_mob" ? "MOB_FM" : "tstWWNum";
    sheet.animation(digits, paintDigits(62, s, gold));

    // Around a symbol that stays.
    const double margin = 14;
    if (auto* wild = machine.symbol(Symbol::Type::wild))
        sheet.animation("sticky_wild_glow", {drawn(cell + 2 * margin, cell + 2 * margin, s, [&](Pen& pen) {
                            // The margin of 14 on each side lets the glow spill over the cell,
                            // while the ring itself runs just inside the cell's edge. Its colour
                            // comes from the wild's own look.
                            const auto ring = drawn(cell + 2 * margin, cell + 2 * margin, s, [&](Pen& p) {
                                roundRect(p, margin + 2, margin + 2, cell - 4, cell - 4, 18), p.stroke(white, 5);
                            });
                            Arguments look(*wild->look, 2);
                            pen.draw(glow(ring, look.colour().lighter(0.2), 9, 2.4), 0, 0);
                            pen.draw(tinted(ring, Colour(0xFFFFE0)), 0, 0);
                        })});
    product.notes.edit("params").set(digits, digits);
    product.notes.edit("params").set("sticky_wild_glow", "sticky_wild_glow");
    // Comes last, when all textures and animations are on the sheet.
    sheet.leaveIn(product, "rooms/" + machine.key);
}

} // namespace zumo::packer
