#pragma once

#include <set>
#include <string>

namespace zumo {

/// Something that is shut while anybody wants it shut. Whoever does says so by name, so that nobody opens what another
/// has shut, and shutting it twice is undone at once.
class NamedLock {
public:
    void hold(std::string_view holder) { _holders.emplace(holder); }
    void release(std::string_view holder) {
        if (auto held = _holders.find(holder); held != _holders.end()) _holders.erase(held);
    }
    void releaseAll() { _holders.clear(); }
    bool isHeld() const { return !_holders.empty(); }

private:
    std::set<std::string, std::less<>> _holders;
};

} // namespace zumo
