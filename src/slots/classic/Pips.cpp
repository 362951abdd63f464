#include "slots/classic/Pips.h"

#include "slots/core/RoomEvents.h"
#include "slots/reels/SymbolView.h"
#include "slots/room/RoomModel.h"

namespace zumo {

void PipsMediator::onRegister() {
    view().setTouchable(false);
    int number = 0;
    for (auto& entry : linesInOrder(room->assets()["paylines"])) {
        auto texture = room->art()->texture(fmt::format("pip_{}", ++number));
        const PaylineVO line(entry);
        const auto side = text(entry["orientation"]);
        if (!texture || line.points.empty() || (side != "L" && side != "R")) continue;
        auto pip = view().add<Image>(texture);
        pip->centerPivot();
        pip->setPosition(side == "L" ? line.points.front() : line.points.back());
    }
    // How wins count changes with the first spin that is paid so, and is as it was when the machine is loaded anew.
    for (auto changed : {SlotMachineEvent::START_SPIN, SlotMachineEvent::STATE_LOADED})
        listen(changed, &PipsMediator::show);
}

void PipsMediator::show() { view().setVisible(!room->model().paysAllWays()); }

} // namespace zumo
