/*
 * Adds the parameters of calls made in a room to those of their base. Each class lets its base
 * write first and then adds its own.
 */
#include "slots/server/InRoomCall.h"

namespace zumo {

void AMFDataInRoomVO::fields(Fields& f) {
    AMFDataVO::fields(f);
    f("room_id", room_id)("machine_id", machine_id)("inventory_required", inventory_required);
    f("is_general_inventory", is_general_inventory)("is_high_roller", is_high_roller);
    f("canUpdateChallenge", canUpdateChallenge)("social_game_id", social_game_id);
    f("display", display)("stops", stops)("tournament_instance_id", tournament_instance_id);
    f("user_tournament_id", user_tournament_id)("tournament_sfs_room_id", tournament_sfs_room_id);
}

// A bonus of 200 with a jackpot of 50 gives 250.
std::int64_t wonInBonus(const Value& answer) { return whole(answer["bonusActualWins"]) + whole(answer["jackpotWins"]); }

void AMFDataSFSVO::fields(Fields& f) {
    AMFDataInRoomVO::fields(f);
    f("player_id", player_id);
}

} // namespace zumo
