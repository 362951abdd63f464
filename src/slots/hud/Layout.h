/*
 * Keeps places and sizes of the bar and the win celebrations as rows of bare numbers, some with
 * further lists for other screens. A number gets its meaning from its index, so one inserted in
 * the middle shifts what readers find behind it, and the lists of a row have to change together.
 * WinCelebration.cpp reads a row as a span through SlotViewConfig::row(), or as an x and y through
 * SlotViewConfig::point().
 */
#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

/// Where the top bar and the big wins place what they are made of.
namespace SlotViewConfigGlobalKeys {
/// How much higher the bar is than its picture.
inline constexpr LayoutRow HUD_TOP_BG{.numbers = {0}, .tablet = {29}, .smallPhone = {10.5}};
inline constexpr LayoutRow HUD_LOBBY_BTN{
    .numbers = {4.5, 1}, .newer = {9.7, 5}, .tablet = {20, 16}, .smallPhone = {7, 6}};
inline constexpr LayoutRow HUD_LEVEL_BAR{.numbers = {560.55, 1, 565.55, 6},
                                         .newer = {174, 57, 177, 59, 179, 17},
                                         .tablet = {884, 16, 892, 24},
                                         .smallPhone = {417, 6, 420.5, 10}};
inline constexpr LayoutRow HUD_CASH_BTN{
    .numbers = {831, 1}, .newer = {774, 8}, .tablet = {1317, 16}, .smallPhone = {619.5, 6}};
inline constexpr LayoutRow HUD_SETTINGS_BTN{
    .numbers = {1214.3, 1}, .newer = {1190.3, 8}, .tablet = {1930, 16}, .smallPhone = {907, 6}};
// A switch rather than a place: 0 in `numbers`, 1 in `newer`.
inline constexpr LayoutRow FLAG_HUD_NEWLAYOUT{.numbers = {0}, .newer = {1}, .onSmallPhones = false};
// Ten numbers, but fourteen in `newer`: indexes 10 to 13 exist in that list alone.
inline constexpr LayoutRow HUD_PROFILE_BTN{.numbers = {72, 1, 72, 1, 50, 5, 5, 20, 40, 40},
                                           .newer = {101, 6, 101, 6, 76, 5, 5, 28, 58, 58, 0, 0, 86, 86},
                                           .tablet = {128, 16, 128, 16, 80, 8, 8, 32, 64, 64},
                                           .smallPhone = {57.5, 6, 57.5, 6, 37.5, 4, 4, 15, 30, 30}};
inline constexpr LayoutRow HUD_EMAIL_NOTIFICATION_BTN{.numbers = {138, 1, 24, 11, 176, 2, 20, 14, 0},
                                                      .newer = {432, 10, 26, 12, 478, 8, 22, 15, 0},
                                                      .tablet = {233.5, 16, 38.5, 17.5, 294.5, 17.5, 32, 22.5, 0},
                                                      .smallPhone = {107, 6, 18, 8, 135.5, 7, 15, 10.5, 0}};
inline constexpr LayoutRow HUD_COLLECT_BONUS_BTN{
    .numbers = {206, 1, 200, -5, 8, 40, 200, 18, 14, 0, 0, 22, 200, 24, 212, 4, 212, 18},
    .newer = {508, 8, 498, -2, 13, 54, 236, 24, 18, 0, 0, 28, 236, 32, 521, 13, 521, 32},
    .tablet = {342.5, 16, 333, 6.5, 13, 64, 320, 29, 22.5, 0, 0, 35, 320, 38.5, 352, 21, 352, 43},
    .smallPhone = {158, 6, 153.5, 1.5, 6, 30, 150, 13.5, 10.5, 0, 0, 16.5, 150, 18, 162.5, 8, 162.5, 19}};
inline constexpr LayoutRow HUD_BUY_BTN{
    .numbers = {1149, 1}, .newer = {1101, 8}, .tablet = {1825.5, 16}, .smallPhone = {858, 6}};
// A reference, not a copy: moving HUD_SETTINGS_BTN moves this one too.
inline constexpr const LayoutRow& HUD_SOUNDS_BTN = HUD_SETTINGS_BTN; ///< nobody has both
inline constexpr LayoutRow HUD_SALES_BTN{
    .numbers = {0, 0, 0, 0, 0, 0, 120, 24, 17, 0, 0, 17, 120, 24, 16, 9, 16, 30, 8, 70},
    .newer = {0, 0, 0, 0, 0, 0, 104, 24, 17, 0, 0, 18, 104, 26, 62, 12, 62, 34, 10, 102},
    .tablet = {0, 0, 0, 0, 0, 0, 192, 38.5, 27, 0, 0, 27, 192, 38.5, 25.5, 14.5, 25.5, 48, 25.5, 141},
    .onSmallPhones = false};
/// Of the button, of the counter that takes its place in machines; of its number the top, width, height and size.
inline constexpr LayoutRow HUD_FREE_GAME_BTN{.numbers = {1204, 70, 28, 72, 22, 126, 30, 24},
                                             .newer = {1176, 106, 28, 98, 22, 126, 34, 28},
                                             .tablet = {1913.5, 141, 28, 144, 35, 201.5, 48, 38.5},
                                             .onSmallPhones = false};
/// The radius of the disc; width, height and size of the number; the place.
inline constexpr LayoutRow HUD_FREE_GAME__NOTIFICATION_BTN{.numbers = {13, 22, 20, 14, 1250, 64},
                                                           .newer = {16, 28, 24, 17, 1246, 98},
                                                           .tablet = {21, 35, 32, 22.5, 1987, 131},
                                                           .onSmallPhones = false};
// The same pairs as the first two numbers of HUD_COLLECT_BONUS_BTN in these three lists. Change
// both rows to keep the two buttons in one place.
inline constexpr LayoutRow HUD_NON_PAYERS_COLLECT_BONUS_BTN{
    .numbers = {206, 1}, .newer = {508, 8}, .tablet = {342.5, 16}, .onSmallPhones = false};
inline constexpr LayoutRow HUD_NON_PAYERS_COLLECT_BONUS_POPUP{
    {0, 0, 396, 110, 8, 22, 26, 286, -46, 220, 66, 0, 0, 420, 90, 50, 200, 64, 0, 0, 0}};
inline constexpr LayoutRow HUD_LEVEL_BAR_TEXT{.numbers = {565, 12, 262, 40, 28, 0},
                                              .newer = {253, 12, 90, 40, 32, 0},
                                              .tablet = {891, 33.5, 419, 64, 45, 0},
                                              .smallPhone = {420, 14, 196.5, 30, 21, 0}};
inline constexpr LayoutRow HUD_CASH_BTN_TEXT{.numbers = {884, 27, 28, 250, 34},
                                             .newer = {846, 40, 34, 236, 42},
                                             .tablet = {1401.5, 57.5, 45, 400, 54.5},
                                             .smallPhone = {659.5, 25.5, 21, 187.5, 25.5}};
// PlayAnimCommand sets the whole celebration here, so this shifts everything in it; at 0, 0 the
// places below count from the origin of the container.
inline constexpr LayoutRow ANIM_BIG_WIN_ANIM_POS{{0, 0}};
// Four x and y pairs, picked by index in AnimBigWin::arrange(): coins at 638, 589, light at 648,
// 589, title at 638, 275 and counter at 650, 405.
inline constexpr LayoutRow ANIM_BIG_WIN_MEDIATOR{{638, 589, 648, 589, 638, 275, 650, 405}};
inline constexpr LayoutRow ANIM_BIG_WIN_TXT_MEDIATOR{{-10, -50}};
// Pairs of x and y within the sparkle group, whose own place is within the title. The first
// sparkle lands at 638 - 10 - 306 = 322 across and 275 - 50 - 45 = 180 down.
inline constexpr LayoutRow ANIM_BIG_WIN_TXT_GLOW_ITEM{
    {-306, -45, -244, 30, -131, -63, -66, 25, 13, -49, 103, 37, 192, -2, 286, 32, 305, -67, -57, 164}};
inline constexpr LayoutRow ANIM_MEGA_WIN_ANIM_POS{{0, 0}};
// Light, coins and title share the first pair, so the coins burst from behind the middle of the
// title. The counter takes the second.
inline constexpr LayoutRow ANIM_MEGA_WIN_MEDIATOR{{640, 350, 640, 580}};
inline constexpr LayoutRow ANIM_MEGA_WIN_TXT_MEDIATOR{{-13, -150}};
// Ten pairs, matched by index with `sparkles` in WinCelebration.cpp; an eleventh needs an entry
// there and a higher sparkleCount.
inline constexpr LayoutRow ANIM_MEGA_WIN_TXT_GLOW_ITEM{
    {-306, -45, -244, 30, -131, -63, -66, 25, 13, -49, 103, 37, 192, -2, 114, 189, 37, 104, -57, 165}};
// Half the width and height of the ring where coins start, then how much farther they fly: from 37
// to 37 + 650 = 687 from the middle.
inline constexpr LayoutRow ANIM_MEGA_WIN_COIN_MEDIATOR{{37, 37, 650, 650}};
} // namespace SlotViewConfigGlobalKeys

} // namespace zumo
