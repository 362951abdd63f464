#pragma once

#include "runtime/core/Callback.h"
#include "slots/core/SlotsActor.h"

#include <list>

namespace zumo {

/// Goes on when several things have happened, in whatever order: a room's services all say that they are done, and then
/// the lobby may come.
///
///     waits->add({SlotRoomEvent::CLEAN_ROOM_COMPLETED}, {this, &BackToLobby::showLobby});
///     dispatch<GameUIEvent>(GameUIEvent::LEAVE_ROOM, ...);
///
/// Begin to wait before starting the work. The call comes with the first tick of the game loop after the last event,
/// when everyone who listens to that event has heard it. A restart forgets all who wait.
class WaitAndExecuteManager final : public SlotsActor {
public:
    void postConstruct() override;

    void add(const std::vector<EventType>& events, Callback<> then);

private:
    struct Wait {
        std::vector<EventType> missing;
        Callback<> then;
    };
    void heard(Event& event);
    void onTick();
    void onRestart() { _waits.clear(); }

    std::list<Wait> _waits;
};

} // namespace zumo
