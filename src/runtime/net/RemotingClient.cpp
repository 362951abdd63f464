/*
 * Wraps a method call in a packet of its own for an HTTP post, and sorts whatever comes back, from
 * a refused address to an unreadable body, into exactly one kind of outcome.
 */
#include "runtime/net/RemotingClient.h"

#include "runtime/net/Amf.h"

namespace zumo {

HttpRequest RemotingClient::request(const std::string& method, const Value& arguments) {
    // The first call gets "/1", the second "/2".
    auto place = fmt::format("/{}", ++_calls);
    auto packet = amf::writePacket({amf::Version::three, {}, {{method, place, arguments}}});
    return {.url = _gateway,
            .headers = {{"Content-Type", "application/x-amf"}},
            .body = std::string(packet.begin(), packet.end()),
            .post = true,
            .timeout = longestCall,
            .patience = longestRestart};
}

RemotingOutcome RemotingClient::read(const HttpResponse& response) {
    using Kind = RemotingOutcome::Kind;
    // The order matters: `ok` is also false when no answer came, and such a case would be reported
    // as a status of 0.
    if (response.problem == HttpResponse::Problem::refused) return {Kind::security, {}, response.error};
    if (response.problem != HttpResponse::Problem::none) return {Kind::io, {}, response.error};
    if (!response.ok()) return {Kind::status, {}, fmt::format("the server answered with status {}", response.status)};
    try {
        // Each call is a packet of its own, so whatever comes back answers it.
        for (auto& message : amf::readPacket(bytesOf(response.body)).messages) {
            // The first message with a known ending decides; others are passed over.
            if (message.target.ends_with("/onResult")) return {Kind::result, message.body, {}};
            if (message.target.ends_with("/onStatus")) return {Kind::fault, message.body, "the remote method failed"};
        }
    } catch (const DataError& e) {
        // A success status with a body that is no packet, such as a web page, ends here.
        return {Kind::status, {}, e.what()};
    }
    return {Kind::status, {}, "the packet holds no answer"};
}

} // namespace zumo
