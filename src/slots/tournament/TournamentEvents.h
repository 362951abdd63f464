#pragma once

#include "runtime/core/Callback.h"
#include "slots/core/GameEvent.h"

namespace zumo {

/// What goes on in the contest that the player is in.
class TournamentEvent final : public GameEvent {
public:
    /// New standings have come.
    static constexpr EventType PROGRESS_UPDATE{"TournamentEvent.progressUpdate"};
    /// It is over for him.
    static constexpr EventType TOURNAMENT_COMPLETE{"TournamentEvent.tournamentComplete"};
    /// His credits or his score have changed.
    static constexpr EventType FIGURES_UPDATE{"TournamentEvent.figuresUpdate"};
    /// He has paid for another one in the room where he is. Data: its id.
    static constexpr EventType PLAY_TOURNAMENT_AGAIN{"TournamentEvent.playTournamentAgain"};
    /// The board would give away what the reels have not shown yet. Data: true from the press on, false from the win.
    static constexpr EventType STOP_LEADER_BOARD_UPDATES{"TournamentEvent.stopLeaderBoardUpdates"};
    /// He is about to play: nobody needs his history now.
    static constexpr EventType MY_STATS_CLOSE{"TournamentEvent.myStatsClose"};

    using GameEvent::GameEvent;
};

/// The contests that he could go on with.
class TournamentPendingEvent final : public GameEvent {
public:
    static constexpr EventType GET_DATA{"TournamentPendingEvent.getData"};
    static constexpr EventType UPDATE_DATA{"TournamentPendingEvent.updateData"};

    /// `answered` hears when the list is there, or cannot be had.
    explicit TournamentPendingEvent(EventType type, Callback<> answered = {})
        : GameEvent(type), answered(std::move(answered)) {}
    const Callback<> answered;
};

} // namespace zumo
