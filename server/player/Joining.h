#pragma once

#include "server/core/Services.h"

namespace zumo::server {

/// Guests who go into a social account.
///
/// Anybody can make up guests without end, play them all, and join with the lucky ones. So an account takes in one
/// guest a week, whatever he has come to, and the next ones wait for their turn with all that they have. Who has ever
/// paid for something waits no longer for that: besides his turn among the others there is one such guest a week.
/// Without any end to that, each would bring millions in gifts for the price of the smallest pack.
///
/// Takes in those whose turn it is.
void takeInGuests(Services& services, Player& account);

} // namespace zumo::server
