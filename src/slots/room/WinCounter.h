#pragma once

#include "runtime/display/TextField.h"
#include "runtime/motion/Motion.h"
#include "slots/room/SlotRoom.h"
#include "spriter/SpriterMC.h"

namespace zumo {

/// Lets a number that grows swell and shine, and then look as usual. It ends with its owner.
void pulseNumber(TextField& text, Color usual, Object& owner, Clock& clock);

/// A win on a console: it counts up to each greater one, in a fountain of coins.
class WinCounter final : public SlotsActor {
public:
    /// Plays on this text, which lies in `view`.
    void init(Sprite& view, TextField& text, std::int64_t win = 0);
    void show(std::int64_t win, bool withSound = true);
    std::int64_t shown() const { return _shown; }

private:
    void addFountain(Sprite& view);

    Inject<SlotRoom> room;
    Inject<ConfigManager> config;
    Inject<Clock> clock{"room"};
    Ref<TextField> _text;
    Ref<SpriterAnimation> _fountain;
    Color _color = 0;
    std::int64_t _shown = 0;
};

} // namespace zumo
