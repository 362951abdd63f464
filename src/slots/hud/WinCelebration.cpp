/*
 * Runs the big and mega win shows from the event that asks for them to the callback that reports
 * their end. PlayAnimCommand puts a celebration on the stage, its mediator calls start(), and the
 * subclass drops the title and then calls open(), which sets off throbbing, sparkles, light and
 * coins. The end of the throbbing timeline calls cleanUp(), which tells `ended`; once the view is
 * gone, the mediator asks for the operator's message. Timed steps are registered on the shared
 * clock under `this`, so that one cancel stops them.
 */
#include "slots/hud/WinCelebration.h"

#include "runtime/core/Chance.h"
#include "runtime/motion/Timeline.h"
#include "slots/hud/Layout.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/shell/ViewPort.h"
#include "slots/toolkit/Animation.h"
#include "slots/toolkit/DigitalNumberSprite.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;

struct Sparkle {
    double scale;
    int firstFrame;
};
// Matched by index with the pairs of the layout row. addSparkles() reads this array without a
// bounds check, so sparkleCount must not exceed its ten entries.
constexpr std::array<Sparkle, 10> sparkles{
    {{1, 10}, {2.25, 1}, {1.5, 1}, {1, 6}, {1.5, 1}, {1.5, 12}, {1.9, 1}, {1, 2}, {1, 4}, {2.25, 1}}};
} // namespace

void WinCelebration::start(const ConfigManager& config, Clock& on) {
    _config = &config;
    clock = &on;
    setTouchable(false);
    arrange();
    dropTitle();
    // The big title stands after 0.75 seconds and the mega title after 0.9, so the counter starts
    // at about that moment. It runs for 4 seconds and reaches the win at 4.85, shortly before
    // close() fades it at 4.95 or 5.1.
    clock->after(0.85, this, &WinCelebration::count);
}

// `at` is the index of x, with y behind it. A row that is too short leaves the part at its default
// place but still adds it. The order of calls decides what covers what.
void WinCelebration::place(const Ref<VistrelSprite>& part, std::span<const double> row, std::size_t at) {
    if (at + 1 < row.size()) part->setPosition(row[at], row[at + 1]);
    addChild(part);
}

std::vector<Ref<Texture>> WinCelebration::pictures(std::string_view name) const {
    auto model = _config->getAnimationModel(name);
    return model ? model->textures : std::vector<Ref<Texture>>{};
}

Ref<VistrelSprite> WinCelebration::addTitle() {
    auto copy = title->add<VistrelSprite>();
    // The picture is centred inside its own sprite, so scaling the sprite swells it around the
    // middle. Without a picture the empty sprite is still returned, and the show runs on to its
    // end.
    if (auto art = _config->getAnimation(look().title)) {
        art->centerPivot();
        art->setPosition(0, 0);
        copy->addChild(art);
    }
    copy->setScale(titleScale);
    return copy;
}

Ref<VistrelSprite> WinCelebration::addFallingTitle() {
    auto copy = addTitle();
    copy->setAlpha(0);
    copy->setScale(titleScale * 2.25);
    return copy;
}

void WinCelebration::open() {
    // Clears what is left of the falling copies; a fresh title at rest takes their place, with the
    // sparkles added after it and so in front.
    title->removeChildren();
    auto lettering = addTitle();
    addSparkles();
    shine();
    throwCoins();

    auto pulse = make<Timeline>(this);
    for (int i = 0; i < 4; ++i) {
        pulse->then(tween(this, lettering, 0.6, ease::linear).scale(titleScale * 1.3));
        pulse->then(tween(this, lettering, 0.45, ease::linear).scale(titleScale));
    }
    // Comes after four throbs of 0.6 + 0.45 seconds, 4.2 in all. Light and counter fade for 1.2
    // seconds while the title leaves, so `leaving` must not be shorter than that or cleanUp()
    // would cut the fade off.
    pulse->call([this] { close(); });
    pulse->then(tween(this, lettering, look().leaving, ease::linear).scale(titleScale * 2.5).alpha(0));
    pulse->onEnd([this] { cleanUp(); });
    pulse->start(*clock);
}

void WinCelebration::addSparkles() {
    auto frames = pictures("megawin_txt_glow");
    if (frames.empty()) return;
    auto group = title->add<VistrelSprite>();
    group->setName("sparkles");
    auto at = SlotViewConfig::point(look().sparkleGroup);
    group->setPosition(at.x, at.y);
    auto places = SlotViewConfig::row(look().sparkles);
    for (std::size_t i = 0; i < look().sparkleCount && 2 * i + 1 < places.size(); ++i) {
        auto sparkle = group->add<VistrelMovieClip>(frames);
        // The clip may have fewer frames than the table expects: with 8 frames, a first frame of
        // 12 becomes 7. The check for empty frames above keeps this from going below 0.
        sparkle->setCurrentFrame(std::min(sparkles[i].firstFrame, static_cast<int>(frames.size()) - 1));
        sparkle->setScale(sparkles[i].scale);
        sparkle->setPosition(places[2 * i], places[2 * i + 1]);
    }
}

void WinCelebration::count() {
    if (auto plate = _config->getAnimation("megawin_counter_bg")) {
        plate->centerPivot();
        plate->setPosition(0, 0);
        counter->addChild(plate);
    }
    auto digits = pictures("megawin_counter_num");
    if (digits.size() < 10) return;
    // Measured while the counter holds nothing but its plate; once the number is in, it would
    // count towards its own limit. Without a plate this is 0 and the number keeps its size.
    const auto room = counter->boundsIn(*counter).width * 0.9;
    auto number = counter->add<VistrelNumberSpriteSheet>(digits);
    number->setOffset(-10);
    number->setGrouped(true);
    // The final win is set first because its width decides the scale: 600 wide with room for 450
    // gives 0.75. Then the number goes back to 0 and counts up at that scale.
    number->setValue(static_cast<double>(_win));
    if (room > 0) number->setScale(std::min(1.0, room / number->width())); // the largest wins are wider than the plate
    number->setValue(0);
    animate(*clock, this, number, 4, ease::linear)
        .property(&DigitalNumberSprite::value, &DigitalNumberSprite::setValue, static_cast<double>(_win));
}

// Calls itself at the end of each turn, adding look().turn to the angle reached: 0, 15, 30 for the
// big win. Linear easing hides the joints. The rays are made on the first call, and without them
// the turning never begins.
void WinCelebration::shine() {
    if (light->children().empty()) {
        auto rays = _config->getAnimation("megawin_bigCircle");
        if (!rays) return;
        rays->centerPivot();
        rays->setPosition(0, 0);
        light->addChild(rays);
        light->setScale(6);
    }
    animate(*clock, this, light, 4, ease::linear)
        .rotation(light->rotation() + look().turn)
        .onEnd(&WinCelebration::shine);
}

void WinCelebration::close() {
    if (auto* group = title->childNamed("sparkles")) group->cleanUp();
    animate(*clock, this, light, 1.2, ease::linear).alpha(0);
    animate(*clock, this, counter, 1.2, ease::linear).alpha(0).scale(2);
}

// Reached from the end of the timeline or when the celebration is taken away early, so a second
// call does nothing. The clock is cancelled first so that no pending step touches cleaned parts.
// The callback is moved out before it is called, which keeps it to one call.
void WinCelebration::cleanUp() {
    if (cleaned()) return;
    if (clock) clock->cancel(this);
    VistrelSprite::cleanUp();
    std::exchange(_ended, {})();
}

Ref<VistrelMovieClip> WinCelebration::makeCoin() const {
    auto frames = pictures("megawin_coin_1");
    if (frames.empty()) return nullptr;
    auto coin = make<VistrelMovieClip>(frames);
    coin->setCurrentFrame(static_cast<int>(chance() * static_cast<double>(frames.size())));
    coin->setPivot(frames[0]->width() / 2, frames[0]->height() / 2);
    coin->setRotation(chance() * 2 * std::numbers::pi);
    return coin;
}

WinCelebration::Look AnimBigWin::look() const {
    return {.title = "bigwin_bigTxt",
            .sparkles = G::ANIM_BIG_WIN_TXT_GLOW_ITEM,
            .sparkleGroup = G::ANIM_BIG_WIN_TXT_MEDIATOR,
            .sparkleCount = 9,
            .turn = 15,
            .leaving = 1.8};
}

// From back to front: title, counter, light, coins. Here light and coins pass over the lettering,
// unlike in the mega win.
void AnimBigWin::arrange() {
    auto row = SlotViewConfig::row(G::ANIM_BIG_WIN_MEDIATOR);
    place(title, row, 4);
    place(counter, row, 6);
    place(light, row, 2);
    place(coins, row, 0);
}

// The title shrinks from 4.5 to a height of 1.7, stretches to 2.3 and settles at 2, like a bounce.
// Inner delays count from the first step, so open() comes at 0.25 + 0.3 + 0.2 = 0.75 seconds.
void AnimBigWin::dropTitle() {
    clock->after(0.25, this, [this] {
        auto falling = addFallingTitle();
        animate(*clock, this, falling, 0.2, ease::linear).alpha(1).scaleX(titleScale).scaleY(1.7);
        clock->after(0.15, this,
                     [this, falling] { animate(*clock, this, falling, 0.2, ease::linear).scaleX(1.8).scaleY(2.3); });
        clock->after(0.3, this, [this, falling] {
            animate(*clock, this, falling, 0.2, ease::linear).scale(titleScale).onEnd([this] { open(); });
        });
    });
}

void AnimBigWin::throwCoins() {
    constexpr int coinsInAll = 50;
    coins->addListener(ENTER_FRAME, this, &AnimBigWin::moveCoins);
    clock->every(0.05, this, &AnimBigWin::throwCoin, coinsInAll);
    // The throws take 2.5 seconds and the last coin gets 1.8 more, so the coins go 4.3 seconds
    // after open(), before the title has left.
    clock->after(0.05 * coinsInAll + 1.8, this, [this] { coins->cleanUp(); });
}

void AnimBigWin::throwCoin() {
    auto coin = makeCoin();
    if (!coin) return;
    // With a chance of 0.5 this is (2 + 2) * 100 = 400: an even coin flies at 100 - 400 = -300, to
    // the left, an odd one at 400, to the right. `up` is negated because y grows downwards.
    double aside = (2 + std::ceil(chance() * 3)) * 100;
    double up = (6 + std::ceil(chance() * 4)) * 100;
    // One to the left, one to the right.
    _flying.push_back({coin, _thrown++ % 2 ? aside : 100 - aside, -up});
    coins->addChild(coin);
}

void AnimBigWin::moveCoins(FrameEvent& event) {
    constexpr double gravity = 980, outOfSight = 800;
    // The binding must be a reference, as speedY builds up from frame to frame. A coin thrown at
    // -800 slows by 980 a second and turns after about 0.8 seconds. Below 800 it is left where it
    // is.
    for (auto& [coin, speedX, speedY] : _flying) {
        if (coin->y() > outOfSight) continue;
        speedY += gravity * event.seconds;
        coin->setPosition(coin->x() + speedX * event.seconds, coin->y() + speedY * event.seconds);
    }
}

WinCelebration::Look AnimMegaWin::look() const {
    return {.title = "megawin_bigTxt",
            .sparkles = G::ANIM_MEGA_WIN_TXT_GLOW_ITEM,
            .sparkleGroup = G::ANIM_MEGA_WIN_TXT_MEDIATOR,
            .sparkleCount = 10,
            .turn = 360,
            .leaving = 1.2};
}

void AnimMegaWin::arrange() {
    auto row = SlotViewConfig::row(G::ANIM_MEGA_WIN_MEDIATOR);
    place(light, row, 0);
    place(coins, row, 0);
    place(title, row, 0);
    place(counter, row, 2);
}

void AnimMegaWin::dropTitle() {
    // Two copies, one right behind the other.
    clock->after(0.25, this, [this] {
        auto first = addFallingTitle();
        animate(*clock, this, first, 0.2, ease::linear).alpha(1).scale(titleScale).onEnd([first] { first->cleanUp(); });
    });
    // Starts 0.05 seconds before the first copy lands and is cleaned up, so a title stays in view.
    // This slower copy alone calls open(), at 0.9 seconds.
    clock->after(0.4, this, [this] {
        animate(*clock, this, addFallingTitle(), 0.5, ease::linear).alpha(1).scale(titleScale).onEnd([this] {
            open();
        });
    });
}

// One ring at once and five more, the last after 3 seconds. Its coins fly for 2, so they are done
// at 5, before the show ends 5.4 seconds after open().
void AnimMegaWin::throwCoins() {
    throwRing();
    clock->every(0.6, this, &AnimMegaWin::throwRing, 5);
}

void AnimMegaWin::throwRing() {
    auto row = SlotViewConfig::row(G::ANIM_MEGA_WIN_COIN_MEDIATOR);
    if (row.size() < 4) return;
    auto ring = coins->add<VistrelSprite>();
    constexpr int coinsInRing = 30;
    for (int i = 0; i < coinsInRing; ++i) {
        auto coin = makeCoin();
        if (!coin) return;
        // Thirty steps of 12 degrees close the circle, each coin held back by up to 5 so that the
        // ring looks uneven. For i = 2 and a chance of 0.5 the angle is 36 - 3 = 33 degrees, and x
        // runs from about 31 to 576.
        double angle = (12 * i + 12 - std::floor(chance() * 6)) * std::numbers::pi / 180;
        double x = std::cos(angle), y = std::sin(angle);
        coin->setPosition(x * row[0], y * row[1]);
        coin->setScale(0.5);
        ring->addChild(coin);
        animate(*clock, this, coin, 2, ease::cubicIn)
            .x(x * (row[0] + row[2]))
            .y(y * (row[1] + row[3]))
            .scale(0.5 + 2.5 * chance())
            .onEnd([coin] { coin->cleanUp(); });
    }
}

void WinCelebrationMediator::onRemove() {
    // Sent before the base class lets go, since the trigger is still read from the view. It goes
    // out on an early removal too.
    dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, std::string(view().trigger()),
                                   true);
    SlotsMediatorBase::onRemove();
}

void PlayAnimCommand::execute() {
    auto& wish = event<PlayAnimEvent>();
    auto show = [&](const Ref<WinCelebration>& celebration, const LayoutRow& place) {
        auto at = SlotViewConfig::point(place);
        celebration->setPosition(at.x, at.y);
        injector().get<ViewPort>()->animationsContainer->addChild(celebration);
    };
    if (wish.animation == PlayAnimEvent::BIG_WIN)
        show(make<AnimBigWin>(wish.newValue, wish.ended), G::ANIM_BIG_WIN_ANIM_POS);
    else if (wish.animation == PlayAnimEvent::MEGA_WIN)
        show(make<AnimMegaWin>(wish.newValue, wish.ended), G::ANIM_MEGA_WIN_ANIM_POS);
    else
        wish.ended(); // whoever asked waits for it
}

} // namespace zumo
