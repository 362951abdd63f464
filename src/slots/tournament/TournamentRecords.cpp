/*
 * Turns the server's answers into the records that the board and the lobby read. The standings
 * keep the player's own entry beside the list of the best, and a final score has to reach both.
 * The pending entries answer two questions for the lobby: when the next of them ends, and whether
 * a room has one to go on with.
 */
#include "slots/tournament/TournamentRecords.h"

#include <algorithm>

namespace zumo {

TournamentPlayerVO::TournamentPlayerVO(const Value& told)
    : userTournamentID(whole(told["user_tournament_id"])),
      userID(text(told["user_id"])),
      picUrl(text(told["pic"])),
      isCompleted(truthy(told["is_completed"])),
      rank(whole(told["rank"])),
      score(whole(told["score"])) {}

TournamentLeaderBoardVO::TournamentLeaderBoardVO(const Value& current, const Value& top)
    : currentPlayer(make<TournamentPlayerVO>(current)) {
    for (auto& told : top.items()) {
        auto player = make<TournamentPlayerVO>(told);
        // True for everybody but the player himself; the board chooses the ground of the line by
        // it.
        player->isBlueBG = player->userTournamentID != currentPlayer->userTournamentID;
        topPlayers.push_back(player);
    }
    // When the list leaves a line free and his rank is too low for it, he is added at the end.
    // With five lines, four players listed and a rank of 7, he takes the fifth. The list then
    // shares his record with currentPlayer.
    if (topPlayers.size() < rows && currentPlayer->rank >= static_cast<std::int64_t>(rows))
        topPlayers.push_back(currentPlayer);
}

// Puts the final score in without waiting for new standings. His line may be a separate record, so
// score and rank are written to both. If 90, 70 and 50 are listed, the 50 is his and he ends with
// 80, he moves up to second and gets rank 2.
void TournamentLeaderBoardVO::updateUserFinalScore(std::int64_t score) {
    auto own = [this] {
        return std::ranges::find(topPlayers, currentPlayer->userTournamentID,
                                 [](auto& player) { return player->userTournamentID; });
    };
    currentPlayer->score = score;
    if (auto row = own(); row != topPlayers.end()) (*row)->score = score;
    // Highest first; equal scores keep the order they had.
    std::ranges::stable_sort(topPlayers, std::greater(), [](auto& player) { return player->score; });
    for (std::int64_t rank = 0; auto& player : topPlayers) player->rank = ++rank;
    // Looked up again, because sorting has moved the lines. If he is not listed, his rank stays as
    // it was told.
    if (auto row = own(); row != topPlayers.end()) currentPlayer->rank = (*row)->rank;
}

void TournamentPendingVO::update(const Value& answer) {
    roomList = answer["data"].items();
    // Taken as the server gives it, so it may differ from the length of the list.
    inProgressCount = text(answer["count"]);
    std::ranges::stable_sort(roomList, {}, [](auto& row) { return number(row["user_tournament_id"], 0); });
    // Of several in one room, the last counts.
    auto isSameRoom = [](auto& a, auto& b) { return looselyEqual(a["room_id"], b["room_id"]); };
    std::ranges::reverse(roomList);
    roomList.erase(std::unique(roomList.begin(), roomList.end(), isSameRoom), roomList.end());
    std::ranges::reverse(roomList);
}

// The shortest time that is still above zero, or 0 when there is none: 0, 300 and 120 give 120.
std::int64_t TournamentPendingVO::secondsToNextEnd() const {
    std::int64_t next = 0;
    for (auto& row : roomList)
        if (auto left = whole(row["remainning_time_in_seconds"]); left > 0 && (next == 0 || left < next)) next = left;
    return next;
}

// An entry whose time has run out is passed over, so its room offers no resuming. The reference
// points into roomList, or to a static null when nothing fits, and must not be kept across a
// change of the list.
const Value& TournamentPendingVO::getPendingRoomDataByID(const Value& roomId) const {
    static const Value none = nullptr;
    auto row = std::ranges::find_if(roomList, [&](auto& row) {
        return looselyEqual(row["room_id"], roomId) && truthy(row["remainning_time_in_seconds"]);
    });
    return row == roomList.end() ? none : *row;
}

// Takes out the first entry of the room, whether it has time left or not. An unknown room changes
// nothing.
void TournamentPendingVO::removePendingRoomDataByID(const Value& roomId) {
    auto row = std::ranges::find_if(roomList, [&](auto& row) { return looselyEqual(row["room_id"], roomId); });
    if (row != roomList.end()) roomList.erase(row);
}

} // namespace zumo
