/*
 * Turns error events into one message at a time. onError() ranks an error by what has to follow
 * it, logs and counts it, and shows it if it is graver than the message still open; onAnswered()
 * then does what the message announced. _message holds the open message. An answer clears it,
 * except for a restart, which stays until the game is gone.
 */
#include "slots/app/ErrorMessages.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/Plaque.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/tournament/SlotTournament.h"

namespace zumo {

void ErrorMessages::postConstruct() {
    listen(ApplicationEvent::HANDLE_ERROR, &ErrorMessages::onError);
    listen(NativeInterruptsEvent::UNCAUGHT_ERROR, &ErrorMessages::onUncaught);
    listen(PreloaderEvent::COMPLETE, &ErrorMessages::onFirstScreenGone, -1);
}

ErrorMessages::Message ErrorMessages::messageFor(const ErrorEvent& error) const {
    // The text that came with the error wins; the fixed one stands in when it is empty.
    auto orElse = [&](const char* text) { return error.message.empty() ? text : error.message; };
    constexpr auto goOn = "Something went wrong. Select OKAY to continue";
    constexpr auto reload = "Something went wrong. Select OKAY to reload";
    auto code = static_cast<ErrorCode>(error.code);
    if (code == ErrorCode::internetNotAvailable || code == ErrorCode::remoteCallRetriesFailed)
        return {Then::restart, "Unable to connect", "Please check your internet connection", "RELOAD"};
    if (code == ErrorCode::socketServerNotAvailable) {
        const bool isContest = injector().get<SlotTournament>()->isTournamentActive();
        return {Then::lobby, isContest ? "Server Error" : "Unable to connect to Server", orElse(goOn)};
    }
    if (code == ErrorCode::developerWarning ||
        (code >= ErrorCode::serverWarningFirst && code <= ErrorCode::serverWarningLast))
        return {Then::close, "", orElse(goOn)};
    // Whatever is left restarts the game. Below serverFatalFirst the fixed text is used even if
    // the error brought its own, so that text reaches neither the player nor the log.
    return {Then::restart, "Oops", code >= ErrorCode::serverFatalFirst ? orElse(reload) : reload};
}

void ErrorMessages::onError(ErrorEvent& error) {
    bool isForDevelopers = error.code == static_cast<int>(ErrorCode::developerWarning);
    // Once a restart is due, further errors are dropped here, before they are logged or counted.
    // Code 0 is dropped too, and warnings for developers outside development.
    if (error.code == 0 || _message.then == Then::restart ||
        (isForDevelopers && _environment->environment != ZumoGameEnvironment::Stage::development))
        return;
    auto message = messageFor(error);
    log::write(message.then == Then::close ? log::Level::warn : log::Level::error, "ErrorMessages",
               fmt::format("{}: {}", error.code, message.body));
    dispatch<VerticaAnalyticsEvent>(
        VerticaAnalyticsEvent::APP_ERROR,
        Value::record({{"other_data", message.body}, {"error_type", fmt::to_string(error.code)}}));
    // Then is ordered by gravity. With a warning open (close, 1) a lost socket server (lobby, 2)
    // goes on to be shown, while a second warning (1 <= 1) has been logged and counted but stays
    // unseen.
    if (message.then <= _message.then) return;
    _message = message;
    // A warning only pauses the sound, because onAnswered() resumes it afterwards. The graver ones
    // lead away from where the player is, so there it stops.
    dispatch<SoundChangeEvent>(
        message.then == Then::close ? SoundChangeEvent::PAUSE_ALL_SOUND : SoundChangeEvent::STOP_ALL_SOUND, "", true);
    show();
}

void ErrorMessages::onUncaught() { dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::uncaught); }

/// The game went on loading behind a message on the first screen, and took both away.
void ErrorMessages::onFirstScreenGone() {
    // A restart is not cleared by onAnswered(), so the message is still there to be shown again.
    if (_message.then == Then::restart) show();
}

void ErrorMessages::show() {
    if (_state->isStarting() && _message.then == Then::restart) {
        // Its box for maintenance shows any text, and its button starts the game anew.
        dispatch<PreloaderEvent>(PreloaderEvent::SHOW_MESSAGE_BOX, Value::record({{"app_maintenance", true},
                                                                                  {"title_text", _message.title},
                                                                                  {"body_text", _message.body},
                                                                                  {"button_text", _message.button}}));
        return;
    }
    auto plaque = PlaqueParamVO::message(_message.title, _message.body, _message.button);
    // What follows is copied into the callback, since _message may hold a graver message by the
    // time this plaque is answered.
    plaque->closed = {this, [this, then = _message.then](const std::string&) { onAnswered(then); }};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque, true);
}

void ErrorMessages::onAnswered(Then then) {
    if (then != _message.then) return; // a graver one has come over it, and leads on
    if (then == Then::restart) {
        dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
        return;
    }
    if (then == Then::lobby) _popups->closeAllPopups();
    // Cleared before the events below go out, so that an error raised by them can be shown again.
    _message.then = Then::nothing;
    if (then == Then::lobby)
        dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK, true);
    else
        dispatch<SoundChangeEvent>(SoundChangeEvent::RESUME_ALL_SOUND, "", true);
}

} // namespace zumo
