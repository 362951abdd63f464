#include "slots/shell/SlotViewConfig.h"

namespace zumo {

namespace {
using G = SlotViewConfigGlobalKeys;
using R = SlotViewConfigRoomKeys;
template<class Key>
struct Entry {
    Key key;
    std::vector<double> row;
};

// All numbers are in units of the 1280 x 800 design, origin at the top left.
const Entry<G> globalRows[] = {
    {G::DEVICE_RESOLUTION, {1280, 800}},
    {G::ASSET_SUB_SCALE, {1}},
    {G::SPRITER_SCALE, {0.589}},
    {G::LOBBY_ROOM_SCALE, {0.47, 0.8, 1, 0.8, 0.47}},
    {G::SLOTS_POPUP_MEDIATOR, {1280, 800}},
    {G::POPUP_GENERIC_MEDIATOR, {1}},
    {G::POPUP_OPTIONS_MEDIATOR, {1}},
    {G::HUD_BUY_POPUP_SCALE, {1}},
    {G::POPUP_PLAQUES_MEDIATOR, {1, 5}},
    {G::PAYTABLE_SWIPE_DATA, {1280}},
    {G::PAYTABLE_MASK_RECT, {0, 0, 1280, 800}},
    {G::LOBBY_ROOM_Y_POS, {90}},
    {G::LOBBY_ROOM_PLAY_BTN, {90, 354}},
    {G::LOBBY_ROOM_LOCKED_POS, {7, 354}},
    {G::LOBBY_BOTTOM_UI_POS, {0, 640}},
    {G::LOGO_AND_FB_POS, {535, -40, 550, -55}},
    {G::HUD_LOBBY_BTN, {4.5, 1}},
    {G::HUD_LEVEL_BAR, {560.55, 1, 565.55, 6}},
    {G::HUD_CASH_BTN, {831, 1}},
    {G::HUD_BUY_BTN, {1149, 1}},
    {G::HUD_SETTINGS_BTN, {1214.3, 1}},
    {G::FLAG_HUD_NEWLAYOUT, {0}},
    {G::FLAG_HUD_FRIENDSLADDER_HIEDABLE, {1}},
    {G::FLAG_LOBBY_NEW_LAYOUT, {1}},
    {G::FLAG_FREE_SPINS_ENABLED, {1}},
    {G::FLAG_SHARE_ENABLED_FOR_PLATFORM, {1}},
    {G::POPUP_SCROLLBAR_ENABLE, {0}},
};

const Entry<R> roomRows[] = {
    {R::ROOM_INIT_DATA, {211, 145, 125, 58, 213, 144}},
    {R::TILE_DIMENSION, {164}},
    {R::MACHINE_TILE_BORDER_WIDTH, {8}},
    {R::MACHINE_TILE_BORDER_WIDTH_RC, {9}},
    {R::MACHINE_PAYLINE_THICKNESS, {6}},
    {R::MACHINE_PAYLINE_HEIGHT, {494.5}},
    {R::MACHINE_MSG_BAR, {625}},
    {R::MACHINE_CONSOLE_Y, {850}},
    {R::BOTTOM_CONTROLS_TEXTS_SIZE_OFFSET, {7}},
    {R::AUTO_SPIN_TEXTS, {150, 193, 24, 375, 193, 24}},
    {R::REEL_ANIMATION_COMMAND, {146, 17.5, 3}},
    {R::TOURNAMENT_CONSOLE, {240, 700, 240, 700}},
    {R::FLAG_ROOM_TITLE_ENABLED, {0}},
    {R::FLAG_ROOM_MSG_BAR_ENABLED, {0}},
    {R::FLAG_CCC_SCATTER_LASER_ENABLED, {0}},
    {R::FLAG_NEW_LAYOUT, {0}},
    {R::SOCIAL_VAULE, {0.5}},
    {R::SOCIAL_BAR_TAB_LAYOUT, {0}},
    {R::BONUS_3x3_SYMBOL_WIDTH, {117}},
    {R::BONUS_3x3_DISTANCE_BETWEEN_REELS, {27.6}},
    {R::BONUS_3x3_DISTANCE_BETWEEN_SYMBOLS, {130}},
};

// The newer top bar and console, for the two smaller layouts.
const Entry<G> newerGlobalRows[] = {
    {G::LOBBY_ROOM_Y_POS, {105}},       {G::LOGO_AND_FB_POS, {275, -37, 475, -40}},
    {G::HUD_LOBBY_BTN, {9.7, 5}},       {G::HUD_LEVEL_BAR, {174, 57, 177, 59}},
    {G::HUD_CASH_BTN, {774, 8}},        {G::HUD_BUY_BTN, {1101, 8}},
    {G::HUD_SETTINGS_BTN, {1190.3, 8}}, {G::FLAG_HUD_NEWLAYOUT, {1}},
};
const Entry<R> newerRoomRows[] = {
    {R::BOTTOM_CONTROLS_BGS, {0, 666, 97, 723, 794, 723, 505, 708}},
    {R::BOTTOM_CONTROLS_BUTTONS,
     {151, 716.7, 277.25, 716.7, 1004.45, 670.3, 865.85, 670.3, 1140.95, 670.3, 1140.95, 670.3, 6.8, 669.5, 1140.95,
      670.3, 0}},
    {R::BOTTOM_CONTROLS_TEXTS,
     {441.45, 740.8, 55, 400, 70, 105, 850, 30, 110, 45, 224, 850, 30, 178, 38, 224, 688, 30, 178, 38}},
    {R::TOURNAMENT_CONSOLE, {106, 666, 106, 666}},
    {R::FLAG_NEW_LAYOUT, {1}},
};

// The social bar as tabs, for the largest layout.
const Entry<R> tabRoomRows[] = {
    {R::SOCIAL_BAR_TAB_LAYOUT, {1}},
};

template<class Key>
void apply(LayoutTable<Key>& table, std::span<const Entry<Key>> entries) {
    for (auto& [key, row] : entries) table[key] = row;
}
} // namespace

SlotViewLayout makePhoneLayout(PhoneLayout size, bool tablet) {
    SlotViewLayout layout;
    layout.buildTarget = tablet ? "androidt" : "androidp";
    apply<G>(layout.global, globalRows);
    apply<R>(layout.room, roomRows);
    if (size == PhoneLayout::w1920) {
        apply<R>(layout.room, tabRoomRows);
    } else {
        apply<G>(layout.global, newerGlobalRows);
        apply<R>(layout.room, newerRoomRows);
    }

    // Every number grows or shrinks, scales and flags included; a few rows are fractions or drawn anew for their size.
    const auto tileScales = layout.global[G::LOBBY_ROOM_SCALE];
    switch (size) {
    case PhoneLayout::w1280: layout.platform = "androidp1"; return layout;
    case PhoneLayout::w768:
        layout.platform = "androidp2";
        layout.global.multiply(0.6);
        layout.room.multiply(0.6);
        layout.room[R::ROOM_INIT_DATA] = {129.6, 87, 75, 34.8, 127.8, 87};
        break;
    case PhoneLayout::w1920:
        layout.platform = "androidt1";
        layout.global.multiply(1.5);
        layout.room.multiply(1.5);
        layout.room[R::ROOM_INIT_DATA] = {316.5, 217.5, 187.5, 87, 319.5, 217.5};
        layout.global[G::LOBBY_BOTTOM_UI_HIDE_HEIGHT] = {247.5, 0, 100, 1920, 900, 174, 30};
        break;
    }
    layout.global[G::LOBBY_ROOM_SCALE] = tileScales;
    layout.room[R::SOCIAL_VAULE] = {0.5};
    return layout;
}

} // namespace zumo
