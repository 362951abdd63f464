/*
 * Holds the numbers by which the lobby's code places things. A row has no names for its numbers:
 * readers take them by position, so inserting or reordering one changes what they get. Some rows
 * carry other numbers for certain screens beside the usual ones.
 */
#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

/// Where the lobby places its machines, tabs and pictures.
namespace SlotViewConfigGlobalKeys {
inline constexpr LayoutRow LOBBY_ROOM_Y_POS{
    .numbers = {90}, .newer = {105}, .tablet = {150}, .smallPhone = {52}, .longPhone = {64}};
inline constexpr LayoutRow LOBBY_ROOM_PLAY_BTN{{90, 354}};
inline constexpr LayoutRow LOBBY_ROOM_LOCKED_POS{{7, 354}};
inline constexpr LayoutRow LOBBY_BOTTOM_UI_POS{{0, 640}};
inline constexpr LayoutRow LOGO_AND_FB_POS{.numbers = {275, -37, 475, -40}, .smallPhone = {206, -51, 356, -50}};
inline constexpr LayoutRow FLAG_HUD_FRIENDSLADDER_HIEDABLE{.numbers = {1}, .tablet = {0}, .onSmallPhones = false};
inline constexpr LayoutRow LOBBY_ROOMCONTAINAR_VAL{{40, 301, 20}};
inline constexpr LayoutRow LOBBY_ROOMCONTAINAR_SWIPE_VAL{{0, -1920, 6, 520}};
inline constexpr LayoutRow LOBBY_ICON_THRESHOLD_POS{{-1280, 0, 2048, 1920}};
inline constexpr LayoutRow LOBBY_ICON_LOADING_ANIM_POS{{170}};
inline constexpr LayoutRow LOBBY_ROOM_TEXTS{{14, 366, 22, 273, 34}};
inline constexpr LayoutRow LOBBY_ROOM_SWIPE_AREA{
    {0, 128, 766, 1036, 766, 128, 520, 210, 766, 128, 520, 1036, 766, 1068, 520, 128, 1282, 128, 764, 1066}};
inline constexpr LayoutRow LOBBY_ADDONS{
    .numbers = {80, 40, 640, 900, 12}, .tablet = {16, 64, 1024, 1440, 19}, .onSmallPhones = false};
// The first is the drawer's slide, and the next four place and size the dusk. The last two tell
// how far machines and tabs come down where the friends can be hidden, 116 and 40.
inline constexpr LayoutRow LOBBY_BOTTOM_UI_HIDE_HEIGHT{.numbers = {165, 0, 94, 1280, 600, 116, 40},
                                                       .large = {247.5, 0, 100, 1920, 900, 174, 30}};
// The ladder asks for 13 numbers and throws on fewer, so the zeros hold places.
inline constexpr LayoutRow LOBBY_FRIENDS_LADDER{{0, 0, 0, 1280, 0, 0, 0, 0, 0, 0, 0, 3, 2}};
inline constexpr LayoutRow LOBBY_FRIENDS_LIST{{0, 0, 1280, 135, 0, 0, 12.5}};
inline constexpr LayoutRow LOBBY_FRIENDS_LADDER_SWIPE_PAN{{20, 107, 20, 0, 0, 0, 160}};
inline constexpr LayoutRow LOBBY_FRIEND_ITEM{{14, 21, 17, 5, 100, 16, 26, 74, 64, 74, 30}};
inline constexpr LayoutRow LOBBY_FRIENDS_BUTTON{{-65}};
} // namespace SlotViewConfigGlobalKeys

} // namespace zumo
