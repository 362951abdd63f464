/*
 * Takes the game from its first screen to the login. StartGameCommand asks StartupParamsLoader for
 * the server's parameters, merges the answer into the shared StartupParams, checks whether the
 * game may run at all, and then starts the connection, the analytics and the login in that order.
 * If the loader runs out of tries, INTERNET_NOT_AVAILABLE is dispatched. HandleInternetLostCommand
 * deals with a lost connection by a restart while the game is starting, and by an error and a new
 * connection later on.
 */
#include "slots/app/StartGame.h"

#include "runtime/core/Json.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/ScreenEvents.h"

namespace zumo {

// An empty address leaves the present one in place, while the level is overwritten on each call.
void followParameters(LogsHandler& logs, const StartupParams& parameters) {
    if (auto url = parameters.text("client_log_url"); !url.empty()) logs.serverLogUrl = url;
    logs.errorLevel = static_cast<log::Level>(parameters.whole("client_log_level"));
}

// Starts counting from zero, so the loader can be used again. It holds one pair of callbacks; a
// second call before the first is answered would replace them.
void StartupParamsLoader::load(Callback<const Value&> done, Callback<> failed) {
    _done = std::move(done);
    _failed = std::move(failed);
    _retries = 0;
    attempt();
}

// The first try goes to api_url without a query. Later ones go to the backup, if there is one, and
// carry their number: the second request of a live game ends in
// "/slots/app/api/startup.php?retry=1".
std::string StartupParamsLoader::address() const {
    auto& deployment = _environment->deployment;
    auto backup = text(deployment["api_url_backup"]);
    auto server = _retries == 0 || backup.empty() ? text(deployment["api_url"]) : backup;
    bool isStaging = _environment->environment == ZumoGameEnvironment::Stage::staging;
    return fmt::format("{}/slots/{}/api/startup.php{}", server, isStaging ? "stage" : "app",
                       _retries == 0 ? "" : fmt::format("?retry={}", _retries));
}

void StartupParamsLoader::attempt() {
    auto request = HttpRequest::form(address(), {{"build", _environment->versionMajor},
                                                 {"device", _environment->buildTarget},
                                                 {"user_id", _player->currentUser->zumoId},
                                                 {"resolution", _environment->platform},
                                                 {"device_version", _environment->deviceVersion},
                                                 {"locale", "EN"},
                                                 {"build_minor", _environment->versionMinor}});
    _http->send(std::move(request), this, [this](HttpResponse& response) { answered(response); });
}

// Ends the load with the parameters, or plans the next try. A bad status, broken JSON and JSON of
// the wrong shape all fall through to the retry below.
void StartupParamsLoader::answered(const HttpResponse& response) {
    if (response.ok()) {
        try {
            // A server that has nothing to say leaves what is built in.
            auto parameters =
                response.body.empty() ? Value::record() : straightened(parseJson(response.body, "startup.php"));
            // An empty list counts as an answer too, because PHP writes an array without entries
            // as []. A list with entries has no names to merge and is treated as a failure.
            if (parameters.isRecord() || (parameters.isList() && parameters.empty())) return _done(parameters);
        } catch (const DataError& error) {
            logError(error.what());
        }
    }
    constexpr double pauses[] = {2, 3, 5};
    // Three pauses make four requests: after the first comes a pause of 2, then 3, then 5, and the
    // failure of the fourth calls _failed. The increment below both picks the pause and gives
    // address() its new number.
    if (_retries == std::ssize(pauses)) return _failed();
    Loop::current().realClock().after(pauses[_retries++], this, &StartupParamsLoader::attempt);
}

void StartGameCommand::execute() {
    state->show(GameState::Screen::title);
    viewPort->showPreloader();
    // After a restart for want of internet nothing is requested: the restart data themselves are
    // the content of the message box, and the command ends here.
    if (auto& lastTime = injector().named("appRestartData"); truthy(lastTime["no_internet"])) {
        dispatch<PreloaderEvent>(PreloaderEvent::SHOW_MESSAGE_BOX, lastTime);
        return;
    }
    expectAnswer();
    loader->load(answer(&StartGameCommand::onParameters), answer(&StartGameCommand::onNoServer));
}

void StartGameCommand::onNoServer() { dispatch<ApplicationEvent>(ApplicationEvent::INTERNET_NOT_AVAILABLE); }

// The order matters. The merge comes first because the log settings and the gates read the merged
// parameters, and the gates come before the connection and the login, so a closed game starts
// neither.
void StartGameCommand::onParameters(const Value& answer) {
    parameters->merge(answer);
    followParameters(*logs, *parameters);
    device->update();
    if (!passesGates()) return;

    connection->initService();
    dispatch<ApplicationEvent>(ApplicationEvent::INIT_ANALYTICS_AND_ADS);
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_LOAD_BEGIN);
    if (host->data())
        player->host = {.logsIn = true,
                        .showsPlayer = true,
                        .sellsCoins = true,
                        .endsGame = true,
                        .stopsBets = true,
                        .tellsLevels = true,
                        .hidesGamble = true};
    login->start();
    // Comes last and guarded, so that an exception from the reporting does not break a start whose
    // login is already under way.
    log::guarded("StartGameCommand", [this] { reportInstallation(); });
}

/// To the social network, which wants to know whom its advertisements have brought.
void StartGameCommand::reportInstallation() {
    auto network = FBConnect::getFBConnect();
    // A new installation is reported whatever the flags say; an older one only if the server has
    // switched on the flag in question.
    auto isWanted = [this](const char* flag) { return settings->isNewInstall() || parameters->isOn(flag); };
    if (isWanted("enable_fb_pixel_tracking"))
        network->pixelConversionUpdate(parameters->text("fb_pixel_client_token"),
                                       parameters->text("fb_app_install_pixel"), "0.0");
    if (isWanted("enable_fb_publish_install_tracking")) network->publishInstall(parameters->text("fb_appId"));
}

// Returns false after showing the reason in a message box, and the caller must then stop.
// Maintenance is checked first, so it wins when an update is due as well. The flag in the record
// tells the box which case it has.
bool StartGameCommand::passesGates() {
    auto stop = [this](const char* flag, const char* title, const std::string& body, const char* button) {
        dispatch<PreloaderEvent>(
            PreloaderEvent::SHOW_MESSAGE_BOX,
            Value::record({{flag, true}, {"title_text", title}, {"body_text", body}, {"button_text", button}}));
        return false;
    };
    if (parameters->isOn("app_maintenance")) {
        auto message = parameters->text("app_maintenance_message");
        return stop("app_maintenance", "",
                    message.empty() ? "App is down due to maintenance.\nPlease try again after some time." : message,
                    "Retry");
    }
    // Only a lower build is stopped: with a minimum of 12, build 11 must update and build 12
    // passes.
    if (parameters->whole("app_build_min_supported") > whole(environment->versionMajor))
        return stop("app_update", "New Version Available", "Please update to the latest version", "Update");
    return true;
}

// While the game is starting, the restart carries the reason along: the next StartGameCommand
// finds it in "appRestartData" and shows it instead of asking the server.
void HandleInternetLostCommand::execute() {
    if (state->isStarting()) {
        dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED, RestartEvent::noInternet());
        return;
    }
    // The player hears why first: whatever fails now, fails for this reason.
    dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::internetNotAvailable);
    connection->reInit();
}

} // namespace zumo
