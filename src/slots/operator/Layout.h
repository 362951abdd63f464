#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

namespace SlotViewConfigRoomKeys {
/// Left edge, gap between boxes, size of the letters, the first box in its panel, gap between rows.
inline constexpr LayoutRow CHRISTMAS_EVENT_UI_VALUES{{5.8, 6, 19, 14, 40, 6}};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
