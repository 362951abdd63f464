/*
 * Runs jobs one after the other on a second thread and brings their ends back through the loop.
 * start() puts an entry into _waiting, which has no lock and belongs to the loop's thread, and the
 * job itself into _jobs, which _mutex guards. work() takes the job out, runs it unlocked and posts
 * its id, by which finish() finds the entry.
 */
#include "runtime/core/Worker.h"

#include "runtime/core/Errand.h"

namespace zumo {

Worker::Worker(AtEnd atEnd) : _atEnd(atEnd), _thread([this] { work(); }) {}

// An end that is still posted finds null in _self and stops there.
Worker::~Worker() {
    *_self = nullptr;
    {
        std::lock_guard lock(_mutex);
        _ending = true;
    }
    _changed.notify_one();
    _thread.join();
}

void Worker::start(Weak<Object> owner, std::function<void()> job, std::function<void(std::string)> done) {
    auto end = [done = std::move(done), errand = Errand::begin()](std::string error) { done(std::move(error)); };
    _waiting.push_back({++_lastId, std::move(owner), std::move(end)});
    {
        std::lock_guard lock(_mutex);
        _jobs.push_back({_lastId, std::move(job)});
    }
    _changed.notify_one();
}

void Worker::clear() {
    _waiting.clear();
    std::lock_guard lock(_mutex);
    _jobs.clear();
}

void Worker::finish(std::uint64_t id, std::string error) {
    auto found = std::ranges::find(_waiting, id, &Waiting::id);
    // clear() came first, so nobody waits for this id.
    if (found == _waiting.end()) return;
    auto waiting = std::move(*found);
    _waiting.erase(found);
    if (waiting.owner) waiting.done(std::move(error));
}

void Worker::work() {
    for (;;) {
        Job job;
        {
            std::unique_lock lock(_mutex);
            _changed.wait(lock, [this] { return _ending || !_jobs.empty(); });
            // drop leaves at once, finish only when _jobs is empty.
            if (_ending && (_atEnd == AtEnd::drop || _jobs.empty())) return;
            job = std::move(_jobs.front());
            _jobs.pop_front();
        }
        std::string error;
        try {
            job.run();
        } catch (const std::exception& e) {
            error = *e.what() ? e.what() : "unknown error";
        }
        job.run = nullptr; // what it captured goes before its result is looked at
        _loop.post([self = _self, id = job.id, error = std::move(error)]() mutable {
            if (*self) (*self)->finish(id, std::move(error));
        });
    }
}

} // namespace zumo
