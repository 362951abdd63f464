#pragma once

#include "slots/server/InRoomCall.h"

#include <optional>

namespace zumo {

/// Parameters for loading the machine of a bonus game. In classic rooms they are those of all calls but the first.
class AMFDataPowerupVO final : public AMFDataInRoomVO {
public:
    std::string lines;
    std::string bet_per_line;
    int filter_line_number = 0;
    std::string bonus_game_id;
    std::string pending_id; ///< tells it from others of its kind that the player is owed
    std::optional<std::string> is_freespin;
    int sfs_room_id = 0;
    int inventory_free_spin = 0;
    std::vector<int> reeldata;
    // No game has these powers any more, but servers still ask for them.
    std::string powerup_id, powerup_id_in_use, powerup_pending_count, context;

    void fields(Fields& f) override;
};

/// Parameters of a spin.
class AMFDataMachineSpin : public AMFDataInRoomVO {
public:
    std::string lines;
    std::string bet_per_line;
    int filter_line_number = 0;
    std::string bonus_game_id;
    std::string pending_id;
    std::int64_t current_win = 0;
    std::optional<std::string> server_time;
    std::string is_freespin = "0";
    int sfs_room_id = 0;
    int inventory_free_spin = 0;
    std::vector<int> reeldata; ///< how many symbols each strip has

    void fields(Fields& f) override;
};

} // namespace zumo
