#include "slots/app/ErrorMessages.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/popups/Plaque.h"

namespace zumo {

struct ErrorMessages::Message {
    enum class Then { close, lobby, restart } then;
    std::string title;
    std::string body;
    std::string button = "OKAY";
};

ErrorMessages::Message ErrorMessages::messageFor(const ErrorEvent& error) {
    using Then = Message::Then;
    auto orElse = [&](const char* text) { return error.message.empty() ? text : error.message; };
    constexpr auto goOn = "Something went wrong. Select OKAY to continue";
    constexpr auto reload = "Something went wrong. Select OKAY to reload";
    auto code = static_cast<ErrorCode>(error.code);
    if (code == ErrorCode::internetNotAvailable || code == ErrorCode::remoteCallRetriesFailed)
        return {Then::restart, "Unable to connect", "Please check your internet connection", "RELOAD"};
    if (code == ErrorCode::socketServerNotAvailable) return {Then::lobby, "Unable to connect to Server", orElse(goOn)};
    if (code == ErrorCode::developerWarning ||
        (code >= ErrorCode::serverWarningFirst && code <= ErrorCode::serverWarningLast))
        return {Then::close, "", orElse(goOn)};
    return {Then::restart, "Oops", code >= ErrorCode::serverFatalFirst ? orElse(reload) : reload};
}

void ErrorMessages::onError(ErrorEvent& error) {
    bool isForDevelopers = error.code == static_cast<int>(ErrorCode::developerWarning);
    if (error.code == 0 || _isOver ||
        (isForDevelopers && _environment->environment != ZumoGameEnvironment::Stage::development))
        return;
    auto message = messageFor(error);
    _isOver = message.then == Message::Then::restart;
    log::write(message.then == Message::Then::close ? log::Level::warn : log::Level::error, "ErrorMessages",
               fmt::format("{}: {}", error.code, message.body));
    dispatch<VerticaAnalyticsEvent>(
        VerticaAnalyticsEvent::APP_ERROR,
        Value::record({{"other_data", message.body}, {"error_type", fmt::to_string(error.code)}}));
    bool goesOn = message.then == Message::Then::close;
    // The server has said why, then the room that it could not go on: the first is enough.
    if (goesOn && std::exchange(_isWarned, true)) return;
    dispatch<SoundChangeEvent>(goesOn ? SoundChangeEvent::PAUSE_ALL_SOUND : SoundChangeEvent::STOP_ALL_SOUND, "", true);
    show(message);
}

void ErrorMessages::show(const Message& message) {
    if (_state->isInPrelaoderScreen && _isOver) {
        // Its box for maintenance shows any text, and its button starts the game anew.
        dispatch<PreloaderEvent>(PreloaderEvent::SHOW_MESSAGE_BOX, Value::record({{"app_maintenance", true},
                                                                                  {"title_text", message.title},
                                                                                  {"body_text", message.body},
                                                                                  {"button_text", message.button}}));
        return;
    }
    auto plaque = make<PlaqueParamVO>(
        "generic", Value::record({{"txt_1", message.title}, {"txt_2", message.body}, {"btn_1", message.button}}));
    switch (message.then) {
    case Message::Then::close: plaque->closed = {this, &ErrorMessages::goOn}; break;
    case Message::Then::lobby: plaque->closed = {this, &ErrorMessages::backToLobby}; break;
    case Message::Then::restart: plaque->closed = {this, &ErrorMessages::restart}; break;
    }
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque, true);
}

void ErrorMessages::goOn() {
    _isWarned = false;
    dispatch<SoundChangeEvent>(SoundChangeEvent::RESUME_ALL_SOUND, "", true);
}

void ErrorMessages::backToLobby() {
    _popups->closeAllPopups();
    _isWarned = false;
    dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
}

} // namespace zumo
