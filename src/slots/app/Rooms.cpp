/*
 * Moves the player between the lobby and the machines. Entering a machine is a chain of loading
 * steps, in which each callback starts the next, and a failure or a click on the lobby button
 * leads out of it. Joining a named machine from elsewhere borrows the normal way to the lobby,
 * catches SHOW_LOBBY at the last moment and enters from there. The commands share GameState, which
 * tells them where the player is and whether a late answer still matters.
 */
#include "slots/app/Rooms.h"

#include "slots/core/ApplicationEvent.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/lobby/LastLobby.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/room/LeaveRoom.h"
#include "slots/toolkit/AnimationsPool.h"
#include "slots/tournament/PopupTournament.h"

#include <cstdlib>
#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace zumo {

void LobbyRoomClickCommand::execute() {
    id = text(event<LobbyScreenEvent>().data());
    auto& entry = settings->getRoom(id);
    // The state has not changed yet, so for an unknown machine onFailure shows its message and the
    // lobby simply stays.
    if (!present(entry)) return onFailure();
    LastLobby::get().machine = id;
    // Set up before any loading starts, so that the player can turn back during each of the steps
    // that follow.
    listen(RoomScreenEvent::LOBBY_CLICK, &LobbyRoomClickCommand::backToLobby);
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_ALL_SOUND, "", true);
    state->show(GameState::Screen::entering);
    gameUI->cleanDisplay();
    settings->animationsPool->cleanSpriteSheetByPriority(AssetVO::PRIO_LOBBY_SHEET);
    // First the logo, so that there is something to look at while the rest comes.
    expectAnswer();
    // Listens before the loading screen is created, so that a logo which is there at once is not
    // missed.
    listen(SlotRoomEvent::ROOM_LOADING_LOGO_LOAD_COMPLETE, &LobbyRoomClickCommand::onLogo);
    gameUI->createRoomLoadingScreen(entry);
    gameUI->removeLobbyLoadingScreen(); // when he is quicker than his lobby
    dispatch<GameUIEvent>(GameUIEvent::SHOW_ROOM, id);
    if (!tournament->isPlayedIn(id)) joinSocketRoom(text(entry["sfs_group_id"])); // there he is already
}

/// Where his friend plays there may be no place any more.
void LobbyRoomClickCommand::joinSocketRoom(const std::string& group) {
    // -1 means that no particular room is wanted, and then there is no fallback. Otherwise a full
    // room makes the socket join the group without naming a room. The callback holds the socket
    // and the group instead of this command, so it does not depend on the command's members.
    auto wanted = event<LobbyScreenEvent>().sfsRoomId;
    Callback<> full(socket.get(), [socket = socket.get(), group] { socket->joinSFSRoom(group); });
    socket->joinSFSRoom(group, wanted, {}, wanted == -1 ? Callback<>() : full);
}

// Opens no expectation of its own: the one from execute is still unanswered, because a listener
// does not settle it, and the answer to loadCommonAssets does so now.
void LobbyRoomClickCommand::onLogo() {
    dispatch<RoomLoadEvent>(RoomLoadEvent::ROOM_LOADING_STAGE, RoomLoadEvent::logoLoaded);
    settings->loadCommonAssets(AssetVO::PRIO_LOBBY_SHEET, answer(&LobbyRoomClickCommand::onCommonArt),
                               answer(&LobbyRoomClickCommand::onFailure));
}

void LobbyRoomClickCommand::onCommonArt() {
    expectAnswer();
    settings->loadRoom(id, answer(&LobbyRoomClickCommand::onSettings), answer(&LobbyRoomClickCommand::onFailure));
}

void LobbyRoomClickCommand::onSettings(const Value& document) {
    expectAnswer();
    auto ready = answer(&LobbyRoomClickCommand::onRoomArt);
    auto failed = answer(&LobbyRoomClickCommand::onFailure);
    // Settings that cannot be used make guarded return false, and that takes the same way out as a
    // failed download.
    if (!log::guarded("LobbyRoomClickCommand", [&] { room->init(id, document, ready, failed); })) onFailure();
}

void LobbyRoomClickCommand::onRoomArt() {
    expectAnswer();
    // Both listeners must stand before the dispatches below, as the view may be built, or fail,
    // while ROOM_START_UI_INIT is still being handled. onViewBuilt then settles the expectation.
    listen(GameUIEvent::INIT_ROOM_VIEW, &LobbyRoomClickCommand::onViewBuilt);
    listen(SlotRoomEvent::ROOM_LOADING_FAILED, &LobbyRoomClickCommand::onFailure);
    dispatch<ConfigManagerEvent>(ConfigManagerEvent::ROOM_CONFIG_LOAD_COMPLETE);
    dispatch<SlotRoomEvent>(SlotRoomEvent::ROOM_START_UI_INIT);
}

void LobbyRoomClickCommand::onFailure() {
    dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::serverWarningFirst,
                         "This machine is not available right now. Please try another one.");
    // Goes back just when the lobby has been left; a failure before that leaves the screen as it
    // is.
    if (!state->isInLobby()) backToLobby();
}

void LobbyRoomClickCommand::backToLobby() {
    release();
    // He may turn back before onSettings has opened the room, and then there is nothing to clean
    // up.
    if (room->isOpen()) room->cleanUp();
    gameUI->removeRoomLoadingScreen(); // he may go on to another machine
    dispatch<GameUIEvent>(GameUIEvent::SHOW_LOBBY);
}

void JoinRoomCommand::execute() {
    // A machine with contests shows its rules instead, and this command does not enter it.
    if (auto& entry = settings->getRoom(event<JoinRoomEvent>().id); holdsContests(entry)) { // a place there is paid for
        dispatch<PopupRequest<PopupTournamentRule>>(PopupCreateEvent::CREATE, make<PopupTournamentParamVO>(entry),
                                                    true);
        return;
    }
    if (state->isInLobby()) return enter();
    // The way out is the one to the lobby, up to its door.
    expectAnswer();
    // Priority 1 puts onLeft ahead of listeners with a lower one, so that it can stop the event
    // before the lobby is built. The dispatch comes last, because the way out may be finished
    // within it.
    listen(GameUIEvent::SHOW_LOBBY, &JoinRoomCommand::onLeft, 1);
    // When the player decides to stay, the wait ends and no machine is entered.
    listen(LeavingEvent::STAYS, &JoinRoomCommand::answerArrived);
    dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
}

void JoinRoomCommand::onLeft(GameUIEvent& lobby) {
    lobby.stopImmediatePropagation();
    // Must happen before enter(): if the new machine fails to load, its own SHOW_LOBBY has to get
    // through and not be caught here.
    unlisten(GameUIEvent::SHOW_LOBBY, &JoinRoomCommand::onLeft);
    enter();
    answerArrived();
}

void JoinRoomCommand::enter() {
    auto& room = event<JoinRoomEvent>();
    dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, room.id, room.sfsRoomId);
}

void LeaveRoomCommand::execute() {
    struct AMFLeaveRoomVO final : AMFDataVO {
        std::string room_id;
        void fields(Fields& f) override {
            AMFDataVO::fields(f);
            f("room_id", room_id);
        }
    };
    room->cleanUp();
    auto left = make<AMFLeaveRoomVO>();
    left->room_id = event<GameUIEvent>().roomId;
    // The room is cleaned up in any case, but the server hears of it just when the event names a
    // room.
    if (!left->room_id.empty())
        dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, make<AMFCallVO>("Game.leaveRoom", left));
}

void ShowLobbyCommand::execute() {
    // Read before the state changes in the next line; afterwards it would be false for every
    // arrival.
    comesBack = !state->isInLobby();
    state->show(GameState::Screen::lobby);
    gameUI->createLobbyLoadingScreen();
    gameUI->removeRoomLoadingScreen();
    gameUI->cleanDisplay();
    // The lobby's sheets made room for a machine's.
    expectAnswer();
    settings->loadCommonAssets(AssetVO::PRIO_ROOM_SHEET, answer(&ShowLobbyCommand::onArt),
                               answer(&ShowLobbyCommand::onNoArt));
}

void ShowLobbyCommand::onNoArt() {
    dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::resourceLoadFailed);
}

void ShowLobbyCommand::onArt() {
    // A click on a machine during loading has set the state to entering. Going on would start the
    // lobby's music and views over that machine.
    if (!state->isInLobby()) return; // the player is quicker
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, settings->getParam("lobby_bg_loop"),
                             SoundOptions{.loops = -1, .isBackground = true});
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::SET_STATE, 1);
    gameUI->createLobbiesView();
    // The room named by the host is entered on the first arrival alone. Otherwise leaving that
    // machine would lead straight back into it.
    if (comesBack)
        dispatch<AdminPopupEvent>(AdminPopupEvent::LOAD_ADMIN_POPUP, AdminPopupEvent::BACK_TO_LOBBY);
    else if (auto room = host->getRoomID(); !room.empty())
        dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, room);
#ifdef __GLIBC__ // Android's allocator gives memory back by itself
    // Hands free heap memory back to the system; 0 asks to keep no spare room at the top.
    malloc_trim(0);
#endif
}

} // namespace zumo
