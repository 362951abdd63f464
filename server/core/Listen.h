#pragma once

#include <boost/asio/ip/tcp.hpp>

#include <fmt/format.h>

namespace zumo::server {

/// Waits for connections from this machine; 0 takes any free port.
inline boost::asio::ip::tcp::acceptor listenOn(boost::asio::io_context& loop, std::uint16_t port) {
    try {
        return {loop, {boost::asio::ip::address_v4::loopback(), port}};
    } catch (const boost::system::system_error& e) {
        throw std::runtime_error(fmt::format("port {}: {}", port, e.code().message()));
    }
}

} // namespace zumo::server
