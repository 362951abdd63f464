#pragma once

#include "runtime/core/Loop.h"
#include "runtime/core/Value.h"

namespace zumo {

/// Letters, digits and "-._~" stay; everything else becomes %XX. For values in addresses and forms.
std::string percentEncoded(std::string_view text);

/// Whether this is a whole address that begins with http or https.
bool isWebAddress(const std::string& url);

struct HttpRequest {
    using Fields = std::vector<std::pair<std::string, std::string>>;

    std::string url; ///< http or https only
    Fields headers{};
    std::string body{};
    bool post = false;
    /// Seconds from its start to the last byte of the answer. Where somebody hears of its progress, they begin anew
    /// with each twentieth: a large file may take its time on a slow line, as long as it comes.
    double timeout = 15;
    /// For so many seconds a server that takes no connection is tried again. Nothing was sent then, so nothing is done
    /// twice.
    double patience = 0;
    std::size_t largest = 64 << 20; ///< bytes of the answer; more is an error

    static HttpRequest get(std::string url, Fields query = {});
    static HttpRequest form(std::string url, const Fields& fields);
    static HttpRequest json(std::string url, const Value& content, std::string contentType = "application/json");
};

struct HttpResponse {
    enum class Problem {
        none,
        refused,   ///< the address is not one to go to
        unreached, ///< no server took the connection: nothing was sent
        failed,
        timedOut
    };

    int status = 0; ///< 0 when no answer came
    std::string body{};
    std::string contentType{};
    Problem problem = Problem::none;
    std::string error{};

    /// Answered, and with what was asked for.
    bool ok() const { return problem == Problem::none && status >= 200 && status < 300; }
};

/// Sends requests and brings the answers back on the loop's thread, never inside the call that sent them.
///
/// At most ten transfers run at once, the others wait in order. Each client has a queue of its own, so a spin need not
/// stand in line behind pictures.
class HttpClient final : public Object {
public:
    static constexpr std::size_t mostAtOnce = 10;

    HttpClient();
    ~HttpClient() override;

    using Done = std::function<void(HttpResponse&)>;
    using Progress = std::function<void(double part)>;
    /// Calls `done` exactly once, unless the owner has gone or the request is cancelled. The returned number cancels.
    /// `progress` hears before that how much of the answer has come, from 0 to 1, when its length is known.
    template<class Owner>
    int send(HttpRequest request, Owner* owner, Done done, Progress progress = {}) {
        return enqueue(std::move(request), Weak<Object>(owner), std::move(done), std::move(progress));
    }
    void cancel(int id);
    void cancelAll();

    /// While paused no waiting request starts; those under way go on.
    void pause(bool paused);
    bool paused() const { return _paused; }

    std::size_t running() const { return _running; }
    std::size_t waiting() const { return _requests.size() - _running; }

private:
    struct Pending;
    class Transfers;
    int enqueue(HttpRequest request, Weak<Object> owner, Done done, Progress progress);
    void startNext();
    /// Its seconds begin now.
    void limit(Pending& pending);
    bool tryAgain(Pending& pending);
    void drop(int id);
    void report(int id, double part);
    void finish(int id, HttpResponse response);

    std::vector<std::unique_ptr<Pending>> _requests; ///< in the order in which they were sent
    std::size_t _running = 0;
    int _lastId = 0;
    bool _paused = false;
    std::shared_ptr<HttpClient*> _self = std::make_shared<HttpClient*>(this);
    std::unique_ptr<Transfers> _transfers;
};

} // namespace zumo
