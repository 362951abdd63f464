#pragma once

#include "slots/core/RemoteCall.h"

#include <optional>

namespace zumo {

/// Parameters of the calls that are made in a room.
class AMFDataInRoomVO : public AMFDataVO {
public:
    std::string room_id;
    std::string machine_id;
    int inventory_required = 0;
    int is_general_inventory = 1;
    std::string is_high_roller = "0";
    bool canUpdateChallenge = true;
    std::optional<std::string> social_game_id;
    Value display = Value::list();
    Value stops = Value::list();
    std::int64_t tournament_instance_id = 0;
    std::int64_t user_tournament_id = 0;
    std::int64_t tournament_sfs_room_id = 0;

    void fields(Fields& f) override {
        AMFDataVO::fields(f);
        f("room_id", room_id)("machine_id", machine_id)("inventory_required", inventory_required);
        f("is_general_inventory", is_general_inventory)("is_high_roller", is_high_roller);
        f("canUpdateChallenge", canUpdateChallenge)("social_game_id", social_game_id);
        f("display", display)("stops", stops)("tournament_instance_id", tournament_instance_id);
        f("user_tournament_id", user_tournament_id)("tournament_sfs_room_id", tournament_sfs_room_id);
    }
};

/// Parameters of a spin.
class AMFDataMachineSpin : public AMFDataInRoomVO {
public:
    std::string lines;
    std::string bet_per_line;
    int filter_line_number = 0;
    std::string bonus_game_id;
    std::int64_t current_win = 0;
    std::optional<std::string> server_time;
    std::string is_freespin = "0";
    int sfs_room_id = 0;
    int inventory_free_spin = 0;
    std::vector<int> reeldata; ///< how many symbols each strip has

    void fields(Fields& f) override {
        AMFDataInRoomVO::fields(f);
        f("lines", lines)("bet_per_line", bet_per_line)("filter_line_number", filter_line_number);
        f("bonus_game_id", bonus_game_id)("current_win", current_win)("server_time", server_time);
        f("is_freespin", is_freespin)("sfs_room_id", sfs_room_id)("inventory_free_spin", inventory_free_spin);
        f("reeldata", reeldata);
    }
};

} // namespace zumo
