#pragma once

#include "runtime/core/Clock.h"
#include "slots/core/GameState.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/player/FreePlaysEvent.h"
#include "slots/room/Console.h"
#include "slots/room/GambleEvents.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomPurse.h"
#include "slots/room/SpinEnd.h"
#include "slots/room/SpinEvents.h"
#include "slots/room/WinCounter.h"

namespace zumo {

/// One of the things that a console does. It lives as long as the console is in the room.
class ConsolePart : public SlotsActor {
public:
    void join(Console& console);

protected:
    /// Buttons and texts are there.
    virtual void start() = 0;
    virtual void onButton(Console::Button, ConsoleButtonEvent::Press) {}

    Console& view() const { return *_view; }
    /// What the room spins with.
    ConsoleVO& console() const { return *room->model().roomSpinVO->console; }
    /// The machines of bonus games have consoles of their own.
    bool isOwn(int machineId) const { return machineId == room->model().playedMachineId(); }
    void playRoomSound(std::string_view name);

    Inject<SlotRoom> room;

private:
    Ref<Console> _view;
};

/// The player's bets.
class ConsoleBets final : public ConsolePart {
    void start() override;
    void onButton(Console::Button button, ConsoleButtonEvent::Press press) override;
    void onInitialize();
    void onFreePlays(FreePlaysEvent& event);
    void step(int by);
    void repeatSteps(Console::Button button, ConsoleButtonEvent::Press press);
    void setBet(std::size_t index);
    void showBets();

    Inject<SlotsPlayer> player;
    Inject<Clock> clock{"room"};
    std::size_t _index = 0;
    std::int64_t _freePlaysBet = 0; ///< 0: he pays himself
    Ref<Timer> _repeating;
    bool _hasRepeated = false;
};

/// The win, which counts up.
class ConsoleWin : public ConsolePart {
protected:
    void start() override;
    void onButton(Console::Button button, ConsoleButtonEvent::Press press) override;
    void show(std::int64_t win, bool withSound = true);

private:
    void onWin(UpdateCoinsEvent& event);
    void onRoundWin(UpdateCoinsEvent& event);
    void onGambleTurn(GambleMessageEvent& event);

    Inject<WinCounter> _counter;
};

/// Spins when the player wants to and can pay for it, and goes on by itself when he wants that.
class ConsoleSpin final : public ConsolePart {
    void start() override;
    void onButton(Console::Button button, ConsoleButtonEvent::Press press) override;
    void spin();
    void onSpinOver(SpinEvent& event);
    void onReelsStand(SlotMachineEvent& event);
    void onDisableAutoSpin();
    void onGoOn();
    void showLowCoins();

    Inject<RoomPurse> purse;
    Inject<GameState> gameState;
    Inject<SpinEnd> spinEnd;
};

/// Offers the last win for gambling.
class ConsoleGamble final : public ConsolePart {
    void start() override;
    void onButton(Console::Button button, ConsoleButtonEvent::Press press) override;
    void onOffer(GambleEvent& event);

    Inject<SlotsPlayer> player;
    Ref<GambleTriggerVO> _offer;
};

/// Opens the paytable.
class ConsoleHelp final : public ConsolePart {
    void start() override {}
    void onButton(Console::Button button, ConsoleButtonEvent::Press press) override;
};

/// Builds a console and gives it the parts of its table.
class ConsoleMediator final : public SlotsMediator<Console> {
public:
    void onRegister() override;
    void cleanUp() override;

private:
    void onButton(ConsoleButtonEvent& event);

    Inject<SlotRoom> room;
    std::vector<Ref<ConsolePart>> _parts;
};

} // namespace zumo
