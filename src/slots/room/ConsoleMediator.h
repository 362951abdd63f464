#pragma once

#include "slots/actions/Flows.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/player/FreePlaysEvent.h"
#include "slots/room/Console.h"
#include "slots/room/GambleEvents.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"
#include "slots/room/WinCounter.h"

namespace zumo {

/// The player's bets, his clicks on their way into the room, and the win that counts up.
class ConsoleMediator : public SlotsMediator<Console> {
public:
    void onRegister() override;

protected:
    /// Starts a spin when the player can pay for it.
    virtual void spinReel();

private:
    void onButton(ConsoleButtonEvent& event);
    void onInitialize();
    void onNewBets();
    void onFreePlays(FreePlaysEvent& event);
    void onWin(UpdateCoinsEvent& event);
    void onGambleOffer(GambleEvent& event);
    void onGambleTurn(GambleMessageEvent& event);
    void onSpinOver(SpinEvent& event);
    void onReelsStand(SlotMachineEvent& event);
    void onDisableAutoSpin();

    void step(int by);
    void repeatSteps(Console::Button button, ConsoleButtonEvent::Press press);
    void setBet(std::size_t index);
    void showBets();
    void showWin(std::int64_t win, bool withSound = true);
    /// The machines of bonus games have consoles of their own.
    bool isOwn(int machineId) const { return machineId == room->machines().mainMachineId(); }
    void unlock();
    void showLowCoins();
    void playRoomSound(std::string_view name, std::string key = {});
    ConsoleVO& console() const { return *room->model().roomSpinVO->console; }

    Inject<SlotRoom> room;
    Inject<SlotsPlayer> player;
    Inject<GameState> gameState;
    Inject<Flows> flows;
    Inject<Clock> clock{"room"};
    std::size_t _betIndex = 0;
    Ref<GambleTriggerVO> _gambleTriggerVO;
    Ref<Timer> _repeating;
    Inject<WinCounter> _win;
};

} // namespace zumo
