#pragma once

#include "runtime/core/Object.h"

#include <limits>
#include <string>

namespace zumo {

/// What is going on in the game just now, for all who must know before they act. New with each context.
class GameState final : public Object {
public:
    // Start-up
    bool gameStartedLoading = false;
    bool gameLoaded = false;
    bool isInPrelaoderScreen = false;
    bool isAppNewInstall = false;
    bool isAppUpdate = false;
    std::string analyticsSession = "0";  ///< by which the collectors know it
    std::string pushNotificationPayload; ///< what opened the application, until the server has it

    // The social login
    bool fbExternalSigningIn = false; ///< the player is away signing in: coming back is no fresh start
    bool loginThroughFacebookApp = false;

    // Screens
    bool isInLobby = false;
    bool isInRoomLoadingScreen = false;
    bool canExitGame = false; ///< whether the back key may leave the room

    // Play
    bool isAutoSpin = false;
    bool isFirstSpinDone = false; ///< in this room
    bool isBonusGameRunning = false;

    // The player's settings
    bool isPlaySoundsEnabled = false;
    bool isSocialShareAllowed = false;
    bool isLocalNotificationsAllowed = false;
    bool isEmailNotificationsAllowed = false;

    // In the background and back; milliseconds since 1970, not a number before the first time
    double appDeactivateTime = std::numeric_limits<double>::quiet_NaN();
    double appActivateTime = std::numeric_limits<double>::quiet_NaN();

    // Offers
    bool canShowAdminPopup = false;  ///< the operator has something for this player
    bool salesButtonEnabled = false; ///< and it has a button in the lobby
    bool moreGamesEnabled = false;
    bool isAdPopupOpen = false;
};

} // namespace zumo
