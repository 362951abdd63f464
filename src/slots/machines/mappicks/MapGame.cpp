#include "slots/machines/mappicks/MapGame.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/machines/mappicks/Layout.h"
#include "slots/machines/mappicks/Sounds.h"
#include "slots/room/Manner.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Backdrop.h"
#include "slots/shell/Layout.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

namespace Room = SlotViewConfigRoomKeys;

namespace {
struct Theme {
    std::string_view game;
    std::vector<std::string> ids = {};
    std::string_view intro = {}; ///< sounds; without one of its own the loop plays under the intro as well
    std::string_view loop, pick, outro;
    Color letters = 0xFFFFFF;
    bool groupsThousands = true;
};

const Theme themes[] = {
    {.game = ".gt.BonusGameGT",
     .ids = {"3"},
     .loop = sound::POST_MUSIC,
     .pick = sound::POST_PICK,
     .outro = sound::POST_END},
    {.game = ".at.BonusGameAT",
     .intro = sound::PLANETS_INTRO,
     .loop = sound::PLANETS_MUSIC,
     .pick = sound::PLANETS_PICK,
     .outro = sound::PLANETS_END,
     .letters = 0xFFFF00},
    {.game = ".jb.BonusGameJB",
     .ids = {"12"},
     .loop = sound::SHOP_MUSIC,
     .pick = sound::SHOP_PICK,
     .outro = sound::SHOP_END,
     .groupsThousands = false},
};

const Theme& themeOf(const BonusGameDataVO& vo) { return lineOf(themes, &Theme::game, vo.game); }

constexpr double doorsTake = 0.8;
} // namespace

void BonusMapGame::build(const Ref<Texture>& background, const AnimationsPool& pictures, Clock& clock) {
    _clock = Ref<Clock>(&clock);
    auto screen = SlotViewConfig::board();
    auto land = add<Backdrop>(background);
    land->setPosition((screen.x - background->width()) / 2, (screen.y - background->height()) / 2);

    _places = add<Sprite>();
    for (auto& [number_, settings] : vo().assets["symbols"].members()) {
        auto picture = pictures.getAnimation(text(settings["place_anim_id"]));
        if (!picture) throw std::runtime_error("there is no picture of place " + number_);
        auto place = _places->add<PlaceButton>();
        place->addChild(picture);
        place->setPosition(number(settings["x"], 0), number(settings["y"], 0));
        animate(clock, this, place, 1, ease::linear).alpha(0.6).repeat(Motion::forever).yoyo();
        place->addListener(PlaceButton::TRIGGERED, this, [this, place = place.get()](Event&) {
            dispatchNativeEvent<PlaceEvent>(PlaceButton::CLICK, Ref<PlaceButton>(place));
        });
        ++_placesLeft;
    }

    if (auto door = pictures.getAnimation(vo().asset("door"))) {
        _doors = add<Sprite>();
        _doors->addChild(door);
        auto right = _doors->add<Sprite>();
        right->addChild(pictures.getAnimation(vo().asset("door")));
        right->setScaleX(-1);
        right->setPosition(screen.x, 0);
    }

    auto frame = pictures.getAnimation(vo().asset("winMeter"));
    if (!frame) throw std::runtime_error("its counters have no frame");
    frame->setPosition(0, screen.y - frame->height());
    addChild(frame);
    auto box = SlotViewConfig::row(Room::GT_BONUS_SPINS_TF);
    const LayoutRow* corners[] = {&Room::GT_TURN_TXT_POS, &Room::GT_BONUS_TXT_POS, &Room::GT_SPINS_TXT_POS};
    for (std::size_t i = 0; i < counterCount; ++i) {
        _counters[i] =
            add<TextField>(box[0], box[1], "0", TextStyle{.font = "Impact", .size = box[2], .color = 0xFFFFFF});
        _counters[i]->setAutoFit(true);
        _counters[i]->setPosition(SlotViewConfig::point(*corners[i]));
    }
    auto sizes = SlotViewConfig::row(Room::BONUS_GAME_GT_MEDIATOR);
    _pickStars = addStars(sizes[0]);
    _counterStars = addStars(sizes[1]);
}

Ref<SpriterAnimation> BonusMapGame::addStars(double size) {
    auto stars = SpriterMCFactory::generateInstance(STARS, size);
    stars->setTouchable(false);
    stars->setVisible(false);
    stars->addListener(SpriterMC::COMPLETE, this, [stars = stars.get()](Event&) { stars->setVisible(false); });
    addChild(stars);
    return stars;
}

void BonusMapGame::shine(SpriterAnimation& stars, Point where) {
    stars.setPosition(where);
    stars.setVisible(true);
    stars.setLoop(false);
    stars.setCurrentFrame(0);
    stars.play();
}

void BonusMapGame::hideStars() {
    _pickStars->setVisible(false);
    _counterStars->setVisible(false);
}

void BonusMapGame::moveDoors(bool open, std::function<void()> done) {
    if (!_doors) return done();
    auto& doors = _doors->children();
    const double width = doors[0]->width();
    _doors->setVisible(true);
    animate(*_clock, this, doors[0], doorsTake, ease::linear).x(open ? -width : 0);
    animate(*_clock, this, doors[1], doorsTake, ease::linear)
        .x(open ? 3 * width : 2 * width)
        .onEnd([this, open, done = std::move(done)] {
            _doors->setVisible(!open);
            done();
        });
}

void BonusMapGame::reveal(PlaceButton& place, const std::string& message, Color color) {
    --_placesLeft;
    stopMotionsOf(&place);
    place.setVisible(false);
    auto middle = place.boundsIn(*this).center();
    shine(*_pickStars, middle);

    auto row = SlotViewConfig::row(Room::WIN_VALUE_TXT_PTS);
    auto words = _places->add<TextField>(
        row[0], row[1], message,
        TextStyle{
            .font = "Impact", .size = row[2], .color = color, .outlineWidth = row[2] / 6, .outlineColor = 0x2A1408});
    words->setAutoFit(true);
    words->setTouchable(false);
    auto screen = SlotViewConfig::board();
    words->setPosition(std::clamp(middle.x - row[0] / 2, row[3], screen.x - row[0] - row[3]), middle.y - row[1] / 2);
    words->setAlpha(0);
    animate(*_clock, this, words, 0.5, ease::linear).alpha(1);
}

void BonusMapGame::showCount(Counter counter, std::int64_t number, bool withStars) {
    auto& field = *_counters[counter];
    field.setText(formatUint(number));
    if (withStars) shine(*_counterStars, field.boundsIn(*this).center());
}

void BonusMapGameMediator::init() {
    _reported = whole(initData()["choices_left"]) == 0;
    _turnsLeft = whole(initData()["picks_awarded"]);
    if (_reported) return;
    loadRig(BonusMapGame::STARS, vo().asset("star_scml_path"), "bonus_tot_star");
    loadPicture(vo().asset("bg_asset_id"), [this](auto& background) { onBackground(background); });
    listenToView(PlaceButton::CLICK, &BonusMapGameMediator::onPlaceSelect);
}

void BonusMapGameMediator::showIntro() {
    auto& theme = themeOf(vo());
    // The map was done before the game was cut off: free spins or the end are missing.
    if (_reported) {
        playLoop(std::string(theme.loop), "bonus_bg_loop");
        return goOn();
    }
    if (theme.intro.empty())
        playLoop(std::string(theme.loop), "bonus_bg_loop");
    else
        playSound(std::string(theme.intro), "bonus_intro");
    BonusGameMediator::showIntro(
        "Bonus_Intro",
        Value::record(
            {{"rule", fmt::format("You Have {} Picks to Reveal Awards,  Including Coins, Free Spins", _turnsLeft)},
             {"level", "and Extra Picks!"}}));
}

void BonusMapGameMediator::onBackground(const Ref<Texture>& background) {
    screen().build(background, room->animations(), *clock);
    screen().showCount(BonusMapGame::turns, _turnsLeft, false);
}

void BonusMapGameMediator::onIntroComplete() {
    if (auto& theme = themeOf(vo()); !theme.intro.empty()) {
        stopSound("bonus_intro");
        playLoop(std::string(theme.loop), "bonus_bg_loop");
    }
    if (_turnsLeft <= 0) return onPicksOver();
    if (!vo().assets.has("door")) return;
    after(1, [this] {
        playSound(sound::SHOP_DOOR, "bonus_doorOpen");
        screen().moveDoors(true, [] {});
    });
}

void BonusMapGameMediator::onPlaceSelect(PlaceEvent& event) {
    guard([&] {
        auto& order = initData()["picks"];
        if (_turnsLeft <= 0 || _picked.size() >= order.size()) return;
        auto& theme = themeOf(vo());
        auto& place = order[_picked.size()];
        _picked.push(place);
        auto& prize = initData()["map"][static_cast<std::size_t>(whole(place))];
        const auto value = whole(prize["value"]), extra = whole(prize["coins"]);
        --_turnsLeft;
        std::string message;
        if (auto type = text(prize["type"]); type == "coins") {
            _coins += value;
            message = "+ " + written(value) + " COINS";
            screen().showCount(BonusMapGame::coins, _coins, true);
        } else if (type == "picks") {
            _turnsLeft += value;
            message = "+\u00A0" + written(value) + "\u00A0" + nounFor(value, "PICK"); // on one line, below coins
            if (extra > 0) {
                _coins += extra;
                message = written(extra) + " COINS  " + message;
                screen().showCount(BonusMapGame::coins, _coins, false);
            }
        } else if (type == "freespins") {
            _wonSpins = true;
            _spins += value;
            message = "+ " + written(value) + " " + nounFor(value, "FREE SPIN");
            screen().showCount(BonusMapGame::freeSpins, _spins, true);
        }
        screen().reveal(*event.place, message, theme.letters);
        screen().showCount(BonusMapGame::turns, _turnsLeft, text(prize["type"]) == "picks");
        playSound(std::string(theme.pick), "bonus_mapPick");
        if (_turnsLeft <= 0 || screen().placesLeft() == 0 || _picked.size() >= order.size()) onPicksOver();
    });
}

void BonusMapGameMediator::onPicksOver() {
    screen().setTouchable(false);
    after(3, [this] {
        screen().hideStars();
        if (vo().assets.has("door")) playSound(sound::SHOP_DOOR, "bonus_doorOpen");
        screen().moveDoors(false, [this] { guard([this] { showFirstSummary(); }); });
    });
}

void BonusMapGameMediator::showFirstSummary() {
    if (_wonSpins)
        return showSummary("Bonus_TOT_Summarry_Win_2", Value::record({{"title", "Going to Free Spins Round!"},
                                                                      {"info1", "You Earned"},
                                                                      {"winnings", _spins},
                                                                      {"info2", "Free Spins!"}}));
    showSummary("Bonus_TOT_Summarry_Win_1",
                Value::record({{"title", "Congratulations!"}, {"info1", "Bonus Award Total"}, {"winnings", _coins}}));
}

void BonusMapGameMediator::summaryPopupCallback() {
    if (std::exchange(_reported, true)) return BonusGameMediator::summaryPopupCallback();
    endGame();
    start();
    tellPicks();
}

std::string BonusMapGameMediator::written(std::int64_t number) const {
    return themeOf(vo()).groupsThousands ? formatUint(number) : fmt::to_string(number);
}

void BonusMapGameMediator::tellPicks() {
    makeGameStartCall(Value::record({{"freespins_pending", _spins}, {"picks", _picked}}));
}

void ClassicMapGameMediator::tellPicks() {
    endGame(); // the last call tells the time of this one
    BonusMapGameMediator::tellPicks();
}

std::string ClassicMapGameMediator::written(std::int64_t number) const { return formatUint(number); }

void BonusMapGameMediator::gameStartCallListener(const Value&) { goOn(); }

void BonusMapGameMediator::goOn() {
    FreeSpinsVO spins(vo().id, initData());
    if (spins.pending <= 0) return onFreeSpinsOver();
    screen().setVisible(false);
    spins.total = static_cast<int>(whole(initData()["feature_total_count"]));
    playFreeSpins(std::move(spins));
}

void BonusMapGameMediator::onFreeSpinsOver() { makeGameEndCall(Value::record({{"coins", ""}, {"picks", _picked}})); }

void BonusMapGameMediator::gameEndCallListener(const Value& answer) {
    stopSound("bonus_bg_loop");
    // Who found nothing but coins has just read how many.
    if (!_wonSpins && _picked.size() > 0) return summaryPopupCallback();
    playSound(std::string(themeOf(vo()).outro), "bonus_result");
    showSummary("Bonus_TOT_Summarry_Win_1", Value::record({{"title", "Congratulations!"},
                                                           {"info1", "Bonus Award Total"},
                                                           {"winnings", whole(answer["bonusWins"])}}));
}

void BonusMapGameMediator::tidyUp() {
    for (auto* key : {"bonus_intro", "bonus_bg_loop", "bonus_mapPick", "bonus_result"}) stopSound(key);
}

void installMapGames(BonusGames& games, Manners& manners) {
    manners.inClassicRooms([](Manner& classic) { classic.replace<BonusMapGameMediator, ClassicMapGameMediator>(); });
    for (auto& theme : themes) {
        games.add<BonusMapGame, BonusMapGameMediator>(std::string(theme.game), theme.ids);
        games.addFiller(std::string(theme.game) + "IntroPopupFormater",
                        {{{"rule_txt", "rule"}, {"level_txt", "level"}}});
        games.addFiller(
            std::string(theme.game) + "MatchSummaryPopupFormater",
            {{{"title_txt", "title"}, {"info_1_txt", "info1"}, {"winnings_txt", "winnings"}, {"info_2_txt", "info2"}}});
    }
}

} // namespace zumo
