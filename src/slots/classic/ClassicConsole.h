#pragma once

#include "slots/room/ConsoleParts.h"
#include "slots/room/RoomMusic.h"

namespace zumo {

/// The console of classic rooms. It looks like any other.
class ClassicConsole final : public Console {
public:
    ClassicConsole() : Console(ofClassicRoom()) {}

private:
    static Table ofClassicRoom();
};

/// The last win stays to be read while the reels begin to turn, unless the player stops them.
class ClassicWin final : public ConsoleWin {
    void start() override;
    void onButton(Console::Button button, ConsoleButtonEvent::Press press) override;
    void onSpin(SlotMachineEvent& event);
    void keep();
    void clearIfLeft();
    void clear();

    Inject<Clock> _clock{"room"};
    Ref<Timer> _clearing;
};

/// Whatever is pressed, the sound of the last win ends.
class ClassicClicks final : public ConsolePart {
    void start() override {}
    void onButton(Console::Button button, ConsoleButtonEvent::Press press) override;
    Inject<RoomMusic> _music;
};

} // namespace zumo
