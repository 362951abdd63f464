#pragma once

#include "slots/core/Tables.h"
#include "slots/machines/shields/Sounds.h"
#include "slots/room/SlotRoom.h"

namespace zumo {

/// What the machines of this family do not share.
struct ShieldTheme {
    std::string_view machine;                  ///< the key that rooms name it by
    std::string_view jackpotGame;              ///< the bonus id of a full column
    std::string_view shields, digits, times;   ///< the parameters that name their art,
    std::string_view meter, meterFolder;       ///< that of the jackpot's rig, and where its pictures are
    std::string_view landed, pulse, collected; ///< sounds
    bool lightsInTurn = false;                 ///< in the classic room, where new ones light up one after another
    bool namesEmptyJackpot = true;             ///< in the classic room: "0", not nothing
};

inline constexpr ShieldTheme shieldThemes[] = {
    {.machine = "ext_rt_12",
     .jackpotGame = "20",
     .shields = "bonus_shield_accumulator",
     .digits = "shieldNum",
     .times = "shieldNum_x",
     .meter = "rt_jackpotmeter",
     .meterFolder = "rt_Jackpotmeter/",
     .landed = sound::COAST_SHIELD_LANDS,
     .pulse = sound::COAST_SHIELD_SWELLS,
     .collected = sound::COAST_SHIELD_FLIES,
     .namesEmptyJackpot = false},
    {.machine = "ext_gm_15",
     .jackpotGame = "23",
     .shields = "bonus_accumulator",
     .digits = "dollarNum",
     .times = "dollarNum_x",
     .meter = "gm_jackpotmeter",
     .meterFolder = "Gotham_jackpotmeter/",
     .landed = sound::FOG_PURSE_LANDS,
     .pulse = sound::FOG_PURSE_SWELLS,
     .collected = sound::FOG_PURSE_FLIES,
     .lightsInTurn = true},
};

/// Only rooms with one of these keys have the classes that ask.
inline const ShieldTheme& shieldThemeOf(const SlotRoom& room) {
    return lineOf(shieldThemes, &ShieldTheme::machine, room.roomExtensionsIdentifier());
}

} // namespace zumo
