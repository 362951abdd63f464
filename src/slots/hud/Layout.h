#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

/// Where the top bar and the big wins place what they are made of.
namespace SlotViewConfigGlobalKeys {
inline constexpr LayoutRow HUD_LOBBY_BTN{.numbers = {4.5, 1}, .newer = {9.7, 5}};
inline constexpr LayoutRow HUD_LEVEL_BAR{.numbers = {560.55, 1, 565.55, 6}, .newer = {174, 57, 177, 59}};
inline constexpr LayoutRow HUD_CASH_BTN{.numbers = {831, 1}, .newer = {774, 8}};
inline constexpr LayoutRow HUD_SETTINGS_BTN{.numbers = {1214.3, 1}, .newer = {1190.3, 8}};
inline constexpr LayoutRow FLAG_HUD_NEWLAYOUT{.numbers = {0}, .newer = {1}};
inline constexpr LayoutRow HUD_PROFILE_BTN{.numbers = {72, 1, 72, 1, 50, 5, 5, 20, 40, 40},
                                           .newer = {101, 6, 101, 6, 76, 5, 5, 28, 58, 58, 0, 0, 86, 86}};
inline constexpr LayoutRow HUD_EMAIL_NOTIFICATION_BTN{.numbers = {138, 1, 24, 11, 176, 2, 20, 14, 0},
                                                      .newer = {432, 10, 26, 12, 478, 8, 22, 15, 0}};
inline constexpr LayoutRow HUD_COLLECT_BONUS_BTN{
    .numbers = {206, 1, 200, -5, 8, 40, 200, 18, 14, 0, 0, 22, 200, 24, 212, 4, 212, 18},
    .newer = {508, 8, 498, -2, 13, 54, 236, 24, 18, 0, 0, 28, 236, 32, 521, 13, 521, 32}};
inline constexpr LayoutRow HUD_BUY_BTN{.numbers = {1149, 1}, .newer = {1101, 8}};
inline constexpr LayoutRow HUD_SALES_BTN{
    .numbers = {0, 0, 0, 0, 0, 0, 92, 20, 13, 0, 0, 15, 92, 22, 50, 12, 50, 30, 8, 70},
    .newer = {0, 0, 0, 0, 0, 0, 104, 22, 15, 0, 0, 18, 104, 26, 62, 14, 62, 34, 10, 102}};
/// Of the button, of the counter that takes its place in machines; of its number the top, width, height and size.
inline constexpr LayoutRow HUD_FREE_GAME_BTN{.numbers = {1204, 70, 1146, 72, 22, 126, 30, 24},
                                             .newer = {1176, 106, 1140, 110, 22, 126, 34, 28}};
/// The radius of the disc; width, height and size of the number; the place.
inline constexpr LayoutRow HUD_FREE_GAME__NOTIFICATION_BTN{.numbers = {13, 22, 20, 14, 1250, 64},
                                                           .newer = {16, 28, 24, 17, 1246, 98}};
inline constexpr LayoutRow HUD_NON_PAYERS_COLLECT_BONUS_BTN{.numbers = {206, 1}, .newer = {508, 8}};
inline constexpr LayoutRow HUD_NON_PAYERS_COLLECT_BONUS_POPUP{
    {0, 0, 396, 110, 8, 22, 26, 286, -46, 220, 66, 0, 0, 420, 90, 50, 200, 64, 0, 0, 0}};
inline constexpr LayoutRow HUD_LEVEL_BAR_TEXT{.numbers = {565, 12, 262, 40, 28, 0}, .newer = {253, 12, 90, 40, 32, 0}};
inline constexpr LayoutRow HUD_CASH_BTN_TEXT{.numbers = {884, 27, 28, 250, 34}, .newer = {846, 40, 34, 236, 42}};
inline constexpr LayoutRow ANIM_BIG_WIN_ANIM_POS{{0, 0}};
inline constexpr LayoutRow ANIM_BIG_WIN_MEDIATOR{{638, 589, 648, 589, 638, 275, 650, 405}};
inline constexpr LayoutRow ANIM_BIG_WIN_TXT_MEDIATOR{{-10, -50}};
inline constexpr LayoutRow ANIM_BIG_WIN_TXT_GLOW_ITEM{
    {-306, -45, -244, 30, -131, -63, -66, 25, 13, -49, 103, 37, 192, -2, 286, 32, 305, -67, -57, 164}};
inline constexpr LayoutRow ANIM_MEGA_WIN_ANIM_POS{{0, 0}};
inline constexpr LayoutRow ANIM_MEGA_WIN_MEDIATOR{{640, 350, 640, 580}};
inline constexpr LayoutRow ANIM_MEGA_WIN_TXT_MEDIATOR{{-13, -150}};
inline constexpr LayoutRow ANIM_MEGA_WIN_TXT_GLOW_ITEM{
    {-306, -45, -244, 30, -131, -63, -66, 25, 13, -49, 103, 37, 192, -2, 114, 189, 37, 104, -57, 165}};
inline constexpr LayoutRow ANIM_MEGA_WIN_COIN_MEDIATOR{{37, 37, 650, 650}};
} // namespace SlotViewConfigGlobalKeys

} // namespace zumo
