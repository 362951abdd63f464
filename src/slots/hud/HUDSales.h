#pragma once

#include "slots/hud/HUDCollectBonus.h"
#include "slots/store/StoreEvents.h"
#include "slots/toolkit/TimerButton.h"

namespace zumo {

/// The way to the store while there is a sale, and how long it lasts. Seen in the lobby only.
class HUDSales final : public HUDCompBase {
public:
    void createComps(const ConfigManager& config, Clock& clock) override;
    /// Shows the sale, or with 0 nothing.
    void countDown(std::int64_t seconds);
    bool isSale() const { return _countdown != nullptr; }

private:
    void onOver();

    std::int64_t _seconds = 0; ///< told before there was anything to show it
    Ref<TextField> _label, _time;
    Ref<TimerButton> _countdown;
};

class HUDSalesMediator final : public SlotsMediator<HUDSales> {
public:
    void onRegister() override;

private:
    void onSaleTime(StoreEvent& event);
    void onOver() { dispatch<StoreEvent>(StoreEvent::UPDATE_STORE_MODEL); }
    bool _isFirst = true;
};

} // namespace zumo
