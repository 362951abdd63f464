/*
 * Draws the side panels of one particular machine, with a clam each for gold, silver and bronze,
 * and tells the client how to put them together. Each picture goes into a sheet as an animation,
 * and a record in the product's notes names those animations and gives the places and frame
 * numbers within them. Those numbers are simply positions in the lists of pictures, so the order
 * in which the pictures are added and the arithmetic in the record must change together.
 */
#include "content/packer/Art.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
struct Kind {
    const char* name;
    Colour colour;
};
/// As the client lists them: the last is filled first.
constexpr Kind kinds[] = {{"GOLD", Colour(0xFFC21E)}, {"SILVER", Colour(0xB8C8DC)}, {"BRONZE", Colour(0xD87A3A)}};
constexpr Colour deep(0x0A3A5A), night(0x04162A), pale(0xFFF0C8);
constexpr double leftWidth = 134, leftHeight = 516, playerWidth = 120, playerHeight = 97;
// A step is 4.68 more than the height of a clam, and that is the gap between two of them.
constexpr double rightWidth = 139, clamWidth = 118.56, clamHeight = 138.32, clamStep = 143, clockHeight = 46;
constexpr double barWidth = 104, barHeight = 14;

/// Golden, and nothing in it: what it frames is seen through it.
void frame(Pen& pen, double x, double y, double w, double h, double s) {
    // The picture starts at the pen's own origin and reaches 6 units past the frame, so the same
    // coordinates hold in both and there is room at the right and below for the shadow.
    const auto rim = drawn(x + w + 6, y + h + 6, s, [&](Pen& p) {
        roundRect(p, x, y, w, h, 16), p.fill(white);
        // Cuts the middle out of the white shape, leaving a ring 5 units wide. The inner corners
        // have a radius of 11, the outer 16 less the ring, so its width stays even around them.
        // The operator is set on this inner pen only, so later drawing on the panel is not
        // affected.
        cairo_set_operator(p, CAIRO_OPERATOR_CLEAR);
        roundRect(p, x + 5, y + 5, w - 10, h - 10, 11), cairo_fill(p);
    });
    pen.draw(glow(rim, Colour(0, 0, 0, 0.6), 3), 0, 1);
    pen.draw(emboss(rim, gold, 3), 0, 0);
}

Picture player(double s) {
    return drawn(playerWidth, playerHeight, s, [&](Pen& pen) {
        roundRect(pen, 0, 0, playerWidth, playerHeight - 1, 10);
        pen.fill(linear(0, 0, 0, playerHeight, {{0, deep}, {1, night}}));
        roundRect(pen, 32, 21, 56, 56, 8), pen.fill(pale.alpha(0.35));
    });
}

Picture clamGround(const Kind& kind, bool isOpen, double s) {
    return drawn(clamWidth, clamHeight, s, [&](Pen& pen) {
        roundRect(pen, 0, 0, clamWidth, clamHeight, 10);
        pen.fill(linear(0, 0, 0, clamHeight, {{0, deep.mix(kind.colour, 0.25)}, {1, night}}));
        // Half of the burst's 110 is taken off to centre it, and it goes under the clam.
        if (isOpen) pen.draw(burst(110, s, kind.colour.lighter(0.4), 14), clamWidth / 2 - 55, 0, 0.7);
        pen.drawCentred(paintClam(kind.colour, s, isOpen).resized(66, 66), clamWidth / 2, 55);
    });
}

Picture bar(const Colour& colour, bool isFull, double s) {
    return drawn(barWidth, barHeight, s, [&](Pen& pen) {
        // Full and empty bars are made from one shape, so a full one laid over the empty one
        // covers it exactly, at whatever length it is clipped.
        const auto shape =
            drawn(barWidth, barHeight, s, [](Pen& p) { roundRect(p, 0, 0, barWidth, barHeight, 7), p.fill(white); });
        if (isFull)
            pen.draw(emboss(shape, candy(colour), 4), 0, 0);
        else
            pen.draw(tinted(shape, Colour(0, 0, 0, 0.55)), 0, 0);
    });
}

Picture title(const Kind& kind, double s) {
    return drawn(clamWidth, 22, s, [&](Pen& pen) {
        pen.drawCentred(tinted(lettering(kind.name, fonts::heavy.sized(16), s, 3), kind.colour.lighter(0.35)),
                        clamWidth / 2, 11);
    });
}

/// Settings tell places as texts, in the units of their layout.
std::string at(double s, std::initializer_list<double> numbers) {
    // Multiplies by the scale and keeps one decimal: 9 and 6 at a scale of 1.5 become "13.5,9.0".
    std::string told;
    for (double number : numbers) told += fmt::format("{}{:.1f}", told.empty() ? "" : ",", number * s);
    return told;
}
} // namespace

void makeClams(Product& product, const Machine& machine) {
    // The art is tied to this one identifier; for other machines neither the sheet nor the note is
    // made.
    if (machine.identifier != "ext_sd_5") return;
    const double s = product.scale();
    Sheet sheet(machine.id + "_clams", Priority::onDemand);
    sheet.animation("clams_left", {drawn(leftWidth, leftHeight, s,
                                         [&](Pen& pen) { frame(pen, 1, 4, leftWidth - 6, leftHeight - 8, s); })});
    sheet.animation("clams_player", {player(s)});
    // The clock stands above the bar.
    const double height = clockHeight + 3 * clamStep + 10;
    // The height is 46 for the clock, 3 steps of 143 and 10 for the frame, 485 in all. The frame
    // begins below the clock, and the negative y takes back just that distance.
    sheet.animation("clams_right",
                    {drawn(rightWidth, height, s,
                           [&](Pen& pen) {
                               plate(pen, 22, 2, 112, clockHeight, {deep, night, 14, 4}, s);
                               frame(pen, 3, clockHeight, rightWidth - 8, height - clockHeight - 5, s);
                           })},
                    false, Value::record({{"y", -clockHeight}}));
    // The empty bar comes first, at frame 0, which is why the full bars are numbered from 1.
    std::vector<Picture> grounds, titles, bars{bar(white, false, s)};
    auto slots = Value::list();
    // The index links the pictures to the record. For SILVER it is 1: grounds 2 and 3, title 1,
    // bar 2, and a place 6 + 143 = 149 units down.
    for (int i = 0; auto& kind : kinds) {
        // Open before closed, so the active frames are the even ones.
        for (bool isOpen : {true, false}) grounds.push_back(clamGround(kind, isOpen, s));
        titles.push_back(title(kind, s));
        bars.push_back(bar(kind.colour, true, s));
        slots.push(Value::record(
            {{"pos", at(s, {9, 6 + clamStep * i})},
             {"active", 2 * i},
             {"inactive", 2 * i + 1},
             {"title", Value::record({{"frame", i}, {"pos", at(s, {0, 3})}})},
             {"progress",
              Value::record(
                  {{"pos", at(s, {7, 117})}, {"frame", i + 1}, {"clip", at(s, {0, 0, barWidth, barHeight})}})},
             {"winnings", Value::record({{"dimension", at(s, {4, 90, clamWidth - 8, 24})}, {"size", 19 * s}})}}));
        // Raised only after the record has used it, as the loop over the kinds does not count by
        // itself.
        ++i;
    }
    // Added whole and in the order they were filled, since the slots refer to them by position.
    sheet.animation("clams_grounds", grounds);
    sheet.animation("clams_titles", titles);
    sheet.animation("clams_bars", bars);
    const auto digits = paintDigits(62, s, gold);
    sheet.animation("clams_digits", digits);
    sheet.animation("clams_colon", {drawn(14, 24, s, [](Pen& pen) {
                        for (double y : {7.0, 17.0}) circle(pen, 7, y, 2.8), pen.fill(pale);
                    })});
    sheet.leaveIn(product, "rooms/" + machine.key);
    // The values on the right repeat the animation names given to the sheet above, so renaming one
    // means renaming both.
    product.notes.set(
        "round_art",
        Value::record({{"assets", Value::record({{"left_bg", "clams_left"},
                                                 {"left_slot_bg", "clams_player"},
                                                 {"right_bg", "clams_right"},
                                                 {"right_slots", "clams_grounds"},
                                                 {"right_titles", "clams_titles"},
                                                 {"progress_bars", "clams_bars"}})},
                       {"animations", Value::record({{"text_num", "clams_digits"}, {"text_colon", "clams_colon"}})},
                       {"right_slots", slots}}));
}

} // namespace zumo::packer
