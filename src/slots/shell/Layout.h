#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo {

/// Rows that several features read. Their own stand in the Layout.h of their folders.
namespace SlotViewConfigGlobalKeys {
inline constexpr LayoutRow DEVICE_RESOLUTION{
    .numbers = {1280, 800}, .tablet = {2048, 1536}, .smallPhone = {960, 640}, .longPhone = {1136, 640}};
/// Of skeletal animations, and of some other art.
inline constexpr LayoutRow SPRITER_SCALE{.numbers = {0.589}, .tablet = {1}, .smallPhone = {0.467}, .measuresArt = true};
} // namespace SlotViewConfigGlobalKeys

namespace SlotViewConfigRoomKeys {
inline constexpr LayoutRow ROOM_LOADING_ICON{
    {200, 50, 584, 525, 640, 708, 200, 30, 25, 1.5, 1.5, 950, 515, 550, 175, 30}};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
