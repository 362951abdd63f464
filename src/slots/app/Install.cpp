/*
 * Registers the application's singletons and ties its events to commands. The mappings come first,
 * then the two objects that have to listen at once are created, and the commands follow.
 */
#include "slots/app/Install.h"

#include "runtime/mvc/Context.h"
#include "slots/app/ApplicationLife.h"
#include "slots/app/AssetsCacheManager.h"
#include "slots/app/ErrorMessages.h"
#include "slots/app/LoadGame.h"
#include "slots/app/PostInitialize.h"
#include "slots/app/Rooms.h"
#include "slots/app/StartGame.h"
#include "slots/app/UserLogin.h"
#include "slots/app/WaitAndExecute.h"

namespace zumo {

void installApp(Context& context) {
    auto& injector = context.injector();
    // ApplicationLife asks for GameLoop and LoginHandler, so these mappings must stand before it
    // is fetched below.
    injector.mapSingleton<GameLoop>();
    injector.mapSingleton<WaitAndExecuteManager>();
    injector.mapSingleton<AssetsCacheManager>();
    injector.mapSingleton<LoginHandler>();
    injector.mapSingleton<ApplicationLife>();
    injector.mapSingleton<ErrorMessages>();
    // These two answer from the first moment on.
    injector.get<ApplicationLife>();
    injector.get<ErrorMessages>();

    auto& commands = context.commands();
    commands.map<StartGameCommand>(ApplicationEvent::GAME_STARTED);
    commands.map<HandleInternetLostCommand>(ApplicationEvent::INTERNET_NOT_AVAILABLE);
    // When this command has loaded everything, it dispatches POST_INITIALIZE, which starts
    // PostInitializeCommand below.
    commands.map<InitializeApplicationCommand>(ApplicationEvent::START_INIT);
    commands.map<UserLoginCommand, UserLoginEvent>(UserLoginEvent::MAKE_GUEST_LOGIN);
    commands.map<UserLoginCommand, UserLoginEvent>(UserLoginEvent::MAKE_FB_LOGIN);
    commands.map<PostInitializeCommand>(ApplicationEvent::POST_INITIALIZE);
    // The command answers with RELEASE_ALL_ALIVE_COMMANDS, so whoever wants the running commands
    // ended dispatches KILL_ALL_ALIVE_COMMANDS and need not know them.
    commands.map<KillAllLiveCommands>(SlotGameEvent::KILL_ALL_ALIVE_COMMANDS);
    commands.map<ShowLobbyCommand, GameUIEvent>(GameUIEvent::SHOW_LOBBY);
    commands.map<LobbyRoomClickCommand, LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK);
    commands.map<JoinRoomCommand, JoinRoomEvent>(JoinRoomEvent::JOIN);
    commands.map<LeaveRoomCommand, GameUIEvent>(GameUIEvent::LEAVE_ROOM);
}

} // namespace zumo
