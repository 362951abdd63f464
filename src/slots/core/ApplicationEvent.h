#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// The stages of the application's life, from launch to restart.
class ApplicationEvent : public GameEvent {
public:
    static constexpr EventType REMOVE_SPLASH_SCREEN{"Application.removeSplashScreen"};
    static constexpr EventType GAME_STARTED{"Application.gameStarted"};
    /// Ends this context and starts anew; carries a RestartEvent or nothing.
    static constexpr EventType GAME_RESTARTED{"Application.gameRestarted"};
    static constexpr EventType REDIRECT_TO_STORE{"Application.redirectToStore"};

    /// The player's login is chosen: build the rest of the game.
    static constexpr EventType INIT_DEPENDENCIES{"ApplicationEvent.initDependencies"};
    static constexpr EventType INIT_ANALYTICS_AND_ADS{"ApplicationEvent.initAnalyticsAndAds"};
    static constexpr EventType START_INIT{"ApplicationEvent.startInit"};
    static constexpr EventType POST_INITIALIZE{"ApplicationEvent.postInitialize"};
    static constexpr EventType START_PARAM_RESET{"ApplicationEvent.startParamReset"}; ///< contract

    /// Carries an AMFCallEvent.
    static constexpr EventType MAKE_AMF_CALL{"ApplicationEvent.makeAmfCall"};
    /// Carries an ErrorEvent.
    static constexpr EventType HANDLE_ERROR{"ApplicationEvent.handleError"};
    static constexpr EventType INTERNET_NOT_AVAILABLE{"ApplicationEvent.internetNotAvailable"};

    static constexpr EventType ACTIVATED{"ApplicationEvent.activated"};
    static constexpr EventType DEACTIVATED{"ApplicationEvent.deactivated"};
    static constexpr EventType BONUS_TIMER_START{"ApplicationEvent.bonusTimerStart"}; ///< contract
    static constexpr EventType SEND_PUSH_NOTIFICATION_PAYLOAD{"ApplicationEvent.sendPushNotificationPayload"};
    static constexpr EventType BACK_KEY_CLICK{"ApplicationEvent.backKeyClick"};

    using GameEvent::GameEvent;
};

/// Restarts the application; says what the next start must know.
class RestartEvent final : public ApplicationEvent {
public:
    explicit RestartEvent(EventType type, Value restartData = {}) : ApplicationEvent(type, std::move(restartData)) {}

    /// The connection was lost: the next start says so instead of trying again at once.
    static Value noInternet() { return Value::record({{"no_internet", true}}); }
};

/// What went wrong, as servers and the client's own parts number it.
enum class ErrorCode {
    socketServerNotAvailable = 300,
    internetNotAvailable = 400,
    remoteCallRetriesFailed = 401,
    remoteCallTimeout = 402,
    uncaught = 403,
    resourceLoadFailed = 404,
    developerWarning = 420,
    serverFatalFirst = 500,
    serverWarningFirst = 600,
    serverWarningLast = 699,
};

/// An error that the player must hear of. Servers send codes of their own, with the text to show.
class ErrorEvent final : public ApplicationEvent {
public:
    ErrorEvent(EventType type, ErrorCode code, std::string message = {})
        : ErrorEvent(type, static_cast<int>(code), std::move(message)) {}
    ErrorEvent(EventType type, int code, std::string message = {})
        : ApplicationEvent(type), code(code < 0 ? -code : code), message(std::move(message)) {}

    const int code; ///< 0 when the server named none: nothing is shown
    const std::string message;
};

/// What the device tells the application.
class NativeInterruptsEvent final : public GameEvent {
public:
    static constexpr EventType ACTIVATE{"NativeApplicationEvent.activate"};
    static constexpr EventType DEACTIVATE{"NativeApplicationEvent.deactivate"};
    /// An InvokedEvent.
    static constexpr EventType INVOKE{"NativeApplicationEvent.invoke"};
    static constexpr EventType EXIT{"NativeApplicationEvent.exit"};
    /// An error broke off something that nobody will finish.
    static constexpr EventType UNCAUGHT_ERROR{"NativeApplicationEvent.uncaughtError"};

    using GameEvent::GameEvent;
};

/// The program was called with a link, or by a notification that the player has pressed.
class InvokedEvent final : public GameEvent {
public:
    InvokedEvent(EventType type, std::string reason, std::string argument)
        : GameEvent(type), reason(std::move(reason)), argument(std::move(argument)) {}
    const std::string reason, argument;
};

} // namespace zumo
