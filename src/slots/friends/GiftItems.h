#pragma once

#include "slots/friends/BuddyRecords.h"
#include "slots/player/User.h"
#include "slots/settings/ConfigManager.h"

namespace zumo {

/// All gifts that the game knows, as the settings list them and at the player's own prices. Hands out copies, which
/// then tell of one gift that somebody sent or shows.
class GiftItems final : public SlotsActor {
public:
    void postConstruct() override { listen(UserModelUpdatedEvent::USER_MODEL_INITIALIZED, &GiftItems::initialize); }

    Gifts gifts() const;
    /// Nothing for an id that the settings do not have.
    Ref<GiftItemVO> getGiftItemByID(std::string_view id) const;
    /// An asset's id, or "".
    std::string getGiftIconURLByID(std::string_view id) const;

private:
    void initialize();
    Ref<GiftItemVO> read(const Value& entry) const;

    std::vector<Value> _entries;
    Inject<ConfigManager> _settings;
    Inject<User> _player;
};

} // namespace zumo
