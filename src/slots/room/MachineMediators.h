#pragma once

#include "slots/reels/SlotMachineView.h"
#include "slots/reels/SymbolView.h"
#include "slots/room/Finds.h"
#include "slots/room/SlotRoom.h"
#include "slots/room/SpinEvents.h"
#include "slots/toolkit/AnimationsPool.h"

namespace zumo {

/// Ties a machine's view to the flow of a spin: it hears what concerns its machine, and says when the reels stand.
class SlotMachineMediator : public SlotsMediator<SlotMachineView> {
public:
    void onRegister() override;
    void cleanUp() override;

protected:
    virtual void stopSpin();
    virtual void onWinEvent(WinEvent& event);
    void playRoomSound(const std::string& name, std::string key, int loops = 0);
    void playSound(const std::string& id, std::string key, int loops = 0);
    void stopSound(std::string key);
    /// Nothing when the room is being left.
    Ref<SlotMachineModel> model() const;

    Inject<SlotRoom> room;

private:
    void onMachineEvent(SlotMachineEvent& event);
    void onVisibility(MachineVisibilityEvent& event);
    void startSpin();
    void onReelsStand();
    void onReelStopping(ReelEvent& event);
    void onReelStopped(ReelEvent& event);

    std::string _reelSpinSound; ///< the loop that plays while the reels turn
    Ref<Finds> _finds;
};

/// The same for the main machine, whose last reels may keep the player waiting.
class SlotMainMachineMediator : public SlotMachineMediator {
public:
    void onRegister() override;

protected:
    void stopSpin() override;

private:
    void onAnticipation();
    void onAnticipationEnd() { stopSound("mainMachineAnticipationSound"); }
};

} // namespace zumo
