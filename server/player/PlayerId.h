#pragma once

#include "runtime/core/Fields.h"

#include <compare>

namespace zumo::server {

/// Who somebody is, a player or a regular. Records, answers and the database take it as the text that it is. A text
/// becomes one only where the code says so, and nobody passes a room, a gift or a popup for a player.
class PlayerId {
public:
    PlayerId() = default;
    explicit PlayerId(const Value& id) : _id(text(id)) {}
    operator Value() const { return _id; }

    bool empty() const { return _id.empty(); }
    auto operator<=>(const PlayerId&) const = default;

private:
    std::string _id;
};

} // namespace zumo::server

namespace zumo {

template<>
inline void Fields::fromValue(const Value& value, server::PlayerId& id) {
    id = server::PlayerId(value);
}

} // namespace zumo
