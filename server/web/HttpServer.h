#pragma once

#include "server/core/Gateway.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

namespace zumo::server {

/// Answers HTTP: start-up parameters, remote calls, the client's log, downloads, and the wishes of tests.
class HttpServer {
public:
    using Request = boost::beast::http::request<boost::beast::http::string_body>;
    struct Reply {
        std::string body{};
        int status = 200;
        Value staged{};
        Value told{}; ///< to the log, where that can do with more than the status
    };

    /// `orders` takes what tests post to /test/next.
    HttpServer(boost::asio::io_context& loop, Services& services, Gateway& gateway, StagedAnswers& staged,
               std::function<void(const Value&)> orders);

    std::uint16_t port() const { return _acceptor.local_endpoint().port(); }

private:
    static constexpr int mostConnections = 200; // below what a process may hold open
    bool makeRoom();
    boost::asio::awaitable<void> serve(boost::asio::ip::tcp::socket socket);
    boost::asio::awaitable<void> converse(boost::beast::tcp_stream& stream);

    Reply answer(const Request& request);
    Reply answerRemoteCalls(const Request& request);
    Reply answerTest(std::string_view path, const std::string& body);
    Reply openPage(std::string_view path, const Value& fields);
    Reply sendFile(std::string_view address);

    boost::asio::ip::tcp::acceptor _acceptor;
    Services& _services;
    Gateway& _gateway;
    StagedAnswers& _staged;
    std::function<void(const Value&)> _orders;
    int _connections = 0;
    std::vector<boost::beast::tcp_stream*> _idle; ///< those who wait for a request, the longest first
};

} // namespace zumo::server
