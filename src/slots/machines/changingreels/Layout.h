#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// What moves about in the race, by its width, height and letters: the mark of the player's own team, and what was in a
/// bag.
inline constexpr LayoutRow RG_OWN_TEAM{{130, 44, 36}};
inline constexpr LayoutRow RG_BAG_VALUE{{240, 64, 54}};

} // namespace zumo::SlotViewConfigRoomKeys
