/*
 * Builds the complete table of layout numbers for one of three screen sizes out of a single
 * design. The base rows go in first, rows for the chosen size replace some of them, and then the
 * whole table is multiplied by one factor. Rows that must not follow the factor are written back
 * last. The order matters: a row written before the multiplication is in design units, one written
 * after it is in final units.
 */
#include "slots/shell/SlotViewConfig.h"

namespace zumo {

namespace {
using G = SlotViewConfigGlobalKeys;
using R = SlotViewConfigRoomKeys;
// One row of a table: the key and all numbers that belong to it. It is a template so that global
// and room keys stay separate types and cannot be mixed in one table.
template<class Key>
struct Entry {
    Key key;
    // Readers pick numbers by position, so a value may be changed but not moved. The length
    // differs from key to key.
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
    {G::LOGO_AND_FB_POS, {275, -37, 475, -40}},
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

    // Lobby
    {G::LOBBY_ROOMCONTAINAR_VAL, {40, 301, 20}},
    {G::LOBBY_ROOMCONTAINAR_SWIPE_VAL, {0, -1920, 6, 520}},
    {G::LOBBY_ICON_THRESHOLD_POS, {-1280, 0, 2048, 1920}},
    {G::LOBBY_ICON_LOADING_ANIM_POS, {170}},
    {G::LOBBY_ROOM_TEXTS, {14, 366, 22, 273, 34}},
    {G::LOBBY_ROOM_SWIPE_AREA,
     {0, 128, 766, 1036, 766, 128, 520, 210, 766, 128, 520, 1036, 766, 1068, 520, 128, 1282, 128, 764, 1066}},
    {G::LOBBY_FREEPLAY_POS, {1280, 130, 150, 70, 650}},
    {G::LOBBY_ROOM_MESSAGE_TEXT, {1280, 50, 30, 640, 720}},
    {G::LOBBY_ADDONS, {80, 40, 640}},
    {G::LOBBY_BOTTOM_UI_HIDE_HEIGHT, {165, 0, 94, 1280, 600, 116, 40}},
    {G::LOBBY_FRIENDS_LADDER, {0, 0, 0, 1280, 0, 0, 0, 0, 0, 200, 0, 3, 2}},
    {G::LOBBY_FRIENDS_LIST, {0, 0, 1280, 135, 0, 0, 12.5}},
    {G::LOBBY_FRIENDS_LADDER_SWIPE_PAN, {20, 107, 20, 0, 0, 0, 160}},
    {G::LOBBY_FRIEND_ITEM, {5, 20, 15, 2.5, 107, 10, 27, 80, 60, 75, 30}},

    // Top bar, older: one thin line
    {G::HUD_PROFILE_BTN, {72, 1, 72, 1, 50, 5, 5, 20, 40, 40}},
    {G::HUD_EMAIL_NOTIFICATION_BTN, {138, 1, 24, 11, 176, 2, 20, 14, 0}},
    {G::HUD_COLLECT_BONUS_BTN, {206, 1, 200, -5, 8, 40, 200, 18, 14, 0, 0, 22, 200, 24, 212, 4, 212, 18}},
    {G::HUD_NON_PAYERS_COLLECT_BONUS_BTN, {206, 1}},
    {G::HUD_SALES_BTN, {0, 0, 0, 0, 0, 0, 92, 20, 13, 0, 0, 15, 92, 22, 50, 12, 50, 30, 8, 70}},
    {G::HUD_LEVEL_BAR_TEXT, {565, 12, 262, 40, 28, 0}},
    {G::HUD_CASH_BTN_TEXT, {884, 27, 28, 250, 34}},
    {G::HUD_FREE_GAME_BTN, {426, 1, 20, 124, 30, 20, 426, 1}},
    {G::HUD_FREE_GAME__NOTIFICATION_BTN, {0, 0, 24, 11, 530, 2, 20, 14, 0}},

    // Big and mega win
    {G::ANIM_BIG_WIN_ANIM_POS, {0, 0}},
    {G::ANIM_BIG_WIN_MEDIATOR, {638, 589, 648, 589, 638, 275, 650, 405}},
    {G::ANIM_BIG_WIN_TEXT_XPOS, {15}},
    {G::ANIM_BIG_WIN_TXT_MEDIATOR, {-10, -50}},
    {G::ANIM_BIG_WIN_TXT_GLOW_ITEM,
     {-306, -45, -244, 30, -131, -63, -66, 25, 13, -49, 103, 37, 192, -2, 286, 32, 305, -67, -57, 164}},
    {G::ANIM_MEGA_WIN_ANIM_POS, {0, 0}},
    {G::ANIM_MEGA_WIN_MEDIATOR, {640, 350, 640, 580}},
    {G::ANIM_MEGA_WIN_TXT_MEDIATOR, {-13, -150}},
    {G::ANIM_MEGA_WIN_TXT_GLOW_ITEM,
     {-306, -45, -244, 30, -131, -63, -66, 25, 13, -49, 103, 37, 192, -2, 114, 189, 37, 104, -57, 165}},
    {G::ANIM_MEGA_WIN_COIN_MEDIATOR, {37, 37, 650, 650}},
};

// In force at every size unless a later step replaces a row. These too are design units:
// TILE_DIMENSION of 164 ends as 98.4 in the smallest layout and 246 in the largest.
const Entry<R> roomRows[] = {
    {R::ROOM_LOADING_ICON, {200, 50, 584, 525, 640, 708, 200, 30, 25, 1.5, 1.5, 950, 515, 550, 175, 30}},
    {R::ROOM_INIT_DATA, {211, 145, 125, 58, 213, 144}},
    {R::TILE_DIMENSION, {164}},
    {R::MACHINE_TILE_BORDER_WIDTH, {8}},
    {R::MACHINE_TILE_BORDER_WIDTH_RC, {9}},
    {R::MACHINE_PAYLINE_THICKNESS, {6}},
    {R::MACHINE_PAYLINE_HEIGHT, {494.5}},
    {R::MACHINE_MSG_BAR, {625}},
    {R::MACHINE_CONSOLE_Y, {850}},
    {R::BOTTOM_CONTROLS_TEXTS_SIZE_OFFSET, {7}},
    {R::BOTTOM_CONTROLS_BGS, {285, 723, 97, 723, 794, 723, 505, 708}},
    {R::BOTTOM_CONTROLS_BUTTONS, {290, 731, 440, 731, 996, 706, 1090, 706, 1184, 705, 1184, 705, 6, 706, 1184, 705, 0}},
    {R::BOTTOM_CONTROLS_TEXTS,
     {511, 751, 48, 272, 44, 103, 759, 35, 170, 36, 346, 759, 35, 92, 36, 800, 759, 35, 184, 36}},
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
    {G::LOBBY_ROOM_Y_POS, {105}},
    {G::HUD_LOBBY_BTN, {9.7, 5}},
    {G::HUD_LEVEL_BAR, {174, 57, 177, 59}},
    {G::HUD_CASH_BTN, {774, 8}},
    {G::HUD_BUY_BTN, {1101, 8}},
    {G::HUD_SETTINGS_BTN, {1190.3, 8}},
    {G::FLAG_HUD_NEWLAYOUT, {1}},
    {G::HUD_PROFILE_BTN, {101, 6, 101, 6, 76, 5, 5, 28, 58, 58, 0, 0, 86, 86}},
    {G::HUD_EMAIL_NOTIFICATION_BTN, {432, 10, 26, 12, 478, 8, 22, 15, 0}},
    {G::HUD_COLLECT_BONUS_BTN, {508, 8, 498, -2, 13, 54, 236, 24, 18, 0, 0, 28, 236, 32, 521, 13, 521, 32}},
    {G::HUD_NON_PAYERS_COLLECT_BONUS_BTN, {508, 8}},
    {G::HUD_SALES_BTN, {0, 0, 0, 0, 0, 0, 104, 22, 15, 0, 0, 18, 104, 26, 62, 14, 62, 34, 10, 102}},
    {G::HUD_LEVEL_BAR_TEXT, {253, 12, 90, 40, 32, 0}},
    {G::HUD_CASH_BTN_TEXT, {846, 40, 34, 236, 42}},
    {G::HUD_FREE_GAME_BTN, {1180, 102, 126, 90, 34, 22, 1170, 92}},
    {G::HUD_FREE_GAME__NOTIFICATION_BTN, {0, 0, 26, 12, 1250, 100, 22, 15, 0}},
};
// A row here replaces the base row as a whole, so numbers that stay the same are repeated. In
// BOTTOM_CONTROLS_BGS only the first pair differs from the base, 0, 666 instead of 285, 723.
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

// Callers name the key type, as in apply<G>, because a plain array does not let the compiler
// deduce it through the span.
template<class Key>
void apply(LayoutTable<Key>& table, std::span<const Entry<Key>> entries) {
    // The last row written for a key wins, with its own length: HUD_PROFILE_BTN has 10 numbers in
    // the base and 14 in the newer bar. Keys that the entries do not mention keep what they had.
    for (auto& [key, row] : entries) table[key] = row;
}
} // namespace

// The size decides all numbers and the platform name. The tablet flag changes nothing but the
// build target, so a tablet can well get the layout of w1280.
SlotViewLayout makePhoneLayout(PhoneLayout size, bool tablet) {
    SlotViewLayout layout;
    layout.buildTarget = tablet ? "androidt" : "androidp";
    // The base has to come first, since the tables after it only replace some of its rows.
    apply<G>(layout.global, globalRows);
    apply<R>(layout.room, roomRows);
    // The largest layout keeps the older top bar and console and only turns the tabs on. The other
    // two take the newer ones, so HUD_CASH_BTN starts at x = 774 instead of 831.
    if (size == PhoneLayout::w1920) {
        apply<R>(layout.room, tabRoomRows);
    } else {
        apply<G>(layout.global, newerGlobalRows);
        apply<R>(layout.room, newerRoomRows);
    }

    // Every number grows or shrinks, scales and flags included; a few rows are fractions or drawn anew for their size.
    const auto tileScales = layout.global[G::LOBBY_ROOM_SCALE];
    switch (size) {
    // The design size itself: the factor would be 1, so there is nothing to multiply or to
    // restore.
    case PhoneLayout::w1280: layout.platform = "androidp1"; return layout;
    case PhoneLayout::w768:
        layout.platform = "androidp2";
        // Turns 1280 x 800 into 768 x 480. Flags shrink as well: one that is on reads 0.6 here and
        // 1.5 in the largest layout, while one that is off stays 0. Test them for being other than
        // zero, not for being 1.
        layout.global.multiply(0.6);
        layout.room.multiply(0.6);
        // Replaces the multiplied row, so these are final units. The product would give 126.6 for
        // the first number and 86.4 for the last, where this size has 129.6 and 87.
        layout.room[R::ROOM_INIT_DATA] = {129.6, 87, 75, 34.8, 127.8, 87};
        break;
    case PhoneLayout::w1920:
        layout.platform = "androidt1";
        // Turns 1280 x 800 into 1920 x 1200. Art scales are meant to follow: SPRITER_SCALE goes
        // from 0.589 to 0.8835.
        layout.global.multiply(1.5);
        layout.room.multiply(1.5);
        // Only the last number differs from the product, 217.5 instead of 216.
        layout.room[R::ROOM_INIT_DATA] = {316.5, 217.5, 187.5, 87, 319.5, 217.5};
        // The third and the last number are this size's own, 100 and 30. Multiplying would have
        // given 141 and 60.
        layout.global[G::LOBBY_BOTTOM_UI_HIDE_HEIGHT] = {247.5, 0, 100, 1920, 900, 174, 30};
        break;
    }
    // These are proportions of the tiles to one another, the middle one being 1. Left multiplied,
    // the middle tile would be at 0.6 or 1.5.
    layout.global[G::LOBBY_ROOM_SCALE] = tileScales;
    // The same number as in the base rows, written again because it would have become 0.3 or 0.75.
    // Whoever changes one has to change the other.
    layout.room[R::SOCIAL_VAULE] = {0.5};
    return layout;
}

} // namespace zumo
