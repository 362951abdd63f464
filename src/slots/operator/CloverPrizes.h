#pragma once

#include "runtime/core/Clock.h"
#include "runtime/vector/Clip.h"

namespace zumo {

/// How prizes fly over the wheel's popup: first the amount, then the things themselves.
class CloverPrizes final : public Object {
public:
    CloverPrizes(vec::Clip& art, Clock& clock);

    enum Kind { coins, jackpot, clovers, freePlays };
    void play(Kind kind, std::int64_t amount, std::function<void()> done);

private:
    void hide();
    /// Moves the children of a clip by one of the scripts below. A clip that is missing counts as moved.
    void run(std::string_view clip, std::string_view script, std::function<void()> done);

    vec::Clip* _art;
    Clock* _clock;
};

} // namespace zumo
