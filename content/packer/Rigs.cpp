/*
 * Turns movements written as functions of time into keyframe files for the client. A part names a
 * picture by its index and has a function that gives its pose for a time from 0 to 1; animation()
 * samples it at equal steps, and rig() wraps the result with the list of pictures. The makers
 * below build lists of parts, in which later ones lie in front, and hand the finished value to
 * `leave`, which makeRigs() supplies to store it as an asset. Indices of parts and order of file
 * names therefore have to change together.
 */
#include "content/packer/Rigs.h"
#include "content/packer/FrameArt.h"
#include "runtime/core/Json.h"

#include <cmath>
#include <numbers>

namespace zumo::packer {

namespace {
constexpr double pi = std::numbers::pi;
constexpr double cell = Pose::cell, middle = Pose::middle;

Value animation(const std::vector<std::string>& files, const RigAnimation& what, double size) {
    auto& [name, milliseconds, parts, piece] = what;
    // 2160 milliseconds in pieces of 60 make 36 steps and 37 keys, as both ends get one. The
    // length must be at least one piece, since the steps are divided by below.
    const int moments = milliseconds / piece;
    auto timelines = Value::list(), mainline = Value::list();
    const auto thousandths = [](double value) { return std::round(value * 1000) / 1000; };
    for (std::size_t i = 0; i < parts.size(); ++i) {
        auto keys = Value::list();
        for (int k = 0; k <= moments; ++k) {
            const auto pose = parts[i].at(static_cast<double>(k) / moments);
            keys.push(
                Value::record({{"id", k},
                               {"time", k * milliseconds / moments},
                               {"spin", 0},
                               {"object", Value::record({{"folder", 0},
                                                         {"file", parts[i].file},
                                                         {"pivot_x", 0.5},
                                                         {"pivot_y", 0.5},
                                                         {"x", thousandths(pose.x * size / rigScale)},
                                                         {"y", thousandths(-pose.y * size / rigScale)},
                                                         {"angle", thousandths(-pose.turn)},
                                                         {"scale_x", thousandths(pose.wide)},
                                                         {"scale_y", thousandths(pose.tall)},
                                                         {"a", thousandths(std::clamp(pose.alpha, 0.0, 1.0))}})}}));
        }
        timelines.push(
            Value::record({{"id", i}, {"name", files[static_cast<std::size_t>(parts[i].file)]}, {"key", keys}}));
    }
    // Each moment refers to the key of the same number on all timelines. That holds because every
    // part is sampled at the same times.
    for (int k = 0; k <= moments; ++k) {
        auto references = Value::list();
        for (std::size_t i = 0; i < parts.size(); ++i)
            references.push(Value::record({{"id", i}, {"timeline", i}, {"key", k}}));
        mainline.push(Value::record({{"id", k}, {"time", k * milliseconds / moments}, {"object_ref", references}}));
    }
    return Value::record({{"name", name},
                          {"length", milliseconds},
                          {"looping", "false"},
                          {"mainline", Value::record({{"key", mainline}})},
                          {"timeline", timelines}});
}
} // namespace

// Needs at least one animation, as the first one also names the entity. Each picture is declared
// as one cell in size, whatever it measures.
Value rig(const std::vector<std::string>& files, const std::vector<RigAnimation>& animations, double size) {
    auto folder = Value::list(), list = Value::list();
    for (auto& file : files)
        folder.push(Value::record({{"name", file + ".png"}, {"width", Pose::cell}, {"height", Pose::cell}}));
    for (auto& one : animations) list.push(animation(files, one, size));
    return Value::record(
        {{"folder", Value::list({Value::record({{"name", ""}, {"file", folder}})})},
         {"entity", Value::list({Value::record({{"name", animations[0].name}, {"animation", list}})})}});
}

// Swells from 0 to 1 and back `times` times, and is 0 at both ends. With 4 it peaks at 1/8, 3/8,
// 5/8 and 7/8.
double waves(double t, int times) { return 0.5 - 0.5 * std::cos(2 * pi * times * t); }

// Throws `count` pieces out from the middle. Instead of chance it uses remainders of i, so the
// result is the same each time. A positive `weight` pulls the pieces down, a negative one lets
// them rise. Nothing is seen until `begin`, which must be less than 1.
void scatter(std::vector<Part>& parts, int file, int count, double reach, double weight, double begin) {
    for (int i = 0; i < count; ++i)
        parts.push_back({file, [=](double t) {
                             // `out` is fast at first and then slows down, like something blown
                             // away, while the weight grows with the square of u.
                             const double u = std::clamp((t - begin) / (1 - begin), 0.0, 1.0),
                                          out = 1 - (1 - u) * (1 - u);
                             // Steps of 2.4 radians, close to the golden angle, spread the pieces
                             // without visible rows; adding `file` keeps different kinds from
                             // flying the same ways. The distance varies from 0.55 to 1 of
                             // `reach`.
                             const double angle = i * 2.4 + file, far = reach * (0.55 + 0.45 * ((i * 5) % 7) / 6) * out;
                             const double size = (0.7 + 0.3 * ((i * 3) % 4)) * (1 - 0.4 * u);
                             return Pose{middle + far * std::cos(angle),
                                         middle + far * std::sin(angle) + weight * u * u,
                                         (i % 2 ? 1 : -1) * 260 * u,
                                         size,
                                         size,
                                         u == 0 ? 0 : std::min(1.0, (1 - u) * 2.2)};
                         }});
}

// Grows from 0.4 to 1.5 within the first quarter. It starts to fade at about 0.07 and is gone at
// 0.4.
Part flash(int file) {
    return {file, [](double t) {
                const double size = 0.4 + 1.1 * std::min(1.0, t * 4);
                return Pose{middle, middle, 0, size, size, std::clamp(1.2 - t * 3, 0.0, 1.0)};
            }};
}

namespace {
/// With one animation.
Value rig(const std::vector<std::string>& files, const std::string& name, int milliseconds,
          const std::vector<Part>& parts, double size = 1, int piece = 60) {
    // The qualification is needed: in here the bare name finds this overload and hides the outer
    // one.
    return packer::rig(files, {{name, milliseconds, parts, piece}}, size);
}

/// In and out at the ends.
double presence(double t) { return std::min({1.0, t * 9, (1 - t) * 7}); }

/// How symbols celebrate: `moves` in a theme.
const std::pair<const char*, std::function<Pose(double)>> moves[] = {
    {"pulse",
     [](double t) {
         // Four swells up to 1.13, with the symbol back at its own size at the end.
         const double s = 1 + 0.13 * waves(t, 4);
         return Pose{middle, middle, 0, s, s};
     }},
    {"hop",
     [](double t) { // crouch, leap, land
         // Four hops, each with a quarter for the crouch and the rest in the air. Halfway through
         // the crouch the symbol is 6.4 lower, 1.16 wide and 0.84 tall; at the top of the leap it
         // is 22 higher, 0.96 wide and 1.07 tall.
         const double u = t * 4 - std::floor(t * 4), air = u < 0.25 ? 0 : std::sin((u - 0.25) / 0.75 * pi);
         const double crouch = u < 0.25 ? std::sin(u / 0.25 * pi) * 0.16 : 0;
         return Pose{middle, middle - air * 22 + crouch * 40, 0, 1 + crouch - air * 0.04, 1 - crouch + air * 0.07};
     }},
    {"sway",
     [](double t) {
         // Four swings of up to 13 degrees, which weaken towards 60 percent.
         return Pose{middle, middle, 13 * std::sin(t * 8 * pi) * (1 - t * 0.4), 1.06, 1.06};
     }},
    {"turn",
     [](double t) { // like a medal whose back looks like its face
         // Three full turns are done at 0.8, and then it faces the player. The absolute value
         // keeps the width from going negative, which would show the picture mirrored.
         const double u = std::min(1.0, t * 1.25);
         return Pose{middle, middle, 0, std::abs(std::cos(u * 6 * pi)), 1 + 0.08 * waves(t, 3)};
     }},
    {"shake",
     [](double t) {
         // Both the push and the turn shrink with 1 - t, so it comes to rest where it began.
         return Pose{middle + 4 * std::sin(t * 44 * pi) * (1 - t), middle, 3.5 * std::sin(t * 36 * pi) * (1 - t),
                     1 + 0.12 * waves(t, 2), 1 + 0.12 * waves(t, 2)};
     }},
};

/// How symbols go when they make room for others. The first file is the symbol itself.
void leaveBlasts(const std::function<void(const std::string&, const Value&)>& leave) {
    constexpr int milliseconds = 840;
    const auto blast = [&](const char* name, const std::vector<std::string>& pieces, const std::vector<Part>& parts) {
        // "symbol" always takes index 0, so the pieces listed by the callers count from 1.
        std::vector<std::string> files{"symbol"};
        files.insert(files.end(), pieces.begin(), pieces.end());
        leave(name, rig(files, name, milliseconds, parts));
    };

    std::vector<Part> burn{
        flash(1), {0, [](double t) {
                       // The symbol stays solid until 0.2 and is gone at 0.55, hidden meanwhile by
                       // the flames in front of it.
                       return Pose{middle + 3 * std::sin(t * 60), middle - 34 * t, 0, 1 - 0.25 * t, 1 + 0.3 * t,
                                   1 - (t - 0.2) / 0.35};
                   }}};
    for (int i = 0; i < 9; ++i)
        burn.push_back({2, [i](double t) {
                            // The remainders give the nine flames nine different starts from 0 to
                            // 0.4, out of order along the row: 0, 0.2, 0.4, 0.15 and so on. A
                            // flame that waits has `grows` 0 and is invisible.
                            const double begin = 0.05 * ((i * 4) % 9),
                                         u = std::clamp((t - begin) / (1 - begin), 0.0, 1.0);
                            const double x = middle + (i - 4) * 15 + 5 * std::sin(t * 22 + i), grows = std::sin(u * pi);
                            return Pose{x,
                                        118 - 92 * u,
                                        7 * std::sin(t * 18 + i * 2),
                                        0.35 + 0.6 * grows,
                                        0.3 + grows,
                                        std::min(1.0, grows * 1.6)};
                        }});
    scatter(burn, 3, 8, 110, -50, 0.1);
    blast("burn", {"light", "flame", "spark"}, burn);

    std::vector<Part> dust{{0, [](double t) {
                                // Sinks by 46 while it collapses to a fifth of its height; the
                                // fade runs from 0.15 to 0.55.
                                return Pose{middle + 4 * std::sin(t * 70), middle + 46 * t, 0, 1 + 0.1 * t, 1 - 0.8 * t,
                                            1 - (t - 0.15) / 0.4};
                            }}};
    scatter(dust, 1, 9, 74, -12);
    scatter(dust, 2, 12, 92, 70, 0.08);
    scatter(dust, 3, 4, 80, 0, 0.2);
    blast("dust", {"cloud", "bit", "spark"}, dust);

    // The symbol disappears at a stroke at 0.1. The flash in front of it is still bright then, and
    // the pieces have been flying since 0.06, so the break does not show.
    std::vector<Part> shatter{{0, [](double t) { return Pose{middle, middle, 0, 1.06, 1.06, t < 0.1 ? 1.0 : 0.0}; }},
                              flash(1)};
    scatter(shatter, 2, 9, 104, 96, 0.06);
    scatter(shatter, 3, 12, 126, 80, 0.06);
    scatter(shatter, 4, 6, 96, 0, 0.06);
    blast("shatter", {"light", "shard", "splinter", "spark"}, shatter);

    std::vector<Part> puff{{0, [](double t) { // up out of the soil, and into the basket
                                // Swells to 1.18 at 0.18 and then shrinks to nothing by 0.475. The
                                // lower limit of 0 keeps the size from turning negative after
                                // that.
                                const double size = t < 0.18 ? 1 + t : std::max(0.0, 1.18 - (t - 0.18) * 4);
                                return Pose{middle,      middle - 40 * std::sin(std::min(1.0, t * 2.4) * pi / 2),
                                            14 * t * 10, size,
                                            size,        size};
                            }}};
    scatter(puff, 1, 8, 70, -20, 0.15);
    scatter(puff, 2, 10, 104, 60, 0.15);
    scatter(puff, 3, 7, 96, 0, 0.2);
    blast("puff", {"cloud", "leaf", "spark"}, puff);
}

/// Around the place where the client puts them: a light, and stars that fly out of it and fall.
std::vector<Part> flyingStars() {
    // These poses are about 0, 0 and not about `middle`, so they need no centred(). The light
    // comes first and lies behind the stars.
    std::vector<Part> parts{{1, [](double t) {
                                 const double size = 0.6 + 1.5 * std::min(1.0, t * 5);
                                 return Pose{0, 0, 0, size, size, std::clamp(1.3 - t * 2.6, 0.0, 1.0)};
                             }}};
    for (int i = 0; i < 16; ++i)
        parts.push_back({0, [i](double t) {
                             // Much as in scatter(), but all stars start at once, reach 90 to 220
                             // far, and fall by 130 in the end.
                             const double angle = i * 2.4, out = 1 - (1 - t) * (1 - t), far = 90 + 26 * ((i * 5) % 6),
                                          size = 0.5 + 0.22 * ((i * 3) % 4);
                             return Pose{far * std::cos(angle) * out,
                                         far * std::sin(angle) * out + 130 * t * t,
                                         (i % 2 ? 300 : -300) * t,
                                         size,
                                         size,
                                         std::min(1.0, (1 - t) * 2.5)};
                         }});
    return parts;
}

/// The same parts around the place where the client puts them.
std::vector<Part> centred(std::vector<Part> parts) {
    // The new function takes a copy of the old one. Referring to part.at instead would make it
    // call itself, since it is stored in that very place.
    for (auto& part : parts)
        part.at = [at = part.at](double t) {
            auto pose = at(t);
            pose.x -= middle, pose.y -= middle;
            return pose;
        };
    return parts;
}

/// The shooting gallery: a ray gun that hums, a beam to each row of ships, and what becomes of a ship.
void leaveGallery(const std::function<void(const std::string&, const Value&)>& leave) {
    std::vector<Part> gun{{0, [](double t) {
                               // As it gets taller it gets narrower, by 2 percent, and is back at
                               // its start when the time is up.
                               const double breath = 0.02 * std::sin(2 * pi * t);
                               return Pose{0, 0, 0, 1 - breath, 1 + breath};
                           }}};
    for (int i = 0; i < 3; ++i) // rings of light run up the barrel
        gun.push_back({1, [i](double t) {
                           // Three rings a third of the way apart. The sine hides each ring at the
                           // moment it jumps from the muzzle back to the bottom, and the last
                           // moment equals the first, so the hum can repeat without a jerk.
                           const double u = std::fmod(t + i / 3.0, 1.0);
                           return Pose{0, 22 - 82 * u, 0, 1 - 0.5 * u, 1 - 0.5 * u, std::sin(u * pi)};
                       }});
    leave("gun", rig({"CCC_bns1_meterFull", "CCC_bns1_meterRing"}, "gun", 1200, gun));

    for (int row = 0; row < 3; ++row) {
        // The rows count from 0 but the names from 1, and every row needs its own beam because its
        // distance from the gun differs.
        const double far = galleryGunY - galleryRowY(row);
        const auto name = fmt::format("beam_{}", row + 1);
        leave(name, rig({"CCC_bns1_ship_ufo", "CCC_bns1_ship_spark"}, name, 420,
                        {{0,
                          [far](double t) {
                              // The beam has its full length at 0.16. Its middle lies at half its
                              // length, so the lower end stays at the gun while it shoots upwards.
                              const double length = far * std::min(1.0, 0.2 + t * 5);
                              return Pose{0,       -length / 2,          0,
                                          1.2 - t, length / galleryBeam, std::min(1.0, 2.2 - 2.2 * t)};
                          }},
                         {1, [far](double t) {
                              // The spark waits until 0.1, when the beam has covered 0.7 of the
                              // way, and has shrunk to nothing at 0.625.
                              const double size = 1.6 * std::sin(std::min(1.0, t * 1.6) * pi);
                              return Pose{0, -far, 200 * t, size, size, t < 0.1 ? 0.0 : 1.0};
                          }}}));
    }

    // flash() and scatter() work about `middle`, while the client places the bang by its centre;
    // hence centred() at the end.
    std::vector<Part> bang{flash(1)};
    scatter(bang, 0, 9, 92, -30);
    scatter(bang, 1, 10, 150, 60, 0.05);
    scatter(bang, 2, 7, 120, 130, 0.05);
    leave("bang",
          rig({"CCC_bns1_ship_smoke1", "CCC_bns1_ship_spark", "CCC_bns1_ship_bolt"}, "bang", 1200, centred(bang)));
}

/// Two lamps under the ceiling search the room, meet over the reels at half time, and part again. The client plays
/// this slowly, and enlarges it.
void leaveSpotlight(const std::function<void(const std::string&, const Value&)>& leave) {
    // Positions are reckoned on the enlarged screen and divided by `enlarged` when the pose is
    // made. `reach` is the length of a beam there.
    constexpr double enlarged = 1.93, reach = 860;
    const auto lamp = [](double side, double delay) {
        return Part{0, [=](double t) {
                        // `u` brings the lamp to rest, a little later for the one with a delay,
                        // and `leaves` takes it away again in the second half.
                        const double u = std::clamp(t * 2 - delay, 0.0, 1.0), settles = 1 - std::pow(1 - u, 2),
                                     leaves = std::clamp(t * 2 - 1, 0.0, 1.0);
                        // Swings ever less about -42 degrees. The lamp at 240, -30 then shines
                        // through about 627, 400, close to the pool at 640, 400; `side` mirrors
                        // this for the other lamp at 1040.
                        const double turn = side * (-42 + 66 * std::cos(settles * pi * 1.5) * (1 - settles) +
                                                    50 * leaves * leaves),
                                     angle = turn * pi / 180;
                        // The pose is that of the beam's middle, half a reach from the lamp along
                        // its direction, so the upper end stays at the lamp however it turns.
                        return Pose{(640 - side * 400 - std::sin(angle) * reach / 2) / enlarged,
                                    (-30 + std::cos(angle) * reach / 2) / enlarged,
                                    turn,
                                    1,
                                    1,
                                    std::min({1.0, t * 10, (1 - t) * 5})};
                    }};
    };
    const Part pool{1, [](double t) {
                        // Appears from 0.25 on, is complete at 0.5 when the beams meet, begins to
                        // fade at 0.65 and is gone at 0.9.
                        const double u = std::clamp((t - 0.25) * 4, 0.0, 1.0), size = 0.4 + 0.6 * u;
                        return Pose{640 / enlarged, 400 / enlarged, 0,
                                    size,           size,           u * std::clamp((1 - t) * 4 - 0.4, 0.0, 1.0)};
                    }};
    // Pieces of 10 give 30 steps. The usual 60 would leave only 5, far too coarse for something
    // that is played slowly.
    leave("spotlight", rig({"CCC_spotlight_beam", "CCC_spotlight_pool"}, "spotlight", 300,
                           {lamp(1, 0), lamp(-1, 0.12), pool}, 1, 10));
}

constexpr double hostessStands = 234; ///< below the middle of the card on her head
constexpr int hostessWalk = 2400;     ///< there and back, in milliseconds

/// How far the hostess has got with her card, from 0 to 1; she comes back without it.
double walked(double t) {
    // Walks from 0.06 to 0.42, stands on the left, and walks back from 0.54 to 0.84. Each way
    // begins and ends gently.
    const auto smooth = [](double u) { return 0.5 - 0.5 * std::cos(pi * std::clamp(u, 0.0, 1.0)); };
    return t < 0.5 ? smooth((t - 0.06) / 0.36) : 1 - smooth((t - 0.54) / 0.3);
}
Pose hostess(double t) {
    // She is turned round a little before the way back begins and again a little after it ends, so
    // the mirrored picture never changes in mid-walk.
    const bool back = t > 0.52 && t < 0.86;
    // `going` is 0 at both ends of the way and greatest halfway, so the hops grow and die down
    // with the walk.
    const double going = std::sin(pi * walked(t)), hop = going > 0.01 ? std::abs(std::sin(t * 26)) * 20 * going : 0;
    const double bow = t > 0.93 ? 0.06 * std::sin((t - 0.93) / 0.07 * pi) : 0; // the new card lands on her head
    return {88 - hostessWalks * walked(t), hostessStands - hop + bow * 120, 0, (back ? -1 : 1) * (1 + bow), 1 - bow};
}
/// It stays on the left, and another one falls from above.
Pose carriedCard(double t) {
    // Has to agree with the default piece of rig(), which the call for the hostess relies on: 2400
    // / 60 are 40 moments, and rounding t * 40 gives back the number of the key.
    constexpr int moments = hostessWalk / 60; // as rig() cuts it
    const int moment = static_cast<int>(std::lround(t * moments));
    if (moment > hostessArrives) {
        // Falls from 700 above, faster and faster: at 0.87 it still has 525 to go, and at 0.94 it
        // lands, just as her bow is under way.
        const double u = std::clamp((t - 0.8) / 0.14, 0.0, 1.0);
        return {0, -700 * (1 - u * u)};
    }
    const double going = std::sin(pi * walked(t));
    // Until she arrives, the card follows her steps and nine tenths of her hops, rocking a little.
    // At the moment of arrival it is invisible, which covers its leap to the place from where it
    // falls.
    return {
        -hostessWalks * walked(t),           (hostess(t).y - hostessStands) * 0.9, 5 * going * std::sin(t * 40), 1, 1,
        moment == hostessArrives ? 0.0 : 1.0};
}
} // namespace

const std::vector<std::string>& symbolMoves() {
    // Built on the first call and kept for good, so the reference stays valid. The moves come
    // first, then the tapped ones, for which makeRigs() leaves rigs as well.
    static const auto names = [] {
        std::vector<std::string> list;
        for (auto& [name, move] : moves) list.emplace_back(name);
        for (auto& [name, value] : tappedRigs()) list.push_back(name);
        return list;
    }();
    return names;
}

void makeRigs(Product& product) {
    const auto leave = [&](const std::string& name, const Value& value) {
        // The asset is called "rig_" and the name, and it is by this id that notes refer to it.
        product.asset("rig_" + name, "rigs/" + name + ".json", "scml", Priority::onDemand, bytesOf(toJson(value)));
    };
    // The first file stands for the symbol's own picture, which the client puts in its place; beams turn behind it, and
    // glints run over it.
    for (auto& [name, move] : moves) {
        std::vector<Part> parts{{1,
                                 [](double t) {
                                     // Swells in step with waves(t, 4), the beat of "pulse", and
                                     // turns by 110 degrees in all.
                                     const double s = 0.9 + 0.25 * waves(t, 4);
                                     return Pose{middle, middle, t * 110, s, s, presence(t)};
                                 }},
                                {0, move}};
        for (int i = 0; i < 4; ++i)
            parts.push_back({2, [i](double t) {
                                 // Each glint lights up three times at its own place, shifted by
                                 // 0.27 of a beat from the one before.
                                 const double u = std::fmod(t * 3 + i * 0.27, 1.0), size = std::sin(u * pi);
                                 const double places[4][2] = {{38, 36}, {126, 48}, {52, 124}, {120, 118}};
                                 return Pose{places[i][0], places[i][1], u * 60, size, size, size * presence(t)};
                             }});
        // Two rigs for each move: with three rows the distances stay as they are, with four they
        // shrink to 0.75.
        for (int rows : {3, 4})
            leave(rigOf(name, rows), rig({"symbol", "fx_beams", "fx_glint"}, name, 2160, parts, 3.0 / rows));
    }

    // On whole reels everything moves at once, as a train does on its rails; lights run along it.
    for (int reels = 1; reels <= reelCount; ++reels) {
        // The gaps lie only between the reels, so one fewer than there are reels.
        const double width = reels * (cell + gap) - gap, height = 3 * cell;
        std::vector<Part> parts{{0, [=](double t) {
                                     const double calm = presence(t);
                                     // The absolute value makes it bump only downwards, as over
                                     // joints in the rails; `calm` lets it start and stop at rest.
                                     return Pose{width / 2 + 3 * calm * std::sin(t * 30 * pi),
                                                 height / 2 + 2.5 * calm * std::abs(std::sin(t * 24 * pi)), 0,
                                                 1 + 0.012 * waves(t, 4), 1 + 0.02 * waves(t, 4)};
                                 }}};
        for (int i = 0; i < 3 * reels + 2; ++i)
            parts.push_back({1, [=](double t) {
                                 const double u = std::fmod(t * 3 + i * 0.37, 1.0), size = 1.7 * std::sin(u * pi);
                                 // Multiples of 0.618 and 0.382 without their whole part scatter
                                 // the lights evenly over the area for any number of reels, in the
                                 // same way each time.
                                 return Pose{width * std::fmod(0.13 + i * 0.618, 1.0),
                                             height * (0.08 + 0.8 * std::fmod(i * 0.382, 1.0)),
                                             u * 80,
                                             size,
                                             size,
                                             std::min(1.0, size) * presence(t)};
                             }});
        leave(largeRig(reels), rig({"0001", "glint"}, "large", 2160, parts));
    }

    leaveBlasts(leave);
    leaveGallery(leave);
    leaveSpotlight(leave);

    // A fountain of coins where the win is counted. The client centres the box of its first moment: a clear patch.
    constexpr double w = 420, h = 120;
    std::vector<Part> fountain{{1, [](double) { return Pose{w / 2, h / 2, 0, w / 40, h / 40, 0}; }}};
    for (int i = 0; i < 16; ++i)
        fountain.push_back({0, [i](double t) {
                                // Four volleys, 0.07 apart. Until its turn a coin waits unseen in
                                // the middle of the patch.
                                const double begin = (i % 4) * 0.07,
                                             u = std::clamp((t - begin) / (1 - begin), 0.0, 1.0);
                                // From the far left to the far right in even steps, each coin with
                                // its own height. The negative widths of the cosine below are
                                // wanted: the coin shows its other side.
                                const double side = (i / 15.0 - 0.5) * 2, up = 130 + 60 * ((i * 7) % 5) / 4.0;
                                return Pose{w / 2 + side * 230 * u,
                                            h / 2 - up * 4 * u * (1 - u) * 0.75 + 40 * u * u,
                                            0,
                                            0.55 * std::cos(u * (9 + i % 3) * pi),
                                            0.55,
                                            u == 0 ? 0 : std::min(1.0, (1 - u) * 4)};
                            }});
    leave("win", rig({"coin_0001", "circle"}, "win", 1200, fountain));
    leave("sparkle", rig({"circle"}, "sparkle", 900, {{0, [](double t) {
                                                           const double s = std::sin(t * pi) * 1.4;
                                                           return Pose{middle, middle, 0, s, s, std::sin(t * pi)};
                                                       }}}));
    leave("stars", rig({"bonus_tot_star_1", "bonus_tot_star_2"}, "stars", 1200, flyingStars()));
    // Comes up, jumps for joy, and goes again; its feet are where the client puts it.
    leave("greet", rig({"figure"}, "greet", 3600, {{0, [](double t) {
                                                        // The first and the last ninth are for coming and
                                                        // going: it rises from 190 below and fades in, and
                                                        // leaves the same way. In between are five leaps of
                                                        // 46.
                                                        const double in = std::clamp(std::min(t, 1 - t) * 9, 0.0, 1.0);
                                                        const double leap = std::abs(std::sin(t * 5 * pi));
                                                        return Pose{0,
                                                                    -80 - 46 * leap + 190 * (1 - in) * (1 - in),
                                                                    9 * std::sin(t * 10 * pi),
                                                                    1,
                                                                    1 + 0.05 * leap,
                                                                    in};
                                                    }}}));
    // The card is the second part and so lies in front of her. No piece is given here, because
    // carriedCard() counts on the default.
    leave("hilo",
          rig({"range_lady", "range_card"}, "bns1_hilo_anim_char", hostessWalk, {{0, hostess}, {1, carriedCard}}));
    for (auto& [name, value] : tappedRigs()) leave(name, value);
    leave("bigspin_lady", wheelLady());
    // These ids belong to "win" and "sparkle" above and have to be changed along with them.
    product.notes.edit("params").set("win_anim_scml_id", "rig_win");
    product.notes.edit("params").set("win_sparkle", "rig_sparkle");
}

} // namespace zumo::packer
