/*
 * Shows a multiplier counting up to the drawn value, then plays the free spins with it. The
 * mediator loads the art, builds the screen and starts bubbleUp once the intro is complete; the
 * view then runs on timers and reports its stages by events, the last of which starts the spins.
 * The number moves from the screen to the view itself before the screen is cleared, and so stays
 * beside the reels. A game with no spins left skips all this and makes the end call.
 */
#include "slots/bonus/MultiplierGame.h"

#include "runtime/motion/Tween.h"
#include "slots/bonus/Layout.h"
#include "slots/bonus/Sounds.h"
#include "slots/core/Assets.h"
#include "slots/core/Formats.h"
#include "slots/shell/Layout.h"

namespace zumo {

namespace {
// The box is held by reference, so it must name a row that lives as long as the table, as the
// layout constants do.
struct MultiplierTheme {
    std::string_view game, id;
    std::string_view title, summary;
    bool grows;                               ///< along the path in its art
    const LayoutRow& box;                     ///< of what the number stands in
    std::string_view loop, count, pop, outro; ///< sounds
};
constexpr MultiplierTheme multiplierThemes[] = {
    {.game = ".splashdance.purple.BonusGamePurpleFish",
     .id = "9",
     .title = "PURPLE FISH ‘MULTIPLIER’ BONUS!",
     .summary = "purple_summary",
     .grows = true,
     .box = SlotViewConfigRoomKeys::BONUS_BUBBLE,
     .loop = sound::REEF_MUSIC,
     .count = sound::REEF_BUBBLES,
     .pop = sound::REEF_BUBBLE_BURSTS,
     .outro = sound::REEF_END},
    {.game = ".midnightexpresso.poet.BonusGamePoet",
     .id = "16",
     .title = "POET BONUS!",
     .summary = "poet_outro",
     .grows = false,
     .box = SlotViewConfigRoomKeys::BONUS_PAGE,
     .loop = sound::CAFE_MUSIC,
     .count = "",
     .pop = sound::CAFE_PICK,
     .outro = sound::CAFE_END},
};
const MultiplierTheme& multiplierTheme(const BonusGameDataVO& vo) {
    return lineOf(multiplierThemes, &MultiplierTheme::game, vo.game);
}

Point placeOf(const Value& place) { return {number(place["x"], 0), number(place["y"], 0)}; }
} // namespace

// Builds the number from the digit pictures, in one of two ways: a strip that already holds the
// sign is used as it is, otherwise the sign is a picture of its own put after the digits.
Ref<DigitalNumberSprite> BonusGamePurpleFish::makeLabel(const SlotRoom& room) const {
    auto& names = vo().assets["animations"];
    const bool hasSign = names.has("text_num_x"); // among its digits
    auto model = room.animations().getAnimationModel(text(names[hasSign ? "text_num_x" : "text_num"]));
    if (!model) throw std::runtime_error("it has no digits");
    auto digits = model->textures;
    if (hasSign) return make<DigitalNumberSprite>(digits);
    // Taken before the sign is added, so it is the sign's index: after ten digits, 0 to 9, the
    // sign lands at 10 and 'x' is mapped there.
    const auto place = digits.size();
    digits.push_back(room.picture(text(names["text_x"])));
    if (!digits.back()) throw std::runtime_error("it has no sign for its digits");
    return make<DigitalNumberSprite>(digits, DigitalNumberSprite::CharMap{{'x', place}});
}

void BonusGamePurpleFish::initView(const Ref<Texture>& place, const SlotRoom& room,
                                   const std::vector<std::string>& lines, const LayoutRow& box,
                                   const Ref<vec::Clip>& path, Clock& clock) {
    buildPlace(place, room, lines, clock);
    // The third value of a box is its width. It must be set before show runs at the end, which
    // fits the number to it.
    _widest = SlotViewConfig::row(box)[2];
    auto body = make<Sprite>();
    if (path) {
        // Art is drawn for 1280 units, and pictures for the layout.
        const double unit = SlotViewConfig::unit();
        auto stage = _screen->add<Sprite>();
        stage->setScale(unit);
        _path = stage->add<VistrelSyncAnimator>(path);
        // Held on its first frame until bubbleUp lets it run.
        _path->gotoAndStop(1);
        // As a child of the path, the body with bubble and number is carried along by it.
        _path->addChild(body);
        // Undoes the stage's scale for what is drawn for the layout: at a unit of 0.75, 0.75 times
        // 1/0.75 is 1 again.
        body->setScale(1 / unit);
        _bubble = make<BonusThing>(BUBBLE);
    } else {
        _screen->addChild(body);
        body->setPosition(placeOf(vo().assets["pos"]["text"]));
        auto model = room.animations().getAnimationModel(text(vo().assets["animations"]["bubble"]));
        // Only the first picture is used. Without a model the list is empty, and the constructor
        // of BonusThing throws.
        _bubble = make<BonusThing>(model ? std::vector{model->textures.at(0)} : std::vector<Ref<Texture>>());
        // The setting tells the corner, but a BonusThing is centred on its origin, so half its
        // size is added: 200 by 100 at (10, 20) is placed at (110, 70).
        _bubble->setPosition(placeOf(vo().assets["pos"]["bubbleOffset"]) +
                             Point{_bubble->width(), _bubble->height()} * 0.5);
    }
    body->addChild(_bubble);
    // Added after the bubble, so that the number lies in front of it.
    _label = makeLabel(room);
    body->addChild(_label);
    // The number shown starts as 0, so this 1 counts as a change and gives the label its first
    // text.
    show(1);
}

void BonusGamePurpleFish::show(std::int64_t multiplier) {
    // Counting calls this again and again with the same value; only a change reaches the label.
    if (std::exchange(_shown, multiplier) == multiplier) return;
    _label->setText(fmt::format("{}x", multiplier));
    // The natural width has to be measured at scale 1. Then a label 292 wide in a box of 146 gets
    // 0.5, and one that fits is not enlarged.
    _label->setScale(1);
    _label->setScale(std::min(1.0, _widest / _label->width()));
}

void BonusGamePurpleFish::bubbleUp(const Value& rewards, std::int64_t multiplier, bool isRightFree) {
    _isRightFree = isRightFree;
    const auto& list = rewards.items();
    const auto place = std::ranges::find(list, multiplier, [](auto& value) { return whole(value); });
    // Counts the entries up to and including the drawn one: for 3 in 1, 2, 3, 5 it is 3. A value
    // that is not in the list counts as its whole length.
    const auto last = place == list.end() ? std::ssize(list) : place - list.begin() + 1;
    // The list is captured by value, as the lambda runs four seconds after this call has returned.
    _clock->after(announced, this, [this, rewards, multiplier, last] {
        dispatchNativeEvent(BUBBLE_GROW);
        if (_path) _path->gotoAndPlay(1);
        const auto count = static_cast<double>(rewards.size());
        _counting = animate(*_clock, this, counts).number(0, count - 1, [this, rewards, multiplier](double at) {
            const auto reward = whole(rewards[static_cast<std::size_t>(at)]);
            // Entries above the drawn multiplier are left out, so the number does not overshoot
            // while the timer below is still running.
            if (reward <= multiplier) show(reward);
        });
        // The share of the counting time that falls to those entries: the fourth of ten gives 7 *
        // 4 / 10 = 2.8 seconds. An empty list bursts at once.
        _clock->after(count > 0 ? counts * static_cast<double>(last) / count : 0, this,
                      [this, multiplier] { blowBubble(multiplier); });
    });
}

void BonusGamePurpleFish::blowBubble(std::int64_t multiplier) {
    // Must come first, or a later step of the count could write over the final number.
    _counting->stop();
    if (_path) _path->stop();
    // Sets the drawn value even if counting had not reached it or the list lacks it.
    show(multiplier);
    say({fmt::format("ALL WINS MULTIPLIED BY {}x!", multiplier)});
    dispatchNativeEvent(BUBBLE_POP);

    // The number leaves it, just as large as it is.
    const auto before = _label->boundsIn(*this);
    // Now a child of the view and no longer of the screen, it outlasts the clear that comes with
    // START_SPIN.
    addChild(_label);
    _label->setPosition(before.center());
    // If it was 120 wide and is 80 after the move, its scale grows by 1.5 and the eye sees no
    // jump.
    _label->setScale(_label->scaleX() * before.width / _label->boundsIn(*this).width);
    _bubble->burst(*_clock);
    const auto place = SlotViewConfig::row(_isRightFree ? SlotViewConfigRoomKeys::BONUS_GAME_PURPLE_FISH
                                                        : SlotViewConfigRoomKeys::BONUS_BADGE_AT_LEFT);
    // Width divided by scale is the natural width, so this fits the label into the third value of
    // the row: 328 natural in 164 gives 0.5. It is not enlarged beyond 1.
    const auto scale = std::min(1.0, place[2] * _label->scaleX() / _label->width());
    auto& target = vo().assets["pos"]["target"];
    // The target in the settings counts only while the right side is free; otherwise the place at
    // the left is used.
    const Point rest = _isRightFree && present(target) ? placeOf(target) : Point{place[0], place[1]};
    // With 0.8 seconds of delay, 2 of flight and 2.5 of rest, START_SPIN follows the burst after
    // 5.3 seconds.
    animate(*_clock, this, _label, flies, ease::quadInOut).x(rest.x).y(rest.y).scale(scale).delay(0.8).onEnd([this] {
        _clock->after(rests, this, [this] { dispatchNativeEvent(START_SPIN); });
    });
}

void BonusGamePurpleFishMediator::showIntro() {
    if (whole(initData()["feature_pending_count"]) <= 0) return makeGameEndCall(); // only the end is missing
    playLoop(std::string(multiplierTheme(vo()).loop), "bonus_bg_loop");
    loadPlace([this](auto& place) {
        // Kept in a member because build may run only after the clip has been loaded.
        _place = place;
        if (!multiplierTheme(vo()).grows) return build(nullptr);
        // Loaded under the name by which initView makes its bubble.
        loadRig(BonusGamePurpleFish::BUBBLE, text(vo().assets["assets"]["bubble_glow"]), "bubble_glow");
        loadClip(text(vo().assets["assets"]["swf_1"]),
                 [this](const Ref<vec::Clip>& art) { build(Ref<vec::Clip>(art->find<vec::Clip>("bubble_anim_ref"))); });
    });
}

void BonusGamePurpleFishMediator::build(const Ref<vec::Clip>& path) {
    auto& theme = multiplierTheme(vo());
    const auto spins = whole(initData()["feature_pending_count"]);
    screen().initView(_place, *room,
                      {std::string(theme.title),
                       fmt::format("YOU'VE EARNED {} {}!", spins, nounFor(spins, "FREE SPIN")),
                       "EVERY WIN IS MULTIPLIED"},
                      theme.box, path, *clock);
    // Ties one event of the view to one sound. The view of the sound's name is copied and points
    // into the static table, so it stays valid for later events.
    auto hear = [this](EventType type, std::string_view sound, const char* key) {
        view().nativeDispatcher().addListener(type, this, [=, this](Event&) { playSound(std::string(sound), key); });
    };
    hear(BonusGamePurpleFish::BUBBLE_GROW, theme.count, "bubble_grow");
    hear(BonusGamePurpleFish::BUBBLE_POP, theme.pop, "bubble_pop");
    listenToView(BonusGamePurpleFish::START_SPIN, [this](Event&) {
        guard([this] {
            // Takes away the place and its lines, while the number, moved out by blowBubble,
            // remains.
            screen().clear();
            FreeSpinsVO spins(vo().id, initData());
            spins.multiplier = static_cast<int>(whole(initData()["pick"]));
            spins.background = "";
            playFreeSpins(std::move(spins));
        });
    });
    // Called directly, as no popup is opened here, and last, so that the screen and its listeners
    // are ready before bubbleUp can start.
    introPopupCallback();
}

void BonusGamePurpleFishMediator::onIntroComplete() {
    screen().bubbleUp(initData()["list"], whole(initData()["pick"]), side->isFree(MachineSide::right));
}

void BonusGamePurpleFishMediator::gameEndCallListener(const Value& answer) {
    auto& theme = multiplierTheme(vo());
    stopSound("bonus_bg_loop");
    playSound(std::string(theme.outro), "bonus_result");
    showWin(theme.summary, answer);
}

void BonusGamePurpleFishMediator::tidyUp() {
    for (auto* key : {"bonus_bg_loop", "bonus_result"}) stopSound(key);
}

void installMultiplierGames(BonusGames& games) {
    for (auto& theme : multiplierThemes)
        games.add<BonusGamePurpleFish, BonusGamePurpleFishMediator>(std::string(theme.game), {std::string(theme.id)});
}

} // namespace zumo
