#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// How large the stars are that fly out of a pair.
inline constexpr LayoutRow BONUS_GAME_TOT_MATCH_TWO{{0.8}};
/// Boxes of the texts that the settings leave to the client, and the size of their letters.
inline constexpr LayoutRow BONUS_GAME_TOT_MATCH_TWO_ADDLEVELTEXT_RECTANGLE{{440, 14, 400, 60, 46}};
inline constexpr LayoutRow BONUS_GAME_TOT_MATCH_TWO_ADDBOTTOM_MSG_RECTANGLE{{340, 734, 600, 54, 40}};
/// The corner of the panel that tells when the clock starts.
inline constexpr LayoutRow BONUS_GAME_TOT_MATCH_TWO_START_PANEL{{28, 268}};

} // namespace zumo::SlotViewConfigRoomKeys
