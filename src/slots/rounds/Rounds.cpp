/*
 * Puts the rounds into a context: the model and the round itself, the machine for the newer manner
 * of playing, the games, and the mediators of the popups.
 */
#include "slots/rounds/Rounds.h"

#include "runtime/mvc/Context.h"
#include "slots/room/Manner.h"
#include "slots/rounds/RoundPopups.h"
#include "slots/rounds/clams/Clams.h"
#include "slots/rounds/race/Race.h"

namespace zumo {

void installRounds(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<SocialBonusModel>();
    injector.mapSingleton<SocialRound>();
    // Both are made now and not on first use, because they begin to listen for rooms when they are
    // constructed.
    injector.get<SocialBonusModel>();
    injector.get<SocialRound>();
    injector.get<Manners>()->newer.round = ClassOf<SecondRoundMachine>();
    // The race is installed before the clams, as SocialBonusModel falls back on the first game in
    // its list.
    installRace(context);
    installClams(context);
    auto& mediators = context.mediators();
    mediators.map<PopupSocialBonusTriggered, PopupSocialBonusTriggeredMediator>();
    mediators.map<PopupSocialBonus3SecCounter, PopupSocialBonus3SecCounterMediator>();
    mediators.map<PopupSocialBonusResults, PopupSocialBonusResultsMediator>();
    mediators.map<PopupSocialBonusLobbyWarn, PopupSocialBonusLobbyWarnMediator>();
}

} // namespace zumo
