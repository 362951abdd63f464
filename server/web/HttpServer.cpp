/*
 * Serves HTTP with one coroutine for each connection. serve counts the connection, and converse
 * reads requests from it, has answer choose a reply by the path, and sends that back, late or not
 * at all if it is staged so. Pages get the request's fields as a record and give a Reply, which
 * answer notes in the journal. The coroutines share _connections and _idle without a lock, so the
 * loop has to run in one thread.
 */
#include "server/web/HttpServer.h"

#include "runtime/core/Digest.h"
#include "runtime/net/Amf.h"
#include "server/core/Bounds.h"
#include "server/core/Journal.h"
#include "server/core/Listen.h"
#include "server/core/Say.h"
#include "server/reports/Reports.h"
#include "server/startup/Startup.h"
#include "server/store/VideoReward.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>

#include <charconv>

namespace zumo::server {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp;
using boost::beast::error_code;

namespace {
constexpr std::size_t largestBody = 1 << 20;
constexpr std::size_t mostBatches = 4;
constexpr auto patience = std::chrono::minutes(2);
constexpr std::string_view downloads = "/content/", forTests = "/test/";

// Turns '+' into a space, in paths as well as in forms. A '%' without two hex digits after it
// stays as it is: "%41+b" becomes "A b", and "%4" remains "%4".
std::string decoded(std::string_view text) {
    std::string out;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(&text[i + 1], &text[i + 1] + 2, byte, 16).ptr == &text[i + 1] + 2) {
            out += static_cast<char>(byte);
            i += 2;
        } else {
            out += text[i] == '+' ? ' ' : text[i];
        }
    }
    return out;
}

// Splits first and decodes then, so that an encoded '&' or '=' stays part of its value. "a=1&b"
// gives a the text 1 and b an empty one; in "a=b=c" the value is "b=c".
Value readForm(std::string_view form) {
    auto fields = Value::record();
    while (!form.empty()) {
        auto field = form.substr(0, form.find('&'));
        form.remove_prefix(std::min(field.size() + 1, form.size()));
        auto equals = std::min(field.find('='), field.size());
        fields.set(decoded(field.substr(0, equals)), decoded(field.substr(std::min(equals + 1, field.size()))));
    }
    return fields;
}

/// What lies at an address, and does something with the fields of the request's form.
struct Page {
    std::string_view path;
    HttpServer::Reply (*answer)(Services&, const Value& fields);
};

HttpServer::Reply startup(Services& services, const Value& fields) {
    auto& speech = services.speech;
    auto parameters = speech.dressed(speech.answer("startup.php", startupParameters(services, fields)));
    return {.body = toJson(parameters), .told = parameters};
}
// The signature is the MD5 of key and message together. Without a key any log is taken.
HttpServer::Reply takeLog(Services& services, const Value& fields) {
    auto& key = services.options.logKey;
    const bool isSigned = text(fields["messageEncrypt"]) == md5Hex(key + text(fields["message"]));
    return {.status = key.empty() || isSigned ? 200 : 403};
}
HttpServer::Reply payVideo(Services& services, const Value& fields) {
    return {.status = creditVideo(services, fields) ? 200 : 403};
}
HttpServer::Reply takeEvent(Services& services, const Value& fields) {
    return {.status = services.reports.takeEvent(fields)};
}
HttpServer::Reply takeRecord(Services& services, const Value& fields) {
    return {.status = services.reports.takeRecord(fields)};
}
HttpServer::Reply nothing(Services&, const Value&) { return {}; }

constexpr Page pages[] = {{"/slots/app/api/startup.php", startup},
                          {"/slots/stage/api/startup.php", startup},
                          {"/slots/app/api/amf_log.php", takeLog},
                          {"/slots/app/api/video_reward.php", payVideo},
                          {"/slots/app/api/misc/check_legacy_device.php", nothing},
                          {"/ping", nothing},
                          {Reports::eventStore, takeEvent},
                          {Reports::collector, takeRecord}};
} // namespace

HttpServer::HttpServer(asio::io_context& loop, Services& services, Gateway& gateway, StagedAnswers& staged,
                       std::function<void(const Value&)> orders)
    : _acceptor(listenOn(loop, services.options.port)),
      _services(services),
      _gateway(gateway),
      _staged(staged),
      _orders(std::move(orders)) {
    // The coroutines run detached and keep this, so the server has to outlive their work in the
    // loop.
    auto take = [this, &loop](tcp::socket line) { asio::co_spawn(loop, serve(std::move(line)), asio::detached); };
    asio::co_spawn(loop,
                   acceptAll(
                       _acceptor, [this] { return makeRoom(); }, take),
                   asio::detached);
}

/// Whoever keeps his line without asking for anything has to give way.
bool HttpServer::makeRoom() {
    if (_connections < mostConnections) return true;
    // No line is just waiting for a request, and one that is being answered is not given up for a
    // newcomer.
    if (_idle.empty()) return false;
    // Closing ends the pending read with an error, on which converse returns and serve lowers the
    // count, a little later than this. The line leaves the list at once, so that the next newcomer
    // doesn't pick it again.
    _idle.front()->close();
    _idle.erase(_idle.begin());
    return true;
}

asio::awaitable<void> HttpServer::serve(tcp::socket socket) {
    boost::beast::tcp_stream stream(std::move(socket));
    ++_connections;
    // Errors are caught here, so that the count goes down after them as well.
    try {
        co_await converse(stream);
    } catch (const std::exception& e) {
        say(e.what());
    }
    --_connections;
}

asio::awaitable<void> HttpServer::converse(boost::beast::tcp_stream& stream) {
    // Lives as long as the connection: a read may take in the start of the next request, which the
    // next round needs.
    boost::beast::flat_buffer buffer;
    for (bool more = true; more;) {
        http::request_parser<http::string_body> parser;
        parser.body_limit(largestBody);
        error_code error;
        stream.expires_after(patience);
        // The line counts as idle until its request is complete. It leaves the list right after
        // the read, failed or not, since errors come back in a variable instead of an exception;
        // makeRoom thus doesn't close a line that is being answered.
        _idle.push_back(&stream);
        co_await http::async_read(stream, buffer, parser, asio::redirect_error(asio::use_awaitable, error));
        std::erase(_idle, &stream);
        Reply reply;
        if (error == http::error::body_limit) {
            reply = {"Too much at once", 413};
            _services.journal.write(_services.milliseconds(), "http", std::string(parser.get().target()), {},
                                    reply.body);
        } else if (error) {
            // Closed, timed out or not HTTP: there is nobody or nothing to answer.
            co_return;
        } else {
            reply = answer(parser.get());
        }
        if (auto delay = whole(reply.staged["delay"]); delay > 0) {
            asio::steady_timer timer(stream.get_executor(), std::chrono::milliseconds(delay));
            co_await timer.async_wait(asio::redirect_error(asio::use_awaitable, error));
        }
        // The request has been carried out by now; the client just doesn't hear of it.
        if (truthy(reply.staged["drop"])) co_return;

        // After a body that was too large its rest is still on the line and would be read as the
        // next request, so the conversation ends.
        more = !error && parser.get().keep_alive();
        http::response<http::string_body> response(static_cast<http::status>(reply.status), 11, std::move(reply.body));
        response.keep_alive(more);
        response.prepare_payload();
        stream.expires_after(patience);
        co_await http::async_write(stream, response, asio::redirect_error(asio::use_awaitable, error));
        if (error) co_return;
    }
    error_code gone;
    stream.socket().shutdown(tcp::socket::shutdown_send, gone);
    // Whoever is still sending reads its answer only if nothing of that is refused.
    std::vector<char> rest(1 << 16);
    // One limit for the whole of what is left, not five seconds for each read.
    stream.expires_after(std::chrono::seconds(5));
    while (!gone) co_await stream.async_read_some(asio::buffer(rest), asio::redirect_error(asio::use_awaitable, gone));
}

// The path is cut at '?' before it is decoded, so an encoded '?' stays in it. A DataError becomes
// a 400; other exceptions go on to serve and end the connection.
HttpServer::Reply HttpServer::answer(const Request& request) {
    const std::string_view target(request.target().data(), request.target().size());
    const auto pathEnd = std::min(target.find('?'), target.size());
    const auto path = decoded(target.substr(0, pathEnd));
    const auto name = path.substr(path.rfind('/') + 1);
    if (name == "gateway.php") return answerRemoteCalls(request);

    Reply reply;
    Value fields, staged;
    try {
        // Returns before anything is taken from _staged or noted in the journal, so a test's own
        // requests don't use up what is staged.
        if (_services.options.test && path.starts_with(forTests)) return answerTest(path, request.body());
        // Taken before the fields are read, and put on the reply after the catch: a refused
        // request is delayed or dropped as well.
        staged = _staged.take(name);
        fields = path == Reports::collector            ? parseJson(request.body(), "report")
                 : request.method() == http::verb::get ? readForm(target.substr(std::min(pathEnd + 1, target.size())))
                                                       : readForm(request.body());
        checkBounds(fields);
        reply = path.starts_with(downloads) ? sendFile(path.substr(downloads.size())) : openPage(path, fields);
    } catch (const DataError& e) {
        reply = {e.what(), 400};
    }
    reply.staged = staged;
    _services.journal.write(
        _services.milliseconds(), "http", name, fields,
        reply.told.isMissing() ? Value::record({{"status", reply.status}, {"bytes", reply.body.size()}}) : reply.told);
    return reply;
}

HttpServer::Reply HttpServer::openPage(std::string_view path, const Value& fields) {
    auto page = std::ranges::find(pages, path, &Page::path);
    return page == std::end(pages) ? Reply{"", 404} : page->answer(_services, fields);
}

HttpServer::Reply HttpServer::answerTest(std::string_view path, const std::string& body) {
    if (path == "/test/reports") return {toJson(_services.reports.latest())};
    if (path != "/test/next") return {"", 404};
    _orders(parseJson(body, "wish"));
    return {};
}

HttpServer::Reply HttpServer::answerRemoteCalls(const Request& request) {
    amf::Packet answer;
    Value staged;
    try {
        auto packet = amf::readPacket(bytesOf(request.body()));
        answer.version = packet.version;
        if (packet.messages.size() > mostBatches) throw DataError("too many batches at once");
        for (auto& message : packet.messages) {
            if (message.target != "BatchService.action") throw DataError("no such method: " + message.target);
            auto reply = _gateway.answer(message.body[0], "amf");
            staged = reply.staged;
            // AMF clients match answers by this name: a call with "/1" is answered to
            // "/1/onResult".
            answer.messages.push_back({message.response + "/onResult", "", reply.answer});
        }
    } catch (const DataError& e) {
        _services.journal.write(_services.milliseconds(), "amf", "", {}, e.what());
        return {e.what(), 400};
    }
    auto bytes = amf::writePacket(answer);
    return {std::string(bytes.begin(), bytes.end()), 200, staged};
}

// The address comes without its leading folder: "/content/a/b.png" asks for "a/b.png".
HttpServer::Reply HttpServer::sendFile(std::string_view address) {
    auto content = _services.content.download(address);
    return content ? Reply{std::move(*content)} : Reply{"", 404};
}

} // namespace zumo::server
