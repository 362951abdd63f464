#pragma once

#include "runtime/net/SocketProtocol.h"
#include "server/GameServer.h"
#include "server/socket/Online.h"

#include <set>

namespace zumo::server {

/// Everything that the server says passes here, and what the table of the protocol doesn't name stays here. Whoever
/// runs the server reads of it once for each field. In tests it is a std::logic_error, and the server can speak as any
/// other may.
class Speech {
public:
    explicit Speech(const Options& options) : _checks(options.test) {}

    /// What a call is answered. `bonusGame`: that it is about.
    Value answer(std::string_view name, const Value& said, const std::string& bonusGame = "") const;
    socket::Message message(const News& news) const;
    /// Last of all.
    Value dressed(const Value& said) const;

    /// Without the fields that are ours, and with values in other clothes.
    bool isStranger = false;

private:
    bool _checks;
    mutable std::set<std::string> _faults; ///< that have been told
};

} // namespace zumo::server
