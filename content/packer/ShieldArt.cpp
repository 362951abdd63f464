/*
 * Paints the column of collected symbols that stands beside the reels of machines with the
 * "shields" rule, and leaves it as one sheet of animations. The collected symbol is painted once,
 * and its empty and lit states are derived from that picture, so all three fit over each other.
 */
#include "content/packer/Art.h"
#include "content/packer/FrameArt.h"
#include "content/packer/SymbolArt.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double panelWidth = 176, panelHeight = 558;
// The places are at 139, 228, 317, 406 and 495. The step is one more than the size of 88 in
// makeShields, so that neighbours don't overlap.
constexpr double first = 139, step = 89; ///< where the places of the column are
constexpr int places = 5;

/// Behind the jackpot and the five places below it.
Picture panel(const Frame& frame, double s) {
    // What is drawn later covers what came before, so the back plate has to be first.
    return drawn(panelWidth, panelHeight, s, [&](Pen& pen) {
        const Plate back{.top = frame.glass.darker(0.1).alpha(0.92),
                         .bottom = frame.glass.darker(0.75).alpha(0.95),
                         .radius = 24,
                         .rim = 5,
                         .metal = frame.metal};
        plate(pen, 2, 2, panelWidth - 4, panelHeight - 6, back, s);
        pen.drawCentred(tinted(lettering("JACKPOT", fonts::narrow.sized(30), s, 4), Colour(0xFFD84A)), panelWidth / 2,
                        22);
        plate(pen, 7, 36, panelWidth - 14, 54, {.radius = 12, .rim = 3, .metal = frame.metal}, s);
        // A string holds the places together.
        cairo_move_to(pen, panelWidth / 2, first), cairo_line_to(pen, panelWidth / 2, first + step * (places - 1));
        pen.stroke(Colour(0, 0, 0, 0.4), 10);
    });
}
} // namespace

void makeShields(Product& product, const Machine& machine) {
    if (machine.rules["name"].asText() != "shields") return;
    const double s = product.scale(), size = 88;
    const Frame frame(*machine.theme);
    const auto collected = std::ranges::find(machine.symbols, machine.rules["collects"].asText(), &Symbol::name);
    // Has to be checked before the iterator is dereferenced below.
    if (collected == machine.symbols.end()) machine.theme->one("rules").fail("what it collects is no symbol");
    const auto shield = paintSymbol(*collected, size, s);
    // A dark disc with a faint tinted shape of the symbol shows what belongs here.
    const auto empty = drawn(size, size, s, [&](Pen& pen) {
        circle(pen, size / 2, size / 2, size * 0.42);
        pen.fillKeep(Colour(0, 0, 0, 0.45)), pen.stroke(frame.glass.lighter(0.4).alpha(0.6), 3);
        pen.draw(tinted(shield, frame.glass.lighter(0.35)), 0, 0, 0.28);
    });
    // ATOP lays the white only over what is already painted, so the corners stay transparent.
    const auto lit = drawn(size, size, s, [&](Pen& pen) {
        pen.draw(glow(shield, Colour(0xFFF2A0), 5, 2.2), 0, 0);
        pen.draw(shield, 0, 0);
        pen.draw(tinted(shield, white), 0, 0, 0.35, CAIRO_OPERATOR_ATOP);
    });

    Sheet sheet(machine.id + "_shields", Priority::onDemand);
    // This machine's client code asks for the same pictures by other names.
    const bool isFog = machine.identifier == "ext_gm_15";
    const auto digits = paintDigits(56, s, gold);
    // The accumulator's frames are in the order empty, collected, lit. The last picture of the
    // digits is split off as an animation of its own, ending in _x.
    for (auto& [name, frames] : std::map<std::string, std::vector<Picture>>{
             {"shield_panel", {panel(frame, s)}},
             {isFog ? "bonus_accumulator" : "bonus_shield_accumulator", {empty, shield, lit}},
             {isFog ? "dollarNum" : "shieldNum", {digits.begin(), digits.end() - 1}},
             {isFog ? "dollarNum_x" : "shieldNum_x", {digits.back()}}}) {
        sheet.animation(name, frames);
        product.notes.edit("params").set(name, name);
    }
    sheet.leaveIn(product, "rooms/" + machine.key);
}

} // namespace zumo::packer
