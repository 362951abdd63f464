/*
 * Carries words between the game's events and the socket. Outward go a regular sign of life, big
 * wins, profile changes and the requests of features; inward, server messages are handed on as
 * SFSExtResponseEvent, and the operators' become plaques. While the game is in the background
 * messages are sorted into those handed on, kept or dropped; onActivated() hands out the kept
 * ones.
 */
#include "slots/server/SocketMessages.h"

#include "runtime/core/Json.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/Plaque.h"
#include "slots/core/RoomEvents.h"

namespace zumo {

namespace {
// A day, the longest that an operators' message may ask to be shown.
constexpr int longestShown = 24 * 60 * 60; // seconds
} // namespace

void SocketMessages::postConstruct() {
    listen(GameLoopEvent::TIMER, &SocketMessages::onTick);
    listen(SlotGameEvent::PLAY_ANIM, &SocketMessages::onWin);
    listen(SFSExtRequestEvent::MAKE_SFS_EXT_CALL, &SocketMessages::onRequest);
    listen(UserModelEvent::PROFILE_UPDATED, &SocketMessages::onProfile);
    listen(ApplicationEvent::DEACTIVATED, &SocketMessages::onDeactivated);
    listen(ApplicationEvent::ACTIVATED, &SocketMessages::onActivated);
    // Where the loading ends: none of them shall throw him out of a later machine.
    listen(ConfigManagerEvent::ROOM_LOAD_COMPLETE, &SocketMessages::onLoadingOver);
    listen(GameUIEvent::SHOW_LOBBY, &SocketMessages::onLoadingOver);
    listeners().listen(_socket->client(), SocketEvent::EXTENSION_RESPONSE, &SocketMessages::onResponse);
    listeners().listen(_socket->client(), SocketEvent::ADMIN_MESSAGE, &SocketMessages::onAdministrator);
}

void SocketMessages::onTick(GameLoopEvent& tick) {
    if (tick.time - _lastKeepAlive <= _environment->sfsKeepAliveDelay) return;
    // Noted even without a connection, so a tick that finds none is not made up for; the next try
    // comes a full delay later.
    _lastKeepAlive = tick.time;
    if (_socket->isConnected()) _socket->client().callExtension("KeepAlive");
}

void SocketMessages::onWin(PlayAnimEvent& win) {
    std::string_view type = win.animation == PlayAnimEvent::BIG_WIN    ? "BigWin"
                            : win.animation == PlayAnimEvent::MEGA_WIN ? "MegaWin"
                                                                       : "";
    if (type.empty()) return;
    constexpr std::int64_t largest = std::numeric_limits<std::int32_t>::max(); // the server counts no further
    // A win of 3,000,000,000 is told as 2,147,483,647.
    _socket->send("UserSpinWin", Value::record({{"Amount", std::min(win.newValue, largest)}, {"WinType", type}}));
}

void SocketMessages::onResponse(SocketEvent& response) {
    // Social rounds go on while the player is away: these words of theirs he must hear when he is back.
    constexpr std::string_view held[] = {"SB_RoundBeginTimer", "SB_GamePlayStarts", "SB_UserWinnings",
                                         "SB_CountDown",       "SB_GameStarts",     "SB_GameEnds"};
    // And these tell where he stands; he is not to see how it was.
    constexpr std::string_view atOnce[] = {"JoinRoomStatus", "TournamentLeaderBoard", "UserTournamentComplete"};
    auto isOneOf = [&](auto& names) { return std::ranges::find(names, response.command) != std::end(names); };
    // In the foreground everything is handed on. When muted, a command in neither list is dropped
    // for good.
    if (!_muted || isOneOf(atOnce))
        handOn(response.command, response.object);
    else if (isOneOf(held))
        _held.emplace_back(response.command, response.object);
}

void SocketMessages::handOn(const std::string& command, const Value& object) {
    dispatch<SFSExtResponseEvent>(SFSExtResponseEvent::SFS_EXT_RESPONSE, command, object);
}

void SocketMessages::onActivated() {
    // Unmuted first, and the list is swapped out before it is walked, so handlers meet the normal
    // state. The kept messages go out in the order in which they came, though those of `atOnce`
    // have overtaken them.
    _muted = false;
    for (auto& [command, object] : std::exchange(_held, {})) handOn(command, object);
}

void SocketMessages::onAdministrator(SocketEvent& event) {
    Value message;
    log::guarded("SocketMessages", [&] { message = parseJson(event.text, "the operators' message"); });
    // Only the way to the lobby waits, since it would cut into the loading of a room; a reload or
    // a plain message is shown at once.
    if (_state->isEnteringRoom() && text(message["action"]) == "lobby")
        _administrators.push_back(message);
    else
        showAdministrator(message);
}

void SocketMessages::onLoadingOver() {
    for (auto& message : std::exchange(_administrators, {})) showAdministrator(message);
}

void SocketMessages::showAdministrator(const Value& message) {
    auto plaque = PlaqueParamVO::message("Admin Message", text(message["message"]));
    plaque->seconds = static_cast<int>(std::clamp<std::int64_t>(whole(message["time"]), 0, longestShown));
    // The action is copied, because the message may be gone when the plaque closes. It is followed
    // whatever the plaque reports on closing.
    plaque->closed = {this, [this, action = text(message["action"])](const std::string&) { follow(action); }};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque, true);
}

// Other actions, and an empty one, just let the plaque close.
void SocketMessages::follow(const std::string& action) {
    if (action == "lobby") dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK, true);
    if (action == "reload") dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
}

} // namespace zumo
