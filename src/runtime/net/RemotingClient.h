#pragma once

#include "runtime/net/HttpClient.h"

namespace zumo {

/// How a remote call ended. Every call ends once and in one way.
struct RemotingOutcome {
    enum class Kind {
        result,   ///< `value` is what the method returned
        fault,    ///< the method failed; `value` is the server's record of it
        status,   ///< something answered, but not with an answer to this call
        io,       ///< no answer came
        security, ///< the gateway's address is not one that may be called
    };
    Kind kind;
    Value value{};
    std::string text{}; ///< what went wrong
};

/// Calls methods of a server by name, in the Action Message Format over HTTP.
class RemotingClient final : public Object {
public:
    /// The server may take long over an answer that its caller no longer waits for.
    static constexpr double longestCall = 60;
    /// A server that starts anew is back within this time, and nobody has to hear of it.
    static constexpr double longestRestart = 5;

    using Done = std::function<void(RemotingOutcome&)>;

    explicit RemotingClient(std::string gateway = {}) : _gateway(std::move(gateway)) {}

    void connectTo(std::string gateway) { _gateway = std::move(gateway); }

    /// Throws a DataError when an argument cannot be written; then nothing was sent.
    template<class Owner>
    void call(const std::string& method, Value arguments, Owner* owner, Done done) {
        _http->send(request(method, arguments), owner, [done = std::move(done)](HttpResponse& response) {
            auto outcome = read(response);
            done(outcome);
        });
    }
    /// Ends what is under way. None of it reports an outcome any more.
    void close() { _http->cancelAll(); }

private:
    HttpRequest request(const std::string& method, const Value& arguments);
    static RemotingOutcome read(const HttpResponse& response);

    std::string _gateway;
    int _calls = 0;
    Ref<HttpClient> _http = make<HttpClient>();
};

} // namespace zumo
