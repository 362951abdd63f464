#include "runtime/motion/Motion.h"

#include "runtime/core/Log.h"

namespace zumo {

namespace {
constexpr double hair = 1e-9; ///< ten steps of 0.1 must reach the end at 1

/// While an end is announced: what starts now starts at that moment.
struct Moment {
    const Clock* clock;
    double time;
    int depth;
    std::vector<Ref<Motion>> started;
};
thread_local Moment* moment = nullptr;
/// A chain of motions that take no time could go on for ever within one frame.
constexpr int longestChain = 16;
} // namespace

std::vector<Motion*>& Motion::all() {
    thread_local std::vector<Motion*> motions;
    return motions;
}

Motion::Motion(Object* owner) : _owner(owner), _place(all().size()) { all().push_back(this); }

Motion::~Motion() {
    auto& motions = all();
    motions[_place] = motions.back();
    motions[_place]->_place = _place;
    motions.pop_back();
}

void Motion::setRepeat(int times, double rest) {
    _times = std::max(times, 1);
    _rest = rest;
}

double Motion::totalLength() const {
    if (_times == forever) return std::numeric_limits<double>::infinity();
    return _delay + length() * _times + _rest * (_times - 1);
}

void Motion::start(Clock& clock) {
    Turn turn; // older motions that give way to this one stay whole until it is under way
    leaveClock();
    rewind();
    _clock = Weak<Clock>(&clock);
    _seen = clock.now();
    _started = true;
    clock.keep(Ref<Motion>(this));
    if (moment && moment->clock == &clock) {
        _seen = moment->time;
        moment->started.emplace_back(this);
    }
    if (_delay <= 0 && !_begun) {
        _begun = true;
        begin();
    }
}

void Motion::stop() {
    Turn turn;
    leaveClock();
    _ended = true;
}

void Motion::restart() {
    _paused = false;
    if (auto clock = _clock.lock()) start(*clock);
}

void Motion::leaveClock() {
    if (!std::exchange(_started, false)) return;
    if (auto* clock = _clock.get()) clock->remove(this);
}

bool Motion::running() const {
    auto* clock = _clock.get();
    return _started && clock && clock->contains(this);
}

const Motion& Motion::root() const { return _parent ? _parent->root() : *this; }

void Motion::rewind() {
    _at = 0;
    _round = 0;
    _ended = false;
}

void Motion::stopWhenSpent() {
    auto& whole = const_cast<Motion&>(root());
    if (whole.spent()) whole.stop();
}

void Motion::advanceTime(double) {
    auto clock = _clock.lock();
    if (!clock || !_started) return;
    double passed = clock->now() - std::exchange(_seen, clock->now());
    if (!_owner) return stop();
    if (!_paused) moveTo(_at + passed);
}

void Motion::moveTo(double time) {
    _at = time;
    if (time + hair < _delay && !_begun) return;
    if (!std::exchange(_begun, true)) begin();

    double active = std::max(time - _delay, 0.0), run = length(), cycle = run + _rest;
    int last = _times - 1;
    int round =
        cycle > 0 ? static_cast<int>(std::min<double>((active + hair) / cycle, last)) : std::min(_round + 1, last);
    while (_round < round) {
        // Each run is played to its end, however long the frame: there may be calls on the way.
        show(_yoyo && _round % 2 ? 0 : run);
        if (_ended) return;
        ++_round;
        if (!_yoyo) show(0);
        call(_onRepeat);
        if (_ended) return;
    }
    _round = round;
    double phase = std::clamp(active - round * cycle, 0.0, run);
    if (run - phase < hair) phase = run; // whole numbers must not stop short of their goal
    show(_yoyo && round % 2 ? run - phase : phase);
    if (_ended) return;
    call(_onStep);
    if (_ended) return;

    double overshoot = time - totalLength();
    if (overshoot + hair < 0) return;
    _ended = true;
    if (_started && !running()) return; // purged on the way
    leaveClock();
    announceEnd(std::max(overshoot, 0.0));
}

void Motion::call(const std::function<void()>& callback) const {
    if (callback && _owner) log::outermost("Motion", callback);
}

void Motion::announceEnd(double overshoot) {
    if (!_onEnd) return;
    Ref<Clock> clock = root()._clock.lock();
    Moment now{clock.get(), clock ? clock->now() - overshoot : 0, moment ? moment->depth + 1 : 0, {}};
    Moment* before = std::exchange(moment, &now);
    call(std::function(_onEnd)); // it may set a new one
    if (now.depth < longestChain)
        for (auto& next : now.started) log::outermost("Motion", [&] { next->advanceTime(0); });
    moment = before;
}

void stopMotionsOf(const Object* target) {
    Turn turn; // nothing leaves the list while we walk it
    auto& motions = Motion::all();
    for (std::size_t i = 0; i < motions.size(); ++i) motions[i]->letGo(target);
}

void stopMotionsFor(const Object* owner) {
    Turn turn;
    auto& motions = Motion::all();
    for (std::size_t i = 0; i < motions.size(); ++i)
        if (motions[i]->_owner.watches(owner)) motions[i]->stop();
}

} // namespace zumo
