#pragma once

#include "slots/core/SlotsActor.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/server/SocketEvents.h"
#include "slots/tournament/TournamentRecords.h"

namespace zumo {

/// What the player has to spend in a contest, and what he has made of it.
struct TournamentConsoleVO {
    std::int64_t pendingCredits = 0;
    std::int64_t creditsPerSpin = 0;
    std::int64_t score = 0;
};

/// The contest that the player is in. It begins when he has joined, and is over for this device when he has left its
/// room; his entry stays with the server, and he may go on with it.
class SlotTournament final : public SlotsActor {
public:
    void postConstruct() override;

    /// What he begins with in this room of the settings, or goes on with.
    void updateTournamentRoomData(const Value& room, const Value& pending = {});
    /// The server has let him in.
    void setJoinDetails(const Value& answer);

    bool isTournamentActive() const { return _active; }
    /// Whether this is the room of it.
    bool isPlayedIn(std::string_view roomId) const { return _active && roomId == _roomId; }
    bool isTournamentCompleted() const { return _active && _completed; }

    const TournamentPhpVO& phpVO() const { return _phpVO; }
    const TournamentCompleteVO& completeVO() const { return _completeVO; }
    /// Nothing until the first standings have come.
    const TournamentLeaderBoardVO* leaderBoard() const { return _leaderBoard.get(); }
    /// "00:04:59"; "--:--" until the server has told it.
    std::string timeLeft() const;
    /// Of the last contest that he has played in, by the clock on the wall, in milliseconds.
    const std::optional<std::int64_t>& end() const { return _ends; }

    const TournamentConsoleVO& console() const { return _console; }
    void setCredits(std::int64_t credits);
    void setScore(std::int64_t score);
    /// When it is over for him, the server has told the last word on it.
    void addToScore(std::int64_t won);

    /// Nothing until the server has listed them.
    TournamentPendingVO* pendingVO() const { return _pendingVO.get(); }
    void updatePendingData(const Value& answer);
    void removePendingData() { _pendingVO = nullptr; }

private:
    void onMessage(SFSExtResponseEvent& message);
    void setProgressDetails(const Value& told);
    void setCompleteDetails(const Value& told);
    void announce();
    void onActivated();
    void onDeactivated() { _isInBackground = true; }
    void onRoomLeft();

    bool _active = false, _completed = false;
    bool _isInBackground = false, _isOwed = false; ///< he has not heard of the end yet
    std::string _roomId;
    TournamentPhpVO _phpVO;
    TournamentCompleteVO _completeVO;
    TournamentConsoleVO _console;
    Ref<TournamentLeaderBoardVO> _leaderBoard;
    Ref<TournamentPendingVO> _pendingVO;
    std::optional<std::int64_t> _ends;
    Inject<SmartFoxConnector> _socket;
};

} // namespace zumo
