#pragma once

#include "runtime/motion/Motion.h"
#include "slots/actions/Flows.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/room/Console.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"
#include "spriter/SpriterMC.h"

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
    void onWin(UpdateCoinsEvent& event);
    void onSpinOver();
    void onReelsStand(SlotMachineEvent& event);
    void onDisableAutoSpin();

    void step(int by);
    void repeatSteps(Console::Button button, ConsoleButtonEvent::Press press);
    void setBet(std::size_t index);
    void showBets();
    /// Counts up to a greater win, in a fountain of coins.
    void showWin(std::int64_t win);
    void addFountain();
    void unlock();
    void showLowCoins();
    void playRoomSound(std::string_view name, std::string key = {});
    ConsoleVO& console() const { return *room->model().roomSpinVO->console; }

    Inject<SlotRoom> room;
    Inject<SlotsPlayer> player;
    Inject<ConfigManager> config;
    Inject<GameState> gameState;
    Inject<Flows> flows;
    Inject<Clock> clock{"room"};
    std::size_t _betIndex = 0;
    Ref<Timer> _repeating;
    Ref<SpriterAnimation> _fountain;
    Color _winColor = 0;
};

} // namespace zumo
