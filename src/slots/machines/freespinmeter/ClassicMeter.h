#pragma once

#include "slots/machines/freespinmeter/FreeSpinMeter.h"

namespace zumo {

/// In classic rooms the meter flashes, and who lives there has always stood beside it.
class ClassicMeterMediator final : public Ext_SHD_11_BoneAccumulatorMediator {
    void onRegister() override;
    void greet(const Ref<SpriterMC>& figure) override;
    void collect(std::int64_t count, const Value& told) override;
};

void installClassicMeter(Manners& manners);

} // namespace zumo
