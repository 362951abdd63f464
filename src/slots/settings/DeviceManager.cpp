#include "slots/settings/DeviceManager.h"

#include <ctime>

namespace zumo {

void DeviceManager::postConstruct() {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    _localTimeZone = timeZoneText(static_cast<int>(-local.tm_gmtoff / 60));
}

std::string DeviceManager::timeZoneText(int minutesWest) {
    // Beyond a day's half there are islands that servers do not know: they count as Greenwich.
    if (minutesWest >= 13 * 60 || minutesWest <= -14 * 60) minutesWest = 0;
    int minutes = std::abs(minutesWest);
    return fmt::format("{}{:02}:{:02}", minutesWest > 0 ? '-' : '+', minutes / 60, minutes % 60);
}

void DeviceManager::update() {
    log::guarded("DeviceManager", [this] {
        auto device = MobileDevice::sharedInstance();
        _facts = device->facts();
        _ids = device->ids();
    });
}

} // namespace zumo
