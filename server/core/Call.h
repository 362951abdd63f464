#pragma once

#include "server/core/Services.h"

#include <span>

namespace zumo::server {

/// One remote call while it is being answered. Whatever the handler changes, here and in the database, stays only when
/// it returns.
struct Call {
    Services& services;
    const Value& request; ///< from outside: anything may be missing, of the wrong kind, or a lie
    Player& player;
    const Value& staged; ///< what a test wants of this answer; mostly nothing
};

/// Why a call is not done. Thrown by handlers; the client gets it as a failed call.
class Refusal : public std::runtime_error {
public:
    enum Reason {
        badRequest = 400,
        notLoggedIn = 401,
        tooPoor = 402,
        notAllowed = 403,
        unknown = 404,
        tooEarly = 425,
        broken = 500
    };

    Refusal(Reason reason, const std::string& message, Value told = {})
        : runtime_error(message), reason(reason), told(std::move(told)) {}
    Reason reason;
    Value told; ///< a record of what the client should know besides
};

/// An entry of the table of calls.
struct Api {
    enum Kind {
        usual,
        lasting, ///< a payment, or the word of a publisher's host: on the disk before anybody hears of it
        login    ///< finds its player by itself and opens a session for him; lasting where it joins accounts
    };
    std::string_view name;
    Value (*answer)(Call&);
    Kind kind = usual;
};

// The calls, one list a feature. A new feature adds its list here and in Gateway.cpp.
std::span<const Api> playerCalls();
std::span<const Api> machineCalls();
std::span<const Api> classicCalls();
std::span<const Api> bonusCalls();
std::span<const Api> gambleCalls();
std::span<const Api> timedBonusCalls();
std::span<const Api> lobbyCalls();
std::span<const Api> friendCalls();
std::span<const Api> giftCalls();
std::span<const Api> profileCalls();
std::span<const Api> operatorCalls();
std::span<const Api> storeCalls();
std::span<const Api> freePlayCalls();
std::span<const Api> replayCalls();
std::span<const Api> tournamentCalls();
std::span<const Api> hostCalls();

} // namespace zumo::server
