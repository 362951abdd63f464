/*
 * Runs a bonus race in which two carts follow a course and collect money bags for their teams. The
 * view shows the team buttons, and the choice goes through the mediator to the server; the answer
 * brings the bags' values and starts the countdown. From then on one tween drives the race:
 * drive() takes the bags that are due and places both carts between the last bag and the next.
 * RACE_OVER leads the mediator to the end call, whose answer fills the summary. The bags' order
 * and times come from the room's settings, so initView must have run before any of this.
 */
#include "slots/machines/changingreels/TeamRace.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/machines/changingreels/Layout.h"
#include "slots/machines/changingreels/Sounds.h"
#include "slots/shell/Backdrop.h"

namespace zumo {

namespace {
// Times and places in the race both run from 0 to 1, and a time of 1 is raceTime seconds. The gap
// is how far the team that does not get a bag trails the one that does.
constexpr double raceTime = 10, behind = 0.03;
constexpr double atStart(BonusGameJam::Team team) { return team == BonusGameJam::PAYDOLLS ? 0 : behind; }
/// By their teams: what the server and the room's settings call them.
constexpr std::string_view bagLists[] = {"red_bags", "orange_bags"}, teamNames[] = {"redTeam", "orangeTeam"},
                           carts[] = {"redCart", "orangeCart"}, bags[] = {"redBag", "orangeBag"};
// The teams serve as indices into the lists above, so the enum and those lists must keep the same
// order.
constexpr BonusGameJam::Team teams[] = {BonusGameJam::PAYDOLLS, BonusGameJam::BOMBSHELLS};

Point pointOf(const Value& place) { return {number(place[0], 0), number(place[1], 0)}; }
} // namespace

void BonusGameJam::initView(const Ref<Texture>& course, const SlotRoom& room, Ref<Clock> clock) {
    _clock = std::move(clock);
    add<Backdrop>(course, Backdrop::drawnOut)->setTouchable(false);
    // Read before the carts are made, because addCart() sets them on the course at once.
    for (auto& place : vo().assets["course"].items()) _course.push_back(pointOf(place));
    const auto path = text(vo().trigger->initData["game_path_id"]);
    _moneyBags = addRig(room, "jam_moneybag_" + path);
    _jammer = addRig(room, "jam_game_" + path);
    addBags(room, path);
    for (auto team : teams) {
        // put() needs a stretch between two points. With a shorter course there are no carts, and
        // the race runs without them.
        if (auto cart = room.picture(vo().asset(carts[team])); cart && _course.size() > 1) addCart(team, cart);
        _scores[team] = addText(vo().assets["TextBox"][fmt::format("score_{}", teamNames[team])]);
        _scores[team]->setText("0");
    }
    if (_carts[_backed]) {
        auto size = SlotViewConfig::row(SlotViewConfigRoomKeys::RG_OWN_TEAM);
        _yours = addText({size[0], size[1]}, size[2], "YOURS");
        // Hidden until choose() knows which cart it belongs to.
        _yours->setVisible(false);
    }
    _raceTimeStart = addText(vo().assets["TextBox"]["raceTimeStart"]);
    _raceTimeStart->setVisible(false);
    if (auto& heading = vo().assets["TextBox"]["raceStarts"]; heading.isRecord()) {
        _raceStarts = addText(heading);
        _raceStarts->setVisible(false);
    }
    // Added last, so that the shade and the buttons lie over the course, the carts and the scores.
    addTeams(room);
}

Ref<SpriterAnimation> BonusGameJam::addRig(const SlotRoom& room, const std::string& param) {
    auto rig = room.rig(param, "bonus_animations/");
    if (!rig) return nullptr;
    rig->setTouchable(false);
    // It plays once, as race() takes the end of the jammer's rig for the end of the race.
    rig->setLoop(false);
    rig->stop();
    addChild(rig);
    return rig;
}

void BonusGameJam::addBags(const SlotRoom& room, const std::string& path) {
    auto& flags = vo().assets["bagsCollectionData"][path];
    auto& places = vo().assets["bagsPositionData"][path];
    auto& times = vo().assets["timeLineData"][path];
    // The three lists belong together by index, so differing lengths would mix up the bags. An
    // empty race is refused as well: race() and placeAt() count on a last bag.
    if (flags.empty() || places.size() != flags.size() || times.size() != flags.size())
        throw std::runtime_error(fmt::format("there is no race \"{}\"", path));
    for (std::size_t i = 0; i < flags.size(); ++i) {
        auto team = whole(flags[i][0]) == 1 ? PAYDOLLS : BOMBSHELLS;
        // Milliseconds become a share of the race: 4500 gives 0.45. drive() takes the bags in this
        // order, so their times have to rise.
        _bags.push_back({nullptr, pointOf(places[i]), team, number(times[i], 0) / (raceTime * 1000)});
        auto& bag = _bags.back();
        auto picture = room.picture(vo().asset(bags[team]));
        if (!picture) continue; // the rig has them
        bag.picture = add<Image>(picture);
        bag.picture->setTouchable(false);
        bag.picture->centerPivot();
        bag.picture->setPosition(bag.place);
    }
}

void BonusGameJam::addCart(Team team, const Ref<Texture>& picture) {
    _carts[team] = add<Image>(picture);
    // The pivot lies near the bottom edge, so the cart stands on the course and tilts about its
    // foot.
    _carts[team]->setPivot(picture->width() / 2, picture->height() * 0.9);
    _carts[team]->setTouchable(false);
    put(team, atStart(team), 0);
}

Ref<TextField> BonusGameJam::addText(Point size, double letters, const std::string& text) {
    auto field = add<TextField>(size.x, size.y, text,
                                TextStyle{.font = "FuturaCondensedExtraBold", .size = letters, .color = 0xFFF4B0});
    field->setAutoFit(true);
    field->setTouchable(false);
    field->centerPivot();
    return field;
}

Ref<TextField> BonusGameJam::addText(const Value& box) {
    const Point size{number(box["width"], 0), number(box["height"], 0)};
    // The line above the teams has its own word for it.
    auto field = addText(size, number(box[box.has("fontSize") ? "fontSize" : "font_size"], 0), text(box["text"]));
    // The settings give the upper left corner but the pivot is in the middle: a box 100 wide at x
    // = 40 is set at 90.
    field->setPosition(number(box["x"], 0) + size.x / 2, number(box["y"], 0) + size.y / 2);
    return field;
}

void BonusGameJam::addTeams(const SlotRoom& room) {
    _choice = add<Sprite>();
    const auto screen = SlotViewConfig::screen();
    auto shade = _choice->add<Quad>(screen.width, screen.height, 0x10061C);
    shade->setPosition(screen.x, screen.y);
    shade->setAlpha(0.55);
    _choice->addChild(addText(vo().assets["messageBar"]));
    for (auto team : teams) {
        auto& settings = vo().assets["Buttons"][fmt::format("{}Btn", teamNames[team])];
        auto button = room.animations().getAnimation(text(settings["anim_id"]));
        if (!button) throw std::runtime_error("a team has no button");
        const Point corner{number(settings["x"], 0), number(settings["y"], 0)};
        // Two rigs for each team, the first for being chosen and the second for being passed over.
        // They are children of the view and not of _choice, so they do not fade with the buttons.
        // Either may be missing.
        for (int place = 0; place < 2; ++place)
            if (auto& flip = _flips[team][static_cast<std::size_t>(place)] =
                    addRig(room, fmt::format("{}_flip{}", teamNames[team], place + 1)))
                flip->setPosition(corner.x, corner.y), flip->setVisible(false);
        button->stop();
        button->centerPivot();
        // With the pivot in the middle the button swells evenly to all sides; the position makes
        // up for it.
        button->setPosition(corner.x + button->width() / 2, corner.y + button->height() / 2);
        button->addListener(Button::TRIGGERED, this, [this, team](Event&) { choose(team); });
        _choice->addChild(button);
        // The delays of 0 and 0.3 seconds keep the two buttons from swelling in step.
        animate(*_clock, this, button, 0.6, ease::quadInOut)
            .scale(1.05)
            .delay(0.3 * static_cast<double>(team))
            .repeat(Motion::forever)
            .yoyo();
    }
    addChild(_choice);
}

void BonusGameJam::choose(Team team) {
    // Touchability doubles as the lock: while the choice fades out, a second tap must not back
    // another team or send a second start call.
    if (!_choice->touchable()) return;
    _choice->setTouchable(false);
    _backed = team;
    animate(*_clock, this, _choice, 0.4).alpha(0).onEnd([this] { _choice->setVisible(false); });
    if (_yours) _yours->setVisible(true);
    // The cart is there already; this call brings the player's mark to it, since put() moves the
    // mark with the backed team alone.
    put(team, atStart(team), 0);
    for (auto other : teams)
        if (auto& flip = _flips[other][other == team ? 0 : 1]) flip->setVisible(true), flip->play();
    dispatchNativeEvent(TEAM_CHOSEN, static_cast<int>(team));
}

void BonusGameJam::startTimer(const Value& moneyBags) {
    std::array<std::size_t, 2> taken{};
    // Each team has its own list and its own counter. If the bags go red, orange, red, they get
    // the first red value, the first orange one and the second red one.
    for (auto& bag : _bags) bag.value = whole(moneyBags[bagLists[bag.team]][taken[bag.team]++]);
    count(3);
}

void BonusGameJam::count(int seconds) {
    if (_raceStarts) _raceStarts->setVisible(seconds > 0);
    _raceTimeStart->setVisible(true);
    _raceTimeStart->setText(seconds > 0 ? fmt::to_string(seconds) : "Go!!");
    _raceTimeStart->setScale(1.6);
    _raceTimeStart->setAlpha(1);
    // Shorter than the second between two counts, so a number has faded before the next one
    // replaces it.
    animate(*_clock, this, _raceTimeStart, 0.9).scale(1).alpha(0);
    // The calls run 3, 2, 1, 0. The first three send COUNTED; the last shows "Go!!" and starts the
    // race instead.
    if (seconds == 0) return race();
    dispatchNativeEvent(COUNTED);
    _clock->after(1, this, [this, seconds] { count(seconds - 1); });
}

void BonusGameJam::race() {
    dispatchNativeEvent(START_RACE);
    if (_moneyBags) _moneyBags->play();
    if (_jammer) {
        _jammer->addListener(SpriterMC::COMPLETE, this, [this](Event&) { dispatchNativeEvent(RACE_OVER); });
        _jammer->play();
    }
    // Its rig may take longer, and bags are taken for as long as there are any.
    const double until = std::max(1.0, _bags.back().time);
    // Linear, so that the number passed to drive() keeps step with the clock. If the last bag is
    // due at 1.2, the tween runs to 1.2 in 12 seconds, and that bag is still taken.
    animate(*_clock, this, raceTime * until, ease::linear)
        .number(0, until, [this](double time) { drive(time); })
        .onEnd([this] {
            // With a jammer its COMPLETE event reports the end; sending it here too would end the
            // game twice.
            if (!_jammer) dispatchNativeEvent(RACE_OVER);
        });
}

double BonusGameJam::placeAt(std::size_t bag, Team team) const {
    auto& ahead = _bags[std::min(bag, _bags.size() - 1)];
    // The team that gets the bag is at the bag's time as its place, the other 0.03 behind: for a
    // bag at 0.4 they are at 0.4 and 0.37. Past the last bag the goal is the end of the course,
    // and the team that took that bag gets there first.
    return (bag < _bags.size() ? ahead.time : 1) - (ahead.team == team ? 0 : behind);
}

void BonusGameJam::drive(double time) {
    while (_next < _bags.size() && time >= _bags[_next].time) take(_bags[_next++]);
    // By now _next is the first bag not yet taken, so the carts move between the one before it and
    // this one. Take a red bag at 0.2 and an orange one at 0.5: at 0.35 the share is half, red is
    // between 0.2 and 0.47, orange between 0.17 and 0.5, and both are at 0.335. So the lead
    // changes on the way and not by a jump.
    const double since = _next == 0 ? 0 : _bags[_next - 1].time, until = _next < _bags.size() ? _bags[_next].time : 1;
    // Two bags at the same time, or a last bag at 1 or later, leave no stretch to divide by; the
    // carts are then at its end.
    const double share = until > since ? (time - since) / (until - since) : 1;
    for (auto team : teams) {
        const double from = _next == 0 ? atStart(team) : placeAt(_next - 1, team);
        put(team, mix(from, placeAt(_next, team), share), time);
    }
}

void BonusGameJam::put(Team team, double place, double time) {
    if (!_carts[team]) return;
    auto& cart = *_carts[team];
    // With 11 points a place of 0.47 gives 4.7, which is seven tenths of the way from point 4 to
    // point 5.
    const double along = std::clamp(place, 0.0, 1.0) * static_cast<double>(_course.size() - 1);
    // At the very end along is the last index. Stepping back one keeps from + 1 within the course,
    // and part becomes 1.
    const auto from = std::min(static_cast<std::size_t>(along), _course.size() - 2);
    const Point way = _course[from + 1] - _course[from];
    const double part = along - static_cast<double>(from), width = cart.texture()->width();
    // The lanes keep the carts apart by a share of their width, one above the line and one below.
    // The hop lifts them by up to a twentieth of it, and the start offset sets their hops out of
    // step.
    const double lane = (team == PAYDOLLS ? -0.16 : 0.12) * width,
                 hop = std::abs(std::sin(time * 90 + 50 * atStart(team))) * 0.05;
    cart.setPosition(_course[from].x + way.x * part, _course[from].y + way.y * part + lane - hop * width);
    // They are painted on their way to the right.
    const bool back = way.x < 0;
    cart.setScaleX(back ? -1 : 1);
    // Steep stretches tilt a cart by half a radian at most, about 29 degrees.
    cart.setRotation(std::clamp(std::atan2(back ? -way.y : way.y, std::abs(way.x)), -0.5, 0.5) * (back ? -1 : 1));
    // Close above its head: any higher, it would stand among the scores where the course begins.
    if (team == _backed && _yours) _yours->setPosition(cart.x(), cart.y() - cart.texture()->height() * 0.82);
}

void BonusGameJam::take(Bag& bag) {
    _totals[bag.team] += bag.value;
    _scores[bag.team]->setText(formatUint(_totals[bag.team]));
    // Where the rig shows the bags there is no picture to fade, but the score and the floating
    // value still appear.
    if (bag.picture) animate(*_clock, this, bag.picture, 0.3).scale(1.7).alpha(0);
    auto size = SlotViewConfig::row(SlotViewConfigRoomKeys::RG_BAG_VALUE);
    auto value = addText({size[0], size[1]}, size[2], formatUint(bag.value));
    value->setPosition(bag.place);
    // Each bag makes a new text field, so it takes itself off the view once it has faded.
    animate(*_clock, this, value, 1, ease::quadIn).y(value->y() - value->height() * 1.6).alpha(0).onEnd([value] {
        value->removeFromParent();
    });
    dispatchNativeEvent(BAG_TAKEN);
}

void BonusGameJamMediator::init() {
    // Kept until the intro is over, when onIntroComplete() hands it to the view.
    loadPicture(vo().asset("bg_asset_id"), [this](auto& course) { _course = course; });
    listenToView(BonusGameJam::TEAM_CHOSEN, &BonusGameJamMediator::onTeam);
    listenToView(BonusGameJam::RACE_OVER, &BonusGameJamMediator::onRaceOver);
    const std::tuple<EventType, const char*, const char*> sounds[] = {
        {BonusGameJam::COUNTED, sound::RACE_COUNT, "tick"},
        {BonusGameJam::START_RACE, sound::RACE_WHISTLE, "Whistle"},
        {BonusGameJam::BAG_TAKEN, sound::RACE_BAG, "score"}};
    // One listener for each row, so a further sound needs no handler of its own.
    for (auto& [event, sound, key] : sounds)
        listenToView(event, [this, sound = sound, key = key](Event&) { playSound(sound, key); });
}

void BonusGameJamMediator::showIntro() {
    // The race was run before the game was cut off: only the end is missing. Not all servers tell.
    if (initData().has("choices_left") && whole(initData()["choices_left"]) <= 0) return makeGameEndCall();
    playLoop(sound::RACE_MUSIC, "bonus_bg_loop");
    BonusGameMediator::showIntro("Bonus_Intro", Value::record());
}

void BonusGameJamMediator::onIntroComplete() { screen().initView(_course, *room, Ref<Clock>(clock.get())); }

void BonusGameJamMediator::onTeam(GameEvent& event) {
    guard([&] {
        start();
        // The event carries the team as a number, which picks the name of its bag list; that name
        // tells the server which team was backed.
        makeGameStartCall(Value::record({{"picks", bagLists[static_cast<std::size_t>(whole(event.data()))]}}));
    });
}

void BonusGameJamMediator::gameStartCallListener(const Value& answer) { screen().startTimer(answer["money_bags"]); }

void BonusGameJamMediator::onRaceOver() {
    guard([this] {
        playSound(sound::RACE_WHISTLE, "Whistle");
        endGame();
        // The pause is longer than the second in which a bag's value fades, so the last one is
        // gone before the end call.
        after(1.2, [this] { makeGameEndCall(); });
    });
}

void BonusGameJamMediator::gameEndCallListener(const Value& answer) {
    stopSound("bonus_bg_loop");
    playSound(sound::RACE_END, "summary_sound");
    // The sums shown come from the server's answer, not from the totals the view added up during
    // the race.
    const auto won = whole(answer["bonusActualWins"]);
    showSummary("summary_mc", Value::record({{"winnings", won},
                                             {"totalWin", "You Win " + formatUint(won)},
                                             {"bonusWins", whole(answer["bonusWins"])},
                                             {"betPerLine", whole(answer["bet_per_line"])}}));
}

// The loop is still playing if the game is left before the end call was answered.
void BonusGameJamMediator::tidyUp() { stopSound("bonus_bg_loop"); }

void installTeamRace(BonusGames& games) {
    games.add<BonusGameJam, BonusGameJamMediator>(".rollerGirlz.jam.BonusGameJam");
    games.addFiller(".rollerGirlz.jam.BonusGameJamIntroPopupFormater", {});
    // Each pair sets a field of the popup beside the key of the record that fills it. The keys
    // must match those that gameEndCallListener() passes to showSummary().
    games.addFiller(
        ".rollerGirlz.jam.BonusGameJamSummaryPopupFormater",
        {{{"jamPoints", "bonusWins"}, {"totalBet", "betPerLine"}, {"bonusWin", "winnings"}, {"totalWin", "totalWin"}}});
}

} // namespace zumo
