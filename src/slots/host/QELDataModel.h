#pragma once

#include "slots/core/SlotsActor.h"
#include "slots/host/HostEvents.h"
#include "slots/host/PlayerManager.h"

namespace zumo {

/// What the publisher's host has handed to the game; nothing where there is none.
class QELDataModel final : public SlotsActor {
public:
    void setModel(Ref<HostStartData> data) { _data = std::move(data); }
    const Ref<HostStartData>& data() const { return _data; }

    EventDispatcher& getEventDispatcher() const { return *_data->eventDispatcher; }
    IPlayerManager& QELPlayer() const { return *_data->playerManager; }
    /// "" for the lobby.
    std::string getRoomID() const { return _data && _data->roomId != "0" ? _data->roomId : ""; }

private:
    Ref<HostStartData> _data;
};

} // namespace zumo
