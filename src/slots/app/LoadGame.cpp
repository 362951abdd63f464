/*
 * Takes the game from the first screen to POST_INITIALIZE. It is one chain of callbacks: settings,
 * perhaps a question about a guest account, login, replacements for the settings, and then dialog
 * art and player data side by side. Every request is announced with expectAnswer() before it goes
 * out, and its handlers are wrapped in answer(). partLoaded() joins the two branches; onFailure()
 * is the way out when something indispensable is missing.
 */
#include "slots/app/LoadGame.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/app/StartGame.h"
#include "slots/app/UserLogin.h"
#include "slots/core/ScreenEvents.h"

namespace zumo {

void InitializeApplicationCommand::execute() {
    // The services come before the settings are asked for, because AssetsCacheManager has to be
    // listening when the main configuration is complete.
    startServices();
    viewPort->lockTouches("start");
    state->show(GameState::Screen::loading);
    gameLoop->start();
    expectAnswer();
    settings->loadGameSettings(answer(&InitializeApplicationCommand::onSettings),
                               answer(&InitializeApplicationCommand::onFailure));
}

void InitializeApplicationCommand::startServices() {
    injector().get<SlotsInternetMonitor>()->initService();
    injector().get<EventQManager>()->initService();
    injector().get<SlotsAssetLoader>()->initService();
    injector().get<AssetsCacheManager>()->initService();
    injector().get<SoundManager>()->initService();
}

void InitializeApplicationCommand::onSettings() {
    settings->loadMessages();
    // Without a guest account to bring along nothing is asked and nothing is linked. Otherwise the
    // answer to the prompt becomes linkAccount.
    if (!mayBringGuest(*player)) return login(false);
    expectAnswer();
    dispatch<MergePromptEvent>(PreloaderEvent::SHOW_MERGE_PROMPT, answer(&InitializeApplicationCommand::login));
}

void InitializeApplicationCommand::login(bool linkAccount) {
    expectAnswer();
    // A Facebook session goes before the host's login; a guest is whoever has neither.
    auto type = player->isFacebookUser() ? UserLoginEvent::MAKE_FB_LOGIN
                : player->host.logsIn    ? UserLoginEvent::MAKE_QEL_LOGIN
                                         : UserLoginEvent::MAKE_GUEST_LOGIN;
    dispatch<UserLoginEvent>(type, answer(&InitializeApplicationCommand::onLogin), linkAccount);
}

void InitializeApplicationCommand::onLogin(bool accepted) {
    // For a Facebook user forget() removes the saved token, with which LoginHandler would
    // otherwise sign in again.
    if (!accepted) {
        // The next start must not end here again by itself.
        if (player->isFacebookUser()) loginHandler->forget();
        return onFailure();
    }
    call("ABTest.getGameConfigDataToReplace", answer(&InitializeApplicationCommand::onReplacements),
         answer(&InitializeApplicationCommand::onNoReplacements));
}

// A failed request counts as an empty list of replacements, so it does not stop the start.
void InitializeApplicationCommand::onNoReplacements(const Value&) { onReplacements(Value::list()); }

void InitializeApplicationCommand::onReplacements(const Value& replacements) {
    expectAnswer();
    // Here the two branches part: this one leads to onCommonArt(), the call below to onPlayer().
    // Either may finish first.
    settings->rewriteGameSettingsData(replacements, answer(&InitializeApplicationCommand::onCommonArt),
                                      answer(&InitializeApplicationCommand::onFailure));
    call("User.get", answer(&InitializeApplicationCommand::onPlayer),
         answer(&InitializeApplicationCommand::onCallFailed));
}

void InitializeApplicationCommand::onCommonArt() {
    // Dialogs must be at hand when nothing can be loaded any more.
    auto dialogs = entriesOf(settings->settings()["plaques"]);
    // Only the first plaque's asset is loaded. Without plaques, or without an id, the art branch
    // is done at once.
    auto assetId = dialogs.empty() ? "" : text(dialogs.front()["asset_id"]);
    if (assetId.empty()) return partLoaded();
    expectAnswer();
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, assetId, answer(&InitializeApplicationCommand::onDialogArt),
                             answer(&InitializeApplicationCommand::onNoDialogArt));
}
void InitializeApplicationCommand::onDialogArt(const AssetContent& content) {
    plaques->setArt(cast<vec::Art>(content.art));
    partLoaded();
}
// Art that fails to load counts as done too, so the start does not end over it.
void InitializeApplicationCommand::onNoDialogArt() { partLoaded(); }

void InitializeApplicationCommand::onPlayer(const ServerAnswer& data) {
    // An answer without userinfo brings no player and is treated like a failed call.
    if (!present(data["userinfo"])) return onFailure();
    // The player has to be filled in before partLoaded() at the end, which may let the game go on
    // at once.
    dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::INITIALIZE_USER_MODEL, data, data.call);
    // A value loosely equal to 0 counts as none and is not reported.
    if (auto squeeze = data["rtp_squeeze"]; truthy(squeeze) && !looselyEqual(squeeze, 0))
        dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_GENERIC_EVENT,
                                        Value::record({{"other_data", squeeze}}));
    if (player->isFacebookUser())
        dispatch<VerticaAnalyticsEvent>(
            VerticaAnalyticsEvent::FACEBOOK_CONNECT,
            Value::record({{"other_user_id", player->fbSession->uid}, {"coins_gained", player->fb_bonus}}));
    if (present(data["server_time"])) gameLoop->initServerTime(number(data["server_time"], 0));

    // Neither is waited for.
    auto unimportant = answer(&InitializeApplicationCommand::onUnimportant);
    call("User.getStartupFlags", answer(&InitializeApplicationCommand::onStartupFlags), unimportant);
    call("Game.startUp", unimportant, unimportant);
    partLoaded();
}

void InitializeApplicationCommand::onStartupFlags(const Value& flags) {
    if (!present(flags)) return;
    // Merged first, so that the logs and the listeners of START_PARAM_RESET find the new values.
    // Without flags none of this happens, the session event included.
    parameters->merge(flags);
    followParameters(*logs, *parameters);
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_SESSION_BEGIN1, Value::record({{"other_data", ""}}));
    dispatch<ApplicationEvent>(ApplicationEvent::START_PARAM_RESET);
}

void InitializeApplicationCommand::partLoaded() {
    // The count starts at 2: the branch that finishes first makes it 1, the other 0. A failed
    // player request does not count down, so the game cannot go on without a player.
    if (--_partsMissing == 0) dispatch<ApplicationEvent>(ApplicationEvent::POST_INITIALIZE);
}

void InitializeApplicationCommand::onCallFailed(const Value&) { onFailure(); }

void InitializeApplicationCommand::onFailure() {
    // This code makes ErrorMessages offer a restart; release() then ends the command, as there is
    // nothing left to wait for.
    dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::serverFatalFirst);
    release();
}

void InitializeApplicationCommand::call(const char* api, AMFCallVO::Answer success, AMFCallVO::Answer failure) {
    expectAnswer();
    auto params = make<AMFDataVOBase>();
    params->send_immediate = true;
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>(api, params, std::move(success), std::move(failure)));
}

} // namespace zumo
