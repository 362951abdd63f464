#pragma once

#include "slots/core/RemoteCall.h"

namespace zumo {

/// Parameters of the calls that are made in a room.
class AMFDataInRoomVO : public AMFDataVO {
public:
    std::string room_id;
    std::string machine_id;
    int inventory_required = 0;
    int is_general_inventory = 1;
    std::string is_high_roller = "0";
    bool isOfHighRoller = true; ///< where the room is for them; not sent itself
    bool canUpdateChallenge = true;
    std::optional<std::string> social_game_id;
    Value display = Value::list();
    Value stops = Value::list();
    std::int64_t tournament_instance_id = 0;
    std::int64_t user_tournament_id = 0;
    std::int64_t tournament_sfs_room_id = 0;

    void fields(Fields& f) override;
};

/// What a bonus game itself has brought, as the answer to its end tells.
std::int64_t wonInBonus(const Value& answer);

/// For the calls that ask something about a player and his room.
class AMFDataSFSVO final : public AMFDataInRoomVO {
public:
    std::optional<std::string> player_id;

    void fields(Fields& f) override;
};

} // namespace zumo
