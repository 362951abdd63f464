/*
 * Draws the lobby of contests and keeps it in step with the entries that the player has under way.
 * The bar in the lobby of kinds drops the old list and asks for a new one with GET_DATA; when
 * UPDATE_DATA comes, the bar refreshes its count and the room tiles choose their buttons. The bar
 * then watches the clock and asks again when the next contest ends. Choosing a kind leads to its
 * rooms, and choosing a room opens the popup with the rules.
 */
#include "slots/tournament/TournamentLobby.h"

#include "slots/core/Formats.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/lobby/LobbyView.h"
#include "slots/toolkit/AnimationsPool.h"
#include "slots/toolkit/TextLine.h"
#include "slots/tournament/Layout.h"
#include "slots/tournament/MyStats.h"
#include "slots/tournament/PopupTournament.h"
#include "slots/tournament/TournamentEvents.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;

// Gives nullptr when the config has no such animation, so callers must check before they use it.
// All buttons share one place on the tile.
Ref<Animation> buttonOf(const ConfigManager& config, std::string_view param) {
    auto button = config.getAnimation(param);
    auto place = SlotViewConfig::point(G::TOURNAMENT_ROOM_PLAY_BTN);
    if (button) button->setPosition(place.x, place.y);
    return button;
}
} // namespace

Ref<Animation> TournamentModeView::playButton() const {
    // A kind that has no rooms listed gets no button.
    const bool isOpen = !text(room["tournamentData"]["room_list"]).empty();
    return isOpen ? buttonOf(config(), "tournament_select_btn") : nullptr;
}

void TournamentModeMediator::onChosen() {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "tournament_click"});
    dispatch<LobbyScreenEvent>(LobbyScreenEvent::SHOW_TOURNAMENT_ROOM_LOBBY, view().room["tournamentData"]);
}

void TournamentRoomView::changeBtnMode(ButtonMode mode) {
    // The mode is set before the button is shown, because playButton picks the art by it.
    _mode = mode;
    showButton();
}

// While the mode is unknown the tile wears the select button, but disabled: until the server has
// listed his entries, it is open whether he would begin or go on.
Ref<Animation> TournamentRoomView::playButton() const {
    auto button = buttonOf(config(), _mode == resume ? "tournament_resume_btn" : "tournament_select_btn");
    if (button) button->setEnabled(_mode != unknown);
    return button;
}

void TournamentRoomView::adorn(Sprite& picture) {
    if (auto plate = config().getAnimation("tournament_plate")) {
        auto place = SlotViewConfig::point(G::TOURNAMENT_ROOM_PLATE);
        plate->setPosition(place.x, place.y);
        picture.addChild(plate);
    }
    auto& prizes = room["prizes"].items();
    auto row = SlotViewConfig::row(G::TOURNAMENT_LOBBY_ROOM_TEXTS);
    auto write = [&](const std::string& words) {
        addLine(picture,
                {{row[3], row[4], row[0], row[1]}, {.font = "FuturaCondensedBold", .size = row[2], .color = 0xFFFF00}})
            ->setText(words);
        // Each call uses up five numbers of the row, so the calls to write must follow the order
        // of the lines in the layout.
        row = row.subspan(5);
    };
    write(formatUint(whole(room["entry_cost"])));
    // The range begins with the last prize of the list and ends with the first. Without prizes the
    // tile shows just the cost of entry.
    if (!prizes.empty()) write(coolFormat(number(prizes.back())) + " - " + coolFormat(number(prizes.front())));
}

void TournamentRoomMediator::onRegister() {
    LobbyRoomMediator::onRegister();
    listen(TournamentPendingEvent::UPDATE_DATA, &TournamentRoomMediator::onPending);
    // The list may have come before this tile was made, and then no event would tell it.
    onPending();
}

// Chooses the button from the list as it stands now. The cast relies on this mediator being mapped
// to TournamentRoomView alone. A room counts as resumable when the list has an entry for it with
// time left.
void TournamentRoomMediator::onPending() {
    auto& tile = static_cast<TournamentRoomView&>(view());
    auto* pending = tournament->pendingVO();
    if (!pending) return tile.changeBtnMode(TournamentRoomView::unknown);
    const bool canGoOn = present(pending->getPendingRoomDataByID(tile.room["id"]));
    tile.changeBtnMode(canGoOn ? TournamentRoomView::resume : TournamentRoomView::select);
}

void TournamentRoomMediator::onChosen() {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "tournament_click"});
    auto param = make<PopupTournamentParamVO>(view().room);
    // Lets the popup have the button chosen anew from the list.
    param->resumeBlocked = {this, &TournamentRoomMediator::onPending};
    dispatch<PopupRequest<PopupTournamentRule>>(PopupCreateEvent::CREATE, param, true);
}

void TournamentStatsBar::init(const ConfigManager& config) {
    auto row = SlotViewConfig::row(G::LOBBY_TOURNAMENT_STATS_BAR);
    auto assets = config.getRecord("tournament_myStats_config");
    // Adds each part as it is found, so the order of the calls is the order of depth: the
    // background must come first. A part that is missing throws.
    auto art = [&](const char* name) {
        auto found = config.animationsPool->getAnimation(text(assets[name]));
        if (!found) throw std::runtime_error(fmt::format("the bar of contests has no \"{}\"", name));
        addChild(found);
        return found;
    };
    art("bg");
    history = art("view_btn");
    history->setPosition(row[7], row[8]);
    help = art("help_btn");
    help->setPosition(row[9], row[10]);
    _count = add<TextField>(row[3], row[4], "0",
                            TextStyle{.font = "FuturaCondensedBold", .size = row[2], .color = 0xFFFF00});
    _count->setPosition(row[0], row[1]);
    _count->setAlign(Align::center, Align::center);
    // The number is no target for touches.
    _count->setTouchable(false);
    // Comes last, because the width depends on the parts added above. With 1000 in row[5] and a
    // bar 400 wide, x becomes 300.
    setPosition((row[5] - width()) / 2, row[6] + 10);
}

void TournamentStatsBarMediator::onRegister() {
    view().init(*config);
    // A bar made after the list has come shows the count at once; without a list this does
    // nothing.
    onPending();
    listen(TournamentPendingEvent::UPDATE_DATA, &TournamentStatsBarMediator::onPending);
    listeners().listen(*view().history, Button::TRIGGERED, [this](Event&) {
        playClick();
        dispatch<PopupRequest<MyStatsView>>(PopupCreateEvent::CREATE, make<MyStatsParamVO>(), true);
    });
    listeners().listen(*view().help, Button::TRIGGERED, [this](Event&) {
        playClick();
        showHelp();
    });
    // The lobby of all kinds is there before any of their rooms: with it begins a new look at what is under way.
    auto* lobby = dynamic_cast<LobbyView*>(view().parent());
    // In the lobbies of rooms the bar stops here: it shows the count and its buttons work, but it
    // neither asks for the list nor watches the clock.
    if (!lobby || whole(lobby->lobby["lobby_type_id"]) != static_cast<int>(LobbyType::TOURNAMENT)) return;
    listeners().listen(lobby->nativeDispatcher(), LobbyView::ALIGNED, &TournamentStatsBarMediator::onLobbyChosen);
    // Must precede the request: done later, it could throw away the list that has just come. Until
    // the answer, room tiles find no list and keep their buttons disabled.
    tournament->removePendingData();
    dispatch<TournamentPendingEvent>(TournamentPendingEvent::GET_DATA);
    registerToTimer();
}

void TournamentStatsBarMediator::showHelp() {
    dispatch<PopupRequest<PopupTournamentHelp>>(PopupCreateEvent::CREATE, make<PopupTournamentParamVO>(), true);
}

/// The first time, he is told how it works.
void TournamentStatsBarMediator::onLobbyChosen() {
    constexpr std::string_view key = "tournament_help_shown";
    if (settings->getProperty(key) == "1") return;
    settings->setProperty(key, "1");
    showHelp();
}

// Refreshes the count and works out when to ask again. If the listed entries end in 300 seconds at
// the earliest and the contest he last played in 120, _nextEnd lies 120000 ms ahead.
void TournamentStatsBarMediator::onPending() {
    auto* pending = tournament->pendingVO();
    if (!pending) return;
    view().updateStatsCount(pending->inProgressCount);
    const auto now = Loop::current().wallMilliseconds();
    _nextEnd.reset();
    if (auto left = pending->secondsToNextEnd(); left > 0) _nextEnd = now + left * 1000;
    // One whose credits are played is not listed, but counts.
    if (auto& last = tournament->end(); last && *last > now) _nextEnd = std::min(*last, _nextEnd.value_or(*last));
}

/// One is over while he is here: what is under way now?
void TournamentStatsBarMediator::timerListener(GameLoopEvent&) {
    if (!_nextEnd || Loop::current().wallMilliseconds() < *_nextEnd) return;
    // Cleared before asking, so that one end leads to one request and not to another on each tick;
    // onPending sets the next end from the answer.
    _nextEnd.reset();
    dispatch<TournamentPendingEvent>(TournamentPendingEvent::GET_DATA);
}

void TournamentStatsBarMediator::playClick() {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "tournament_click"});
}

} // namespace zumo
