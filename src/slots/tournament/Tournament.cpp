/*
 * Wires contests into the rest of the game. installTournament maps the one SlotTournament, adds a
 * manner of playing that applies while a room is the one of the active contest, and registers the
 * commands, the lobby's tiles and the mediators. The same machine therefore plays in its ordinary
 * manner as soon as SlotTournament no longer claims its room.
 */
#include "slots/tournament/Tournament.h"

#include "runtime/mvc/Context.h"
#include "slots/lobby/LobbyView.h"
#include "slots/spin/LevelUp.h"
#include "slots/spin/WinActions.h"
#include "slots/tournament/MyStats.h"
#include "slots/tournament/PopupTournament.h"
#include "slots/tournament/TournamentLeaderBoard.h"
#include "slots/tournament/TournamentLobby.h"
#include "slots/tournament/TournamentRoom.h"

namespace zumo {

namespace {
// Fetches the contests that the player could go on with and hands them to SlotTournament. Both
// outcomes call answered, so whoever waits for the list is released even when it cannot be had.
class GetTournamentPendingDataCommand final : public SlotsCommand {
    void execute() override {
        expectAnswer();
        dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                               make<AMFCallVO>("Tournament.getPendingTournaments", make<AMFDataVO>(),
                                               answer(&GetTournamentPendingDataCommand::onData),
                                               answer(&GetTournamentPendingDataCommand::onNoData)));
    }
    void onData(const ServerAnswer& answer) {
        // This stores the list and dispatches UPDATE_DATA before answered is called, so the caller
        // finds the new list in place.
        tournament->updatePendingData(answer);
        event<TournamentPendingEvent>().answered();
    }
    void onNoData(const ServerAnswer&) { event<TournamentPendingEvent>().answered(); } // what is known stays

    Inject<SlotTournament> tournament;
};

// Changes a room's manner into that of a contest. Calls, purse, console and side panel are
// exchanged by class, and single actions are replaced by type. Balance updates go to the contest's
// credits, while experience and gambling get an action that does nothing, since these credits are
// worth nothing outside.
void playAsContest(Manner& contest) {
    contest.calls = ClassOf<TournamentCalls>();
    contest.purse = ClassOf<TournamentPurse>();
    contest.console = ClassOf<TournamentConsole>();
    contest.side = ClassOf<TournamentLeaderBoard>();
    contest.sideStays = true;
    contest.round.reset(); // it is a race already
    contest.replace<ActionInitMainMachine, ActionInitTournamentMachine>();
    contest.replace<ActionUpdateBalance, ActionUpdateTournamentCredits>();
    contest.replace<ActionPlayBonusGame, ActionPlayTournamentBonusGame>();
    contest.replace<ActionXPLevelUpdate, ActionDoNothing>();
    contest.replace<ActionEnableGamble, ActionDoNothing>();
}
} // namespace

void installTournament(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<SlotTournament>();
    auto tournament = injector.get<SlotTournament>();

    // The test captures a bare pointer, which does not keep the contest alive: the singleton must
    // outlive the manners that ask it.
    injector.get<Manners>()->add(
        [tournament = tournament.get()](auto& room) { return tournament->isPlayedIn(room.id()); }, playAsContest);

    auto& commands = context.commands();
    commands.map<GetTournamentPendingDataCommand, TournamentPendingEvent>(TournamentPendingEvent::GET_DATA);
    commands.map<PlayTournamentAgainCommand, TournamentEvent>(TournamentEvent::PLAY_TOURNAMENT_AGAIN);

    auto& kinds = injector.get<LobbyKinds>()->kinds;
    const ClassOf<TournamentStatsBar> bar;
    // The flag is ignored here, because the tile of a kind is built as not locked; the rooms below
    // pass theirs on.
    kinds[LobbyType::TOURNAMENT] = {[](auto& entry, bool) { return make<TournamentModeView>(entry); }, bar};
    // These kinds share one view for their rooms. The bar is the same in all four lobbies and
    // finds out by itself which one it stands in.
    for (auto type : {LobbyType::TOURNAMENT_HILO, LobbyType::TOURNAMENT_SHOOTOUT, LobbyType::TOURNAMENT_TOP10})
        kinds[type] = {[](auto& room, bool locked) { return make<TournamentRoomView>(room, locked); }, bar};

    auto& mediators = context.mediators();
    mediators.map<TournamentModeView, TournamentModeMediator>();
    mediators.map<TournamentRoomView, TournamentRoomMediator>();
    mediators.map<TournamentStatsBar, TournamentStatsBarMediator>();
    mediators.map<TournamentConsole, ConsoleMediator>();
    mediators.map<TournamentLeaderBoard, TournamentLeaderBoardMediator>();
    mediators.map<TournamentTimer, TournamentTimerMediator>();
    mediators.map<PopupTournamentRule, PopupTournamentRuleMediator>();
    mediators.map<PopupTournamentEnd, PopupTournamentEndMediator>();
    mediators.map<PopupTournamentResult, PopupTournamentResultMediator>();
    mediators.map<PopupTournamentHelp, PopupTournamentHelpMediator>();
    mediators.map<MyStatsView, MyStatsMediator>();
}

} // namespace zumo
