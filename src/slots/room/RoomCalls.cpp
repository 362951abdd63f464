/*
 * Lists by name what calls about spins and machines send, each class adding its fields to those of
 * its base, and fills in the call that loads a machine for free spins.
 */
#include "slots/room/RoomCalls.h"

#include "slots/room/SpinVO.h"

namespace zumo {

void AMFDataSpinVO::fields(Fields& f) {
    // The base comes first in every class here; left out, its fields would be missing from the
    // call.
    AMFDataInRoomVO::fields(f);
    f("lines", lines)("bet_per_line", bet_per_line)("filter_line_number", filter_line_number);
    f("bonus_game_id", bonus_game_id)("pending_id", pending_id)("is_freespin", is_freespin);
    f("sfs_room_id", sfs_room_id)("inventory_free_spin", inventory_free_spin)("reeldata", reeldata);
}

void AMFDataPowerupVO::fields(Fields& f) {
    AMFDataSpinVO::fields(f);
    f("powerup_id", powerup_id)("powerup_id_in_use", powerup_id_in_use);
    f("powerup_pending_count", powerup_pending_count)("context", context);
}

void AMFDataMachineSpin::fields(Fields& f) {
    AMFDataSpinVO::fields(f);
    f("current_win", current_win)("server_time", server_time);
}

Ref<AMFDataPowerupVO> loadCall(const RoomSpinVO& freeSpins) {
    auto call = make<AMFDataPowerupVO>();
    call->bonus_game_id = freeSpins.bonusGameId;
    call->pending_id = freeSpins.pendingId;
    // Has to be set here: unlike a spin's call, which starts with "0", this kind starts without a
    // value.
    call->is_freespin = "1";
    call->isOfHighRoller = freeSpins.isOfHighRoller;
    return call;
}

} // namespace zumo
