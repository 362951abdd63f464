/*
 * Runs the popups around contests: rules, end, result and help. Their common base loads the art
 * and then has the derived class fill it. In the rules popup a press sets the busy flag and starts
 * play() or resume(); if a machine has to be left first, that step is kept in _next and run again
 * once the player is out. A join that succeeds ends in enterRoom(), one that fails in onFailed(),
 * which returns the payment. The end and result popups lead back to the rules through playAgain().
 */
#include "slots/tournament/PopupTournament.h"

#include "runtime/vector/TextField.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/FacebookEvent.h"
#include "slots/core/Formats.h"
#include "slots/core/LobbyScreenEvent.h"
#include "slots/core/Plaque.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/lobby/SlotsLobbiesModel.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/room/LeaveRoom.h"
#include "slots/store/StoreEvents.h"
#include "slots/tournament/TournamentEvents.h"

namespace zumo {

namespace {
/// "1st", "12th", "23rd"
std::string ordinal(std::int64_t number) {
    constexpr std::string_view endings[] = {"th", "st", "nd", "rd"};
    // A tens digit of 1 forces "th": 12 and 111 give index 0, while 23 gives 3 and so "rd". Last
    // digits from 4 up are past the table and fall back to "th" too.
    const auto last = number / 10 % 10 == 1 ? 0 : number % 10;
    return fmt::format("{}{}", number, endings[last < std::ssize(endings) ? last : 0]);
}
} // namespace

void PopupTournamentMediator::open() {
    // leave() is virtual, so the back key and the close button both obey the rules popup's own
    // version, which may refuse.
    listenToView(PopupTournamentBase::BACK, &PopupTournamentMediator::leave);
    loadArt(config->getParam("tournament_popup"), part());
}

void PopupTournamentMediator::onArt() {
    bind("close_btn", [this] { leave(); });
    fill();
}

Ref<MovieclipButton> PopupTournamentMediator::button(const char* name, std::function<void()> pressed) const {
    auto* clip = art().find<vec::Clip>(name);
    // Null when the art has no such clip in its present frame, so whoever keeps the button must
    // check it, as setBusy() does.
    return clip ? make<MovieclipButton>(Ref(clip), std::move(pressed)) : nullptr;
}

void PopupTournamentMediator::playSound(const char* id, const char* key) {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, id, SoundOptions{.key = key});
}

void PopupTournamentMediator::showPlayer() {
    write("playerName", player->vo().name);
    _face = make<ImageHolderVO>(art().find<vec::Sprite>("userPic"));
    _face->show(player->vo().imageUrl, *pictures);
}

void PopupTournamentMediator::showRoom(const Value& settings) {
    _roomIcon = make<ImageHolderVO>(art().find<vec::Sprite>("roomIcon"));
    _roomIcon->show(text(settings["freeplay_icon_id"]), *pictures);
}

void PopupTournamentMediator::playAgain(const Value& roomId) {
    playSound(sound::TAP, "tournament_click");
    dispatch<PopupRequest<PopupTournamentRule>>(PopupCreateEvent::CREATE,
                                                make<PopupTournamentParamVO>(config->getRoom(text(roomId))), true);
    view().close();
}

void PopupTournamentRuleMediator::open() {
    // Remembered from the moment of opening: a contest that ends while the popup is open does not
    // make canPlayAgain() true.
    _wasOver = tournament->isTournamentCompleted();
    // A new entry ends the one that he may still have there, is playing, or has just played to its end: first see.
    const bool isKnown = tournament->pendingVO() && !_wasOver && !tournament->isPlayedIn(text(data()["id"]));
    if (isKnown) return PopupTournamentMediator::open();
    // The base's open() waits for the answer, so fill() does not run before the pending contests
    // have been asked for.
    dispatch<TournamentPendingEvent>(TournamentPendingEvent::GET_DATA,
                                     Callback<>(this, [this] { PopupTournamentMediator::open(); }));
}

void PopupTournamentRuleMediator::fill() {
    auto* pending = tournament->pendingVO();
    _pending = pending ? pending->getPendingRoomDataByID(data()["id"]) : Value(nullptr);
    // Frame 2 is for a contest he can go on with. It is set before the fields and buttons are
    // looked up in the art.
    art().gotoAndStop(present(_pending) ? 2 : 1);
    write("winRules", text(data()["win_rule_text"]));
    write("timeLimit", text(data()["time_text"]));
    write("entryCost", formatUint(whole(data()["entry_cost"])));
    write("roomName", config->getMessageByID(text(data()["name_id"])));
    insert("creditPerSpin", "credits_per_spin");
    insert("totalPlayers", "max_users");
    insert("betPerLine", "bet_per_line");
    showRoom(data());
    _play = button("play_btn", [this] { press(&PopupTournamentRuleMediator::play); });
    _resume = button("resume_btn", [this] { press(&PopupTournamentRuleMediator::resume); });
    showPrizes();
}

void PopupTournamentRuleMediator::insert(const char* field, const char* setting) const {
    auto* found = art().find<vec::TextField>(field);
    if (!found) return;
    auto said = found->text();
    // With a setting of 500, "$ per line" becomes "500 per line". Just the first "$" is replaced,
    // and a text without one stays as it is.
    if (auto place = said.find('$'); place != std::string::npos)
        said.replace(place, 1, formatUint(whole(data()[setting])));
    found->setText(said);
}

void PopupTournamentRuleMediator::showPrizes() {
    auto* section = art().find<vec::Sprite>("prizeList");
    if (!section) return;
    auto fill = [this](BuddyRow& row, std::size_t i) {
        // Prizes are listed from the first place down, so index 0 is written as "1st".
        row.write("rank", ordinal(static_cast<std::int64_t>(i) + 1));
        row.write("prize", formatUint(whole(data()["prizes"][i])));
    };
    _prizes = make<BuddySpriteList>(*section, *faces, *clock, BuddySpriteList::Rows{.fill = fill});
    _prizes->initSwipeList(data()["prizes"].size());
}

void PopupTournamentRuleMediator::setBusy(bool busy) {
    _isBusy = busy;
    for (auto& button : {_play, _resume})
        if (button) busy ? button->selectedMode() : button->resetMode();
}

void PopupTournamentRuleMediator::press(Step action) {
    // Holds off a second press while the first is under way. The flag is cleared when he stays in
    // his machine or closes the low coins plaque; the other ways out close the popup.
    if (_isBusy) return;
    setBusy(true);
    playSound(sound::SELECT, "tournament_btn_select");
    (this->*action)();
}

/// Out of the machine where he is, up to the lobby's door. He may stay there after all: until then he has paid nothing.
bool PopupTournamentRuleMediator::leavesFirst(Step next) {
    // False means that the caller may go on at once: he is at the door, in the lobby, or playing
    // again in the same machine. After true the caller must return, since the step will be run
    // anew from onLeft().
    if (_isAtTheDoor || state->isInLobby() || canPlayAgain()) return false;
    _next = next;
    listen(GameUIEvent::SHOW_LOBBY, &PopupTournamentRuleMediator::onLeft, 1);
    listen(LeavingEvent::STAYS, &PopupTournamentRuleMediator::onStays);
    // Sent last, so that both listeners and _next are in place should the answer come during this
    // very call.
    dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
    return true;
}

void PopupTournamentRuleMediator::onLeft(GameUIEvent& lobby) {
    // Keeps the event from the listeners after this one, so the lobby does not appear between two
    // machines. showLobby() sends it again if he does not get into the contest.
    lobby.stopImmediatePropagation();
    // Makes leavesFirst() return false when the step runs for the second time.
    _isAtTheDoor = true;
    state->show(GameState::Screen::entering);
    gameUI->cleanDisplay();
    // Whom the server sends out loses this popup as well, in a moment.
    clock->after(0, this, endLeaving());
}

void PopupTournamentRuleMediator::onStays() {
    endLeaving();
    setBusy(false);
}

PopupTournamentRuleMediator::Step PopupTournamentRuleMediator::endLeaving() {
    // Both listeners go, whichever of the two events came. onLeft() hands the returned step to the
    // clock, onStays() drops it.
    unlisten(GameUIEvent::SHOW_LOBBY, &PopupTournamentRuleMediator::onLeft);
    unlisten(LeavingEvent::STAYS, &PopupTournamentRuleMediator::onStays);
    return std::exchange(_next, nullptr);
}

/// Nothing has come of it.
void PopupTournamentRuleMediator::showLobby() {
    // The flag is cleared as it is read, so the lobby is called up once even if the closing of the
    // popup comes here again. onLeft() no longer listens by now and cannot stop the event.
    if (std::exchange(_isAtTheDoor, false)) dispatch<GameUIEvent>(GameUIEvent::SHOW_LOBBY);
}

void PopupTournamentRuleMediator::play() {
    // Runs before he leaves a machine and again when he is out, so coins that have gone missing in
    // between are noticed before the join.
    if (player->coins() < whole(data()["entry_cost"])) {
        showLobby();
        return showLowCoins();
    }
    if (!leavesFirst(&PopupTournamentRuleMediator::play)) join();
}

void PopupTournamentRuleMediator::showLowCoins() {
    const auto price = fmt::format("This tournament costs {} coins.", formatUint(whole(data()["entry_cost"])));
    auto plaque = make<PlaqueParamVO>("low_coins", Value::record({{"txt_2", price}}));
    plaque->showClose = true;
    plaque->closed = {this, [this](const std::string& answer) {
                          setBusy(false);
                          // The first button opens the store with the entry cost as the amount;
                          // the check for an admin popup follows whatever the answer was.
                          if (answer == "btn_1")
                              dispatch<StorePopupOpenEvent>(StorePopupOpenEvent::OPEN, whole(data()["entry_cost"]));
                          dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP,
                                                         "AWARD_ON_LOW_COINS", false);
                      }};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque, true);
}

void PopupTournamentRuleMediator::join() {
    // The server takes them with the join, which is no call of the queue. The machine's load then tells the balance.
    _paid = whole(data()["entry_cost"]);
    // The refund in onFailed() is booked under this same place, so the two belong together: -500
    // here, +500 there.
    _payment = CallPlace::next();
    dispatch<CoinsEvent>(CoinsEvent::CREDIT, _payment, -_paid);
    // No room is named here, unlike in resume(), which goes back to the one that he was in.
    SFSJoinObject wish(text(data()["sfs_group_id"]));
    wish.fields.set("extnName", "JoinTournamentRoom");
    wish.endsWith = "TournamentRoomJoined";
    socket->joinSFSRoom(std::move(wish), {this, &PopupTournamentRuleMediator::onJoined},
                        {this, &PopupTournamentRuleMediator::onFailed});
}

void PopupTournamentRuleMediator::onJoined(const Value& answer) {
    // The contest's data must be in the model before enterRoom(), whose events lead into the
    // machine.
    tournament->updateTournamentRoomData(data());
    tournament->setJoinDetails(answer);
    enterRoom();
}

void PopupTournamentRuleMediator::resume() {
    if (leavesFirst(&PopupTournamentRuleMediator::resume)) return;
    SFSJoinObject wish(text(data()["sfs_group_id"]), static_cast<int>(whole(_pending["sfs_room_id"])));
    wish.fields.set("extnName", "ResumeTournament");
    // The type of each id goes along in wish.types, so an id added here needs its type in this
    // list.
    for (auto [id, type] : {std::pair{"sfs_room_id", SocketType::integer},
                            {"tournament_instance_id", SocketType::longInteger},
                            {"user_tournament_id", SocketType::longInteger}}) {
        wish.fields.set(id, whole(_pending[id]));
        wish.types.emplace_back(id, type);
    }
    wish.endsWith = "ResumeTournamentResponse";
    socket->joinSFSRoom(std::move(wish), {this, &PopupTournamentRuleMediator::onResumed},
                        {this, &PopupTournamentRuleMediator::onFailed});
}

void PopupTournamentRuleMediator::onResumed(const Value& answer) {
    // The socket join may succeed and the answer still say no. Then the contest counts as over,
    // and the end popup takes the place of this one.
    if (truthy(answer["roomJoinSuccess"])) {
        tournament->updateTournamentRoomData(data(), _pending);
        // The details come from the pending entry, not from the answer as they do after a new
        // join.
        tournament->setJoinDetails(Value::record({{"instance_id", _pending["tournament_instance_id"]},
                                                  {"user_tournament_id", _pending["user_tournament_id"]},
                                                  {"sfs_room_id", _pending["sfs_room_id"]}}));
        return enterRoom();
    }
    // Otherwise the rules would offer the same contest for resuming the next time.
    if (auto* pending = tournament->pendingVO()) pending->removePendingRoomDataByID(data()["id"]);
    backToLobbyRoom();
    dispatch<PopupRequest<PopupTournamentEnd>>(
        PopupCreateEvent::CREATE,
        make<PopupTournamentParamVO>(Value::record({{"roomID", _pending["room_id"]}, {"score", _pending["score"]}})),
        true);
    // Lets the opener correct what it shows; the history takes the in_progress flag off its row.
    view().param().resumeBlocked();
    view().close();
}

void PopupTournamentRuleMediator::onFailed() {
    // Zeroed as it is given back, so the same payment is not returned twice. A failed resume has
    // paid nothing and skips this.
    if (_paid > 0) dispatch<CoinsEvent>(CoinsEvent::CREDIT, _payment, std::exchange(_paid, 0));
    // Should the server have let him in after all, he can go on there.
    dispatch<TournamentPendingEvent>(TournamentPendingEvent::GET_DATA);
    backToLobbyRoom();
    auto told = [this](const ServerAnswer& profile) {
        // The balance is brought up to date first, because the choice between the two plaques
        // below depends on it.
        dispatch<CoinsEvent>(CoinsEvent::BALANCE, profile.call, whole(profile["coins"]));
        auto* pending = tournament->pendingVO();
        // With a cost of 500 and 300 coins left he is told that he is short, unless the contest is
        // among his pending ones. With 800 coins he reads that joining failed.
        const bool isIn = pending && present(pending->getPendingRoomDataByID(data()["id"]));
        // Some may have been spent on another device.
        !isIn && player->coins() < whole(data()["entry_cost"]) ? showLowCoins() : sayUnavailable();
    };
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("User.getProfileData", make<AMFDataVO>(), AMFCallVO::Answer(this, told),
                                           AMFCallVO::Answer(this, [this](const Value&) { sayUnavailable(); })));
}

void PopupTournamentRuleMediator::sayUnavailable() {
    auto plaque = PlaqueParamVO::message("Unable to Join", "Unable to connect to server. Please try again.");
    // Closing the plaque closes the popup as well, so the busy flag need not be cleared.
    plaque->closed = {this, [this](const std::string&) { view().close(); }};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque, true);
}

/// Whoever is in the lobby is among its people.
void PopupTournamentRuleMediator::backToLobbyRoom() {
    if (_isAtTheDoor) return showLobby(); // which leads him there
    // Still in a machine, he has no place among the lobby's people yet.
    if (room->isOpen()) return;
    for (auto& lobby : injector().get<SlotsLobbiesModel>()->getLobbiesData())
        if (whole(lobby["lobby_type_id"]) == static_cast<int>(LobbyType::TOURNAMENT))
            socket->joinSFSRoom(text(lobby["sfs_group_id"]));
}

void PopupTournamentRuleMediator::enterRoom() {
    // Held here because the entry is still read after view().close().
    const Value entry = data();
    // Must be read before the events below, which may change the room.
    const bool isThere = room->id() == text(entry["id"]);
    if (auto* pending = tournament->pendingVO()) pending->removePendingRoomDataByID(entry["id"]);
    // Must be set before view().close(): popupCloseListener() would otherwise bring up the lobby
    // for a player who is on his way into the contest.
    _isIn = true;
    freePlays->drop(); // which are for machines
    view().close();
    dispatch<TournamentEvent>(TournamentEvent::MY_STATS_CLOSE);
    // In the machine where he already is, a new round is started in place; otherwise the machine
    // is entered as if picked in the lobby.
    if (isThere)
        dispatch<TournamentEvent>(TournamentEvent::PLAY_TOURNAMENT_AGAIN, text(entry["id"]));
    else
        dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, text(entry["id"]));
    dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, "MACHINE_ENTER",
                             Value::record({{"machineName", config->getMessageByID(text(entry["name_id"]))},
                                            {"coinsBalance", player->coins()}}));
}

void PopupTournamentRuleMediator::leave() {
    // Once a join is under way _next is null, and the busy flag keeps the popup open until the
    // answer is in.
    if (!_isBusy || _next) view().close(); // before he has left a machine he may think better of it
}

void PopupTournamentRuleMediator::popupCloseListener() {
    if (_isIn) return;
    showLobby();
    // Where the last contest is over, nothing else is left to do.
    if (canPlayAgain()) dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
}

void PopupTournamentEndMediator::fill() {
    art().gotoAndStop(truthy(data()["goes_on"]) ? 2 : 1);
    write("score", formatUint(whole(data()["score"])));
    const auto rank = whole(data()["rank"]), prize = whole(data()["prize"]);
    // A prize comes first, then a mere rank: rank 3 without a prize reads "You came in 3rd." With
    // neither, the art's own text is left alone.
    if (prize > 0)
        write("outcome", fmt::format("You came in {}! Your {} coins are waiting.\nGo to Tournaments and open HISTORY.",
                                     ordinal(rank), formatUint(prize)));
    else if (rank > 0)
        write("outcome", fmt::format("You came in {}. Better luck next time!", ordinal(rank)));
    showPlayer();
    _again = button("play_again_btn", [this] {
        // Set before playAgain() closes the popup, so that popupCloseListener() does not send him
        // out of the machine.
        _playsAgain = true;
        playAgain(data()["roomID"]);
    });
}

void PopupTournamentEndMediator::popupCloseListener() {
    // Closed in another way, the popup leads him out of a machine that is still open.
    if (!_playsAgain && room->isOpen()) dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
}

void PopupTournamentResultMediator::fill() {
    const auto prize = whole(data()["prize"]);
    const auto rank = text(data()["rank"]);
    art().gotoAndStop(prize > 0 ? 1 : 2);
    // A missing rank and a rank of 0 both mean no place and are shown as "--".
    write("rank", rank.empty() || rank == "0" ? "--" : rank);
    // This field shows the prize, and stays empty without one.
    write("score", prize > 0 ? formatUint(prize) : "");
    showRoom(config->getRoom(text(data()["room_id"])));
    showPlayer();
    // Frame 1 needs both a prize and a player who can share. It is chosen before the buttons are
    // looked up below.
    if (auto* buttons = art().find<vec::Clip>("btnsContainer"))
        buttons->gotoAndStop(prize > 0 && player->canShare() ? 1 : 2);
    _again = button("play_again_btn", [this] { playAgain(data()["room_id"]); });
    _share = button("share_btn", [this] { share(); });
}

void PopupTournamentResultMediator::share() {
    playSound(sound::TAP, "tournament_click");
    auto story = make<ShareVO>();
    story->winnings = whole(data()["prize"]);
    dispatch<FacebookEvent>(FacebookEvent::POST_FEED_TOURNAMENT_REQUEST, story);
    view().close();
}

// Replaces the base's open() because the art has its own setting, so the back key must be hooked
// up here again. The base's onArt() still binds the close button.
void PopupTournamentHelpMediator::open() {
    listenToView(PopupTournamentBase::BACK, &PopupTournamentHelpMediator::leave);
    loadArt(config->getParam("tournament_tutorial_popup"), part());
}

} // namespace zumo
