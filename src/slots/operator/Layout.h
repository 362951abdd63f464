#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

namespace SlotViewConfigRoomKeys {
/// Left edge, gap between boxes, size of the letters, the first box in its panel, gap between rows.
inline constexpr LayoutRow CHRISTMAS_EVENT_UI_VALUES{{5.8, 6, 19, 14, 40, 6}};
/// Left edge; of the count in the meter the place, the size and the size of its letters; the same of the number that
/// appears in the middle of the screen.
inline constexpr LayoutRow VALENTINE_EVENT_UI_VALUES{{6, 96.5, 56, 13, 102.5, 30.5, 23.5, 540, 335, 200, 110, 92}};
/// Left edge; place and size of the task, and the size of its letters.
inline constexpr LayoutRow ST_PATRICKS_EVENT_UI_VALUES{{6, 52, 10, 114, 76, 18.8}};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
