#pragma once

#include "runtime/net/SocketProtocol.h"
#include "server/core/Gateway.h"
#include "server/socket/Messages.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/ip/tcp.hpp>

namespace zumo::server {

/// The socket server: lets players in who logged in through the gateway, keeps `Services::online`, and answers remote
/// calls by this road.
///
/// Nobody can fill it up: a line that does not log in soon, falls silent or does not listen is closed.
class SocketServer {
public:
    static constexpr int mostPlayers = 500, mostStrangers = 50; // below what a process may hold open

    SocketServer(boost::asio::io_context& loop, Services& services, Gateway& gateway, Messages& messages);
    ~SocketServer();

    /// The port, and the one to try when that fails.
    std::vector<std::uint16_t> ports() const;

    void tellAllAsAdministrator(const Value& message);
    void hangUp();
    /// To be called every second.
    void closeTheSilent();

private:
    class Connection;
    using Acceptor = boost::asio::ip::tcp::acceptor;
    boost::asio::awaitable<void> serve(std::shared_ptr<Connection> connection);
    void makeRoomForStrangers();
    /// Who has said nothing for longest gives way.
    void makeRoomForPlayer();

    void answer(Connection& connection, const socket::Message& message);
    void logIn(Connection& connection, const Value& request);
    void answerExtension(Connection& connection, const std::string& command, const Value& object);
    /// Tells whether he got in.
    bool enterRoom(Connection& connection, Reply& reply);
    void answerRemoteCalls(Connection& connection, const Value& request);
    void leaveRoom(Connection& connection);

    Services& _services;
    Gateway& _gateway;
    Messages& _messages;
    std::vector<Acceptor> _acceptors;
    std::vector<Connection*> _connections; ///< in the order of their arrival
};

} // namespace zumo::server
