#include "server/host/HostAccount.h"

namespace zumo::server {

HostTicket hostTicketOf(const Call& call) {
    auto ticket = HostTicket::verified(text(call.request["qel_ticket"]), call.services.options.hostKey);
    if (!ticket || ticket->player.empty() || ticket->player != text(call.request["qel_user_id"]))
        throw Refusal(Refusal::notAllowed, "the host has not signed this");
    return *ticket;
}

void followHost(Player& player, const HostTicket& ticket) {
    // An old ticket would give back what he has spent since.
    if (ticket.number < player.hostTicket) throw Refusal(Refusal::notAllowed, "the host has said something newer");
    const auto change = ticket.brought() - player.hostBrought;
    if (player.coins + change < 0) player.collectGamble(); // what lies on the cards is his as well
    // What he has spent there and no longer has here, he owes: it is taken from what he brings or wins next.
    const auto taken = std::max(change, -player.coins);
    player.coins += taken;
    player.hostBrought += taken;
    player.hostTicket = ticket.number;
}

namespace {
Value updateCoinBalance(Call& call) {
    auto ticket = hostTicketOf(call);
    if (ticket.player != call.player.hostId) throw Refusal(Refusal::notAllowed, "this is not the host's player");
    followHost(call.player, ticket);
    return Value::record({{"coins", call.player.coins}});
}
} // namespace

std::span<const Api> hostCalls() {
    static constexpr Api calls[] = {{"QELUserProcess.updateCoinBalance", updateCoinBalance, Api::lasting}};
    return calls;
}

} // namespace zumo::server
