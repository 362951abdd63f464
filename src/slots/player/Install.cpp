/*
 * Maps the player's objects in the injector and ties each of three events to the command that
 * handles it. User must be mapped first, as the next mapping already fetches it.
 */
#include "slots/player/Install.h"

#include "runtime/mvc/Context.h"
#include "slots/player/CollectUserBonusCommand.h"
#include "slots/player/TakenFreePlays.h"
#include "slots/player/UnlockedRooms.h"
#include "slots/player/UserModelCommands.h"

namespace zumo {

void installPlayer(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<User>();
    // SlotsPlayer and User are one object, so what the writers change is what every reader sees.
    injector.mapValue<SlotsPlayer>(injector.get<User>());
    injector.mapSingleton<UnlockedRooms>();
    // Fetched at once so that it exists and listens before the first new level.
    injector.get<UnlockedRooms>();
    injector.mapSingleton<TakenFreePlays>();

    auto& commands = context.commands();
    commands.map<UserModelUpdateCommand, UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_USER_MODEL);
    commands.map<SetPlayerDataCommand, SetPlayerDataEvent>(SetPlayerDataEvent::PLAYER);
    commands.map<CollectUserBonusCommand, UserModelEvent>(UserModelEvent::COLLECT_BONUS);
}

} // namespace zumo
