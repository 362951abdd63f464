/*
 * Runs a shooting gallery in which the wins are fixed beforehand and the player chooses the
 * moment. The mediator loads the rigs, shows the intro and then has the screen built. From there
 * each frame moves the ships, and a fired shot stays pending until a fitting ship crosses the
 * middle of the board. The end of the explosion books the win, and the end of the number's motion
 * opens the button again or closes the game. _shot points into the list of picks throughout, and
 * one shot is settled before the next can be fired.
 */
#include "slots/machines/spotlight/AlienShooter.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/machines/spotlight/Layout.h"
#include "slots/machines/spotlight/Sounds.h"
#include "slots/shell/Backdrop.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

namespace {
namespace Room = SlotViewConfigRoomKeys;

/// Six kinds of ships, two of each size. Every row holds them all, so no shot waits long.
constexpr std::size_t kindsOfSize = 2;
// A number here is an index into the six values of the start data, and divided by two it gives the
// size: 4 and 5 are the largest ships. Six neighbours hold all kinds, except across the seam where
// the band of 16 begins anew.
constexpr std::array<std::array<std::size_t, 16>, 3> alienShipSequence{{
    {1, 5, 3, 2, 4, 0, 1, 5, 3, 2, 4, 0, 1, 5, 3, 2},
    {4, 0, 3, 2, 1, 5, 4, 0, 3, 2, 1, 5, 4, 0, 3, 2},
    {4, 0, 1, 5, 3, 2, 4, 0, 1, 5, 3, 2, 4, 0, 1, 5},
}};
} // namespace

AlienShip::AlienShip(const Ref<Texture>& picture, std::string shipValue, std::size_t size)
    : shipValue(std::move(shipValue)) {
    auto ship = add<Image>(picture);
    // Three numbers for each size: size 1 skips three and takes 108, 58, 48.
    auto box = SlotViewConfig::row(Room::ALIEN_SHIP).subspan(3 * size, 3);
    for (auto [shift, color] : {std::pair(0.05, 0x1A0830u), {0.0, 0xFFFFFFu}}) { // the first one is its shadow
        // The parameter of the same name has been moved from by now, so the text must come from
        // the member.
        auto text = add<TextField>(box[0], box[1], this->shipValue,
                                   TextStyle{.font = "FuturaCondensedExtraBold", .size = box[2], .color = color});
        text->setAutoFit(true);
        text->setPosition((ship->width() - box[0]) / 2 + shift * box[2],
                          (ship->height() - box[1]) / 2 + shift * box[2]);
    }
    setTouchable(false);
}

void BonusGameCCC::initGameScreen(const Ref<Texture>& background, const AnimationsPool& pictures, Clock& clock) {
    _clock = Ref<Clock>(&clock);
    add<Backdrop>(background, Backdrop::drawnOut);
    addAlienShips(pictures);
    auto gun = SlotViewConfig::point(Room::CCC_GUN);
    for (std::size_t row = 0; row < _lasers.size(); ++row) {
        // The three beams stand on the same spot, and the row of the ship decides which one is
        // shown. The listener takes a bare pointer, since a Ref kept by the laser's own listener
        // would hold the laser for ever.
        auto& laser = _lasers[row] = addRig(LASERS[row], gun);
        laser->setVisible(false);
        laser->addListener(SpriterMC::COMPLETE, this, [laser = laser.get()](Event&) { laser->setVisible(false); });
    }
    _gun = addRig(METER, gun);
    _gun->setLoop(true);
    _gun->play();
    _explosion = addRig(EXPLOSION, {});
    _explosion->setVisible(false);
    // The points are booked when the explosion has played out, not when the shot strikes, so
    // without this event the game would stand still.
    _explosion->addListener(SpriterMC::COMPLETE, this, [this](Event&) { alienShipDestroyed(); });

    _fire = pictures.getAnimation(text(vo().assets["assets"]["fireButton"]));
    _digits = pictures.getAnimationModel(text(vo().assets["animations"]["text_num"]));
    // Better to fail while the screen is built than at the first hit, where the digits are used
    // without a check.
    if (!_fire || !_digits) throw std::runtime_error("it has no button or no digits");
    _fire->setPosition(SlotViewConfig::point(Room::CCC_FIRE_BUTTON));
    _fire->addListener(Button::TRIGGERED, this, [this](Event&) { triggerFire(); });
    addChild(_fire);

    _shotsLeft = addText(Room::CCC_SHOTS_LEFT, fmt::to_string(shotsLeft()), 0xFFFFFF);
    _scoreText = addText(Room::CCC_SCORE, "0", 0xFFF4B0);
    _info = addText(Room::CCC_INFO, "Tap FIRE", 0xFFFFFF);
    // Comes last, as moving the ships needs the rows, and a hit needs the rigs and texts.
    addListener(ENTER_FRAME, this, [this](Event& frame) { moveAlienShips(dynamic_cast<FrameEvent&>(frame).seconds); });
}

void BonusGameCCC::addAlienShips(const AnimationsPool& pictures) {
    auto& values = vo().trigger->initData["list"];
    auto places = SlotViewConfig::row(Room::CCC_ROWS);
    double highest = 0;
    for (std::size_t i = 0; i < _rows.size(); ++i) {
        auto& row = _rows[i];
        row.sprite = add<Sprite>();
        // With the layout's numbers the rows begin at 112, 280 and 448.
        row.sprite->setY(places[0] + static_cast<double>(i) * places[1]);
        for (auto kind : alienShipSequence[i]) {
            const auto size = kind / kindsOfSize;
            auto& look = vo().assets["symbols"][fmt::to_string(size + 1)];
            auto picture = pictures.getAnimationModel(text(look["ship_anim_id"]));
            if (!picture || picture->textures.empty()) throw std::runtime_error("it has no ships");
            auto ship = row.sprite->add<AlienShip>(picture->textures[0], text(values[kind]), size);
            ship->setX(row.length);
            // The gap is added after the last ship too, so the distance is also right at the seam
            // when a ship goes round.
            row.length += ship->width() + places[2];
            highest = std::max(highest, ship->height());
            row.ships.push_back(ship);
        }
    }
    // A second pass, because the greatest height is known only when all rows are filled. Lower
    // ships are centred within it.
    for (auto& row : _rows)
        for (auto& ship : row.ships) ship->setY((highest - ship->height()) / 2);
}

// The name must be one that the mediator's init has loaded. Rigs play once unless the caller turns
// the loop on, as for the gun.
Ref<SpriterAnimation> BonusGameCCC::addRig(const char* name, Point place) {
    auto rig = SpriterMCFactory::generateInstance(name, SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
    rig->setPosition(place);
    rig->setTouchable(false);
    rig->setLoop(false);
    addChild(rig);
    return rig;
}

Ref<TextField> BonusGameCCC::addText(const LayoutRow& place, std::string text, Color color) {
    auto box = SlotViewConfig::row(place);
    auto field = add<TextField>(box[0], box[1], std::move(text),
                                TextStyle{.font = "FuturaCondensedExtraBold", .size = box[2], .color = color});
    field->setAutoFit(true);
    field->setTouchable(false);
    field->setPosition(box[3], box[4]);
    return field;
}

void BonusGameCCC::moveAlienShips(double seconds) {
    if (_over) return;
    auto places = SlotViewConfig::row(Room::CCC_ROWS);
    const double width = SlotViewConfig::board().x;
    // The strip that counts as a hit is 12 wide, so it reaches 6 to either side of the board's
    // middle.
    const double left = (width - places[3]) / 2, right = left + places[3];
    for (std::size_t i = 0; i < _rows.size(); ++i) {
        auto& row = _rows[i];
        // The middle row flies to the right, the other two to the left.
        const double way = i == 1 ? 1 : -1;
        for (auto& ship : row.ships) {
            double x = ship->x() + way * places[4] * seconds;
            // A ship that has left is moved by the length of the whole band, which keeps all
            // distances. This stays unseen as long as the band is longer than the board and one
            // ship together. In the middle row the first frame already sends the ships that start
            // beyond the right edge round to the left.
            if (way < 0 ? x < -ship->width() : x > width) { // it comes in again at the other end
                x -= way * row.length;
                // A ship that was shot comes back whole on its next round.
                ship->setVisible(true);
            }
            ship->setX(x);
            // hit() clears _laserFired at once, so the remaining ships of this frame cannot take
            // the same shot.
            if (_laserFired && x < right && x + ship->width() > left && isTarget(*ship)) hit(i, *ship);
        }
    }
}

bool BonusGameCCC::isTarget(const AlienShip& ship) const {
    // Asked only while a shot is pending, and triggerFire() takes none when the picks are used up,
    // so _shot lies within the list. With ships of 5, 10 and 20, a pick of 20 waits for a 20,
    // while a pick of 7 takes the first ship that comes.
    auto target = text(targets()[_shot]);
    // A number that no ship bears would never be hit: then any ship will do.
    auto bearsIt = [&](const Value& value) { return text(value) == target; };
    return ship.shipValue == target || std::ranges::none_of(vo().trigger->initData["list"].items(), bearsIt);
}

void BonusGameCCC::triggerFire() {
    if (_laserFired || shotsLeft() == 0) return;
    // This only registers the shot; the next frames look for its ship.
    _laserFired = true;
    setFireOpen(false);
}

void BonusGameCCC::setFireOpen(bool open) {
    // From the hit until the number has gone _laserFired is already false, and it is the closed
    // button that holds off another shot.
    _fire->setEnabled(open);
    _fire->setTouchable(open);
}

void BonusGameCCC::hit(std::size_t row, AlienShip& ship) {
    _laserFired = false;
    auto& laser = *_lasers[row];
    const auto box = ship.boundsIn(*this);
    // The angle is measured from straight up: with the gun at (640, 640) and a ship at (700, 200)
    // it is atan2(60, 440), about 0.14 radians to the right.
    const auto aim = box.center();
    // The beam points upwards; the ship is a little aside.
    laser.setRotation(std::atan2(aim.x - laser.x(), laser.y() - aim.y));
    laser.setVisible(true);
    laser.stop();
    laser.play();
    dispatchNativeEvent(ON_FIRE_CLICK);

    ship.setVisible(false);
    _explosion->setPosition(aim);
    _explosion->setScale(box.width / _rows[row].ships[0]->width());
    _explosion->setVisible(true);
    _explosion->stop();
    _explosion->setPlaybackSpeed(2);
    _explosion->play();
    // Runs on the clock, whatever the length of the explosion.
    _clock->after(0.7, this, [this] { dispatchNativeEvent(ON_SHIP_DESTROY); });
}

void BonusGameCCC::alienShipDestroyed() {
    _explosion->setVisible(false);
    // The pick counts and not the number on the ship, which may differ when any ship would do. The
    // index moves on here, so shotsLeft() below no longer includes this shot: with three picks it
    // gives 2 after the first.
    const auto value = whole(targets()[_shot++]);
    _score += value;
    _scoreText->setText(formatUint(_score));
    _shotsLeft->setText(fmt::to_string(shotsLeft()));
    _info->setText(shotsLeft() > 1 ? fmt::format("{} Shots Left", shotsLeft()) : "Last Shot!");

    _hitValue = add<DigitalNumberSprite>(_digits->textures);
    _hitValue->setGrouped(true);
    _hitValue->setValue(static_cast<double>(value));
    _hitValue->setPosition(_explosion->position());
    _hitValue->setScale(0.5);
    // Grows for 0.1 seconds, stays for 1 and shrinks for 0.5, so the button opens about 1.6
    // seconds after the explosion.
    animate(*_clock, this, _hitValue, 0.1, ease::linear).scale(1).onEnd([this] {
        animate(*_clock, this, _hitValue, 0.5, ease::cubicIn).scale(0).delay(1).onEnd(&BonusGameCCC::removeAlienScore);
    });
    dispatchNativeEvent(PLAY_COIN_SOUND);
}

void BonusGameCCC::removeAlienScore() {
    _hitValue->removeFromParent();
    if (shotsLeft() > 0) return setFireOpen(true);
    _over = true;
    _info->setText("");
    _gun->setVisible(false);
    dispatchNativeEvent(ON_BONUS_RESULTS);
    dispatchNativeEvent(BONUS_END);
}

void BonusGameCCCMediator::init() {
    auto load = [this](const char* name, const char* file, const char* texture) {
        loadRig(name, text(vo().assets["scml_asset_ids"][file]), texture);
    };
    load(BonusGameCCC::METER, "meter_anim", "CCC_bns1_meterFull");
    load(BonusGameCCC::EXPLOSION, "ship_anim", "CCC_bns1_ship_smoke1");
    // In the order of LASERS, from top to bottom, which is also the order of the rows.
    const char* beams[] = {"fireTop_anim", "fireMid_anim", "fireBtm_anim"};
    for (std::size_t i = 0; i < std::size(beams); ++i) load(BonusGameCCC::LASERS[i], beams[i], "CCC_bns1_ship_ufo");

    loadPicture(vo().asset("bg_asset_id"), [this](auto& background) { _background = background; });
    listenToView(BonusGameCCC::ON_BONUS_RESULTS, &BonusGameCCCMediator::onResults);
    listenToView(BonusGameCCC::BONUS_END, &BonusGameCCCMediator::onEnd);
    // The first entry sets the tuple type for the others, hence the explicit std::string.
    auto sounds = {std::tuple(BonusGameCCC::ON_FIRE_CLICK, std::string(sound::SAUCER_SHOT), "fire_click"),
                   {BonusGameCCC::ON_SHIP_DESTROY, sound::SAUCER_HIT, "ship_destroy"},
                   {BonusGameCCC::PLAY_COIN_SOUND, room->sound("coin_loop"), "coinTally"}};
    for (auto& [event, sound, key] : sounds)
        view().nativeDispatcher().addListener(event, this,
                                              [this, sound = sound, key = key](Event&) { playSound(sound, key); });
}

void BonusGameCCCMediator::showIntro() {
    const auto shots = initData()["picks"].size();
    // Without shots there is nothing to play, and the game ends before a screen is built.
    if (shots == 0) return makeGameEndCall();
    playSound(sound::SAUCERS_INTRO, "bonus_intro");
    BonusGameMediator::showIntro(
        "Bonus_Intro",
        Value::record({{"rule", fmt::format("You've Got {} Shots to Blast Aliens and Win Awards!", shots)}}));
}

void BonusGameCCCMediator::onIntroComplete() {
    playLoop(sound::SAUCERS_MUSIC, "bonus_bg_loop");
    screen().initGameScreen(_background, room->animations(), *clock);
}

void BonusGameCCCMediator::onEnd() {
    guard([this] {
        endGame();
        // The picks go back as they came; the score is not sent.
        makeGameEndCall(Value::record({{"coins", ""}, {"picks", initData()["picks"]}}));
    });
}

void BonusGameCCCMediator::gameEndCallListener(const Value& answer) {
    stopSound("bonus_bg_loop");
    // The score is in bets per line: 35 at a bet of 20 wins 700.
    const auto bet = whole(answer["bet_per_line"]), won = screen().alienScore() * bet;
    showSummary("Bonus_Summarry_Win", Value::record({{"winnings", won},
                                                     {"totalWin", won},
                                                     {"alienScore", screen().alienScore()},
                                                     {"betPerLine", bet},
                                                     {"bonusWin", won}}));
}

} // namespace zumo
