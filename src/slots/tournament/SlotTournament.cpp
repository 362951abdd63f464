/*
 * Holds the state of the contest being played and turns the server's messages about it into events
 * for the views. setJoinDetails opens a contest and clears what the last one left; from then on
 * onMessage lets standings and the result through, until onRoomLeft closes it. The result is
 * stored as soon as it comes, but its announcement waits while the application is in the
 * background. The console's figures live here too, and their setters dispatch FIGURES_UPDATE.
 */
#include "slots/tournament/SlotTournament.h"

#include "slots/core/ApplicationEvent.h"
#include "slots/core/Formats.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/tournament/TournamentEvents.h"

namespace zumo {

void SlotTournament::postConstruct() {
    listen(SFSExtResponseEvent::SFS_EXT_RESPONSE, &SlotTournament::onMessage);
    listen(ApplicationEvent::ACTIVATED, &SlotTournament::onActivated);
    listen(ApplicationEvent::DEACTIVATED, &SlotTournament::onDeactivated);
    // The second is for rooms that never opened.
    listen(SlotRoomEvent::CLEAN_ROOM_COMPLETED, &SlotTournament::onRoomLeft);
    listen(GameUIEvent::SHOW_LOBBY, &SlotTournament::onRoomLeft);
}

// Both events may come for one departure. The exchange makes the second do nothing, and a player
// who was in no contest does not touch the socket's flag.
void SlotTournament::onRoomLeft() {
    if (std::exchange(_active, false)) _socket->isSFSRequired = false;
}

void SlotTournament::updateTournamentRoomData(const Value& room, const Value& pending) {
    _roomId = text(room["id"]);
    bool goesOn = present(pending);
    // A pending entry brings its own credits and score. Without one he starts with the room's
    // credits_given and a score of 0.
    _console = {.pendingCredits = whole(goesOn ? pending["pending_credits"] : room["credits_given"]),
                .creditsPerSpin = whole(room["credits_per_spin"]),
                .score = goesOn ? whole(pending["score"]) : 0};
    dispatch<TournamentEvent>(TournamentEvent::FIGURES_UPDATE);
}

void SlotTournament::setJoinDetails(const Value& answer) {
    _active = true;
    _completed = _isOwed = false;
    _completeVO = {};
    _leaderBoard = nullptr;
    // With no end known, timeLeft gives "--:--" until the first standings bring time_left.
    _ends.reset();
    _phpVO = {whole(answer["instance_id"]), whole(answer["user_tournament_id"]), whole(answer["sfs_room_id"])};
    // What he does there counts only when the line stands, and a lost one must not go unnoticed.
    _socket->isSFSRequired = true;
}

void SlotTournament::onMessage(SFSExtResponseEvent& message) {
    if (!_active) return;
    if (message.command == "TournamentLeaderBoard") setProgressDetails(message.data());
    if (message.command == "UserTournamentComplete") setCompleteDetails(message.data());
}

void SlotTournament::setProgressDetails(const Value& told) {
    auto& own = told["current_user_data"];
    // The last word on the entry before this one may come late.
    if (!own.isRecord() || whole(own["user_tournament_id"]) != _phpVO.userTournamentID) return;
    // The seconds left become a moment on the wall clock: 90 puts the end 90000 ms from now. Zero
    // or less leaves the end that was known.
    if (auto left = whole(told["time_left"]); left > 0) _ends = Loop::current().wallMilliseconds() + left * 1000;
    _leaderBoard = make<TournamentLeaderBoardVO>(own, told["top_players"]);
    dispatch<TournamentEvent>(TournamentEvent::PROGRESS_UPDATE, told);
}

void SlotTournament::setCompleteDetails(const Value& told) {
    // The first result stands; a repeated message changes nothing and announces nothing.
    if (std::exchange(_completed, true)) return;
    _completeVO = {number(told["timeleft"], 0), whole(told["score"]), whole(told["rank"]), whole(told["prize"])};
    if (_completeVO.timeleft <= 0) _ends = Loop::current().wallMilliseconds();
    if (_leaderBoard) _leaderBoard->updateUserFinalScore(_completeVO.score);
    _socket->isSFSRequired = false; // a line that is lost from now on need not disturb him
    // The debt is noted before announce is tried, and announce clears it, so the event goes out
    // once: now, or from onActivated when he comes back.
    _isOwed = true;
    if (!_isInBackground) announce();
}

void SlotTournament::announce() {
    if (_active && std::exchange(_isOwed, false)) dispatch<TournamentEvent>(TournamentEvent::TOURNAMENT_COMPLETE);
}

void SlotTournament::onActivated() {
    _isInBackground = false;
    announce();
}

std::string SlotTournament::timeLeft() const {
    if (!_ends) return "--:--";
    constexpr std::int64_t day = 24 * 60 * 60 * 1000;
    // An end that has passed counts as 0, and whole days are cut off: 25 hours left go to the
    // formatter as 1 hour.
    return getTimeString(std::max<std::int64_t>(*_ends - Loop::current().wallMilliseconds(), 0) % day, true);
}

void SlotTournament::setCredits(std::int64_t credits) {
    _console.pendingCredits = credits;
    dispatch<TournamentEvent>(TournamentEvent::FIGURES_UPDATE);
}

void SlotTournament::setScore(std::int64_t score) {
    _console.score = score;
    dispatch<TournamentEvent>(TournamentEvent::FIGURES_UPDATE);
}

void SlotTournament::addToScore(std::int64_t won) {
    if (!_completed) setScore(_console.score + won);
}

void SlotTournament::updatePendingData(const Value& answer) {
    _pendingVO = make<TournamentPendingVO>(answer);
    dispatch<TournamentPendingEvent>(TournamentPendingEvent::UPDATE_DATA);
}

} // namespace zumo
