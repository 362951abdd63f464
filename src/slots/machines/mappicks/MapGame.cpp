/*
 * Runs the map bonus games, from the tappable places to the free spins and the final summary. Each
 * tap takes the next prize in the server's order, adds it to the mediator's totals and has the
 * screen reveal it. When picking is over the doors shut and a summary opens; closing it reports
 * the picks, and the answer leads to free spins or straight to the end call. _reported tells that
 * first summary from the last one, and is set from the start when a resumed game has its map
 * behind it.
 */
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
/// By what the settings of rooms call them.
using Named = std::map<std::string_view, std::string_view>;

// One row of the table below. Fields that a row leaves out keep the defaults given here.
struct Theme {
    std::string_view game;
    std::vector<std::string> ids = {};
    Named sounds = {};          ///< in classic rooms; newer ones have theirs
    bool hasIntroSound = false; ///< else the loop plays under the intro as well
    /// Keeps its sounds and words wherever it is played, and its places are told in the screen's own units.
    bool isShop = false;
    Color letters = 0xFFFFFF;
};

// themeOf searches these rows by game and installMapGames registers each of them, so one row
// serves both.
const Theme themes[] = {
    {.game = ".gt.BonusGameGT",
     .ids = {"3"},
     .sounds = {{"bonus_bg_loop", sound::POST_MUSIC},
                {"map_pick", sound::POST_PICK},
                {"bonus_outro", sound::POST_END}}},
    {.game = ".at.BonusGameAT", .hasIntroSound = true, .letters = 0xFFFF00},
    {.game = ".jb.BonusGameJB",
     .ids = {"12"},
     .sounds = {{"bonus_bg_loop", sound::SHOP_MUSIC}, {"map_pick", sound::SHOP_PICK}, {"bonus_outro", sound::SHOP_END}},
     .isShop = true},
};

// wordsOf reads this with at(), which throws for a missing key, so each name it is asked for in a
// shop game needs an entry.
const Named shopWords{{"txtTitle", "Spy Shop Bonus!"},
                      {"txtRule", "You Have %n% Picks to Reveal Awards,  Including Coins, Free Spins"},
                      {"txtLevel", "and Extra Picks!"},
                      {"txtSummaryTitle", "Going to Free Spins Round!"},
                      {"txtInfo1", "You Earned"},
                      {"txtInfo2", "Free Spins!"},
                      {"txtSummaryTitle1", "Congratulations!"},
                      {"txtInfo3", "Bonus Award Total"}};

const Theme& themeOf(const BonusGameDataVO& vo) { return lineOf(themes, &Theme::game, vo.game); }

// In seconds. The slide and the timer that follows it share this value, so that the callback comes
// when the doors have arrived.
constexpr double doorsTake = 0.8;

/// Its corner stands where the settings say, as long as it has its own size.
void lay(DisplayObject& part, const Value& settings) {
    part.setPosition(number(settings["x"], 0), number(settings["y"], 0));
    part.centerPivot();
    // Scaled last, about the middle, so a part that grows spreads evenly to all sides instead of
    // away from its corner.
    part.setScale(number(settings["scale"], 1));
}
} // namespace

void BonusMapGame::build(const Ref<Texture>& background, const AnimationsPool& pictures, Clock& clock) {
    _clock = Ref<Clock>(&clock);
    auto screen = SlotViewConfig::board();
    auto& parts = vo().assets["anims"];
    auto land = add<Backdrop>(background);
    // Centred even when larger than the board: a picture 1200 wide on a board of 1000 starts at
    // -100 and loses 100 on either side. Settings for "bg" replace this position.
    land->setPosition((screen.x - background->width()) / 2, (screen.y - background->height()) / 2);
    if (parts.has("bg")) lay(*land, parts["bg"]);

    _places = add<Sprite>();
    // Outside the shop the settings are multiplied by twice the view's unit: were that unit 1.5,
    // an x of 100 would become 300.
    const double unit = themeOf(vo()).isShop ? 1 : 2 * SlotViewConfig::unit();
    for (auto& [number_, settings] : membersOf(vo().assets["symbols"])) {
        auto picture = pictures.getAnimation(text(settings["place_anim_id"]));
        if (!picture) throw std::runtime_error("there is no picture of place " + number_);
        auto place = _places->add<PlaceButton>();
        place->addChild(picture);
        place->setPosition(number(settings["x"], 0) * unit, number(settings["y"], 0) * unit);
        animate(clock, this, place, 1, ease::linear).alpha(0.6).repeat(Motion::forever).yoyo();
        // The listener hangs on the place itself, so it keeps a plain pointer; a Ref in there
        // would have the place holding on to itself.
        place->addListener(PlaceButton::TRIGGERED, this, [this, place = place.get()](Event&) {
            dispatchNativeEvent<PlaceEvent>(PlaceButton::CLICK, Ref<PlaceButton>(place));
        });
        ++_placesLeft;
    }

    const auto addPart = [&](const char* name) {
        auto part = pictures.getAnimation(text(parts[name]["id"]));
        // A place without a picture is an error, but these parts are optional. The empty result
        // lets the loop below skip a missing door.
        if (!part) return part;
        lay(*part, parts[name]);
        addChild(part);
        return part;
    };
    for (auto& [name, way] : {std::pair("left_door", -1), {"right_door", 1}})
        if (auto door = addPart(name)) {
            // Each door opens by its own width, away from the other. A left door 300 wide that is
            // shut at x 100 opens to -200, and a right one shut at 400 opens to 700.
            _doors.push_back({door, door->x(), door->x() + way * door->width()});
            door->setScaleX(-way * door->scaleX()); // both have the picture of the left one
        }
    for (auto* frame : {"bottom", "left", "winMeter"}) addPart(frame);

    auto box = SlotViewConfig::row(Room::GT_BONUS_SPINS_TF);
    // In the order of the Counter enum, because showCount uses its values as indexes.
    const LayoutRow* corners[] = {&Room::GT_TURN_TXT_POS, &Room::GT_BONUS_TXT_POS, &Room::GT_SPINS_TXT_POS};
    for (std::size_t i = 0; i < counterCount; ++i) {
        _counters[i] =
            add<TextField>(box[0], box[1], "0", TextStyle{.font = "Impact", .size = box[2], .color = 0xFFFFFF});
        _counters[i]->setAutoFit(true);
        _counters[i]->setPosition(SlotViewConfig::point(*corners[i]));
    }
    auto sizes = SlotViewConfig::row(Room::BONUS_GAME_GT_MEDIATOR);
    // Two separate bursts, since one tap can light up the place and a counter at the same moment.
    _pickStars = addStars(sizes[0]);
    _counterStars = addStars(sizes[1]);
}

// Makes a burst that is used again and again: shine shows and starts it, and its own COMPLETE
// hides it. It takes no touches, so it cannot get in the way of places beneath it.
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
    // Back to the first frame, so a burst that is still running starts afresh at the new spot.
    stars.setCurrentFrame(0);
    stars.play();
}

void BonusMapGame::hideStars() {
    _pickStars->setVisible(false);
    _counterStars->setVisible(false);
}

void BonusMapGame::moveDoors(bool open, std::function<void()> done) {
    // Without doors the callback runs at once, before this method returns; with doors it runs
    // after the slide. Callers must be ready for both.
    if (_doors.empty()) return done();
    for (auto& door : _doors) {
        door.leaf->setVisible(true);
        animate(*_clock, this, door.leaf, doorsTake, ease::linear).x(open ? door.open : door.closed);
    }
    _clock->after(doorsTake, this, [this, open, done = std::move(done)] {
        // Open doors are hidden altogether, which is why each slide first makes them visible
        // again.
        for (auto& door : _doors) door.leaf->setVisible(!open);
        done();
    });
}

void BonusMapGame::reveal(PlaceButton& place, const std::string& message, Color color) {
    // The count is unsigned and must not be lowered twice for one place. Hiding the place below
    // keeps it from being tapped again.
    --_placesLeft;
    stopMotionsOf(&place);
    place.setVisible(false);
    // Measured in the game's coordinates, where the stars live. _places is never moved, so the
    // same point also fits the words added inside it.
    auto middle = place.boundsIn(*this).center();
    shine(*_pickStars, middle);

    auto row = SlotViewConfig::row(Room::WIN_VALUE_TXT_PTS);
    auto words = _places->add<TextField>(
        row[0], row[1], message,
        TextStyle{
            .font = "Impact", .size = row[2], .color = color, .outlineWidth = row[2] / 6, .outlineColor = 0x2A1408});
    words->setAutoFit(true);
    // The words may reach over neighbouring places, which must still get their taps.
    words->setTouchable(false);
    auto screen = SlotViewConfig::board();
    // Only x is kept on the board. With a width of 230, an edge of 8 and a board of 1000, a place
    // at 50 would put the words at -65, so they start at 8; one at 980 would give 865, so they
    // start at 762.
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
    _turnsLeft = whole(initData()["picks_awarded"]);
    // Reads _turnsLeft, so it comes after the line above. A finished map is not loaded or built at
    // all, and showIntro then skips the intro.
    _reported = isMapDone();
    if (_reported) return;
    loadRig(BonusMapGame::STARS, vo().asset("star_scml_path"), "bonus_tot_star");
    auto& land = vo().assets["anims"]["bg"]["id"];
    loadPicture(land.isMissing() ? vo().asset("bg_asset_id") : text(land),
                [this](auto& background) { onBackground(background); });
    listenToView(PlaceButton::CLICK, &BonusMapGameMediator::onPlaceSelect);
}

bool BonusMapGameMediator::isMapDone() const {
    auto& record = initData();
    // When the record has this count it decides alone, and the picks and spins below are not
    // looked at.
    if (auto& choices = record["choices_left"]; present(choices)) return whole(choices) == 0;
    auto& spins = record["feature_pending_count"];
    // Fewer spins pending than the total means that some were played, and so that the map is
    // behind: 5 of 10 says done, 10 of 10 does not.
    return _turnsLeft <= 0 || (present(spins) && whole(spins) < whole(record["feature_total_count"]));
}

std::string BonusMapGameMediator::soundOf(std::string_view name) const {
    // at() throws for a name that the row lacks. The shop row has no "bonus_intro", which is asked
    // for only when hasIntroSound is set.
    if (auto& theme = themeOf(vo()); theme.isShop) return std::string(theme.sounds.at(name));
    // A room has one sound of a name. Its second map brings others.
    auto& own = vo().assets["sounds"][name];
    return own.isMissing() ? room->sound(name) : text(own);
}

// Here the table comes first for each theme, and a name it does not list falls back to the room's
// or the game's own sound.
std::string ClassicMapGameMediator::soundOf(std::string_view name) const {
    auto& sounds = themeOf(vo()).sounds;
    auto own = sounds.find(name);
    return own == sounds.end() ? BonusMapGameMediator::soundOf(name) : std::string(own->second);
}

std::string BonusMapGameMediator::wordsOf(std::string_view name) const {
    return themeOf(vo()).isShop ? std::string(shopWords.at(name)) : vo().asset(name);
}

void BonusMapGameMediator::showIntro() {
    // The map was done before the game was cut off: free spins or the end are missing.
    if (_reported) {
        playLoop(soundOf("bonus_bg_loop"), "bonus_bg_loop");
        return goOn();
    }
    if (themeOf(vo()).hasIntroSound)
        playSound(soundOf("bonus_intro"), "bonus_intro");
    else
        playLoop(soundOf("bonus_bg_loop"), "bonus_bg_loop");
    auto rule = wordsOf("txtRule");
    // Puts the number of picks in place of the first mark, so 5 turns give "You Have 5 Picks"; a
    // rule without the mark stays as it is.
    if (auto at = rule.find("%n%"); at != std::string::npos) rule.replace(at, 3, fmt::to_string(_turnsLeft));
    BonusGameMediator::showIntro(
        "Bonus_Intro", Value::record({{"title", wordsOf("txtTitle")}, {"rule", rule}, {"level", wordsOf("txtLevel")}}));
}

void BonusMapGameMediator::onBackground(const Ref<Texture>& background) {
    // The counters are made by build, so the number of turns can be shown only after it.
    screen().build(background, room->animations(), *clock);
    screen().showCount(BonusMapGame::turns, _turnsLeft, false);
}

void BonusMapGameMediator::onIntroComplete() {
    if (themeOf(vo()).hasIntroSound) {
        // The loop was held back while the intro had a sound of its own; otherwise it has been
        // playing since showIntro.
        stopSound("bonus_intro");
        playLoop(soundOf("bonus_bg_loop"), "bonus_bg_loop");
    }
    if (!screen().hasDoors()) return;
    after(1, [this] {
        playSound(sound::SHOP_DOOR, "bonus_doorOpen");
        screen().moveDoors(true, [] {});
    });
}

void BonusMapGameMediator::onPlaceSelect(PlaceEvent& event) {
    guard([&] {
        auto& order = initData()["picks"];
        // The number of picks made is also the index of the next prize: after two taps the third
        // entry is due. A tap without a turn or an entry left changes nothing.
        if (_turnsLeft <= 0 || _picked.size() >= order.size()) return;
        auto& place = order[_picked.size()];
        _picked.push(place);
        auto& prize = initData()["map"][text(place)];
        const auto value = whole(prize["value"]), extra = whole(prize["coins"]);
        auto type = text(prize["type"]);
        // The type is compared in capitals below, whatever case it came in. toupper needs a value
        // that fits an unsigned char, hence the parameter type.
        std::ranges::transform(type, type.begin(), [](unsigned char c) { return std::toupper(c); });
        // The tap is paid for before its prize counts: with 1 turn left, a prize of 2 picks goes
        // from 0 to 2 and the game continues.
        --_turnsLeft;
        // A type that none of the branches knows keeps this message; it costs a turn but adds to
        // no total.
        auto message = "+ " + written(value) + " " + type;
        if (type == "COINS") {
            _coins += value;
            screen().showCount(BonusMapGame::coins, _coins, true);
        } else if (type == "PICKS") {
            _turnsLeft += value;
            message = "+\u00A0" + written(value) + "\u00A0" + nounFor(value, "PICK"); // on one line, below coins
            if (extra > 0) {
                _coins += extra;
                message = written(extra) + " COINS  " + message;
                // No stars here, because the counters share one burst and the turns counter gets
                // it below.
                screen().showCount(BonusMapGame::coins, _coins, false);
            }
        } else if (type == "FREESPINS") {
            _wonSpins = true;
            _spins += value;
            message = "+ " + written(value) + " " + nounFor(value, "FREE SPIN");
            screen().showCount(BonusMapGame::freeSpins, _spins, true);
        }
        screen().reveal(*event.place, message, themeOf(vo()).letters);
        screen().showCount(BonusMapGame::turns, _turnsLeft, type == "PICKS");
        playSound(soundOf("map_pick"), "bonus_mapPick");
        // Asked after reveal has lowered placesLeft and after won picks were added. Whichever runs
        // out first, turns, places or drawn prizes, ends the map.
        if (_turnsLeft <= 0 || screen().placesLeft() == 0 || _picked.size() >= order.size()) onPicksOver();
    });
}

void BonusMapGameMediator::onPicksOver() {
    // Locked at once, so that no tap comes in during the three seconds in which the last prize can
    // be read.
    screen().setTouchable(false);
    after(3, [this] {
        screen().hideStars();
        if (screen().hasDoors()) playSound(sound::SHOP_DOOR, "bonus_doorOpen");
        screen().moveDoors(false, [this] { guard([this] { _wonSpins ? tellSpins() : tellCoins(_coins); }); });
    });
}

void BonusMapGameMediator::tellSpins() {
    showSummary("Bonus_TOT_Summarry_Win_2", Value::record({{"title", wordsOf("txtSummaryTitle")},
                                                           {"info1", wordsOf("txtInfo1")},
                                                           {"winnings", _spins},
                                                           {"info2", wordsOf("txtInfo2")}}));
}

// Serves two moments: after a map that gave no free spins, with the coins counted here, and at the
// very end, with the server's total.
void BonusMapGameMediator::tellCoins(std::int64_t won) {
    showSummary(
        "Bonus_TOT_Summarry_Win_1",
        Value::record({{"title", wordsOf("txtSummaryTitle1")}, {"info1", wordsOf("txtInfo3")}, {"winnings", won}}));
}

void BonusMapGameMediator::summaryPopupCallback() {
    // The first summary to close finds the flag unset and reports the picks; a later one goes on
    // to the base class, which finishes the game.
    if (std::exchange(_reported, true)) return BonusGameMediator::summaryPopupCallback();
    endGame();
    start();
    tellPicks();
}

std::string BonusMapGameMediator::written(std::int64_t number) const {
    return themeOf(vo()).isShop ? fmt::to_string(number) : formatUint(number);
}

void BonusMapGameMediator::tellPicks() {
    makeGameStartCall(Value::record({{"freespins_pending", _spins}, {"picks", _picked}}));
}

void ClassicMapGameMediator::tellPicks() {
    endGame(); // the last call tells the time of this one
    BonusMapGameMediator::tellPicks();
}

// Drops the exception made for the shop, whose numbers are written as plain digits elsewhere.
std::string ClassicMapGameMediator::written(std::int64_t number) const { return formatUint(number); }

void BonusMapGameMediator::gameStartCallListener(const Value&) { goOn(); }

void BonusMapGameMediator::goOn() {
    FreeSpinsVO spins(vo().id, initData());
    spins.total = static_cast<int>(whole(initData()["feature_total_count"]));
    // A resumed game has no picks in _picked and keeps what the record says. After a map played
    // just now the totals counted here replace it: 10 spins and 500 coins give 10 pending of 10,
    // with earnings of 500.
    if (_picked.size() > 0) { // he has found all of it just now
        spins.pending = spins.total = static_cast<int>(_spins);
        spins.earnings = _coins;
    }
    // A map with nothing but coins comes this way too, and sends the end call without any spins.
    if (spins.pending <= 0) return onFreeSpinsOver();
    screen().setVisible(false);
    playFreeSpins(std::move(spins));
}

void BonusMapGameMediator::onFreeSpinsOver() { makeGameEndCall(Value::record({{"coins", ""}, {"picks", _picked}})); }

void BonusMapGameMediator::gameEndCallListener(const Value& answer) {
    stopSound("bonus_bg_loop");
    // Who found nothing but coins has just read how many.
    if (!_wonSpins && _picked.size() > 0) return summaryPopupCallback();
    playSound(soundOf("bonus_outro"), "bonus_result");
    tellCoins(whole(answer["bonusWins"]));
}

void BonusMapGameMediator::tidyUp() {
    // These are the keys under which the sounds were started, not the ids that soundOf returns.
    for (auto* key : {"bonus_intro", "bonus_bg_loop", "bonus_mapPick", "bonus_result"}) stopSound(key);
}

void installMapGames(BonusGames& games, Manners& manners) {
    manners.inClassicRooms([](Manner& classic) { classic.replace<BonusMapGameMediator, ClassicMapGameMediator>(); });
    for (auto& theme : themes) {
        games.add<BonusMapGame, BonusMapGameMediator>(std::string(theme.game), theme.ids);
        // Pairs a text field of the popup with a key of the records built in showIntro, tellSpins
        // and tellCoins, so a key renamed there must be renamed here.
        games.addFiller(std::string(theme.game) + "IntroPopupFormater",
                        {{{"title_txt", "title"}, {"rule_txt", "rule"}, {"level_txt", "level"}}});
        games.addFiller(
            std::string(theme.game) + "MatchSummaryPopupFormater",
            {{{"title_txt", "title"}, {"info_1_txt", "info1"}, {"winnings_txt", "winnings"}, {"info_2_txt", "info2"}}});
    }
}

} // namespace zumo
