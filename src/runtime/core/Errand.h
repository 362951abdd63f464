#pragma once

#include <memory>

namespace zumo {

/// Kept as long as the loop's thread waits for another thread or for a server. Meanwhile whoever moves time by hand
/// lets no more of it pass than on the wall, so that nobody is late only because the computer is slow.
class Errand {
public:
    static std::shared_ptr<const Errand> begin() { return std::shared_ptr<const Errand>(new Errand); }
    static bool isAnyUnderWay() { return _underWay > 0; }

    ~Errand() { --_underWay; }
    Errand(const Errand&) = delete;
    Errand& operator=(const Errand&) = delete;

private:
    Errand() { ++_underWay; }
    static inline thread_local int _underWay = 0;
};

} // namespace zumo
