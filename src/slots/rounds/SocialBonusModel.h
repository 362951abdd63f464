#pragma once

#include "slots/core/RoomEvents.h"
#include "slots/rounds/RoundMachine.h"

namespace zumo {

/// The game that all players of a room play together now and then, as the room's settings have it.
struct SocialBonusDataVO {
    explicit SocialBonusDataVO(const Value& entry);
    std::string id;
    std::string className; ///< of its view
    /// Nothing for an unknown one.
    const Class* viewClass() const;
    Value assetsConfig = Value::record();
};

/// Whether this room has rounds, and whether the player takes part in one.
class SocialBonusModel final : public SlotsActor {
public:
    void postConstruct() override { listen(SlotRoomEvent::ROOM_START_UI_INIT, &SocialBonusModel::onRoom); }

    std::optional<SocialBonusDataVO> data; ///< nothing where there are none
    Ref<RoundMachine> machine;             ///< the same
    bool isUserInSocialRound = false;

private:
    void onRoom();
    Inject<SlotRoom> _room;
};

} // namespace zumo
