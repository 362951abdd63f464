#pragma once

#include "runtime/core/Loop.h"

#include <deque>
#include <thread>

namespace zumo {

/// What a job made, or why it made nothing.
template<class T>
struct Outcome {
    T value{};
    std::string error;
    explicit operator bool() const { return error.empty(); }
};

/// A thread for work that would stall a frame: reading, decoding, SQL. Jobs run one after the other; what they make
/// comes back on the loop's thread in the same order.
class Worker final : public Object {
public:
    /// What becomes of the jobs that wait when the worker goes. Nobody hears of them in either case.
    enum class AtEnd { drop, finish };

    explicit Worker(AtEnd atEnd = AtEnd::drop);
    ~Worker() override;

    /// `job` runs on the thread and may throw. It must not touch objects of the loop's thread, nor may what it
    /// captures. `done` gets its Outcome, unless the owner has gone.
    template<class Owner, class Job, class Done>
    void run(Owner* owner, Job job, Done done) {
        using Result = Outcome<std::invoke_result_t<Job>>;
        auto result = std::make_shared<Result>();
        start(
            Weak<Object>(owner), [result, job = std::move(job)]() mutable { result->value = job(); },
            [result, done = std::move(done)](std::string error) mutable {
                result->error = std::move(error);
                done(*result);
            });
    }

    /// Forgets what waits and what runs; nothing of it comes back.
    void clear();
    /// Whether nothing waits, runs or is on its way back.
    bool idle() const { return _waiting.empty(); }

private:
    struct Waiting {
        std::uint64_t id;
        Weak<Object> owner;
        std::function<void(std::string)> done;
    };
    struct Job {
        std::uint64_t id;
        std::function<void()> run;
    };
    void start(Weak<Object> owner, std::function<void()> job, std::function<void(std::string)> done);
    void finish(std::uint64_t id, std::string error);
    void work();

    Loop& _loop = Loop::current();
    std::shared_ptr<Worker*> _self = std::make_shared<Worker*>(this); ///< looked at on the loop's thread only
    std::deque<Waiting> _waiting;
    std::uint64_t _lastId = 0;

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<Job> _jobs;
    const AtEnd _atEnd;
    bool _ending = false;
    std::thread _thread;
};

} // namespace zumo
