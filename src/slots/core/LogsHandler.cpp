/*
 * Copies log entries out of the logging call, passes them to an event channel and posts the grave
 * ones to a server as form fields. An entry goes from the sink through the loop to take(), which
 * dispatches it and then decides whether send() gets it. The handler must be made on the thread
 * whose loop is to do this work.
 */
#include "slots/core/LogsHandler.h"

#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"
#include "slots/core/ApplicationEvent.h"

namespace zumo {

namespace {
constexpr std::uint64_t repeatAfter = 5000; ///< milliseconds
constexpr std::string_view ownName = "LogsHandler";
} // namespace

LogsHandler::LogsHandler(Ref<HttpClient> http) : _http(std::move(http)) {
    // Any thread may log. What follows happens on the loop's, and never inside the call that logged.
    _sink = log::addSink([this, self = std::weak_ptr(_self), &loop = Loop::current()](const log::Entry& entry) {
        if (_telling || entry.source == ownName) return;
        Entry copy{entry.level, std::string(entry.source), std::string(entry.text), entry.uncaught};
        // The handler may be gone before this runs; the weak pointer is then empty and the entry
        // is dropped.
        loop.post([self, copy = std::move(copy)] {
            if (auto handler = self.lock()) (*handler)->take(copy);
        });
    });
}

LogsHandler::~LogsHandler() { log::removeSink(_sink); }

void LogsHandler::take(const Entry& entry) {
    // Whoever hears it may log as well: that must not go round in circles.
    _telling = true;
    if (auto context = _context.lock()) {
        context->dispatch<LoggingEvent>(LoggingEvent::SEND_LOGS_TO_SERVER, entry.level, entry.text);
        if (entry.uncaught) context->dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::UNCAUGHT_ERROR);
    }
    _telling = false;
    // Graver levels have smaller numbers.
    if (entry.level <= errorLevel && !serverLogUrl.empty()) send(entry);
}

void LogsHandler::send(const Entry& entry) {
    auto message =
        toJson(Value::record({{"className", entry.source}, {"first", entry.text}, {"second", Value(nullptr)}}));
    auto now = Loop::current().realClock().milliseconds();
    // A message sent at 1000 is dropped at 5999 and goes out again at 6000. Dropped repeats do not
    // prolong the wait, since emplace keeps the old time.
    std::erase_if(_sent, [&](auto& sent) { return now - sent.second >= repeatAfter; });
    if (!_sent.emplace(md5Hex(message), now).second) return;

    HttpRequest::Fields fields{{"device", device}};
    if (!userId.empty()) fields.emplace_back("user_id", userId);
    // The digest is taken over the key followed by the very text sent as "message", so both must
    // use the same string.
    fields.insert(fields.end(), {{"build", build},
                                 {"build_minor", buildMinor},
                                 {"resolution", resolution},
                                 {"log_level", std::to_string(static_cast<int>(entry.level))},
                                 {"locale", locale},
                                 {"device_version", deviceVersion},
                                 {"message", message},
                                 {"messageEncrypt", md5Hex(messageKey + message)}});
    _http->send(HttpRequest::form(serverLogUrl, fields), this, [](HttpResponse& response) {
        if (!response.ok()) log::warn(ownName, "error logging to server: {}", response.error);
    });
}

} // namespace zumo
