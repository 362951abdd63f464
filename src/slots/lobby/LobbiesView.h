#pragma once

#include "slots/lobby/AddonsView.h"
#include "slots/lobby/LobbyView.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/shell/GameUI.h"
#include "slots/toolkit/PS_AssetInstances.h"

namespace zumo {

/// What the player sees between machines: the background, one lobby at a time, and the game's name.
class LobbiesView final : public LobbyScreen {
public:
    void init() override { dispatchNativeEvent(SlotGameEvent::INIT); }
    void cleanUp() override;

    std::vector<Ref<LobbyView>> lobbies;
    Ref<AddonsView> addons;
};

class LobbiesMediator final : public SlotsMediator<LobbiesView> {
public:
    void onRegister() override { listenToView(SlotGameEvent::INIT, &LobbiesMediator::onInit); }
    void onRemove() override;

private:
    void onInit();
    void addBackground();
    void addLobbies();
    LobbyView& addLobby(const Value& lobby);
    void addTabs();
    /// For guests: a way to their friends.
    void addConnectButton();
    void onConnect(const std::string& button);
    void showLastLobby();
    /// Nothing when the settings do not have this kind.
    LobbyView* lobbyOf(const Value& kind) const;
    void select(LobbyView& lobby);
    void onChangeLobby(LobbyScreenEvent& event);
    void onShowRooms(LobbyScreenEvent& event) { showRooms(event.data()); }
    /// What one tile of this lobby leads to.
    void showRooms(const Value& entry);
    void closeRooms();

    Ref<VistrelSprite> _friends;
    Inject<SlotsLobbiesModel> lobbies;
    Inject<ConfigManager> config;
    Inject<GameUI> gameUI;
    Inject<User> player;
    Inject<Clock> clock;
    Inject<PS_AssetInstances> particles;
    Inject<SmartFoxConnector> socket; ///< where the players of a lobby are together
};

} // namespace zumo
