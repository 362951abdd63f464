#pragma once

#include "slots/machines/freespinmeter/FreeSpinMeter.h"

namespace zumo {

/// In classic rooms who lives there has always stood beside the meter.
class ClassicMeterMediator final : public Ext_SHD_11_BoneAccumulatorMediator {
    void greet(const Ref<SpriterMC>& figure) override;
    void soundLanding() override;
};

/// There nothing flies of what has landed: one paw comes from beside the reels, as often as there is something to say.
class ClassicPawMeterMediator final : public PawMeterMediator {
    void collect(std::int64_t count, const Value& told) override;
};

void installClassicMeter(Manners& manners);

} // namespace zumo
