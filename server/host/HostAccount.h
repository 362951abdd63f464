#pragma once

#include "rules/HostTicket.h"
#include "server/core/Call.h"

namespace zumo::server {

/// What the host says of the player whom the request names. Throws unless the host has signed it.
HostTicket hostTicketOf(const Call& call);

/// Lets the player have what he holds at the host, and what he has won here since the host last heard.
void followHost(Player& player, const HostTicket& ticket);

} // namespace zumo::server
