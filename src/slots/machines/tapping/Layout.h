#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// An amount on a tapped symbol: its field, its letters, its place, and that of its shadow.
inline constexpr LayoutRow COC_QUICKPAY_POS{{150, 60, 46, 82, 84, 84, 87}};

/// The big wheel: the centres of the wheel, its pointer, the lady, and the buttons that turn it and take the win.
inline constexpr LayoutRow BONUS_GAME_COC_BIG_SPIN{{640, 412, 640, 112, 1096, 400, 850, 744, 430, 744}};
/// Its texts, each with width, height, letters and centre: what is to be done, the last slice, the bet, what both make,
/// all that has been won. Then a digit on a slice: its letters, and how far the first one is from the wheel's centre.
inline constexpr LayoutRow BONUS_GAME_COC_BIG_SPIN_MEDIATOR{{760, 56,  42,  640, 42,  200, 60,  48, 158,
                                                             246, 200, 60,  48,  158, 338, 200, 60, 48,
                                                             158, 430, 220, 84,  62,  158, 590, 44, 214}};

} // namespace zumo::SlotViewConfigRoomKeys
