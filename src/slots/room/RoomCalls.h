#pragma once

#include "slots/server/InRoomCall.h"

#include <optional>

namespace zumo {

/// Parameters for loading the machine of a bonus game.
class AMFDataPowerupVO final : public AMFDataInRoomVO {
public:
    std::string bonus_game_id;
    std::string pending_id; ///< tells it from others of its kind that the player is owed
    std::string is_freespin = "1";

    void fields(Fields& f) override {
        AMFDataInRoomVO::fields(f);
        f("bonus_game_id", bonus_game_id)("pending_id", pending_id)("is_freespin", is_freespin);
    }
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
