/*
 * Connects free plays to the rest of the game. Two events start commands: CHOOSE brings up the
 * popup with the player's list, and FREE_GAME_COUNT_SELECTION goes to the lobby's selection. Each
 * view gets its mediator, and the opening of a room gets the step that plays what was taken.
 */
#include "slots/freeplays/FreePlays.h"

#include "runtime/mvc/Context.h"
#include "slots/core/LobbyScreenEvent.h"
#include "slots/freeplays/FreePlaySelection.h"
#include "slots/freeplays/PopupFreeGame.h"
#include "slots/freeplays/RunFreePlays.h"
#include "slots/player/FreePlaysEvent.h"
#include "slots/room/Manner.h"

namespace zumo {

namespace {
class ChooseFreePlaysCommand final : public SlotsCommand {
    void execute() override {
        dispatch<PopupRequest<PopupFreeGame>>(PopupCreateEvent::CREATE,
                                              make<PopupFreeGameParamVO>(event<FreePlaysEvent>().data()), true);
    }
};
} // namespace

void installFreePlays(Context& context) {
    auto& commands = context.commands();
    commands.map<ChooseFreePlaysCommand, FreePlaysEvent>(FreePlaysEvent::CHOOSE);
    commands.map<ShowFreePlaySelectionCommand, LobbyScreenEvent>(LobbyScreenEvent::FREE_GAME_COUNT_SELECTION);

    auto& mediators = context.mediators();
    mediators.map<PopupFreeGame, PopupFreeGameMediator>();
    mediators.map<PopupFreeGameEnd, PopupFreeGameEndMediator>();
    mediators.map<FreePlaySelection, FreePlaySelectionMediator>();

    // A machine that is entered goes on with what waits there, and then plays them.
    auto manners = context.injector().get<Manners>();
    manners->opened.add<ActionStartFreePlays>();
    // Comes after the add, because it swaps the step added there. The subclass for classic rooms
    // fetches the remaining inventory before it sums up.
    manners->inClassicRooms([](Manner& classic) { classic.replace<ActionStartFreePlays, ClassicFreePlays>(); });
}

} // namespace zumo
