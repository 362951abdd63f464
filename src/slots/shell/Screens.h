#pragma once

#include "slots/toolkit/Vistrel.h"

namespace zumo {

// What the screen manager puts up without knowing more of it. A feature maps its own class for these:
//     injector.mapClass<LobbyScreen, LobbiesViewHideableLadder>();

/// The lobby. Says SlotGameEvent::INIT on its own channel when it has built itself.
class LobbyScreen : public VistrelSprite {
public:
    /// Builds it, or fills it anew.
    virtual void init() = 0;
};

/// The bar at the top of lobby and rooms. Made with the first lobby, it stays until the game ends.
class TopBar : public VistrelSprite {
public:
    /// The way back to the lobby is open in rooms only.
    virtual void setBackToLobbyEnabled(bool enabled) = 0;
};

/// A machine with its console and all that belongs to it.
class RoomScreen : public VistrelSprite {};

} // namespace zumo
