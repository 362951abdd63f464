#include "server/core/Bounds.h"

#include "runtime/core/Json.h"

namespace zumo::server {

namespace {
constexpr std::size_t longestText = 4096; // a session of the social network, a receipt, an error
constexpr std::size_t longestList = 1000; // all friends of somebody
constexpr std::size_t longestRequest = 1 << 14;

/// Parts of a message may stand in it many times and be sent once, so that a small one can unfold without end.
void check(const Value& value, std::size_t& left) {
    auto take = [&](std::size_t size) {
        if (size > longestText || size >= left) throw DataError("no client has so much to say");
        left -= size;
    };
    take(1 + value.asText().size() + value.asBytes().size());
    if (value.items().size() > longestList) throw DataError("no client has such a list");
    for (auto& item : value.items()) check(item, left);
    for (auto& [key, member] : value.members()) {
        take(key.size());
        check(member, left);
    }
}
} // namespace

void checkBounds(const Value& request) {
    auto left = longestRequest;
    check(request, left);
    parseJson(toJson(request), "a request"); // what is kept of it must be read again, and others may have to
}

} // namespace zumo::server
