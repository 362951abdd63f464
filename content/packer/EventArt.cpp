/*
 * Paints the lobby's offer buttons, the boxes beside the machines and the social bar, and builds
 * the small animations that move some of them. Control enters at makeEvents, which fills two
 * sheets and then calls makeSeasons and makeSocialBar, which fill theirs. An animation has two
 * halves: its pictures go into a sheet by name, and a rig listing those names goes out as a JSON
 * asset, whose id is noted under "params". So a picture must have the same name in the sheet and
 * in the rig, and a Part finds it by its place in the rig's list.
 */
#include "content/packer/Rigs.h"
#include "content/packer/paint/Icons.h"
#include "content/packer/paint/Widgets.h"
#include "runtime/core/Json.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
// The painted plate and the rig in eventButton both measure by these, so the plate's centre stays
// at (98, 31).
constexpr double eventWidth = 196, eventHeight = 62;

// The label may take the width less 26, so an offer 108 wide leaves 82 for its text. The result is
// a list of faces, as an animation takes it.
std::vector<Picture> offer(double width, double scale, const Colour& colour, std::string_view text) {
    return button(width, eventHeight, scale, colour, label(text, 25, scale, width - 26), 17);
}

// The edge of the square behind a challenge's sign. The tiles from fill are 8 smaller, 38 by 38,
// so one centred on the square leaves a rim of 4 in view.
constexpr double side = 46;
Picture fill(double scale, const Colour& colour, std::string_view sign = "") {
    return drawn(side - 8, side - 8, scale, [&](Pen& pen) {
        roundRect(pen, 1, 1, side - 10, side - 10, 8);
        pen.fill(linear(0, 0, 0, side, {{0, colour.lighter(0.25)}, {1, colour.darker(0.2)}}));
        // side / 2 - 4 is 19, the middle of the 38 wide tile. Without a sign the tile stays plain.
        if (!sign.empty()) pen.drawCentred(emoji(sign, 26, scale, 1.4), side / 2 - 4, side / 2 - 4);
    });
}

constexpr double pi = std::numbers::pi;
// These sizes serve the painting and the rigs alike: seasonRigs puts a meter at half its size,
// (84, 29). Changing one here moves both together.
constexpr double meterWidth = 168, meterHeight = 58, boxWidth = 176, boxHeight = 98;
constexpr double digitWidth = 23, digitHeight = 38;

const Plate ruby{Colour(0xD82A55), Colour(0x5A0A2A), 16, 4}, emerald{Colour(0x1E9A4E), Colour(0x06351E), 16, 4};

// The plate leaves 2 clear at the left, the right and the top, and 4 at the bottom.
Picture field(double width, double height, const Plate& style, double scale) {
    return drawn(width, height, scale, [&](Pen& pen) { plate(pen, 2, 2, width - 4, height - 6, style, scale); });
}

/// A cushion of glass with a light on it.
Picture glassHeart(double size, double scale) {
    // The heart takes 0.86 of the square, which leaves a margin for the glow. Glow and relief both
    // come from this flat picture, so their outlines agree.
    const auto flat = drawn(size, size, scale, [&](Pen& pen) {
        heart(pen, size / 2, size / 2, size * 0.86);
        pen.fill(linear(0, 0, 0, size, {{0, Colour(0xFF6A8A)}, {0.5, Colour(0xF01E50)}, {1, Colour(0xA00A36)}}));
    });
    const auto raised = emboss(flat, candy(Colour(0xF0204E)), size * 0.14);
    return drawn(size, size, scale, [&](Pen& pen) {
        pen.draw(glow(flat, Colour(0x5A0018, 0.7), size * 0.03), 0, size * 0.02);
        pen.draw(raised, 0, 0);
    });
}

// An empty text gives a clear picture of a digit's size, which makeSeasons stores as "blank".
Picture digit(const std::string& text, double scale) {
    return drawn(digitWidth, digitHeight, scale, [&](Pen& pen) {
        if (!text.empty()) pen.drawCentred(label(text, 32, scale), digitWidth / 2, digitHeight / 2);
    });
}

// One size serves both axes, and turn is written in degrees.
Pose at(double x, double y, double turn = 0, double size = 1, double alpha = 1) {
    return {x, y, turn, size, size, alpha};
}

/// A number of up to `count` digits. The client puts its own in their place.
void addDigits(std::vector<Part>& parts, int firstFile, int count, double x, double y) {
    // Digit i shows picture firstFile + i of the rig's list, 23 further right than the one before:
    // four from x = 72 stand at 72, 95, 118 and 141. The lambda copies what it needs, because it
    // is called after this loop has ended.
    for (int i = 0; i < count; ++i) parts.push_back({firstFile + i, [=](double) { return at(x + i * digitWidth, y); }});
}

/// Hearts and clovers that are won.
std::vector<std::pair<std::string, Value>> seasonRigs() {
    // In the middle of the screen a heart leaps up, beats, and is gone where the small ones fly from.
    const auto beat = [](double t) {
        // The curves are written for t from 0 to 1. The heart has its full size at 0.12, just when
        // the half sine adds its most, 0.25; by 0.24 that is gone and only the beat from waves
        // remains.
        const double rise = std::min(1.0, t / 0.12), overshoot = 0.25 * std::sin(std::min(1.0, t / 0.24) * pi);
        // Between 0.7 and 0.9 size and alpha sink to zero together; at 0.8 both are halved.
        const double fall = std::clamp((t - 0.7) / 0.2, 0.0, 1.0);
        return at(0, 0, 0, (rise + overshoot + 0.09 * waves(t, 5)) * (1 - fall), 1 - fall);
    };
    std::vector<Part> hearts{{1,
                              [](double t) {
                                  // The light is full from 0.125 to about 0.68 and gone at 0.85, a
                                  // little ahead of the heart.
                                  const double there = std::min(1.0, t * 8) * std::clamp((0.85 - t) * 6, 0.0, 1.0);
                                  return at(0, 0, 70 * t, 0.6 + 0.5 * there, 0.85 * there);
                              }},
                             {0, beat}};
    for (int i = 0; i < 10; ++i)
        hearts.push_back({2, [i](double t) {
                              // Each small heart flies 36 degrees away from the one before. It is
                              // under way while t goes from 0.08 to 0.63, and the clamp holds u at
                              // 0 or 1 outside that.
                              const double u = std::clamp((t - 0.08) / 0.55, 0.0, 1.0), angle = i * 2 * pi / 10 + 0.3;
                              // Fast at first, then slower: at u = 0.5 a heart has covered 0.75 of
                              // its way, 112.5 of 150, and has dropped by 15. The ways are 150,
                              // 195 or 240 long.
                              const double far = (150 + 45 * (i % 3)) * (1 - (1 - u) * (1 - u));
                              // Alpha is 0 until the heart sets off, so none shows early, and it
                              // fades over the last third of the flight.
                              return at(far * std::cos(angle), far * std::sin(angle) + 60 * u * u,
                                        40 * std::sin(i * 3 + t * 9), 0.6 + 0.12 * (i % 4),
                                        u == 0 ? 0 : std::min(1.0, (1 - u) * 3));
                          }});

    const auto still = [](double x, double y) { return [=](double) { return at(x, y); }; };
    // A part's first value is the place of its picture in the list given to rig below: here 0 is
    // clovers_box and 1 is clovers_leaf. Whoever reorders that list must renumber the parts. The
    // leaf's sway is zero at both ends of t, so a repeat shows no jump.
    std::vector<Part> task{{0, still(boxWidth / 2, boxHeight / 2)},
                           {1, [](double t) { return at(28, boxHeight / 2, 12 * std::sin(2 * pi * t), 0.9); }}};
    // The leaf makes one turn that slows down: at t = 0.5 it has done 270 of 360 degrees and is
    // largest, 1.3. It ends as it began, upright and at size 1.
    std::vector<Part> counter{
        {0, still(meterWidth / 2, meterHeight / 2)},
        {1, [](double t) { return at(32, 27, 360 * (1 - (1 - t) * (1 - t)), 1 + 0.3 * std::sin(t * pi)); }}};
    // Pictures 2 to 5 of the rig's list are those named "1" to "4".
    addDigits(counter, 2, 4, 72, 27);
    // Light and leaf share the centre (46, 47). The leaf's swelling is damped by 1 - t, so at t =
    // 0.5 it adds 0.2 to the 1.2 and ends at nothing.
    std::vector<Part> won{{0, still(boxWidth / 2, boxHeight / 2)},
                          {1, [](double t) { return at(46, 47, 120 * t, 0.8 + 0.4 * std::sin(t * pi), 0.9); }},
                          {2, [](double t) { return at(46, 47, 0, 1.2 + 0.4 * std::sin(t * pi) * (1 - t)); }},
                          {3, still(92, 46)}};
    // The digits come after box, light, leaf and plus, hence 4; their centres are at 118 and 141.
    addDigits(won, 4, 2, 118, 47);
    return {
        {"hearts_anim", rig({"hearts_big", "hearts_light", "hearts_small"}, {{"hearts", 2200, hearts, 40}})},
        {"clovers_task", rig({"clovers_box", "clovers_leaf"}, {{"task", 2400, task}})},
        {"clovers_counter", rig({"clovers_meter", "clovers_leaf", "1", "2", "3", "4"}, {{"counter", 900, counter}})},
        {"clovers_won",
         rig({"clovers_box", "clovers_light", "clovers_leaf", "clovers_plus", "1", "2"}, {{"won", 1200, won}})}};
}

/// What stands beside the machines in the seasons: a meter of hearts, a counter of clovers.
void makeSeasons(Product& product) {
    // Sizes and positions are written without the scale. Painting takes it as an argument, while
    // the rigs never see it.
    const double s = product.scale();
    Sheet sheet("seasons", Priority::roomSheet);
    sheet.animation("hearts_meter", {drawn(meterWidth, meterHeight, s, [&](Pen& pen) {
                        // The heart sits at (32, 27), the same spot the leaf has in the counter's
                        // rig, so the two meters match.
                        pen.draw(field(meterWidth, meterHeight, ruby, s), 0, 0);
                        pen.drawCentred(glassHeart(50, s), 32, 27);
                    })});
    sheet.animation("hearts_message", {field(boxWidth, 74, ruby, s)});
    // The textures from here on carry the names that seasonRigs lists. Rename one only together
    // with its rig.
    sheet.texture("hearts_big", glassHeart(250, s));
    sheet.texture("hearts_small", glassHeart(56, s));
    sheet.texture("hearts_light", burst(460, s, Colour(0xFF9AB8), 16));

    sheet.texture("clovers_meter", field(meterWidth, meterHeight, emerald, s));
    // Two rigs share this box, the task and the winnings.
    sheet.texture("clovers_box", field(boxWidth, boxHeight, emerald, s));
    sheet.texture("clovers_leaf", emoji("🍀", 46, s, 2));
    sheet.texture("clovers_plus", label("+", 36, s));
    sheet.texture("clovers_light", burst(110, s, Colour(0xC8FF7A), 12));
    // All ten digits and the blank have one size, so one can replace another in a rig without
    // shifting its neighbours.
    for (int i = 0; i < 10; ++i) sheet.texture(std::to_string(i), digit(std::to_string(i), s));
    sheet.texture("blank", digit("", s));
    sheet.leaveIn(product, "common");
    // For hearts_anim this notes the id rig_hearts_anim and adds the asset of that id as
    // rigs/hearts_anim.json. Both calls must build the id alike, or the note leads nowhere. Inside
    // the loop, rig is the value and hides the function.
    for (auto& [name, rig] : seasonRigs()) {
        product.notes.edit("params").set(name, "rig_" + name);
        product.asset("rig_" + name, "rigs/" + name + ".json", "scml", Priority::onDemand, bytesOf(toJson(rig)));
    }
}

/// A frame for a player: his name above the picture, what he has won below it.
Picture playerFrame(double scale) {
    return drawn(164, 144, scale, [&](Pen& pen) {
        plate(pen, 1, 1, 162, 140, {Colour(0x6A3AC8), Colour(0x24105A), 14, 3}, scale);
        // The window for the picture is 84 square. It leaves 40 on either side and 30 above and
        // below, where the name and the winnings go.
        roundRect(pen, 40, 30, 84, 84, 6);
        pen.fill(linear(0, 30, 0, 114, {{0, Colour(0x7AC8FF)}, {1, Colour(0x2A4AC0)}}));
    });
}

/// A star twinkles on the button of the challenges, now in one corner and now in the other.
Value eventButton() {
    const auto twinkle = [](double x, double y, double begin) {
        return Part{1, [=](double t) {
                        // The sine of a clamped ramp gives one flash, a quarter of the time long:
                        // a begin of 0.1 peaks at 0.225 and is over at 0.35. The other star runs
                        // from 0.6 to 0.85, so they never shine together.
                        const double shine = std::sin(std::clamp((t - begin) * 4, 0.0, 1.0) * pi);
                        return at(x, y, 120 * t, shine, shine);
                    }};
    };
    const std::vector<Part> parts{{0, [](double) { return at(eventWidth / 2, eventHeight / 2); }},
                                  twinkle(eventWidth - 20, 19, 0.1),
                                  twinkle(20, eventHeight - 21, 0.6)};
    return rig({"event_plate", "event_star"}, {{"event", 2600, parts, 40}});
}

/// In the middle of a player's frame a star leaps up, and small ones fly out of it. The client places the box of the
/// first moment, a clear patch, at the frame's corner.
Value winStar() {
    // star_small is 20 wide, so centred at 10 it covers the corner from 0 to 20. The stars leap
    // from (82, 44), midway across a playerFrame of 164.
    constexpr double patch = 10, x = 82, y = 44;
    // With size 1 but alpha 0 this part fills the first box unseen. The other parts wait on the
    // same spot with size 0, so they do not widen it.
    std::vector<Part> parts{{1, [](double) { return at(patch, patch, 0, 1, 0); }}};
    // Rises from 0 to 1 within a fifth of the time after its start. The parameter hides the
    // function at in here.
    const auto born = [](double t, double at) { return std::clamp((t - at) * 5, 0.0, 1.0); };
    parts.push_back({2, [=](double t) {
                         // Full from 0.24 to 0.7, and gone at 0.95.
                         const double there = born(t, 0.04) * std::clamp((0.95 - t) * 4, 0.0, 1.0);
                         return t == 0 ? at(patch, patch, 0, 0, 0) : at(x, y, 90 * t, 0.5 + 0.5 * there, there);
                     }});
    for (int i = 0; i < 10; ++i)
        parts.push_back({1, [=](double t) {
                             if (t == 0) return at(patch, patch, 0, 0, 0);
                             // Doubling t sends each star out twice, and fmod starts it again from
                             // the middle. For i = 3 at t = 0.5 the sum is 1.3, so u is 0.3. Stars
                             // i and i + 5 share their phase and fly opposite ways.
                             const double u = std::fmod(2 * t + 0.1 * (i % 5), 1.0), angle = i * pi / 5;
                             // The first factor of alpha fades a star over the last third of a
                             // flight, which hides its jump back; the second fades them all in the
                             // last sixth of the time.
                             return at(x + 78 * u * std::cos(angle), y + 66 * u * std::sin(angle), 200 * u,
                                       0.5 + 0.1 * (i % 4), std::min(1.0, 3 * (1 - u)) * std::min(1.0, 6 * (1 - t)));
                         }});
    parts.push_back({0, [=](double t) {
                         if (t == 0) return at(patch, patch, 0, 0, 0);
                         // born reaches 1 at t = 0.2 and the half sine overshoots on the way: at
                         // 0.1 the size is 0.5 + 0.3, before the small beat is added.
                         const double size = born(t, 0) + 0.3 * std::sin(born(t, 0) * pi) + 0.08 * waves(t, 4);
                         return at(x, y, 14 * std::sin(6 * pi * t), size, std::clamp((1 - t) * 6, 0.0, 1.0));
                     }});
    return rig({"star_gold", "star_small", "star_light"}, {{"star", 1800, parts, 40}});
}

Picture goldStar(double size, double scale) {
    const auto flat = drawn(size, size, scale, [&](Pen& pen) {
        // White only gives the shape; the metal comes from emboss below.
        star(pen, size / 2, size * 0.53, size * 0.46, size * 0.22), pen.fill(white);
    });
    return drawn(size, size, scale, [&](Pen& pen) {
        pen.draw(glow(flat, Colour(0x4A1E00, 0.8), size * 0.03), 0, size * 0.02);
        pen.draw(emboss(flat, gold, size * 0.14), 0, 0);
    });
}

/// The bar with all who play in the room.
void makeSocialBar(Product& product) {
    const double s = product.scale();
    constexpr double width = 184, cardHeight = 404;
    Sheet sheet("social", Priority::roomSheet);
    sheet.animation("social_bar_bg", {field(width, 520, {Colour(0x3A1A72), Colour(0x10052A), 20, 4.5, &gold}, s)});
    auto faces = button(160, 78, s, Colour(0x22B04A),
                        drawn(160, 78, s,
                              [&](Pen& pen) {
                                  pen.drawCentred(raisedIcon("friends", 32, s), 64, 24);
                                  pen.drawCentred(raisedIcon("plus", 20, s), 96, 24);
                                  pen.drawCentred(label("ADD FRIENDS", 17, s, 136), 80, 54);
                              }),
                        16);
    // The faces are 160 wide and the bar is 184, so each is laid on a canvas of the bar's width
    // with 12 on either side. The old face is drawn before the new one replaces it.
    for (auto& face : faces) face = drawn(width, 78, s, [&](Pen& pen) { pen.draw(face, 12, 0); });
    sheet.animation("btn_invite", faces, true);
    sheet.animation("btn_social_bar",
                    button(174, 78, s, Colour(0x7A35D8),
                           drawn(174, 78, s,
                                 [&](Pen& pen) {
                                     pen.drawCentred(raisedIcon("friends", 34, s), 87, 24);
                                     pen.drawCentred(label("PLAYERS", 19, s, 150), 87, 55);
                                 }),
                           16),
                    true);
    sheet.animation("friend_profile_frame", {playerFrame(s)});
    sheet.animation("SentGift", {drawn(164, cardHeight, s, [&](Pen& pen) {
                        plate(pen, 6, 20, 152, cardHeight - 40, {Colour(0xE0407A), Colour(0x6A0E3A), 10, 3}, s);
                        pen.drawCentred(burst(150, s, Colour(0xFFE08A), 14), 82, cardHeight / 2, 0.8);
                    })});
    sheet.animation(
        "group_img", {drawn(104, 104, s, [&](Pen& pen) {
            roundRect(pen, 0, 0, 104, 104, 8);
            pen.fill(linear(0, 0, 0, 104, {{0, Colour(0xFFC84A)}, {1, Colour(0xE05A1E)}}));
            const std::pair<const char*, double> people[] = {{"👩🏽", 28}, {"👨🏻", 76}, {"🧑🏿", 52}};
            // The third face is drawn last and 30 lower, so it stands in front. It is known by its
            // x of 52, so a new x has to be changed here too.
            for (auto& [face, x] : people) pen.drawCentred(emoji(face, 48, s, 2), x, x == 52 ? 68 : 38);
        })});
    // These three names are the ones winStar lists.
    sheet.texture("star_gold", goldStar(104, s));
    sheet.texture("star_small", goldStar(20, s));
    sheet.texture("star_light", burst(170, s, Colour(0xFFE48A), 14));
    sheet.leaveIn(product, "common");
    product.notes.edit("params").set("star_anim", "rig_star_anim");
    product.asset("rig_star_anim", "rigs/star_anim.json", "scml", Priority::onDemand, bytesOf(toJson(winStar())));
}

} // namespace

/// The buttons of the lobby that the operator shows and hides, and what stands beside the machines.
void makeEvents(Product& product) {
    const double s = product.scale();
    product.packed(true);
    Sheet lobby("offers", Priority::lobbySheet);
    lobby.animation("sale_btn", offer(108, s, Colour(0xE02848), "SALE!"), true);
    lobby.animation("moreGamesBtn", offer(190, s, Colour(0x2474E8), "MORE GAMES"), true);
    // The rig moves a single picture, so only the first face is taken.
    lobby.texture("event_plate", offer(eventWidth, s, Colour(0x22B04A), "CHALLENGES")[0]);
    lobby.texture("event_star", burst(34, s, Colour(0xFFF6B0), 4));
    lobby.leaveIn(product, "common");
    product.notes.edit("params").set("event_button", "rig_event_button");
    product.asset("rig_event_button", "rigs/event_button.json", "scml", Priority::onDemand,
                  bytesOf(toJson(eventButton())));

    Sheet room("events", Priority::roomSheet);
    room.animation("ce_message_box", {drawn(176, 98, s, [&](Pen& pen) {
                       plate(pen, 2, 2, 172, 92, {Colour(0x2A5AA8), Colour(0x0E1E4A), 14, 4}, s);
                   })});
    room.animation("ce_red_box", {drawn(176, 98, s, [&](Pen& pen) {
                       plate(pen, 2, 2, 172, 92, {Colour(0xA82A3A), Colour(0x4A0E1A), 14, 4}, s);
                       pen.drawCentred(label("CHALLENGES", 17, s, 150), 88, 25);
                   })});
    // Uses the whole square of 46, while the tiles from fill cover only 38 of it.
    room.animation("ce_fill_default", {drawn(side, side, s, [&](Pen& pen) {
                       plate(pen, 1, 1, side - 2, side - 3, {Colour(0x3A1030), Colour(0x14041A), 10, 3}, s);
                       pen.drawCentred(icon("lock", 20, s), side / 2, side / 2 - 1); // until something lies over it
                   })});
    // As the cards where challenges are chosen
    room.animation("ce_fill_blue", {fill(s, Colour(0x8A3FD0), "🎯")});
    // The names are keys and do not tell the paint: ce_fill_green is blue, and ce_ingame_fill_blue
    // is amber.
    room.animation("ce_fill_green", {fill(s, Colour(0x2F6FE0), "⏳")});
    room.animation("ce_ingame_fill_green", {fill(s, Colour(0x35C95A))});
    room.animation("ce_ingame_active_challenge", {emoji("🎯", 28, s, 1.4)});
    room.animation("ce_ingame_fill_blue", {fill(s, Colour(0xE0A020))});
    room.animation("ce_ingame_completed", {emoji("🏆", 28, s, 1.4)});
    room.leaveIn(product, "common");
    makeSeasons(product);
    makeSocialBar(product);
}

} // namespace zumo::packer
