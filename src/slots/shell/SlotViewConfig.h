#pragma once

#include "runtime/display/Geometry.h"
#include "slots/shell/SlotViewConfigKeys.h"

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace zumo {

/// Rows of numbers by key, some without a row.
template<class Key>
class LayoutTable {
public:
    using Row = std::vector<double>;
    Row& operator[](Key key) { return _rows[static_cast<std::size_t>(key)]; }
    const Row& operator[](Key key) const { return _rows[static_cast<std::size_t>(key)]; }
    void multiply(double factor) {
        for (auto& row : _rows)
            for (double& number : row) number *= factor;
    }

private:
    std::array<Row, static_cast<std::size_t>(Key::TOTAL_KEYS)> _rows;
};

/// A device layout: the design size, and every number that the views place themselves by.
struct SlotViewLayout {
    std::string platform;    ///< "androidp1": which layout it is
    std::string buildTarget; ///< "androidp" or "androidt": phone or tablet
    LayoutTable<SlotViewConfigGlobalKeys> global;
    LayoutTable<SlotViewConfigRoomKeys> room;
};

/// The sizes that the game is drawn for, smallest first.
enum class PhoneLayout { w768, w1280, w1920 };

struct LayoutChoice {
    PhoneLayout layout;
    double scale; ///< from design units to the screen
};

/// The layout nearest in width to the screen. A device that is known to be slow gets the next smaller one.
LayoutChoice choosePhoneLayout(double screenWidth, double screenHeight, bool legacyDevice = false);
SlotViewLayout makePhoneLayout(PhoneLayout layout, bool tablet);

/// Where views find their positions, sizes and switches: no view holds a layout number of its own.
/// A lookup never fails; what has no row, or too short a one, gives none, -1, zeros or off.
class SlotViewConfig {
public:
    /// Once, before the first view.
    static void install(SlotViewLayout layout);
    static const SlotViewLayout& layout();

    template<class Key>
    static std::span<const double> row(Key key) {
        return table(key)[key];
    }
    template<class Key>
    static double value(Key key) {
        auto numbers = row(key);
        return numbers.empty() ? -1 : numbers[0];
    }
    template<class Key>
    static Point point(Key key) {
        auto numbers = row(key);
        return numbers.size() < 2 ? Point{} : Point{numbers[0], numbers[1]};
    }
    template<class Key>
    static Rectangle rectangle(Key key) {
        auto numbers = row(key);
        return numbers.size() < 4 ? Rectangle{} : Rectangle{numbers[0], numbers[1], numbers[2], numbers[3]};
    }
    template<class Key>
    static bool enabled(Key key) {
        return value(key) > 0;
    }

private:
    static const auto& table(SlotViewConfigGlobalKeys) { return layout().global; }
    static const auto& table(SlotViewConfigRoomKeys) { return layout().room; }
};

} // namespace zumo
