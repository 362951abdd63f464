#pragma once

#include "slots/core/RoomEvents.h"
#include "slots/rounds/RoundGame.h"
#include "slots/rounds/RoundMachine.h"

namespace zumo {

/// The game that all players of a room play together now and then, as the room's settings have it.
struct SocialBonusDataVO {
    std::string id;
    RoundGame::Entry game;
    Value assetsConfig = Value::record();
};

/// Whether this room has rounds, and whether the player takes part in one.
class SocialBonusModel final : public SlotsActor {
public:
    void postConstruct() override { listen(SlotRoomEvent::ROOM_START_UI_INIT, &SocialBonusModel::onRoom); }

    std::vector<RoundGame::Entry> games; ///< that there are
    bool isLastWord(std::string_view command) const;

    std::optional<SocialBonusDataVO> data; ///< nothing where there are none
    Ref<RoundGame> game;                   ///< the same
    Ref<RoundMachine> machine;             ///< the same
    bool isUserInSocialRound = false;

private:
    void onRoom();
    Inject<SlotRoom> _room;
};

} // namespace zumo
