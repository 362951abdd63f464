/*
 * Gives tests a TCP server on the loopback address and an HTTP server built on it. The constructor
 * binds and listens, then one thread accepts connections and starts another for each, which runs
 * the handler and closes the socket. The sockets in use are listed under a mutex, so that the
 * destructor can wake handlers that wait in a read. The HTTP server is such a handler: it gathers
 * one request, sends one answer and returns, which ends the connection.
 */
#pragma once

#include "runtime/net/Bytes.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <mutex>
#include <stdexcept>
#include <thread>

namespace zumo {

/// A server of a test's own on this machine. Each connection is handled on a thread; it closes when the handler
/// returns.
class LocalServer {
public:
    // Borrows its socket: the thread that runs the handler closes it once the handler returns.
    class Connection {
    public:
        explicit Connection(int socket) : _socket(socket) {}
        /// What has arrived; empty when the other side has gone.
        std::string read() const {
            char buffer[65536];
            auto count = ::recv(_socket, buffer, sizeof buffer, 0);
            // recv gives 0 at the end and -1 on an error; both become empty text. One read may
            // bring a part of a message or several at once.
            return {buffer, static_cast<std::size_t>(std::max<ssize_t>(count, 0))};
        }
        void write(std::string_view text) const {
            while (!text.empty()) {
                // send may take less than it was given, so the rest goes round again. MSG_NOSIGNAL
                // makes writing to a closed connection an error, which drops the rest, and not a
                // signal that would end the test program.
                auto count = ::send(_socket, text.data(), text.size(), MSG_NOSIGNAL);
                if (count <= 0) return;
                text.remove_prefix(static_cast<std::size_t>(count));
            }
        }
        void write(ByteView bytes) const { write({reinterpret_cast<const char*>(bytes.data()), bytes.size()}); }

    private:
        int _socket;
    };
    using Handler = std::function<void(Connection&)>;

    /// Port 0: any that is free.
    explicit LocalServer(Handler handler, int port = 0) : _handler(std::move(handler)), _port(port) {
        _socket = boundTo(_port);
        if (listen(_socket, 64) != 0) throw std::runtime_error("the test's server can't listen");
        _thread = std::thread([this] { accept(); });
    }
    /// A socket at this port, which takes nobody's calls but keeps the port from other programs.
    static int boundTo(int& port) {
        // `port` is read and written: with 0 the system picks one, and getsockname brings back its
        // number. The caller has to close the socket.
        int socket = ::socket(AF_INET, SOCK_STREAM, 0), again = 1;
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(static_cast<std::uint16_t>(port));
        ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &again, sizeof again);
        socklen_t size = sizeof address;
        auto* plain = reinterpret_cast<sockaddr*>(&address);
        if (bind(socket, plain, size) != 0 || getsockname(socket, plain, &size) != 0)
            throw std::runtime_error("no port for the test's server");
        port = ntohs(address.sin_port);
        return socket;
    }
    ~LocalServer() {
        ::shutdown(_socket, SHUT_RDWR);
        // The shutdown makes the waiting accept fail and so ends its loop. After this join neither
        // _open nor _threads can grow, which the steps below rely on.
        _thread.join();
        {
            std::lock_guard lock(_mutex);
            for (int socket : _open) ::shutdown(socket, SHUT_RDWR);
        }
        for (auto& thread : _threads) thread.join();
        ::close(_socket);
    }

    int port() const { return _port; }
    std::string url(std::string_view path = "/") const { return fmt::format("http://127.0.0.1:{}{}", _port, path); }

private:
    void accept() {
        for (int socket; (socket = ::accept(_socket, nullptr, nullptr)) >= 0;) {
            std::lock_guard lock(_mutex);
            _open.push_back(socket);
            _threads.emplace_back([this, socket] {
                Connection connection(socket);
                _handler(connection);
                // Unlisted and closed under one lock; otherwise the destructor could shut down a
                // number that the system has already given to another socket.
                std::lock_guard lock(_mutex);
                std::erase(_open, socket);
                ::close(socket);
            });
        }
    }

    Handler _handler;
    int _socket;
    int _port = 0;
    std::mutex _mutex;
    std::vector<int> _open;
    std::vector<std::thread> _threads;
    std::thread _thread;
};

/// Answers each HTTP request with what `answer` makes of it: head and body in one text.
class LocalHttpServer {
public:
    using Answer = std::function<std::string(const std::string& request)>;

    explicit LocalHttpServer(Answer answer, int port = 0)
        : _server(
              [answer = std::move(answer)](LocalServer::Connection& connection) {
                  std::string request;
                  std::size_t head = 0;
                  auto isWhole = [&] {
                      head = request.find("\r\n\r\n");
                      if (head == request.npos) return false;
                      auto length = request.find("Content-Length: ");
                      // Without the header `length` is npos, which is not below `head`, so the
                      // body counts as 0. With `head` at 40 and a length of 5, the request is
                      // whole at 40 + 4 + 5 = 49 bytes.
                      auto body = length < head ? std::stoul(request.substr(length + 16)) : 0;
                      return request.size() >= head + 4 + body;
                  };
                  while (!isWhole()) {
                      auto more = connection.read();
                      if (more.empty()) return;
                      request += more;
                  }
                  connection.write(answer(request));
              },
              port) {}

    int port() const { return _server.port(); }
    std::string url(std::string_view path = "/") const { return _server.url(path); }

    static std::string response(std::string_view body, std::string_view status = "200 OK") {
        return fmt::format("HTTP/1.1 {}\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}", status, body.size(),
                           body);
    }

private:
    LocalServer _server;
};

} // namespace zumo
