#include "slots/shell/SlotViewConfig.h"

#include <cmath>
#include <limits>

namespace zumo {

namespace {
SlotViewLayout& installed() {
    static SlotViewLayout layout;
    return layout;
}
struct Size {
    double width, height;
};
constexpr Size designSizes[] = {{768, 480}, {1280, 800}, {1920, 1200}};
} // namespace

void SlotViewConfig::install(SlotViewLayout layout) { installed() = std::move(layout); }
const SlotViewLayout& SlotViewConfig::layout() { return installed(); }

LayoutChoice choosePhoneLayout(double screenWidth, double screenHeight, bool legacyDevice) {
    int nearest = 0;
    double smallest = std::numeric_limits<double>::max();
    for (int i = 0; i < 3; ++i) {
        double difference = std::abs(designSizes[i].width - screenWidth);
        if (difference < smallest) {
            smallest = difference;
            nearest = i;
        }
    }
    if (legacyDevice && nearest > 0) --nearest;
    auto [width, height] = designSizes[nearest];
    return {static_cast<PhoneLayout>(nearest), std::min(screenWidth / width, screenHeight / height)};
}

} // namespace zumo
