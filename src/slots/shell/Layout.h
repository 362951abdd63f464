#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo {

/// Rows that several features read. Their own stand in the Layout.h of their folders.
namespace SlotViewConfigGlobalKeys {
inline constexpr LayoutRow DEVICE_RESOLUTION{{1280, 800}};
inline constexpr LayoutRow ASSET_SUB_SCALE{{1}};              ///< of art, and of coordinates that settings give
inline constexpr LayoutRow SPRITER_SCALE{{0.589}};            ///< of skeletal animations, and of some other art
inline constexpr LayoutRow SLOTS_POPUP_MEDIATOR{{1280, 800}}; ///< what popups are laid out for
} // namespace SlotViewConfigGlobalKeys

namespace SlotViewConfigRoomKeys {
inline constexpr LayoutRow ROOM_LOADING_ICON{
    {200, 50, 584, 525, 640, 708, 200, 30, 25, 1.5, 1.5, 950, 515, 550, 175, 30}};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
