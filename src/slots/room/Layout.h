#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

/// Where the room, its console and its paytable stand.
namespace SlotViewConfigGlobalKeys {
inline constexpr LayoutRow PAYTABLE_SWIPE_DATA{{1280}};
inline constexpr LayoutRow PAYTABLE_MASK_RECT{{0, 0, 1280, 800}};
} // namespace SlotViewConfigGlobalKeys

namespace SlotViewConfigRoomKeys {
/// Where the reels begin on the screen, for the older engine and (from 4 on) for the newer one; between them the lines.
inline constexpr LayoutRow ROOM_INIT_DATA{.numbers = {211, 145, 125, 58, 213, 144},
                                          .small = {129.6, 87, 75, 34.8, 127.8, 87},
                                          .large = {316.5, 217.5, 187.5, 87, 319.5, 217.5},
                                          .tablet = {294, 326, 325, 320, 292, 324},
                                          .halfTablet = {147, 163, 162.5, 160, 146, 163},
                                          .smallPhone = {141, 113, 173, 109},
                                          .longPhone = {229, 113, 261, 109}};
/// The corner of the reels in their room, and where the upper part of its background ends.
inline constexpr LayoutRow MACHINE_PLACE{
    .numbers = {213, 144, 145}, .small = {127.8, 87, 87}, .large = {319.5, 217.5, 217.5}};
inline constexpr LayoutRow BOTTOM_CONTROLS_TEXTS_SIZE_OFFSET{{7}};
inline constexpr LayoutRow BOTTOM_CONTROLS_BGS{.numbers = {285, 723, 97, 723, 794, 723, 505, 708},
                                               .newer = {0, 666, 97, 723, 794, 723, 505, 708}};
inline constexpr LayoutRow BOTTOM_CONTROLS_BUTTONS{
    .numbers = {290, 731, 440, 731, 996, 706, 1090, 706, 1184, 705, 1184, 705, 6, 706, 1184, 705, 0},
    .newer = {151, 716.7, 277.25, 716.7, 1004.45, 670.3, 865.85, 670.3, 1140.95, 670.3, 1140.95, 670.3, 6.8, 669.5,
              1140.95, 670.3, 0}};
inline constexpr LayoutRow BOTTOM_CONTROLS_TEXTS{
    .numbers = {511, 751, 48, 272, 44, 103, 759, 35, 170, 36, 346, 759, 35, 92, 36, 800, 759, 35, 184, 36},
    .newer = {441.45, 740.8, 55, 400, 70, 105, 850, 30, 110, 45, 224, 850, 30, 178, 38, 224, 688, 30, 178, 38}};
// The bar lies on the lower rail of the machine's frame. Where there is room below it lies there, since frames differ.
/// In newer rooms. Classic ones always have it.
inline constexpr LayoutRow FLAG_ROOM_MSG_BAR_ENABLED{.numbers = {0}, .tablet = {1}, .onSmallPhones = false};
inline constexpr LayoutRow MACHINE_MSG_BAR{.numbers = {638}, .tablet = {1136}};
inline constexpr LayoutRow MACHINE_MSG_BAR_BG{{211, 0}};
inline constexpr LayoutRow MACHINE_MSG_BAR_TXT{
    {226, 0, 18, 240, 22, 351, 0, 18, 580, 22, 816, 0, 18, 240, 22, 226, 0, 18, 240, 22}};
inline constexpr LayoutRow MACHINE_MSG_BAR_SPRITER{{237, 2.5, 22, 22}};
inline constexpr LayoutRow MACHINE_MSG_BAR_BLACK_PATCH{{236, 1.5, 24, 24}};
inline constexpr LayoutRow MACHINE_CONSOLE_Y{{0}}; ///< its own height is added for where it is out of sight
/// Tops of the places for seasonal bars. Above them stands how many free plays are left.
inline constexpr LayoutRow SPECIAL_EVENT_UI_VALUES{.numbers = {128, 244}, .newer = {154, 270}, .onSmallPhones = false};
inline constexpr LayoutRow FLAG_ROOM_TITLE_ENABLED{.numbers = {0}, .tablet = {1}, .onSmallPhones = false};
inline constexpr LayoutRow FLAG_NEW_LAYOUT{.numbers = {0}, .newer = {1}, .onSmallPhones = false};
inline constexpr LayoutRow ROOM_TITLE{};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
