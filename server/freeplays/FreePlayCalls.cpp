#include "server/core/Call.h"
#include "server/freeplays/FreePlays.h"

namespace zumo::server {

namespace {
Value getInventoryDetails(Call& call) { return call.services.freePlays.list(call.player.id); }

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
