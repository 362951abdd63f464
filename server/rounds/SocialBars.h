#pragma once

#include "runtime/net/SocketProtocol.h"
#include "server/player/PlayerId.h"

#include <cstdint>
#include <deque>
#include <map>
#include <string>
#include <string_view>

namespace zumo::server {

struct Services;

/// What the people in a room see of each other beside the machine: who is there, what each has won since he came, and
/// who gives what to whom. It is all about now: a server that starts anew knows nothing of it.
class SocialBars {
public:
    /// Tells each room its people when they have changed, and every few seconds besides.
    void passSecond(Services& services);

    /// A gift is on its way. Its sender's game says when the others shall see it, which is when he has the answer;
    /// regulars have none, so theirs is seen at once.
    void onGift(Services& services, const PlayerId& sender, const PlayerId& receiver, std::string_view gift);
    /// Shows his room the next gift that he has sent, if there is one: what players say of a gift counts for nothing.
    void showGift(Services& services, const PlayerId& sender, bool isForEverybody);

private:
    struct Bar {
        std::map<PlayerId, std::int64_t> wonBefore; ///< by whoever is there, when he came
        std::string told;                           ///< who was there when the room last heard
        std::int64_t toldAt = 0;
    };
    struct Gift {
        PlayerId receiver;
        std::string gift;
        std::int64_t at;
    };
    static void tellRoom(Services& services, const socket::Room& room, Bar& bar);

    std::map<int, Bar> _bars;                    ///< by their room at the socket server
    std::map<PlayerId, std::deque<Gift>> _gifts; ///< by their sender, the oldest first
};

void passSecondOfSocialBars(Services& services);

} // namespace zumo::server
