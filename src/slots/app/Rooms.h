#pragma once

#include "slots/core/GameState.h"
#include "slots/core/LobbyScreenEvent.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SlotsCommand.h"
#include "slots/host/QELDataModel.h"
#include "slots/room/SlotRoom.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/settings/ConfigManager.h"
#include "slots/settings/RoomEntry.h"
#include "slots/shell/GameUI.h"
#include "slots/tournament/SlotTournament.h"

namespace zumo {

/// Takes the player from the lobby into a machine: its loading screen and logo, the common art, its settings, its own
/// art. The loading screen does the rest. What fails leads back to the lobby, and so does the player's change of mind.
class LobbyRoomClickCommand final : public SlotsCommand {
    void execute() override;
    void joinSocketRoom(const std::string& group);
    void onLogo();
    void onCommonArt();
    void onSettings(const Value& document);
    void onRoomArt();
    void onFailure();
    void onViewBuilt() { answerArrived(); }
    void backToLobby();

    std::string id;
    Inject<ConfigManager> settings;
    Inject<SlotRoom> room;
    Inject<GameState> state;
    Inject<GameUI> gameUI;
    Inject<SmartFoxConnector> socket;
    Inject<SlotTournament> tournament;
};

/// Takes the player to a machine that somebody else named, wherever he is; to one with contests by its rules.
class JoinRoomCommand final : public SlotsCommand {
    void execute() override;
    void onLeft(GameUIEvent& lobby);
    void enter();

    Inject<GameState> state;
    Inject<ConfigManager> settings;
};

/// The room has been left: ends it here and tells the server.
class LeaveRoomCommand final : public SlotsCommand {
    void execute() override;

    Inject<SlotRoom> room;
};

/// Brings the lobby up, wherever the player is.
class ShowLobbyCommand final : public SlotsCommand {
    void execute() override;
    void onArt();

    bool comesBack = false; ///< from a machine
    void onNoArt();

    Inject<GameState> state;
    Inject<GameUI> gameUI;
    Inject<ConfigManager> settings;
    Inject<QELDataModel> host;
};

} // namespace zumo
