/*
 * Paints the pictures for two bonus games, one of higher-or-lower guesses on a ladder and one with
 * a row of houses, and notes where they go. Both makers paint a still scene with a `Pen`, gather
 * further pieces in a `Sheet`, leave it in the product, and set a record under the bonus id in the
 * `bonuses` notes. That record uses the names given to the sheet, so the two have to change
 * together. Positions are in units of the scene and are scaled by `place`, while the painters get
 * the scale as an argument.
 */
#include "content/packer/Art.h"
#include "content/packer/Houses.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

// Scales all its numbers, so only lengths and positions belong here: at scale 2, {330, 688}
// becomes 660 and 1376. Times and factors go into a list as they are.
Value place(const Product& product, std::initializer_list<double> numbers) {
    auto list = Value::list();
    for (double number : numbers) list.push(number * product.scale());
    return list;
}

namespace {
const Font carved{"Vollkorn", "Black"};
const Colour parchment(0xFFF0CC);

/// What numbers are written on.
Picture card(double s) {
    constexpr double size = 232;
    const auto whole =
        drawn(size, size, s, [](Pen& p) { roundRect(p, 8, 8, size - 16, size - 18, 20), p.fill(white); });
    // A copy, because the shadow still needs the shape without the hole.
    auto rim = whole.clone();
    {
        Pen hole(rim);
        // CLEAR wipes out what is there instead of painting over it, which leaves a frame 14 units
        // wide.
        cairo_set_operator(hole, CAIRO_OPERATOR_CLEAR);
        roundRect(hole, 22, 22, size - 44, size - 46, 9), cairo_fill(hole);
    }
    return drawn(size, size, s, [&](Pen& pen) {
        pen.draw(glow(whole, Colour(0, 0, 0, 0.75), 5), 0, 4);
        // Starts at 18 where the hole starts at 22, so the parchment runs 4 units under the rim
        // and no gap can show.
        roundRect(pen, 18, 18, size - 36, size - 38, 9);
        pen.fill(radial(size / 2, size * 0.42, size * 0.75,
                        {{0, Colour(0xFFFBEA)}, {0.6, parchment}, {1, Colour(0xD8A868)}}));
        pen.draw(emboss(rim, gold, 6), 0, 0);
    });
}

/// Which way the next number goes.
Picture arrowLabel(std::string_view text, double up, double s) {
    const auto letters = label(text, 36, s);
    return drawn(letters.width() + 44, letters.height(), s, [&](Pen& pen) {
        const double y = letters.height() / 2;
        // `up` is 1 or -1. As y grows downwards, 1 puts the tip 15 above the middle and the base
        // 11 below it; -1 turns both round.
        polygon(pen, {{6, y + 11 * up}, {38, y + 11 * up}, {22, y - 15 * up}});
        pen.fillKeep(Colour(0xFFF6D8)), pen.stroke(Colour(0, 0, 0, 0.45), 2);
        pen.draw(letters, 44, 0);
    });
}

/// The rungs that right guesses climb, in whole bets; the first one lowest.
struct Ladder {
    static constexpr double x = 34, y = 30, width = 262, height = 626, first = 118;
    std::vector<std::string> values;

    // The space from `first` to 20 above the lower edge, shared out evenly: 518 units, so 74 each
    // for seven values. There must be at least one.
    double pitch() const { return (y + height - 20 - first) / static_cast<double>(values.size()); }
    // Counts from the top, since rung 0 is the lowest: of seven, rung 0 has its middle at 118 + 74
    // * 6.5 = 599 and rung 6 at 155.
    double middle(std::size_t rung) const {
        return first + pitch() * (static_cast<double>(values.size() - rung) - 0.5);
    }

    // Lit and unlit come out the same size, one pitch high, so a lit one fits exactly over the
    // unlit one that is painted into the room.
    Picture rung(std::size_t n, bool lit, double s) const {
        const double w = 226, h = pitch();
        return drawn(w, h, s, [&](Pen& pen) {
            const auto bar = drawn(w, h, s, [&](Pen& p) { roundRect(p, 5, 4, w - 10, h - 8, 12), p.fill(white); });
            if (lit)
                pen.draw(glow(bar, Colour(0xFFF0A0), 4, 1.6), 0, 0), pen.draw(emboss(bar, gold, 5), 0, 0);
            else
                pen.draw(tinted(bar, Colour(0x1A0810, 0.62)), 0, 0);
            const auto text =
                lettering(values[n] + (values[n] == "1" ? " BET" : " BETS"), carved.sized(h * 0.5), s, 6, w - 30);
            if (lit) pen.drawCentred(glow(text, Colour(1, 1, 0.85), 2, 1.5), w / 2, h / 2);
            pen.drawCentred(tinted(text, lit ? Colour(0x6A1A08) : Colour(0xFFD98A)), w / 2, h / 2);
        });
    }
};

const Plate barPlate{.top = Colour(0x7A2A1A), .bottom = Colour(0x2A0C10), .radius = 18, .rim = 5};

void caption(Pen& pen, std::string_view text, double x, double y, double s) {
    pen.drawCentred(tinted(lettering(text, fonts::narrow.sized(27), s, 4), Colour(0xFFD84A)), x, y);
}
} // namespace

std::vector<Picture> paintDigits(double size, double scale, const Material& face) {
    std::vector<Picture> all;
    // All are as high as the highest, or they would not stand on one line.
    const auto tall = lettering("0", carved.sized(size), scale, size * 0.12);
    // The order is the order of the frames: "1" comes first, "0" tenth, then the comma and the
    // "x".
    for (auto* text : {"1", "2", "3", "4", "5", "6", "7", "8", "9", "0", ",", "x"}) {
        const auto letter = lettering(text, carved.sized(size), scale, size * 0.12);
        // Where the lower edge of the letter comes, in heights of the "0". For digits the letter's
        // own height cancels out below, so their tops all stand at 0.07. The "x" ends at 1.07,
        // level with the foot of the "0", and the comma at 1.14, the very bottom of the picture.
        const double foot = *text == ',' ? 1.14 : *text == 'x' ? 1.07 : 0.07 + letter.height() / tall.height();
        // The width loses 0.12 of the size, and the drawing below moves left by half of that, so
        // both sides lose the same and the numbers stand closer.
        all.push_back(drawn(letter.width() - size * 0.12, tall.height() * 1.14, scale, [&](Pen& pen) {
            pen.draw(sign(letter, {.face = face,
                                   .bevel = size * 0.05,
                                   .outline = Colour(0x3A1200),
                                   .outlineWidth = size * 0.06,
                                   .haloRadius = size * 0.04,
                                   .drop = size * 0.03}),
                     -size * 0.06, tall.height() * foot - letter.height());
        }));
    }
    return all;
}

/// The room, the boards and the ladder are one picture; a sheet holds all that moves.
void makeHiLo(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    const auto folder = "rooms/" + machine.key;
    // The left board stands as far from the right one as the hostess walks.
    constexpr double boardY = 278, right = 954, left = right - hostessWalks;
    Ladder ladder;
    const auto& pays = bonus.server["pays"];
    for (std::size_t i = 0; i < pays.size(); ++i) ladder.values.push_back(fmt::format("{}", whole(pays[i])));

    auto room = paintScene(*bonus.place, s);
    {
        Pen pen(room);
        plate(pen, Ladder::x, Ladder::y, Ladder::width, Ladder::height, barPlate, s);
        caption(pen, "THE LADDER", Ladder::x + Ladder::width / 2, 74, s);
        // Dark rungs belong to the still picture; the lit ones go into the sheet below.
        for (std::size_t n = 0; n < ladder.values.size(); ++n)
            pen.drawCentred(ladder.rung(n, false, s), Ladder::x + Ladder::width / 2, ladder.middle(n));
        plate(pen, Ladder::x, 670, Ladder::width, 106, barPlate, s);
        caption(pen, "WON SO FAR", Ladder::x + Ladder::width / 2, 698, s);
        plate(pen, 330, 26, 690, 92, barPlate, s);
        plate(pen, 1044, 26, 202, 112, barPlate, s);
        caption(pen, "GUESSES LEFT", 1145, 52, s);
        // A post carries the board on the left; on the right the hostess does.
        const auto post = drawn(1280, 800, s, [&](Pen& p) {
            roundRect(p, left - 13, boardY + 60, 26, 330, 5), p.fill(white);
            roundRect(p, left - 74, 640, 148, 22, 6), p.fill(white);
        });
        pen.draw(glow(post, Colour(0, 0, 0, 0.6), 6), 0, 4);
        pen.draw(emboss(post, bronze, 5), 0, 0);
        // Only the left card is painted into the room. The right one is the hostess's, so there
        // the record has a place for the text and the room has no card.
        pen.drawCentred(card(s), left, boardY);
    }
    product.asset(machine.id + "_boards", folder + "/boards.jpg", "image", Priority::onDemand, room.jpeg());

    Sheet sheet(machine.id + "_hilo", Priority::onDemand);
    sheet.texture("range_lady", paintThing(bonus, 340, s));
    sheet.texture("range_card", card(s));
    sheet.animation("range", paintDigits(60, s, gold));
    std::vector<Picture> rungs;
    for (std::size_t n = 0; n < ladder.values.size(); ++n) rungs.push_back(ladder.rung(n, true, s));
    sheet.animation("pays_glow", rungs);
    sheet.animation("bns1_lower", button(290, 98, s, Colour(0x2A7AC8), arrowLabel("LOWER", -1, s)), true);
    sheet.animation("bns1_higher", button(290, 98, s, Colour(0xE0702A), arrowLabel("HIGHER", 1, s)), true);
    sheet.animation("bns1_collect", button(270, 98, s, Colour(0x2FB344), label("COLLECT", 36, s)), true);
    sheet.leaveIn(product, folder);

    auto rungPlaces = Value::list();
    // Top rung first. The test comes before the decrement, so the unsigned `n` runs from size - 1
    // down to 0 and stops without wrapping into the loop.
    for (auto n = ladder.values.size(); n-- > 0;)
        rungPlaces.push(place(product, {Ladder::x + Ladder::width / 2 - 113, ladder.middle(n) - ladder.pitch() / 2}));
    const double board = boardY - 2;
    product.notes.edit("bonuses").set(
        bonus.id,
        Value::record(
            {{"assets", Value::record({{"bg_asset_id", machine.id + "_boards"},
                                       {"popup_asset_id", fmt::format("{}_bonus_{}", machine.id, bonus.id)},
                                       {"range", "range"},
                                       {"bns1_collect", "bns1_collect"},
                                       {"bns1_lower", "bns1_lower"},
                                       {"bns1_higher", "bns1_higher"},
                                       {"pays_glow", "pays_glow"}})},
             {"scml_asset_ids", Value::record({{"lady_anim", "rig_hilo"}})},
             {"intro_formatter", ".bar.hilo.BonusGameHiloIntroPopupFormater"},
             {"summary_formatter", ".bar.hilo.BonusGameHiloSummaryPopupFormater"},
             {"coordinates",
              Value::record(
                  {{"values", Value::record({{"spriterScale", rigScale * s},
                                             {"ladyTextAnim", Value::list({1, 1, hostessArrives})},
                                             {"paysGlowXY", rungPlaces}})},
                   {"animContainer", Value::record({{"ladyAnim", place(product, {right, boardY})},
                                                    {"lower_btn", place(product, {330, 688})},
                                                    {"higher_btn", place(product, {638, 688})},
                                                    {"collect_btn", place(product, {980, 688})}})},
                   {"textContainer",
                    Value::record({{"paysWin", place(product, {Ladder::x + 14, 712, Ladder::width - 28, 54, 44})},
                                   {"boardTextLeft", place(product, {left - 90, board - 85, 180, 170, 140})},
                                   {"boardTextRight", place(product, {right - 90, board - 85, 180, 170, 140})},
                                   {"feedBack", place(product, {350, 36, 650, 72, 44})}})},
                   {"numsContainer", Value::record({{"sym_roundsLeft", place(product, {1145, 96})}})}})}}));
}

void makeHouses(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    constexpr double tall = 452, wide = tall * houseShape, foot = 752;
    auto street = paintScene(*bonus.place, s);
    {
        Pen pen(street);
        const auto title = lettering(bonus.name, carved.sized(84), s, 24, 1100);
        pen.drawCentred(sign(title, {.bevel = 5, .outlineWidth = 6}), 640, 104);
        const auto line = lettering(bonus.description, fonts::heavy.sized(30), s, 10, 1100);
        pen.drawCentred(glow(line, Colour(0x3A1200), 4, 2.2), 640, 186);
        pen.drawCentred(tinted(line, parchment), 640, 186);
    }
    Sheet sheet(machine.id + "_houses", Priority::onDemand);
    sheet.animation("houses_bg", {street});
    sheet.animation("pays_orange", paintDigits(66, s, gold));
    sheet.animation("pays_white", paintDigits(54, s, silver));

    auto art =
        Value::record({{"bg_asset_id", "houses_bg"}, {"pays_orange", "pays_orange"}, {"pays_white", "pays_white"}});
    // `corners` holds upper left corners, `middles` the points for the numbers. Both grow in the
    // loop, as `art` does, so the record has to be made after it.
    auto corners = Value::record({{"bg", place(product, {0, 0})}}), middles = Value::record();
    for (std::size_t i = 0; i < bonus.houses.size(); ++i) {
        Arguments in(*bonus.houses[i]);
        const House house(in);
        in.end();
        const auto name = fmt::format("build{}", i + 1);
        // Spaced for three: the middles come to 232, 640 and 1048, the second one right under the
        // title.
        const double middle = 640 + 408 * (static_cast<double>(i) - 1);
        sheet.animation(name, {paintHouse(house, tall, s, false), paintHouse(house, tall, s, true)});
        art.set(name, name);
        corners.set(name, place(product, {middle - wide / 2, foot - tall}));
        // Names count from 1 though `i` starts at 0. The numbers stand 34 above the top of the
        // house: 752 - 452 - 34 = 266.
        middles.set(fmt::format("build_num{}", i + 1), place(product, {middle, foot - tall - 34}));
    }
    sheet.leaveIn(product, "rooms/" + machine.key);
    product.notes.edit("bonuses").set(
        bonus.id,
        Value::record({{"assets", art},
                       {"coordinates", Value::record({{"animContainer", corners}, {"numsContainer", middles}})}}));
}

} // namespace zumo::packer
