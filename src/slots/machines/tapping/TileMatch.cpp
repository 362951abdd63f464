/*
 * Runs a bonus game in which tiles are turned until three show the same symbol, with one view and
 * one mediator for two themes. A click leads to a turn, which counts the symbol, raises the bonus
 * total and may climb the ladder; the third of a kind leads, once the tiles have stopped, to a
 * celebration that pours the ladder's sum into the bonus and tells BONUS_END. The mediator then
 * sends the picks to the server and builds the summary from its answer. The board has to be loaded
 * before the view can look up its parts, which happens when the intro is complete.
 */
#include "slots/machines/tapping/TileMatch.h"

#include "runtime/motion/Tween.h"
#include "runtime/vector/Stage.h"
#include "slots/bonus/Sounds.h"
#include "slots/core/Assets.h"
#include "slots/core/Formats.h"
#include "slots/machines/tapping/Sounds.h"

namespace zumo {

namespace {
// A row's game name serves twice: tilesTheme finds the row by it, and installTileMatch registers
// the game under it.
struct TilesTheme {
    std::string_view game;
    std::vector<std::string> ids;
    std::string_view intro, summary; ///< parts of the art
    /// Sounds. Where none begins, the loop plays from the intro on.
    std::string_view begins, loop, turn, match, ends;
};

const TilesTheme tilesThemes[] = {
    {".tst.monster.BonusGameTSTMonster",
     {"27"},
     "bonusMonsterIntro",
     "bonusMonsterSummarry",
     sound::WARDROBE_KNOCK,
     sound::WARDROBE_MUSIC,
     sound::WARDROBE_DOOR,
     sound::WARDROBE_MATCH,
     sound::WARDROBE_END},
    {".mob.monkeyMatcher.BonusGameMOBMatcher",
     {"35"},
     "bonusMonkeyIntro",
     "bonusMonkeySummarry",
     "",
     sound::MARKET_MUSIC,
     sound::MARKET_BASKET,
     sound::MARKET_MATCH,
     sound::MARKET_END},
};

const TilesTheme& tilesTheme(const BonusGameDataVO& vo) { return lineOf(tilesThemes, &TilesTheme::game, vo.game); }

constexpr int alike = 3;

/// "tile0_mc", "tile1_mc" and so on, as far as there are any.
std::vector<vec::Clip*> numbered(const vec::Clip& board, std::string_view name) {
    // The length of the list is also the next number to look for, so the search ends at the first
    // gap: with tile0, tile1 and tile3 it returns two clips.
    std::vector<vec::Clip*> clips;
    while (auto* clip = board.find<vec::Clip>(fmt::format("{}{}_mc", name, clips.size()))) clips.push_back(clip);
    return clips;
}
} // namespace

void BonusGameTSTMonster::initMonsterGameView(Clock& clock) {
    _clock = Ref<Clock>(&clock);
    _bonus.field = _board->find<vec::TextField>("bonusWin_txt");
    _ladder.field = _board->find<vec::TextField>("bonusWin");
    if (_ladder.field) _ladder.field->setText("");
    if (auto* win = _board->find<vec::Clip>("tileWinAnim_mc")) win->setVisible(false);
    for (auto* rung : numbered(*_board, "highlite")) rung->setVisible(false);
    _tiles = numbered(*_board, "tile");
    // Shortens the list when the server sent fewer positions than the art has tiles. The rest gets
    // no listener, so an index from a click always has a position, and the smaller of both sizes
    // never fills the list with null.
    _tiles.resize(std::min(_tiles.size(), vo().trigger->initData["positions"].size()));
    for (std::size_t i = 0; i < _tiles.size(); ++i) {
        _tiles[i]->setMouseChildren(false);
        _tiles[i]->setButtonMode(true);
        _tiles[i]->addListener(vec::MouseEvent::CLICK, this, [this, i](Event&) { turn(i); });
    }
}

void BonusGameTSTMonster::turn(std::size_t tile) {
    // A tile counts once, and none counts after the match, whatever clicks still arrive.
    if (_matched || std::ranges::find(_picks, tile) != _picks.end()) return;
    auto& data = vo().trigger->initData;
    const auto symbol = static_cast<std::size_t>(whole(data["positions"][tile]));
    _picks.push_back(tile);
    _tiles[tile]->setMouseEnabled(false);
    // The map starts a new symbol at 0. With the symbols 2, 5, 2, 2 the counts are 1, 1, 2, 3, so
    // the fourth tile makes the match.
    _matched = ++_seen[symbol] == alike;
    if (_matched)
        for (auto* other : _tiles) other->setMouseEnabled(false);
    dispatchNativeEvent(_matched ? TILE_MATCHED : TILE_CLICKED);
    // The tile is already among the picks here, so the third one is the first to climb. The one
    // that makes the match does not.
    if (!_matched && _picks.size() >= 3) climb();

    // The player may turn a tile while others still move. Counting those under way lets the
    // celebration wait for the last of them, and not just for the one that made the match.
    ++_turning;
    auto* shown = face(tile);
    // Frames of a timeline count from 1 and symbols from 0: symbol 4 lies on frame 5.
    if (shown) shown->gotoAndStop(static_cast<int>(symbol) + 1);
    vec::playThrough(_tiles[tile], 2, this, [this, shown, symbol] {
        auto* look = shown ? shown->find<vec::Clip>(fmt::format("anim{}_mc", symbol)) : nullptr;
        vec::playThrough(look, 1, this, [this, symbol] {
            if (--_turning == 0 && _matched) celebrate(symbol);
        });
    });
    // Counted at the click, not when the tile has stopped. An item value of 5 on 20 lines adds
    // 100.
    add(_bonus, number(data["item_value"][symbol]) * number(data["lines"]));
}

// Rungs count from the third pick, awards from the first: pick 3 lights highlite0_mc and takes
// award 2, pick 4 lights highlite1_mc and takes award 3. Awards add up, so the ladder's total is
// the sum of the steps climbed. A missing rung costs only the light, not the award.
void BonusGameTSTMonster::climb() {
    auto& data = vo().trigger->initData;
    if (auto* rung = _board->find<vec::Clip>(fmt::format("highlite{}_mc", _picks.size() - 3))) {
        rung->setVisible(true);
        rung->setAlpha(0);
        animate(*_clock, this, rung, 1, ease::linear).alpha(1);
    }
    // Some servers name the rungs instead of listing them.
    auto& awards = data["ladder_awards"];
    // In a record the step goes by position, so the order of its members decides and their names
    // do not.
    const auto step = _picks.size() - 1;
    const auto& award = awards.isRecord() ? awards.members().at(step).second : awards[step];
    add(_ladder, number(award) * number(data["lines"]));
}

// Raises the worth at once and lets the text follow within a second. A count still running is
// stopped, and the next goes on from what is shown: at 40 on the way to 100, another 50 makes it
// run from 40 to 150. The motion keeps a reference to the total, which must therefore live as long
// as the view, as both members do.
void BonusGameTSTMonster::add(Total& total, double worth, const std::function<void()>& ended) {
    total.worth += worth;
    if (total.counting) total.counting->stop();
    total.counting = animate(*_clock, this, 1, ease::linear)
                         .number(total.shown, total.worth,
                                 [&total](double now) {
                                     total.shown = now;
                                     if (total.field) total.field->setText(formatUint(std::llround(now)));
                                 })
                         .onEnd([ended] {
                             if (ended) ended();
                         });
    if (&total == &_bonus) dispatchNativeEvent(PLAY_COIN_SOUND);
}

// The steps follow one another: the matching tiles play again, a second later the win clip, then
// the ladder's clip, and at last the ladder's sum is added to the bonus. BONUS_END hangs on the
// end of that count, so add is called even when nobody climbed and the sum is 0.
void BonusGameTSTMonster::celebrate(std::size_t symbol) {
    for (auto tile : _picks)
        if (looselyEqual(vo().trigger->initData["positions"][tile], symbol))
            if (auto* shown = face(tile))
                vec::playThrough(shown->find<vec::Clip>(fmt::format("anim{}_mc", symbol)), 2, this);
    _clock->after(1, this, [this] {
        auto* win = _board->find<vec::Clip>("tileWinAnim_mc");
        if (win) win->setVisible(true);
        vec::playThrough(win, 1, this, [this, win] {
            if (win) win->setVisible(false);
            auto* ladder = _board->find<vec::Clip>("ladderBonus");
            vec::playThrough(ladder, 2, this,
                             [this] { add(_bonus, _ladder.worth, [this] { dispatchNativeEvent(BONUS_END); }); });
        });
    });
}

// These are bare pointers into the board's art, so they are dropped before the base cleans up.
void BonusGameTSTMonster::cleanUp() {
    _tiles.clear();
    BonusBoard::cleanUp();
}

void BonusGameTSTMonsterMediator::init() {
    loadBoard();
    listenToView(BonusGameTSTMonster::BONUS_END, &BonusGameTSTMonsterMediator::onBonusEnd);
    auto& theme = tilesTheme(vo());
    // Sound and key are copied into the listener, since it runs long after this function has
    // returned.
    auto hear = [this](EventType type, std::string sound, std::string key) {
        view().nativeDispatcher().addListener(type, this, [=, this](Event&) { playSound(sound, key); });
    };
    hear(BonusGameTSTMonster::TILE_CLICKED, std::string(theme.turn), "tile_clicked");
    hear(BonusGameTSTMonster::TILE_MATCHED, std::string(theme.match), "tile_matched");
    hear(BonusGameTSTMonster::PLAY_COIN_SOUND, room->sound("coin_loop"), "coinTally");
}

void BonusGameTSTMonsterMediator::showIntro() {
    auto& theme = tilesTheme(vo());
    if (theme.begins.empty())
        playLoop(std::string(theme.loop), "bonus_bg_loop", 1);
    else
        playSound(std::string(theme.begins), "bonus_intro");
    BonusBoardMediator::showIntro(theme.intro, Value::record());
}

void BonusGameTSTMonsterMediator::onIntroComplete() {
    // The counterpart of the test in showIntro: without an opening sound the loop is already
    // playing, and must not be started again.
    if (auto& theme = tilesTheme(vo()); !theme.begins.empty()) playLoop(std::string(theme.loop), "bonus_bg_loop", 1);
    // Hides the rungs and the win clip, so it comes before the board is shown.
    screen().initMonsterGameView(*clock);
    showBoard();
}

void BonusGameTSTMonsterMediator::onBonusEnd() {
    guard([this] {
        stopSound("bonus_bg_loop");
        endGame();
        auto picks = Value::list();
        // Indices into the server's own list of positions, in the order of the clicks.
        for (auto tile : screen().symUserPickTileList()) picks.push(tile);
        makeGameEndCall(Value::record({{"coins", ""}, {"picks", picks}}));
    });
}

void BonusGameTSTMonsterMediator::gameEndCallListener(const Value& answer) {
    auto& theme = tilesTheme(vo());
    playSound(std::string(theme.ends), "bonus_result");
    // The total may hold more than this bonus. With 500 won and a total of 500 the heading is "YOU
    // WON"; with a total of 700 it is the other one.
    const auto won = whole(answer["bonusActualWins"]), total = whole(answer["totalWin"]);
    showSummary(theme.summary, Value::record({{"winnings", won},
                                              {"bonusWin", whole(answer["bonusWins"])},
                                              {"betPerLine", whole(answer["bet_per_line"])},
                                              {"totalWin", total},
                                              {"heading", total == won ? "YOU WON" : withSpin}}));
}

// Sounds are stopped by the keys under which they were started, so a key changed there has to
// change here too.
void BonusGameTSTMonsterMediator::tidyUp() {
    for (auto* key : {"bonus_intro", "bonus_bg_loop", "tile_clicked", "bonus_result"}) stopSound(key);
}

void installTileMatch(BonusGames& games) {
    for (auto& theme : tilesThemes) {
        games.add<BonusGameTSTMonster, BonusGameTSTMonsterMediator>(std::string(theme.game), theme.ids);
        // The second name of each pair is a key of the record that gameEndCallListener passes to
        // the summary. Both places have to agree.
        games.addFiller(std::string(theme.game) + "SummaryPopupFormater", {{{"winnings_txt", "totalWin"},
                                                                            {"bonusWin", "bonusWin"},
                                                                            {"totalBet", "betPerLine"},
                                                                            {"totalBonusWin", "winnings"}}});
    }
}

} // namespace zumo
