/*
 * Sends AMF batches over one kept-open local HTTP connection and blocks until each is answered or
 * the line breaks. The helpers go through call to batch, which adds number, time, session and
 * player, and batch goes through send. The session of each answer goes into the next batch and a
 * login sets the player, so the login has to come before calls that need one. Tests also set
 * player, session, sequence and sentAt by hand to imitate a lost answer or another program.
 */
#pragma once

#include "runtime/net/Amf.h"

#include <utility>

#include <boost/asio/connect.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

namespace zumo::server {

/// A player's program reduced to its requests. Each waits for its answer.
class Client {
public:
    explicit Client(std::uint16_t port) : _port(port) {}

    // Only closes the old line; the next send connects to the new port. Player, session and
    // sequence stay, so a restarted server meets the same client.
    void connectTo(std::uint16_t port) {
        _socket.close();
        _port = port;
    }

    struct Answer {
        int status = 0; ///< 0 when the server hung up
        std::string body;
    };
    Answer send(std::string_view path, std::string body = {}) {
        namespace http = boost::beast::http;
        boost::system::error_code error;
        // A connect that fails leaves the socket open, which is why each error below closes it:
        // otherwise is_open would keep the next send from connecting again.
        if (!_socket.is_open()) _socket.connect({boost::asio::ip::address_v4::loopback(), _port}, error);
        // An empty body makes it a GET. 11 is Beast's notation for HTTP/1.1, where a connection
        // stays open by default.
        http::request<http::string_body> request(body.empty() ? http::verb::get : http::verb::post, std::string(path),
                                                 11, std::move(body));
        request.prepare_payload();
        http::response<http::string_body> response;
        if (!error) http::write(_socket, request, error);
        if (!error) http::read(_socket, _buffer, response, error);
        if (error || !response.keep_alive()) _socket.close();
        return error ? Answer{} : Answer{static_cast<int>(response.result_int()), response.body()};
    }

    /// The batch's answer, or missing when none came. A resend leaves the number of the last batch.
    Value batch(const std::string& name, const Value& parameters, bool retry = false) {
        // A new batch moves the number by one and the time by ten. A resend keeps the number and
        // sends the time plus one without storing it: after 1010 comes 1011, and the next new
        // batch has 1020.
        if (!retry) ++sequence;
        auto meta = Value::record({{"api_seq", std::to_string(sequence)},
                                   {"ts", retry ? sentAt + 1 : sentAt += 10},
                                   {"session_hash", session},
                                   {"user_id", player.empty() ? Value(nullptr) : Value(player)},
                                   {"is_retry", retry ? 1 : 0}});
        amf::Packet packet;
        packet.messages.push_back(
            {"BatchService.action", "/1",
             Value::list(
                 {Value::record({{"meta", meta}, {"requests", Value::list({Value::list({name, parameters})})}})})});
        auto bytes = amf::writePacket(packet);
        auto answer = send("/slots/app/api/gateway.php?device=androidp", {bytes.begin(), bytes.end()});
        // Without a proper answer the session stays as it was, so the same batch can be sent
        // again.
        if (answer.status != 200) return {};
        Value result = amf::readPacket(bytesOf(answer.body)).messages.at(0).body;
        session = text(result["meta"]["session_hash"]);
        return result;
    }
    Value call(const std::string& name, const Value& parameters = Value::list(), bool retry = false) {
        return batch(name, parameters, retry)["response"][0];
    }

    Value login(const std::string& device) {
        sequence = 0;
        auto answer =
            call("User.login", Value::record({{"mode", "device"}, {"odid", device}, {"device_user_id", player}}));
        player = text(answer["user_id"]);
        return answer;
    }
    /// `guest` is the account that he wants to take along, if any.
    Value loginSocially(const std::string& uid, const std::string& token, const std::string& device = {},
                        const std::string& guest = {}, bool retry = false) {
        // From 0 the login becomes number 1. A resend has to carry that same number, so it must
        // follow the login directly, with no call in between.
        if (!retry) sequence = 0;
        auto answer = call("User.login",
                           Value::record({{"mode", "facebook"},
                                          {"facebook_user_id", uid},
                                          {"facebook_access_token", token},
                                          {"odid", device},
                                          {"link_user_id", guest}}),
                           retry);
        player = text(answer["user_id"]);
        return answer;
    }
    Value spin(std::string_view room, int bet, int lines, bool retry = false) {
        return call(
            "Game.machineSpin",
            Value::record({{"room_id", room}, {"bet_per_line", std::to_string(bet)}, {"lines", std::to_string(lines)}}),
            retry);
    }
    std::int64_t coins() { return whole(call("User.get")["userinfo"]["coins"]); }

    std::string player, session;
    int sequence = 0;
    double sentAt = 1000;

private:
    std::uint16_t _port;
    static inline boost::asio::io_context _loop; // one for all: each holds three of the 1024 files that a user may open
    boost::asio::ip::tcp::socket _socket{_loop};
    // A read may take in more than one answer needs, so the rest has to be kept for the next read.
    boost::beast::flat_buffer _buffer;
};

} // namespace zumo::server
