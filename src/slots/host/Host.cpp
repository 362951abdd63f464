/*
 * Sets up the link to the host, but only as far as there is one: the data model is always mapped,
 * while tokens, the events manager and the commands need the host's start data.
 */
#include "slots/host/Host.h"

#include "runtime/mvc/Context.h"
#include "slots/host/QelCommands.h"

namespace zumo {

void installHost(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<QELDataModel>();
    auto data = injector.find<HostStartData>();
    // Without start data the model stays unfilled and the events below get no command here.
    if (!data) return;
    injector.get<QELDataModel>()->setModel(data);
    injector.mapSingleton<HostTokens>();
    injector.mapSingleton<QelEventsManager>();
    injector.get<QelEventsManager>()->initService(); // the host may want the game to stand still at any time

    auto& commands = context.commands();
    commands.map<QelGameCommand, QelGameEvent>(QelGameEvent::QEL_GAME_EVENT);
    commands.map<QelAnalyticsCommand, QelAnalyticsEvent>(QelAnalyticsEvent::QEL_ANALYTICS_EVENT);
    commands.map<UpdateSlotsTokenCommand, QelGameEvent>(QelGameEvent::UPDATE_TOKENS);
    commands.map<QelStoreOpenCommand, QelGameEvent>(QelGameEvent::OPEN_QEL_STORE);
    commands.map<QelLoginCommand, UserLoginEvent>(UserLoginEvent::MAKE_QEL_LOGIN);
}

} // namespace zumo
