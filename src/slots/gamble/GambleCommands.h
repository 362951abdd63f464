#pragma once

#include "slots/actions/Flows.h"
#include "slots/core/SlotsCommand.h"
#include "slots/room/GambleEvents.h"
#include "slots/room/SlotRoom.h"
#include "slots/shell/ViewPort.h"

namespace zumo {

/// Takes the player from the room to the cards and back. What was still to be shown of his spin is over with that.
class ActionSampleGambleCommand final : public RoomCommand {
    void execute() override;
    void onGambleOver(FlowEnd end);
    Inject<SlotRoom> room;
    Inject<Flows> flows;
};

/// Takes the stake, and pays what the cards have made of it.
class ActionGambleGame final : public Action {
    void execute() override;
    void onGambleEnd(GambleEndEvent& event);
};

/// Puts the game on the screen.
class GambleCreateCommand final : public SlotsCommand {
    void execute() override;
    Inject<ViewPort> viewPort;
};

/// Where a gamble was cut off only the server knows what the player has now.
class GambleSettleCommand final : public SlotsCommand {
    void execute() override;
    void onPlayer(const ServerAnswer& answer);
    void onRefused(const ServerAnswer&) {}
};

} // namespace zumo
