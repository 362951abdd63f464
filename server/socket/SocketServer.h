#pragma once

#include "runtime/net/SocketProtocol.h"
#include "server/core/Gateway.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/ip/tcp.hpp>

namespace zumo::server {

/// The socket server: who is online and in which room, remote calls by this road, and words to the players.
///
/// Only players who logged in through the gateway come in.
class SocketServer {
public:
    SocketServer(boost::asio::io_context& loop, Services& services, Gateway& gateway);
    ~SocketServer();

    /// The port, and the one to try when that fails.
    std::vector<std::uint16_t> ports() const;

    /// To every player who is online.
    void tellAll(std::string_view command, const Value& object);
    void tellAllAsAdministrator(const Value& message);
    void hangUp();

private:
    class Connection;
    using Acceptor = boost::asio::ip::tcp::acceptor;
    boost::asio::awaitable<void> accept(Acceptor& acceptor);
    boost::asio::awaitable<void> serve(std::shared_ptr<Connection> connection);

    void answer(Connection& connection, const socket::Message& message);
    void logIn(Connection& connection, const Value& request);
    void answerExtension(Connection& connection, const std::string& command, const Value& object);
    void joinRoom(Connection& connection, const Value& request);
    void answerRemoteCalls(Connection& connection, const Value& request);
    void leaveRoom(Connection& connection);

    Services& _services;
    Gateway& _gateway;
    std::vector<Acceptor> _acceptors;
    std::vector<Connection*> _connections;
    std::vector<std::string> _groups; ///< each has one room, whose id is its place here, from 1
};

} // namespace zumo::server
