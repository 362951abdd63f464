#include "slots/machines/changingreels/TeamRace.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/machines/changingreels/Sounds.h"
#include "slots/shell/Backdrop.h"

namespace zumo {

namespace {
constexpr double raceTime = 10, behind = 0.03;
constexpr double atStart(BonusGameJam::Team team) { return team == BonusGameJam::PAYDOLLS ? 0 : behind; }
/// By their teams: what the server and the room's settings call them.
constexpr std::string_view bagLists[] = {"red_bags", "orange_bags"}, buttons[] = {"redTeamBtn", "orangeTeamBtn"},
                           carts[] = {"redCart", "orangeCart"}, bags[] = {"redBag", "orangeBag"};
constexpr const char* scores[] = {"score_redTeam", "score_orangeTeam"};
constexpr BonusGameJam::Team teams[] = {BonusGameJam::PAYDOLLS, BonusGameJam::BOMBSHELLS};

Point pointOf(const Value& place) { return {number(place[0], 0), number(place[1], 0)}; }

Ref<Texture> pictureOf(const AnimationsPool& pictures, const std::string& id) {
    auto model = pictures.getAnimationModel(id);
    if (!model || model->textures.empty()) throw std::runtime_error(fmt::format("there is no picture \"{}\"", id));
    return model->textures[0];
}
} // namespace

void BonusGameJam::initView(const Ref<Texture>& course, const AnimationsPool& pictures, Ref<Clock> clock) {
    _clock = std::move(clock);
    add<Backdrop>(course, Backdrop::drawnOut)->setTouchable(false);
    for (auto& place : vo().assets["course"].items()) _course.push_back(pointOf(place));
    if (_course.size() < 2) throw std::runtime_error("it has no course");
    addBags(pictures);
    for (auto team : teams) {
        _carts[team] = add<Image>(pictureOf(pictures, vo().asset(carts[team])));
        _carts[team]->setPivot(_carts[team]->width() / 2, _carts[team]->height() * 0.9);
        _carts[team]->setTouchable(false);
        _scores[team] = addText(scores[team], "0");
        put(team, atStart(team), 0);
    }
    _yours = addText("yourTeam", "YOURS");
    _yours->setVisible(false);
    _raceTimeStart = addText("raceTimeStart", "");
    addTeams(pictures);
}

void BonusGameJam::addBags(const AnimationsPool& pictures) {
    auto path = text(vo().trigger->initData["game_path_id"]);
    auto& flags = vo().assets["bagsCollectionData"][path];
    auto& places = vo().assets["bagsPositionData"][path];
    auto& times = vo().assets["timeLineData"][path];
    if (flags.empty() || places.size() != flags.size() || times.size() != flags.size())
        throw std::runtime_error(fmt::format("there is no race \"{}\"", path));
    for (std::size_t i = 0; i < flags.size(); ++i) {
        auto team = whole(flags[i][0]) == 1 ? PAYDOLLS : BOMBSHELLS;
        auto picture = add<Image>(pictureOf(pictures, vo().asset(bags[team])));
        picture->setTouchable(false);
        picture->centerPivot();
        picture->setPosition(pointOf(places[i]));
        _bags.push_back({picture, team, number(times[i], 0) / (raceTime * 1000)});
    }
}

Ref<TextField> BonusGameJam::addText(const char* place, const std::string& text) {
    auto& box = vo().assets["TextBox"][place];
    const double width = number(box[2], 0), height = number(box[3], 0);
    auto field =
        add<TextField>(width, height, text,
                       TextStyle{.font = "FuturaCondensedExtraBold", .size = number(box[4], 0), .color = 0xFFF4B0});
    field->setAutoFit(true);
    field->setTouchable(false);
    field->setPivot(width / 2, height / 2);
    field->setPosition(pointOf(box));
    return field;
}

void BonusGameJam::addTeams(const AnimationsPool& pictures) {
    _choice = add<Sprite>();
    _choice->add<Quad>(width(), height(), 0x10061C)->setAlpha(0.55);
    auto question = addText("messageBar", "WHICH TEAM WILL YOU BACK?");
    _choice->addChild(question);
    for (auto team : teams) {
        auto button = pictures.getAnimation(vo().asset(buttons[team]));
        if (!button) throw std::runtime_error("a team has no button");
        button->stop();
        button->centerPivot();
        button->setPosition(pointOf(vo().assets["Buttons"][buttons[team]]));
        button->addListener(Button::TRIGGERED, this, [this, team](Event&) { choose(team); });
        _choice->addChild(button);
        animate(*_clock, this, button, 0.6, ease::quadInOut)
            .scale(1.05)
            .delay(0.3 * static_cast<double>(team))
            .repeat(Motion::forever)
            .yoyo();
    }
}

void BonusGameJam::choose(Team team) {
    if (!_choice->touchable()) return;
    _choice->setTouchable(false);
    _backed = team;
    animate(*_clock, this, _choice, 0.4).alpha(0).onEnd([this] { _choice->setVisible(false); });
    _yours->setVisible(true);
    put(team, atStart(team), 0);
    dispatchNativeEvent(TEAM_CHOSEN, static_cast<int>(team));
}

void BonusGameJam::startTimer(const Value& moneyBags) {
    std::array<std::size_t, 2> taken{};
    for (auto& bag : _bags) bag.value = whole(moneyBags[bagLists[bag.team]][taken[bag.team]++]);
    count(3);
}

void BonusGameJam::count(int seconds) {
    _raceTimeStart->setText(seconds > 0 ? fmt::to_string(seconds) : "Go!!");
    _raceTimeStart->setScale(1.6);
    _raceTimeStart->setAlpha(1);
    animate(*_clock, this, _raceTimeStart, 0.9).scale(1).alpha(0);
    if (seconds == 0) return race();
    dispatchNativeEvent(COUNTED);
    _clock->after(1, this, [this, seconds] { count(seconds - 1); });
}

void BonusGameJam::race() {
    dispatchNativeEvent(START_RACE);
    animate(*_clock, this, raceTime, ease::linear).number(0, 1, [this](double time) { drive(time); }).onEnd([this] {
        dispatchNativeEvent(RACE_OVER);
    });
}

double BonusGameJam::placeAt(std::size_t bag, Team team) const {
    auto& ahead = _bags[std::min(bag, _bags.size() - 1)];
    return (bag < _bags.size() ? ahead.time : 1) - (ahead.team == team ? 0 : behind);
}

void BonusGameJam::drive(double time) {
    while (_next < _bags.size() && time >= _bags[_next].time) take(_bags[_next++]);
    const double since = _next == 0 ? 0 : _bags[_next - 1].time, until = _next < _bags.size() ? _bags[_next].time : 1;
    const double share = until > since ? (time - since) / (until - since) : 1;
    for (auto team : teams) {
        const double from = _next == 0 ? atStart(team) : placeAt(_next - 1, team);
        put(team, mix(from, placeAt(_next, team), share), time);
    }
}

void BonusGameJam::put(Team team, double place, double time) {
    auto& cart = *_carts[team];
    const double along = std::clamp(place, 0.0, 1.0) * static_cast<double>(_course.size() - 1);
    const auto from = std::min(static_cast<std::size_t>(along), _course.size() - 2);
    const Point way = _course[from + 1] - _course[from];
    const double part = along - static_cast<double>(from), width = cart.texture()->width();
    const double lane = (team == PAYDOLLS ? -0.16 : 0.12) * width,
                 hop = std::abs(std::sin(time * 90 + 50 * atStart(team))) * 0.05;
    cart.setPosition(_course[from].x + way.x * part, _course[from].y + way.y * part + lane - hop * width);
    // They are painted on their way to the right.
    const bool back = way.x < 0;
    cart.setScaleX(back ? -1 : 1);
    cart.setRotation(std::clamp(std::atan2(back ? -way.y : way.y, std::abs(way.x)), -0.5, 0.5) * (back ? -1 : 1));
    // Close above its head: any higher, it would stand among the scores where the course begins.
    if (team == _backed && _yours) _yours->setPosition(cart.x(), cart.y() - cart.texture()->height() * 0.82);
}

void BonusGameJam::take(Bag& bag) {
    _totals[bag.team] += bag.value;
    _scores[bag.team]->setText(formatUint(_totals[bag.team]));
    animate(*_clock, this, bag.picture, 0.3).scale(1.7).alpha(0);
    auto value = addText("bagValue", formatUint(bag.value));
    value->setPosition(bag.picture->position());
    animate(*_clock, this, value, 1, ease::quadIn).y(value->y() - value->height() * 1.6).alpha(0).onEnd([value] {
        value->removeFromParent();
    });
    dispatchNativeEvent(BAG_TAKEN);
}

void BonusGameJamMediator::init() {
    loadPicture(vo().asset("bg_asset_id"), [this](auto& course) { _course = course; });
    listenToView(BonusGameJam::TEAM_CHOSEN, &BonusGameJamMediator::onTeam);
    listenToView(BonusGameJam::RACE_OVER, &BonusGameJamMediator::onRaceOver);
    const std::tuple<EventType, const char*, const char*> sounds[] = {
        {BonusGameJam::COUNTED, sound::RACE_COUNT, "tick"},
        {BonusGameJam::START_RACE, sound::RACE_WHISTLE, "Whistle"},
        {BonusGameJam::BAG_TAKEN, sound::RACE_BAG, "score"}};
    for (auto& [event, sound, key] : sounds)
        view().addListener(event, this, [this, sound = sound, key = key](Event&) { playSound(sound, key); });
}

void BonusGameJamMediator::showIntro() {
    // The race was run before the game was cut off: only the end is missing.
    if (whole(initData()["choices_left"]) <= 0) return makeGameEndCall();
    playLoop(sound::RACE_MUSIC, "bonus_bg_loop");
    BonusGameMediator::showIntro("Bonus_Intro", Value::record());
}

void BonusGameJamMediator::onIntroComplete() {
    screen().initView(_course, room->animations(), Ref<Clock>(clock.get()));
}

void BonusGameJamMediator::onTeam(GameEvent& event) {
    guard([&] {
        start();
        makeGameStartCall(Value::record({{"picks", bagLists[static_cast<std::size_t>(whole(event.data()))]}}));
    });
}

void BonusGameJamMediator::gameStartCallListener(const Value& answer) { screen().startTimer(answer["money_bags"]); }

void BonusGameJamMediator::onRaceOver() {
    guard([this] {
        playSound(sound::RACE_WHISTLE, "Whistle");
        endGame();
        after(1.2, [this] { makeGameEndCall(); });
    });
}

void BonusGameJamMediator::gameEndCallListener(const Value& answer) {
    stopSound("bonus_bg_loop");
    playSound(sound::RACE_END, "summary_sound");
    const auto won = whole(answer["bonusActualWins"]);
    showSummary("summary_mc", Value::record({{"winnings", won},
                                             {"totalWin", "You Win " + formatUint(won)},
                                             {"bonusWins", whole(answer["bonusWins"])},
                                             {"betPerLine", whole(answer["bet_per_line"])}}));
}

void BonusGameJamMediator::tidyUp() { stopSound("bonus_bg_loop"); }

void installTeamRace(BonusGames& games) {
    games.add<BonusGameJam, BonusGameJamMediator>(".rollerGirlz.jam.BonusGameJam");
    games.addFiller(".rollerGirlz.jam.BonusGameJamIntroPopupFormater", {});
    games.addFiller(
        ".rollerGirlz.jam.BonusGameJamSummaryPopupFormater",
        {{{"jamPoints", "bonusWins"}, {"totalBet", "betPerLine"}, {"bonusWin", "winnings"}, {"totalWin", "totalWin"}}});
}

} // namespace zumo
