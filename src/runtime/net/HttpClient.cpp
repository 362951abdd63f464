/*
 * Queues requests on the loop's thread and carries them out with curl on a second thread.
 * `enqueue` stores a `Pending`, `startNext` hands it to `Transfers` when a place is free, and
 * `Transfers::work` posts progress and results back to the loop, where `report` and `finish` look
 * the request up by its number. A number that is no longer in `_requests` is ignored, so a late
 * result, a timeout and a cancellation may cross without harm. The two threads share the orders
 * behind `_mutex` and the unchanging request.
 */
#include "runtime/net/HttpClient.h"

#include "runtime/core/Errand.h"
#include "runtime/core/Json.h"
#include "runtime/core/Log.h"

#include <curl/curl.h>

#include <deque>
#include <thread>

namespace zumo {

namespace {
// Bytes above 127 are in none of the ranges, whatever the locale, so each byte of a UTF-8 letter
// is encoded.
bool isPlain(char c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
           std::string_view("-._~").find(c) != std::string_view::npos;
}

// The fields a = "1 2" and b = "x&y" become "a=1%202&b=x%26y". Order and duplicates are kept.
std::string joined(const HttpRequest::Fields& fields) {
    std::string text;
    for (auto& [name, value] : fields)
        text += fmt::format("{}{}={}", text.empty() ? "" : "&", percentEncoded(name), percentEncoded(value));
    return text;
}

struct Address {
    std::string url;
    bool isOnThisMachine = false;
};
/// Nothing for an address that is none, or that leads elsewhere than to a web server.
std::optional<Address> checked(const std::string& url) {
    std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
    // Without a scheme the address does not parse, as none is guessed. Characters such as spaces
    // are encoded instead of refused.
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), CURLU_URLENCODE) != CURLUE_OK) return {};
    auto part = [&](CURLUPart which) {
        char* text = nullptr;
        // A part that the address lacks reads as empty text, so a missing scheme or host fails the
        // comparisons below.
        if (curl_url_get(parts.get(), which, &text, 0) != CURLUE_OK) return std::string();
        std::string copy(text);
        curl_free(text);
        return copy;
    };
    if (auto scheme = part(CURLUPART_SCHEME); scheme != "http" && scheme != "https") return {};
    auto host = part(CURLUPART_HOST);
    return Address{part(CURLUPART_URL), host == "localhost" || host == "[::1]" || host.starts_with("127.")};
}
} // namespace

std::string percentEncoded(std::string_view text) {
    std::string out;
    for (char c : text) {
        // The letter "ä" is C3 A4 in UTF-8 and becomes "%C3%A4". Without the cast to unsigned, a
        // byte like C3 could be formatted as a negative number.
        if (isPlain(c))
            out += c;
        else
            out += fmt::format("%{:02X}", static_cast<unsigned char>(c));
    }
    return out;
}

bool isWebAddress(const std::string& url) { return checked(url).has_value(); }

HttpRequest HttpRequest::get(std::string url, Fields query) {
    if (!query.empty()) {
        // An address that has a query already is continued: "/a?x=1" with y = 2 becomes
        // "/a?x=1&y=2".
        url += url.find('?') == url.npos ? '?' : '&';
        url += joined(query);
    }
    return {.url = std::move(url)};
}
HttpRequest HttpRequest::form(std::string url, const Fields& fields) {
    return {.url = std::move(url),
            .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
            .body = joined(fields),
            .post = true};
}
HttpRequest HttpRequest::json(std::string url, const Value& content, std::string contentType) {
    return {.url = std::move(url),
            .headers = {{"Content-Type", std::move(contentType)}},
            .body = toJson(content),
            .post = true};
}

// One request from `enqueue` until `finish` or `drop` takes it out. `patience` is what remains of
// the request's own, which is constant and cannot count down. `timeout` and `errand` are set once
// it runs.
struct HttpClient::Pending {
    int id;
    Weak<Object> owner;
    std::shared_ptr<const HttpRequest> request; ///< shared with the thread that sends it
    Done done;
    Progress progress;
    double patience;
    bool running = false;
    Ref<Timer> timeout{};
    std::shared_ptr<const Errand> errand{};
};

/// The thread on which bytes come and go. It knows requests by their number only.
class HttpClient::Transfers {
public:
    Transfers(Loop& loop, std::shared_ptr<HttpClient*> client) : _loop(loop), _client(std::move(client)) {
        // Runs once in the program, however many clients there are. Its result is kept, so after a
        // failure each further client throws too, before a thread exists.
        static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
        if (ready != CURLE_OK) throw std::runtime_error(curl_easy_strerror(ready));
        _multi = curl_multi_init();
        _thread = std::thread([this] { work(); });
    }
    // The thread has to be gone before the handles are freed, since it uses them without a lock.
    // The transfers go before the multi handle to which they belonged.
    ~Transfers() {
        tell([this] { _ending = true; });
        _thread.join();
        _running.clear();
        curl_multi_cleanup(_multi);
    }

    void start(int id, std::shared_ptr<const HttpRequest> request, const Address& address) {
        auto transfer = std::make_unique<Transfer>(id, std::move(request), address);
        // Called on the transfer thread, so it only posts. Whether the client still exists is
        // asked on the loop's thread, where it is also destroyed.
        transfer->report = [this, id](int percent) {
            _loop.post([client = _client, id, percent] {
                if (*client) (*client)->report(id, percent / 100.0);
            });
        };
        tell([&] { _toStart.push_back(std::move(transfer)); });
    }
    void cancel(int id) {
        tell([&] { _toCancel.push_back(id); });
    }

private:
    struct Transfer {
        Transfer(int id, std::shared_ptr<const HttpRequest> what, const Address& address)
            : id(id), shared(std::move(what)) {
            auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
            set(CURLOPT_URL, address.url.c_str());
            set(CURLOPT_PROTOCOLS_STR, "http,https");
            set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
            set(CURLOPT_FOLLOWLOCATION, 1L);
            set(CURLOPT_MAXREDIRS, 5L);
            set(CURLOPT_CONNECTTIMEOUT, 15L); // a large file may take its time, a server that is gone may not
            set(CURLOPT_NOSIGNAL, 1L);
            set(CURLOPT_QUICK_EXIT, 1L); // a name that is still looked up must not hold up the end of the program
            set(CURLOPT_ACCEPT_ENCODING, "");
            set(CURLOPT_USERAGENT, "SlotsZumo");
            if (address.isOnThisMachine) set(CURLOPT_PROXY, "");
            // Curl does not copy the body. It stays in place because `shared` holds the request as
            // long as the transfer lives.
            if (request.post) {
                set(CURLOPT_POST, 1L);
                set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
                set(CURLOPT_POSTFIELDS, request.body.data());
            }
            // A name without a value removes the header that curl would add to larger posts by
            // itself, and with it the wait for the server's consent.
            headers = curl_slist_append(headers, "Expect:");
            for (auto& [name, value] : request.headers) {
                // A line break would let a value add headers of its own.
                if ((name + value).find_first_of("\r\n") != std::string::npos) continue;
                // Curl copies the line, so the temporary text may go.
                headers = curl_slist_append(headers, fmt::format("{}: {}", name, value).c_str());
            }
            set(CURLOPT_HTTPHEADER, headers);
            set(CURLOPT_PRIVATE, this);
            set(CURLOPT_WRITEDATA, this);
            set(CURLOPT_WRITEFUNCTION, &Transfer::receive);
            set(CURLOPT_NOPROGRESS, 0L);
            set(CURLOPT_XFERINFODATA, this);
            set(CURLOPT_XFERINFOFUNCTION, &Transfer::onProgress);
        }
        // The handle refers to the list of headers, so it goes first. By now it must have been
        // taken out of the multi handle.
        ~Transfer() {
            curl_easy_cleanup(easy);
            curl_slist_free_all(headers);
        }
        // Taking fewer bytes than were offered makes curl break off with an error. With a limit of
        // 10 bytes and 8 in the body, a piece of 3 is refused whole. The limit counts unpacked
        // bytes, as they stand in the body.
        static std::size_t receive(char* data, std::size_t, std::size_t count, void* transfer) {
            auto& self = *static_cast<Transfer*>(transfer);
            self.tooLarge = self.response.body.size() + count > self.request.largest;
            if (self.tooLarge) return 0;
            self.response.body.append(data, count);
            curl_off_t length = 0, come = 0;
            curl_easy_getinfo(self.easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
            curl_easy_getinfo(self.easy, CURLINFO_SIZE_DOWNLOAD_T, &come);
            self.measure(length, come);
            return count;
        }
        /// Comes behind several pieces. Some versions of the library count the last of them only then.
        static int onProgress(void* transfer, curl_off_t length, curl_off_t come, curl_off_t, curl_off_t) {
            static_cast<Transfer*>(transfer)->measure(length, come);
            // Zero lets the transfer go on; another value could end it.
            return 0;
        }
        /// Goes by what comes over the line: a packed answer grows when it is unpacked.
        void measure(curl_off_t length, curl_off_t come) {
            if (length <= 0 || response.body.empty()) return; // nothing yet, or only the words of a redirect
            // 90 of 400 bytes are 22 percent.
            const int now = static_cast<int>(std::min<curl_off_t>(100, come * 100 / length));
            // Only steps of five points or more are told, which makes twenty reports at most.
            // After 20, 22 is passed over and 25 is told; after 97 nothing more comes, so a
            // listener must not wait for 100.
            if (now < percent + 5) return;
            percent = now;
            report(now);
        }
        // Fills `response` for `finish`. An answer such as 404 is a success for curl and keeps its
        // status and body; a transfer that failed loses its partial body and leaves the status at
        // 0.
        void complete(CURLcode result) {
            long status = 0;
            char* type = nullptr;
            curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
            curl_easy_getinfo(easy, CURLINFO_CONTENT_TYPE, &type);
            // The text belongs to the handle, so it is copied before `drop` frees it. It is null
            // when the server named no type.
            if (type) response.contentType = type;
            if (result == CURLE_OK) {
                response.status = static_cast<int>(status);
                return;
            }
            response.body.clear();
            // A redirect, or a connection that broke, may have carried the request to a server before.
            long sent = 0;
            curl_easy_getinfo(easy, CURLINFO_REQUEST_SIZE, &sent);
            // `finish` sends again only what is `unreached`. When a first server redirects to a
            // second that takes no connection, curl reports the same error, but bytes were sent,
            // and so it counts as `failed`.
            bool isUnreached = result == CURLE_COULDNT_CONNECT || result == CURLE_COULDNT_RESOLVE_HOST;
            response.problem =
                isUnreached && sent == 0 ? HttpResponse::Problem::unreached : HttpResponse::Problem::failed;
            response.error = tooLarge ? fmt::format("the answer is larger than {} bytes", request.largest)
                                      : curl_easy_strerror(result);
        }

        int id;
        std::shared_ptr<const HttpRequest> shared;
        // Must stand behind `shared`, as members are initialised in the order of their
        // declaration.
        const HttpRequest& request = *shared;
        HttpResponse response{};
        std::function<void(int percent)> report{};
        int percent = 0;
        bool tooLarge = false;
        CURL* easy = curl_easy_init();
        curl_slist* headers = nullptr;
    };

    // Makes a change to the orders under the lock and then wakes the thread, which may be waiting
    // in `curl_multi_poll` and would otherwise notice only after up to a second. The change runs
    // before this returns, so it may refer to the caller's variables.
    template<class Change>
    void tell(Change change) {
        {
            std::lock_guard lock(_mutex);
            change();
        }
        curl_multi_wakeup(_multi);
    }

    /// False at the end.
    bool takeOrders() {
        std::lock_guard lock(_mutex);
        if (_ending) return false;
        // Starts come before cancellations. A request that was sent and cancelled between two
        // rounds is in both lists; the other way round, its cancellation would find nothing and
        // the transfer would run on.
        for (auto& transfer : _toStart) {
            curl_multi_add_handle(_multi, transfer->easy);
            _running.push_back(std::move(transfer));
        }
        _toStart.clear();
        for (int id : _toCancel) drop(id);
        _toCancel.clear();
        return true;
    }
    void drop(int id) {
        auto found = std::ranges::find(_running, id, [](auto& transfer) { return transfer->id; });
        // It may have completed before the order to cancel arrived.
        if (found == _running.end()) return;
        curl_multi_remove_handle(_multi, (*found)->easy);
        _running.erase(found);
    }

    // Each round takes new orders, moves bytes, hands over what is complete and then sleeps until
    // something happens. Except for the wake-up, the multi handle is used on this thread alone
    // while it runs.
    void work() {
        while (takeOrders()) {
            int running = 0;
            curl_multi_perform(_multi, &running);
            int left = 0;
            while (auto* message = curl_multi_info_read(_multi, &left)) {
                if (message->msg != CURLMSG_DONE) continue;
                Transfer* transfer = nullptr;
                // Copied now, because the message is no longer valid once `drop` has removed the
                // handle.
                auto result = message->data.result;
                curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
                transfer->complete(result);
                // The number and the response move into the posted call, as the transfer itself is
                // destroyed just below.
                _loop.post([client = _client, id = transfer->id, response = std::move(transfer->response)]() mutable {
                    if (*client) (*client)->finish(id, std::move(response));
                });
                drop(transfer->id);
            }
            // Returns early when a connection is ready or `tell` wakes it.
            curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
        }
        // The destructor frees these transfers after the join, and by then they must not hang on
        // the multi handle.
        for (auto& transfer : _running) curl_multi_remove_handle(_multi, transfer->easy);
    }

    Loop& _loop;
    // Points to the client's own pointer, which becomes null when the client goes. Calls that are
    // still posted hold it too and find out that way.
    std::shared_ptr<HttpClient*> _client;
    CURLM* _multi = nullptr;
    std::vector<std::unique_ptr<Transfer>> _running; ///< the thread's own

    // Guards the two lists of orders and `_ending`.
    std::mutex _mutex;
    std::vector<std::unique_ptr<Transfer>> _toStart;
    std::vector<int> _toCancel;
    bool _ending = false;
    std::thread _thread;
};

HttpClient::HttpClient() : _transfers(std::make_unique<Transfers>(Loop::current(), _self)) {}
// Cleared first, so that calls already posted to the loop do nothing. After that the members go,
// and `_transfers` joins its thread.
HttpClient::~HttpClient() { *_self = nullptr; }

int HttpClient::enqueue(HttpRequest request, Weak<Object> owner, Done done, Progress progress) {
    int id = ++_lastId;
    // Read before the request is moved away.
    double patience = request.patience;
    auto shared = std::make_shared<const HttpRequest>(std::move(request));
    _requests.push_back(std::make_unique<Pending>(
        Pending{id, std::move(owner), std::move(shared), std::move(done), std::move(progress), patience}));
    startNext();
    return id;
}

// Clears out requests without an owner, running ones included, then fills free places in the order
// of sending. It has to be called whenever a place may have become free. The first loop runs
// backwards because `drop` erases from the list.
void HttpClient::startNext() {
    // Whoever asked may have gone since; a place is not held for nobody.
    for (std::size_t i = _requests.size(); i-- > 0;)
        if (!_requests[i]->owner) drop(_requests[i]->id);

    for (auto& pending : _requests) {
        if (_paused || _running >= mostAtOnce) return;
        if (pending->running) continue;
        pending->running = true;
        pending->errand = Errand::begin();
        // The place is held until `finish` or `drop` gives it back, also during the pauses between
        // attempts.
        ++_running;
        int id = pending->id;
        if (auto address = checked(pending->request->url)) {
            limit(*pending);
            _transfers->start(id, pending->request, *address);
        } else {
            // Put off, so that `done` is not called inside `send` and the list does not change
            // under this loop. A cancellation until then takes effect, as `finish` no longer finds
            // the number.
            Loop::current().later(this, [this, id, url = pending->request->url] {
                finish(id, {.problem = HttpResponse::Problem::refused,
                            .error = fmt::format("not a web address: \"{}\"", url)});
            });
        }
    }
}

// Replaces the running timer by one with the full time. `startNext` calls it at the start and
// `report` with each progress that is heard; `tryAgain` does not, so all attempts share one
// timeout.
void HttpClient::limit(Pending& pending) {
    if (pending.timeout) pending.timeout->cancel();
    const double seconds = pending.request->timeout;
    pending.timeout = Loop::current().realClock().after(seconds, this, [this, id = pending.id, seconds] {
        // The transfer is called off first. If its result is already on the way to the loop,
        // `finish` will not find the number.
        _transfers->cancel(id);
        finish(id, {.problem = HttpResponse::Problem::timedOut,
                    .error = fmt::format("no answer within {} seconds", seconds)});
    });
}

// Books one more attempt, or returns false when the patience is used up. A patience of 0.5 goes to
// 0.3, 0.1 and -0.1, which allows two more attempts; a patience of 0 allows none.
bool HttpClient::tryAgain(Pending& pending) {
    constexpr double pause = 0.2;
    pending.patience -= pause;
    if (pending.patience < 0) return false;
    Loop::current().realClock().after(pause, this, [this, id = pending.id] {
        startNext(); // forgets those whose owner has gone
        auto found = std::ranges::find(_requests, id, [](auto& pending) { return pending->id; });
        // Looked up only now, since the request may have been dropped during the pause or just
        // above. The address passed `checked` at the first start, so it is there.
        if (found != _requests.end()) _transfers->start(id, (*found)->request, *checked((*found)->request->url));
    });
    return true;
}

void HttpClient::report(int id, double part) {
    auto found = std::ranges::find(_requests, id, [](auto& pending) { return pending->id; });
    // Without a listener the timer is not renewed, and the timeout covers the whole transfer.
    if (found == _requests.end() || !(*found)->owner || !(*found)->progress) return;
    limit(**found);                 // twenty times at most
    auto tell = (*found)->progress; // whoever hears it may cancel the request
    log::guarded("HttpClient", [&] { tell(part); });
}

// Ends a request, unless it is tried again. It leaves the list before `done` is called, so `done`
// comes once at most and may itself send or cancel.
void HttpClient::finish(int id, HttpResponse response) {
    auto found = std::ranges::find(_requests, id, [](auto& pending) { return pending->id; });
    if (found == _requests.end()) return;
    if (response.problem == HttpResponse::Problem::unreached && tryAgain(**found)) return;
    auto pending = std::move(*found);
    _requests.erase(found);
    --_running;
    if (pending->timeout) pending->timeout->cancel();
    // `done` may let go of the last reference to this client.
    Ref<HttpClient> keep(this);
    startNext();
    if (pending->owner) log::outermost("HttpClient", [&] { pending->done(response); });
}

// Takes a request out without calling `done`. It does not fill the free place: `startNext` calls
// it in a loop, and `cancelAll` would otherwise start requests only to drop them.
void HttpClient::drop(int id) {
    auto found = std::ranges::find(_requests, id, [](auto& pending) { return pending->id; });
    if (found == _requests.end()) return;
    auto pending = std::move(*found);
    _requests.erase(found);
    // A waiting request holds no place and has no transfer.
    if (!pending->running) return;
    if (pending->timeout) pending->timeout->cancel();
    --_running;
    _transfers->cancel(id);
}

void HttpClient::cancel(int id) {
    drop(id);
    startNext();
}

void HttpClient::cancelAll() {
    while (!_requests.empty()) drop(_requests.back()->id);
}

void HttpClient::pause(bool paused) {
    _paused = paused;
    // When paused this starts nothing, but still forgets requests without an owner. Afterwards it
    // fills all free places at once.
    startNext();
}

} // namespace zumo
