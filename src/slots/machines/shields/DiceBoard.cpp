#include "slots/machines/shields/DiceBoard.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/debug/DebugControls.h"
#include "slots/machines/shields/Shields.h"
#include "slots/machines/shields/Sounds.h"
#include "slots/shell/Backdrop.h"

namespace zumo {

namespace {
struct BoardTheme {
    std::string_view game;
    std::string_view music, summary;
    double volume;                                       ///< of the music
    std::map<std::string_view, std::string_view> sounds; ///< by what is to be heard
};

const BoardTheme boardThemes[] = {
    {.game = ".roadtrip.jackPotJourney.BonusGameJackPotJourney",
     .music = sound::COAST_MUSIC,
     .summary = sound::COAST_END,
     .volume = 1,
     .sounds = {{"spin", sound::COAST_DIE},
                {"path", sound::COAST_SHIELD_SWELLS},
                {"jackpot", sound::COAST_SHIELD_LANDS},
                {"others", sound::COAST_ARRIVAL},
                {"card flip", sound::COAST_CARD},
                {"coin", sound::COAST_COINS},
                {"2x", sound::COAST_ARRIVAL}}},
    {.game = ".gotham.midtownMoney.BonusGameMidtownMoney",
     .music = sound::FOG_MUSIC,
     .summary = sound::FOG_END,
     .volume = 0.2,
     .sounds = {{"spin", sound::FOG_DIE},
                {"path", sound::FOG_STEPS},
                {"jackpot", sound::FOG_PURSE_LANDS},
                {"others", sound::FOG_PURSE_SWELLS},
                {"card flip", sound::FOG_CARD},
                {"coin", sound::FOG_COINS},
                {"2x", sound::FOG_DOUBLE}}},
};
const BoardTheme& boardTheme(const BonusGameDataVO& vo) { return lineOf(boardThemes, &BoardTheme::game, vo.game); }

/// Which faces follow each other while the die turns.
constexpr std::size_t faces[] = {3, 6, 2, 4, 1, 5};

Point pointOf(const Value& place) { return {number(place[0], 0), number(place[1], 0)}; }
} // namespace

void BonusGameDiceBoard::build(const Ref<Texture>& place, const AnimationsPool& pictures, Clock& clock) {
    _clock = Ref<Clock>(&clock);
    auto& record = vo().trigger->initData;
    auto& places = vo().assets["places"];
    _place = place;
    add<Backdrop>(place, Backdrop::drawnOut);

    _spot = static_cast<int>(whole(record["current_position"]));
    _multiplier = std::max<std::int64_t>(whole(record["lap_bonus_multiplier"]), 1);
    for (auto& spot : record["jackpot_positions"].items()) {
        auto at = static_cast<int>(whole(spot));
        _jackpots[at] = addPart(pictures, "board_jackpot", placeOf(at));
        _jackpots[at]->setVisible(whole(record["jackpot_win"]) == 0);
    }
    for (auto& spot : record["attraction_positions"].items()) {
        auto at = static_cast<int>(whole(spot));
        auto middle = placeOf(at), aside = pointOf(places["badge"]);
        _badges[at] = addPart(pictures, "board_badge", {middle.x + aside.x, middle.y + aside.y});
        _badges[at]->setVisible(_multiplier > 1);
    }
    _light = addPart(pictures, "board_light", placeOf(_spot));
    _light->setVisible(_spot > 0);
    _token = addPart(pictures, "board_token", placeOf(_spot));

    auto die = pictures.getAnimationModel("board_die");
    if (!die || die->textures.size() < std::size(faces)) throw std::runtime_error("it has no die");
    _faces = die->textures;
    _die = add<Image>(_faces[5]);
    _die->centerPivot();
    _die->setPosition(pointOf(places["die"]));
    _button = addPart(pictures, "board_roll", pointOf(places["roll"]));
    _button->addListener(Button::TRIGGERED, this, [this](Event&) { roll(); });
    _button->setEnabled(false);

    _message = addText("message", 0xFFFFFF);
    _gained = addText("gained", 0xFFFFFF);
    _total = addText("total", 0xFFF04A);
    _jackpot = addText("jackpot", 0xFFF04A);
    _won = addText("won", 0xFFFFFF);
    _totalNow = whole(record["total_bonus"]);
    _total->setText(formatUint(_totalNow));
    _jackpot->setText(formatUint(whole(record["total_jackpot"])));
    _won->setText(formatUint(whole(record["jackpot_win"])));

    _cardHolder = add<Sprite>();
    _cardHolder->setPosition(pointOf(places["card"]));
    _card = pictures.getAnimation("board_card");
    if (!_card) throw std::runtime_error("it has no cards");
    _card->centerPivot();
    _card->setPosition(0, 0);
    _cardHolder->addChild(_card);
    _cardText = addText("cardText", 0x3A1A10);
    _cardHolder->addChild(_cardText);
    _cardHolder->setVisible(false);
    _flying = addText("flying", 0xFFF04A);
    _flying->setVisible(false);
    say(text(record["game_message"][0]));
}

Ref<TextField> BonusGameDiceBoard::addText(const char* place, Color color) {
    auto& box = vo().assets["places"][place];
    const double size = number(box[4], 0);
    auto field = add<TextField>(number(box[2], 0), number(box[3], 0), "0",
                                TextStyle{.font = "FuturaCondensedExtraBold",
                                          .size = size,
                                          .color = color,
                                          .outlineWidth = color == 0x3A1A10 ? 0 : size * 0.12,
                                          .outlineColor = 0x2A1030});
    field->setAutoFit(true);
    field->setTouchable(false);
    field->centerPivot();
    field->setPosition(pointOf(box));
    return field;
}

Ref<Animation> BonusGameDiceBoard::addPart(const AnimationsPool& pictures, const char* animation, Point at) {
    auto part = pictures.getAnimation(animation);
    if (!part) throw std::runtime_error(fmt::format("there is no picture of {}", animation));
    part->centerPivot();
    part->setPosition(at);
    addChild(part);
    return part;
}

Point BonusGameDiceBoard::placeOf(int spot) const { return pointOf(vo().assets["spots"][spot]); }

bool BonusGameDiceBoard::isIn(const char* spots, int spot) const {
    auto& all = vo().trigger->initData[spots].items();
    return std::ranges::any_of(all, [&](auto& one) { return whole(one) == spot; });
}

void BonusGameDiceBoard::open() {
    if (whole(vo().trigger->initData["game_end"]) != 0) return void(dispatchNativeEvent(END_GAME));
    _button->setEnabled(true);
}

void BonusGameDiceBoard::roll() {
    _button->setEnabled(false);
    _answered = false;
    _gainedNow = 0;
    _gained->setText("0");
    say(text(vo().trigger->initData["game_message"][2]));
    dispatchNativeEvent(ROLL);
    turnDie(0, 0.05, 0);
}

void BonusGameDiceBoard::showRoll(const Value& answer) {
    const auto rolled = whole(answer["spin_result"]);
    if (rolled < 1 || rolled > 6) throw std::runtime_error("the die has no such face");
    _answer = answer.clone();
    _clock->after(0.4, this, [this] { _answered = true; });
}

/// Once the answer is there, the die slows down and turns once more before it rests on the face.
void BonusGameDiceBoard::turnDie(std::size_t face, double pause, int round) {
    hear("spin");
    _die->setTexture(_faces[faces[face] - 1]);
    if (_answered && round > 0 && looselyEqual(_answer["spin_result"], faces[face])) {
        _die->setRotation(0);
        _die->setScale(1.35);
        animate(*_clock, this, _die, 0.45, ease::backOut).scale(1).onEnd([this] {
            walk(static_cast<int>(whole(_answer["spin_result"])));
        });
        return;
    }
    _die->setRotation(face % 2 ? 0.35 : -0.25);
    if (_answered) pause += 0.012;
    const auto next = (face + 1) % std::size(faces);
    _clock->after(pause, this, [=, this] { turnDie(next, pause, round + (next == 0 && _answered)); });
}

void BonusGameDiceBoard::walk(int spots) {
    if (spots == 0) return arrive();
    const auto from = placeOf(_spot);
    const auto last = static_cast<int>(whole(vo().trigger->initData["total_spot"]));
    _newLap |= _spot == last;
    _spot = _spot == last ? 1 : _spot + 1;
    const auto to = placeOf(_spot);
    _light->setVisible(false);
    _token->setScaleX(to.x > from.x ? -1 : 1); // it is drawn going left
    hear("path");
    animate(*_clock, this, _token, 0.3, ease::linear)
        .number(0, 1,
                [=, this](double way) {
                    const double hop = std::sin(way * std::numbers::pi) * _token->height() * 0.35;
                    _token->setPosition(from.x + (to.x - from.x) * way, from.y + (to.y - from.y) * way - hop);
                })
        .onEnd([this, spots] { walk(spots - 1); });
}

void BonusGameDiceBoard::arrive() {
    _light->setPosition(placeOf(_spot));
    _light->setVisible(true);
    _light->setScale(0.4);
    animate(*_clock, this, _light, 0.4, ease::backOut).scale(1);
    if (!_isDriven) say(text(_answer["bonus_message"]));
    hear(isIn("jackpot_positions", _spot) ? "jackpot" : "others");
    auto settle = [this] {
        if (isIn("attraction_positions", _spot))
            visitSight();
        else
            turnCard();
    };
    if (std::exchange(_newLap, false) && whole(_answer["lap_bonus_multiplier"]) != _multiplier)
        showLap(settle);
    else
        _clock->after(0.4, this, settle);
}

void BonusGameDiceBoard::showLap(std::function<void()> then) {
    _multiplier = whole(_answer["lap_bonus_multiplier"]);
    auto line = text(vo().trigger->initData["game_message"][3]);
    if (auto at = line.find("%d%"); at != std::string::npos) line.replace(at, 3, fmt::to_string(_multiplier));
    say(line);
    hear("2x");
    double delay = 0;
    for (auto& [spot, badge] : _badges) {
        badge->setVisible(true);
        badge->setScale(0);
        animate(*_clock, this, badge, 0.4, ease::backOut).scale(1).delay(delay);
        delay += 0.25;
    }
    _clock->after(delay + 0.6, this, std::move(then));
}

/// A sight of the second lap pays twice, and both are seen. What it comes to then stands in the total alone.
void BonusGameDiceBoard::visitSight() {
    const bool isTwice = whole(_answer["lap_bonus_multiplier"]) > 1;
    const auto once = whole(_answer[isTwice ? "actual_bonus" : "bonus"]);
    _flying->setText("+ " + formatUint(once));
    _flying->setPosition(placeOf(_spot));
    _flying->setVisible(true);
    _flying->setScale(0.5);
    animate(*_clock, this, _flying, 0.3, ease::backOut).scale(1);
    gain(once, [this, isTwice] {
        if (!isTwice) return endRoll();
        auto beat = make<Timeline>(this);
        beat->then(tween(this, _badges.at(_spot), 0.25).scale(1.7));
        beat->then(tween(this, _badges.at(_spot), 0.2).scale(1));
        beat->call([this] { gain(whole(_answer["total_bonus"]) - _totalNow, [this] { endRoll(); }); });
        beat->start(*_clock);
    });
}

/// Cut out of the board, with a white edge.
Ref<Sprite> BonusGameDiceBoard::photoOf(int spot) const {
    const double side = _card->height() * 0.35, edge = side * 0.07;
    const auto middle = placeOf(spot);
    auto photo = make<Sprite>();
    photo->add<Image>(Texture::filled(0xFFFFFF, side + 2 * edge, side + 2 * edge))
        ->setPosition(-side / 2 - edge, -side / 2 - edge);
    photo->add<Image>(_place->part({middle.x - side / 2, middle.y - side / 2, side, side}))
        ->setPosition(-side / 2, -side / 2);
    photo->setPosition(0, -_card->height() / 2);
    photo->setScale(1.3);
    return photo;
}

void BonusGameDiceBoard::turnCard() {
    _cardText->setText(text(_answer["card_message"]));
    Ref<Sprite> photo;
    if (text(_answer["type"]) == "move") {
        photo = photoOf(static_cast<int>(whole(_answer["current_position"])));
        _cardHolder->addChild(photo);
    }
    _cardHolder->setVisible(true);
    _cardHolder->setScaleX(0);
    hear("card flip");
    auto show = make<Timeline>(this);
    show->then(tween(this, _cardHolder, 0.3, ease::backOut).scaleX(1));
    show->wait(1.7);
    show->then(tween(this, _cardHolder, 0.2, ease::quadIn).scaleX(0));
    show->call([this, photo] {
        if (photo) photo->removeFromParent();
        _cardHolder->setVisible(false);
        playCard();
    });
    show->start(*_clock);
}

void BonusGameDiceBoard::playCard() {
    const auto type = text(_answer["type"]);
    if (type == "jackpot") return winJackpot();
    if (type == "move") {
        _isDriven = true;
        return walk(static_cast<int>(whole(_answer["move_ahead"])));
    }
    if (whole(_answer["bonus"]) == 0) return endRoll();
    gain(whole(_answer["bonus"]), [this] { endRoll(); });
}

void BonusGameDiceBoard::winJackpot() {
    const auto won = whole(_answer["jackpot_win"]);
    hear("coin");
    count(*_won, 0, won);
    count(*_jackpot, won, 0);
    // Its place is an ordinary one from now on.
    auto sign = _jackpots.at(_spot);
    animate(*_clock, this, sign, 1.2, ease::quadIn).scale(3).alpha(0).onEnd([this, sign] {
        sign->setVisible(false);
        endRoll();
    });
}

void BonusGameDiceBoard::endRoll() {
    _flying->setVisible(false);
    _isDriven = false;
    if (whole(_answer["game_end"]) != 0)
        return void(_clock->after(0.8, this, [this] { dispatchNativeEvent(END_GAME); }));
    say(text(vo().trigger->initData["game_message"][1]));
    _button->setEnabled(true);
}

void BonusGameDiceBoard::gain(std::int64_t coins, std::function<void()> then) {
    hear("coin");
    count(*_gained, _gainedNow, _gainedNow + coins);
    count(*_total, _totalNow, _totalNow + coins);
    _gainedNow += coins;
    _totalNow += coins;
    _clock->after(1.1, this, std::move(then));
}

void BonusGameDiceBoard::count(TextField& text, std::int64_t from, std::int64_t to) {
    animate(*_clock, this, &text, 1, ease::linear)
        .number(static_cast<double>(from), static_cast<double>(to),
                [&text](double value) { text.setText(formatUint(std::llround(value))); });
}

void BonusGameDiceBoard::say(const std::string& line) {
    if (line.empty()) return;
    stopMotionsOf(_message.get());
    _message->setText(line);
    _message->setScale(0.6);
    animate(*_clock, this, _message, 0.3, ease::backOut).scale(1);
}

void BonusGameDiceBoardMediator::init() {
    loadPicture(vo().asset("bg_asset_id"), [this](auto& place) { _place = place; });
    listenToView(BonusGameDiceBoard::ROLL, &BonusGameDiceBoardMediator::roll);
    listenToView(BonusGameDiceBoard::PLAY_SOUND, [this](Event& event) {
        auto what = text(static_cast<GameEvent&>(event).data());
        playSound(std::string(boardTheme(vo()).sounds.at(what)), what);
    });
    listenToView(BonusGameDiceBoard::END_GAME, [this](Event&) {
        endGame();
        stopSound("bonus_bg_loop");
        makeGameEndCall();
    });
}

void BonusGameDiceBoardMediator::showIntro() {
    playLoop(std::string(boardTheme(vo()).music), "bonus_bg_loop", boardTheme(vo()).volume);
    const auto jackpot = whole(initData()["total_jackpot"]);
    if (jackpot == 0) return introPopupCallback(); // it was won before the game was cut off
    BonusGameMediator::showIntro("Bonus_Intro", Value::record({{"jackpot", jackpot}}));
}

void BonusGameDiceBoardMediator::onIntroComplete() {
    screen().build(_place, room->animations(), *clock);
    screen().open();
    if (!environment->debug) return;
    const double unit = SlotViewConfig::unit();
    _tool = viewPort->flashDisplaysContainer->add<vec::Sprite>();
    _wishedDie = debug::addInput(*_tool, {5 * unit, 5 * unit, 40 * unit, 26 * unit}, 18 * unit);
}

/// A developer says what the die is to show; 0 leaves it to chance.
void BonusGameDiceBoardMediator::roll() {
    if (!_tool) return makeGameStartCall();
    const auto wished = whole(Value(_wishedDie->text()));
    makeGameStartCall(Value::record({{"spin", wished >= 1 && wished <= 6 ? wished : 0}}));
}

void BonusGameDiceBoardMediator::tidyUp() {
    stopSound("bonus_bg_loop");
    if (_tool) _tool->cleanUp();
}

void BonusGameDiceBoardMediator::gameEndCallListener(const Value& answer) {
    const auto board = whole(answer["bonusActualWins"]), jackpot = whole(answer["jackpotWins"]);
    playSound(std::string(boardTheme(vo()).summary), "summary_sound");
    // The names of the parts are the wrong way round, and so they are known.
    showSummary(jackpot > 0 ? "summary_noJackpot_mc" : "summary_mc",
                Value::record({{"winnings", board + jackpot},
                               {"bonusWins", whole(answer["bonusWins"])},
                               {"bonusActualWins", board},
                               {"betPerLine", whole(answer["bet_per_line"])},
                               {"jackpotWins", jackpot},
                               {"win", "You Won " + formatUint(board)}}));
    dispatch<RTEvents>(RTEvents::JACKPOT_BONUS_END, answer);
}

void installDiceBoards(BonusGames& games) {
    for (auto& theme : boardThemes) games.add<BonusGameDiceBoard, BonusGameDiceBoardMediator>(std::string(theme.game));
    games.addFiller(".roadtrip.jackPotJourney.BonusGameJackPotIntroPopupFormatter", {{{"jackpot", "jackpot"}}});
    games.addFiller(".roadtrip.jackPotJourney.BonusGameJackPotSummaryPopupFormatter",
                    {{{"bonusWins", "bonusWins"},
                      {"bet_per_line", "betPerLine"},
                      {"bonusActualWins", "bonusActualWins"},
                      {"jackpotWin", "jackpotWins"},
                      {"totalWin", "winnings"},
                      {"win", "win"}}});
}

} // namespace zumo
