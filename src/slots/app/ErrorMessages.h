#pragma once

#include "slots/core/ApplicationEvent.h"
#include "slots/core/GameState.h"
#include "slots/core/SlotsActor.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/popups/PopupManager.h"

namespace zumo {

/// Tells the player what went wrong and leads him on: a warning only closes, a lost socket server leads to the lobby,
/// everything else starts the game anew. While the first screen is up, it is the one to say it.
class ErrorMessages final : public SlotsActor {
public:
    void postConstruct() override { listen(ApplicationEvent::HANDLE_ERROR, &ErrorMessages::onError); }

private:
    struct Message;
    void onError(ErrorEvent& error);
    static Message messageFor(const ErrorEvent& error);
    void show(const Message& message);
    void goOn();
    void restart() { dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED); }
    void backToLobby();

    Inject<GameState> _state;
    Inject<PopupManager> _popups;
    Inject<ZumoGameEnvironment> _environment;
    bool _isOver = false;   ///< this context only waits to be restarted: one message is enough
    bool _isWarned = false; ///< the player has not yet answered the last warning
};

} // namespace zumo
