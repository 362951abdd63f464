#pragma once

#include "runtime/vector/Art.h"
#include "slots/core/GameState.h"
#include "slots/shell/LoadingScreens.h"
#include "slots/shell/Screens.h"

namespace zumo {

/// The screen manager: makes the lobby, the rooms, the top bar and the screens that cover a wait, puts each into its
/// layer and takes it away again. There is one a context.
class GameUI final : public SlotsActor {
public:
    void postConstruct() override;

    void initHUD();
    TopBar* hudView() const { return _hud.get(); }

    /// The lobby comes up, or is filled anew when it is there.
    LobbyScreen& createLobbiesView();
    /// `room` is its entry in the settings: {description_id, loader_icon_id, paytable}.
    void createRoomLoadingScreen(const Value& room);
    void removeRoomLoadingScreen();
    void createLobbyLoadingScreen();
    void removeLobbyLoadingScreen();

    /// The room's view, hidden until everything in it is ready.
    RoomScreen* createRoomView();
    RoomScreen* roomView() const { return _room.get(); }

    /// Takes away the lobby or room, and whatever bonus games, gambles and celebrations lie over it.
    void cleanDisplay();

    void createWaitingScreen(const std::string& assetId);
    void showWaitingScreen(bool visible);

    /// The current room's pay table. It goes with the room.
    void setPaytable(Ref<vec::Art> art) { _paytable = std::move(art); }
    /// New each time, or nothing when the room has none.
    Ref<vec::Clip> paytableClip() const { return _paytable ? _paytable->create() : nullptr; }

    ViewPort& viewPort() const { return *_viewPort; }

private:
    template<class T>
    static void end(Ref<T>& screen) {
        if (auto ended = std::exchange(screen, nullptr)) ended->cleanUp();
    }
    static void empty(Sprite& layer);
    void onRoomLoadComplete();
    void onRoomLeft() { _paytable = nullptr; }
    void onRestart() { end(_waiting); }
    void onWaitBegins() { showWaitingScreen(true); }
    void onWaitEnds() { showWaitingScreen(false); }

    Ref<TopBar> _hud;
    Ref<LobbyScreen> _lobbies;
    Ref<RoomScreen> _room;
    Ref<RoomLoadingScreen> _roomLoading;
    Ref<LobbyLoadingScreen> _lobbyLoading;
    Ref<WaitingScreen> _waiting;
    Ref<vec::Art> _paytable;
    Inject<ViewPort> _viewPort;
    Inject<GameState> _state;
};

} // namespace zumo
