#pragma once

namespace zumo {

class Context;

/// Friends, gifts, invitations and the inbox: what is known of them and everything that can be asked.
void installFriends(Context& context);

} // namespace zumo
