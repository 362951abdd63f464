#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {
/// The outcome panel: its place, letters, width and height of a field, from one to the next, letters, width and height
/// of a label, and the place of the first field.
inline constexpr LayoutRow DEBUG_MENU_TF{{5, 130, 18, 90, 26, 32, 13, 95, 26, 100, 0}};
} // namespace zumo::SlotViewConfigRoomKeys
