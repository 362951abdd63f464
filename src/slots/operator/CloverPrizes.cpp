/*
 * Shows a prize by moving clips of the popup's art along paths that are worked out from formulas.
 * play chooses clip and script by the kind of prize, writes the number, lets the amount grow first
 * and then sends off the things themselves; after a short rest it hides all and calls done. Each
 * script turns a part's number and a share of time from 0 to 1 into a Pose, and run has these
 * written out as frames for a ScriptAnimator. The steps are chained by callbacks, so each must
 * call the next even when its clip is missing.
 */
#include "slots/operator/CloverPrizes.h"

#include "runtime/vector/TextField.h"
#include "slots/core/Formats.h"
#include "slots/toolkit/ScriptAnimator.h"

#include <numbers>

namespace zumo {

namespace {
constexpr Point wheel{372, 436}, counter{715, 208}, balance{870, 30}; ///< on the popup's art, which fills the screen

struct Pose {
    double x, y, scale = 1, alpha = 1, turn = 0;
};
/// From the wheel to where it is counted, in a bow. Each part starts a little later than the one before.
Pose flight(Point to, int part, int parts, double time) {
    // Part 4 of 8 starts at 0.225 and is halfway at 0.6125. What remains is stretched to fit, so
    // these parts all arrive at time 1.
    const double late = 0.45 * part / parts, share = std::clamp((time - late) / (1 - late), 0.0, 1.0);
    // way starts and ends gently; bow is 0 at both ends and 1 in the middle, where the part is 90
    // higher and up to 70 to the side.
    const double way = share * share * (3 - 2 * share), bow = std::sin(share * std::numbers::pi);
    const double side = (part % 3 - 1) * 70;
    // The scale goes from 0.8 over 1.45 to 0.5. A part is invisible before it starts and once it
    // has arrived.
    return {wheel.x + (to.x - wheel.x) * way + side * bow, wheel.y + (to.y - wheel.y) * way - 90 * bow,
            0.5 + 0.8 * bow + 0.3 * (1 - share), share <= 0 || share >= 1 ? 0.0 : 1.0};
}

/// Where a part is, by the share of the time that has passed.
struct Script {
    std::string_view name;
    int frames;
    double speed;
    Pose (*at)(int part, double time);
};
constexpr Script scripts[] = {
    {"rewardText", 50, 2,
     [](int, double time) {
         // Quick at first, then slower: at half time 45 of the 60 units are done. The sine makes
         // the scale swell to about 1.3 before it settles at 1.2.
         const double out = 1 - (1 - time) * (1 - time);
         return Pose{wheel.x, wheel.y - 60 * out, 0.3 + 0.9 * out + 0.35 * std::sin(time * std::numbers::pi),
                     std::min(1.0, time * 4)};
     }},
    {"clovers", 49, 1, [](int part, double time) { return flight(counter, part, 8, time); }},
    {"coins", 49, 1, [](int part, double time) { return flight(balance, part, 10, time); }},
    {"megaJackPotCoins", 109, 1.5,
     [](int part, double time) {
         // A fountain over the whole popup.
         const double late = 0.4 * (part % 6) / 6, u = std::clamp((time - late) / (1 - late), 0.0, 1.0);
         // Spreads parts 0 to 23 evenly from -1, far left, to 1, far right.
         const double side = (part / 23.0 - 0.5) * 2;
         // The height is a throw: at u = 0.5 a part is some 200 above its start, at the end 420
         // below it, less a little that differs by part.
         return Pose{wheel.x + 250 + side * 560 * u, wheel.y - 1250 * u * (1 - u) + 420 * u * u - 40 * (part % 4) * u,
                     1.1 + 0.5 * u, u <= 0 || u >= 1 ? 0.0 : 1.0, side * 540 * u};
     }},
    {"megaJackPotSparkles", 31, 1.5,
     [](int part, double time) {
         // 2.4 radians are about 137.5 degrees, so sparkles that follow each other point in very
         // different directions.
         const double angle = part * 2.4, far = 130 + 34 * (part % 4) + 90 * time;
         return Pose{wheel.x + far * std::cos(angle), wheel.y + far * std::sin(angle),
                     1.8 * std::sin(time * std::numbers::pi), 1, 120 * time};
     }},
    {"freeplays", 59, 2, [](int, double time) {
         // Full size is reached at 0.625 of the time, while over still adds to it; that surplus is
         // gone at about 0.77.
         const double out = std::min(1.0, time * 1.6), over = std::sin(std::min(1.0, time * 1.3) * std::numbers::pi);
         return Pose{wheel.x, wheel.y - 20, out + 0.3 * over, std::min(1.0, time * 5)};
     }}};

/// As a ScriptAnimator reads it.
Value written(const Script& script, std::size_t parts) {
    // Frames are named from "1", and time runs from exactly 0 to exactly 1: of 49 frames, number
    // 25 is at 24 / 48 = 0.5. A script needs at least two frames for this division.
    auto frames = Value::record();
    for (int frame = 1; frame <= script.frames; ++frame) {
        auto poses = Value::list();
        for (std::size_t part = 0; part < parts; ++part) {
            auto pose = script.at(static_cast<int>(part), static_cast<double>(frame - 1) / (script.frames - 1));
            poses.push(Value::record({{"x", pose.x},
                                      {"y", pose.y},
                                      {"sX", pose.scale},
                                      {"sY", pose.scale},
                                      {"a", pose.alpha},
                                      {"r", pose.turn}}));
        }
        frames.set(std::to_string(frame), Value::record({{"ch", poses}}));
    }
    return frames;
}

struct Look {
    std::string_view clip, script;
    int frame; ///< of the clip that holds all that flies
};
// In the order of Kind, which is the index. Frame 1 is left for hide, when nothing flies.
constexpr Look looks[] = {{"coins_anim", "coins", 2},
                          {"jackpot_anim", "megaJackPotCoins", 3},
                          {"clovers_anim", "clovers", 4},
                          {"freeplays_anim", "freeplays", 5}};
constexpr double rest = 0.8; ///< seconds to read what it was
} // namespace

CloverPrizes::CloverPrizes(vec::Clip& art, Clock& clock) : _art(&art), _clock(&clock) {
    for (auto* name : {"winValueAnim", "flyAnims_mc"})
        if (auto* clip = art.find<vec::Sprite>(name)) {
            clip->setMouseEnabled(false);
            clip->setMouseChildren(false);
        }
    hide();
}

void CloverPrizes::hide() {
    if (auto* text = _art->find("winValueAnim")) text->setVisible(false);
    if (auto* flying = _art->find<vec::Clip>("flyAnims_mc")) flying->gotoAndStop(1);
}

void CloverPrizes::play(Kind kind, std::int64_t amount, std::function<void()> done) {
    auto& look = looks[kind];
    // look refers to the constant table and so outlives this call, as the callback does.
    auto fly = [this, kind, &look, done = std::move(done)] {
        if (auto* flying = _art->find<vec::Clip>("flyAnims_mc")) flying->gotoAndStop(look.frame);
        // The sparkles run beside the coins and report to nobody; the coins alone decide when the
        // prize is over.
        if (kind == jackpot) run("sparkles_anim", "megaJackPotSparkles", [] {});
        run(look.clip, look.script, [this, done] {
            _clock->after(rest, this, [this, done] {
                hide();
                done();
            });
        });
    };
    // Free plays bear their number with them.
    auto* holder = _art->find<vec::Sprite>(kind == freePlays ? look.clip : "winValueAnim");
    if (auto* number = holder ? holder->find<vec::TextField>("txt") : nullptr)
        number->setText(kind == freePlays ? std::to_string(amount) : coolFormat(static_cast<double>(amount)));
    // There is no separate amount to show first, so the flight starts at once.
    if (kind == freePlays) return fly();
    if (holder) holder->setVisible(true);
    run("winValueAnim", "rewardText", fly);
}

void CloverPrizes::run(std::string_view clip, std::string_view name, std::function<void()> done) {
    auto* moved = _art->find<vec::Sprite>(clip);
    if (!moved) return done();
    // The name must be in the table, as all those that play passes are; the result is used without
    // a check.
    auto& script = *std::ranges::find(scripts, name, &Script::name);
    auto animator = _art->add<ScriptAnimator>(Ref(moved), written(script, moved->children().size()), script.frames,
                                              script.speed, false);
    // The animator is cleaned up before done, which may start the next one or hide the clips.
    animator->playTimes(1, {this, [animator = animator.get(), done = std::move(done)] {
                                animator->cleanUp();
                                done();
                            }});
}

} // namespace zumo
