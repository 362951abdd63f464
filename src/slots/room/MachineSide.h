#pragma once

#include "runtime/core/ClassOf.h"
#include "slots/room/SlotRoom.h"
#include "slots/shell/ViewPort.h"

#include <set>

namespace zumo {

/// What stands beside a machine, whichever machine that is. Rooms and their models know nothing of it; it goes with the
/// room.
///
/// Whoever needs the space says so by his name, and each bar has said for whom it makes way: it shows again when none
/// of them is left.
class MachineSide final : public SlotsActor {
public:
    using Names = std::set<std::string, std::less<>>;
    static constexpr std::string_view BONUS_GAME = "bonus game"; ///< from before it starts until it is over
    static constexpr std::string_view ROUND = "round";           ///< that all players of a room play together
    static constexpr std::string_view SOCIAL_BAR = "social bar"; ///< while it is open: it lies over all others

    void postConstruct() override;

    /// Puts there what the room's manner brings, if anything. Bars lie above it.
    void open(const std::optional<ClassOf<VistrelSprite>>& view);
    /// Puts a seasonal bar into the highest place that is free. There are two.
    void addBar(Ref<VistrelSprite> bar, Names makesWayFor = {std::string(BONUS_GAME)});

    void hideBars(std::string_view holder);
    void showBars(std::string_view holder);

    enum Place { left, right };
    /// Whether a machine may show something of its own there. Bars make way for its games; standings and the clock of a
    /// round don't.
    bool isFree(Place place) const;

private:
    struct Bar {
        Ref<VistrelSprite> view;
        Names makesWayFor;
    };
    bool isHidden(const Bar& bar) const;
    void clear();

    Ref<VistrelSprite> _view;
    std::vector<Bar> _bars; ///< from the top
    Names _holders;
    Inject<SlotRoom> _room;
    Inject<ViewPort> _viewPort;
    Inject<Clock> _clock;
};

} // namespace zumo
