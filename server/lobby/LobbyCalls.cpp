/*
 * Answers what the client asks and reports around the lobby: where to connect, which reminder
 * texts to show, and a few calls that need no work. The handlers read nothing of the request and
 * change no player, so they may come in any order. Only the connection answer depends on the
 * running server, through its socket ports.
 */
#include "server/core/Call.h"

namespace zumo::server {

namespace {
/// The client connects to the first and, when that fails, to the second.
Value getConfigForRoom(Call& call) {
    // Both entries name the loopback address, so a client finds the sockets only on the machine
    // where it runs itself. The one port number serves for TCP and UDP alike. With a single port
    // in the list, first and backup are the same.
    auto config = [](std::uint16_t port) {
        return Value::record({{"ip", "127.0.0.1"},
                              {"port", port},
                              {"udpIp", "127.0.0.1"},
                              {"udpPort", port},
                              {"zone", "SlotsZumo"},
                              {"debug", false}});
    };
    auto& ports = call.services.socketPorts;
    return Value::record({{"sfs_config", config(ports.front())}, {"sfs_config_backup", config(ports.back())}});
}

// The texts are fixed and equal for all players; the client looks them up by these keys.
Value notification(Call&) {
    auto texts = Value::record({{"install_hour4", "Your next free coins are ready. Come and spin them!"},
                                {"install_hour24", "Your free coins are waiting!"},
                                {"install_hour72", "New machines unlock as you level up."},
                                {"install_hour168", "A week without a spin? Free coins!"},
                                {"not_login_day2", "The reels miss you. Come and spin!"},
                                {"not_login_day7", "A week without a spin? Free coins!"},
                                {"not_login_day30", "Your coins are getting cold. Warm them up!"}});
    return Value::record({{"local_notify", texts}});
}

/// The client only tells; nothing of it is needed.
Value taken(Call&) { return true; }

/// A feature that nobody has here: the lobby asks for it all the same.
Value emptyList(Call&) { return Value::list(); }
} // namespace

std::span<const Api> lobbyCalls() {
    // Six names share one handler that merely answers true. The table must be static, since the
    // returned span only points to it and would dangle otherwise.
    static constexpr Api calls[] = {{"Room.getConfigForRoom", getConfigForRoom},
                                    {"User.notification", notification},
                                    {"Game.startUp", taken},
                                    {"Game.logFrontendErrors", taken},
                                    {"User.saveDeviceId", taken},
                                    {"User.setTokenState", taken},
                                    {"User.pushNotificationReceiver", taken},
                                    {"UserMeta.saveDeviceCountryLocale", taken},
                                    {"ABTest.getGameConfigDataToReplace", emptyList}};
    return calls;
}

} // namespace zumo::server
