#pragma once

#include "runtime/display/Geometry.h"

#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace zumo {

/// Numbers that a view places itself by, in units of the 1280 x 800 design, origin at the top left. What each means is
/// told by the view that reads it.
///
/// Each feature and each machine has its rows in a Layout.h of its own folder, in one of two namespaces:
/// SlotViewConfigGlobalKeys, and SlotViewConfigRoomKeys for what stands in rooms.
///
/// `numbers` is enough: all other layouts follow from it. What stands elsewhere on one of them is written beside it.
struct LayoutRow {
    std::initializer_list<double> numbers;
    std::initializer_list<double> newer = {};  ///< instead, under the newer top bar and console of the smaller layouts
    std::initializer_list<double> small = {};  ///< drawn anew for 768 x 480, in its units
    std::initializer_list<double> large = {};  ///< the same for 1920 x 1200
    std::initializer_list<double> tablet = {}; ///< for 2048 x 1536; half of it for 1024 x 768
    std::initializer_list<double> halfTablet = {}; ///< for 1024 x 768 where half of it is not right
    std::initializer_list<double> smallPhone = {}; ///< for 960 x 640, and for 1136 x 640
    std::initializer_list<double> longPhone = {};  ///< for 1136 x 640 alone
    bool onSmallPhones = true;                     ///< without a row they leave out what it places
    bool measuresArt = false; ///< views then take the size of the art that is shown, for whatever screen that was drawn
};

/// The screens that the game is laid out for. A phone chooses among the first three, smallest first; the others are
/// asked for by name.
enum class DeviceLayout { w768, w1280, w1920, ipad4, ipad2, pc, iphone4, iphone5 };

struct SlotViewLayout {
    DeviceLayout size = DeviceLayout::w1280;
    std::string platform;    ///< "androidp1": which layout it is
    std::string buildTarget; ///< "androidp" or "androidt": phone or tablet
};

struct LayoutChoice {
    DeviceLayout layout;
    double scale; ///< from design units to the screen
};

/// The layout nearest in width to the screen. A device that is known to be slow gets the next smaller one.
LayoutChoice choosePhoneLayout(double screenWidth, double screenHeight, bool legacyDevice = false);
/// "ipad4" and the like; nothing for a name that no layout has.
std::optional<DeviceLayout> layoutNamed(std::string_view name);
SlotViewLayout makeLayout(DeviceLayout layout, bool tablet);
/// Width and height of its design.
Point sizeOf(DeviceLayout layout);
/// The row as the layout has it, in units of its own size.
std::vector<double> rowOf(DeviceLayout layout, const LayoutRow& row);

/// Where views find their positions, sizes and switches, in the size of the art that the layout shows.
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

    /// How large the art is beside that of 1280 x 800.
    static double unit();
    /// The size of the board on which all is laid out: 1280 x 800 of these units.
    static Point board() { return Point{1280, 800} * unit(); }
    /// What can be seen, from the board's corner. Some screens are higher or longer than the board, which then lies in
    /// their middle: there backgrounds go on, and bars keep to the edges.
    static Rectangle screen();
};

} // namespace zumo
