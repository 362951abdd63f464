#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

/// Where the bar with the other players stands, and what is in it.
namespace SlotViewConfigGlobalKeys {
/// Of the bar from 2 on: top of the button for new friends; top of the list, and how much shorter than the ground it
/// is; the bar's place. From 10 on: the gap between players; how many of them can have a star once somebody has left;
/// how far the star is off; how much the list moves with the finger, and when it is let go; the place of the tab.
inline constexpr LayoutRow SLOT_SOCIAL_UI_VIEW{
    .numbers = {20, 545, 325, 20, 220, 10, 140, 1, 100, 0, 6, 2, 20, 40, 25, 160, 15, 560}, .onSmallPhones = false};
/// Name and win: how much narrower than the frame, height, size, x, y (the win's from below). Then the places of the
/// picture and of the gift, the gift's size, the picture's size.
inline constexpr LayoutRow FRIEND_PROFILE{{16, 24, 18, 8, 3, 16, 25, 20, 8, 31, 40, 30, 112, 74, 44, 44, 84, 84}};
/// Top of the receiver; both names, as above; nothing from 11 to 20. Then size and place of the sender's picture, the
/// receiver's, the one for everybody and the gift's; the place of the ground.
inline constexpr LayoutRow SOCIAL_BAR_GIFT{{260, 16, 24,  18,  8,   3,  16,  24,  18,  8,   263, 0,  0,
                                            0,   0,  0,   0,   0,   0,  0,   0,   102, 102, 31,  32, 102,
                                            102, 31, 292, 102, 102, 31, 292, 100, 100, 32,  152, 0,  0}};
} // namespace SlotViewConfigGlobalKeys

namespace SlotViewConfigRoomKeys {
/// A wider bar with longer names, for tablets.
inline constexpr LayoutRow SOCIAL_BAR_TAB_LAYOUT{.numbers = {1}, .newer = {0}, .tablet = {1}, .onSmallPhones = false};
/// Where things of less than the bar's width stand in it: 0.5 is the middle.
inline constexpr LayoutRow SOCIAL_VAULE{
    .numbers = {0.5}, .small = {0.5}, .large = {0.5}, .tablet = {0.5}, .onSmallPhones = false, .measuresArt = true};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
