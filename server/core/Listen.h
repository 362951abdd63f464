#pragma once

#include "server/core/Say.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>

#include <fmt/format.h>

#include <random>

namespace zumo::server {

/// Waits for connections from this machine; 0 takes any free port. That is none of those which the system gives to
/// connections: a server that starts again wants its own back, and one of them may have got it meanwhile.
inline boost::asio::ip::tcp::acceptor listenOn(boost::asio::io_context& loop, std::uint16_t port) {
    constexpr int first = 20000, last = 32767, tries = 100;
    std::random_device dice;
    for (int left = port == 0 ? tries : 1;; --left) {
        const auto one = port != 0 ? port : std::uniform_int_distribution<int>(first, last)(dice);
        try {
            return {loop, {boost::asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(one)}};
        } catch (const boost::system::system_error& e) {
            if (left <= 1) throw std::runtime_error(fmt::format("port {}: {}", one, e.code().message()));
        }
    }
}

/// Hands on every connection, until the acceptor closes. While `makeRoom()` says no, or the process is out of files,
/// they wait at the door.
template<class MakeRoom, class Serve>
boost::asio::awaitable<void> acceptAll(boost::asio::ip::tcp::acceptor& acceptor, MakeRoom makeRoom, Serve serve) {
    namespace asio = boost::asio;
    constexpr std::chrono::milliseconds pauseWhenFull(200);
    for (;;) {
        boost::system::error_code error;
        if (makeRoom()) {
            auto line = co_await acceptor.async_accept(asio::redirect_error(asio::use_awaitable, error));
            if (error == asio::error::operation_aborted) co_return;
            if (!error) {
                line.set_option(asio::ip::tcp::no_delay(true), error);
                try {
                    serve(std::move(line));
                    continue;
                } catch (const std::exception& e) {
                    say(e.what()); // the next one may have more luck
                }
            }
        }
        asio::steady_timer pause(acceptor.get_executor(), pauseWhenFull);
        co_await pause.async_wait(asio::redirect_error(asio::use_awaitable, error));
    }
}

} // namespace zumo::server
