#pragma once

#include "server/core/Rescue.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

namespace zumo {
class Value;
}

namespace zumo::server {

class Content;

struct Options {
    std::filesystem::path database() const { return data.empty() ? data : data / "server.db"; }

    std::uint16_t port = 0;          ///< 0 takes any free one
    std::uint16_t socketPort = 0;    ///< the same; the backup listens on a port of its own
    std::filesystem::path data{};    ///< folder of the database; empty keeps it in memory
    std::filesystem::path content{}; ///< what the packer made
    /// The same, read already: for who starts one server after another.
    std::shared_ptr<const Content> read{};
    std::filesystem::path log{}; ///< one JSON object a line for every request; empty for none
    std::string socialKey{};     ///< the social network signs its sessions with it; without it nobody logs in there
    std::string logKey{};        ///< the client signs its log with it; without it every log is taken
    std::uint64_t seed = 0;      ///< of what the regulars do; 0: another one every time
    std::string storeKey{}; ///< the device's store and videos sign with it what they pay; without it nothing counts
    std::string hostKey{};  ///< the publisher's host signs with it who its players are and what they have; without it
                            ///< none of them plays here
    bool test = false;      ///< lets POST /test/next decide what comes next
    bool isAtHome = false;  ///< one player's own: he goes on with what a damaged database still holds
    bool mayLose = false;   ///< others do so, too: they have no backup
    bool calm = false;      ///< bonus games and big wins come only when that decides so, never by chance; nor have
                            ///< the regulars any whims
};

/// All servers that the game needs, in one object with a thread of its own. It listens on 127.0.0.1 only.
class GameServer {
public:
    explicit GameServer(Options options);
    ~GameServer(); ///< stops

    /// Returns when clients can connect; throws when they never will, or would find no machines. After a stop() it
    /// listens where it did before.
    void start();
    /// Ends all connections. What was answered is kept.
    void stop();

    /// What a damaged database has cost its player at the start.
    Loss loss() const { return _loss; }

    std::uint16_t port() const;
    std::uint16_t socketPort() const;

    /// The same as a POST to /test/next, from any thread. In force when it returns.
    void next(const Value& wish);

private:
    class Running;
    Options _options;
    Loss _loss = Loss::nothing;
    std::unique_ptr<Running> _running;
};

} // namespace zumo::server
