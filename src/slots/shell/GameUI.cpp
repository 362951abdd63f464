/*
 * Makes the screens, puts each into its layer of _viewPort and holds it in a Ref; an empty Ref
 * means that the screen is not there, and most methods decide by that. A room is covered by its
 * loading screen while its view is added hidden. ROOM_LOAD_COMPLETE then takes the cover away and
 * shows the view.
 */
#include "slots/shell/GameUI.h"

#include "slots/core/ApplicationEvent.h"
#include "slots/core/Assets.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/shell/SlotViewConfig.h"

namespace zumo {

void GameUI::postConstruct() {
    listen(ConfigManagerEvent::ROOM_LOAD_COMPLETE, &GameUI::onRoomLoadComplete);
    listen(SlotRoomEvent::CLEAN_ROOM_COMPLETED, &GameUI::onRoomLeft);
    listen(ApplicationEvent::GAME_RESTARTED, &GameUI::onRestart);
    listen(GameUIEvent::SHOW_WAITING_SCREEN, &GameUI::onWaitBegins);
    listen(GameUIEvent::CLEAR_WAITING_SCREEN, &GameUI::onWaitEnds);
}

void GameUI::initHUD() {
    if (_hud) return;
    _hud = injector().get<TopBar>();
    // The top of the screen, not of the board: it may be negative.
    _hud->setY(SlotViewConfig::screen().y);
    _viewPort->hudContainer->addChild(_hud);
    // The lobby may have been made before the bar; then there is nothing to go back to.
    _hud->setBackToLobbyEnabled(!_lobbies);
}

LobbyScreen& GameUI::createLobbiesView() {
    if (_hud) _hud->setBackToLobbyEnabled(false);
    if (!_lobbies) {
        _lobbies = injector().get<LobbyScreen>();
        _viewPort->vistrelGameContainer->addChild(_lobbies);
    }
    // Runs for a lobby that is already there as well, which fills it anew.
    _lobbies->init();
    return *_lobbies;
}

void GameUI::createRoomLoadingScreen(const Value& room) {
    if (_hud) _hud->setBackToLobbyEnabled(true);
    if (_roomLoading) return;
    _roomLoading = make<RoomLoadingScreen>(room);
    _viewPort->loadingScreenContainer->addChild(_roomLoading);
}

void GameUI::removeRoomLoadingScreen() { end(_roomLoading); }

void GameUI::createLobbyLoadingScreen() {
    if (_lobbyLoading) return;
    _lobbyLoading = make<LobbyLoadingScreen>();
    _viewPort->loadingScreenContainer->addChild(_lobbyLoading);
}

void GameUI::removeLobbyLoadingScreen() { end(_lobbyLoading); }

RoomScreen* GameUI::createRoomView() {
    // The old room is cleaned up before the new one is made, so the two never share the layer.
    end(_room);
    _room = injector().get<RoomScreen>();
    _room->setVisible(false);
    _viewPort->vistrelGameContainer->addChild(_room);
    return _room.get();
}

void GameUI::onRoomLoadComplete() {
    // Only the state depends on whether a room is being entered; the cover goes in either case.
    if (_state->isEnteringRoom()) _state->show(GameState::Screen::room);
    removeRoomLoadingScreen();
    if (_room) _room->setVisible(true);
}

void GameUI::empty(Sprite& layer) {
    // Walks over a copy, because removing a child changes the layer's own list.
    for (auto& child : std::vector(layer.children())) {
        child->cleanUp();
        child->removeFromParent();
    }
}

// The top bar, the loading screens and the waiting screen stay.
void GameUI::cleanDisplay() {
    empty(*_viewPort->bonusGamesContainer);
    empty(*_viewPort->gambleGamesContainer);
    empty(*_viewPort->animationsContainer);
    end(_room);
    end(_lobbies);
}

void GameUI::createWaitingScreen(const std::string& assetId) {
    end(_waiting);
    _waiting = make<WaitingScreen>();
    auto loaded = [this, screen = Weak<WaitingScreen>(_waiting)](const AssetContent& content) {
        // The art may come after a restart or a newer wait has replaced this screen; then it is
        // dropped.
        if (!screen || screen.get() != _waiting.get()) return;
        _waiting->setArt(content.as<vec::Clip>());
        // Added only now, so an empty screen never shows; a visibility set in the meantime still
        // holds.
        _viewPort->loadingAnimationsContainer->addChild(_waiting);
    };
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, assetId, AssetLoaded(this, loaded));
}

void GameUI::showWaitingScreen(bool visible) {
    if (_waiting) _waiting->setVisible(visible);
}

} // namespace zumo
