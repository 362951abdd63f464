#pragma once

#include "runtime/core/Log.h"
#include "runtime/net/HttpClient.h"
#include "slots/core/GameEvent.h"

#include <atomic>

namespace zumo {

/// Something was logged; for the analytics.
class LoggingEvent final : public GameEvent {
public:
    static constexpr EventType SEND_LOGS_TO_SERVER{"LoggingEvent.sendLogsToServer"};

    LoggingEvent(EventType type, log::Level level, std::string message)
        : GameEvent(type), level(level), message(std::move(message)) {}
    const log::Level level;
    const std::string message;
};

/// Tells the game's makers what goes wrong on players' devices: takes part in the log and sends the grave entries to
/// the client-log address. The same message goes out once in five seconds at most, so that an error in every frame
/// costs no request in every frame. One for the whole process.
class LogsHandler final : public Object {
public:
    explicit LogsHandler(Ref<HttpClient> http);
    ~LogsHandler() override;

    std::string serverLogUrl;                  ///< nothing is sent without one
    log::Level errorLevel = log::Level::error; ///< this and the graver ones are sent
    std::string messageKey;                    ///< shared with the server, which knows by it that a client is speaking

    // Said with every message
    std::string device = "ipad";
    std::string deviceVersion;
    std::string build;
    std::string buildMinor;
    std::string resolution;
    std::string locale = "EN";
    std::string userId;

    /// Entries of every level are told to this channel, too, as a LoggingEvent; uncaught errors also as
    /// NativeInterruptsEvent::UNCAUGHT_ERROR.
    void speakTo(EventDispatcher& context) { _context = Weak<EventDispatcher>(&context); }

private:
    struct Entry {
        log::Level level;
        std::string source;
        std::string text;
        bool uncaught;
    };
    void take(const Entry& entry);
    void send(const Entry& entry);

    Ref<HttpClient> _http;
    Weak<EventDispatcher> _context;
    std::map<std::string, std::uint64_t> _sent; ///< digests of messages, and when they went out
    std::shared_ptr<LogsHandler*> _self = std::make_shared<LogsHandler*>(this);
    int _sink;
    std::atomic<bool> _telling = false;
};

} // namespace zumo
