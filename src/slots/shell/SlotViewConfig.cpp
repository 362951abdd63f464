#include "slots/shell/SlotViewConfig.h"

#include <cmath>
#include <limits>

namespace zumo {

namespace {
struct Size {
    const char* platform;
    double width, height;
    double scale; ///< of the rows, switches and scales included
    std::initializer_list<double> LayoutRow::*drawnAnew;
};
constexpr Size sizes[] = {
    {"androidp2", 768, 480, 0.6, &LayoutRow::small},
    {"androidp1", 1280, 800, 1, nullptr},
    {"androidt1", 1920, 1200, 1.5, &LayoutRow::large},
};

struct Installed {
    SlotViewLayout layout;
    std::unordered_map<const LayoutRow*, std::vector<double>> rows; ///< those that were asked for
};
Installed& installed() {
    static Installed installed;
    return installed;
}

std::vector<double> rowFor(PhoneLayout layout, const LayoutRow& row) {
    auto& size = sizes[static_cast<int>(layout)];
    if (size.drawnAnew && (row.*size.drawnAnew).size() > 0) return row.*size.drawnAnew;
    std::vector<double> numbers = layout != PhoneLayout::w1920 && row.newer.size() > 0 ? row.newer : row.numbers;
    for (double& number : numbers) number *= size.scale;
    return numbers;
}
} // namespace

void SlotViewConfig::install(SlotViewLayout layout) { installed() = {std::move(layout), {}}; }
const SlotViewLayout& SlotViewConfig::layout() { return installed().layout; }

std::span<const double> SlotViewConfig::row(const LayoutRow& row) {
    auto [place, isNew] = installed().rows.try_emplace(&row);
    if (isNew) place->second = rowFor(layout().size, row);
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

LayoutChoice choosePhoneLayout(double screenWidth, double screenHeight, bool legacyDevice) {
    int nearest = 0;
    double smallest = std::numeric_limits<double>::max();
    for (int i = 0; i < 3; ++i) {
        double difference = std::abs(sizes[i].width - screenWidth);
        if (difference < smallest) {
            smallest = difference;
            nearest = i;
        }
    }
    if (legacyDevice && nearest > 0) --nearest;
    auto& size = sizes[nearest];
    return {static_cast<PhoneLayout>(nearest), std::min(screenWidth / size.width, screenHeight / size.height)};
}

SlotViewLayout makePhoneLayout(PhoneLayout layout, bool tablet) {
    return {layout, sizes[static_cast<int>(layout)].platform, tablet ? "androidt" : "androidp"};
}

} // namespace zumo
