#pragma once

#include "runtime/core/Value.h"

#include <algorithm>
#include <deque>

namespace zumo::server {

/// What a test wants of coming answers: each request takes the oldest wish that names it, or names none.
class StagedAnswers {
public:
    void add(Value wish) { _wishes.push_back(std::move(wish)); }
    Value take(std::string_view request) {
        return takeFirst([&](const Value& wish) { return !wish.has("call") || wish["call"].asText() == request; });
    }
    /// For what the client says by itself: it must not use up a wish for the next request.
    Value takeNamed(std::string_view request) {
        return takeFirst([&](const Value& wish) { return wish["call"].asText() == request; });
    }

private:
    template<class Test>
    Value takeFirst(Test fits) {
        auto wish = std::ranges::find_if(_wishes, fits);
        if (wish == _wishes.end()) return {};
        Value taken = std::move(*wish);
        _wishes.erase(wish);
        return taken;
    }

    std::deque<Value> _wishes;
};

/// Puts the members of `changes` into a record, and those of its records into theirs.
inline void mergeInto(Value& value, const Value& changes) {
    if (!value.isRecord() || !changes.isRecord()) {
        value = changes;
        return;
    }
    for (auto& [key, change] : changes.members()) mergeInto(value.edit(key), change);
}

} // namespace zumo::server
