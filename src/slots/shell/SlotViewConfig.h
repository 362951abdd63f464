#pragma once

#include "runtime/display/Geometry.h"

#include <initializer_list>
#include <span>
#include <string>

namespace zumo {

/// Numbers that a view places itself by, in units of the 1280 x 800 design, origin at the top left. What each means is
/// told by the view that reads it.
///
/// Each feature and each machine has its rows in a Layout.h of its own folder, in one of two namespaces:
/// SlotViewConfigGlobalKeys, and SlotViewConfigRoomKeys for what stands in rooms.
struct LayoutRow {
    std::initializer_list<double> numbers;
    std::initializer_list<double> newer = {}; ///< instead, under the newer top bar and console of the smaller layouts
    std::initializer_list<double> small = {}; ///< drawn anew for 768 x 480, in its units
    std::initializer_list<double> large = {}; ///< the same for 1920 x 1200
};

/// The sizes that the game is drawn for, smallest first.
enum class PhoneLayout { w768, w1280, w1920 };

struct SlotViewLayout {
    PhoneLayout size = PhoneLayout::w1280;
    std::string platform;    ///< "androidp1": which layout it is
    std::string buildTarget; ///< "androidp" or "androidt": phone or tablet
};

struct LayoutChoice {
    PhoneLayout layout;
    double scale; ///< from design units to the screen
};

/// The layout nearest in width to the screen. A device that is known to be slow gets the next smaller one.
LayoutChoice choosePhoneLayout(double screenWidth, double screenHeight, bool legacyDevice = false);
SlotViewLayout makePhoneLayout(PhoneLayout layout, bool tablet);

/// Where views find their positions, sizes and switches, in the size of the layout.
/// A lookup never fails; a row that is empty or too short gives none, -1, zeros or off.
class SlotViewConfig {
public:
    /// Once, before the first view.
    static void install(SlotViewLayout layout);
    static const SlotViewLayout& layout();

    static std::span<const double> row(const LayoutRow& row);
    static double value(const LayoutRow& row);
    static Point point(const LayoutRow& row);
    static Rectangle rectangle(const LayoutRow& row);
    static bool enabled(const LayoutRow& row) { return value(row) > 0; }
};

} // namespace zumo
