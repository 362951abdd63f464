#include "slots/room/RoomCalls.h"

namespace zumo {

void AMFDataPowerupVO::fields(Fields& f) {
    AMFDataInRoomVO::fields(f);
    f("lines", lines)("bet_per_line", bet_per_line)("filter_line_number", filter_line_number);
    f("bonus_game_id", bonus_game_id)("pending_id", pending_id)("is_freespin", is_freespin);
    f("sfs_room_id", sfs_room_id)("inventory_free_spin", inventory_free_spin)("reeldata", reeldata);
    f("powerup_id", powerup_id)("powerup_id_in_use", powerup_id_in_use);
    f("powerup_pending_count", powerup_pending_count)("context", context);
}

void AMFDataMachineSpin::fields(Fields& f) {
    AMFDataInRoomVO::fields(f);
    f("lines", lines)("bet_per_line", bet_per_line)("filter_line_number", filter_line_number);
    f("bonus_game_id", bonus_game_id)("pending_id", pending_id)("current_win", current_win);
    f("server_time", server_time);
    f("is_freespin", is_freespin)("sfs_room_id", sfs_room_id)("inventory_free_spin", inventory_free_spin);
    f("reeldata", reeldata);
}

} // namespace zumo
