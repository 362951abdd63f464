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
    void postConstruct() override;

private:
    /// What comes after the message, from the mildest to the gravest.
    enum class Then { nothing, close, lobby, restart };
    struct Message {
        Then then;
        std::string title;
        std::string body;
        std::string button = "OKAY";
    };
    Message messageFor(const ErrorEvent& error) const;
    void onError(ErrorEvent& error);
    void onUncaught();
    void onFirstScreenGone();
    void show();
    void onAnswered(Then then);

    Inject<GameState> _state;
    Inject<PopupManager> _popups;
    Inject<ZumoGameEnvironment> _environment;
    /// The gravest that the player has not answered. What is no graver goes unsaid: mostly it is the same trouble, told
    /// by the next one to notice it.
    Message _message{Then::nothing, "", ""};
};

} // namespace zumo
