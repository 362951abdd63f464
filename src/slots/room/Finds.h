#pragma once

#include "slots/room/SlotRoom.h"

namespace zumo {

/// Watches, while one reel after the other stops, for symbols that lead to a bonus when enough of them land. Each that
/// is found sounds higher than the one before.
class Finds : public SlotsActor {
public:
    void postConstruct() override;

    /// A new spin.
    virtual void begin();
    /// The sounds that this reel has earned, by their numbers.
    virtual std::vector<int> on(const ReelVO& reel);

protected:
    /// What the room's "flash_symbols" say of a symbol.
    struct Trigger {
        std::string symbolId;
        std::vector<int> reels;
        std::vector<int> rows;
        int found = 0;
    };
    std::vector<Trigger> triggers;
    Value settings;

    Inject<SlotRoom> room;

private:
    int _mostFound = 0;
};

} // namespace zumo
