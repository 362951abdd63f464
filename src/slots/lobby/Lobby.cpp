/*
 * Tells the context how to create the lobby's models and screen, and which mediator belongs to
 * which view.
 */
#include "slots/lobby/Lobby.h"

#include "runtime/mvc/Context.h"
#include "slots/lobby/AddonsMediator.h"
#include "slots/lobby/FriendsLadder.h"
#include "slots/lobby/LobbiesView.h"

namespace zumo {

void installLobby(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<SlotsLobbiesModel>();
    injector.mapSingleton<LobbyOffers>();
    // Created at once, not at first use, and so after its mapping above.
    injector.get<LobbyOffers>(); // hears from now on
    injector.mapClass<LobbyScreen, LobbiesView>();

    auto& mediators = context.mediators();
    mediators.map<LobbiesView, LobbiesMediator>();
    mediators.map<AddonsView, AddonsMediator>();
    mediators.map<LobbyView, LobbyMediator>();
    mediators.map<LobbyRoomView, LobbyRoomMediator>();
    mediators.map<LobbyFriendsLadder, LobbyFriendsLadderMediator>();
    // The drawer creates a ladder inside itself, so the friends need both mappings.
    mediators.map<FriendsDrawer, FriendsDrawerMediator>();
}

} // namespace zumo
