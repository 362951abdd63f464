#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

namespace SlotViewConfigGlobalKeys {
/// Two dark bands that leave only the machines: width, heights and tops.
inline constexpr LayoutRow LOBBY_FREEPLAY_POS{
    .numbers = {1280, 146, 150, 60, 650}, .newer = {1280, 114, 150, 92, 650}, .tablet = {2048, 147, 547, 3, 861}};
/// Width, height, size and middle of a message about free plays.
inline constexpr LayoutRow LOBBY_ROOM_MESSAGE_TEXT{.numbers = {1280, 60, 40, 640, 716},
                                                   .tablet = {2048, 96, 64, 1024, 960}};
inline constexpr LayoutRow ROOM_FREEPLAY_MESSAGE{{1280, 80, 54, 640, 400}};
} // namespace SlotViewConfigGlobalKeys

} // namespace zumo
