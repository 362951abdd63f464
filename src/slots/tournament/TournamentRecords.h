#pragma once

#include "runtime/core/Object.h"
#include "runtime/core/Value.h"

#include <vector>

namespace zumo {

/// The player's place in a contest, as all calls from there name it.
struct TournamentPhpVO {
    std::int64_t instanceID = 0;
    std::int64_t userTournamentID = 0;
    std::int64_t sfsRoomID = 0;
};

/// How it ended for him.
struct TournamentCompleteVO {
    double timeleft = 0; ///< seconds; 0 or less: the time ran out
    std::int64_t score = 0;
    std::int64_t rank = 0;  ///< 0 while others play on
    std::int64_t prize = 0; ///< waits in his history
};

/// A row of the standings.
class TournamentPlayerVO final : public Object {
public:
    explicit TournamentPlayerVO(const Value& told);

    const std::int64_t userTournamentID;
    const std::string userID;
    const std::string picUrl;
    const bool isCompleted;
    std::int64_t rank;
    std::int64_t score;
    bool isBlueBG = false; ///< somebody else's
};

class TournamentLeaderBoardVO final : public Object {
public:
    static constexpr std::size_t rows = 6;

    /// Where he is below the best, his own row comes last.
    TournamentLeaderBoardVO(const Value& currentPlayer, const Value& topPlayers);
    /// Ranks all rows anew.
    void updateUserFinalScore(std::int64_t score);

    Ref<TournamentPlayerVO> currentPlayer;
    std::vector<Ref<TournamentPlayerVO>> topPlayers;
};

/// The contests that the player could go on with.
class TournamentPendingVO final : public Object {
public:
    explicit TournamentPendingVO(const Value& answer) { update(answer); }
    void update(const Value& answer);

    /// 0: none has time left.
    std::int64_t secondsToNextEnd() const;
    /// Null when there is none with time left.
    const Value& getPendingRoomDataByID(const Value& roomId) const;
    void removePendingRoomDataByID(const Value& roomId);

    /// Each {room_id, user_tournament_id, tournament_instance_id, sfs_room_id, remainning_time_in_seconds, score,
    /// pending_credits}.
    std::vector<Value> roomList;
    std::string inProgressCount;
};

} // namespace zumo
