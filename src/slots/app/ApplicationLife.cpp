/*
 * Turns signals from the device and the player into changes of the whole application. Leaving
 * stops the game loop and notes the time; coming back either goes on from there or starts anew
 * through GAME_RESTARTED. That event ends in onRestart(), which takes the context's parts down and
 * passes it on to the stage. A push payload is kept until the lobby has been reached and goes to
 * the server from there.
 */
#include "slots/app/ApplicationLife.h"

#include "runtime/core/Loop.h"
#include "runtime/device/MobileDevice.h"
#include "slots/core/Plaque.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/host/QelEvents.h"

namespace zumo {

void ApplicationLife::postConstruct() {
    listen(NativeInterruptsEvent::ACTIVATE, &ApplicationLife::onActivate);
    listen(NativeInterruptsEvent::DEACTIVATE, &ApplicationLife::onDeactivate);
    listen(NativeInterruptsEvent::INVOKE, &ApplicationLife::onInvoke);
    listen(ApplicationEvent::BACK_KEY_CLICK, &ApplicationLife::onBackKey);
    listen(ApplicationEvent::SEND_PUSH_NOTIFICATION_PAYLOAD, &ApplicationLife::onPushPayload);
    listen(ApplicationEvent::REDIRECT_TO_STORE, &ApplicationLife::onRedirectToStore);
    // Last of all: what this context is, ends with it.
    listen(ApplicationEvent::GAME_RESTARTED, &ApplicationLife::onRestart, -1000);
}

void ApplicationLife::onActivate() {
    const auto screen = _state->screen();
    if (screen > GameState::Screen::title) _gameLoop->start();
    // Asked before anything is decided: on the title screen a return counts as a fresh start
    // unless this says that the player has just signed in.
    const bool hasSignedIn = _login->endAbsence();
    const bool isFirstScreen = screen == GameState::Screen::title && !hasSignedIn;
    // An absence of exactly 300,000 ms still goes on, 300,001 ms restarts. _leftAt is empty until
    // the first deactivation, so the launch itself does not count as a long absence.
    const bool wasLong = _leftAt && Loop::current().wallMilliseconds() - *_leftAt > LONGEST_ABSENCE;
    if (wasLong || isFirstScreen) {
        dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
        return;
    }
    dispatch<ApplicationEvent>(ApplicationEvent::ACTIVATED);
    dispatch<ApplicationEvent>(ApplicationEvent::BONUS_TIMER_START);
}

void ApplicationLife::onDeactivate() {
    dispatch<ApplicationEvent>(ApplicationEvent::DEACTIVATED);
    _leftAt = Loop::current().wallMilliseconds();
    _gameLoop->stop();
}

void ApplicationLife::onInvoke(InvokedEvent& event) {
    if (event.reason != "notification" || event.argument.empty()) return;
    _pushPayload = event.argument;
    // On an earlier screen the payload just waits in _pushPayload, until
    // SEND_PUSH_NOTIFICATION_PAYLOAD sends it.
    if (_state->screen() >= GameState::Screen::lobby) sendPushPayload();
}

void ApplicationLife::onPushPayload(ApplicationEvent& event) {
    // An event without text leaves the kept payload as it was, and that one is sent.
    if (auto payload = text(event.data()); !payload.empty()) _pushPayload = payload;
    sendPushPayload();
}

void ApplicationLife::sendPushPayload() {
    struct UserPushNotificationReceiverVO final : AMFDataVOBase {
        std::string payload;
        void fields(Fields& f) override {
            AMFDataVOBase::fields(f);
            f("payload", payload);
        }
    };
    if (_pushPayload.empty()) return;
    auto params = make<UserPushNotificationReceiverVO>();
    params->payload = _pushPayload;
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, make<AMFCallVO>("User.pushNotificationReceiver", params));
}

void ApplicationLife::onBackKey() {
    // What lies on top takes the key first. A popup that lets itself be interrupted uses it up;
    // another one on stage, or an ad, swallows it. Only then does it mean leaving the lobby or the
    // room.
    if (_popups->interruptActivePopup()) return;
    if (_popups->onStage() > 0 || _state->isAdPopupOpen()) return;
    if (_state->isInLobby()) return askToLeave();
    if (_state->screen() == GameState::Screen::room && _wayOut->isOffered())
        dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
}

void ApplicationLife::askToLeave() {
    auto plaque = make<PlaqueParamVO>("exit_game");
    plaque->closed = {this, &ApplicationLife::onLeaveAnswered};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque);
}

void ApplicationLife::onLeaveAnswered(const std::string& button) {
    // Any button but this one keeps the player in the game.
    if (button != "btn_2") return;
    if (_player->host.endsGame)
        dispatch<QelGameEvent>(QelGameEvent::QEL_GAME_EVENT, QelGameEvent::QEL_EXIT_GAME);
    else
        dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::EXIT);
}

void ApplicationLife::onRedirectToStore() {
    MobileDevice::sharedInstance()->openUrl(_parameters->text("itunes_app_url"));
    dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
}

void ApplicationLife::onRestart(ApplicationEvent& event) {
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_ALL_SOUND, "", true);
    // The parts are taken down before the stage hears of the restart. The event's data goes along,
    // such as what LoginHandler::onSwitch() passed in.
    _gameLoop->cleanUp();
    _connection->cleanUp();
    _socket->cleanUp();
    _stage->dispatch<GameEvent>(ApplicationEvent::GAME_RESTARTED, event.data());
}

} // namespace zumo
