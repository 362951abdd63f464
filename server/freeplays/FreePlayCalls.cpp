#include "server/core/Call.h"
#include "server/freeplays/FreePlays.h"

namespace zumo::server {

namespace {
/// Those of a machine that is broken wait until it is mended.
Value getInventoryDetails(Call& call) {
    const auto all = call.services.freePlays.list(call.player.id);
    auto good = Value::list();
    for (auto& kind : all.items())
        if (auto id = text(kind["room_id"]); id == FreePlays::anywhere || call.services.content.room(id))
            good.push(kind);
    return good;
}

/// Which of them, the client says when he enters the machine.
Value setFreespinCount(Call& call) {
    auto count = whole(call.request["freeplay_selected"]);
    if (count < 0 || count > call.services.freePlays.count(call.player.id))
        throw Refusal(Refusal::notAllowed, "he does not have so many free plays");
    call.services.freePlays.choose(call.player.id, count);
    return true;
}
} // namespace

std::span<const Api> freePlayCalls() {
    static constexpr Api calls[] = {{"Inventory.getInventoryDetails", getInventoryDetails},
                                    {"Inventory.setFreespinCount", setFreespinCount}};
    return calls;
}

} // namespace zumo::server
