#pragma once

#include "runtime/device/MobileDevice.h"
#include "slots/core/SlotsActor.h"

namespace zumo {

/// The one place that knows which device the game runs on, and where on earth.
class DeviceManager final : public SlotsActor {
public:
    void postConstruct() override;

    /// Asks the device. Some ids come to it only after a while.
    void update();
    const DeviceFacts& facts() const { return _facts; }
    const DeviceIds& ids() const { return _ids; }

    /// Hours and minutes ahead of Greenwich, or behind: "+05:30".
    const std::string& localTimeZone() const { return _localTimeZone; }
    static std::string timeZoneText(int minutesWest);

private:
    DeviceFacts _facts;
    DeviceIds _ids;
    std::string _localTimeZone;
};

} // namespace zumo
