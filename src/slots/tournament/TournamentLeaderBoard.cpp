/*
 * Shows the standings beside the machine, and the time left while a bonus game is on screen. The
 * board builds its lines once in init, and update refills them from the latest standings. Its
 * mediator holds changes back while the reels still have something to reveal; nothing is queued,
 * because it reads the current standings from SlotTournament when it is released. The timer is a
 * display of its own that the mediator creates and cleans up, and its art is loaded separately.
 */
#include "slots/tournament/TournamentLeaderBoard.h"

#include "slots/core/Formats.h"
#include "slots/core/RoomEvents.h"
#include "slots/toolkit/MovieclipButton.h"
#include "slots/tournament/Layout.h"
#include "slots/tournament/TournamentEvents.h"

namespace zumo {

namespace {
/// Where its parts stand, in the order of the layout's row.
struct Places {
    // Must stay the first member, since the others are initialised from it in the order of
    // declaration. The layout has to give at least 26 numbers: 0 to 4 for the board, the lines and
    // their pitch, 5 to 7 picture, 8 to 12 rank, 13 to 17 score, 18 to 22 own rank, 23 to 25 own
    // picture. A number put in between shifts all that follow.
    std::span<const double> row = SlotViewConfig::row(SlotViewConfigRoomKeys::TOURNAMENT_LEADER_BOARD);
    Point board{row[0], row[1]}, rows{row[2], row[3]};
    double pitch = row[4];
    std::span<const double> picture = row.subspan(5, 3), rank = row.subspan(8, 5), score = row.subspan(13, 5),
                            ownRank = row.subspan(18, 5), ownPicture = row.subspan(23, 3);
};

/// A line stands in the layout with x, y, size of the letters, width and height.
TextLine lineOf(std::span<const double> place, Color color, Align align) {
    return {{place[0], place[1], place[3], place[4]},
            {.font = "FuturaCondensedExtraBold", .size = place[2], .color = color, .align = align}};
}

constexpr Color green = 0xC5D947;
} // namespace

void LeaderBoardPlayer::postConstruct() {
    const Places places;
    // The ground goes in first, so that it lies beneath what is added after it.
    addChild(_ground);
    build({places.picture[0], places.picture[1]}, places.picture[2], lineOf(places.rank, 0xFFFFFF, Align::start),
          lineOf(places.score, green, Align::end));
    setVisible(false);
}

// Without a player the line is hidden and keeps its old content, which is replaced before it is of
// use again.
void LeaderBoardPlayer::update(const Ref<TournamentPlayerVO>& player) {
    setVisible(player != nullptr);
    if (!player) return;
    // isBlueBG is set for entries that are not the player's own, so frame 1 marks his rivals.
    _ground->setCurrentFrame(player->isBlueBG ? 1 : 0);
    show(player->picUrl, fmt::format("#{}", player->rank), coolFormat(static_cast<double>(player->score)));
}

void TournamentLeaderBoard::init(const ConfigManager& config, const std::string& ownPicture, BuddyLoadAsset& pictures) {
    const Places places;
    auto assets = config.getRecord("tournament_inGame_assetsConfig");
    // Finds a picture through the names in the config. A missing one throws at once instead of
    // leaving a gap, and the animation is stopped so that it does not run through its frames; the
    // ground of a line depends on that, as its frame carries a meaning.
    auto art = [&](const char* name) {
        auto found = config.animationsPool->getAnimation(text(assets["assetIds"][name]));
        if (!found) throw std::runtime_error(fmt::format("the standings have no \"{}\"", name));
        found->stop();
        return found;
    };
    setPosition(places.board.x, places.board.y);
    addChild(art("lb_bg"));
    addChild(art("lb_title_shootout"));
    auto guest = config.animationsPool->getTexture("profile_default_icon_0001");
    auto rows = add<VistrelSprite>();
    rows->setPosition(places.rows.x, places.rows.y);
    for (std::size_t i = 0; i < TournamentLeaderBoardVO::rows; ++i) {
        _rows.push_back(rows->add<LeaderBoardPlayer>(art("lb_player_bg"), pictures, guest));
        _rows.back()->setY(static_cast<double>(i) * places.pitch);
    }
    _rank = addLine(*this, lineOf(places.ownRank, green, Align::center));
    auto own = add<PictureHolder>(places.ownPicture[2], places.ownPicture[2], guest);
    own->setPosition(places.ownPicture[0], places.ownPicture[1]);
    own->show(ownPicture, pictures);
}

void TournamentLeaderBoard::update(const TournamentLeaderBoardVO& standings) {
    _rank->setText(fmt::format("#{}", standings.currentPlayer->rank));
    auto& players = standings.topPlayers;
    // Lines beyond the end of the list get nullptr and hide; players beyond the last line are not
    // shown.
    for (std::size_t i = 0; i < _rows.size(); ++i) _rows[i]->update(i < players.size() ? players[i] : nullptr);
}

// init has to come first, because update writes into the lines and the rank that it creates. The
// update at the end shows standings that arrived before this board was there.
void TournamentLeaderBoardMediator::onRegister() {
    view().init(*config, player->vo().imageUrl, *pictures);
    listen(TournamentEvent::PROGRESS_UPDATE, &TournamentLeaderBoardMediator::update);
    listen(TournamentEvent::STOP_LEADER_BOARD_UPDATES, &TournamentLeaderBoardMediator::onStop);
    // Whatever becomes of a spin, the standings do not stay behind for ever.
    listen(RoomEvent::BEFORE_BONUS_START, &TournamentLeaderBoardMediator::goOn);
    listen(RoomFailureEvent::FAILED, &TournamentLeaderBoardMediator::goOn);
    _timer = make<TournamentTimer>();
    viewPort->hudContainer->addChild(_timer);
    update();
}

// The timer hangs in the HUD's container and not in the board, so it has to be cleaned up here.
void TournamentLeaderBoardMediator::onRemove() {
    _timer->cleanUp();
    SlotsMediatorBase::onRemove();
}

// With true the update below does nothing and the board freezes; with false it catches up at once.
void TournamentLeaderBoardMediator::onStop(GameEvent& event) {
    _isStopped = truthy(event.data());
    update();
}

void TournamentLeaderBoardMediator::goOn() {
    _isStopped = false;
    update();
}

// Every refresh passes through this check: nothing is drawn before the first standings have come
// or while the board is stopped.
void TournamentLeaderBoardMediator::update() {
    if (auto* standings = tournament->leaderBoard(); standings && !_isStopped) view().update(*standings);
}

void TournamentTimerMediator::onRegister() {
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, config->getParam("tournament_popup"),
                             AssetLoaded(this, &TournamentTimerMediator::onArt), Callback<>());
}

void TournamentTimerMediator::onArt(const AssetContent& content) {
    auto file = content.as<vec::Clip>();
    _art = file ? Ref(file->childNamed<vec::Clip>("tournamentTimer")) : nullptr;
    // Without the art no listener is added, so showTime can rely on _art.
    if (!_art) return;
    view().flashContent()->addChild(_art);
    viewPort->flashDisplaysContainer->addChildAt(view().flashContent(), 0);
    listen(GameLoopEvent::TIMER, &TournamentTimerMediator::showTime);
    showTime();
}

// Runs on each tick of the timer. The clip is visible while at least one child of the bonus
// container is, and the text is written even when hidden, so it is right the moment it appears.
void TournamentTimerMediator::showTime() {
    auto& games = viewPort->bonusGamesContainer->children();
    _art->setVisible(std::ranges::any_of(games, [](auto& game) { return game->visible(); }));
    writeOn(*_art, "timer", tournament->timeLeft());
}

} // namespace zumo
