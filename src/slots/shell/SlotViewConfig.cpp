/*
 * Works out the numbers that views place themselves by on the installed layout. rowOf takes the
 * table that a LayoutRow has for a layout, or else scales a more general one. SlotViewConfig::row
 * brings the result to the size of the art and keeps it, and the other lookups read it from there.
 * choosePhoneLayout or layoutNamed picks a layout, and makeLayout turns it into what install
 * takes.
 */
#include "slots/shell/SlotViewConfig.h"

#include "slots/shell/Layout.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <unordered_map>

namespace zumo {

namespace {
constexpr double largeArt = 1.5; ///< of the largest phone, which other screens show as well
constexpr double tablet = 2048 / 1280.0, smallPhone = 960 / 1280.0;

struct Device {
    const char* name;
    const char* platform;
    const char* buildTarget; ///< where it is not the device that tells
    double scale;            ///< of the rows, switches and scales included
    double art;              ///< the same of the art that it shows
    // `own` is in the layout's units and taken as it stands; `shared` serves several layouts and
    // may be halved. Null where there is no such table.
    std::initializer_list<double> LayoutRow::*own, LayoutRow::*shared;

    bool isPhone() const { return !buildTarget; }
};
// Indexed by DeviceLayout, so the order must be that of the enum. The phones come first and in
// rising size, because choosePhoneLayout stops at the first entry that is no phone and steps down
// by one for slow devices.
constexpr Device devices[] = {
    {"androidp2", "androidp2", nullptr, 0.6, 0.6, &LayoutRow::small, nullptr},
    {"androidp1", "androidp1", nullptr, 1, 1, nullptr, nullptr},
    {"androidt1", "androidt1", nullptr, 1.5, 1.5, &LayoutRow::large, nullptr},
    {"ipad4", "ipad4", "ipad", tablet, largeArt, nullptr, &LayoutRow::tablet},
    {"ipad2", "ipad2", "ipad", tablet / 2, largeArt, &LayoutRow::halfTablet, &LayoutRow::tablet},
    {"pc", "ipad2", "pc", tablet / 2, largeArt, nullptr, &LayoutRow::tablet},
    {"iphone4", "iphone4", "iphone", smallPhone, largeArt, nullptr, &LayoutRow::smallPhone},
    {"iphone5", "iphone5", "iphone", smallPhone, largeArt, &LayoutRow::longPhone, &LayoutRow::smallPhone},
};
const Device& deviceOf(DeviceLayout layout) { return devices[static_cast<int>(layout)]; }

struct Installed {
    SlotViewLayout layout;
    // Keyed by address, so a row must stay where it is. Entries do not move when others are added,
    // which keeps the spans that were handed out valid until the next install.
    std::unordered_map<const LayoutRow*, std::vector<double>> rows; ///< those that were asked for
};
Installed& installed() {
    static Installed installed;
    return installed;
}

std::vector<double> times(std::vector<double> numbers, double factor) {
    for (double& number : numbers) number *= factor;
    return numbers;
}
} // namespace

std::vector<double> rowOf(DeviceLayout layout, const LayoutRow& row) {
    auto& device = deviceOf(layout);
    // Comes before the tables, so it also overrules a row written for the long phone.
    if (device.shared == &LayoutRow::smallPhone && !row.onSmallPhones) return {};
    if (device.own && (row.*device.own).size() > 0) return row.*device.own;
    // Tablets have one table, and the smaller ones halve it.
    if (device.shared && (row.*device.shared).size() > 0)
        return times(row.*device.shared, device.scale < tablet && device.shared == &LayoutRow::tablet ? 0.5 : 1);
    // Drawn for scale 1.5, so a 300 becomes 320 on ipad4 (1.6 / 1.5) and 160 on ipad2 (0.8 / 1.5).
    if (!device.isPhone() && row.large.size() > 0) return times(row.large, device.scale / largeArt);
    const bool newer = device.isPhone() && layout != DeviceLayout::w1920 && row.newer.size() > 0;
    return times(newer ? row.newer : row.numbers, device.scale);
}

Point sizeOf(DeviceLayout layout) {
    auto size = rowOf(layout, SlotViewConfigGlobalKeys::DEVICE_RESOLUTION);
    return {size[0], size[1]};
}

// Layout and kept rows are replaced together, or rows worked out for the former layout would live
// on.
void SlotViewConfig::install(SlotViewLayout layout) { installed() = {std::move(layout), {}}; }
const SlotViewLayout& SlotViewConfig::layout() { return installed().layout; }

std::span<const double> SlotViewConfig::row(const LayoutRow& row) {
    auto [place, isNew] = installed().rows.try_emplace(&row);
    if (isNew) {
        auto& device = deviceOf(layout().size);
        // Phones show art of their own scale and need no conversion. Elsewhere the row goes from
        // layout units to art units: a plain 640 on ipad2 is 512 in the layout, and times 1.5 /
        // 0.8 it is 960. Rows that measure art are read as for w1920, whose scale is that of the
        // art.
        place->second = device.isPhone()  ? rowOf(layout().size, row)
                        : row.measuresArt ? rowOf(DeviceLayout::w1920, row)
                                          : times(rowOf(layout().size, row), device.art / device.scale);
    }
    return place->second;
}
double SlotViewConfig::value(const LayoutRow& wanted) {
    auto numbers = row(wanted);
    return numbers.empty() ? -1 : numbers[0];
}
Point SlotViewConfig::point(const LayoutRow& wanted) {
    auto numbers = row(wanted);
    return numbers.size() < 2 ? Point{} : Point{numbers[0], numbers[1]};
}
Rectangle SlotViewConfig::rectangle(const LayoutRow& wanted) {
    auto numbers = row(wanted);
    return numbers.size() < 4 ? Rectangle{} : Rectangle{numbers[0], numbers[1], numbers[2], numbers[3]};
}

double SlotViewConfig::unit() { return deviceOf(layout().size).art; }

Rectangle SlotViewConfig::screen() {
    const auto size = board(), own = sizeOf(layout().size);
    // The smaller ratio makes the board fit whole, and the other direction gets the surplus. A
    // board of 1920 x 1200 on a layout of 2048 x 1536 gives 1920 x 1440 from y = -120.
    const double unit = std::min(own.x / size.x, own.y / size.y), width = own.x / unit, height = own.y / unit;
    return {(size.x - width) / 2, (size.y - height) / 2, width, height};
}

LayoutChoice choosePhoneLayout(double screenWidth, double screenHeight, bool legacyDevice) {
    int nearest = 0;
    double smallest = std::numeric_limits<double>::max();
    for (int i = 0; devices[i].isPhone(); ++i) {
        double difference = std::abs(sizeOf(static_cast<DeviceLayout>(i)).x - screenWidth);
        // On a tie the smaller layout stays, since only a smaller difference replaces it.
        if (difference < smallest) {
            smallest = difference;
            nearest = i;
        }
    }
    if (legacyDevice && nearest > 0) --nearest;
    const auto layout = static_cast<DeviceLayout>(nearest);
    const auto size = sizeOf(layout);
    // The smaller ratio, so that neither side runs off the screen: 1600 x 900 over 1280 x 800
    // gives 1.125, not 1.25.
    return {layout, std::min(screenWidth / size.x, screenHeight / size.y)};
}

std::optional<DeviceLayout> layoutNamed(std::string_view name) {
    auto found = std::ranges::find(devices, name, [](auto& device) { return std::string_view(device.name); });
    if (found == std::end(devices)) return {};
    return static_cast<DeviceLayout>(found - devices);
}

SlotViewLayout makeLayout(DeviceLayout layout, bool tablet) {
    auto& device = deviceOf(layout);
    return {layout, device.platform, device.buildTarget ? device.buildTarget : tablet ? "androidt" : "androidp"};
}

} // namespace zumo
