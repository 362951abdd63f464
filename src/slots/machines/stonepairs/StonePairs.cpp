/*
 * Plays a game of finding pairs against the clock. The view lays out the tiles, turns them and
 * shows the winnings, while the mediator keeps the rules: _open holds the tiles turned up in the
 * current try, _matched those already paired. A tap travels from the tile through the view to the
 * mediator, which turns it, and a second open tile either makes a pair or starts a timer that
 * turns both back. The first tap starts the clock. At the end the mediator sends the places of the
 * matched tiles and chooses the summary from the answer.
 */
#include "slots/machines/stonepairs/StonePairs.h"

#include "runtime/core/Chance.h"
#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/machines/stonepairs/Layout.h"
#include "slots/machines/stonepairs/Sounds.h"
#include "slots/reels/MachineRecords.h"
#include "slots/shell/Backdrop.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

namespace Room = SlotViewConfigRoomKeys;

namespace {
// A whole turn is two of these, 0.25 seconds.
constexpr double halfTurn = 0.125; ///< seconds
constexpr double mismatchShows = 0.9;
constexpr double hintAt = 5000; ///< milliseconds before the end
// The closing text uses all of it: 0.5 to appear, a delay of this less 1, and 0.5 to fade. It must
// not fall below 1, or that delay would be negative.
constexpr double gameEndShows = 2;

/// Its middle lies on its parent's origin.
Ref<Sprite> centered(Sprite& parent, const Ref<Texture>& texture) {
    // The picture is shifted by half its size within a holder, so that scaling the holder squeezes
    // it towards its middle, as a turning tile needs.
    auto holder = parent.add<Sprite>();
    holder->add<Image>(texture)->setPosition(-texture->width() / 2, -texture->height() / 2);
    return holder;
}

/// "40,166,220,84": the settings of this game have points and boxes as texts.
Rectangle boxOf(const Value& list) {
    auto numbers = splitList(text(list));
    // Missing numbers count as 0, so "40,166" is a point with an empty box.
    numbers.resize(4);
    const auto at = [&](std::size_t i) { return number(numbers[i], 0); };
    return {at(0), at(1), at(2), at(3)};
}

/// A picture of the pool, as settings name it.
Ref<Texture> pictureOf(const AnimationsPool& pictures, const Value& animation, const Value& frame = 0) {
    auto model = pictures.getAnimationModel(text(animation));
    // A negative frame becomes a huge number here and fails the check below like one that is too
    // high.
    const auto at = static_cast<std::size_t>(whole(frame));
    if (!model || at >= model->textures.size()) throw std::runtime_error("there is no picture of " + text(animation));
    return model->textures[at];
}
} // namespace

void Tile::build(const Ref<Texture>& cover, const Ref<Texture>& face, const Ref<Texture>& glow, Point glowAt,
                 Clock& clock) {
    _clock = Ref<Clock>(&clock);
    _face = make<Sprite>();
    addChild(_face);
    // Added before the picture of the face and so lies behind it; as a part of the face it is
    // hidden and squeezed along with it.
    _glow = _face->add<Image>(glow);
    _glow->centerPivot();
    _glow->setPosition(glowAt);
    _glow->setVisible(false);
    centered(*_face, face);
    _cover = centered(*this, cover);
    _face->setVisible(false);
    _face->setScaleX(0);
}

void Tile::turn(bool open) {
    // Changes at the start of the turn, so a tap during the motion already meets the new state.
    _shown = open;
    auto& from = open ? _cover : _face;
    auto& to = open ? _face : _cover;
    // A tap may come in the middle of a turn. The old motion must go, or its end would swap the
    // sides once more.
    for (auto& side : {_cover, _face}) stopMotionsOf(side.get());
    from->setVisible(true);
    from->setScaleX(1);
    to->setVisible(false);
    to->setScaleX(0);
    // The sides change places at width 0, where the swap cannot be seen.
    animate(*_clock, this, from, halfTurn, ease::linear).scaleX(0).onEnd([this, from, to] {
        from->setVisible(false);
        to->setVisible(true);
        animate(*_clock, this, to, halfTurn, ease::linear).scaleX(1);
    });
}

void Tile::glow() {
    // A matched tile takes no more taps, so it cannot get into _open again.
    setEnabled(false);
    _glow->setVisible(true);
    _glow->setScale(0.9);
    animate(*_clock, this, _glow, 0.3, ease::linear).scale(1).repeat(3).yoyo().onEnd([this] {
        _glow->setVisible(false);
    });
}

void Tile::showHint() { animate(*_clock, this, 0.4, ease::linear).alpha(0.3).repeat(Motion::forever).yoyo(); }

void Tile::stopHint() {
    stopMotionsOf(this);
    // The blinking may be stopped anywhere between 0.3 and 1.
    setAlpha(1);
}

std::string BonusGameTOTMatchTwo::levelKey() const {
    auto& level = vo().trigger->initData["level"];
    return present(level) ? text(level) : "1";
}

void BonusGameTOTMatchTwo::build(const Ref<Texture>& background, const AnimationsPool& pictures,
                                 std::int64_t milliseconds, std::int64_t won, Clock& clock) {
    _clock = Ref<Clock>(&clock);
    // The counter starts with what the scatters paid, and showWinnings() works out each gain from
    // this value.
    _won = won;
    auto& assets = vo().assets;
    add<Backdrop>(background);
    addTiles(pictures);
    for (auto* plate : {"timerBg", "winCounterBg"})
        if (auto picture = pictures.getAnimation(text(assets[plate]["asset_id"]))) {
            const auto corner = boxOf(assets[plate]["pos"]);
            picture->setPosition(corner.x, corner.y);
            addChild(picture);
        }
    auto addSetText = [&](const Value& place, std::string text, Color color = 0xFFFFFF) {
        return addText(boxOf(place["pos"]), number(place["size"], 0), std::move(text), color);
    };
    _timer = addSetText(assets["texts"]["timer"], "");
    // Needs _timer, without which updateTimer() returns. It shows the full time, which does not
    // run before the first tap.
    updateTimer(static_cast<double>(milliseconds));
    _counter = addSetText(assets["texts"]["winnings"], formatUint(won), 0xFFE04A);
    _message = addText(Room::BONUS_GAME_TOT_MATCH_TWO_ADDBOTTOM_MSG_RECTANGLE, "TAP ON STONES NOW!");
    animate(clock, this, _message, 0.6, ease::quadInOut).alpha(0.55).repeat(Motion::forever).yoyo();
    _startPanel = pictures.getAnimation(vo().asset("left_timer_msg"));
    if (_startPanel) {
        _startPanel->setPosition(SlotViewConfig::point(Room::BONUS_GAME_TOT_MATCH_TWO_START_PANEL));
        _startPanel->setTouchable(false);
        addChild(_startPanel);
    }
    addText(Room::BONUS_GAME_TOT_MATCH_TWO_ADDLEVELTEXT_RECTANGLE, "Level " + levelKey());
    // The rig must have been loaded under this name, which the mediator's init does.
    _stars = SpriterMCFactory::generateInstance(STARS, SlotViewConfig::value(Room::BONUS_GAME_TOT_MATCH_TWO));
    _stars->setTouchable(false);
    _stars->setVisible(false);
    _stars->addListener(SpriterMC::COMPLETE, this, [this](Event&) { _stars->setVisible(false); });
    addChild(_stars);
    _gain = addOverStones("", 0xFFE04A);
    _gain->setVisible(false);
}

Ref<TextField> BonusGameTOTMatchTwo::addText(const LayoutRow& layout, std::string text) {
    auto row = SlotViewConfig::row(layout);
    // The order is corner, width, height, letters: {440, 14, 400, 60, 46} is a box of 400 by 60 at
    // (440, 14).
    return addText({row[0], row[1], row[2], row[3]}, row[4], std::move(text));
}

Ref<TextField> BonusGameTOTMatchTwo::addText(const Rectangle& box, double size, std::string text, Color color) {
    auto field = add<TextField>(
        box.width, box.height, std::move(text),
        TextStyle{
            .font = "Godzilla", .size = size, .color = color, .outlineWidth = size / 7, .outlineColor = 0x14284A});
    field->setAutoFit(true);
    field->setTouchable(false);
    // With the pivot in the middle, a text that is scaled grows from its centre.
    field->centerPivot();
    field->setPosition(box.center());
    return field;
}

Ref<TextField> BonusGameTOTMatchTwo::addOverStones(std::string text, Color color) {
    // For this text the settings give the middle and not a corner, so the place that addText()
    // chose is replaced.
    auto& place = vo().assets["gameEndTxt"];
    auto box = boxOf(place["pos"]);
    auto field = addText(box, number(place["size"], 0), std::move(text), color);
    field->setPosition(box.x, box.y); // its middle
    return field;
}

void BonusGameTOTMatchTwo::addTiles(const AnimationsPool& pictures) {
    auto& assets = vo().assets;
    auto& level = vo().data["levels"][levelKey()];
    auto& look = assets["levels"][levelKey()];
    const auto grid = boxOf(look["position_rect"]), glowAt = boxOf(assets["tile_glow_data"]["pos"]);
    const auto glow = pictureOf(pictures, assets["tile_glow_data"]["asset"]);
    auto& lines = vo().trigger->initData["positions"];
    for (std::size_t x = 0; x < lines.size(); ++x)
        for (std::size_t y = 0; y < lines[x].size(); ++y) {
            // Zero or less marks an empty place.
            if (whole(lines[x][y]) <= 0) continue;
            const auto symbol = text(lines[x][y]);
            // What it pays and how it looks; a level may have it otherwise.
            auto known = Value::record({{"id", symbol}});
            // Later sources win over earlier ones: first the game's data, then the assets, then
            // the level.
            for (auto* said : {&vo().data, &assets, &level})
                for (auto& [key, value] : (*said)["symbols"][symbol].members()) known.set(key, value);
            auto tile = add<Tile>(text(known["id"]), number(known["reward_x"], 0), Tile::Place{x, y});
            tile->build(pictureOf(pictures, known["cover_tile_asset"], known["cover_tile_frame"]),
                        pictureOf(pictures, known["tile_anim_id"], known["symbol_frame"]), glow, {glowAt.x, glowAt.y},
                        *_clock);
            tile->setPosition(grid.x + (static_cast<double>(y) + number(level["map"][x]["offset"], 0)) * grid.width,
                              grid.y + static_cast<double>(x) * grid.height);
            tile->setScale(number(look["size"], 1));
            // The view only passes the tap on. The bare pointer keeps the tile from holding itself
            // through its own listener.
            tile->addListener(Tile::TRIGGERED, this, [this, tile = tile.get()](Event&) {
                dispatchNativeEvent<TileEvent>(Tile::CLICK, Ref<Tile>(tile));
            });
            _tiles.push_back(tile);
        }
}

void BonusGameTOTMatchTwo::updateTimer(double milliseconds) {
    // Rounded up, so that the last second is one.
    const auto second = static_cast<std::int64_t>(std::ceil(milliseconds / 1000));
    // Redraws only when the second changes: 4200 and 4100 milliseconds are both second 5. Without
    // a field the second is not stored, so the first real call still writes.
    if (!_timer || std::exchange(_second, second) == second) return;
    _timer->setText(getTimeString(second * 1000));
    // Tested only when the second changes, which is exact because hintAt is a whole number of
    // seconds.
    _timer->setColor(milliseconds <= hintAt ? 0xFF7A5A : 0xFFFFFF);
}

void BonusGameTOTMatchTwo::showWinnings(std::int64_t total) {
    // The caller gives the new total: 250 after 100 shows "+150".
    const auto gain = total - std::exchange(_won, total);
    const auto middle = boxOf(vo().assets["gameEndTxt"]["pos"]);
    // A new pair may come while the last gain still flies. That flight is dropped, and nothing is
    // lost, as the counter takes the whole of _won on landing.
    stopMotionsOf(_gain.get());
    _gain->setText("+" + formatUint(gain));
    _gain->setPosition(middle.x, middle.y);
    _gain->setScale(0.2);
    _gain->setAlpha(0);
    _gain->setVisible(true);
    shine({_gain->x(), _gain->y()});
    // Takes 0.25 + 0.6 + 0.3 = 1.15 seconds until it lands. onTimeOver() waits 1.2 for it, so the
    // two must be changed together.
    animate(*_clock, this, _gain, 0.25).scale(1).alpha(1).onEnd([this] {
        animate(*_clock, this, _gain, 0.3, ease::linear)
            .delay(0.6)
            .x(_counter->x())
            .y(_counter->y())
            .scale(0.4)
            .onEnd([this] {
                dispatchNativeEvent(PLAY_COIN_SOUND);
                _gain->setVisible(false);
                _counter->setText(formatUint(_won));
                shine({_counter->x(), _counter->y()});
            });
    });
}

void BonusGameTOTMatchTwo::shine(Point where) {
    _stars->setPosition(where);
    _stars->setVisible(true);
    _stars->setLoop(false);
    // The same stars serve both ends of the flight and may still be playing, so they start over.
    _stars->setCurrentFrame(0);
    _stars->play();
}

void BonusGameTOTMatchTwo::showHint() {
    // Needs at least one tile, and a partner for the chosen one. The mediator asks for a hint only
    // after a tap on a tile and while no pair is found.
    auto& first = anyOf(_tiles);
    for (auto& tile : _tiles)
        if (tile != first && tile->symbol == first->symbol) {
            _hinted = {first.get(), tile.get()};
            break;
        }
    for (auto* tile : _hinted) tile->showHint();
}

void BonusGameTOTMatchTwo::stopHint(Tile& touched) {
    // Touching either of the two ends the blinking of both; a tap elsewhere leaves them blinking.
    if (std::ranges::find(_hinted, &touched) == _hinted.end()) return;
    for (auto* tile : std::exchange(_hinted, {})) tile->stopHint();
}

void BonusGameTOTMatchTwo::hideStartPanel() {
    if (_startPanel) animate(*_clock, this, _startPanel, 0.3, ease::linear).alpha(0);
}

void BonusGameTOTMatchTwo::showGameEnd() {
    _message->setVisible(false);
    auto over = addOverStones("BONUS ROUND OVER");
    over->setScale(0.6);
    over->setAlpha(0);
    animate(*_clock, this, over, 0.5).scale(1.15).alpha(1).onEnd([this, over] {
        animate(*_clock, this, over, 0.5, ease::linear).delay(gameEndShows - 1).alpha(0);
    });
}

/// Whoever comes back had it with the spin.
std::int64_t BonusGameTOTMatchTwoMediator::scatterWin() const { return vo().isResumed() ? 0 : vo().trigger->win->pays; }

void BonusGameTOTMatchTwoMediator::init() {
    loadRig(BonusGameTOTMatchTwo::STARS, vo().asset("star_scml_path"), "bonus_tot_star");
    listenToView(Tile::CLICK, &BonusGameTOTMatchTwoMediator::tileClickListener);
    listenToView(BonusGameTOTMatchTwo::PLAY_COIN_SOUND,
                 [this](Event&) { playSound(room->sound("coin_loop"), "coinTally"); });
}

void BonusGameTOTMatchTwoMediator::showIntro() {
    loadPicture(vo().asset("bg_asset_id"), [this](auto& background) { onBackground(background); });
}

void BonusGameTOTMatchTwoMediator::onBackground(const Ref<Texture>& background) {
    // The settings give seconds, the view wants milliseconds. The board is complete before the
    // intro opens over it.
    screen().build(background, room->animations(), whole(level()["time"]) * 1000, scatterWin(), *clock);
    playLoop(sound::STONES_MUSIC, "bonus_bg_loop", 0.3);
    auto figures = Value::record({{"title", "CONGRATULATIONS!"}});
    if (!vo().isResumed()) figures.set("scatter", scatterWin());
    BonusGameMediator::showIntro("Bonus_Intro", std::move(figures));
}

void BonusGameTOTMatchTwoMediator::onIntroComplete() {
    if (screen().pairs() == 0) makeGameEndCall(); // nothing lies there
}

void BonusGameTOTMatchTwoMediator::tileClickListener(TileEvent& event) {
    guard([&] {
        auto& tile = event.tile;
        // True only for the first tap, which starts the clock, tells that the game has begun and
        // plans the hint.
        if (!std::exchange(_started, true)) {
            const double limit = number(level()["time"], 0) * 1000;
            screen().hideStartPanel();
            start(limit);
            makeGameStartCall();
            // With a limit of 60 seconds the hint is due after 55, and only if no pair has been
            // found by then.
            clock->after((limit - hintAt) / 1000, this, [this] {
                if (_matched.empty()) screen().showHint();
            });
        }
        screen().stopHint(*tile);
        // A tap need not wait for the timer: the two wrong tiles are closed first. If the tapped
        // tile is one of them it is closed as well, and then opened below as the first of a new
        // try.
        if (_mismatch) unRevealOpenTiles();
        playSound(sound::STONE_TURNS, "bonus_Tile_Move");
        // Tapping the one open tile again takes it back.
        if (tile->shown()) {
            tile->unReveal();
            std::erase(_open, tile);
            return;
        }
        tile->reveal();
        _open.push_back(tile);
        if (_open.size() < 2) return;
        if (_open[0]->symbol == _open[1]->symbol) return freezeOpenTiles();
        _mismatch = clock->after(mismatchShows, this, &BonusGameTOTMatchTwoMediator::unRevealOpenTiles);
    });
}

void BonusGameTOTMatchTwoMediator::freezeOpenTiles() {
    playSound(sound::STONES_MATCH, "bonus_Tile_Match");
    // The sum keeps its fractions and is cut only for display. With a reward of 2.5 and a
    // multiplier of 25, one pair shows 62 and two show 125, not 124.
    _winnings += _open[0]->reward * number(initData()["winnings_multiplier"], 0);
    // _open is emptied at once, so the next tap begins a new try while these still glow.
    for (auto& tile : std::exchange(_open, {})) {
        tile->glow();
        _matched.push_back(tile);
    }
    screen().showWinnings(scatterWin() + static_cast<std::int64_t>(_winnings));
    if (_matched.size() / 2 < screen().pairs()) return;
    // With the last pair found the game closes early and goes on to the same ending.
    endGame();
    onTimeOver();
}

void BonusGameTOTMatchTwoMediator::unRevealOpenTiles() {
    // Called by the timer itself or earlier by a tap. In the second case the timer must be
    // cancelled, or it would close tiles opened since.
    if (auto mismatch = std::exchange(_mismatch, nullptr)) mismatch->cancel();
    for (auto& tile : std::exchange(_open, {})) tile->unReveal();
}

void BonusGameTOTMatchTwoMediator::onTimeOver() {
    // Otherwise the tiles could still turn while the end is being told.
    if (_mismatch) _mismatch->cancel();
    // The last gain lands before the end is told.
    after(screen().isGaining() ? 1.2 : 0, [this] {
        screen().showGameEnd();
        after(gameEndShows, [this] {
            auto matches = Value::list();
            // The newest comes first, with an entry of line and place for each tile: pair A and
            // then pair B are sent as both tiles of B, then both of A.
            for (auto tile = _matched.rbegin(); tile != _matched.rend(); ++tile)
                matches.push(Value::list({(*tile)->place.x, (*tile)->place.y}));
            makeGameEndCall(Value::record({{"coins", ""}, {"matches", matches}}));
        });
    });
}

void BonusGameTOTMatchTwoMediator::gameEndCallListener(const Value& answer) {
    stopSound("bonus_bg_loop");
    playSound(sound::STONES_END, "bonus_result");
    // The summary goes by the amount in the answer and not by the sum kept here.
    const auto won = whole(answer["bonusActualWins"]);
    const bool isAll = _matched.size() / 2 == screen().pairs();
    // The highest level is the one without a successor: with levels 1 to 3, level 3 looks for "4"
    // and finds none.
    const bool isSummit = !vo().data["levels"].has(fmt::format("{}", whole(Value(screen().levelKey())) + 1));
    showSummary(isAll && isSummit ? "Bonus_TOT_Summarry_Win_3"
                : isAll           ? "Bonus_TOT_Summarry_Win_2"
                : won > 0         ? "Bonus_TOT_Summarry_Win_1"
                                  : "Bonus_TOT_Summarry_Fail",
                Value::record({{"winnings", won + scatterWin()}}));
}

void BonusGameTOTMatchTwoMediator::tidyUp() {
    for (auto* key : {"bonus_bg_loop", "bonus_result"}) stopSound(key);
}

void installStonePairs(BonusGames& games) {
    games.add<BonusGameTOTMatchTwo, BonusGameTOTMatchTwoMediator>(".tot.BonusGameTOTMatchTwo");
    // The second name of each pair is a key in the figures that the mediator hands over, and the
    // two must agree.
    games.addFiller(".tot.BonusGameTOTMatchIntroPopupFormater",
                    {{{"title_txt", "title"}, {"scatter_award_txt", "scatter"}}});
    games.addFiller(".tot.BonusGameTOTMatchSummaryPopupFormater", {{{"winnings_txt", "winnings"}}});
}

} // namespace zumo
