#include "server/core/Tick.h"

#include "server/core/Change.h"

namespace zumo::server {

void tick(Services& services, std::span<const Tick> features) {
    for (auto feature : features) {
        try {
            Change change(services);
            feature(services);
            change.keep();
        } catch (const std::exception& e) {
            fmt::print(stderr, "server: {}\n", e.what());
        }
    }
}

} // namespace zumo::server
