#pragma once

#include "slots/core/NamedLock.h"
#include "slots/core/SlotsActor.h"

namespace zumo {

/// The player's own way out of a room: the button in the top bar, and the back key. It is open while nobody keeps it
/// closed. Whoever does ends with the room.
///
///     _wayOut->close("challenge");
class WayOut final : public SlotsActor {
public:
    void postConstruct() override;

    void close(std::string_view holder);
    void open(std::string_view holder);
    bool isOpen() const { return !_lock.isHeld(); }
    /// And the player has been told so.
    bool isOffered() const { return _isOffered; }

private:
    void onRoom() { _lock.releaseAll(); }
    void tell();

    NamedLock _lock;
    bool _isOffered = false;
};

} // namespace zumo
