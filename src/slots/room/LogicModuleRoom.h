#pragma once

#include "slots/actions/Flows.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SlotsActor.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/popups/PopupManager.h"
#include "slots/room/SlotRoom.h"
#include "slots/room/SpinEnd.h"
#include "slots/room/SpinEvents.h"

namespace zumo {

/// Leads a room: opens it once its view is there, turns clicks into spins, leads out of it, and
/// gives it back to the player when something went wrong.
class LogicModuleRoom final : public SlotsActor {
public:
    void postConstruct() override;

private:
    void start();
    void openRoom();
    void stop();
    void onRoomInit(FlowEnd end);

    void onSpinClick(SpinEvent& event);
    void onLobbyClick(RoomScreenEvent& event);
    void onAnswer(bool leaves);
    void leaveRoom();
    void onRestart();
    void leave();
    void recover(RoomFailureEvent& event);
    void abortFlows(ActionAbortionReason reason, Ref<Object> spins = {});

    Inject<SlotRoom> room;
    Inject<Flows> flows;
    Inject<SpinEnd> spinEnd;
    Inject<SlotsPlayer> player;
    Inject<PopupManager> popups;
    Inject<Clock> clock{"room"};
    bool _leaving = false, _isSent = false;
    bool _isAsked = false; ///< somebody wants to know whether he really leaves
};

} // namespace zumo
