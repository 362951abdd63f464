#pragma once

#include "slots/server/InRoomCall.h"

#include <optional>

namespace zumo {

struct RoomSpinVO;

/// What every call about a spin, or about the machine that is to spin, has to say.
class AMFDataSpinVO : public AMFDataInRoomVO {
public:
    std::string lines;
    std::string bet_per_line;
    int filter_line_number = 0;
    std::string bonus_game_id;
    std::string pending_id; ///< tells it from others of its kind that the player is owed
    std::optional<std::string> is_freespin;
    int sfs_room_id = 0;
    int inventory_free_spin = 0;
    std::vector<int> reeldata; ///< how many symbols each strip has

    void fields(Fields& f) override;
};

/// Parameters for loading the machine of a bonus game. In classic rooms they are those of all calls but the first.
class AMFDataPowerupVO final : public AMFDataSpinVO {
public:
    // No game has these powers any more, but servers still ask for them.
    std::string powerup_id, powerup_id_in_use, powerup_pending_count, context;

    void fields(Fields& f) override;
};

/// Loads a machine for the free spins that these settings are for.
Ref<AMFDataPowerupVO> loadCall(const RoomSpinVO& freeSpins);

/// Parameters of a spin.
class AMFDataMachineSpin final : public AMFDataSpinVO {
public:
    AMFDataMachineSpin() { is_freespin = "0"; }

    std::int64_t current_win = 0;
    std::optional<std::string> server_time;

    void fields(Fields& f) override;
};

} // namespace zumo
