#pragma once

#include "slots/machines/freespinmeter/FreeSpinMeter.h"

namespace zumo {

/// In classic rooms who lives there has always stood beside the meter.
class ClassicMeterMediator final : public Ext_SHD_11_BoneAccumulatorMediator {
    void greet(const Ref<SpriterMC>& figure) override;
    void collect(std::int64_t count, const Value& told) override;
};

void installClassicMeter(Manners& manners);

} // namespace zumo
