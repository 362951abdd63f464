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
        auto wish = std::ranges::find_if(
            _wishes, [&](const Value& wish) { return !wish.has("call") || wish["call"].asText() == request; });
        if (wish == _wishes.end()) return {};
        Value taken = std::move(*wish);
        _wishes.erase(wish);
        return taken;
    }

private:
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
