#pragma once

#include "slots/room/SlotRoom.h"
#include "slots/rounds/RoundArt.h"
#include "slots/rounds/SocialBonusModel.h"
#include "slots/settings/ConfigManager.h"

namespace zumo {

/// What the views of all rounds have in common: the art that the room's settings name, the sound that they come with,
/// and a clock that goes on between the server's words.
class RoundViewMediatorBase : public SlotsMediatorBase {
protected:
    RoundArt art() const;
    void playComing();
    void setTime(std::int64_t seconds);
    void stopTime();

    Inject<SlotRoom> room;
    Inject<SocialBonusModel> model;
    Inject<ConfigManager> config;
    Inject<BuddyLoadAsset> faces;
    Inject<Clock> clock{"room"};

private:
    virtual void showTime(std::int64_t seconds) = 0;

    std::int64_t _timeLeft = 0;
    Ref<Timer> _seconds;
};

template<class V>
using RoundViewMediator = MediatorOf<V, RoundViewMediatorBase>;

} // namespace zumo
