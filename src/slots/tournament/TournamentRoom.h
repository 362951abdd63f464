#pragma once

#include "slots/core/SlotsCommand.h"
#include "slots/popups/PopupManager.h"
#include "slots/room/ConsoleParts.h"
#include "slots/room/MachineCalls.h"
#include "slots/room/RoomInit.h"
#include "slots/spin/BonusActions.h"
#include "slots/tournament/SlotTournament.h"
#include "slots/tournament/TournamentEvents.h"

namespace zumo {

// How a room is played in a contest. The machine knows nothing of it.

/// Every call names the player's entry.
class TournamentCalls final : public MachineCalls {
    Call load(Ref<AMFDataInRoomVO> record) const override;
    Call spin(const SpinVO& spin) const override;
    void sign(AMFDataInRoomVO& record) const override;

    Inject<SlotTournament> tournament;
};

/// Holds his credits. His coins lie at home.
class TournamentPurse final : public RoomPurse {
    std::int64_t content() const override { return tournament->console().pendingCredits; }
    std::int64_t price(const ConsoleVO&) const override { return tournament->console().creditsPerSpin; }
    /// The last spin goes with what is left.
    bool canPay(const ConsoleVO&) const override { return content() > 0; }
    bool holdsCoins() const override { return false; }
    void add(CallPlace, std::int64_t credits) override { tournament->setCredits(content() + credits); }
    void set(CallPlace, std::int64_t) override {} // the balance that it tells is that of his coins
    void win(CallPlace, std::int64_t coins) override { tournament->addToScore(coins); }

    Inject<SlotTournament> tournament;
};

/// Credits and score as the server tells them, when the win is shown; and the standings go on.
class ActionUpdateTournamentCredits final : public SpinAction {
    void execute() override;
    Inject<SlotTournament> tournament;
};

/// The machine that the contest is held on.
class ActionInitTournamentMachine final : public ActionInitMainMachine {
    void execute() override;
    Inject<SlotTournament> tournament;
};

/// None begins when the contest is over.
class ActionPlayTournamentBonusGame final : public ActionPlayBonusGame {
    void execute() override;
    Inject<SlotTournament> tournament;
};

/// Time, win, score and credits.
class TournamentConsole final : public Console {
public:
    enum Text { time = Console::totalBet + 1, score, credits };

    TournamentConsole();
};

/// Keeps them up to date.
class TournamentNumbers final : public ConsolePart {
    void start() override;
    void showTime();
    void showFigures();
    void onSpin();

    Inject<SlotTournament> tournament;
    Inject<ConfigManager> config;
};

/// Ends the play when the contest is over: at once when the time has run out, after the spin when the credits have.
class TournamentEnding final : public ConsolePart {
    void start() override;
    void onComplete();
    void end();

    Inject<SlotTournament> tournament;
    Inject<SpinEnd> spinEnd;
    Inject<PopupManager> popups;
};

/// Takes the old machine's view away when the new one is there.
class ActionRemoveMachine final : public Action {
public:
    int machineId = -1;

private:
    void execute() override;
};

/// Puts a fresh machine into the place of the old one, for the player's next entry in the same room.
class PlayTournamentAgainCommand final : public RoomCommand {
    void execute() override;
    void onEnd(FlowEnd end);

    Inject<SlotRoom> room;
    Inject<Flows> flows;
};

} // namespace zumo
